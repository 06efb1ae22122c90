import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Figure, Figures } from '@/ui/figure';
import { money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { MonthStepper } from '@/ui/monthPicker';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT, toneOf } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { hrErr } from '@/workspaces/hr/errors';
import { fetchSalarySummary, type SalarySummary, salaryTotals } from '@/workspaces/payroll/payments';

const STATUSES = ['paid', 'partial', 'not_paid'] as const;
const TONE = { paid: 'green', partial: 'orange', not_paid: 'red' } as const;

/** How much of a month's salaries is paid, and to whom. */
export default function SalaryDashboard() {
  const thisMonth = useToday().slice(0, 7);
  const [chosen, setPeriod] = useState<string | null>(null); // null: this month
  const period = chosen ?? thisMonth;
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(() => fetchSalarySummary(period), {
    question: period,
    errorText: hrErr,
  });
  return (
    <ListFrame
      items={data}
      keyOf={(one) => one.employee_id}
      row={(one) => <SalaryCard of={one} />}
      head={
        <>
          <MonthStepper period={period} onChange={setPeriod} />
          {data && <Totals rows={data} />}
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.hr2.x.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function Totals({ rows }: { rows: readonly SalarySummary[] }) {
  const { t } = useTranslation();
  const { payroll, paid, remaining, counts } = salaryTotals(rows);
  return (
    <>
      <Figures across={2}>
        <Figure label={t('mobile.hr2.x.sd.total_payroll')} value={money(payroll)} />
        <Figure label={t('mobile.hr2.x.sd.paid')} value={money(paid)} color={TINT.green.fg} />
        <Figure
          label={t('mobile.hr2.x.sd.balance')}
          value={money(remaining)}
          color={remaining > 0 ? colors.warning : undefined}
        />
        <Figure label={t('mobile.hr2.w.employees')} value={String(rows.length)} />
      </Figures>
      {rows.length > 0 && (
        <Text style={kit.muted}>
          {STATUSES.map((status) => `${t(`mobile.hr2.x.sd.${status}`)}: ${counts[status]}`).join(' · ')}
        </Text>
      )}
    </>
  );
}

function SalaryCard({ of }: { of: SalarySummary }) {
  const { t } = useTranslation();
  return (
    <Panel
      title={of.employee_name}
      right={<Pill label={codeText('mobile.hr2.x.sd.', of.status)} tone={toneOf(TONE, of.status)} />}
    >
      {!!of.role_title && <Text style={kit.muted}>{of.role_title}</Text>}
      <Pair label={t('mobile.hr2.x.sd.monthly_salary')} value={money(of.monthly_salary)} />
      <Pair label={t('mobile.hr2.x.sd.salary_paid')} value={money(of.salary_paid)} />
      <Pair label={t('mobile.hr2.x.sd.advances')} value={money(of.advances_this_month)} />
      <Pair label={t('mobile.hr2.x.sd.total_paid')} value={money(of.total_paid)} bold="both" />
      <Pair
        label={t('mobile.hr2.x.sd.balance')}
        value={money(of.balance)}
        color={Number(of.balance) > 0 ? colors.warning : TINT.green.fg}
      />
    </Panel>
  );
}

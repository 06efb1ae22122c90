import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fmtDate, joined, money, NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { ReportExports } from '@/ui/reportExports';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { hrErr } from '@/workspaces/hr/errors';
import {
  declarationPath,
  declarationPeriods,
  fetchDeclaration,
  fetchFilingFrequency,
  type PayrollDeclaration,
  TAX_COLUMNS,
  type TaxAmounts,
} from '@/workspaces/payroll/declaration';

/** The return for hired work: what everybody earned in a period, and what is to be paid for it by when. */
export default function TaxPayroll() {
  const { t } = useTranslation();
  const today = useToday();
  const often = useFresh(fetchFilingFrequency, { errorText: hrErr });
  const [chosen, choose] = useState<string | null>(null);
  const periods = often.data ? declarationPeriods(often.data, today) : [];
  const period = chosen && periods.includes(chosen) ? chosen : periods[0];
  const report = useFresh(period ? () => fetchDeclaration(period) : null, { question: period, errorText: hrErr });
  const { data } = report;
  return (
    <ListFrame
      items={data?.rows ?? null}
      keyOf={(row) => row.employee_id}
      row={(row) => (
        <Panel title={row.name}>
          <Text style={kit.muted}>{joined(`FİN ${row.fin || NONE}`, row.role_title)}</Text>
          <Columns of={row} />
        </Panel>
      )}
      head={
        <>
          {often.data && period && (
            <>
              <SelectField
                captioned
                title={t('mobile.hr2.x.tax.period')}
                options={periods.map((id) => ({ id, label: id }))}
                selectedId={period}
                onSelect={choose}
              />
              <Text style={kit.muted}>
                {t('mobile.hr2.x.tax.freq_hint', { freq: t(`mobile.hr2.x.tax.freq_${often.data}`) })}
              </Text>
              <ReportExports path={declarationPath(period)} name={`vahid-beyanname-${period}`} />
            </>
          )}
          {data && <Warnings of={data} />}
        </>
      }
      foot={data && <Sums of={data} />}
      error={report.error ?? (data ? null : often.error)}
      errorAbove
      empty={<View />} // the sums follow
      refreshing={report.refreshing || often.refreshing}
      onRefresh={() => (often.data ? report : often).reload(true)}
    />
  );
}

function Columns({ of, bold }: { of: TaxAmounts; bold?: boolean }) {
  const { t } = useTranslation();
  return TAX_COLUMNS.map((name) => (
    <Pair
      key={name}
      label={t(`mobile.hr2.x.tax.pcol.${name}`)}
      value={money(of[name])}
      bold={bold && name === 'gross' ? 'both' : undefined}
    />
  ));
}

const WARNINGS = [
  ['missing_fin', 'red'],
  ['no_statutory_rule', 'red'],
  ['legacy_source', 'orange'],
] as const;

function Warnings({ of: { locked, warnings } }: { of: PayrollDeclaration }) {
  const { t } = useTranslation();
  return (
    <>
      {locked && <Pill label={t('mobile.hr2.x.tax.locked')} tone="blue" />}
      {WARNINGS.map(([name, tone]) => {
        const about = warnings[name] ?? [];
        const what = t(`mobile.hr2.x.tax.warn_${name}`);
        return about.length > 0 && <Notice key={name} tone={tone} text={`${what}: ${about.join(', ')}`} />;
      })}
    </>
  );
}

function Sums({ of }: { of: PayrollDeclaration }) {
  const { t } = useTranslation();
  const { rows, totals, statutory_rules: rules, deadlines, hires, dismissals } = of;
  const changes = [
    ...hires.map((one) => ({ ...one, what: t('mobile.hr2.x.tax.hire') })),
    ...dismissals.map((one) => ({ ...one, what: t('mobile.hr2.x.tax.dismissal') })),
  ];
  return (
    <>
      <Panel title={t('mobile.hr2.x.tax.total_n', { count: rows.length })}>
        <Columns of={totals} bold />
      </Panel>
      <Text style={kit.muted}>
        {t('mobile.hr2.x.tax.rates_hint') + (rules?.length ? ` (${rules.join(', ')})` : '')}
      </Text>
      <SectionLabel>{t('mobile.hr2.x.tax.to_pay')}</SectionLabel>
      <Panel>
        <Pair label={t('mobile.hr2.x.tax.employee_part')} value={money(of.employee_part)} />
        <Pair label={t('mobile.hr2.x.tax.employer_part')} value={money(of.employer_part)} />
        <Pair label={t('mobile.hr2.x.tax.total')} value={money(of.total_to_pay)} bold="both" />
        <Pair label={t('mobile.hr2.x.tax.due_social')} value={fmtDate(deadlines.payroll_social_pay)} />
        <Pair label={t('mobile.hr2.x.tax.due_income_tax')} value={fmtDate(deadlines.payroll_income_tax_pay)} />
        <Pair label={t('mobile.hr2.x.tax.due_return')} value={fmtDate(deadlines.payroll_unified)} />
      </Panel>
      <SectionLabel>{t('mobile.hr2.x.tax.changes')}</SectionLabel>
      <Panel>
        {changes.length === 0 && <Text style={kit.muted}>{NONE}</Text>}
        {changes.map(({ employee_id, name, date, what }) => (
          <Pair key={`${what} ${employee_id}`} label={`${what}: ${name}`} value={fmtDate(date)} />
        ))}
      </Panel>
    </>
  );
}

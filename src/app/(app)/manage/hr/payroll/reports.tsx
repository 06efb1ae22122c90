import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { monthName } from '@/ui/days';
import { ListFrame } from '@/ui/listFrame';
import { YearStepper } from '@/ui/monthPicker';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { ExcelButton } from '@/ui/serverFiles';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { hrErr } from '@/workspaces/hr/errors';
import { mask, staffLabel } from '@/workspaces/hr/kit';
import {
  fetchStatutoryMonths,
  fetchYearToDate,
  type StatutoryMonth,
  statutoryExcel,
  sumSeen,
  type YearRow,
} from '@/workspaces/payroll/runs';

const COLUMNS = ['gross', 'income_tax', 'spf_total', 'unemployment_total', 'medical_total'] as const;
type Sums = Pick<StatutoryMonth, (typeof COLUMNS)[number]>;

type Item =
  { month: StatutoryMonth } | { total: Sums } | { title: true } | { none: 'months' | 'staff' } | { row: YearRow };
const load = async (year: number): Promise<Item[]> => {
  const [months, rows] = await Promise.all([fetchStatutoryMonths(year), fetchYearToDate(year)]);
  const total = Object.fromEntries(COLUMNS.map((name) => [name, sumSeen(months.map((one) => one[name]))])) as Sums;
  return [
    ...months.map((month) => ({ month })),
    months.length > 0 ? { total } : { none: 'months' },
    { title: true },
    ...rows.map((row) => ({ row })),
    ...(rows.length > 0 ? [] : [{ none: 'staff' } as const]),
  ];
};
const keyOf = (item: Item) =>
  'month' in item
    ? String(item.month.month)
    : 'row' in item
      ? item.row.employee_id
      : 'none' in item
        ? item.none
        : Object.keys(item)[0];

/** What a year's pay comes to, for the tax returns and by employee. */
export default function PayrollReports() {
  const { t, i18n } = useTranslation();
  const thisYear = Number(useToday().slice(0, 4));
  const [chosen, setYear] = useState<number | null>(null); // null: this year
  const year = chosen ?? thisYear;
  const list = useFresh(() => load(year), { question: String(year), errorText: hrErr });
  return (
    <ListFrame
      items={list.data}
      keyOf={keyOf}
      row={(item) => {
        if ('month' in item) {
          const { month, employees } = item.month;
          return (
            <Panel
              title={monthName(month, i18n.language)}
              right={<Text style={kit.muted}>{`${t('mobile.hr2.w.employees')}: ${employees}`}</Text>}
            >
              <SumLines of={item.month} />
            </Panel>
          );
        }
        if ('total' in item) {
          return (
            <Panel title={t('mobile.hr2.w.pr.total')}>
              <SumLines of={item.total} bold />
            </Panel>
          );
        }
        if ('row' in item) return <EmployeeYear of={item.row} />;
        if ('none' in item) return <Text style={kit.muted}>{t('mobile.hr2.x.empty')}</Text>;
        return <SectionLabel>{t('mobile.hr2.w.pr.ytd')}</SectionLabel>;
      }}
      head={
        <>
          <YearStepper year={year} onChange={setYear} />
          <SectionLabel>{t('mobile.hr2.w.pr.statutory_report')}</SectionLabel>
          <Text style={kit.muted}>{t('mobile.hr2.w.pr.statutory_hint')}</Text>
          <ExcelButton path={statutoryExcel(year)} name={`statutory_${year}`} />
        </>
      }
      error={list.error}
      errorAbove
      refreshing={list.refreshing}
      onRefresh={() => list.reload(true)}
    />
  );
}

function SumLines({ of, bold }: { of: Sums; bold?: boolean }) {
  const { t } = useTranslation();
  return (
    <>
      <Pair label={t('mobile.hr2.w.gross')} value={mask(of.gross)} bold={bold ? 'both' : undefined} />
      <Pair label={t('mobile.hr2.w.lines.INCOME_TAX')} value={mask(of.income_tax)} />
      <Pair label={t('mobile.hr2.w.pr.dsmf_total')} value={mask(of.spf_total)} />
      <Pair label={t('mobile.hr2.w.pr.unemp_total')} value={mask(of.unemployment_total)} />
      <Pair label={t('mobile.hr2.w.pr.medical_total')} value={mask(of.medical_total)} />
    </>
  );
}

function EmployeeYear({ of }: { of: YearRow }) {
  const { t } = useTranslation();
  return (
    <Panel
      title={staffLabel(of)}
      right={<Text style={kit.muted}>{`${t('mobile.hr2.w.pr.months')}: ${of.months}`}</Text>}
    >
      <Pair label={t('mobile.hr2.w.gross')} value={mask(of.gross)} />
      <Pair label={t('mobile.hr2.w.lines.INCOME_TAX')} value={mask(of.income_tax)} />
      <Pair label={t('mobile.hr2.w.pr.dsmf')} value={mask(of.spf_employee)} />
      <Pair label={t('mobile.hr2.w.net_pay')} value={mask(of.net_pay)} bold="both" />
      <Pair label={t('mobile.hr2.w.employer_cost')} value={mask(of.employer_cost)} />
    </Panel>
  );
}

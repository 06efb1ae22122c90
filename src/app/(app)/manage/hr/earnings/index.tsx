import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { monthLabel, monthName } from '@/ui/days';
import { NONE, serverQty } from '@/ui/format';
import { AddButton } from '@/ui/listKit';
import { YearStepper } from '@/ui/monthPicker';
import { PageScroll } from '@/ui/pageScroll';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useRecord } from '@/ui/useRecord';
import { hrErr } from '@/workspaces/hr/errors';
import { mask, PageBelow, StaffField } from '@/workspaces/hr/kit';
import { bodyOf, formOf, type MonthForm, MonthSheet, stepOf } from '@/workspaces/payroll/earning/monthSheet';
import {
  deleteEarnings,
  type EarningsMonth,
  fetchEarnings,
  saveEarnings,
  useEditsEarnings,
} from '@/workspaces/payroll/earnings';
import { monthOfRun } from '@/workspaces/payroll/runs';

const MONTHS = Array.from({ length: 12 }, (_, i) => i + 1);

/** What an employee has earned month by month: leave, illness and trips are paid by it. */
export default function Earnings() {
  const { t } = useTranslation();
  const edits = useEditsEarnings();
  const lastYear = Number(useToday().slice(0, 4)) - 1;
  const [chosen, setYear] = useState<number | null>(null); // null: last year
  const year = chosen ?? lastYear;
  const [employee, setEmployee] = useState('');
  const head = (
    <>
      {edits && (
        <AddButton
          icon="clipboard-text-outline"
          label={t('mobile.hr2.w.import_paste')}
          to="/manage/hr/earnings/import"
        />
      )}
      <Text style={kit.muted}>{t('mobile.hr2.w.earnings_hint')}</Text>
      <StaffField formerToo title={t('mobile.hr2.w.employee')} value={employee} onChange={setEmployee} />
      <YearStepper year={year} onChange={setYear} />
    </>
  );
  return employee ? (
    <Months key={employee} employee={employee} year={year} edits={edits} head={head} />
  ) : (
    <PageScroll>{head}</PageScroll>
  );
}

type Props = { employee: string; year: number; edits: boolean; head: ReactNode };

function Months({ employee, year, edits, head }: Props) {
  const { t, i18n } = useTranslation();
  const [open, setOpen] = useState<string | null>(null); // YYYY-MM
  const [typed, setTyped] = useState({ month: null as string | null, form: {} as Partial<MonthForm> });
  const monthAt = (period_month: number) => monthOfRun({ period_year: year, period_month });
  const rowOf = (all: readonly EarningsMonth[] | null, month: string | null) =>
    all?.find((one) => monthOfRun(one) === month);
  const record = useRecord(() => fetchEarnings(employee), {
    errorText: hrErr,
    terms: (all) => formOf(rowOf(all, open)),
  });
  const { data, error, refusal, busy, act, refuse } = record;
  const form = { ...formOf(rowOf(data, open)), ...(typed.month === open && typed.form) };

  const leave = () => {
    setTyped({ month: null, form: {} });
    setOpen(null);
  };
  const save = () => {
    const step = stepOf(form, !!rowOf(data, open));
    if (open === null || step === 'close') return leave();
    if (step === 'bad') return refuse(t('mobile.crm2.bad_number'));
    const send = () => (step === 'save' ? saveEarnings(employee, open, bodyOf(form)) : deleteEarnings(employee, open));
    return act(step, send, leave);
  };
  return (
    <>
      <PageBelow head={head} record={{ ...record, error: open === null ? (refusal ?? error) : error }}>
        {(all) =>
          MONTHS.map((month) => {
            const row = rowOf(all, monthAt(month));
            const edit = () => {
              refuse(null);
              setOpen(monthAt(month));
            };
            // What the payroll has written is not changed by hand.
            const isOpen = edits && busy === null && row?.source !== 'PAYROLL';
            return (
              <MonthCard
                key={month}
                name={monthName(month, i18n.language)}
                of={row}
                onPress={isOpen ? edit : undefined}
              />
            );
          })
        }
      </PageBelow>
      <MonthSheet
        visible={open !== null}
        title={open ? monthLabel(`${open}-01`, i18n.language) : ''}
        form={form}
        set={(change) => setTyped({ month: open, form: { ...(typed.month === open && typed.form), ...change } })}
        error={refusal}
        busy={busy !== null}
        onSave={save}
        onCancel={leave}
        onClose={() => setOpen(null)}
      />
    </>
  );
}

function MonthCard({ name, of, onPress }: { name: string; of?: EarningsMonth; onPress?: () => void }) {
  const { t } = useTranslation();
  const source = of ? codeText('mobile.hr2.w.earning_sources.', of.source) : NONE;
  return (
    <Panel title={name} right={<Text style={kit.muted}>{source}</Text>} onPress={onPress}>
      {of && (
        <>
          <Pair label={t('mobile.hr2.w.gross')} value={mask(of.gross_earnings)} bold="both" />
          <Pair
            none="hide"
            label={t('mobile.hr2.w.vacation_eligible')}
            value={of.vacation_eligible_earnings && mask(of.vacation_eligible_earnings)}
          />
          <Pair none="hide" label={t('mobile.hr2.w.days_worked')} value={of.days_worked && serverQty(of.days_worked)} />
          <Pair none="hide" label={t('mobile.hr2.w.overtime_pay')} value={of.overtime_pay && mask(of.overtime_pay)} />
        </>
      )}
    </Panel>
  );
}

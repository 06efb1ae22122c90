import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Figure, Figures } from '@/ui/figure';
import { money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { MonthStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { sumMoney } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { TINT, type Tone } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useRecord } from '@/ui/useRecord';
import { useStaff } from '@/workspaces/hr/employees';
import { payErr } from '@/workspaces/payroll/calculation';
import { PayslipCard } from '@/workspaces/payroll/payslip/card';
import {
  approvePayslip,
  type Calculated,
  calculatePayslips,
  deletePayslip,
  draftsOf,
  fetchPayslips,
  type SimplePayslip,
} from '@/workspaces/payroll/payslips';

/** The payslips of a company that pays without payroll runs: calculated for a month, then approved. */
export default function Payslips() {
  const { t } = useTranslation();
  const thisMonth = useToday().slice(0, 7);
  const [chosen, setMonth] = useState<string | null>(null); // null: this month
  const month = chosen ?? thisMonth;
  const [open, setOpen] = useState<string | null>(null);
  const [made, setMade] = useState<Calculated | null>(null);
  const staff = useStaff(true);
  const names = new Map(staff.data?.map((one) => [one.id, one.name]));
  const record = useRecord(() => fetchPayslips(month), {
    question: month,
    title: t('mobile.hr2.action_failed'),
    errorText: payErr,
    // With one payslip its own pay is agreed to, with "approve all" that of every draft.
    terms: (all, action) =>
      action === 'calculate' ? undefined : draftsOf(all, action).map(({ id, net_pay }) => [id, net_pay]),
  });
  const { data, busy, act } = record;
  const drafts = draftsOf(data ?? []);

  const calculate = () => act('calculate', () => calculatePayslips(month), setMade);
  const approveAll = () =>
    act('all', async (now) => {
      for (const { id } of draftsOf(now)) await approvePayslip(id, month);
    });
  const remove = async ({ id }: SimplePayslip) => {
    const yes = t('mobile.hr2.x.delete');
    if (await ask({ title: yes, message: t('mobile.hr2.x.ps.delete_q'), yes, danger: true }))
      await act(id, () => deletePayslip(id, month));
  };
  return (
    <ListFrame
      items={data}
      keyOf={(one) => one.id}
      row={(one) => (
        <PayslipCard
          of={one}
          name={names.get(one.employee_id) || '—'}
          open={open === one.id}
          busy={busy === one.id}
          onPress={() => setOpen(open === one.id ? null : one.id)}
          onApprove={() => act(one.id, () => approvePayslip(one.id, month))}
          onDelete={() => remove(one)}
        />
      )}
      head={
        <>
          <MonthStepper
            period={month}
            onChange={(to) => {
              setMonth(to);
              setMade(null);
            }}
          />
          <View style={kit.wrap}>
            <Button
              icon="calculator-variant-outline"
              label={t('mobile.hr2.x.ps.run')}
              busy={busy === 'calculate'}
              onPress={calculate}
              style={{ flexGrow: 1 }}
            />
            {drafts.length > 0 && (
              <Button
                look="line"
                label={t('mobile.hr2.x.ps.approve_all')}
                busy={busy === 'all'}
                onPress={approveAll}
                style={{ flexGrow: 1 }}
              />
            )}
          </View>
          {made && <Notice tone="green" text={t('mobile.hr2.x.ps.run_result', made)} />}
          {drafts.length > 0 && (
            <Notice tone="orange" text={t('mobile.hr2.x.ps.draft_hint', { count: drafts.length })} />
          )}
          {data && data.length > 0 && <Totals of={data} />}
        </>
      }
      foot={<Text style={kit.muted}>{t('mobile.hr2.x.ps.az_note')}</Text>}
      error={record.error}
      errorAbove
      empty={t('mobile.hr2.x.ps.empty', { period: month })}
      refreshing={record.refreshing}
      onRefresh={() => record.reload(true)}
    />
  );
}

const TOTALS = [
  ['gross', 'gross_pay', undefined],
  ['income_tax', 'income_tax', 'red'],
  ['dsmf_employee', 'dsmf_employee', 'red'],
  ['dsmf_employer', 'dsmf_employer', 'orange'],
  ['net', 'net_pay', 'green'],
] as const satisfies [string, keyof SimplePayslip, Tone | undefined][];

function Totals({ of }: { of: readonly SimplePayslip[] }) {
  const { t } = useTranslation();
  return (
    <Figures across={2}>
      {TOTALS.map(([name, field, tone]) => (
        <Figure
          key={name}
          label={t(`mobile.hr2.x.ps.${name}`)}
          value={money(sumMoney(of.map((one) => one[field])))}
          color={tone && TINT[tone].fg}
        />
      ))}
    </Figures>
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { sameFields } from '@/core/sameFields';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { FieldLabel } from '@/ui/form';
import { joined, useStatusLabel } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { MonthStepper } from '@/ui/monthPicker';
import { MoneyField } from '@/ui/numberField';
import { dotted, isBadAmount } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TextSheet } from '@/ui/textSheet';
import { colors } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useRecord, useRowAction } from '@/ui/useRecord';
import { hrErr } from '@/workspaces/hr/errors';
import { mask, StaffField } from '@/workspaces/hr/kit';
import { createLoan, fetchLoans, type PayrollLoan, writeOffLoan } from '../inputs';
import { type Entries, EntryForm, EntryList, monthText, type TabProps, usePayrollRights } from './parts';

/** What the company has lent its staff, and takes back from their pay. */
export function Loans({ tabs }: TabProps) {
  const { runs, approves } = usePayrollRights();
  const [open, setOpen] = useState<string | null>(null);
  const list = useRecord(() => fetchLoans(), { errorText: hrErr });
  return (
    <EntryList
      of={list}
      head={
        <>
          {tabs}
          {runs && <LoanForm list={list} />}
        </>
      }
      row={(one) => (
        <LoanCard
          of={one}
          open={one.id === open}
          onToggle={() => setOpen(one.id === open ? null : one.id)}
          writesOff={approves && one.status === 'ACTIVE'}
          reload={list.reload}
        />
      )}
    />
  );
}

const START = { employee: '', principal: '', installment: '', start: '' };

function LoanForm({ list }: { list: Entries<PayrollLoan> }) {
  const { t } = useTranslation();
  const thisMonth = useToday().slice(0, 7);
  const [form, setForm] = useState(START);
  const set = (change: Partial<typeof START>) => setForm((all) => ({ ...all, ...change }));
  const { employee, principal, installment } = form;
  const start = form.start || thisMonth;
  const add = () => {
    if (isBadAmount(principal, installment)) return list.refuse(t('mobile.crm2.bad_number'));
    const sent = { employee_id: employee, principal: dotted(principal), installment: dotted(installment), start };
    return list.act(
      'add',
      () => createLoan(sent),
      () => set({ principal: '', installment: '' }),
    );
  };
  return (
    <EntryForm
      to={list}
      title={t('mobile.hr2.w.pr.new_loan')}
      ready={!!employee && !!principal.trim() && !!installment.trim()}
      onAdd={add}
    >
      <StaffField
        required
        formerToo
        title={t('mobile.hr2.w.employee')}
        placeholder={t('mobile.ui.select')}
        value={employee}
        onChange={(one) => set({ employee: one })}
      />
      <MoneyField
        required
        comma="first"
        label={t('mobile.hr2.w.pr.principal')}
        value={principal}
        onChange={(typed) => set({ principal: typed })}
      />
      <MoneyField
        required
        comma="first"
        label={t('mobile.hr2.w.pr.installment')}
        value={installment}
        onChange={(typed) => set({ installment: typed })}
      />
      <FieldLabel>{t('mobile.hr2.w.pr.first_month')}</FieldLabel>
      <MonthStepper period={start} onChange={(month) => set({ start: month })} />
    </EntryForm>
  );
}

type CardProps = {
  of: PayrollLoan;
  /** Whether its instalments show. */
  open: boolean;
  onToggle: () => void;
  writesOff: boolean;
  reload: () => unknown;
};

function LoanCard({ of, open, onToggle, writesOff, reload }: CardProps) {
  const { t, i18n } = useTranslation();
  const statusLabel = useStatusLabel();
  const [asks, setAsks] = useState(false);
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.hr2.action_failed'),
    errorText: hrErr,
    row: of,
    // What is left is what goes, and an instalment may have been paid meanwhile.
    still: async (signal) => {
      const now = (await fetchLoans(signal)).find((one) => one.id === of.id);
      return !!now && sameFields(now, { balance: of.balance });
    },
  });
  const name = t('mobile.hr2.w.pr.write_off');
  const writeOff = async (reason: string) => {
    let done = false;
    await act(
      'write-off',
      () => writeOffLoan(of.id, reason),
      () => {
        done = true;
        setAsks(false);
      },
    );
    return done;
  };
  const parts = of.installments ?? [];
  return (
    <Panel>
      <Tap onPress={parts.length > 0 ? onToggle : undefined} style={{ gap: 6 }}>
        <View style={kit.row}>
          <Text style={[kit.heading, kit.fill]}>{joined(of.loan_no, of.employee_name)}</Text>
          <Pill
            label={codeText('mobile.hr2.w.pr.loan_status.', of.status)}
            tone={of.status === 'ACTIVE' ? 'blue' : 'grey'}
          />
          {parts.length > 0 && <Icon name={open ? 'chevron-up' : 'chevron-down'} size={22} color={colors.textMuted} />}
        </View>
        <Pair label={t('mobile.hr2.w.pr.principal')} value={mask(of.principal)} />
        <Pair label={t('mobile.hr2.w.pr.installment')} value={mask(of.installment)} />
        <Pair label={t('mobile.hr2.w.pr.from')} value={monthText(of.start, i18n.language)} />
        <Pair label={t('mobile.hr2.w.pr.balance')} value={mask(of.balance)} bold="both" />
      </Tap>
      {open &&
        parts.map((one) => (
          <Text key={one.period} style={kit.muted}>
            {joined(
              `${monthText(one.period, i18n.language)}: ${mask(one.amount)} → ${mask(one.paid_amount)}`,
              statusLabel(one.status.toLowerCase()),
            )}
          </Text>
        ))}
      {writesOff && (
        <View style={kit.wrap}>
          <Button size="s" look="soft" tone="red" label={name} busy={busy !== null} onPress={() => setAsks(true)} />
        </View>
      )}
      <TextSheet
        visible={asks}
        title={joined(name, of.loan_no)}
        hint={joined(of.employee_name, `${t('mobile.hr2.w.pr.balance')}: ${mask(of.balance)}`)}
        label={t('mobile.hr2.w.reason')}
        confirm={name}
        danger
        keep
        busy={busy !== null}
        onSubmit={writeOff}
        onClose={() => setAsks(false)}
      />
    </Panel>
  );
}

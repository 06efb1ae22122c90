import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { PAY_ACCOUNTS, type PayAccount } from '@/core/company/payAccounts';
import { useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { ChoiceChips, Field } from '@/ui/form';
import { bakuDay } from '@/ui/format';
import { ListField } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { withOwn } from '@/ui/picker';
import { useFresh } from '@/ui/useFresh';
import { fetchCollectors } from '@/workspaces/customers/receivables';
import { type CustomerReceipt, fetchPayDesks, type PayDesk } from './receipts';

/** What every payment of a customer says of itself, as it is typed. */
export type PayForm = {
  /** Empty until somebody picks one: then it is the day on which it is sent. */
  date: string;
  amount: string;
  method: PayAccount;
  /** Null: the general account of the method. */
  desk: string | null;
  /** Null: the user. */
  receiver: string | null;
  reference: string;
  note: string;
};
export const NEW_PAY: PayForm = {
  date: '',
  amount: '',
  method: 'cash',
  desk: null,
  receiver: null,
  reference: '',
  note: '',
};

type Paid = Pick<CustomerReceipt, 'created_at' | 'amount' | 'method' | 'cash_location_id' | 'reference_no' | 'note'>;
/** The form that corrects a payment. `day` is the payment's own, while the form may say another. */
export const correctionOf = (paid: Paid): PayForm & { day: string } => {
  const day = bakuDay(paid.created_at);
  return {
    day,
    date: day,
    amount: String(paid.amount),
    method: paid.method,
    desk: paid.cash_location_id,
    receiver: null,
    reference: paid.reference_no ?? '',
    note: paid.note ?? '',
  };
};
/** Null: the day stays. */
export const newDayOf = ({ date, day }: { date: string; day: string }) => (date === day ? null : date);

export const dayOf = ({ date }: Pick<PayForm, 'date'>) => date || businessToday();
/** What of it every request carries. */
export const payBody = ({ method, desk, reference, note }: PayForm) => ({
  method,
  cash_location_id: desk,
  reference_no: reference.trim() || null,
  note: note.trim() || null,
});

/** Cash goes to a desk, everything else to a bank account. */
export const desksFor = (method: PayAccount, desks: readonly PayDesk[]) =>
  desks.filter(({ kind }) => (kind === 'bank') === (method !== 'cash'));

const ONCE = { focus: false };
/** Load it once in the screen, which also names the desk in its summary. */
export const usePayDesks = () => useFresh(fetchPayDesks, ONCE);

type Props = {
  form: PayForm;
  set: (change: Partial<PayForm>) => void;
  desks: ReturnType<typeof usePayDesks>;
  /** What the chosen desk is called when it is no longer offered. */
  ownDesk?: string | null;
  /** In place of "Amount, ₼". */
  amountLabel?: string;
  /** Below the amount: a currency and its rate. */
  children?: ReactNode;
  /** Below the receiver: a contract. */
  after?: ReactNode;
  /** False: a correction leaves the receiver as he is. */
  receiver?: boolean;
  noteMax?: number;
};

export function PayFields({
  form,
  set,
  desks,
  ownDesk,
  amountLabel,
  children,
  after,
  receiver = true,
  noteMax,
}: Props) {
  const { t } = useTranslation();
  const { method } = form;
  const cash = method === 'cash';
  return (
    <>
      <DocDateField doc="customer_payment" value={form.date} onChange={(date) => set({ date })} />
      <MoneyField
        label={amountLabel ?? t('mobile.fin2.pay.amount')}
        required
        value={form.amount}
        onChange={(amount) => set({ amount })}
        placeholder="0.00"
      />
      {children}
      <ChoiceChips
        label={t('mobile.fin2.pay.method')}
        options={PAY_ACCOUNTS}
        selected={method}
        onSelect={(chosen) => chosen !== method && set({ method: chosen, desk: null })}
        labelOf={(one) => codeText('accounts.', one)}
      />
      <ListField
        list={desks}
        title={t('mobile.fin2.pay.desk')}
        captioned
        icon={cash ? 'cash-register' : 'bank-outline'}
        options={withOwn(
          [
            { id: null, label: cash ? t('mobile.fin2.pay.desk_default') : '—' },
            ...desksFor(method, desks.data ?? []).map(({ id, name }) => ({ id, label: name })),
          ],
          form.desk,
          ownDesk,
        )}
        selectedId={form.desk}
        onSelect={(desk) => set({ desk })}
      />
      {receiver && <ReceiverField value={form.receiver} onChange={(one) => set({ receiver: one })} />}
      {after}
      <Field
        label={t('mobile.fin2.pay.reference')}
        value={form.reference}
        onChangeText={(reference) => set({ reference })}
        maxLength={80}
        placeholder="KB-88123"
      />
      <Field
        label={t('mobile.fin2.pay.note')}
        value={form.note}
        onChangeText={(note) => set({ note })}
        maxLength={noteMax}
        multiline
      />
    </>
  );
}

type ReceiverProps = { value: string | null; onChange: (id: string | null) => void };

function ReceiverField({ value, onChange }: ReceiverProps) {
  const { t } = useTranslation();
  const me = useAuthStore((session) => session.claims?.sub);
  const collectors = useFresh(fetchCollectors, ONCE);
  const others = (collectors.data ?? []).filter(({ id }) => id !== me);
  return (
    <ListField
      list={collectors}
      title={t('mobile.fin2.pay.received_by')}
      captioned
      icon="account-outline"
      options={[{ id: null, label: t('mobile.fin2.pay.me') }, ...others.map(({ id, name }) => ({ id, label: name }))]}
      selectedId={value}
      onSelect={onChange}
    />
  );
}

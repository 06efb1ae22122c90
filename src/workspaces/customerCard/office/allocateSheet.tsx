import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { FieldLabel } from '@/ui/form';
import { fmtDate, joined, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { MoneyField } from '@/ui/numberField';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { RadioMark } from '@/ui/tickBox';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import {
  allocatePayment,
  fetchOpenReceivables,
  fetchUnallocatedPayments,
  outstandingOf,
  type UnallocatedPayment,
  type UnpaidInvoice,
} from '@/workspaces/customers/accounts';
import { custErr } from '@/workspaces/customers/errors';
import { allocationOf } from './allocation';
import { useOpenings } from './useOpenings';

type Props = { visible: boolean; customerId: string; onClose: () => void; onSaved: () => void };

/** Puts what is left of an earlier payment on open debts of the user's choice. */
export function AllocateSheet(p: Props) {
  const opening = useOpenings(p.visible);
  return <Sheet key={`${opening} ${p.customerId}`} {...p} />;
}

type Lists = { payments: UnallocatedPayment[]; debts: UnpaidInvoice[] };
const fetchLists = async (customerId: string): Promise<Lists> => {
  const [payments, debts] = await Promise.all([fetchUnallocatedPayments(customerId), fetchOpenReceivables(customerId)]);
  return { payments, debts };
};

function Sheet({ visible, customerId, onClose, onSaved }: Props) {
  const { t } = useTranslation();
  const [picked, setPicked] = useState<string | null>(null);
  const [typed, setTyped] = useState<Record<string, string>>({});
  const load = async () => {
    const lists = await fetchLists(customerId);
    setPicked((now) => now ?? lists.payments.at(-1)?.id ?? null); // once it is used up, no other one takes its place
    return lists;
  };
  const chosen = ({ payments }: Lists) => payments.find((one) => one.id === picked);
  const { data, busy, act, ...record } = useRecord(visible ? load : null, {
    focus: false,
    errorText: (e, action) => (action ? custErr(e, 'customers.err') : custErr(e)),
    stays: true,
    terms: (lists) => [
      chosen(lists)?.available_balance,
      lists.debts.filter((debt) => typed[debt.id]).map((debt) => [debt.id, outstandingOf(debt)]),
    ],
  });
  const { payments, debts } = data ?? {};
  const payment = data && chosen(data);
  const listed = Object.fromEntries((debts ?? []).map(({ id }) => [id, typed[id] ?? '']));
  const { allocations, remaining, over, ready } = allocationOf(listed, payment?.available_balance ?? 0);
  const pick = (id: string) => {
    setPicked(id);
    setTyped({});
  };
  const save = async () => {
    if (!payment) return;
    const allocation = { customer: customerId, payment: payment.id, allocations };
    await act('save', () => allocatePayment(allocation), onSaved);
  };
  const error = record.refusal ?? (data ? record.error : null);
  return (
    <BottomSheet
      visible={visible}
      title={t('mobile.cust3.adv.allocate_title')}
      sub={t('mobile.cust3.adv.allocate_hint')}
      onClose={() => busy === null && onClose()} // a second sheet could book the same money again
      most="88%"
      foot={
        <>
          {payment && (
            <Text style={[kit.strong, over && { color: colors.danger }]}>
              {t('mobile.cust3.adv.remaining', {
                remaining: money(remaining),
                available: money(payment.available_balance),
              })}
            </Text>
          )}
          {error && <ErrorLine text={error} />}
          <Button
            label={t('mobile.cust3.adv.allocate_save')}
            size="l"
            disabled={!payment || !ready}
            busy={busy !== null}
            onPress={save}
          />
        </>
      }
    >
      {!data && <PageState inline error={record.error} onRetry={() => record.reload()} />}
      {payments?.length === 0 && <Text style={kit.muted}>{t('mobile.cust3.adv.no_advances')}</Text>}
      <Sending value={record.sending}>
        {!!payments?.length && (
          <>
            <FieldLabel>{t('mobile.cust3.adv.pick_payment')}</FieldLabel>
            <View style={styles.choices} accessibilityRole="radiogroup">
              {payments.map((one) => (
                <Choice key={one.id} payment={one} on={one.id === payment?.id} onPick={pick} />
              ))}
            </View>
          </>
        )}
        {payment && debts?.length === 0 && <Text style={kit.muted}>{t('mobile.cust3.adv.no_receivables')}</Text>}
        {payment && (
          <View>
            {debts?.map((debt, i) => (
              <Debt key={debt.id} debt={debt} first={i === 0} typed={typed[debt.id] ?? ''} onType={setTyped} />
            ))}
          </View>
        )}
      </Sending>
    </BottomSheet>
  );
}

type DebtProps = {
  debt: UnpaidInvoice;
  first: boolean;
  typed: string;
  onType: (change: (typed: Record<string, string>) => Record<string, string>) => void;
};

/** Of hundreds of debts, a keystroke draws one. */
function Debt({ debt, first, typed, onType }: DebtProps) {
  const { t } = useTranslation();
  const { id, doc_no, due_date } = debt;
  return (
    <InnerRow
      first={first}
      title={doc_no || '—'}
      sub={joined(t('mobile.cust3.adv.outstanding', { v: money(outstandingOf(debt)) }), due_date && fmtDate(due_date))}
      right={
        <MoneyField
          accessibilityLabel={`${doc_no || '—'}: ${t('mobile.cust3.adv.amount')}`}
          comma="first"
          terse
          placeholder="0"
          value={typed}
          onChange={(text) => onType((all) => ({ ...all, [id]: text }))}
          style={styles.amount}
        />
      }
    />
  );
}

type ChoiceProps = { payment: UnallocatedPayment; on: boolean; onPick: (id: string) => void };

function Choice({ payment, on, onPick }: ChoiceProps) {
  const { t } = useTranslation();
  const { id, doc_no, created_at, amount, available_balance } = payment;
  return (
    <Tap role="radio" on={on} onPress={() => onPick(id)} style={[kit.card, styles.choice, on && styles.chosen]}>
      <RadioMark on={on} />
      <View style={kit.fill}>
        <Text style={kit.strong}>{joined(doc_no, created_at && fmtDate(created_at), money(amount))}</Text>
        <Text style={kit.muted}>{t('mobile.cust3.adv.available', { v: money(available_balance) })}</Text>
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  choices: { gap: 8 },
  choice: { ...kit.row, padding: 12 },
  chosen: { borderColor: colors.primary },
  amount: { width: 112, textAlign: 'right' },
});

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { UnsureError } from '@/core/sendOnce';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { FieldLabel } from '@/ui/form';
import { fmtDate, joined, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { MoneyField } from '@/ui/numberField';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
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

function Sheet({ visible, customerId, onClose, onSaved }: Props) {
  const { t } = useTranslation();
  const once = { focus: false, errorText: (e: unknown) => custErr(e) };
  const payments = useFresh(visible ? () => fetchUnallocatedPayments(customerId) : null, once);
  const debts = useFresh(visible ? () => fetchOpenReceivables(customerId) : null, once);
  const [picked, setPicked] = useState<string | null>(null);
  const [typed, setTyped] = useState<Record<string, string>>({});
  const { busy, error, run } = useAction((e) => custErr(e, 'customers.err'));

  const payment = payments.data?.find((one) => one.id === picked) ?? payments.data?.at(-1);
  const { allocations, remaining, over, ready } = allocationOf(typed, payment?.available_balance ?? 0);
  const pick = (id: string) => {
    setPicked(id);
    setTyped({});
  };
  const save = () =>
    run('save', async () => {
      if (!payment) return;
      await allocatePayment({ customer: customerId, payment: payment.id, allocations }).catch((e) => {
        if (e instanceof UnsureError && e.reason === 'earlier') retry(); // less is left now
        throw e;
      });
      onSaved();
    });
  const notLoaded = payments.error ?? debts.error;
  const current = !notLoaded && !payments.busy && !debts.busy; // by old lists the same money could be put there twice
  const retry = () => Promise.all([payments.reload(), debts.reload()]);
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
            disabled={!payment || !ready || !current}
            busy={busy !== null}
            onPress={save}
          />
        </>
      }
    >
      {notLoaded && <PageState inline error={notLoaded} onRetry={retry} />}
      {!payments.data && !payments.error && <PageState inline />}
      {payments.data?.length === 0 && <Text style={kit.muted}>{t('mobile.cust3.adv.no_advances')}</Text>}
      {payment && (
        <>
          <FieldLabel>{t('mobile.cust3.adv.pick_payment')}</FieldLabel>
          <View style={styles.choices} accessibilityRole="radiogroup">
            {payments.data?.map((one) => (
              <Choice key={one.id} payment={one} on={one.id === payment.id} onPick={pick} />
            ))}
          </View>
          {!debts.data && !debts.error && <PageState inline />}
          {debts.data?.length === 0 && <Text style={kit.muted}>{t('mobile.cust3.adv.no_receivables')}</Text>}
          <View>
            {debts.data?.map((debt, i) => (
              <Debt key={debt.id} debt={debt} first={i === 0} typed={typed[debt.id] ?? ''} onType={setTyped} />
            ))}
          </View>
        </>
      )}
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
      <Icon name={on ? 'radiobox-marked' : 'radiobox-blank'} size={22} color={on ? colors.primary : colors.textMuted} />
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

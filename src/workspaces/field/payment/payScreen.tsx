/*
 * Leads through taking money for three cases: a new payment, the edit of an existing one, and the
 * payment that goes with a delivery. The state decides which step is drawn, checked from the end
 * backwards: result, then signature, then the form. All three cases meet in one submit, which
 * picks the matching save function, and each save ends by setting the result. Failures stay on the
 * current step with an error, so the same values can be sent again.
 */
import { Stack } from 'expo-router';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { isRefusal } from '@/core/api';
import { lookNow, UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { timeLimit } from '@/core/timeLimit';
import { randomUUID } from '@/platform/device';
import { isConnected } from '@/platform/network';
import { tell } from '@/ui/dialog';
import { ownText } from '@/ui/errors';
import { money } from '@/ui/format';
import { numberOf, roundMoney, sumMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useStay } from '@/ui/useStay';
import type { PayMethod } from '@/workspaces/customers/receivables';
import { fetchSalesOrder } from '@/workspaces/sales/orders';
import { deliver } from '../deliver';
import { CustomerPickList } from '../gates';
import { inManats } from '../order/deliveryRules';
import { editPayment, type PaymentRow, requestPaymentChange } from '../payments';
import { NOT_SIGNED, type Signed, SignStep } from '../signStep';
import { changesOf, type EditForm, EditPaymentForm, editReason, methodLabel } from './editPaymentForm';
import { amountText, NEW_PAYMENT, NewPayment, type PaymentForm } from './newPayment';
import { useKassaBanks } from './payFields';
import { PaymentResult, type PayResult } from './result';
import { debtAfterEdit, type Payer, paidOf, payMethod } from './rules';
import { sendPayment } from './sendPayment';
import { usePayer } from './usePayer';
import { usePayRules } from './usePayRules';

const EDIT = 30_000;

type Props = {
  customer?: string;
  /** What a new payment starts with. */
  start?: Partial<PaymentForm>;
  /**
   * With a row given, the screen edits that payment instead of taking a new one.
   */
  edit?: PaymentRow;
  /**
   * The total is the sum of the order the customer agrees to, while the amount is what is paid of
   * it now.
   */
  delivery?: { order: string; doc?: string; total: number; amount: string; method: PayMethod };
};

/**
 * The amount is brought to two decimals and the reason starts empty, so an untouched form counts
 * as unchanged.
 */
const editFormOf = (row: PaymentRow): EditForm => ({
  typed: numberOf(row.amount).toFixed(2),
  method: payMethod(row.method),
  note: row.note ?? '',
  reason: null,
  otherReason: '',
});

/** The steps of a payment: amount, signature, what has become of it. Nothing leads back to an earlier one. */
export function PayScreen({ customer, start, edit, delivery }: Props) {
  const { t } = useTranslation();
  const close = useClose('/field');
  const [picked, setPicked] = useState<string | null>(customer ?? null);
  const { payer, error: loadError, reload } = usePayer(picked);
  const { rules } = usePayRules(picked !== null);
  const banks = useKassaBanks();
  const [form, setForm] = useState<PaymentForm>({ ...NEW_PAYMENT, ...start });
  const [editForm, setEditForm] = useState<EditForm | null>(edit ? editFormOf(edit) : null);
  // Null means the amount isn't settled yet. A delivery brings its amount along and starts at the
  // signature. Zero isn't null, so a delivery without money is still signed for.
  const [signFor, setSignFor] = useState<number | null>(delivery ? paidOf(delivery.amount) : null);
  // The payer is kept together with the result, so the receipt shows the figures from before the
  // payment even if the payer is reloaded.
  const [done, setDone] = useState<{ result: PayResult; payer: Payer } | null>(null);
  // Made once per screen and sent again with each retry. A new one for each attempt would let a
  // payment whose answer was lost be counted twice.
  const [clientRef] = useState(randomUUID);
  const [opened] = useState(Date.now);
  const unsure = useRef<UnsureError>(null); // as long as nobody knows whether the order is delivered
  const { busy, error, setError, run } = useAction(ownText);
  useStay(busy !== null);
  const mayTake = useAuthStore(({ claims }) => hasPerm(claims, 'ar.write'));

  // The right to take money is asked only for a new payment. An edit and a delivery pass without
  // it, and a finished payment keeps its receipt even if the right is gone by then.
  if (!(mayTake || edit || delivery || done)) return <PageState error={t('mobile.common.no_right')} />;
  if (!picked) return <CustomerPickList onPick={({ id }) => setPicked(id)} />;
  if (done) {
    return (
      <>
        <Stack.Screen options={{ title: t('mobile.pay.receipt_title') }} />
        <PaymentResult {...done} customerId={picked} onClose={close} />
      </>
    );
  }
  if (!payer) return <PageState error={loadError} onRetry={reload} />;

  // Whoever can edit the payment directly doesn't ask, even if a request would be allowed too.
  const asks = edit?.kind === 'payment' && edit.can_request === true && !edit.can_edit;
  // The case at hand wins: the delivery's method, then the edited one, then that of the new form.
  const method = delivery?.method ?? editForm?.method ?? form.method;

  const setResult = (result: PayResult) => setDone({ result, payer }); // whatever the server says of him later
  const saveEdit = async (row: PaymentRow, values: EditForm, paid: number, signed: Signed) => {
    const body = {
      amount: paid.toFixed(2),
      method: values.method,
      note: values.note.trim() || null,
      reason: editReason(row, values),
      ...signed,
    };
    if (asks) {
      const sent = await requestPaymentChange({ id: row.id, change: { kind: 'edit', ...body } });
      // For a request the new debt is worked out here from the original row, and that row goes
      // along as the one asked about.
      const debtAfter = debtAfterEdit(payer.debt, row, paid);
      setResult({ row: sent, paid, method, debtAfter, asked: row });
    } else {
      const saved = await timeLimit(EDIT, (signal) => editPayment(row, body, signal));
      setResult({ row: saved, paid, method, debtAfter: numberOf(saved.debt_after) });
    }
  };
  const saveDelivery = async ({ order, total }: NonNullable<Props['delivery']>, paid: number, signed: Signed) => {
    // Only a definite no stops here. If the check itself fails, the answer is null and the sending
    // is tried. After an unclear attempt its message is shown again, because the order may already
    // be delivered.
    if ((await isConnected().catch(() => null)) === false)
      return setError(unsure.current?.message ?? t('mobile.deliver.need_net'));
    // A refusal is passed on as it is. Any other failure of this look gives way to the earlier
    // doubt, which tells the user more than a plain network error.
    const now = await lookNow((signal) => fetchSalesOrder(order, signal)).catch((e) => {
      throw isRefusal(e) ? e : (unsure.current ?? e);
    });
    // A completed order skips this check, since an earlier attempt may have delivered it and
    // deliver still has to report that. Both sums are rounded first, so float noise isn't taken
    // for a changed order.
    if (now.status !== 'completed' && roundMoney(numberOf(inManats(now))) !== roundMoney(total)) {
      tell(t('mobile.common.changed')); // the customer has signed for another sum
      return close();
    }
    const payment = { amount: paid.toFixed(2), method, ...signed, client_ref: clientRef };
    const { payment: row, unpaid } = await deliver(order, payment, opened).catch((e) => {
      // Any other error clears the doubt, so an old message doesn't outlive a clear answer.
      unsure.current = e instanceof UnsureError ? e : null;
      throw e;
    });
    // Without a figure from the server, the order is added to the debt and the payment taken off:
    // 100 + 60 - 40 = 120.
    const debtAfter = row?.debt_after != null ? numberOf(row.debt_after) : sumMoney([payer.debt, total, -paid]);
    setResult({ row, paid, method, debtAfter, delivered: true, unpaid });
  };
  const saveNew = async (paid: number, signed: Signed) => {
    // The time is taken anew with each attempt, while the reference stays the same. A bank goes
    // along only if the method isn't cash.
    const payment = {
      customer_id: picked,
      amount: paid.toFixed(2),
      method,
      note: form.note.trim() || null,
      ...signed,
      client_ref: clientRef,
      taken_at: new Date().toISOString(),
      ...(method !== 'cash' && form.bank ? { cash_location_id: form.bank } : null),
    };
    const row = await sendPayment(payment, payer.name);
    // A null row means that the payment waits on the phone. The debt is then the known one less
    // the payment, and below zero it is an advance.
    const debtAfter = row?.debt_after != null ? numberOf(row.debt_after) : sumMoney([payer.debt, -paid]);
    setResult({ row, paid, method, debtAfter, offline: row === null });
  };
  const submit = (paid: number, signed: Signed) =>
    run('pay', () => {
      // An edit comes first; with neither edit nor delivery the payment is a new one.
      if (edit && editForm) return saveEdit(edit, editForm, paid, signed);
      return delivery ? saveDelivery(delivery, paid, signed) : saveNew(paid, signed);
    });

  // This comes before the forms, so once an amount is set the signature step stays until the
  // result replaces it.
  if (signFor !== null) {
    return (
      <>
        <Stack.Screen options={{ title: t(delivery ? 'mobile.deliver.pay_title' : 'mobile.pay.sign_title') }} />
        <SignStep
          customer={payer.name}
          about={
            delivery && (
              <Text style={kit.text}>
                {t('mobile.deliver.pay_for', { doc: delivery.doc ?? '', amount: money(delivery.total) })}
              </Text>
            )
          }
          amount={signFor}
          method={methodLabel(method)}
          required={rules.signature_required}
          confirmLabel={t('mobile.pay.confirm')}
          busy={busy !== null}
          error={error}
          onSign={(signed) => submit(signFor, signed)}
        />
      </>
    );
  }
  if (edit && editForm) {
    const next = () => {
      const paid = paidOf(editForm.typed);
      // Only a new amount needs a new signature. A change of method or note is sent at once,
      // marked as not signed.
      if (changesOf(edit, editForm).amount) return setSignFor(paid);
      return submit(paid, NOT_SIGNED);
    };
    return (
      <>
        <Stack.Screen options={{ title: t('mobile.pay.edit_title', { doc: edit.doc_no ?? '' }) }} />
        <EditPaymentForm
          payer={payer}
          row={edit}
          form={editForm}
          set={(change) => setEditForm({ ...editForm, ...change })}
          asks={asks}
          busy={busy !== null}
          error={error}
          onNext={next}
        />
      </>
    );
  }
  // Changes are merged into the newest form state, so the bank picker's own report can't overwrite
  // something typed in the same moment.
  return (
    <NewPayment
      key={picked}
      payer={payer}
      form={form}
      set={(change) => setForm((now) => ({ ...now, ...change }))}
      settings={rules}
      banks={banks}
      onChangeCustomer={
        customer
          ? undefined
          : () => {
              // The form goes back to its defaults together with the customer, so an amount or
              // note meant for one is not carried to the next.
              setForm(NEW_PAYMENT);
              setPicked(null);
            }
      }
      onNext={() => setSignFor(paidOf(amountText(form, payer.debt)))}
    />
  );
}

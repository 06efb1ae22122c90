import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ownText } from '@/ui/errors';
import { money } from '@/ui/format';
import { numberOf, sumMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { AmountStep, type HandedForm, paidNow } from '@/workspaces/field/handedOrder/amountStep';
import { ClosedOrder } from '@/workspaces/field/handedOrder/closedOrder';
import { deliverHandedOrder, findHandedOrder, type HandedOrder } from '@/workspaces/field/handedOrders';
import { methodLabel } from '@/workspaces/field/payment/editPaymentForm';
import { useKassaBanks } from '@/workspaces/field/payment/payFields';
import { usePayRules } from '@/workspaces/field/payment/usePayRules';
import { NOT_SIGNED, type Signed, SignStep } from '@/workspaces/field/signStep';

/** Hands an order of the warehouse to its customer, and takes what he pays for it. */
export default function DeliverHanded() {
  const { id = '' } = useParams<{ id?: string }>();
  return <Delivery key={id} id={id} />;
}

function Delivery({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose('/field/handed');
  const record = useRecord(async () => ({ order: await findHandedOrder(id) }), {
    focus: false,
    stays: true,
    errorText: ownText,
    terms: ({ order }) => order && [order.total, order.lines.map(({ product_id, qty }) => [product_id, qty])],
  });
  const [closed, setClosed] = useState<{ order: HandedOrder; taken: number } | null>(null);
  const banks = useKassaBanks();
  const { rules, settled } = usePayRules();
  const { busy: asking, run } = useAction();
  const [chosen, setForm] = useState<HandedForm>({ preset: 'full', typed: '', method: 'cash', bank: null, note: '' });
  const [signs, setSigns] = useState<number | null>(null); // for this amount
  const order = record.data?.order;
  const total = numberOf(order?.total);
  const form = chosen.preset === 'full' ? { ...chosen, typed: total.toFixed(2) } : chosen; // whatever it costs by now
  const paid = paidNow(form);
  const signing = signs === paid;
  const over = closed ?? (order?.status === 'completed' ? { order, taken: signs ?? 0 } : null);
  useHeader({
    title: t(over ? 'mobile.field.ho_closed' : signing ? 'mobile.pay.sign_title' : 'mobile.field.ho_deliver_title'),
  });

  if (over) return <ClosedOrder {...over} method={form.method} onClose={close} />;
  if (!order) {
    const error = record.data ? t('mobile.field.ho_not_found') : record.error;
    return <PageState error={error} onRetry={() => record.reload()} />;
  }
  const { method, bank } = form;
  const send = (signed: Signed) => {
    const delivery = {
      paid_amount: paid.toFixed(2),
      method,
      ...signed,
      note: form.note.trim() || null,
      ...(method !== 'cash' && bank ? { cash_location_id: bank } : null),
    };
    return record.act(
      'deliver',
      () => deliverHandedOrder({ id, delivery }),
      (delivered) => delivered && setClosed({ order: delivered, taken: paid }),
    );
  };
  const next = async () => {
    if (paid <= 0) return send(NOT_SIGNED);
    await run('rules', settled); // whether the customer has to sign
    setSigns(paid);
  };

  if (!signing) {
    return (
      <AmountStep
        order={order}
        form={form}
        set={(change) => setForm((now) => ({ ...now, ...change }))}
        settings={rules}
        banks={banks}
        busy={record.busy !== null || asking !== null}
        error={record.refusal}
        onNext={next}
      />
    );
  }
  const left = sumMoney([total, -paid]);
  return (
    <SignStep
      customer={order.customer_name || order.customer_phone || ''}
      about={
        <>
          <Text style={kit.text}>{t('mobile.field.ho_sign_for', { doc: order.doc_no ?? '' })}</Text>
          {left > 0 && <Text style={kit.muted}>{`${t('mobile.field.ho_to_debt')}: ${money(left)}`}</Text>}
        </>
      }
      amount={paid}
      method={methodLabel(method)}
      required={rules.signature_required}
      confirmLabel={t('mobile.field.ho_confirm_deliver')}
      busy={record.busy !== null}
      error={record.refusal}
      onSign={send}
    />
  );
}

import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ownText } from '@/ui/errors';
import { money } from '@/ui/format';
import { numberOf, sumMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { AmountStep, type HandedForm, paidNow } from '@/workspaces/field/handedOrder/amountStep';
import { ClosedOrder } from '@/workspaces/field/handedOrder/closedOrder';
import { deliverHandedOrder, findHandedOrder, type HandedOrder } from '@/workspaces/field/handedOrders';
import { methodLabel } from '@/workspaces/field/payment/editPaymentForm';
import { useKassaBanks } from '@/workspaces/field/payment/payFields';
import { fetchPaySettings, NO_RULES } from '@/workspaces/field/payments';
import { NOT_SIGNED, type Signed, SignStep } from '@/workspaces/field/signStep';

/** Hands an order of the warehouse to its customer, and takes what he pays for it. */
export default function DeliverHanded() {
  const { t } = useTranslation();
  const { id = '' } = useParams<{ id?: string }>();
  const found = useFresh(async () => ({ order: await findHandedOrder(id) }), {
    question: id,
    focus: false,
    errorText: ownText,
  });
  const order = found.data?.order;
  if (!order)
    return <PageState error={found.data ? t('mobile.field.ho_not_found') : found.error} onRetry={found.reload} />;
  return <Delivery key={id} order={order} />;
}

function Delivery({ order }: { order: HandedOrder }) {
  const { t } = useTranslation();
  const close = useClose('/field/handed');
  const banks = useKassaBanks();
  const [settings, setSettings] = useState(NO_RULES);
  const [form, setForm] = useState<HandedForm>({
    preset: 'full',
    typed: numberOf(order.total).toFixed(2),
    method: 'cash',
    bank: null,
    note: '',
  });
  const [signs, setSigns] = useState(false);
  const [closed, setClosed] = useState(order.status === 'completed' ? { order, taken: 0 } : null);
  const { busy, error, run } = useAction(ownText);
  useStay(busy !== null);
  useEffect(() => {
    fetchPaySettings().then(setSettings, () => {});
  }, []);
  useHeader({
    title: t(closed ? 'mobile.field.ho_closed' : signs ? 'mobile.pay.sign_title' : 'mobile.field.ho_deliver_title'),
  });

  const paid = paidNow(form);
  const { method, bank } = form;
  const send = (signed: Signed) =>
    run('deliver', async () => {
      const delivery = {
        paid_amount: paid.toFixed(2),
        method,
        ...signed,
        note: form.note.trim() || null,
        ...(method !== 'cash' && bank ? { cash_location_id: bank } : null),
      };
      const delivered = await deliverHandedOrder({ id: order.id, delivery });
      if (delivered) setClosed({ order: delivered, taken: paid });
    });

  if (closed) return <ClosedOrder order={closed.order} taken={closed.taken} onClose={close} />;
  if (!signs) {
    return (
      <AmountStep
        order={order}
        form={form}
        set={(change) => setForm((now) => ({ ...now, ...change }))}
        settings={settings}
        banks={banks}
        busy={busy !== null}
        error={error}
        onNext={async () => (paid > 0 ? setSigns(true) : send(NOT_SIGNED))}
      />
    );
  }
  const left = sumMoney([order.total, -paid]);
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
      required={settings.signature_required}
      confirmLabel={t('mobile.field.ho_confirm_deliver')}
      busy={busy !== null}
      error={error}
      onSign={send}
    />
  );
}

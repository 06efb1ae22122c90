import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChoiceChips, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { dotted, isBadMoney, num, numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import { dueOf } from '@/workspaces/restaurant/order/rules';
import {
  fetchOrder,
  PAYMENT_TYPES,
  type PaymentType,
  payOrder,
  type RestaurantOrder,
} from '@/workspaces/restaurant/orders';
import { payTypeText } from '@/workspaces/restaurant/texts';

export default function PayScreen() {
  const { order } = useParams<{ order: string }>();
  return <Pay key={order} id={order} />;
}

type Form = { type: PaymentType; amount: string; tip: string };
const START: Form = { type: 'cash', amount: '', tip: '0' };
const toForm = (order: RestaurantOrder): Form => {
  const due = dueOf(order);
  return { ...START, amount: due > 0 ? due.toFixed(2) : '0' };
};

/** One payment of a bill: all that is left, or a part of it. */
function Pay({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/restaurant/pos/[id]', params: { id } });
  const order = useForm(() => fetchOrder(id), toForm, START, {
    errorText: restErr,
    proposes: true,
    terms: ({ total, paid_total }) => [total, paid_total].map(Number),
  });
  const { form, set, data } = order;
  const isPayable = !isBadMoney(form.amount) && num(form.amount) > 0;

  const pay = () => {
    if (!isPayable) return order.refuse(t('mobile.rest2.pos.err_amount'));
    if (isBadMoney(form.tip)) return order.refuse(t('mobile.crm2.bad_number'));
    const payment = { type: form.type, amount: dotted(form.amount), tip: dotted(form.tip) || '0' };
    return order.act('pay', () => payOrder(id, payment), close);
  };
  return (
    <FormScreen saveLabel={t('mobile.rest2.pos.take_payment')} onSave={pay} record={order} disabled={!isPayable}>
      <FormSection icon="receipt" title={t('mobile.rest2.pos.total')}>
        <Pair label={t('mobile.rest2.pos.total')} value={money(data?.total)} bold="both" />
        {numberOf(data?.paid_total) > 0 && <Pair label={t('mobile.rest2.pos.paid')} value={money(data?.paid_total)} />}
      </FormSection>
      <FormSection icon="cash" title={t('mobile.rest2.pos.pay')}>
        <ChoiceChips
          label={t('mobile.rest2.pos.pay_type')}
          options={PAYMENT_TYPES}
          selected={form.type}
          onSelect={(type) => set({ type })}
          labelOf={payTypeText}
        />
        <MoneyField label={t('mobile.rest2.pos.amount')} value={form.amount} onChange={(amount) => set({ amount })} />
        <MoneyField label={t('mobile.rest2.pos.tip')} value={form.tip} onChange={(tip) => set({ tip })} />
        <Text style={kit.muted}>{t('mobile.rest2.pos.split_hint')}</Text>
      </FormSection>
    </FormScreen>
  );
}

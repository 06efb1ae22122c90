import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { dotted, isBadMoney } from '@/ui/numbers';
import { useLeave } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import { startOrder } from '@/workspaces/restaurant/opening';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const START = { name: '', phone: '', address: '', fee: '0' };

export default function NewOrderScreen() {
  const { mode, rid } = useParams<{ mode?: string; rid?: string }>();
  return <NewOrder key={`${mode} ${rid}`} isDelivery={mode === 'delivery'} asked={rid} />;
}

/** Who gets an order that is taken along, or brought somewhere. */
function NewOrder({ isDelivery, asked }: { isDelivery: boolean; asked?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const place = useRestaurant();
  const order = useForm(null, () => START, START, { errorText: restErr });
  const { form, set } = order;

  const save = () => {
    const restaurant_id = asked ?? place.rid;
    if (!restaurant_id) return order.refuse(place.whyNone());
    if (isDelivery && isBadMoney(form.fee)) return order.refuse(t('mobile.crm2.bad_number'));
    const customer = {
      restaurant_id,
      customer_name: form.name.trim() || null,
      customer_phone: form.phone.trim() || null,
    };
    const body = isDelivery
      ? {
          ...{ ...customer, order_mode: 'delivery' },
          ...{ delivery_address: form.address.trim() || null, delivery_fee: dotted(form.fee) || '0' },
        }
      : { ...customer, order_mode: 'takeaway' };
    return order.act(
      'save',
      () => startOrder(body),
      ({ id }) => leave(() => router.replace({ pathname: '/restaurant/pos/[id]', params: { id } })),
    );
  };
  return (
    <FormScreen saveLabel={t('mobile.rest2.pos.open')} onSave={save} record={order}>
      <FormSection
        icon={isDelivery ? 'moped-outline' : 'shopping-outline'}
        title={t(isDelivery ? 'mobile.rest2.pos.delivery' : 'mobile.rest2.pos.takeaway')}
      >
        <Field label={t('mobile.rest2.pos.customer_name')} value={form.name} onChangeText={(name) => set({ name })} />
        <Field
          label={t('mobile.rest2.pos.customer_phone')}
          keyboardType="phone-pad"
          value={form.phone}
          onChangeText={(phone) => set({ phone })}
        />
        {isDelivery && (
          <>
            <Field
              label={t('mobile.rest2.pos.address')}
              multiline
              value={form.address}
              onChangeText={(address) => set({ address })}
            />
            <MoneyField label={t('mobile.rest2.pos.delivery_fee')} value={form.fee} onChange={(fee) => set({ fee })} />
          </>
        )}
      </FormSection>
    </FormScreen>
  );
}

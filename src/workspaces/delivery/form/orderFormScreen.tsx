import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { leadsToEarlier } from '@/ui/earlier';
import { Across, ChoiceChips, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import { PinMap } from '@/ui/pinMap';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { fetchLiveCouriers } from '../couriers';
import { deliveryErr } from '../errors';
import { createOrder, fetchCustomerDefaults, fetchOrder, isEditable, patchOrder, SLOTS, SOURCES } from '../orders';
import { useDeliveryText } from '../text';
import { CustomerField } from './customerField';
import { GoodsLine, GoodsSearch } from './goods';
import {
  bodyOf,
  changed,
  changesOf,
  type Fault,
  type OrderForm as Form,
  type FormCustomer,
  faultOf,
  fixedOf,
  formOf,
  goodsTotal,
  isFree,
  lineAsSent,
  NEW_ORDER,
  newLine,
  withCustomer,
  withDefaults,
  withoutCustomer,
} from './orderForm';

const cardOf = (id: string) => ({ pathname: '/manage/delivery/order/[id]' as const, params: { id } });
const PAYMENTS = ['cash', 'card', 'prepaid'] as const;

/** Writes a delivery, or changes one. */
export function OrderForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const router = useRouter();
  const leave = useLeave();
  const record = useForm(id ? () => fetchOrder(id) : null, formOf, NEW_ORDER, {
    errorText: deliveryErr,
    terms: (there) => [isEditable(there), formOf(there)],
    rows: { lines: lineAsSent },
  });
  const { data: order, set, refuse } = record;
  const editable = !order || isEditable(order);
  const form = editable ? record.form : { ...record.form, ...fixedOf(order) };
  const [seen, setSeen] = useState<Fault[]>([]);
  const couriers = useFresh(id ? null : fetchLiveCouriers, { focus: false }).data?.couriers ?? [];
  const change = (to: (now: Form) => Form) => set((now) => changed(now, to(now)));

  const pick = async (customer: FormCustomer) => {
    let asked: Form | undefined;
    change((now) => {
      asked = withCustomer(now, customer);
      return asked;
    });
    const defaults = await fetchCustomerDefaults(customer.id).catch(() => null);
    if (defaults) change((now) => withDefaults(now, customer.id, defaults, asked));
  };
  const faultText = (fault: Fault) => {
    if (fault === 'bad_number') return t('mobile.crm2.bad_number');
    const names = form.lines.filter(isFree).map((line) => line.product.name);
    return dl(fault, fault === 'zero_price_warning' ? { names: names.join(', ') } : undefined);
  };
  const submit = () => {
    const fault = faultOf(form, editable, seen);
    if (fault) {
      setSeen((known) => [...known, fault]);
      return refuse(faultText(fault));
    }
    const save = () =>
      id
        ? patchOrder(id, changesOf(form, editable))
        : createOrder(bodyOf(form)).catch(leadsToEarlier((there) => router.navigate(cardOf(there))));
    return record.act('save', save, (saved) => leave(() => router.dismissTo(cardOf(saved.id))));
  };
  const windows = [
    ...SLOTS,
    ...(form.time_window && !SLOTS.some((one) => one === form.time_window) ? [form.time_window] : []),
  ];
  return (
    <FormScreen saveLabel={dl('save')} onSave={submit} record={record}>
      <FormSection icon="account-outline" title={dl('sec_customer')}>
        <FieldLabel required>{dl('customer_pick')}</FieldLabel>
        <CustomerField form={form} onPick={pick} onClear={() => change(withoutCustomer)} />
        <ChoiceChips
          label={dl('source')}
          options={SOURCES}
          selected={form.source}
          onSelect={(source) => set({ source })}
          labelOf={(one) => dl(`src_${one}`)}
        />
        <Field label={dl('address')} required value={form.address} onChangeText={(address) => set({ address })} />
        <Across>
          {(['flat', 'floor', 'entrance'] as const).map((name) => (
            <Field
              key={name}
              label={dl(name)}
              value={form[name]}
              onChangeText={(text) => set({ [name]: text })}
              maxLength={30}
            />
          ))}
        </Across>
        <SelectField
          title={dl('time_window')}
          captioned
          icon="clock-outline"
          options={[{ id: '', label: dl('tw_any') }, ...windows.map((one) => ({ id: one, label: one }))]}
          selectedId={form.time_window}
          onSelect={(window) => set({ time_window: window ?? '' })}
        />
        <FieldLabel>{dl('payment')}</FieldLabel>
        {editable ? (
          <ChoiceChips
            options={PAYMENTS}
            selected={form.payment_type}
            onSelect={(payment_type) => set({ payment_type })}
            labelOf={(one) => dl(`pay_${one}`)}
          />
        ) : (
          <Text style={kit.text}>{dl(order?.on_credit ? 'pay_credit' : `pay_${form.payment_type}`)}</Text>
        )}
        <MoneyField
          label={dl('fee')}
          placeholder={dl('fee_default')}
          value={form.delivery_fee}
          onChange={(delivery_fee) => set({ delivery_fee })}
          comma="keep"
          editable={editable}
        />
        {!id && (
          <SelectField
            title={dl('courier')}
            captioned
            icon="moped-outline"
            options={[{ id: null, label: '—' }, ...couriers.map(({ id, name }) => ({ id, label: name }))]}
            selectedId={form.courier_id}
            onSelect={(courier_id) => set({ courier_id })}
          />
        )}
        <ToggleRow title={dl('urgent')} value={form.urgent} onChange={(urgent) => set({ urgent })} />
        <Field label={dl('note')} value={form.note} onChangeText={(note) => set({ note })} multiline />
      </FormSection>
      <FormSection icon="map-marker-outline" title={dl('pin_on_map')}>
        <PinMap key={form.customer?.id} value={form.pin} onChange={(pin) => set({ pin })} />
      </FormSection>
      <FormSection icon="package-variant-closed" title={dl('sec_products')}>
        {order?.sales_order_id && <Text style={kit.muted}>{dl('linked_note')}</Text>}
        {editable && (
          <GoodsSearch onPick={(product) => set(({ lines }) => ({ lines: [...lines, newLine(product)] }))} />
        )}
        {form.lines.map((line) => (
          <GoodsLine
            key={line.key}
            line={line}
            editable={editable}
            onRemove={() => set(({ lines }) => ({ lines: lines.filter((one) => one.key !== line.key) }))}
            onChange={(next) => {
              if (next.unit_price !== line.unit_price)
                setSeen((known) => known.filter((one) => one !== 'zero_price_warning'));
              set(({ lines }) => ({ lines: lines.map((one) => (one.key === line.key ? next : one)) }));
            }}
          />
        ))}
        <Text style={[kit.strong, { textAlign: 'right' }]}>
          {`${dl('goods_total')}: ${money(goodsTotal(form.lines))}`}
        </Text>
      </FormSection>
    </FormScreen>
  );
}

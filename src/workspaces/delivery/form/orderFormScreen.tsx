import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { leadsToEarlier } from '@/ui/earlier';
import { Across, ChoiceChips, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { PinMap } from '@/ui/pinMap';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { fetchLiveCouriers } from '../couriers';
import {
  createOrder,
  fetchCustomerDefaults,
  fetchOrder,
  isEditable,
  type OfficeOrder,
  patchOrder,
  SLOTS,
  SOURCES,
} from '../orders';
import { deliveryError, useDeliveryText } from '../text';
import { CustomerField } from './customerField';
import { GoodsLine, GoodsSearch } from './goods';
import {
  bodyOf,
  changesOf,
  type Fault,
  type OrderForm as Form,
  type FormCustomer,
  faultOf,
  formOf,
  goodsTotal,
  isFree,
  NEW_ORDER,
  withCustomer,
  withDefaults,
  withoutCustomer,
} from './orderForm';

const cardOf = (id: string) => ({ pathname: '/manage/delivery/order/[id]' as const, params: { id } });
const PAYMENTS = ['cash', 'card', 'prepaid'] as const;

/** Writes a delivery, or changes one. */
export function OrderForm({ id }: { id?: string }) {
  const { data, error, reload } = useFresh(id ? () => fetchOrder(id) : null, {
    focus: false,
    errorText: deliveryError,
  });
  if (!id) return <Filled order={null} />;
  return data ? <Filled order={data} /> : <PageState error={error} onRetry={reload} />;
}

function Filled({ order }: { order: OfficeOrder | null }) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const router = useRouter();
  const leave = useLeave();
  const [form, setForm] = useState<Form>(() => (order ? formOf(order) : NEW_ORDER));
  const [seen, setSeen] = useState<Fault[]>([]);
  const { busy, error, setError, run } = useAction(deliveryError);
  const couriers = useFresh(order ? null : fetchLiveCouriers, { focus: false }).data?.couriers ?? [];
  const editable = !order || isEditable(order);
  const nextKey = useRef(form.lines.length);
  const set = (change: Partial<Form>) => setForm((now) => ({ ...now, ...change }));

  const pick = async (customer: FormCustomer) => {
    let asked: Form | undefined;
    setForm((now) => {
      asked = withCustomer(now, customer);
      return asked;
    });
    const defaults = await fetchCustomerDefaults(customer.id).catch(() => null);
    if (defaults) setForm((now) => withDefaults(now, customer.id, defaults, asked));
  };
  const faultText = (fault: Fault) => {
    if (fault === 'bad_number') return t('mobile.crm2.bad_number');
    const names = form.lines.filter(isFree).map((line) => line.product.name);
    return dl(fault, fault === 'zero_price_warning' ? { names: names.join(', ') } : undefined);
  };
  const submit = async () => {
    const fault = faultOf(form, editable, seen);
    if (fault) {
      setSeen((known) => [...known, fault]);
      return setError(faultText(fault));
    }
    await run('save', async () => {
      const saved = order
        ? await patchOrder(order.id, changesOf(form, editable))
        : await createOrder(bodyOf(form)).catch(leadsToEarlier((id) => router.navigate(cardOf(id))));
      leave(() => router.replace(cardOf(saved.id)));
    });
  };
  const windows = [
    ...SLOTS,
    ...(form.time_window && !SLOTS.some((one) => one === form.time_window) ? [form.time_window] : []),
  ];
  return (
    <FormScreen saveLabel={dl('save')} onSave={submit} saving={busy !== null} error={error}>
      <FormSection icon="account-outline" title={dl('sec_customer')}>
        <FieldLabel required>{dl('customer_pick')}</FieldLabel>
        <CustomerField form={form} onPick={pick} onClear={() => setForm(withoutCustomer)} />
        <FieldLabel>{dl('source')}</FieldLabel>
        <ChoiceChips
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
        {!order && (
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
          <GoodsSearch
            onPick={(product) => {
              const line = { key: nextKey.current++, product, qty: '1', unit_price: String(product.sale_price) };
              setForm((now) => ({ ...now, lines: [...now.lines, { ...line, serial_no: '' }] }));
            }}
          />
        )}
        {form.lines.map((line) => (
          <GoodsLine
            key={line.key}
            line={line}
            editable={editable}
            onRemove={() => setForm((now) => ({ ...now, lines: now.lines.filter((one) => one.key !== line.key) }))}
            onChange={(changed) => {
              if (changed.unit_price !== line.unit_price)
                setSeen((known) => known.filter((one) => one !== 'zero_price_warning'));
              setForm((now) => ({ ...now, lines: now.lines.map((one) => (one.key === line.key ? changed : one)) }));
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

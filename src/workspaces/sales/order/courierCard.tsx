import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { Note } from '@/ui/cards';
import { Field } from '@/ui/form';
import { fmtDateTime, joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Tone, toneOf } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import type { CourierDelivery } from '../orderRecord';
import { COURIER_ACTIVE, fetchHandoverCouriers, sendToCourier } from '../orders';
import type { OrderCard } from './useOrderCard';

const TONES: Partial<Record<string, Tone>> = {
  picking: 'orange',
  on_the_way: 'blue',
  delivered: 'green',
  returned: 'red',
};

/** The goods have come back, but are still with the courier. */
const awaitsRestock = (delivery?: CourierDelivery | null) => delivery?.status === 'returned' && !delivery.restocked;

/** Whether an order can be given to the delivery office now. */
export const canGoToCourier = (status: string, delivery?: CourierDelivery | null) =>
  ['confirmed', 'preparing', 'ready'].includes(status) &&
  !COURIER_ACTIVE.includes(delivery?.status ?? '') &&
  !awaitsRestock(delivery);

/** How the delivery of an order stands, and the form that gives the order to a courier. */
export function CourierCard({ card }: { card: OrderCard }) {
  const { status, courier_delivery: delivery } = card.order;
  return (
    <>
      {delivery && <DeliverySummary delivery={delivery} />}
      {card.rights.approve && canGoToCourier(status, delivery) && <SendForm card={card} />}
    </>
  );
}

function DeliverySummary({ delivery }: { delivery: CourierDelivery }) {
  const { t } = useTranslation();
  const { status, departed_at, cancel_reason } = delivery;
  const courier = `${t('mobile.sales2.courier')}: ${delivery.courier_name || t('mobile.sales2.courier_unassigned')}`;
  const returned = t('mobile.sales2.courier_returned', { reason: delivery.return_reason ?? '' }).trim();
  return (
    <Panel
      title={`📦 ${delivery.doc_no || '—'}`}
      right={<Pill label={codeText('mobile.sales2.dl_', status)} tone={toneOf(TONES, status)} />}
    >
      <Text style={kit.text}>{joined(courier, delivery.time_window)}</Text>
      {delivery.address ? <Text style={kit.muted}>{delivery.address}</Text> : null}
      {status === 'on_the_way' && departed_at && (
        <Note tint="blue">{t('mobile.sales2.courier_departed', { at: fmtDateTime(departed_at) })}</Note>
      )}
      {COURIER_ACTIVE.includes(status) && <Note>{t('mobile.sales2.courier_completes_hint')}</Note>}
      {status === 'returned' && (
        <Note tint="red">
          {awaitsRestock(delivery) ? `${returned} ${t('mobile.sales2.courier_restock_first')}` : returned}
        </Note>
      )}
      {status === 'cancelled' && cancel_reason && <Note>{cancel_reason}</Note>}
    </Panel>
  );
}

function SendForm({ card }: { card: OrderCard }) {
  const { t } = useTranslation();
  const couriers = useFresh(fetchHandoverCouriers, { focus: false }).data ?? [];
  const [courier, setCourier] = useState<string | null>(null);
  const [typed, setTyped] = useState<string | null>(null);
  const [timeWindow, setTimeWindow] = useState('');
  const { order, busy, act } = card;
  const address = typed ?? (order.delivery_address || order.customer_address || '');
  const send = () => {
    const body = { courier_id: courier, address: address.trim(), time_window: timeWindow.trim() || null };
    const name = couriers.find(({ id }) => id === courier)?.name ?? null;
    return act(
      'courier',
      () => sendToCourier(order.id, body, name),
      () => {
        setCourier(null);
        setTyped(null);
        setTimeWindow('');
      },
    );
  };
  return (
    <View style={{ gap: 10 }}>
      <SelectField
        title={t('mobile.sales2.courier')}
        captioned
        icon="moped-outline"
        options={[
          { id: null, label: t('mobile.sales2.courier_dispatcher') },
          ...couriers.map(({ id, name }) => ({ id, label: name })),
        ]}
        selectedId={courier}
        onSelect={setCourier}
      />
      <Field
        label={t('mobile.sales2.courier_address')}
        value={address}
        onChangeText={setTyped}
        maxLength={1000}
        multiline
      />
      <Field
        label={t('mobile.sales2.courier_window')}
        placeholder="14:00-16:00"
        value={timeWindow}
        onChangeText={setTimeWindow}
        maxLength={80}
      />
      <Button
        look={order.status === 'ready' ? 'fill' : 'soft'}
        icon="truck-outline"
        label={t(order.courier_delivery ? 'mobile.sales2.courier_resend' : 'mobile.sales2.courier_send')}
        disabled={address.trim() === ''}
        busy={busy === 'courier'}
        onPress={send}
      />
      <Note>{t('mobile.sales2.courier_stock_note')}</Note>
    </View>
  );
}

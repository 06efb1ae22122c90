import { Stack, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { waLink } from '@/core/phone';
import { getApiBase } from '@/core/server';
import { hasPerm, useAuthStore } from '@/core/session';
import { shareText } from '@/platform/files';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { detailOf } from '@/ui/errors';
import { decimal, money, uom } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { type AssignOption, fetchAssignOptions, fetchLiveCouriers } from '@/workspaces/delivery/couriers';
import { deliveryErr } from '@/workspaces/delivery/errors';
import { CorrectPanel, useCorrection } from '@/workspaces/delivery/order/correctPanel';
import { OrderFacts, OrderGoods, OrderHistory } from '@/workspaces/delivery/order/details';
import { trackingLink } from '@/workspaces/delivery/order/messages';
import { ReasonPanel } from '@/workspaces/delivery/order/reasonPanel';
import {
  assignOrder,
  fetchOrder,
  type OfficeOrder,
  restockOrder,
  type StatusChange,
  setOrderStatus,
} from '@/workspaces/delivery/orders';
import { ACTIVE } from '@/workspaces/delivery/status';
import { useDeliveryText } from '@/workspaces/delivery/text';

export default function OrderDetail() {
  const { id } = useParams<{ id: string }>();
  return <Loaded key={id} id={id} />;
}

/** Who can take the order; without their distances when only the couriers themselves can be read. */
async function fetchChoices(order: OfficeOrder): Promise<AssignOption[]> {
  if (!ACTIVE.includes(order.status)) return [];
  try {
    return await fetchAssignOptions(order.id);
  } catch {
    const { couriers } = await fetchLiveCouriers().catch(() => ({ couriers: [] }));
    return couriers.map(({ id, name, active, on_shift }) => ({
      courier_id: id,
      name,
      active_orders: active,
      on_shift,
    }));
  }
}

const DECIDE_NOTHING = ['picking', 'restock'];
const useOfficeOrder = (id: string) =>
  useRecord(() => fetchOrder(id), {
    errorText: deliveryErr,
    terms: ({ status, courier_id, total, payment_type, paid_with, correctable, lines }, action) => {
      if (DECIDE_NOTHING.includes(action)) return undefined;
      if (action === 'assign') return [status === 'on_the_way', courier_id]; // it may have left with another courier
      return [total, payment_type, paid_with, correctable, lines.map(({ name, qty }) => [name, qty])];
    },
  });

function Loaded({ id }: { id: string }) {
  const record = useOfficeOrder(id);
  const { data, error, reload } = record;
  return data ? <Card order={data} record={record} /> : <PageState error={error} onRetry={reload} />;
}

/** What the dispatcher is being asked, and about which step of the order. */
type Asked = { at: OfficeOrder['status']; panel?: 'returned' | 'cancelled'; short?: Short } | null;
type Short = { warehouse: string; items: { name?: string; need: Amount; have: Amount }[] };
/** What the warehouse has too little of, when that is why an order can't go yet. */
const shortOf = (e: unknown): Short | null => {
  const { code, warehouse, items } = detailOf(e);
  if (code !== 'stock_short_warning') return null;
  return { warehouse: String(warehouse ?? ''), items: Array.isArray(items) ? items : [] };
};

function Card({ order, record }: { order: OfficeOrder; record: ReturnType<typeof useOfficeOrder> }) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const dispatches = hasPerm(claims, 'delivery.dispatch');
  const reports = hasPerm(claims, 'delivery.reports');
  const active = ACTIVE.includes(order.status);
  const choices = useFresh(dispatches ? () => fetchChoices(order) : null, {
    watch: `${order.status} ${order.log.length}`, // each step changes how much the couriers have to do
  });
  const [asked, setAsked] = useState<Asked>(null);
  const { panel = null, short = null } = asked?.at === order.status ? asked : {}; // it was about another step
  const setPanel = (next: 'returned' | 'cancelled') => setAsked({ at: order.status, panel: next });
  const setShort = (next: Short | null) => setAsked(next && { at: order.status, short: next });
  const { busy, refusal, refreshing } = record;
  const reload = () => {
    record.reload(true);
    choices.reload();
  };
  const correction = useCorrection(order, record);
  const offered = choices.data ?? [];

  /** One after another: a courier can be chosen while something else still runs. */
  const act = (name: string, send: () => Promise<OfficeOrder | null>, after = () => setAsked(null)) =>
    record.actInTurn(name, send, after);
  const move = (body: StatusChange) => {
    let missing: Short | null = null;
    const send = () =>
      setOrderStatus(order.id, body).catch((e) => {
        missing = shortOf(e);
        if (!missing) throw e;
        return null;
      });
    return act(body.payment === 'card' ? 'card' : body.status, send, () => setShort(missing));
  };
  const deliver = async (title: string, payment?: 'cash' | 'card') => {
    const message = `${order.doc_no} · ${money(order.total)}`;
    if (await ask({ title, message, yes: dl('confirm'), no: t('common.cancel') })) {
      await move({ status: 'delivered', ...(payment && { payment }) });
    }
  };
  const button = (name: string, label: string, onPress: () => unknown, tone?: 'red', soft = true) => (
    <Button
      key={name}
      label={label}
      tone={tone}
      look={soft ? 'soft' : 'fill'}
      busy={busy === name}
      onPress={() => onPress() as Promise<unknown>}
    />
  );
  const choiceText = ({ name, distance_km, eta_minutes, active_orders, on_shift }: AssignOption) =>
    [
      name,
      distance_km != null && `${decimal(distance_km, 1)} ${uom('km')} · ~${eta_minutes ?? '?'} ${dl('min')}`,
      t('delivery.orders_short', { count: active_orders }),
      !on_shift && dl('cs_offline'),
    ]
      .filter(Boolean)
      .join(' · ');
  return (
    <PageScroll error={(correction.open ? null : refusal) ?? record.error} refreshing={refreshing} onRefresh={reload}>
      <Stack.Screen options={{ title: order.doc_no ?? dl('order') }} />
      <OrderFacts order={order} />
      <OrderGoods order={order} />
      {dispatches && active && (
        <SelectField
          title={dl('assign_courier')}
          captioned
          icon="moped-outline"
          placeholder="—"
          options={[
            { id: null, label: '—' },
            ...offered.map((one) => ({ id: one.courier_id, label: choiceText(one) })),
            ...(order.courier_id && !offered.some((one) => one.courier_id === order.courier_id)
              ? [{ id: order.courier_id, label: order.courier_name ?? '—' }]
              : []),
          ]}
          selectedId={order.courier_id}
          onSelect={(courier) => {
            if (courier !== order.courier_id) act('assign', () => assignOrder(order.id, courier));
          }}
        />
      )}
      {dispatches && order.status === 'new' && button('picking', dl('to_picking'), () => move({ status: 'picking' }))}
      {dispatches &&
        (order.status === 'new' || order.status === 'picking') &&
        button('on_the_way', dl('to_on_the_way'), () => move({ status: 'on_the_way' }), undefined, false)}
      {dispatches && order.status === 'on_the_way' && (
        <>
          {order.payment_type === 'prepaid' ? (
            button('delivered', dl('delivered_prepaid'), () => deliver(dl('delivered_prepaid')), undefined, false)
          ) : (
            <>
              {button('delivered', dl('delivered_cash'), () => deliver(dl('delivered_cash'), 'cash'), undefined, false)}
              {button('card', dl('delivered_card'), () => deliver(dl('delivered_card'), 'card'))}
            </>
          )}
          {button('returned', dl('to_returned'), () => setPanel('returned'))}
        </>
      )}
      {dispatches &&
        (order.status === 'new' || order.status === 'picking') &&
        button('cancelled', dl('to_cancelled'), () => setPanel('cancelled'), 'red')}
      {dispatches && active && (
        <Button
          look="line"
          icon="pencil-outline"
          label={dl('edit_order')}
          leads
          onPress={() => router.navigate({ pathname: '/manage/delivery/order/edit/[id]', params: { id: order.id } })}
        />
      )}
      {(dispatches || reports) &&
        order.status === 'returned' &&
        order.stock_out &&
        !order.restocked_at &&
        button('restock', dl('restock'), () => act('restock', () => restockOrder(order.id)))}
      {panel && (
        <ReasonPanel
          key={panel}
          status={panel}
          onClose={() => setAsked(null)}
          busy={busy === panel}
          onConfirm={(reason) => move({ status: panel, reason })}
        />
      )}
      {short && (
        <Notice tone="orange">
          <Text style={kit.strong}>{dl('short_warning', { warehouse: short.warehouse })}</Text>
          {short.items.map(({ name, need, have }) => (
            <Text key={name} style={kit.text}>
              {`${name ?? '—'}: ${dl('short_line', { need: Number(need) || 0, have: Number(have) || 0 })}`}
            </Text>
          ))}
          <View style={kit.wrap}>
            <Button look="soft" label={dl('cancel')} onPress={() => setAsked(null)} />
            <Button
              label={dl('short_send_anyway')}
              busy={busy === 'on_the_way'}
              onPress={() => move({ status: 'on_the_way', force_short: true })}
            />
          </View>
        </Notice>
      )}
      <Messages order={order} />
      {reports && order.correctable && <CorrectPanel order={order} correction={correction} />}
      <OrderHistory order={order} />
    </PageScroll>
  );
}

function Messages({ order }: { order: OfficeOrder }) {
  const { dl, m } = useDeliveryText();
  const phone = order.customer_phone;
  if (order.status === 'cancelled' || !phone) return null;
  const link = trackingLink(getApiBase(), order.tracking_path);
  const values = { name: order.customer_name ?? '', doc: order.doc_no ?? '', link: link ?? '' };
  const chat = (text: string) => openLink(waLink(phone, text));
  return (
    <View style={kit.wrap}>
      {link && (
        <Button
          look="soft"
          tone="green"
          icon="whatsapp"
          label={dl('wa_send_tracking')}
          leads
          onPress={() => chat(dl('wa_on_the_way', values))}
        />
      )}
      {order.status === 'delivered' && (
        <Button
          look="soft"
          tone="green"
          icon="whatsapp"
          label={dl('wa_send_delivered')}
          leads
          onPress={() => chat(dl('wa_delivered', values))}
        />
      )}
      {link && (
        <Button
          look="soft"
          icon="share-variant-outline"
          label={m('share_link')}
          leads
          onPress={() => shareText(link)}
        />
      )}
    </View>
  );
}

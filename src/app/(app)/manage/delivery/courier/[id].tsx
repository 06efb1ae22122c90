import { Stack, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ToldError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { textOf } from '@/i18n/i18n';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { decimal, money, uom } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { MenuGroup, MenuRow, Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { CallButton, CourierHead, useCourierText } from '@/workspaces/delivery/courierHead';
import {
  type AssignOption,
  fetchAssignOptions,
  fetchLiveCouriers,
  type LiveCourier,
  type LiveRouteStop,
  resetRouteOrder,
  setRouteOrder,
} from '@/workspaces/delivery/couriers';
import { deliveryErr } from '@/workspaces/delivery/errors';
import { assignOrder } from '@/workspaces/delivery/orders';
import { useDeliveryText } from '@/workspaces/delivery/text';

export default function CourierDetail() {
  const { id } = useParams<{ id: string }>();
  return <Loaded key={id} id={id} />;
}

const stopsOf = ({ route }: LiveCourier) => route.map((stop) => stop.order_id);

async function load(id: string) {
  const found = (await fetchLiveCouriers()).couriers.find((one) => one.id === id);
  if (!found) throw new ToldError(textOf('mobile.delivery.courier_gone'));
  return found;
}

function Loaded({ id }: { id: string }) {
  const { t } = useTranslation();
  const record = useRecord(() => load(id), {
    errorText: deliveryErr,
    title: t('common.error'),
    terms: (courier, action) =>
      action === 'move' ? stopsOf(courier) : courier.route.find(({ order_id }) => order_id === action)?.status,
  });
  return <RecordPage record={record}>{(now) => <Courier courier={now} record={record} />}</RecordPage>;
}

type Props = { courier: LiveCourier; record: Pick<ReturnType<typeof useRecord<LiveCourier>>, 'act' | 'busy'> };

function Courier({ courier, record: { act, busy } }: Props) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const router = useRouter();
  const dispatches = useAuthStore(({ claims }) => hasPerm(claims, 'delivery.dispatch'));
  const [open, setOpen] = useState<string | null>(null);
  const { id, route } = courier;

  const move = (place: number, by: -1 | 1) => {
    const ids = stopsOf(courier);
    [ids[place], ids[place + by]] = [ids[place + by], ids[place]];
    return act('move', () => setRouteOrder(id, ids));
  };
  const give = async (order: string, to: AssignOption) => {
    let given = false;
    await act(
      order, // his other stops may change meanwhile
      () => assignOrder(order, to.courier_id),
      () => {
        given = true;
        setOpen(null);
      },
    );
    if (given) tell(t('mobile.delivery.reassigned', { name: to.name }));
  };
  const goods = courier.goods.map((one) => `${one.name} × ${Number(one.qty) || 0}`).join(', ');
  return (
    <>
      <Stack.Screen options={{ title: courier.name }} />
      <Panel>
        <CourierHead courier={courier} />
        <Text style={kit.text}>{`${dl('cash_on_hand')}: ${money(courier.cash_on_hand)}`}</Text>
        {goods !== '' && <Text style={kit.text}>{`${dl('goods_on_him')}: ${goods}`}</Text>}
        {courier.phone && <CallButton phone={courier.phone} label={`${dl('call')} · ${courier.phone}`} />}
      </Panel>
      <MenuGroup>
        <MenuRow
          first
          icon="cash-register"
          tint="green"
          title={dl('courier_cash_open')}
          onPress={() => router.navigate({ pathname: '/manage/delivery/cash/[id]', params: { id } })}
        />
      </MenuGroup>
      <SectionLabel>{t('mobile.courier.title')}</SectionLabel>
      {dispatches && route.some((stop) => stop.sequence !== null) && (
        <Button
          look="soft"
          icon="auto-fix"
          label={dl('auto_route')}
          busy={busy === 'reset'}
          onPress={() => act('reset', () => resetRouteOrder(id))}
        />
      )}
      {route.length === 0 && <Text style={kit.muted}>{dl('no_route')}</Text>}
      {route.map((stop, i) => (
        <Stop
          key={stop.order_id}
          stop={stop}
          onUp={dispatches && i > 0 ? () => move(i, -1) : undefined}
          onDown={dispatches && i < route.length - 1 ? () => move(i, 1) : undefined}
          arrows={dispatches}
          busy={busy !== null}
          open={open === stop.order_id}
          onToggle={() => setOpen(open === stop.order_id ? null : stop.order_id)}
          courier={id}
          onGive={(to) => give(stop.order_id, to)}
        />
      ))}
    </>
  );
}

type StopProps = {
  stop: LiveRouteStop;
  onUp?: () => Promise<unknown>;
  onDown?: () => Promise<unknown>;
  arrows: boolean;
  busy: boolean;
  open: boolean;
  onToggle: () => void;
  courier: string;
  onGive: (to: AssignOption) => Promise<unknown>;
};

function Stop({ stop, onUp, onDown, arrows, busy, open, onToggle, courier, onGive }: StopProps) {
  const { dl } = useDeliveryText();
  const router = useRouter();
  const courierText = useCourierText();
  const facts = [
    stop.address,
    stop.distance_km != null && `${decimal(stop.distance_km, 1)} ${uom('km')}`,
    stop.eta_minutes != null && `~${stop.eta_minutes} ${dl('min')}`,
    stop.time_window,
  ];
  const arrow = (icon: 'arrow-up' | 'arrow-down', label: string, press?: () => Promise<unknown>) => (
    <Tap
      name={`${stop.doc_no}: ${label}`}
      disabled={!press || busy}
      onPress={press ?? (() => {})}
      style={{ padding: 10, opacity: press && !busy ? 1 : 0.3 }}
    >
      <Icon name={icon} size={22} color={colors.primary} />
    </Tap>
  );
  return (
    <Panel>
      <View style={kit.row}>
        <Text style={kit.heading}>{stop.stop}</Text>
        <Text style={[kit.title, kit.fill]} numberOfLines={2}>
          {[stop.doc_no, stop.urgent && dl('urgent')].filter(Boolean).join(' · ')}
        </Text>
        <Pill label={dl(`st_${stop.status}`)} tone={stop.status === 'on_the_way' ? 'blue' : 'grey'} />
      </View>
      <Text style={kit.muted} numberOfLines={2}>
        {facts.filter(Boolean).join(' · ')}
      </Text>
      <View style={kit.wrap}>
        {arrows && arrow('arrow-up', dl('move_up'), onUp)}
        {arrows && arrow('arrow-down', dl('move_down'), onDown)}
        {arrows && (
          <Button size="s" look="soft" label={courierText('mobile.delivery.reassign')} leads onPress={onToggle} />
        )}
        <Button
          size="s"
          look="soft"
          label={dl('open_order')}
          leads
          onPress={() => router.navigate({ pathname: '/manage/delivery/order/[id]', params: { id: stop.order_id } })}
        />
      </View>
      {open && <Options order={stop.order_id} courier={courier} busy={busy} onGive={onGive} />}
    </Panel>
  );
}

/** Who else could take the order. */
function Options({ order, courier, busy, onGive }: Pick<StopProps, 'courier' | 'busy' | 'onGive'> & { order: string }) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const courierText = useCourierText();
  const { data, error, reload } = useFresh(() => fetchAssignOptions(order), { errorText: deliveryErr });
  if (!data) return <PageState inline error={error} onRetry={reload} />;
  const others = data.filter((one) => one.courier_id !== courier);
  if (others.length === 0) return <Text style={kit.muted}>{courierText('delivery.no_couriers')}</Text>;
  return (
    <View>
      {others.map((one, i) => (
        <InnerRow
          key={one.courier_id}
          first={i === 0}
          title={one.name}
          sub={[
            !one.on_shift && dl('cs_offline'),
            t('delivery.orders_short', { count: one.active_orders }),
            one.distance_km != null && `${decimal(one.distance_km, 1)} ${uom('km')}`,
            one.eta_minutes != null && `~${one.eta_minutes} ${dl('min')}`,
          ]
            .filter(Boolean)
            .join(' · ')}
          onPress={busy ? undefined : () => onGive(one)}
        />
      ))}
    </View>
  );
}

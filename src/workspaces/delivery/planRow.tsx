import { useRouter } from 'expo-router';
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { telUrl } from '@/core/phone';
import { openInMaps, toLatLng } from '@/core/position';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { decimal, fmtDateTime, joined, money, uom } from '@/ui/format';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, type Tone, toneOf } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import { useLink } from '@/ui/useLink';
import type { DayPlanRow, PlanState } from './plan';
import { useDeliveryText } from './text';

export const PLAN_STATE_TONE: Record<PlanState, Tone> = {
  confirmed: 'grey',
  planned: 'blue',
  unassigned: 'orange',
  no_pin: 'red',
  on_the_way: 'purple',
  delivered: 'green',
  returned: 'orange',
  cancelled: 'grey',
};
/** Nothing can be planned any more. */
export const PLAN_FINAL_STATES: readonly PlanState[] = ['delivered', 'returned', 'cancelled'];

type RouteText = ReturnType<typeof useDeliveryText>['rt'];

/** A text under a code that the office may have added since. */
const coded = (rt: RouteText, prefix: string, code: string) => rt(prefix + code, { defaultValue: code });

export function stateText(rt: RouteText, row: DayPlanRow): string {
  const reason = row.return_reason_code ? coded(rt, 'reason_', row.return_reason_code) : row.return_reason;
  return joined(
    coded(rt, 'state_', row.state),
    row.state === 'delivered' && row.paid_with && coded(rt, 'paid_', row.paid_with),
    row.state === 'returned' && reason,
  );
}

type Props = {
  r: DayPlanRow;
  hide: (element: string) => boolean;
  selectable: boolean;
  checked: boolean;
  onCheck: (key: string) => void;
  open: boolean;
  onToggle: (key: string) => void;
};

/** The whole plan comes anew every half a minute; only what has changed in it is drawn again. */
const isSame = ({ r: last, ...before }: Props, { r, ...now }: Props) =>
  JSON.stringify(last) === JSON.stringify(r) &&
  (Object.keys(now) as (keyof typeof now)[]).every((name) => before[name] === now[name]);

/** An order of the day: who brings it, as which stop, and how it went. */
export const PlanRowCard = memo(function PlanRowCard(props: Props) {
  const { r, hide, selectable, checked, onCheck, open, onToggle } = props;
  const { rt } = useDeliveryText();
  const name = `${r.so_no || r.delivery_no || '—'} · ${r.customer_name || '—'}`;
  const courier =
    r.courier_id && `${joined(r.courier_name || '—', r.stop != null && String(r.stop))}${r.assign_locked ? ' 📌' : ''}`;
  const leg =
    r.stop != null && r.leg_km != null && `${decimal(r.leg_km, 1)} ${uom('km')} · ${r.leg_min ?? 0} ${rt('min')}`;
  return (
    <View style={[kit.card, s.card, open && s.open]}>
      <View style={kit.row}>
        {selectable && (
          <Tap role="checkbox" name={name} on={checked} onPress={() => onCheck(r.key)} style={s.tick}>
            <TickBox on={checked} />
          </Tap>
        )}
        <Tap plain onPress={() => onToggle(r.key)} style={[kit.fill, s.texts]}>
          <View style={s.name}>
            <Text style={[kit.title, s.shrinks]} numberOfLines={open ? undefined : 1}>
              {name}
            </Text>
            {r.urgent && <Text style={[kit.title, { color: colors.danger }]}> ●</Text>}
          </View>
          <View style={kit.row}>
            <Text style={[kit.muted, kit.fill]} numberOfLines={2}>
              {joined(
                !hide('column.district') && r.district,
                !hide('column.total') && money(r.total),
                courier,
                !hide('column.leg') && leg,
              )}
            </Text>
            <View style={s.state}>
              <Pill label={stateText(rt, r)} tone={toneOf(PLAN_STATE_TONE, r.state)} />
            </View>
          </View>
        </Tap>
      </View>
      {open && <Details r={r} />}
    </View>
  );
}, isSame);

function Details({ r }: { r: DayPlanRow }) {
  const { rt, m } = useDeliveryText();
  const router = useRouter();
  const done = toLatLng(r.delivered_lat, r.delivered_lng);
  const place = done ?? toLatLng(r.lat, r.lng);
  const at = r.delivered_at ?? r.returned_at;
  const { customer_phone: phone, sales_order_id: sale, delivery_id: delivery } = r;
  const link = useLink();
  const openSale = sale && link({ pathname: '/manage/sales/orders/[id]', params: { id: sale } });
  return (
    <View style={s.details}>
      <Text style={kit.text}>{joined(r.address || '—', phone)}</Text>
      {r.assign_locked && <Text style={kit.muted}>{`📌 ${rt('locked')}`}</Text>}
      {at && (
        <Text
          style={kit.text}
        >{`${rt(r.state === 'delivered' ? 'delivered_at' : 'returned_at')}: ${fmtDateTime(at)}`}</Text>
      )}
      {r.state === 'returned' && <Text style={kit.text}>{stateText(rt, r)}</Text>}
      {r.received_by_name && <Text style={kit.text}>{`${rt('received_by')}: ${r.received_by_name}`}</Text>}
      <View style={kit.wrap}>
        {phone && <Way label={rt('call')} onPress={() => openLink(telUrl(phone))} />}
        {openSale && <Way label={rt('open_so')} onPress={openSale} />}
        {delivery && (
          <Way
            label={rt('open_delivery')}
            onPress={() => router.navigate({ pathname: '/manage/delivery/order/[id]', params: { id: delivery } })}
          />
        )}
        {place && (
          <Way
            label={done ? rt('gps_point') : m('open_map')}
            onPress={() => openInMaps(place, r.customer_name ?? undefined)}
          />
        )}
      </View>
      {!r.has_pin && <Text style={kit.error}>{rt('set_pin')}</Text>}
    </View>
  );
}

const Way = (link: { label: string; onPress: Press }) => <Button size="s" look="soft" leads {...link} />;

const s = StyleSheet.create({
  card: { padding: 12, gap: 8 },
  open: { borderColor: colors.primary },
  tick: { minWidth: 32, minHeight: 44, justifyContent: 'center' },
  texts: { gap: 4 },
  name: { flexDirection: 'row' },
  shrinks: { flexShrink: 1 },
  state: { maxWidth: '60%' },
  details: { gap: 6 },
});

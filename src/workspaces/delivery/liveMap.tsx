import { useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DEFAULT_CENTER, toLatLng } from '@/core/position';
import { type MapHandle, type MapLine, type MapMarker, PlaceMap } from '@/platform/map';
import type { LatLng } from '@/platform/position';
import { Icon, type IconName } from '@/ui/icon';
import { colors, fonts } from '@/ui/theme';
import type { CourierState, LiveCourier } from './couriers';
import type { DayPlan } from './plan';
import { useDeliveryText } from './text';

const COLOR: Record<CourierState, string> = {
  offline: '#9CA3AF',
  free: '#1F9D55',
  waiting: '#EA8C00',
  on_the_way: '#2563EB',
  delivering: '#5B3FE5',
  at_warehouse: '#0891B2',
};
const MARGINS = { top: 40, bottom: 40, left: 40, right: 40 };
const point = ([latitude, longitude]: readonly [number, number]): LatLng => ({ latitude, longitude });

type Props = {
  couriers: readonly LiveCourier[];
  plan: Pick<DayPlan, 'rows' | 'couriers'> | null;
  warehouse: LatLng | null;
  onOpen: (courier: string) => void;
};

/** What the map shows, apart from how: the markers, the lines, and the places that it has to hold. */
export function drawnOf({ couriers, plan, warehouse }: Omit<Props, 'onOpen'>) {
  const drawn = couriers.flatMap((courier) => {
    const at = courier.position && toLatLng(courier.position.lat, courier.position.lng);
    return at ? [{ courier, at }] : [];
  });
  const pinned = (plan?.rows ?? []).flatMap((row) => {
    const at = row.has_pin ? toLatLng(row.lat, row.lng) : null;
    return at ? [{ row, at }] : [];
  });
  const stops = pinned.filter(({ row }) => row.state === 'delivered' || row.stop !== null);
  const ways = (plan?.couriers ?? []).flatMap(({ id, moving, position }) => {
    const from = (moving && position && toLatLng(position.lat, position.lng)) || warehouse;
    const his = pinned
      .filter(({ row }) => row.courier_id === id && row.stop !== null)
      .sort((a, b) => Number(a.row.stop) - Number(b.row.stop));
    const points = [...(from ? [from] : []), ...his.map(({ at }) => at)];
    return points.length >= 2 ? [{ id, points }] : [];
  });
  const fit = [...pinned.map(({ at }) => at), ...drawn.map(({ at }) => at), ...(warehouse ? [warehouse] : [])];
  return { drawn, stops, ways, fit };
}

/** The couriers with their trails, the ways planned for them, and the doors on them. */
export function LiveMap({ onOpen, ...shown }: Props) {
  const { dl } = useDeliveryText();
  const map = useRef<MapHandle>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const { drawn, stops, ways, fit } = drawnOf(shown);
  const now = useRef(fit);
  useEffect(() => {
    now.current = fit;
  });
  useEffect(() => () => clearTimeout(timer.current), []);
  const ready = () => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      const [only, ...rest] = now.current;
      if (rest.length > 0) map.current?.fit(now.current, MARGINS);
      else if (only) map.current?.show({ ...only, latitudeDelta: 0.06, longitudeDelta: 0.06 });
    }, 50);
  };
  const markers: MapMarker[] = [
    ...(shown.warehouse
      ? [
          {
            ...shown.warehouse,
            id: 'warehouse',
            color: colors.text,
            title: dl('anbar'),
            view: <Pin color={colors.text} icon="warehouse" />,
          },
        ]
      : []),
    ...stops.map(({ row, at }) => {
      const color = row.state === 'delivered' ? '#1F9D55' : '#2563EB';
      return {
        ...at,
        id: `stop ${row.key}`,
        color: `${color} ${row.stop}`,
        title: `${row.doc_no} · ${row.customer_name ?? ''}`,
        view:
          row.state === 'delivered' ? (
            <Pin color={color} icon="check" small />
          ) : (
            <Pin color={color} text={row.stop} small />
          ),
      };
    }),
    ...drawn.map(({ courier, at }) => ({
      ...at,
      id: courier.id,
      color: COLOR[courier.status],
      above: true,
      title: courier.name,
      description: dl(`cs_${courier.status}`),
      view: <Pin color={COLOR[courier.status]} icon="moped" />,
    })),
  ];
  const lines: MapLine[] = [
    ...ways.map(({ id, points }) => ({ id: `way ${id}`, points, color: '#2563EB', width: 3 })),
    ...drawn
      .filter(({ courier }) => courier.trail.length > 1)
      .map(({ courier }) => ({
        id: `trail ${courier.id}`,
        points: courier.trail.map(point),
        color: COLOR[courier.status],
        width: 2,
      })),
  ];
  return (
    <PlaceMap
      ref={map}
      style={s.map}
      initialRegion={{ ...(shown.warehouse ?? DEFAULT_CENTER), latitudeDelta: 0.2, longitudeDelta: 0.2 }}
      markers={markers}
      lines={lines}
      onReady={ready}
      onTitlePress={(id) => drawn.some(({ courier }) => courier.id === id) && onOpen(id)}
    />
  );
}

type PinProps = { color?: string; icon?: IconName; text?: number | null; small?: boolean };

function Pin({ color = '#9CA3AF', icon, text, small }: PinProps) {
  return (
    <View style={[s.pin, small && s.small, { backgroundColor: color }]}>
      {icon ? <Icon name={icon} size={small ? 13 : 18} color="#FFFFFF" /> : <Text style={s.text}>{text}</Text>}
    </View>
  );
}

const s = StyleSheet.create({
  map: { height: 300, borderRadius: 16, overflow: 'hidden' },
  pin: {
    width: 34,
    height: 34,
    borderRadius: 17,
    borderWidth: 2,
    borderColor: colors.surface,
    alignItems: 'center',
    justifyContent: 'center',
  },
  small: { width: 24, height: 24, borderRadius: 12 },
  text: { ...fonts.bodyBold, fontSize: 12, color: '#FFFFFF' },
});

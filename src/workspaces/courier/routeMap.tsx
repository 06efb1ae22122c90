import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { DEFAULT_CENTER, mapsAvailable, toLatLng } from '@/core/position';
import { type MapHandle, type MapMarker, PlaceMap } from '@/platform/map';
import type { LatLng } from '@/platform/position';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import type { CourierDayRoute, RouteStop } from './calls';
import { pinColor } from './stopRow';

type Props = {
  stops: readonly RouteStop[];
  done: readonly RouteStop[];
  start: CourierDayRoute['start'];
  warehouse: CourierDayRoute['warehouse'];
  onOpen: (order: string) => void;
};

const NEAR = 0.0002; // degrees: what a standing phone wanders
const MARGINS = { top: 60, bottom: 60, left: 50, right: 50 };
const ENDED = '#1F9D55';

/** The day on the map: the warehouse, what is done, and the way through what is to come. */
export function RouteMap({ stops, done, start, warehouse, onOpen }: Props) {
  const { t } = useTranslation();
  const map = useRef<MapHandle>(null);
  const [ready, setReady] = useState(false);
  const [here, setHere] = useState<LatLng | null>(null);
  const from = here ?? (start && toLatLng(start.lat, start.lng));
  const placed = (list: readonly RouteStop[]) =>
    list.flatMap((stop) => {
      const at = toLatLng(stop.lat, stop.lng);
      return at ? [{ stop, at }] : [];
    });
  const open = placed(stops);
  const ended = placed(done);
  const line = [...(from ? [from] : []), ...open.map(({ at }) => at)];
  const shown = [...line, ...ended.map(({ at }) => at)];

  const fit = useRef(() => {});
  useEffect(() => {
    fit.current = () => {
      if (shown.length >= 2) map.current?.fit(shown, MARGINS);
    };
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the view follows the number of stops, not each position
  useEffect(() => {
    if (ready) fit.current();
  }, [ready, open.length, ended.length]);

  if (!mapsAvailable) return <Text style={[kit.muted, s.none]}>{t('mobile.map.no_embedded')}</Text>;
  const depot = warehouse && toLatLng(warehouse.lat, warehouse.lng);
  const markers: MapMarker[] = [
    ...(depot
      ? [
          {
            ...depot,
            id: 'depot',
            color: '#111827',
            title: t('delivery.anbar'),
            view: <Pin color="#111827" text="A" />,
          },
        ]
      : []),
    ...ended.map(({ stop, at }) => ({
      ...at,
      id: stop.id,
      color: ENDED,
      title: stop.customer_name ?? stop.doc_no,
      view: <Pin color={ENDED} />,
    })),
    ...open.map(({ stop, at }) => ({
      ...at,
      id: stop.id,
      color: `${pinColor(stop)} ${stop.stop}`,
      above: stop.stop === 1,
      title: [stop.stop, stop.customer_name ?? stop.doc_no].filter(Boolean).join('. '),
      description: stop.address ?? undefined,
      view: <Pin color={pinColor(stop)} text={String(stop.stop ?? '•')} />,
    })),
  ];
  return (
    <PlaceMap
      ref={map}
      style={s.map}
      showsUser
      initialRegion={{ ...(from ?? DEFAULT_CENTER), latitudeDelta: 0.12, longitudeDelta: 0.12 }}
      markers={markers}
      lines={line.length >= 2 ? [{ id: 'way', points: line, color: '#2563EB', width: 3 }] : []}
      onReady={() => setReady(true)}
      onUserMove={(to) =>
        setHere((old) =>
          old && Math.abs(old.latitude - to.latitude) + Math.abs(old.longitude - to.longitude) <= NEAR ? old : to,
        )
      }
      onTitlePress={(id) => id !== 'depot' && onOpen(id)}
    />
  );
}

function Pin({ color, text }: { color: string; text?: string }) {
  return (
    <View style={[s.pin, { backgroundColor: color }]}>
      {text ? <Text style={s.text}>{text}</Text> : <Icon name="check" size={16} color="#FFFFFF" />}
    </View>
  );
}

const s = StyleSheet.create({
  map: { height: 400 },
  none: { padding: 24, textAlign: 'center' },
  pin: {
    width: 28,
    height: 28,
    borderRadius: 14,
    borderWidth: 2,
    borderColor: colors.surface,
    alignItems: 'center',
    justifyContent: 'center',
  },
  text: { ...fonts.bodyBold, fontSize: 13, color: '#FFFFFF' },
});

import { use, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { currentPosition, DEFAULT_CENTER, mapsAvailable } from '@/core/position';
import { type MapHandle, PlaceMap, type Region } from '@/platform/map';
import type { LatLng } from '@/platform/position';
import { Button } from './button';
import { tell } from './dialog';
import { ownText } from './errors';
import { kit } from './styles';
import { colors } from './theme';
import { Sending } from './working';

type Props = {
  value: LatLng | null;
  onChange: (at: LatLng) => void;
  /** What the button says that marks where the phone is. */
  hereLabel?: string;
  height?: number;
};

const near = (at: LatLng, span: number): Region => ({ ...at, latitudeDelta: span, longitudeDelta: span });

/** A map on which one place is marked: by a press, by moving the pin, or where the phone is. */
export function PinMap({ value, onChange, hereLabel, height = 260 }: Props) {
  const { t } = useTranslation();
  const map = useRef<MapHandle>(null);
  const moves = useRef(0);
  const [busy, setBusy] = useState(false);
  const off = use(Sending);
  const [start] = useState(value ? near(value, 0.006) : near(DEFAULT_CENTER, 0.15)); // later the pin moves, not the map
  const move = (to: LatLng) => {
    moves.current++;
    onChange(to);
  };
  const locate = async () => {
    const before = moves.current;
    setBusy(true);
    try {
      const here = await currentPosition();
      if (before !== moves.current) return; // who has marked the place meanwhile knows better
      if (!here) return tell(t('mobile.field.perm_denied'));
      move(here);
      map.current?.show(near(here, 0.005), 400);
    } catch (e) {
      tell(ownText(e));
    } finally {
      setBusy(false);
    }
  };
  return (
    <View style={s.column}>
      {mapsAvailable && (
        <PlaceMap
          ref={map}
          initialRegion={start}
          showsUser
          markers={
            value
              ? [{ ...value, id: 'pin', name: t('mobile.field.pin_title'), color: colors.primary, draggable: !off }]
              : []
          }
          onPress={(to) => off || move(to)}
          onMarkerMove={(_, to) => move(to)}
          style={[s.map, { height }]}
        />
      )}
      <Text style={kit.muted}>
        {value ? `${value.latitude.toFixed(6)}, ${value.longitude.toFixed(6)}` : t('mobile.field.no_pin')}
      </Text>
      <Button
        look="soft"
        icon="crosshairs-gps"
        label={hereLabel ?? t('mobile.field.use_current')}
        busy={busy}
        onPress={locate}
      />
    </View>
  );
}

const s = StyleSheet.create({
  column: { gap: 8 },
  map: { overflow: 'hidden', borderRadius: 14 },
});

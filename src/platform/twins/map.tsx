import { useEffect, useEffectEvent, useImperativeHandle } from 'react';
import { Pressable, Text, View } from 'react-native';
import type { MapProps } from '../map';
import { phone } from './phone';

/** Press a marker by its name or title. `phone.mapShows` is where the app has moved the map to. */
export function PlaceMap({ ref, markers = [], onReady, onMarkerPress }: MapProps) {
  useImperativeHandle(ref, () => ({
    show: (region) => void (phone.mapShows = [region]),
    fit: (points) => void (phone.mapShows = [...points]),
  }));
  const ready = useEffectEvent(() => onReady?.());
  useEffect(() => ready(), []);
  return (
    <View>
      {markers.map((m) => (
        <Pressable key={m.id} onPress={() => onMarkerPress?.(m.id)}>
          <Text>{m.name ?? m.title ?? m.id}</Text>
        </Pressable>
      ))}
    </View>
  );
}

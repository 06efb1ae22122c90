import { Pressable, Text, View } from 'react-native';
import type { MapProps } from '../map';

export const mapsAvailable = true;
export const PlaceMap = ({ markers = [], onMarkerPress }: MapProps) => (
  <View>
    {markers.map((m) => (
      <Pressable key={m.id} onPress={() => onMarkerPress?.(m.id)}>
        <Text>{m.title ?? m.id}</Text>
      </Pressable>
    ))}
  </View>
);

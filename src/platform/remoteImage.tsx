import { Image } from 'expo-image';
import type { StyleProp, ViewStyle } from 'react-native';

type Props = { uri: string; headers?: Record<string, string>; contain?: boolean; style?: StyleProp<ViewStyle> };

/** A picture from an address that may ask for headers. What does not load leaves the place empty. */
export function RemoteImage({ uri, headers, contain, style }: Props) {
  return (
    <Image source={{ uri, headers }} contentFit={contain ? 'contain' : 'cover'} style={[{ flex: 1 }, style] as never} />
  );
}

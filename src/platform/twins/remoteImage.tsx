import { Image } from 'react-native';

export const RemoteImage = ({ uri, headers }: { uri: string; headers?: Record<string, string> }) => (
  <Image source={{ uri, headers }} />
);

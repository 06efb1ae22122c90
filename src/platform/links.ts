import { Linking } from 'react-native';

/** Hands the address to the app that serves it; false when there is none. */
export const openLink = (url: string): Promise<boolean> =>
  Linking.openURL(url).then(
    () => true,
    () => false,
  );

export const openSettings = () => Linking.openSettings().catch(() => {});

import { type Href, useNavigation, useRouter } from 'expo-router';

/**
 * Closes the screen once its work is done. One that lies under another by then closes when it is returned to, so that
 * nobody saves its form again; one that the user has left changes nothing. `home` is for a screen opened by a link.
 */
export function useClose(home: Href) {
  const router = useRouter();
  const navigation = useNavigation();
  const close = () => (router.canGoBack() ? router.back() : router.replace(home));
  return () => {
    if (navigation.isFocused()) return close();
    const forget = navigation.addListener('focus', () => {
      forget();
      close();
    });
  };
}

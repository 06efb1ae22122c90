import { type Href, useNavigation, useRouter } from 'expo-router';

/** Closes the screen once its work is done, unless the user has left it meanwhile. `home` is for one opened by a link. */
export function useClose(home: Href) {
  const router = useRouter();
  const navigation = useNavigation();
  return () => {
    if (!navigation.isFocused()) return;
    if (router.canGoBack()) router.back();
    else router.replace(home);
  };
}

import { type Href, useNavigation, useRoute, useRouter } from 'expo-router';
import { letGo } from './useStay';

const leaving = new WeakSet<object>();
/** Whether a screen leaves as soon as it can, its work being done. */
export const isLeaving = (navigation: object) => leaving.has(navigation);

/**
 * Leaves the screen once its work is done. One that lies under another by then is left when it is returned to, so that
 * nobody saves its form again; one that the user has left changes nothing.
 */
export function useLeave() {
  const navigation = useNavigation();
  const { key } = useRoute();
  return (go: () => void) => {
    leaving.add(navigation);
    const leave = () => {
      letGo(key);
      go();
    };
    if (navigation.isFocused()) return leave();
    const forget = navigation.addListener('focus', () => {
      forget();
      leave();
    });
  };
}

/** Goes back from the screen once its work is done; `home` is for one that was opened by a link. */
export function useClose(home: Href) {
  const router = useRouter();
  const leave = useLeave();
  return () => leave(() => (router.canGoBack() ? router.back() : router.replace(home)));
}

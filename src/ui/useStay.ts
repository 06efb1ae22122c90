import { useNavigation, useRoute } from 'expo-router';
import { useEffect } from 'react';
import { BackHandler } from 'react-native';

/** Answers "back" in place of leaving the screen; true when it stays. */
type Hold = () => boolean;
const holds = new Map<string, Hold>(); // by the key of the screen's route

/** Whether the screen stays though "back" was pressed. For a header that leaves without going back. */
export const staysOnBack = (route: string) => holds.get(route)?.() ?? false;
/** For a screen that leaves by itself once its work is done: until it is drawn anew, it is still held. */
export const letGo = (route: string) => void holds.delete(route);

/**
 * Lets the screen answer "back" itself: the phone's, the header's and the browser's. A screen that a link has opened has
 * nothing below it: "back" removes nothing there, so the phone's button and the header are answered on their own.
 */
export function useBackStep(hold: Hold) {
  const navigation = useNavigation();
  const { key } = useRoute();
  useEffect(() => {
    holds.set(key, hold);
    const stops = [
      navigation.addListener('beforeRemove', (event) => {
        if (['GO_BACK', 'POP'].includes(event.data.action.type) && staysOnBack(key)) event.preventDefault();
      }),
      BackHandler.addEventListener(
        'hardwareBackPress',
        () => navigation.isFocused() && !navigation.canGoBack() && staysOnBack(key),
      ).remove,
    ];
    return () => {
      holds.delete(key);
      for (const stop of stops) stop();
    };
  }, [navigation, key, hold]);
}

/** Holds the screen while something is on its way: who went back now would not learn what has come of it. */
export const useStay = (busy: boolean) => useBackStep(() => busy);

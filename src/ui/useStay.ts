import { useNavigation, useRoute } from 'expo-router';
import { useEffect } from 'react';
import { onBack } from '@/platform/back';

/** Answers "back" in place of leaving the screen; true when it stays. It gets the time for which it has held. */
type Hold = (ms: number) => boolean;
const holds = new Set<{ route: string; stays: () => boolean }>();

/** Whether the screen stays though "back" was pressed. For a header that leaves without going back. */
export const staysOnBack = (route: string) => [...holds].some((one) => one.route === route && one.stays());
/** For a screen that leaves by itself once its work is done: until it is drawn anew, it is still held. */
export const letGo = (route: string) => {
  for (const one of holds) if (one.route === route) holds.delete(one);
};

/**
 * Lets the screen answer "back" itself: the phone's, the header's and the browser's. A screen that a link has opened has
 * nothing below it: "back" removes nothing there, so the phone's button and the header are answered on their own.
 */
export function useBackStep(hold: Hold | null) {
  const navigation = useNavigation();
  const { key } = useRoute();
  useEffect(() => {
    if (!hold) return;
    const start = Date.now();
    const mine = { route: key, stays: () => holds.has(mine) && hold(Date.now() - start) };
    holds.add(mine);
    const stops = [
      navigation.addListener('beforeRemove', (event) => {
        if (['GO_BACK', 'POP'].includes(event.data.action.type) && mine.stays()) event.preventDefault();
      }),
      onBack(
        () => !navigation.canGoBack(),
        () => navigation.isFocused() && mine.stays(),
      ),
    ];
    return () => {
      holds.delete(mine);
      for (const stop of stops) stop();
    };
  }, [navigation, key, hold]);
}

/**
 * Holds the screen while something is on its way: who went back now would not learn what has come of it. What takes minutes
 * goes on without its screen.
 */
export const useStay = (busy: boolean) => useBackStep(busy ? stay : null);
const stay: Hold = (ms) => ms < 30_000;

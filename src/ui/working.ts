import { NavigationRouteContext } from 'expo-router/react-navigation';
import { createContext, use, useEffect, useEffectEvent, useState } from 'react';
import { create } from 'zustand';

/** Whether the form around is being sent: nothing in it can be changed then. */
export const Sending = createContext(false);

/** Tells the form around that a field holds what can't be read; the function that it gives ends that. */
export const Blocking = createContext<() => () => void>(() => () => {});

type Work = { screen: string | undefined };

const useRunning = create<readonly Work[]>(() => []);

/** The screen around, by its key in the router. */
export const useScreen = () => use(NavigationRouteContext)?.key;

/** Whether an action runs on this screen: its other buttons are then off. */
export function useWorking(): boolean {
  const screen = useScreen();
  return useRunning((all) => all.some((work) => work.screen === screen));
}

/** Calls `begins` as soon as an action begins on this screen, also when it begins in an effect. */
export function useBegin(begins: () => void) {
  const screen = useScreen();
  const begin = useEffectEvent(begins); // listening anew at each render would miss what begins just then
  useEffect(
    () => useRunning.subscribe((all, before) => all.length > before.length && all.at(-1)?.screen === screen && begin()),
    [screen],
  );
}

/** Tells the screen that an action runs, until it is over or its part of the screen is gone, as with a closed sheet. */
export function useWork() {
  const screen = useScreen();
  const [mine] = useState(() => {
    const running = new Set<Work>();
    const end = (work: Work) => {
      running.delete(work);
      useRunning.setState((all) => all.filter((one) => one !== work), true);
    };
    return { running, end };
  });
  useEffect(() => () => mine.running.forEach(mine.end), [mine]);
  return () => {
    const work = { screen };
    mine.running.add(work);
    useRunning.setState((all) => [...all, work], true);
    return () => mine.end(work);
  };
}

import { useSyncExternalStore } from 'react';
import { businessToday, today, utcToday } from './days';

const CHECK = 15_000; // ms; one long timer would sleep with the phone

const watchers = new Set<() => void>();
let timer: ReturnType<typeof setInterval>;

const tick = () => {
  for (const changed of [...watchers]) changed();
};

function watch(changed: () => void) {
  if (watchers.size === 0) timer = setInterval(tick, CHECK);
  watchers.add(changed);
  return () => {
    watchers.delete(changed);
    if (watchers.size === 0) clearInterval(timer);
  };
}

// Read while drawing, the clock would stand still: the React compiler takes it for a constant.

/** The phone's day, for reports and filters; what shows it draws anew at midnight. */
export const useToday = (): string => useSyncExternalStore(watch, today, today);

/** The same for the day in Baku, for documents. */
export const useBusinessToday = (): string => useSyncExternalStore(watch, businessToday, businessToday);

/** The same for the day in UTC, by which projects are late. */
export const useUtcToday = (): string => useSyncExternalStore(watch, utcToday, utcToday);

const MINUTE = 60_000;

/** The time in ms, to the minute: for "3 days ago" and the like. */
export const useNow = (): number => useSyncExternalStore(watch, minute, minute);

function minute() {
  return Math.floor(Date.now() / MINUTE) * MINUTE;
}

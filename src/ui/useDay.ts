import { useSyncExternalStore } from 'react';
import { businessToday, today } from './days';

const CHECK = 15_000; // ms; one long timer would sleep with the phone

const watch = (changed: () => void) => {
  const timer = setInterval(changed, CHECK);
  return () => clearInterval(timer);
};

// Read while drawing, the clock would stand still: the React compiler takes it for a constant.

/** The phone's day, for reports and filters; what shows it draws anew at midnight. */
export const useToday = (): string => useSyncExternalStore(watch, today, today);

/** The same for the day in Baku, for documents. */
export const useBusinessToday = (): string => useSyncExternalStore(watch, businessToday, businessToday);

import { useEffect, useState } from 'react';
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { readInstant } from './days';

/** The time in ms, read anew each so often while something runs. Whoever uses it draws itself anew: not a whole screen. */
export function useClock(every: number, runs = true): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (!runs) return;
    const tick = () => setNow(Date.now());
    tick();
    const timer = setInterval(tick, every);
    return () => clearInterval(timer);
  }, [every, runs]);
  return now;
}

const whole = (seconds: number) => Math.max(0, Math.floor(seconds)) || 0;
const two = (n: number) => String(n % 60).padStart(2, '0');
/** "1:02" of an hour and two minutes; never less than none, whatever the phone's clock says. */
export const hm = (seconds: number): string =>
  `${Math.floor(whole(seconds) / 3600)}:${two(Math.floor(whole(seconds) / 60))}`;
/** "1:02:05" */
export const hms = (seconds: number): string => `${hm(seconds)}:${two(whole(seconds))}`;

/** "1:05" after 65 minutes. */
export const elapsed = (since: string, now: number): string => hm((now - readInstant(since)) / 1000);

/** The time since an instant. Whoever uses it draws itself anew with it: a small component of its own, not a card. */
export const useElapsed = (since: string, every = 30_000): string => elapsed(since, useClock(every, since !== ''));

type Props = { since: string; every?: number; style?: StyleProp<TextStyle> };

/** Shows how long something has been running, and redraws itself alone. */
export const RunningTime = ({ since, every, style }: Props) => <Text style={style}>{useElapsed(since, every)}</Text>;

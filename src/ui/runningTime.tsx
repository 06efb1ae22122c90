import { useEffect, useState } from 'react';
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { readInstant } from './days';

/** "1:05" after 65 minutes; never less than none, whatever the phone's clock says. */
export function elapsed(since: string, now: number): string {
  const minutes = Math.max(0, Math.floor((now - readInstant(since)) / 60_000)) || 0;
  return `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`;
}

/** The time since an instant. Whoever uses it draws itself anew with it: a small component of its own, not a card. */
export function useElapsed(since: string, every = 30_000): string {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const tick = () => setNow(Date.now());
    if (since) tick();
    const timer = setInterval(tick, every);
    return () => clearInterval(timer);
  }, [since, every]);
  return elapsed(since, now);
}

type Props = { since: string; every?: number; style?: StyleProp<TextStyle> };

/** Shows how long something has been running, and redraws itself alone. */
export const RunningTime = ({ since, every, style }: Props) => <Text style={style}>{useElapsed(since, every)}</Text>;

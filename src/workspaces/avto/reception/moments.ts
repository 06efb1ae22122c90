import { addDays, hourOf, today } from '@/ui/days';

// Times that are chosen with one tap. What was tapped keeps its moment: by the clock, "in 2 hours" soon means another one.

export type Moment = { chip: string; at: string };

const QUARTER = 15;
/** So many hours from now, to the nearest quarter of an hour. */
export function inHours(hours: number, now = new Date()): string {
  const at = new Date(now);
  at.setHours(at.getHours() + hours, Math.round(at.getMinutes() / QUARTER) * QUARTER, 0, 0);
  return at.toISOString();
}
const onDay = (days: number, hour: number) => () => hourOf(addDays(today(), days), hour);

/** A chip's name is its text: the key, and the hour that the text names. */
export type MomentChip = {
  key: 'in_1h' | 'in_2h' | 'now_short' | 'today_at' | 'tomorrow_at';
  h?: string;
  at: () => string;
};

export const PROMISED: readonly MomentChip[] = [
  { key: 'in_2h', at: () => inHours(2) },
  { key: 'today_at', h: '18:00', at: onDay(0, 18) },
  { key: 'tomorrow_at', h: '12:00', at: onDay(1, 12) },
  { key: 'tomorrow_at', h: '18:00', at: onDay(1, 18) },
];
export const STARTS: readonly MomentChip[] = [
  { key: 'now_short', at: () => inHours(0) },
  { key: 'in_1h', at: () => inHours(1) },
  { key: 'today_at', h: '14:00', at: onDay(0, 14) },
  { key: 'tomorrow_at', h: '09:00', at: onDay(1, 9) },
];
export const chipName = ({ key, h = '' }: MomentChip) => `${key} ${h}`.trim();

import { today } from '@/ui/days';
import { periodRange } from '@/ui/periods';

/** The usual periods of the order list; the first sets no limits. */
export const ORDER_PERIODS = ['any', 'today', 'week', 'month'] as const;

/** The first and the last day of a period on the phone's calendar; both open for any other. */
export function presetRange(period: string, now = today()): [from: string, to: string] {
  if (!['today', 'week', 'month'].includes(period)) return ['', ''];
  const { from, to } = periodRange(period, now);
  return [from, to];
}

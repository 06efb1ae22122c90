import { businessToday, type Range } from '@/ui/days';
import { periodRange } from '@/ui/periods';

/** The periods of the report on money that came in. */
export const COLL_PERIODS = ['today', 'yesterday', 'this_month', 'last_month', 'custom'] as const;
export type CollPeriod = (typeof COLL_PERIODS)[number];

export const TURNOVER_MONTHS = ['this_month', 'last_month'] as const;
export type TurnoverMonth = (typeof TURNOVER_MONTHS)[number];

/** The days of such a period; those of "custom" are the user's own, so it is today here. */
export const collRange = (period: string, today = businessToday()): Range =>
  periodRange({ this_month: 'month', yesterday: 'yesterday', last_month: 'last_month' }[period] ?? 'today', today);

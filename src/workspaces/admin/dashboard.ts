import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { addDays } from '@/ui/days';
import { numberOf } from '@/ui/numbers';
import type { PosSummary } from '@/workspaces/reports/sales';

export type DashboardSummary = {
  cash_on_hand: Amount;
  card_sales_today: Amount;
  open_receivables: Amount;
  open_payables: Amount;
  low_stock_count: number;
};
export const fetchDashboardSummary = () => api<DashboardSummary>('/dashboard/summary');

export const RANGES = ['today', 'week', 'month'] as const;
export type SalesRange = (typeof RANGES)[number];
export const DAYS = { today: 7, week: 7, month: 30 } as const satisfies Record<SalesRange, number>;

export const firstDayOf = (range: SalesRange, today: string) => addDays(today, 1 - DAYS[range]);

/** Today's figures are those of the last day, the others those of all. */
export const salesOf = (range: SalesRange, { daily_series, totals }: PosSummary): PosSummary['totals'] =>
  (range === 'today' && daily_series.at(-1)) || totals;

/** How high each day's bar stands, as a share of the highest; a day without sales still shows a stub. */
export function barsOf(days: readonly { turnover: Amount }[]): number[] {
  const values = days.map((day) => numberOf(day.turnover));
  const most = Math.max(0, ...values);
  return values.map((value) => Math.max(0.24, most === 0 ? 0 : value / most));
}

/** How long ago an instant was, as a text key with its number. */
export function agoOf(instant: string | null, now: number): { key: 'never' | 'now' | 'm' | 'h' | 'd'; n: number } {
  if (!instant) return { key: 'never', n: 0 };
  const minutes = Math.floor((now - Date.parse(instant)) / 60_000);
  if (!(minutes >= 1)) return { key: 'now', n: 0 };
  if (minutes < 60) return { key: 'm', n: minutes };
  const hours = Math.floor(minutes / 60);
  return hours < 24 ? { key: 'h', n: hours } : { key: 'd', n: Math.floor(hours / 24) };
}

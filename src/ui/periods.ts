import { addDays, dmy, type Range, shiftMonth } from './days';

export const PERIODS = ['today', 'yesterday', 'week', 'month', 'last_month', 'year'] as const;
export type Period = (typeof PERIODS)[number];
/** A period by its name, or days of one's own choosing. */
export type AnyPeriod = Period | 'custom';

export const isPeriod = (name: string | undefined): name is Period => PERIODS.includes(name as Period);

/** The days of a period as seen from today, which it never passes. An unknown one is today alone. */
export function periodRange(period: string, today: string): Range {
  const first = `${today.slice(0, 7)}-01`;
  switch (period) {
    case 'yesterday': {
      const day = addDays(today, -1);
      return { from: day, to: day };
    }
    case 'week':
      return { from: addDays(today, -((new Date(today).getUTCDay() + 6) % 7)), to: today };
    case 'month':
      return { from: first, to: today };
    case 'last_month':
      return { from: `${shiftMonth(today.slice(0, 7), -1)}-01`, to: addDays(first, -1) };
    case 'year':
      return { from: `${today.slice(0, 4)}-01-01`, to: today };
    default:
      return { from: today, to: today };
  }
}

/** A day without its year: DD.MM. */
export const dm = (day: string): string => dmy(day).slice(0, 5);

/** "23.12", or "01.12 – 23.12"; days of one's own choosing always show both. */
export const shortRange = ({ from, to }: Range, period?: AnyPeriod): string =>
  from === to && period !== 'custom' ? dm(from) : `${dm(from)} – ${dm(to)}`;

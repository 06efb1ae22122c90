import { day, refuse } from '../kit';

// A tax period is a text: "2026-03" is a month, "2026-Q1" a quarter, "2026" a year.

const MONTH = /^\d{4}-(0[1-9]|1[0-2])$/;
const two = (n: number) => String(n).padStart(2, '0');

/** A month moved by `n`. */
export function shiftMonth(month: string, n: number): string {
  const count = Number(month.slice(0, 4)) * 12 + Number(month.slice(5)) - 1 + n;
  return `${Math.floor(count / 12)}-${two((count % 12) + 1)}`;
}
/** The month `n` months from this one. */
export const monthAt = (n: number) => shiftMonth(day().slice(0, 7), n);

export const quarterOf = (month: string) => `${month.slice(0, 4)}-Q${Math.ceil(Number(month.slice(5)) / 3)}`;
export function shiftQuarter(quarter: string, n: number): string {
  return quarterOf(shiftMonth(monthsOf(quarter)[0], n * 3));
}

/** The months of a month, quarter or year. */
export function monthsOf(period: string): string[] {
  if (MONTH.test(period)) return [period];
  const [year, quarter] = period.split('-Q');
  const months = Array.from({ length: 12 }, (_, i) => `${year}-${two(i + 1)}`);
  return quarter ? months.slice(Number(quarter) * 3 - 3, Number(quarter) * 3) : months;
}
/** The last day of a month, or the one asked for if the month has it. */
export function dayIn(month: string, n = 31): string {
  const last = new Date(Date.UTC(Number(month.slice(0, 4)), Number(month.slice(5)), 0)).getUTCDate();
  return `${month}-${two(Math.min(n, last))}`;
}
export const endOf = (period: string) => dayIn(monthsOf(period).at(-1) as string);
export const startOf = (period: string) => `${monthsOf(period)[0]}-01`;

/** Refuses what is no period of this kind. */
export function mustBePeriod(period: string | undefined, ...kinds: ('month' | 'quarter' | 'year')[]): string {
  const forms = { month: MONTH, quarter: /^\d{4}-Q[1-4]$/, year: /^\d{4}$/ };
  if (!period || !kinds.some((kind) => forms[kind].test(period))) refuse(422, 'bad_period', 'Dövr düzgün deyil.');
  return period as string;
}

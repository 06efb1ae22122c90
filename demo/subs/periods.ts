import { day, type Row } from '../kit';

// Which periods a line of a contract is billed for. A month after 31 January is 28 February.

export const MONTHS: Record<string, number> = { month: 1, quarter: 3, year: 12 };

const addDays = (date: string, n: number) => new Date(Date.parse(date) + n * 86_400_000).toISOString().slice(0, 10);
export function addMonths(date: string, n: number): string {
  const [year, month, of] = date.split('-').map(Number);
  const last = new Date(Date.UTC(year, month + n, 0)).getUTCDate();
  return new Date(Date.UTC(year, month - 1 + n, Math.min(of, last))).toISOString().slice(0, 10);
}
/** The last day of `n` months that begin on a day. */
export const lastDay = (start: string, n: number) => addDays(addMonths(start, n), -1);
export const daysTo = (date: string, from = day()) => Math.round((Date.parse(date) - Date.parse(from)) / 86_400_000);

export type Period = { from: string; to: string; due: string };

/** What a line is to be billed for next, and from which day on; null when nothing is left. */
export function nextPeriod(contract: Row, line: Row): Period | null {
  const start = [line.start_date ?? contract.start_date, contract.trial_until && addDays(contract.trial_until, 1)]
    .filter(Boolean)
    .sort()
    .at(-1) as string;
  if (line.cycle === 'once') return line.billed_until ? null : { from: start, to: start, due: start };
  const months = MONTHS[line.cycle];
  const paused = (from: string) =>
    contract.pauses.some((one: { from: string; to: string | null }) => from >= one.from && (!one.to || from < one.to));
  const end = contract.cancel_effective ?? (contract.auto_renew ? null : contract.end_date);
  const known = line.billed_until ? daysTo(line.billed_until, start) / 31 : 0; // no need to count from the first one
  for (let i = Math.max(0, Math.floor(known / months)); ; i++) {
    const from = addMonths(start, i * months);
    if (end && from > end) return null;
    if ((line.billed_until && from <= line.billed_until) || (paused(from) && from <= day())) continue;
    const to = lastDay(start, (i + 1) * months);
    return { from, to, due: contract.bill_in_advance ? from : addDays(to, 1) };
  }
}

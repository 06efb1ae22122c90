import { i18n } from '@/i18n/i18n';
import { monthLabel, shiftMonth } from '@/ui/days';

// A tax period is a text: "2026-03" is a month, "2026-Q1" a quarter, "2026" a year.

export const isMonth = (period: string): boolean => /^\d{4}-(0[1-9]|1[0-2])$/.test(period);
export const isQuarter = (period: string): boolean => /^\d{4}-Q[1-4]$/.test(period);
export const yearOf = (period: string): number => Number(period.slice(0, 4));

export function shiftQuarter(period: string, by: number): string {
  const count = yearOf(period) * 4 + Number(period.slice(6)) - 1 + by;
  return `${Math.floor(count / 4)}-Q${(((count % 4) + 4) % 4) + 1}`;
}
const quarterOf = (day: string) => `${day.slice(0, 4)}-Q${Math.ceil(Number(day.slice(5, 7)) / 3)}`;
export const lastQuarter = (today: string): string => shiftQuarter(quarterOf(today), -1);
export const lastMonth = (today: string): string => shiftMonth(today.slice(0, 7), -1);

/** The last whole period: "annual", "quarterly", and a month for anything else. */
export function defaultPeriod(frequency: string, today: string): string {
  if (frequency === 'annual') return String(yearOf(today) - 1);
  return frequency === 'quarterly' ? lastQuarter(today) : lastMonth(today);
}

/** The period as the frequency asks for it. A month never becomes the quarter around it: that would be another question. */
export function coercePeriod(period: string, frequency: string, today: string): string {
  if (frequency === 'annual') return period.slice(0, 4);
  const fits = frequency === 'quarterly' ? isQuarter : isMonth;
  return fits(period) ? period : defaultPeriod(frequency, today);
}

/** "I", "II", "III" or "IV" with the word for a quarter. */
export const quarterLabel = (n: number): string => `${['I', 'II', 'III', 'IV'][n - 1]} ${i18n.t('tax.quarter')}`;

/** "Mart 2026", "I rüb 2026", "2026"; any other text as it is. */
export function periodLabel(period: string): string {
  if (isMonth(period)) return monthLabel(`${period}-01`, i18n.language);
  return isQuarter(period) ? `${quarterLabel(Number(period.slice(6)))} ${period.slice(0, 4)}` : period;
}

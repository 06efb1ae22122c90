import { i18n } from '@/i18n/i18n';
import { addDays, dmy } from './days';
import { bakuDay, joined } from './format';
import { dm } from './periods';

/** The rows under the days on which they happened in Baku; the days in the order of their first rows. */
export function groupByDay<T>(rows: readonly T[], atOf: (row: T) => string): { day: string; rows: T[] }[] {
  const days = new Map<string, T[]>();
  for (const row of rows) {
    const day = bakuDay(atOf(row));
    const known = days.get(day);
    if (known) known.push(row);
    else days.set(day, [row]);
  }
  return [...days].map(([day, rows]) => ({ day, rows }));
}

/** The days as one long list draws them: the first row of each brings its title. */
export const titledRows = <T>(
  days: readonly { day: string; rows: T[] }[],
  titleOf: (day: string, rows: T[]) => string,
): { row: T; title?: string }[] =>
  days.flatMap(({ day, rows }) => rows.map((row, i) => (i === 0 ? { row, title: titleOf(day, rows) } : { row })));

/** "BU GÜN · 23.12" or "01.12.2026", with what else there is to say. It keeps the dot of İ in every language. */
export function dayTitle(day: string, today: string, more?: string): string {
  const name = day === today ? 'today' : day === addDays(today, -1) ? 'yesterday' : null;
  const text = name ? joined(i18n.t(`mobile.activity.${name}`), dm(day)) : dmy(day);
  return joined(text, more).replace(/i/g, 'İ').toUpperCase();
}

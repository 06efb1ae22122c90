import type { TaxFiling } from './filings';

/** The next five: those still ahead first, then the missed ones; a deadline without a day counts as missed. */
export function nextDeadlines(
  upcoming: readonly Pick<TaxFiling, 'tax_code' | 'period' | 'due' | 'status'>[],
  asOf: string,
) {
  const day = asOf.slice(0, 10);
  return upcoming
    .map((row) => ({ ...row, due: row.due ?? '', late: (row.due ?? '') < day }))
    .sort((a, b) => Number(a.late) - Number(b.late) || (a.due < b.due ? -1 : Number(a.due > b.due)))
    .slice(0, 5);
}

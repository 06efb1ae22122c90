import { dec, dotted, isBadQty, num } from '@/ui/numbers';
import type { ForecastChange, MpsRow, MpsWeek } from '../mps';

/** What was typed, by product and by the first day of the week. */
export type Edits = Readonly<Record<string, Readonly<Record<string, string>>>>;

/** What a cell holds as it is saved: nothing where the server's own forecast counts. */
export const storedText = ({ forecast, forecast_manual }: MpsWeek): string => (forecast_manual ? dec(forecast) : '');

/** What has to be sent of it. */
export function changesOf(rows: readonly MpsRow[], edits: Edits): ForecastChange[] {
  return rows.flatMap(({ product_id, weeks }) => {
    const typed = edits[product_id];
    if (!typed) return [];
    return weeks.flatMap((week) => {
      const text = typed[week.week_start];
      if (text === undefined || dotted(text) === storedText(week)) return [];
      const qty = isBadQty(text) ? text : dotted(text) || null;
      return [{ product_id, week_start: week.week_start, qty }];
    });
  });
}
export const hasBadQty = (changes: readonly ForecastChange[]): boolean =>
  changes.some(({ qty }) => qty !== null && (isBadQty(qty) || num(qty) < 0));

/** What is left after a save: the cells that were typed into since. */
export function withoutSaved(edits: Edits, saved: readonly ForecastChange[]): Edits {
  const left = Object.fromEntries(Object.entries(edits).map(([id, weeks]) => [id, { ...weeks }]));
  for (const { product_id, week_start, qty } of saved) {
    if ((dotted(left[product_id]?.[week_start]) || null) === qty) delete left[product_id]?.[week_start];
  }
  return left;
}

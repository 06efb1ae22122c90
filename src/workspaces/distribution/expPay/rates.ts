import type { Amount } from '@/core/amount';
import { readDecimal, roundMoney } from '@/ui/numbers';

/** The rates that a typed set names: "10%, 12; 15/20". The decimal mark is the point: a comma separates. */
export const parseSet = (text: string): string[] =>
  text
    .split(/[,;/\s]+/)
    .map((piece) => piece.replace('%', '').trim())
    .filter((piece) => piece !== '' && !Number.isNaN(readDecimal(piece)))
    .map((piece) => String(readDecimal(piece)));

export const showSet = (rates: readonly Amount[]): string => rates.map((rate) => String(Number(rate))).join(', ');

/** The default of a set: the one chosen, as long as it is in the set, else the first. */
export const pickDefault = (set: readonly string[], chosen: string | null): string | null =>
  chosen !== null && set.some((rate) => Number(rate) === Number(chosen)) ? chosen : (set[0] ?? null);

export type LineMode = 'month' | 'rate' | 'amount';

/** What a document would earn: at the month's rate, at the typed one, or the typed amount. */
export function previewBonus(mode: LineMode, base: Amount, monthRate: Amount | null, typed: string): number {
  if (mode === 'amount') return readDecimal(typed);
  return roundMoney((Number(base) * (mode === 'rate' ? readDecimal(typed) : Number(monthRate))) / 100);
}

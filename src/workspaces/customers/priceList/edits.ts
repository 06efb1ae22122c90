import { createStore } from 'zustand';
import { writeNumber } from '@/ui/format';
import { isBadMoney, numberOf } from '@/ui/numbers';
import type { PriceChange } from '../priceLists';

/** The texts typed as prices since the last save, by product. */
export type PriceEdits = Readonly<Record<string, string>>;
/** A store of its own, so that a keystroke redraws one row of the list. */
export const createPriceEdits = () => createStore<PriceEdits>(() => ({}));
export type PriceEditStore = ReturnType<typeof createPriceEdits>;

/** NaN for nothing and for what is no number. */
export const priceOf = (text: string) => (isBadMoney(text) ? Number.NaN : numberOf(text, Number.NaN));
export const writtenPrice = (n: number) => writeNumber(n, { decimals: 2 });

/** An empty text is valid too: it takes the product off the list. */
export const isValid = (text: string) => text.trim() === '' || priceOf(text) >= 0;

export const changesOf = (edits: PriceEdits): PriceChange[] =>
  Object.entries(edits).map(([product_id, text]) => ({
    product_id,
    price: text.trim() === '' ? null : writtenPrice(priceOf(text)),
  }));

/** What was typed while `sent` was on its way. */
export const typedSince = (sent: PriceEdits, now: PriceEdits): PriceEdits =>
  Object.fromEntries(Object.entries(now).filter(([id, text]) => text !== sent[id]));

/** How far a price lies from the base price, such as "−8,0%". */
export function difference(text: string, base: number): { text: string; lower: boolean } | null {
  const share = ((priceOf(text) - base) / base) * 100;
  if (!(base > 0) || !Number.isFinite(share)) return null;
  return {
    text: `${share > 0 ? '+' : '−'}${writeNumber(Math.abs(share), { decimals: 1, mark: ',' })}%`,
    lower: share < 0,
  };
}

import { createStore } from 'zustand';
import { writeNumber } from '@/ui/format';
import { isNoPrice, numberOf } from '@/ui/numbers';
import type { PriceChange, PriceListItem } from '../priceLists';

/** The texts typed as prices since the last save, by product. */
export type PriceEdits = Readonly<Record<string, string>>;
/** A store of its own, so that a keystroke redraws one row of the list. */
export const createPriceEdits = () => createStore<PriceEdits>(() => ({}));
export type PriceEditStore = ReturnType<typeof createPriceEdits>;

/** NaN for nothing and for what is no number. */
export const priceOf = (text: string) => (isNoPrice(text) ? Number.NaN : numberOf(text, Number.NaN));
export const writtenPrice = (n: number) => writeNumber(n, { decimals: 2 });

/** An empty text is valid too: it takes the product off the list. */
export const isValid = (text: string) => text.trim() === '' || priceOf(text) >= 0;

const sentAs = (text: string) => (text.trim() === '' ? null : writtenPrice(priceOf(text)));
export const changesOf = (edits: PriceEdits): PriceChange[] =>
  Object.entries(edits).map(([product_id, text]) => ({ product_id, price: sentAs(text) }));

/** What was typed while `sent` was on its way. */
export const typedSince = (sent: PriceEdits, now: PriceEdits): PriceEdits =>
  Object.fromEntries(Object.entries(now).filter(([id, text]) => text !== sent[id]));

const shown = new WeakMap<PriceEditStore, ReadonlyMap<string, string>>(); // the prices that were typed over

/** Whether a typed price is another one than the list has: the same one typed again is sent, but nothing to lose. */
export const hasNewPrice = (edits: PriceEditStore): boolean =>
  changesOf(edits.getState()).some(({ product_id, price }) => price !== (shown.get(edits)?.get(product_id) ?? null));

/**
 * Takes out, and gives, what was typed for products to which a colleague has given another price since: that shows first.
 * `saved` is what this user has just saved himself.
 */
export function yieldTo(items: readonly PriceListItem[], edits: PriceEditStore, saved: PriceEdits = {}): PriceEdits {
  const now = new Map(items.map(({ product_id, price }) => [product_id, writtenPrice(numberOf(price))]));
  const before = shown.get(edits) ?? now;
  shown.set(edits, now);
  const typed = Object.entries(edits.getState());
  const yields = typed.filter(([id, text]) => {
    const price = now.get(id) ?? null;
    const isOwn = [text, saved[id]].some((own) => own !== undefined && sentAs(own) === price);
    return price !== (before.get(id) ?? null) && !isOwn;
  });
  if (yields.length > 0) edits.setState(Object.fromEntries(typed.filter((one) => !yields.includes(one))), true);
  return Object.fromEntries(yields);
}

/** How far a price lies from the base price, such as "−8,0%". */
export function difference(text: string, base: number): { text: string; lower: boolean } | null {
  const share = ((priceOf(text) - base) / base) * 100;
  if (!(base > 0) || !Number.isFinite(share)) return null;
  return {
    text: `${share > 0 ? '+' : '−'}${writeNumber(Math.abs(share), { decimals: 1, mark: ',' })}%`,
    lower: share < 0,
  };
}

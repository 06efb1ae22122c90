import { create } from 'zustand';
import { onOtherCompany } from '@/core/stored';
import type { AvtoPartRow } from './parts';

/** `part` is as it was when it was first added, with the price and stock of then. */
export type PartsBasketLine = { part: AvtoPartRow; qty: number };

type Basket = {
  lines: readonly PartsBasketLine[];
  add: (part: AvtoPartRow, qty?: number) => void;
  /** At least 1. */
  setQty: (id: string, qty: number) => void;
  remove: (id: string) => void;
  clear: () => void;
};

/** What is taken to the counter, from the search and from the parts' cards. It stays until the app ends. */
export const usePartsBasket = create<Basket>()((set) => {
  const change = (to: (lines: readonly PartsBasketLine[]) => readonly PartsBasketLine[]) =>
    set(({ lines }) => ({ lines: to(lines) }));
  const withQty = (id: string, of: (qty: number) => number) => (line: PartsBasketLine) =>
    line.part.id === id ? { ...line, qty: of(line.qty) } : line;
  return {
    lines: [],
    add: (part, qty = 1) =>
      change((lines) =>
        lines.some((line) => line.part.id === part.id)
          ? lines.map(withQty(part.id, (there) => there + qty))
          : [...lines, { part, qty }],
      ),
    setQty: (id, qty) => change((lines) => lines.map(withQty(id, () => Math.max(1, qty)))),
    remove: (id) => change((lines) => lines.filter((line) => line.part.id !== id)),
    clear: () => change(() => []),
  };
});
onOtherCompany(() => usePartsBasket.getState().clear());

/** How many pieces it holds, for the counter's tab. */
export const useBasketCount = () => usePartsBasket(({ lines }) => lines.reduce((sum, { qty }) => sum + qty, 0));

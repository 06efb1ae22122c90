import { create } from 'zustand';
import { onOtherCompany } from '@/core/stored';
import { randomUUID } from '@/platform/device';
import type { AvtoPartRow, CounterReceipt, CounterSale, PartSale, PartsCustomer } from './parts';

/** `part` is as it was when it was first added, with the price and stock of then. */
export type PartsBasketLine = { part: AvtoPartRow; qty: number };
export type Payment = CounterSale['payment'];

/** What was sent, and a sale in the history of its first part that may be it. */
export type Try = {
  sale: CounterSale;
  /** The basket that it came from, by its `saleId`. */
  basket: string;
  row: PartSale;
};
/** A sale without an answer so far: it may be booked. */
export type OpenSale = Omit<Try, 'row'> & {
  /** It is not booked before this time of the server's clock. */
  since: number;
  /** Until then the server may still be at work on it. */
  until: number;
  /** What was sent before under the same id, the oldest first. The server books one of them all. */
  earlier: readonly Try[];
};

type Basket = {
  lines: readonly PartsBasketLine[];
  customer: PartsCustomer | null;
  /** Null until somebody chooses. */
  payment: Payment | null;
  /** The sale's own id: the server books it once, however often it is sent. What is still open keeps the id that it has. */
  saleId: string;
  open: OpenSale | null;
  /** Of the last sale, as long as the counter shows it. */
  receipt: CounterReceipt | null;
  add: (part: AvtoPartRow, qty?: number) => void;
  /** At least 1. */
  setQty: (id: string, qty: number) => void;
  remove: (id: string) => void;
  clear: () => void;
};

const fresh = () => ({ payment: null, customer: null, saleId: randomUUID(), open: null });

/**
 * What is taken to the counter, from the search and from the parts' cards, and to whom it is sold. It stays until the app
 * ends.
 */
export const usePartsBasket = create<Basket>()((set) => {
  const change = (to: (lines: readonly PartsBasketLine[]) => readonly PartsBasketLine[]) =>
    set(({ lines }) => ({ lines: to(lines) }));
  const withQty = (id: string, of: (qty: number) => number) => (line: PartsBasketLine) =>
    line.part.id === id ? { ...line, qty: of(line.qty) } : line;
  return {
    ...fresh(),
    lines: [],
    receipt: null,
    add: (part, qty = 1) =>
      change((lines) =>
        lines.some((line) => line.part.id === part.id)
          ? lines.map(withQty(part.id, (there) => there + qty))
          : [...lines, { part, qty }],
      ),
    setQty: (id, qty) => change((lines) => lines.map(withQty(id, () => Math.max(1, qty)))),
    remove: (id) =>
      set((basket) => {
        const lines = basket.lines.filter((line) => line.part.id !== id);
        return lines.length > 0 ? { lines } : { lines, saleId: randomUUID() }; // what comes next is another sale
      }),
    clear: () => set({ ...fresh(), lines: [], receipt: null }),
  };
});
onOtherCompany(() => usePartsBasket.getState().clear());

/** How many pieces it holds, for the counter's tab. */
export const useBasketCount = () => usePartsBasket(({ lines }) => lines.reduce((sum, { qty }) => sum + qty, 0));

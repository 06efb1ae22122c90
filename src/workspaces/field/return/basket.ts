import { isBadQty, numberOf, roundQty, sumMoney, sumQty } from '@/ui/numbers';
import { allocate, isFinanced, keyOf, notWhole, type ReturnAllocation, type ReturnableLine } from './rules';

/** All that a customer can return of one product. */
export type ReturnableProduct = {
  key: string;
  name: string;
  unit: string | null;
  barcode: string | null;
  lines: ReturnableLine[];
  left: number;
  sales: number;
};
/** The typed quantity, and the sale line from which it is taken first. */
export type BasketEntry = { qty: string; start: string | null };
export type Basket = ReadonlyMap<string, BasketEntry>;
export type BasketRow = {
  product: ReturnableProduct;
  entry: BasketEntry;
  allocs: ReturnAllocation[];
  short: number;
  broken: boolean;
  unreadable: boolean;
  /** Null: only the server knows. */
  refund: number | null;
};

/** What is still to come back of typed quantities once those sent before turn out to be booked. */
export const stillToReturn = <T extends { qty: string }>(typed: Iterable<[string, T]>, sent: ReadonlyMap<string, T>) =>
  new Map(
    [...typed].flatMap(([key, entry]): [string, T][] => {
      const booked = sent.get(key);
      if (!booked) return [[key, entry]];
      const left = roundQty(numberOf(entry.qty) - numberOf(booked.qty));
      return left > 0 ? [[key, { ...entry, qty: String(left) }]] : [];
    }),
  );

/** What was only given as a gift can't be returned by itself. */
export function productsOf(lines: readonly ReturnableLine[]): ReturnableProduct[] {
  const groups = new Map<string, ReturnableLine[]>();
  for (const line of lines) groups.set(keyOf(line), [...(groups.get(keyOf(line)) ?? []), line]);
  return [...groups]
    .filter(([, group]) => group.some((line) => !line.is_gift))
    .map(([key, group]) => ({
      key,
      name: group[0].product_name,
      unit: group[0].unit ?? null,
      barcode: group[0].barcode ?? null,
      lines: group,
      left: sumQty(group.map((line) => line.remaining)),
      sales: new Set(group.map((line) => line.sale_id)).size,
    }));
}

export function basketRows(products: readonly ReturnableProduct[], basket: Basket): BasketRow[] {
  return [...basket].flatMap(([key, entry]) => {
    const product = products.find((one) => one.key === key);
    if (!product) return [];
    const wanted = numberOf(entry.qty);
    const { allocs, short } = wanted > 0 ? allocate(product.lines, wanted, entry.start) : { allocs: [], short: 0 };
    return {
      product,
      entry,
      allocs,
      short,
      broken: notWhole(product.lines, entry.qty),
      unreadable: isBadQty(entry.qty),
      refund: allocs.some(({ line }) => isFinanced(line))
        ? null
        : sumMoney(allocs.map(({ line, qty }) => qty * numberOf(line.unit_refund))),
    };
  });
}

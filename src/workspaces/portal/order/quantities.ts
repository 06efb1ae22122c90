import type { Amount } from '@/core/amount';
import type { PortalCatalogItem, PortalOrder } from '@/core/portal';
import { isBadQty, num, numberOf, sumMoney, sumQty } from '@/ui/numbers';

/** What is ordered: the quantity of each product as it was typed. */
export type Quantities = Record<string, string>;

/** Of a product that stands on several lines, all of it. */
export function quantitiesOf(order: Pick<PortalOrder, 'lines'>): Quantities {
  const all: Quantities = {};
  for (const { product_id, qty } of order.lines) all[product_id] = String(sumQty([all[product_id], qty]));
  return all;
}

export const linesOf = (quantities: Quantities) =>
  Object.entries(quantities)
    .filter(([, text]) => !isBadQty(text) && num(text) > 0)
    .map(([product_id, text]) => ({ product_id, qty: num(text) }));

/** A product that has left the catalogue has no price any more and counts as 0. */
export function sumsOf(quantities: Quantities, catalog: ReadonlyMap<string, PortalCatalogItem>) {
  const lines = linesOf(quantities);
  return {
    count: lines.length,
    qty: sumQty(lines.map((line) => line.qty)),
    total: sumMoney(lines.map(({ product_id, qty }) => qty * numberOf(catalog.get(product_id)?.price))),
  };
}

/** Whether an order costs something else than was shown before it was sent. The server may round each of its lines. */
export const isOtherSum = (there: Amount | null | undefined, shown: number, lines: number) =>
  Math.abs(numberOf(there, shown) - shown) > lines * 0.01 + 0.001;

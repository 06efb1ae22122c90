import type { Amount } from '@/core/amount';
import { uom } from '@/ui/format';
import { dec, numberOf, roundQty, sumMoney, sumQty } from '@/ui/numbers';
import type { PickedProduct } from '../productAdder';
import type { ConsignmentPlacement } from '../settlements';
import { type ConsignmentStore, storeValue } from '../stores';

/** A product to be given to a shop. Its figures are kept as they were typed. */
export type PlaceLine = {
  key: string;
  product_id: string;
  name: string;
  sub: string;
  qty: string;
  /** Nothing typed: the usual price. */
  price: string;
  usualPrice: number;
};
type Lines = readonly PlaceLine[];

export const priceOf = ({ price, usualPrice }: PlaceLine) => numberOf(price, usualPrice);
export const worthOf = (line: PlaceLine) => numberOf(line.qty) * priceOf(line);
export const totalOf = (lines: Lines) => sumMoney(lines.map(worthOf));
export const unitsOf = (lines: Lines) => sumQty(lines.map(({ qty }) => qty));
/** What is sent: a line without a quantity stays on the form. */
export const sentLines = (lines: Lines) =>
  lines
    .filter(({ qty }) => numberOf(qty) > 0)
    .map((line) => ({
      product_id: line.product_id,
      qty: String(numberOf(line.qty)),
      unit_price: String(priceOf(line)),
    }));

/** One more of a product; a new one stands on top, at the price that the shop had it for, else that of the catalogue. */
export function withProduct(lines: Lines, product: PickedProduct, placements: readonly ConsignmentPlacement[]): Lines {
  const { id, name, barcode, unit } = product;
  const there = lines.find((line) => line.product_id === id); // a copied document may have it twice
  if (there) {
    const more = { ...there, qty: String(roundQty(numberOf(there.qty) + 1)) };
    return lines.map((line) => (line === there ? more : line));
  }
  const given = placements.flatMap((placement) => placement.lines ?? []).find((line) => line.product_id === id);
  const usualPrice = given ? numberOf(given.unit_price) : product.price;
  const what = { key: id, product_id: id, name, sub: barcode || uom(unit) };
  return [{ ...what, qty: '1', price: String(usualPrice), usualPrice }, ...lines];
}

type Given = { product_id?: string; product_name: string | null; qty: Amount | null; unit_price: Amount };
/** The lines of an earlier document, once more. */
export const linesLike = (rows: readonly Given[]): Lines =>
  rows.map(({ product_id = '', product_name, qty, unit_price }, i) => ({
    key: `${i} ${product_id}`,
    product_id,
    name: product_name || '—',
    sub: '',
    qty: dec(numberOf(qty)),
    price: dec(numberOf(unit_price)),
    usualPrice: numberOf(unit_price),
  }));

export const lastGiven = (placements: readonly ConsignmentPlacement[]) =>
  placements.find(({ status }) => status !== 'cancelled')?.lines ?? [];

const HAIR = 0.004; // what rounding may add

/** What the shop holds with the new goods. Prices may go below the qəpik, so the limit is looked at in thousandths. */
export function depositAfter(store: ConsignmentStore, lines: Lines) {
  const now = [storeValue(store) || 0, store.in_transit_value];
  const worth = lines.map(worthOf);
  const limit = store.deposit_limit == null ? null : numberOf(store.deposit_limit);
  const above = limit === null ? 0 : sumQty([...now, ...worth, -limit]);
  return { now: sumMoney(now), after: sumMoney([...now, ...worth]), limit, exceeds: above > 0, over: above > HAIR };
}

import type { LocalProduct } from '@/core/catalog';
import { isForeign } from '@/ui/format';
import { isBadMoney, isBadQty, numberOf, roundMoney, roundQty, sumMoney, sumQty } from '@/ui/numbers';
import type { CustomerPriceMap } from '@/workspaces/customers/customerPrices';
import type { SalesOrder, SalesOrderLine } from '@/workspaces/sales/orderRecord';

/** What the agent puts together. Texts are as typed. */
export type Draft = {
  /** In the order in which they came in; one whose quantity went back to nothing stays. */
  products: readonly LocalProduct[];
  qty: Readonly<Record<string, string>>;
  /** Prices that the agent has typed over the customer's. */
  prices: Readonly<Record<string, string>>;
  /** The prices of the order that is changed. */
  stored: Readonly<Record<string, number>>;
  /** What the office has taken off its lines: the same sum, whatever is left of them. */
  discounts: Readonly<Record<string, number>>;
  /** Lines of products that this phone doesn't have: they go back as they came. */
  carried: readonly SentLine[];
  /** The order's currency, and what one of it costs in manats, in which the price lists are. */
  currency: string;
  rate: number;
  warehouse: string | null;
  terms: string;
  notes: string;
  deliveryDate: string | null;
  /** Empty until somebody touches it. */
  entryDate: string;
};
export type SentLine = { product_id: string; qty: string; unit_price: string };

export const NEW_DRAFT: Draft = {
  products: [],
  qty: {},
  prices: {},
  stored: {},
  discounts: {},
  carried: [],
  currency: 'AZN',
  rate: 1,
  warehouse: null,
  terms: 'credit',
  notes: '',
  deliveryDate: null,
  entryDate: '',
};

/** A chosen delivery day that has passed while the form stood open is today; the order's own stays as it is. */
export const deliveryDay = ({ deliveryDate: day }: Draft, today: string, own?: string | null): string | null =>
  day && day !== own && day < today ? today : day;

type Asked = { prices: CustomerPriceMap; mayOverride: boolean };

/** What one piece costs before anybody types a price. */
export function basePrice(draft: Draft, product: LocalProduct, prices: CustomerPriceMap): number {
  const listed = prices[product.id] ? numberOf(prices[product.id].price) : product.sale_price;
  return draft.stored[product.id] ?? (draft.rate === 1 ? listed : roundMoney(listed / draft.rate));
}

export function priceOf(draft: Draft, product: LocalProduct, { prices, mayOverride }: Asked): number {
  const typed = mayOverride ? draft.prices[product.id] : undefined;
  return typed === undefined ? basePrice(draft, product, prices) : roundMoney(numberOf(typed));
}

export type OrderLine = { product: LocalProduct; qty: number; price: number; discount?: number; amount: number };

export const linesOf = (draft: Draft, asked: Asked): OrderLine[] =>
  draft.products.flatMap((product) => {
    const qty = roundQty(numberOf(draft.qty[product.id])); // as it is sent
    if (qty <= 0) return [];
    const price = priceOf(draft, product, asked);
    const discount = draft.discounts[product.id];
    return [{ product, qty, price, discount, amount: qty * price - (discount ?? 0) }];
  });

/** A line from which more was taken off than its goods cost by now. */
export const overDiscounted = (lines: readonly OrderLine[]) => lines.find(({ amount }) => roundMoney(amount) < 0);

export const totalOf = (lines: readonly OrderLine[]) => sumMoney(lines.map((line) => line.amount));
export const piecesOf = (lines: readonly OrderLine[]) => sumQty(lines.map((line) => line.qty));

/** A typed quantity or price that is no number would leave its line out, or give the goods away. */
export const hasBadText = (draft: Draft, mayOverride: boolean) =>
  draft.products.some(({ id }) => isBadQty(draft.qty[id] ?? '')) ||
  (mayOverride &&
    isBadMoney(
      ...draft.products.filter(({ id }) => numberOf(draft.qty[id]) > 0).map(({ id }) => draft.prices[id] ?? ''),
    ));

/** What can still be ordered of a product; null when nobody knows. A confirmed order holds its own goods. */
export function stockLeft(
  figures: Readonly<Record<string, number>>,
  productId: string,
  warehouse: string | null,
  edited: SalesOrder | null,
): number | null {
  if (!(productId in figures)) return null;
  const holds = edited?.status === 'confirmed' && edited.location_id === warehouse;
  const held = holds ? (edited.lines ?? []).filter((line) => line.product_id === productId && !line.is_gift) : [];
  return sumQty([figures[productId], ...held.map((line) => line.qty)]);
}

const plain = (value: unknown) => String(numberOf(value as string));
const known = (products: readonly LocalProduct[], ids: Iterable<string>) =>
  [...new Set(ids)].flatMap((id) => products.find((product) => product.id === id) ?? []);

/** A new order with the goods of a rejected one: prices and dates are made anew. */
export function fromRejected(order: SalesOrder, products: readonly LocalProduct[], warehouse: string | null): Draft {
  const lines = order.lines ?? [];
  return {
    ...NEW_DRAFT,
    products: known(
      products,
      lines.map((line) => line.product_id),
    ),
    qty: Object.fromEntries(lines.map((line) => [line.product_id, plain(line.qty)])),
    warehouse: order.location_id || warehouse,
    terms: order.payment_terms === 'cash' ? 'cash' : 'credit',
    notes: order.notes ?? '',
  };
}

/** The first line of each product that is no gift: what the phone lets the agent change. */
export function shownLines(order: SalesOrder): SalesOrderLine[] {
  const first = new Map<string, SalesOrderLine>();
  for (const line of order.lines ?? []) {
    if (!line.is_gift && !first.has(line.product_id)) first.set(line.product_id, line);
  }
  return [...first.values()];
}

export function fromOrder(order: SalesOrder, products: readonly LocalProduct[]): Draft {
  const lines = shownLines(order);
  const found = known(
    products,
    lines.map((line) => line.product_id),
  );
  const isKnown = new Set(found.map(({ id }) => id));
  return {
    ...NEW_DRAFT,
    products: found,
    qty: Object.fromEntries(lines.map((line) => [line.product_id, plain(line.qty)])),
    stored: Object.fromEntries(lines.map((line) => [line.product_id, numberOf(line.unit_price)])),
    discounts: Object.fromEntries(lines.map((line) => [line.product_id, numberOf(line.discount_amount)])),
    carried: lines
      .filter((line) => !isKnown.has(line.product_id))
      .map(({ product_id, qty, unit_price }) => ({ product_id, qty: String(qty), unit_price: String(unit_price) })),
    currency: order.currency_code || 'AZN',
    rate: isForeign(order.currency_code)
      ? numberOf(order.fx_rate) || numberOf(order.total_azn) / numberOf(order.total) || 1
      : 1,
    warehouse: order.location_id ?? null,
    terms: order.payment_terms ?? 'credit',
    notes: order.notes ?? '',
    deliveryDate: order.delivery_date ?? null,
    entryDate: order.entry_date?.slice(0, 10) ?? '',
  };
}

/** How many lines of the order the phone leaves as they are: gifts, repeated products, products it doesn't have. */
export const untouchedLines = (order: SalesOrder, draft: Draft): number =>
  (order.lines?.length ?? 0) - shownLines(order).length + draft.carried.length;

export const sentLines = (lines: readonly OrderLine[]): SentLine[] =>
  lines.map(({ product, qty, price }) => ({
    product_id: product.id,
    qty: String(qty),
    unit_price: price.toFixed(2),
  }));

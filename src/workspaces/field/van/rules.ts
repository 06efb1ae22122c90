import { ApiError } from '@/core/api';
import { i18n } from '@/i18n/i18n';
import { detailOf } from '@/ui/errors';
import { isBadMoney, isBadQty, numberOf, roundMoney, roundQty, sumMoney } from '@/ui/numbers';
import type { CustomerPrice, CustomerPriceMap } from '@/workspaces/customers/customerPrices';
import type { CarStockItem } from '../stock';

export const TERMS = ['cash', 'card', 'credit'] as const;
export type Terms = (typeof TERMS)[number];

/** How a customer pays unless the agent says otherwise. */
export const termsOf = (terms: string | null | undefined): Terms =>
  terms === 'card' ? 'card' : !terms || terms === 'cash' ? 'cash' : 'credit';

export const termsText = <T extends string | null | undefined>(terms: T): string | T => {
  const known = TERMS.find((one) => one === terms);
  return known ? i18n.t(known === 'credit' ? 'mobile.field.pay_credit' : `mobile.field.${known}`) : terms;
};

/** What was typed, by product. A price stands there only once somebody has typed one. */
export type Basket = { qty: Readonly<Record<string, string>>; prices: Readonly<Record<string, string>> };
export const EMPTY: Basket = { qty: {}, prices: {} };

/** A text that is no number keeps its row, marked: otherwise the goods would be left out without a word. */
export const isChosen = (qty: string | undefined): boolean => !!qty && (numberOf(qty) > 0 || isBadQty(qty));

/** What is left of a basket once some of it is sold. */
export const lessSold = ({ qty, prices }: Basket, sold: readonly { product_id: string; qty: string }[]): Basket => {
  const left = sold.map(({ product_id: id, qty: n }) => [id, roundQty(numberOf(qty[id]) - numberOf(n))] as const);
  return { qty: { ...qty, ...Object.fromEntries(left.map(([id, n]) => [id, n > 0 ? String(n) : ''])) }, prices };
};

/** What the car has, and what was chosen before it was gone: such a row stands first, with nothing left, until it is taken out. */
export const withChosen = (
  items: readonly CarStockItem[],
  taken: Readonly<Record<string, CarStockItem>>,
  { qty }: Basket,
): readonly CarStockItem[] => {
  const gone = Object.values(taken).filter(
    ({ product_id: id }) => isChosen(qty[id]) && !items.some((item) => item.product_id === id),
  );
  return gone.length > 0 ? [...gone.map((item) => ({ ...item, qty: '0' })), ...items] : items;
};

export const basePrice = (item: CarStockItem, price?: CustomerPrice): number =>
  roundMoney(numberOf(price?.price ?? item.sale_price));

export const linePrice = (base: number, typed?: string): number =>
  typed === undefined ? base : roundMoney(numberOf(typed));

export type VanLine = { item: CarStockItem; qty: number; price: number };

export const linesOf = (items: readonly CarStockItem[], basket: Basket, prices: CustomerPriceMap): VanLine[] =>
  items
    .filter(({ product_id }) => isChosen(basket.qty[product_id]))
    .map((item) => {
      const id = item.product_id;
      const price = linePrice(basePrice(item, prices[id]), basket.prices[id]);
      return { item, qty: roundQty(numberOf(basket.qty[id])), price };
    });

export const totalOf = (lines: readonly VanLine[]): number => sumMoney(lines.map(({ qty, price }) => qty * price));

/** Whether a line has a quantity or price that is no number, or next to nothing. */
export const isUnreadable = ({ item, qty }: VanLine, basket: Basket): boolean =>
  !(qty > 0) || isBadQty(basket.qty[item.product_id] ?? '') || isBadMoney(basket.prices[item.product_id] ?? '');

/** Whether a line can't be sold as it stands: that, or more than the car has. */
export const isFaulty = (line: VanLine, basket: Basket): boolean =>
  isUnreadable(line, basket) || line.qty > numberOf(line.item.qty);

/** A typed quantity once its field is left: no more than the car has. */
export const heldQty = (text: string, most: number): string =>
  isBadQty(text) || numberOf(text) <= most ? text : most > 0 ? String(most) : '';

/** Half a qəpik is no difference. Only the customer's own list counts. */
export const isBelowList = (price: number, own?: CustomerPrice): boolean =>
  own?.source === 'list' && price < numberOf(own.price) - 0.004;

export type VanSaleFailure =
  | { kind: 'not_yours' | 'blocked' }
  | { kind: 'stock'; items: { name: string; have: string; need: string }[] }
  | { kind: 'credit'; available: string; requested: string }
  | { kind: 'other'; message: string };

export function failureOf(e: unknown): VanSaleFailure {
  if (!(e instanceof ApiError)) return { kind: 'other', message: e instanceof Error ? e.message : String(e) };
  if (e.status === 404) return { kind: 'not_yours' };
  const { items, available, requested } = detailOf(e);
  if (e.code === 'insufficient_stock') return { kind: 'stock', items: Array.isArray(items) ? items : [] };
  if (e.code === 'credit_limit_exceeded') {
    return { kind: 'credit', available: String(available ?? 0), requested: String(requested ?? 0) };
  }
  return e.code === 'customer_blocked' ? { kind: 'blocked' } : { kind: 'other', message: e.message };
}

import type { Amount } from '@/core/amount';
import type { PurchasePrice } from '@/core/catalog';
import { keysOf } from '@/core/mergeRows';
import { dec, isBadQty, isNoPrice, numberOf, sumMoney, sumQty } from '@/ui/numbers';
import { fmtQty, parseNum } from '../amounts';
import type { PurchaseOrder, PurchaseOrderLine, PurchaseOrderPayload } from '../orders';

export type POFormLine = {
  key: string;
  product_id: string;
  name: string;
  unit: string;
  barcode: string;
  /** As typed. */
  qty: string;
  unit_cost: string;
  /** What the product costs on average; null for who may not see costs. */
  avg_cost: number | null;
  /** What the order has of the line besides. */
  extra?: Pick<PurchaseOrderLine, 'description' | 'is_gift' | 'gift_mode' | 'campaign_id'> & {
    discount_amount: number;
  };
};

export type LineGoods = Pick<POFormLine, 'product_id' | 'name' | 'unit' | 'barcode' | 'avg_cost'>;

export function costOf(cost: Amount | null | undefined): number | null {
  const n = numberOf(cost, Number.NaN, Number.NaN);
  return Number.isNaN(n) ? null : n;
}

/** A last price as the price of a line: only one with VAT in it is such a price. */
export const priceText = (price: PurchasePrice | undefined): string =>
  price?.vat_included ? dec(price.unit_price) : '';

const lineFromPO = (line: PurchaseOrderLine, key: string): POFormLine => ({
  key,
  product_id: line.product_id,
  name: line.product_name || '—',
  unit: line.unit ?? '',
  barcode: '',
  qty: dec(line.qty),
  unit_cost: dec(line.unit_cost),
  avg_cost: null,
  extra: {
    discount_amount: numberOf(line.discount_amount),
    description: line.description ?? null,
    is_gift: Boolean(line.is_gift),
    gift_mode: line.gift_mode ?? null,
    campaign_id: line.campaign_id ?? null,
  },
});

export const linesFromPO = (lines: readonly PurchaseOrderLine[]): POFormLine[] => {
  const keys = keysOf(lines, ({ product_id, is_gift }) => (is_gift ? `gift ${product_id}` : product_id));
  return lines.map((line, i) => lineFromPO(line, keys[i]));
};

/** The line to which more of a product is added: gifts stay what they are. */
export const lineOf = (lines: readonly POFormLine[], product_id: string) =>
  lines.find((line) => line.product_id === product_id && !line.extra?.is_gift);

/** Adds to the product's line, or makes one; it comes to the top. */
export function addToLines(lines: readonly POFormLine[], goods: LineGoods, more: number, price: string): POFormLine[] {
  const there = lineOf(lines, goods.product_id);
  const line: POFormLine = there
    ? { ...there, qty: fmtQty(parseNum(there.qty) + more) }
    : { ...goods, key: `${goods.product_id}:${Date.now()}`, qty: fmtQty(more), unit_cost: price };
  return [line, ...lines.filter((one) => one !== there)];
}

/** Fills in what nobody has typed. */
export const withPrices = (lines: readonly POFormLine[], prices: ReadonlyMap<string, PurchasePrice>) =>
  lines.map((line) => {
    const price = line.unit_cost.trim() === '' ? priceText(prices.get(line.product_id)) : '';
    return price ? { ...line, unit_cost: price } : line;
  });

export const tallyOf = (lines: readonly POFormLine[]) => ({
  qty: sumQty(lines.map((line) => parseNum(line.qty))),
  total: sumMoney(lines.map((line) => parseNum(line.qty) * parseNum(line.unit_cost))),
});

type Fault = { key: 'scan_one_item' | 'price_required' | 'bad_number'; name: string };

/** What keeps the lines from being sent. */
export function faultOf(lines: readonly POFormLine[]): Fault | null {
  if (lines.length === 0) return { key: 'scan_one_item', name: '' };
  const bad = lines.find((line) => isBadQty(line.qty) || isNoPrice(line.unit_cost));
  if (bad) return { key: 'bad_number', name: bad.name };
  const open = lines.find((line) => line.unit_cost.trim() === '' && !line.extra?.is_gift);
  return open ? { key: 'price_required', name: open.name } : null;
}

type Choice = { supplier_id: string; location_id: string | null; save_as_draft: boolean };

export const lineAsSent = ({ product_id, qty, unit_cost }: POFormLine) => ({
  product_id,
  qty: parseNum(qty),
  unit_cost: parseNum(unit_cost),
});

/** The server stores a changed order as it is sent, so what the form does not show goes along. */
export const payloadOf = (
  choice: Choice,
  lines: readonly POFormLine[],
  order: PurchaseOrder | null,
): PurchaseOrderPayload => ({
  ...choice,
  lines: lines.map((line) => ({ ...lineAsSent(line), ...line.extra })),
  ...(order && {
    kind: order.kind ?? 'goods',
    expected_delivery_date: order.expected_delivery_date,
    payment_terms: order.payment_terms || null,
    currency_code: order.currency_code ?? null,
    notes: order.notes,
    header_discount_amount: numberOf(order.header_discount_amount),
  }),
});

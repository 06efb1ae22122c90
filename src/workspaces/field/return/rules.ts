import type { Amount } from '@/core/amount';
import { numberOf } from '@/ui/numbers';
import type { RefundMethod } from '@/workspaces/pos/till';

/** A line of an earlier sale that can still be returned. */
export type ReturnableLine = {
  sale_id: string;
  sale_line_id: string;
  sale_ts: string;
  sale_doc_no?: string | null;
  sales_order_doc_no?: string | null;
  product_id: string;
  product_name: string;
  unit?: string | null;
  barcode?: string | null;
  is_gift: boolean;
  remaining: Amount;
  unit_refund: Amount;
  /** What the sale was paid with. */
  tender_types: string[];
  /** What is still owed for the sale. */
  open_debt: Amount;
  whole_only: boolean;
};
export type ReturnAllocation = { line: ReturnableLine; qty: number };
/** How one sale's share goes back. */
export type ReturnSaleSplit = { line: ReturnableLine; total: number; debt: number; money: number; how: RefundMethod };
export type ReturnMethod = 'auto' | RefundMethod;
export type ReturnBatchGroup = {
  sale_id: string;
  refund_method: string;
  /** What is owed for the sale goes down before money is paid out. */
  debt_first: boolean;
  lines: { sale_line_id: string; qty: string; unit_price: '0'; line_total: '0' }[];
};
export type GiftLine = { sale_line_id: string; qty: Amount };

const LEAST = 0.0005;
const round3 = (n: number) => Math.round(n * 1000) / 1000;

export const docOf = (line: ReturnableLine): string => line.sales_order_doc_no || line.sale_doc_no || '—';
/** Goods of one product and unit belong together. */
export const keyOf = (line: ReturnableLine): string => `${line.product_id}|${line.unit ?? ''}`;

/** Which sales take a quantity back: what was paid for before gifts, the newest first, or from a chosen line on. */
export function allocate(lines: readonly ReturnableLine[], wanted: number, start?: string | null) {
  const newest = (a: ReturnableLine, b: ReturnableLine) =>
    Number(a.is_gift) - Number(b.is_gift) || (a.sale_ts < b.sale_ts ? 1 : a.sale_ts > b.sale_ts ? -1 : 0);
  const ordered = [...lines].sort(newest);
  const isStart = (line: ReturnableLine) => Boolean(start) && line.sale_line_id === start;
  const allocs: ReturnAllocation[] = [];
  let left = wanted;
  for (const line of [...ordered.filter(isStart), ...ordered.filter((one) => !isStart(one))]) {
    if (left <= LEAST) break;
    const take = Math.min(left, numberOf(line.remaining));
    if (!(take > LEAST)) continue;
    allocs.push({ line, qty: round3(take) });
    left -= take;
  }
  return { allocs, short: left > LEAST ? round3(left) : 0 };
}

const FINANCED = ['partner_credit', 'internal_credit'];
/** A bank or the shop has lent a part: the customer gets back what he has paid himself, and only the server knows that. */
export const isFinanced = ({ tender_types }: ReturnableLine) => tender_types.some((type) => FINANCED.includes(type));

const ON_CREDIT = ['credit', ...FINANCED];
export function refundFor({ tender_types: paid }: ReturnableLine): RefundMethod {
  if (paid.length === 1 && paid[0] === 'card') return 'card';
  return paid.length > 0 && paid.every((type) => ON_CREDIT.includes(type)) ? 'credit' : 'cash';
}

export const notWhole = (lines: readonly ReturnableLine[], qty: Amount): boolean =>
  lines.some((line) => line.whole_only) && !Number.isInteger(numberOf(qty, 0, Number.NaN));

/** How each sale's share goes back. What was bought on credit lowers its debt first, and the rest is paid in cash. */
export function splitBySale(allocs: readonly ReturnAllocation[], method: ReturnMethod): Map<string, ReturnSaleSplit> {
  const split = new Map<string, ReturnSaleSplit>();
  for (const { line, qty } of allocs) {
    const sale = split.get(line.sale_id) ?? { line, total: 0, debt: 0, money: 0, how: 'cash' };
    sale.total += qty * numberOf(line.unit_refund);
    split.set(line.sale_id, sale);
  }
  for (const sale of split.values()) {
    sale.how = method === 'auto' ? refundFor(sale.line) : method;
    if (sale.how === 'credit')
      sale.debt = method === 'auto' ? Math.min(sale.total, numberOf(sale.line.open_debt)) : sale.total;
    sale.money = sale.total - sale.debt;
    if (method === 'auto' && sale.how === 'credit') sale.how = 'cash';
  }
  return split;
}

export function buildGroups(
  allocs: readonly ReturnAllocation[],
  method: ReturnMethod,
  gifts: Record<string, readonly GiftLine[]> = {},
): ReturnBatchGroup[] {
  const groups = new Map<string, { refund_method: string; debt_first: boolean; lines: Map<string, number> }>();
  for (const { line, qty } of allocs) {
    const lines = groups.get(line.sale_id)?.lines ?? new Map<string, number>();
    const how = refundFor(line);
    const debt_first = method === 'auto' && how === 'credit';
    const refund_method = debt_first ? 'cash' : method === 'auto' ? how : method;
    lines.set(line.sale_line_id, (lines.get(line.sale_line_id) ?? 0) + qty);
    groups.set(line.sale_id, { refund_method, debt_first, lines });
  }
  for (const [sale, named] of Object.entries(gifts)) {
    for (const gift of named) groups.get(sale)?.lines.set(gift.sale_line_id, numberOf(gift.qty));
  }
  return [...groups].map(([sale_id, { refund_method, debt_first, lines }]) => ({
    sale_id,
    refund_method,
    debt_first,
    lines: [...lines].map(([sale_line_id, qty]) => ({
      sale_line_id,
      qty: String(round3(qty)),
      unit_price: '0',
      line_total: '0',
    })),
  }));
}

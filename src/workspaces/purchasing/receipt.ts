import type { Amount } from '@/core/amount';
import { post } from '@/core/api';
import { changesTotals } from '@/core/booked';
import { pathId } from '@/core/paths';
import { numberOf } from '@/ui/numbers';
import type { ExtraCostLine, Owed, SplitMethod } from './extraCosts';
import { fetchPurchaseOrder, type PurchaseOrderLine } from './orders';

export type Receipt = {
  receipt_date: string;
  split_method: SplitMethod;
  lines: { line_id: string; receive_now: number }[];
  costs: ExtraCostLine[];
  invoice_no: string | null;
  /** Null: the server's own rate. */
  fx_rate: number | null;
};
export type ReceiptPreview = {
  split_method: SplitMethod;
  weight_available?: boolean;
  min_margin_pct?: Amount | null;
  vat_payer: boolean;
  fx?: { rate: Amount; rate_date: string | null; exact: boolean } | null;
  lines: PreviewLine[];
  goods_value: Amount;
  extras_total: Amount;
  landed_total: Amount;
  goods_vat: Amount;
  extras_vat: Amount;
  debts: Owed[];
};
export type PreviewLine = {
  po_line_id: string;
  base_unit_cost: Amount;
  extra_per_unit: Amount;
  landed_unit_cost: Amount;
  receive_as?: string | null;
  sale_price_ex_vat?: Amount | null;
};

const path = (order: string) => `/purchase-orders/${pathId(order)}/receive`;
export const previewReceivePO = (order: string, body: Receipt) => post<ReceiptPreview>(`${path(order)}/preview`, body);

const receive = changesTotals({
  kind: 'purchase_receipt',
  decides: true, // several take goods in
  of: ({ order }: { order: string; body: Receipt }) => order,
  read: fetchPurchaseOrder,
  totals: ({ lines }) => Object.fromEntries(lines.map((line) => [line.id, numberOf(line.received_qty)])),
  change: ({ body }) => Object.fromEntries(body.lines.map((line) => [line.line_id, line.receive_now])),
  send: ({ order, body }, signal) => post<{ grn_no?: string | null }>(path(order), body, { signal }),
});
export const receivePO = async (order: string, body: Receipt): Promise<string | null> =>
  (await receive({ order, body })).grn_no ?? null;
export const settleReceipt = (order: string) => receive.settle(order);

/** What can still come for an order. */
export const toReceive = (lines: readonly PurchaseOrderLine[]) =>
  lines.filter((line) => !line.is_service && numberOf(line.remaining_qty) > 0);

/** Goods in different units can't share a cost by their quantity. */
export const sameUnit = (lines: readonly Pick<PurchaseOrderLine, 'unit'>[]) =>
  new Set(lines.map((line) => (line.unit ?? '').trim().toLowerCase())).size <= 1;

/** What the goods would be sold at: at a loss, or with less than the company's smallest margin. */
export function marginWarning(line: PreviewLine, smallest: number): { pct: string; min: string } | 'loss' | null {
  const price = numberOf(line.sale_price_ex_vat);
  const cost = numberOf(line.landed_unit_cost);
  if (price <= 0 || cost <= 0) return null;
  if (cost > price) return 'loss';
  const margin = ((price - cost) / price) * 100;
  return smallest > 0 && margin < smallest ? { pct: margin.toFixed(1), min: smallest.toFixed(1) } : null;
}

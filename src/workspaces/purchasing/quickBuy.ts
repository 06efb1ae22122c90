import type { Amount } from '@/core/amount';
import { post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import {
  fetchPurchaseOrder,
  fetchPurchaseOrders,
  type PurchaseOrder,
  type PurchaseOrderLine,
  type PurchaseOrderRow,
} from './orders';
import type { BodyLine } from './quickBuy/lines';

export type QuickBuy = {
  location_id: string;
  pay_now: boolean;
  payment_account: string | null;
  invoice_no: string | null;
  lines: BodyLine[];
};
/** With the draft that holds it. */
export type SentQuickBuy = QuickBuy & { draft: string };
/** Its answer was lost. `unlike`: an order of it, when the form has been changed since it was sent. */
export type FoundQuickBuy = QuickBuy & { unlike?: string };
export type QuickBuyVendor = {
  po_id: string;
  po_doc_no: string | null;
  supplier_name: string;
  supplier_created: boolean;
  subtotal: Amount;
  grn_no: string | null;
  created_product_ids: string[];
  payable_id: string | null;
  payable_amount: Amount;
  payable_status: string;
  paid_amount: Amount;
};
export type QuickBuyResult = {
  quick_buy_no: string;
  products_created: number;
  grand_total: Amount;
  vendors: QuickBuyVendor[];
};

const productOf = (line: BodyLine | PurchaseOrderLine) => ('product_id' in line ? line.product_id : undefined);
const plain = (name: string | null) => (name ?? '').trim().toLowerCase();

/** Whether an order holds what a purchase takes from its vendor. A product made just now has an id that nobody knows yet. */
export function isPartOf(there: Pick<PurchaseOrder, 'supplier_id' | 'supplier_name' | 'lines'>, sent: BodyLine[]) {
  const known = new Set(sent.map(productOf).filter(Boolean));
  const ids = new Set(there.lines.map((line) => line.product_id));
  const his = sent.filter((line) => {
    if (line.new_supplier) return plain(line.new_supplier.name) === plain(there.supplier_name);
    if (line.supplier_id) return line.supplier_id === there.supplier_id;
    return ids.has(productOf(line) ?? ''); // its usual vendor
  });
  const goods = (lines: readonly (BodyLine | PurchaseOrderLine)[]) =>
    lines
      .map((line) => `${known.has(productOf(line)) && productOf(line)} ${Number(line.qty)}`)
      .sort()
      .join();
  return his.length > 0 && goods(there.lines) === goods(his);
}

const buy = createsRecord({
  kind: 'quick_buy',
  decides: true,
  of: (_: SentQuickBuy) => 'any', // one open purchase is looked for also when the next goes to another place
  list: (_, signal) => fetchPurchaseOrders(signal),
  /** One purchase makes an order for each vendor: any of them tells that it is there. */
  same: async ({ id }, body, signal) => isPartOf(await fetchPurchaseOrder(id, signal), body.lines),
  send: ({ draft: _, ...body }, signal) => post<QuickBuyResult>('/quick-buy', body, { signal }),
});

/** Null when the answer was lost and the purchase is there: its orders are in the list. */
export async function createQuickBuy(body: SentQuickBuy): Promise<QuickBuyResult | null> {
  const answer: QuickBuyResult | PurchaseOrderRow = await buy(body);
  return 'vendors' in answer ? answer : null;
}

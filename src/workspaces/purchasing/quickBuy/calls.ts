import type { Amount } from '@/core/amount';
import { post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { fetchPurchaseOrder, fetchPurchaseOrders, type PurchaseOrderRow } from '../orders';
import type { BodyLine } from './lines';

export type QuickBuy = {
  location_id: string;
  pay_now: boolean;
  payment_account: string | null;
  invoice_no: string | null;
  lines: BodyLine[];
};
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

/** The quantities and prices of an order, in whatever order: a product made just now has an id that nobody knows yet. */
const goodsOf = (lines: readonly { qty: Amount; price: Amount }[]) =>
  lines
    .map(({ qty, price }) => `${Number(qty)} ${Number(price)}`)
    .sort()
    .join();

const buy = createsRecord({
  kind: 'quick_buy',
  of: (body: QuickBuy) => body.location_id,
  list: (_, signal) => fetchPurchaseOrders(signal),
  /** One purchase makes an order for each vendor: any of them tells that it is there. */
  same: async ({ id }, body, signal) => {
    const { supplier_id, lines } = await fetchPurchaseOrder(id, signal);
    const known = lines.filter((line) =>
      body.lines.some((one) => 'product_id' in one && one.product_id === line.product_id),
    );
    const his = body.lines.filter((one) => 'supplier_id' in one && one.supplier_id === supplier_id);
    const there = goodsOf(lines.map(({ qty, unit_cost }) => ({ qty, price: unit_cost })));
    const sent = (some: BodyLine[]) => goodsOf(some.map(({ qty, purchase_price }) => ({ qty, price: purchase_price })));
    return there === sent(his) || there === sent(body.lines) || (known.length > 0 && known.length === lines.length);
  },
  send: (body, signal) => post<QuickBuyResult>('/quick-buy', body, { signal }),
});

/** Null when the answer was lost and the purchase is there: its orders are in the list. */
export async function createQuickBuy(body: QuickBuy): Promise<QuickBuyResult | null> {
  const answer: QuickBuyResult | PurchaseOrderRow = await buy(body);
  return 'vendors' in answer ? answer : null;
}

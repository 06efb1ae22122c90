import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { createsRecord, sameGoods } from '@/core/booked';
import { fetchPurchaseOrder, fetchPurchaseOrders, type PurchaseOrder } from './orders';

/** A product at or below its reorder point. */
export type ReorderSuggestion = {
  product_id: string;
  product_name: string;
  product_code: string | null;
  /** Null: the product has none and cannot be ordered here. */
  preferred_supplier_id: string | null;
  preferred_supplier_name: string | null;
  on_hand: Amount;
  unit: string;
  reorder_threshold: Amount;
  suggested_qty: Amount;
  cost_price: Amount | null;
};

export type ReorderPoRequest = {
  supplier_id: string;
  location_id: string;
  notes: string;
  lines: { product_id: string; qty: number; unit_cost: number | null }[];
};
export type CreatedPo = { po_id: string; doc_no?: string | null; line_count: number; goods_total: Amount };

export const fetchReorderRows = async () =>
  (await api<{ suggestions: ReorderSuggestion[] }>('/reorder/suggestions')).suggestions;

const answers = (there: PurchaseOrder, { supplier_id, lines }: ReorderPoRequest) =>
  there.supplier_id === supplier_id && sameGoods(there.lines, lines);

const create = createsRecord({
  kind: 'reorder',
  of: (_: ReorderPoRequest[]) => 'all',
  list: (_, signal) => fetchPurchaseOrders(signal),
  same: async ({ id }, requests, signal) => {
    const there = await fetchPurchaseOrder(id, signal);
    return requests.some((request) => answers(there, request));
  },
  send: (pos, signal) => post<{ created: CreatedPo[] }>('/reorder/create-pos', { pos }, { signal }),
});

/** One draft order for each supplier; the server makes all or none. */
export async function createReorderPOs(requests: ReorderPoRequest[]): Promise<CreatedPo[]> {
  const answer = await create(requests);
  if ('created' in answer) return answer.created;
  // Found after a lost answer: they were made together, so the others stand beside it.
  const rows = await fetchPurchaseOrders();
  const at = rows.findIndex((row) => row.id === answer.id);
  const beside = rows.slice(Math.max(0, at - requests.length), at + requests.length);
  const there = await Promise.all(beside.map((row) => fetchPurchaseOrder(row.id)));
  return requests
    .map((request) => there.find((order) => answers(order, request)))
    .filter((order) => order !== undefined)
    .map((order) => ({
      po_id: order.id,
      doc_no: order.doc_no,
      line_count: order.lines.length,
      goods_total: order.total,
    }));
}

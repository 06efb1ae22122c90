import type { Amount } from '@/core/amount';
import { fetchPage, type PageResult } from '@/core/api';

export type GoodsReceivedRow = {
  movement_id: string;
  po_id?: string | null;
  po_doc_no?: string | null;
  product_name: string;
  barcode?: string | null;
  supplier_name?: string | null;
  location_name?: string | null;
  when: string;
  qty: Amount;
  total_cost: Amount;
};
export type GoodsReceivedSummary = { receipts_count: number; total_cost: Amount };

type GoodsReceived = PageResult<GoodsReceivedRow> & { summary?: GoodsReceivedSummary | null };
export async function fetchGoodsReceived(offset: number) {
  const page = await fetchPage<GoodsReceivedRow, GoodsReceived>('/goods-received', offset, 200);
  return { ...page, items: page.items.map((row) => ({ ...row, id: row.movement_id })) };
}

import type { Amount } from '@/core/amount';
import { api } from '@/core/api';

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

/** The last two hundred. */
export async function fetchGoodsReceived() {
  const { items, summary } = await api<{ items: GoodsReceivedRow[]; summary?: GoodsReceivedSummary | null }>(
    '/goods-received?limit=200',
  );
  return { items, summary: summary ?? null };
}

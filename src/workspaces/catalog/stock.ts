import type { Amount } from '@/core/amount';
import { fetchAllPages } from '@/core/api';
import { roundQty } from '@/ui/numbers';

/** What lies of one product at one place. */
export type StockRow = {
  product_id: string;
  product_name: string;
  barcode?: string | null;
  location_id: string;
  location_name: string;
  /** The shelf inside the place. */
  storage_location?: string | null;
  /** Can be below 0. */
  qty_on_hand: Amount;
  unit: string;
  pending_receipt?: Amount | null;
  reorder_threshold: Amount | null;
};

const STOCK = '/inventory/stock';

export const fetchStockRows = () => fetchAllPages<StockRow>(STOCK);

export type StockStatus = 'in' | 'low' | 'out';

/** How the stock of each product stands, all places together. Products without stock rows are missing. */
export async function fetchStockStatus(): Promise<Map<string, StockStatus>> {
  const stock = new Map<string, { sum: number; threshold: Amount | null }>();
  for (const row of await fetchStockRows()) {
    const known = stock.get(row.product_id) ?? { sum: 0, threshold: row.reorder_threshold };
    stock.set(row.product_id, { ...known, sum: roundQty(known.sum + (Number(row.qty_on_hand) || 0)) });
  }
  const status = ({ sum, threshold }: { sum: number; threshold: Amount | null }) =>
    sum <= 0 ? 'out' : threshold !== null && sum <= Number(threshold) ? 'low' : 'in';
  return new Map([...stock].map(([id, row]) => [id, status(row)]));
}

import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { cardApi } from '@/workspaces/customers/summary';

/** What one product has in one warehouse. */
export type FieldInventoryRow = {
  product_id: string;
  name: string;
  code?: string | null;
  unit?: string | null;
  warehouse_id: string;
  warehouse_name?: string | null;
  /** Where it lies there. */
  storage_location?: string | null;
  on_hand: Amount;
  available: Amount;
};
export type FieldInventoryPage = {
  items: FieldInventoryRow[];
  total: number;
  next_offset: number | null;
  as_of: string;
  /** Those that the agent may use. */
  warehouses: { id: string; name: string }[];
  default_warehouse_id?: string | null;
};

export type CarStockItem = {
  product_id: string;
  name: string;
  code?: string | null;
  qty: Amount;
  unit?: string | null;
  sale_price: Amount;
};
/** What the agent has in the car. */
export type CarStock = { location_name?: string | null; as_of: string; items: CarStockItem[] };

type Asked = { q?: string; warehouseId?: string; productIds?: string[]; offset?: number; limit?: number };

/** The phone keeps the answer to a question for nothing but the first row, so the order of the names counts. */
export function fetchFieldInventory({ q = '', warehouseId, productIds = [], offset = 0, limit = 50 }: Asked) {
  const asked = new URLSearchParams();
  if (q.trim()) asked.set('q', q.trim());
  if (warehouseId) asked.set('warehouse_id', warehouseId);
  if (productIds.length > 0) asked.set('product_ids', productIds.join(','));
  asked.set('offset', String(offset));
  asked.set('limit', String(limit));
  return cardApi<FieldInventoryPage>(`/customer-card/inventory?${asked}`, `/field/inventory?${asked}`);
}

export const fetchCarStock = () => api<CarStock>('/field/car-stock');

import type { Amount } from '@/core/amount';
import { api, fetchAllPages, type PageResult, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { roundQty } from '@/ui/numbers';
import type { StockRow } from '@/workspaces/catalog/stock';

export type InventorySummary = {
  /** Null for people who may not see costs. */
  total_inventory_value: Amount | null;
  low_stock_items: number;
  out_of_stock_items: number;
  negative_stock_items: number;
  expiring_items?: number;
};

export type ProductStockCard = {
  product: {
    id: string;
    name_az: string;
    barcode?: string | null;
    unit: string;
    /** Null for people who may not see costs. */
    cost_price: Amount | null;
    sale_price: Amount;
    /** In percent. */
    vat_rate: Amount;
    reorder_threshold?: Amount | null;
  };
  total_qty: Amount;
  stock: { location_id: string; location_name: string; qty_on_hand: Amount; pending_receipt?: Amount | null }[];
};

export type StockMovement = {
  id: string;
  /** In the company's ledger only. */
  product_name?: string | null;
  location_name: string;
  /** Without a sign. */
  qty: Amount;
  /** "in"; anything else has taken goods out. */
  direction: 'in' | 'out';
  /** "sale", "transfer_in" …: its text is "inventory.tx_" with the code. */
  reason: string;
  /** Corrects an earlier opening balance of the place. */
  opening_fix?: boolean;
  ts: string;
  ref_doc_no?: string | null;
  user_name?: string | null;
  counterparty?: string | null;
  line_total?: Amount | null;
};

export type StockFilter = {
  q?: string;
  location_id?: string | null;
  stock_status?: 'in_stock' | 'low_stock' | 'out_of_stock' | null;
  category_id?: string | null;
  negative_only?: boolean;
  low_stock_only?: boolean;
};

const STOCK = '/inventory/stock';
const product = (id: string) => `/inventory/products/${pathId(id)}`;

export const fetchInventorySummary = () => api<InventorySummary>('/inventory/summary');

type Page<T> = PageResult<T> & { total: number };
export const fetchStockPage = ({ q, ...filter }: StockFilter, offset = 0, limit = 100) =>
  api<Page<StockRow>>(`${STOCK}${query({ q: q?.trim(), ...filter, limit, offset }, { dropFalse: true })}`);

/** What lies at one place: up to 50,000 rows, of which `keep` leaves what the screen needs. */
export const fetchInStockAt = <K = StockRow>(place: string, keep?: (rows: StockRow[]) => K[]) =>
  fetchAllPages<StockRow, K>(`${STOCK}${query({ location_id: place, stock_status: 'in_stock' })}`, undefined, keep);

export const fetchStockCard = (id: string, signal?: AbortSignal) => api<ProductStockCard>(product(id), { signal });

/** The newest hundred of all products. */
export const fetchMovements = async () =>
  (await api<PageResult<StockMovement>>('/inventory/movements?limit=100')).items;
export const fetchProductMovements = (id: string, offset = 0, limit = 50, signal?: AbortSignal) =>
  api<Page<StockMovement>>(`${product(id)}/movements?limit=${limit}&offset=${offset}`, { signal });

/** The Excel files of the stock list. An export takes the search text along, and no other filter. */
export const STOCK_FILES = {
  export: (q: string) => `${STOCK}/export.xlsx${query({ q: q.trim() })}`,
  import: `${STOCK}/import`,
  template: `${STOCK}/import-template.xlsx`,
};

export type StockAdjustment = {
  product_id: string;
  location_id: string;
  /** What is added; below 0 what is taken out. */
  delta: number;
  reason: string;
  doc_date: string;
};

const signed = ({ direction, qty }: StockMovement) => (direction === 'in' ? 1 : -1) * Number(qty);

const adjust = createsRecord({
  kind: 'stock_adjustment',
  of: ({ body, place }: { body: StockAdjustment; place: string }) => ({
    id: body.product_id,
    place,
    delta: body.delta,
  }),
  // A sale that was booked meanwhile is nobody's adjustment.
  list: async ({ id, place, delta }, signal) =>
    (await fetchProductMovements(id, 0, 50, signal)).items.filter(
      (row) => row.reason === 'adjustment' && row.location_name === place && roundQty(signed(row)) === roundQty(delta),
    ),
  same: () => true, // whoever wrote it: both have put the same stock right
  send: ({ body }, signal) => post<unknown>('/inventory/adjustments', body, { signal }),
});
/** `place` is the name of the place: the ledger, where a lost one is looked for, knows no ids. */
export const adjustStock = (body: StockAdjustment, place: string) => adjust({ body, place });
/** Before the stock is read for an adjustment: one that shows there is not taken for the next one of the same size. */
export const settleAdjustment = (id: string) => adjust.settle({ id, place: '', delta: 0 });

export type ExpiryRow = {
  product_id: string;
  product_name: string;
  barcode: string | null;
  lot_no?: string | null;
  location_id: string;
  location_name: string;
  expiry_date: string;
  days_left: number;
  remaining_qty: Amount;
  /** "expired", or another value for a lot that is near its date. */
  status: string;
};
export const fetchExpiry = (within_days: number, location_id?: string | null) =>
  api<ExpiryRow[]>(`/inventory/expiry${query({ within_days, location_id })}`);

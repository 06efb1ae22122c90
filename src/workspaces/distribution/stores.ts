import type { Amount } from '@/core/amount';
import { api, fetchAllPages, post } from '@/core/api';
import { createsRecord, sameGoods } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { joined } from '@/ui/format';
import type { StockRow } from '@/workspaces/catalog/stock';
import type { ConsignmentPlacement } from './settlements';

/** A customer's shop with the company's goods in it. Its id is also that of a stock location. */
export type ConsignmentStore = {
  id: string;
  name: string;
  code: string | null;
  customer_id: string;
  customer_name: string | null;
  active: boolean;
  deposit_value: Amount | null;
  on_hand_value: Amount;
  in_transit_value: Amount | null;
  on_hand_qty: Amount;
  next_reconcile_date: string | null;
  reconcile_every_days: number | null;
  /** Null: as much as one likes. */
  deposit_limit: Amount | null;
};
export const storeValue = ({
  deposit_value,
  on_hand_value,
}: Pick<ConsignmentStore, 'deposit_value' | 'on_hand_value'>) => Number(deposit_value ?? on_hand_value);

const STORES = '/consignment/stores';
export const fetchStores = (signal?: AbortSignal) => api<ConsignmentStore[]>(STORES, { signal });
export type NewStore = { name: string; customer_id: string; code: string | null };
export const createStore = createsRecord({
  kind: 'consignment_store',
  forOne: true,
  of: (store: NewStore) => store.customer_id,
  list: async (customer, signal) => (await fetchStores(signal)).filter((one) => one.customer_id === customer),
  same: (row, { name }) => row.name.trim() === name.trim(),
  send: (store, signal) => post<ConsignmentStore>(STORES, store, { signal }),
});

export type ShelfLine = {
  product_id: string;
  product_name: string | null;
  qty: Amount;
  price: Amount;
  value: Amount;
};
export type StoreMovement = {
  kind: 'deposit' | 'count' | 'return';
  doc_id: string;
  doc_no: string | null;
  /** The sales order that came of it. */
  so_no: string | null;
  at: string;
  status: string;
  change: Amount;
  /** What stands on the shelf after it. */
  balance: Amount;
};
export type StoreOverview = {
  customer_id: string;
  expeditor_name: string | null;
  home_warehouse_id: string | null;
  next_count: string | null;
  on_shelf_value: Amount;
  on_shelf_qty: Amount;
  in_transit_value: Amount;
  shelf: ShelfLine[];
  movements: StoreMovement[];
};
export const fetchStoreOverview = (id: string) => api<StoreOverview>(`${STORES}/${pathId(id)}/overview`);

/** What stands at a place, be it a warehouse or a shop. */
export const fetchStockAt = (id: string) =>
  fetchAllPages<StockRow>(`/inventory/stock${query({ location_id: id, stock_status: 'in_stock' })}`);

// ---------------------------------------------------------------- from shop to shop, or back to a warehouse

export type ConsignmentTransfer = {
  id: string;
  doc_no: string | null;
  transfer_date: string;
  from_location_id: string;
  from_location_name: string | null;
  to_location_id?: string;
  to_location_name: string | null;
  lines: { product_id?: string; product_name: string | null; qty: Amount }[];
};
/** The names only serve to find the transfer again: its list has no ids of the goods. */
export type NewTransfer = {
  from_location_id: string;
  to_location_id: string;
  lines: { product_id: string; product_name: string | null; qty: number }[];
};
const TRANSFERS = '/consignment/transfers';
export const fetchTransfers = (storeId?: string, signal?: AbortSignal) =>
  api<ConsignmentTransfer[]>(TRANSFERS + query({ location_id: storeId }), { signal });
const byName = (lines: readonly { product_name: string | null; qty: Amount }[]) =>
  lines.map(({ product_name, qty }) => ({ product_id: product_name, qty }));
export const createTransfer = createsRecord({
  kind: 'consignment_transfer',
  of: (transfer: NewTransfer) => transfer.from_location_id,
  list: fetchTransfers,
  same: (row, sent) =>
    row.from_location_id === sent.from_location_id &&
    (row.to_location_id ?? sent.to_location_id) === sent.to_location_id &&
    sameGoods(byName(row.lines), byName(sent.lines)),
  send: (transfer, signal) => {
    const lines = transfer.lines.map(({ product_id, qty }) => ({ product_id, qty }));
    return post<ConsignmentTransfer>(TRANSFERS, { ...transfer, lines }, { signal });
  },
});

// ---------------------------------------------------------------- goods given to a shop

export type NewPlacement = {
  location_id: string;
  source_location_id: string;
  lines: { product_id: string; qty: string; unit_price: string }[];
  note: string | null;
  next_reconcile_date: string | null;
  /** Past the shop's deposit limit, with its right. */
  override_limit: boolean;
  override_reason: string | null;
  /** True: it is delivered and signed for; false: it stands on the shelf at once. */
  in_transit: boolean;
};
const PLACEMENTS = '/consignment/placements';
export const fetchPlacements = (storeId: string, signal?: AbortSignal) =>
  api<ConsignmentPlacement[]>(PLACEMENTS + query({ location_id: storeId }), { signal });
export const createPlacementFull = createsRecord({
  kind: 'consignment_placement',
  forOne: true,
  of: (placement: NewPlacement) => placement.location_id,
  list: fetchPlacements,
  same: (row, sent) =>
    (row.source_location_id ?? sent.source_location_id) === sent.source_location_id && sameGoods(row.lines, sent.lines),
  name: ({ doc_no, location_name }) => joined(doc_no, location_name),
  send: (placement, signal) => post<ConsignmentPlacement>(PLACEMENTS, placement, { signal }),
});

const ASKED_AT_ONCE = 80; // a longer address may be cut off on its way
/** How much of each product is free at a warehouse. */
export async function fetchFreeStock(locationId: string, productIds: readonly string[]) {
  const ids = [...productIds].sort().map(pathId);
  const groups = Array.from({ length: Math.ceil(ids.length / ASKED_AT_ONCE) }, (_, i) =>
    ids.slice(i * ASKED_AT_ONCE, (i + 1) * ASKED_AT_ONCE).join(),
  );
  const answers = await Promise.all(
    groups.map((group) =>
      api<Record<string, Amount>>(`/consignment/free-stock${query({ location_id: locationId })}&product_ids=${group}`),
    ),
  );
  return Object.assign({}, ...answers) as Record<string, Amount>;
}

// ---------------------------------------------------------------- report and panel

export type StoreReportRow = {
  store_id: string;
  store_name: string;
  customer_name: string | null;
  deposit_value: Amount | null;
  on_hand_value: Amount;
  placed_value: Amount;
  sold_total: Amount;
  shrinkage_total: Amount;
  settlements: number;
  last_settlement: string | null;
};
export type ConsignmentReport = {
  total_deposit_value: Amount | null;
  total_on_hand_value: Amount;
  total_sold: Amount;
  total_shrinkage: Amount;
  rows: StoreReportRow[];
};
export const fetchReport = () => api<ConsignmentReport>('/consignment/report');

export type PanelPeriod = 'today' | 'week' | 'month';
export type CountDueRow = {
  store_id: string;
  store_name: string;
  customer_name: string | null;
  expeditor_name: string | null;
  /** "overdue", else it is due today. */
  state: string;
  overdue_days: number;
  last_deposit_no: string | null;
  last_deposit_date: string | null;
  value: Amount;
};
export type ExpectedPaymentRow = {
  customer_id: string;
  customer_name: string | null;
  nearest_due: string;
  expected_method: string | null;
  debt: Amount;
  overdue_days: number;
};
export type ExpeditorPanelRow = {
  expeditor_id: string;
  expeditor_name: string | null;
  sales: Amount;
  deposits: number;
  counts: number;
  taken_at_shop: Amount;
  on_debt: Amount;
};
export type DistributionPanelSummary = {
  date_from: string;
  date_to: string;
  deposit: { value: Amount; customers: number; units: Amount };
  debt: { total: Amount; overdue: Amount; overdue_customers: number };
  cash: { total: Amount; cash: Amount; card: Amount; transfer: Amount; from_counts: Amount };
  sales: { total: Amount; counts: number; pending: number };
  counts_due: CountDueRow[];
  payments_expected_total: Amount;
  payments_expected: ExpectedPaymentRow[];
  expeditors: ExpeditorPanelRow[];
};
export const fetchPanel = (period: PanelPeriod, expeditorId?: string | null) =>
  api<DistributionPanelSummary>(`/distribution/panel${query({ period, expeditor_id: expeditorId })}`);

import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { areNamed } from '@/core/catalog';
import { fetchPlaces } from '@/core/company/places';
import { query } from '@/core/paths';
import { sameFields, sameRows } from '@/core/sameFields';
import { serverQty, uom } from '@/ui/format';

// What lies in a restaurant, what is carried there and what is thrown away. Counts and requests have files of their own.

export type RestaurantStockRow = {
  product_id: string;
  name: string;
  on_hand: Amount;
  unit: string;
  reorder_threshold: Amount | null;
  value: Amount;
  low: boolean;
};
export type RestaurantStockReport = {
  total_value: Amount;
  low_count: number;
  note: string | null;
  rows: RestaurantStockRow[];
};
export const fetchRestStock = (restaurant_id: string) =>
  api<RestaurantStockReport>(`/restaurant/inventory/stock${query({ restaurant_id })}`);

export type RestaurantTransfer = {
  id: string;
  doc_no: string | null;
  transfer_date: string | null;
  from_location_name: string | null;
  to_location_name: string | null;
  lines: { product_name: string | null; qty: Amount }[];
};
export type TransferInput = {
  restaurant_id: string;
  from_location_id: string;
  to_location_id: string;
  lines: { product_id: string; qty: string }[];
};
const TRANSFERS = '/restaurant/transfers';
export const fetchTransfers = (restaurant_id: string, signal?: AbortSignal) =>
  api<RestaurantTransfer[]>(TRANSFERS + query({ restaurant_id }), { signal });
export const createTransfer = createsRecord({
  kind: 'restaurant_transfer',
  forOne: true,
  decides: true, // a colleague may have carried off the same
  of: ({ restaurant_id }: TransferInput) => restaurant_id,
  list: fetchTransfers,
  same: async (there, { lines, from_location_id, to_location_id }, signal) => {
    if (
      !sameRows(
        there.lines,
        lines.map(({ qty }) => ({ qty })),
      )
    )
      return false;
    const places = await fetchPlaces(signal);
    const isNamed = (name: string | null, id: string) => places.find((one) => one.id === id)?.name === name;
    return (
      isNamed(there.from_location_name, from_location_id) &&
      isNamed(there.to_location_name, to_location_id) &&
      areNamed(...lines.map(({ product_id }, i) => [there.lines[i].product_name, product_id] as const))
    );
  },
  send: (body, signal) => post<RestaurantTransfer>(TRANSFERS, body, { signal }),
});

export const WASTE_REASONS = [
  'spoilage',
  'expiry',
  'prep_waste',
  'cooking_error',
  'customer_rejection',
  'breakage',
  'quality',
  'overproduction',
  'accidental',
] as const;
export type WasteEntry = {
  id: string;
  product_name: string | null;
  qty: Amount;
  uom: string;
  reason: string;
  business_date: string;
  notes: string | null;
  total_cost: Amount;
};
export type WasteInput = {
  restaurant_id: string;
  product_id: string;
  qty: string;
  uom: string;
  reason: (typeof WASTE_REASONS)[number];
  notes: string | null;
};
const WASTE = '/restaurant/waste';
export const fetchWaste = (restaurant_id: string, signal?: AbortSignal) =>
  api<WasteEntry[]>(WASTE + query({ restaurant_id }), { signal });
export const createWaste = createsRecord({
  kind: 'restaurant_waste',
  decides: true,
  of: ({ restaurant_id }: WasteInput) => restaurant_id,
  list: fetchWaste,
  same: async (there, { restaurant_id: _, product_id, ...sent }) =>
    sameFields(there, sent) && areNamed([there.product_name, product_id]),
  name: ({ product_name, qty, uom: unit }) => `${product_name ?? ''} ${serverQty(qty)} ${uom(unit)}`,
  send: (body, signal) => post<WasteEntry>(WASTE, body, { signal }),
});

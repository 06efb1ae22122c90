import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';
import type { Region } from '@/platform/map';
import type { CustomerStoreSelection } from '@/workspaces/customers/customerStorePicker';
import type { LookupScope } from '@/workspaces/customers/lookup';

export type MapFilter = {
  districts: string[];
  expeditor_id?: string;
  customer_id?: string;
  customer_name?: string;
  customer_no?: string | null;
  store_id?: string;
  store_name?: string;
};
export const NO_FILTER: MapFilter = { districts: [] };

export type MapPin = {
  customer_id: string;
  name: string | null;
  customer_no: string | null;
  district: string | null;
  shop_names: string[] | null;
  lat: number;
  lng: number;
  /** Passes the filter; the others are shown in grey. */
  matches: boolean;
  deposit_value: Amount;
  debt: Amount;
  last_visit_at: string | null;
  expeditor_name: string | null;
};
export type NoLocationRow = Pick<MapPin, 'customer_id' | 'name' | 'customer_no' | 'district' | 'expeditor_name'>;
export type CustomerMapData = { pins: MapPin[]; no_location: NoLocationRow[] };

export function fetchCustomerMap({ districts, expeditor_id, customer_id, store_id }: MapFilter) {
  const asked = query({ district: districts, expeditor_id, customer_id, store_id });
  return api<CustomerMapData>(`/customers/map${asked || '?'}`);
}

// ---------------------------------------------------------------- the filter

/** The customer is not counted: the search field names him. */
export const countFilters = ({ districts, store_id, expeditor_id }: MapFilter) =>
  districts.length + (store_id ? 1 : 0) + (expeditor_id ? 1 : 0);

export const scopeOf = ({ districts, expeditor_id }: MapFilter): LookupScope => ({
  districts,
  expeditorId: expeditor_id,
});

export const selectionOf = (filter: MapFilter): CustomerStoreSelection => ({
  customer: filter.customer_id
    ? { id: filter.customer_id, no: filter.customer_no, name: filter.customer_name ?? '' }
    : null,
  store: filter.store_id ? { id: filter.store_id, name: filter.store_name ?? '' } : null,
});

export const withSelection = (
  { districts, expeditor_id }: MapFilter,
  { customer, store }: CustomerStoreSelection,
): MapFilter => ({
  districts,
  expeditor_id,
  customer_id: customer?.id,
  customer_name: customer?.name,
  customer_no: customer?.no,
  store_id: store?.id,
  store_name: store?.name,
});

// ---------------------------------------------------------------- the pins

export const placeOf = ({ lat, lng }: MapPin) => ({ latitude: lat, longitude: lng });

const AROUND = 0.25; // of the screen beyond each edge, where a small move brings it into view
const MANY = 300;
/** The side of a cell in degrees, about as large as a pin; the same through small changes of the zoom. */
const cellOf = (span: number) => 2 ** Math.round(Math.log2(span / 16));

/**
 * The pins to draw: those in and near the view. Each is a view of its own, and a cheap phone has no room for thousands, so
 * when there are many, one stands for those that it would hide, a matching one if there is any.
 */
export function pinsToDraw(pins: readonly MapPin[], { latitude, longitude, ...span }: Region): MapPin[] {
  const [height, width] = [span.latitudeDelta, span.longitudeDelta];
  const near = pins.filter(
    ({ lat, lng }) =>
      Math.abs(lat - latitude) <= height * (0.5 + AROUND) && Math.abs(lng - longitude) <= width * (0.5 + AROUND),
  );
  if (near.length <= MANY) return near;
  const [high, wide] = [cellOf(height), cellOf(width)];
  const cells = new Map<string, MapPin>();
  for (const pin of near) {
    // The grid lies fixed on the ground, so that a move changes no pin that stays in view.
    const cell = `${Math.floor(pin.lat / high)} ${Math.floor(pin.lng / wide)}`;
    const there = cells.get(cell);
    if (!there || (pin.matches && !there.matches)) cells.set(cell, pin);
  }
  return [...cells.values()];
}

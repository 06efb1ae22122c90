import { api, del, patch, post } from '../api';
import { changesState, createsRecord, savesRecord } from '../booked';
import { pathId } from '../paths';

/** A place that holds stock. */
export type StockLocation = {
  id: string;
  name: string;
  code: string | null;
  active: boolean;
  /** "warehouse", "store" and others. */
  location_type: string;
  /** Receives damaged goods. */
  is_damaged_bucket: boolean;
};

const PATH = '/locations';

/** All places: inactive ones and those for damaged goods, too. */
export const fetchLocations = (signal?: AbortSignal) =>
  api<StockLocation[]>(`${PATH}?include_inactive=true`, { signal });
export const fetchLocation = async (id: string, signal?: AbortSignal) =>
  (await fetchLocations(signal)).find((place) => place.id === id) ?? null;

/** What the server offers for choosing: no places for damaged goods. */
export const fetchPlaces = (signal?: AbortSignal) => api<StockLocation[]>(PATH, { signal });
export const fetchPlacesWithDamaged = () => api<StockLocation[]>(`${PATH}?include_damaged=true`);
export const fetchActivePlaces = async () => (await fetchPlaces()).filter((place) => place.active);

type PlaceInput = { name: string; code: string | null; active: boolean };

const createLocation = createsRecord({
  kind: 'stock_place',
  of: (_: PlaceInput) => 'all',
  list: (_, signal) => fetchLocations(signal),
  same: (place, { name, code }) => place.name === name && place.code === code,
  send: ({ active: _, ...body }, signal) => post<StockLocation>(PATH, body, { signal }),
});

/** Sent again it says the same, so a lost answer does no harm. */
export const saveLocation = savesRecord(createLocation, (id, body) => patch<void>(`${PATH}/${pathId(id)}`, body));

export const deleteLocation = changesState({
  kind: 'stock_place_deletion',
  decides: false,
  of: (id: string) => id,
  read: fetchLocation,
  reached: (place) => place === null,
  send: (id, signal) => del<void>(`${PATH}/${pathId(id)}`, undefined, { signal }),
});

export type FieldWarehouse = { id: string; name: string; is_default: boolean };
export const fetchWarehouses = () => api<FieldWarehouse[]>('/field/warehouses');

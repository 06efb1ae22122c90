import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState, createsRecord, deletesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { ToldError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';

/** A zone of a restaurant's floor. */
export type DiningArea = { id: string; name: string; sort_order: number; active: boolean };
export type RestaurantTable = {
  id: string;
  area_id: string | null;
  code: string;
  name: string | null;
  capacity: number;
  shape?: string | null;
  pos_x?: Amount | null;
  pos_y?: Amount | null;
  width?: Amount | null;
  height?: Amount | null;
  waiter_section?: string | null;
  active: boolean;
  notes?: string | null;
  /** "available", "occupied", "reserved", "bill", "cleaning" or "blocked". */
  status: string;
  /** Whoever has it may order from the table. */
  qr_token: string | null;
};

/** All that a table is saved with. */
export const tableBody = (table: Partial<RestaurantTable>) => ({
  area_id: table.area_id,
  code: table.code,
  name: table.name,
  capacity: table.capacity,
  shape: table.shape ?? 'square',
  pos_x: table.pos_x ?? 0,
  pos_y: table.pos_y ?? 0,
  width: table.width ?? 80,
  height: table.height ?? 80,
  waiter_section: table.waiter_section ?? null,
  active: table.active,
  notes: table.notes ?? null,
});
export type TableBody = ReturnType<typeof tableBody>;

type In<T> = { restaurant_id: string; body: T };
const of = (restaurant: string, list: 'areas' | 'tables') => `/restaurant/restaurants/${pathId(restaurant)}/${list}`;

export const fetchAreas = (restaurant: string, signal?: AbortSignal) =>
  api<DiningArea[]>(of(restaurant, 'areas'), { signal });
const makeArea = createsRecord({
  kind: 'dining_area',
  of: ({ restaurant_id }: In<Omit<DiningArea, 'id'>>) => restaurant_id,
  list: fetchAreas,
  same: (there, { body }) => there.name === body.name,
  send: ({ restaurant_id, body }, signal) => post<DiningArea>(of(restaurant_id, 'areas'), body, { signal }),
});
export const createArea = (restaurant_id: string, body: Omit<DiningArea, 'id'>) => makeArea({ restaurant_id, body });

/** What stands on the floor of a restaurant. */
type Standing = { id: string; restaurant_id: string };
export const deleteArea = deletesRecord(
  'dining_area_deletion',
  ({ restaurant_id }: Standing, signal) => fetchAreas(restaurant_id, signal),
  '/restaurant/areas',
);

/** Inactive ones, too. */
export const fetchTables = (restaurant: string, signal?: AbortSignal) =>
  api<RestaurantTable[]>(of(restaurant, 'tables'), { signal });
const makeTable = createsRecord({
  kind: 'restaurant_table',
  of: ({ restaurant_id }: In<TableBody>) => restaurant_id,
  list: fetchTables,
  same: (there, { body }) => sameFields(there, body),
  name: ({ code }) => code,
  send: ({ restaurant_id, body }, signal) => post<RestaurantTable>(of(restaurant_id, 'tables'), body, { signal }),
});
export const createTable = (restaurant_id: string, body: TableBody) => makeTable({ restaurant_id, body });
/**
 * Sends the rest of the table as it is now: a colleague may have changed it. It says the same when it is sent again, so a
 * lost answer does no harm.
 */
export async function changeSeats(restaurant_id: string, id: string, capacity: number) {
  const now = (await fetchTables(restaurant_id)).find((one) => one.id === id);
  if (!now) throw new ToldError(i18n.t('mobile.rest2.errors.table_not_found'));
  await put<unknown>(`/restaurant/tables/${pathId(id)}`, { ...tableBody(now), capacity });
}
export const deleteTable = deletesRecord(
  'restaurant_table_deletion',
  ({ restaurant_id }: Standing, signal) => fetchTables(restaurant_id, signal),
  '/restaurant/tables',
);

const rotate = changesState({
  kind: 'table_qr',
  decides: false,
  of: (table: Standing & { old: string | null }) => table,
  read: async ({ id, restaurant_id }, signal) =>
    (await fetchTables(restaurant_id, signal)).find((one) => one.id === id) ?? null,
  reached: (there, { old }) => there !== null && there.qr_token !== old,
  send: ({ id }, signal) => post<unknown>(`/restaurant/tables/${pathId(id)}/rotate-qr`, {}, { signal }),
});
/** Gives the table a new code to order by; the old one stops working. */
export const rotateTableQr = (restaurant_id: string, { id, qr_token }: RestaurantTable) =>
  rotate({ id, restaurant_id, old: qr_token });

import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { fetchOrder, type RestaurantOrder } from './orders';

// What is cooked, and what leaves the house.

/** A line of an order as the kitchen sees it. */
export type KdsTicket = {
  line_id: string;
  table_code: string | null;
  order_no: string | null;
  qty: Amount;
  name: string;
  modifiers: string[];
  notes: string | null;
  allergens: string | null;
  status: string;
  sent_at: string | null;
};
/** Without a station those of the whole kitchen. */
export const fetchKds = (restaurant_id: string, station?: string | null, signal?: AbortSignal) =>
  api<KdsTicket[]>(`/restaurant/pos/kds${query({ restaurant_id, station })}`, { signal });

const COOKING = ['sent', 'preparing', 'ready', 'served'];
const moveLine = changesState({
  kind: 'kitchen_step',
  decides: false,
  of: ({ line_id, restaurant_id }: { line_id: string; restaurant_id: string; status: string }) => ({
    id: line_id,
    restaurant_id,
  }),
  read: async ({ id, restaurant_id }, signal) =>
    (await fetchKds(restaurant_id, null, signal)).find(({ line_id }) => line_id === id) ?? null,
  /** What was served is no ticket any more. */
  reached: (there, { status }) =>
    there ? COOKING.indexOf(there.status) >= COOKING.indexOf(status) : status === COOKING.at(-1),
  send: ({ line_id, status }, signal) =>
    post<unknown>(`/restaurant/pos/lines/${pathId(line_id)}/status`, { status }, { signal }),
});
export const setLineStatus = (restaurant_id: string, line_id: string, status: string) =>
  moveLine({ restaurant_id, line_id, status });

/** The orders that are taken along or delivered. */
export const fetchDeliveryBoard = (restaurant_id: string, signal?: AbortSignal) =>
  api<RestaurantOrder[]>(`/restaurant/pos/delivery${query({ restaurant_id })}`, { signal });

export const DELIVERY_STAGES = ['received', 'preparing', 'ready', 'dispatched', 'delivered'] as const;
type Stage = (typeof DELIVERY_STAGES)[number];
const deliver = changesState({
  kind: 'restaurant_delivery',
  decides: false,
  of: ({ id }: { id: string; delivery_status: Stage }) => id,
  read: fetchOrder,
  reached: (there, { delivery_status }) =>
    DELIVERY_STAGES.indexOf(there?.delivery_status as Stage) >= DELIVERY_STAGES.indexOf(delivery_status),
  send: ({ id, delivery_status }, signal) =>
    post<Partial<RestaurantOrder>>(`/restaurant/pos/orders/${pathId(id)}/delivery`, { delivery_status }, { signal }),
});
/** Gives the fields of the order that have changed. */
export const setDeliveryStatus = async (id: string, delivery_status: Stage) =>
  (await deliver({ id, delivery_status })) as Partial<RestaurantOrder>;

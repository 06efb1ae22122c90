import type { Amount } from '@/core/amount';
import { api, del, post } from '@/core/api';
import { pathId } from '@/core/paths';
import type { Tone } from '@/ui/theme';
import type { DeliveryStatus, Place } from '@/workspaces/courier/calls';

export type CourierState = 'offline' | 'free' | 'waiting' | 'on_the_way' | 'delivering' | 'at_warehouse';
export const COURIER_TONE: Record<CourierState, Tone> = {
  offline: 'grey',
  free: 'green',
  waiting: 'orange',
  on_the_way: 'blue',
  delivering: 'purple',
  at_warehouse: 'teal',
};

export type LiveRouteStop = {
  order_id: string;
  stop: number;
  doc_no: string;
  urgent: boolean;
  status: DeliveryStatus;
  address: string | null;
  distance_km: number | null;
  eta_minutes: number | null;
  time_window: string | null;
  /** Set when somebody has ordered the stops by hand. */
  sequence: number | null;
};
export type LiveCourier = {
  id: string;
  name: string;
  status: CourierState;
  on_shift: boolean;
  phone: string | null;
  position: { lat: number; lng: number; at: string } | null;
  trail: [latitude: number, longitude: number][];
  current_order: { doc_no: string; address: string | null; departed_at: string | null } | null;
  done_today: number;
  total_today: number;
  returned_today: number;
  active: number;
  cash_on_hand: Amount;
  goods: { name: string; qty: Amount }[];
  route: LiveRouteStop[];
};
export type AssignOption = {
  courier_id: string;
  name: string;
  on_shift: boolean;
  active_orders: number;
  distance_km?: number | null;
  eta_minutes?: number | null;
};

const stops = (courier: string) => `/delivery/couriers/${pathId(courier)}/route-order`;

export const fetchLiveCouriers = () => api<{ couriers: LiveCourier[]; warehouse: Place | null }>('/delivery/couriers');
export const fetchAssignOptions = (order: string) =>
  api<AssignOption[]>(`/delivery/orders/${pathId(order)}/assign-options`);
export const setRouteOrder = (courier: string, order_ids: string[]) => post<void>(stops(courier), { order_ids });
/** Back to the order that the server finds best. */
export const resetRouteOrder = (courier: string) => del<void>(stops(courier));

/** Whole minutes since then; null when there was none. What shows them gives the time of `useNow`. */
export const minutesSince = (instant: string | null | undefined, now = Date.now()) =>
  instant ? Math.max(0, Math.round((now - Date.parse(instant)) / 60_000)) : null;

import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { pathId, query } from '@/core/paths';

export type DeliveryStatus = 'new' | 'picking' | 'on_the_way' | 'delivered' | 'returned' | 'cancelled';
/** Positions come as numbers or as texts. */
export type Place = { lat: Amount; lng: Amount };

/** One delivery, as the courier reads it; the office reads more. */
export type DeliveryOrder = {
  id: string;
  doc_no: string;
  status: DeliveryStatus;
  customer_name: string | null;
  customer_phone: string | null;
  address: string | null;
  flat: string | null;
  floor: string | null;
  entrance: string | null;
  lat: Amount | null;
  lng: Amount | null;
  time_window: string | null;
  urgent: boolean;
  note: string | null;
  payment_type: 'cash' | 'card' | 'prepaid';
  paid_with: 'cash' | 'card' | null;
  on_credit: boolean;
  delivery_fee: Amount;
  total: Amount;
  amount_to_collect?: Amount | null;
  lines: DeliveryLine[];
  /** Only an order of the office has a waybill. */
  sales_order_id: string | null;
  sales_order_doc_no: string | null;
  return_reason_code: string | null;
  return_reason: string | null;
  restocked_at: string | null;
  delivered_at: string | null;
  cancel_reason: string | null;
};
/** Whether a delivered order was paid for as somebody says. Nothing is taken for one that is prepaid, on credit or free. */
export function isPaidWith(order: DeliveryOrder, payment: unknown) {
  const { paid_with, payment_type, on_credit, amount_to_collect, total } = order;
  const isFree = payment_type === 'prepaid' || on_credit || Number(amount_to_collect ?? total) === 0;
  return paid_with ? paid_with === payment : isFree;
}
export type DeliveryLine = {
  id: string;
  product_id?: string;
  barcode?: string | null;
  name: string;
  qty: Amount;
  unit_price: Amount;
  line_total: Amount;
  serial_no: string | null;
};

/** A delivery with its place in the day's drive. */
export type RouteStop = DeliveryOrder & {
  /** 1 is the next one. */
  stop: number | null;
  /** From the stop before. */
  leg_km: Amount | null;
  leg_min: number | null;
  /** From here; shown where there is no leg. */
  distance_km: number | null;
  eta_minutes: number | null;
  /** An order without a place on the map is no part of the route. */
  has_location: boolean;
};

export type CourierDayRoute = {
  stops: RouteStop[];
  done: RouteStop[];
  counts: { total: number; delivered: number };
  plan: { stops: number; total_km: Amount; total_min: number } | null;
  distance_left_km: number | null;
  gps_interval_s: number | null;
  warehouse: Place | null;
  start: Place | null;
};
export type CourierShift = { on_shift: boolean; started_at: string | null };
export type CourierHoldings = {
  cash_on_hand: Amount;
  goods: { product_id: string; name: string; qty: Amount }[];
};
export type CourierPeriod = 'today' | 'month';
export type CourierSummary = {
  period: CourierPeriod;
  delivered: number;
  total: number;
  returned: number;
  cash: Amount;
  card: Amount;
  left_to_collect: Amount;
  cash_on_hand: Amount;
  avg_delivery_minutes: number | null;
  days: { date: string; delivered: number; returned: number; cash: Amount; card: Amount }[];
};

/** Why goods come back, as the courier says it. */
export const RETURN_REASONS = ['closed', 'refused', 'address_not_found', 'other'] as const;

const order = (id: string) => `/courier/orders/${pathId(id)}`;
type Point = { lat: number; lng: number };
/** A position as the server takes it. */
export const placeOf = ({ lat, lng }: Point) => ({ lat: lat.toFixed(6), lng: lng.toFixed(6) });

export const fetchRoute = (at?: Point | null, signal?: AbortSignal) =>
  api<CourierDayRoute>(`/courier/route${at ? query(placeOf(at)) : ''}`, { signal });
/** The server thinks about the way again; load the route afterwards. */
export const recalcMyRoute = (at?: Point | null) => post<void>('/courier/route/recalculate', at ? placeOf(at) : {});
export const setMyRouteOrder = (order_ids: string[]) => post<void>('/courier/route-order', { order_ids });
export const fetchCourierOrder = (id: string, signal?: AbortSignal) => api<DeliveryOrder>(order(id), { signal });
export const qaimePath = (id: string) => `${order(id)}/qaime`;
export const departAll = () => post<void>('/courier/depart-all', {});
export const fetchShift = () => api<CourierShift>('/courier/shift');
export const setShift = (on: boolean) => post<CourierShift>('/courier/shift', { on });
export const fetchOnHand = () => api<CourierHoldings>('/courier/on-hand');
export const fetchCourierSummary = (period: CourierPeriod) =>
  api<CourierSummary>(`/courier/summary${query({ period })}`);

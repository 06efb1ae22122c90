import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';

/** The business day that runs. */
export type DayCloseSummary = {
  business_date: string;
  already_closed: boolean;
  open_orders: number;
  unpaid_orders: number;
  kitchen_pending: number;
  orders_count: number;
  guests: number;
  gross_sales: Amount;
  net_sales: Amount;
  cash_total: Amount;
  card_total: Amount;
  service_charge: Amount;
  tax_total: Amount;
};
/** A day that was closed. */
export type DayCloseRecord = {
  id: string;
  business_date: string;
  orders_count: number;
  guests: number;
  cash_total: Amount;
  card_total: Amount;
  gross_sales: Amount;
};

const PATH = '/restaurant/dayclose';
export const fetchDaySummary = (restaurant_id: string) =>
  api<DayCloseSummary>(`${PATH}/summary${query({ restaurant_id })}`);
export const fetchDayHistory = (restaurant_id: string, signal?: AbortSignal) =>
  api<DayCloseRecord[]>(`${PATH}/history${query({ restaurant_id })}`, { signal });

const close = changesState({
  kind: 'restaurant_day_close',
  decides: true,
  of: ({ restaurant_id }: { restaurant_id: string; business_date: string; force: boolean }) => restaurant_id,
  read: fetchDayHistory,
  reached: (there, input) => !!there?.some(({ business_date }) => business_date === input.business_date),
  send: ({ restaurant_id, force }, signal) => post<unknown>(PATH, { restaurant_id, force }, { signal }),
});
/** The server closes the day that runs; `business_date` is the one that the user has seen. */
export const closeDay = (restaurant_id: string, business_date: string, force: boolean) =>
  close({ restaurant_id, business_date, force });

/** An order that is missing in the company's books. */
export type FailedPosting = {
  id: string;
  order_no: string | null;
  total: Amount;
  business_date: string;
  error: string | null;
};
/** Those of all restaurants. */
export const fetchFailedPostings = (signal?: AbortSignal) =>
  api<FailedPosting[]>('/restaurant/sync/failed', { signal });
export const retryPosting = changesState({
  kind: 'restaurant_posting',
  decides: false,
  of: (order_id: string) => order_id,
  read: async (order_id, signal) => (await fetchFailedPostings(signal)).some(({ id }) => id === order_id),
  reached: (isThere) => !isThere,
  send: (order_id, signal) =>
    post<unknown>(`/restaurant/sync/orders/${pathId(order_id)}/retry-finance`, undefined, { signal }),
});

import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';

export type CourierDayReport = {
  couriers: {
    courier_id: string;
    name: string;
    taken: Amount;
    delivered: Amount;
    returned: Amount;
    on_hand: Amount;
    cash: Amount;
    card: Amount;
    handed_in: Amount;
    cash_on_hand: Amount;
    returns_not_restocked: number;
  }[];
  handovers: { id: string; at: string; courier_id: string; amount: Amount; expected: Amount }[];
};

type Goods = { taken: Amount; delivered: Amount; returned: Amount; on_hand: Amount };
type Money = { cash: Amount; card: Amount; cash_on_hand: Amount };
export type DeliveryPeriod = 'today' | 'week' | 'month';
export type DeliveryDashboard = {
  totals: Goods & Money & { delivered_orders: number; returned_orders: number };
  couriers: (Goods & Money & { courier_id: string; name: string | null; avg_delivery_minutes: number | null })[];
  products: (Goods & { product_id: string; name: string | null })[];
};

export const fetchCourierDay = (day: string) =>
  api<CourierDayReport>(`/delivery/reports/courier-day${query({ date: day })}`);
export const fetchDashboard = (period: DeliveryPeriod, courier_id?: string | null) =>
  api<DeliveryDashboard>(`/delivery/reports/dashboard${query({ period, courier_id })}`);

import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';

const PATH = '/restaurant/reports';

/** The business day that runs. */
export type RestDashboard = {
  business_date: string;
  gross_sales: Amount;
  orders: number;
  guests: number;
  avg_check: Amount;
  open_orders: number;
  kitchen_active: number;
  tables_occupied: number;
  tables_total: number;
};
export const fetchRestDashboard = (restaurant_id: string) =>
  api<RestDashboard>(`${PATH}/dashboard${query({ restaurant_id })}`);

/** Of a restaurant, between two days. */
const report =
  <T>(name: string) =>
  (restaurant_id: string, date_from: string, date_to: string) =>
    api<T>(`${PATH}/${name}${query({ restaurant_id, date_from, date_to })}`);

export type ItemSalesRow = { name: string; qty: Amount; sales: Amount };
export const fetchSalesByItem = report<ItemSalesRow[]>('sales-by-item');

/** What the waiters got beside the bills. */
export type TipsReport = { total_tips: Amount; rows: { waiter_name: string; orders: number; tips: Amount }[] };
export const fetchTips = report<TipsReport>('tips');

export type MenuEngineeringItem = {
  name: string;
  /** "star", "plowhorse", "puzzle" or "dog". */
  klass: string;
  qty: Amount;
  sales: Amount;
  cost: Amount;
  margin: Amount;
  food_cost_pct: Amount;
};
export const fetchMenuEngineering = report<{ items: MenuEngineeringItem[] }>('menu-engineering');

import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { pathId, query } from '@/core/paths';

export type PlanState =
  'confirmed' | 'planned' | 'unassigned' | 'no_pin' | 'on_the_way' | 'delivered' | 'returned' | 'cancelled';

/** An order to deliver on the day. */
export type DayPlanRow = {
  /** Names the row when it is moved. */
  key: string;
  so_no: string | null;
  delivery_no: string | null;
  doc_no: string;
  customer_name: string | null;
  customer_phone: string | null;
  urgent: boolean;
  district: string | null;
  total: Amount;
  courier_id: string | null;
  courier_name: string | null;
  stop: number | null;
  /** Somebody has fixed the courier: the automatic plan keeps him. */
  assign_locked: boolean;
  leg_km: Amount | null;
  leg_min: number | null;
  state: PlanState;
  address: string | null;
  lat: Amount | null;
  lng: Amount | null;
  has_pin: boolean;
  delivered_lat: Amount | null;
  delivered_lng: Amount | null;
  delivered_at: string | null;
  returned_at: string | null;
  received_by_name: string | null;
  paid_with: string | null;
  return_reason: string | null;
  return_reason_code: string | null;
  sales_order_id: string | null;
  delivery_id: string | null;
};
export type DayPlanCourier = {
  id: string;
  name: string;
  phone: string | null;
  /** Works on that day. */
  active: boolean;
  orders: number;
  delivered: number;
  returned: number;
  stops: number;
  total_km: Amount;
  total_min: number;
  /** Somebody has ordered the stops by hand. */
  manual: boolean;
  next_stop: { stop: number; customer_name: string | null; leg_min: number | null } | null;
  position: { lat: number; lng: number; at: string } | null;
  moving: boolean;
  location_lost: boolean;
  cash: Amount;
  card: Amount;
};
export type DayPlan = {
  rows: DayPlanRow[];
  couriers: DayPlanCourier[];
  counts: { total: number };
  /** How distances are found: along straight lines or along roads. */
  provider: string;
  auto_plan: boolean;
  today: boolean;
  editable: boolean;
};

const PATH = '/delivery/plan';

/** Of today when no day is given. */
export const fetchDayPlan = () => api<DayPlan>(PATH);
export const fetchPlan = (day: string) => api<DayPlan>(PATH + query({ day }));
export const rebuildPlan = () => post<DayPlan>(`${PATH}/rebuild`, {});
/** Null gives the rows back to the automatic plan. */
export const movePlanRows = (keys: string[], courier_id: string | null) =>
  post<DayPlan>(`${PATH}/move`, { keys, courier_id });
export const setPlanCourier = (courier: string, active: boolean) =>
  put<DayPlan>(`${PATH}/couriers/${pathId(courier)}`, { active });
export const planQaimePath = (courier_id: string, day: string) => `${PATH}/qaime${query({ courier_id, day })}`;

export type PlanReport = {
  rows: {
    date: string;
    courier_id: string;
    courier_name: string | null;
    orders: number;
    delivered: number;
    not_delivered: number;
    /** How many for each reason. */
    reasons: Record<string, number>;
    km: Amount | null;
    cash: Amount;
    card: Amount;
  }[];
  totals: { orders: number; delivered: number; not_delivered: number; km: Amount; cash: Amount; card: Amount };
};

export const fetchPlanReport = (date_from: string, date_to: string) =>
  api<PlanReport>(`${PATH}/report${query({ date_from, date_to })}`);
export const planReportXlsxPath = (date_from: string, date_to: string) =>
  `${PATH}/report.xlsx${query({ date_from, date_to })}`;

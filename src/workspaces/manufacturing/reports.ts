import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';

export type MfgDashboard = {
  orders_in_progress: number;
  orders_draft: number;
  /** Both of this month. */
  units_produced_mtd: Amount;
  production_cost_mtd: Amount;
};
export const fetchMfgDashboard = () => api<MfgDashboard>('/manufacturing/dashboard');

type Made = { product_id: string; product_name: string | null };
export type MfgReports = {
  quality: { accepted: Amount; rejected: Amount; scrap: Amount; reject_rate_pct: Amount; scrap_rate_pct: Amount };
  by_product: (Made & { cost: Amount; orders: number; produced: Amount; unit_cost: Amount | null; scrap: Amount })[];
  material_variance: (Made & { planned: Amount; actual: Amount; variance: Amount })[];
  shortages: (Made & { po_id: string; po_no: string; shortage: Amount })[];
};
export const fetchMfgReports = () => api<MfgReports>('/manufacturing/reports');

type Center = { work_center_id: string; code: string; name: string };
/** All in percent: what it is made of. */
type Oee = { oee: Amount | null; availability: Amount | null; performance: Amount | null; quality: Amount | null };
export type FloorReports = {
  oee: { total: Oee; rows: (Center & Oee & { target: Amount; run_min: Amount; downtime_min: Amount })[] };
  on_time: { pct: Amount | null; on_time: number; orders: number };
  downtime: {
    reason_code: string | null;
    reason_az: string | null;
    reason_ru: string | null;
    reason_en: string | null;
    work_center: string | null;
    minutes: Amount;
  }[];
  load: (Center & { load_pct: Amount; planned_hours: Amount; available_hours: Amount })[];
  operators: {
    operator: string | null;
    hours: Amount;
    good: Amount;
    scrap: Amount;
    operations: number;
    per_hour: Amount | null;
  }[];
  plan_vs_actual: {
    po_id: string;
    po_no: string;
    product_name: string | null;
    qty: Amount;
    plan: Amount;
    actual: Amount;
    diff: Amount;
    diff_pct: Amount | null;
  }[];
  yield: { product_name: string | null; yield_pct: Amount | null; good: Amount; total: Amount }[];
  quality: {
    /** "order_qc" for the output checks of production orders. */
    kind: string;
    point: string | null;
    pass_pct: Amount | null;
    pass: number;
    quarantine: number;
    fail: number;
    pending: number;
  }[];
};
/** Of a period from day to day; either end may be open. */
export const fetchFloorReports = (start?: string | null, end?: string | null) =>
  api<FloorReports>(`/manufacturing/floor-reports${query({ start, end })}`);

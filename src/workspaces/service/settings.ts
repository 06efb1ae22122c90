import type { Amount } from '@/core/amount';
import { api, patch } from '@/core/api';
import type { WorkOrderRow } from './workOrders';

/** "avto": the company repairs cars, in the workspace for that. */
export type ServiceProfile = 'general' | 'avto';
export type FieldServiceSettings = {
  profile: ServiceProfile;
  enabled: boolean;
  default_hourly_cost: Amount;
  default_billing_rate: Amount;
  default_material_markup_pct: Amount;
  /** Where materials are issued from. */
  default_source_location_id: string | null;
  require_time_approval: boolean;
  require_expense_approval: boolean;
  enable_accounting_posting: boolean;
};

const PATH = '/service/settings';
export const fetchServiceSettings = () => api<FieldServiceSettings>(PATH);
// Sent again they say the same, so a lost answer does no harm.
export const updateServiceSettings = (body: Partial<FieldServiceSettings>) => patch<void>(PATH, body);
export const setServiceProfile = (profile: ServiceProfile) => patch<FieldServiceSettings>(PATH, { profile });

/** Also for those who may not see the settings. */
export const fetchServiceProfile = () => api<{ profile: ServiceProfile }>('/service/profile');

/** How many work orders there are of each kind, and the money of this month. */
export type ServiceDashboard = {
  open_jobs: number;
  in_progress: number;
  due_today: number;
  overdue: number;
  billing_ready: number;
  unbilled_count: number;
  revenue_mtd: Amount;
  profit_mtd: Amount;
};
export const fetchServiceDashboard = () => api<ServiceDashboard>('/service/dashboard');

type Technician = { technician_id: string | null; technician_name: string | null };
type Earned = { jobs: number; revenue: Amount; profit: Amount };
type Row<K extends keyof WorkOrderRow> = Pick<WorkOrderRow, 'id' | 'wo_no' | 'customer_name' | K>;
export type ServiceReport = {
  by_technician: (Technician & Earned)[];
  by_service_type: ({ service_type: string | null } & Earned)[];
  technician_workload: (Technician & { open_jobs: number })[];
  due_today: Row<'technician_name' | 'status'>[];
  unbilled: (Row<'total_cost'> & { completed_at: string | null })[];
  overdue: Row<'planned_date' | 'status'>[];
  cancelled: Row<'service_type'>[];
};
export const fetchServiceReports = () => api<ServiceReport>('/service/reports');

import type { Amount } from '@/core/amount';
import { api, put } from '@/core/api';
import { query } from '@/core/paths';
import type { SubsStatus } from './contracts';

export type SubsDashboard = {
  mrr: Amount;
  arr: Amount;
  overdue: { amount: Amount; contracts: number };
  /** How many end within 30 days. */
  renew_30: number;
  due_7_days: { total: Amount; contracts: number };
  by_status: Partial<Record<SubsStatus, number>>;
};
export const fetchSubsDashboard = () => api<SubsDashboard>('/subs/dashboard');

export type SubsMonth = {
  month: string;
  /** "invoices": reckoned afterwards, from them. */
  source: string;
  start: Amount;
  new?: Amount | null;
  expansion?: Amount | null;
  contraction?: Amount | null;
  churn?: Amount | null;
  end: Amount;
  contracts: number;
  /** In percent. */
  churn_rate: Amount;
  billed: Amount;
};
type Named = { id: string; doc_no: string; customer_name?: string | null; days: number };
export type SubsReport = {
  mrr: Amount;
  arr: Amount;
  arpa: Amount;
  active: number;
  overdue_total: Amount;
  overdue: (Named & { amount: Amount })[];
  renewals: (Named & { end_date: string; auto_renew: boolean; mrr: Amount })[];
  rows: SubsMonth[];
  first_snapshot: string;
};
const reportPath = (months: string, xlsx?: ReportSheet) => `/mgmt/subs${query({ months, xlsx })}`;
export type ReportSheet = 'rows' | 'renewals' | 'overdue';
export const fetchSubsReport = (months: string) => api<SubsReport>(reportPath(months));
export const subsReportXlsxPath = (months: string, kind: ReportSheet) => reportPath(months, kind);

export type SubsSettingsInput = {
  /** The server bills by itself. */
  auto_billing: boolean;
  due_days: number;
  location_id: string | null;
  reminder_text: string | null;
};
export type SubsSettings = SubsSettingsInput & { locations: { id: string; name: string }[] };
export const fetchSubsSettings = () => api<SubsSettings>('/subs/settings');
export const saveSubsSettings = (body: SubsSettingsInput) => put<unknown>('/subs/settings', body);

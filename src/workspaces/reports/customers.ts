import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import type { ReportDays } from './days';
import { reportPath } from './query';

type Customer = { customer_id: string; name: string | null; phone: string | null };
export type CustomersSummary = {
  totals: {
    active_customers: number;
    new_customers: number;
    /** Without VAT. */
    revenue: Amount;
    avg_revenue: Amount;
    ar_open_total: Amount;
    ar_open_count: number;
    birthdays_count: number;
  };
  daily_series: { date: string; new_customers: number }[];
  /** Null are those without a tier. */
  by_tier: { tier: string | null; count: number }[];
  top_customers: (Customer & { sales_count: number; spend: Amount })[];
  /** `open_receivables`: how many invoices are still to be paid. */
  top_ar: (Customer & { open_receivables: number; outstanding: Amount })[];
};
export const fetchCustomersSummary = (days: ReportDays) =>
  api<CustomersSummary>(reportPath('/reports/customers-summary', days));

import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import type { ReportDays } from './days';
import { reportPath } from './query';

export const SALE_SOURCES = ['normal', 'portal', 'expeditor'] as const;
export type SaleSource = (typeof SALE_SOURCES)[number];
/** What becomes of the goods that stand on deposit with customers, from the first day to the last. */
export const DEPOSIT_STEPS = [
  'opening',
  'dispatched',
  'transfers_in',
  'sold',
  'returned',
  'shrinkage',
  'closing',
] as const;
export type DepositStep = (typeof DEPOSIT_STEPS)[number];

export type MonthEndCustomer = {
  /** Missing for sales without a customer. */
  customer_id?: string | null;
  customer_name?: string | null;
  expeditor_name?: string | null;
  net_sales: Amount;
  gross_profit: Amount | null;
  collections: Amount;
  debt_opening: Amount;
  debt_closing: Amount;
  deposit_closing_qty: Amount;
} & Partial<Record<`deposit_${DepositStep}_value`, Amount | null>>;

/** A report for some customers lacks what can't be split among them: `company`. */
export type MonthEnd = {
  summary?: {
    deposit_value: Amount;
    sold: Amount;
    approved_pending: Amount;
    approved_pending_count: number;
    debt: Amount;
  } | null;
  sales_by_source?: Record<SaleSource, { net: Amount; count: number }> | null;
  sales: Record<'net_sales' | 'gross_sales' | 'returns' | 'vat' | 'walk_in_net_sales', Amount> &
    Record<'cogs' | 'gross_profit', Amount | null>;
  /** Orders that are approved and not delivered. */
  approved_pending?: { net: Amount; count: number } | null;
  company?: Record<'net_profit' | 'total_expenses' | 'salary_payments' | 'supplier_payments', Amount> | null;
  deposit: Record<DepositStep, { value: Amount; qty: Amount; value_cost?: Amount | null }>;
  receivables: Record<'opening' | 'charges' | 'collections' | 'closing', Amount> & {
    aging?: Record<'d0_30' | 'd31_60' | 'd60_plus', Amount> | null;
  };
  expeditors: {
    /** Missing for customers without one. */
    expeditor_user_id?: string | null;
    expeditor_name?: string | null;
    customers: number;
    net_sales: Amount;
    collections: Amount;
  }[];
  customers: MonthEndCustomer[];
};
export type MonthEndFilter = ReportDays & {
  expeditor_user_id?: string | null;
  source?: SaleSource | null;
  customer_id?: string | null;
  store_id?: string | null;
};
const PATH = '/reports/month-end';
const asked = (path: string, f: MonthEndFilter) =>
  reportPath(path, {
    date_from: f.date_from,
    date_to: f.date_to,
    expeditor_user_id: f.expeditor_user_id,
    source: f.source,
    customer_id: f.customer_id,
    store_id: f.store_id,
  });
export const fetchMonthEnd = (filter: MonthEndFilter) => api<MonthEnd>(asked(PATH, filter));
export const monthEndFile = (filter: MonthEndFilter, format: 'xlsx' | 'pdf') =>
  asked(`${PATH}/export.${format}`, filter);

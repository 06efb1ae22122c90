import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { pathId, query } from '@/core/paths';

export const PAY_METHODS = ['cash', 'card', 'transfer'] as const;
export type PayMethod = (typeof PAY_METHODS)[number];
export type DebtBucket = 'all' | 'not_due' | 'this_week' | 'overdue_1_30' | 'overdue_30_plus' | 'overdue';

export type DebtFilter = {
  q?: string;
  bucket: DebtBucket;
  method?: PayMethod | null;
  expeditor_id?: string | null;
  district?: string | null;
  deposit_only?: boolean;
};

/** What one customer owes. */
export type CustomerDebt = {
  customer_id: string;
  customer_name: string | null;
  phone: string | null;
  district: string | null;
  expeditor_name: string | null;
  debt: Amount;
  nearest_due: string | null;
  /** Above 0 the customer is late. */
  overdue_days: number | null;
  expected_method: PayMethod | null;
  last_payment_at: string | null;
  last_payment_amount: Amount | null;
  /** The company's goods that stand in the customer's shops. */
  deposit_value: Amount | null;
  /** The debt by when it is due. */
  buckets?: Record<'not_due' | 'this_week' | 'overdue_1_30' | 'overdue_30_plus', Amount> | null;
};
/** The sums and counts are over all that the filter finds in any bucket. */
export type DebtList = {
  rows: CustomerDebt[];
  totals: Record<'total' | 'not_due' | 'this_week' | 'overdue_1_30' | 'overdue_30_plus', Amount>;
  counts: Record<'all' | 'overdue' | 'this_week', number>;
};

export type OpenReceivable = {
  receivable_id: string;
  doc_no: string | null;
  /** The count in a customer's shop that the debt comes from. */
  count_no: string | null;
  date: string;
  due_date: string | null;
  original_due_date: string | null;
  extended: boolean;
  /** Until it is due; below 0 it is late. */
  days: number | null;
  amount: Amount;
  paid: Amount;
  remaining: Amount;
  /** Null for manats. */
  currency_code: string | null;
  remaining_fc: Amount | null;
  expected_method: PayMethod | null;
};
export type Collector = { id: string; name: string };

const filters = (f: DebtFilter) => ({
  q: f.q,
  method: f.method,
  expeditor_id: f.expeditor_id,
  district: f.district,
  deposit_only: f.deposit_only || null,
});

export const fetchDebts = (f: DebtFilter) =>
  api<DebtList>(`/ar/debts${query({ ...filters(f), bucket: f.bucket === 'all' ? null : f.bucket })}`);
export const debtsExportPath = (f: DebtFilter) => `/ar/debts.xlsx${query({ ...filters(f), bucket: f.bucket })}`;
export const fetchDebtDocuments = (customerId: string) =>
  api<OpenReceivable[]>(`/ar/debts/${pathId(customerId)}/documents`);
export const extendDueDate = (receivableId: string, due_date: string, reason: string) =>
  post<void>(`/ar/receivables/${pathId(receivableId)}/due-date`, { due_date, reason });
export const fetchCollectors = () => api<Collector[]>('/ar/collectors');

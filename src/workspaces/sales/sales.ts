import type { Amount } from '@/core/amount';
import { api, type PageResult, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { Sale } from '@/workspaces/pos/till';

// Sales as the office reads them. The till's own calls, the returns among them, are in `pos/till.ts`.

export type SalesFilter = {
  q?: string;
  date_preset?: 'all' | 'today' | 'yesterday' | 'this_week' | 'this_month' | 'last_30_days';
  /** A first or last day puts the preset aside. */
  date_from?: string;
  date_to?: string;
  payment_method?: string;
  status?: string;
  source?: string;
  cashier_id?: string;
  customer_id?: string;
};

const asked = (filter: SalesFilter) => ({
  date_preset: (!filter.date_from && !filter.date_to && filter.date_preset) || 'all',
  date_from: filter.date_from,
  date_to: filter.date_to,
  payment_method: filter.payment_method || 'all',
  status: filter.status || 'all',
  cashier_id: filter.cashier_id,
  customer_id: filter.customer_id,
  source: filter.source,
  q: filter.q?.trim(),
});

export const listSales = (filter: SalesFilter, offset: number, limit = 30, signal?: AbortSignal) =>
  api<PageResult<Sale>>(`/sales${query({ limit, offset, ...asked(filter) })}`, { signal });

/** Those of a report's days that stand, page by page. */
export const fetchCompletedSales = ({ date_from, date_to }: { date_from: string; date_to: string }, offset: number) =>
  api<PageResult<Sale>>(`/sales?date_from=${date_from}&date_to=${date_to}&status=completed&limit=20&offset=${offset}`);

/** Over all that a filter finds. */
export type SalesSummaryTotals = { total_revenue: Amount; sale_count: number; avg_sale: Amount };
export const fetchSalesTotals = (filter: SalesFilter, signal?: AbortSignal) =>
  api<SalesSummaryTotals>(`/sales/totals${query(asked(filter))}`, { signal });

export type SalesCashier = { id: string; phone: string; role: string };
export const fetchCashiers = () => api<SalesCashier[]>('/sales/cashiers');

type Wanted = { q?: string; customerId?: string; limit?: number };
export const searchSales = async ({ q = '', customerId, limit = 30 }: Wanted) =>
  (await api<{ items: Sale[] }>(`/sales${query({ limit, q: q.trim(), customer_id: customerId })}`)).items;

export const fetchSaleDetail = (id: string, signal?: AbortSignal) => api<Sale>(`/sales/${pathId(id)}`, { signal });
export const salePdfPath = (id: string) => `/sales/${pathId(id)}/pdf`;
export const emailSale = (id: string, recipient: string) => post<void>(`/sales/${pathId(id)}/email`, { recipient });

/** One attempt to give a sale its fiscal receipt. */
export type FiscalEvent = {
  id: string;
  status: 'pending' | 'success' | 'failed' | 'skipped';
  submitted_at: string;
  fiscal_id?: string | null;
  device_sn?: string | null;
  error_message?: string | null;
};
/** The newest first. */
export const fetchFiscalEvents = (saleId: string, signal?: AbortSignal) =>
  api<FiscalEvent[]>(`/sales/${pathId(saleId)}/fiscal/events`, { signal });

/** After a lost answer any new attempt is the one that was asked for. */
export const retryFiscal = createsRecord({
  kind: 'fiscal_retry',
  of: (saleId: string) => saleId,
  list: fetchFiscalEvents,
  same: () => true,
  send: (saleId, signal) => post<void>(`/sales/${pathId(saleId)}/fiscal/retry`, undefined, { signal }),
});

import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import type { ReportDays } from './days';
import { reportPath } from './query';

type Flow = Record<'in' | 'out' | 'net', Amount>;
/** Money that came in and went out. Any direction but "in" is out. */
export type CashFlow = {
  totals: Flow;
  daily_series: (Flow & { date: string })[];
  by_account: (Flow & { account: string })[];
  /** A source with money both in and out has two rows. */
  by_source: { source: string; direction: string; count: number; amount: Amount }[];
  /** The newest first. */
  recent: {
    id: string;
    source: string;
    direction?: string | null;
    when?: string | null;
    account?: string | null;
    note?: string | null;
    amount: Amount;
  }[];
};
export const fetchCashFlow = (days: ReportDays) => api<CashFlow>(reportPath('/reports/cash-flow-summary', days));

export type PurchasingSummary = {
  totals: {
    /** By goods received. */
    spend: Amount;
    po_count: number;
    receipts_count: number;
    payments_total: Amount;
    suppliers_used_count: number;
    /** Not fully paid. */
    open_po_count: number;
  };
  daily_series: { date: string; spend: Amount }[];
  /** Who took the most stands first. */
  by_supplier: { supplier_id: string; name: string | null; receipts_count: number; spend: Amount }[];
  by_status: { status: string; count: number; value: Amount }[];
};
export const fetchPurchasingSummary = (days: ReportDays) =>
  api<PurchasingSummary>(reportPath('/reports/purchasing-summary', days));

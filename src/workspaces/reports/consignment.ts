import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import type { ReportDays } from './days';
import { reportPath } from './query';

// Goods on deposit in customers' shops. The debts and receipts of their customers are `fetchDebts` and `fetchReceipts`.

/** What an expeditor has done in a period. */
export type ExpeditorReportRow = {
  expeditor_name: string | null;
  deposits: number | null;
  deposit_value: Amount | null;
  counts: number | null;
  /** Of the counts. */
  sales: Amount | null;
  taken_at_shop: Amount | null;
  on_debt: Amount | null;
};
export const fetchExpeditorReport = ({ date_from, date_to }: ReportDays, expeditor_id: string | null) =>
  api<ExpeditorReportRow[]>(reportPath('/distribution/reports/expeditors', { date_from, date_to, expeditor_id }));

/** A product that a shop has not sold for so many days. */
export type UnsoldRow = {
  store_id: string;
  store_name: string;
  customer_name: string | null;
  product_name: string | null;
  qty: Amount;
  value: Amount;
  last_sold: string | null;
  idle_days: number | null;
};
export const fetchUnsold = (days: number, expeditor_id: string | null) =>
  api<UnsoldRow[]>(reportPath('/distribution/reports/unsold', { days, expeditor_id }));

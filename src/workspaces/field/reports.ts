import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';

// The agent's own figures.

export type ExpeditorTurnover = {
  date_from: string;
  date_to: string;
  net_sales: Amount;
  gross_sales: Amount;
  sales_returns: Amount;
  collections: Amount;
  customer_count: number;
};
export type CollectedPayment = {
  id: string;
  customer_id: string;
  customer_name?: string | null;
  paid_at: string;
  method: string;
  doc_no?: string | null;
  amount: Amount;
  /** By the signed-in agent. */
  by_me: boolean;
  taken_by_name?: string | null;
};
export type ExpeditorCollections = { total: Amount; count: number; customer_count: number; items: CollectedPayment[] };

export const fetchMyTurnover = (from: string, to: string) =>
  api<ExpeditorTurnover>(`/reports/expeditor-turnover${query({ date_from: from, date_to: to })}`);
export const fetchMyCollections = (from: string, to: string) =>
  api<ExpeditorCollections>(`/reports/expeditor-collections${query({ date_from: from, date_to: to })}`);

import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';

/** A sale as a list gives it. */
export type Sale = {
  id: string;
  customer_id?: string | null;
  doc_no?: string | null;
  status: string;
  server_ts: string;
  grand_total: Amount;
};

type Asked = { q?: string; customerId?: string; limit?: number };

export const searchSales = async ({ q = '', customerId, limit = 30 }: Asked) =>
  (await api<{ items: Sale[] }>(`/sales${query({ limit, q: q.trim(), customer_id: customerId })}`)).items;

import { api, type PageResult } from '@/core/api';
import { query } from '@/core/paths';

/** A sales order, as far as lists show it. */
export type SalesOrder = {
  id: string;
  doc_no?: string | null;
  status: string;
  /** The step that people are told; without it the status is shown. */
  display_status?: string | null;
  expeditor_type?: 'pre_order' | 'van_sale' | null;
  customer_id: string;
  customer_name?: string | null;
  entry_date: string;
  total: string | number;
};

type Asked = { mine?: boolean; customerId?: string; limit?: number; offset?: number };

export const fetchFieldOrders = ({ mine, customerId, limit = 50, offset = 0 }: Asked) =>
  api<PageResult<SalesOrder> & { total: number }>(
    `/sales-orders${query({ source: mine ? 'expeditor' : null, customer_id: customerId, limit, offset })}`,
  );

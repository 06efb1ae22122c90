import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';

/** A shop of a customer with the company's goods in it. */
export type DepositRow = {
  store_id: string;
  store_name: string;
  customer_id?: string | null;
  customer_name?: string | null;
  /** How the next count stands: "overdue", "today" or later. */
  state?: string | null;
  overdue_days?: number | null;
  on_hand_qty?: Amount | null;
  value?: Amount | null;
  in_transit_qty?: Amount | null;
  in_transit_value?: Amount | null;
  last_count_date?: string | null;
  last_count_no?: string | null;
};

/** Goods sent to a shop. */
export type ConsignmentPlacement = {
  id: string;
  doc_no?: string | null;
  placement_date?: string | null;
  total_qty: Amount;
  total_value: Amount;
};

/** What was sold, taken back and paid in a shop since the count before. */
export type ConsignmentSettlement = {
  id: string;
  doc_no?: string | null;
  status: string;
  settlement_date: string;
  location_id: string;
  location_name?: string | null;
};

export const fetchAllSettlements = () => api<ConsignmentSettlement[]>('/consignment/settlements');

export const fetchInTransit = (storeId: string) =>
  api<ConsignmentPlacement[]>(`/consignment/placements${query({ location_id: storeId, status: 'in_transit' })}`);

export const fetchDeposits = (status: 'all' | 'in_transit', customerId?: string) =>
  api<{ rows: DepositRow[] }>(`/consignment/deposits${query({ status, customer_id: customerId })}`);

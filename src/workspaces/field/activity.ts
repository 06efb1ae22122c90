import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';
import type { PaymentRow } from './payments';

export const TABS = ['all', 'order', 'payment', 'return'] as const;
export type Tab = (typeof TABS)[number];

/** How the sales of a period were settled, and what else came in or is still to come. */
export const SPLIT_LINES = ['cash', 'card', 'transfer', 'open', 'undelivered', 'old_debt'] as const;
export type SplitKey = (typeof SPLIT_LINES)[number];

/** One event of the agent's work. */
export type ActivityItem = {
  kind: 'order' | 'payment' | 'return' | 'deposit_return' | 'count' | 'customer';
  id: string;
  at: string;
  status: 'draft' | 'pending' | 'to_deliver' | 'moved' | 'delivered' | 'accepted' | 'rejected' | 'cancelled';
  doc_no?: string | null;
  customer_id?: string | null;
  customer_name?: string | null;
  amount?: Amount | null;
  /** Of a payment its method; of a delivered order how it was settled. */
  method?: string | null;
  /** Why it was rejected or moved to the next day. */
  reason?: string | null;
  /** Of a payment: somebody has asked to change it, or has changed it. */
  edited?: boolean;
  pay_kind?: PaymentRow['kind'] | null;
  split?: Partial<Record<'cash' | 'card' | 'transfer' | 'open', Amount>> | null;
  /** What of a payment went to the customer's old debt. */
  old_part?: Amount | null;
};

export type ActivityTotals = {
  sales: Amount;
  sales_count: number;
  delivered: Amount;
  delivered_count: number;
  to_deliver: Amount;
  to_deliver_count: number;
  collected: Amount;
  pay_count: number;
  pay_customers: number;
  pending: Amount;
  pending_count: number;
  returns: Amount;
  return_count: number;
  rejected_count: number;
  split?: Record<SplitKey, Amount> | null;
};

export type PayingCustomer = {
  customer_id: string;
  customer_name?: string | null;
  count: number;
  last_at: string;
  total: Amount;
};

export type ActivityReport = { items: ActivityItem[]; totals: ActivityTotals; by_customer: PayingCustomer[] };

type Asked = { from: string; to: string; type?: Tab; q?: string };

export const fetchActivity = ({ from, to, type = 'all', q }: Asked) =>
  api<ActivityReport>(`/field/activity${query({ date_from: from, date_to: to, type, q: q?.trim() })}`);

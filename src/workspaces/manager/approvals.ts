import { create } from 'zustand';
import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { useAuthStore } from '@/core/session';

export const APPROVAL_KINDS = ['settlement', 'customer_request', 'deposit_return', 'portal_order'] as const;
export type ApprovalKind = (typeof APPROVAL_KINDS)[number];
/** One decision that waits; its id is unique only within its kind. */
export type ApprovalItem = {
  type: string;
  id: string;
  title: string | null;
  doc_no: string | null;
  created_at: string;
};
export type ApprovalInbox = {
  customer_requests: number;
  deposit_returns: number;
  portal_orders: number;
  settlements?: number;
  items: ApprovalItem[];
};

let asked: { by: string | undefined; inbox: Promise<ApprovalInbox | undefined> } | null = null;
/** Who asks while a request is under way shares it. */
export function fetchInbox() {
  const by = useAuthStore.getState().claims?.sub;
  if (asked?.by === by && asked) return asked.inbox;
  const mine = { by, inbox: api<ApprovalInbox | undefined>('/approvals/inbox') };
  asked = mine;
  const over = () => {
    if (asked === mine) asked = null;
  };
  mine.inbox.then(over, over);
  return mine.inbox;
}

/** What is on its way is not waited for: something was decided since, or the user wants it anew. */
export const inboxChanged = () => {
  asked = null;
};

export const inboxTotal = (inbox: ApprovalInbox | undefined) =>
  inbox ? inbox.customer_requests + inbox.deposit_returns + inbox.portal_orders + (inbox.settlements ?? 0) : 0;

type ApprovalsState = { pending: number; refresh: () => Promise<void>; reset: () => void };
/** How many approvals wait for the manager. */
export const useApprovalsStore = create<ApprovalsState>()((set) => ({
  pending: 0,
  refresh: async () => {
    const user = useAuthStore.getState().claims?.sub;
    const inbox = await fetchInbox().catch(() => null);
    if (inbox !== null && useAuthStore.getState().claims?.sub === user) set({ pending: inboxTotal(inbox) });
  },
  reset: () => set({ pending: 0 }),
}));

// ---------------------------------------------------------------- orders that wait for a manager

export type QueuedLine = {
  line_id: string;
  product_id: string;
  product_name: string | null;
  qty: Amount;
  unit_price: Amount;
  /** The product's price today. */
  current_price: Amount | null;
  available: Amount | null;
  /** What is missing of it. */
  short: Amount | null;
};
export type QueuedOrder = {
  id: string;
  doc_no: string | null;
  customer_name: string | null;
  location_name: string | null;
  entry_date: string | null;
  created_at: string;
  delivery_address: string | null;
  notes: string | null;
  /** There is enough of everything. */
  stock_ok: boolean;
  lines: QueuedLine[];
};
export const fetchApprovalQueue = (signal?: AbortSignal) =>
  api<QueuedOrder[]>('/sales-orders/approval-queue', { signal });

import { create } from 'zustand';
import { api } from '@/core/api';
import { useAuthStore } from '@/core/session';

export type ApprovalInbox = {
  customer_requests: number;
  deposit_returns: number;
  portal_orders: number;
  settlements?: number;
};

export const fetchInbox = () => api<ApprovalInbox | undefined>('/approvals/inbox');

export const inboxTotal = (inbox: ApprovalInbox | undefined) =>
  inbox ? inbox.customer_requests + inbox.deposit_returns + inbox.portal_orders + (inbox.settlements ?? 0) : 0;

/** How many approvals wait for the manager. */
export const useApprovalsStore = create<{ pending: number; refresh: () => Promise<void> }>()((set) => ({
  pending: 0,
  refresh: async () => {
    const user = useAuthStore.getState().claims?.sub;
    const inbox = await fetchInbox().catch(() => null);
    if (inbox !== null && useAuthStore.getState().claims?.sub === user) set({ pending: inboxTotal(inbox) });
  },
}));

import { create } from 'zustand';
import { api } from '@/core/api';
import { useAuthStore } from '@/core/session';

export type InboxRow = { id: string; kind: string; status: string } & Record<string, unknown>;
type InboxAnswer = { items: InboxRow[]; counts: { pending: number; needs_fix: number } };

type InboxState = {
  items: InboxRow[] | null; // null until loaded
  attention: number;
  refresh: () => Promise<void>;
  reset: () => void;
};

/** The field agent's requests: what waits for a decision and what has come back to be fixed. */
export const useFieldInbox = create<InboxState>()((set) => ({
  items: null,
  attention: 0,
  refresh: async () => {
    const user = useAuthStore.getState().claims?.sub;
    const answer = await api<InboxAnswer>('/field/inbox?limit=200').catch(() => null);
    if (!answer || useAuthStore.getState().claims?.sub !== user) return;
    set({ items: answer.items, attention: answer.counts.pending + answer.counts.needs_fix });
  },
  reset: () => set({ items: null, attention: 0 }),
}));

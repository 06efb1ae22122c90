import { create } from 'zustand';
import { api } from '@/core/api';
import { useAuthStore } from '@/core/session';

/** What the server calls the agent's requests, and what the app calls them. */
const KINDS = {
  sales_order: 'order',
  count: 'settlement',
  deposit_return: 'return',
  customer_request: 'customer',
} as const;
type ServerKind = keyof typeof KINDS;
export type InboxKind = (typeof KINDS)[ServerKind];
export const INBOX_KINDS: InboxKind[] = Object.values(KINDS);

export type InboxItem = {
  id: string;
  kind: InboxKind;
  status: 'draft' | 'pending' | 'approved' | 'rejected' | 'cancelled';
  doc_no?: string | null;
  customer_id?: string | null;
  customer_name?: string | null;
  at: string;
  amount?: string | null;
  reject_reason?: string | null;
  /** The corrected request that has replaced this rejected one. */
  resubmitted_by_id?: string | null;
  resubmitted_by_doc_no?: string | null;
};
type Answer = {
  items: (Omit<InboxItem, 'kind'> & { kind: string })[];
  counts: { pending: number; needs_fix: number };
};

export const needsFix = (item: InboxItem) => item.status === 'rejected' && !item.resubmitted_by_id;

const byUrgency = (a: InboxItem, b: InboxItem) =>
  Number(needsFix(b)) - Number(needsFix(a)) || (a.at < b.at ? 1 : a.at > b.at ? -1 : 0);

/** The agent's requests: first what has come back to be fixed, then the newest. */
export async function fetchInbox(): Promise<{ items: InboxItem[]; counts: Answer['counts'] }> {
  const { items, counts } = await api<Answer>('/field/inbox?limit=200');
  const known = items.flatMap((item) =>
    Object.hasOwn(KINDS, item.kind) ? [{ ...item, kind: KINDS[item.kind as ServerKind] }] : [],
  );
  return { items: known.sort(byUrgency), counts };
}

type InboxState = {
  items: InboxItem[] | null; // null until loaded
  attention: number;
  refresh: () => Promise<void>;
  reset: () => void;
};

let asked = 0;
let shown = 0;

/** The requests of the signed-in field agent, and how many need his attention. */
export const useFieldInbox = create<InboxState>()((set) => ({
  items: null,
  attention: 0,
  refresh: async () => {
    const user = useAuthStore.getState().claims?.sub;
    const turn = ++asked;
    const inbox = await fetchInbox().catch(() => null);
    if (!inbox || useAuthStore.getState().claims?.sub !== user) return;
    if (turn < shown) return; // a late answer would show as rejected what has been sent again since
    shown = turn;
    set({ items: inbox.items, attention: inbox.counts.pending + inbox.counts.needs_fix });
  },
  reset: () => set({ items: null, attention: 0 }),
}));

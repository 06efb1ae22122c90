import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { Tone } from '@/ui/theme';

const PATH = '/avto/approvals';

export const APPROVAL_STATES = ['pending', 'approved', 'rejected', 'cancelled'] as const;
export type ApprovalStatus = (typeof APPROVAL_STATES)[number];
export const APPROVAL_TONE: Record<ApprovalStatus, Tone> = {
  pending: 'orange',
  approved: 'green',
  rejected: 'red',
  cancelled: 'grey',
};

/** What a salesperson asks the owner. */
export type AvtoApproval = {
  id: string;
  /** "below_min": a price below the car's lowest. */
  kind: string;
  status: ApprovalStatus;
  vehicle: { make: string; model: string; year: number | null } | null;
  customer: { name: string | null } | null;
  deal: { doc_no: string } | null;
  data: { min_price: Amount | null; price: Amount | null };
  margin: Amount | null;
  margin_pct: Amount | null;
  days_in_stock: number | null;
  requested_by: string | null;
  request_note: string | null;
  created_at: string;
  decision_note: string | null;
};
export const fetchApprovals = (status: ApprovalStatus = 'pending', signal?: AbortSignal) =>
  api<AvtoApproval[]>(PATH + query({ status }), { signal });

type Decision = { id: string; approve: boolean; note: string | null };
const decide = changesState({
  kind: 'avto_decision',
  decides: true,
  of: ({ id }: Decision) => id,
  read: async (id, signal) => {
    const lists = await Promise.all(APPROVAL_STATES.map((status) => fetchApprovals(status, signal)));
    return lists.flat().find((one) => one.id === id) ?? null;
  },
  reached: (there, { approve, note }) =>
    there?.status === (approve ? 'approved' : 'rejected') && (there.decision_note || null) === note,
  send: ({ id, approve, note }, signal) => post<unknown>(`${PATH}/${pathId(id)}/decide`, { approve, note }, { signal }),
});
export const decideApproval = (id: string, approve: boolean, note?: string | null) =>
  decide({ id, approve, note: note || null });

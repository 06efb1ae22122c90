import type { Amount } from '@/core/amount';
import { ApiError, api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { ToldError } from '@/core/sendOnce';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { joined } from '@/ui/format';
import type { Tone } from '@/ui/theme';

const PATH = '/avto/approvals';

const APPROVAL_STATES = ['pending', 'approved', 'rejected', 'cancelled'] as const;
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

const findApproval = async (id: string, signal?: AbortSignal) => {
  const lists = await Promise.all(APPROVAL_STATES.map((status) => fetchApprovals(status, signal)));
  return lists.flat().find((one) => one.id === id) ?? null;
};
/** Whether a request that still waits is about the price that shows. The server refuses the others itself. */
export async function isAsAsked({ id, data }: AvtoApproval, signal?: AbortSignal) {
  const there = (await fetchApprovals('pending', signal)).find((one) => one.id === id);
  return !there || sameFields(there.data, data);
}

type Decision = { id: string; approve: boolean; note: string | null };
const decide = changesState({
  kind: 'avto_decision',
  decides: true,
  of: ({ id }: Decision) => id,
  read: findApproval,
  reached: (there, { approve, note }) =>
    there?.status === (approve ? 'approved' : 'rejected') && (there.decision_note || null) === note,
  send: ({ id, approve, note }, signal) => post<unknown>(`${PATH}/${pathId(id)}/decide`, { approve, note }, { signal }),
});
/** Where a colleague was quicker, it tells what he has said. */
export const decideApproval = (id: string, approve: boolean, note?: string | null) =>
  decide({ id, approve, note: note || null }).catch(async (e) => {
    if (!(e instanceof ApiError && e.code === 'already_decided')) throw e;
    const there = await findApproval(id).catch(() => null);
    if (!there || there.status === 'pending') throw e;
    const how = joined(codeText('salesA.as_', there.status), there.decision_note);
    throw new ToldError(`${i18n.t('avto.err_already_decided')}: ${how}`);
  });

import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId } from '@/core/paths';
import { type ConsignmentSettlement, type DamageAction, fetchSettlement, type SettlementDetail } from './settlements';

/** The tabs of those who approve settlements. */
export const QUEUE_STATUSES = ['pending_approval', 'posted', 'rejected', 'cancelled'] as const;
export type QueueStatus = (typeof QUEUE_STATUSES)[number];
export type QueueFilter = { expeditorId?: string | null; dateFrom?: string | null; dateTo?: string | null };

const PATH = '/consignment/settlement-approvals';
/** The server wants blanks as %20. */
const filterOf = (q: string, { expeditorId, dateFrom, dateTo }: QueueFilter) =>
  Object.entries({ q: q.trim(), expeditor_id: expeditorId, date_from: dateFrom, date_to: dateTo })
    .filter(([, value]) => value)
    .map(([key, value]) => `${key}=${encodeURIComponent(value as string)}`);
export const fetchSettlementQueue = (status: QueueStatus = 'pending_approval', q = '', filter: QueueFilter = {}) =>
  api<ConsignmentSettlement[]>(`${PATH}?${[`status=${status}`, ...filterOf(q, filter)].join('&')}`);
export const fetchSettlementCounts = (q = '', filter: QueueFilter = {}) =>
  api<Partial<Record<QueueStatus, number>>>(`${PATH}/counts?${filterOf(q, filter).join('&')}`);

/** What the approver decides about damaged and lost goods, where it is not as the expeditor has it. */
export type LineDecision = { id: string; damaged_action?: DamageAction; shrinkage_action?: DamageAction };

type Decision = { id: string; body: { reason?: string; lines?: readonly LineDecision[] } };
/** Whether the settlement tells what was decided: why, and who bears the damage. */
const tells = ({ lines, reject_reason, cancel_reason }: SettlementDetail, { body }: Decision) =>
  (body.reason === undefined || [reject_reason, cancel_reason].includes(body.reason)) &&
  (body.lines ?? []).every(({ id, ...sent }) => {
    const there = lines.find((line) => line.id === id);
    return Object.entries(sent).every(([what, action]) => there?.[what as keyof typeof sent] === action);
  });
const decides = (action: string, status: string) =>
  changesState({
    kind: `consignment_${action}`,
    decides: true,
    of: ({ id }: Decision) => id,
    read: fetchSettlement,
    reached: (there, decision) => there?.status === status && tells(there, decision),
    send: ({ id, body }, signal) =>
      post<SettlementDetail>(`/consignment/settlements/${pathId(id)}/${action}`, body, { signal }),
  });
const [approve, reject, cancel] = [
  decides('approve', 'posted'),
  decides('reject', 'rejected'),
  decides('cancel', 'cancelled'),
];
export const approveSettlement = (id: string, lines: LineDecision[] = []) => approve({ id, body: { lines } });
export const rejectSettlement = (id: string, reason: string) => reject({ id, body: { reason } });
export const cancelSettlement = (id: string, reason: string) => cancel({ id, body: { reason } });

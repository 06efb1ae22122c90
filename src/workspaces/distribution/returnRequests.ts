import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { DepositReturnRequest } from '@/workspaces/field/requests';

export const RETURN_STATUSES = ['pending', 'approved', 'rejected'] as const;
export type ReturnStatus = (typeof RETURN_STATUSES)[number];

const PATH = '/consignment/return-requests';
export const fetchReturnRequests = (status: ReturnStatus, signal?: AbortSignal) =>
  api<DepositReturnRequest[]>(PATH + query({ status }), { signal });

export const fetchReturnRequest = (id: string) => api<DepositReturnRequest>(`${PATH}/${pathId(id)}`);

type Decision = { id: string; action: 'approve' | 'reject'; reason?: string };
const DECIDED = { approve: 'approved', reject: 'rejected' } as const;
/** A second decision is refused by the server, so one that stands already counts only when it is the same. */
const decide = changesState({
  kind: 'deposit_return_decision',
  of: ({ id, action }: Decision) => ({ id, action }),
  read: async ({ id, action }, signal) =>
    (await fetchReturnRequests(DECIDED[action], signal)).some((request) => request.id === id),
  reached: (isThere) => isThere === true,
  send: ({ id, action, reason }, signal) =>
    post<void>(`${PATH}/${pathId(id)}/${action}`, action === 'reject' ? { reason } : {}, { signal }),
});
export const decideReturnRequest = async (id: string, action: Decision['action'], reason?: string) => {
  await decide({ id, action, reason });
};

import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { DepositReturnRequest } from '@/workspaces/field/requests';

export const RETURN_STATUSES = ['pending', 'approved', 'rejected'] as const;
export type ReturnStatus = (typeof RETURN_STATUSES)[number];

const PATH = '/consignment/return-requests';
export const fetchReturnRequests = (status: ReturnStatus, signal?: AbortSignal) =>
  api<DepositReturnRequest[]>(PATH + query({ status }), { signal });

const request = (id: string) => `${PATH}/${pathId(id)}`;
export const fetchReturnRequest = (id: string, signal?: AbortSignal) =>
  api<DepositReturnRequest>(request(id), { signal });

type Decision = { id: string; action: 'approve' | 'reject'; reason?: string };
const DECIDED = { approve: 'approved', reject: 'rejected' } as const;
const decide = changesState({
  kind: 'deposit_return_decision',
  decides: true,
  of: ({ id }: Decision) => id,
  read: fetchReturnRequest,
  reached: (there, { action }) => there?.status === DECIDED[action],
  send: ({ id, action, reason }, signal) =>
    post<void>(`${request(id)}/${action}`, action === 'reject' ? { reason } : {}, { signal }),
});
export const decideReturnRequest = async (id: string, action: Decision['action'], reason?: string) => {
  await decide({ id, action, reason });
};

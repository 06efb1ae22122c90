import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord, sameGoods } from '@/core/booked';
import { pathId, query } from '@/core/paths';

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
  reached: (there, { action, reason }) =>
    there?.status === DECIDED[action] && (action === 'approve' || there.reject_reason === reason),
  send: ({ id, action, reason }, signal) =>
    post<void>(`${request(id)}/${action}`, action === 'reject' ? { reason } : {}, { signal }),
});
export const decideReturnRequest = async (id: string, action: Decision['action'], reason?: string) => {
  await decide({ id, action, reason });
};

export type DepositReturnRequest = {
  id: string;
  doc_no?: string | null;
  status: string;
  customer_id?: string | null;
  customer_name?: string | null;
  store_id: string;
  store_name?: string | null;
  placement_id?: string | null;
  placement_doc_no?: string | null;
  warehouse_id: string;
  warehouse_name?: string | null;
  reason?: string | null;
  lines: { product_id: string; product_name?: string | null; sku?: string | null; qty: Amount }[];
  requested_by_name?: string | null;
  requested_at?: string | null;
  decided_at?: string | null;
  decided_by_name?: string | null;
  reject_reason?: string | null;
  resubmitted_by_id?: string | null;
  resubmitted_by_doc_no?: string | null;
};
export type DepositReturnInput = {
  store_id: string;
  warehouse_id: string;
  placement_id: string | null;
  reason: string;
  lines: { product_id: string; qty: string }[];
  resubmit_of?: string;
};

export const fetchDepositReturnRequests = (customerId: string, signal?: AbortSignal) =>
  api<DepositReturnRequest[]>(`/field/deposit-return-requests${query({ customer_id: customerId })}`, { signal });
export const fetchDepositReturnRequestsAll = () => api<DepositReturnRequest[]>('/field/deposit-return-requests');

export const requestDepositReturn = createsRecord({
  kind: 'deposit_return_request',
  of: (input: { customerId: string; body: DepositReturnInput }) => input.customerId,
  list: fetchDepositReturnRequests,
  same: (request, { body }) =>
    request.store_id === body.store_id &&
    request.warehouse_id === body.warehouse_id &&
    sameGoods(request.lines, body.lines),
  send: ({ customerId, body }, signal) =>
    post<DepositReturnRequest>(`/field/customers/${pathId(customerId)}/deposit-return-requests`, body, { signal }),
});

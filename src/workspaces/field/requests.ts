import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { roundQty } from '@/ui/numbers';
import type { CustomerRequest } from '@/workspaces/customers/requests/requests';

// What an agent asks of the office: new customers, and goods on deposit that go back.

/** Whether the office decides first. Who can't ask takes it that it does. */
const approvalOf = (path: string) =>
  api<{ approval: boolean }>(path).then(
    ({ approval }) => approval,
    () => true,
  );

// ---------------------------------------------------------------- new customers

export type CustomerRequestInput = {
  name: string;
  phone: string;
  contact_person: string | null;
  address: string | null;
  tax_id: string | null;
  note: string | null;
  latitude: string | null;
  longitude: string | null;
  district: string | null;
  /** The rejected request that this one corrects. */
  resubmit_of?: string;
  /** The agent has seen the similar customers: this is another one. */
  confirm_similar?: true;
};

/** The server knows a repeat by the phone number. */
export const createCustomerRequest = (input: CustomerRequestInput, signal?: AbortSignal) =>
  post<CustomerRequest>('/field/customer-requests', input, { signal });
export const fetchCustomerRequestMode = () => approvalOf('/field/customer-requests/mode');
export const fetchMyCustomerRequests = () => api<CustomerRequest[]>('/field/customer-requests');

// ---------------------------------------------------------------- goods on deposit that go back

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

const linesOf = (lines: { product_id: string; qty: Amount }[]) =>
  lines
    .map((line) => `${line.product_id} ${roundQty(Number(line.qty))}`)
    .sort()
    .join();

export const fetchDepositReturnRequests = (customerId: string, signal?: AbortSignal) =>
  api<DepositReturnRequest[]>(`/field/deposit-return-requests${query({ customer_id: customerId })}`, { signal });
export const fetchDepositReturnRequestsAll = () => api<DepositReturnRequest[]>('/field/deposit-return-requests');
export const fetchDepositReturnMode = () => approvalOf('/field/deposit-return-requests/mode');

export const requestDepositReturn = createsRecord({
  kind: 'deposit_return_request',
  of: (input: { customerId: string; body: DepositReturnInput }) => input.customerId,
  list: fetchDepositReturnRequests,
  same: (request, { body }) => request.store_id === body.store_id && linesOf(request.lines) === linesOf(body.lines),
  send: ({ customerId, body }, signal) =>
    post<DepositReturnRequest>(`/field/customers/${pathId(customerId)}/deposit-return-requests`, body, { signal }),
});

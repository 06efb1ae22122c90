import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { fetchCustomerProfile } from './customers';
import type { PaymentTerms } from './records';

export const REQUEST_STATES = ['pending', 'approved', 'rejected'] as const;
export type RequestState = (typeof REQUEST_STATES)[number];

/** A customer that looks like the proposed one, and by what. */
export type Duplicate = {
  id: string;
  name: string | null;
  phone: string | null;
  vat_code: string | null;
  reasons: string[];
};

/** A new customer whom an agent has proposed from the field. */
export type CustomerRequest = {
  id: string;
  doc_no: string | null;
  status: RequestState;
  name: string;
  phone: string | null;
  contact_person: string | null;
  tax_id: string | null;
  address: string | null;
  district: string | null;
  note: string | null;
  latitude: string | number | null;
  longitude: string | number | null;
  /** The customer made from it, once approved. */
  customer_id: string | null;
  customer_name?: string | null;
  requested_by_name: string | null;
  requested_at: string;
  decided_by_name: string | null;
  decided_at: string | null;
  reject_reason: string | null;
  /** The corrected request that has replaced this rejected one. */
  resubmitted_by_id?: string | null;
  resubmitted_by_doc_no?: string | null;
  possible_duplicates: Duplicate[] | null;
};

export const fetchCustomerRequestList = (status: RequestState) =>
  api<CustomerRequest[]>(`/customer-requests${query({ status })}`);
const request = (id: string) => `/customer-requests/${pathId(id)}`;
export const fetchCustomerRequest = (id: string, signal?: AbortSignal) => api<CustomerRequest>(request(id), { signal });

/** The payment terms, and what the office has corrected. */
export type CustomerApproval = { payment_terms: PaymentTerms } & Partial<
  Record<'name' | 'phone' | 'contact_person' | 'address' | 'tax_id' | 'district', string>
>;
type Decision = { id: string; action: 'approve' | 'reject'; body: CustomerApproval | { reason: string } };
const decide = changesState({
  kind: 'customer_request_decision',
  decides: true,
  of: ({ id }: Decision) => id,
  read: async (id, signal) => {
    const there = await fetchCustomerRequest(id, signal);
    const made = there.customer_id ? await fetchCustomerProfile(there.customer_id) : null;
    return { ...there, terms: made?.payment_terms };
  },
  // A colleague may have approved it on other terms.
  reached: (there, { body }) =>
    'reason' in body
      ? there?.status === 'rejected' && there.reject_reason === body.reason
      : there?.status === 'approved' && there.terms === body.payment_terms,
  send: ({ id, action, body }, signal) => post<unknown>(`${request(id)}/${action}`, body, { signal }),
});
export const approveCustomerRequest = (id: string, body: CustomerApproval) => decide({ id, action: 'approve', body });
export const rejectCustomerRequest = (id: string, reason: string) => decide({ id, action: 'reject', body: { reason } });

import { api, post } from '@/core/api';
import { pathId, query } from '@/core/paths';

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
export const rejectCustomerRequest = (id: string, reason: string) =>
  post<void>(`/customer-requests/${pathId(id)}/reject`, { reason });

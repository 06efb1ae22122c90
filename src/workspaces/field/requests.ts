import { api, post } from '@/core/api';
import type { CustomerRequest } from '@/workspaces/customers/requests';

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

export const fetchDepositReturnMode = () => approvalOf('/field/deposit-return-requests/mode');

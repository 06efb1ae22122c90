import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { filledOf, sameFields } from '@/core/sameFields';
import type { Priority, ServiceWorkOrder } from './workOrders';

/** What a caller asks for. Not everybody who calls is a customer yet. */
export type ServiceRequest = {
  id: string;
  req_no: string;
  customer_id: string | null;
  customer_name: string | null;
  contact_name: string | null;
  phone: string | null;
  address: string | null;
  service_type: string | null;
  description: string | null;
  priority: Priority;
  requested_date: string | null;
  /** "new", "assigned", "in_progress", "resolved", "closed" or "cancelled". */
  status: string;
  created_at: string;
  /** Made from it. */
  work_order_id: string | null;
};

export const callerOf = ({ customer_name, contact_name, phone }: ServiceRequest) =>
  customer_name || contact_name || phone || '—';

const PATH = '/service/requests';
/** All there ever were; the server gives no single one. */
export const fetchRequests = (signal?: AbortSignal) => api<ServiceRequest[]>(PATH, { signal });

export type RequestInput = Pick<
  ServiceRequest,
  'customer_id' | 'contact_name' | 'phone' | 'address' | 'service_type' | 'description' | 'priority' | 'requested_date'
>;
export const createRequest = createsRecord({
  kind: 'service_request',
  of: (_: RequestInput) => 'new', // also when the phone number is put right after a lost answer
  list: (_, signal) => fetchRequests(signal),
  same: (there, sent) => sameFields(there, filledOf(sent)),
  name: ({ req_no, customer_name, contact_name }) => `${req_no} · ${customer_name ?? contact_name ?? ''}`,
  send: (body, signal) => post<ServiceRequest>(PATH, body, { signal }),
});

type Called = { id: string; customer_id: string };
const convert = changesState({
  kind: 'service_request_order',
  decides: false,
  of: ({ id }: Called) => id,
  read: async (id, signal) => (await fetchRequests(signal)).find((one) => one.id === id) ?? null,
  reached: (request) => !!request?.work_order_id,
  send: ({ id, customer_id }, signal) =>
    post<ServiceWorkOrder>('/service/work-orders', { customer_id, request_id: id }, { signal }),
});
/** Makes the request's work order and gives its id; the one that is there when a colleague was quicker. */
export async function convertRequest({ id, customer_id }: Called): Promise<string> {
  const made = await convert({ id, customer_id });
  return made && 'req_no' in made ? (made.work_order_id as string) : (made as ServiceWorkOrder).id;
}

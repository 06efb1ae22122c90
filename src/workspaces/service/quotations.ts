import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields, sameRows } from '@/core/sameFields';
import type { PricingMethod, ServiceWorkOrder } from './workOrders';

export const QUOTE_LINE_KINDS = ['service', 'labor', 'material', 'travel', 'other'] as const;
export type QuoteLineKind = (typeof QUOTE_LINE_KINDS)[number];
export type QuoteLine = {
  id?: string;
  kind: QuoteLineKind;
  description: string;
  qty: Amount;
  unit_price: Amount;
  line_total?: Amount | null;
};
export type QuotationRow = {
  id: string;
  quote_no: string;
  customer_name: string | null;
  service_type: string | null;
  created_at: string;
  total: Amount;
  /** "draft", "sent", "approved", "rejected", "converted" or "expired". */
  status: string;
};
export type ServiceQuotation = QuotationRow & {
  customer_id: string;
  /** The request that it answers. */
  request_id: string | null;
  description: string | null;
  pricing_method: PricingMethod;
  valid_until: string | null;
  lines: QuoteLine[];
  travel_fee: Amount;
  discount_amount: Amount;
  tax_amount: Amount;
  /** Made from it. */
  work_order_id: string | null;
};

const PATH = '/service/quotations';
const at = (id: string, act = '') => `${PATH}/${pathId(id)}${act}`;

/** All there ever were, unless a status is given. */
export const fetchQuotations = (status?: string, signal?: AbortSignal) =>
  api<QuotationRow[]>(PATH + query({ status }), { signal });
export const fetchQuotation = (id: string, signal?: AbortSignal) => api<ServiceQuotation>(at(id), { signal });

export type QuotationInput = {
  customer_id: string;
  request_id: string | null;
  service_type: string | null;
  pricing_method: PricingMethod;
  travel_fee: string;
  discount_amount: string;
  tax_amount: string;
  lines: { kind: QuoteLineKind; description: string; qty: string; unit_price: string }[];
};
export const createQuotation = createsRecord({
  kind: 'service_quotation',
  forOne: true,
  of: ({ customer_id }: QuotationInput) => customer_id,
  list: (_, signal) => fetchQuotations(undefined, signal),
  same: async ({ id }, { lines, ...sent }, signal) => {
    const there = await fetchQuotation(id, signal);
    return sameFields(there, sent) && sameRows(there.lines, lines);
  },
  name: ({ quote_no, customer_name }) => `${quote_no} · ${customer_name ?? ''}`,
  send: (body, signal) => post<ServiceQuotation>(PATH, body, { signal }),
});

const step = (status: string, decides: boolean, path: string, body: object) =>
  changesState({
    kind: `service_quotation_${status}`,
    decides,
    of: (id: string) => id,
    read: fetchQuotation,
    reached: (there) => there?.status === status,
    send: (id, signal) => post<unknown>(at(id, path), body, { signal }),
  });
const STEPS = {
  send: step('sent', false, '/status', { action: 'send' }),
  reject: step('rejected', true, '/status', { action: 'reject' }),
};
export const quotationStatus = (id: string, action: keyof typeof STEPS) => STEPS[action](id);
export const approveQuotation = step('approved', true, '/approve', { approval_method: null });

const convert = changesState({
  kind: 'service_quotation_order',
  decides: false,
  of: (id: string) => id,
  read: fetchQuotation,
  reached: (there) => !!there?.work_order_id,
  send: (id, signal) => post<ServiceWorkOrder>(at(id, '/convert'), {}, { signal }),
});
/** Makes the quotation's work order and gives its id; the one that is there when a colleague was quicker. */
export async function convertQuotation(id: string): Promise<string> {
  const made = await convert(id);
  return made && 'quote_no' in made ? (made.work_order_id as string) : (made as ServiceWorkOrder).id;
}

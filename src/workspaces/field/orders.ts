import type { Amount } from '@/core/amount';
import { api, del, type PageResult, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { businessToday } from '@/ui/days';
import { roundQty } from '@/ui/numbers';

export type SalesOrderLine = {
  id: string;
  product_id: string;
  product_name?: string | null;
  unit?: string | null;
  qty: Amount;
  unit_price: Amount;
  line_total?: Amount | null;
  discount_amount?: Amount | null;
  description?: string | null;
  lot_no?: string | null;
  is_gift?: boolean | null;
  gift_reason_id?: string | null;
};

/** A sales order. A list leaves out its lines. */
export type SalesOrder = {
  id: string;
  doc_no?: string | null;
  status: string;
  /** The step that people are told; without it the status is shown. */
  display_status?: string | null;
  /** "expeditor" for what was made in the field. */
  source?: string | null;
  expeditor_type?: 'pre_order' | 'van_sale' | null;
  customer_id: string;
  customer_name?: string | null;
  /** The warehouse that the goods leave from. */
  location_id?: string | null;
  payment_terms?: string | null;
  due_date?: string | null;
  currency_code?: string | null;
  fx_rate?: Amount | null;
  /** The rate was typed by hand. */
  fx_manual?: boolean | null;
  /** A day or an instant. */
  entry_date: string;
  delivery_date?: string | null;
  notes?: string | null;
  total: Amount;
  /** How often it was changed; an edit tells on which state it was made. */
  version?: number | null;
  created_at?: string;
  created_by?: string | null;
  /** The agent to whom the warehouse has given the goods. */
  handover_expeditor_id?: string | null;
  /** False: sending the draft confirms it at once. */
  approval_required?: boolean | null;
  steps?: string[] | null;
  /** Below 0 the order has left its normal course. */
  step_index?: number | null;
  step_times?: Record<string, string> | null;
  not_delivered?: { at: string; reason: string } | null;
  reject_reason?: string | null;
  /** The corrected order that has replaced this rejected one. */
  resubmitted_by_id?: string | null;
  resubmitted_by_doc_no?: string | null;
  contact_person?: string | null;
  customer_po_no?: string | null;
  salesperson_id?: string | null;
  channel_id?: string | null;
  delivery_method?: string | null;
  order_channel?: string | null;
  lines?: SalesOrderLine[];
};

/** When the orders of agents need the office's approval. */
export type OrderFlowSettings = {
  approval_expeditor?: boolean;
  approver_own_skip?: boolean;
  auto_approve_max?: Amount | null;
};

export type FieldOrderBody = {
  customer_id: string;
  location_id: string;
  payment_terms: string;
  expeditor_type: 'pre_order' | 'van_sale';
  entry_date: string;
  lines: { product_id: string; qty: string; unit_price: string }[];
  notes?: string | null;
  delivery_date?: string | null;
  save_as_draft?: boolean;
  /** The rejected order that this one corrects. */
  resubmit_of?: string;
};
export type Position = { latitude: string; longitude: string };

/** Money taken with the delivery of an order. */
export type DeliveryPayment = {
  amount: string;
  method: 'cash' | 'card' | 'transfer';
  signature_png: string | null;
  signer_name: string | null;
  unsigned_reason: string | null;
  client_ref: string;
  cash_location_id?: string;
};
export type Delivered = { order: SalesOrder; payment_id?: string | null; payment_status?: string | null };

export const orderPath = (id: string) => `/sales-orders/${pathId(id)}`;

type Asked = { mine?: boolean; customerId?: string; limit?: number; offset?: number };

export const fetchFieldOrders = ({ mine, customerId, limit = 50, offset = 0 }: Asked, signal?: AbortSignal) =>
  api<PageResult<SalesOrder> & { total: number }>(
    `/sales-orders${query({ source: mine ? 'expeditor' : null, customer_id: customerId, limit, offset })}`,
    { signal },
  );

export const fetchSalesOrder = (id: string, signal?: AbortSignal) =>
  api<SalesOrder & { lines: SalesOrderLine[] }>(orderPath(id), { signal });

export const fetchOrderFlowSettings = () => api<OrderFlowSettings>('/sales-orders/flow-settings');

/** What was ordered, without regard to the order of the lines; gifts are the company's own addition. */
const goodsOf = (lines: { product_id: string; qty: Amount; is_gift?: boolean | null }[]) =>
  lines
    .filter((line) => !line.is_gift)
    .map((line) => `${line.product_id} ${roundQty(Number(line.qty))}`)
    .sort()
    .join();

const NEWEST = 10;
const newestOf = async (customerId: string, signal: AbortSignal): Promise<SalesOrder[]> =>
  (await fetchFieldOrders({ customerId, limit: NEWEST }, signal)).items;

/** A pre-order, or a sale from the car. */
export const createFieldOrder = createsRecord({
  kind: 'field_order',
  of: (input: FieldOrderBody) => input.customer_id,
  list: newestOf,
  by: (order) => order.created_by,
  same: async (order, input, signal) =>
    (order.expeditor_type ?? input.expeditor_type) === input.expeditor_type &&
    goodsOf((await fetchSalesOrder(order.id, signal)).lines) === goodsOf(input.lines),
  // The position is no part of what was ordered: it may come between two tries.
  send: (input, signal, position: Position | null | undefined) =>
    post<SalesOrder>('/sales-orders', { ...input, ...position }, { signal }),
});

/** Sends a draft to the office, or confirms it where no approval is needed. */
export const sendDraftOrder = changesState({
  kind: 'field_order_send',
  of: (id: string) => id,
  read: fetchSalesOrder,
  reached: (order) => order !== null && order.status !== 'draft',
  send: (id, signal) => post<SalesOrder>(`${orderPath(id)}/confirm`, undefined, { signal }),
});

export const deleteDraftOrder = changesState({
  kind: 'field_order_delete',
  of: (id: string) => id,
  read: fetchSalesOrder,
  reached: (order) => order === null || order.status === 'cancelled',
  send: (id, signal) => del<void>(orderPath(id), undefined, { signal }),
});

/** The payment carries its own reference; after a lost answer the order tells whether it has been delivered. */
export const deliverOrder = (id: string, payment?: DeliveryPayment, signal?: AbortSignal) =>
  post<Delivered>(`${orderPath(id)}/deliver`, payment ? { payment } : {}, { signal });

type NotDelivered = { id: string; reason: string; action: 'tomorrow' | 'cancel' };
export const orderNotDelivered = changesState({
  kind: 'field_order_not_delivered',
  of: (input: NotDelivered) => input.id,
  read: fetchSalesOrder,
  reached: (order, { reason, action }) =>
    action === 'cancel'
      ? order?.status === 'cancelled'
      : order?.not_delivered?.reason === reason && (order.delivery_date ?? '') > businessToday(),
  send: ({ id, reason, action }, signal) =>
    post<SalesOrder>(`${orderPath(id)}/not-delivered`, { reason, action }, { signal }),
});

import type { Amount } from '@/core/amount';
import { api, type PageResult, post } from '@/core/api';
import { changesState, createsRecord, sameGoods, savesRecord } from '@/core/booked';
import { query } from '@/core/paths';
import { useAuthStore } from '@/core/session';
import { randomUUID } from '@/platform/device';
import { businessToday } from '@/ui/days';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import { afterEdit, fetchSalesOrder, orderPath, sendDraftOrder } from '@/workspaces/sales/orders';
import { canEditOrder } from './order/rules';
import { updateSalesOrder } from './orderEdit';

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

type Asked = { mine?: boolean; customerId?: string; limit?: number; offset?: number };

export const fetchFieldOrders = ({ mine, customerId, limit = 50, offset = 0 }: Asked, signal?: AbortSignal) =>
  api<PageResult<SalesOrder> & { total: number }>(
    `/sales-orders${query({ source: mine ? 'expeditor' : null, customer_id: customerId, limit, offset })}`,
    { signal },
  );

export const fetchOrderFlowSettings = () => api<OrderFlowSettings>('/sales-orders/flow-settings');

/** What was ordered: gifts are the company's own addition. */
const goodsOf = (order: SalesOrder) => order.lines?.filter((line) => !line.is_gift);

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
    sameGoods(goodsOf(await fetchSalesOrder(order.id, signal)), input.lines),
  // The position is no part of what was ordered: it may come between two tries.
  send: (input, signal, position: Position | null | undefined) =>
    post<SalesOrder>('/sales-orders', { ...input, ...position }, { signal }),
});

type NewOrder = { body: FieldOrderBody; position: Position | null | undefined };
const saveNew = savesRecord(
  ({ body, position }: NewOrder) => createFieldOrder(body, position),
  async (id, { body }): Promise<SalesOrder> => {
    const { location_id, payment_terms, notes = null, delivery_date = null, entry_date, lines } = body;
    const change = { location_id, payment_terms, notes, delivery_date, entry_date, lines };
    const order = await updateSalesOrder(await fetchSalesOrder(id), change, randomUUID());
    return order.status === 'draft' && !body.save_as_draft ? ((await sendDraftOrder(id)) ?? order) : order;
  },
  (found) => canEditOrder(found as SalesOrder, useAuthStore.getState().claims),
);
/** Corrected after a lost answer a pre-order stays one order. */
export const createPreOrder = (body: FieldOrderBody, position: NewOrder['position']) =>
  saveNew(null, { body, position });

/** The payment carries its own reference; after a lost answer the order tells whether it has been delivered. */
export const deliverOrder = (id: string, payment?: DeliveryPayment, signal?: AbortSignal) =>
  post<Delivered>(`${orderPath(id)}/deliver`, payment ? { payment } : {}, { signal });

type NotDelivered = { id: string; reason: string; action: 'tomorrow' | 'cancel' };
const notDelivered = changesState({
  kind: 'field_order_not_delivered',
  decides: false,
  of: (input: NotDelivered) => input.id,
  read: fetchSalesOrder,
  reached: (order, { reason, action }) =>
    action === 'cancel'
      ? order?.status === 'cancelled'
      : order?.not_delivered?.reason === reason && (order.delivery_date ?? '') > businessToday(),
  send: ({ id, reason, action }, signal) =>
    post<SalesOrder>(`${orderPath(id)}/not-delivered`, { reason, action }, { signal }),
});
export async function orderNotDelivered(input: NotDelivered) {
  await afterEdit(input.id);
  return notDelivered(input);
}

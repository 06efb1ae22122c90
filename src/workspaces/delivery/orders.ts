import type { Amount } from '@/core/amount';
import { api, patch, post } from '@/core/api';
import { changesState, createsRecord, sameGoods, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { joined } from '@/ui/format';
import { type DeliveryOrder, type DeliveryStatus, isPaidWith } from '@/workspaces/courier/calls';

export const SOURCES = ['whatsapp', 'instagram', 'facebook', 'phone', 'other'] as const;
export type Source = (typeof SOURCES)[number];
export const SLOTS = [
  '10:00–12:00',
  '12:00–14:00',
  '14:00–16:00',
  '16:00–18:00',
  '18:00–20:00',
  '20:00–22:00',
] as const;

/** A delivery as the office reads it. */
export type OfficeOrder = DeliveryOrder & {
  source: Source;
  customer_id: string | null;
  courier_id: string | null;
  courier_name: string | null;
  /** Where the customer follows the delivery, on the company's site. */
  tracking_path: string | null;
  /** The goods have left the stock. */
  stock_out: boolean;
  correctable: boolean;
  /** The oldest first. */
  log: {
    at: string;
    from: DeliveryStatus | null;
    to: DeliveryStatus;
    note: string | null;
    courier_name: string | null;
  }[];
};

export type DeliveryOrderInput = {
  customer_id: string;
  customer_name: string;
  customer_phone: string;
  address: string;
  flat: string | null;
  floor: string | null;
  entrance: string | null;
  note: string | null;
  time_window: string | null;
  urgent: boolean;
  source: Source;
  delivery_fee: string | null;
  payment_type: 'cash' | 'card' | 'prepaid';
  /** Only a new order chooses its courier here. */
  courier_id?: string | null;
  lat: string | null;
  lng: string | null;
  lines: { product_id: string; qty: string; unit_price: string; serial_no: string | null }[];
};
export type DeliveryProduct = {
  id: string;
  name: string;
  barcode: string | null;
  sale_price: Amount;
  /** In the company's own warehouse, at a wholesaler, at a wholesaler whose list needs a look, or nowhere. */
  availability: 'anbar' | 'topdan' | 'check' | 'none';
  anbar_qty: Amount;
  topdan: { qty: Amount; date_label: string; stale: boolean }[];
};
export type CustomerDeliveryDefaults = {
  name: string;
  phone: string | null;
  customer_no: string | null;
  address: string | null;
  flat: string | null;
  floor: string | null;
  entrance: string | null;
  lat: Amount | null;
  lng: Amount | null;
};

const PATH = '/delivery/orders';
const one = (id: string) => `${PATH}/${pathId(id)}`;

/** No statuses: all of them; no day: every day. */
export const fetchOrders = (
  statuses: readonly DeliveryStatus[] | null,
  day: string,
  text: string,
  signal?: AbortSignal,
) => api<OfficeOrder[]>(PATH + query({ status: statuses ?? [], date: day, q: text.trim() }), { signal });
export const fetchOrder = (id: string, signal?: AbortSignal) => api<OfficeOrder>(one(id), { signal });

const create = createsRecord({
  kind: 'delivery_order',
  forOne: true,
  of: ({ customer_id: id, customer_phone, customer_name }: DeliveryOrderInput) => ({
    id,
    named: customer_phone || customer_name,
  }),
  list: async ({ id, named }, signal) =>
    (await fetchOrders(null, '', named, signal)).filter((order) => order.customer_id === id),
  same: (order, input) =>
    order.address === input.address && order.payment_type === input.payment_type && sameGoods(order.lines, input.lines),
  name: ({ doc_no, customer_name }) => joined(doc_no, customer_name),
  send: (input, signal) => post<OfficeOrder>(PATH, input, { signal }),
});
/** Sent again it says the same, so a lost answer does no harm. */
export const patchOrder = (id: string, changes: Partial<DeliveryOrderInput>) => patch<OfficeOrder>(one(id), changes);

const assign = changesState({
  kind: 'delivery_assign',
  decides: true,
  of: ({ order }: { order: string; courier_id: string | null }) => order,
  read: fetchOrder,
  reached: (order, { courier_id }) => order?.courier_id === courier_id,
  send: ({ order, courier_id }, signal) => post<OfficeOrder>(`${one(order)}/assign`, { courier_id }, { signal }),
});
/** Null takes the order from its courier. */
export const assignOrder = (order: string, courier_id: string | null) => assign({ order, courier_id });

/** The goods and the payment of an order can change until it leaves, unless they are those of a sales order. */
export const isEditable = ({ status, sales_order_id }: OfficeOrder) =>
  (status === 'new' || status === 'picking') && !sales_order_id;

const saveNew = savesRecord(
  create,
  async (id, { courier_id = null, delivery_fee, ...changes }): Promise<OfficeOrder> => {
    // Without a fee of its own the new order has got the usual one, and keeps that.
    const order = await patchOrder(id, delivery_fee === null ? changes : { ...changes, delivery_fee });
    return order.courier_id === courier_id ? order : ((await assignOrder(id, courier_id)) ?? order);
  },
  (found) => isEditable(found as OfficeOrder),
);
/** Corrected after a lost answer it stays one order. */
export const createOrder = (order: DeliveryOrderInput) => saveNew(null, order);

export type StatusChange = {
  status: DeliveryStatus;
  payment?: 'cash' | 'card';
  reason?: string;
  /** The goods go although the warehouse is short of them. */
  force_short?: true;
};
const changeStatus = changesState({
  kind: 'delivery_status',
  decides: true,
  of: ({ id }: { id: string; body: StatusChange }) => id,
  read: fetchOrder,
  reached: (order, { body: { status, payment, reason } }) =>
    order?.status === status &&
    (status !== 'delivered' || isPaidWith(order, payment)) &&
    (!reason || reason === (status === 'returned' ? order.return_reason : order.cancel_reason)),
  send: ({ id, body }, signal) => post<OfficeOrder>(`${one(id)}/status`, body, { signal }),
});
export const setOrderStatus = (id: string, body: StatusChange) => changeStatus({ id, body });

export const restockOrder = changesState({
  kind: 'delivery_restock',
  decides: false,
  of: (id: string) => id,
  read: fetchOrder,
  reached: (order) => !!order?.restocked_at,
  send: (id, signal) => post<OfficeOrder>(`${one(id)}/restock`, {}, { signal }),
});

export type Correction =
  { action: 'payment'; payment: 'cash' | 'card'; reason: string } | { action: 'reverse'; reason: string };
const correct = changesState({
  kind: 'delivery_correction',
  decides: true,
  of: ({ id }: { id: string; body: Correction }) => id,
  read: fetchOrder,
  reached: (order, { body }) =>
    body.action === 'payment' ? order?.paid_with === body.payment : order !== null && order.status !== 'delivered',
  send: ({ id, body }, signal) => post<OfficeOrder>(`${one(id)}/correct`, body, { signal }),
});
export const correctOrder = (id: string, body: Correction) => correct({ id, body });

export const searchProducts = (text: string, signal?: AbortSignal) =>
  api<DeliveryProduct[]>(`/delivery/products/search?q=${encodeURIComponent(text.trim())}`, { signal });
export const fetchCustomerDefaults = (customer: string, signal?: AbortSignal) =>
  api<CustomerDeliveryDefaults>(`/delivery/customers/${pathId(customer)}/defaults`, { signal });

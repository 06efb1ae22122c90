import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId } from '@/core/paths';

export type HandedPayment = {
  id: string;
  /** "request" while it goes through approval; else a booked payment of the customer. */
  kind: string;
  doc_no?: string | null;
  amount: Amount;
  method: string;
  status: string;
};

/** An order that the warehouse has given to the agent for its customer. */
export type HandedOrder = {
  id: string;
  status: string;
  doc_no?: string | null;
  customer_name?: string | null;
  customer_phone?: string | null;
  warehouse_name?: string | null;
  delivery_address?: string | null;
  total: Amount;
  lines: { product_id: string; product_name?: string | null; qty: Amount; unit?: string | null }[];
  /** An order with this list, even an empty one, can be delivered from the phone. */
  steps?: { action: string; by_name?: string | null; at: string }[] | null;
  handed_by_name?: string | null;
  handed_at?: string | null;
  received_at?: string | null;
  completed_at?: string | null;
  payment?: HandedPayment | null;
};

export type HandedDelivery = {
  paid_amount: string;
  method: string;
  signature_png: string | null;
  signer_name: string | null;
  unsigned_reason: string | null;
  note: string | null;
  cash_location_id?: string;
};

/** For so many days a delivered order stays in the list. */
export const HANDED_DONE_DAYS = 7;

export const fetchHandedOrders = (signal?: AbortSignal) =>
  api<HandedOrder[]>(`/field/orders?done_days=${HANDED_DONE_DAYS}`, { signal });

export const findHandedOrder = async (id: string, signal?: AbortSignal) =>
  (await fetchHandedOrders(signal)).find((order) => order.id === id) ?? null;

/** The agent has taken the goods out of the warehouse. */
export const markOrderReceived = changesState({
  kind: 'handed_order_received',
  decides: false,
  of: (id: string) => id,
  read: findHandedOrder,
  reached: (order) => ['expeditor_received', 'completed'].includes(order?.status ?? ''),
  send: (id, signal) => post<HandedOrder>(`/field/orders/${pathId(id)}/received`, {}, { signal }),
});

/** The goods, and the money for them, have changed hands. */
export const deliverHandedOrder = changesState({
  kind: 'handed_order_delivered',
  decides: false, // the closed order tells what was paid, and the agent what he has taken
  of: (input: { id: string; delivery: HandedDelivery }) => input.id,
  read: findHandedOrder,
  reached: (order) => order?.status === 'completed',
  send: ({ id, delivery }, signal) =>
    post<HandedOrder>(
      `/field/orders/${pathId(id)}/deliver`,
      { ...delivery, taken_at: new Date().toISOString() },
      { signal },
    ),
});

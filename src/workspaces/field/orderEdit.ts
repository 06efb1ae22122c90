import type { Amount } from '@/core/amount';
import { put } from '@/core/api';
import { enqueueJob, type Kept, type OutboxJob, orderEditJob, replaceJob } from '@/core/outbox';
import { joined } from '@/ui/format';
import type { SalesOrder, SalesOrderLine } from '@/workspaces/sales/orderRecord';
import { orderPath } from '@/workspaces/sales/orders';

/** What the agent has changed on an order; one line for each product that stays in it. */
export type OrderEdit = {
  location_id: string;
  payment_terms: string;
  notes: string | null;
  delivery_date: string | null;
  /** Null: the date of the document was left alone. */
  entry_date: string | null;
  lines: { product_id: string; qty: string; unit_price: string }[];
};

type SentLine = {
  product_id: string;
  qty: Amount;
  unit_price: Amount;
  discount_amount?: Amount;
  description?: string | null;
  lot_no?: string | null;
  is_gift?: boolean;
  gift_reason_id?: string | null;
};

/** What the phone does not show and the order must not lose. */
const keptOf = (line: SentLine | SalesOrderLine) => ({
  discount_amount: line.discount_amount || '0',
  description: line.description ?? null,
  lot_no: line.lot_no ?? null,
  is_gift: Boolean(line.is_gift),
  gift_reason_id: line.gift_reason_id ?? null,
});

/** The whole order as the server takes it back: what was changed, and the rest as it was loaded. */
export function orderEditBody(order: SalesOrder, edit: OrderEdit, clientRef: string) {
  const first = new Map<string, SalesOrderLine>();
  const untouched: SalesOrderLine[] = []; // gifts, and further lines of a product
  for (const line of order.lines ?? []) {
    if (line.is_gift || first.has(line.product_id)) untouched.push(line);
    else first.set(line.product_id, line);
  }
  const lines: SentLine[] = [
    ...edit.lines.map((line) => {
      const before = first.get(line.product_id);
      return before ? { ...line, ...keptOf(before) } : line;
    }),
    ...untouched.map((line) => ({
      product_id: line.product_id,
      qty: line.qty,
      unit_price: line.unit_price,
      ...keptOf(line),
    })),
  ];
  return {
    customer_id: order.customer_id,
    location_id: edit.location_id,
    entry_date: edit.entry_date || order.entry_date,
    payment_terms: edit.payment_terms,
    currency_code: order.currency_code,
    ...(order.fx_manual && order.fx_rate ? { fx_rate: order.fx_rate } : null),
    due_date: edit.payment_terms === order.payment_terms ? order.due_date : null,
    contact_person: order.contact_person,
    customer_po_no: order.customer_po_no,
    salesperson_id: order.salesperson_id,
    channel_id: order.channel_id ?? null,
    notes: edit.notes,
    delivery_method: order.delivery_method ?? null,
    delivery_date: edit.delivery_date,
    order_channel: order.order_channel ?? null,
    lines,
    client_ref: clientRef,
    client_at: new Date().toISOString(),
    base_version: order.version ?? null,
  };
}

/** The same change, tried again, carries the same reference: the server takes it once. */
export const updateSalesOrder = (order: SalesOrder, edit: OrderEdit, clientRef: string, signal?: AbortSignal) =>
  put<SalesOrder>(orderPath(order.id), orderEditBody(order, edit, clientRef), { signal });

/** Keeps the change on the phone until there is a connection. It takes the place of an earlier one of the same order. */
export async function queueOrderEdit(order: SalesOrder, edit: OrderEdit, clientRef: string) {
  const kept: Kept = { about: joined(order.doc_no, order.customer_name) };
  const payload = { ...orderEditBody(order, edit, clientRef), order_id: order.id, kept };
  const earlier = await orderEditJob(order.id);
  if (earlier) await replaceJob(earlier.id, clientRef, 'order_edit', payload);
  else await enqueueJob(clientRef, 'order_edit', payload);
}

type Queued = ReturnType<typeof orderEditBody>;

/** The order with the change that waits on this phone laid over it. A refused change comes along, but changes nothing. */
export async function withQueuedEdit(order: SalesOrder): Promise<{ order: SalesOrder; queued: OutboxJob | null }> {
  const queued = await orderEditJob(order.id);
  if (queued?.status !== 'pending') return { order, queued };
  const edit = JSON.parse(queued.payload) as Queued;
  const known = new Map(order.lines?.map((line) => [line.product_id, line]));
  const lines = edit.lines.map((line, i) => ({
    id: `queued-${i}`,
    product_id: line.product_id,
    product_name: known.get(line.product_id)?.product_name ?? null,
    unit: known.get(line.product_id)?.unit ?? null,
    qty: line.qty,
    unit_price: line.unit_price,
    ...keptOf(line),
  }));
  const { location_id, payment_terms, notes, delivery_date } = edit;
  const due_date = edit.due_date ?? null;
  const entry_date = edit.entry_date || order.entry_date;
  return {
    order: { ...order, location_id, payment_terms, notes, delivery_date, due_date, entry_date, lines },
    queued,
  };
}

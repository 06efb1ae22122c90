import type { Amount } from '@/core/amount';
import { api, del, isRefusal, keptAnswer, type PageResult, post, put } from '@/core/api';
import { changesState } from '@/core/booked';
import { keepsFiles } from '@/core/documentFiles';
import { dropJob, orderEditJob } from '@/core/outbox';
import { pathId, query } from '@/core/paths';
import { lookNow, ToldError } from '@/core/sendOnce';
import { drainOutbox } from '@/core/sync';
import { refreshSyncCounts } from '@/core/syncStore';
import { i18n } from '@/i18n/i18n';
import { numberOf, roundMoney, sumMoney } from '@/ui/numbers';
import type { Sale } from '@/workspaces/pos/till';
import type { DeliveryMethod, OrderStatus, SalesOrder, SalesOrderLine } from './orderRecord';
import { fetchSaleDetail } from './sales';

export const orderPath = (id: string) => `/sales-orders/${pathId(id)}`;

// ---------------------------------------------------------------- lists

export type SalesOrderFilter = {
  q?: string;
  source?: 'all' | 'portal' | 'expeditor';
  status_filter?: string;
  delivery_method?: DeliveryMethod | 'van_sale' | 'pre_order' | '';
  expeditor_id?: string;
  deliverer_id?: string;
  date_from?: string;
  date_to?: string;
};
const asked = ({
  status_filter,
  delivery_method,
  expeditor_id,
  deliverer_id,
  date_from,
  date_to,
}: SalesOrderFilter) => ({
  status_filter,
  delivery_method,
  expeditor_id,
  deliverer_id,
  date_from,
  date_to,
});

export const listOrders = (filter: SalesOrderFilter, offset: number, limit = 30, signal?: AbortSignal) => {
  const source = filter.source === 'all' ? null : filter.source;
  const values = { limit, offset, ...asked(filter), source, q: filter.q?.trim() };
  return api<PageResult<SalesOrder>>(`/sales-orders${query(values)}`, { signal });
};

/** How many orders a filter finds, whatever source it names. */
export type OrderCounts = { all: number; portal: number; portal_new: number; expeditor: number };
export const fetchOrderCounts = (filter: SalesOrderFilter, signal?: AbortSignal) =>
  api<OrderCounts>(`/sales-orders/counts${query({ ...asked(filter), q: filter.q?.trim() })}`, { signal });

/** Who can be given the goods of an order; an agent can be `assigned` to its customer. */
export type HandoverCandidate = { id: string; name: string; assigned?: boolean };
export const fetchHandoverExpeditors = (customerId?: string) =>
  api<HandoverCandidate[]>(`/sales-orders/handover-expeditors${query({ customer_id: customerId })}`);
export const fetchHandoverCouriers = () => api<HandoverCandidate[]>('/sales-orders/handover-couriers');

// ---------------------------------------------------------------- one order

type WholeOrder = SalesOrder & { lines: SalesOrderLine[] };
export const fetchSalesOrder = (id: string, signal?: AbortSignal) => api<WholeOrder>(orderPath(id), { signal });
export const keptSalesOrder = (id: string) => keptAnswer<WholeOrder>(orderPath(id));

export type OrderStatusLogEntry = {
  at: string;
  action: string;
  from_status?: string | null;
  to_status: string;
  reason?: string | null;
  /** None for what the system did by itself. */
  actor_name?: string | null;
};
/** The oldest first. */
export const fetchStatusLog = (id: string, signal?: AbortSignal) =>
  api<OrderStatusLogEntry[]>(`${orderPath(id)}/status-log`, { signal });

export type OrderStockCheck = {
  /** The company sells what it does not have. */
  allow_negative: boolean;
  shortages?: { product_id: string; product?: string | null; on_hand: Amount; qty: Amount; short: Amount }[] | null;
};
export const fetchStockCheck = (id: string, signal?: AbortSignal) =>
  api<OrderStockCheck>(`/costing${orderPath(id)}/stock-check`, { signal });

/** Where the money for an order can go: cash desks, and accounts (kind "bank"). */
export type OrderPayDesks = {
  desks: { id: string; name: string; kind: string; shop_name?: string | null }[];
  /** The desk of the order's warehouse. */
  default_id: string | null;
};
export const fetchPayDesks = (id: string, signal?: AbortSignal) =>
  api<OrderPayDesks>(`${orderPath(id)}/pay-desks`, { signal });

export const orderPdfPath = (id: string, qaime = false) => `${orderPath(id)}/pdf${qaime ? '?qaime=1' : ''}`;

/** The office has opened an order of the portal. It may be said twice. */
export const markOrderSeen = (id: string) => post<void>(`${orderPath(id)}/seen`);

// ---------------------------------------------------------------- what is done with an order

/*
 * Each of these gives the order as it then is, or null when the server answers without it. After a lost answer the order is
 * read again: has it arrived where the action takes it, with what was sent, the action has succeeded. So it has when the
 * server refuses because a colleague was quicker, but for what somebody decides.
 */

const WAY: string[] = [
  'draft',
  'submitted',
  'accepted',
  'awaiting_customer',
  'confirmed',
  'preparing',
  'ready',
  'handed_to_expeditor',
  'expeditor_received',
  'completed',
] satisfies OrderStatus[];
/** Whether an order has come to a status, or past it. */
const cameTo = (status: OrderStatus) => (order: SalesOrder) => WAY.indexOf(order.status) >= WAY.indexOf(status);

/** A change of the order that waits on this phone goes first. Then its user looks at the order again. */
export async function afterEdit(id: string) {
  const waits = async () => (await orderEditJob(id))?.status === 'pending';
  if (!(await waits())) return;
  await drainOutbox();
  throw new ToldError(i18n.t((await waits()) ? 'mobile.field.order_queued' : 'mobile.common.changed'));
}

/** Takes the change of an order off this phone, whether it waits or was refused. */
export async function dropOrderEdit(id: string) {
  const waiting = await orderEditJob(id);
  if (!waiting) return;
  await dropJob(waiting.id);
  await refreshSyncCounts();
}

type Sent = { id: string; body?: object };
type Way<I> = {
  reached: (order: SalesOrder, input: I) => boolean;
  /** As of `changesState`. */
  decides: boolean;
  call?: typeof post;
};
function moves<I extends Sent>(step: string, { reached, decides, call = post }: Way<I>) {
  const move = changesState({
    kind: `order_${step}`,
    decides,
    of: (input: I) => input.id,
    read: (id, signal): Promise<SalesOrder> => fetchSalesOrder(id, signal),
    reached: (order, input) => order !== null && reached(order, input),
    send: ({ id, body }, signal) => call<SalesOrder | null>(`${orderPath(id)}/${step}`, body, { signal }),
  });
  return async (input: I) => {
    await afterEdit(input.id);
    return move(input);
  };
}

const confirm = moves('confirm', { decides: true, reached: cameTo('submitted') });
/** Sends a draft for approval, or confirms it where none is needed. */
export const sendDraftOrder = (id: string) => confirm({ id });
const accept = moves('accept', { decides: true, reached: cameTo('accepted') });
export const acceptOrder = (id: string) => accept({ id });

/** Quantities by line, as decimal texts. */
export type LineQty = { line_id: string; qty: string };
const hasQuantities = ({ lines }: SalesOrder, sent: readonly LineQty[]) => {
  const there = new Map(lines?.map((line) => [line.id, numberOf(line.qty)]));
  return sent.every(({ line_id, qty }) => (there.get(line_id) ?? 0) === numberOf(qty));
};

const approve = moves('approve', {
  decides: true,
  reached: (order, { body }: { id: string; body: { lines?: readonly LineQty[] } }) =>
    cameTo('confirmed')(order) && hasQuantities(order, body.lines ?? []),
});
/** With `lines` where a quantity was lowered: all of them. */
export const approveOrder = (id: string, lines?: readonly LineQty[]) => approve({ id, body: lines ? { lines } : {} });

const reject = moves('reject', {
  decides: true,
  reached: ({ status, reject_reason }, { body }: { id: string; body: { reason: string } }) =>
    status === 'rejected' && reject_reason === body.reason,
});
export const rejectOrder = (id: string, reason: string) => reject({ id, body: { reason } });
const cancel = moves('cancel', { decides: false, reached: (order) => order.status === 'cancelled' });
export const cancelOrder = (id: string) => cancel({ id });

type Step = { id: string; body: { to: 'preparing' | 'ready' } };
const advance = moves('advance', { decides: false, reached: (order, { body }: Step) => cameTo(body.to)(order) });
export const advanceOrder = (id: string, to: Step['body']['to']) => advance({ id, body: { to } });

/** What the customer is asked to accept. A colleague's proposal, of other quantities, is another one. */
const propose = moves('propose-change', {
  decides: true,
  reached: (order, { body }: { id: string; body: { lines: LineQty[]; note: string } }) =>
    order.status === 'awaiting_customer' && (order.change_note ?? '') === body.note && hasQuantities(order, body.lines),
});
export const proposeChange = (id: string, lines: LineQty[], note: string) => propose({ id, body: { lines, note } });

const handover = moves('handover', {
  decides: true,
  reached: (order, { body }: { id: string; body: { expeditor_id: string } }) =>
    cameTo('handed_to_expeditor')(order) && order.handover_expeditor_id === body.expeditor_id,
});
export const handoverOrder = (id: string, expeditorId: string) => handover({ id, body: { expeditor_id: expeditorId } });

const reset = moves('handover-reset', {
  decides: true,
  reached: (order, { body }: { id: string; body: { reason: string } }) =>
    order.status === 'confirmed' && order.handover_reset_reason === body.reason,
});
export const resetHandover = (id: string, reason: string) => reset({ id, body: { reason } });

/** The deliveries that are under way. */
export const COURIER_ACTIVE = ['new', 'picking', 'on_the_way'];
/** Without a courier the dispatcher chooses one. */
export type CourierBody = { courier_id: string | null; address: string | null; time_window: string | null };
const courier = moves('courier', {
  decides: true,
  reached: ({ courier_delivery: there }, { body, name }: { id: string; body: CourierBody; name: string | null }) =>
    COURIER_ACTIVE.includes(there?.status ?? '') &&
    (body.courier_id === null || there?.courier_name === name) &&
    there?.address === body.address &&
    (there?.time_window ?? null) === body.time_window,
});
/** The courier's `name` only serves to find out after a lost answer who has the order. */
export const sendToCourier = (id: string, body: CourierBody, name: string | null) => courier({ id, body, name });

const deliver = moves('delivery', {
  decides: false,
  reached: (order, { body }: { id: string; body: { delivery_method: DeliveryMethod } }) =>
    order.delivery_method === body.delivery_method,
  call: put,
});
export const setDeliveryMethod = (id: string, method: DeliveryMethod) =>
  deliver({ id, body: { delivery_method: method } });

const approveGift = moves('gift-approve', {
  decides: true,
  reached: (order) => order.gift_approval === 'approved',
});
export const approveGifts = (id: string) => approveGift({ id });

const deleteDraft = changesState({
  kind: 'order_deletion',
  decides: false,
  of: (id: string) => id,
  read: (id, signal): Promise<SalesOrder> => fetchSalesOrder(id, signal),
  reached: (order) => order === null || order.status === 'cancelled',
  send: (id, signal) => del<void>(orderPath(id), undefined, { signal }),
});
/** Its change that waits on this phone goes with it. */
export async function deleteDraftOrder(id: string) {
  await deleteDraft(id);
  await dropOrderEdit(id).catch(() => {});
}

// ---------------------------------------------------------------- an order becomes a sale

type OnCredit = { down_payment: number; cash_location_id: string | null };
type Completion = { id: string; body: { tender_type: string; account: 'cash' } & Partial<OnCredit> };

/** Whether a sale was paid for as sent: by that tender, and but for a down payment by no other. */
export function isPaidAs({ tenders }: Pick<Sale, 'tenders'>, { tender_type, down_payment = 0 }: Completion['body']) {
  const others = tenders.filter(({ type }) => type !== tender_type);
  return others.length < tenders.length && sumMoney(others.map(({ amount }) => amount)) === roundMoney(down_payment);
}

const complete = changesState({
  kind: 'order_complete',
  decides: true,
  of: ({ id }: Completion) => id,
  read: async (id, signal): Promise<SalesOrder & { sale?: Sale }> => {
    const order = await fetchSalesOrder(id, signal);
    const { completed_sale_id: sale } = order;
    return sale ? { ...order, sale: await fetchSaleDetail(sale, signal) } : order;
  },
  reached: (order, { body }) => !!order?.sale && isPaidAs(order.sale, body),
  send: ({ id, body }, signal) => post<SalesOrder | null>(`${orderPath(id)}/complete`, body, { signal }),
});
const completeAs = async (id: string, body: Completion['body']) => {
  await afterEdit(id);
  try {
    return await complete({ id, body });
  } catch (e) {
    if (isRefusal(e) || e instanceof ToldError) throw e;
    const { status } = await lookNow((signal) => fetchSalesOrder(id, signal)).catch(() => ({ status: null }));
    throw status === 'completed' ? new ToldError(i18n.t('mobile.sales2.err.already_completed')) : e; // by a colleague
  }
};

export const completeOrder = (id: string, tender_type: 'cash' | 'card' | 'credit', deskId: string | null) =>
  completeAs(id, { tender_type, account: 'cash', cash_location_id: tender_type === 'credit' ? null : deskId });

export type PartnerCreditSale = OnCredit & { partner_id: string; term_months: number; contract_no: string | null };
export const completeOrderPartnerCredit = (id: string, extra: PartnerCreditSale) =>
  completeAs(id, { tender_type: 'partner_credit', account: 'cash', ...extra });

export type InternalCreditSale = OnCredit & { months: number; rate_pct: number; first_due: string | null };
export const completeOrderInternalCredit = (id: string, extra: InternalCreditSale) =>
  completeAs(id, { tender_type: 'internal_credit', account: 'cash', ...extra });

// ---------------------------------------------------------------- its files

const filesPath = (id: string) => `${orderPath(id)}/attachments`;
export const attachmentPath = (id: string, fileId: string) => `${filesPath(id)}/${pathId(fileId)}?inline=0`;
export const { upload: uploadAttachment, remove: deleteAttachment } = keepsFiles({
  kind: 'order_file',
  pathOf: filesPath,
  list: async (id, signal) => (await fetchSalesOrder(id, signal)).attachments ?? [],
});

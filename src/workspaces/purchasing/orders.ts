import type { Amount } from '@/core/amount';
import { api, fetchPage, type PageResult, post, put } from '@/core/api';
import { changesState, createsRecord, sameGoods, savesRecord } from '@/core/booked';
import { fetchSettings } from '@/core/company/settings';
import { pathId } from '@/core/paths';
import { joined } from '@/ui/format';

export type PurchaseOrderStatus =
  'draft' | 'confirmed' | 'received' | 'partially_paid' | 'paid' | 'completed' | 'cancelled';

export type PurchaseOrderRow = {
  id: string;
  doc_no?: string | null;
  supplier_name: string | null;
  status: PurchaseOrderStatus;
  total: Amount;
  /** Null or "AZN" for manats. */
  currency_code?: string | null;
};

export type PurchaseOrderLine = {
  id: string;
  product_id: string;
  product_name: string | null;
  unit?: string | null;
  qty: Amount;
  /** With VAT, as entered. */
  unit_cost: Amount;
  discount_amount?: Amount | null;
  line_total: Amount;
  description?: string | null;
  is_gift?: boolean;
  gift_mode?: string | null;
  campaign_id?: string | null;
  /** Never received into stock. */
  is_service?: boolean;
  received_qty: Amount;
  remaining_qty: Amount;
  invoiced_qty?: Amount | null;
};

export type PurchaseOrder = PurchaseOrderRow & {
  /** Goods when missing. A service order needs no place of delivery. */
  kind?: 'goods' | 'service' | null;
  supplier_id: string;
  location_id: string | null;
  location_name: string | null;
  created_at: string;
  expected_delivery_date?: string | null;
  payment_terms?: string | null;
  notes?: string | null;
  header_discount_amount?: Amount | null;
  grn_no?: string | null;
  received_at?: string | null;
  completed_at?: string | null;
  subtotal: Amount;
  vat_total: Amount;
  paid_amount: Amount;
  balance_amount: Amount;
  lines: PurchaseOrderLine[];
};

type PayloadLine = { product_id: string; qty: number; unit_cost: number } & Partial<
  Pick<PurchaseOrderLine, 'discount_amount' | 'description' | 'is_gift' | 'gift_mode' | 'campaign_id'>
>;
/** The header's other fields go along when an order is changed: the server stores what it gets. */
export type PurchaseOrderPayload = {
  supplier_id: string;
  location_id: string | null;
  save_as_draft: boolean;
  lines: PayloadLine[];
} & Partial<
  Pick<PurchaseOrder, 'kind' | 'expected_delivery_date' | 'payment_terms' | 'currency_code' | 'notes'> & {
    header_discount_amount: number;
  }
>;

/** Who is owed what for one order: the supplier, and the payees of its extra costs. */
export type POLanded = { payees: POPayee[]; debts: PODebt[]; payments: POPayment[] };
export type POPayee = {
  payee_id: string;
  payee_name?: string | null;
  amount: Amount;
  left: Amount;
  kinds: string[];
  payable_ids: string[];
};
export type PODebt = {
  payable_id: string;
  payee_id: string;
  doc_no?: string | null;
  status: string;
  payee_name: string | null;
  grn_no?: string | null;
  due_date?: string | null;
  overdue?: boolean;
  /** Until it is due; below 0 it is late. */
  days_left?: number | null;
  amount: Amount;
  paid: Amount;
  left: Amount;
  currency_code?: string | null;
};
export type POPayment = {
  id: string;
  payee_name: string | null;
  amount: Amount;
  date: string;
  method: string;
  cash_location_name?: string | null;
  payable_doc_no?: string | null;
  reference?: string | null;
};
export type POEvent = {
  kind: string;
  when: string;
  ref_doc_no?: string | null;
  detail?: string | null;
  amount?: Amount | null;
};

const PATH = '/purchase-orders';
const order = (id: string) => `${PATH}/${pathId(id)}`;

export const fetchOrderPage = (offset: number) => fetchPage<PurchaseOrderRow>(PATH, offset);
/** The newest hundred. */
export const fetchPurchaseOrders = async (signal?: AbortSignal) =>
  (await api<{ items: PurchaseOrderRow[] }>(`${PATH}?limit=100`, { signal })).items;
/** Those made in a report's days, page by page. */
export const fetchOrdersMade = ({ date_from, date_to }: { date_from: string; date_to: string }, offset: number) =>
  api<PageResult<PurchaseOrderRow & Pick<PurchaseOrder, 'created_at' | 'expected_delivery_date'>>>(
    `${PATH}?date_from=${date_from}&date_to=${date_to}&limit=20&offset=${offset}`,
  );
export const fetchPurchaseOrder = (id: string, signal?: AbortSignal) => api<PurchaseOrder>(order(id), { signal });
export const fetchPOLanded = (id: string, signal?: AbortSignal) => api<POLanded>(`${order(id)}/landed`, { signal });
export const fetchPOEvents = (id: string) => api<{ events: POEvent[] }>(`${order(id)}/events`);

const create = createsRecord({
  kind: 'purchase_order',
  of: (_: PurchaseOrderPayload) => 'new',
  list: (_, signal) => fetchPurchaseOrders(signal),
  same: async ({ id }, body, signal) => {
    const there = await fetchPurchaseOrder(id, signal);
    return there.supplier_id === body.supplier_id && sameGoods(there.lines, body.lines);
  },
  send: (body, signal) => post<PurchaseOrder>(PATH, body, { signal }),
});

/** Sent again it says the same, so a lost answer does no harm. */
export const updatePurchaseOrder = (id: string, body: PurchaseOrderPayload) => put<void>(order(id), body);

const AFTER_CONFIRMING: readonly string[] = ['confirmed', 'received', 'partially_paid', 'paid', 'completed'];
const ACTIONS = {
  confirm: AFTER_CONFIRMING,
  cancel: ['cancelled'],
  complete: ['completed'],
} as const satisfies Record<string, readonly string[]>;

const act = changesState({
  kind: 'purchase_order_status',
  decides: true,
  of: ({ id }: { id: string; action: keyof typeof ACTIONS }) => id,
  read: fetchPurchaseOrder,
  reached: (there, { action }) => there !== null && (ACTIONS[action] as readonly string[]).includes(there.status),
  send: ({ id, action }, signal) => post<void>(`${order(id)}/${action}`, {}, { signal }),
});
export const confirmPurchaseOrder = (id: string) => act({ id, action: 'confirm' });
export const cancelPurchaseOrder = (id: string) => act({ id, action: 'cancel' });
export const completePurchaseOrder = (id: string) => act({ id, action: 'complete' });

/** A draft, or one that is confirmed at once. Corrected after a lost answer it stays the same order. */
const saveNew = savesRecord(
  create,
  async (id, body): Promise<PurchaseOrderRow> => {
    await updatePurchaseOrder(id, body);
    const there = await fetchPurchaseOrder(id);
    if (there.status !== 'draft' || body.save_as_draft) return there;
    await confirmPurchaseOrder(id);
    return { ...there, status: 'confirmed' };
  },
  (found) => ['draft', 'confirmed'].includes((found as PurchaseOrderRow).status),
);
export const createPurchaseOrder = (body: PurchaseOrderPayload) => saveNew(null, body);

export type POPaymentPayload = {
  payee_id: string;
  payable_id: string | null;
  amount: number;
  method: string;
  account: string;
  cash_location_id: string | null;
  reference: string | null;
  /** Null: the moment in which it is sent. A time of its own would make each try another payment. */
  payment_date: string | null;
};
const pay = createsRecord({
  kind: 'purchase_order_payment',
  decides: true,
  of: ({ id }: { id: string; body: POPaymentPayload }) => id,
  list: async (id, signal) => {
    const { payees, payments } = await fetchPOLanded(id, signal);
    const idOf = new Map(payees.map((payee) => [payee.payee_name, payee.payee_id]));
    return payments.map((payment) => ({ ...payment, payee_id: idOf.get(payment.payee_name) }));
  },
  same: (there, { body }) =>
    Number(there.amount) === body.amount &&
    there.payee_id === body.payee_id &&
    there.method === body.method &&
    (there.reference || null) === body.reference,
  name: ({ payee_name, cash_location_name }) => joined(payee_name, cash_location_name),
  send: ({ id, body }, signal) => {
    const payment_date = body.payment_date ?? new Date().toISOString();
    return post<void>(`${order(id)}/pay`, { ...body, payment_date }, { signal });
  },
});
export const payPurchaseOrder = (id: string, body: POPaymentPayload) => pay({ id, body });
/** Before the order is shown, as with all its writes: what shows there is not in the way of the next payment. */
export const settlePOPayment = (id: string) => pay.settle(id);

/** Whether the company books what it owes only with the supplier's invoice. */
export const fetchInvoiceLater = async () => {
  try {
    return (await fetchSettings()).purchase_invoice_mode === 'invoice_later';
  } catch {
    return false;
  }
};

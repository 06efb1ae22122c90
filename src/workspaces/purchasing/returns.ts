import type { Amount } from '@/core/amount';
import { api, fetchPage, post } from '@/core/api';
import { changesState, changesTotals, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { UnsureError } from '@/core/sendOnce';

/** An order whose goods can go back. */
export type ReturnablePO = {
  po_id: string;
  doc_no: string | null;
  supplier_name: string | null;
  location_name: string | null;
  grn_no: string | null;
  received_at: string | null;
  is_paid: boolean;
  subtotal: Amount;
  header_discount_amount: Amount | null;
  lines: {
    line_id: string;
    product_name: string;
    unit: string | null;
    qty: Amount;
    unit_cost: Amount;
    discount_amount: Amount | null;
    returnable_qty: Amount;
    already_returned: Amount;
  }[];
};

export type PurchaseReturnRow = {
  id: string;
  doc_no: string | null;
  status: 'draft' | 'confirmed' | 'cancelled';
  po_doc_no: string | null;
  supplier_name: string | null;
  product_name: string;
  qty: Amount;
  unit: string | null;
  return_date: string;
  return_value: Amount;
};
export type PurchaseReturn = PurchaseReturnRow & {
  po_id: string;
  unit_cost: Amount;
  location_name: string | null;
  created_by_name: string | null;
  confirmed_at: string | null;
  note: string | null;
  refunded_amount: Amount;
  /** Neither refunded nor settled yet. */
  credit_outstanding: Amount;
};

const PATH = '/purchase-returns';
const one = (id: string) => `${PATH}/${pathId(id)}`;

export const fetchReturnPage = (offset: number) => fetchPage<PurchaseReturnRow>(PATH, offset, 200);
/** The newest two hundred. */
export const fetchPurchaseReturns = async (signal?: AbortSignal) =>
  (await api<{ items: PurchaseReturnRow[] }>(`${PATH}?limit=200`, { signal })).items;
export const fetchPurchaseReturn = (id: string, signal?: AbortSignal) => api<PurchaseReturn>(one(id), { signal });

/** By the order's number, the supplier or a barcode; what is empty stays out of the question. */
export function searchReturnableLines(by: { doc_no?: string; supplier_id?: string; barcode?: string }) {
  const asked = Object.entries(by).filter(([, value]) => value);
  return api<ReturnablePO[]>(
    `${PATH}/search-po-lines?${asked.map(([key, value]) => `${key}=${encodeURIComponent(value)}`).join('&')}`,
  );
}

export type PurchaseReturnPayload = {
  po_id: string;
  po_line_id: string;
  return_date: string;
  qty: number;
  note: string | null;
  acknowledge_paid: boolean;
};
const create = createsRecord({
  kind: 'purchase_return',
  of: ({ body }: { body: PurchaseReturnPayload; product: string }) => body.po_line_id,
  list: (_, signal) => fetchPurchaseReturns(signal),
  same: async (row, { body, product }, signal) =>
    row.status === 'draft' &&
    row.product_name === product &&
    Number(row.qty) === body.qty &&
    (await fetchPurchaseReturn(row.id, signal)).po_id === body.po_id,
  send: ({ body }, signal) => post<PurchaseReturn>(PATH, body, { signal }),
});

type Confirm = { id: string; credit_action: 'advance' | 'cash'; account: string };
const confirm = changesState({
  kind: 'purchase_return_confirmation',
  decides: true,
  of: ({ id }: Confirm) => id,
  read: fetchPurchaseReturn,
  reached: (there) => there?.status === 'confirmed',
  send: ({ id, credit_action, account }, signal) =>
    post<void>(`${one(id)}/confirm`, { credit_action, account, method: account }, { signal }),
});
export const confirmPurchaseReturn = (id: string, credit_action: Confirm['credit_action'], account = 'cash') =>
  confirm({ id, credit_action, account });

export const cancelPurchaseReturn = changesState({
  kind: 'purchase_return_cancel',
  decides: false,
  of: (id: string) => id,
  read: fetchPurchaseReturn,
  reached: (there) => there?.status === 'cancelled',
  send: (id, signal) => post<void>(`${one(id)}/cancel`, {}, { signal }),
});

/**
 * `product` is the name of what goes back: an order's lines may go back in the same quantity. A draft that an earlier try has
 * made with other figures is cancelled: nobody would confirm it.
 */
export async function createPurchaseReturn(body: PurchaseReturnPayload, product: string) {
  try {
    return await create({ body, product });
  } catch (e) {
    const earlier = e instanceof UnsureError && e.reason === 'earlier' ? (e.found as PurchaseReturnRow) : null;
    if (earlier?.status !== 'draft') throw e;
    await cancelPurchaseReturn(earlier.id);
    return create({ body, product });
  }
}

type Refund = { id: string; amount: number; account: string; note: string | null; date?: string | null };
const refund = changesTotals({
  kind: 'purchase_return_refund',
  decides: true, // a colleague's refund is other money
  of: ({ id }: Refund) => id,
  read: fetchPurchaseReturn,
  totals: ({ refunded_amount }) => ({ refunded: Number(refunded_amount) || 0 }),
  change: ({ amount }) => ({ refunded: amount }),
  send: ({ id, amount, account, note, date }, signal) =>
    post<void>(
      `${one(id)}/refund`,
      { amount, account, method: account, note, ...(date && { doc_date: date }) },
      { signal },
    ),
});
export const refundPurchaseReturn = (
  id: string,
  amount: number,
  account: string,
  note: string | null,
  date?: string | null,
) => refund({ id, amount, account, note, date });
export const settleRefund = (id: string) => refund.settle(id);

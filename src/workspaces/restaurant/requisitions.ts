import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord, sameGoods } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { fetchPurchaseOrder, fetchPurchaseOrders } from '@/workspaces/purchasing/orders';

// What a restaurant asks the company to buy.

export const REQ_STATUSES = ['submitted', 'approved', 'ordered', 'received', 'rejected'] as const;
export type ReqStatus = (typeof REQ_STATUSES)[number];

export type RequisitionLine = { product_id: string; product_name: string | null; qty: Amount; uom: string };
export type Requisition = {
  id: string;
  doc_no: string | null;
  /** One of `REQ_STATUSES`, or "draft". */
  status: string;
  needed_by: string | null;
  note: string | null;
  lines: RequisitionLine[];
};
export type RequisitionInput = {
  restaurant_id: string;
  needed_by: string | null;
  note: string | null;
  lines: { product_id: string; qty: string; uom: string }[];
};

const PATH = '/restaurant/requisitions';
const at = (id: string, act: string) => `${PATH}/${pathId(id)}/${act}`;
export const fetchRequisitions = (restaurant_id: string, signal?: AbortSignal) =>
  api<Requisition[]>(PATH + query({ restaurant_id }), { signal });

export const createRequisition = createsRecord({
  kind: 'requisition',
  forOne: true,
  of: ({ restaurant_id }: RequisitionInput) => restaurant_id,
  list: fetchRequisitions,
  same: (there, sent) =>
    there.needed_by === sent.needed_by && there.note === sent.note && sameGoods(there.lines, sent.lines),
  send: (body, signal) => post<Requisition>(PATH, body, { signal }),
});

type Move = { id: string; restaurant_id: string; status: ReqStatus };
const move = changesState({
  kind: 'requisition_status',
  decides: true,
  of: ({ id, restaurant_id }: Move) => ({ id, restaurant_id }),
  read: async ({ id, restaurant_id }, signal) =>
    (await fetchRequisitions(restaurant_id, signal)).find((one) => one.id === id) ?? null,
  reached: (there, { status }) => there?.status === status,
  send: ({ id, status }, signal) => post<unknown>(at(id, 'status'), { status }, { signal }),
});
export const setRequisitionStatus = (restaurant_id: string, id: string, status: ReqStatus) =>
  move({ id, restaurant_id, status });

type Purchase = { id: string; supplier_id: string; lines: readonly { product_id: string; qty: Amount }[] };
const purchase = createsRecord({
  kind: 'requisition_purchase',
  of: ({ id }: Purchase) => id, // another supplier would be a second order of the same goods
  list: (_, signal) => fetchPurchaseOrders(signal),
  same: async ({ id }, { supplier_id, lines }, signal) => {
    const there = await fetchPurchaseOrder(id, signal);
    return there.supplier_id === supplier_id && sameGoods(there.lines, lines);
  },
  decides: true,
  send: ({ id, supplier_id }, signal) =>
    post<{ id: string; po_no: string }>(at(id, 'create-po'), { supplier_id }, { signal }),
});
/** Orders its goods, as the user has seen them, from a supplier. Gives the number of the purchase order. */
export const requisitionToPo = async ({ id, lines }: Requisition, supplier_id: string): Promise<string> => {
  const order = await purchase({ id, supplier_id, lines: lines.map(({ product_id, qty }) => ({ product_id, qty })) });
  return 'po_no' in order ? order.po_no : (order.doc_no ?? '');
};

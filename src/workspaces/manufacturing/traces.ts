import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { pathId, query } from '@/core/paths';

// Where finished goods came from and went to: their labels, their lots and what was lost.

export type ReceiptLabel = {
  receipt_id: string;
  receipt_no: string;
  lot_no: string | null;
  product_name: string;
  gtin: string | null;
  qty: Amount;
  uom: string;
  produced_at: string;
  expiry_date: string | null;
  po_no: string;
};
const labelAt = (receipt: string) => `/manufacturing/labels/${pathId(receipt)}`;
export const fetchLabel = (receipt: string) => api<ReceiptLabel>(labelAt(receipt));
export const labelZplPath = (receipt: string, copies?: number | string) =>
  `${labelAt(receipt)}/zpl${query({ copies })}`;

/** How long a product keeps. */
export const fetchProductProfile = (product: string) =>
  api<{ shelf_life_days?: number | null }>(`/manufacturing/product-profiles/${pathId(product)}`);

export type ScrapLogEntry = {
  source_type: string;
  ref_no: string;
  product_name?: string | null;
  at?: string | null;
  reason?: string | null;
  scrap_qty: Amount;
  rejected_qty: Amount;
  location_name?: string | null;
  cost?: Amount | null;
  cost_included: boolean;
};
export const fetchScrapLog = () => api<ScrapLogEntry[]>('/manufacturing/scrap');

type Source = {
  product_name: string | null;
  qty: Amount;
  supplier: string | null;
  grn_no: string | null;
  received_at: string;
  source: string;
  lot_no: string | null;
  purchase_order_id: string | null;
  purchase_order_no: string | null;
};
export type LotTrace = {
  /** Null: there is no such lot. */
  kind: 'finished' | 'material' | null;
  lot_no: string;
  production: {
    po_id: string;
    po_no: string;
    product_name: string | null;
    qty: Amount;
    uom: string;
    qc_status: string;
    date: string;
    expiry_date: string | null;
    operator: string | null;
    operator_role: string | null;
    work_centers: { name: string; work_center: string; operator: string | null }[];
  }[];
  label: { receipt_id: string } | null;
  backward: Source[];
  forward: { customer: string | null; first_sale: string; qty: Amount }[];
  remaining: { qty: Amount }[];
  allocation_rule: string;
  quality: {
    id: string | null;
    check_no: string;
    po_no: string;
    po_id: string;
    accepted: Amount;
    rejected: Amount;
    by: string | null;
    at: string | null;
    result: string;
  }[];
  used_in: { po_id: string; po_no: string; product_name: string | null; qty: Amount; fg_lots: string[] }[];
};
export const fetchTrace = (lot_no: string) => api<LotTrace>(`/manufacturing/trace${query({ lot_no })}`);

export type RecallResult = {
  customers: { customer: string | null; phone: string | null; qty: Amount }[];
  blocked_qty?: Amount;
};
/** Whom to call; `block` also keeps what is left from being sold. Once more it says the same. */
export const recallLot = (lot_no: string, block: boolean) =>
  post<RecallResult>('/manufacturing/trace/recall', { lot_no, block });

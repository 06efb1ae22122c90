import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';
import type { CostMethod } from '@/workspaces/costing/costing';

// What goods have cost, movement by movement and receipt by receipt.

export type CostMovementRow = {
  date: string;
  reason: string;
  ref_id?: string | null;
  doc?: string | null;
  /** "movement", or it moved no goods. */
  kind: string;
  internal?: boolean;
  qty_in?: Amount | null;
  qty_out?: Amount | null;
  unit_cost?: Amount | null;
  value_in?: Amount | null;
  value_out?: Amount | null;
  /** What is there after it. */
  run_qty: Amount;
  run_value: Amount;
};
export type CostMovements = {
  name: string;
  method: CostMethod;
  /** The category that the method comes from; none for the company's. */
  method_source?: string | null;
  opening?: { qty: Amount; value: Amount } | null;
  rows: CostMovementRow[];
};
type Days = { date_from?: string; date_to?: string };
export const fetchCostMovements = (product_id: string, { date_from, date_to }: Days) =>
  api<CostMovements>(`/costing/reports/movements${query({ product_id, date_from, date_to })}`);

/** Goods that came in together at one cost. */
export type CostLayer = {
  id: string;
  /** From 1; 0 or nothing for a layer without a number. */
  seq?: number | null;
  product_id: string;
  product?: string | null;
  /** "receipt", "return", "negative" for goods issued from below zero, or another one. */
  kind: string;
  source_reason?: string | null;
  source_ref_id?: string | null;
  return_sale_id?: string | null;
  doc_no?: string | null;
  layer_date: string;
  qty_in: Amount;
  qty_left: Amount;
  unit_cost: Amount;
  value: Amount;
  age_days: number;
  /** Used up. */
  closed: boolean;
  /** How much earlier negative stock it has made good. */
  neg_covered?: Amount | null;
};
export const fetchCostLayers = (category_id: string | null) =>
  api<CostLayer[]>(`/costing/reports/layers${query({ category_id })}`);

/** By how much purchases have cost more than the standard price, less than 0 for a saving. */
export type CostVariance = {
  product_id: string;
  product: string | null;
  amount: Amount;
  supplier?: string | null;
  qty: Amount;
  po_id?: string | null;
  po_doc_no?: string | null;
  grn_no?: string | null;
  /** How many receipts the row covers. */
  count: number;
};
export const fetchCostVariances = ({ date_from, date_to }: Days) =>
  api<CostVariance[]>(`/costing/reports/variances${query({ date_from, date_to })}`);

/** The layers of a product as A, B … Z, AA …; nothing for one without a number. */
export function layerLetter(seq: number): string {
  let letters = '';
  for (let left = Math.floor(seq); left > 0; left = Math.floor((left - 1) / 26))
    letters = String.fromCharCode(65 + ((left - 1) % 26)) + letters;
  return letters;
}

/** The document that a movement comes from: its kind and its id. */
export function sourceOf({ reason, ref_id }: Pick<CostMovementRow, 'reason' | 'ref_id'>): [kind: string, id?: string] {
  if (!ref_id) return [''];
  if (reason.startsWith('sale') || reason.endsWith('_cost')) return ['sale', ref_id];
  return [reason === 'receipt' ? 'purchase_order' : '', ref_id];
}

/** The same for a layer; that of a return is the sale from which the goods came back. */
export function layerSourceOf(layer: CostLayer): [kind: string, id?: string | null] {
  const received = layer.source_reason === 'receipt' || layer.kind === 'receipt';
  if (received && layer.source_ref_id) return ['purchase_order', layer.source_ref_id];
  return [layer.kind === 'return' ? 'sale' : '', layer.return_sale_id];
}

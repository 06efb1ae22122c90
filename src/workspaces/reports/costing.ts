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

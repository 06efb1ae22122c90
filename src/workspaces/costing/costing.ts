import type { Amount } from '@/core/amount';
import { api, del, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { type PickedFile, uploadFile } from '@/core/files';
import { pathId, query } from '@/core/paths';

/** In the order in which every choice shows them. */
export const COST_METHODS = ['avco', 'fifo', 'standard'] as const;
export type CostMethod = (typeof COST_METHODS)[number];

export type CostingSettings = {
  /** For categories without a method of their own. It changes through a document only. */
  default_method: CostMethod;
  level: 'company' | 'warehouse';
  /** What an issue from negative stock costs. */
  negative_cost: 'last_purchase' | 'current';
  /** The next receipt corrects the difference. */
  negative_autofix: boolean;
  allow_negative_stock: boolean;
  variance_account_id: string | null;
  revaluation_account_id: string | null;
  /** How the accounts are called. */
  inventory_account: string | null;
  cogs_account: string | null;
  variance_account: string | null;
  revaluation_account: string | null;
  standard_in_use: boolean;
};

export type CostingCategory = {
  id: string;
  name: string;
  parent_id: string | null;
  /** Its own method; null when it takes that of the category above or of the company. */
  costing_method: CostMethod | null;
  effective_method: CostMethod;
  /** The category that the method comes from; empty when it is the company's. */
  source: string | null;
  product_count: number;
  stock_product_count: number;
};

/** Changes the method of goods, or their standard price. */
export type CostDocKind = 'method' | 'standard';
export type CostDocStatus = 'draft' | 'scheduled' | 'posted' | 'cancelled';

export type CostDocLine = {
  id: string;
  product_id: string;
  product: string | null;
  qty: Amount;
  old_cost: Amount | null;
  new_cost: Amount | null;
  last_purchase?: Amount | null;
};

type CostDocHead = {
  id: string;
  doc_no: string | null;
  /** The day on which the change takes effect. */
  doc_date: string;
  status: CostDocStatus;
  /** Null for the whole company, or for all goods at standard price. */
  category: string | null;
  old_method?: CostMethod | null;
  new_method?: CostMethod | null;
  total_diff: Amount | null;
};
export type CostDocRow = CostDocHead & { line_count: number };
export type CostDoc = CostDocHead & {
  /** How many stock documents of these goods are dated on or after its day. */
  later_docs?: number | null;
  warnings?: string[] | null;
  lines: CostDocLine[];
};

export type ValuationRow = {
  product_id: string;
  name: string;
  method: CostMethod;
  qty: Amount;
  unit_cost: Amount;
  value: Amount;
  category?: string | null;
  /** What is wrong with the row. */
  flag?: 'negative' | 'zero_cost' | '' | null;
};
export type ValuationReport = {
  rows: ValuationRow[];
  total: Amount;
  /** Of the inventory account in the ledger; null in a filtered report. */
  gl_balance: Amount | null;
  gl_diff: Amount | null;
  zero_cost_count: number;
  negative_count: number;
};

// ---------------------------------------------------------------- settings

export const fetchCostSettings = () => api<CostingSettings>('/costing/settings');

export const saveCostSettings = (edited: CostingSettings) =>
  put<CostingSettings>('/costing/settings', {
    level: edited.level,
    negative_cost: edited.negative_cost,
    negative_autofix: edited.negative_autofix,
    allow_negative_stock: edited.allow_negative_stock,
    variance_account_id: edited.variance_account_id || null,
    revaluation_account_id: edited.revaluation_account_id || null,
  });

export const fetchCostCategories = () => api<CostingCategory[]>('/costing/categories');

/** Null: the category takes the method of the one above it. */
export const setCategoryMethod = (id: string, costing_method: CostMethod | null) =>
  put<void>(`/costing/categories/${pathId(id)}/method`, { costing_method });

// ---------------------------------------------------------------- documents

const DOCS = '/costing/docs';
const one = (id: string) => `${DOCS}/${pathId(id)}`;

export const fetchCostDocs = (kind: CostDocKind, signal?: AbortSignal) =>
  api<CostDocRow[]>(`${DOCS}${query({ kind })}`, { signal });
export const fetchCostDoc = (id: string, signal?: AbortSignal) => api<CostDoc>(one(id), { signal });

export type NewCostDoc =
  | {
      kind: 'method';
      scope: 'category' | 'company';
      category_id: string | null;
      new_method: CostMethod;
      doc_date: string;
    }
  | { kind: 'standard'; doc_date: string; category_id: string | null };

const create = createsRecord({
  kind: 'cost_doc',
  of: ({ body }: { body: NewCostDoc; category: string | null }) => body.kind,
  list: (kind, signal) => fetchCostDocs(kind as CostDocKind, signal),
  same: (row, { body, category }) =>
    row.doc_date === body.doc_date &&
    (row.category ?? null) === category &&
    (body.kind === 'standard' || row.new_method === body.new_method),
  send: ({ body }, signal) => post<CostDoc>(DOCS, body, { signal }),
});
/** `category` is the name of the chosen one: the list, where a lost document is looked for, knows no ids. */
export const createCostDoc = (body: NewCostDoc, category: string | null = null): Promise<{ id: string }> =>
  create({ body, category });

export type CostDocPatch =
  { new_method: CostMethod } | { doc_date: string } | { lines: { product_id: string; new_cost: string }[] };

/** Sent again it says the same, so a lost answer does no harm; so do filling and importing the prices. */
export const updateCostDoc = (id: string, patch: CostDocPatch) => put<CostDoc>(one(id), patch);
export const fillCostDoc = (id: string, source: 'last_purchase' | 'average') =>
  post<CostDoc>(`${one(id)}/fill`, { source });
export const importCostDoc = (id: string, file: PickedFile) => uploadFile<CostDoc>(`${one(id)}/import`, file);
export const costDocExportPath = (id: string) => `${one(id)}/export`;

export const postCostDoc = changesState({
  kind: 'cost_doc_posting',
  decides: true,
  of: (id: string) => id,
  read: fetchCostDoc,
  reached: (there) => there?.status === 'posted' || there?.status === 'scheduled',
  send: (id, signal) => post<CostDoc>(`${one(id)}/post`, undefined, { signal }),
  limit: 120_000, // every product of the company may be revalued
}) as (id: string) => Promise<CostDoc>;

export const deleteCostDoc = changesState({
  kind: 'cost_doc_deletion',
  decides: false,
  of: (id: string) => id,
  read: fetchCostDoc,
  reached: (there) => there === null,
  send: (id, signal) => del<void>(one(id), undefined, { signal }),
});

// ---------------------------------------------------------------- valuation

export type ValuationFilter = {
  on: string;
  location_id?: string | null;
  method?: CostMethod | null;
  category_id?: string | null;
};

const REPORT = '/costing/reports/valuation';

export const fetchValuation = ({ on, location_id, method, category_id }: ValuationFilter, signal?: AbortSignal) =>
  api<ValuationReport>(`${REPORT}${query({ on, location_id, method, category_id })}`, { signal });

/** Closes the difference to the ledger at a day by one entry. */
export const reconcileValuation = changesState({
  kind: 'valuation_reconciling',
  decides: true,
  of: (on: string) => on,
  read: (on, signal) => fetchValuation({ on }, signal),
  reached: (report) => report !== null && Number(report.gl_diff ?? 0) === 0,
  send: (on, signal) => post<ValuationReport>(`${REPORT}/reconcile`, { on }, { signal }),
}) as (on: string) => Promise<ValuationReport>;

import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord, deletesRecord } from '@/core/booked';
import { query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import type { Horizon } from './mps';

export type ReorderRuleInput = {
  product_id: string;
  /** Null: every warehouse. */
  location_id: string | null;
  min_level: string;
  max_level: string;
  preferred_supplier_id: string | null;
};
export type ReorderRule = Omit<ReorderRuleInput, 'min_level' | 'max_level'> & {
  id: string;
  product_name: string | null;
  location_name: string | null;
  min_level: Amount;
  max_level: Amount;
  supplier_name: string | null;
};
/** A rule whose product has to be bought. */
export type MrpRequirement = {
  rule_id: string;
  product_name: string | null;
  on_hand: Amount;
  min_level: Amount;
  max_level: Amount;
  preferred_supplier_id: string | null;
  supplier_name: string | null;
  has_open_po: boolean;
  suggested_qty: Amount;
};
export type MrpSummary = { tracked: number; below_min: number; rows: MrpRequirement[] };

export const fetchMrp = (signal?: AbortSignal) => api<MrpSummary>('/manufacturing/mrp', { signal });

const RULES = '/manufacturing/reorder-rules';
export const fetchReorderRules = (signal?: AbortSignal) => api<ReorderRule[]>(RULES, { signal });
export const createReorderRule = createsRecord({
  kind: 'reorder_rule',
  forOne: true,
  of: ({ product_id }: ReorderRuleInput) => product_id,
  list: (_, signal) => fetchReorderRules(signal),
  same: (there, sent) => sameFields(there, sent),
  name: ({ product_name }) => product_name ?? '',
  send: (body, signal) => post<ReorderRule>(RULES, body, { signal }),
});
export const deleteReorderRule = deletesRecord(
  'reorder_rule_deletion',
  (_: { id: string }, signal) => fetchReorderRules(signal),
  RULES,
);

const order = changesState({
  kind: 'reorder_pos',
  decides: true,
  of: (_: readonly string[]) => 'all',
  read: (_, signal) => fetchMrp(signal),
  reached: (there, ids) => ids.every((id) => there?.rows.some((row) => row.rule_id === id && row.has_open_po)),
  send: (rule_ids, signal) => post<{ count: number }>('/manufacturing/mrp/generate-pos', { rule_ids }, { signal }),
});
/** Orders what these rules ask for. Gives how many purchase orders there are, or null when only their being there is known. */
export async function generateReorderPos(ruleIds: readonly string[]) {
  const answer = await order(ruleIds);
  return answer && 'count' in answer ? answer.count : null;
}

/** What can be turned into a document. */
export const CREATABLE = ['produce', 'buy', 'transfer'] as const;
export type MrpAction = (typeof CREATABLE)[number] | 'on_order' | 'in_stock';
export type MrpSuggestion = {
  key: string;
  /** 0 for what is sold, 1 for what that consists of, and so on. */
  level: number;
  product_name: string | null;
  qty: Amount;
  uom: string;
  action: MrpAction;
  need_date: string;
  start_date?: string | null;
  supplier_id?: string | null;
  supplier_name?: string | null;
};
export type MrpPlan = { suggestions: MrpSuggestion[]; counts?: Partial<Record<MrpAction, number>> };
export const isCreatable = ({ action }: MrpSuggestion) => (CREATABLE as readonly string[]).includes(action);

export const fetchMrpRun = (weeks: Horizon, signal?: AbortSignal) =>
  api<MrpPlan>(`/manufacturing/mrp/run${query({ weeks })}`, { signal });

export type MrpCreateResult = {
  production_orders: number;
  purchase_orders: number;
  transfers: number;
  skipped: { key: string; reason: string }[];
};
const create = changesState({
  kind: 'mrp_documents',
  decides: true,
  of: ({ weeks }: { weeks: Horizon; keys: readonly string[] }) => String(weeks),
  read: (weeks, signal) => fetchMrpRun(Number(weeks) as Horizon, signal),
  /** All are made at once, but for those that can't be: they stay in the plan. */
  reached: (there, { keys }) => {
    const left = new Set(there?.suggestions.filter(isCreatable).map(({ key }) => key));
    return there !== null && keys.some((key) => !left.has(key));
  },
  send: (body, signal) => post<MrpCreateResult>('/manufacturing/mrp/create', body, { signal }),
});
/** Makes the documents of these suggestions. Null when only their being there is known. */
export async function mrpCreate(weeks: Horizon, keys: readonly string[]) {
  const answer = await create({ weeks, keys });
  return answer && 'skipped' in answer ? answer : null;
}

import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import type { BomStatus } from './boms';

export type EcoStatus = 'draft' | 'pending' | 'approved' | 'applied' | 'rejected';
export type EcoStage = 'quality' | 'manager';
export type EcoApproval = {
  stage: EcoStage;
  /** Null while the stage waits. */
  decision: 'approved' | 'rejected' | null;
  by: string | null;
  at: string | null;
  override_reason: string | null;
};

type Change = { field: string; old: string | null; new: string | null };
type ChangeKind = 'added' | 'removed' | 'changed';
export type LineChange = {
  name: string;
  kind: ChangeKind;
  old: Amount | null;
  new: Amount | null;
  uom: string | null;
  /** Null: the same as `uom`. */
  old_uom: string | null;
  changes: Change[] | null;
};
export type OperationChange = {
  seq: number;
  name: string;
  kind: ChangeKind | null;
  old_min: Amount | null;
  new_min: Amount | null;
  changes: Change[] | null;
};
type Version = { label: string; unit_cost: Amount | null; full_unit_cost: Amount | null };
/** The old version of the recipe, `a`, and the new one, `b`. */
export type EcoCompare = { a: Version; b: Version; lines: LineChange[]; operations: OperationChange[] };

/** The order to change a locked recipe: it makes a new version, which two have to approve. */
export type Eco = {
  id: string;
  eco_no: string;
  title: string;
  reason: string | null;
  requested_by_name: string | null;
  /** Null: right after the approval. */
  effective_date: string | null;
  bom_id: string;
  bom_label: string | null;
  new_bom_id: string | null;
  new_bom_label: string | null;
  new_bom_status: BomStatus | null;
  product_name: string | null;
  status: EcoStatus;
  approvals: EcoApproval[] | null;
  created_at: string;
  applied_at: string | null;
  compare?: EcoCompare | null;
};

const PATH = '/manufacturing/ecos';
export const fetchEcos = (filter: { bom_id?: string } = {}, signal?: AbortSignal) =>
  api<Eco[]>(PATH + query(filter), { signal });
export const fetchEco = (id: string, signal?: AbortSignal) => api<Eco>(`${PATH}/${pathId(id)}`, { signal });

export type EcoInput = Pick<Eco, 'bom_id' | 'title' | 'reason' | 'requested_by_name' | 'effective_date'>;
export const createEco = createsRecord({
  kind: 'eco',
  forOne: true,
  of: ({ bom_id }: EcoInput) => bom_id,
  list: (bom_id, signal) => fetchEcos({ bom_id }, signal),
  same: (there, { title, reason }) => sameFields(there, { title, reason }),
  name: ({ eco_no, title }) => `${eco_no} · ${title}`,
  send: (body, signal) => post<Eco>(PATH, body, { signal }),
});

type Act = {
  action: 'submit' | 'approve' | 'reject' | 'apply';
  /** What is approved or rejected. */
  stage?: EcoStage;
  /** Why the owner decides although the rule of two forbids it. */
  override_reason?: string;
};
const isDone = ({ status, approvals }: Eco, act: Act) => {
  if (act.action === 'submit') return status === 'pending';
  if (act.action === 'apply') return status === 'applied';
  const stage = approvals?.find((one) => one.stage === act.stage);
  if (act.action === 'reject') return stage?.decision === 'rejected';
  return stage?.decision === 'approved' && (stage.override_reason ?? '') === (act.override_reason ?? '');
};
const takeStep = changesState({
  kind: 'eco_step',
  decides: true,
  of: ({ id }: { id: string; act: Act }) => id,
  read: fetchEco,
  reached: (there, { act }) => there !== null && isDone(there, act),
  send: ({ id, act: { action, ...more } }, signal) =>
    post<Eco>(`${PATH}/${pathId(id)}/${action}`, { stage: null, override_reason: null, ...more } satisfies object, {
      signal,
    }),
});
export const ecoAction = async (id: string, act: Act) => (await takeStep({ id, act })) as Eco;

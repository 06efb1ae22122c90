import type { Amount } from '@/core/amount';
import { api, del, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { filledOf, sameFields } from '@/core/sameFields';
import { fmtDate, joined } from '@/ui/format';
import { assetAt, type FixedAsset, fetchFaAsset } from './assets';
import { eventText } from './texts';

type Act<B> = { id: string; body: B };

/**
 * An act leaves an event on the card: its type, the day, and as much of what was sent as `after` tells of it. `card` is what
 * else the card then says.
 */
const act = <B extends object, A = unknown>(
  path: string,
  type: string | ((body: B) => string),
  told: (body: B) => { date: string; after?: Record<string, unknown>; card?: Partial<FixedAsset> },
) => {
  const typeOf = (body: B) => (typeof type === 'string' ? type : type(body));
  const book = createsRecord({
    kind: `asset_${path}`,
    of: ({ id, body }: Act<B>) => ({ id, type: typeOf(body) }),
    list: async ({ id, type }, signal) => {
      const card = await fetchFaAsset(id, signal);
      return card.events.flatMap((event) => (event.type === type ? { ...event, card } : []));
    },
    same: (event, { body }) => {
      const { date, after = {}, card = {} } = told(body);
      return event.date === date && sameFields(event.after ?? {}, after) && sameFields(event.card, card);
    },
    name: (event) => joined(eventText(event.type), fmtDate(event.date), event.doc_no),
    send: ({ id, body }, signal) => post<A>(assetAt(id, `/${path}`), body, { signal }),
  });
  return (id: string, body: B) => book({ id, body });
};

export type Commissioning = {
  commissioning_date: string;
  location_id: string | null;
  responsible_employee_id: string | null;
  note: string | null;
  salvage: string | null;
  useful_life_months: number | null;
};
export const commissionFaAsset = act<Commissioning>('commission', 'commissioned', (body) => ({
  date: body.commissioning_date,
  card: filledOf({
    salvage: body.salvage,
    useful_life_months: body.useful_life_months,
    location_id: body.location_id,
    responsible_employee_id: body.responsible_employee_id,
  }) as Partial<FixedAsset>,
}));

export type Transfer = {
  transfer_date: string;
  /** Null: it stays. */
  location_id: string | null;
  responsible_employee_id: string | null;
  change_cost_center: boolean;
  cost_center_id: string | null;
  reason: string;
};
export const transferFaAsset = act<Transfer>('transfer', 'transfer', (body) => ({
  date: body.transfer_date,
  after: {
    ...(body.location_id && { location_id: body.location_id }),
    ...(body.responsible_employee_id && { responsible_employee_id: body.responsible_employee_id }),
    ...(body.change_cost_center && { cost_center_id: body.cost_center_id }),
  },
}));

type Pause = { date: string; reason: string | null };
const pause = act<Pause>('pause', 'paused', ({ date }) => ({ date }));
const resume = act<Pause>('resume', 'resumed', ({ date }) => ({ date }));
export const pauseFaAsset = (id: string, resumes: boolean, body: Pause) => (resumes ? resume : pause)(id, body);

export type Split = { split_date: string; quantity: number; name: string | null; note: string | null };
const split = act<Split, FixedAsset>('split', 'split', ({ split_date, quantity }) => ({
  date: split_date,
  after: { quantity },
}));
/** The id of the new card; null when the answer was lost and only the old one tells of it. */
export async function splitFaAsset(id: string, body: Split): Promise<string | null> {
  const answer = await split(id, body);
  return 'asset_no' in answer ? answer.id : null;
}

export type Modernisation = {
  modernisation_date: string;
  amount: string;
  /** Null: the capital expenditure account. */
  offset_account_id: string | null;
  extend_months: number;
  note: string | null;
};
export const moderniseFaAsset = act<Modernisation>('modernise', 'modernisation', (body) => ({
  date: body.modernisation_date,
  after: { added: body.amount },
}));

// ---------------------------------------------------------------- to a related company

export type FaCompany = { id: string; name: string };
/** None when no company is related. */
export const fetchFaCompanies = () => api<FaCompany[]>('/fixed-assets/companies');

export type IcPreview = { cost: Amount; accumulated: Amount; nbv: Amount; value: Amount; gain_loss: Amount };
export const previewFaIc = (id: string, date: string, value: string) =>
  api<IcPreview>(assetAt(id, `/ic-transfer/preview${query({ date, value: value || '0' })}`));

export type IcTransfer = {
  target_tenant_id: string;
  transfer_date: string;
  value: string;
  /** Null: the usual receivable. */
  settlement_account_id: string | null;
  note: string | null;
};
export const icTransferFaAsset = act<IcTransfer>('ic-transfer', 'ic_transfer_out', (body) => ({
  date: body.transfer_date,
  after: { value: body.value },
}));

// ---------------------------------------------------------------- a new value

export type RevalueKind = 'revaluation' | 'impairment';
export type RevaluePreview = {
  cost: Amount;
  accumulated: Amount;
  nbv: Amount;
  /** Below 0 when the value falls. */
  delta: Amount;
  to_reserve: Amount;
  to_income: Amount;
  from_reserve: Amount;
  to_loss: Amount;
  new_cost: Amount;
};
export const previewFaRevalue = (id: string, kind: RevalueKind, date: string, new_value: string) =>
  api<RevaluePreview>(assetAt(id, `/revaluation/preview${query({ kind, date, new_value })}`));

export type Revaluation = {
  kind: RevalueKind;
  revaluation_date: string;
  new_value: string;
  /** Null: the life stays. */
  remaining_months: number | null;
  note: string;
};
export const revalueFaAsset = act<Revaluation>(
  'revalue',
  ({ kind }) => kind,
  (body) => ({ date: body.revaluation_date, after: { new_value: body.new_value } }),
);

// ---------------------------------------------------------------- repairs

export type FaRepair = {
  id: string;
  amount: Amount;
  date: string;
  work_order_id?: string | null;
  wo_no?: string | null;
  description?: string | null;
  /** It lies in a closed tax year. */
  locked: boolean;
};
export type RepairBook = {
  /** The limit is a share of the tax group's value, in percent. */
  years: { year: number; limit_pct: Amount; amount: Amount }[];
  total: Amount;
  rows: FaRepair[];
};
export const fetchFaRepairs = (asset: string, signal?: AbortSignal) =>
  api<RepairBook>(assetAt(asset, '/repairs'), { signal });

export type WorkOrderOption = { id: string; wo_no: string; description?: string | null; total_cost: Amount };
/** The latest for an empty text, which the server wants too. */
export const fetchFaWorkOrders = (text: string) =>
  api<WorkOrderOption[]>(`/fixed-assets/work-orders?q=${encodeURIComponent(text.trim())}`);

export type RepairInput =
  | { work_order_id: string; amount: string | null; description: string | null }
  | { repair_date: string; amount: string; description: string | null };
const addRepair = createsRecord({
  kind: 'asset_repair',
  decides: true,
  of: ({ id }: Act<RepairInput>) => id,
  list: async (id, signal) => (await fetchFaRepairs(id, signal)).rows,
  same: (repair, { body }) =>
    'work_order_id' in body
      ? repair.work_order_id === body.work_order_id
      : !repair.work_order_id && sameFields(repair, { date: body.repair_date, amount: body.amount }),
  name: (repair) => joined(repair.wo_no, fmtDate(repair.date)),
  send: ({ id, body }, signal) => post<unknown>(assetAt(id, '/repairs'), body, { signal }),
});
export const addFaRepair = (id: string, body: RepairInput) => addRepair({ id, body });

const removeRepair = changesState({
  kind: 'asset_repair_deletion',
  decides: false,
  of: ({ asset, id }: { asset: string; id: string }) => ({ id, asset }),
  read: async ({ asset, id }, signal) => (await fetchFaRepairs(asset, signal)).rows.some((one) => one.id === id),
  reached: (isThere) => !isThere,
  send: ({ id }, signal) => del<void>(`/fixed-assets/repairs/${pathId(id)}`, undefined, { signal }),
});
/** `asset`: the card that it stands on. */
export const deleteFaRepair = (asset: string, id: string) => removeRepair({ asset, id });

// ---------------------------------------------------------------- what the tax office sees of one

export type AssetTax = {
  group: string;
  difference_total: Amount;
  years: {
    year: number;
    /** Closed; the others are forecasts. */
    locked: boolean;
    base: Amount;
    rate?: Amount | null;
    tax: Amount;
    closing: Amount;
    accounting: Amount;
    difference: Amount;
  }[];
};
export const fetchFaAssetTax = (asset: string) => api<AssetTax>(assetAt(asset, '/tax'));

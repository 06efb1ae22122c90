import { api, post, put } from '../api';
import { createsRecord } from '../booked';
import { pathId, query } from '../paths';

export const DIMENSION_KINDS = ['custom', 'cost_center', 'project', 'department', 'cash_flow_item'] as const;

/** What postings are analysed by. */
export type DimensionType = {
  id: string;
  code: string;
  name: string;
  kind: (typeof DIMENSION_KINDS)[number];
  /** Built in. */
  system: boolean;
  active: boolean;
  /** False: its values are other records of the company, such as customers. */
  has_own_values: boolean;
};
export type DimensionValue = {
  id: string;
  code: string | null;
  name?: string | null;
  label: string;
  /** The day from which it may no longer be used. */
  blocked_from: string | null;
};

const PATH = '/accounting/dimension-types';
/** The most values that an answer holds. */
export const MOST_VALUES = 500;
export const fetchDimensionTypes = (signal?: AbortSignal) => api<DimensionType[]>(PATH, { signal });
const valuesOf = (type: string) => `${PATH}/${pathId(type)}/values`;
export const fetchDimensionValues = (type: string, q = '', signal?: AbortSignal) =>
  api<DimensionValue[]>(valuesOf(type) + query({ limit: MOST_VALUES, q: q.trim() }), { signal });

/** Gives the values to choose from in a form, where many fields offer the same: asked for once, after a failure again. */
export function dimensionLists() {
  const asked = new Map<string, Promise<DimensionValue[]>>();
  return (type: string) => {
    const there = asked.get(type);
    if (there) return there;
    const values = fetchDimensionValues(type);
    asked.set(type, values);
    values.catch(() => asked.delete(type));
    return values;
  };
}

// ---------------------------------------------------------------- keeping them

export type NewType = Pick<DimensionType, 'code' | 'name' | 'kind'>;
export const createDimensionType = createsRecord({
  kind: 'dimension_type',
  of: (_: NewType) => 'new',
  list: (_, signal) => fetchDimensionTypes(signal),
  same: (there, { code, name }) => there.code === code && there.name === name,
  send: (body, signal) => post<DimensionType>(PATH, body, { signal }),
});

type NewValue = { type: string; code: string; name: string };
export const createDimensionValue = createsRecord({
  kind: 'dimension_value',
  // Found by its name: there may be more values than an answer holds.
  of: ({ type, name }: NewValue) => ({ id: type, name }),
  list: ({ id, name }, signal) => fetchDimensionValues(id, name, signal),
  same: (there, { code }) => there.code === code,
  send: ({ type, ...body }, signal) => post<DimensionValue>(valuesOf(type), body, { signal }),
});
/** From which day it may no longer be used; null lets it be used again. */
export const blockDimensionValue = ({ id, code, name, label }: DimensionValue, day: string | null) =>
  put(`/accounting/dimension-values/${pathId(id)}`, { code, name: name ?? label, blocked_from: day });

/** How many journal lines and entries lack the counterparty that their documents tell. */
export type BackfillResult = { lines: number; entries: number };
/** Fills them in, or only counts them. */
export const backfillParties = (dryRun: boolean) =>
  post<BackfillResult>(`/accounting/dimensions/backfill-parties${query({ dry_run: dryRun || null })}`);

export type CostCenter = { id: string; label: string };
/** None when the company keeps no cost centres. */
export async function fetchCostCenters(): Promise<CostCenter[]> {
  const centers = (await fetchDimensionTypes()).find(({ code }) => code === 'cost_center');
  return centers ? fetchDimensionValues(centers.id) : [];
}

import { api } from '@/core/api';
import { pathId, query } from '@/core/paths';
import { currentScope } from '@/core/scope';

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
export const fetchDimensionTypes = () => api<DimensionType[]>(PATH);
export const fetchDimensionValues = (type: string, q = '') =>
  api<DimensionValue[]>(`${PATH}/${pathId(type)}/values${query({ limit: MOST_VALUES, q: q.trim() })}`);

const asked = new Map<string, Promise<DimensionValue[]>>();
/** The values to choose from, asked for once while the app runs; after a failure again. */
export function dimensionValues(type: string) {
  const key = `${currentScope()}|${type}`;
  const there = asked.get(key);
  if (there) return there;
  const values = fetchDimensionValues(type);
  asked.set(key, values);
  values.catch(() => asked.delete(key));
  return values;
}

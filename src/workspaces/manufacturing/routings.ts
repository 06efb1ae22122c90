import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, deletesRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields, sameRows } from '@/core/sameFields';
import { joined } from '@/ui/format';

export type RoutingOperationInput = {
  seq: number;
  name: string;
  work_center_id: string;
  /** Once a batch. */
  setup_min: string;
  /** For `per_qty` units. */
  run_min: string;
  per_qty: string;
  operators: number;
  instructions: string | null;
  doc_url: string | null;
  quality_point_id: string | null;
};
export type RoutingOperation = Omit<RoutingOperationInput, 'setup_min' | 'run_min' | 'per_qty'> & {
  setup_min: Amount;
  run_min: Amount;
  per_qty: Amount;
};
export type RoutingInput = {
  product_id: string;
  /** Null: it is for the product as a whole. */
  bom_id: string | null;
  name: string;
  is_default: boolean;
  active: boolean;
  notes: string | null;
  operations: RoutingOperationInput[];
};
/** The operations by which a product is made. */
export type Routing = Omit<RoutingInput, 'operations'> & {
  id: string;
  product_name: string | null;
  operations: RoutingOperation[];
  /** How much of the product the times and costs are for. */
  costing_qty: Amount;
  total_minutes: Amount;
  labor_cost: Amount;
  machine_cost: Amount;
};

const PATH = '/manufacturing/routings';
export const fetchRoutings = (filter: { bom_id?: string; product_id?: string } = {}, signal?: AbortSignal) =>
  api<Routing[]>(PATH + query(filter), { signal });
export const fetchRouting = (id: string, signal?: AbortSignal) => api<Routing>(`${PATH}/${pathId(id)}`, { signal });

const createRouting = createsRecord({
  kind: 'routing',
  forOne: true,
  of: ({ product_id }: RoutingInput) => product_id,
  list: (product_id, signal) => fetchRoutings({ product_id }, signal),
  same: (there, { operations, ...head }) => sameFields(there, head) && sameRows(there.operations, operations),
  name: ({ name, product_name }) => joined(name, product_name),
  send: (body, signal) => post<Routing>(PATH, body, { signal }),
});
/** Without an id a new one. */
export const saveRouting = savesRecord(createRouting, (id, body) => put<Routing>(`${PATH}/${pathId(id)}`, body));
export const deleteRouting = deletesRecord(
  'routing_deletion',
  (_: { id: string }, signal) => fetchRoutings({}, signal),
  PATH,
);

import { EMPTY_KEY, keysOf, newKey } from '@/core/mergeRows';
import { dec, dotted, isBadNumber, isBadQty, numberOf, type Typed } from '@/ui/numbers';
import type { Routing, RoutingInput, RoutingOperation, RoutingOperationInput } from '../routings';
import type { WorkCenter } from '../workCenters';

/** An operation as it is edited. */
export type OperationForm = Omit<RoutingOperationInput, 'work_center_id' | 'instructions' | 'doc_url'> & {
  key: string;
  work_center_id: string | null;
  instructions: string;
  doc_url: string;
};
export type RoutingForm = Omit<RoutingInput, 'product_id' | 'notes' | 'operations'> & {
  product_id: string | null;
  notes: string;
  operations: readonly OperationForm[];
};

const emptyOperation = (seq: number, key = newKey()): OperationForm => ({
  ...{ key, seq, name: '', work_center_id: null, setup_min: '0', run_min: '0', per_qty: '1', operators: 1 },
  ...{ instructions: '', doc_url: '', quality_point_id: null },
});
export const startOf = (given: Pick<RoutingForm, 'product_id' | 'bom_id' | 'name'>): RoutingForm => ({
  ...given,
  ...{ notes: '', is_default: true, active: true, operations: [emptyOperation(10)] },
});

const toOperation = (one: RoutingOperation, key: string): OperationForm => ({
  key,
  seq: one.seq,
  name: one.name,
  work_center_id: one.work_center_id,
  setup_min: dec(one.setup_min),
  run_min: dec(one.run_min),
  per_qty: dec(one.per_qty),
  operators: one.operators,
  instructions: one.instructions ?? '',
  doc_url: one.doc_url ?? '',
  quality_point_id: one.quality_point_id ?? null,
});
const toOperations = (all: readonly RoutingOperation[]) => {
  const sorted = [...all].sort((a, b) => a.seq - b.seq);
  const keys = keysOf(sorted, ({ name }) => name);
  return sorted.map((one, i) => toOperation(one, keys[i]));
};
export const toForm = (routing: Routing): RoutingForm => ({
  product_id: routing.product_id,
  bom_id: routing.bom_id,
  name: routing.name,
  notes: routing.notes ?? '',
  is_default: routing.is_default,
  active: routing.active,
  operations: routing.operations.length > 0 ? toOperations(routing.operations) : [emptyOperation(10, EMPTY_KEY)],
});

/** What stands in the way of saving. */
export function faultOf({ product_id, name, operations }: RoutingForm) {
  if (!product_id) return 'mobile.mfg2.po.err_no_product' as const;
  if (!name.trim()) return 'mobile.mfg2.pln.routing.err_name' as const;
  if (operations.some((one) => !one.name.trim() || !one.work_center_id)) {
    return 'mobile.mfg2.pln.routing.err_ops' as const;
  }
  const isBad = operations.some((one) => isBadNumber(one.setup_min, one.run_min) || isBadQty(one.per_qty));
  return isBad ? ('mobile.crm2.bad_number' as const) : null;
}

export const operationAsSent = ({ key: _, ...one }: OperationForm) => ({
  ...one,
  name: one.name.trim(),
  work_center_id: one.work_center_id as string,
  setup_min: dotted(one.setup_min) || '0',
  run_min: dotted(one.run_min) || '0',
  per_qty: dotted(one.per_qty) || '1',
  instructions: one.instructions.trim() || null,
  doc_url: one.doc_url.trim() || null,
});
export const toBody = (form: RoutingForm): RoutingInput => ({
  ...form,
  product_id: form.product_id as string,
  name: form.name.trim(),
  notes: form.notes.trim() || null,
  operations: form.operations.map(operationAsSent),
});

type Operations = readonly OperationForm[];
export const withNewOperation = (all: Operations): Operations => [
  ...all,
  emptyOperation(Math.max(0, ...all.map(({ seq }) => seq)) + 10),
];
/** Changes places with the neighbour; the numbers stay where they are. */
export function moved(all: Operations, key: string, by: -1 | 1): Operations {
  const from = all.findIndex((one) => one.key === key);
  const [one, other] = [all[from], all[from + by]];
  if (!one || !other) return all;
  return all.map((here) => {
    if (here === one) return { ...other, seq: one.seq };
    return here === other ? { ...one, seq: other.seq } : here;
  });
}

/** A number or a count of people as it is typed: 1 at least. */
export const countOf = (text: string): number => Math.max(1, Math.floor(numberOf(text)));

type Center = Pick<WorkCenter, 'id' | 'efficiency_pct' | 'labor_rate' | 'machine_rate'>;
/** How long so many units take, and what the work costs. */
export function estimate(operations: Operations, centers: readonly Center[], units: Typed) {
  const total = { minutes: 0, labor: 0, machine: 0 };
  for (const one of operations) {
    const center = centers.find(({ id }) => id === one.work_center_id);
    const speed = numberOf(center?.efficiency_pct) > 0 ? numberOf(center?.efficiency_pct) / 100 : 1;
    const share = (numberOf(units) || 1) / (numberOf(one.per_qty) || 1);
    const minutes = numberOf(one.setup_min) + (numberOf(one.run_min) * share) / speed;
    total.minutes += minutes;
    total.labor += (minutes / 60) * numberOf(center?.labor_rate) * (one.operators || 1);
    total.machine += (minutes / 60) * numberOf(center?.machine_rate);
  }
  return total;
}

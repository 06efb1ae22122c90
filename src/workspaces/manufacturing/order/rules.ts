import type { Amount } from '@/core/amount';
import { dotted, isBadQty, roundQty } from '@/ui/numbers';
import type { BomRow } from '../boms';
import type { Consumed, ProductionOrder } from '../productionOrders';
import type { WorkOrder } from '../workOrders';

export const PRIORITIES = ['1', '2', '3', '4', '5'] as const;

const WORKING = ['released', 'material_reserved', 'in_production'];
const OPEN = ['draft', 'pending_approval', 'approved', ...WORKING];
/** Materials are issued and goods received. */
export const isWorking = ({ status }: Pick<ProductionOrder, 'status'>) => WORKING.includes(status);
export const isOpen = ({ status }: Pick<ProductionOrder, 'status'>) => OPEN.includes(status);

/** The recipes by which something can be made. */
export const usableBoms = (boms: readonly BomRow[]) =>
  boms.filter(({ status }) => status === 'active' || status === 'approved');
/** The one picked, else the product's own. */
export const chosenBom = (boms: readonly BomRow[], picked: string | null): BomRow | undefined =>
  boms.find(({ id }) => id === picked) ?? boms.find((bom) => bom.is_default) ?? boms[0];

/** An order with its operations. */
export type OrderCard = ProductionOrder & {
  operations: WorkOrder[];
  /** The operations did not come: that there are none says nothing. */
  isPartial?: boolean;
  /** Another number each time it is read: what belongs to it is then read again, too. */
  reading?: number;
};

/** Nothing has left the warehouse, come out of production or been finished. */
export const isCancellable = (order: OrderCard) =>
  isOpen(order) &&
  order.receipts.length === 0 &&
  !order.materials.some((line) => Number(line.issued_qty) > 0) &&
  !order.operations.some(({ status }) => status === 'done');

type Cost = { actual: boolean; total: Amount | null; unit: number | null };
/** What an order costs: as planned until something of it is finished. A cancelled one costs nothing. */
export function costOf(order: ProductionOrder): Cost {
  const actual = ['completed', 'closed'].includes(order.status) || Number(order.accepted_qty) > 0;
  if (order.status === 'cancelled') return { actual, total: null, unit: null };
  const { unit_cost, planned_unit_cost, planned_qty } = order;
  if (actual) return { actual, total: order.total_cost ?? 0, unit: unit_cost == null ? null : Number(unit_cost) };
  const planned = Number(order.planned_total_cost) || 0;
  const total = planned || Number(order.total_cost) || 0;
  if (planned > 0 && planned_unit_cost != null) return { actual, total, unit: Number(planned_unit_cost) };
  return { actual, total, unit: Number(planned_qty) > 0 ? total / Number(planned_qty) : null };
}

/** What is still to come; below 0 when more was made than planned. */
export const remainingOf = ({ planned_qty, accepted_qty, rejected_qty, scrap_qty }: ProductionOrder) =>
  roundQty(Number(planned_qty) - Number(accepted_qty) - Number(rejected_qty) - Number(scrap_qty));

export const SCRAP_REASONS = ['defect', 'damage', 'expired', 'contamination', 'quality', 'other'] as const;

/** The expiry date of a lot as it is typed; the server judges whether there is such a day. Null for what is no date. */
export function lotDay(text: string): string | null {
  if (!text.trim()) return '';
  const [, day, month, year] = /^(\d\d?)[./-](\d\d?)[./-](\d{4})$/.exec(text.trim()) ?? [];
  return year ? `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}` : null;
}

/** What was typed of the used materials, by line; one that was emptied or is no number stays as it was. */
export const usedOf = (typed: Record<string, string>): Consumed[] =>
  Object.entries(typed)
    .filter(([, text]) => text.trim() && !isBadQty(text))
    .map(([material_id, text]) => ({ material_id, qty: dotted(text) }));

/** The steps at which a material can be used: each number once. */
export const stepsOf = (operations: readonly Pick<WorkOrder, 'seq' | 'name'>[]) =>
  [...new Map([...operations].reverse().map(({ seq, name }) => [seq, `${seq}. ${name}`]))]
    .sort(([a], [b]) => a - b)
    .map(([seq, label]) => ({ id: String(seq), label }));

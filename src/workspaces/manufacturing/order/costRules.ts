import type { Amount } from '@/core/amount';
import { writeNumber } from '@/ui/format';
import { sumMoney } from '@/ui/numbers';
import { colors, TINT } from '@/ui/theme';
import type { ProductionOrder } from '../productionOrders';

const isNone = (difference: number) => Math.abs(difference) < 0.005;
/** A difference to the plan, with its sign. */
export const signed = (difference: number, decimals = 2) =>
  isNone(difference) && decimals === 2
    ? '0.00'
    : `${difference > 0 ? '+' : ''}${writeNumber(difference, { decimals })}`;
/** Above the plan is bad, below it good. */
export const toneOfDiff = (difference: number, none: string = colors.text) =>
  isNone(difference) ? none : difference > 0 ? colors.danger : TINT.green.fg;

const hasBegun = ({ materials, accepted_qty, rejected_qty, scrap_qty }: ProductionOrder) =>
  materials.length > 0
    ? materials.some((line) => Number(line.issued_qty) > 0 || Number(line.consumed_qty) > 0)
    : [accepted_qty, rejected_qty, scrap_qty].some((qty) => Number(qty) > 0);

type Cost = { type: string; plan: Amount | null; actual: number };
/** What an order costs by kind, against its plan. Before it begins, materials and overhead have cost nothing. */
export function costsOf(order: ProductionOrder): { rows: Cost[]; total: Cost; hasPlan: boolean } {
  const begun = hasBegun(order);
  const cost = (type: string, plan: Amount | null | undefined, actual: Amount | null | undefined): Cost => ({
    type,
    plan: plan ?? null,
    actual: Number(actual ?? 0),
  });
  const rows = [
    cost('material', order.planned_material_cost, begun ? order.material_cost : 0),
    cost('labor', order.planned_labor_cost, order.labor_cost),
    cost('machine', order.planned_machine_cost, order.machine_cost),
    cost('overhead', order.planned_overhead_cost, begun ? order.overhead_cost : 0),
    cost('subcontract', null, order.subcontract_cost),
  ];
  const actual = begun ? order.total_cost : sumMoney(rows.map((row) => row.actual));
  return {
    rows,
    total: cost('total', order.planned_total_cost, actual),
    hasPlan: Number(order.planned_total_cost ?? 0) > 0,
  };
}

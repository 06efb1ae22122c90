import type { Company } from '../company';
import { dec, type Row, sum } from '../kit';

// What a recipe costs over all its levels. Quantities count in the units of the products, as they are written.

type Tables = Company['tables'];
const DEEPEST = 8; // a recipe that contains itself ends there

/** How many minutes the operations of a routing take for a quantity, and what they cost. */
export function workOf({ workCenters }: Tables, operations: readonly Row[], qty: number) {
  const steps = operations.map((step) => {
    const center = workCenters.find((one) => one.id === step.work_center_id);
    const speed = Number(center?.efficiency_pct) > 0 ? Number(center?.efficiency_pct) / 100 : 1;
    const minutes = Number(step.setup_min) + (Number(step.run_min) * (qty / (Number(step.per_qty) || 1))) / speed;
    return {
      minutes,
      labor: (minutes / 60) * Number(center?.labor_rate ?? 0) * (step.operators || 1),
      machine: (minutes / 60) * Number(center?.machine_rate ?? 0),
    };
  });
  return {
    steps,
    minutes: sum(steps, (one) => one.minutes),
    labor: sum(steps, (one) => one.labor),
    machine: sum(steps, (one) => one.machine),
  };
}

/** The recipe by which a product is made. */
export const recipeFor = ({ boms }: Tables, product: string | null) =>
  boms.find((one) => one.product_id === product && one.status === 'active' && one.is_default) ??
  boms.find((one) => one.product_id === product && one.status === 'active');
/** The recipe's own routing, or the one of its product. */
export const routingFor = ({ routings }: Tables, bom: Row) => {
  const all = routings.filter((one) => one.active);
  const ofProduct = all.filter((one) => !one.bom_id && one.product_id === bom.product_id);
  return all.find((one) => one.bom_id === bom.id) ?? ofProduct.find((one) => one.is_default) ?? ofProduct[0];
};

/** What so much of a recipe's product consists of and costs. */
export function treeOf(tables: Tables, bom: Row, qty = Number(bom.output_qty), level = 0): Record<string, any> {
  const batches = qty / (Number(bom.output_qty) || 1);
  const nodes: Row[] = bom.lines.map((line: Row, i: number) => {
    const product = tables.products.find((one) => one.id === line.component_product_id);
    const own = level < DEEPEST ? recipeFor(tables, line.component_product_id) : undefined;
    const needed = Number(line.qty) * batches * (1 + Number(line.wastage_pct) / 100);
    const whole = own && treeOf(tables, own, undefined, level + 1); // what a unit costs when a whole batch is made
    const each = Number(line.unit_cost ?? whole?.unit_cost ?? product?.cost_price ?? 0);
    return {
      id: String(i),
      name: product?.name_az ?? line.notes ?? line.component_type,
      level,
      component_type: line.component_type,
      qty: dec(Number(line.qty) * batches, 4),
      uom: line.uom,
      unit_cost: dec(each, 4),
      cost: dec(needed * each),
      cost_included: line.cost_included,
      bom_id: own?.id ?? null,
      bom_no: own?.bom_no ?? null,
      children: own ? treeOf(tables, own, needed, level + 1).nodes : [],
      exact: needed * each,
    };
  });
  const material = sum(
    nodes.filter((one) => one.cost_included),
    (one) => one.exact,
  );
  const work = workOf(tables, routingFor(tables, bom)?.operations ?? [], qty);
  const { overhead_pct, overhead_per_hour } = tables.mfgSettings[0];
  const overhead =
    ((material + work.labor + work.machine) * Number(overhead_pct)) / 100 +
    (work.minutes / 60) * Number(overhead_per_hour);
  const total = material + work.labor + work.machine + overhead;
  return {
    product_name: tables.products.find((one) => one.id === bom.product_id)?.name_az ?? null,
    qty: dec(qty, 3),
    uom: bom.uom,
    nodes: nodes.map(({ exact: _, id: __, ...node }) => node),
    material_cost: dec(material),
    hours: dec(work.minutes / 60),
    labor_cost: dec(work.labor),
    machine_cost: dec(work.machine),
    overhead_pct,
    overhead_cost: dec(overhead),
    total_cost: dec(total),
    unit_cost: qty > 0 ? dec(total / qty, 4) : null,
  };
}
/** What the materials of one unit cost. */
export const materialCost = (tables: Tables, bom: Row) =>
  Number(treeOf(tables, bom).material_cost) / (Number(bom.output_qty) || 1);

/** What the minutes worked at an operation cost, at the rates of its plan. */
export const workedCost = (step: Row, cost: string) =>
  (Number(step[cost]) * Number(step.work_min)) / (Number(step.planned_minutes) || 1);

/** What an order is planned to cost, by its materials and operations. */
export function planCosts(tables: Tables, order: Row) {
  const steps = tables.productionSteps.filter((step) => step.po_id === order.id);
  const [labor, machine] = ['planned_labor_cost', 'planned_machine_cost'].map((cost) => sum(steps, (one) => one[cost]));
  const direct = Number(order.planned_material_cost) + labor + machine;
  const { overhead_pct, overhead_per_hour } = tables.mfgSettings[0];
  const overhead =
    (direct * Number(overhead_pct)) / 100 + (sum(steps, (one) => one.planned_minutes) / 60) * Number(overhead_per_hour);
  Object.assign(order, {
    ...{ planned_labor_cost: dec(labor), planned_machine_cost: dec(machine), planned_overhead_cost: dec(overhead) },
    planned_total_cost: dec(direct + overhead),
    planned_unit_cost: dec((direct + overhead) / Number(order.planned_qty), 4),
  });
}

/** What an order has cost by now: its materials as they were issued, and the minutes worked. */
export function spend(tables: Tables, order: Row) {
  const counted = order.materials.filter((line: Row) => line.cost_included);
  const material = sum(
    counted,
    (line: Row) => Number(line.component_product_id ? line.issued_qty : line.required_qty) * Number(line.unit_cost),
  );
  const steps = tables.productionSteps.filter((step) => step.po_id === order.id);
  const worked = (cost: string) => sum(steps, (step) => workedCost(step, cost));
  const [labor, machine] = [worked('planned_labor_cost'), worked('planned_machine_cost')];
  const { overhead_pct, overhead_per_hour } = tables.mfgSettings[0];
  const overhead =
    ((material + labor + machine) * Number(overhead_pct)) / 100 +
    (sum(steps, (step) => step.work_min) / 60) * Number(overhead_per_hour);
  const parts = {
    ...{ material_cost: dec(material), labor_cost: dec(labor), machine_cost: dec(machine) },
    overhead_cost: dec(overhead),
  };
  const total = sum(Object.values(parts), Number); // of what is shown
  const [accepted, planned, rejected, scrap] = ['accepted', 'planned', 'rejected', 'scrap'].map((kind) =>
    Number(order[`${kind}_qty`]),
  );
  const isOver = ['completed', 'closed'].includes(order.status);
  const made = isOver ? accepted : Math.max(accepted, planned - rejected - scrap); // what is still to come costs the same
  Object.assign(order, {
    ...parts,
    total_cost: dec(total),
    unit_cost: accepted > 0 ? dec(total / made, 4) : null,
  });
}

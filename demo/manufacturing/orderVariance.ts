/*
 * Answers a GET request for one order with a breakdown of how its actual cost departs from its
 * plan. The order comes from the `one` callback and its steps from `operationsOf`; nothing is
 * stored, so the accounting entries in the answer are worked out anew at each request. A single
 * factor, accepted over planned quantity, scales the planned money, material and minutes, so that
 * a partly finished order is compared with a plan of the same size.
 */
import type { Company } from '../company';
import { type Ctx, dec, need, type Row, sum } from '../kit';
import { operationsOf } from './orders';

const YIELD_NORM = 98;
/**
 * A base of zero or less gives null, so a cost that had no plan shows no percentage instead of an
 * infinite one.
 */
const share = (diff: number, of: number) => (of > 0 ? dec((diff / of) * 100, 1) : null);
/** The one that differs most. */
const most = <T extends { diff: number }>(all: T[]): T | undefined =>
  [...all].sort((a, b) => Math.abs(b.diff) - Math.abs(a.diff)).find(({ diff }) => Math.abs(diff) >= 0.005);

/** What an order has cost against its plan, which is scaled to what was made. */
export function orderVariance({ app, tables }: Company, path: string, one: (c: Ctx) => Row) {
  app.get(`${path}/:id/variance`, (c) => {
    need(c, 'production_order.view', 'production_order.create');
    const order = one(c);
    const [settings] = tables.mfgSettings;
    const [planned, accepted] = [Number(order.planned_qty), Number(order.accepted_qty)];
    // Until something is accepted the planned quantity is the basis and the scale is 1. With 100
    // planned and 80 accepted the scale is 0.8, and a planned cost of 500.00 is compared as
    // 400.00.
    const basis = accepted || planned;
    const scale = basis / planned;

    const rows = ['material', 'labor', 'machine', 'overhead', 'subcontract'].map((type) => {
      const plan = Number(order[`planned_${type}_cost`] ?? 0) * scale;
      const actual = Number(order[`${type}_cost`] ?? 0);
      return { type, plan, actual, diff: actual - plan };
    });
    const [plan, actual] = [sum(rows, (row) => row.plan), sum(rows, (row) => row.actual)];
    // Adds up the signed differences, so types can offset each other: labor at +30 and machine at
    // -10 give an efficiency of 20.00.
    const diffOf = (...types: string[]) =>
      sum(
        rows.filter(({ type }) => types.includes(type)),
        (row) => row.diff,
      );

    const goods: Row[] = order.materials.filter((line: Row) => line.component_product_id && line.cost_included);
    const material = most(
      goods.map((line) => {
        const norm = Number(line.required_qty) * scale;
        const over = Number(line.issued_qty) - norm;
        // The percentage is of quantity but the ranking is by money: 2 units over at a cost of 50
        // outrank 30 units over at a cost of 1.
        return { product: line.component_name, pct: share(over, norm), diff: over * Number(line.unit_cost) };
      }),
    );
    const operations = operationsOf(tables, order as Row);
    // Steps are ranked in minutes, and by absolute value, so the one named as the reason may have
    // been quicker than its plan.
    const labor = most(
      operations.map((step) => ({ step, diff: Number(step.work_min) - Number(step.planned_minutes) * scale })),
    )?.step;
    // Yield is the accepted share of everything made: 80 accepted, 15 rejected and 5 scrapped give
    // 80.0.
    const all = accepted + Number(order.rejected_qty) + Number(order.scrap_qty);
    return c.json({
      planned_unit_cost: order.planned_unit_cost,
      actual_unit_cost: accepted > 0 ? dec(actual / accepted, 4) : null,
      ...{ diff_total: dec(actual - plan), diff_pct: share(actual - plan, plan) },
      ...{ yield_pct: share(accepted, all), yield_norm_pct: dec(YIELD_NORM, 1), basis_qty: dec(basis, 3) },
      rows: rows.map((row) => ({ type: row.type, plan: dec(row.plan), actual: dec(row.actual), diff: dec(row.diff) })),
      ...{ plan_total: dec(plan), actual_total: dec(actual) },
      // Materials are issued at the price of the plan.
      variance_types: { price: '0.00', usage: dec(diffOf('material')), efficiency: dec(diffOf('labor', 'machine')) },
      entries:
        accepted > 0
          ? [
              { side: 'dt', account: settings.fg_account, label: 'fg', amount: dec(actual) },
              { side: 'kt', account: settings.wip_account, label: 'wip', amount: dec(actual) },
            ]
          : [],
      ...{
        posting_enabled: settings.enable_accounting_posting,
        standard_costing: settings.costing_method === 'standard',
      },
      reasons: {
        material: material && { product: material.product, parts: [{ k: 'usage', pct: material.pct }] },
        labor: labor && {
          ...{ operation: labor.name, actual_min: labor.work_min, downtime_min: labor.downtime_min },
          planned_min: dec(Number(labor.planned_minutes) * scale, 1),
        },
        downtime_min: dec(
          sum(operations, (step) => step.downtime_min),
          1,
        ),
        overhead_pct: settings.overhead_pct,
      },
    });
  });
}

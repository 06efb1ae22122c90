/*
 * Creates production orders as drafts and works out what state they are in: what is open, late,
 * still to come or short of material. A new order is built from its recipe, put in the table,
 * given its operations and then costed, in that order. `isOpen` is the shared test behind the
 * stock and lateness figures, so a change to its statuses shifts reservations, shortages and late
 * flags together. Two read-only endpoints list the orders and sum up the current month.
 */
import { round3 } from '../books/stock';
import type { Company } from '../company';
import { day, dayOf, dec, now, type Row, refuse, sum, uuid } from '../kit';
import { planCosts, recipeFor, routingFor, treeOf, workOf } from './costs';
import { numberAfter } from './goods';
import { sees } from './rights';

// `tables.productionOrders` with their materials, `tables.productionSteps` with an order's operations, and `tables.floorLogs`
// with the time that each was worked on or stood still.

type Tables = Company['tables'];

/** Nothing of it is finished for good. */
export const OPEN = ['draft', 'pending_approval', 'approved', 'released', 'material_reserved', 'in_production'];
export const isOpen = (order: Row) => OPEN.includes(order.status);
/**
 * The filter makes a new array, so sorting it leaves the order of the table itself alone.
 */
export const operationsOf = ({ productionSteps }: Tables, order: Pick<Row, 'id'>) =>
  productionSteps.filter((one) => one.po_id === order.id).sort((a, b) => a.seq - b.seq);
/** How much of a material was used: what was issued, unless somebody has recorded another quantity. */
export const usedOf = (line: Row): string => (Number(line.consumed_qty) > 0 ? line.consumed_qty : line.issued_qty);
/** How much is still to come of an open order. */
export const comingOf = (order: Row) =>
  isOpen(order) ? Math.max(0, Number(order.planned_qty) - Number(order.accepted_qty)) : 0;

/**
 * What a caller hands over for a new order. Beyond the two required fields, whatever is given is
 * copied onto the order.
 */
type Asked = { product_id: string; planned_qty: number | string } & Record<string, any>;

/** The operations of a routing, for the quantity of the order. */
export function addOperations(tables: Tables, order: Row, routing: Row | undefined) {
  const steps: Row[] = routing?.operations ?? [];
  // `workOf` gets the whole quantity of the order, and its results are matched to the steps by
  // position, so both lists must keep the same order. Without a routing the list is empty and no
  // operation is added.
  const work = workOf(tables, steps, Number(order.planned_qty));
  for (const [i, step] of steps.entries()) {
    const { minutes, labor, machine } = work.steps[i];
    tables.productionSteps.push({
      id: uuid(`operation ${order.id} ${step.seq}`),
      po_id: order.id,
      ...{ seq: step.seq, name: step.name, work_center_id: step.work_center_id, status: 'pending' },
      ...{ planned_qty: order.planned_qty, done_qty: '0.000', scrap_qty: '0.000', operator_name: null },
      ...{ planned_minutes: dec(minutes, 1), work_min: '0.0', downtime_min: '0.0' },
      ...{ planned_start: null, planned_end: null, actual_start: null, actual_end: null },
      ...{ planned_labor_cost: dec(labor), planned_machine_cost: dec(machine) },
      ...{ quality_point_id: step.quality_point_id, instructions: step.instructions, doc_url: step.doc_url },
    });
  }
}

/** A draft with the materials of its recipe and the operations of its routing. */
export function newProductionOrder(tables: Tables, { id = crypto.randomUUID(), ...asked }: Asked): Row {
  // The order goes into the tables only after the checks on product, quantity and recipe have
  // passed, so a refusal there leaves nothing behind. The caller may supply the id; it also seeds
  // the ids of materials and operations, which therefore come from the order and not from chance.
  const { products, boms, routings, productionOrders, mfgSettings } = tables;
  const product =
    products.find((one) => one.id === asked.product_id) ?? refuse(404, 'product_not_found', 'Məhsul tapılmadı.');
  const qty = Number(asked.planned_qty);
  // Written as a negation so that text which is not a number, and becomes NaN, is refused along
  // with zero and negative quantities.
  if (!(qty > 0)) refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');
  const [settings] = mfgSettings;
  // A given recipe id that matches nothing counts as no recipe; it does not fall back to the
  // product's own. Whether the order may go on without one is then up to the setting.
  const bom = asked.bom_id ? boms.find((one) => one.id === asked.bom_id) : recipeFor(tables, product.id);
  if (!bom && !settings.allow_production_without_bom) refuse(409, 'no_bom', 'Bu məhsulun resepti yoxdur.');
  // A routing asked for by id comes first, then the one that belongs to the recipe. With neither,
  // the order has no operations.
  const routing = routings.find((one) => one.id === asked.routing_id) ?? (bom && routingFor(tables, bom));
  // How many times the recipe is made: 50 pieces from a recipe that yields 20 are 2.5 batches. A
  // missing or zero yield counts as 1, which avoids a division by zero. A line of 4 with 5%
  // wastage then needs 4 * 2.5 * 1.05 = 10.5000.
  const batches = qty / (Number(bom?.output_qty) || 1);
  const plan = bom && treeOf(tables, bom, qty);

  // The order of the spreads matters. Values in `asked` override the defaults above them, while
  // `planned_qty` and `materials` come after it and are always the computed ones. Each material
  // takes its unit cost from the plan node at the same position, so recipe lines and nodes must
  // line up.
  const order: Row = {
    id,
    po_no: numberAfter(productionOrders, 'po_no', 'IS', 2000),
    ...{ status: 'draft', priority: 3, due_date: null, planned_start: null, planned_end: null },
    ...{ product_id: product.id, product_name: product.name_az, uom: bom?.uom ?? product.unit },
    ...{ bom_id: bom?.id ?? null, routing_id: asked.routing_id ?? null },
    ...{ accepted_qty: '0.000', rejected_qty: '0.000', scrap_qty: '0.000' },
    ...{ requires_qc: settings.qc_required_default, qc_status: null, qc_hold_qty: '0.000' },
    ...{ sales_order_id: null, sales_order_no: null, customer_name: null },
    source_location_id: settings.default_source_location_id,
    fg_location_id: settings.default_fg_location_id,
    planned_material_cost: plan?.material_cost ?? '0.00',
    total_cost: '0.00',
    ...{ receipts: [], attachments: [], created_at: now(), created_by: null },
    ...asked,
    planned_qty: dec(qty, 3),
    materials: (bom?.lines ?? []).map((line: Row, i: number) => ({
      id: uuid(`material ${id} ${i}`),
      component_product_id: line.component_product_id,
      component_name: products.find((one) => one.id === line.component_product_id)?.name_az ?? line.notes,
      component_type: line.component_type,
      uom: line.uom,
      required_qty: dec(Number(line.qty) * batches * (1 + Number(line.wastage_pct) / 100), 4),
      ...{ issued_qty: '0.000', reserved_qty: '0.000', consumed_qty: '0.000' },
      ...{ issue_method: line.issue_method, operation_seq: line.operation_seq },
      ...{ unit_cost: plan?.nodes[i].unit_cost, cost_included: line.cost_included },
    })),
  };
  // Newest first, which is also the order in which the list endpoint returns them.
  productionOrders.unshift(order);

  // Operations take their id and quantity from the order, so it must be complete by now.
  // `planCosts` comes last, when both the order and its operations are in the tables.
  addOperations(tables, order, routing);
  planCosts(tables, order);
  return order;
}

/** What lies in a warehouse and is reserved for no order. */
export const freeStock = ({ books, tables }: Company, product: string, place: string) => {
  // Reservations count only while their order is open, so finishing an order frees whatever it
  // still had reserved. The result can be negative if more is reserved than lies there.
  const here = tables.productionOrders.filter((order) => isOpen(order) && order.source_location_id === place);
  const lines = here.flatMap((order): Row[] => order.materials).filter((line) => line.component_product_id === product);
  return round3(books.stock.qty(product, place) - sum(lines, (line) => line.reserved_qty));
};

/** What an order still needs and its warehouse does not have for it. */
export const shortages = (company: Company, order: Row): Row[] =>
  isOpen(order)
    ? order.materials.flatMap((line: Row) => {
        // A line without a product has no stock to look up and is never short.
        if (!line.component_product_id) return [];
        // What is issued or already reserved for this order is no longer needed. With 10 required,
        // 2 issued and 3 reserved, 5 are open; if 4 are free, the shortage is 1.000. Negative free
        // stock is taken as zero, since it would otherwise make the shortage larger than the need.
        const open = Number(line.required_qty) - Number(line.issued_qty) - Number(line.reserved_qty);
        const short = round3(
          open - Math.max(0, freeStock(company, line.component_product_id, order.source_location_id)),
        );
        return short > 0 ? [{ ...line, shortage: dec(short, 3) }] : [];
      })
    : [];

/**
 * Late means overdue today, or planned to end after the due date even if that date is still ahead.
 * Days are compared as text, and an order without a due date is never late.
 */
export const isLate = (order: Row) =>
  isOpen(order) && order.due_date !== null && (order.due_date < day() || dayOf(order.planned_end) > order.due_date);

export function productionOrders(company: Company) {
  const { app, tables } = company;
  app.get('/manufacturing/production-orders', (c) => {
    sees(c);
    const status = c.req.query('status');
    // The nested lists are taken out of each row to keep the answer short, and lateness is worked
    // out at the time of the request.
    return c.json(
      tables.productionOrders
        .filter((order) => !status || order.status === status)
        .map(({ materials: _, receipts: __, attachments: ___, events: ____, ...order }) => ({
          ...order,
          is_late: isLate(order as Row),
        })),
    );
  });

  app.get('/manufacturing/dashboard', (c) => {
    sees(c);
    const { productionOrders: all } = tables;
    // The first seven characters are year and month, so this keeps the orders completed in the
    // current month. An order without a completion time gives an empty text and does not match.
    const made = all.filter((order) => (order.completed_at ?? '').slice(0, 7) === day().slice(0, 7));
    return c.json({
      orders_in_progress: all.filter((order) => order.status === 'in_production').length,
      orders_draft: all.filter((order) => order.status === 'draft').length,
      units_produced_mtd: dec(
        sum(made, (order) => order.accepted_qty),
        3,
      ),
      production_cost_mtd: dec(sum(made, (order) => order.total_cost)),
    });
  });
}

/*
 * Fills the tables with example data for production, stock rules, quality checks and machines.
 * tellFloor creates orders through the same functions as real ones, plans their operations and
 * then writes progress, logs and receipts onto them. tellQuality refers to some of those orders by
 * ids made from the same text, so the texts given to uuid must stay alike in both. Dates are set
 * relative to today, which keeps the picture current.
 */
import type { Company } from '../company';
import { at, day, dec, past, type Row, uuid } from '../kit';
import { newPurchaseOrder } from '../purchasing/orders';
import { put } from './calendar';
import { spend } from './costs';
import { centerId } from './exampleRecipes';
import { type Made, madeId } from './goods';
import { exampleOrderFile } from './orderFiles';
import { freeStock, newProductionOrder, operationsOf } from './orders';

const materialNote = (line: Row) => ({
  ...{ name: line.component_name, planned: dec(line.required_qty, 3), issued: dec(line.issued_qty, 3) },
});
const WORKERS = ['Əli Səmədov', 'Samirə Quliyeva', 'Vüqar Abbasov'];

/** A board with all that can be on it, the orders of the last weeks, and what is kept in stock. */
export function tellFloor(company: Company) {
  const { tables } = company;
  const { salesOrders, suppliers, productionSteps, floorLogs, productionOrders } = tables;
  // The number gives both the id and the age in days, so order 7 was created a week ago and each
  // number may be used once. Fields in more replace the defaults.
  const order = (n: number, product: Made, planned_qty: number, status: string, more: object = {}) =>
    newProductionOrder(tables, {
      id: uuid(`production order ${n}`),
      ...{ product_id: madeId(product), planned_qty, status, created_at: at(-n, '09:00'), ...more },
    });
  /** From a moment on, an operation after the other. */
  const plan = (one: Row, days: number, time: string) => {
    // Each operation starts where the one before it ends. The end is read after put has placed the
    // step, so these two lines cannot change places.
    let from = Date.parse(at(days, time));
    for (const step of operationsOf(tables, one)) {
      put(tables, step, from);
      from = Date.parse(step.planned_end);
    }
    return one;
  };
  // Ids are made from the length of the table, which works as long as logs are only added. A null
  // end marks something still going on.
  const work = (step: Row, kind: string, from: number, to: number | null, reason: string | null = null) =>
    floorLogs.push({
      id: uuid(`floor log ${floorLogs.length}`),
      ...{ wo_id: step.id, work_center_id: step.work_center_id, kind, operator_name: step.operator_name },
      ...{ started_at: new Date(from).toISOString(), ended_at: to === null ? null : new Date(to).toISOString() },
      downtime_reason_id: reason && uuid(`downtime reason ${reason}`),
    });
  /** Done as planned, with a stop and a little scrap here and there. */
  const finish = (step: Row, i: number) => {
    const [start, end] = [Date.parse(step.planned_start), Date.parse(step.planned_end)];
    // Every third step has a stop, of varying length: 20 minutes for i = 1, 10 for i = 4, 40 for i
    // = 7. One piece of scrap falls on i = 2, 6, 10.
    const stop = i % 3 === 1 ? 600_000 * (1 + (i % 4)) : 0;
    const scrap = i % 4 === 2 ? 1 : 0;
    // The stop comes after the planned end, so it delays actual_end but is not part of work_min.
    Object.assign(step, {
      ...{ status: 'done', operator_name: i % 7 === 6 ? null : WORKERS[i % 3] },
      ...{ done_qty: dec(Number(step.planned_qty) - scrap, 3), scrap_qty: dec(scrap, 3) },
      ...{ work_min: dec((end - start) / 60_000, 1), downtime_min: dec(stop / 60_000, 1) },
      ...{ actual_start: step.planned_start, actual_end: new Date(end + stop).toISOString() },
    });
    // Logged after the step is filled in, because work copies the operator name from it.
    work(step, 'work', start, end);
    if (stop) work(step, 'downtime', end, end + stop, ['breakdown', 'cleaning', 'Qaz', 'no_material'][i % 4]);
  };
  const complete = (one: Row, n: number) => {
    // Adding n shifts the pattern, so stops and scrap fall on different operations from one order
    // to the next.
    for (const [i, step] of operationsOf(tables, one).entries()) finish(step, n + i);
    // Orders with an odd n lose one piece, which is missing from the accepted quantity and appears
    // as scrap.
    const lost = n % 2;
    Object.assign(one, {
      accepted_qty: dec(Number(one.planned_qty) - lost, 3),
      scrap_qty: dec(lost, 3),
      completed_at: operationsOf(tables, one).at(-1)?.actual_end ?? one.created_at,
    });
    // The second material is used 4 percent above plan, 104 for a required 100, so that planned
    // and real consumption differ somewhere.
    for (const [i, line] of one.materials.entries()) {
      line.issued_qty = line.consumed_qty = dec(Number(line.required_qty) * (i === 1 ? 1.04 : 1), 4);
    }
    // Comes after the consumed amounts are set and before the receipt, which copies unit_cost from
    // the order.
    spend(tables, one);
    // The expiry date moves with n: six days ago for the first order, two days ago for the second,
    // and in the future from the third on.
    one.receipts.push({
      id: uuid(`production receipt ${n}`),
      ...{ receipt_no: `HM-${1001 + n}`, accepted_qty: one.accepted_qty, rejected_qty: '0.000' },
      ...{ scrap_qty: one.scrap_qty, unit_cost: one.unit_cost, lot_no: `P-${240 + n}` },
      scrap_reason: lost ? (n === 3 ? uuid('scrap reason burnt') : 'damage') : null,
      ...{ expiry_date: day(-6 + n * 4), qc_status: 'not_required', qc_hold_qty: '0.000' },
    });
  };

  // Makes orders 40, 36 and so on down to 12, so these numbers are taken for the rest of the
  // function. tellQuality points to 20, 16 and 12.
  for (let n = 0; n < 8; n++) {
    // For n = 0 and 4 the due date is the day on which planning starts; the others get three days
    // more.
    const made = order(40 - n * 4, n % 3 ? 'paxlava' : 'sekerbura', 20 + n * 5, n < 6 ? 'closed' : 'completed', {
      due_date: day(-36 + n * 4 + (n % 4 ? 2 : -1)),
    });
    complete(plan(made, -37 + n * 4, '08:00'), n);
    // The newest of these waits for its quality check with the whole accepted quantity on hold.
    // Order and receipt carry the same status and amount.
    if (n === 7) {
      const held = { requires_qc: true, qc_status: 'pending', qc_hold_qty: made.accepted_qty };
      Object.assign(made, held);
      Object.assign(made.receipts[0], { qc_status: held.qc_status, qc_hold_qty: held.qc_hold_qty });
    }
  }

  // Today: one runs, one has stopped, one is late.
  const running = plan(order(7, 'paxlava', 30, 'in_production', { due_date: day(2), priority: 2 }), 0, '08:00');
  const [first, second] = operationsOf(tables, running);
  // Placed again relative to the present moment, since a plan from 08:00 could lie in the future.
  // The first operation goes to five hours ago and is finished, the second to 40 minutes ago and
  // is still running.
  put(tables, first, Date.now() - 5 * 3_600_000);
  finish(first, 0);
  put(tables, second, Date.now() - 40 * 60_000);
  // The start is read from the plan, so put has to come first.
  Object.assign(second, { status: 'in_progress', operator_name: WORKERS[1], actual_start: second.planned_start });
  work(second, 'work', Date.parse(second.planned_start), null);
  for (const line of running.materials) line.issued_qty = line.required_qty;
  spend(tables, running);
  running.attachments.push(exampleOrderFile('file of a production order', 'texnoloji-kart', 'spec'));
  // The events lie an hour apart, at 07:30, 08:30 and 09:30 yesterday. Only the last lists
  // materials, and it needs the issued quantities set above.
  running.events = ['created', 'released', 'issued'].map((action, i) => ({
    ...{ action, actor: i === 2 ? WORKERS[0] : 'manager', actor_role: 'manager', at: at(-1, `0${7 + i}:30`) },
    meta: i < 2 ? {} : { materials: running.materials.map((line: Row) => materialNote(line)) },
  }));
  // Whoever receives goods finds some here: no operation is open.
  const ready = order(9, 'syrup', 8, 'in_production', { requires_qc: true });
  // The steps are marked done without being planned, so they get no times or logs here.
  for (const step of operationsOf(tables, ready)) step.status = 'done';
  for (const line of ready.materials) line.issued_qty = line.required_qty;
  spend(tables, ready);
  const late = plan(order(6, 'sekerbura', 60, 'in_production', { due_date: day(-1), priority: 1 }), -1, '09:00');
  const [stopped] = operationsOf(tables, late);
  const began = Date.parse(stopped.planned_start);
  Object.assign(stopped, { status: 'paused', operator_name: WORKERS[0], actual_start: stopped.planned_start });
  // The 110 minutes match the work log below. The downtime starts where that log ends and has no
  // end, so the stop is still going on.
  Object.assign(stopped, { done_qty: '24.000', work_min: '110.0' });
  work(stopped, 'work', began, began + 110 * 60_000);
  work(stopped, 'downtime', began + 110 * 60_000, null, 'no_material');

  // What comes: over midnight, for a customer who waits, too much for a day, and into the maintenance.
  const reserved = plan(order(5, 'paxlava', 45, 'material_reserved', { due_date: day(4) }), 1, '20:00');
  // Lines without a product have no stock to reserve. The others get what is free at the source,
  // at most the required quantity and never less than zero.
  for (const line of reserved.materials.filter((one: Row) => one.component_product_id)) {
    const there = freeStock(company, line.component_product_id, reserved.source_location_id);
    line.reserved_qty = dec(Math.min(Number(line.required_qty), Math.max(0, there)), 4);
  }
  // There may be fewer than two such sales orders. Spreading undefined adds nothing, so the
  // production order is then created without a customer.
  const asked = salesOrders.filter((one) => ['confirmed', 'preparing'].includes(one.status));
  const forCustomer = ({ id, doc_no, customer_name }: Row) => ({
    ...{ sales_order_id: id, sales_order_no: doc_no, customer_name },
  });
  // Planned for the third day but due on the second, so this order shows up as late for its
  // customer.
  plan(order(4, 'sekerbura', 80, 'released', { due_date: day(2), ...(asked[0] && forCustomer(asked[0])) }), 3, '08:00');
  plan(order(3, 'paxlava', 60, 'released', { due_date: day(9), ...(asked[1] && forCustomer(asked[1])) }), 3, '08:30');
  plan(order(2, 'paxlava', 150, 'approved', { due_date: day(10) }), 4, '08:00');
  plan(order(1, 'sekerbura', 40, 'cancelled'), 2, '10:00');
  // The order was planned while its operations were still open, so they are cancelled separately.
  // They are found by making the id from the same text again.
  for (const step of productionSteps) {
    if (step.po_id === uuid('production order 1')) step.status = 'cancelled';
  }
  // Without a place on the board, one of them without operations.
  order(13, 'paxlava', 30, 'pending_approval', { due_date: day(12) });
  order(11, 'gift', 12, 'draft', { due_date: day(15) });
  order(10, 'dough', 40, 'draft');
  productionOrders.sort((a, b) => b.created_at.localeCompare(a.created_at));

  const supplier = suppliers[1].id;
  const coming = newPurchaseOrder(tables, {
    ...{ supplier_id: supplier, location_id: tables.mfgSettings[0].default_source_location_id },
    expected_delivery_date: day(5),
    lines: [{ product_id: madeId('walnut'), qty: 25, unit_cost: null }],
  });
  Object.assign(coming, { status: 'confirmed', created_at: at(-6, '10:00') });
  // The comparison is 1 for this order and 0 for the rest, which moves it to the end; the sort is
  // stable, so the others keep their order.
  tables.purchaseOrders.sort((a, b) => Number(a === coming) - Number(b === coming)); // older than the others
  const rule = (product: Made, min: string, max: string, preferred_supplier_id: string | null, more: object = {}) => ({
    id: uuid(`reorder rule ${product}`),
    ...{
      product_id: madeId(product),
      location_id: null,
      min_level: min,
      max_level: max,
      preferred_supplier_id,
      ...more,
    },
  });
  // The rules cover different cases: baskets have no supplier and cannot be ordered automatically,
  // walnuts already have an open purchase order, butter is counted at one location, and the rule
  // for paxlava gives the weekly plan its safety stock of 6.
  tables.reorderRules.push(
    rule('flour', '400.000', '900.000', supplier),
    rule('walnut', '15.000', '40.000', supplier),
    rule('basket', '10.000', '50.000', null),
    rule('butter', '20.000', '80.000', suppliers[0].id, {
      location_id: tables.mfgSettings[0].default_source_location_id,
    }),
    rule('saffron', '10.000', '50.000', suppliers[3].id),
    rule('paxlava', '6.000', '60.000', null),
  );
  // Forecasts are looked up by the Monday of their week, so these dates must be Mondays too. Next
  // week gets 22.5 and the one after it 40; other weeks keep the usual amount.
  const monday = new Date(Date.parse(day()) - ((new Date(day()).getUTCDay() + 6) % 7) * 86_400_000);
  for (const [weeks, qty] of [
    [1, '22.500'],
    [2, '40.000'],
  ] as const) {
    const week_start = new Date(monday.getTime() + weeks * 7 * 86_400_000).toISOString().slice(0, 10);
    tables.forecasts.push({ id: uuid(`forecast ${weeks}`), product_id: madeId('paxlava'), week_start, qty });
  }
}

/** Checks with each result, what did not pass, the machines and the work on them. */
export function tellQuality({ tables, people }: Company) {
  const { qualityPoints, qualityChecks, ncrs, equipment, maintenance, suppliers, locations } = tables;
  const inspector = people.find((one) => one.key === 'inspector')?.name;
  // A null limit leaves that side open, as with moisture, which has only a maximum.
  const spec = (name: string, min: string | null, max: string | null, unit: string | null) => ({
    name,
    min,
    max,
    unit,
  });
  const point = (n: number, name: string, point_type: string, specs: object[], more: object = {}): Row => ({
    id: uuid(`quality point ${n}`),
    ...{ name, point_type, specs, product_id: null, category_id: null, operation_name: null },
    ...{ frequency: 'every_lot', sample_n: 1, instructions: null, active: true, ...more },
  });
  // The checks below pick a point by its position in the table, so the order of these entries
  // matters and the table has to be empty before.
  qualityPoints.push(
    point(1, 'Unun qəbulu', 'incoming', [spec('Nəmlik', null, '14.5', '%'), spec('Kleykovina', '26', '32', '%')], {
      ...{ product_id: madeId('flour'), frequency: 'sample', sample_n: 5 },
    }),
    point(
      2,
      'Bişirmədən sonra',
      'operation',
      [spec('Daxili temperatur', '92', '98', '°C'), spec('Rəng', null, null, null)],
      {
        ...{ operation_name: 'Bişirmə', instructions: 'Ortadan bir dilim götürün, istiliyi dərhal ölçün.' },
      },
    ),
    point(3, 'Paxlavanın çəkisi', 'final', [spec('Xalis çəki', '0.98', '1.05', 'kq')], {
      product_id: madeId('paxlava'),
    }),
    point(4, 'Laboratoriya', 'lab', [], { active: false }),
  );
  // The number n sets the id, the age in days and the lot: check 4 gets lot P-264, which the first
  // nonconformity names as well.
  const check = (n: number, on: number, result: string, values: (string | null)[], more: object = {}) => {
    const { id, point_type, specs, product_id } = qualityPoints[on];
    const isDone = result !== 'pending';
    // Values are paired with the specs by position, and a missing one becomes null. A pending
    // check has neither time nor inspector; the others were done 25 minutes after creation.
    qualityChecks.push({
      id: uuid(`quality check ${n}`),
      check_no: `KY-${1020 - n}`,
      ...{ point_id: id, point_type, product_id: product_id ?? madeId('paxlava'), result },
      ...{ po_id: null, wo_id: null, supplier_id: null, lot_no: `P-${260 + n}`, qty: '12.000', note: null },
      measurements: specs.map((one: object, i: number) => ({ ...one, value: values[i] ?? null, ok: null })),
      ...{ photo_count: n % 3, created_at: past(-n, '10:00') },
      ...{ checked_at: isDone ? past(-n, '10:25') : null, checked_by_name: isDone ? inspector : null, ...more },
    });
  };
  const order = (n: number) => ({ po_id: uuid(`production order ${n}`) });
  check(0, 1, 'pending', [], order(7));
  check(1, 2, 'pending', ['1.02'], order(6));
  check(2, 2, 'pass', ['1.01'], order(12));
  // The moisture of 14.9 is above the limit of 14.5. In the failed check after it, 88 degrees is
  // below the minimum of 92.
  check(3, 0, 'quarantine', ['14.9', '27'], { supplier_id: suppliers[1].id });
  check(4, 1, 'fail', ['88', '1'], order(16));
  check(5, 2, 'pass', ['0.99'], order(20));
  // Higher numbers are older: n = 2 was created 16 days ago and, being closed, was closed 2 days
  // ago.
  const ncr = (n: number, title: string, status: string, more: object = {}) =>
    ncrs.push({
      id: uuid(`ncr ${n}`),
      ncr_no: `UY-${1005 - n}`,
      ...{ title, status, product_id: madeId('paxlava'), po_id: null, supplier_id: null, lot_no: null },
      ...{ qty_affected: '0.000', cause: null, decision: null, capa_action: null, capa_owner: null, capa_due: null },
      ...{ created_at: at(-4 - n * 6), closed_at: status === 'closed' ? at(-n) : null, check_id: null, ...more },
    });
  // Bound to the failed check and its production order by the same id texts, and to its lot.
  ncr(0, 'Ortası çiy qalıb', 'open', {
    ...{ ...order(16), check_id: uuid('quality check 4'), lot_no: 'P-264', qty_affected: '12.000' },
  });
  ncr(1, 'Unun nəmliyi yüksəkdir', 'in_progress', {
    ...{
      product_id: madeId('flour'),
      supplier_id: suppliers[1].id,
      qty_affected: '250.000',
      decision: 'return_supplier',
    },
    ...{
      cause: 'Anbarda dam sızıb.',
      capa_action: 'Hər partiyada nəmlik ölçülsün',
      capa_owner: inspector,
      capa_due: day(6),
    },
  });
  ncr(2, 'Qutular əzilib', 'closed', { product_id: madeId('box'), qty_affected: '14.000', decision: 'scrap' });

  const machine = (
    key: string,
    name: string,
    center: string | null,
    hours: [run: number, since: number],
    more: object,
  ) =>
    equipment.push({
      id: uuid(`equipment ${key}`),
      ...{ code: key, name, work_center_id: center && centerId(center), running_hours_offset: '1200.000' },
      ...{ pm_interval_hours: null, pm_interval_days: null, notes: null, active: true },
      ...{ running_hours: dec(hours[0], 1), hours_since_service: dec(hours[1], 1) },
      ...{ mtbf_hours: null, mttr_hours: null, breakdowns: 0, last_service_at: at(-70), ...more },
    });
  const faults = { mtbf_hours: '310.5', mttr_hours: '1.8', breakdowns: 4 };
  // This mixer has run 262 hours since its service, 12 over its interval of 250, while the oven
  // after it is at 118 of 500. The packing machine goes by days: 30 are allowed and the last
  // service was 70 days ago.
  machine('MX-20', 'Spiral mikser 20 kq', 'MIX-1', [2140, 262], { pm_interval_hours: '250.000', ...faults });
  machine('SB-02', 'Konveksiya sobası', 'SOBA-1', [3875, 118], { pm_interval_hours: '500.000' });
  machine('QB-01', 'Streç qablaşdırıcı', 'QAB-1', [640, 90], { pm_interval_days: 30 });
  machine('SB-00', 'Deck soba', null, [9120, 0], { active: false, last_service_at: null });

  const request = (n: number, title: string, status: string, kind: string, machineKey: string, more: object = {}) => {
    // The machine is found by its code, so the machines must be added first; an unknown code would
    // fail here. The work center is copied from the machine.
    const { id: equipment_id, work_center_id } = equipment.find((one) => one.code === machineKey) as Row;
    maintenance.push({
      id: uuid(`maintenance ${n}`),
      req_no: `TS-${1008 - n}`,
      ...{ title, status, kind, equipment_id, work_center_id, description: null },
      ...{ planned_start: null, planned_end: null, parts: [], parts_location_id: null, assigned_to: null },
      ...{ started_at: null, finished_at: null, downtime_min: null, parts_cost: null, created_at: past(-n, '12:00') },
      ...more,
    });
  };
  const parts = { parts: [{ product_id: madeId('bearing'), qty: '2.000' }], parts_location_id: locations[0].id };
  request(0, 'Sobanın təmizlənməsi', 'planned', 'preventive', 'SB-02', {
    ...{ planned_start: at(3, '10:00'), planned_end: at(3, '13:00'), assigned_to: 'Texnik Mürsəl' },
  });
  request(1, 'Yastıqların dəyişdirilməsi', 'in_progress', 'corrective', 'MX-20', {
    ...parts,
    started_at: past(0, '00:30'),
  });
  // The downtime of 90 minutes agrees with the times, 09:00 to 10:30.
  request(2, 'Bıçaqların itilənməsi', 'done', 'preventive', 'QB-01', {
    ...{ started_at: at(-9, '09:00'), finished_at: at(-9, '10:30'), downtime_min: '90', parts_cost: '0.00' },
  });
  request(3, 'Lampaların dəyişdirilməsi', 'cancelled', 'preventive', 'SB-02');
}

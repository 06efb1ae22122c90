/*
 * Gives the shop floor terminals their routes: logging in by PIN, reading queues and operations,
 * and reporting work on them. Each report goes through one shared frame that finds the step and
 * its order, checks their statuses, runs the specific work and answers with the step as it then
 * stands. Time logs and blocking rules come from the `terminal` passed in, which must have been
 * set up before, since it creates the device, pass and operator tables used here.
 */
import type { Company } from '../company';
import { body, type Ctx, dec, need, now, type Row, refuse } from '../kit';
import { spend } from './costs';
import { isLeft, type terminal } from './terminal';

const PATH = '/manufacturing/shopfloor';
/**
 * An order in any other status refuses every report on its steps.
 */
const WORKING = ['released', 'material_reserved', 'in_production'];

/** What operators do at the terminals. When something happened counts, not when it arrived. */
export function shopfloor({ app, tables, books }: Company, floor: ReturnType<typeof terminal>) {
  const [device] = tables.floorDevices;
  // The rights of the signed-in user are checked first, even when an operator's pass is sent.
  // Without a pass the user counts as the worker; a pass that is unknown or expired refuses the
  // call and does not fall back to the user.
  const worker = (c: Ctx) => {
    const me = need(c, 'manufacturing.shopfloor', 'production_order.issue');
    return floor.operatorOf(c) ?? me;
  };
  const one = (c: Ctx) => {
    const step =
      tables.productionSteps.find(({ id }) => id === c.req.param('id')) ?? refuse(404, 'work_order_not_found');
    return { step, order: tables.productionOrders.find(({ id }) => id === step.po_id) as Row };
  };
  const center = (id: unknown) =>
    tables.workCenters.find((row) => row.id === id) ?? refuse(404, 'work_center_not_found', 'İş mərkəzi tapılmadı.');

  // The comma runs the rights check first and sends only the value on its right.
  app.get(`${PATH}/device`, (c) => c.json((need(c, 'manufacturing.shopfloor'), { idle_min: device.idle_min })));
  app.get(`${PATH}/operators`, (c) => {
    need(c, 'manufacturing.shopfloor', 'production_order.issue', 'production_order.receive');
    // Only id and name are picked, so the PINs stay out of the answer.
    return c.json(tables.floorOperators.map(({ id, name }) => ({ user_id: id, name })));
  });
  app.post(`${PATH}/operator-login`, async (c) => {
    need(c, 'manufacturing.shopfloor');
    const { pin, work_center_id } = await body(c);
    // Called only for its refusal: a work center that is named must exist, but leaving it out is
    // fine.
    if (work_center_id) center(work_center_id);
    // The number of matches decides. None means an unknown PIN; more than one is refused as well,
    // because the PIN then does not tell who is logging in.
    const [found, ...others] = tables.floorOperators.filter((row) => row.pin === pin);
    if (!found) refuse(401, 'bad_pin', 'PIN tanınmadı.');
    if (others.length > 0) refuse(409, 'pin_not_unique');
    // Minutes become milliseconds: a `pass_min` of 720 gives 720 × 60,000, which is twelve hours
    // from now.
    const expires_at = new Date(Date.now() + device.pass_min * 60_000).toISOString();
    const pass = { id: crypto.randomUUID(), user_id: found.id, name: found.name, expires_at };
    tables.floorPasses.push(pass);
    return c.json({ user_id: pass.user_id, name: pass.name, operator_token: pass.id, expires_at });
  });

  app.get(`${PATH}/work-centers/:id`, (c) => c.json((worker(c), floor.queueOf(center(c.req.param('id'))))));
  app.get(`${PATH}/work-orders/:id`, (c) => c.json((worker(c), floor.shown(one(c).step))));

  type Step = (step: Row, sent: Record<string, any>, at: string, order: Row) => void;
  // Registers one kind of report. `work` runs before the order becomes `in_production`, so a
  // refusal inside it leaves the order's status as it was.
  const action = (name: string, work: Step) =>
    app.post(`${PATH}/work-orders/:id/${name}`, async (c) => {
      const by = worker(c);
      const { step, order } = one(c);
      const sent = await body(c);
      if (!WORKING.includes(order.status)) refuse(409, 'order_not_released', 'Sifariş buraxılmayıb.');
      if (!isLeft(step)) refuse(409, 'bad_status', 'Bu addım mümkün deyil.');
      // A name or time sent with the report wins over the worker's name and the present moment, so
      // a report that arrives late keeps its own time.
      work(step, { ...sent, operator_name: sent.operator_name ?? by.name }, sent.occurred_at ?? now(), order);
      order.status = 'in_production';
      return c.json(floor.shown(step));
    });
  action('start', (step, { operator_name }, at) => {
    if (step.status === 'in_progress') refuse(409, 'bad_status', 'Bu addım mümkün deyil.');
    const blocked = floor.blockedBy(step);
    if (blocked) refuse(409, 'previous_operation_not_started', '', blocked);
    // `actual_start` is set once, so resuming after a pause keeps the first start. The operator
    // must be on the step before `turnTo`, which copies the name from there into the new log.
    Object.assign(step, { status: 'in_progress', operator_name, actual_start: step.actual_start ?? at });
    floor.turnTo(step, at, 'work');
  });
  action('pause', (step, { downtime_reason_id }, at) => {
    if (step.status !== 'in_progress') refuse(409, 'bad_status', 'Bu addım mümkün deyil.');
    if (!downtime_reason_id) refuse(422, 'pause_reason_required', 'Dayanma səbəbini seçin.');
    if (!tables.downtimeReasons.some(({ id }) => id === downtime_reason_id)) refuse(404, 'reason_not_found');
    // The work log has to be closed first: `workedMin` counts an open log up to the present, and
    // would otherwise miss the reported time of the pause.
    floor.turnTo(step, at, 'downtime', { downtime_reason_id });
    Object.assign(step, { status: 'paused', work_min: dec(floor.workedMin(step), 1) });
  });
  action('record', (step, { lots = [], qty_good = 0, qty_scrap = 0, scrap_reason }) => {
    // Written as a negated condition so that text which is no number is refused too, since NaN
    // fails every comparison.
    if (!(Number(qty_good) >= 0 && Number(qty_scrap) >= 0)) refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');
    if (Number(qty_scrap) > 0 && !scrap_reason) refuse(422, 'scrap_reason_required', 'Brak səbəbini seçin.');
    // The report carries what was added, not the total: 12 done and 5 reported make 17.000.
    step.done_qty = dec(Number(step.done_qty) + Number(qty_good), 3);
    step.scrap_qty = dec(Number(step.scrap_qty) + Number(qty_scrap), 3);
    const nameOf = (id: string) => tables.products.find((row) => row.id === id)?.name_az ?? null;
    const used = lots.map(({ product_id, lot_no, qty }: Record<string, string>) => ({
      ...{ id: crypto.randomUUID(), product_name: nameOf(product_id), lot_no, qty },
    }));
    step.lots = [...(step.lots ?? []), ...used];
  });
  // Here a quantity is the total used so far, not an addition. Lines already in the order and
  // products added on the floor both go through `take`, which settles the stock.
  action('materials', (_, { lines, add }, __, order) => {
    const take = (line: Row, qty: number) => {
      const location_id: string = order.source_location_id ?? refuse(409, 'no_source', 'Anbarı seçin.');
      // Only what goes beyond the quantity already issued leaves the stock. With 4 issued, a
      // report of 6 moves 2; a report of 3 gives -1, so nothing moves, 3 count as consumed and the
      // issued quantity stays at 4.
      const more = qty - Number(line.issued_qty);
      const available = books.stock.qty(line.component_product_id, location_id);
      if (more > available) {
        const detail = { product: line.component_name, available: dec(available, 3), need: dec(more, 3) };
        refuse(409, 'insufficient_stock', 'Anbarda mal çatmır.', detail);
      }
      const move = { product_id: line.component_product_id, location_id, ref_doc_no: order.po_no };
      if (more > 0) books.stock.move({ ...move, delta: -more, reason: 'production_issue' });
      Object.assign(line, { consumed_qty: dec(qty, 4), issued_qty: dec(Math.max(qty, Number(line.issued_qty)), 4) });
    };
    for (const { material_id, qty, reason } of lines) {
      const line = order.materials.find(({ id }: Row) => id === material_id) ?? refuse(404, 'material_not_found');
      if (Number(qty) > Number(line.required_qty) && !reason) refuse(422, 'extra_reason_required');
      take(line, Number(qty));
    }
    for (const { product_id, qty } of add) {
      const product = tables.products.find(({ id }) => id === product_id) ?? refuse(404, 'product_not_found');
      // Takes the remaining fields from the order's first material. Nothing is required or issued
      // yet, so the whole quantity leaves the stock, and the null `operation_seq` makes the line
      // belong to every operation.
      const line = {
        ...(order.materials[0] as Row),
        ...{ id: crypto.randomUUID(), component_product_id: product.id, component_name: product.name_az },
        ...{ uom: product.unit, unit_cost: product.cost_price, required_qty: '0.0000', issued_qty: '0.0000' },
        ...{ reserved_qty: '0.0000', consumed_qty: '0.0000', operation_seq: null },
      };
      take(line, Number(qty));
      // Added only after `take`, so a product that is short in stock leaves no line behind.
      order.materials.push(line);
    }
    // Has to come last, when the lines hold their new quantities.
    spend(tables, order);
  });
}

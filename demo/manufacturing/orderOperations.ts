import type { Company } from '../company';
import { body, type Ctx, dec, need, now, type Row, refuse, sum } from '../kit';
import { planCosts, spend } from './costs';
import type { orderSteps } from './orderSteps';
import { addOperations, isOpen, operationsOf } from './orders';
import { isLeft, type terminal } from './terminal';

const WORKING = ['released', 'material_reserved', 'in_production'];

/** The operations of an order, as the office finishes and corrects them; operators finish them at their terminals, too. */
export function orderOperations(
  { app, tables }: Company,
  { step, receive }: ReturnType<typeof orderSteps>,
  floor: ReturnType<typeof terminal>,
) {
  const one = (c: Ctx) => {
    const found = tables.productionSteps.find(({ id }) => id === c.req.param('id'));
    const order = tables.productionOrders.find(({ id }) => id === found?.po_id);
    return found && order ? { found, order } : refuse(404, 'work_order_not_found', 'Əməliyyat tapılmadı.');
  };
  const quantity = (sent: unknown) =>
    Number(sent) >= 0 ? Number(sent) : refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');

  step('routing', ['production_order.create', 'manufacturing.plan'], (order, { routing_id }) => {
    if (!isOpen(order)) refuse(409, 'order_closed', 'Sifariş bağlanıb.');
    const old = operationsOf(tables, order);
    if (old.some(({ status }) => !['pending', 'ready', 'cancelled'].includes(status))) refuse(409, 'work_started');
    const usable = tables.routings.filter((row) => row.active && row.product_id === order.product_id);
    const routing = routing_id
      ? (usable.find(({ id }) => id === routing_id) ?? refuse(404, 'routing_not_found', 'Marşrut tapılmadı.'))
      : (usable.find((row) => row.is_default) ?? usable[0]);
    for (const row of old) tables.productionSteps.splice(tables.productionSteps.indexOf(row), 1);
    addOperations(tables, order, routing);
    order.routing_id = routing_id;
    planCosts(tables, order);
  });

  app.post('/manufacturing/shopfloor/work-orders/:id/finish', async (c) => {
    const me = need(c, 'manufacturing.shopfloor', 'production_order.issue', 'production_order.receive');
    const by = floor.operatorOf(c) ?? me;
    const { found, order } = one(c);
    const sent = await body(c);
    const at = sent.occurred_at ?? now();
    const [good, scrap] = [quantity(sent.qty_good), quantity(sent.qty_scrap)];
    const all = operationsOf(tables, order);
    if (!WORKING.includes(order.status)) refuse(409, 'order_not_released', 'Sifariş buraxılmayıb.');
    if (!isLeft(found)) refuse(409, 'bad_status', 'Bu addım mümkün deyil.');
    const earlier = all.find((row) => isLeft(row) && row.seq < found.seq);
    if (earlier) refuse(409, 'previous_operation_open', '', { seq: earlier.seq, name: earlier.name });
    if (scrap > 0 && !sent.scrap_reason) refuse(422, 'scrap_reason_required', 'Səbəbi seçin.');
    const receives = floor.receives(found);
    const goods = order.materials.filter((line: Row) => line.component_product_id);
    if (receives && goods.length > 0 && !goods.some((line: Row) => Number(line.issued_qty) > 0)) {
      refuse(409, 'materials_not_issued');
    }
    floor.turnTo(found, at);
    const timer = floor.workedMin(found);
    Object.assign(found, {
      ...{ status: 'done', operator_name: sent.operator_name ?? by.name },
      done_qty: dec(Number(found.done_qty) + good, 3),
      scrap_qty: dec(Number(found.scrap_qty) + scrap, 3),
      work_min: dec(sent.minutes ?? (timer || found.planned_minutes), 1),
      ...{ actual_start: found.actual_start ?? at, actual_end: at },
    });
    order.status = 'in_production';
    if (receives && Number(found.done_qty) > 0) {
      const { lot_no, expiry_date } = sent;
      const lost = sum(all, (row) => row.scrap_qty);
      receive(order, {
        ...{ accepted_qty: found.done_qty, rejected_qty: 0, scrap_qty: lost, lot_no, expiry_date },
        scrap_reason: sent.scrap_reason ?? 'other',
      });
    }
    spend(tables, order);
    return c.json(floor.shown(found));
  });

  app.post('/manufacturing/work-orders/:id/correct', async (c) => {
    need(c, 'production_order.close');
    const { found, order } = one(c);
    const { minutes, qty_good, qty_scrap, reason } = await body(c);
    if (found.status !== 'done' || ['closed', 'cancelled'].includes(order.status)) refuse(409, 'bad_status');
    if (String(reason ?? '').trim().length < 3) refuse(422, 'time_edit_reason_required', 'Səbəbi yazın.');
    const set = { work_min: minutes, done_qty: qty_good, scrap_qty: qty_scrap };
    const changes = Object.entries(set).filter(([, value]) => value !== null);
    for (const [, value] of changes) quantity(value);
    for (const [name, value] of changes) found[name] = dec(value, name === 'work_min' ? 1 : 3);
    spend(tables, order);
    return c.json(found);
  });
}

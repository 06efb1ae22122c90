import type { Company } from '../company';
import { body, dayOf, need, now, type Row, refuse, sum } from '../kit';
import { blocked, hoursOn, meets, move, planAll } from './calendar';
import { isLate, isOpen, operationsOf, shortages } from './orders';
import { sees } from './rights';

const DAY = 86_400_000;

/** What is done when and where, and what stands in its way. */
export function planningBoard(company: Company) {
  const { app, tables } = company;
  const orderOf = (operation: Row) => tables.productionOrders.find((one) => one.id === operation.po_id) as Row;
  const planned = () =>
    tables.productionSteps.filter((one) => one.planned_start && !['cancelled'].includes(orderOf(one).status));

  const overloads = (from: number, to: number) =>
    tables.workCenters.flatMap((center) => {
      const here = planned().filter((one) => one.work_center_id === center.id && one.status !== 'done');
      const days = Array.from({ length: Math.min(62, Math.round((to - from) / DAY)) }, (_, i) => from + i * DAY);
      return days.flatMap((day) => {
        const minutes = sum(here, (one) => {
          const [start, end] = [Date.parse(one.planned_start), Date.parse(one.planned_end)];
          return Math.max(0, Math.min(end, day + DAY) - Math.max(start, day)) / 60_000;
        });
        const load_pct = Math.round((minutes / 60 / ((hoursOn(center, day) || 8) * center.capacity)) * 100);
        const date = dayOf(new Date(day).toISOString());
        return load_pct > 100 ? [{ type: 'overload', work_center: center.name, date, load_pct }] : [];
      });
    });
  const missing = () =>
    tables.productionOrders.flatMap((order) =>
      shortages(company, order).map((line) => {
        const coming = tables.purchaseOrders.filter(
          (po) =>
            ['draft', 'confirmed'].includes(po.status) &&
            po.lines.some((one: Row) => one.product_id === line.component_product_id),
        );
        const eta = coming.flatMap((po) => po.expected_delivery_date ?? []).sort()[0] ?? null;
        const { component_name: product, shortage } = line;
        return { type: 'material', po_id: order.id, po_no: order.po_no, product, shortage, eta };
      }),
    );
  const interrupted = () =>
    blocked(tables).flatMap((stop) =>
      planned()
        .filter((one) => one.work_center_id === stop.work_center_id && one.status !== 'done')
        .filter((one) => meets(one, Date.parse(stop.planned_start), Date.parse(stop.planned_end)))
        .map((one) => ({
          type: 'maintenance',
          po_no: orderOf(one).po_no,
          work_center_id: stop.work_center_id,
          req_no: stop.req_no,
        })),
    );

  app.get('/manufacturing/planning/gantt', (c) => {
    sees(c);
    const [from, to] = ['start', 'end'].map((name) => Date.parse(c.req.query(name) ?? ''));
    const operations = planned()
      .filter((one) => meets(one, from, to))
      .map((one) => {
        const order = orderOf(one);
        const isOver = one.status !== 'done' && one.planned_end < now();
        return {
          ...{ kind: 'operation', id: one.id, work_center_id: one.work_center_id, name: one.name, status: one.status },
          ...{ start: one.planned_start, end: one.planned_end, late: isOver || (isOpen(order) && isLate(order)) },
          ...{ po_id: order.id, po_no: order.po_no, product_name: order.product_name },
          ...{ qty: order.planned_qty, uom: order.uom },
        };
      });
    const stops = blocked(tables)
      .filter((one) => meets(one, from, to))
      .map((one) => ({
        ...{ kind: 'maintenance', id: one.id, work_center_id: one.work_center_id, name: one.title },
        ...{ start: one.planned_start, end: one.planned_end, req_no: one.req_no, status: one.status, late: false },
      }));
    const blocks = [...operations, ...stops];
    return c.json({
      now: now(),
      work_centers: tables.workCenters.filter(
        (center) => center.active || blocks.some((one) => one.work_center_id === center.id),
      ),
      blocks,
      conflicts: [...overloads(from, to), ...missing(), ...interrupted()],
      links: tables.productionOrders
        .filter((order) => order.sales_order_id && isOpen(order))
        .map((order) => ({
          ...{ po_id: order.id, po_no: order.po_no, so_id: order.sales_order_id, so_no: order.sales_order_no },
          ...{ customer: order.customer_name, due_date: order.due_date, planned_end: order.planned_end },
          at_risk: isLate(order),
        })),
      unscheduled: tables.productionOrders
        .filter((order) => isOpen(order) && !order.planned_start)
        .map(({ id, po_no, product_name, planned_qty, status, due_date }) => ({
          ...{ id, po_no, product_name, planned_qty, status, due_date },
          has_operations: operationsOf(tables, { id }).length > 0,
        })),
    });
  });

  app.post('/manufacturing/planning/auto', (c) => {
    need(c, 'manufacturing.plan');
    return c.json({ planned_orders: planAll(tables) });
  });
  app.post('/manufacturing/planning/work-orders/:id/move', async (c) => {
    need(c, 'manufacturing.plan');
    const one =
      tables.productionSteps.find((row) => row.id === c.req.param('id')) ??
      refuse(404, 'work_order_not_found', 'Əməliyyat tapılmadı.');
    const { planned_start, work_center_id } = await body(c);
    if (!isOpen(orderOf(one))) refuse(409, 'order_closed', 'Sifariş bağlanıb.');
    if (['done', 'cancelled'].includes(one.status)) refuse(409, 'bad_status', 'Əməliyyat artıq bitib.');
    if (work_center_id && !tables.workCenters.some((row) => row.id === work_center_id)) {
      refuse(404, 'work_center_not_found', 'İş mərkəzi tapılmadı.');
    }
    if (work_center_id) one.work_center_id = work_center_id;
    move(tables, one, Date.parse(planned_start));
    return c.json(one);
  });
}

import type { Company } from './company';
import { body, type Ctx, find, need, notFound, now, type Row } from './kit';

/** Where the queued writes of the phones arrive. What has no workspace of its own yet is only kept. */
export function outbox({ app, tables, options }: Company) {
  const keep = async (c: Ctx, kind: string, more: object = {}) => {
    need(c);
    const record: Row = {
      id: crypto.randomUUID(),
      ...(await body(c)),
      ...more,
      kind,
      captured_at: c.req.header('X-Captured-At') ?? null,
      received_at: now(),
    };
    tables.received.push(record);
    return c.json(record, 201);
  };
  app.post('/sales', (c) => keep(c, 'create_sale'));
  app.post('/field/customer-requests', (c) => keep(c, 'create_customer_request'));
  app.post('/field-payments', (c) => keep(c, 'field_payment'));
  app.post('/courier/orders/:order/:action', (c) => keep(c, `courier_${c.req.param('action')}`));
  app.post('/fixed-assets/counts/:count/scan', (c) => keep(c, 'fa_count_scan'));
  app.post('/manufacturing/shopfloor/work-orders/:order/:action', (c) =>
    keep(c, 'floor_action', { token: c.req.header('X-Operator-Token') ?? null }),
  );
  app.post('/avto/mechanic/jobs/:job/:action', (c) => keep(c, 'avto_timer'));
  app.patch('/avto/service/orders/:order/inspection/:item', (c) => keep(c, 'avto_inspection'));
  app.put('/sales-orders/:id', async (c) => {
    need(c);
    const order = tables.salesOrders.find((o) => o.id === c.req.param('id')) ?? notFound();
    const { order_id, client_ref, ...edit } = await body(c);
    tables.received.push({ id: client_ref, kind: 'order_edit', order_id });
    return c.json(Object.assign(order, edit));
  });
  app.get('/sales-orders/:id', (c) => c.json((need(c), find(tables.salesOrders, c.req.param('id')))));
  app.post('/sync/upload', async (c) => {
    need(c);
    const { ops = [] } = await body(c);
    const rejected = options.rejectSync?.();
    if (!rejected) tables.received.push(...ops.map((op: Row) => ({ ...op, id: op.op_id, received_at: now() })));
    const result = rejected
      ? { status: 'rejected', conflict_reason: rejected }
      : { status: 'applied', conflict_reason: null };
    return c.json({ results: ops.map((op: Row) => ({ op_id: op.op_id, ...result })) });
  });
}

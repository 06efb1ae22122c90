import type { Company } from './company';
import { body, type Ctx, dec, find, fold, mustBe, need, nextNo, now, type Row, refuse } from './kit';
import { fillLines } from './story/orders';

/** Takes sales and shifts as they come, for tests that are about the way there. */
export function tillUnjudged({ app }: Company) {
  app.post('/sales', async (c) => c.json((need(c), await body(c))));
  app.post('/sync/upload', async (c) => {
    need(c);
    const { ops = [] } = await body(c);
    return c.json({ results: ops.map(({ op_id }: Row) => ({ op_id, status: 'applied', conflict_reason: null })) });
  });
}

/** Where the queued writes of the phones arrive, as long as their workspaces have no module of their own. */
export function outbox({ app, tables }: Company) {
  const { customers, customerRequests, payments, products, salesOrders } = tables;
  const activity = (type: string, row: Row, route: string, title: string | null, amount: unknown) =>
    tables.activity.unshift({ id: row.id, type, route, doc_no: row.doc_no, title, amount });
  const nameOf = (id: unknown) => customers.find((c) => c.id === id)?.name ?? null;

  app.post('/field/customer-requests', async (c) => {
    const me = need(c);
    const sent = await body(c);
    const known = customers.find((row) => row.phone === sent.phone);
    if (known) {
      refuse(409, 'duplicate_phone', 'Bu nömrə ilə müştəri var.', { existing_id: known.id, existing_name: known.name });
    }
    const waiting = customerRequests.find((row) => row.phone === sent.phone && row.status === 'pending');
    if (waiting) refuse(409, 'duplicate_request', 'Bu nömrə ilə sorğu gözləyir.', { doc_no: waiting.doc_no });
    const matches = customers
      .filter((row) => fold(row.name) === fold(sent.name))
      .map(({ name, address }) => ({ name, address, reasons: ['name'] }));
    if (matches.length > 0 && !sent.confirm_similar) {
      refuse(409, 'possible_duplicates', 'Oxşar müştəri var.', { matches });
    }
    const request: Row = {
      id: crypto.randomUUID(),
      doc_no: nextNo(customerRequests, 'MS'),
      status: 'pending',
      ...sent,
      customer_name: sent.name,
      created_by: me.id,
      requested_by_name: me.name,
      created_at: now(),
      requested_at: now(),
      possible_duplicates: [],
    };
    customerRequests.unshift(request);
    const replaced = customerRequests.find((r) => r.id === sent.resubmit_of);
    if (replaced) Object.assign(replaced, { resubmitted_by_id: request.id, resubmitted_by_doc_no: request.doc_no });
    return c.json(request, 201);
  });

  app.post('/field-payments', async (c) => {
    const me = need(c);
    const { customer_id, amount, method, client_ref, taken_at } = await body(c);
    const payment: Row = {
      id: crypto.randomUUID(),
      kind: 'request',
      doc_no: nextNo(payments, 'OD'),
      status: 'pending',
      customer_id,
      customer_name: nameOf(customer_id),
      amount: dec(Number(amount) || 0),
      method,
      client_ref,
      taken_by_name: me.name,
      created_at: taken_at ?? now(),
      confirm_status: 'pending',
      customer_confirmed_at: null,
    };
    payments.unshift(payment);
    activity('payment', payment, '/manage/finance/receipts', payment.customer_name, payment.amount);
    return c.json(payment, 201);
  });

  app.get('/sales-orders/:id', (c) => c.json((need(c), find(salesOrders, c.req.param('id')))));
  app.put('/sales-orders/:id', async (c) => {
    need(c, 'sales_orders.write');
    const order = find(salesOrders, c.req.param('id'));
    const { order_id, client_ref, client_at, base_version, lines, ...header } = await body(c);
    if (order.step_index > 0) refuse(409, 'already_approved', 'Sifariş artıq təsdiqlənib.');
    mustBe(order, 'draft', 'submitted');
    if (base_version && base_version !== order.version) refuse(409, 'changed_meanwhile', 'Sifariş bu arada dəyişib.');
    return c.json(Object.assign(order, header, fillLines(products, lines), { version: order.version + 1 }));
  });

  // What has no workspace yet is only kept, among what was received.
  const keep = async (c: Ctx) => {
    need(c);
    return c.json({ ...c.req.param(), ...(await body(c)) });
  };
  app.post('/courier/orders/:order_id/:action{depart|delivered|returned}', keep);
  app.post('/fixed-assets/counts/:count_id/scan', keep);
  app.post('/manufacturing/shopfloor/work-orders/:wo_id/:action', keep);
  app.post('/avto/mechanic/jobs/:job_id/:action', keep);
  app.patch('/avto/service/orders/:wo_id/inspection/:item_id', keep);
}

import type { Company } from './company';
import { body, type Ctx, fold, need, nextNo, now, type Row, refuse } from './kit';

/** Takes sales, payments and shifts as they come, for tests that are about the way there. */
export function tillUnjudged({ app }: Company) {
  for (const path of ['/sales', '/field-payments']) app.post(path, async (c) => c.json((need(c), await body(c))));
  app.post('/sync/upload', async (c) => {
    need(c);
    const { ops = [] } = await body(c);
    return c.json({ results: ops.map(({ op_id }: Row) => ({ op_id, status: 'applied', conflict_reason: null })) });
  });
}

/** Where the queued writes of the phones arrive, as long as their workspaces have no module of their own. */
export function outbox({ app, tables }: Company) {
  const { customers, customerRequests } = tables;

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

import type { Company } from './company';
import { body, type Ctx, need, type Row } from './kit';

/** Takes sales, payments, shifts and what operators do as they come, for tests that are about the way there. */
export function tillUnjudged({ app }: Company) {
  for (const path of ['/sales', '/field-payments', '/manufacturing/shopfloor/work-orders/:id/:action'])
    app.post(path, async (c) => c.json((need(c), await body(c))));
  app.post('/sync/upload', async (c) => {
    need(c);
    const { ops = [] } = await body(c);
    return c.json({ results: ops.map(({ op_id }: Row) => ({ op_id, status: 'applied', conflict_reason: null })) });
  });
}

/** Where the queued writes of the phones arrive, as long as their workspaces have no module of their own. */
export function outbox({ app }: Company) {
  // What has no workspace yet is only kept, among what was received.
  const keep = async (c: Ctx) => {
    need(c);
    return c.json({ ...c.req.param(), ...(await body(c)) });
  };
  app.post('/courier/orders/:order_id/:action{depart|delivered|returned}', keep);
}

import type { Company } from './company';
import { body, need, type Row } from './kit';

const PATHS = [
  '/sales',
  '/field-payments',
  '/manufacturing/shopfloor/work-orders/:id/:action',
  '/courier/orders/:id/:action{depart|delivered|returned}',
];

/** Takes what was queued on a phone as it comes, for tests that are about the way there. */
export function unjudged({ app }: Company) {
  for (const path of PATHS) app.post(path, async (c) => c.json((need(c), await body(c))));
  app.post('/sync/upload', async (c) => {
    need(c);
    const { ops = [] } = await body(c);
    return c.json({ results: ops.map(({ op_id }: Row) => ({ op_id, status: 'applied', conflict_reason: null })) });
  });
}

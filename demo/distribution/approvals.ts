/*
 * Lets approvers list, approve, reject and cancel the settlements of consignment customers. A
 * settlement waits as pending_approval; from there it is approved through postSettlement or
 * rejected, and a posted one can be cancelled through cancelSettlement. Each decision first checks
 * the person with approver and then the current status with waiting.
 */
import type { Company } from '../company';
import { body, type Ctx, choose, find, may, need, type Row, refuse, sum } from '../kit';
import { cancelSettlement, postSettlement, showSettlement } from './posting';

const STATUSES = ['pending_approval', 'posted', 'rejected', 'cancelled'];

/** What becomes of the counts that the agents have sent. */
export function settlementApprovals(company: Company) {
  const { app, tables } = company;
  const { customers, settlements } = tables;

  const asked = (c: Ctx) => {
    const { expeditor_id } = c.req.query();
    // The agent isn't looked up on the settlement but on its customer.
    const rows = expeditor_id
      ? settlements.filter((row) => find(customers, row.customer_id).expeditor_id === expeditor_id)
      : settlements;
    return choose(c, rows, { search: ['doc_no', 'location_name', 'customer_name'], date: 'settlement_date' });
  };
  /** Those whom the settings name, or everybody with the permission. */
  const approver = (c: Ctx) => {
    const me = need(c, 'consignment.settlements.approve');
    const { approver_ids: named } = tables.consignmentSettings[0];
    // An empty list lets in everybody with the permission. Once names are set, the permission
    // alone isn't enough, except for someone who holds '*'.
    if (named.length > 0 && !named.includes(me.id) && !may(me, '*')) refuse(403, 'forbidden', 'İcazəniz yoxdur.');
    return me;
  };
  app.get('/consignment/settlement-approvals/counts', (c) => {
    need(c, 'consignment.view', 'consignment.settlements.approve');
    const rows = asked(c);
    // Statuses without any settlement are still present, with 0.
    return c.json(
      Object.fromEntries(STATUSES.map((status) => [status, sum(rows, (row) => Number(row.status === status))])),
    );
  });
  app.get('/consignment/settlement-approvals', (c) => {
    approver(c);
    // Without a status in the query, those awaiting a decision are shown, so pending_approval must
    // stay first in STATUSES; waiting relies on that too.
    const { status = STATUSES[0] } = c.req.query();
    return c.json(asked(c).filter((row) => row.status === status));
  });

  // Guards against deciding twice: once a settlement is approved or rejected, a second attempt
  // gets 409.
  const waiting = (c: Ctx, status = STATUSES[0]): Row => {
    const row = find(settlements, c.req.param('id'));
    if (row.status !== status) refuse(409, 'bad_status', 'Hesablaşmanın vəziyyəti dəyişib.');
    return row;
  };
  app.post('/consignment/settlements/:id/approve', async (c) => {
    const me = approver(c);
    const { lines = [] } = await body(c);
    return c.json(showSettlement(company, postSettlement(company, waiting(c), me, lines)));
  });
  app.post('/consignment/settlements/:id/reject', async (c) => {
    const me = approver(c);
    const { reason } = await body(c);
    // A reason of mere spaces is refused too, before the settlement is touched.
    if (!reason?.trim()) refuse(422, 'reason_required', 'Səbəbi yazın.');
    const decided = { decided_at: new Date().toISOString(), decided_by_name: me.name };
    // Rejecting only marks the settlement itself; nothing is posted, so there is nothing to undo.
    return c.json(Object.assign(waiting(c), { status: 'rejected', reject_reason: reason, ...decided }));
  });
  app.post('/consignment/settlements/:id/cancel', async (c) => {
    const me = approver(c);
    const { reason } = await body(c);
    if (!reason?.trim()) refuse(422, 'reason_required', 'Səbəbi yazın.');
    // Only a posted settlement can be cancelled; a pending one has to be rejected instead.
    return c.json(showSettlement(company, cancelSettlement(company, waiting(c, 'posted'), me, reason)));
  });
}

/*
 * Lists what salespeople have asked for on their deals and records the decision. `show` joins each
 * request with its deal and car when it is read, so margin and days in stock follow the car's
 * present state. A decision is written to the request alone; deal and car are not changed here.
 */
import type { Company } from '../company';
import { body, find, may, need, now, type Row, refuse } from '../kit';
import type { Person } from '../people';
import { daysInStock, landedCost, marginAt, named, SEES_SALES } from './carBook';

const CLOSED_BY = { true: 'approved', false: 'rejected' };

/** What the salespeople ask the owner, and what he says to it. */
export function approvals({ app, tables }: Company) {
  const show = (row: Row, me: Person) => {
    const deal = find(tables.avtoDeals, row.deal_id);
    const car = find(tables.avtoCars, deal.vehicle_id);
    // Reckoned from the price asked for, not the list price. It is also null while the car has no
    // costs.
    const margin = may(me, 'avto.approve', 'avto.costs') ? marginAt(car, row.data.price) : null;
    const { id, kind, status, data, requested_by, request_note, created_at, decision_note } = row;
    // The percentage is of the landed cost, to one decimal: 1500 on 20000 gives 7.5.
    return {
      ...{ id, kind, status, data, requested_by, request_note, created_at, decision_note },
      ...{ vehicle: named(car), customer: deal.customer, deal: { doc_no: deal.doc_no } },
      margin: margin === null ? null : margin.toFixed(2),
      margin_pct: margin === null ? null : Math.round((margin / landedCost(car)) * 1000) / 10,
      days_in_stock: daysInStock(car),
    };
  };
  app.get('/avto/approvals', (c) => {
    const me = need(c, ...SEES_SALES);
    const status = c.req.query('status') ?? 'pending';
    return c.json(tables.avtoApprovals.filter((row) => row.status === status).map((row) => show(row, me)));
  });
  app.post('/avto/approvals/:id/decide', async (c) => {
    const me = need(c, 'avto.approve');
    const row = find(tables.avtoApprovals, c.req.param('id'));
    // A request is decided once; without this a second call would overwrite the first answer.
    if (row.status !== 'pending') refuse(409, 'already_decided', 'Artıq qərar verilib.');
    const { approve, note } = await body(c);
    // A missing `approve` counts as a rejection.
    const status = CLOSED_BY[approve ? 'true' : 'false'];
    Object.assign(row, { status, decision_note: note ?? null, decided_by: me.name, decided_at: now() });
    return c.json(show(row, me));
  });
}

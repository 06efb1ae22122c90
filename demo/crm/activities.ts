import type { Company } from '../company';
import { body, type Ctx, day, dayOf, find, need, now, type Row, refuse } from '../kit';
import { crmBook } from './book';

/** What is done for leads and deals, and the day of who does it. */
export function crmActivities(company: Company) {
  const { app, tables } = company;
  const book = crmBook(company);
  const leadOf = (id?: string | null): Row | undefined => tables.crmLeads.find((one) => one.id === id);
  const openOne = (id: string) => {
    const one = find(tables.crmActivities, id);
    if (one.status !== 'open') refuse(409, 'activity_closed', 'It is closed already');
    return one;
  };

  app.get('/crm/my-day', (c) => {
    const me = need(c);
    const mine = tables.crmActivities.filter((one) => one.owner_id === me.id);
    const open = mine
      .filter((one) => one.status === 'open')
      .map(book.activity)
      .sort((a, b) => String((a as Row).due_at).localeCompare(String((b as Row).due_at))) as Row[];
    const due = open.filter((one) => !one.needs_result);
    const leads = tables.crmLeads.filter((one) => one.owner_id === me.id && book.isOpenLead(one));
    const done: Record<string, number> = {};
    for (const one of mine) if (book.isToday(one.done_at)) done[one.kind] = (done[one.kind] ?? 0) + 1;
    const isNew = (lead: Row) =>
      dayOf(lead.created_at) >= day(-3) && !tables.crmActivities.some((one) => one.lead_id === lead.id && one.done_at);
    return c.json({
      open_leads: leads.length,
      done_today: done,
      results: open.filter((one) => one.needs_result),
      overdue: due.filter((one) => one.overdue),
      today: due.filter((one) => !one.overdue && book.isToday(one.due_at)),
      upcoming: due.filter((one) => !one.overdue && !book.isToday(one.due_at)),
      no_next_step: leads.map(book.listed).filter((one) => one.no_next_step),
      new_leads: leads.filter(isNew).map(book.listed),
    });
  });

  app.get('/crm/activities/:id', (c) =>
    c.json((need(c), book.activity(find(tables.crmActivities, c.req.param('id'))))),
  );
  app.post('/crm/activities', async (c) => {
    const me = need(c);
    const { next, done, completes_id, standalone: _, skip_next: __, call_direction: ___, ...fields } = await body(c);
    if (fields.ends_at && fields.ends_at <= fields.due_at) refuse(422, 'ends_before_start', 'It ends before it starts');
    const lead = leadOf(fields.lead_id);
    const planned = completes_id ? openOne(completes_id) : null;
    if (!done) return c.json(book.activity(book.plan({ ...fields, owner_id: me.id })), 201);
    const { lead_id = null, deal_id = null, note = null, kind, subject, due_at = null, ends_at = null } = fields;
    if (kind === 'note') {
      if (next) book.plan({ ...next, lead_id, deal_id, owner_id: me.id });
      const row = { kind, subject, note, lead_id, deal_id, status: 'done', done_at: now(), owner_id: me.id };
      return c.json(book.activity(book.plan({ ...row, outcome: fields.outcome })), 201);
    }
    const one = planned ?? book.plan({ kind, subject, note, lead_id, deal_id, due_at, ends_at, owner_id: me.id });
    try {
      book.complete(one, lead, { ...fields, next }, me);
    } catch (e) {
      if (!planned) tables.crmActivities.splice(tables.crmActivities.indexOf(one), 1);
      throw e;
    }
    return c.json(book.activity(one), 201);
  });
  const acted = (c: Ctx) => openOne(c.req.param('id') as string);
  app.post('/crm/activities/:id/done', async (c) => {
    const me = need(c);
    const one = acted(c);
    book.complete(one, leadOf(one.lead_id), { ...(await body(c)), deal_id: one.deal_id }, me);
    return c.json(book.activity(one));
  });
  app.post('/crm/activities/:id/cancel', (c) => {
    need(c);
    return c.json(book.activity(Object.assign(acted(c), { status: 'cancelled' })));
  });
}

/*
 * Lists, exports, shows and adds leads. The list and the export share asked, which takes the leads
 * the user may see, searches, filters and sorts them, and then inStatus, which narrows them to one
 * status. That last step is kept apart so that the list can count the leads of every status before
 * one is picked.
 */
import type { Company } from '../company';
import { body, type Ctx, day, dayOf, find, need, notFound, type Row, refuse, search, slice } from '../kit';
import { sheet } from '../sheet';
import { crmBook } from './book';

const DAYS = 86_400_000;
const FIELDS = ['doc_no', 'name', 'company', 'phone', 'email', 'city'];

export function crmLeads(company: Company) {
  const { app, tables } = company;
  const book = crmBook(company);
  const asked = (c: Ctx): Row[] => {
    const me = need(c);
    const { q, mine, state = 'open', source_id, next_step, meeting, idle_days, sort = 'next' } = c.req.query();
    const fits = search(book.leadsOf(me), q, FIELDS).filter((lead) => {
      // Merged leads appear only when all states are asked for.
      if (lead.merged_into_id && state !== 'all') return false;
      const row = book.listed(lead);
      const due = dayOf(row.next_activity_at);
      // A week also takes in today and what is overdue, as it only sets a latest day. A next_step
      // that is not one of these keys matches no lead.
      const next: Record<string, boolean> = {
        overdue: row.overdue,
        today: due === day(),
        week: !!due && due <= day(7),
        none: row.no_next_step,
      };
      return (
        (!mine || lead.owner_id === me.id) &&
        (state === 'all' || row.is_open === (state === 'open')) &&
        (!source_id || lead.source_id === source_id) &&
        (!next_step || next[next_step]) &&
        (!meeting || !!row.next_meeting_at === (meeting === 'yes')) &&
        (!idle_days || Date.now() - Date.parse(row.last_activity_at) >= Number(idle_days) * DAYS)
      );
    });
    const keys: Record<string, (lead: Row) => string> = {
      // Times are sorted as text, and '9999' puts leads with nothing planned after all real years.
      next: (lead) => book.listed(lead).next_activity_at ?? '9999',
      name: (lead) => lead.company ?? lead.name,
      meeting: (lead) => book.listed(lead).next_meeting_at ?? '9999',
      activity: (lead) => book.listed(lead).last_activity_at,
    };
    const key = keys[sort];
    // An unknown sort, such as 'created', leaves the order in which the book gave the leads.
    return key ? [...fits].sort((a, b) => key(a).localeCompare(key(b))) : fits;
  };

  const inStatus = (c: Ctx, rows: Row[]) => {
    const { status_id } = c.req.query();
    return status_id ? rows.filter((lead) => lead.status_id === status_id) : rows;
  };

  app.get('/crm/leads', (c) => {
    const all = asked(c);
    const rows = inStatus(c, all);
    const counts: Record<string, number> = {};
    // Counted over all, before the status filter, so the other statuses keep their numbers when
    // one is chosen. total is counted after that filter but before the page is cut.
    for (const { status_id } of all) counts[status_id] = (counts[status_id] ?? 0) + 1;
    return c.json({ items: slice(c, rows).map(book.listed), total: rows.length, counts });
  });
  app.get('/crm/leads/export.xlsx', (c) => {
    const rows = inStatus(c, asked(c)).map(book.listed);
    return sheet(c, [
      ['Nömrə', 'Şirkət', 'Ad', 'Telefon'],
      ...rows.map((row) => [row.doc_no, row.company, row.name, row.phone]),
    ]);
  });
  app.get('/crm/leads/:id', (c) => {
    const me = need(c);
    const lead = find(tables.crmLeads, c.req.param('id'));
    // The lead is compared as an object, so leadsOf has to return the rows of the table and not
    // copies.
    return c.json(book.leadsOf(me).includes(lead) ? book.leadCard(lead) : notFound());
  });
  app.post('/crm/leads', async (c) => {
    const me = need(c);
    const { next, force, owner_id, ...fields } = await body(c);
    if (!String(fields.name ?? '').trim()) refuse(422, 'name_required', 'A name is needed');
    const found = book.duplicatesOf(fields);
    // The matches go along with the refusal, so the user can look at them and send the same lead
    // again with force.
    if (!force && found.leads.length + found.customers.length > 0)
      refuse(409, 'duplicate_lead', 'There is such a lead already', found);
    const lead = book.newLead({ ...fields, owner_id: owner_id ?? me.id }, me.name);
    if (next) book.plan({ ...next, lead_id: lead.id, owner_id: lead.owner_id });
    return c.json(book.leadCard(lead), 201);
  });
}

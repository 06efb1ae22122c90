/*
 * Serves the changes to a lead after it was made, and the saved views of the lead list. A route
 * finds its lead through live, which hides leads the user may not see and refuses merged ones,
 * then changes the row in place, logs an event and answers with the lead card. Activities follow
 * their lead: they are cancelled, handed over or passed to the customer along with it. The saved
 * views are set up as soon as leadWork is called and name a lead source by place, so crmMeta has
 * to run before it.
 */
import type { Company } from '../company';
import { body, type Ctx, dayOf, find, may, need, notFound, now, type Row, refuse, uuid } from '../kit';
import { crmBook, SEES_ALL } from './book';

/** What is done with a lead: moved on, given to somebody, merged, made a customer. */
export function leadWork(company: Company) {
  const { app, tables } = company;
  const book = crmBook(company);
  const seen = (c: Ctx): Row => {
    const me = need(c);
    return book.leadsOf(me).find((lead) => lead.id === c.req.param('id')) ?? notFound();
  };
  // A merged lead can still be found by seen, but nothing more may be done with it; its work goes
  // on in the lead that took it in.
  const live = (c: Ctx) => {
    const lead = seen(c);
    if (lead.merged_into_id) refuse(409, 'lead_merged', 'It is a part of another lead');
    return lead;
  };
  /** Closes what is planned for a lead that needs nothing more. */
  function closeActivities(lead: Row, why: string, by: string | null, customer_id: string | null = null) {
    const open = book.openOf(lead.id);
    // With a customer the activities stay open and only gain the customer; without one they are
    // cancelled. The event carries the same split, so 3 open calls give to_customer 3 or cancelled
    // 3, and nothing is logged when none was open.
    for (const one of open) Object.assign(one, customer_id ? { customer_id } : { status: 'cancelled' });
    const n = open.length;
    const meta = customer_id ? { to_customer: n, cancelled: 0 } : { to_customer: 0, cancelled: n };
    if (n > 0) book.event(lead.id, 'acts_closed', { message: why, meta }, by);
  }

  app.patch('/crm/leads/:id', async (c) => {
    const lead = live(c);
    const sent = await body(c);
    // The name has to be sent with every edit, even when it stays the same.
    if (!String(sent.name ?? '').trim()) refuse(422, 'name_required', 'A name is needed');
    const text = (value: unknown) => String(value ?? '');
    // Compared as text, so null against an empty field or 5 against '5' is no change. This has to
    // happen before Object.assign below, which overwrites the old values.
    const changed = Object.keys(sent).filter((name) => text(sent[name]) !== text(lead[name]));
    // The history names fields without their ending, so source_id is logged as source.
    const fields = changed.map((name) => name.replace(/_id$/, '')).join(', ');
    if (fields) book.event(lead.id, 'edit', { message: fields }, need(c).name);
    return c.json(book.leadCard(Object.assign(lead, sent)));
  });

  app.post('/crm/leads/:id/status', async (c) => {
    const me = need(c);
    const lead = live(c);
    const { status_id, note, lost_reason_id, due_at, material, material_sent, dev_ref, trial_until } = await body(c);
    const to = find(tables.leadStatuses, status_id);
    const lost = to.kind === 'lost';
    if (lost && !lost_reason_id) refuse(422, 'lost_reason_required', 'Why was it lost?');
    // Only an open status asks for a next action; a won, lost or junk one counts as 'none'
    // whatever is stored with it.
    const action = to.kind === 'open' ? to.action : 'none';
    // The lost reason and note are cleared on a move to any status that is not lost, so a lead
    // that is taken up again does not keep them. Material, dev_ref and the trial date are written
    // only when sent, and tries goes up by one on each move to a 'retry' status, starting from 0.
    book.moveLead(lead, to, me, note, {
      ...{ lost_reason_id: lost ? lost_reason_id : null, lost_note: lost ? note : null },
      ...(material && { material, material_sent_at: material_sent ? now() : null }),
      ...(dev_ref && { dev_ref }),
      ...(trial_until && { trial_until }),
      ...(action === 'retry' && { tries: (lead.tries ?? 0) + 1 }),
    });
    if (due_at) {
      // Actions without a subject of their own, such as 'trial' or 'callback', get the general one
      // for calling again.
      const subject = { material: 'Materialı soruşmaq', dev: 'Tələbi soruşmaq', offer: 'Təklifi soruşmaq' };
      book.plan({
        ...{ kind: 'call', subject: (subject as Record<string, string>)[action] ?? 'Yenidən zəng' },
        ...{ due_at, lead_id: lead.id, owner_id: lead.owner_id ?? me.id },
      });
    }
    if (to.kind !== 'open') closeActivities(lead, to.name, me.name);
    return c.json(book.leadCard(lead));
  });

  app.post('/crm/leads/:id/material-sent', (c) => {
    const lead = live(c);
    // A second call keeps the time of the first.
    return c.json(book.leadCard(Object.assign(lead, { material_sent_at: lead.material_sent_at ?? now() })));
  });

  // Hands a lead over together with its open activities. With no new owner the lead is left
  // without one, but the activities stay with whoever had them, so planned work keeps a person.
  const give = (lead: Row, owner_id: string | null, by: string | null) => {
    book.event(lead.id, 'owner', { meta: { to: book.userName(owner_id) } }, by);
    for (const one of book.openOf(lead.id)) one.owner_id = owner_id ?? one.owner_id;
    return Object.assign(lead, { owner_id });
  };
  app.post('/crm/leads/:id/owner', async (c) => {
    const me = need(c, ...SEES_ALL);
    return c.json(book.leadCard(give(live(c), (await body(c)).owner_id, me.name)));
  });
  app.post('/crm/leads/bulk-owner', async (c) => {
    const me = need(c, ...SEES_ALL);
    const { lead_ids, owner_id } = await body(c);
    // Leads that already belong to this owner are left out, so sending the same list twice logs
    // nothing new and gives changed as 0.
    const changed = tables.crmLeads.filter((lead) => lead_ids.includes(lead.id) && lead.owner_id !== owner_id);
    for (const lead of changed) give(lead, owner_id, me.name);
    return c.json({ changed: changed.length });
  });

  app.post('/crm/leads/:id/merge', async (c) => {
    const me = need(c);
    const lead = live(c);
    // The lead in the path stays and takes in the one named in the body. Neither may be merged
    // already, and a lead can't be merged into itself.
    const other = find(tables.crmLeads, (await body(c)).other_id);
    if (other === lead || other.merged_into_id) refuse(409, 'lead_merged', 'It is a part of another lead');
    for (const table of [tables.crmActivities, tables.crmDeals])
      for (const row of table) if (row.lead_id === other.id) row.lead_id = lead.id;
    // Only gaps are filled: a phone that the lead has stays, and an empty email is taken from the
    // other. The customer is never carried over.
    const missing = Object.entries(other).filter(([name, value]) => value && !lead[name] && name !== 'customer_id');
    Object.assign(lead, Object.fromEntries(missing));
    // Set only after the gaps were filled. Set earlier, it would count as a value the lead lacks,
    // and the lead would be marked as merged into itself.
    other.merged_into_id = lead.id;
    book.event(lead.id, 'merge', { message: other.doc_no }, me.name);
    return c.json(book.leadCard(lead));
  });

  app.post('/crm/leads/:id/convert', async (c) => {
    const me = need(c);
    const lead = live(c);
    if (lead.customer_id) refuse(409, 'lead_converted', 'It is a customer already');
    const { customer_id } = await body(c);
    // Linking to an existing customer needs no further right; only making a new one does. It is
    // checked before anything is changed.
    if (!customer_id && !may(me, 'customers.write')) refuse(403, 'forbidden', 'No right to make customers');
    const customer = customer_id ? find(tables.customers, customer_id) : newCustomer(lead);
    const won = tables.leadStatuses.find((one) => one.kind === 'won' && one.is_active);
    if (won && lead.status_id !== won.id) book.moveLead(lead, won, me);
    lead.customer_id = customer.id;
    // A deal that already names a customer keeps it.
    for (const deal of tables.crmDeals) if (deal.lead_id === lead.id) deal.customer_id ??= customer.id;
    book.event(lead.id, 'convert', { message: customer.name }, me.name);
    // The customer's id makes this pass the open activities on and not cancel them.
    closeActivities(lead, customer.name, me.name, customer.id);
    return c.json(book.leadCard(lead));
  });
  function newCustomer(lead: Row): Row {
    const { customers } = tables;
    const row = {
      ...{ id: uuid(`customer of ${lead.id}`), doc_no: `M-${1001 + customers.length}`, status: 'active' },
      ...{ name: lead.company ?? lead.name, contact_person: lead.name, phone: lead.phone, email: lead.email ?? null },
      ...{ tax_id: lead.voen ?? null, address: lead.city ?? null, created_at: now(), payment_terms: 'cash' },
      ...{ advance_amount: '0.00', points_balance: 0, last_sale_at: null, credit_limit: null },
    } as Row;
    customers.push(row);
    return row;
  }

  // ---------------------------------------------------------------- the views that people have saved

  const view = (name: string, owner: string, shared: boolean, filters: object): Row => ({
    ...{ id: uuid(`crm view ${name}`), name, owner_id: uuid(`person ${owner}`), shared, filters },
  });
  tables.crmViews = [
    view('Sərgidən gələnlər', 'sales-head', true, { source: tables.leadSources[3].id, sort: 'created' }),
    view('Bu həftə', 'seller', false, { next: 'week', mine: '1' }),
    view('İtirilənlər', 'owner', false, { state: 'closed' }),
  ];
  // The owner's id is not sent out; the reader only learns whether the view is their own.
  const shown = (c: Ctx, { owner_id, ...row }: Row) => ({ ...row, mine: owner_id === need(c).id });
  app.get('/crm/views', (c) => {
    const me = need(c);
    const rows = tables.crmViews.filter((row) => row.shared || row.owner_id === me.id);
    return c.json(rows.map((row) => shown(c, row)));
  });
  app.post('/crm/views', async (c) => {
    const me = need(c);
    const { name, filters, shared } = await body(c);
    // Without these rights a view that was meant to be shared is saved as a private one, with no
    // error.
    const row = { id: crypto.randomUUID(), name, filters, shared: shared && may(me, ...SEES_ALL), owner_id: me.id };
    tables.crmViews.push(row);
    return c.json(shown(c, row), 201);
  });
  app.delete('/crm/views/:id', (c) => {
    const me = need(c);
    const row = find(tables.crmViews, c.req.param('id'));
    // Others can see a shared view but not remove it.
    if (row.owner_id !== me.id) refuse(403, 'forbidden', 'Only its owner may');
    tables.crmViews.splice(tables.crmViews.indexOf(row), 1);
    return c.body(null, 204);
  });
}

/** Whether a day lies in a period, of which each end may be open. */
export const inPeriod = (instant: string | null | undefined, from?: string, to?: string) => {
  // Both ends belong to the period. Without a date the answer is false, even when both ends are
  // open.
  const date = dayOf(instant);
  return !!date && (!from || date >= from) && (!to || date <= to);
};

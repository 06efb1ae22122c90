/*
 * Works out what each marketing campaign costs and brings in, and serves that over HTTP. Nothing
 * of this is stored on the campaign: leads, finance documents and receivables are read afresh on
 * each call and joined through campaign_id and customer_id. The figures helper does the joining,
 * and the single card, the list, the report and the monthly view are built on it, with cost values
 * turned to null for people who may not see them. The campaigns table is filled here, and the
 * channel setup reads its first row, so this has to run before that.
 */
import type { Company } from '../company';
import { body, choose, day, dec, done, find, groups, may, need, type Row, refuse, round2, sum, uuid } from '../kit';
import type { Person } from '../people';
import { sheet } from '../sheet';
import { crmBook } from './book';

const MANAGES = ['crm.campaigns', 'crm.settings'];
const SEES_COSTS = [...MANAGES, 'accounting.view'];
/**
 * The two numbers are handed to day() to make the start and end dates, and a null end leaves the
 * campaign open. The last object is spread over the defaults, so a budget of '900.00' there
 * replaces the common '600.00', and an explicit null means no budget.
 */
const CAMPAIGNS: [name: string, channel: string, status: string, from: number, until: number | null, more?: object][] =
  [
    ['Bahar endirimləri', 'instagram', 'active', -60, 30, { description: 'Yeni mağazalar üçün ilk sifarişə endirim' }],
    ['Yeni müştərilər', 'google', 'active', -120, null, { budget: '900.00' }],
    ['Ramazan süfrəsi', 'facebook', 'draft', 20, 50, { budget: '1000.00', currency: 'USD' }],
    ['Keçən ilin reklamı', 'tiktok', 'completed', -400, -300],
    ['Sərgi 2019', 'other', 'cancelled', -700, null, { budget: null }],
    ['Yay kampaniyası', 'instagram', 'draft', 60, null, { budget: null }],
  ];

/** The lines of finance documents that name a campaign. */
export function campaignCosts(tables: Company['tables'], id: string): Row[] {
  // Turns one kind of document into cost rows. The net callback gets the document and the matching
  // line, or null when the campaign is named only on the document itself.
  const own = (rows: Row[], kind: string, net: (row: Row, line: Row | null) => unknown) =>
    rows.flatMap((row) => {
      const lines: Row[] = (row.lines ?? []).filter((line: Row) => line.campaign_id === id);
      // Lines win over the document, so a cost is not taken from both. An invoice with three
      // lines, two of them for this campaign, gives two rows; one that names the campaign only at
      // its head gives a single row from [null]; otherwise it gives none.
      const found = lines.length > 0 ? lines : row.campaign_id === id ? [null] : [];
      // Any status other than posted or cancelled is reported as committed. The paid value stays
      // null except for expense documents whose payment method is not 'ap'.
      return found.map((line) => ({
        ...{ id: line?.id ?? row.id, kind, doc_no: row.doc_no, supplier_name: row.supplier_name ?? null },
        ...{ date: row.doc_date ?? row.created_at?.slice(0, 10), ad_id: line?.crm_ad_id ?? null },
        description: line?.description ?? row.memo ?? null,
        status: { posted: 'posted', cancelled: 'cancelled' }[row.status as string] ?? 'committed',
        amount: dec(Number(net(row, line))),
        paid: row.payment_method === 'ap' || kind !== 'expense_document' ? null : dec(row.net_amount ?? 0),
      }));
    });
  // A missing quantity counts as 1 and a missing price as 0, so 3 at 20.00 comes to 60, and a line
  // with only a price of 20.00 comes to 20.
  const byLine = (_: Row, line: Row | null) => Number(line?.qty ?? 1) * Number(line?.unit_price ?? 0);
  // Only purchase orders may stay as committed; invoices and expenses that are neither posted nor
  // cancelled drop out here. Cancelled rows are kept: they add to no total, but they still show
  // that the campaign is in use.
  return [
    ...own(tables.supplierInvoices, 'supplier_invoice', byLine),
    ...own(tables.expenses, 'expense_document', (row, line) => line?.amount ?? row.net_amount),
    ...own(tables.purchaseOrders, 'purchase_order', (row) => row.total),
  ].filter((row) => row.status !== 'committed' || row.kind === 'purchase_order');
}

/** What is done to be known, what it costs, and what it brings. */
export function campaigns(company: Company) {
  const { app, tables } = company;
  tables.campaigns = CAMPAIGNS.map(([name, channel, status, from, until, more], i) => ({
    ...{
      id: uuid(`campaign ${i}`),
      doc_no: `KP-${1001 + i}`,
      name,
      channel,
      status,
      budget: '600.00',
      currency: 'AZN',
    },
    ...{ start_date: day(from), end_date: until === null ? null : day(until), description: null, ...more },
  }));

  const costsOf = (id: string) => campaignCosts(tables, id);
  // Dates are compared as text, which is right only while both sides are written year first, as in
  // 2024-03-05. Both ends are included and a missing end is open, but a row without a date is
  // outside even when no period is given.
  const within = (date: string | null | undefined, { from, to }: Record<string, string | undefined>) =>
    !!date && (!from || date >= from) && (!to || date <= to);
  const leadsOf = (id: string) => tables.crmLeads.filter((lead) => lead.campaign_id === id);
  /** What was sold to the customer that a lead has become, since it came. */
  const salesTo = ({ customer_id, created_at }: Row) =>
    tables.receivables.filter((row) => row.customer_id === customer_id && row.date >= created_at.slice(0, 10));
  // Leads without a customer are dropped first, because salesTo compares customer ids and an empty
  // one could match receivables that have none.
  const salesOf = (id: string) =>
    leadsOf(id)
      .filter((lead) => lead.customer_id)
      .flatMap(salesTo);

  // Leads are placed in the period by the day they came, costs and sales by their own dates. A
  // lead from January whose customer buys in March therefore adds a lead to January and revenue to
  // March.
  function figures(one: Row, costs: boolean, period: Record<string, string | undefined> = {}) {
    const leads = leadsOf(one.id).filter((lead) => within(lead.created_at.slice(0, 10), period));
    const won = leads.filter((lead) => lead.customer_id);
    const rows = costsOf(one.id).filter((row) => within(row.date, period));
    const of = (status: string, name = 'amount') =>
      sum(
        rows.filter((row) => row.status === status),
        (row) => row[name] ?? 0,
      );
    // Cancelled rows fall into neither sum.
    const [actual, committed] = [of('posted'), of('committed')];
    const sold = salesOf(one.id).filter((row) => within(row.date, period));
    const revenue = sum(sold, (row) => row.amount);
    // Gives null rather than dividing by zero, and also null when costs are hidden. With 150 spent
    // and 4 leads the cost per lead is 37.5.
    const each = (count: number) => (costs && count > 0 ? dec(actual / count) : null);
    const budget = Number(one.budget ?? 0);
    // Conversion is a percentage with one decimal: 3 customers from 7 leads is 1000 * 3 / 7 =
    // 428.57, rounded to 429, then 42.9. Budget use is a whole percentage: 150 spent of 600 gives
    // 25. Ratios with nothing to divide by are null, not 0.
    return {
      ...{ leads: leads.length, customers: won.length, revenue: dec(revenue) },
      conversion: leads.length > 0 ? Math.round((1000 * won.length) / leads.length) / 10 : null,
      actual_cost: costs ? dec(actual) : null,
      roas: costs && actual > 0 ? round2(revenue / actual) : null,
      ...{ cost_per_lead: each(leads.length), cost_per_customer: each(won.length) },
      budget_used: costs && budget > 0 ? Math.round((100 * actual) / budget) : null,
      ...{ committed_cost: costs ? dec(committed) : null, paid: costs ? dec(of('posted', 'paid')) : null },
    };
  }
  const seesCosts = (me: Person) => may(me, ...SEES_COSTS);
  // The in_use counts ignore both period and permission, since deletion relies on them. A null
  // cost can mean hidden or nothing to show, and can_see_costs tells the two apart.
  const card = (one: Row, me: Person) => ({
    ...one,
    ...figures(one, seesCosts(me)),
    can_see_costs: seesCosts(me),
    in_use: {
      leads: leadsOf(one.id).length,
      customers: leadsOf(one.id).filter((lead) => lead.customer_id).length,
      costs: costsOf(one.id).length,
    },
  });

  // This path and the report are registered before "/crm/campaigns/:id", or their last word would
  // be taken for an id.
  app.get('/crm/campaigns/options', (c) => {
    need(c);
    const all = c.req.query('include_closed') === 'true';
    const rows = tables.campaigns.filter((one) => all || ['draft', 'active'].includes(one.status));
    return c.json(rows.map(({ id, doc_no, name, status }) => ({ id, doc_no, name, status })));
  });
  app.get('/crm/campaigns/report', (c) => {
    const me = need(c);
    const { from, to, status, xlsx } = c.req.query();
    const rows = tables.campaigns.filter((one) => !status || one.status === status);
    // Only the four named fields and the figures go out; the rest of the campaign is passed to
    // figures but not returned.
    const items = rows.map(({ id, doc_no, name, budget, ...one }) => ({
      ...{ id, doc_no, name, budget },
      ...figures({ id, budget, ...one }, seesCosts(me), { from, to }),
    }));
    if (xlsx)
      return sheet(c, [['Kampaniya', 'Lid', 'Gəlir'], ...items.map((one) => [one.name, one.leads, one.revenue])]);
    // Hidden costs are null and are summed as 0, which is why the total below asks seesCosts again
    // instead of showing a false zero.
    const all = (name: 'leads' | 'customers' | 'revenue' | 'actual_cost') => sum(items, (one) => one[name] ?? 0);
    // The overall ratios are made from these sums, not by averaging the rows. A campaign with 1
    // customer from 2 leads and one with 0 from 8 give 10 percent together, not 25.
    const [leads, customers, revenue, cost] = [all('leads'), all('customers'), all('revenue'), all('actual_cost')];
    return c.json({
      items,
      total: {
        ...{ leads, customers, revenue: dec(revenue), actual_cost: seesCosts(me) ? dec(cost) : null },
        conversion: leads > 0 ? Math.round((1000 * customers) / leads) / 10 : null,
        roas: seesCosts(me) && cost > 0 ? round2(revenue / cost) : null,
      },
    });
  });
  app.get('/crm/campaigns', (c) => {
    need(c);
    const rows = choose(c, tables.campaigns, { search: ['name', 'doc_no'], filters: ['status', 'channel'] });
    // Costs are switched off here for everybody, so the list holds null cost figures even for
    // those who see them on the card.
    return c.json({ items: rows.map((one) => ({ ...one, ...figures(one, false) })) });
  });
  app.get('/crm/campaigns/:id', (c) => c.json(card(find(tables.campaigns, c.req.param('id')), need(c))));
  const { listed } = crmBook(company);
  // The comma makes the permission check run before the leads are collected. The campaign itself
  // is not looked up, so an unknown id gives an empty list.
  app.get('/crm/campaigns/:id/leads', (c) => c.json((need(c), leadsOf(c.req.param('id')).map(listed))));
  app.get('/crm/campaigns/:id/customers', (c) => {
    need(c);
    const won = leadsOf(c.req.param('id')).filter((lead) => lead.customer_id);
    return c.json(
      won.map((lead) => {
        const { id, doc_no, name } = find(tables.customers, lead.customer_id);
        const revenue = dec(sum(salesTo(lead), (row) => row.amount));
        return { id, doc_no, name, originating_lead_doc_no: lead.doc_no, acquired_at: lead.status_changed_at, revenue };
      }),
    );
  });
  app.get('/crm/campaigns/:id/costs', (c) => {
    // The right to see costs is demanded at the door, so figures can be asked for them without a
    // further check.
    need(c, ...SEES_COSTS);
    const one = find(tables.campaigns, c.req.param('id'));
    const { actual_cost: actual, committed_cost: committed, paid } = figures(one, true);
    return c.json({ actual, committed, paid, rows: costsOf(one.id) });
  });
  app.get('/crm/campaigns/:id/performance', (c) => {
    const me = need(c);
    const one = find(tables.campaigns, c.req.param('id'));
    const { from, to } = c.req.query();
    // Collects every day on which something happened: a lead came, a cost was dated or a sale was
    // made. The months are drawn from these, so a quiet month has no entry.
    const dates = [
      ...leadsOf(one.id).map((lead) => lead.created_at),
      ...[...costsOf(one.id), ...salesOf(one.id)].map((row) => row.date),
    ]
      .map((date) => date.slice(0, 10))
      .filter((date) => within(date, { from, to }));
    const months = groups(dates.sort(), (date) => date.slice(0, 7)).map(([month]) => month);
    return c.json({
      ...figures(one, seesCosts(me), { from, to }),
      monthly: months.map((month) => {
        // Narrows the month to the asked period by taking the later start and the earlier end. For
        // 2024-03 with from 2024-03-10 and no to, it runs from 2024-03-10 to 2024-03-31. Day 31
        // also serves shorter months, as the text comparison needs no real date.
        const period = { from: [`${month}-01`, from ?? ''].sort()[1], to: [`${month}-31`, to ?? '9999'].sort()[0] };
        const { actual_cost: cost, leads, customers, revenue } = figures(one, seesCosts(me), period);
        return { month, cost, leads, customers, revenue };
      }),
    });
  });

  // Looks only at what was sent, not at the stored campaign, so an update must carry the name
  // again, and the dates are compared only when both are sent. Equal dates pass.
  const checked = (sent: Record<string, any>) => {
    if (!String(sent.name ?? '').trim()) refuse(422, 'name_required', 'A name is needed');
    if (sent.start_date && sent.end_date && sent.end_date < sent.start_date)
      refuse(422, 'invalid_dates', 'The end is before the start');
    return sent;
  };
  app.post('/crm/campaigns', async (c) => {
    const me = need(c, ...MANAGES);
    const one = { id: crypto.randomUUID(), doc_no: `KP-${1001 + tables.campaigns.length}`, ...checked(await body(c)) };
    // Put at the front, so the newest campaign leads the table.
    tables.campaigns.unshift(one);
    return c.json(card(one, me), 201);
  });
  app.put('/crm/campaigns/:id', async (c) => {
    const me = need(c, ...MANAGES);
    // The stored row is changed in place and fields that were not sent keep their values. The
    // check runs before the assignment, so refused input leaves the row as it was.
    return c.json(card(Object.assign(find(tables.campaigns, c.req.param('id')), checked(await body(c))), me));
  });
  app.post('/crm/campaigns/:id/status', async (c) => {
    const me = need(c, ...MANAGES);
    const { status } = await body(c);
    return c.json(card(Object.assign(find(tables.campaigns, c.req.param('id')), { status }), me));
  });
  app.delete('/crm/campaigns/:id', (c) => {
    const me = need(c, ...MANAGES);
    const one = find(tables.campaigns, c.req.param('id'));
    // One lead or one cost row of whatever status is enough to block deletion, which keeps those
    // records from naming a campaign that is gone.
    if (Object.values(card(one, me).in_use).some(Boolean)) refuse(409, 'campaign_in_use', 'It has leads or costs');
    tables.campaigns.splice(tables.campaigns.indexOf(one), 1);
    return done(c);
  });

  // ---------------------------------------------------------------- what advertising costs in a year

  tables.adSpend = [
    ['Instagram', 'Keçən ilin reklamı', 'Köhnə qeyd', '150.00', -330],
    ['Google', null, null, '90.00', -300],
    ['Instagram', 'Bahar endirimləri', null, '60.00', -45],
  ].map(([source_name, campaign, note, amount, ago], i) => ({
    ...{ id: uuid(`ad spend ${i}`), source_name, campaign, note, amount, date: day(Number(ago)) },
  }));
  // Adds amounts typed by hand to posted expense documents that name a campaign. Supplier invoices
  // and purchase orders are left out, so these totals can be lower than the campaigns' own costs.
  app.get('/mgmt/ad-spend', (c) => {
    need(c, 'crm.settings', 'crm.leads.all');
    const { from, to } = c.req.query();
    const manual = tables.adSpend.filter((row) => within(row.date, { from, to }));
    const expenses = tables.campaigns.flatMap(({ id, name }) =>
      costsOf(id)
        .filter((row) => row.status === 'posted' && row.kind === 'expense_document' && within(row.date, { from, to }))
        .map((row) => ({
          ...{ doc_id: row.id, doc_no: row.doc_no, supplier_name: row.supplier_name, doc_date: row.date },
          ...{ source_name: null, campaign: name, ad_id: row.ad_id, amount: row.amount },
        })),
    );
    // The order of the pair matters: the first sum is of the typed rows, the second of the booked
    // ones.
    const [typed, booked] = [manual, expenses].map((rows) => sum(rows as Row[], (row) => row.amount));
    return c.json({
      ...{ manual_total: dec(typed), expense_total: dec(booked), total: dec(typed + booked), expenses },
      rows: manual.map(({ date, ...row }) => ({ ...row, month: date.slice(0, 7) })),
    });
  });
}

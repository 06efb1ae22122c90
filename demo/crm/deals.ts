/*
 * Serves deals and the offers made from them. Each deal route starts from the deals the person may
 * see, and the steps that need an unfinished deal also go through a check that it is open. Totals,
 * stages, cards and the history of events come from the shared book, while the routes here decide
 * what may change and then alter the stored row in place. An offer is made from a deal that has
 * lines and can be answered only while it is still issued.
 */
import type { Company } from '../company';
import {
  body,
  type Ctx,
  day,
  dec,
  find,
  groups,
  may,
  need,
  notFound,
  now,
  type Row,
  refuse,
  search,
  sum,
} from '../kit';
import { pdf } from '../pdf';
import { crmBook, SEES_ALL } from './book';

const FIELDS: Record<string, string> = {
  ...{ title: 'ad', expected_close: 'gözlənilən bağlanma', discount_pct: 'endirim', probability: 'ehtimal' },
  ...{ note: 'qeyd', customer_id: 'müştəri' },
};

export function crmDeals(company: Company) {
  const { app, tables } = company;
  const book = crmBook(company);
  const seen = (c: Ctx) => {
    const me = need(c);
    return may(me, ...SEES_ALL) ? tables.crmDeals : tables.crmDeals.filter((one) => one.owner_id === me.id);
  };
  // Searches only what seen allows, so somebody else's deal gives the same "not found" as one that
  // does not exist.
  const one = (c: Ctx): Row => seen(c).find((deal) => deal.id === c.req.param('id')) ?? notFound();
  const open = (c: Ctx) => {
    const deal = one(c);
    if (!book.isOpenDeal(deal)) refuse(409, 'deal_closed', 'The deal is closed');
    return deal;
  };
  // The new id comes before the spread, so a line that brings its own id keeps it.
  const lines = (sent: Record<string, any>[]) => sent.map((line) => ({ id: crypto.randomUUID(), ...line }));
  const shown = (c: Ctx, deal: Row, status: 200 | 201 = 200) => c.json(book.dealCard(deal), status);

  app.get('/crm/deals', (c) => {
    const { q, state = 'open', stage_id, lead_id } = c.req.query();
    // The deal is joined with its listed form before the search, because the filters below need
    // the stage as an object and not just its id.
    const inState = search(
      seen(c).map((deal) => ({ ...deal, ...book.listedDeal(deal) }) as Row),
      q,
      ['doc_no', 'title', 'party'],
    ).filter((deal) => (state === 'all' || deal.stage.kind === state) && (!lead_id || deal.lead_id === lead_id));
    // The stage filter is applied apart from the others, so by_stage still counts every stage in
    // the chosen state while the list and the sums show one.
    const found = inState.filter((deal) => !stage_id || deal.stage.id === stage_id);
    const all = (rows: Row[], name: 'mrr' | 'first_year') => dec(sum(rows, (deal) => book.totalsOf(deal)[name]));
    return c.json({
      items: found.map(book.listedDeal),
      total: found.length,
      sum: { mrr: all(found, 'mrr'), first_year: all(found, 'first_year') },
      by_stage: Object.fromEntries(
        groups(inState, (deal) => deal.stage.id).map(([id, rows]) => [
          id,
          { count: rows.length, first_year: all(rows, 'first_year') },
        ]),
      ),
    });
  });
  app.get('/crm/deals/:id', (c) => shown(c, one(c)));
  app.post('/crm/deals', async (c) => {
    const me = need(c);
    const sent = await body(c);
    const lead = tables.crmLeads.find((row) => row.id === sent.lead_id);
    // A customer that was sent goes before the one the lead has become. Either a lead or a
    // customer is enough for a deal.
    const customer = tables.customers.find((row) => row.id === (sent.customer_id ?? lead?.customer_id));
    if (!lead && !customer) refuse(422, 'party_required', 'Whose deal is it?');
    const title = sent.title ?? customer?.name ?? lead?.company ?? lead?.name;
    // The worked-out title, lines and customer are written after the sent fields and replace them.
    const fields = { ...sent, title, lines: lines(sent.lines), customer_id: customer?.id ?? null };
    const deal = book.newDeal(fields, me);
    // This event is written to the lead's history, under the lead's id, so the lead shows which
    // deal came of it.
    if (lead) book.event(lead.id, 'deal', { message: deal.doc_no }, me.name);
    return shown(c, deal, 201);
  });
  app.patch('/crm/deals/:id', async (c) => {
    const me = need(c);
    const deal = one(c);
    const sent = await body(c);
    const { kind } = book.stageOf(deal);
    // An open deal locks nothing and a won one locks what its result rests on. A kind found in
    // neither entry, such as lost, falls to the longer list.
    const locked = { open: [], won: ['probability', 'discount_pct', 'customer_id'] }[kind as string] ?? [
      ...['title', 'expected_close', 'probability', 'discount_pct', 'customer_id'],
    ];
    // Brings values to one form before comparing: '10.00' and 10 both become '10', and null and
    // undefined both become empty text, so a different spelling is not taken for a change.
    const value = (of: unknown) => (of == null ? '' : Number.isFinite(Number(of)) ? String(Number(of)) : String(of));
    const changed = Object.keys(sent).filter((name) => value(sent[name]) !== value(deal[name]));
    // Only changed fields are tested, so a form may send a closed deal back whole as long as the
    // locked values are the same.
    if (changed.some((name) => locked.includes(name))) refuse(409, 'deal_closed', 'The deal is closed');
    book.event(deal.id, 'edit', { message: changed.map((name) => FIELDS[name] ?? name).join(', ') }, me.name);
    return shown(c, Object.assign(deal, sent));
  });
  app.put('/crm/deals/:id/lines', async (c) => {
    const deal = open(c);
    Object.assign(deal, { lines: lines((await body(c)).lines) });
    // Read after the new lines are in place, so the event records the new totals.
    const { mrr, one_off } = book.totalsOf(deal);
    book.event(deal.id, 'lines', { meta: { mrr, one_off } }, need(c).name);
    return shown(c, deal);
  });
  app.post('/crm/deals/:id/owner', async (c) => {
    need(c, ...SEES_ALL);
    const deal = one(c);
    const { owner_id } = await body(c);
    book.event(deal.id, 'owner', { meta: { to: book.userName(owner_id) } }, need(c).name);
    return shown(c, Object.assign(deal, { owner_id }));
  });
  app.post('/crm/deals/:id/stage', async (c) => {
    const deal = one(c);
    const { stage_id, lost_reason_id, note } = await body(c);
    const stage = find(tables.dealStages, stage_id);
    if (stage.kind === 'lost' && !lost_reason_id) refuse(422, 'lost_reason_required', 'Why was it lost?');
    // The old stage name must be read before the assignment below replaces stage_id.
    const meta = { from: book.stageOf(deal).name, to: stage.name };
    book.event(deal.id, 'stage', { meta, message: note }, need(c).name);
    const lost = stage.kind === 'lost';
    // Each move takes the probability of the new stage, over one set by hand. The won time and the
    // lost reason and note are set anew each time, so a deal that leaves won or lost keeps no
    // trace of it in these fields.
    return shown(
      c,
      Object.assign(deal, {
        ...{ stage_id, probability: stage.probability, stage_changed_at: now() },
        ...{ won_at: stage.kind === 'won' ? now() : null, lost_reason_id: lost ? lost_reason_id : null },
        lost_note: lost ? note : null,
      }),
    );
  });

  // ---------------------------------------------------------------- offers

  app.post('/crm/deals/:id/offers', async (c) => {
    const me = need(c);
    const deal = open(c);
    if (deal.lines.length === 0) refuse(422, 'deal_no_lines', 'The deal has no items');
    const { valid_until, follow_up_at } = await body(c);
    // Without a sent date the validity comes from the number of days in the offer settings.
    const offer = book.offer(deal, valid_until ?? day(tables.offerSettings[0].offer_valid_days), me);
    // The reminder call hangs on the lead, so a deal made straight for a customer gets none, even
    // when a date is sent.
    if (follow_up_at && deal.lead_id)
      book.plan({
        ...{ kind: 'call', subject: `${offer.doc_no}: cavab`, due_at: follow_up_at, lead_id: deal.lead_id },
        ...{ deal_id: deal.id, owner_id: me.id },
      });
    return c.json(offer, 201);
  });
  app.post('/crm/offers/:id/status', async (c) => {
    const me = need(c);
    const offer = find(tables.crmOffers, c.req.param('id'));
    const { status } = await body(c);
    // Once the status has moved on from issued, a second answer is refused and the first one
    // stands.
    if (offer.status !== 'issued') refuse(409, 'offer_answered', 'It is answered already');
    book.event(offer.deal_id, 'offer_st', { meta: { status }, message: offer.doc_no }, me.name);
    return c.json(Object.assign(offer, { status }));
  });
  app.get('/crm/offers/:id/pdf', (c) => {
    need(c);
    const offer = find(tables.crmOffers, c.req.param('id'));
    const deal = tables.crmDeals.find((row) => row.id === offer.deal_id);
    // When the deal can't be found, the offer's own lines are printed instead, with amounts where
    // the deal's lines show quantities.
    const sold: string[] = deal
      ? [deal.title, ...deal.lines.map((line: Row) => `${line.name}: ${line.qty}`)]
      : offer.lines.map((line: Row) => `${line.name}: ${line.amount}`);
    return pdf(c, [offer.doc_no, ...sold, offer.total]);
  });
}

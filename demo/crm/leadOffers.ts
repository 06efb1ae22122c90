/*
 * Prices an offer for a lead from the chosen plans and the number of users, and issues it. Preview
 * and issue both go through priced, so what is shown and what is stored come from the same sums.
 * Issuing also replaces the lead's earlier offer, writes an event, moves the lead to the status
 * that stands for offers and can plan a call for the answer.
 */
import type { Company } from '../company';
import { body, type Ctx, day, dec, find, may, need, notFound, now, type Row, refuse, round2, sum, uuid } from '../kit';
import { crmBook, SEES_ALL } from './book';

/**
 * How many months one payment covers: 90.00 a quarter counts as 30 a month. Plans paid once are
 * split off before this is read.
 */
const MONTHS: Record<string, number> = { month: 1, quarter: 3, year: 12 };

/** Offers that are priced by the plans and the number of users. */
export function leadOffers(company: Company) {
  const { app, tables } = company;
  const book = crmBook(company);
  // A lead that the user may not see is answered like one that does not exist.
  const seen = (c: Ctx): Row => {
    const me = need(c);
    return book.leadsOf(me).find((lead) => lead.id === c.req.param('id')) ?? notFound();
  };

  function priced(c: Ctx, { plan_ids, users, discount_pct }: Record<string, any>) {
    const { yearly_discount_pct, prices_with_vat } = tables.offerSettings[0];
    // A discount sent by somebody without these rights counts as 0, with no error.
    const left = 1 - (may(need(c), ...SEES_ALL) ? Number(discount_pct) : 0) / 100;
    const chosen = (plan_ids as string[]).map((id) => find(tables.pricePlans, id));
    if (chosen.some((plan) => !plan.is_active)) refuse(409, 'plan_inactive', 'The plan is no longer sold');
    // Only users beyond the included ones cost extra. A plan at 30.00 with 3 included and 8 for
    // each further user costs 46 for 5 users, and 41.40 after a 10 percent discount.
    const amountOf = ({ price, per_user_price, included_users }: Row) =>
      round2((Number(price) + Number(per_user_price ?? 0) * Math.max(0, users - (included_users ?? 0))) * left);
    const of = (isOnce: boolean) => chosen.filter(({ cycle }) => (cycle === 'once') === isOnce);
    const monthly = round2(sum(of(false), (plan) => amountOf(plan) / MONTHS[plan.cycle]));
    // At 41.40 a month the year comes to 496.80; with 10 percent off for paying yearly it is
    // 447.12, which saves 49.68.
    const yearly = round2(monthly * 12 * (1 - Number(yearly_discount_pct) / 100));
    return {
      lines: chosen.map((plan) => ({ plan_id: plan.id, name: plan.name, amount: dec(amountOf(plan)) })),
      ...{ monthly: dec(monthly), yearly: dec(yearly), saving: dec(monthly * 12 - yearly) },
      ...{ one_off: dec(sum(of(true), amountOf)), yearly_discount_pct, prices_with_vat },
    };
  }

  app.get('/crm/leads/:id/offer/last', (c) => {
    const lead = seen(c);
    return c.json(tables.crmOffers.find((one) => one.lead_id === lead.id)?.terms ?? {});
  });
  app.post('/crm/leads/:id/offer/preview', async (c) => {
    seen(c);
    return c.json(priced(c, await body(c)));
  });
  app.post('/crm/leads/:id/offer', async (c) => {
    const me = need(c);
    const lead = seen(c);
    if (!book.isOpenLead(lead)) refuse(409, 'lead_closed', 'The lead is closed');
    const { follow_up_at, ...terms } = await body(c);
    // Priced before older offers are touched, so a plan that is refused leaves them as they were.
    const { lines, yearly, one_off } = priced(c, terms);
    for (const one of tables.crmOffers) if (one.lead_id === lead.id && one.status === 'issued') one.status = 'replaced';
    const offer = {
      ...{ id: uuid(`crm offer ${tables.crmOffers.length}`), doc_no: `TK-${1001 + tables.crmOffers.length}` },
      ...{ lead_id: lead.id, deal_id: null, status: 'issued', created_at: now(), terms, lines },
      ...{ valid_until: day(tables.offerSettings[0].offer_valid_days), total: dec(Number(yearly) + Number(one_off)) },
    };
    // Put at the front, because offer/last takes the first offer it finds for the lead. Its terms
    // were saved without follow_up_at, so an old call date does not come back with them.
    tables.crmOffers.unshift(offer);
    book.event(lead.id, 'offer', { message: offer.doc_no }, me.name);
    const asks = tables.leadStatuses.find((one) => one.is_active && one.kind === 'open' && one.action === 'offer');
    if (asks && asks.id !== lead.status_id) book.moveLead(lead, asks, me);
    if (follow_up_at)
      book.plan({
        ...{ kind: 'call', subject: `${offer.doc_no}: cavab`, due_at: follow_up_at },
        ...{ lead_id: lead.id, owner_id: lead.owner_id ?? me.id },
      });
    return c.json(offer, 201);
  });
}

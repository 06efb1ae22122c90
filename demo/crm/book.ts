import type { Company } from '../company';
import { day, dayOf, dec, find, fold, may, now, type Row, refuse, round2, sum, uuid } from '../kit';
import type { Person } from '../people';

// Leads, deals and what is done for them. Next steps, overdue marks, attempts and sums are never stored: every list, card
// and report reads them here.

export const SEES_ALL = ['crm.leads.all', 'crm.settings'];
const MONTHS: Record<string, number> = { month: 1, quarter: 3, year: 12 };
/** Where the result of a meeting moves the lead: to the status that asks for this. */
const MOVES: Record<string, string> = {
  wants_offer: 'offer',
  thinking: 'callback',
  new_requirement: 'dev',
  wants_trial: 'trial',
};
const TABLES = ['crmLeads', 'crmActivities', 'crmDeals', 'crmOffers', 'crmEvents'];
const isPast = (instant?: string | null) => !!instant && instant < now();

export function crmBook(company: Company) {
  const { tables } = company;
  for (const name of TABLES) tables[name] ??= [];
  const { crmLeads: leads, crmActivities: activities, crmDeals: deals, crmOffers: offers, crmEvents: events } = tables;
  const userName = (id?: string | null) => company.people.find((one) => one.id === id)?.name ?? null;
  const statusOf = (lead: Row) => find(tables.leadStatuses, lead.status_id);
  const stageOf = (deal: Row) => find(tables.dealStages, deal.stage_id);
  const named = (rows: Row[], id?: string | null) => rows.find((one) => one.id === id)?.name ?? null;
  const isOpenLead = (lead: Row) => statusOf(lead).kind === 'open' && !lead.merged_into_id && !lead.customer_id;
  const isOpenDeal = (deal: Row) => stageOf(deal).kind === 'open';
  const event = (of: string, kind: string, more: object = {}, actor_name: string | null = null, at = now()) =>
    events.unshift({
      id: uuid(`crm event ${events.length}`),
      of,
      kind,
      meta: null,
      message: null,
      at,
      actor_name,
      ...more,
    });
  const eventsOf = (id: string) =>
    events
      .filter((one) => one.of === id)
      .sort((a, b) => b.at.localeCompare(a.at))
      .map(({ of: _, ...one }) => one);

  // ---------------------------------------------------------------- activities

  const openOf = (lead: string) => activities.filter((one) => one.lead_id === lead && one.status === 'open');
  function activity(one: Row) {
    const lead = leads.find((row) => row.id === one.lead_id);
    const isOpen = one.status === 'open';
    const customer = tables.customers.find((row) => row.id === (one.customer_id ?? lead?.customer_id));
    return {
      ...one,
      ...{ lead_doc_no: lead?.doc_no ?? null, lead_name: lead ? (lead.company ?? lead.name) : null },
      ...{ lead_phone: lead?.phone ?? null, customer_name: customer?.name ?? null, owner_name: userName(one.owner_id) },
      overdue: isOpen && isPast(one.due_at),
      needs_result: isOpen && one.kind === 'meeting' && isPast(one.ends_at ?? one.due_at),
      needs_next: isOpen && !!lead && isOpenLead(lead) && openOf(lead.id).length === 1,
    };
  }
  const plan = (fields: object): Row => {
    const one = {
      id: uuid(`crm activity ${activities.length}`),
      ...{ status: 'open', due_at: null, ends_at: null, done_at: null, place: null, link: null, note: null },
      ...{ lead_id: null, deal_id: null, customer_id: null, owner_id: null, outcome: null, ...fields },
    } as unknown as Row;
    activities.push(one);
    return one;
  };
  /** Ends an activity; an open lead doesn't stay without a next step. */
  function complete(one: Row, lead: Row | undefined, sent: Record<string, any>, me: Person) {
    const left = lead ? openOf(lead.id).filter((row) => row !== one) : [];
    if (lead && isOpenLead(lead) && left.length === 0 && !sent.next)
      refuse(422, 'next_step_required', 'What comes next?');
    if (sent.next) plan({ ...sent.next, lead_id: lead?.id ?? null, deal_id: sent.deal_id ?? null, owner_id: me.id });
    const { outcome = null, call_result = null, meeting_result = null, duration_min = null } = sent;
    Object.assign(one, { status: 'done', done_at: now(), outcome, call_result, meeting_result, duration_min });
    const to = tables.leadStatuses.find((row) => row.is_active && row.action === MOVES[meeting_result]);
    if (lead && to && to.sort > statusOf(lead).sort) moveLead(lead, to, me, outcome);
  }

  // ---------------------------------------------------------------- leads

  function moveLead(lead: Row, to: Row, me: Person, message: string | null = null, more: object = {}) {
    event(lead.id, 'status', { meta: { from: statusOf(lead).name, to: to.name }, message }, me.name);
    Object.assign(lead, { status_id: to.id, status_changed_at: now(), ...more });
  }
  function listed(lead: Row) {
    const open = openOf(lead.id).sort((a, b) => String(a.due_at).localeCompare(String(b.due_at)));
    const done = activities.filter((one) => one.lead_id === lead.id && one.done_at).map((one) => one.done_at);
    const { id, name, kind, color } = statusOf(lead);
    const isOpen = isOpenLead(lead);
    return {
      ...{ id: lead.id, doc_no: lead.doc_no, name: lead.name, company: lead.company, phone: lead.phone },
      ...{ source_name: named(tables.leadSources, lead.source_id), owner_name: userName(lead.owner_id) },
      ...{ status: { id, name, kind, color }, is_open: isOpen, created_at: lead.created_at },
      ...{ next_kind: open[0]?.kind ?? null, next_subject: open[0]?.subject ?? null },
      next_activity_at: open[0]?.due_at ?? null,
      next_meeting_at: open.find((one) => one.kind === 'meeting' && !isPast(one.due_at))?.due_at ?? null,
      overdue: isOpen && isPast(open[0]?.due_at),
      no_next_step: isOpen && open.length === 0,
      last_activity_at: done.sort().at(-1) ?? lead.created_at,
      customer_doc_no: tables.customers.find((one) => one.id === lead.customer_id)?.doc_no ?? null,
    };
  }
  const digits = (phone?: string | null) =>
    String(phone ?? '')
      .replace(/\D/g, '')
      .slice(-9);
  /** Who else has this phone, address or tax number. Leads that have become a part of another don't count. */
  function duplicatesOf({ phone, email, voen }: Record<string, any>, but?: Row) {
    const [number, mail] = [digits(phone), fold(email)];
    const same = (row: Row) =>
      row !== but &&
      !row.merged_into_id &&
      row.id !== but?.customer_id &&
      ((!!number && digits(row.phone) === number) ||
        (!!mail && fold(row.email) === mail) ||
        (!!voen && [row.voen, row.tax_id].includes(voen)));
    const customer = ({ id, name, doc_no, phone }: Row) => ({ id, name, doc_no, phone });
    const lead = ({ id, doc_no, company, name, phone }: Row) => ({ id, doc_no, company, name, phone });
    return { leads: leads.filter(same).map(lead), customers: tables.customers.filter(same).map(customer) };
  }
  function leadCard(lead: Row) {
    const customer = tables.customers.find((one) => one.id === lead.customer_id);
    const merged = leads.find((one) => one.id === lead.merged_into_id);
    const mine = activities.filter((one) => one.lead_id === lead.id);
    return {
      ...lead,
      ...listed(lead),
      campaign: named(tables.campaigns, lead.campaign_id),
      lost_reason: named(tables.lostReasons, lead.lost_reason_id),
      attempts: (lead.tries ?? 0) + mine.filter((one) => ['no_answer', 'busy'].includes(one.call_result)).length,
      customer: customer ? { id: customer.id, name: customer.name, doc_no: customer.doc_no } : null,
      merged_into: merged ? { id: merged.id, doc_no: merged.doc_no } : null,
      duplicates: duplicatesOf(lead, lead),
      activities: mine.map(activity),
      events: eventsOf(lead.id),
    };
  }
  /** Leads that a user works with. */
  const leadsOf = (me: Person) => (may(me, ...SEES_ALL) ? leads : leads.filter((one) => one.owner_id === me.id));
  function newLead(
    fields: Record<string, any>,
    by: string | null,
    kind = 'created',
    message: string | null = null,
  ): Row {
    const first = tables.leadStatuses.find((one) => one.is_active) as Row;
    const lead = {
      id: uuid(`crm lead ${leads.length}`),
      doc_no: `LD-${1001 + leads.length}`,
      ...{
        company: null,
        phone: null,
        source_id: null,
        campaign_id: null,
        owner_id: null,
        customer_id: null,
        tags: [],
      },
      ...{ merged_into_id: null, created_at: now(), status_changed_at: now(), ...fields },
      status_id: fields.status_id ?? first.id,
    } as unknown as Row;
    leads.unshift(lead);
    event(lead.id, kind, { message }, by, lead.created_at);
    return lead;
  }

  // ---------------------------------------------------------------- deals

  const amountOf = (line: Record<string, any>, discount: unknown) =>
    Number(line.qty) *
    Number(line.unit_price) *
    (1 - Number(line.discount_pct) / 100) *
    (1 - Number(discount ?? 0) / 100);
  function totalsOf({ lines, discount_pct }: Row) {
    const each = (lines as Row[]).map((line) => [line.cycle, amountOf(line, discount_pct)] as const);
    const mrr = sum(each, ([cycle, amount]) => (MONTHS[cycle] ? amount / MONTHS[cycle] : 0));
    const one_off = sum(each, ([cycle, amount]) => (cycle === 'once' ? amount : 0));
    return { mrr: dec(round2(mrr)), one_off: dec(round2(one_off)), first_year: dec(round2(mrr * 12 + one_off)) };
  }
  function listedDeal(deal: Row) {
    const { id, name, kind, color } = stageOf(deal);
    const lead = leads.find((one) => one.id === deal.lead_id);
    const customer = tables.customers.find((one) => one.id === deal.customer_id);
    const { mrr, one_off } = totalsOf(deal);
    const isOpen = kind === 'open';
    return {
      ...{ id: deal.id, doc_no: deal.doc_no, title: deal.title, party: customer?.name ?? lead?.company ?? lead?.name },
      ...{ stage: { id, name, kind, color }, probability: deal.probability, is_open: isOpen, mrr, one_off },
      ...{ owner_name: userName(deal.owner_id), expected_close: deal.expected_close },
      overdue_close: isOpen && !!deal.expected_close && deal.expected_close < day(),
      customer_name: customer?.name ?? null,
      lead_doc_no: lead?.doc_no ?? null,
      lead_name: lead ? (lead.company ?? lead.name) : null,
    };
  }
  function newDeal(fields: object, me: Person): Row {
    const [stage] = tables.dealStages;
    const deal = {
      ...{ id: uuid(`crm deal ${deals.length}`), doc_no: `SD-${1001 + deals.length}`, ...fields },
      ...{ stage_id: stage.id, probability: stage.probability, owner_id: me.id },
      ...{ created_at: now(), stage_changed_at: now(), won_at: null, lost_reason_id: null, lost_note: null },
    } as unknown as Row;
    deals.unshift(deal);
    event(deal.id, 'created', {}, me.name);
    return deal;
  }
  const dealCard = (deal: Row) => ({
    ...deal,
    ...listedDeal(deal),
    totals: totalsOf(deal),
    lost_reason: named(tables.lostReasons, deal.lost_reason_id),
    lines: deal.lines.map((line: Row) => ({ ...line, amount: dec(round2(amountOf(line, deal.discount_pct))) })),
    offers: offers.filter((one) => one.deal_id === deal.id),
    activities: activities
      .filter((one) => one.deal_id === deal.id || (deal.lead_id && one.lead_id === deal.lead_id))
      .map(activity),
    events: eventsOf(deal.id),
  });
  /** A new offer takes the place of the one before it. */
  function offer(deal: Row, valid_until: string | null, me: { name: string | null }, created_at = now()): Row {
    for (const one of offers) if (one.deal_id === deal.id && one.status === 'issued') one.status = 'replaced';
    const row = {
      ...{ id: uuid(`crm offer ${offers.length}`), doc_no: `TK-${1001 + offers.length}`, deal_id: deal.id },
      ...{ status: 'issued', created_at, valid_until, total: totalsOf(deal).first_year },
    };
    offers.unshift(row);
    event(deal.id, 'offer', { message: row.doc_no }, me.name, created_at);
    return row;
  }

  /** What the CRM knows about a customer. */
  function ofCustomer(customer: Row) {
    const mine = leads.filter((one) => one.customer_id === customer.id);
    const own = deals.filter((one) => one.customer_id === customer.id);
    const done = activities.filter(
      (one) =>
        one.customer_id === customer.id ||
        mine.some((lead) => lead.id === one.lead_id) ||
        own.some((deal) => deal.id === one.deal_id),
    );
    return {
      leads: mine.map((lead) => {
        const { status, ...row } = listed(lead);
        return { ...row, status: status.name, status_color: status.color };
      }),
      activities: done.map(activity),
      deals: own.map((deal) => {
        const { stage, ...row } = listedDeal(deal);
        return { ...row, stage: stage.name, stage_kind: stage.kind };
      }),
    };
  }
  const isToday = (instant?: string | null) => dayOf(instant) === day();

  return {
    ...{ event, userName, statusOf, stageOf, isOpenLead, isOpenDeal, activity, plan, complete, openOf, isToday },
    ...{
      moveLead,
      listed,
      leadCard,
      leadsOf,
      newLead,
      duplicatesOf,
      newDeal,
      listedDeal,
      dealCard,
      totalsOf,
      offer,
      ofCustomer,
    },
  };
}

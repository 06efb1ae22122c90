/*
 * Registers two GET routes that work out sales figures from the leads, deals, activities and
 * campaign costs each time they are asked for. Both go through report, which narrows the leads by
 * owner and creation date but the deals by owner alone, then passes groups of leads to figures for
 * the shared columns. The owner comes from ownerOf, so a user without one of the SEES_ALL rights
 * gets numbers for his own rows. One route also turns a single list of the report into a sheet;
 * the other serves the current month.
 */
import type { Company } from '../company';
import { type Ctx, day, dec, groups, may, need, type Row, round2, sum } from '../kit';
import { sheet } from '../sheet';
import { crmBook, SEES_ALL } from './book';
import { campaignCosts } from './campaigns';
import { inPeriod } from './leadWork';

type Asked = { from?: string; to?: string; owner?: string };
/**
 * Keeps one decimal: 1 of 3 is 333.3 before rounding, then 333, then 33.3. An empty whole gives 0
 * instead of NaN.
 */
const percent = (part: number, all: number) => (all > 0 ? Math.round((1000 * part) / all) / 10 : 0);
/**
 * Null stands for nothing to average, so it can't be mistaken for a true average of 0.
 */
const average = (all: number[]) => (all.length > 0 ? Math.round(sum(all, (one) => one) / all.length) : null);

/** What has come of leads and deals, counted from them. */
export function crmReports(company: Company) {
  const { app, tables } = company;
  const book = crmBook(company);
  const nameIn = (rows: Row[], id: string | null) => rows.find((row) => row.id === id)?.name ?? null;
  const doneFor = (lead: Row) => tables.crmActivities.filter((one) => one.lead_id === lead.id && one.done_at);
  // Deals are matched by lead alone, so a group's won value counts a deal even when its owner
  // differs from the lead's.
  const dealsOf = (leads: Row[]) => tables.crmDeals.filter((deal) => leads.some((lead) => lead.id === deal.lead_id));
  const firstYear = (deals: Row[]) => dec(sum(deals, (deal) => book.totalsOf(deal).first_year));

  // The columns that the summary and the groupings share. Without a spend the costs are null; with
  // a spend of 0 the spend is shown, but the costs per lead and per won lead stay null.
  function figures(leads: Row[], spend: number | null = null) {
    const of = (kind: string) => leads.filter((lead) => book.statusOf(lead).kind === kind).length;
    // A lead tied to a customer counts as won whatever its status says, and the single filter
    // counts it once when both conditions hold.
    const won = leads.filter((lead) => lead.customer_id || book.statusOf(lead).kind === 'won').length;
    const each = (count: number) => (spend && count > 0 ? dec(spend / count) : null);
    return {
      ...{ leads: leads.length, contacted: leads.filter((lead) => doneFor(lead).length > 0).length, won },
      ...{ lost: of('lost'), conversion: percent(won, leads.length), spend: spend === null ? null : dec(spend) },
      ...{ cost_per_lead: each(leads.length), cost_per_won: each(won) },
      won_value: firstYear(dealsOf(leads).filter((deal) => deal.won_at)),
    };
  }
  /** How long the leads have waited for the first word. */
  const minutes = (leads: Row[]) =>
    leads.flatMap((lead) => {
      // The recorded answer goes before any finished activity. A lead with neither gives an empty
      // list, which flatMap drops, so unanswered leads don't pull the average down.
      const at = lead.answered_at ?? doneFor(lead)[0]?.done_at;
      // Whole minutes, at least 1: an answer after 20 seconds rounds to 0 and is lifted to 1, one
      // after 90 seconds gives 2.
      return at ? [Math.max(1, Math.round((Date.parse(at) - Date.parse(lead.created_at)) / 60_000))] : [];
    });

  function report({ from, to, owner }: Asked) {
    const owned = (row: Row) => !owner || row.owner_id === owner;
    const leads = tables.crmLeads.filter((lead) => owned(lead) && inPeriod(lead.created_at, from, to));
    // Not cut by period here, because created, won and lost deals are each counted by a date of
    // their own further down.
    const deals = tables.crmDeals.filter(owned);
    // Takes posted costs dated inside the period, so the same campaign can cost a different sum
    // for another period.
    const costs = (id: string) =>
      sum(
        campaignCosts(tables, id).filter((row) => row.status === 'posted' && inPeriod(row.date, from, to)),
        (row) => row.amount,
      );
    const paid = leads.filter((lead) => lead.campaign_id);
    const spend = sum(tables.campaigns, ({ id }) => costs(id));
    const waits = minutes(leads);
    // The won value is taken out of the summary. The rest is spread first there, so the spend and
    // costs worked out in report replace the nulls that figures gives without a spend.
    const { won_value: _, ...all } = figures(leads);
    const won = deals.filter((deal) => inPeriod(deal.won_at, from, to));
    // A lost deal is dated by its last change of stage, and counts only while its stage is still
    // of the lost kind.
    const lost = deals.filter(
      (deal) => book.stageOf(deal).kind === 'lost' && inPeriod(deal.stage_changed_at, from, to),
    );
    // Open deals are those open now; the period does not touch them.
    const open = deals.filter(book.isOpenDeal);
    // Leads without the key gather under an empty string, which reaches name as the id; by_product
    // turns it into null.
    const by = (key: string, name: (id: string) => string | null, more: (rows: Row[]) => object = () => ({})) =>
      groups(leads, (lead) => lead[key] ?? '').map(([id, rows]) => ({
        ...{ name: name(id), source: null, campaign: null, ...figures(rows), ...more(rows) },
      }));
    const did = (user: string, kind: string) =>
      tables.crmActivities.filter(
        (one) => one.owner_id === user && one.kind === kind && inPeriod(one.done_at, from, to),
      );
    // The first lead speaks for the whole group, so the group must not be empty.
    const sourceOf = ([lead]: Row[]) => nameIn(tables.leadSources, lead.source_id);
    return {
      summary: {
        ...all,
        ...{ paid_leads: paid.length, avg_response_min: average(waits), spend: dec(spend) },
        within_hour: waits.length > 0 ? percent(waits.filter((wait) => wait <= 60).length, waits.length) : null,
        cost_per_lead: paid.length > 0 && spend > 0 ? dec(spend / paid.length) : null,
        cost_per_won: all.won > 0 && spend > 0 ? dec(spend / all.won) : null,
      },
      funnel: [...tables.leadStatuses]
        .sort((a, b) => a.sort - b.sort)
        .map(({ id, name, kind, color }) => ({ status_id: id, name, kind, color, count: leadsIn(leads, id) }))
        .filter((row) => row.count > 0 || row.kind === 'won'),
      deals: {
        created: deals.filter((deal) => inPeriod(deal.created_at, from, to)).length,
        ...{ won: won.length, lost: lost.length, win_rate: percent(won.length, won.length + lost.length) },
        avg_cycle_days: average(
          won.map((deal) => Math.round((Date.parse(deal.won_at) - Date.parse(deal.created_at)) / 86_400_000)),
        ),
        won_mrr: dec(sum(won, (deal) => book.totalsOf(deal).mrr)),
        won_one_off: dec(sum(won, (deal) => book.totalsOf(deal).one_off)),
        ...{ won_first_year: firstYear(won), open: open.length, open_first_year: firstYear(open) },
        open_weighted: dec(
          round2(sum(open, (deal) => (Number(book.totalsOf(deal).first_year) * deal.probability) / 100)),
        ),
      },
      by_source: by('source_id', (id) => nameIn(tables.leadSources, id)),
      by_campaign: groups(paid, (lead) => lead.campaign_id).map(([id, rows]) => ({
        ...{ name: nameIn(tables.campaigns, id), source: sourceOf(rows), campaign: null },
        ...figures(rows, costs(id)),
      })),
      by_ad: groups(
        paid.filter((lead) => lead.ad_name),
        (lead) => lead.ad_name,
      ).map(([name, rows]) => ({
        ...{ name, source: sourceOf(rows), campaign: nameIn(tables.campaigns, rows[0].campaign_id) },
        ...figures(rows),
      })),
      by_product: by('product', (name) => name || null),
      reps: company.people
        .filter((one) => tables.crmLeads.some((lead) => lead.owner_id === one.id) && (!owner || one.id === owner))
        .map(({ id, name }) => {
          const own = leads.filter((lead) => lead.owner_id === id);
          const calls = did(id, 'call');
          const mine = won.filter((deal) => deal.owner_id === id);
          // Calls, tasks and meetings are counted by the day they were done, while overdue looks
          // at all of the person's activities, whatever the period.
          return {
            ...{ user_id: id, name, leads: own.length, calls: calls.length, tasks: did(id, 'task').length },
            ...{
              talked: calls.filter((one) => one.call_result === 'talked').length,
              meetings: did(id, 'meeting').length,
            },
            overdue: tables.crmActivities.filter((one) => one.owner_id === id && book.activity(one).overdue).length,
            ...{ avg_response_min: average(minutes(own)), won: mine.length, won_value: firstYear(mine) },
          };
        }),
      lost_reasons: tables.lostReasons
        .map(({ id, name }) => {
          const why = (row: Row) => row.lost_reason_id === id;
          return { reason_id: id, name, leads: leads.filter(why).length, deals: lost.filter(why).length };
        })
        .filter((row) => row.leads + row.deals > 0),
    };
  }
  // Declared after report, which works because report first runs on a request, when crmReports has
  // already finished.
  const leadsIn = (leads: Row[], status: string) => leads.filter((lead) => lead.status_id === status).length;

  // Someone who may see all gets the owner he asked for, or everybody if he named none. Anyone
  // else gets his own id, whatever was asked.
  const ownerOf = (c: Ctx, wanted?: string) => {
    const me = need(c);
    return may(me, ...SEES_ALL) ? wanted : me.id;
  };
  app.get('/mgmt/crm', (c) => {
    need(c, 'crm.view', ...SEES_ALL);
    const { from, to, owner_id, xlsx } = c.req.query();
    const answer: Record<string, unknown> = report({ from, to, owner: ownerOf(c, owner_id) });
    if (!xlsx) return c.json(answer);
    // The xlsx parameter is the key of a list in the report, such as by_source or reps.
    const rows = answer[xlsx] as Row[];
    // The headings are the keys of the first row, so the rows of a list must share one key order.
    // An empty list gives just an empty heading row.
    return sheet(c, [Object.keys(rows[0] ?? {}), ...rows.map((row) => Object.values(row))]);
  });

  // ---------------------------------------------------------------- the managers' figures

  app.get('/mgmt/dashboard', (c) => {
    // The first eight characters of a YYYY-MM-DD day are the year and month with both dashes, so
    // adding 01 gives the first of the month.
    const { by_source, ...crm } = report({ from: `${day().slice(0, 8)}01`, to: day(), owner: ownerOf(c) });
    // The report's rows carry a source's name but not its id, so the id is looked up by name,
    // which relies on names being distinct. Leads without a source get null.
    const sources = by_source.map((row) => ({
      source_id: tables.leadSources.find(({ name }) => name === row.name)?.id ?? null,
      ...row,
    }));
    return c.json({ crm: { ...crm, by_source: sources } });
  });
}

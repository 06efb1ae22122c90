/*
 * Keeps the sales leads: their list and figures, their stages and the log of what happened to
 * them. Each lead holds its own events, newest first, and `noteLead` is the one way they are added
 * here. A stage changes either by hand through the routes or through the exported `moveLead`,
 * which only goes forward. Answers are built by `showLead`, which works out what is overdue at the
 * time of asking, and by `showWhole`, which adds drives, deals and events.
 */
import type { Company } from '../company';
import { body, type Ctx, find, need, now, type Row, search } from '../kit';
import type { Person } from '../people';
import { named, SEES_SALES } from './carBook';

type Tables = Company['tables'];

const isOpen = (lead: Row) => !['won', 'lost'].includes(lead.stage);
/**
 * Keeps the last nine digits so that one number matches however it is written: +994 50 211 00 33
 * and 050 211 00 33 both become 502110033. A missing phone gives an empty string.
 */
const digits = (phone: unknown) =>
  String(phone ?? '')
    .replace(/\D/g, '')
    .slice(-9);

export function noteLead(lead: Row, kind: string, message: string | null, actor: string | null) {
  lead.events.unshift({ kind, message, at: now(), actor });
}
/** Where its test drives and deals take a lead; never back. */
export function moveLead(tables: Tables, id: string | null, stage: string, by: Person) {
  // The order of this list is the rule. `lost` is not in it, so its index is -1 and this function
  // can't lose a lead.
  const STAGES = ['new', 'contact', 'test_drive', 'offer', 'deposit', 'won'];
  const lead = tables.avtoLeads.find((one) => one.id === id);
  // Does nothing for an unknown or null id, a closed lead, or a stage that isn't further on: a
  // test drive booked after an offer leaves the lead at `offer`.
  if (!lead || !isOpen(lead) || STAGES.indexOf(stage) <= STAGES.indexOf(lead.stage)) return;
  lead.stage = stage;
  noteLead(lead, 'stage', null, by.name);
}

function showLead(tables: Tables, lead: Row) {
  // Takes out the raw ids and the event log; `showWhole` puts the events back for a single lead.
  const { vehicle_id, assigned_id: _, events: __, ...shown } = lead;
  const car = tables.avtoCars.find((one) => one.id === vehicle_id);
  return {
    ...shown,
    vehicle: car ? { id: car.id, ...named(car), list_price: car.list_price ?? null } : null,
    overdue: isOpen(lead) && !!lead.next_action_at && lead.next_action_at < now(),
  };
}
/**
 * `assigned` is stored as a plain name and is turned into an object here, while the list gives it
 * as stored.
 */
const showWhole = (tables: Tables, lead: Row) => ({
  ...showLead(tables, lead),
  assigned: lead.assigned && { name: lead.assigned },
  test_drives: tables.avtoDrives
    .filter((one) => one.lead_id === lead.id)
    .map(({ id, starts_at, status }) => ({ id, starts_at, status })),
  deals: tables.avtoDeals
    .filter((one) => one.lead_id === lead.id)
    .map(({ id, doc_no, status }) => ({ id, doc_no, status })),
  events: lead.events,
});

/** The word that most of the rows have. */
function most(words: (string | null)[]): string | null {
  // Empty words are not counted, and no words at all give null. On a tie the word seen first wins,
  // since the map keeps insertion order and the sort is stable.
  const counts = new Map<string, number>();
  for (const word of words) if (word) counts.set(word, (counts.get(word) ?? 0) + 1);
  return [...counts].sort((a, b) => b[1] - a[1])[0]?.[0] ?? null;
}

/** Who may want a car. */
export function carLeads({ app, tables }: Company) {
  const leadOf = (c: Ctx) => find(tables.avtoLeads, c.req.param('id'));

  app.get('/avto/leads', (c) => {
    const me = need(c, ...SEES_SALES);
    const stages = c.req.queries('stage') ?? [];
    const asked = tables.avtoLeads.filter(
      (lead) =>
        (stages.length === 0 || stages.includes(lead.stage)) &&
        (c.req.query('mine') !== 'true' || lead.assigned === me.name),
    );
    const q = c.req.query('q') ?? '';
    // From seven digits on, the query is tried as a phone and must equal the whole normalised
    // number. Fewer digits, or no such phone, fall back to the text search.
    const byPhone = digits(q).length >= 7 ? asked.filter((lead) => digits(lead.customer?.phone) === digits(q)) : [];
    // `who` exists only to let the search look at name and phone together, and is taken off again
    // before the answer.
    const rows = asked.map((lead) => ({ ...lead, who: `${lead.customer?.name} ${lead.customer?.phone}` }));
    const found = byPhone.length > 0 ? byPhone : search(rows as Row[], q, ['who', 'wish']);
    return c.json(found.map(({ who: _, ...lead }) => showLead(tables, lead as Row)));
  });
  app.get('/avto/leads/kpis', (c) => {
    need(c, ...SEES_SALES);
    const all = tables.avtoLeads;
    const [won, lost] = ['won', 'lost'].map((stage) => all.filter((lead) => lead.stage === stage));
    // Open leads don't count towards conversion: 3 won and 1 lost give 75, however many are still
    // running. With none closed the rate is null and not 0.
    const closed = won.length + lost.length;
    return c.json({
      conversion_pct: closed > 0 ? Math.round((won.length / closed) * 100) : null,
      best_source: most(won.map((lead) => lead.source)),
      overdue: all.filter((lead) => showLead(tables, lead).overdue).length,
      top_loss_reason: most(lost.map((lead) => lead.lost_reason)),
    });
  });
  // Registered after the figures, because `:id` would match `kpis` as well and the first matching
  // route answers.
  app.get('/avto/leads/:id', (c) => {
    need(c, ...SEES_SALES);
    return c.json(showWhole(tables, leadOf(c)));
  });
  app.post('/avto/leads', async (c) => {
    const me = need(c, 'avto.sales');
    const { name, phone, note, ...fields } = await body(c);
    // An earlier lead with the same phone lends its customer's name when none was sent.
    const known = tables.avtoLeads.find((lead) => digits(lead.customer?.phone) === digits(phone))?.customer;
    const lead: Row = {
      ...{ id: crypto.randomUUID(), stage: 'new', created_at: now(), ...fields, events: [] },
      ...{
        customer: { name: name ?? known?.name ?? null, phone },
        assigned: me.name,
        lost_reason: null,
        lost_note: null,
      },
    };
    // Logged before the note, so that the note ends up on top of the newest-first list.
    noteLead(lead, 'created', null, me.name);
    if (note) noteLead(lead, 'note', note, me.name);
    tables.avtoLeads.unshift(lead);
    return c.json({ ...showWhole(tables, lead), existing_customer: !!known }, 201);
  });
  app.patch('/avto/leads/:id', async (c) => {
    need(c, 'avto.sales');
    const { next_action, next_action_at } = await body(c);
    // Both fields are replaced together, so a caller has to send the pair even to change one.
    return c.json(showWhole(tables, Object.assign(leadOf(c), { next_action, next_action_at })));
  });
  app.post('/avto/leads/:id/stage', async (c) => {
    const me = need(c, 'avto.sales');
    const lead = leadOf(c);
    const { stage, lost_reason, note } = await body(c);
    // Unlike `moveLead`, this may go in any direction. Moving a lost lead elsewhere clears its
    // loss note, though the earlier event still tells of it.
    Object.assign(lead, {
      stage,
      lost_reason: lost_reason ?? null,
      lost_note: stage === 'lost' ? (note ?? null) : null,
    });
    noteLead(lead, stage === 'lost' ? 'lost' : 'stage', note ?? null, me.name);
    return c.json(showWhole(tables, lead));
  });
  app.post('/avto/leads/:id/notes', async (c) => {
    const me = need(c, 'avto.sales');
    const lead = leadOf(c);
    const { kind, message } = await body(c);
    noteLead(lead, kind, message, me.name);
    // The first contact logged is what takes a new lead on; later stages are not touched.
    if (lead.stage === 'new') lead.stage = 'contact';
    return c.json(showWhole(tables, lead));
  });
}

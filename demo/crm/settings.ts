/*
 * Registers the routes through which the holder of the crm.settings right edits the sales lists,
 * price plans, offer settings and daily digest. One loop gives the lists and the plans the same
 * create and update routes, working directly on the arrays in tables. The sales-steps routes
 * compare the present lead statuses with the standard steps, then switch over to them and move the
 * leads along.
 */
import type { Company } from '../company';
import { body, type Ctx, find, need, type Row, refuse, uuid } from '../kit';

/**
 * Some code reads the tuple by position (1 for the name, 2 for the kind, 4 for the action), so the
 * order of the parts must stay.
 */
type Step = [code: string, name: string, kind: string, color: string, action: string];
/** The standard steps of a sale. */
const STEPS: Step[] = [
  ['new', 'Yeni müraciət', 'open', '#2563eb', 'none'],
  ['callback', 'Zəng gözləyir', 'open', '#ea580c', 'callback'],
  ['retry', 'Cavab vermir', 'open', '#ca8a04', 'retry'],
  ['material', 'Material göndərilib', 'open', '#0d9488', 'material'],
  ['offer', 'Təklif verilib', 'open', '#7c3aed', 'offer'],
  ['trial', 'Sınaqdadır', 'open', '#16a34a', 'trial'],
  ['won', 'Müştəri oldu', 'won', '#16a34a', 'none'],
  ['lost', 'İtirildi', 'lost', '#dc2626', 'none'],
  ['junk', 'Səhv müraciət', 'junk', '#64748b', 'none'],
];

/** What a sales administrator changes: the lists, the price plans, the offers' paper, the steps, the daily digest. */
export function crmSettings({ app, tables, people }: Company) {
  const admin = (c: Ctx) => need(c, 'crm.settings');
  // Used for updates as well, so even a PATCH has to carry a name. Trimming is for the test only;
  // the name is kept as it was sent.
  const named = (sent: Record<string, any>) => {
    if (!String(sent.name ?? '').trim()) refuse(422, 'name_required', 'A name is needed');
    return sent;
  };
  // The next place at the end: sorts 1, 2 and 5 give 6, an empty list gives 1.
  const last = (rows: Row[]) => 1 + Math.max(0, ...rows.map((row) => row.sort ?? 0));
  const LISTS: Record<string, Row[]> = {
    statuses: tables.leadStatuses,
    sources: tables.leadSources,
    'lost-reasons': tables.lostReasons,
    'deal-stages': tables.dealStages,
  };
  // The empty key marks the price plans, which live outside the settings path.
  for (const [list, rows] of [...Object.entries(LISTS), ['', tables.pricePlans] as const]) {
    const path = list ? `/crm/settings/${list}` : '/crm/plans';
    app.post(path, async (c) => {
      admin(c);
      const sent = named(await body(c));
      // The id comes after the sent fields, so the body can't choose it.
      const row = { ...sent, id: crypto.randomUUID(), sort: sent.sort ?? last(rows) };
      rows.push(row);
      return c.json(row, 201);
    });
    app.on(['PUT', 'PATCH'], `${path}/:id`, async (c) => {
      admin(c);
      const row = find(rows, c.req.param('id'));
      const sent = named(await body(c));
      // A missing or null sort keeps the old place, which is read before the assignment starts.
      return c.json(Object.assign(row, sent, { sort: sent.sort ?? row.sort }));
    });
  }
  app.put('/crm/offer-settings', async (c) => {
    admin(c);
    const { id: _, ...settings } = Object.assign(tables.offerSettings[0], await body(c));
    return c.json(settings);
  });

  // ---------------------------------------------------------------- the standard steps

  const leadsIn = (status: Row) => tables.crmLeads.filter((lead) => lead.status_id === status.id);
  // An equal name wins. Otherwise an open status is matched by its action and a closed one by its
  // kind. The action none is left out, or each open status without an action would be taken for
  // the step new.
  const stepOf = ({ name, kind, action }: Row) =>
    STEPS.find((step) => step[1] === name) ??
    STEPS.find((step) => (kind === 'open' ? action !== 'none' && step[4] === action : step[2] === kind));
  app.get('/crm/sales-steps', (c) => {
    admin(c);
    return c.json({
      steps: STEPS.map(([code, name, kind, color, action]) => ({ code, name, kind, color, action })),
      current: tables.leadStatuses.map((status) => ({
        ...{ id: status.id, name: status.name, kind: status.kind, is_active: status.is_active },
        leads: leadsIn(status).length,
        kept: STEPS.some((step) => step[1] === status.name && step[4] === status.action),
        suggest: stepOf(status)?.[0] ?? null,
      })),
    });
  });
  app.post('/crm/sales-steps', async (c) => {
    admin(c);
    const { mapping } = await body(c);
    const steps = STEPS.map(([code, name, kind, color, action], i) => {
      // A status is reused only if both name and action agree; otherwise a new row is added beside
      // the old one, which is then retired below.
      const there = tables.leadStatuses.find((one) => one.name === name && one.action === action);
      const row = there ?? { id: uuid(`sales step ${code}`), name, kind, color, action };
      if (!there) tables.leadStatuses.push(row);
      Object.assign(row, { is_active: true, sort: i + 1 });
      return { code, row };
    });
    let moved = 0;
    // Compared by identity, so a status that shares a name with a step but differs in action is
    // still retired.
    for (const status of tables.leadStatuses.filter((one) => !steps.some(({ row }) => row === one))) {
      const to = steps.find(({ code }) => code === mapping[status.id])?.row;
      // A status without leads needs no mapping; one with leads must point to a step's code.
      if (!to && leadsIn(status).length > 0) refuse(422, 'step_missing', 'Where do its leads go?');
      for (const lead of leadsIn(status)) {
        lead.status_id = to?.id;
        moved++;
      }
      // Old statuses are switched off, not deleted, and go behind the standard ones: sort 3
      // becomes 103.
      Object.assign(status, { is_active: false, sort: 100 + status.sort });
    }
    return c.json({ moved });
  });

  // ---------------------------------------------------------------- the daily digest

  tables.digest = [{ id: 'digest', digest_push: true, digest_sms: false, digest_hour: 9 }];
  const digest = () => {
    const { id: _, ...settings } = tables.digest[0];
    return settings;
  };
  // The comma runs the rights check first and then yields the settings.
  app.get('/mgmt/digest-settings', (c) => c.json((admin(c), digest())));
  app.put('/mgmt/digest-settings', async (c) => {
    admin(c);
    Object.assign(tables.digest[0], await body(c));
    return c.json(digest());
  });
  app.post('/mgmt/digest/send-now', (c) => {
    admin(c);
    const { digest_push, digest_sms } = tables.digest[0];
    const heads = people.filter((one) => ['owner', 'manager'].includes(one.role)).length;
    // One message per head and channel: 3 heads with push on and SMS off give 3 × (1 + 0) = 3.
    return c.json({ sent: heads * (Number(digest_push) + Number(digest_sms)) });
  });
}

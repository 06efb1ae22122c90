/*
 * Serves the routes for customer contracts: listing and editing them, moving them between
 * statuses, billing them, reminding about late payment and reporting on them. The rows and the
 * reckoning behind them come from the book made by subsBook, so a route here mostly checks the
 * permission, refuses bad input, changes the contract row in place, logs an event and answers with
 * the book's card. Refusals come before the first change to a row, so a refused request leaves the
 * contract as it was. The dashboard and the report share a few small lists that are worked out
 * afresh on each call.
 */
import type { Company } from '../company';
import { crmBook, SEES_ALL } from '../crm/book';
import { body, type Ctx, day, dec, done, find, need, nextNo, now, type Row, refuse, round2, search, sum } from '../kit';
import { sheet } from '../sheet';
import { subsBook } from './book';
import { tellContracts } from './exampleContracts';
import { movement } from './movement';
import { lastDay } from './periods';

const READ = ['subs.view', 'subs.manage'];
const WRITE = 'subs.manage';
const RUN = 'subs.billing.run';
const STATUSES = ['draft', 'trial', 'active', 'suspended', 'cancelled', 'ended'];
/**
 * A suspended contract is not over, so the "live" filter of the list still shows it, as it does
 * drafts.
 */
const OVER = ['cancelled', 'ended'];
/**
 * Labels for the message of an edit event; a field that is not here is logged under its own key.
 */
const FIELDS: Record<string, string> = {
  ...{ start_date: 'başlanğıc', end_date: 'son', auto_renew: 'uzadılma', bill_in_advance: 'hesablama' },
  ...{ term_months: 'müddət', due_days: 'ödəniş günləri', discount_pct: 'endirim', note: 'qeyd' },
};

/** What customers pay for month by month: contracts, their billing, reminders and the report. */
export function subscriptions(company: Company) {
  const { app, tables } = company;
  const book = subsBook(company);
  const { contracts, event } = book;
  tables.subsSettings = [
    {
      ...{ id: 'subs settings', auto_billing: false, due_days: 10, location_id: tables.locations[0].id },
      reminder_text: 'Hörmətli müştəri, abunə haqqının vaxtı keçib.',
    },
  ];
  tellContracts(company);

  // The permission is checked before the contract is looked up. With no permissions given, need is
  // still called, which is how the renewal route uses it after a check of its own.
  const one = (c: Ctx, ...perms: string[]) => {
    need(c, ...perms);
    return find(contracts, c.req.param('id'));
  };
  const shown = (c: Ctx, contract: Row, status: 200 | 201 = 200) => c.json(book.card(contract), status);
  // Brings sent lines to the stored form, with quantities to three places. A known id is kept,
  // which is how the lines route recognises old lines, and a new line gets a fresh one. A null
  // start_date means that the line follows the contract's own start.
  const linesOf = (sent: Row[]) =>
    sent.map((line): Row => {
      // Written as "not greater than zero" so that a missing or non-numeric quantity, which
      // becomes NaN, is refused along with zero and negative ones.
      if (!line.name?.trim() || !(Number(line.qty) > 0)) refuse(422, 'bad_line', 'The line is incomplete');
      const figures = { qty: dec(line.qty, 3), unit_price: dec(line.unit_price), discount_pct: dec(line.discount_pct) };
      return { ...line, ...figures, id: line.id ?? crypto.randomUUID(), start_date: line.start_date ?? null };
    });
  // Twelve months from 2025-03-15 end on 2026-03-14, the day before the next term would begin.
  // Without a term the contract has no end.
  const endOf = ({ start_date, term_months }: Row) => (term_months ? lastDay(start_date, term_months) : null);

  // ---------------------------------------------------------------- contracts

  app.get('/subs/contracts', (c) => {
    need(c, ...READ);
    const { q, status = 'all', customer_id, renew_within, overdue_only } = c.req.query();
    // The null check on renewal_in_days matters: in JavaScript null <= 30 is true, so contracts
    // without a renewal day would otherwise pass the renew_within filter. Filters that are not
    // sent let every row through.
    const found = search(contracts.map(book.listed) as Row[], q, ['doc_no', 'customer_name', 'customer_phone']).filter(
      (row) =>
        (status === 'all' || (status === 'live' ? !OVER.includes(row.status) : row.status === status)) &&
        (!customer_id || row.customer_id === customer_id) &&
        (!renew_within ||
          (['trial', 'active'].includes(row.status) &&
            row.renewal_in_days !== null &&
            row.renewal_in_days <= Number(renew_within))) &&
        (overdue_only !== 'true' || Number(row.overdue_amount) > 0),
    );
    // Totals are taken over the filtered rows, so they change with the filters.
    const all = { mrr: dec(sum(found, (row) => row.mrr)), overdue: dec(sum(found, (row) => row.overdue_amount)) };
    return c.json({ items: found, total: found.length, sum: all });
  });
  app.get('/subs/contracts/:id', (c) => shown(c, one(c, ...READ)));
  app.post('/subs/contracts', async (c) => {
    const me = need(c, WRITE);
    const sent = await body(c);
    const customer = find(tables.customers, sent.customer_id);
    // The order of the spreads decides who wins: defaults such as trial_until may be replaced by
    // what was sent, while the checked lines and the computed end_date come last and replace
    // whatever was sent under those names.
    const contract: Row = {
      ...{ id: crypto.randomUUID(), doc_no: nextNo(contracts, 'MQ'), status: 'draft', owner_id: me.id },
      ...{ trial_until: null, cancel_effective: null, cancel_reason: null, deal_id: null, pauses: [] },
      ...{ ...sent, customer_id: customer.id, lines: linesOf(sent.lines), end_date: endOf(sent as Row) },
      created_at: now(),
    };
    contracts.unshift(contract);
    event(contract, 'created', {}, me.name);
    return shown(c, contract, 201);
  });
  app.patch('/subs/contracts/:id', async (c) => {
    const contract = one(c, WRITE);
    book.mustRun(contract);
    const sent = await body(c);
    // Makes values comparable whatever form they arrive in: null and undefined become an empty
    // text, and a stored "5.00" and a sent 5 both become "5". Dates are not numbers and stay as
    // text. Without this, resending an unchanged form would be logged as an edit.
    const value = (of: unknown) => (of == null ? '' : Number.isFinite(Number(of)) ? String(Number(of)) : String(of));
    // Has to be worked out before Object.assign below, which overwrites the values it compares
    // with.
    const changed = Object.keys(sent).filter((name) => value(sent[name]) !== value(contract[name]));
    // nextPeriod counts periods from the start date, so moving it after the draft stage would
    // shift the periods against what is already billed.
    if (changed.includes('start_date') && contract.status !== 'draft')
      refuse(409, 'contract_started', 'It has started');
    Object.assign(contract, sent);
    // While it is a draft, the end follows the start and the term, even over an end_date that was
    // sent. Later the stored end stays unless a new one is sent.
    if (contract.status === 'draft') contract.end_date = endOf(contract);
    if (changed.length > 0)
      event(contract, 'edit', { message: changed.map((name) => FIELDS[name] ?? name).join(', ') }, need(c).name);
    return shown(c, contract);
  });
  app.put('/subs/contracts/:id/lines', async (c) => {
    const contract = one(c, WRITE);
    book.mustRun(contract);
    const sent = linesOf((await c.req.json()) as Row[]);
    // A billed line may neither change its cycle nor be left out: for a missing line kept is
    // undefined, and its cycle then differs from the old one too. All lines are checked before any
    // is replaced.
    for (const old of contract.lines as Row[]) {
      const kept = sent.find((line) => line.id === old.id);
      if (old.billed_until && kept?.cycle !== old.cycle) refuse(409, 'line_billed', 'The line is billed already');
    }
    // The start and the billed_until of a known line come from the stored row, not from the
    // request, so an edit cannot make a period be billed twice. A new line starts today and owes
    // nothing for earlier periods. The map still reads the old lines, as the assignment happens
    // only once it is done.
    contract.lines = sent.map((line) => {
      const old = (contract.lines as Row[]).find(({ id }) => id === line.id);
      return { ...line, start_date: old ? old.start_date : day(), billed_until: old?.billed_until ?? null };
    });
    event(contract, 'lines', {}, need(c).name);
    return shown(c, contract);
  });

  // ---------------------------------------------------------------- its way

  const FROM: Record<string, string[]> = {
    ...{ activate: ['draft'], trial: ['draft'], suspend: ['active', 'trial'], resume: ['suspended'] },
    ...{ cancel: ['draft', 'trial', 'active', 'suspended'], reopen: ['cancelled'] },
  };
  app.post('/subs/contracts/:id/status', async (c) => {
    const contract = one(c, WRITE);
    const { action, trial_until, effective, reason } = await body(c);
    const from = contract.status;
    // An unknown action has no entry in FROM, so the lookup gives undefined and it is refused here
    // as well.
    if (!FROM[action]?.includes(from)) refuse(409, 'invalid_state', 'The contract is not where this begins');
    if (['activate', 'trial'].includes(action) && contract.lines.length === 0)
      refuse(422, 'contract_no_lines', 'The contract has no lines');
    // Dates are ISO text, which sorts in date order. A missing trial_until makes the comparison
    // false and is refused by the same test.
    if (action === 'trial' && !(trial_until >= contract.start_date)) refuse(422, 'trial_until_required', 'Until when?');
    if (action === 'cancel' && !(effective >= day())) refuse(422, 'cancel_in_past', 'The day has passed');
    if (action === 'cancel' && !reason?.trim()) refuse(422, 'cancel_reason_required', 'Why?');
    // The status to return to after a suspension or a cancellation. The last trial day still
    // counts: with trial_until 2025-06-10 it is "trial" on the 10th and "active" on the 11th. A
    // null trial_until compares as false and gives "active".
    const runs = contract.trial_until >= day() ? 'trial' : 'active';
    const cancelled = { cancel_effective: effective ?? null, cancel_reason: reason ?? null };
    // An open pause has no end yet; nextPeriod passes over periods that begin inside it, up to
    // today.
    if (action === 'suspend') contract.pauses.push({ from: day(), to: null });
    // Closes the pause that was opened last. The day of resuming lies outside it, since nextPeriod
    // tests from < to, so a period beginning that day can be billed.
    if (action === 'resume') contract.pauses.at(-1).to = day();
    // The changes for all actions are built each time and one is picked below, so nothing in this
    // table may have a side effect. Cancelling sets cancel_effective, which nextPeriod takes as
    // the end: a period that begins on that very day is still given.
    const change: Record<string, object> = {
      ...{ activate: { status: 'active' }, trial: { status: 'trial', trial_until }, suspend: { status: 'suspended' } },
      ...{ resume: { status: runs }, cancel: { status: 'cancelled', ...cancelled } },
      reopen: { status: runs, cancel_effective: null, cancel_reason: null },
    };
    Object.assign(contract, change[action]);
    event(contract, 'status', { meta: { from, to: contract.status }, message: reason ?? null }, need(c).name);
    return shown(c, contract);
  });

  app.post('/subs/billing/run', async (c) => {
    const { as_of = day(), dry_run = false, contract_id } = await body(c);
    need(c, RUN, ...(dry_run ? READ : []));
    // Only a dry run may look ahead to a later day, since it creates no invoices.
    if (!dry_run && as_of > day()) refuse(422, 'run_in_future', 'The day is still to come');
    const { found, skipped } = book.due(as_of, contract_id ? [find(contracts, contract_id)] : undefined);
    return c.json({
      invoices: found.map((due) => {
        // Billing happens while the answer is being built, once for each due entry. A dry run
        // skips it and so has no so_doc_no to show.
        const invoice = dry_run ? null : book.bill(due);
        const { id: contract_id, doc_no } = due.contract;
        const rows = due.rows.map(({ name, from, to, total }) => ({ name, from, to, total }));
        return { contract_id, doc_no, so_doc_no: invoice?.so_doc_no ?? null, rows, total: dec(due.total) };
      }),
      skipped,
    });
  });

  const crm = crmBook(company);
  app.post('/subs/contracts/:id/renewal-deal', async (c) => {
    const me = need(c, WRITE);
    const contract = one(c);
    // The end date is also the day on which the deal is expected to close, so a contract without
    // one cannot have a renewal deal.
    if (OVER.includes(contract.status) || !contract.end_date) refuse(409, 'invalid_state', 'It does not end');
    // Only active lines are copied. They get new ids and lose start_date and billed_until, so the
    // deal carries nothing of this contract's billing state.
    const deal = crm.newDeal(
      {
        ...{ title: `${contract.doc_no}: uzadılma`, customer_id: contract.customer_id, lead_id: null },
        ...{ expected_close: contract.end_date, discount_pct: contract.discount_pct, note: null },
        lines: (contract.lines as Row[]).flatMap(({ active, start_date, billed_until, ...line }) =>
          active ? [{ ...line, id: crypto.randomUUID() }] : [],
        ),
      },
      me,
    );
    event(contract, 'renewal', { message: deal.doc_no }, me.name);
    return c.json({ deal_id: deal.id, doc_no: deal.doc_no }, 201);
  });
  app.post('/subs/overdue/remind', async (c) => {
    const me = need(c, WRITE);
    const { contract_ids } = await body(c);
    // Contracts without a phone or without an overdue amount give an empty list and count as
    // skipped: of five ids with two such contracts, sent is 3 and skipped is 2.
    const reached = (contract_ids as string[]).flatMap((id) => {
      const contract = find(contracts, id);
      const { customer_phone } = book.listed(contract);
      if (!customer_phone || book.overdueOf(contract).amount <= 0) return [];
      event(contract, 'reminder', { message: customer_phone }, me.name);
      return [id];
    });
    return c.json({ sent: reached.length, skipped: contract_ids.length - reached.length });
  });

  // ---------------------------------------------------------------- figures and settings

  const running = () => contracts.filter(({ status }) => status === 'active').map(book.listed);
  // Looks at contracts of every status, so what a cancelled one still owes is counted too.
  const late = () => contracts.map(book.listed).filter((row) => Number(row.overdue_amount) > 0);
  // Both ends are included: within 30, a contract renewing today (0) and one renewing in 30 days
  // are counted, and one whose day has passed is not.
  const ending = (within: number) =>
    contracts
      .map(book.listed)
      .filter(
        ({ status, renewal_in_days: days }) =>
          ['trial', 'active'].includes(status) && days !== null && days >= 0 && days <= within,
      );
  app.get('/subs/dashboard', (c) => {
    need(c, ...READ);
    const mrr = sum(running(), (row) => row.mrr);
    // Only looks up what is due; nothing is billed, because book.bill is not called.
    const { found } = book.due(day(7));
    return c.json({
      ...{ mrr: dec(mrr), arr: dec(12 * mrr), renew_30: ending(30).length },
      overdue: { amount: dec(sum(late(), (row) => row.overdue_amount)), contracts: late().length },
      due_7_days: { total: dec(sum(found, (one) => one.total)), contracts: found.length },
      by_status: Object.fromEntries(
        STATUSES.map((status) => [status, contracts.filter((row) => row.status === status).length]).filter(
          ([, count]) => count !== 0,
        ),
      ),
    });
  });
  app.get('/mgmt/subs', (c) => {
    need(c, ...READ, ...SEES_ALL);
    const { months = '12', xlsx } = c.req.query();
    const active = running();
    const mrr = sum(active, (row) => row.mrr);
    // The average per contract divides by 1 when none is active, which gives 0 instead of NaN. A
    // monthly 1000 over 3 contracts gives 333.33, and a yearly figure of 12000.
    const report = {
      ...{ mrr: dec(mrr), arr: dec(12 * mrr), active: active.length },
      arpa: dec(round2(mrr / (active.length || 1))),
      overdue_total: dec(sum(late(), (row) => row.overdue_amount)),
      overdue: late().map(({ id, doc_no, customer_id, customer_name, customer_phone, ...row }) => ({
        ...{ id, doc_no, customer_id, customer_name, customer_phone },
        ...{ amount: row.overdue_amount, days: row.overdue_days },
      })),
      renewals: ending(90).map(({ id, doc_no, customer_name, end_date, auto_renew, renewal_in_days, mrr }) => ({
        ...{ id, doc_no, customer_name, end_date, auto_renew, days: renewal_in_days, mrr },
      })),
      ...movement(book, Number(months)),
    };
    // xlsx has to name one of the report's lists, such as overdue or renewals. The header is taken
    // from the keys of the first row, so an empty list gives a sheet with an empty header.
    if (!xlsx) return c.json(report);
    const rows = (report as Record<string, unknown>)[xlsx] as Row[];
    return sheet(c, [Object.keys(rows[0] ?? {}), ...rows.map((row) => Object.values(row))]);
  });

  app.get('/subs/settings', (c) => {
    need(c, WRITE);
    const { id: _, ...settings } = tables.subsSettings[0];
    return c.json({ ...settings, locations: tables.locations.map(({ id, name }) => ({ id, name })) });
  });
  // Merges into the existing row, so settings that are not sent keep their values.
  app.put('/subs/settings', async (c) => {
    need(c, WRITE);
    Object.assign(tables.subsSettings[0], await body(c));
    return done(c);
  });
}

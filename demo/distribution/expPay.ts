/*
 * Seeds a few months of expeditor plans, documents, change notes and payroll rows, then registers
 * the endpoints that read and change them. Reads compute the cards afresh from plans and
 * documents, so a changed rate shows at once. Writes touch a plan or a document's `own` entry and
 * leave a note in the shared change list. Approval copies the bonus into payroll and stamps the
 * plan, which blocks edits until it is reopened. The tables must be filled before `readerOf` is
 * called, because it picks up the arrays at that moment.
 */
import type { Company } from '../company';
import { body, type Ctx, done, may, need, now, Refusal, type Row, refuse } from '../kit';
import { sheet } from '../sheet';
import { expeditorsOf, makeDocs, makePlans, monthOf, readerOf } from './expPayBook';

const PATH = '/distribution/expeditor-pay';
const VIEW = ['exp_pay.view', 'exp_pay.manage', 'exp_pay.approve'];

/** What the expeditors earn in a month: plans, rates, the documents' bonuses, and their way to payroll. */
export function expeditorPay(company: Company) {
  const { app, tables } = company;
  const expeditors = expeditorsOf(company);
  tables.expPayPlans = makePlans(expeditors);
  tables.expPayDocs = makeDocs(expeditors, tables.customers);
  tables.expPayChanges = [];
  /** What payroll has got. */
  tables.payrollBonuses = [];
  // These names point at the same arrays as `tables`, so later code has to change them in place; a
  // new array put into `tables` would not be seen here.
  const { expPayPlans: plans, expPayDocs: docs, expPayChanges: changes, payrollBonuses: payroll } = tables;
  const { planOf, cardOf, monthFor } = readerOf(expeditors, tables);

  // Pads the month so that keys sort as text in time order: year 2025 and month 3 give "2025-03".
  // The comparisons with `monthOf` rely on this.
  const keyOf = ({ year, month }: Record<string, any>) => `${year}-${String(month).padStart(2, '0')}`;
  const ownerOf = (plan: Row) => expeditors.find((one) => one.id === plan.user_id) ?? refuse(404, 'user_not_found');
  // Puts the newest change first, which is the order the history is served in. `more` is spread
  // last, so it can replace any default, including `at` for the seeded past.
  const note = (plan: Row, by: string | null, field: string, more: object = {}) =>
    changes.unshift({
      id: crypto.randomUUID(),
      user_id: plan.user_id,
      month: plan.month,
      field,
      at: now(),
      by_name: by,
      expeditor_name: ownerOf(plan).name ?? ownerOf(plan).phone,
      doc_id: null,
      doc_no: null,
      old_value: null,
      new_value: null,
      reason: null,
      ...more,
    });
  // Last month is still open to payroll, earlier ones are not. In May 2025 the limit is "2025-04":
  // April passes, March is closed.
  const payrollClosed = (plan: Row) => plan.month < monthOf(-1);

  // Together the month checks leave just last month open to approval. Every refusal comes before
  // the first write, so a refused plan stays as it was. The payroll row takes the plan's id, by
  // which reopening finds it again, and its amount is fixed at this moment.
  function approve(plan: Row, by: string | null) {
    const owner = ownerOf(plan);
    if (plan.approved_at) refuse(409, 'month_approved');
    if (plan.month >= monthOf(0)) refuse(409, 'month_not_over');
    if (!owner.employee) refuse(422, 'no_employee');
    if (payrollClosed(plan)) refuse(409, 'payroll_closed');
    const { bonus } = cardOf(owner, plan.month);
    payroll.push({ id: plan.id, employee_id: owner.employee, month: plan.month, amount: bonus });
    Object.assign(plan, { approved_at: now(), approved_by: by });
    note(plan, by, 'approve', { new_value: bonus });
  }
  // Sets or, with null, clears a document's own terms. The shown value has to be read once before
  // and once after `doc.own` changes, otherwise the note would hold the same value twice.
  function override(plan: Row, doc: Row, own: Row | null, by: string | null, at = now()) {
    const shown = () => {
      // Builds the card anew on each call. A line with a rate reads like "12 %", one with an
      // entered amount gives its bonus, and a document that the card leaves out gives null.
      const line = cardOf(ownerOf(plan), plan.month).lines.find((one) => one.doc_id === doc.id);
      return line?.rate == null ? (line?.bonus ?? null) : `${Number(line.rate)} %`;
    };
    const old_value = shown();
    doc.own = own;
    const { id: doc_id, doc_no } = doc;
    note(plan, by, 'line', { doc_id, doc_no, old_value, new_value: shown(), reason: own?.reason ?? null, at });
  }

  // The story of the last month: some rates of its own, one entered by hand, and who is through already.
  const boss = 'Murad Əlizadə';
  // The index counts last month's plans, not expeditors. The third expeditor has no plan for that
  // month, so index 2 is the fourth one.
  for (const [i, plan] of plans.filter((one) => one.month === monthOf(-1)).entries()) {
    const on = (date: string) => `${plan.month}-${date}:20:00.000Z`;
    note(plan, boss, 'create', { new_value: plan.target, at: on('01T05') });
    if (i === 0) {
      const owner = ownerOf(plan);
      const { bonus } = cardOf(owner, plan.month);
      // This plan was seeded as approved, and `approve` would refuse it, so its payroll row and
      // note are written directly.
      payroll.push({ id: plan.id, employee_id: owner.employee, month: plan.month, amount: bonus });
      note(plan, boss, 'approve', { new_value: bonus, at: plan.approved_at });
    } else if (i === 1) {
      const [first, second] = docs.filter((doc) => doc.user_id === plan.user_id && doc.month === plan.month);
      override(plan, first, { id: first.id, rate: '12', reason: 'Yeni müştəri gətirib' }, boss, on('22T08'));
      // A null rate with an amount makes the line pay exactly 25.00, whatever its base is.
      override(plan, second, { id: second.id, rate: null, amount: '25.00', reason: 'Aksiya malı' }, boss, on('27T11'));
    } else if (i === 2) {
      // 6.25 is in neither of the seeded rate sets; `manual` is what makes `cardOf` keep it.
      Object.assign(plan, { rate: '6.25', manual: true });
      const what = { old_value: '8.5 %', new_value: '6.25 %', reason: 'Ayın yarısı xəstə olub' };
      note(plan, boss, 'month_rate', { ...what, at: on('28T07') });
    }
  }

  // ---------------------------------------------------------------- what is read

  const asked = (c: Ctx) => {
    const { user_id, district } = c.req.query();
    return monthFor(keyOf(c.req.query()), user_id, district);
  };
  app.get(PATH, (c) => {
    need(c, ...VIEW);
    const answer = asked(c);
    // Lines are sent unless the query says exactly "false". Without them the totals stay the same,
    // since they are computed beforehand.
    if (c.req.query('lines') !== 'false') return c.json(answer);
    return c.json({ ...answer, cards: answer.cards.map(({ lines: _, ...card }) => card) });
  });
  app.get(`${PATH}/history`, (c) => {
    need(c, ...VIEW);
    const { user_id } = c.req.query();
    const month = keyOf(c.req.query());
    return c.json(changes.filter((row) => row.month === month && (!user_id || row.user_id === user_id)));
  });
  app.get(`${PATH}/export`, (c) => {
    need(c, ...VIEW);
    // Uses the same filters as the screen and gives one row per line. The order of the values must
    // follow the header below, and the phone stands in for a missing name.
    const rows = asked(c).cards.flatMap(({ name, phone, lines }) =>
      lines.map((line) => [name ?? phone, line.day, line.doc_no, line.customer_name, line.net, line.rate, line.bonus]),
    );
    return sheet(c, [['Ekspeditor', 'Tarix', 'Sənəd', 'Müştəri', 'Xalis', '%', 'Bonus'], ...rows]);
  });

  // ---------------------------------------------------------------- plans

  const rateIn = (rate: unknown) => {
    // `Number` turns an empty text and null into 0, which would pass as a rate, so both become
    // NaN. The negated range test then refuses NaN too, and "8.50" comes back as "8.5".
    const n = rate === '' || rate === null ? Number.NaN : Number(rate);
    if (!(n >= 0 && n <= 100)) refuse(422, 'rate_out_of_range');
    return String(n);
  };
  const setIn = (rates: unknown, usual: unknown) => {
    if (!Array.isArray(rates) || rates.length < 1 || rates.length > 6) return refuse(422, 'rate_set_size');
    const set = rates.map(rateIn);
    // Both sides are in the same normal form, so a default of "8.50" is found in a set holding
    // "8.5".
    if (!set.includes(String(Number(usual)))) refuse(422, 'default_not_in_set');
    return set;
  };
  app.put(`${PATH}/plans`, async (c) => {
    const by = need(c, 'exp_pay.manage').name;
    const { target, reason, ...sent } = await body(c);
    const [month, user_id] = [keyOf(sent), sent.user_id];
    const known = planOf(user_id, month);
    // Called just for its refusal when the user is not an expeditor.
    ownerOf({ id: '', user_id });
    if (known?.approved_at) refuse(409, 'month_approved');
    if (!(Number(target) >= 0)) refuse(422, 'target_invalid');
    const next: Record<string, any> = {
      target: Number(target).toFixed(2),
      met_rates: setIn(sent.met_rates, sent.met_default),
      met_default: String(Number(sent.met_default)),
      not_met_rates: setIn(sent.not_met_rates, sent.not_met_default),
      not_met_default: String(Number(sent.not_met_default)),
    };
    if (!known) {
      const plan = { id: crypto.randomUUID(), user_id, month, rate: null, manual: false, approved_at: null, ...next };
      plans.push(plan);
      note(plan, by, 'create', { new_value: next.target, reason });
      return done(c);
    }
    for (const field of ['target', 'met_rates', 'not_met_rates']) {
      // Makes comparable text of a single value or a list: the rates 7, 8.5 and 10 become "7, 8.5,
      // 10".
      const [old_value, new_value] = [known, next].map((plan) => [plan[field]].flat().join(', '));
      if (old_value !== new_value) note(known, by, field, { old_value, new_value, reason });
    }
    // Must follow the notes, which still read the old values from `known`. A month rate chosen
    // earlier stays on the plan, but `cardOf` ignores it if it is no longer offered and not
    // manual.
    Object.assign(known, next);
    return done(c);
  });
  app.post(`${PATH}/plans/copy`, async (c) => {
    const by = need(c, 'exp_pay.manage').name;
    const month = keyOf(await body(c));
    const [year, number] = month.split('-').map(Number);
    // `Date.UTC` counts months from 0, so `number - 2` is the month before. For "2025-01" it gets
    // -1 and rolls back to "2024-12".
    const before = new Date(Date.UTC(year, number - 2, 1)).toISOString().slice(0, 7);
    const missing = plans.filter((plan) => plan.month === before && !planOf(plan.user_id, month));
    for (const plan of missing) {
      // The copy starts open and without a chosen rate. It shares the rate arrays with its source,
      // so these must be replaced, as the PUT above does, and not changed in place.
      const copy: Row = { ...plan, id: crypto.randomUUID(), month, rate: null, manual: false, approved_at: null };
      plans.push(copy);
      note(copy, by, 'create', { new_value: copy.target });
    }
    return c.json({ copied: missing.length });
  });

  // ---------------------------------------------------------------- decisions

  const opened = (c: Ctx) => {
    // Gate for the edits and the approval below: it finds the plan and refuses one that is already
    // approved.
    const plan = plans.find((row) => row.id === c.req.param('id')) ?? refuse(404, 'plan_not_found');
    if (plan.approved_at) refuse(409, 'month_approved');
    return plan;
  };
  app.post(`${PATH}/plans/:id/month-rate`, async (c) => {
    const person = need(c, 'exp_pay.manage', 'exp_pay.approve');
    const plan = opened(c);
    const { rate, manual = false, reason } = await body(c);
    // Either right opens this endpoint, but a manual rate needs the approver's and an offered one
    // the manager's.
    if (manual && !may(person, 'exp_pay.approve')) refuse(403, 'manual_rate_forbidden');
    if (!manual) need(c, 'exp_pay.manage');
    if (manual && !reason) refuse(422, 'reason_required');
    // Read before the plan changes, because the note needs the old rate and the check needs the
    // set that fits the current sales.
    const { month_rate, offered_rates } = cardOf(ownerOf(plan), plan.month);
    const next = rateIn(rate);
    if (!manual && !offered_rates.some((one: string) => Number(one) === Number(next))) refuse(422, 'rate_not_offered');
    Object.assign(plan, { rate: next, manual });
    note(plan, person.name, 'month_rate', { old_value: `${month_rate} %`, new_value: `${next} %`, reason });
    return done(c);
  });
  app.put(`${PATH}/plans/:id/lines`, async (c) => {
    const by = need(c, 'exp_pay.manage').name;
    const plan = opened(c);
    const { doc_type, doc_id, clear, rate, amount, reason } = await body(c);
    const doc =
      docs.find((row) => row.id === doc_id && row.doc_type === doc_type && row.user_id === plan.user_id) ??
      refuse(404, 'line_not_found');
    if (doc.month !== plan.month) refuse(404, 'line_not_found');
    // Exactly one of the two must be given: with both or neither, the two tests are equal and the
    // request is refused.
    if (!clear && (rate == null) === (amount == null)) refuse(422, 'rate_or_amount');
    if (!clear && !reason) refuse(422, 'reason_required');
    if (!clear && amount != null && !Number.isFinite(Number(amount))) refuse(422, 'rate_or_amount');
    // Clearing passes null, and the line falls back to the document's sale rate or the month's
    // rate.
    override(plan, doc, clear ? null : { id: doc.id, rate: rate == null ? null : rateIn(rate), amount, reason }, by);
    return done(c);
  });
  app.post(`${PATH}/plans/:id/approve`, (c) => {
    approve(opened(c), need(c, 'exp_pay.approve').name);
    return done(c);
  });
  app.post(`${PATH}/approve-all`, async (c) => {
    const by = need(c, 'exp_pay.approve').name;
    const month = keyOf(await body(c));
    const approved: object[] = [];
    const failed: object[] = [];
    // Plans are approved one by one, so a refusal lands in `failed` with its code and the others
    // still go through. An error that is not a `Refusal` ends the request.
    for (const plan of plans.filter((row) => row.month === month && !row.approved_at)) {
      const { name, phone } = ownerOf(plan);
      try {
        approve(plan, by);
        approved.push({ name: name ?? phone });
      } catch (e) {
        if (!(e instanceof Refusal)) throw e;
        failed.push({ name: name ?? phone, code: (e.detail as { code: string }).code });
      }
    }
    return c.json({ approved, failed });
  });
  app.post(`${PATH}/plans/:id/reopen`, async (c) => {
    const by = need(c, 'exp_pay.approve').name;
    const plan = plans.find((row) => row.id === c.req.param('id')) ?? refuse(404, 'plan_not_found');
    const { reason } = await body(c);
    if (!plan.approved_at) refuse(409, 'not_approved');
    if (!reason) refuse(422, 'reason_required');
    if (payrollClosed(plan)) refuse(409, 'payroll_closed');
    // Empties and refills the same array, since `tables.payrollBonuses` refers to it as well.
    payroll.splice(0, payroll.length, ...payroll.filter((row) => row.id !== plan.id));
    Object.assign(plan, { approved_at: null, approved_by: null });
    note(plan, by, 'reopen', { reason });
    return done(c);
  });
}

/*
 * Works out what a project has earned and turns the unbilled part into invoices. Milestones,
 * finished changes and approved hours are each priced and offered as billable, and an invoice may
 * only choose from that offer. Billing marks the chosen items, records a debt for the customer and
 * stores the invoice under the same document number. Since the offer is recomputed from the stored
 * rows on every request, marked items drop out of it. The project book supplies time entries,
 * rates and the check that a project is still open.
 */
import type { Company } from '../company';
import { body, type Ctx, day, dec, done, find, groups, need, nextNo, type Row, refuse, round2, sum } from '../kit';
import { projectBook } from './book';

/**
 * Multiplier from net to total: a net of 100 becomes 118.
 */
const VAT = 1.18;

/** What a project costs and earns, and its bills. */
export function projectBilling(company: Company, one: (c: Ctx) => Row) {
  const { app, tables, books } = company;
  const book = projectBook(company);

  // A milestone has either a fixed amount or a share of the budget, and percent wins when it is
  // set. With a budget of 5000, 30 percent gives 1500; without a budget it gives 0.
  const netOf = (project: Row, { percent, amount }: Row) =>
    round2(percent === null ? Number(amount ?? 0) : (Number(project.budget_amount ?? 0) * Number(percent)) / 100);
  // Decides whether a milestone may be billed yet. A manual one always may, and a dated one may
  // from the due date itself, compared as text because both are year-first dates. With any other
  // trigger and no date it is never due.
  const isDue = (project: Row, { trigger, due_date }: Row) => {
    if (trigger === 'start') return project.status !== 'planning';
    if (trigger === 'go_live') return !!project.go_live_date;
    return trigger === 'manual' || (!!due_date && due_date <= day());
  };
  const milestone = (project: Row) => (row: Row) => ({
    ...row,
    due: isDue(project, row),
    net: dec(netOf(project, row)),
  });
  // Everything still open to billing. The results are new objects rather than the stored rows, so
  // marking something as billed has to be done on the project itself.
  const billable = (project: Row) => ({
    milestones: project.milestones
      .filter((row: Row) => row.status === 'planned')
      .map(milestone(project))
      .map(({ id, name, net, due }: Row) => ({ id, name, net, due })) as Row[],
    changes: project.changes
      .filter((row: Row) => row.billable && row.status === 'done' && !row.billed)
      .map(({ id, doc_no, title, price }: Row) => ({ id, doc_no, title, net: dec(price ?? 0) })) as Row[],
    hours: book
      .timeOf(project)
      .filter((entry) => entry.billable && entry.status === 'approved')
      .map(({ id, user_id, work_date, hours }) => {
        const rate = book.rateOf(project, user_id);
        // Hours are priced at the member's rate for this project: 2.5 hours at 40 make 100.
        return { id, user_id, work_date, hours, rate: dec(rate), net: dec(round2(hours * rate)) };
      }) as Row[],
  });

  app.get('/projects/:id/billing', (c) => {
    const project = one(c);
    const entries = book.timeOf(project);
    const all = book.worth(project, entries);
    const inStatus = (...statuses: string[]) =>
      dec(
        sum(
          entries.filter(({ status }) => statuses.includes(status)),
          (entry) => entry.hours,
        ),
      );
    // Time without a task, or whose task is gone, resolves to null and lands in the extra null
    // phase below, so no hours are lost from the breakdown. Phases with neither planned nor spent
    // hours are dropped.
    const phaseOf = (task: string | null) => project.tasks.find(({ id }: Row) => id === task)?.phase_id ?? null;
    const invoices = book.invoicesOf(project);
    return c.json({
      hourly_rate: project.hourly_rate,
      member_rates: project.member_rates.map((row: Row) => ({ ...row, name: book.nameOf(row.user_id) })),
      summary: {
        total: {
          ...{ hours: dec(all.hours), budget_hours: project.budget_hours, billable: dec(all.billable) },
          billable_share: all.hours ? Math.round((all.billable / all.hours) * 100) : 0,
          ...{ approved: inStatus('approved', 'billed'), billed: inStatus('billed') },
          ...{ cost: dec(all.cost), value: dec(all.value), margin: dec(all.margin) },
        },
        by_phase: [...project.phases, { id: null, name: null }]
          .map(({ id, name }: Row) => ({
            ...{ phase_id: id, name },
            planned: dec(
              sum(
                project.tasks.filter((task: Row) => task.phase_id === id),
                (task: Row) => task.planned_hours ?? 0,
              ),
            ),
            spent: dec(
              sum(
                entries.filter((entry) => phaseOf(entry.task_id) === id),
                (entry) => entry.hours,
              ),
            ),
          }))
          .filter(({ planned, spent }) => Number(planned) + Number(spent) > 0),
        by_user: groups(entries, ({ user_id }) => user_id).map(([user_id, rows]) => {
          const { hours, value } = book.worth(project, rows);
          return { user_id, hours: dec(hours), value: dec(value) };
        }),
      },
      milestones: project.milestones.map(milestone(project)),
      billable: billable(project),
      invoiced_net: dec(sum(invoices, ({ net }) => net)),
      invoices,
    });
  });
  app.put('/projects/:id/rates', async (c) => {
    const me = need(c, 'projects.time.approve', 'projects.manage');
    const project = one(c);
    const { hourly_rate, members } = await body(c);
    project.hourly_rate = hourly_rate;
    for (const { user_id, sale_rate } of members) {
      // The old rate is removed first, so each member has at most one. A null sale_rate therefore
      // deletes the member's own rate, and members who are not sent keep theirs.
      project.member_rates = project.member_rates.filter((row: Row) => row.user_id !== user_id);
      if (sale_rate !== null) project.member_rates.push({ user_id, sale_rate });
    }
    book.note(project, me, 'edit', 'qiymətlər');
    return done(c);
  });

  // Finds a milestone that may still be changed, for both the edit and the delete route. It
  // refuses once the milestone is billed, because an invoice already rests on it.
  const planned = (c: Ctx): [project: Row, row: Row] => {
    need(c, 'projects.billing');
    const project = one(c);
    book.mustBeOpen(project);
    const row = find(project.milestones as Row[], c.req.param('row'));
    if (row.status !== 'planned') refuse(409, 'milestone_billed', 'Ödəniş mərhələsinə faktura yazılıb.');
    return [project, row];
  };
  app.post('/projects/:id/milestones', async (c) => {
    need(c, 'projects.billing');
    const project = one(c);
    book.mustBeOpen(project);
    // The defaults fill what the caller leaves out, while status comes last so that a new
    // milestone always starts as planned.
    const row: Row = {
      ...{ id: crypto.randomUUID(), name: '', percent: null, amount: null, trigger: 'manual', due_date: null },
      ...(await body(c)),
      status: 'planned',
    };
    if (!row.name.trim()) refuse(422, 'name_missing', 'Adı yazın.');
    project.milestones.push(row);
    return c.json(milestone(project)(row), 201);
  });
  app.patch('/projects/:id/milestones/:row', async (c) => {
    const [project, row] = planned(c);
    // id and status are set again after the sent fields, so an edit can neither rename the row's
    // key nor mark it as billed.
    return c.json(milestone(project)(Object.assign(row, await body(c), { id: row.id, status: 'planned' })));
  });
  app.delete('/projects/:id/milestones/:row', (c) => {
    const [project, row] = planned(c);
    project.milestones.splice(project.milestones.indexOf(row), 1);
    return done(c);
  });

  app.post('/projects/:id/invoice', async (c) => {
    const me = need(c, 'projects.billing');
    const project = one(c);
    const { milestone_ids = [], change_ids = [], entry_ids = [] } = await body(c);
    const open = billable(project);
    // Looks up each requested id in the current offer and refuses the whole request if one is
    // absent, be it billed already, not yet due or unknown.
    const chosen = (rows: Row[], ids: string[]) =>
      ids.map((id) => rows.find((row) => row.id === id) ?? refuse(409, 'already_billed', 'Artıq faktura yazılıb.'));
    // The offer lists milestones that are not yet due, but only due ones can be invoiced.
    const dues = open.milestones.filter((row) => row.due);
    const [parts, changes, hours] = [
      chosen(dues, milestone_ids),
      chosen(open.changes, change_ids),
      chosen(open.hours, entry_ids),
    ];
    const net = round2(sum([...parts, ...changes, ...hours], (row) => row.net));
    if (net <= 0) refuse(422, 'nothing_to_bill', 'Faktura yazmağa heç nə yoxdur.');

    // Marking starts only after every choice and the net amount have been accepted, so a refusal
    // above leaves nothing half billed.
    for (const row of project.milestones) if (milestone_ids.includes(row.id)) row.status = 'billed';
    for (const row of project.changes) if (change_ids.includes(row.id)) row.billed = true;
    for (const id of entry_ids as string[]) {
      // An entry id joins the time row and the position of the entry within it: "abc.2" adds 2 to
      // the billed list of row abc.
      const [row, i] = id.split('.');
      find(tables.projectTimes, row).billed.push(Number(i));
    }
    const total = dec(round2(net * VAT));
    const doc_no = nextNo(tables.projectInvoices, 'LF');
    const customer = find(tables.customers, project.customer_id);
    // The customer owes the total with tax, not the net: 250 net becomes a debt of 295.00. The
    // invoice keeps the debt's id to stay linked to it.
    const debt = books.customers.owe(customer, { id: crypto.randomUUID(), doc_no, amount: total });
    const invoice = {
      ...{ id: crypto.randomUUID(), doc_no, project_id: project.id, bill_date: day(), net: dec(net), total },
      lines: [
        ...parts.map(({ name }) => ({ text: name })),
        ...changes.map(({ title }) => ({ text: title })),
        ...(hours.length > 0 ? [{ text: `${sum(hours, (row) => row.hours)} saat` }] : []),
      ],
      ...{ debt_id: debt.id, paid: '0.00' },
    };
    tables.projectInvoices.unshift(invoice);
    book.note(project, me, 'edit', doc_no);
    return c.json(invoice, 201);
  });
}

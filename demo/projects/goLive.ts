/*
 * Takes a project live and records the customer's acceptance of it. The go-live route checks what
 * is unfinished, then sets the status and dates; the acceptance route works only after that, as it
 * wants the status 'live'. Each act keeps a snapshot from actOf, built of newly made objects, so
 * later work on the project doesn't change what was signed.
 */
import type { Company } from '../company';
import { body, day, find, need, nextNo, type Row, refuse } from '../kit';
import { dayAfter, projectBook } from './book';

/** What the customer signs for, as it is now. */
export function actOf(company: Company, project: Row) {
  const customer = projectBook(company).customerOf(project);
  const { doc_no, name, start_date, go_live_date, support_until } = project;
  // Narrower than the book's isDone: cancelled work must not appear in what the customer signs
  // for.
  const isDone = (one: Row) => one.status === 'done';
  // Tasks without a phase are in no phase's count, and migration rows that were not needed are
  // left out.
  return {
    seller: { name: company.name, voen: '1402335671' },
    customer: { name: customer?.name ?? null, voen: customer?.voen ?? customer?.tax_id ?? null },
    project: { doc_no, name, start_date, go_live_date, support_until },
    phases: project.phases.map((phase: Row) => ({
      name: phase.name,
      done_tasks: project.tasks.filter((one: Row) => one.phase_id === phase.id && isDone(one)).length,
    })),
    migration: project.migration
      .filter((one: Row) => one.status === 'final_imported')
      .map((one: Row) => ({ name: one.name, rows: one.rows_count })),
    changes: project.changes.filter(isDone).map((one: Row) => ({ doc_no: one.doc_no, title: one.title })),
    trainings: project.trainings.map((one: Row) => ({ at: one.held_at, topic: one.topic })),
  };
}

export function projectGoLive(company: Company) {
  const { app, tables } = company;
  const book = projectBook(company);
  app.get('/projects/acceptances/:id', (c) => {
    need(c, 'projects.view', 'projects.manage');
    return c.json(find(tables.acceptances, c.req.param('id')));
  });
  app.post('/projects/:id/go-live', async (c) => {
    const me = need(c, 'projects.manage');
    const project = find(tables.projects, c.req.param('id'));
    // A project that is already live is refused too, so its go-live date can't be set a second
    // time here.
    if (!['planning', 'active', 'on_hold'].includes(project.status)) {
      refuse(409, 'wrong_status', 'Layihənin statusu buna icazə vermir.');
    }
    const { go_live_date, support_days, force } = await body(c);
    const { blocking, open_tasks, golive_open, migration_open } = book.check(project);
    // Comes before force is looked at, so force can't pass a blocking issue. The first sample
    // project would stop here; without that issue its 5 open tasks, 2 checklist points and 2
    // migration rows would still need force.
    if (blocking.length > 0) refuse(409, 'go_live_blocked', 'İşə düşməyə mane olan problem var.');
    if (!force && open_tasks + golive_open.length + migration_open.length > 0) {
      refuse(409, 'go_live_warnings', 'Bitməyən işlər var.');
    }
    const date = go_live_date ?? day();
    // dayAfter runs before Object.assign writes, so a date it can't parse throws and leaves the
    // project as it was. 2024-03-01 with 30 support days gives 2024-03-31.
    Object.assign(project, { status: 'live', go_live_date: date, support_until: dayAfter(date, support_days) });
    book.note(project, me, 'golive', date);
    return c.json(book.shown(project, me));
  });
  app.post('/projects/:id/acceptance', async (c) => {
    const me = need(c, 'projects.manage');
    const project = find(tables.projects, c.req.param('id'));
    if (project.status !== 'live') refuse(409, 'not_live', 'Layihə hələ işə düşməyib.');
    const { signer_name, signer_title, act_date, note } = await body(c);
    if (!signer_name?.trim()) refuse(422, 'name_missing', 'Adı yazın.');
    // Nothing here limits a project to one act, so it can be accepted in steps, each with its own
    // number and snapshot.
    const act = {
      ...{ id: crypto.randomUUID(), doc_no: nextNo(tables.acceptances, 'TA'), project_id: project.id },
      ...{ signer_name, signer_title, act_date: act_date ?? day(), note, snapshot: actOf(company, project) },
    };
    tables.acceptances.unshift(act);
    book.note(project, me, 'acceptance', act.doc_no);
    return c.json(act, 201);
  });
}

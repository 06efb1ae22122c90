/*
 * Turns a project's rows into figures. projectBook closes over the company's tables and hands out
 * small functions that read them at each call, so a changed row shows in the next answer. They
 * build on each other: counts and blocking feed health, both counts and health feed listed, and
 * listed with check feeds shown. Timesheet rows go through entriesOf to timeOf and on to worth,
 * which prices them with rateOf. Only note writes to a project.
 */
import type { Company } from '../company';
import { dec, may, now, type Row, refuse, round2, sum } from '../kit';
import type { Person } from '../people';

// What follows from a project's rows is never stored: counts, health, progress, and what stands against going live. Lists,
// cards, reports and the customer's own page read it here.

export type Project = ReturnType<typeof projectBook>;

/** Projects are late by the day in UTC. */
const utcDay = () => now().slice(0, 10);
const isDone = ({ status }: Row) => status === 'done' || status === 'cancelled';
/**
 * ISO dates compare as text in date order. A row due today is not late yet and one without a date
 * never is. The status is not looked at, so counts tests isDone first.
 */
export const isLate = (row: Row) => !!row.due_date && row.due_date < utcDay();
const isMoved = ({ status }: Row) => status === 'final_imported' || status === 'not_needed';
export const isOpen = ({ status }: Row) => status !== 'closed' && status !== 'cancelled';

/** Sunday belongs to the Monday before it. */
export const mondayOf = (date: string) => {
  const at = new Date(date);
  // getUTCDay gives 0 for Sunday, and (0 + 6) % 7 goes back 6 days: 2024-01-07 becomes 2024-01-01.
  // A Monday gives (1 + 6) % 7 = 0 and stays.
  return new Date(at.getTime() - ((at.getUTCDay() + 6) % 7) * 86_400_000).toISOString().slice(0, 10);
};
export const dayAfter = (date: string, n: number) =>
  new Date(Date.parse(date) + n * 86_400_000).toISOString().slice(0, 10);

export function projectBook(company: Company) {
  const { tables } = company;
  const nameOf = (id?: string | null) => company.people.find((one) => one.id === id)?.name ?? null;
  const customerOf = (project: Row): Row | undefined => tables.customers.find(({ id }) => id === project.customer_id);

  const manages = (me: Person) => may(me, 'projects.manage');
  const isIn = (project: Row, me: Person) =>
    project.manager_id === me.id || project.members.some((one: Row) => one.user_id === me.id);
  // Hours written on the project are enough, even for somebody who is no longer among its members
  // or task owners.
  const worksOn = (project: Row, me: Person) =>
    isIn(project, me) ||
    project.tasks.some((one: Row) => one.owner_id === me.id) ||
    tables.projectTimes.some((row) => row.user_id === me.id && row.project_id === project.id);
  const sees = (project: Row, me: Person) =>
    may(me, 'projects.view', 'projects.manage', 'projects.billing', 'projects.time.approve') || worksOn(project, me);

  function counts({ tasks, issues, migration }: Row) {
    const open = issues.filter((one: Row) => one.status === 'open');
    // isDone also accepts cancelled tasks, so they are taken out first. Of four tasks with one
    // done and one cancelled, tasks is 3 and done is 1.
    const work = tasks.filter((one: Row) => one.status !== 'cancelled');
    return {
      tasks: work.length,
      done: work.filter(isDone).length,
      late: work.filter((one: Row) => !isDone(one) && isLate(one)).length,
      issues: open.length,
      issues_high: open.filter(({ priority }: Row) => ['high', 'critical'].includes(priority)).length,
      mig: migration.length,
      mig_done: migration.filter(isMoved).length,
    };
  }
  const blocking = ({ issues }: Row): Row[] => issues.filter((one: Row) => one.blocks_go_live && one.status === 'open');
  // The order decides: a closed or cancelled project is 'closed' whatever its tasks say, and a
  // missed planned date outranks at_risk. A set go_live_date rules out 'late', but late tasks or
  // blocking issues can still put a live project at_risk.
  function health(project: Row) {
    if (!isOpen(project)) return 'closed';
    if (!project.go_live_date && project.planned_go_live && project.planned_go_live < utcDay()) return 'late';
    return counts(project).late > 0 || blocking(project).length > 0 ? 'at_risk' : 'on_track';
  }
  // Going live is refused outright on blocking; the other three are warnings that force passes
  // over. Open checklist points of kind setup are not among them.
  const check = (project: Row) => ({
    blocking: blocking(project).map(({ title }) => ({ title })),
    open_tasks: project.tasks.filter((one: Row) => !isDone(one)).length,
    golive_open: project.checklist
      .filter((one: Row) => one.kind === 'golive' && !one.done)
      .map(({ title }: Row) => title),
    migration_open: project.migration.filter((one: Row) => !isMoved(one)).map((one: Row) => one.name),
  });
  const listed = (project: Row) => {
    // Without tasks progress is 0 instead of a division by zero; 7 done of 12 gives 58.
    const all = counts(project);
    const { id, doc_no, name, status, planned_go_live, go_live_date } = project;
    return {
      ...{ id, doc_no, name, status, planned_go_live, go_live_date, customer_name: customerOf(project)?.name ?? null },
      ...{ health: health(project), progress: all.tasks ? Math.round((all.done / all.tasks) * 100) : 0, counts: all },
    };
  };

  /** A project as its screens read it. */
  function shown(project: Row, me: Person) {
    // What is named here stays out of rest, so rates, milestones and customer_id don't reach the
    // screens. files comes back below without data, the raw bytes.
    const { milestones, hourly_rate, member_rates, customer_id, files, ...rest } = project;
    const ids = [
      project.manager_id,
      ...[...project.tasks, ...project.issues, ...project.migration, ...project.changes].map((one) => one.owner_id),
      ...project.trainings.map((one: Row) => one.trainer_id),
      ...project.members.map((one: Row) => one.user_id),
      ...tables.projectTimes.filter((row) => row.project_id === project.id).map((row) => row.user_id),
    ];
    return {
      ...rest,
      ...listed(project),
      ...{ manager_name: nameOf(project.manager_id), can_manage: manages(me), golive_check: check(project) },
      users: Object.fromEntries([...new Set(ids.filter(Boolean))].map((id) => [id, nameOf(id)])),
      files: files.map(({ data, ...file }: Row) => file),
      acceptances: tables.acceptances
        .filter((act) => act.project_id === project.id)
        .map(({ id, doc_no, act_date, signer_name }) => ({ id, doc_no, act_date, signer_name })),
    };
  }
  /** Writes a line of the project's history. */
  const note = (project: Row, me: Person, kind: string, message: string | null, meta: object | null = null) =>
    project.events.unshift({ id: crypto.randomUUID(), kind, message, meta, at: now(), actor_name: me.name });
  const mustBeOpen = (project: Row) =>
    isOpen(project) || refuse(409, 'project_closed', 'Layihə bağlanıb, dəyişmək olmur.');

  // ---------------------------------------------------------------- hours and what they are worth

  /** The days of a timesheet's row on which somebody has worked. */
  const entriesOf = (row: Row): Row[] =>
    row.hours.flatMap((hours: number, i: number) => {
      // Only exact zeros are dropped, and the index stays the day's offset from week_start: 2
      // hours at index 1 in the week of 2024-01-01 give an entry for 2024-01-02 whose id ends in
      // .1. billed holds the same indexes, so the days of one row can differ in status.
      if (hours === 0) return [];
      const { project_id, user_id, task_id, note, billable, correction_of, status } = row;
      return {
        ...{ id: `${row.id}.${i}`, work_date: dayAfter(row.week_start, i), hours: dec(hours), row_id: row.id },
        ...{ project_id, user_id, task_id, note, billable, correction_of },
        project_name: tables.projects.find(({ id }) => id === project_id)?.name ?? null,
        status: row.billed.includes(i) ? 'billed' : status,
      };
    });
  const timeOf = (project: Row) =>
    tables.projectTimes.filter(({ project_id }) => project_id === project.id).flatMap(entriesOf);
  // A member's own rate wins, then the project's, then 0. Because of ?? a rate of zero stands and
  // doesn't fall through.
  const rateOf = (project: Row, user: string) =>
    Number(project.member_rates.find((one: Row) => one.user_id === user)?.sale_rate ?? project.hourly_rate ?? 0);
  const COST = 18; // an hour's pay

  // Cost runs over all hours, value only over billable ones: 10 hours, 8 of them billable at 40,
  // give value 320, cost 180 and margin 140. Unless entries are passed in, hours of every status
  // count.
  function worth(project: Row, entries = timeOf(project)) {
    const hours = sum(entries, (one) => one.hours);
    const paid = entries.filter((one) => one.billable);
    const value = round2(sum(paid, (one) => one.hours * rateOf(project, one.user_id)));
    const cost = round2(hours * COST);
    return { hours, billable: sum(paid, (one) => one.hours), value, cost, margin: round2(value - cost) };
  }
  const invoicesOf = (project: Row) =>
    tables.projectInvoices
      .filter((one) => one.project_id === project.id)
      .map((one) => {
        // Where a receivable matches, the paid amount is read from it. The spread makes a copy, so
        // the stored invoice keeps its own figure.
        const debt = tables.receivables.find(({ id }) => id === one.debt_id);
        return { ...one, paid: debt ? debt.paid_amount : one.paid } as Row;
      });

  return {
    ...{ nameOf, customerOf, manages, isIn, worksOn, sees, counts, blocking, health, check, listed, shown },
    ...{ note, mustBeOpen, entriesOf, timeOf, rateOf, worth, invoicesOf },
  };
}

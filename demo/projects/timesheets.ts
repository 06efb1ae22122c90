/*
 * Keeps the weekly hours of each person and takes them through submitting, approval, correction
 * and reporting. A row in tables.projectTimes holds seven daily numbers for one week and project,
 * and its status goes from draft to submitted and then to approved or returned. Approved hours are
 * not edited here: a correction is a further row that points at the day it changes. Some routes
 * replace the whole table array, so it has to be read from tables each time and not kept.
 */
import type { Company } from '../company';
import { body, day, dec, done, find, groups, need, now, type Row, refuse, sum } from '../kit';
import type { Person } from '../people';
import { dayAfter, isOpen, mondayOf, projectBook } from './book';

/**
 * In these states a row still belongs to its author: saving the week replaces it, and submitting
 * sends it on.
 */
const IDLE = ['draft', 'returned'];
/** Of a week: the first one that any of its rows has. */
const STATES = ['returned', 'draft', 'submitted', 'approved'];
/**
 * A function, because rows have their hours changed in place and must not share one array.
 */
const noHours = () => [0, 0, 0, 0, 0, 0, 0];

/** Everybody's hours on projects: a row for each week, project and task. */
export function timesheets(company: Company) {
  const { app, tables } = company;
  const book = projectBook(company);
  const rowsOf = (user: string, week: string) =>
    tables.projectTimes.filter((row) => row.user_id === user && row.week_start === week);
  // Billed means that each day with hours stands in an invoice: [8, 0, 4, 0, 0, 0, 0] is billed
  // with days 0 and 2, but not with day 0 alone. The status stored in the row stays approved;
  // "billed" is only worked out for display.
  const isBilled = (row: Row) => row.hours.every((hours: number, i: number) => hours === 0 || row.billed.includes(i));
  const projectOf = (row: Row) => find(tables.projects, row.project_id);

  function week(me: Person, week_start: string) {
    const rows = rowsOf(me.id, week_start);
    // Corrections count in the total but not in the state, so an approved week stays approved
    // while a correction to it is waiting.
    const own = rows.filter((row) => !row.correction_of);
    // A week with one returned and one submitted row is shown as returned, because STATES is
    // searched in order. With no rows of its own it is empty.
    const state = STATES.find((one) => own.some((row) => row.status === one)) ?? 'empty';
    return {
      week_start,
      state: state === 'approved' && own.every(isBilled) ? 'billed' : state,
      total: dec(sum(rows, (row) => sum(row.hours, (hours) => hours))),
      projects: tables.projects
        .filter((project) => isOpen(project) && (book.manages(me) || book.worksOn(project, me)))
        .map(({ id, name, doc_no }) => ({ id, name, doc_no })),
      rows: rows.map((row) => {
        const project = projectOf(row);
        const { project_id, task_id, change_id, billable, note, return_reason } = row;
        return {
          ...{ project_id, project_name: project.name, task_id, change_id, billable, note, return_reason },
          task_title: project.tasks.find(({ id }: Row) => id === task_id)?.title ?? null,
          hours: row.hours.map((hours: number) => dec(hours)),
          locked: !IDLE.includes(row.status),
          status: row.status === 'approved' && isBilled(row) ? 'billed' : row.status,
        };
      }),
      locked_entries: own
        .flatMap(book.entriesOf)
        .filter(({ status }) => status === 'approved' || status === 'billed')
        .map(entry),
    };
  }
  // Drops the fields that the surrounding answer already gives or does not need. It is declared
  // after week, which works because week runs only on a request.
  const entry = ({ row_id, user_id, project_id, status, ...one }: Row) => one;

  app.get('/projects/time/week', (c) => c.json(week(need(c), mondayOf(c.req.query('week_start') ?? day()))));
  app.put('/projects/time/week', async (c) => {
    const me = need(c);
    const { week_start, rows } = await body(c);
    const there = rowsOf(me.id, week_start);
    // A week counts as submitted only when no row of it is a draft or returned, so a week with one
    // returned row can still be saved.
    if (week(me, week_start).state === 'submitted') refuse(409, 'week_locked', 'Həftə təsdiq gözləyir.');
    // Submitted and approved rows outlive the save. Corrections refer to approved rows by id,
    // while drafts are built anew and get new ids.
    const kept = there.filter((row) => !IDLE.includes(row.status));
    const returned = there.filter((row) => row.status === 'returned');
    const sent = (rows as Row[]).map((row) => {
      const project = find(tables.projects, row.project_id);
      const hours = row.hours.map(Number);
      if (!isOpen(project) || !(book.manages(me) || book.worksOn(project, me))) {
        refuse(422, 'not_project_member', 'Bu layihəyə saat yazmaq olmur.');
      }
      // Text that is not a number turns into NaN, which fails this comparison too.
      if (!hours.every((one: number) => one >= 0)) refuse(422, 'bad_hours', 'Saatlar düzgün yazılmayıb.');
      // A returned row that is sent again keeps its status and the reason until the week is
      // submitted, provided project and task are still the same.
      const old = returned.find((one) => one.project_id === row.project_id && one.task_id === row.task_id);
      return newRow(me.id, week_start, {
        ...{ project_id: row.project_id, task_id: row.task_id ?? null, change_id: row.change_id ?? null, hours },
        ...{ billable: row.billable, note: row.note ?? null },
        ...(old && { status: 'returned', return_reason: old.return_reason }),
      });
    });
    const all = [...kept, ...sent];
    // Only the index is used, to go through the seven days. Kept rows count as well: 6 approved
    // hours and 19 sent ones make 25 and are refused.
    if (noHours().some((_, i) => sum(all, (row) => row.hours[i]) > 24)) {
      refuse(422, 'too_many_hours', 'Bir günə 24 saatdan çox yazmaq olmaz.');
    }
    // The table changes only after all the checks, so a refused save leaves the old week whole.
    tables.projectTimes = [...tables.projectTimes.filter((row) => !there.includes(row)), ...all];
    return c.json(week(me, week_start));
  });
  app.post('/projects/time/submit', async (c) => {
    const me = need(c);
    const { week_start } = await body(c);
    const open = rowsOf(me.id, week_start).filter((row) => IDLE.includes(row.status));
    const filled = open.filter((row) => row.hours.some((hours: number) => hours > 0));
    if (filled.length === 0) refuse(422, 'week_empty', 'Həftədə saat yoxdur.');
    for (const row of filled) Object.assign(row, { status: 'submitted', return_reason: null });
    // Open rows without hours are thrown away here, so approvers do not get empty ones.
    tables.projectTimes = tables.projectTimes.filter((row) => !open.includes(row) || filled.includes(row));
    return done(c);
  });
  app.post('/projects/time/correction', async (c) => {
    const me = need(c);
    const { entry_id, hours, note } = await body(c);
    // An entry id is the row's id, a dot and the day's index from 0, so ".2" at the end means the
    // third day of the week.
    const [id, i] = String(entry_id).split('.');
    const row = find(tables.projectTimes, id);
    if (row.user_id !== me.id || row.status !== 'approved') refuse(409, 'wrong_status', 'Yalnız təsdiqlənmiş saatlar.');
    if (!note?.trim()) refuse(422, 'reason_required', 'Səbəbi yazın.');
    const earlier = tables.projectTimes.filter((one) => one.correction_of === entry_id);
    // Earlier corrections of the same day count, even those still waiting. With 8 hours written
    // and -3 corrected before, -5 is accepted as it leaves 0, and -6 is refused.
    if (row.hours[i] + sum(earlier, (one) => one.hours[i]) + Number(hours) < 0) {
      refuse(422, 'correction_too_big', 'Düzəliş yazılan saatlardan çoxdur.');
    }
    const { project_id, task_id, change_id, billable, week_start } = row;
    const changed = noHours();
    changed[Number(i)] = Number(hours);
    // The correction skips the draft stage and goes straight to approval, while the approved row
    // keeps its hours.
    tables.projectTimes.push(
      newRow(me.id, week_start, {
        ...{ project_id, task_id, change_id, billable, note, hours: changed },
        ...{ status: 'submitted', correction_of: entry_id },
      }),
    );
    return done(c);
  });

  // ---------------------------------------------------------------- approval

  const waiting = (me: Person) => {
    const rows = tables.projectTimes.filter((row) => row.status === 'submitted');
    const mine = rows.filter((row) => projectOf(row).manager_id === me.id);
    // Without the right to approve, a person gets only the rows of projects that they manage
    // themselves.
    return me.perms.includes('*') || me.perms.includes('projects.time.approve') ? rows : mine;
  };
  // One decision covers everything that shares this key: one person's rows for one project and
  // week.
  const keyOf = ({ project_id, user_id, week_start }: Row) => [project_id, user_id, week_start].join();
  app.get('/projects/time/approvals', (c) => {
    const me = need(c, 'projects.time.approve', 'projects.manage');
    return c.json(
      groups(waiting(me), keyOf).map(([, rows]) => {
        const { project_id, user_id, week_start } = rows[0];
        const entries = rows.flatMap(book.entriesOf);
        const hoursOf = (some: Row[]) => dec(sum(some, ({ hours }) => hours));
        return {
          ...{ project_id, user_id, week_start, user_name: book.nameOf(user_id) },
          ...{ project_name: projectOf(rows[0]).name, hours: hoursOf(entries) },
          ...{ billable: hoursOf(entries.filter((one) => one.billable)), entries: entries.map(entry) },
        };
      }),
    );
  });
  app.post('/projects/time/decide', async (c) => {
    const me = need(c, 'projects.time.approve', 'projects.manage');
    const { approve, reason, ...of } = await body(c);
    // Taken from the same waiting list that the approver sees, so rows outside their reach are not
    // found, and a second decision on the same week finds nothing.
    const rows = waiting(me).filter((row) => keyOf(row) === keyOf(of as Row));
    if (rows.length === 0) refuse(409, 'already_decided', 'Bu həftəyə artıq qərar verilib.');
    if (!approve && !reason?.trim()) refuse(422, 'reason_required', 'Səbəbi yazın.');
    for (const row of rows) {
      if (approve) row.status = 'approved';
      else if (row.correction_of) tables.projectTimes.splice(tables.projectTimes.indexOf(row), 1);
      else Object.assign(row, { status: 'returned', return_reason: reason });
    }
    return done(c);
  });

  app.get('/projects/time/report', (c) => {
    need(c, 'projects.time.approve', 'projects.manage');
    const { group, date_from = '', date_to = '9999' } = c.req.query();
    // Dates are compared as text, and '9999' sorts after any date of the form YYYY-MM-DD.
    const entries = tables.projectTimes
      .flatMap(book.entriesOf)
      .filter(({ work_date }) => work_date >= date_from && work_date <= date_to);
    const key = (one: Row) =>
      group === 'person' ? one.user_id : group === 'week' ? mondayOf(one.work_date) : one.project_id;
    const label = (one: Row) =>
      group === 'person' ? book.nameOf(one.user_id) : group === 'week' ? mondayOf(one.work_date) : one.project_name;
    const isApproved = ({ status }: Row) => status === 'approved' || status === 'billed';
    const hoursOf = (some: Row[]) => sum(some, ({ hours }) => hours);
    const weeks: string[] = [];
    // The earlier of the end date and today, so weeks to come are not reported as gaps.
    const last = [date_to, day()].sort()[0];
    // Steps from Monday to Monday and stops after 60 weeks. Without a start date it begins with
    // the current week.
    for (let at = mondayOf(date_from || day()); at <= last && weeks.length < 60; at = dayAfter(at, 7)) weeks.push(at);
    // Gaps are looked for only among people who have at least one row in the table.
    const people = [...new Set(tables.projectTimes.map(({ user_id }) => user_id as string))];
    return c.json({
      rows: groups(entries, key).map(([id, some]) => {
        // Of 40 hours with 30 billable the share is 75; a group that sums to 0 hours gets 0
        // instead of a division by zero.
        const [hours, billable, approved] = [
          hoursOf(some),
          hoursOf(some.filter((one) => one.billable)),
          hoursOf(some.filter(isApproved)),
        ];
        return {
          ...{ key: id, label: label(some[0]), hours: dec(hours), billable: dec(billable) },
          billable_share: hours ? Math.round((billable / hours) * 100) : 0,
          ...{ approved: dec(approved), pending: dec(hours - approved) },
        };
      }),
      gaps: people
        .map((user_id) => {
          // A week without rows is missing, and one with any row not yet approved is unapproved,
          // so no week stands in both lists.
          const state = (monday: string) => rowsOf(user_id, monday);
          return {
            ...{ user_id, name: book.nameOf(user_id), missing_weeks: weeks.filter((one) => state(one).length === 0) },
            unapproved_weeks: weeks.filter((one) => state(one).some(({ status }) => status !== 'approved')),
          };
        })
        .filter((one) => one.missing_weeks.length + one.unapproved_weeks.length > 0),
    });
  });
}

/** The week's hours on a project or on one of its tasks. `billed` has the days that stand in an invoice. */
export const newRow = (user_id: string, week_start: string, fields: object): Row => ({
  ...{ id: crypto.randomUUID(), user_id, week_start, project_id: null, task_id: null, change_id: null },
  ...{ billable: true, note: null, hours: noHours(), status: 'draft', return_reason: null, correction_of: null },
  ...{ billed: [], created_at: now() },
  ...fields,
});

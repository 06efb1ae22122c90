/*
 * Registers adding, editing and deleting for the eight lists that a project holds, with one loop
 * over LISTS. A request finds the project, checks that it is open and that the person may act,
 * changes the row inside the project's own array and leaves a note in the book. New rows start
 * from the defaults in LISTS, and stamp sets the times that follow from a change.
 */
import type { Company } from '../company';
import { body, type Ctx, done, find, need, now, type Row, refuse } from '../kit';
import { projectBook } from './book';
import { newTask } from './newProject';

/** What each list's new rows begin with. */
const LISTS: Record<string, (project: Row) => object> = {
  tasks: (project) => newTask(project, {}),
  // Sorts 1, 2 and 4 give 5; the 0 makes the first phase of an empty list 1.
  phases: (project) => ({ name: '', sort: 1 + Math.max(0, ...project.phases.map((one: Row) => one.sort)) }),
  checklist: () => ({ kind: 'setup', area: null, title: '', done: false, done_at: null, note: null }),
  migration: () => ({
    ...{ dataset: 'other', name: null, prepared_by: 'customer', owner_id: null, status: 'waiting_file' },
    ...{ rows_count: null, due_date: null, note: null },
  }),
  // The first three characters of the project's number are cut off, so a number like LY-0012 gives
  // DI-0012-1 for the first change.
  changes: (project) => ({
    ...{ doc_no: `DI-${project.doc_no.slice(3)}-${project.changes.length + 1}`, title: '', estimate_hours: null },
    ...{ price: null, billable: true, status: 'new', approved_by_name: null, approved_at: null, reject_reason: null },
    ...{ git_ref: null, owner_id: null, description: null, billed: false },
  }),
  trainings: () => ({
    ...{ held_at: null, topic: '', trainer_id: null, attendees: [], duration_min: null, signed: false },
    materials: null,
  }),
  issues: () => ({
    ...{ kind: 'issue', title: '', description: null, priority: 'normal', blocks_go_live: false, owner_id: null },
    ...{ due_date: null, status: 'open', resolution: null },
  }),
  members: () => ({ side: 'ours', user_id: null, name: null, role: null, phone: null, email: null }),
};
/** What whoever works on the project may add. */
const ANYBODY = ['changes', 'issues'];

export function projectRows(company: Company, one: (c: Ctx) => Row) {
  const { app, tables } = company;
  const book = projectBook(company);
  // Serves both the check for a missing name and the text of the note.
  const told = (row: Row) => row.title ?? row.name ?? row.topic ?? null;
  const forbidden = () => refuse(403, 'forbidden', 'Bu əməliyyata icazəniz yoxdur.');

  /** Marks when a thing was done or approved. */
  function stamp(list: string, row: Row, old: Row) {
    // Compares with the old row, so saving a finished item again keeps its first done_at, while
    // unticking it clears the time.
    if (list === 'checklist' && row.done !== old.done) row.done_at = row.done ? now() : null;
    if (list === 'changes' && row.status !== old.status && row.status === 'approved') row.approved_at = now();
  }

  for (const [list, start] of Object.entries(LISTS)) {
    app.post(`/projects/:id/${list}`, async (c) => {
      const me = need(c);
      // Whoever sees a fault at a customer's may report it.
      const project = list === 'issues' ? find(tables.projects, c.req.param('id')) : one(c);
      book.mustBeOpen(project);
      if (!book.manages(me) && !ANYBODY.includes(list)) return forbidden();
      // The defaults come first so that sent fields replace them. The name is tested only after
      // this merge, and a member may do without one.
      const row: Row = { ...start(project), id: crypto.randomUUID(), ...(await body(c)) };
      if (!String(told(row) ?? '').trim() && list !== 'members') refuse(422, 'name_missing', 'Adı yazın.');
      // With an empty old row, something added as already done or approved gets its time as well.
      stamp(list, row, {} as Row);
      project[list].push(row);
      book.note(project, me, list, told(row), { action: 'add' });
      return c.json(row, 201);
    });
    app.patch(`/projects/:id/${list}/:row`, async (c) => {
      const me = need(c);
      const project = one(c);
      book.mustBeOpen(project);
      const row = find(project[list] as Row[], c.req.param('row'));
      const sent = await body(c);
      // Who works on a project also ticks off and moves on the tasks of others.
      const isStep = list === 'tasks' && Object.keys(sent).every((name) => ['status', 'checklist'].includes(name));
      // Managers may edit any row and owners their own. On another's task a project worker may
      // send {status} or {checklist}, but {status, title} is forbidden.
      if (!book.manages(me) && row.owner_id !== me.id && !(isStep && book.worksOn(project, me))) return forbidden();
      // The row is changed in place, so without this copy stamp would compare it with itself and
      // see no change.
      const old = { ...row };
      Object.assign(row, sent, { id: row.id });
      stamp(list, row, old);
      book.note(project, me, list, told(row), { action: 'edit' });
      return c.json(row);
    });
    app.delete(`/projects/:id/${list}/:row`, (c) => {
      const me = need(c, 'projects.manage');
      const project = one(c);
      book.mustBeOpen(project);
      const rows = project[list] as Row[];
      const row = find(rows, c.req.param('row'));
      // A phase goes only when it is empty, or its tasks would keep a phase_id that leads nowhere.
      if (list === 'phases' && project.tasks.some((task: Row) => task.phase_id === row.id)) {
        refuse(409, 'phase_has_tasks', 'Mərhələdə tapşırıq var.');
      }
      rows.splice(rows.indexOf(row), 1);
      // Tasks that waited for the deleted one are released from it.
      if (list === 'tasks') for (const task of rows) if (task.depends_on_id === row.id) task.depends_on_id = null;
      book.note(project, me, list, told(row), { action: 'delete' });
      return done(c);
    });
  }
}

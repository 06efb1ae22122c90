/*
 * Sets up the projects of one company: passes on the builders of the sample tables, registers the
 * routes that list, create, edit and move projects, and calls the modules that add further routes.
 * They all work on the company's shared tables, and three of them also get the `one` lookup, which
 * finds a project and checks that the person may see it. A changing request is checked first, then
 * the project is altered in place, noted through the book and returned as book.shown gives it.
 */
import type { Company } from '../company';
import { body, type Ctx, find, fold, later, need, nextNo, type Row, refuse, uuid } from '../kit';
import { projectBilling } from './billing';
import { isLate, isOpen, projectBook } from './book';
import { exampleActs, exampleInvoices, exampleProjects } from './exampleProjects';
import { exampleTimes } from './exampleTimes';
import { projectFiles } from './files';
import { projectGoLive } from './goLive';
import { emptyProject, newTask } from './newProject';
import { portfolio } from './portfolio';
import { projectRows } from './rows';
import { projectTimer } from './timer';
import { timesheets } from './timesheets';

/**
 * PHASES is keyed by these ids. A new project that asks for a template without naming one takes
 * the first entry, whatever is_default says, so the order matters.
 */
const TEMPLATES = [
  { id: uuid('project template 0'), name: 'Kassa və anbar', is_default: true },
  { id: uuid('project template 1'), name: 'Yalnız təlim', is_default: false },
];
/**
 * Each pair is a phase with the titles of its first tasks, in the order in which the phases are
 * sorted. A template added to TEMPLATES needs an entry here too, because creation looks its phases
 * up by id.
 */
const PHASES: Record<string, [phase: string, tasks: string[]][]> = {
  [TEMPLATES[0].id]: [
    ['Hazırlıq', ['Tələblərin toplanması', 'Müqavilənin əlavəsi']],
    ['Qurulma', ['Kassaların qurulması', 'Məhsulların köçürülməsi']],
    ['İşə düşmə', ['Satıcıların təlimi']],
  ],
  [TEMPLATES[1].id]: [['Təlim', ['Proqramın təqdimatı', 'Suallar və cavablar']]],
};
const DATASETS = ['customers', 'products', 'stock', 'debts', 'prices', 'other'];
/**
 * The fields a client may set, on creation and by patch alike. Status, doc_no and customer_id are
 * not among them, so a patch that sends them does not change them.
 */
const HEAD = `name manager_id start_date planned_go_live support_until budget_hours budget_amount description`.split(
  ' ',
);

/** From what status each action leads where. */
const STEPS: Record<string, [from: string[], to: string]> = {
  start: [['planning'], 'active'],
  hold: [['planning', 'active'], 'on_hold'],
  resume: [['on_hold'], 'active'],
  cancel: [['planning', 'active', 'on_hold'], 'cancelled'],
  close: [['active', 'live'], 'closed'],
  reopen: [['closed'], 'active'],
};

/** What the company installs at its customers, with the hours and the bills for it. */
export function projects(company: Company) {
  const { app, tables } = company;
  const book = projectBook(company);
  later(tables, 'projects', () => exampleProjects(company));
  later(tables, 'projectTimes', () => exampleTimes(company));
  later(tables, 'projectInvoices', () => exampleInvoices(company));
  later(tables, 'acceptances', () => exampleActs(company));

  // Handlers can use the result without testing it again, because a project the person may not see
  // ends in a 403.
  const one = (c: Ctx): Row => {
    const project = find(tables.projects, c.req.param('id'));
    return book.sees(project, need(c)) ? project : refuse(403, 'forbidden', 'Bu layihə sizə açıq deyil.');
  };

  projectTimer(company);
  timesheets(company);
  portfolio(company);

  // This path has to be registered before "/projects/:id": routes match in order of registration,
  // and "meta" would otherwise be taken for an id.
  app.get('/projects/meta', (c) => {
    const me = need(c);
    const users = company.people
      .filter((person) => person.company === company.name && person.name)
      .map(({ id, name }) => ({ id, name }));
    return c.json({ me: me.id, users, templates: TEMPLATES, datasets: DATASETS });
  });
  app.get('/projects/my-tasks', (c) => {
    const me = need(c);
    // Gathers from the open projects those rows of one list that belong to the caller and have not
    // ended. Absent fields become null, since JSON would drop undefined ones.
    const mine = (list: string, ended: string[], fields: string[]) =>
      tables.projects.filter(isOpen).flatMap((project) =>
        project[list]
          .filter((row: Row) => row.owner_id === me.id && !ended.includes(row.status))
          .map((row: Row) => ({
            ...Object.fromEntries(['id', 'due_date', ...fields].map((name) => [name, row[name] ?? null])),
            ...{ project_id: project.id, project_name: project.name, overdue: isLate(row) },
          })),
      );
    return c.json({
      tasks: mine('tasks', ['done', 'cancelled'], ['title', 'status']),
      issues: mine('issues', ['resolved', 'closed'], ['title', 'priority']),
      migration: mine('migration', ['final_imported', 'not_needed'], ['name', 'status']),
    });
  });

  projectGoLive(company); // "/projects/acceptances" before a project's id
  app.get('/projects', (c) => {
    const me = need(c);
    const { q, status = 'open', mine } = c.req.query();
    // A blank query leaves no words, and then the search below lets everything through.
    const words = fold(q).split(/\s+/).filter(Boolean);
    const items = tables.projects
      .filter((project) => status === 'all' || (status === 'open' ? isOpen(project) : project.status === status))
      .filter((project) => !mine || book.isIn(project, me))
      .map(book.listed)
      .filter(({ doc_no, name, customer_name }) => {
        // The line breaks keep a word from matching across the end of one field and the start of
        // the next, as the words were split at white space and hold no line break themselves.
        const text = fold([doc_no, name, customer_name].join('\n'));
        return words.every((word) => text.includes(word));
      });
    return c.json({ items });
  });
  app.post('/projects', async (c) => {
    const me = need(c, 'projects.manage');
    const { template_id, use_template, customer_id, ...sent } = await body(c);
    if (!String(sent.name ?? '').trim()) return refuse(422, 'name_missing', 'Adı yazın.');
    const customer = tables.customers.find(({ id }) => id === customer_id);
    if (!customer) return refuse(422, 'customer_missing', 'Müştərini seçin.');
    // Values from the request get in through HEAD only, with null for those not sent; id, number,
    // customer and status are set apart from them.
    const project = emptyProject({
      ...{ id: crypto.randomUUID(), doc_no: nextNo(tables.projects, 'LY'), customer_id, status: 'planning' },
      ...Object.fromEntries(HEAD.map((name) => [name, sent[name] ?? null])),
    });
    const phases = use_template ? PHASES[template_id ?? TEMPLATES[0].id] : [];
    // The index starts at 0 and sort at 1. The first template gives three phases with sort 1, 2
    // and 3 and five tasks, each tied to its phase by phase_id.
    for (const [sort, [name, titles]] of phases.entries()) {
      const phase = { id: crypto.randomUUID(), name, sort: sort + 1 };
      project.phases.push(phase);
      for (const title of titles) project.tasks.push(newTask(project, { title, phase_id: phase.id }));
    }
    book.note(project, me, 'created', null);
    tables.projects.unshift(project);
    return c.json(book.shown(project, me), 201);
  });
  app.get('/projects/:id', (c) => c.json(book.shown(one(c), need(c))));
  app.patch('/projects/:id', async (c) => {
    const me = need(c, 'projects.manage');
    const project = one(c);
    book.mustBeOpen(project);
    // Names outside HEAD are dropped silently, and the note lists what was left, for example
    // "name, budget_hours".
    const sent = Object.entries(await body(c)).filter(([name]) => HEAD.includes(name));
    Object.assign(project, Object.fromEntries(sent));
    book.note(project, me, 'edit', sent.map(([name]) => name).join(', '));
    return c.json(book.shown(project, me));
  });
  app.post('/projects/:id/status', async (c) => {
    const me = need(c, 'projects.manage');
    const project = one(c);
    const { action, note } = await body(c);
    // STEPS alone decides whether an action fits the present status. book.mustBeOpen is not asked
    // here, since reopen starts from a closed project.
    const [from, to] = STEPS[action] ?? refuse(422, 'wrong_status', 'Belə əməliyyat yoxdur.');
    if (!from.includes(project.status)) refuse(409, 'wrong_status', 'Layihənin statusu buna icazə vermir.');
    if (action === 'cancel' && !note?.trim()) refuse(422, 'reason_required', 'Səbəbi yazın.');
    const before = project.status;
    // A project that already has a go-live date reopens as live, one without it as active. The old
    // status is saved above because the note needs both.
    project.status = action === 'reopen' && project.go_live_date ? 'live' : to;
    book.note(project, me, 'status', note ?? null, { from: before, to: project.status });
    return c.json(book.shown(project, me));
  });
  projectFiles(company, one);
  projectBilling(company, one);
  projectRows(company, one);
}

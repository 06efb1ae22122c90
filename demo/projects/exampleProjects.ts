/*
 * Builds nine sample projects, with the acts and the invoice that belong to them. make starts each
 * project from emptyProject, tasksOf adds tasks, and fill loads the first one with rows for its
 * other lists. Ids come from uuid of a fixed name, which lets tasks, files and timesheets point at
 * each other without a lookup. exampleActs and exampleInvoices find their projects through
 * example, so the result of exampleProjects has to be in tables.projects before they run.
 * tables.customers needs at least nine rows before that.
 */
import type { Company } from '../company';
import { exampleFile } from '../exampleFile';
import { at, day, dec, find, past, type Row, uuid } from '../kit';
import { actOf } from './goLive';
import { emptyProject, newTask } from './newProject';

const [HEAD, CONSULTANT, SELLER] = ['project-head', 'consultant', 'seller'].map((key) => uuid(`person ${key}`));
/**
 * Owner numbers in the task lists index this array, so 0 is CONSULTANT, 1 is HEAD and 2 is SELLER,
 * not the order of the line above.
 */
const people = [CONSULTANT, HEAD, SELLER];
const id = (n: number) => uuid(`project ${n}`);
/** One of the projects below, whatever has been added or changed since. */
export const example = ({ tables }: Company, n: number): Row => find(tables.projects, id(n));
/** The one on which somebody works right now. */
export const TIMED = { id: id(1), name: 'Günəş Market: təchizat' };

const PHASES = ['Hazırlıq', 'Qurulma', 'Təlim və işə düşmə'];
/** Phase, title, status, due in so many days, and who has to do it: 0, 1 or the customer. */
type Task = [phase: number, title: string, status: string, due: number | null, owner: number | string | null];
/**
 * Positions matter: task ids are built from them, tasksOf treats 6 and 7 specially and the sample
 * timesheets name tasks by number, so a new row belongs at the end. Phase -1 matches no phase and
 * gives a null phase_id. An empty owner means the customer's side with nobody named.
 */
const TASKS: Task[] = [
  [0, 'Tələblərin toplanması', 'done', -40, 0],
  [0, 'Şəbəkənin yoxlanması', 'done', -35, 0],
  [0, 'Kassa avadanlığının seçilməsi', 'done', -30, 'Zaur Əhmədov'],
  [1, 'Mərkəzi filialda kassaların qurulması', 'done', -20, 0],
  [1, 'Məhsul siyahısının köçürülməsi', 'done', -14, 0],
  [1, 'Çap formalarının hazırlanması', 'done', -12, 1],
  [1, 'Bank terminallarının qoşulması', 'blocked', -4, 0],
  [1, 'Tərəzilərin qoşulması', 'in_progress', 3, 0],
  [1, 'Anbar qalıqlarının dəqiqləşdirilməsi', 'todo', 6, ''],
  [2, 'Kassirlərin təlimi', 'todo', 12, 0],
  [2, 'İlk günün müşahidəsi', 'todo', 18, 1],
  [-1, 'Həftəlik görüşün protokolu', 'done', -7, 1],
];

const phasesOf = (n: number) => PHASES.map((name, i) => ({ id: uuid(`phase ${n}.${i}`), name, sort: i + 1 }));
/**
 * Adds to project.tasks in place. The phases must be there already, because each task takes its
 * phase_id from them by index.
 */
function tasksOf(project: Row, n: number, tasks: Task[]) {
  for (const [i, [phase, title, status, due, owner]] of tasks.entries()) {
    const side = typeof owner === 'string' ? 'customer' : 'ours';
    // newTask runs before the push, so its sort is the old length plus 1. Task 7 of the first list
    // is due in 3 days and therefore starts at day(-2), with 4 + 3 * 2 = 10 planned hours and
    // priority 'high' (7 % 3 = 1). It also waits for task 6 and gets a checklist with one of three
    // points done.
    project.tasks.push(
      newTask(project, {
        ...{ id: uuid(`task ${n}.${i}`), title, status, side, phase_id: project.phases[phase]?.id ?? null },
        owner_id: typeof owner === 'number' ? people[owner] : null,
        customer_owner: typeof owner === 'string' ? owner || null : null,
        ...{ start_date: due === null ? null : day(due - 5), due_date: due === null ? null : day(due) },
        ...{ planned_hours: dec(4 + (i % 4) * 2), priority: ['normal', 'high', 'low'][i % 3] },
        depends_on_id: i === 7 ? uuid(`task ${n}.6`) : null,
        checklist:
          i === 7 ? [1, 2, 3].map((no) => ({ text: `Tərəzi ${no}: qiymət və çəki yoxlanılıb`, done: no === 1 })) : [],
      }),
    );
  }
}
/**
 * fields goes last and overrides the empty defaults. Within a project each i may be used once,
 * since the id is made from n and i.
 */
const member = (n: number, i: number, fields: object) => ({
  ...{ id: uuid(`member ${n}.${i}`), side: 'ours', user_id: null, name: null, role: null, phone: null, email: null },
  ...fields,
});
const team = (n: number) => [
  member(n, 0, { user_id: HEAD, role: 'Rəhbər' }),
  member(n, 1, { user_id: CONSULTANT, role: 'Məsləhətçi' }),
];

/** The one with something in each of its lists. */
function fill(project: Row) {
  // Replaces the list that make has set, so the team is repeated here; otherwise only the
  // customer's contact would remain.
  project.members = [
    ...team(0),
    member(0, 2, { side: 'customer', name: 'Zaur Əhmədov', role: 'Mağaza müdiri', phone: '+994552223344' }),
  ];
  // Two of the three golive points are open, and those are the ones check reports in golive_open.
  // The unfinished hardware point is of kind setup and doesn't count there.
  const setup: [kind: string, area: string | null, title: string, done: boolean][] = [
    ['setup', 'modules', 'Kassa və anbar modulları açılıb', true],
    ['setup', 'users', 'Kassirlərin hesabları', true],
    ['setup', 'hardware', 'Çek printerləri', false],
    ['golive', null, 'Köhnə kassalar bağlanıb', false],
    ['golive', null, 'Qalıqlar müştəri ilə tutuşdurulub', false],
    ['golive', null, 'Ehtiyat nüsxə götürülüb', true],
  ];
  project.checklist = setup.map(([kind, area, title, done], i) => ({
    ...{ id: uuid(`check ${i}`), kind, area, title, done, done_at: done ? past(-10 + i, '11:00') : null, note: null },
  }));
  // counts sees two of these four as moved, the imported and the not needed one. The stock row
  // waits for a file, so an upload that names it moves it on to file_received.
  const data: [dataset: string, name: string, status: string, rows: number | null, due: number][] = [
    ['products', 'Məhsul siyahısı', 'final_imported', 2846, -14],
    ['customers', 'Daimi müştərilər', 'customer_checked', 412, 2],
    ['stock', 'Anbar qalıqları', 'waiting_file', null, -3],
    ['debts', 'Müştəri borcları', 'not_needed', null, 5],
  ];
  project.migration = data.map(([dataset, name, status, rows_count, due], i) => ({
    ...{ id: uuid(`migration ${i}`), dataset, name, prepared_by: i % 2 ? 'ours' : 'customer', owner_id: CONSULTANT },
    ...{ status, rows_count, due_date: day(due), note: null },
  }));
  const changes: [title: string, status: string, hours: number | null, price: number | null][] = [
    ['Çekdə loqo', 'done', 3, 120],
    ['Bonus kartı ilə ödəniş', 'in_work', 24, 960],
    ['Gündəlik hesabat SMS ilə', 'approved', 6, 240],
    ['İkinci valyuta', 'rejected', 40, 1600],
    ['Rəf etiketlərinin yeni forması', 'estimated', 5, 200],
    ['Onlayn sifarişlərin qəbulu', 'new', null, null],
    ['Satıcı üzrə hesabat', 'testing', 8, 320],
  ];
  // hours && dec(hours) keeps null for a change that nobody has estimated yet. The 1003 in doc_no
  // repeats the number of the first project, LY-1003.
  project.changes = changes.map(([title, status, hours, price], i) => ({
    ...{ id: uuid(`change ${i}`), doc_no: `DI-1003-${i + 1}`, title, status, billable: true, billed: false },
    ...{ estimate_hours: hours && dec(hours), price: price && dec(price), owner_id: i % 2 ? HEAD : CONSULTANT },
    ...{ approved_by_name: ['approved', 'in_work', 'done'].includes(status) ? 'Zaur Əhmədov' : null },
    ...{ approved_at: null, reject_reason: status === 'rejected' ? 'Müştəri imtina edib' : null },
    ...{ git_ref: null, description: null },
  }));
  project.trainings = [
    {
      ...{
        id: uuid('training 0'),
        held_at: at(-9, '15:00'),
        topic: 'Kassada satış və qaytarma',
        trainer_id: CONSULTANT,
      },
      ...{ attendees: ['Nigar', 'Səbinə', 'Tural'], duration_min: 90, signed: true, materials: null },
    },
  ];
  // The first issue is open and blocks, so it alone puts the project at_risk and stops it from
  // going live even with force. counts gives 2 open issues, the risk included, and 1 of high
  // priority.
  const issues: [kind: string, title: string, priority: string, blocks: boolean, status: string, due: number][] = [
    ['issue', 'Bank terminalı kassadan məbləği almır', 'critical', true, 'open', -2],
    ['risk', 'Müştərinin anbardarı məzuniyyətə çıxır', 'normal', false, 'open', 9],
    ['issue', 'Printer çeki kəsmir', 'low', false, 'resolved', -12],
  ];
  project.issues = issues.map(([kind, title, priority, blocks_go_live, status, due], i) => ({
    ...{ id: uuid(`issue ${i}`), kind, title, description: null, priority, blocks_go_live, owner_id: people[i % 2] },
    ...{ due_date: day(due), status, resolution: status === 'open' ? null : 'Kağız dəyişdirildi' },
  }));
  // The second file hangs on the products row through the id 'migration 0'; the first belongs to
  // no migration row.
  project.files = ['texniki-tapsiriq', 'mehsul-siyahisi'].map((name, i) => ({
    ...exampleFile(`project file ${i}`, name, 20 - i),
    ...{ kind: ['spec', 'migration'][i], migration_item_id: i ? uuid('migration 0') : null },
  }));
  // Each part has either a percent or an amount, and the other is null. The first is billed: 30%
  // of the budget of 6000.00 is 1800.00, the net of the invoice in exampleInvoices.
  const parts: [name: string, percent: string | null, amount: string | null, trigger: string, status: string][] = [
    ['Avans', '30', null, 'start', 'billed'],
    ['Kassalar qurulub', null, '1500.00', 'manual', 'planned'],
    ['İşə düşmə', '40', null, 'go_live', 'planned'],
  ];
  project.milestones = parts.map(([name, percent, amount, trigger, status], i) => ({
    ...{ id: uuid(`milestone ${i}`), name, percent, amount, trigger, due_date: null, status },
  }));
  // rateOf finds 55.00 for HEAD here and falls back to the project's 40.00 for everybody else.
  project.member_rates = [{ user_id: HEAD, sale_rate: '55.00' }];
  // Takes the place of the 'created' line from make. The titles repeat after TASKS.length entries,
  // and the days run from past(-1) back to past(-45).
  project.events = Array.from({ length: 45 }, (_, i) => ({
    ...{ id: uuid(`project event ${i}`), kind: ['tasks', 'migration', 'issues', 'file'][i % 4] },
    ...{ message: TASKS[i % TASKS.length][1], meta: { action: 'edit' }, at: past(-i - 1, '10:30') },
    actor_name: i % 3 ? 'Kənan Həsənli' : 'Mehriban Qasımova',
  }));
  project.events.splice(2, 0, {
    ...{ id: uuid('project event start'), kind: 'status', message: null, meta: { from: 'planning', to: 'active' } },
    ...{ at: past(-3, '09:00'), actor_name: 'Mehriban Qasımova' },
  });
  // One line was put in above, so the last one, from past(-45), goes and the list stays at 45.
  project.events.pop();
}

/** Every status and health, one with hundreds of tasks, and one with nothing in it yet. */
export function exampleProjects({ tables }: Company): Row[] {
  // more is spread last, so it can override any field set here. team and phasesOf build new arrays
  // at each call, which lets a project's lists be changed without touching another's.
  const make = (n: number, name: string, status: string, more: object = {}) => {
    const project = emptyProject({
      ...{ id: id(n), doc_no: `LY-${1003 + n}`, name, status, customer_id: tables.customers[n].id, manager_id: HEAD },
      ...{ start_date: day(-45), planned_go_live: day(20 + n), budget_hours: '120.00', budget_amount: '6000.00' },
      ...{ hourly_rate: '40.00', phases: phasesOf(n), members: team(n), ...more },
    });
    project.events = [
      { id: uuid(`created ${n}`), kind: 'created', message: null, meta: null, at: past(-46), actor_name: null },
    ];
    return project;
  };
  // Prefers a deal of the first project's own customer, then takes the first deal there is. The
  // table itself may be absent, and then deal_id ends up null.
  const deal = tables.crmDeals?.find((one) => one.customer_id === tables.customers[0].id) ?? tables.crmDeals?.[0];
  const main = make(0, 'Kassa proqramının qurulması', 'active', {
    ...{ planned_go_live: day(18), deal_id: deal?.id ?? null },
    description: 'Üç kassa, anbar və rəf etiketləri. Köhnə proqramdan məhsullar və müştərilər köçürülür.',
  });
  tasksOf(main, 0, TASKS);
  fill(main);

  const timed = make(1, TIMED.name, 'active');
  // SELLER is no part of team and is added because owner 2 below and a sample timesheet belong to
  // that person.
  timed.members.push(member(1, 2, { user_id: SELLER, role: 'Satış' }));
  tasksOf(timed, 1, [
    [0, 'Rəf planı', 'in_progress', 4, 2],
    [1, 'Malın yerləşdirilməsi', 'todo', 9, ''],
  ]);
  // The planned day has passed and go_live_date is null, so health gives 'late' before it looks at
  // any task.
  const large = make(2, 'Şəbəkənin bütün mağazalarında anbar uçotunun və kassaların yenilənməsi', 'active', {
    ...{ planned_go_live: day(-6), budget_hours: '900.00' },
  });
  tasksOf(
    large,
    2,
    Array.from({ length: 300 }, (_, i): Task => {
      // Only the first eleven titles repeat, one round for each shop, so the task without a phase
      // is left out. The last task, 299, falls to shop 28.
      const [phase, title] = TASKS[i % 11];
      const done = i < 180;
      // Due days rise by one every six tasks: task 0 gets -33, task 180 gets -3 and task 299
      // rounds to 17. The open tasks 180 to 194 round to -3 up to -1 and are therefore late. 180
      // done of 300 makes progress 60.
      return [phase, `Mağaza ${Math.floor(i / 11) + 1}: ${title}`, done ? 'done' : 'todo', (i - 180) / 6 - 3, i % 2];
    }).map(([phase, title, status, due, owner]): Task => [phase, title, status, Math.round(Number(due)), owner]),
  );
  // Its only task is done and its other lists are empty, so check finds nothing and it can go live
  // without force.
  const ready = make(3, 'Qənnadı sexində kassa', 'active');
  tasksOf(ready, 3, [[1, 'Kassanın qurulması', 'done', -3, 0]]);
  // Shows what happens without values: progress is 0, rateOf falls to 0 and the portfolio's
  // hours_used is null.
  const blank = make(4, 'Yeni filialın açılışı', 'planning', {
    ...{ phases: [], members: [], planned_go_live: null, budget_hours: null, budget_amount: null, hourly_rate: null },
  });
  const held = make(5, 'Onlayn mağaza', 'on_hold');
  tasksOf(held, 5, [[0, 'Dizaynın təsdiqi', 'blocked', 14, '']]);
  // Went live three days after the plan, but the set go_live_date keeps it from being 'late'.
  // exampleActs needs this one, number 6, to be live with its dates filled.
  const live = make(6, 'Aptek şəbəkəsində satış uçotu', 'live', {
    ...{ go_live_date: day(-12), planned_go_live: day(-15), support_until: day(18) },
  });
  tasksOf(live, 6, [
    [0, 'Tələblərin toplanması', 'done', -40, 0],
    [2, 'Satıcıların təlimi', 'done', -14, 0],
  ]);
  const closed = make(7, 'Satıcıların təlimi', 'closed', { go_live_date: day(-90), planned_go_live: day(-90) });
  tasksOf(closed, 7, [[2, 'Təlim', 'done', -95, 1]]);
  // The only task is cancelled and drops out of counts, so the project has 0 tasks and progress 0,
  // while health says 'closed'.
  const cancelled = make(8, 'Köhnə kassaların təmiri', 'cancelled');
  tasksOf(cancelled, 8, [[0, 'Kassalara baxış', 'cancelled', -20, 0]]);
  return [main, timed, large, ready, blank, held, live, closed, cancelled];
}

/** The live one is accepted in two steps. */
export function exampleActs(company: Company): Row[] {
  const live = example(company, 6);
  // Counting down puts the newer act first, as the acceptance route does with unshift: TA-1002 of
  // day(-5), then TA-1001 of day(-11). Both snapshots are taken from the project as it is now.
  return [1, 0].map((i) => ({
    ...{ id: uuid(`acceptance ${i}`), doc_no: `TA-${1001 + i}`, project_id: live.id, act_date: day(-11 + i * 6) },
    ...{ signer_name: 'Sevda Hüseynova', signer_title: i ? 'Direktor' : null },
    ...{ note: i ? 'Hesabatlar ayrıca təhvil verilir.' : null, snapshot: actOf(company, live) },
  }));
}

/** The advance of the first one, paid long ago. */
export const exampleInvoices = (company: Company): Row[] => [
  {
    ...{ id: uuid('project invoice 0'), doc_no: 'LF-1001', project_id: example(company, 0).id, bill_date: day(-44) },
    ...{ net: '1800.00', total: '2124.00', paid: '2124.00', debt_id: null, lines: [{ text: 'Avans' }] },
  },
];

import { day } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { i18n, initI18n } from '@/i18n/i18n';
import { addDays } from '@/ui/days';
import { fetchBilling, makePrjInvoice, saveMilestone } from './billing';
import { projectErr } from './errors';
import { goLive } from './goLive';
import { badNum, badSum, hrs, isFuture, monday, todayIndex } from './hours';
import { fetchMyTasks } from './myWork';
import { fetchPortfolio } from './portfolio';
import { createIssue, createPhase, deleteSub, saveSub } from './projectRows';
import { createProject, fetchProject, fetchProjectList, setProjectStatus } from './projects';
import { isLate, mayChange } from './rules';
import { startTimer, stopTimer } from './timer';
import {
  addCorrection,
  decideWeek,
  fetchApprovals,
  fetchTimeReport,
  fetchWeek,
  saveWeek,
  submitWeek,
} from './timesheets';
import { heldProject, loadProject } from './useProject';

beforeAll(() => initI18n());

const start = async (person: string) => {
  const company = startCompany();
  const me = await signInAs(company, person);
  return { company, me, projects: company.tables.projects };
};

test('hours are written short, and weeks begin on Monday', () => {
  expect([null, '7.50', -0.125, 0.125, -0.001, 1.005, 'x'].map(hrs)).toEqual([
    '0',
    '7.5',
    '-0.12',
    '0.13',
    '0',
    '1.01',
    '0',
  ]);
  const mondays = ['2026-12-20', '2026-12-21', '2026-12-27'].map((date) => monday(date));
  expect(mondays).toEqual(['2026-12-14', '2026-12-21', '2026-12-21']);
  const places = ['2026-12-20', '2026-12-21', '2026-12-27', '2026-12-28'].map((now) => todayIndex('2026-12-21', now));
  expect(places).toEqual([0, 0, 6, 0]);
  expect([2, 3].map((i) => isFuture('2026-12-21', i, '2026-12-23'))).toEqual([false, true]);
});

test('a typed number has no sign and one mark; in money thousands are asked about', async () => {
  const bad = ['', '  ', '12', ' 12,5 ', '12.5', '-1', '.5', '5.', '1 2', '1,234.5'].filter(badNum);
  expect(bad).toEqual(['-1', '.5', '5.', '1 2', '1,234.5']);
  expect(badSum('12.000')).toBe(true);
  await i18n.changeLanguage('en');
  expect([badNum('1,234'), badSum('1,234')]).toEqual([false, true]);
  await i18n.changeLanguage('az');
});

test('a row belongs to who manages the project and to whoever has to do it, while the project is open', () => {
  const may = (status: 'active' | 'closed', can_manage: boolean, me: string | null, owner_id: string | null) =>
    mayChange({ status, can_manage }, { owner_id }, me);
  expect([may('active', true, null, null), may('active', false, 'a', 'a')]).toEqual([true, true]);
  expect([may('active', false, 'a', 'b'), may('active', false, null, null), may('closed', true, 'a', 'a')]).toEqual([
    ...[false, false, false],
  ]);
  expect(isLate({ due_date: '2026-12-23', status: 'blocked' }, '2026-12-24', ['done'])).toBe(true);
});

test('what a lost answer leaves open is found again, not made twice', async () => {
  const { company, projects } = await start('project-head');
  const [project] = projects;
  const lose = (match: string) => company.faults.next({ kind: 'drop', match });

  lose('POST /projects');
  const customer = company.tables.customers[3];
  const made = await createProject(
    {
      ...{ name: 'Yeni kassa', customer_id: customer.id, manager_id: null, start_date: day(), planned_go_live: null },
      ...{ template_id: null, use_template: true, budget_hours: null, budget_amount: null, description: null },
    },
    customer.name,
  );
  expect((await fetchProject(made.id)).tasks).toHaveLength(5);

  lose(`POST /projects/${project.id}/phases`);
  const phase = await createPhase(project.id, 'Dəstək');
  expect(project.phases.filter(({ name }: { name: string }) => name === 'Dəstək')).toEqual([phase]);
  lose(`POST /projects/${project.id}/trainings`);
  const held_at = new Date().toISOString();
  await saveSub(project.id, 'trainings', null, { topic: 'Hesabatlar', held_at: held_at.replace(/\.\d+Z/, '.000Z') });
  expect(project.trainings).toHaveLength(2);
  lose(`POST /projects/${project.id}/status`);
  await setProjectStatus(project.id, 'hold', null);
  expect(project.status).toBe('on_hold');
  const full = await deleteSub(project.id, 'phases', project.phases[0].id).catch(projectErr);
  expect(full).toBe('Mərhələdə tapşırıq var. Əvvəl onları başqa mərhələyə keçirin');
  const early = await goLive(project.id, { go_live_date: day(), support_days: 30, force: true }).catch(projectErr);
  expect(early).toBe('İşə düşməyə mane olan problem var');
});

test('a project is billed once, and the customer owes it', async () => {
  const { company, projects } = await start('owner');
  const [project] = projects;
  await saveMilestone(project.id, null, { name: 'Əlavə', amount: '100.00', trigger: 'manual' });
  const { billable } = await fetchBilling(project.id);
  const due = billable!.milestones.filter((one) => one.due).map(({ id }) => id);
  const body = { milestone_ids: due, change_ids: [], entry_ids: billable!.hours.map(({ id }) => id) };
  const owed = company.tables.receivables.length;
  company.faults.next({ kind: 'drop', match: `POST /projects/${project.id}/invoice` });
  const invoice = await makePrjInvoice(project.id, body);
  expect(invoice.doc_no).toBe('LF-1002');
  expect(company.tables.receivables).toHaveLength(owed + 1);
  expect((await fetchBilling(project.id)).billable!.hours).toEqual([]);
  expect((await fetchPortfolio()).rows[0]).toMatchObject({ open_invoiced: invoice.total, blocking: 1 });
});

test('hours go from the timer to the week, to the approval and into a correction', async () => {
  const { company, projects } = await start('consultant');
  const [project] = projects;
  const week = monday(day());
  const before = Number((await fetchWeek(week)).total);
  await startTimer({ project_id: project.id, task_id: null, note: null, billable: true }, project.name);
  const running = company.tables.projectTimers.find(({ project_id }) => project_id === project.id)!;
  expect(await stopTimer(running as never)).toEqual({ hours: '0.25' });
  expect(Number((await fetchWeek(week)).total)).toBe(before + 0.25);

  const last = addDays(week, -35);
  const row = { project_id: project.id, task_id: null, change_id: null, billable: true, note: null };
  const tooLong = await saveWeek(last, [{ ...row, hours: ['25', '0', '0', '0', '0', '0', '0'] }]).catch(projectErr);
  expect(tooLong).toBe('Bir günə 24 saatdan çox yazmaq olmaz');
  await saveWeek(last, [{ ...row, hours: ['8', '7.5', '0', '0', '0', '0', '0'] }]);
  company.faults.next({ kind: 'drop', match: '/projects/time/submit' });
  await submitWeek(last);
  expect((await fetchWeek(last)).state).toBe('submitted');

  await signInAs(company, 'project-head');
  const item = (await fetchApprovals()).find((one) => one.week_start === last)!;
  expect(item).toMatchObject({ hours: '15.50', project_name: project.name });
  company.faults.next({ kind: 'drop', match: '/projects/time/decide' });
  await decideWeek({ ...item, approve: true, reason: null });
  const report = await fetchTimeReport({ group: 'week', date_from: last, date_to: addDays(last, 6) });
  expect(report.rows).toEqual([expect.objectContaining({ label: last, hours: '15.50', approved: '15.50' })]);

  await signInAs(company, 'consultant');
  const [entry] = (await fetchWeek(last)).locked_entries;
  company.faults.next({ kind: 'drop', match: '/projects/time/correction' });
  await addCorrection({ week_start: last, entry_id: entry.id, hours: '-1.5', note: 'Nahar' });
  expect((await fetchWeek(last)).total).toBe('14.00');
});

test('who may not open a project sees the open ones, and reports an issue', async () => {
  const { company, projects, me } = await start('reader');
  expect(await fetchProjectList()).toHaveLength(7);
  expect(await fetchProject(projects[0].id).catch(projectErr)).toBe('Bu əməliyyata icazəniz yoxdur');
  company.faults.next({ kind: 'drop', match: `POST /projects/${projects[0].id}/issues` });
  const issue = { owner_id: me.id, kind: 'issue' as const, title: 'Kassa sönür', description: null };
  await createIssue(projects[0].id, { ...issue, priority: 'high', blocks_go_live: false });
  expect((await fetchMyTasks()).issues.map(({ title }) => title)).toEqual(['Kassa sönür']);
});

test('a project that arrives after a colleague has signed in is not held for him', async () => {
  const { company } = await start('owner');
  const [{ id }] = company.tables.projects;
  company.faults.next({ kind: 'delay', ms: 50, match: 'GET /projects' });
  const late = loadProject(id).catch((e) => e);
  await signInAs(company, 'cashier');
  expect(await late).toBeInstanceOf(Error);
  expect(heldProject(id)).toBeNull();
  await signInAs(company, 'owner');
  await loadProject(id);
  expect(heldProject(id)?.id).toBe(id);
});

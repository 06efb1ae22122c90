import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { type Row, uuid } from 'demo/kit';
import { appOf, press, pressButton, scrollToEnd, startAs } from 'demo/user';
import MyTasks from '@/app/(app)/projects/my-tasks';
import Reports from '@/app/(app)/projects/reports';
import Task from '@/app/(app)/projects/task/[id]';
import TimeReport from '@/app/(app)/projects/time-report';
import { i18n, initI18n } from '@/i18n/i18n';
import { shiftMonth, today } from '@/ui/days';
import { fmtDate } from '@/ui/format';
import type { PrjMyWork } from '../myWork';
import { mySections } from './sections';

beforeAll(() => initI18n());

const open = appOf(
  {
    'projects/my-tasks': MyTasks,
    'projects/task/[id]': Task,
    'projects/reports': Reports,
    'projects/time-report': TimeReport,
  },
  '/projects',
);

test('what is overdue stands first, whatever it is; a kind without rows is left out', () => {
  const mine = (id: string, overdue = false) => ({
    ...{ id, project_id: 'p', project_name: null, due_date: null, overdue },
  });
  const work: PrjMyWork = {
    tasks: [
      { ...mine('1'), title: 'Task 1', status: 'cancelled' },
      { ...mine('2', true), title: 'Task 2', status: 'blocked' },
    ],
    issues: [{ ...mine('3', true), title: 'Issue 3', priority: 'critical' }],
    migration: [{ ...mine('4'), name: 'Data 4', status: 'waiting_file' }],
  };
  const shown = mySections(work, i18n.t).map(({ title, items }) => [title, ...items.map((one) => one.title)]);
  expect(shown).toEqual([
    ['Gecikib', 'Task 2', 'Issue 3'],
    ['Tapşırıqlar', 'Task 1'],
    ['Köçürülən məlumat', 'Data 4'],
  ]);
  const [issue, task] = mySections(work, i18n.t).flatMap(({ items }) => items.slice(-1));
  expect([issue.href, issue.pill.tone]).toEqual(['/projects/item/3?pid=p&kind=issues', 'red']);
  expect([task.href, task.pill.tone]).toEqual(['/projects/task/1?pid=p', 'grey']);
});

test('a tick keeps what others have ticked, and a status what a colleague has just set; a finished project takes none', async () => {
  const { tables } = await startAs('consultant');
  const [project] = tables.projects;
  const task = project.tasks.find(({ checklist }: Row) => checklist.length > 0);
  const view = open(`/task/${task.id}?pid=${project.id}`);
  expect(await screen.findByText(/1\/3/)).toBeTruthy();
  task.checklist[1].done = true; // by a colleague
  await press(task.checklist[2].text);
  expect(await screen.findByText(/3\/3/)).toBeTruthy();
  expect(task.checklist.map(({ done }: Row) => done)).toEqual([true, true, true]);
  const finish = () => act(async () => void fireEvent.press(screen.getByRole('radio', { name: 'Hazırdır' })));
  task.status = 'cancelled'; // by a colleague
  await finish();
  expect(await screen.findByText(/dəyişib/)).toBeTruthy();
  expect(task.status).toBe('cancelled');
  await finish();
  await waitFor(() => expect(task.status).toBe('done'));
  view.unmount();

  project.status = 'closed';
  open(`/task/${task.id}?pid=${project.id}`);
  await waitFor(() => expect(screen.getByRole('radio', { name: 'Görülür' })).toBeDisabled());
  expect(screen.getAllByRole('checkbox')[0]).toBeDisabled();
  expect(screen.queryByText('Vaxtı yaz')).toBeNull();
});

test('a task of another project is not found', async () => {
  const { tables } = await startAs('consultant');
  open(`/task/${uuid('nothing')}?pid=${tables.projects[0].id}`);
  expect(await screen.findByText('Tapılmadı')).toBeTruthy();
});

test('the portfolio has the closed projects on demand, each with its figures', async () => {
  const { tables } = await startAs('project-head');
  const closed = tables.projects.find(({ status }) => status === 'closed')!;
  const worked = tables.projectTimes.filter(({ project_id }) => project_id === tables.projects[0].id);
  const hours = worked.flatMap((row) => row.hours as number[]).reduce((sum, one) => sum + one, 0); // more each day of the week
  open('/reports');
  await scrollToEnd();
  expect(await screen.findByText(new RegExp(`Saat ${hours} / 120`))).toBeTruthy();
  expect(screen.queryByText(new RegExp(closed.name))).toBeNull();
  await act(async () => void fireEvent(screen.getByLabelText('Bağlanmış layihələr də'), 'valueChange', true));
  await screen.findAllByText('Aktiv layihə');
  await scrollToEnd();
  expect(await screen.findByText(new RegExp(closed.name))).toBeTruthy();
});

test('an impossible period asks nothing, and the last figures stay with what they are', async () => {
  await startAs('project-head');
  open('/time-report');
  await press('Həftə üzrə');
  expect(await screen.findByText(/HƏFTƏ ÜZRƏ · .* SAAT/)).toBeTruthy();
  await pressButton(/^Son: /);
  for (let n = 0; n < 3; n++) await pressButton('Əvvəlki ay');
  await pressButton(fmtDate(`${shiftMonth(today(), -3)}-15`));
  expect(await screen.findByText('Son gün ilk gündən əvvəl ola bilməz')).toBeTruthy();
  await press('Layihə üzrə');
  expect(await screen.findByText(/HƏFTƏ ÜZRƏ · .* SAAT/)).toBeTruthy();
});

import { act, screen, waitFor } from '@testing-library/react-native';
import type { Row } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import { RefreshControl } from 'react-native';
import ProjectsHome from '@/app/(app)/projects/index';
import Board from '@/app/(app)/projects/project/[id]/board';
import EditProject from '@/app/(app)/projects/project/[id]/edit';
import ProjectPage from '@/app/(app)/projects/project/[id]/index';
import NewProject from '@/app/(app)/projects/project/new';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

const home = appOf({ 'projects/index': ProjectsHome }, '/projects');
const open = appOf(
  {
    'projects/project/new': NewProject,
    'projects/project/[id]/index': ProjectPage,
    'projects/project/[id]/edit': EditProject,
    'projects/project/[id]/board': Board,
  },
  '/projects/project',
);
const agree = async (label: string) => {
  await told(label);
  await act(async () => pressAlert(label));
};

test('a project is cancelled with a reason only, and as it was when the user decided', async () => {
  const { tables } = await startAs('project-head');
  const [project] = tables.projects;
  open(`/${project.id}`);
  await pressButton('Layihəni ləğv et');
  expect(await screen.findByText('Səbəbi yazın')).toBeTruthy();
  expect(phone.alerts).toEqual([]);
  await type('Səbəb', ' Müştəri bağlanır ');
  await pressButton('Layihəni ləğv et');
  project.status = 'archived'; // by a colleague; it offers nothing
  await agree('Layihəni ləğv et');
  expect(await screen.findByText(/dəyişib/)).toBeTruthy();
  expect(project.status).toBe('archived');
  project.status = 'on_hold';
  await act(async () => screen.UNSAFE_getAllByType(RefreshControl)[0].props.onRefresh());
  await pressButton('Layihəni ləğv et');
  await agree('Layihəni ləğv et');
  expect(await screen.findByText('Ləğv edilib')).toBeTruthy();
  expect(project.events[0]).toMatchObject({ message: 'Müştəri bağlanır', meta: { to: 'cancelled' } });
  expect(screen.queryByText('Yeni tapşırıq')).toBeNull();
});

test('the form sends what was changed, and nobody else changes a project', async () => {
  const company = await startAs('project-head');
  const [project] = company.tables.projects;
  const view = open(`/${project.id}/edit`);
  await type('Saat büdcəsi', '12,5,');
  expect(screen.getByRole('button', { name: 'Yadda saxla' })).toBeDisabled();
  await type('Saat büdcəsi', '132,5');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(project.budget_hours).toBe('132.5'));
  expect(project.events[0]).toMatchObject({ kind: 'edit', message: 'budget_hours' });
  view.unmount();
  await startAs('biller');
  open(`/${project.id}/edit`);
  expect(await screen.findByDisplayValue(project.name)).toBeDisabled();
  expect(screen.queryByText('Yadda saxla')).toBeNull();
});

test('a new project begins today with the default template', async () => {
  const { tables } = await startAs('project-head');
  open('/new');
  await type('Ad', ' Kassa ');
  await type('Müştəri seçin', tables.customers[2].name);
  await press(new RegExp(tables.customers[2].name));
  await pressButton('Yadda saxla');
  await waitFor(() => expect(tables.projects[0].name).toBe('Kassa'));
  expect(tables.projects[0]).toMatchObject({ customer_id: tables.customers[2].id, budget_hours: null });
  expect(await screen.findByText('Kassaların qurulması')).toBeTruthy();
});

test('on the board everybody moves his own tasks', async () => {
  const company = await startAs('consultant');
  const { tables, people } = company;
  const [{ id, tasks }] = tables.projects;
  const me = people.find(({ key }) => key === 'consultant')?.id;
  open(`/${id}/board`);
  expect(await screen.findByText('Kassirlərin təlimi')).toBeTruthy();
  const waiting = tasks.filter((task: Row) => task.status === 'todo');
  expect(waiting.map((task: Row) => task.owner_id === me)).toEqual([false, true, false]);
  waiting[1].status = 'blocked'; // by a colleague
  await pressButton('→ Hazırdır');
  expect(await screen.findByText(/dəyişib/)).toBeTruthy();
  expect(waiting[1].status).toBe('blocked');
  await press('İlişib', 0);
  company.faults.next({ kind: 'dead', match: `PATCH /projects/${id}/tasks` });
  await pressButton('→ Hazırdır');
  expect(await screen.findByText('Yadda saxlanmadı')).toBeTruthy();
  company.faults.next({ kind: 'drop', match: `PATCH /projects/${id}/tasks` });
  await pressButton('→ Hazırdır');
  expect(await screen.findByText('8')).toBeTruthy();
  expect(waiting[1].status).toBe('done');
  expect(screen.queryByText('Yadda saxlanmadı')).toBeNull();
});

test('the way to the approvals is there for those who approve, also when a later answer is lost', async () => {
  const company = await startAs('consultant');
  const view = home('/');
  expect(await screen.findByText(/^\d+$/)).toBeTruthy(); // what is late
  expect(screen.queryByText('Saatların təsdiqi')).toBeNull();
  expect(screen.queryByText('Saat hesabatı')).toBeNull();
  view.unmount();
  await signInAs(company, 'project-head');
  home('/');
  expect(await screen.findByText('Saatların təsdiqi')).toBeTruthy();
  company.faults.next({ kind: 'status', match: 'GET /projects/time/approvals' });
  await act(async () => screen.UNSAFE_getAllByType(RefreshControl)[0].props.onRefresh());
  expect(await screen.findByText('Saatların təsdiqi')).toBeTruthy();
});

import { screen, waitFor } from '@testing-library/react-native';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import ProjectTimer from '@/app/(app)/projects/timer';
import { initI18n } from '@/i18n/i18n';
import { elapsed } from '@/ui/runningTime';
import type { Project } from './projects';
import { taskOptions } from './taskPicker';
import { TimerCard } from './timerCard';

beforeAll(() => initI18n());

test('time is told in begun hours and whole minutes, never less than none', () => {
  const at = (minutes: number) => Date.parse('2026-03-06T10:00:00Z') + minutes * 60_000;
  const told = [0.98, 61, 27 * 60, -5].map((minutes) => elapsed('2026-03-06T10:00:00Z', at(minutes)));
  expect(told).toEqual(['0:00', '1:01', '27:00', '0:00']);
});

test('tasks are offered by phase, without the cancelled ones and those of no known phase', () => {
  const task = (title: string, phase_id: string | null, sort = 0, status = 'todo') => ({
    ...{ id: title, title, phase_id, sort, status },
  });
  const project = {
    phases: [
      { id: 'b', name: 'B', sort: 2 },
      { id: 'a', name: 'A', sort: 1 },
    ],
    tasks: [
      ...[task('free', null), task('b1', 'b'), task('a2', 'a', 2), task('a1', 'a', 1)],
      ...[task('gone', 'a', 0, 'cancelled'), task('lost', 'x')],
    ],
  } as unknown as Project;
  expect(taskOptions(project).map(({ label }) => label)).toEqual(['A · a1', 'A · a2', 'B · b1', 'free']);
});

test('a running timer is stopped once, also when the answer is lost', async () => {
  const company = await startAs('seller');
  appOf({ index: () => <TimerCard /> })('/');
  expect(await screen.findByText('1:23')).toBeTruthy();
  company.faults.next({ kind: 'drop', match: 'POST /projects/time/timer' });
  await pressButton('Dayandır');
  expect(await screen.findByText('Taymer dayanıb, vaxt bu günün saatlarına yazılıb')).toBeTruthy();
  expect(company.tables.projectTimers).toEqual([]);
});

test('a timer starts on the task that leads to it, or on another project as a whole', async () => {
  const company = await startAs('consultant');
  const { projects, projectTimers } = company.tables;
  const [project, , other] = projects;
  const task = project.tasks.find((one: { status: string }) => one.status !== 'cancelled');
  company.faults.next({ kind: 'status', status: 503, match: `GET /projects/${project.id}` });
  appOf({ 'projects/timer': ProjectTimer, 'projects/index': () => null })(
    `/projects/timer?project=${project.id}&task=${task.id}`,
  );
  await pressButton('Tapşırıq'); // its list did not come, and is asked for again
  await screen.findByRole('button', { name: new RegExp(`Tapşırıq: .*${task.title}`) });
  await pressButton(/^Layihə: /);
  await press(new RegExp(other.name));
  await screen.findByRole('button', { name: 'Tapşırıq: Tapşırıqsız' });
  await type('Qeyd', '  ');
  await pressButton('Başlat');
  await waitFor(() => expect(projectTimers.at(-1)).toMatchObject({ project_id: other.id, task_id: null, note: null }));
});

test('a timer that runs elsewhere by now is not stopped unseen, and after one that has ended a new one can start', async () => {
  const { projectTimers } = (await startAs('seller')).tables;
  appOf({ 'projects/timer': ProjectTimer, 'projects/index': () => null })('/projects/timer');
  await screen.findByText('1:23');
  Object.assign(projectTimers[0], { started_at: new Date().toISOString(), project_name: 'Anbar' });
  await pressButton('Dayandır');
  await screen.findByText(/Bu arada dəyişib/);
  expect(projectTimers).toHaveLength(1);
  await screen.findByText(/^Anbar/);
  projectTimers.pop();
  await pressButton('Dayandır');
  await press('Taymeri başlat');
  expect(await screen.findByRole('button', { name: 'Başlat' })).toBeTruthy();
});

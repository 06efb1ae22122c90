import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { day, type Row } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import { RefreshControl } from 'react-native';
import ProjectsLayout from '@/app/(app)/projects/_layout';
import Correction from '@/app/(app)/projects/correction';
import MyTime from '@/app/(app)/projects/my-time';
import RowScreen from '@/app/(app)/projects/row';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { addDays, dmy } from '@/ui/days';
import { projectErr } from '../errors';
import { monday, todayIndex } from '../hours';
import { startTimer, stopTimer } from '../timer';
import { addCorrection, fetchWeek, type PrjWeek, type PrjWeekRow } from '../timesheets';
import { mergeWeek, toRow, type WeekRow } from './merge';
import { cleanHours, copiedRows, hasUnsaved, isDirty, missingDays, NO_WEEK, step, usePrjWeek } from './store';
import { openWeek, saveHours, stopBesideWeek, submitHours } from './sync';

beforeAll(() => initI18n());

const rowOf = (project: string, hours: (string | number)[], rest: Partial<PrjWeekRow> = {}): PrjWeekRow => ({
  ...{ project_id: project, project_name: project, task_id: null, task_title: null, change_id: null, billable: true },
  ...{ note: null, hours: [...hours, 0, 0, 0, 0, 0, 0, 0].slice(0, 7), locked: false, ...rest },
});
const weekOf = (...rows: PrjWeekRow[]): PrjWeek => ({
  ...{ week_start: '2026-12-21', state: 'draft', total: 0, projects: [], locked_entries: [], rows },
});
const typed = (row: WeekRow, ...hours: string[]) => ({ ...row, hours: [...hours, ...row.hours.slice(hours.length)] });
const shown = (rows: readonly WeekRow[]) =>
  rows.map(({ project_id, hours }) => `${project_id} ${hours.slice(0, 2).join(' ')}`);

describe('what was written here meets what has changed elsewhere', () => {
  const [a, b] = [toRow(rowOf('a', [1, 2])), toRow(rowOf('b', [3]))];
  const base = [a, b];
  test.each<[string, { rows: WeekRow[]; sent?: WeekRow[] }, PrjWeekRow[], string[], number]>([
    [
      'hours untouched here go as they are there',
      { rows: [typed(a, '5'), b] },
      [rowOf('a', [1, 4]), rowOf('b', [3])],
      ['a 5 4', 'b 3 0'],
      0,
    ],
    [
      'a row that has come since stays',
      { rows: [typed(a, '5'), b] },
      [rowOf('a', [1, 2]), rowOf('b', [3]), rowOf('a', [0, 9], { note: 'x' })],
      ['a 5 2', 'b 3 0', 'a 0 9'],
      0,
    ],
    [
      'the same hours changed twice are told',
      { rows: [typed(a, '5'), b] },
      [rowOf('a', [2.25, 2]), rowOf('b', [3])],
      ['a 5 2', 'b 3 0'],
      1,
    ],
    ['a row taken out here stays out', { rows: [a] }, [rowOf('a', [1, 2]), rowOf('b', [3])], ['a 1 2'], 0],
    ['unless hours have come to it', { rows: [a] }, [rowOf('a', [1, 2]), rowOf('b', [4])], ['a 1 2', 'b 4 0'], 1],
    ['a row gone there is gone', { rows: [typed(a, '5'), b] }, [rowOf('a', [1, 2])], ['a 5 2'], 0],
    ['with hours typed here it is told', { rows: [a, typed(b, '8')] }, [rowOf('a', [1, 2])], ['a 1 2', 'b 8 0'], 1],
  ])('%s', (_, written, there, rows, clashes) => {
    const merged = mergeWeek({ sent: [], ...written, base }, there);
    expect([shown(merged.rows), merged.clashes.length]).toEqual([rows, clashes]);
  });

  test('a save whose answer was lost counts as known, booked or not', () => {
    const fresh = toRow(rowOf('c', [2]));
    const sent = [typed(a, '5'), b, fresh];
    const rows = [typed(a, '6'), b, fresh];
    for (const there of [base, sent]) {
      const merged = mergeWeek({ rows, base, sent }, there);
      expect([shown(merged.rows), merged.clashes]).toEqual([['a 6 2', 'b 3 0', 'c 2 0'], []]);
    }
  });
});

test('hours are cleaned and stepped, and only what differs is unsaved', () => {
  expect(['1,5', '', '12', '1.2.3', 'a7'].map(cleanHours)).toEqual(['1.5', '0', '12', '1.2.3', '7']);
  expect([step('7.1', 1), step('23.9', 1), step('0.2', -1), step('24', 1), step('1.2.3', 1)]).toEqual([
    ...['7.5', '24', '0', '24', '0.5'],
  ]);
  const week = weekOf(rowOf('a', ['7.333']), rowOf('b', [1], { locked: true }));
  expect([isDirty(week, [toRow(week.rows[0])]), isDirty(week, []), isDirty(null, [])]).toEqual([false, true, false]);
  const names = missingDays({ week, rows: [toRow(week.rows[0])] }, '2026-12-23');
  expect(names).toEqual([1, 2]);
  const last = weekOf(rowOf('a', [1]), rowOf('c', [1], { note: 'x', locked: true }), rowOf('c', [2]));
  expect(copiedRows([toRow(week.rows[0])], last)).toMatchObject([{ project_id: 'c', note: null, locked: false }]);
});

// ---------------------------------------------------------------- with the company's server

const start = async (person = 'consultant') => {
  const company = await startAs(person);
  const me = await signInAs(company, person);
  usePrjWeek.setState(NO_WEEK);
  const week = monday(day());
  const rows = () => company.tables.projectTimes.filter((row) => row.user_id === me.id && row.week_start === week);
  const sum = () =>
    rows().reduce((all: number, row: Row) => all + row.hours.reduce((a: number, b: number) => a + b, 0), 0);
  return { company, week, rows, sum, today: todayIndex(week, day()), project: company.tables.projects[0] };
};
const write = (at: number, hours: string, row = 0) => usePrjWeek.getState().setHours(row, at, hours);

test('a timer that is stopped takes no typed hours with it, nor they its own', async () => {
  const { company, week, rows, sum, today, project } = await start();
  await openWeek(week);
  const before = sum();
  await startTimer({ project_id: project.id, task_id: null, note: null, billable: true }, project.name);
  const timer = company.tables.projectTimers.find((one) => one.project_id === project.id) as never;

  write(today, '1.2.3');
  const refused = await stopBesideWeek(() => stopTimer(timer)).catch(projectErr);
  expect(refused).toMatch(/Taymer işləyir.*Saatlar düzgün yazılmayıb/);
  expect(company.tables.projectTimers).toContain(timer);

  const own = Number(rows()[0].hours[today]);
  write(today, String(own + 2));
  await stopBesideWeek(() => stopTimer(timer));
  expect(usePrjWeek.getState().running).toBe(1); // nobody writes until the week is there again
  await waitFor(() => expect(usePrjWeek.getState()).toMatchObject({ running: 0, old: false }));
  const other = (today + 1) % 7;
  write(other, String(Number(rows()[0].hours[other]) + 1));
  await saveHours();
  expect(sum()).toBe(before + 2 + 0.25 + 1);
});

test('a save whose answer is lost books a new row once', async () => {
  const { company, week, rows, project } = await start();
  await openWeek(week);
  const count = rows().length;
  const { putRow } = usePrjWeek.getState();
  const fields = rowOf(project.id, ['0'], { note: 'Yeni' });
  putRow(null, { ...fields, hours: ['1', '0', '0', '0', '0', '0', '0'] });
  company.faults.next({ kind: 'drop', match: 'PUT /projects/time/week' });
  await expect(saveHours()).rejects.toThrow();
  expect(hasUnsaved(usePrjWeek.getState())).toBe(true);
  write(1, '1.5', count);
  await saveHours();
  expect(rows()).toHaveLength(count + 1);
  expect(rows().at(-1)!.hours.slice(0, 2)).toEqual([1, 1.5]);
});

test('a text that is no number is sent, not taken for nothing', async () => {
  const { week } = await start();
  await openWeek(week);
  write(6, '1.2.3', 1);
  expect(await saveHours().catch(projectErr)).toBe('Saatlar düzgün yazılmayıb');
});

test('another week is opened once this one is saved, and another user sees none of it', async () => {
  const { company, week, rows } = await start();
  await openWeek(week);
  write(0, '25');
  await expect(openWeek(addDays(week, -7))).rejects.toThrow();
  expect(usePrjWeek.getState()).toMatchObject({ week: { week_start: week }, running: 0 });
  write(0, '2');
  await openWeek(addDays(week, -7));
  expect(rows()[0].hours[0]).toBe(2);
  expect(usePrjWeek.getState()).toMatchObject({ week: { week_start: addDays(week, -7) }, day: 0 });
  await signInAs(company, 'seller');
  expect(usePrjWeek.getState()).toMatchObject({ week: null, rows: [] });
});

const open = appOf(
  {
    'projects/_layout': ProjectsLayout,
    'projects/my-time': MyTime,
    'projects/row': RowScreen,
    'projects/correction': Correction,
  },
  '/projects',
);
const HOURS = 'Saat: Kassa proqramının qurulması · Tərəzilərin qoşulması';

test('typed hours and the chosen day survive the row editor, and a pull asks before it drops them', async () => {
  const { rows } = await start();
  open('/my-time');
  const tabs = await screen.findAllByRole('tab');
  await act(async () => void fireEvent.press(tabs[6]));
  await waitFor(() => expect(screen.getByLabelText(HOURS)).toBeEnabled());
  await type(HOURS, '2,25');
  await press('Kassa proqramının qurulması');
  await type('Qeyd', ' Bazar ');
  await pressButton('Hazırdır');
  expect(await screen.findByText(/Bazar/)).toBeTruthy();
  expect(screen.getAllByRole('tab')[6]).toBeSelected();

  await act(async () => void screen.UNSAFE_getByType(RefreshControl).props.onRefresh());
  await told('Yadda saxlanmamış saatlar silinsin?');
  await act(async () => pressAlert('Ləğv et'));
  expect(screen.getByLabelText(HOURS).props.value).toBe('2.25');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(rows()[0]).toMatchObject({ note: 'Bazar' }));
  expect(rows()[0].hours[6]).toBe(2.25);
  await pressButton('Təsdiqə göndər');
  expect(await screen.findByText('Həftə təsdiqə göndərildi')).toBeTruthy();
  expect(await screen.findByText(/Həftə təsdiq gözləyir/)).toBeTruthy();
});

test('approved hours are corrected by a number with a sign and a reason', async () => {
  const { company, week } = await start();
  const date = addDays(week, -14);
  open('/my-time');
  await pressButton('Əvvəlki');
  await screen.findByText(`${dmy(addDays(week, -7))} – ${dmy(addDays(week, -1))}`);
  await pressButton('Əvvəlki');
  await pressButton('Düzəliş');
  expect(await screen.findByText(`Düzəliş · ${dmy(date)}`)).toBeTruthy();
  await screen.findByText('7.5');
  await type('Səbəb', ' Nahar ');
  for (const text of ['0', '-', '1.2.3']) {
    await type('Fərq, saat', text);
    expect(screen.getByRole('button', { name: 'Düzəliş et' })).toBeDisabled();
  }
  await type('Fərq, saat', '-1,5');
  await pressButton('Düzəliş et');
  await waitFor(() =>
    expect(company.tables.projectTimes.at(-1)).toMatchObject({ note: 'Nahar', hours: [-1.5, 0, 0, 0, 0, 0, 0] }),
  );
  expect(await screen.findByText('-1.5')).toBeTruthy(); // the week lists it
});

test('a correction that never arrived is not taken for an hour written since', async () => {
  const { company, week } = await start();
  const last = addDays(week, -7);
  const { locked_entries } = await fetchWeek(last);
  const correction = { week_start: last, entry_id: locked_entries[0].id, hours: '1', note: 'Nahar' };
  company.faults.next({ kind: 'dead', match: 'POST /projects/time/correction' });
  await expect(addCorrection(correction)).rejects.toThrow();
  await openWeek(last);
  write(0, '7'); // one more
  await saveHours();
  await addCorrection(correction);
  expect(company.tables.projectTimes.at(-1)).toMatchObject({ note: 'Nahar', correction_of: locked_entries[0].id });
});

test('hours that were written on the computer meanwhile are seen before they are submitted', async () => {
  const { week, rows } = await start();
  await openWeek(week);
  write(0, '2');
  rows()[1].hours[4] = 8;
  expect(await submitHours().catch(projectErr)).toMatch(/Bu arada dəyişib/);
  expect(rows().map(({ status }) => status)).toEqual(['draft', 'draft']);
  await waitFor(() => expect(usePrjWeek.getState()).toMatchObject({ running: 0, old: false }));
  expect(Number(usePrjWeek.getState().rows[1].hours[4])).toBe(8);
  await submitHours();
  expect(rows()[0]).toMatchObject({ status: 'submitted', hours: expect.arrayContaining([2]) });
});

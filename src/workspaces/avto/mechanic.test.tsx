import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { router } from 'expo-router';
import { RefreshControl } from 'react-native';
import MechanicJobs from '@/app/(app)/avto/mechanic';
import MechanicOrder from '@/app/(app)/avto/mechanic/order/[id]';
import { jobCare, retryFailedJobs, unsyncedJobs } from '@/core/outbox';
import { drainOutbox } from '@/core/sync';
import { initI18n } from '@/i18n/i18n';
import { phone, setOnline } from '@/platform/twins/phone';
import { unbroken } from '@/ui/format';
import { tellJob } from '@/ui/toldJobs';
import { findingIsOvertaken, mechanicActionIsSettled, runTimer, saveInspection } from './mechanicActions';
import { type DayNow, dayWith } from './mechanicDay';
import { clockSeconds } from './serviceKit';
import { AVTO_WRITES } from './unsent';

beforeAll(() => initI18n());

const BRAKES = 'Ön əyləc bəndlərinin dəyişimi';
let company: Company;
const order = () => company.tables.workOrders.find((one) => one.wo_no === 'NR-2404')!;
const job = (name: string): Row => order().jobs.find((one: Row) => one.name === name);
const line = (i: number): Row => order().inspection[i];
beforeEach(async () => {
  company = await startAs('mechanic');
  for (const kind of ['avto_timer', 'avto_inspection'])
    jobCare[kind] = {
      isSettled: (write) => mechanicActionIsSettled(kind, write),
      isOvertaken: findingIsOvertaken,
    };
});
afterEach(() => setOnline(true));

// ---------------------------------------------------------------- the clock

const MINUTE = 60_000;
const at = (minutes: number) => new Date(minutes * MINUTE).toISOString();
/** Answered at minute 100: A has run for 50 minutes and B for 10. */
const day = (running: 'a' | 'b' | null): DayNow => {
  const one = (id: string, minutes: number) => ({
    id,
    work_status: id === running ? 'running' : 'paused',
    clock: { seconds: minutes * 60, since: id === running ? 100 * MINUTE : null },
  });
  const worked = { seconds: 3600, since: running && 100 * MINUTE };
  return { name: '', worked, jobs: [one('a', 50), one('b', 10)] as never, pressed: [] };
};
test.each([
  ['a start counts from its press and stops the other where it was', 'a', 'b', 'start', 140, [90, 20, 110]],
  ['a pause keeps the time shown, and the day the time worked', 'a', 'a', 'pause', 140, [90, 10, 100]],
  ['one that ends does the same', 'b', 'b', 'finish', 120, [50, 30, 80]],
  ['a start the server does not know yet counts from its press', null, 'b', 'start', 70, [50, 90, 140]],
  ['after a pause the server does not know yet, its time counts no more', 'a', 'a', 'pause', 80, [30, 10, 40]],
] as const)('%s', (_, running, job_id, action, minute, expected) => {
  const { jobs, worked } = dayWith(day(running), { job_id, action, at: at(minute) });
  const clocks = [...jobs.map(({ clock }) => clock), worked];
  expect(clocks.map((clock) => clockSeconds(clock, 150 * MINUTE) / 60)).toEqual(expected);
});

// ---------------------------------------------------------------- without a network

test('what was pressed in a dead spot reaches the server in its order, with the time of each press', async () => {
  setOnline(false);
  expect(await runTimer(job('Təkər açılışı').id, 'start')).toEqual({ kind: 'queued' });
  setOnline(true);
  company.faults.next({ kind: 'dead', match: 'POST /avto/mechanic' });
  expect(await runTimer(job('Təkər açılışı').id, 'finish')).toEqual({ kind: 'queued' }); // the start still waits
  const [{ created_at: ended }, { created_at: began }] = await unsyncedJobs('avto_timer');
  await drainOutbox();
  expect(job('Təkər açılışı')).toMatchObject({ work_status: 'done', runs: [{ from: began, to: ended }] });
  expect(job(BRAKES).work_status).toBe('paused'); // one job at a time
});

test('an older finding never replaces a newer one', async () => {
  company.faults.next({ kind: 'status', status: 504, match: 'PATCH /avto/service' });
  expect(await saveInspection(order().id, line(4).id, { status: 'green' })).toEqual({ kind: 'queued' });
  expect(await saveInspection(order().id, line(4).id, { status: 'red' })).toMatchObject({ kind: 'done' });
  await drainOutbox();
  expect(line(4).status).toBe('red');
});

test("a finding that waited for a network leaves what a colleague has found since, also when it's sent again", async () => {
  setOnline(false);
  const saw = { status: 'none' } as const;
  await saveInspection(order().id, line(2).id, { status: 'green' }, { saw });
  await saveInspection(order().id, line(4).id, { status: 'yellow' }, { saw });
  line(2).status = 'red'; // a colleague
  setOnline(true);
  for (const send of [drainOutbox, retryFailedJobs, drainOutbox]) await send();
  expect([line(2).status, line(4).status]).toEqual(['red', 'yellow']);
  const [left] = await unsyncedJobs('avto_inspection');
  expect(tellJob(AVTO_WRITES, left).reason).toBe('Həmkarınız bu arada başqa nəticə yazıb: Pis. Sizinki göndərilmədi.');
});

test.each([
  ['a lost answer', { kind: 'drop' } as const],
  ['an ended session', { kind: 'status', status: 401, times: 2 } as const],
])('%s costs no time and tells of no failure', async (_, fault) => {
  company.faults.next({ ...fault, match: 'POST /avto/mechanic' });
  expect(await runTimer(job(BRAKES).id, 'pause')).toEqual({ kind: 'queued' });
  await drainOutbox();
  expect([job(BRAKES).work_status, await unsyncedJobs('avto_timer')]).toEqual(['paused', []]);
});

test('once a connection hangs, the next actions are stored without waiting for it', async () => {
  const clock = jest.spyOn(Date, 'now');
  const now = Date.now();
  company.faults.next({ kind: 'status', match: 'PATCH /avto/service', times: 9 });
  clock.mockReturnValueOnce(now).mockReturnValue(now + 20_000); // the first try took its time
  await saveInspection(order().id, line(4).id, { status: 'green' });
  const asked = jest.spyOn(globalThis, 'fetch');
  expect(await saveInspection(order().id, line(5).id, { status: 'red' })).toEqual({ kind: 'queued' });
  expect(asked).not.toHaveBeenCalled();
  asked.mockRestore();
  clock.mockRestore();
  company.faults.clear();
  await drainOutbox();
  expect([line(4).status, line(5).status]).toEqual(['green', 'red']);
});

test('a timer that the state does not allow is refused, unless it is there already', async () => {
  expect(await runTimer(job(BRAKES).id, 'start')).toMatchObject({ kind: 'done' });
  order().stage = 'cancelled';
  expect(await runTimer(job(BRAKES).id, 'pause')).toMatchObject({ kind: 'rejected', message: 'Naryad bağlanıb.' });
});

// ---------------------------------------------------------------- the screens

const open = appOf({ 'avto/mechanic/index': MechanicJobs, 'avto/mechanic/order/[id]': MechanicOrder });

test('what is sent while the server tells the day counts once', async () => {
  const wheel = job('Təkər açılışı');
  const clock = jest.spyOn(Date.prototype, 'toISOString');
  setOnline(false);
  clock.mockReturnValue(new Date(Date.now() - 20 * MINUTE).toJSON());
  await runTimer(wheel.id, 'start');
  clock.mockRestore();
  await runTimer(wheel.id, 'pause');
  setOnline(true);
  company.faults.next({ kind: 'dead', match: 'POST /avto/mechanic' }); // as the screen opens
  const answer = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (String(input).endsWith('/mechanic/jobs')) {
      globalThis.fetch = answer;
      await drainOutbox();
    }
    return answer(input, init);
  };
  open('/avto/mechanic');
  await screen.findByText(/^0:20/);
  expect(wheel.work_status).toBe('paused');
});

test('in a dead spot the day goes on, and a job that the office has closed meanwhile is told of', async () => {
  open('/avto/mechanic');
  await screen.findAllByText('Gedir');
  setOnline(false);
  await pressButton('Bitir');
  await screen.findByText(/^Göndərilməyi gözləyir: 1/);
  expect(screen.queryByText('Gedir')).toBeNull();

  order().stage = 'cancelled';
  setOnline(true);
  await act(drainOutbox);
  await waitFor(() => expect(phone.alerts.at(-1)).toMatchObject({ message: 'Göndərilmədi: Naryad bağlanıb.' }));
  expect(phone.alerts.at(-1)?.title).toBe(unbroken(`Bitir · NR-2404 · ${BRAKES}`));
});

test('what was done on the order in a dead spot shows in the list, too, which loads again once all is sent', async () => {
  open('/avto/mechanic');
  await press(BRAKES);
  await screen.findByText(/ · Gedir$/);
  setOnline(false);
  await pressButton('Bitir');
  await waitFor(() => expect(screen.queryByText('Gedir')).toBeNull()); // nor among the order's jobs
  act(() => router.back());
  await screen.findByText(/^Göndərilməyi gözləyir: 1/);
  await waitFor(() => expect(screen.queryByText('Gedir')).toBeNull());
  await screen.findByText(/^Serverə qoşulmaq olmadı/);
  setOnline(true);
  job('Təkər açılışı').work_status = 'waiting_parts'; // by the office
  await act(drainOutbox);
  await screen.findByText('Hissə gözləyir');
  expect(screen.queryByText(/^Serverə qoşulmaq olmadı/)).toBeNull();
});

test('a finding that a colleague has overtaken is told of on the order, which then shows the newer one', async () => {
  open(`/avto/mechanic/order/${order().id}?job=${job(BRAKES).id}`);
  await screen.findAllByText('Yaxşı');
  setOnline(false);
  await press('Yaxşı', 2);
  await screen.findByText(/^Göndərilir/);
  line(2).status = 'red';
  setOnline(true);
  await act(drainOutbox);
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch('Həmkarınız bu arada başqa nəticə yazıb: Pis'));
  await waitFor(() => expect(screen.getAllByRole('radio', { name: 'Pis' })[2]).toBeChecked());
});

test('a timer that is refused when it arrives shows on the order as the server has it', async () => {
  open(`/avto/mechanic/order/${order().id}?job=${job(BRAKES).id}`);
  await screen.findByText(/ · Gedir$/);
  setOnline(false);
  await pressButton('Bitir');
  await waitFor(() => expect(screen.queryByText(/ · Gedir$/)).toBeNull());
  order().stage = 'cancelled';
  setOnline(true);
  await act(drainOutbox);
  await screen.findByText(/ · Gedir$/);
  expect(phone.alerts.at(-1)?.message).toBe('Göndərilmədi: Naryad bağlanıb.');
});

test('the checklist follows the record but for what is typed or not sent yet', async () => {
  open(`/avto/mechanic/order/${order().id}?job=${job(BRAKES).id}`);
  const note = () => screen.getAllByLabelText(/^Ölçü və ya qeyd/)[1];
  await waitFor(() => expect(note().props.value).toBe('2 mm'));
  fireEvent(note(), 'blur'); // touched, not changed
  line(1).value = 'Dəyişilib';
  await press('Yaxşı', 4);
  await waitFor(() => expect(line(4).status).toBe('green'));

  await act(async () => screen.UNSAFE_getByType(RefreshControl).props.onRefresh());
  await waitFor(() => expect(note().props.value).toBe('Dəyişilib'));

  await type(/^Ölçü və ya qeyd/, 'Yeni batareya', 4);
  screen.unmount(); // "back" ends no editing
  await waitFor(() => expect(line(4).value).toBe('Yeni batareya'));
  expect(line(1).value).toBe('Dəyişilib');
});

test('a photo that waits is at its line, and can be sent although the order no longer loads', async () => {
  phone.picture = { uri: 'file:///wheel', width: 800, height: 600 };
  phone.files['file:///wheel.jpg'] = 'wheel';
  const before = line(1).photo_ids.length;
  const view = open(`/avto/mechanic/order/${order().id}`);
  company.faults.next({ kind: 'status', match: 'POST /avto/service', times: 2 });
  await pressButton(`Foto: ${line(1).item}`);
  expect(await screen.findAllByRole('button', { name: 'Yenidən göndər' })).toHaveLength(1);
  view.unmount();
  company.faults.clear();
  company.faults.next({ kind: 'status', status: 500, match: 'GET /avto/mechanic/orders' });
  open(`/avto/mechanic/order/${order().id}`);
  await screen.findByRole('button', { name: 'Yenidən cəhd et' });
  await pressButton('Yenidən göndər');
  await waitFor(() => expect(line(1).photo_ids).toHaveLength(before + 1));
  await screen.findByText(line(1).item); // then the order is read again
});

test('what a mechanic pressed before a colleague signed in stays his, though it was stored only then', async () => {
  const send = globalThis.fetch;
  const lost = new Promise<() => void>((begun) => {
    globalThis.fetch = () => new Promise((_, fail) => begun(() => fail(new TypeError('no connection'))));
  });
  const pressed = runTimer(job(BRAKES).id, 'pause');
  const lose = await lost;
  globalThis.fetch = send;
  await signInAs(company, 'owner');
  lose();
  expect(await pressed).toEqual({ kind: 'queued' });
  expect(await unsyncedJobs('avto_timer')).toEqual([]);
  await signInAs(company, 'mechanic');
  expect((await unsyncedJobs('avto_timer'))[0].status).toBe('pending');
  await drainOutbox();
  expect(job(BRAKES).work_status).toBe('paused');
});

import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, press, startAs } from 'demo/user';
import CourierRouteScreen from '@/app/(app)/courier';
import CourierOrder from '@/app/(app)/courier/order/[id]';
import { actingUser, jobCare, leftBy } from '@/core/outbox';
import { drainAll, drainOutbox } from '@/core/sync';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, setOnline } from '@/platform/twins/phone';
import { actionIsSettled, failedCourierJobs, loadQueued, runCourierAction, useCourierStore } from './actions';
import { fetchRoute, setShift } from './calls';
import { loadRoute } from './routeLoad';

beforeAll(() => initI18n());

let company: Company;
const orderOf = (id: string) => company.tables.deliveries.find((order) => order.id === id)!;
const stopIn = async (status: string) => {
  const { stops } = await fetchRoute();
  return stops.find((one) => one.status === status && Number(one.amount_to_collect) > 0)!.id;
};
beforeEach(async () => {
  phone.positionAllowed = false; // nobody waits for it here
  company = await startAs('courier');
  useCourierStore.setState({ route: null, owner: null, queued: {} });
  for (const kind of ['courier_depart', 'courier_delivered', 'courier_returned'])
    jobCare[kind] = { isSettled: (...asked) => actionIsSettled(kind, ...asked) };
});

const open = appOf({ 'courier/index': CourierRouteScreen, 'courier/order/[id]': CourierOrder });

test('a departure in a dead spot that the office has undone meanwhile leads nobody to a door', async () => {
  const id = await stopIn('new');
  await loadRoute();
  open(`/courier/order/${id}`);
  await screen.findByText('Mal götürüldü, yola çıxıram');
  setOnline(false);
  await press('Mal götürüldü, yola çıxıram');
  await screen.findByText('Çatdırıldı');
  expect(phone.alerts.at(-1)?.title).toMatch(/^İnternet yoxdur/);

  setOnline(true);
  Object.assign(orderOf(id), { status: 'cancelled', cancel_reason: 'Müştəri imtina etdi' });
  await drainOutbox();
  await press('Çatdırıldı');
  await press('Çatdırılmanı təsdiqlə');
  await screen.findByText('Ləğv səbəbi: Müştəri imtina etdi');
  screen.getByText(/^Dispetçer sifarişi dəyişib/);
  expect(screen.queryByText('Çatdırılmanı təsdiqlə')).toBeNull();

  screen.unmount();
  open('/courier');
  const { doc_no } = orderOf(id);
  const refused = new RegExp(`^Yoldadır · ${doc_no}`);
  await screen.findByText(refused);
  expect(phone.alerts.at(-1)?.title).toContain(doc_no);
  await press('Oldu');
  await waitFor(() => expect(screen.queryByText(refused)).toBeNull());
  expect(await failedCourierJobs()).toEqual([]);
});

test.each(['answered', 'lost'])(
  'who took less than the books say, as the office had changed the order, is told both sums: %s',
  async (answer) => {
    const id = await stopIn('new');
    await loadRoute();
    open(`/courier/order/${id}`);
    await screen.findByText('Mal götürüldü, yola çıxıram');
    setOnline(false);
    await press('Mal götürüldü, yola çıxıram');
    await press('Çatdırıldı');
    await press('Çatdırılmanı təsdiqlə');
    await waitFor(async () => expect(await loadQueued()).toEqual({ [id]: 'delivered' }));
    screen.unmount();

    orderOf(id).amount_to_collect = '905.74';
    setOnline(true);
    if (answer === 'lost') company.faults.next({ kind: 'drop', match: `POST /courier/orders/${id}/delivered` });
    await drainAll();
    await drainAll();
    open('/courier');
    await screen.findByText(/^Müştəridən .* almısınız, uçotda isə 905,74 ₼ yazılıb/);
    expect(phone.alerts.at(-1)?.message).toContain('905,74 ₼');
    expect(await leftBy(actingUser())).toEqual([]); // the delivery is booked: signing out names nothing
    await press('Oldu');
    await waitFor(async () => expect(await failedCourierJobs()).toEqual([]));
  },
);

test('what the network has sent a second time by itself is no conflict', async () => {
  const id = await stopIn('on_the_way');
  open(`/courier/order/${id}`);
  await press('Çatdırıldı');
  const { fetch } = globalThis;
  globalThis.fetch = async (url, init) => {
    if (init?.method === 'POST') await fetch(url, init); // a reused connection broke after the server had read it
    return fetch(url, init);
  };
  await press('Çatdırılmanı təsdiqlə');
  globalThis.fetch = fetch;
  expect(orderOf(id)).toMatchObject({ status: 'delivered', paid_with: 'cash' });
  expect(screen.queryByText(/^Dispetçer sifarişi dəyişib/)).toBeNull();
});

test('a delivery that is sent while the route is on its way does not open again', async () => {
  const id = await stopIn('on_the_way');
  await loadRoute();
  setOnline(false);
  await runCourierAction(id, 'delivered', { payment: 'cash' });
  setOnline(true);
  company.faults.next({ kind: 'dead', match: 'POST /courier/orders' }); // the drain before the load does not get through
  const { fetch } = globalThis;
  globalThis.fetch = async (url, init) => {
    const answer = await fetch(url, init);
    if (String(url).includes('/courier/route')) await drainOutbox();
    return answer;
  };
  await loadRoute();
  globalThis.fetch = fetch;
  expect(orderOf(id).status).toBe('delivered');
  expect(useCourierStore.getState().route?.stops.some((stop) => stop.id === id)).toBe(false);
});

test('a route opened in a dead spot learns of the shift once the network is back', async () => {
  company.faults.next({ kind: 'dead', match: 'GET /courier/shift' });
  open('/courier');
  await screen.findAllByText(/^CT-/);
  await act(async () => setOnline(false));
  await act(async () => setOnline(true));
  await screen.findByText('Növbəni bitir');
});

test('the start of a shift and a departure with everything wait for the same answer', async () => {
  const fix = { latitude: 40.4, longitude: 49.8, accuracy: 9, speed: null, heading: null, at: Date.now() };
  Object.assign(phone, { fix, positionAllowed: true, backgroundAllowed: false });
  await setShift(false);
  open('/courier');
  await press(/^Hamısını götürdüm/);
  await press('Növbəyə başla');
  await press('Razıyam');
  await screen.findByText('Növbəni bitir');
  await waitFor(() => expect(screen.queryByText(/^Hamısını götürdüm/)).toBeNull());
});

test.each(['one order', 'everything'])('%s leaves only as the courier has seen it', async (what) => {
  const order = orderOf(await stopIn('new'));
  const added = company.tables.deliveries.find((one) => one.status === 'new' && one.courier_id !== order.courier_id)!;
  const leave = what === 'everything' ? /^Hamısını götürdüm/ : 'Mal götürüldü, yola çıxıram';
  open(what === 'everything' ? '/courier' : `/courier/order/${order.id}`);
  await screen.findByText(leave);
  if (what === 'everything') added.courier_id = order.courier_id;
  else order.lines = [{ ...order.lines[0], qty: '11' }];
  await press(leave);
  const changed = i18n.t('mobile.common.changed');
  await waitFor(() => expect(screen.queryByText(changed) ?? phone.alerts.at(-1)?.title === changed).toBeTruthy());
  expect(order.status).toBe('new');
  await press(leave);
  await waitFor(() => expect(order.status).toBe('on_the_way'));
});

test.each(['one order', 'everything'])('on a silent line %s leaves after a short look', async (what) => {
  const id = await stopIn('new');
  const leave = what === 'everything' ? /^Hamısını götürdüm/ : 'Mal götürüldü, yola çıxıram';
  open(what === 'everything' ? '/courier' : `/courier/order/${id}`);
  await screen.findByText(leave);
  company.faults.next({ kind: 'hang', match: ['GET /courier/route', 'GET /courier/orders'] });
  await press(leave);
  await act(() => jest.advanceTimersByTimeAsync(4500));
  expect(orderOf(id).status).toBe('on_the_way');
});

test.each(['one order has left', 'the answer was lost'])('%s before: everything leaves', async (what) => {
  phone.alerts = [];
  const [first, second] = (await fetchRoute()).stops.filter(({ status }) => status === 'new');
  open('/courier');
  await screen.findByText(/^Hamısını götürdüm/);
  if (what === 'one order has left') orderOf(first.id).status = 'on_the_way';
  else {
    company.faults.next({ kind: 'drop', match: 'POST /courier/depart-all' });
    await press(/^Hamısını götürdüm/);
    await waitFor(() => expect(phone.alerts).toHaveLength(1));
  }
  phone.alerts = [];
  await press(/^Hamısını götürdüm/);
  await screen.findByText('Razıyam'); // his way is reported from now on
  expect(phone.alerts).toEqual([]);
  expect(orderOf(second.id).status).toBe('on_the_way');
});

test("who has delivered an order that is another courier's by now reads why it is not booked, and what he has taken", async () => {
  const id = await stopIn('on_the_way');
  await loadRoute();
  setOnline(false);
  await runCourierAction(id, 'delivered', { payment: 'cash' }, 10.37);
  setOnline(true);
  orderOf(id).courier_id = 'another';
  open('/courier');
  await screen.findByText(/^Çatdırıldı · CT-.* · 10,37 ₼$/);
  screen.getByText(/^Dispetçer sifarişi dəyişib.* artıq siyahınızda deyil$/);
});

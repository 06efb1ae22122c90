import { act, screen } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, press, startAs } from 'demo/user';
import CourierRouteScreen from '@/app/(app)/courier';
import CourierOrder from '@/app/(app)/courier/order/[id]';
import { jobCare } from '@/core/outbox';
import { drainOutbox } from '@/core/sync';
import { initI18n } from '@/i18n/i18n';
import { phone, setOnline } from '@/platform/twins/phone';
import { actionIsSettled, useCourierStore } from './actions';
import { fetchRoute } from './calls';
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
    jobCare[kind] = { isSettled: (write) => actionIsSettled(kind, write) };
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
});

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
  const { runCourierAction } = await import('./actions');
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

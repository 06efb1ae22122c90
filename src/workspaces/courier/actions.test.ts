import type { Company } from 'demo/company';
import { signInAs, startCompany } from 'demo/testing';
import { enqueueJob, jobCare } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { drainOutbox } from '@/core/sync';
import { initI18n, textOf } from '@/i18n/i18n';
import { actionIsSettled, failedCourierJobs, loadQueued, runCourierAction, useCourierStore } from './actions';
import { fetchRoute } from './calls';

let company: Company;
const route = () => useCourierStore.getState().route!;
const onServer = (id: string) => company.tables.deliveries.find((order) => order.id === id)!;
const CASH = { payment: 'cash' };

beforeAll(() => initI18n());
beforeEach(async () => {
  company = startCompany();
  await signInAs(company, 'courier');
  await settleScope();
  for (const kind of ['courier_depart', 'courier_delivered', 'courier_returned'])
    jobCare[kind] = { isSettled: (...asked) => actionIsSettled(kind, ...asked) };
  useCourierStore.getState().setRoute(await fetchRoute());
  useCourierStore.getState().setQueued({});
});
const stop = (status: string) => {
  const found = route().stops.find((one) => one.status === status && Number(one.amount_to_collect) > 0);
  if (!found) throw new Error(`no stop is "${status}"`);
  return found.id;
};

test('a dead spot: the route shows the delivery at once, the phone keeps it, the server gets it once and after the departure', async () => {
  const id = stop('new');
  company.faults.next({ kind: 'dead', match: 'POST /courier/orders', times: 2 });
  expect(await runCourierAction(id, 'depart')).toEqual({ kind: 'queued' });
  expect(await runCourierAction(id, 'delivered', CASH)).toEqual({ kind: 'queued' });
  expect([route().done[0].id, route().done[0].status]).toEqual([id, 'delivered']);
  expect(await loadQueued()).toEqual({ [id]: 'delivered' });

  useCourierStore.setState({ route: null }); // the app was ended
  await useCourierStore.getState().restore();
  expect(route().done[0].id).toBe(id);

  company.faults.clear();
  await drainOutbox();
  expect(onServer(id)).toMatchObject({ status: 'delivered', paid_with: 'cash' });
  expect([await loadQueued(), await failedCourierJobs()]).toEqual([{}, []]);
});

test('a delivery that was being sent when the app ended shows on the route though there is no network', async () => {
  const id = stop('on_the_way');
  await enqueueJob('a', 'courier_delivered', { order_id: id, ...CASH });
  useCourierStore.setState({ route: null });
  await useCourierStore.getState().restore();
  expect(route().done[0]).toMatchObject({ id, status: 'delivered' });
});

test('in a silent spot a courier waits long only at the first door', async () => {
  company.faults.next({ kind: 'dead', match: 'POST /courier/orders' });
  await runCourierAction(stop('on_the_way'), 'delivered', CASH);
  company.faults.next({ kind: 'hang', match: 'POST /courier/orders' });
  jest.useFakeTimers();
  const told = jest.fn();
  runCourierAction(stop('new'), 'depart').then(told);
  await jest.advanceTimersByTimeAsync(5_000);
  jest.useRealTimers();
  expect(told).toHaveBeenCalledWith({ kind: 'queued' });
});

test('with the network back, a waiting departure goes before the delivery', async () => {
  const id = stop('new');
  company.faults.next({ kind: 'status', status: 503, match: 'POST /courier/orders' });
  await runCourierAction(id, 'depart');
  expect(await runCourierAction(id, 'delivered', CASH)).toMatchObject({ kind: 'done', order: { status: 'delivered' } });
});

test('a delivery waits for a departure that is just being sent', async () => {
  const id = stop('new');
  company.faults.next({ kind: 'dead', match: 'POST /courier/orders' });
  await runCourierAction(id, 'depart');
  company.faults.next({ kind: 'delay', ms: 300, match: 'POST /courier/orders' });
  const sending = drainOutbox();
  expect(await runCourierAction(id, 'delivered', CASH)).toMatchObject({ kind: 'done', order: { status: 'delivered' } });
  await sending;
});

test('a delivery whose answer was lost is no conflict; one that the office has changed is', async () => {
  const id = stop('on_the_way');
  company.faults.next({ kind: 'drop', match: 'POST /courier/orders' });
  expect(await runCourierAction(id, 'delivered', CASH)).toEqual({ kind: 'queued' });
  await drainOutbox();
  expect(await failedCourierJobs()).toEqual([]);
  expect(company.books.money.movesOf(company.books.money.kassaOf({ id: onServer(id).courier_id })!.id)[0].doc_no).toBe(
    onServer(id).doc_no,
  );

  const other = stop('new');
  company.faults.next({ kind: 'dead', match: 'POST /courier/orders' });
  await runCourierAction(other, 'depart');
  onServer(other).status = 'cancelled';
  await drainOutbox();
  expect(await failedCourierJobs()).toMatchObject([{ order_id: other }]);
});

test('a delivery that the office has written down with another payment is a conflict that says so', async () => {
  const id = stop('on_the_way');
  const message = textOf('delivery.delivered_card');
  company.faults.next({ kind: 'dead', match: 'POST /courier/orders' });
  await runCourierAction(id, 'delivered', CASH);
  Object.assign(onServer(id), { status: 'delivered', paid_with: 'card' });
  await drainOutbox();
  expect(await failedCourierJobs()).toContainEqual(expect.objectContaining({ order_id: id, error: message }));
  expect(await runCourierAction(id, 'delivered', CASH)).toEqual({ kind: 'rejected', message });
});

test.each([409, 408, 429])('a refusal with %i is told and not stored', async (status) => {
  const id = stop('new');
  company.faults.next({ kind: 'status', status, message: 'Dəyişib', match: 'POST /courier/orders' });
  expect(await runCourierAction(id, 'depart')).toEqual({ kind: 'rejected', message: 'Dəyişib' });
  expect(await loadQueued()).toEqual({});
});

test('a colleague on the same phone does not see the route', async () => {
  await signInAs(company, 'agent');
  await useCourierStore.getState().restore();
  expect(useCourierStore.getState().route).toBeNull();
});

test('a delivery whose answer is lost while a colleague signs in stays with who has made it', async () => {
  const id = stop('on_the_way');
  const send = globalThis.fetch;
  const lost = new Promise<() => void>((begun) => {
    globalThis.fetch = () => new Promise((_, fail) => begun(() => fail(new TypeError('no connection'))));
  });
  const pressed = runCourierAction(id, 'delivered', CASH);
  const lose = await lost;
  globalThis.fetch = send;
  await signInAs(company, 'agent');
  await useCourierStore.getState().restore();
  lose();
  expect(await pressed).toEqual({ kind: 'queued' });
  expect([await loadQueued(), useCourierStore.getState().queued]).toEqual([{}, {}]);
  await signInAs(company, 'courier');
  expect(await loadQueued()).toEqual({ [id]: 'delivered' });
  await drainOutbox();
  expect(onServer(id)).toMatchObject({ status: 'delivered', paid_with: 'cash' });
});

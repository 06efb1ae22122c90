import { BASE, signInAs, startCompany } from 'demo/testing';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, setOnline } from '@/platform/twins/phone';
import { api, refreshSession } from './api';
import { useFeaturesStore } from './features';
import { countUnsynced, enqueueJob } from './outbox';
import { registerForPush, useOrderControlStore } from './push';
import { settleScope } from './scope';
import { useAuthStore } from './session';
import { logout } from './signIn';
import { useUiLayoutStore } from './uiLayout';
import { workspaceCalls } from './workspaceCalls';

let company: ReturnType<typeof startCompany>;
const session = () => useAuthStore.getState();
const writes = () =>
  (globalThis.fetch as jest.Mock).mock.calls
    .filter(([, init]) => init.method === 'POST')
    .map(([url]) => String(url).replace(BASE, ''));

beforeAll(initI18n);
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'courier');
  globalThis.fetch = jest.fn(globalThis.fetch);
});
afterEach(() => {
  workspaceCalls.isTracking = async () => false;
});

test('signing out gives up push, position and shift, then the session', async () => {
  let tracking = true;
  workspaceCalls.isTracking = async () => tracking;
  workspaceCalls.stopTracking = async () => void (tracking = false);
  await registerForPush();
  await logout();
  expect(tracking).toBe(false);
  expect(writes()).toEqual(['/me/push-devices', '/push-devices/release', '/courier/shift', '/auth/logout']);
  expect(session().accessToken).toBeNull();
  expect(Object.keys(phone.store)).toEqual(['kesta_server_base_url']);
});

test('a session that the sign-out itself had to renew does not stay open on the server', async () => {
  company.faults.next({ kind: 'status', status: 401, match: 'POST /auth/logout' });
  let last = '';
  const stop = useAuthStore.subscribe(({ refreshToken }) => {
    last = refreshToken ?? last;
  });
  await logout();
  stop();
  expect(last).not.toBe('');
  expect(() => company.sessions.renew(last)).toThrow();
});

test('signing out sends what waits, and tells what stays on the phone', async () => {
  company = startCompany({ judges: false });
  await signInAs(company, 'courier');
  await settleScope();
  await enqueueJob('a', 'create_sale', { id: 'a' });
  await enqueueJob('b', 'field_payment', { client_ref: 'b' });
  company.faults.next({ kind: 'status', status: 422, match: 'POST /field-payments' });
  await logout();
  expect(company.tables.received.map((row) => row.id)).toEqual(['a']);
  expect(phone.alerts).toMatchObject([{ title: 'Uçota yazılmayıb', message: expect.stringMatching(/field_payment$/) }]);
  await signInAs(company, 'courier');
  expect(await countUnsynced()).toBe(1);
});

test.each([
  ['a session taken over by another phone', () => company.sessions.replace()],
  ['a session that can not be renewed', () => company.sessions.close(session().refreshToken ?? '')],
])('%s ends, and its user is told once what stays on this phone', async (how, end) => {
  await settleScope();
  await enqueueJob(how, 'create_sale', { id: how });
  end();
  await Promise.allSettled([api('/auth/me'), api('/categories')]);
  expect(phone.alerts).toMatchObject([{ title: 'Uçota yazılmayıb', message: expect.stringMatching(/create_sale$/) }]);
});

test('an app that is ended while it signs out has forgotten the session, a renewed one as well', async () => {
  company.faults.next({ kind: 'hang', match: 'POST /auth/logout' });
  logout();
  await new Promise((later) => setTimeout(later, 50));
  expect(await refreshSession()).toBe('renewed');
  expect(session().accessToken).not.toBeNull(); // for the calls that are still under way
  expect(Object.keys(phone.store)).toEqual(['kesta_server_base_url']);
  await session().clear();
});

test.each([
  ['is out of reach', () => setOnline(false)],
  ['never answers', () => company.faults.next({ kind: 'hang', times: 9 })],
])('signing out works while the server %s', async (_, happen) => {
  await registerForPush();
  happen();
  jest.useFakeTimers();
  const done = logout();
  await jest.advanceTimersByTimeAsync(40_000);
  jest.useRealTimers();
  await done;
  expect(session().accessToken).toBeNull();
});

test("an answer for somebody who has left is not the next user's", async () => {
  await signInAs(company, 'cashier');
  company.faults.next({ kind: 'delay', ms: 20, times: 3 });
  const answers = [
    useFeaturesStore.getState().refresh(),
    useUiLayoutStore.getState().refresh(),
    useOrderControlStore.getState().refreshUnread(),
  ];
  await signInAs(company, 'owner');
  await Promise.all(answers);
  expect(useFeaturesStore.getState().moduleRoutes).toBeNull();
  expect(useUiLayoutStore.getState().hidden.size).toBe(0);
  expect(useOrderControlStore.getState().unread).toBe(0);
});

import { BASE, signInAs, startCompany } from 'demo/testing';
import { router } from 'expo-router';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { useFeaturesStore } from './features';
import {
  openNotification,
  openTapped,
  type PushContext,
  type PushData,
  registerForPush,
  registerIfAllowed,
  releaseIfSignedOut,
  routeForPush,
  useOrderControlStore,
  usePushStore,
} from './push';
import { useAuthStore } from './session';

let company: ReturnType<typeof startCompany>;
const pause = (ms = 5) => new Promise((resolve) => setTimeout(resolve, ms));

/** What went to the server since the test began, the reading of notifications aside. */
const sent = () =>
  (globalThis.fetch as jest.Mock).mock.calls
    .map(([url, init]) => `${init.method} ${String(url).replace(BASE, '')}`)
    .filter((call) => call.includes('push-devices'));

beforeAll(initI18n);
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'agent');
  globalThis.fetch = jest.fn(globalThis.fetch);
});
afterEach(() => useAuthStore.getState().clear());

test.each([
  ['registered', {}],
  ['denied', { notifications: { granted: false, canAsk: false } }],
  ['registered', { notifications: { granted: false, canAsk: true } }],
  ['simulator', { pushToken: null }],
])('the registration ends as %s on a phone with %j', async (state, change) => {
  Object.assign(phone, change);
  expect(await registerForPush()).toBe(state);
  expect(usePushStore.getState()).toEqual({ state, token: state === 'registered' ? 'phone-token' : null });
});

test("notifications that are allowed later, in the phone's settings, come without a restart", async () => {
  phone.notifications = { granted: false, canAsk: false };
  await registerForPush();
  await registerIfAllowed();
  expect(sent()).toEqual([]);
  phone.notifications = { granted: true, canAsk: false };
  await registerIfAllowed();
  expect(usePushStore.getState().state).toBe('registered');
});

test('a sign-out gives up the token that the server took last, whatever happened since', async () => {
  await registerForPush();
  company.faults.next({ kind: 'status', match: 'POST /me/push-devices' });
  expect(await registerForPush()).toBe('error');
  await useAuthStore.getState().clear();
  await pause();
  expect(sent().at(-1)).toBe('POST /push-devices/release');
  expect(usePushStore.getState().state).toBe('idle');
});

test('a token whose registration failed is given up as well: the server may have it from before', async () => {
  company.faults.next({ kind: 'dead', match: 'POST /me/push-devices' });
  expect(await registerForPush()).toBe('error');
  await useAuthStore.getState().clear();
  await pause();
  expect(sent().at(-2)).toBe('POST /push-devices/release');
});

test('a registration that ends after the sign-out is taken back', async () => {
  company.faults.next({ kind: 'delay', ms: 20, match: 'POST /me/push-devices' });
  const registration = registerForPush();
  await pause();
  await useAuthStore.getState().clear();
  expect(await registration).toBe('idle');
  expect(sent()).toEqual(['POST /me/push-devices', 'POST /push-devices/release']);
});

test('a new token of the phone is registered, the same one is not', async () => {
  await registerForPush();
  for (const token of ['phone-token', '', 'next-token']) for (const tell of phone.tokenListeners) tell(token);
  await pause();
  expect(sent()).toHaveLength(2);
  expect(usePushStore.getState().token).toBe('next-token');
});

test('a token left behind is given up only while nobody is signed in', async () => {
  await releaseIfSignedOut();
  expect(sent()).toEqual([]);
  await useAuthStore.getState().clear();
  await releaseIfSignedOut();
  expect(sent()).toEqual(['POST /push-devices/release', 'DELETE /me/push-devices/phone-token']); // unknown there: 404
});

test('a tapped push opens the customer above the inbox; from the inbox, the customer alone', async () => {
  const push = jest.spyOn(router, 'push').mockImplementation(() => {});
  const data = { type: 'reorder_task', customer_id: 'c', task_id: 't', notification_id: 'n' };
  expect(openNotification(data, undefined, 'push')).toBe(true);
  expect(push).not.toHaveBeenCalled(); // the caller finishes first
  await pause();
  expect(openNotification(data, 'n')).toBe(true);
  expect(openNotification(null)).toBe(false);
  expect(openNotification({ type: 'tax_deadline' })).toBe(false); // closed to an agent
  await pause();
  const customer = '/order-control/c?task=t&from=notifications';
  expect(push.mock.calls.map(([route]) => route)).toEqual(['/notifications', customer, customer]);
});

test('a tap that starts the app waits until the workspaces are known', async () => {
  const push = jest.spyOn(router, 'push').mockImplementation(() => {});
  push.mockClear();
  await signInAs(company, 'courier');
  useFeaturesStore.getState().reset();
  await openTapped({ type: 'route_changed' });
  await pause();
  expect(push.mock.calls).toEqual([['/courier']]);
});

test('the badge on the icon follows the unread count and is never negative', async () => {
  const control = useOrderControlStore.getState();
  await control.refreshUnread();
  expect(phone.badge).toBe(useOrderControlStore.getState().unread);
  expect(phone.badge).toBeGreaterThan(0);
  control.setUnread(-3);
  expect([phone.badge, useOrderControlStore.getState().unread]).toEqual([0, 0]);
});

const NOBODY: PushContext = { orderControl: false, field: false, courier: false, delivery: false };
const CONTROL = { ...NOBODY, orderControl: true };
const FIELD = { ...NOBODY, field: true };
const COURIER = { ...NOBODY, courier: true };
const DELIVERY = { ...NOBODY, delivery: true };

test.each<[PushData | null, PushContext, string | null]>([
  [null, CONTROL, null],
  [{ type: '' }, CONTROL, null],
  [{ type: 'unheard_of' }, CONTROL, null],
  [{ type: 'reorder_summary' }, CONTROL, '/order-control?status=late'],
  [{ type: 'reorder_summary' }, FIELD, null],
  [{ type: 'reorder_late', customer_id: 'c' }, { ...CONTROL, field: true }, '/order-control/c'],
  [{ type: 'reorder_late', customer_id: 'c' }, FIELD, '/field/c'],
  [{ type: 'reorder_late', customer_id: 'c' }, NOBODY, null],
  [{ type: 'reorder_late', customer_id: 7 }, CONTROL, null],
  [{ type: 'reorder_late', customer_id: '../../auth' }, CONTROL, '/order-control/..%2F..%2Fauth'],
  [{ type: 'reorder_late', customer_id: '..' }, CONTROL, null],
  [{ type: 'reorder_task_opened', customer_id: 'c' }, CONTROL, '/order-control/c'],
  [{ type: 'reorder_task', customer_id: 'c', task_id: 't' }, CONTROL, '/order-control/c?task=t'],
  [{ type: 'reorder_task', customer_id: 'c' }, CONTROL, '/order-control/c'],
  [{ type: 'reorder_task', customer_id: 'c', task_id: 't' }, FIELD, '/field/c'],
  [{ type: 'reorder_order_arrived', customer_id: 'c', order_id: 'o' }, { ...CONTROL, field: true }, '/field/orders/o'],
  [{ type: 'reorder_order_arrived', customer_id: 'c', order_id: 'o' }, CONTROL, '/order-control/c'],
  [{ type: 'reorder_order_arrived', customer_id: 'c' }, FIELD, '/field/c'],
  [{ type: 'tax_deadline' }, NOBODY, '/manage/finance/tax'],
  [{ type: 'route_order_added' }, COURIER, '/courier'],
  [{ type: 'route_order_removed' }, COURIER, '/courier'],
  [{ type: 'route_changed' }, COURIER, '/courier'],
  [{ type: 'route_changed' }, DELIVERY, null],
  [{ type: 'courier_departed' }, DELIVERY, '/manage/delivery/live'],
  [{ type: 'courier_location_lost' }, DELIVERY, '/manage/delivery/live'],
  [{ type: 'courier_location_lost' }, COURIER, null],
  [{ type: 'delivery_delivered' }, DELIVERY, '/manage/delivery/dispatch'],
  [{ type: 'delivery_returned' }, DELIVERY, '/manage/delivery/dispatch'],
  [{ type: 'courier_day_finished' }, DELIVERY, '/manage/delivery/dispatch'],
  [{ type: 'courier_day_finished' }, COURIER, null],
  [{ type: 'sales_order', order_id: 'o', status: 'handed_to_expeditor' }, NOBODY, '/field/handed'],
  [{ type: 'sales_order', order_id: 'o' }, NOBODY, '/field/orders/o'],
  [{ type: 'sales_order' }, NOBODY, null],
  [{ type: 'field_payment', id: 'p' }, NOBODY, '/field/payment?id=p&kind=request'],
  [{ type: 'customer_payment', id: 'p' }, NOBODY, '/field/payment?id=p&kind=payment'],
  [{ type: 'payment_change', id: 'p&kind=x' }, NOBODY, '/field/payment?id=p%26kind%3Dx&kind=change'],
  [{ type: 'payment_change' }, NOBODY, null],
  [{ type: 'crm_digest' }, NOBODY, '/crm'],
  [{ type: 'crm_new_lead', lead_id: 'l' }, NOBODY, '/crm/lead/l'],
  [{ type: 'crm_new_lead' }, NOBODY, '/crm/leads'],
])('the notification %j, for a user of %j, opens %j', (data, context, route) => {
  expect(routeForPush(data, context)).toBe(route);
});

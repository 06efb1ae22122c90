import { signInAs, startCompany } from 'demo/testing';
import { useAuthStore } from '@/core/session';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, setOnline } from '@/platform/twins/phone';
import { COURIER_LOCATION_TASK, flushPendingLocation, isTracking, startTracking, stopTracking } from './tracking';

const task = phone.tasks[COURIER_LOCATION_TASK];
const fix = (latitude: number, more: object = {}) => ({
  latitude,
  longitude: 49.8,
  accuracy: 12.6,
  speed: 0,
  heading: null,
  at: Date.now(),
  ...more,
});
const reports = () =>
  (globalThis.fetch as jest.Mock).mock.calls
    .filter(([url]) => String(url).endsWith('/courier/location'))
    .map(([, init]) => JSON.parse(init.body));

let now = Date.now();
const later = (seconds: number) => void (now += seconds * 1000);

beforeAll(initI18n);
beforeEach(async () => {
  newPhone();
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  later(3600);
  await signInAs(startCompany(), 'courier');
  globalThis.fetch = jest.fn(globalThis.fetch);
  await startTracking();
});
afterEach(async () => {
  setOnline(true);
  await stopTracking();
  jest.restoreAllMocks();
});

test('positions go out once an interval, the last of each delivery', async () => {
  await task([fix(1), fix(2)]);
  later(30);
  await task([fix(3)]);
  later(6);
  await task([fix(4, { speed: -1, accuracy: null })]);
  expect(reports()).toEqual([
    { lat: '2.000000', lng: '49.800000', accuracy_m: '13', speed_kmh: '0.0' },
    { lat: '4.000000', lng: '49.800000' },
  ]);
  later(-3600); // the phone's clock was put right
  await task([fix(5)]);
  expect(reports()).toHaveLength(3);
});

test('of the positions that find no network only the newest is kept, and it goes before its time', async () => {
  setOnline(false);
  for (const latitude of [1, 2, 3]) await task([fix(latitude)]);
  setOnline(true);
  await flushPendingLocation();
  await flushPendingLocation();
  expect(reports().map((r) => r.lat)).toEqual(['1.000000', '2.000000', '3.000000', '3.000000']);
});

test('after the end of the shift none of its positions is sent, not even one that was on its way', async () => {
  setOnline(false);
  const onItsWay = task([fix(1)]);
  while (reports().length === 0) await Promise.resolve();
  await stopTracking();
  await onItsWay;
  setOnline(true);
  await flushPendingLocation();
  expect(reports()).toHaveLength(1);
});

test('without a signed-in courier the positions end', async () => {
  await useAuthStore.getState().clear();
  await task([fix(1)]);
  expect([reports(), await isTracking()]).toEqual([[], false]);
});

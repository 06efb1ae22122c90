import { newPhone, phone } from '@/platform/twins/phone';
import { addressOf, openInMaps, orderFix, toLatLng } from './position';

const fix = (minutesAgo: number) => ({
  latitude: 40.4,
  longitude: 49.86712345,
  accuracy: 5,
  speed: null,
  heading: null,
  at: Date.now() - minutesAgo * 60_000,
});

beforeEach(() => void newPhone());
afterEach(() => jest.useRealTimers());

test.each([
  ['40.5', 49, { latitude: 40.5, longitude: 49 }],
  [null, 49, null],
  ['40.5', '', null],
  ['north', '49', null],
])('%j and %j are the place %j', (latitude, longitude, place) => expect(toLatLng(latitude, longitude)).toEqual(place));

test('the position of an order is a recent one, else a fresh one, else none after eight seconds', async () => {
  phone.lastFix = fix(5);
  expect(await orderFix()).toEqual({ latitude: '40.400000', longitude: '49.867123' });
  phone.lastFix = fix(11);
  phone.fix = { ...fix(0), latitude: 41 };
  expect(await orderFix()).toMatchObject({ latitude: '41.000000' });
  phone.fix = null; // the phone goes on searching
  jest.useFakeTimers();
  const none = orderFix();
  await jest.advanceTimersByTimeAsync(8_000);
  expect(await none).toBeNull();
  phone.positionAllowed = false;
  expect(await orderFix()).toBeNull();
});

test('a place opens in the maps under its name, and has an address', async () => {
  openInMaps({ latitude: 40.4, longitude: 49.8 }, 'Şəki (bazar)');
  openInMaps({ latitude: 40.4, longitude: 49.8 });
  expect(phone.links).toEqual([
    `geo:40.4,49.8?q=40.4,49.8(${encodeURIComponent('Şəki (bazar)')})`,
    'geo:40.4,49.8?q=40.4,49.8(40.4%2C49.8)',
  ]);
  expect(await addressOf({ latitude: 40.4, longitude: 49.8 })).toBeUndefined();
  phone.places = [{ street: 'Nizami küçəsi', city: 'Bakı' }];
  expect(await addressOf({ latitude: 40.4, longitude: 49.8 })).toBe('Nizami küçəsi, Bakı');
});

import { initI18n } from '@/i18n/i18n';
import { type CarForm, carForm, decodedInto, fieldsOf, hasBadNumber, keepVin, NEW_CAR, newCarOf } from './car/carForm';
import { groupsOf } from './importBoard';
import type { AvtoSettings } from './settings';
import { type SettingsForm, settingsForm, settingsOf } from './settingsForm';
import type { AvtoVehicle, AvtoVinDecode } from './vehicles';

beforeAll(() => initI18n());

const typed = (change: Partial<CarForm>): CarForm => ({ ...NEW_CAR, make: 'Kəpəz', model: 'K4', ...change });

test('a VIN keeps letters and digits, in capitals without an İ', () => {
  expect(keepVin('wdb-1 23i.ş')).toBe('WDB123I');
  expect(keepVin('1'.repeat(20))).toHaveLength(17);
});

test.each<[Partial<CarForm>, object]>([
  [
    { source_country: 'de', plate: ' 10-AA-001 ', trim: ' ' },
    { source_country: 'DE', plate: '10-AA-001', trim: null },
  ],
  [
    { year: '2021', mileage_km: '125.000', warranty_months: '' },
    { year: 2021, mileage_km: 125_000, warranty_months: null },
  ],
  [{ mileage_km: '98400,5' }, { mileage_km: 98_401 }],
  [
    { list_price: '23500,50', min_price: '0' },
    { list_price: '23500.50', min_price: '0' },
  ],
  [
    { origin: 'customer', list_price: '9000', min_price: '9.000' },
    { list_price: '9000', min_price: null },
  ], // they no longer show
])('%j is sent as %j', (form, sent) => expect(fieldsOf(typed(form))).toMatchObject(sent));

test.each<[Partial<CarForm>, boolean, boolean]>([
  [{ list_price: '23.500' }, true, true],
  [{ list_price: '23.500', origin: 'customer' }, true, false],
  [{ mileage_km: '1.2.3', origin: 'customer' }, true, true],
  [{ mileage_km: '125 000' }, true, false], // only marked
  [{ rate: '0' }, true, true],
  [{ rate: '0', currency: 'AZN' }, true, false],
  [{ rate: '0', purchase_price: '20.000' }, false, false],
])('%j, with the money showing: %p, stops the save: %p', (form, money, isBad) =>
  expect(hasBadNumber(typed(form), money)).toBe(isBad),
);

test('only who sees costs sends what a bought car has cost; manats have the rate 1', () => {
  const bought = typed({ purchase_price: '8000', rate: '1,71', paid: 'card' });
  const money = { purchase_price: '8000', auction_fee: null, currency: 'USD', rate: '1.71', paid_account: 'card' };
  expect(newCarOf(bought, true)).toMatchObject(money);
  expect(newCarOf({ ...bought, currency: 'AZN' }, true)).toMatchObject({ rate: '1' });
  expect(newCarOf({ ...bought, currency: 'EUR', rate: '' }, true)).toMatchObject({ rate: null });
  for (const other of [newCarOf(bought, false), newCarOf({ ...bought, origin: 'customer' }, true)]) {
    expect(Object.keys(other).filter((name) => name in money)).toEqual([]);
  }
});

test('an edited car goes back as it was read, but for its VIN, origin and purchase', () => {
  const car = {
    ...{ origin: 'purchase', vin: 'X', make: 'Kəpəz', model: 'K4', trim: null, year: 2020, mileage_km: 125_000 },
    ...{ list_price: '23500.00', min_price: null, fuel: 'petrol', purchase_date: '2026-03-05', warranty_km: 0 },
  } as AvtoVehicle;
  const sent = fieldsOf(carForm(car));
  expect(sent).toMatchObject({ trim: null, year: 2020, mileage_km: 125_000, list_price: '23500', min_price: null });
  expect(sent).toMatchObject({ fuel: 'petrol', purchase_date: '2026-03-05', warranty_km: 0 });
  expect(sent).not.toHaveProperty('vin');
  expect(sent).not.toHaveProperty('origin');
});

test('what a VIN tells replaces what was typed, and what it does not tell stays', () => {
  const found = {
    decoded: true,
    vin: 'A',
    make: 'Tufan',
    model: null,
    trim: null,
    year: 0,
    fuel: 'gas',
  } as AvtoVinDecode;
  const form = typed({ trim: 'Lüks', year: '2019' });
  expect(decodedInto(form, found)).toMatchObject({
    make: 'Tufan',
    model: 'K4',
    trim: 'Lüks',
    year: '2019',
    fuel: 'gas',
  });
  expect(decodedInto(form, { ...found, decoded: false })).toEqual({});
});

test('the cars of one shipment stand together, and those without one last', () => {
  const car = (id: string, shipment: string | null) => ({
    id,
    shipment: shipment ? ({ id: shipment } as never) : null,
  });
  const cars = [car('1', null), car('2', 'b'), car('3', 'a'), car('4', 'b'), car('5', null)];
  expect(groupsOf(cars).map(({ key, cars }) => [key, ...cars.map(({ id }) => id)])).toEqual([
    ['b', '2', '4'],
    ['a', '3'],
    ['none', '1', '5'],
  ]);
});

const SETTINGS = settingsForm({
  ...{ customs_alert_days: 14, aged_stock_days: 90, default_usd_rate: '1.7000', parts_location_id: 'gone' },
  ...{ dead_stock_days: 180, service_markup_pct: '25', wholesale_discount_pct: null, tier_discounts: { gold: '5' } },
} as AvtoSettings);
test.each<[Partial<SettingsForm>, unknown]>([
  [{}, { parts_location_id: 'gone', default_usd_rate: '1.7000', tier_discounts: { gold: '5' } }],
  [
    { customs: '0,5', rate: '0' },
    { customs_alert_days: 1, default_usd_rate: '0' },
  ],
  [{ customs: '0,4' }, 'mobile.avto2.err_numbers'],
  [{ rate: '' }, 'mobile.avto2.err_numbers'],
  [{ markup: '2.5.1' }, 'mobile.crm2.bad_number'],
  [{ silver: '2.5.1' }, 'mobile.crm2.bad_number'],
  [{ silver: 'yoxdur' }, { tier_discounts: { gold: '5' } }],
  [
    { dead: '0', gold: '', silver: '2,5' },
    { dead_stock_days: 0, tier_discounts: { silver: '2.5' } },
  ],
])('settings with %j are sent as %j', (change, sent) => {
  const body = settingsOf({ ...SETTINGS, ...change });
  if (typeof sent === 'string') return expect(body).toBe(sent);
  expect(body).toMatchObject(sent as object);
  expect(Object.keys((body as AvtoSettings).tier_discounts!)).toHaveLength(1);
});
test('an emptied figure is left out, so that it stays as it is stored', () => {
  const body = settingsOf({ ...SETTINGS, dead: '', markup: ' ' });
  expect(Object.keys(body)).toEqual([
    ...['customs_alert_days', 'aged_stock_days', 'default_usd_rate', 'parts_location_id', 'tier_discounts'],
  ]);
});

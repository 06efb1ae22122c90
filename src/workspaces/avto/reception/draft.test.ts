import type { AvtoCarLookupRow } from '../serviceOrders';
import {
  missingIn,
  newReception,
  plainCapitals,
  type ReceptionDraft,
  receptionBody,
  vinOf,
  withCar,
  withoutCar,
} from './draft';
import { inHours } from './moments';

const car = (owner: AvtoCarLookupRow['owner'], mileage_km: number | null = null): AvtoCarLookupRow => ({
  ...{ id: 'car', vin: 'VIN', make: 'Tufan', model: 'T5', year: 2020, plate: null, visits: 0 },
  ...{ owner, mileage_km },
});
const RENA = { id: 'r', name: 'Rəna', phone: '0501112233' };
const start = (fields: Partial<ReceptionDraft> = {}) => ({ ...newReception({}), ...fields });
function after(draft: ReceptionDraft, ...steps: ((now: ReceptionDraft) => Partial<ReceptionDraft>)[]) {
  const now = { ...draft };
  for (const step of steps) Object.assign(now, step(now));
  return now;
}

test('the next car gets neither the mileage nor the owner of the one before', () => {
  const typed = start({ name: 'Əli', phone: '0559998877' });
  const a = (now: ReceptionDraft) => withCar(now, car(RENA, 87_250));
  const b = (now: ReceptionDraft) => withCar(now, car(null));
  const taken = after(typed, a);
  expect(taken).toMatchObject({ name: 'Rəna', phone: RENA.phone, mileage: '87250' });
  expect(after(taken, withoutCar)).toMatchObject({ name: 'Rəna', phone: RENA.phone, mileage: '', car: null });
  expect(after(taken, withoutCar, b)).toMatchObject({ name: 'Əli', phone: '0559998877', mileage: '' });
  // What was edited since is the adviser's.
  const edited = after(taken, () => ({ phone: '0700000000', mileage: '90000' }), withoutCar, b);
  expect(edited).toMatchObject({ name: 'Əli', phone: '0700000000', mileage: '90000' });
});

const NEW = { vin: 'trz a4c2-e7 9999 9999', make: 'Tufan', model: 'T5', phone: '050 111 22 33' };
test.each([
  ['nothing', 'need_car', {}],
  ['a new car', null, NEW],
  ['a VIN that is too short', 'need_car', { ...NEW, vin: 'TRZA4C2E79999999' }],
  ['a VIN that was searched for', null, { ...NEW, vin: '', search: NEW.vin }],
  ['a blank model', 'need_car', { ...NEW, model: ' ' }],
  ['a phone that is too short', 'need_phone', { ...NEW, phone: '111 22 33' }],
  ['a car without an owner', 'need_phone', { car: car(null) }],
  ['a car whose owner has no phone', null, { car: car({ ...RENA, phone: null }) }],
])('with %s the reception lacks %s', (_, missing, fields) => {
  expect(missingIn(start(fields as Partial<ReceptionDraft>))).toBe(missing);
});

test('an Azerbaijani keyboard writes the capitals of a plate, too', () => {
  expect([plainCapitals('10-İı-001'), vinOf({ vin: '', search: 'i-1 2' })]).toEqual(['10-II-001', 'I12']);
});

test('the bill goes to the owner as long as the phone is his', () => {
  const known = after(start(), (now) => withCar(now, car(RENA)));
  const sent = (change: Partial<ReceptionDraft>) => receptionBody({ ...known, ...change });
  expect(sent({ name: 'Oğlu' })).toMatchObject({
    customer_id: 'r',
    customer_name: 'Oğlu',
    vehicle_id: 'car',
    vin: null,
  });
  expect(sent({ phone: '0559998877' })).toMatchObject({ customer_id: null, customer_phone: '0559998877' });
  expect(sent({ mileage: '87.250', booking: 'b' })).toMatchObject({ mileage_km: 87_250, source: 'booking' });
});

test.each([
  [7, '10:00'],
  [8, '10:15'],
  [52, '10:45'],
  [53, '11:00'],
])('two hours after 8:%s is %s', (minute, expected) => {
  const at = new Date(inHours(2, new Date(2026, 4, 5, 8, minute, 31)));
  expect(`${at.getHours()}:${String(at.getMinutes()).padStart(2, '0')}`).toBe(expected);
});

import { initI18n } from '@/i18n/i18n';
import { clockText } from './clock';
import {
  FINISH,
  finishFault,
  finishOf,
  isLastOf,
  MATERIALS,
  type Material,
  materialsFault,
  materialsOf,
} from './rules';

beforeAll(() => initI18n());

const NOW = { left: 20, elapsed: 42.4, last: true, keepsUntil: '05.03.2027' };

test.each([
  [{}, null],
  [{ good: '1,,5' }, 'errors.bad_qty'],
  [{ good: '4760012345678' }, 'errors.bad_qty'],
  [{ scrap: '0,5' }, 'floor3.scrap_reason_needed'],
  [{ minutes: '42' }, null],
  [{ minutes: '43' }, null],
  [{ minutes: '44' }, 'floor3.time_reason_needed'],
  [{ minutes: '41', why: ' ' }, 'floor3.time_reason_needed'],
  [{ expiry: '31.02.2027' }, 'bad_date'],
  [{ expiry: '2027-03-05' }, 'bad_date'],
])('a finish with %j is held up by %s', (change, fault) =>
  expect(finishFault({ ...FINISH, ...change }, NOW)?.key ?? null).toBe(fault && `mobile.mfg2.${fault}`),
);

test('a finish says what is left until somebody types, and a batch only with the last operation', () => {
  const body = { qty_good: '20', qty_scrap: '0', scrap_reason: null, minutes: null, time_edit_reason: null };
  expect(finishOf({ ...FINISH, reason: 'burnt' }, { ...NOW, last: false })).toEqual(body);
  const form = { ...FINISH, good: ' 1,5', scrap: '0,5', reason: 'burnt', minutes: '50', why: ' saat ', expiry: '' };
  expect(finishOf(form, NOW)).toEqual({
    ...{ qty_good: '1.5', qty_scrap: '0.5', scrap_reason: 'burnt', minutes: '50', time_edit_reason: 'saat' },
    ...{ lot_no: null, expiry_date: null },
  });
  expect(finishOf(FINISH, NOW)).toMatchObject({ expiry_date: '2027-03-05' });
});

test('more than planned and what the recipe lacks need a reason', () => {
  const lines = [{ material_id: 'a', name: 'Un', required_qty: '5.000' }] as Material[];
  const used = (qty: string, why = '') => ({ ...MATERIALS, used: { a: { qty, why } } });
  expect(materialsFault(used('5'), lines)).toBeNull();
  expect(materialsFault(used('5,1'), lines)).toEqual({ key: 'mobile.mfg2.floor3.extra_reason', name: 'Un' });
  expect(materialsFault({ ...MATERIALS, product: 'p', qty: '1', why: 'x' }, lines)?.key).toMatch('add_reason');
  expect(materialsOf({ ...MATERIALS, product: 'p' }, lines)).toBeNull();
  expect(materialsOf({ ...used('5,1', ' töküldü '), product: 'p', qty: '1', why: 'yox idi' }, lines)).toEqual({
    lines: [{ material_id: 'a', qty: '5.1', reason: 'töküldü' }],
    add: [{ product_id: 'p', qty: '1', reason: 'yox idi', substitute_for_id: null }],
  });
});

test('an operation is the last one when the server says so, or when all the others are over', () => {
  const steps = [
    { id: 'a', seq: 10, status: 'done' },
    { id: 'b', seq: 20, status: 'ready' },
  ];
  expect(isLastOf({ id: 'b' }, steps)).toBe(true);
  expect(isLastOf({ id: 'a' }, steps)).toBe(false);
  expect(isLastOf({ id: 'b', is_last_op: false }, steps)).toBe(false);
  expect(isLastOf({ id: 'b' }, [])).toBe(false);
});

test.each([
  [61.5, '1:01:30'],
  [1500, '25:00:00'],
  [2.3, '0:02:18'],
  [-1, '0:00:00'],
])('%s minutes read %s', (minutes, text) => expect(clockText(minutes)).toBe(text));

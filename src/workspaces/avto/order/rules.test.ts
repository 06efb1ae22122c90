import { nextMark, touched } from '../service/damages';
import { jobTypeForm, jobTypeOf, NEW_TYPE } from '../service/jobTypeForm';
import { stepsOf, termsOf } from './steps';

const named = (names: string, main = '') => names.split(' ').map((name) => (name === main ? `${name}!` : name));

test.each([
  ['received', 'customer', 'pending', named('to_diagnosis send_estimate')],
  ['received', 'customer', 'approved', named('to_diagnosis to_work', 'to_work')],
  ['received', 'warranty', 'pending', named('to_diagnosis to_work', 'to_work')],
  ['diagnosis', 'customer', 'pending', ['send_estimate']],
  ['diagnosis', 'internal', 'approved', ['to_work!']],
  ['approval', 'customer', 'pending', named('send_estimate approved_at_desk', 'approved_at_desk')],
  ['approval', 'warranty', 'pending', ['approved_at_desk!']],
  ['approval', 'customer', 'declined', []],
  ['in_work', 'customer', 'pending', named('pause waiting_parts mark_ready', 'mark_ready')],
  ['paused', 'customer', 'approved', named('resume mark_ready', 'mark_ready')],
  ['waiting_parts', 'customer', 'approved', named('resume mark_ready', 'mark_ready')],
  ['ready', 'customer', 'approved', named('back_to_work deliver', 'deliver')],
  ['delivered', 'customer', 'approved', []],
  ['cancelled', 'customer', 'pending', []],
])('an order that is %s, %s, with a job %s', (stage, kind, approval, expected) => {
  const steps = stepsOf({ stage, kind, jobs: [{ approval: 'approved' }, { approval }] } as never);
  expect(steps.map(({ name, main }) => name + (main ? '!' : ''))).toEqual(expected);
});

test('the adviser agrees to the bill, or to the goods that leave the store', () => {
  const order = {
    stage: 'ready',
    totals: { total: '5' },
    parts: [{ id: 'a', qty: 2, issued_qty: 0, name: 'Filter', in_stock: 9 }],
    jobs: [{ id: 'j', mechanic_id: 'm', approval: 'pending' }],
  } as never;
  expect(
    ['deliver', 'issue:a', 'issue:b', 'remove:j', 'mechanic:x', 'pause'].map((action) => termsOf(order, action)),
  ).toEqual([{ stage: 'ready', totals: { total: '5' } }, ['Filter', 2, 0], null, ['m', 'pending'], null, undefined]);
});

const mark = (n: number, x: number, y: number) => ({ n, x, y, note: '' });
test.each([
  ['beside all marks', 110, 200, { x: 50, y: 50 }],
  ['on a mark', 54, 112, 1],
  ['on two marks: the first in the list', 61, 100, 1],
  ['just out of reach', 44, 118, { x: 20, y: 29.5 }],
  ['in the corners', 220, 400, { x: 100, y: 100 }],
  ['a hair outside', -0.4, 0, { x: 0, y: 0 }],
])('a touch %s', (_, x, y, expected) => {
  expect(touched([mark(1, 20, 25), mark(2, 35, 25)], { x, y }, 220)).toEqual(expected);
});

test('a damage keeps its number when another one goes', () => {
  expect([[], [mark(1, 0, 0), mark(2, 0, 0)], [mark(1, 0, 0), mark(3, 0, 0)]].map(nextMark)).toEqual([1, 3, 4]);
});

test('a job type goes back as it came, but for what was typed', () => {
  const type = {
    ...{ id: '1', name: 'Yağ', category: null, norm_hours: '1.50', rate: '40.00', every_km: 0, every_months: 12 },
    ...{ active: false, norms: [] },
  };
  const form = jobTypeForm(type);
  expect(form).toMatchObject({ category: '', norm: '1.5', rate: '40', km: '', months: '12', active: false });
  const typed = { ...form, name: ' Yağ ', norm: '1,5', rate: '', km: '10000,6', months: '7.6' };
  expect(jobTypeOf(typed)).toEqual({
    ...{ name: 'Yağ', category: null, norm_hours: '1.5', rate: null, every_km: 10_001, every_months: 8 },
    active: false,
  });
  expect(jobTypeOf({ ...NEW_TYPE, norm: '', km: '15.000' })).toMatchObject({ norm_hours: '0', every_km: 15_000 });
});

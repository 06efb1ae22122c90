import type { POLanded } from '../orders';
import { bodyOf, isPayable, isTooMuch, methodFor, startOf, targetOf } from './payment';

const payee = (payee_id: string, left: string, payable_ids: string[]) => ({
  payee_id,
  payee_name: payee_id,
  amount: left,
  left,
  kinds: [],
  payable_ids,
});
const debt = (payable_id: string, payee_id: string, left: string, currency_code: string | null = null) => ({
  payable_id,
  payee_id,
  payee_name: payee_id,
  status: 'open',
  amount: left,
  paid: '0',
  left,
  currency_code,
});
const landed: POLanded = {
  payees: [
    payee('paid', '0', ['z']),
    payee('s', '100.00', ['a', 'b']),
    payee('c', '40.50', ['d']),
    payee('f', '9', ['u']),
  ],
  debts: [debt('a', 's', '60'), debt('b', 's', '40'), debt('d', 'c', '40.50'), debt('u', 'f', '9', 'USD')],
  payments: [],
};

test.each([
  ['without a debt, the first payee who is owed', null, { payee: 's', amount: '100.00' }],
  ['with a debt of the second payee', 'd', { payee: 'c', amount: '40.50' }],
  ['with one of two debts', 'b', { payee: 's', amount: '40.00' }],
])('opened %s', (_, payable, start) => expect(startOf(landed, payable)).toEqual(start));

test.each([
  ['s', null, { payable_id: null, most: 100, foreign: false }],
  ['s', 'b', { payable_id: 'b', most: 40, foreign: false }],
  ['c', null, { payable_id: null, most: 40.5, foreign: false }],
  ['f', null, { payable_id: null, most: 9, foreign: true }],
])('paying %s for %s', (who, payable, target) => expect(targetOf(landed, who, payable)).toMatchObject(target));

test.each([
  ['40,50', true],
  ['40.51', false],
  ['12,5', true],
  ['12,,5', false],
  ['0', false],
  ['', false],
])('of 40.50, "%s" can be paid: %s', (amount, can) => expect(isPayable(amount, 40.5)).toBe(can));

test('what the phone adds beyond the qəpik is not too much', () => expect(isTooMuch('0.3', 0.1 + 0.2)).toBe(false));

test('the place decides how it is paid, and from which account', () => {
  const [bank, till] = (['bank', 'safe'] as const).map((kind) => ({ id: kind, kind }));
  expect([methodFor(bank, 'cash'), methodFor(bank, 'card'), methodFor(till, 'bank')]).toEqual(['bank', 'card', 'cash']);
  const form = { payee: 's', amount: '12,5', reference: ' ', date: '2020-01-02' } as const;
  expect(bodyOf({ ...form, node: null, method: 'card' }, null)).toMatchObject({
    amount: 12.5,
    account: 'bank',
    cash_location_id: null,
    reference: null,
    payment_date: '2020-01-02T12:00:00+04:00',
  });
  expect(bodyOf({ ...form, node: till, method: 'card' }, 'b')).toMatchObject({ account: 'cash', payable_id: 'b' });
});

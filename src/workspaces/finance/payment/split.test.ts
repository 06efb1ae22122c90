/*
 * Checks the arithmetic behind a split payment without drawing a screen: closing debts in order or
 * as typed, valuing a debt in a currency, and sharing a payment among the branches of a business.
 */
import { initI18n } from '@/i18n/i18n';
import type { OpenReceivable } from '@/workspaces/customers/receivables';
import { before, byDebts, sharesOf } from '../businessPayment/branches';
import { leftOf, type Shares, splitOf } from './split';

beforeAll(() => initI18n());

/**
 * The ids are the positions as text, so the typed shares below are keyed by 0, 1 and 2. The debts
 * come to 210.
 */
const debts = [100, 80, 30].map((left, i) => ({ id: `${i}`, left }));

// A share of '30,004' is rounded to 30, so nothing is over. With -10 the shares still add up to
// 150, which is why `bad` has to catch it. Three times 0.1 is slightly more than 0.3 in floating
// point, and only rounding brings `ahead` back to 0.
test.each([
  ['in the order of the list', 150, null, { parts: [100, 50, 0], before: 210, after: 60, ahead: 0, bad: false }],
  ['more than is owed', 250, null, { parts: [100, 80, 30], before: 210, after: 0, ahead: 40, bad: false }],
  ['typed, with too much', 150, { 0: '120', 1: '40' }, { ahead: -10, bad: false }],
  ['typed, with less than a qəpik over', 150, { 0: '120', 1: '30,004' }, { parts: [120, 30, 0], ahead: 0, bad: false }],
  ['typed, with no number among them', 150, { 0: '120', 1: '1.200,50' }, { bad: true }],
  ['typed, with less than nothing', 150, { 0: '160', 1: '-10' }, { bad: true }],
  ['in thirds of a qəpik', 0.3, { 0: '0.1', 1: '0.1', 2: '0.1' }, { ahead: 0 }],
] as [string, number, Shares | null, object][])('a payment closes debts %s', (_, amount, typed, expected) => {
  expect(splitOf(debts, amount, typed)).toMatchObject(expected);
});

test('a debt in a currency is worth what its rate says, to the qəpik; without a rate, what the server says', () => {
  const debt = { receivable_id: 'a', remaining: '85.00', currency_code: 'USD', remaining_fc: '0.75' } as OpenReceivable;
  // 0.75 × 1.7 is 1.275, rounded to 1.28.
  expect(leftOf(debt, { USD: 1.7 }).left).toBe(1.28);
  expect(leftOf(debt, { EUR: 1.9 }).left).toBe(85);
  expect(leftOf({ ...debt, remaining_fc: null }, { USD: 1.7 }).left).toBe(85);
});

test('a branch stands as before the payment that is corrected', () => {
  const branch = { debt_amount: '20.00', advance_amount: '30.00' };
  // Of the 80 paid, 50 closed debts and 30 became an advance; undoing both gives 20 + 50 = 70 and
  // 30 - 30 = 0.
  expect(before(branch, { amount: '80.00', applied: '50.00' })).toEqual({ debt: 70, advance: 0 });
  expect(before(branch)).toEqual({ debt: 20, advance: 30 });
});

test('the shares of branches fill up by their debts, and only those on the card count', () => {
  const branches = [300, 0, 100].map((debt, i) => ({ id: `${i}`, debt }));
  const typed = byDebts(branches, 500);
  expect(typed).toEqual({ 0: '300.00', 1: '', 2: '100.00' });
  const splits = [
    { branch_customer_id: '0', amount: '300.00' },
    { branch_customer_id: '2', amount: '100.00' },
  ];
  // Neither the empty share nor the id outside the list reaches `splits`, and 500 - 400 leaves
  // 100.
  expect(sharesOf(branches, { ...typed, gone: '100' }, 500)).toEqual({ shared: 400, left: 100, bad: false, splits });
  expect(sharesOf(branches, { 0: '400', 1: '1,000.5' }, 400)).toMatchObject({ left: 0, bad: true });
});

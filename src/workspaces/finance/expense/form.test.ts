import { vatOf } from '../expenses';
import { bodyOf, type ExpenseForm, formOf, hasBadShare, netOf, newShare, problemOf, type Share } from './form';

const form = (change: Partial<ExpenseForm> = {}): ExpenseForm => ({
  ...formOf(null),
  amount: '100',
  place: 'desk',
  ...change,
});
const shares = (...amounts: string[]): Share[] => amounts.map((amount) => ({ ...newShare(), amount }));
const send = (f: ExpenseForm, split: Share[] = []) => bodyOf(f, split, { action: 'draft', today: '2026-03-05' });

test.each([
  ['12,5', '0', 12.5, 0, 12.5],
  ['100', '18', 100, 18, 118],
  ['1.25', '18', 1.25, 0.23, 1.48],
  ['100.05', '18', 100.05, 18.01, 118.06],
  ['0.03', '18', 0.03, 0.01, 0.04],
  ['1.005', '0', 1.01, 0, 1.01],
  ['-5', '18', 0, 0, 0],
  ['1.2.3', '18', 0, 0, 0],
  ['', '18', 0, 0, 0],
])('the amount "%s" with %s %% VAT', (amount, rate, net, vat, total) => {
  expect(netOf({ amount })).toBe(net);
  expect(vatOf(net, rate)).toEqual({ vat, total });
});

test.each([
  [{}, [], null],
  [{ amount: '0' }, [], 'invalid_amount'],
  [{ place: null }, [], 'cash_location_required'],
  [{ method: 'ap' }, [], 'supplier_required'],
  [{ method: 'ap', supplier: { id: 's', name: null } }, [], null],
  [{ method: 'accountable' }, [], 'employee_required'],
  [{}, ['60', '40.004'], null],
  [{}, ['33.333', '33.333', '33.334'], 'split_mismatch'], // 99.99 would be sent
  [{ amount: '0.3' }, ['0.1', '0.2'], null],
  [{}, [''], 'split_mismatch'],
] as const)('%j split into %j lacks: %s', (change, split, problem) => {
  expect(problemOf(form(change), shares(...split))).toBe(problem);
});

test('what belongs to another way of paying is not sent', () => {
  const all = { employee: 'e', due: '2026-04-01', contract: 'c' };
  const [cash, later, advance] = (['cash', 'ap', 'accountable'] as const).map((method) =>
    send(form({ ...all, method, supplier: method === 'ap' ? { id: 's', name: null } : null })),
  );
  expect(cash).toMatchObject({ cash_location_id: 'desk', employee_id: null, due_date: null, contract_id: null });
  expect(later).toMatchObject({ cash_location_id: null, employee_id: null, due_date: '2026-04-01', contract_id: 'c' });
  expect(advance).toMatchObject({ cash_location_id: null, employee_id: 'e', due_date: null });
  expect(cash.doc_date).toBe('2026-03-05');
});

test('shares are sent in whole qəpik, empty ones not at all, and unreadable ones are noticed', () => {
  expect(send(form(), shares('60', '', '40.004')).lines.map(({ amount }) => amount)).toEqual(['60.00', '40.00']);
  expect([hasBadShare(shares('60', '')), hasBadShare(shares('60', '4.0.1'))]).toEqual([false, true]);
});

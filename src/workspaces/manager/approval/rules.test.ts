import type { SettlementDetail, SettlementLine } from '@/workspaces/distribution/settlements';
import { actionsOf, amountsOf, decisionsOf, lineAmount, mayDecide } from './rules';

const line = (id: string, fields: Partial<SettlementLine>) => ({ id, unit_price: '10', ...fields }) as SettlementLine;
const settlement = (lines: SettlementLine[], fields: Partial<SettlementDetail> = {}) =>
  ({ status: 'pending_approval', lines, ...fields }) as SettlementDetail;

test.each([
  ['write_off', 'write_off', 20],
  ['bill', 'write_off', 30],
  ['write_off', 'bill', 30],
  ['bill', 'bill', 40],
] as const)('damaged goods: %s, lost ones: %s', (damaged, lost, amount) => {
  const harmed = line('a', { sold_qty: '2', damaged_qty: '1', shrinkage_qty: '1' });
  const actions = { a: { damaged, lost } };
  const count = settlement([harmed], { paid_now: '35' });
  expect(lineAmount(count, harmed, actions)).toBe(amount);
  const paid = Math.min(35, amount);
  expect(amountsOf(count, actions)).toEqual({ amount, paid, rest: amount - paid });
});

test('a settlement is rounded once, and only harmed lines are decided', () => {
  const thirds = { sold_qty: '3', unit_price: '0.333' };
  const lines = [line('a', thirds), line('b', thirds), line('c', { ...thirds, damaged_qty: '1' })];
  const count = settlement(lines);
  expect(amountsOf(count, actionsOf(count)).amount).toBe(3);
  expect(amountsOf(settlement([line('a', { sold_qty: '1', unit_price: '1.005' })]), {}).amount).toBe(1.01);
  expect(decisionsOf(count, actionsOf(count))).toEqual([{ id: 'c', damaged_action: 'write_off' }]);
  const booked = settlement(lines, {
    status: 'posted',
    billed_total: null,
    sold_total: '8.00',
    paid_effective: '3.00',
  });
  expect(amountsOf(booked, {})).toEqual({ amount: 8, paid: 3, rest: 5 });
});

test('who may decide', () => {
  const who = (...perms: string[]) => ({ sub: 'me', tid: 't', role: 'manager', perms });
  const right = 'consignment.settlements.approve';
  const of = (...approver_ids: string[]) => ({ approver_ids });
  expect([
    mayDecide(who(right), null),
    mayDecide(who(right), of()),
    mayDecide(who(right), of('me')),
    mayDecide(who('*'), of('her')),
  ]).toEqual([true, true, true, true]);
  expect([mayDecide(who(right), of('her')), mayDecide(who('sales.read'), of('me')), mayDecide(null, null)]).toEqual([
    false,
    false,
    false,
  ]);
});

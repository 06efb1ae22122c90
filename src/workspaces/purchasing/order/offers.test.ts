import type { PurchaseOrder } from '../orders';
import { noInvoiceReason, offersOf } from './offers';

const ALL = { write: true, approve: true, pay: true, invoice: true };
const line = (received: number, remaining: number, more: object = {}) => ({
  received_qty: received,
  remaining_qty: remaining,
  invoiced_qty: 0,
  is_service: false,
  ...more,
});
const order = (status: string, lines = [line(0, 5)], balance_amount = '10.00') =>
  ({ status, lines, balance_amount }) as unknown as PurchaseOrder;
const names = (...asked: Parameters<typeof offersOf>) =>
  Object.entries(offersOf(...asked))
    .filter(([, on]) => on)
    .map(([name]) => name)
    .join(' ');

test.each([
  ['a draft', order('draft'), false, 'confirm change'],
  ['a confirmed one', order('confirmed'), false, 'receive change'],
  ['received in part', order('received', [line(2, 3)]), false, 'receive pay complete costs giveBack'],
  ['paid in part takes no more goods', order('partially_paid', [line(2, 3)]), false, 'pay complete costs giveBack'],
  ['paid', order('paid', [line(5, 0)], '0.00'), false, 'complete costs giveBack'],
  ['the invoice comes later', order('received', [line(5, 0)]), true, 'complete costs invoice giveBack'],
  ['services only', order('confirmed', [line(0, 1, { is_service: true })]), false, 'invoice change'],
  ['completed', order('completed', [line(5, 0)]), false, 'costs giveBack'],
  ['cancelled', order('cancelled'), false, ''],
])('%s offers: %s', (_, one, later, offers) => expect(names(one, ALL, later)).toBe(offers));

test('who only reads is offered nothing', () =>
  expect(
    names(order('received', [line(2, 3)]), { write: false, approve: false, pay: false, invoice: false }, false),
  ).toBe(''));

test.each([
  ['draft', false, null],
  ['completed', false, 'inv_closed'],
  ['confirmed', true, 'inv_receive_first'],
  ['confirmed', false, 'inv_not_needed_yet'],
  ['paid', false, 'inv_not_needed'],
])('no invoice for one that is "%s"', (status, later, reason) =>
  expect(noInvoiceReason(order(status), later)).toBe(reason),
);

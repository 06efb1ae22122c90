import { ApiError } from '@/core/api';
import type { CarStockItem } from '../stock';
import {
  type Basket,
  failureOf,
  heldQty,
  isBelowList,
  isChosen,
  isFaulty,
  isUnreadable,
  linesOf,
  termsOf,
  totalOf,
  withChosen,
} from './rules';

const item = (product_id: string, qty: string, sale_price: string): CarStockItem => ({
  product_id,
  name: product_id,
  qty,
  sale_price,
});
const items = [item('tea', '5', '2.40'), item('rice', '12.5', '3.10')];
const own = { price: '2.16', source: 'list', last_price: null, last_date: null };

test.each([
  ['cash', 'cash'],
  ['card', 'card'],
  ['7_days', 'credit'],
  [null, 'cash'],
])('a customer with the terms %s pays %s', (terms, pays) => expect(termsOf(terms)).toBe(pays));

test('the customer pays the own price, else the ordinary one, else what was typed', () => {
  const qty = { rice: '2,5', tea: '3' };
  const lines = linesOf(items, { qty, prices: {} }, { tea: own });
  expect(lines.map(({ item: { product_id }, price }) => [product_id, price])).toEqual([
    ['tea', 2.16],
    ['rice', 3.1],
  ]);
  expect(totalOf(lines)).toBe(14.23);
  expect(totalOf(linesOf(items, { qty, prices: { tea: '', rice: '1' } }, { tea: own }))).toBe(2.5);
});

test.each([
  ['5', undefined, null],
  ['7', undefined, 'more than there is'],
  ['1,2,3', undefined, 'unreadable'],
  ['0,0004', undefined, 'unreadable'],
  ['1', '1.250,00', 'unreadable'],
  ['1', '', null],
])('quantity %s and price %s: the fault is %s', (qty, price, fault) => {
  const basket: Basket = { qty: { tea: qty }, prices: price === undefined ? {} : { tea: price } };
  const [line] = linesOf(items, basket, {});
  expect([isFaulty(line, basket), isUnreadable(line, basket)]).toEqual([fault !== null, fault === 'unreadable']);
});

test('chosen goods that have gone from the car meanwhile stay in the sale and stop it', () => {
  const basket: Basket = { qty: { tea: '2', rice: '1', salt: '' }, prices: {} };
  const taken = { tea: items[0], rice: items[1], salt: item('salt', '9', '0.80') };
  const lines = linesOf(withChosen([items[1]], taken, basket), basket, {});
  expect(lines.map((line) => [line.item.product_id, isFaulty(line, basket)])).toEqual([
    ['tea', true],
    ['rice', false],
  ]);
});

test('a field that is left holds what the car has; nothing and 0 take the goods out', () => {
  expect([heldQty('7', 5), heldQty('3', 5), heldQty('1,2,3', 5)]).toEqual(['5', '3', '1,2,3']);
  expect(['', '0', '0,5', undefined].map(isChosen)).toEqual([false, false, true, false]);
});

test('only a price below the list of the customer is pointed out', () => {
  expect([2.15, 2.16].map((price) => isBelowList(price, own))).toEqual([true, false]);
  expect(isBelowList(1, { ...own, source: 'base' })).toBe(false);
  expect(isBelowList(1)).toBe(false);
});

const refused = (status: number, code: string) => new ApiError(status, 'no', 'no', { code });
test.each([
  [refused(404, 'not_found'), { kind: 'not_yours' }],
  [refused(409, 'insufficient_stock'), { kind: 'stock', items: [] }],
  [refused(409, 'credit_limit_exceeded'), { kind: 'credit', available: '0', requested: '0' }],
  [refused(409, 'customer_blocked'), { kind: 'blocked' }],
  [new Error('no answer'), { kind: 'other', message: 'no answer' }],
])('%s', (e, failure) => expect(failureOf(e)).toEqual(failure));

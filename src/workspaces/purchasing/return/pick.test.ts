import type { ReturnablePO } from '../returns';
import { netUnitCost, pickedOf, worthOf } from './pick';

const line = (line_id: string, more: object = {}) => ({
  line_id,
  product_name: line_id,
  unit: 'pcs',
  qty: '3',
  unit_cost: '10',
  discount_amount: '6',
  returnable_qty: '3',
  already_returned: '0',
  ...more,
});
const order = (po_id: string, ...lines: ReturnablePO['lines']) =>
  ({ po_id, subtotal: '100', header_discount_amount: '5', lines }) as ReturnablePO;

test.each([
  ['both discounts', {}, 7.5],
  ['none', { discount_amount: null }, 9.5],
  ['more discount than price', { discount_amount: '60' }, 0],
])('%s', (_, more, net) => expect(netUnitCost(line('a', more), order('1'))).toBe(net));

test('picked lines come in the order shown, and are valued to the qəpik', () => {
  const orders = [order('1', line('a'), line('b')), order('2', line('c'), line('d', { returnable_qty: '0.0015' }))];
  const picked = pickedOf(orders, { c: '1,5', a: '2', b: '', d: '0.0015' });
  expect(picked.map((one) => [one.order.po_id, one.line.line_id, one.qty])).toEqual([
    ['1', 'a', 2],
    ['2', 'c', 1.5],
    ['2', 'd', 0.0015],
  ]);
  expect(worthOf(picked)).toBe(26.26);
});

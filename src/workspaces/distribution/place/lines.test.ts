import type { ConsignmentStore } from '../stores';
import { depositAfter, type PlaceLine, priceOf, sentLines, withProduct } from './lines';

const line = (qty: string, price: string, usualPrice = 2): PlaceLine => ({
  key: 'tea',
  product_id: 'tea',
  name: 'Çay',
  sub: '',
  qty,
  price,
  usualPrice,
});

test.each([
  [null, '0', '0', '1000000', { exceeds: false, over: false }],
  ['10.00', '10.00', '0', '0', { exceeds: false, over: false }],
  ['10.00', '0', '0', '10.004', { exceeds: true, over: false }],
  ['10.00', '0', '0', '10.005', { exceeds: true, over: true }],
  ['10.00', '4.00', '6.00', '0.01', { exceeds: true, over: true }],
  ['0.00', '0', '0', '0.01', { exceeds: true, over: true }],
  ['0.30', '0.10', '0.10', '0.1', { exceeds: false, over: false }],
  ['10.00', '12.00', '0', '0', { exceeds: true, over: true }],
])('limit %s, %s there, %s on its way and %s more', (deposit_limit, deposit_value, in_transit_value, price, found) => {
  const store = { deposit_limit, deposit_value, in_transit_value, on_hand_value: '999' } as ConsignmentStore;
  expect(depositAfter(store, [line('1', price)])).toMatchObject(found);
});

test.each([
  ['2,5', '', { qty: '2.5', unit_price: '2' }],
  ['3', '0', { qty: '3', unit_price: '0' }],
  ['1', '1,25', { qty: '1', unit_price: '1.25' }],
  ['1,2,3', '1', null],
  ['', '1', null],
  ['0', '1', null],
])('a quantity typed as "%s" at the price "%s"', (qty, price, sent) => {
  expect(sentLines([line(qty, price)])).toEqual(sent ? [{ product_id: 'tea', ...sent }] : []);
});

test('a product comes at the price that the shop had it for, and once more as one more', () => {
  const given = { id: 'a', status: 'cancelled', total_qty: 1, total_value: 1 };
  const placements = [
    { ...given, lines: [{ id: 'l', product_id: 'tea', product_name: 'Çay', qty: 1, unit_price: '1.7500' }] },
  ];
  const tea = { id: 'tea', name: 'Çay', barcode: null, unit: 'pcs', price: 3 };
  const [first, ...rest] = withProduct([], tea, placements);
  expect([first.qty, first.price, priceOf(first), rest.length]).toEqual(['1', '1.75', 1.75, 0]);
  expect(withProduct([{ ...first, qty: '0,7' }], tea, placements)).toMatchObject([{ qty: '1.7' }]);
  expect(priceOf(withProduct([], { ...tea, id: 'coffee' }, placements)[0])).toBe(3);
});

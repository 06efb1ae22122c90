import type { LocalProduct } from '@/core/catalog';
import type { SalesOrder, SalesOrderLine } from '@/workspaces/sales/orderRecord';
import {
  deliveryDay,
  fromOrder,
  fromRejected,
  hasBadText,
  linesOf,
  NEW_DRAFT,
  sentLines,
  stockLeft,
  totalOf,
  untouchedLines,
} from './rules';

const product = (id: string, sale_price = 10) => ({ id, name_az: id, sale_price, unit: 'pcs' }) as LocalProduct;
const [tea, milk, salt] = [product('tea'), product('milk', 2.4), product('salt')];
const line = (product_id: string, qty: string, unit_price = '9.00', more: Partial<SalesOrderLine> = {}) => ({
  id: `${product_id} ${qty}`,
  product_id,
  qty,
  unit_price,
  ...more,
});
const order = {
  id: 'o',
  status: 'confirmed',
  location_id: 'main',
  payment_terms: '7_days',
  entry_date: '2026-03-04T08:00:00Z',
  delivery_date: null,
  lines: [line('tea', '4'), line('tea', '1', '8.00'), line('tea', '1', '0', { is_gift: true }), line('gone', '2.5')],
} as unknown as SalesOrder;

const price = (now: string) => ({ price: now, source: 'list', last_price: null, last_date: null });

test('a changed order keeps its prices, and what the phone does not know or show', () => {
  const draft = fromOrder(order, [tea]);
  expect(draft).toMatchObject({ terms: '7_days', entryDate: '2026-03-04', warehouse: 'main' });
  expect(draft.carried).toEqual([{ product_id: 'gone', qty: '2.5', unit_price: '9.00' }]);
  expect(untouchedLines(order, draft)).toBe(3);
  const lines = linesOf(draft, { prices: { tea: price('7.00') }, mayOverride: false });
  expect(sentLines(lines)).toEqual([{ product_id: 'tea', qty: '4', unit_price: '9.00' }]);
});

test('what is added to an order in dollars costs dollars', () => {
  const draft = fromOrder({ ...order, currency_code: 'USD', fx_rate: '1.7' }, [tea]);
  const more = { ...draft, products: [tea, milk, salt], qty: { ...draft.qty, milk: '1', salt: '1' } };
  const lines = linesOf(more, { prices: { milk: price('3.40') }, mayOverride: false });
  expect(lines.map((one) => one.price)).toEqual([9, 2, 5.88]);
});

test('a rejected order is priced anew, and the last line of a product gives its quantity', () => {
  const rejected = { ...order, lines: [line('tea', '3'), line('tea', '1', '0', { is_gift: true }), line('gone', '2')] };
  const draft = fromRejected(rejected, [tea], null);
  expect(linesOf(draft, { prices: {}, mayOverride: false })).toEqual([{ product: tea, qty: 1, price: 10, amount: 10 }]);
  expect(draft.terms).toBe('credit');
});

test.each([
  ['the customer pays his own price', {}, true, '2.16'],
  ['a typed price counts', { milk: '2,5' }, true, '2.50'],
  ['an emptied one gives the goods away', { milk: '' }, true, '0.00'],
  ['without the right no typed price counts', { milk: '1' }, false, '2.16'],
])('%s', (_, prices, mayOverride, sent) => {
  const draft = { ...NEW_DRAFT, products: [milk, salt], qty: { milk: '1,5', salt: '' }, prices };
  const lines = linesOf(draft, { prices: { milk: price('2.16') }, mayOverride });
  expect(sentLines(lines)).toEqual([{ product_id: 'milk', qty: '1.5', unit_price: sent }]);
  expect(totalOf(lines)).toBe(Math.round(Number(sent) * 150) / 100);
});

test.each([
  [{ milk: '1,2,3' }, {}, true],
  [{ milk: '1' }, { milk: '1.250,00' }, true],
  [{ milk: '' }, { milk: '1.250,00' }, false],
  [{ milk: '1' }, { milk: '' }, false],
])('a text that is no number stops the order: %j %j', (qty, prices, bad) =>
  expect(hasBadText({ ...NEW_DRAFT, products: [milk], qty, prices }, true)).toBe(bad),
);

test.each([
  ['a confirmed order holds its goods', { tea: 1 }, 'main', order, 6],
  ['only in its own warehouse', { tea: 1 }, 'other', order, 1],
  ['and only once it is confirmed', { tea: 1 }, 'main', { ...order, status: 'draft' }, 1],
  ['without a figure there is no limit', {}, 'main', order, null],
])('%s', (_, figures, warehouse, edited, left) => expect(stockLeft(figures, 'tea', warehouse, edited)).toBe(left));

test.each([
  ['nothing chosen', null, null, null],
  ['still ahead', '2026-03-05', null, '2026-03-05'],
  ['"today", chosen before midnight', '2026-03-03', null, '2026-03-04'],
  ['the past day that the order has', '2026-03-03', '2026-03-03', '2026-03-03'],
])('a delivery day on the 4th: %s', (_, deliveryDate, own, sent) => {
  expect(deliveryDay({ ...NEW_DRAFT, deliveryDate }, '2026-03-04', own)).toBe(sent);
});

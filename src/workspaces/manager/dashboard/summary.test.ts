import { initI18n } from '@/i18n/i18n';
import { monthRange } from '@/ui/days';
import type { DrillRow } from '../dashboard';
import { showRow, targetOf, totalsOf } from './drill';
import { goOn, preset, rangeFault, removeDimension } from './filter';

beforeAll(() => initI18n());
afterEach(() => jest.useRealTimers());

test('the usual periods cross the turn of the year', () => {
  jest.useFakeTimers({ now: new Date(2026, 0, 15, 12) });
  expect(preset('last_month')).toEqual({ from: '2025-12-01', to: '2025-12-31' });
  expect(preset('last_3')).toEqual({ from: '2025-11-01', to: '2026-01-15' });
  expect(preset('this_year')).toEqual({ from: '2026-01-01', to: '2026-01-15' });
});

test.each([
  ['this month', '2026-01-01', '2026-01-30', '2026-01-31', '2026-01-31'],
  ['this month, by now the last one', '2026-01-01', '2026-01-30', '2026-02-01', '2026-01-31'],
  ['this year', '2025-01-01', '2026-01-30', '2026-02-01', '2026-02-01'],
  ['days of one’s own', '2026-01-05', '2026-01-30', '2026-01-31', '2026-01-30'],
])('%s goes on over midnight', (_, from, to, today, end) => {
  jest.useFakeTimers({ now: new Date(`${today}T12:00:00`) });
  expect(goOn({ from, to }, to, today)).toEqual({ from, to: end });
});

test.each([
  ['2026-02-30', '2026-03-01', 'mobile.mgr.bad_date'],
  ['2026-3-1', '2026-03-02', 'mobile.mgr.bad_date'],
  ['2026-03-02', '2026-03-01', 'mgrdash.bad_range'],
  [' 2026-03-01 ', '2026-03-01', null],
])('from "%s" to "%s"', (from, to, fault) => expect(rangeFault({ from, to })).toBe(fault));

const filter = { ...monthRange(new Date()), customer_id: 'c', customer_no: '7', store_id: 's', expeditor_id: 'e' };

test('a customer takes the store out of the filter, a store leaves the customer', () => {
  expect(removeDimension(filter, 'customer')).toMatchObject({ customer_id: undefined, store_id: undefined });
  expect(removeDimension(filter, 'store')).toMatchObject({ customer_id: 'c', store_id: undefined, expeditor_id: 'e' });
});

test('rows lead to their documents, or to the figures of a customer alone', () => {
  const to = (row: object, kind: 'debt' | 'sales' | 'deposits' = 'deposits') => targetOf(kind, row as DrillRow, filter);
  expect(to({ source_type: 'unassigned' })).toBeNull();
  expect(to({ source_type: 'sale_return', sale_id: 'x' }, 'sales')).toMatchObject({ params: { id: 'x' } });
  const debtor = to({ source_type: 'customer', source_id: 'no', customer_id: 'd', customer_name: 'Dost' }, 'debt');
  expect(debtor).toMatchObject({ params: { customer_id: 'd', customer_name: 'Dost', lock: 'customer' } });
  expect(debtor).not.toMatchObject({ params: { customer_no: '7' } }); // another customer's
});

test('a return is red though its amount is not below 0, and profit without expenses is gross', () => {
  const back = { source_type: 'sale_return', sale_id: 'x', doc_no: null, date: '2026-03-01', net: '5' };
  expect(showRow('sales', back as DrillRow<'sales'>)).toMatchObject({ title: 'Qaytarma', red: true });
  const totals = { gross_profit: '-3', net_sales: '10', cogs: '13' };
  expect(totalsOf('profit', totals).map(({ value }) => value)).toEqual(['-3,00 ₼', '10,00 ₼', '−13,00 ₼']);
  expect(totalsOf('profit', { profit: '12', net_sales: '10', expenses: '-2' })[2].value).toBe('+2,00 ₼');
});

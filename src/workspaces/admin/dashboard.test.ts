import { agoOf, barsOf, salesOf } from './dashboard';

const NOW = Date.parse('2026-03-10T12:00:00Z');
const MINUTE = 60_000;
test.each([
  [null, 'never', 0],
  [-5, 'now', 0],
  [0.9, 'now', 0],
  [59.9, 'm', 59],
  [60, 'h', 1],
  [24 * 60 - 1, 'h', 23],
  [48 * 60, 'd', 2],
])('%s minutes ago', (minutes, key, n) => {
  const instant = minutes === null ? null : new Date(NOW - minutes * MINUTE).toISOString();
  expect(agoOf(instant, NOW)).toEqual({ key, n });
});

test('days without sales and with more returns than sales show a stub', () => {
  expect(barsOf([{ turnover: '0' }, { turnover: '0.00' }])).toEqual([0.24, 0.24]);
  expect(barsOf([{ turnover: '-5' }, { turnover: '50' }, { turnover: '100' }])).toEqual([0.24, 0.5, 1]);
});

test('today is the last day of the week asked for, or all of it when no day came', () => {
  const totals = { turnover: '9', sales_count: 3 };
  const last = { date: '2026-03-10', turnover: '2', sales_count: 1 };
  expect(salesOf('today', { daily_series: [last], totals })).toBe(last);
  expect(salesOf('today', { daily_series: [], totals })).toBe(totals);
  expect(salesOf('week', { daily_series: [last], totals })).toBe(totals);
});

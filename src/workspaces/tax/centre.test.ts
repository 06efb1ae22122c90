import { nextOfEach, routeOf } from './centre';
import type { TaxCentreRow } from './filings';

test.each([
  [['paid', 'filed_unpaid', 'future'], 1],
  [['filed', 'filed', 'ready', 'future'], 2],
  [['paid', 'filed', 'paid'], 2],
  [['future'], 0],
])('of a tax with the periods %j number %i shows', (statuses, shown) => {
  const rows = statuses.map((status, i) => ({ tax_code: 'vat', period: `2026-0${i + 1}`, status }) as TaxCentreRow);
  const other = { tax_code: 'excise', period: '2026-01', status: 'paid' } as TaxCentreRow;
  expect(nextOfEach([...rows, other])).toEqual([rows[shown], other]);
});

test.each([
  ['vat', '2026-03', '/manage/finance/tax/vat?period=2026-03'],
  ['excise', '2025-03', '/manage/finance/tax/declarations?year=2025&period=2025-03'],
  ['annual_fs', '2024', '/manage/finance/tax/fs?year=2024'],
  ['payroll_social_pay', '2026-03', null],
])('a reader opens %s of %s at %s', (tax_code, period, route) =>
  expect(routeOf({ tax_code, period }, false)).toBe(route),
);

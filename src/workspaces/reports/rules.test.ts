import { initI18n } from '@/i18n/i18n';
import { type Preset, presetDays } from './days';
import { breakdownOf } from './profit/breakdown';
import { reportPath } from './query';
import { pct, qty } from './report/format';
import type { DailyPnl } from './sales';

beforeAll(() => initI18n());

test.each<[Preset, string, string, string]>([
  ['today', '2026-03-05', '2026-03-05', '2026-03-05'],
  ['7d', '2026-03-05', '2026-02-27', '2026-03-05'],
  ['7d', '2028-03-05', '2028-02-28', '2028-03-05'],
  ['90d', '2026-01-01', '2025-10-04', '2026-01-01'],
  ['this_month', '2026-03-01', '2026-03-01', '2026-03-01'],
  ['last_month', '2026-03-31', '2026-02-01', '2026-02-28'],
  ['last_month', '2026-01-01', '2025-12-01', '2025-12-31'],
])('%s on %s', (preset, today, date_from, date_to) => {
  expect(presetDays(preset, today)).toEqual({ date_from, date_to });
});

test('an address has the filters in their order, without those that are not set', () => {
  const filter = { q: '«Ay» & Gün', days: 0, on: true, off: false, place: null, text: '' };
  expect(reportPath('/reports/x', filter)).toBe('/reports/x?q=%C2%ABAy%C2%BB%20%26%20G%C3%BCn&days=0&on=true');
  expect(reportPath('/reports/low-stock', { location_id: null })).toBe('/reports/low-stock?');
});

test.each([
  [2.5, '2,5', '2,5%'],
  ['10', '10', '10,0%'],
  [1234.5, '1234,5', '1234,5%'],
  [0.0004, '0', '0,0%'],
  [-3, '-3', '-3,0%'],
  ['abc', 'abc', '—'],
  ['', '—', '—'],
  [null, '—', '—'],
])('%s as a quantity and in per cent', (value, quantity, percent) => {
  expect([qty(value), pct(value)]).toEqual([quantity, percent]);
});
test('growth has its sign', () => {
  expect([5, 0, -3].map((n) => pct(n, true))).toEqual(['+5,0%', '0,0%', '-3,0%']);
});

test('only what leaves the company is taken off, and a figure that is missing is none', () => {
  const none = { gross_sales: null, returns_total: '0', vat_total: 5, net_revenue: null, cogs: -2, gross_profit: 1 };
  const rest = { salary_payments: '12.50', cash_in: null, cash_out: null, net_profit: -0.01, sales_count: 0 };
  const shown = (withVat: boolean) =>
    breakdownOf({ ...none, ...rest } as DailyPnl, withVat).map(({ key, text, tone }) => `${key} ${text} ${tone ?? ''}`);
  expect(shown(true)).toEqual([
    'gross_sales 0,00 ₼ ',
    'returns 0,00 ₼ ',
    'vat −5,00 ₼ out',
    'net_revenue — ',
    'cogs -2,00 ₼ ',
    'gross_profit 1,00 ₼ ',
    'salaries −12,50 ₼ out',
    'cash_in 0,00 ₼ ',
    'cash_out 0,00 ₼ ',
    'net_profit -0,01 ₼ out',
  ]);
  expect(shown(false).slice(0, 3)).toEqual(['gross_sales_no_vat 0,00 ₼ ', 'returns 0,00 ₼ ', 'net_revenue — ']);
});

import { i18n, initI18n } from '@/i18n/i18n';
import { bucketText } from './aging';
import { idleDays, monthDays, shareSold } from './consignmentTables';
import { layerLetter, layerSourceOf, sourceOf } from './costing';
import { type Preset, presetDays } from './days';
import { breakdownOf } from './profit/breakdown';
import { reportPath } from './query';
import { daysText, pct, qty } from './report/format';
import type { DailyPnl } from './sales';
import { varianceTone } from './shifts';
import { averageSalary, type HrSummary } from './staff';
import { referenceOf, restTone } from './stock';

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

test('what is short, over or exact, and what runs out, has its colour', () => {
  expect([-0.02, -0.01, 0.01, 0.02].map(varianceTone)).toEqual(['out', 'in', 'in', 'warn']);
  expect([6.9, '7', 13.9, 14, null].map(restTone)).toEqual(['out', 'warn', 'warn', 'in', null]);
  expect([6.9, '7', null].map((days) => daysText(i18n.t, days))).toEqual(['6,9 gün', '7 gün', '—']);
});

test('an average salary needs employees, and the right to see salaries', () => {
  const average = (monthly_commitment: string | null, active_employees: number) =>
    averageSalary({ monthly_commitment, active_employees } as HrSummary['totals']);
  expect([average('1000.00', 3), average('0', 0), average(null, 3)]).toEqual([333.33, 0, null]);
});

test.each([
  [57, 200, '29%'], // 28.5
  [0.57, 2, '29%'],
  [30, 150, '20%'],
  [5, 0, '—'],
])('%s sold of %s', (sold, there, share) => {
  expect(shareSold(sold, there)).toBe(share);
});

test('a month that runs ends today, and goods are idle for a day to a year', () => {
  const ends = ['2028-02', '2028-04', '2028-03'].map((month) => monthDays(month, '2028-04-05').date_to);
  expect(ends).toEqual(['2028-02-29', '2028-04-05', '2028-03-31']);
  expect(['', '0', '45', '400'].map(idleDays)).toEqual([30, 30, 45, 365]);
});

test('the first days of a debt are counted from when it is due, or from the invoice', () => {
  expect([bucketText('d0_30', 'due'), bucketText('d0_30', 'invoice'), bucketText('d90', 'due')]).toEqual([
    '1-30',
    '0-30',
    '90+',
  ]);
});

test('a movement of stock is known by its document, else by its note, else by who did it', () => {
  const of = (more: object) => referenceOf({ user_phone: '050', ...more } as Parameters<typeof referenceOf>[0]);
  expect([of({ ref_doc_no: 'A-1', counterparty: 'Ulduz', note: 'x' }), of({ note: 'x' }), of({ note: null })]).toEqual([
    'A-1 · Ulduz',
    'x',
    '050',
  ]);
});

test('layers are lettered as the columns of a spreadsheet', () => {
  expect([1, 26, 27, 52, 53, 702, 703, 0, -1].map(layerLetter)).toEqual([
    ...['A', 'Z', 'AA', 'AZ', 'BA', 'ZZ', 'AAA'],
    ...['', ''],
  ]);
});

test.each([
  ['sale_return', 'sale'],
  ['extra_cost', 'sale'],
  ['receipt', 'purchase_order'],
  ['transfer_in', ''],
])('a movement for "%s" comes from: %s', (reason, kind) => {
  expect(sourceOf({ reason, ref_id: 'x' })[0]).toBe(kind);
  expect(sourceOf({ reason, ref_id: null })[0]).toBe('');
});
test('a layer leads to its purchase, or to the sale that the goods came back from', () => {
  const of = (layer: object) => layerSourceOf(layer as Parameters<typeof layerSourceOf>[0]);
  expect(of({ kind: 'other', source_reason: 'receipt', source_ref_id: 'p' })).toEqual(['purchase_order', 'p']);
  expect(of({ kind: 'return', source_ref_id: 'r', return_sale_id: 's' })).toEqual(['sale', 's']);
  expect(of({ kind: 'receipt', source_ref_id: null })[0]).toBe('');
});

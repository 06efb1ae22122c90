import { initI18n } from '@/i18n/i18n';
import type { PmDetail, PmRow, PmSaleLine, PmSettings } from '../productMargin';
import { buyersOf, documentsOf, monthText, ranked } from './rules';
import { settingsForm, settingsOf, targetOf, typedNumber } from './settingsForm';

beforeAll(() => initI18n());

test('the highest figure comes first, none at all last, and what is not sold is left out', () => {
  const rows = [
    ['level', '9.00'],
    ['none', null],
    ['idle', '50.00'],
    ['loss', -3],
    ['ten', 10],
    ['too', 9],
  ].map(([name, margin]) => ({ name, margin, dead: name === 'idle' })) as unknown as PmRow[];
  expect(ranked(rows, 'margin').map((row) => row.name)).toEqual(['ten', 'level', 'too', 'loss', 'none']);
});

test('a sale and its return stay apart when their lines are summed up', () => {
  const line = (kind: string, doc_id: string, qty: number, sales: string, base_qty?: number) =>
    ({ kind, doc_id, doc_no: `${kind} ${doc_id}`, qty, sales, base_qty, margin: null }) as unknown as PmSaleLine;
  const lines = [line('sale', '1', 2, '0.10', 24), line('return', '1', -1, '-0.10'), line('sale', '1', 3, '0.20')];
  expect(documentsOf(lines).map(({ doc_no, qty, sales, margin }) => [doc_no, qty, sales, margin])).toEqual([
    ['sale 1', 27, 0.3, 0],
    ['return 1', -1, -0.1, 0],
  ]);
});

test.each([
  [8, false],
  [9, { count: 1, sales: 1.1, qty: 2 }],
])('of %i buyers eight have a row of their own', (n, others) => {
  const buyers = buyersOf(Array(n).fill({ sales: '1.10', qty: 2 }) as PmDetail['customers']);
  expect([buyers.shown.length, buyers.others]).toEqual([8, others]);
});

test('months have their names, and what is no month stands as it is', () => {
  expect(['2026-06-01', '2026-13', 'next'].map((month) => monthText(month, 'az'))).toEqual(['İyun', '2026-13', 'next']);
});

describe('the settings', () => {
  const there = {
    abc_a: '80.0',
    abc_b: 15,
    lead_days: 7,
    safety_days: 5,
    drop_pct: 40,
    dead_days: 60,
    category_targets: { milk: 35, gone: '12.50' },
    of_the_server: true,
  } as PmSettings;
  const typed = (text: string) => [...text].reduce((shown, key) => typedNumber(shown + key), '0');

  test.each([
    ['12,5', '12,5', 12.5],
    ['12,05', '12,05', 12.05],
    ['1.2.5', '1.25', 1.25],
    ['30', '30', 30],
    ['x', '0', 0],
  ])('%s, typed into a field, shows as %s', (keys, shown, saved) => {
    expect(typed(keys)).toBe(shown);
    expect(settingsOf(there, { ...settingsForm(there), drop_pct: typed(keys) }).drop_pct).toBe(saved);
  });
  test('an emptied field is 0, and an emptied target none; the rest goes back as it came', () => {
    expect(typedNumber('')).toBe('0');
    const form = { ...settingsForm(there), dead_days: '0', [targetOf('milk')]: '', [targetOf('bread')]: '0' };
    expect(settingsOf(there, form)).toEqual({ ...there, dead_days: 0, category_targets: { gone: '12.50', bread: 0 } });
  });
  test('what the server leaves out is empty and stays out', () => {
    const few = { abc_a: '80.0', lead_days: null } as unknown as PmSettings;
    expect(settingsForm(few)).toMatchObject({ abc_a: '80', abc_b: '', lead_days: '' });
    expect(settingsOf(few, settingsForm(few))).toEqual({ ...few, category_targets: {} });
  });
});

import { initI18n } from '@/i18n/i18n';
import type { Shift } from '../shifts';
import { shiftFigures } from './figures';

beforeAll(() => initI18n());

const shift = (fields: Partial<Shift>) =>
  ({ status: 'closed', opening_float: '100.00', cash_tenders_total: '50.00', ...fields }) as Shift;
const shown = (fields: Partial<Shift>) => {
  const { sales, cash, allocation } = shiftFigures(shift(fields));
  return Object.fromEntries([...sales, ...cash, ...allocation].map(({ key, value }) => [key, value]));
};

test('a shift without anything special shows only what every shift has', () => {
  expect(
    shown({ status: 'open', current_expected_cash: '150.00', expected_cash: '1.00', returns_total: '0.00' }),
  ).toEqual({
    sales_count: '0',
    cash_sales: '50,00 ₼',
    card_sales: '—',
    opening_float: '100,00 ₼',
    expected_cash: '150,00 ₼',
  });
});

test.each<[string, Partial<Shift>, object]>([
  [
    'money that went out has a minus',
    { returns_total: 40, adjustments_out_total: '5' },
    { returns: '−40,00 ₼', cash_out: '−5,00 ₼' },
  ],
  ['too little cash', { variance: '-12.50' }, { variance: '-12,50 ₼' }],
  ['too much cash', { variance: 3 }, { variance: '+3,00 ₼' }],
  ['an old closing without its expected cash', { current_expected_cash: 70 }, { expected_cash: '70,00 ₼' }],
  ['a closing without an allocation', { closing_counted: '80.00' }, { counted_cash: '80,00 ₼', keep: '80,00 ₼' }],
  [
    'a closing with one',
    { closing_counted: '80.00', closing_keep: '0.00', closing_to_safe: '80.00' },
    { keep: '0,00 ₼', to_safe: '80,00 ₼' },
  ],
])('%s', (_, fields, rows) => {
  expect(shown(fields)).toMatchObject(rows);
});

import { i18n, initI18n } from '@/i18n/i18n';
import { badPct, blankLine, cleanLines, dealPreview, linesInvalid } from './dealLines';
import type { DealLine } from './records';

beforeAll(() => initI18n());
const line = (change: Partial<DealLine>): DealLine => ({ ...blankLine(), name: 'Soyuducu', ...change });

test('the discount of the deal also counts for what is paid once, and longer periods by the month', () => {
  const lines = [
    line({ cycle: 'month', qty: '5', unit_price: '20', discount_pct: '10' }),
    line({ cycle: 'year', unit_price: '600' }),
    line({ cycle: 'once', unit_price: '1000,00' }),
    line({ cycle: 'quarter', qty: '12,', unit_price: 'x' }), // still being typed
  ];
  const { amt, ...sums } = dealPreview(lines, '5');
  expect(lines.map(amt)).toEqual([85.5, 570, 950, 0]);
  expect(sums).toEqual({ mrr: 133, once: 950, fy: 2546 });
});

test.each<[Partial<DealLine>, boolean]>([
  [{ qty: '1,5', unit_price: '0', discount_pct: '100' }, true],
  [{ name: ' ' }, false],
  ...['.5', '5.', '1.5.0', '-1', '1e2', '1 000', '0', ''].map((qty): [Partial<DealLine>, boolean] => [{ qty }, false]),
  [{ unit_price: '12.000' }, false], // twelve, or twelve thousand
  [{ discount_pct: '100.01' }, false],
  [{ discount_pct: '' }, false],
])('a line with %j can be saved: %s', (change, fits) => {
  expect(linesInvalid([line({}), line(change)])).toBe(!fits);
});

test('no discount of a deal is none, and lines go out with points and without blanks', async () => {
  expect(['', ' 12,5 ', '101', '1.'].map(badPct)).toEqual([false, false, true, true]);
  const [sent] = cleanLines([line({ name: ' Rəf ', qty: '1,5', unit: ' ', unit_price: '2,50' })]);
  expect(sent).toMatchObject({ name: 'Rəf', qty: '1.5', unit: null, unit_price: '2.50', discount_pct: '0' });
  await i18n.changeLanguage('en');
  expect(linesInvalid([line({ unit_price: '1,234' })])).toBe(true);
});

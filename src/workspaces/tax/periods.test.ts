import { initI18n } from '@/i18n/i18n';
import { coercePeriod, defaultPeriod, periodLabel, shiftQuarter } from './periods';

beforeAll(initI18n);

test.each([
  ['2024-Q1', -1, '2023-Q4'],
  ['2024-Q4', 1, '2025-Q1'],
  ['2025-Q2', -6, '2023-Q4'],
])('%s moved by %i is %s', (period, by, expected) => expect(shiftQuarter(period, by)).toBe(expected));

test.each([
  ['quarterly', '2025-02-15', '2024-Q4'],
  ['quarterly', '2025-04-01', '2025-Q1'],
  ['quarterly', '2025-12-31', '2025-Q3'],
  ['monthly', '2025-01-31', '2024-12'],
  ['weekly', '2025-03-01', '2025-02'],
  ['annual', '2025-06-01', '2024'],
])('the last %s period on %s is %s', (frequency, today, expected) =>
  expect(defaultPeriod(frequency, today)).toBe(expected),
);

test.each([
  ['2025-03', 'quarterly', '2026-Q1'],
  ['2025-Q2', 'quarterly', '2025-Q2'],
  ['2025-Q2', 'annual', '2025'],
  ['2025', 'monthly', '2026-04'],
  ['2025-13', 'monthly', '2026-04'],
])('%s for a %s report is %s', (period, frequency, expected) =>
  expect(coercePeriod(period, frequency, '2026-05-10')).toBe(expected),
);

test('a period is written as people say it', () => {
  expect(['2025', '2025-Q3', '2025-03', '2025-13-01'].map(periodLabel)).toEqual([
    '2025',
    'III rüb 2025',
    'Mart 2025',
    '2025-13-01',
  ]);
});

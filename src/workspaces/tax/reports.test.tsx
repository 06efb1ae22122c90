import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, press, pressButton, startAs } from 'demo/user';
import Declarations from '@/app/(app)/manage/finance/tax/declarations';
import Profit from '@/app/(app)/manage/finance/tax/profit';
import { initI18n } from '@/i18n/i18n';
import { thresholdOf } from './profit';

beforeAll(() => initI18n());
let company: Company;
beforeEach(async () => {
  company = await startAs('accountant');
});
const open = appOf({ declarations: Declarations, profit: Profit });

test('the excise keeps its month when the year changes, and never shows another month’s', async () => {
  open('/declarations?year=2025&period=2025-03');
  expect(await screen.findByText('Aksiz · Mart 2025')).toBeTruthy();
  await pressButton('Əvvəlki', 0);
  expect(await screen.findByText('Aksiz · Mart 2025')).toBeTruthy();
  expect(screen.getByText('2024')).toBeTruthy();

  company.faults.next({ kind: 'status', match: 'GET /tax/declarations', message: 'Server cavab vermir' });
  await pressButton('Növbəti ay');
  expect(await screen.findByText('Server cavab vermir')).toBeTruthy();
  expect(screen.getByText('Aksiz · Aprel 2025')).toBeTruthy();
  expect(screen.queryByText('Dərəcə yoxdur')).toBeNull();
  await press('Yenidən cəhd et');
  expect(await screen.findByText('Dərəcə yoxdur')).toBeTruthy();
});

test('the profit tax of a quarter has no lock; a step goes to the same quarter of another year', async () => {
  open('/profit?period=2025-Q3');
  await screen.findByText('Vergi tutulan mənfəət');
  expect(screen.queryByText('Dövrü kilidlə')).toBeNull();
  await pressButton('Əvvəlki');
  expect(screen.getByRole('radio', { name: '2024' })).not.toBeChecked();
  expect(screen.getByRole('radio', { name: 'III rüb' })).toBeChecked();
});

test('of a month the profit tax shows the whole year', async () => {
  open('/profit?period=2025-05');
  await waitFor(() => expect(screen.getByRole('radio', { name: '2025' })).toBeChecked());
  expect(await screen.findByText('Dövrü kilidlə')).toBeTruthy();
});

test.each([
  [null, false, 0, 'green', null],
  ['99.5', true, 99.5, 'orange', 'tax.near_threshold'],
  ['100.00', false, 100, 'red', 'tax.over_threshold'],
  [130, true, 130, 'red', 'tax.over_threshold'],
])('at %s per cent of the threshold (near: %s)', (threshold_pct, near_threshold, percent, tone, note) =>
  expect(thresholdOf({ threshold_pct, near_threshold })).toEqual({ percent, tone, note }),
);

import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, press, startAs } from 'demo/user';
import AgingScreen from '@/app/(app)/manage/finance/aging';
import CashBook from '@/app/(app)/manage/finance/cash-book';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('accountant');
});
const open = appOf({ 'manage/finance/cash-book': CashBook, 'manage/finance/aging': AgingScreen }, '/manage/finance/');

test('the figures of one place never stand under the name of another', async () => {
  const safe = company.tables.moneyNodes.find((node) => node.kind === 'safe')!;
  open('cash-book');
  await screen.findByText('Son qalıq');
  company.faults.next({ kind: 'status', match: 'GET /finance/cash-book', times: 9 });
  await press(/^Nərimanov kassası · /);
  await press(`${safe.name} · Seyf`);
  await screen.findByText('Yenidən cəhd et');
  expect(screen.queryByText('Son qalıq')).toBeNull();
  company.faults.clear();
  await press('Yenidən cəhd et');
  await screen.findByText('Son qalıq');
  await screen.findByText(/^Limit/);
});

test('what customers owe never stands under suppliers', async () => {
  open('aging');
  const [debtor] = await screen.findAllByText(/Market$/);
  expect(debtor).toBeTruthy();
  company.faults.next({ kind: 'status', match: 'GET /finance/aging', times: 9 });
  await press('Təchizatçılar');
  await screen.findByText('Yenidən cəhd et');
  await waitFor(() => expect(screen.queryByText(/Market$/)).toBeNull());
});

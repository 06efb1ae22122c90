import { screen, waitFor } from '@testing-library/react-native';
import { appOf, press, startAs } from 'demo/user';
import Dashboard from '@/app/(app)/manage/finance/accounting/dashboard';
import TrialBalance from '@/app/(app)/manage/finance/accounting/trial-balance';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

const open = appOf(
  { 'manage/finance/accounting/dashboard': Dashboard, 'manage/finance/accounting/trial-balance': TrialBalance },
  '/manage/finance/accounting/',
);

test('the month shows what needs attention, and missing taxes are not called none', async () => {
  const company = await startAs('accountant');
  company.faults.next({ kind: 'status', match: 'GET /tax/calendar', status: 500 });
  open('dashboard');
  expect(await screen.findByText('Diqqət tələb edir · 3')).toBeTruthy();
  expect(screen.getByText('Təsdiq gözləyən sənədlər: 2')).toBeTruthy(); // an entry and a bank account
  expect(screen.getAllByText('Aç')).toHaveLength(2); // the third task is for the web front end
  expect(screen.getByText('Vergi müddətləri')).toBeTruthy();
  expect(screen.queryByText('Yaxın müddət yoxdur')).toBeNull();
  await press('Yenidən cəhd et');
  await waitFor(() => expect(screen.queryByText('Yenidən cəhd et')).toBeNull());
});

test('the values of an account stay open when the period changes', async () => {
  await startAs('accountant');
  open('trial-balance');
  await press('Alıcıların borcları');
  const [debtor] = await screen.findAllByText(/ Market$/);
  expect(debtor).toBeTruthy();
  await press('Keçən ay');
  await waitFor(() => expect(screen.queryByText('Alıcıların borcları')).toBeTruthy());
  expect(await screen.findAllByText(/ Market$/)).toBeTruthy();
});

import { screen } from '@testing-library/react-native';
import { appOf, startAs } from 'demo/user';
import Dashboard from '@/app/(app)/manage/finance/accounting/dashboard';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

const open = appOf({ 'manage/finance/accounting/dashboard': Dashboard }, '/manage/finance/accounting/');

test('the month shows what needs attention, and missing taxes are not called none', async () => {
  const company = await startAs('accountant');
  company.faults.next({ kind: 'status', match: 'GET /tax/calendar', status: 500 });
  open('dashboard');
  expect(await screen.findByText('Diqqət tələb edir · 3')).toBeTruthy();
  expect(screen.getByText('Təsdiq gözləyən sənədlər: 3')).toBeTruthy();
  expect(screen.getAllByText('Aç')).toHaveLength(2); // the third task is for the web front end
  expect(screen.getByText('Vergi müddətləri')).toBeTruthy();
  expect(screen.queryByText('Yaxın müddət yoxdur')).toBeNull();
});

import { screen, waitFor } from '@testing-library/react-native';
import { appOf, press, startAs } from 'demo/user';
import EntryScreen from '@/app/(app)/manage/finance/accounting/journal/[id]';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';

beforeAll(() => initI18n());

test('an entry that a colleague has rejected meanwhile is not called approved', async () => {
  phone.alerts = [];
  const company = await startAs('accountant');
  const entry = company.tables.journal.find((one) => one.status === 'pending_approval')!;
  appOf({ 'manage/finance/accounting/journal/[id]': EntryScreen }, '/manage/finance/accounting/journal/')(entry.id);
  await screen.findByText('Təsdiqlə');
  entry.status = 'draft';
  company.faults.next({ kind: 'drop', match: `POST /accounting/journal/${entry.id}/approve` });
  await press('Təsdiqlə');
  await waitFor(() => expect(screen.getByRole('alert')).toBeTruthy());
  expect(phone.alerts).toEqual([]);
});

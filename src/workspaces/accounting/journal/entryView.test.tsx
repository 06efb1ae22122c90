import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { losesAnswer } from 'demo/testing';
import { appOf, press, startAs } from 'demo/user';
import EntryScreen from '@/app/(app)/manage/finance/accounting/journal/[id]';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});
const open = appOf({ 'manage/finance/accounting/journal/[id]': EntryScreen }, '/manage/finance/accounting/journal/');
const inState = (status: string) =>
  company.tables.journal.find((one) => one.status === status && one.ref_type === 'manual')!;

test('an entry that a colleague has rejected meanwhile is not called approved', async () => {
  const entry = inState('pending_approval');
  open(entry.id);
  await screen.findByText('Təsdiqlə');
  entry.status = 'draft';
  company.faults.next({ kind: 'drop', match: `POST /accounting/journal/${entry.id}/approve` });
  await press('Təsdiqlə');
  await waitFor(() => expect(screen.getByRole('alert')).toBeTruthy());
  expect(phone.alerts).toEqual([]);
});

test('why an entry was neither taken back nor reversed is told, also over its sheet', async () => {
  const entry = inState('posted');
  open(entry.id);
  await press('Keçirməni geri al');
  company.faults.next({
    kind: 'status',
    match: `POST /accounting/journal/${entry.id}/unpost`,
    status: 409,
    message: 'Olmaz',
  });
  await act(async () => pressAlert('Keçirməni geri al'));
  await screen.findByText('Olmaz');
  await press('Storno et');
  losesAnswer(company, '/reverse', 'GET /accounting/journal', 'POST /accounting/journal');
  await press('Storno et');
  expect(await screen.findAllByText(/^Cavab gəlmədi/)).toHaveLength(2);
});

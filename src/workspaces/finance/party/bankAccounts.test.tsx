import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { appOf, press, startAs, type } from 'demo/user';
import { router } from 'expo-router';
import CounterpartyCard from '@/app/(app)/manage/finance/counterparties/[type]/[id]';
import BankAccountScreen from '@/app/(app)/manage/finance/counterparties/bank-account';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
let account: Row;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
  account = company.tables.partyAccounts.find((one) => one.status === 'pending')!;
  appOf({ 'manage/finance/counterparties/[type]/[id]': CounterpartyCard })(
    `/manage/finance/counterparties/${account.party_type}/${account.party_id}`,
  );
});

const approve = async () => {
  await press('Təsdiqlə');
  expect(phone.alerts.at(-1)?.message).toBe(account.iban);
  await act(async () => pressAlert('Təsdiqlə'));
};

test('a bank account is approved though the answer is lost', async () => {
  await screen.findByText('Təsdiq gözləyir');
  company.faults.next({ kind: 'drop', match: 'POST /finance/bank-accounts' });
  await approve();
  expect(account.status).toBe('active');
  expect(await screen.findAllByText('Aktiv')).toHaveLength(2);
  expect(screen.queryByText('Təsdiq gözləyir')).toBeNull();
});

test('one that a colleague has rejected meanwhile shows so, and can no longer be approved', async () => {
  await screen.findByText('Təsdiq gözləyir');
  account.status = 'rejected';
  await approve();
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe('Bu statusda mümkün deyil'));
  expect(await screen.findAllByText('Rədd edilib')).toHaveLength(2);
  expect(screen.queryByText('Təsdiqlə')).toBeNull();
  expect(account.status).toBe('rejected');
});

test('an account typed for one party is not saved for the next, whose link opens meanwhile', async () => {
  screen.unmount();
  const [first, next] = company.tables.suppliers.map(({ id }) => `type=supplier&id=${id}`);
  appOf({ 'bank-account': BankAccountScreen })(`/bank-account?${first}`);
  await type('IBAN', 'AZ21NABZ00000000137010001944');
  await act(async () => router.navigate(`/bank-account?${next}` as never));
  expect(screen.getByLabelText('IBAN').props.value).toBe('');
});

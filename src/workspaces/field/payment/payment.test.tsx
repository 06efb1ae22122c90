/*
 * Renders the payment page and the pay page against a test company and checks what they show when
 * data changes, or an answer is lost, between opening a dialog and confirming it. `open` starts a
 * new company, signs somebody in and shows one row of its payments table. The tests then write to
 * that same row to play a colleague or an agent, so order matters: open the dialog, change the row
 * or arm the fault, then confirm.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { pressButton } from 'demo/user';
import { router } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import Pay from '@/app/(app)/field/pay';
import PaymentDetail from '@/app/(app)/field/payment';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
const open = async (person: string, find: (row: Row) => boolean) => {
  company = startCompany();
  await signInAs(company, person);
  await settleScope();
  // `find` hands out the table's own object, not a copy, so a later write to `row.status` changes
  // the company's data. If nothing matches, reading `row.id` below throws.
  const row = company.tables.payments.find(find) as Row;
  renderRouter({ 'field/payment': PaymentDetail }, { initialUrl: `/field/payment?id=${row.id}&kind=${row.kind}` });
  return row;
};
const waits = (row: Row) => row.kind === 'request' && row.status === 'pending';
const moves = () => company.tables.moneyMoves.filter(({ kind }) => kind === 'payment').length;

test('a payment whose approval is not answered is booked once', async () => {
  const row = await open('owner', waits);
  // The starting data may already hold payments, so only the difference counts: a lost booking
  // would leave `before`, a double one `before + 2`.
  const before = moves();
  await pressButton('Təsdiqlə');
  company.faults.next({ kind: 'drop', match: `POST /field-payments/${row.id}/approve` });
  await act(async () => pressAlert('Təsdiqlə'));
  await screen.findByText('Təsdiqlənib');
  expect(moves()).toBe(before + 1);
  expect(screen.queryByRole('button', { name: 'Təsdiqlə' })).toBeNull();
});

test('a payment that its agent has cancelled meanwhile is not called approved', async () => {
  const row = await open('owner', waits);
  await pressButton('Təsdiqlə');
  // The page still holds the pending row at this point, so the confirmation rests on outdated
  // knowledge.
  row.status = 'cancelled';
  await act(async () => pressAlert('Təsdiqlə'));
  await screen.findByText('Ləğv edilib');
  await waitFor(() => expect(screen.getByRole('alert')).toBeTruthy());
});

test('a payment that its agent has corrected meanwhile is not approved unseen', async () => {
  const row = await open('owner', waits);
  await pressButton('Təsdiqlə');
  // The status stays pending, so the new amount is all that can stop this approval.
  row.amount = '641.00';
  await act(async () => pressAlert('Təsdiqlə'));
  await screen.findByText(/dəyişib/);
  screen.getByText('641,00 ₼');
  expect(row.status).toBe('pending');
});

test('a payment that a colleague has approved meanwhile can no longer be rejected', async () => {
  const row = await open('owner', waits);
  await pressButton('Rədd et');
  fireEvent.changeText(await screen.findByPlaceholderText('Niyə rədd edirsiniz?'), 'Məbləğ səhvdir');
  // The first press only opened the reason field; the status changes before the second press sends
  // the rejection.
  row.status = 'approved';
  await pressButton('Rədd et');
  await screen.findByText('Təsdiqlənib');
  expect(row.status).toBe('approved');
  expect(screen.queryByRole('button', { name: 'Rədd et' })).toBeNull();
});

test('the wish to cancel is made once, and can be withdrawn', async () => {
  const row = await open('agent', (one) => one.day_closed === true);
  await pressButton('Ləğv istə');
  // The stored reason is expected without the outer blanks. `requestPaymentChange` recognises its
  // own wish by comparing reasons exactly.
  await act(async () => void fireEvent.changeText(await screen.findByPlaceholderText('Səbəb'), ' səhv məbləğ '));
  company.faults.next({ kind: 'drop', match: `POST /customer-payments/${row.id}/change-request` });
  await pressButton('Ləğv sorğusunu göndər');
  await pressButton('Sorğunu geri götür');
  // The array must match in length too, so a second wish would fail here. The wish is still
  // pending because the withdrawal waits for the alert.
  expect(company.tables.paymentChanges).toMatchObject([{ reason: 'səhv məbləğ', status: 'pending' }]);
  await act(async () => pressAlert('Sorğunu geri götür'));
  await waitFor(() => expect(company.tables.paymentChanges).toMatchObject([{ status: 'withdrawn' }]));
  await screen.findByText('Ləğv istə');
});

test('a reason typed for one payment is not sent for another that a notification opens in its place', async () => {
  const row = await open('owner', waits);
  await pressButton('Rədd et');
  await act(
    async () => void fireEvent.changeText(await screen.findByPlaceholderText('Niyə rədd edirsiniz?'), 'imza yoxdur'),
  );
  const next = company.tables.payments.find((one) => waits(one) && one !== row) as Row;
  await act(async () => router.navigate(`/field/payment?id=${next.id}&kind=request` as never));
  // The other customer's name must appear first; otherwise the text could be absent merely because
  // the page is still loading.
  await screen.findByText(next.customer_name);
  expect(screen.queryByDisplayValue('imza yoxdur')).toBeNull();
});

test('who may not take money learns it before he asks a customer to sign', async () => {
  company = startCompany();
  await signInAs(company, 'courier');
  renderRouter({ 'field/pay': Pay }, { initialUrl: `/field/pay?customer=${company.tables.customers[0].id}&amt=5` });
  await screen.findByText('Buna icazəniz yoxdur.');
});

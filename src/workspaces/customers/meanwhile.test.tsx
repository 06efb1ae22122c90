import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { colleagueBooks, losesAnswer } from 'demo/testing';
import { press, pressButton, startAs, told, type } from 'demo/user';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import type { ReactElement } from 'react';
import { Text } from 'react-native';
import ExpeditorCustomers from '@/app/(app)/manage/customers/assignments/[id]';
import PortalInviteScreen from '@/app/(app)/manage/customers/portal-invite';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { numberOf } from '@/ui/numbers';
import { OfficeCustomerPanel } from '@/workspaces/customerCard/office/officePanel';
import { PortalAccess } from '@/workspaces/customerCard/portalAccess';
import { allocatePayment, createOpeningDebt, takeAdvance } from './accounts';
import { fetchCustomerProfile, fetchPortalAccess } from './customers';
import { CustomerForm } from './form/customerForm';
import { OpeningAdvanceForm } from './openingAdvance/form';
import { CustomersTab } from './priceList/customersTab';
import { fetchPriceLists } from './priceLists';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  newPhone();
  company = await startAs('owner');
});

/** Opens a screen on top of another one. */
async function open(Screen: () => ReactElement | null, params: Record<string, string> = {}) {
  renderRouter({ _layout: () => <Stack />, index: () => <Text>Əvvəlki ekran</Text>, screen: Screen });
  await act(async () => router.push({ pathname: '/screen' as never, params }));
}
const answer = async (text: string) => {
  await waitFor(() => expect(phone.alerts.length).toBeGreaterThan(0));
  const { buttons } = phone.alerts.pop()!;
  await act(async () => buttons?.find((button) => button.text === text)?.onPress?.());
};
const isClosed = () => waitFor(() => expect(screen.getByText('Əvvəlki ekran')).toBeTruthy());
const CHANGED = /^Bu arada dəyişib/;

describe("a colleague's equal sum", () => {
  const advance = { amount: 77, method: 'cash', account: 'cash', note: null, doc_date: day(-1) } as const;
  test.each([
    ['advance', 'payments', '77,00', (customer_id: string) => takeAdvance({ customer_id, ...advance })],
    [
      'opening debt',
      'receivables',
      '200,00',
      (customer_id: string) => createOpeningDebt({ customer_id, amount: '200', invoice_date: null, due_date: null }),
    ],
  ] as const)('does not pass for the one sent: %s', async (_, table, sum, send) => {
    const customer = company.tables.customers[1];
    const count = company.tables[table].length;
    colleagueBooks(company, {});
    const sending = send(customer.id);
    sending.catch(() => {});
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toContain(sum));
    await answer('Xeyr');
    await expect(sending).rejects.toThrow();
    await send(customer.id);
    expect(company.tables[table]).toHaveLength(count + 2);
  });
});

test("an advance that a colleague has put on another debt isn't on the one chosen", async () => {
  const { customers, payments, receivables } = company.tables;
  const { id: customer } = customers[22];
  const payment = payments.find((one) => one.customer_id === customer && numberOf(one.available_balance) > 10)!.id;
  const [mine, other] = receivables.filter((one) => one.customer_id === customers[13].id);
  for (const debt of [mine, other])
    Object.assign(debt, { customer_id: customer, amount: '90.00', paid_amount: '0.00' });
  colleagueBooks(company, { allocations: [{ receivable_id: other.id, amount: 10 }] });
  const putting = allocatePayment({ customer, payment, allocations: [{ receivable_id: mine.id, amount: 10 }] });
  putting.catch(() => {});
  await answer('Xeyr');
  await expect(putting).rejects.toThrow();
  expect([mine.paid_amount, other.paid_amount].map(Number)).toEqual([0, 10]);
});

test('an advance that is used up meanwhile is replaced by no other one', async () => {
  const { customers, payments, receivables } = company.tables;
  const customer = customers[22];
  const profile = await fetchCustomerProfile(customer.id);
  const own = payments.filter((one) => one.customer_id === customer.id && numberOf(one.available_balance) > 0);
  const debt = receivables.find((one) => one.customer_id === customer.id && one.status !== 'paid')!;
  await open(() => <OfficeCustomerPanel profile={profile} onChanged={() => {}} />);
  await press('Avansı borclara böl');
  await type(`${debt.doc_no}: Məbləğ, ₼`, '7');
  own.at(-1)!.available_balance = '0.00';
  const paid = debt.paid_amount;
  await press('Borclara yaz');
  await screen.findByText(CHANGED);
  await waitFor(() => expect(screen.queryByText(new RegExp(own.at(-1)!.doc_no))).toBeNull());
  expect(screen.getByRole('button', { name: 'Borclara yaz' })).toBeDisabled();
  expect(screen.getByText(new RegExp(own[0].doc_no))).toBeTruthy();
  expect(debt.paid_amount).toBe(paid);
});

describe('the customer', () => {
  test('who was blocked stays so when another field is saved', async () => {
    const customer = company.tables.customers[1];
    await open(() => <CustomerForm id={customer.id} />);
    await type('E-poçt', 'yeni@bazar.az');
    Object.assign(customer, { status: 'blocked', credit_limit: '10.00', email: 'onun@bazar.az' });
    await press('Yadda saxla');
    await screen.findByText(CHANGED);
    expect(screen.getByDisplayValue('onun@bazar.az')).toBeTruthy();
    expect(customer.email).toBe('onun@bazar.az');
    await press('Mənim yazdığımı göstər');
    await press('Yadda saxla');
    await isClosed();
    expect(customer).toMatchObject({ status: 'blocked', email: 'yeni@bazar.az' });
    expect(numberOf(customer.credit_limit)).toBe(10);
  });

  test('whose phone is corrected after a lost answer is there once', async () => {
    const { customers } = company.tables;
    const count = customers.length;
    await open(() => <CustomerForm />);
    await type('Ad', 'Yeni müştəri');
    await type('Telefon', '+994 50 987 65 43');
    losesAnswer(company, '/customers', 'GET /customers/lookup');
    await press('Yadda saxla');
    await screen.findByText(/hələ bilinmir/);
    company.faults.clear();
    await type('Telefon', '+994 50 987 65 44');
    await press('Yadda saxla');
    await isClosed();
    expect(customers).toHaveLength(count + 1);
    expect(customers.find((one) => one.name === 'Yeni müştəri')?.phone).toBe('+994 50 987 65 44');
  });
});

describe('the portal', () => {
  const People = ({ id, users }: { id: string; users: Awaited<ReturnType<typeof fetchPortalAccess>> }) => (
    <PortalAccess customerId={id} users={users} mayEdit reload={() => {}} onInvite={() => {}} />
  );
  const begin = async () => {
    const [user] = company.tables.portalUsers;
    const [{ id }] = company.tables.customers;
    const users = await fetchPortalAccess(id);
    await open(() => <People id={id} users={users} />);
    await press(user.name);
    return user;
  };

  test('lets nobody in again whom a colleague has just shut out', async () => {
    const user = await begin();
    user.is_active = false;
    await answer('Şifrəni sıfırla');
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(CHANGED));
    expect(user.is_active).toBe(false);
  });

  test('says that the old password may be gone when no answer comes', async () => {
    await begin();
    company.faults.next({ kind: 'drop', match: 'POST /customers/' });
    await answer('Şifrəni sıfırla');
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/Köhnə şifrə/));
  });

  test('tells with which role somebody was invited before it was corrected', async () => {
    const { id } = company.tables.customers[3];
    await open(PortalInviteScreen, { customer: id });
    await type('Telefon', '+994 50 123 45 67');
    losesAnswer(company, `/customers/${id}/portal-users`, `GET /customers/${id}/portal-users`);
    await press('Dəvət et');
    await screen.findByText(/hələ bilinmir/);
    company.faults.clear();
    await press('İzləyici');
    await press('Dəvət et');
    await screen.findByText(/\+994 50 123 45 67 · Administrator/);
  });
});

describe('a customer whom a colleague has given away meanwhile', () => {
  test('stays with his new agent', async () => {
    const agent = company.people.find((one) => one.key === 'agent')!;
    const [row] = company.tables.customers.filter((one) => one.expeditor_id === agent.id);
    await open(ExpeditorCustomers, { id: agent.id, name: 'Rəşad' });
    await type('Müştəri axtar', row.name);
    await pressButton('Ekspeditordan ayır');
    row.expeditor_id = 'another';
    await answer('Ekspeditordan ayır');
    await told(row.name);
    expect(row.expeditor_id).toBe('another');
  });

  test('keeps his new price list', async () => {
    const lists = await fetchPriceLists();
    const [row] = company.tables.customers.filter((one) => one.price_list_id === lists[0].id);
    await open(() => <CustomersTab listId={lists[0].id} lists={lists} editable reloadLists={() => {}} />);
    await screen.findByText(row.name);
    await press('Çıxar', 0);
    row.price_list_id = lists[1].id;
    await answer('Çıxar');
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(CHANGED));
    expect(row.price_list_id).toBe(lists[1].id);
  });
});

describe('an opening advance that has changed meanwhile', () => {
  test('is posted only with the figures that were seen', async () => {
    const doc = company.tables.openingAdvances.find((one) => one.status === 'draft')!;
    await open(() => <OpeningAdvanceForm id={doc.id} />);
    await type('Qeyd', 'yoxlanıb');
    doc.amount = '100.00';
    await press('Saxla və keçir');
    await screen.findByText(CHANGED);
    expect(doc.status).toBe('draft');
    expect(screen.getByLabelText('Məbləğ, ₼').props.value).toBe('100');
    await press('Saxla və keçir');
    await screen.findByText('Avans keçirildi.');
    expect(doc).toMatchObject({ amount: '100.00', note: 'yoxlanıb', status: 'posted' });
  });

  test('is not reversed before the part shows that was used', async () => {
    const doc = company.tables.openingAdvances.find((one) => one.status === 'posted')!;
    await open(() => <OpeningAdvanceForm id={doc.id} />);
    await press('Avansı ləğv et');
    const payment = company.tables.payments.find((one) => one.doc_no === doc.payment_doc_no)!;
    payment.available_balance = String(numberOf(payment.available_balance) - 1);
    fireEvent.changeText(screen.getByPlaceholderText('Nəyə görə ləğv edilir'), 'Səhv');
    await press('Avansı ləğv et');
    await screen.findByText(CHANGED);
    expect(doc.status).toBe('posted');
  });

  test('is one document when it is corrected after a lost answer', async () => {
    const { customers, openingAdvances } = company.tables;
    const count = openingAdvances.length;
    await open(() => <OpeningAdvanceForm />, { customer: customers[13].id });
    await screen.findByText(/İndiki balans/);
    await type('Məbləğ, ₼', '500');
    losesAnswer(company, 'post=false', 'GET /customers/opening-advances', 'POST /customers/opening-advances');
    await press('Qaralama');
    await screen.findByText(/hələ bilinmir/);
    company.faults.clear();
    await type('Məbləğ, ₼', '50');
    await press('Saxla və keçir');
    await waitFor(() => expect(openingAdvances[0]).toMatchObject({ status: 'posted', amount: '50.00' }));
    expect(openingAdvances).toHaveLength(count + 1);
  });
});

import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { colleagueBooks, signInAs, startCompany } from 'demo/testing';
import { press } from 'demo/user';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import type { ReactElement } from 'react';
import { Text } from 'react-native';
import ExpeditorCustomers from '@/app/(app)/manage/customers/assignments/[id]';
import CustomersImport from '@/app/(app)/manage/customers/import';
import PortalInviteScreen from '@/app/(app)/manage/customers/portal-invite';
import CustomerRequests from '@/app/(app)/manage/customers/requests';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { finder } from './assignments';
import { fetchCustomerProfile } from './customers';
import { CustomerForm } from './form/customerForm';
import { createPriceList, fetchPriceLists } from './priceLists';
import { approveCustomerRequest } from './requests';

beforeAll(() => initI18n());

let company: ReturnType<typeof startCompany>;
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'owner');
});

/** Opens a screen on top of another one, to which it can go back. */
async function open(Screen: () => ReactElement, params: Record<string, string> = {}) {
  renderRouter({ _layout: () => <Stack />, index: () => <Text>Əvvəlki ekran</Text>, screen: Screen });
  await act(async () => router.push({ pathname: '/screen' as never, params }));
}
const alerted = async () => {
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  return phone.alerts.pop()!;
};
const answer = async (text: string) => {
  const { buttons } = await alerted();
  await act(async () => buttons?.find((button) => button.text === text)?.onPress?.());
};
const isClosed = () => waitFor(() => expect(screen.getByText('Əvvəlki ekran')).toBeTruthy());

describe('the form', () => {
  test('nothing can be saved over a customer who could not be loaded', async () => {
    const [customer] = company.tables.customers;
    await fetchCustomerProfile(customer.id); // the copy that the phone keeps of it is no basis for a change
    company.faults.next({ kind: 'dead', match: `GET /customers/${customer.id}` });
    await open(() => <CustomerForm id={customer.id} />);
    await screen.findByText('Yenidən cəhd et');
    expect(screen.queryByText('Yadda saxla')).toBeNull();
    await press('Yenidən cəhd et');
    fireEvent.changeText(await screen.findByDisplayValue(customer.name), 'Yeni ad');
    await press('Yadda saxla');
    await isClosed();
    expect(customer.name).toBe('Yeni ad');
  });

  test('a new customer whose answer is lost is there once', async () => {
    const { customers } = company.tables;
    const count = customers.length;
    await open(() => <CustomerForm />);
    fireEvent.changeText(await screen.findByLabelText('Ad'), 'Yeni müştəri');
    fireEvent.changeText(screen.getByLabelText('Telefon'), '+994 50 987 65 43');
    company.faults.next({ kind: 'drop', match: 'POST /customers' });
    await press('Yadda saxla');
    await isClosed();
    expect(customers).toHaveLength(count + 1);
  });

  test('a refused customer stays as typed', async () => {
    const [{ phone: taken }] = company.tables.customers;
    await open(() => <CustomerForm />);
    await press('Yadda saxla');
    await screen.findByText('Müştərinin adını yazın.');
    fireEvent.changeText(screen.getByLabelText('Ad'), 'Bahar');
    fireEvent.changeText(screen.getByLabelText('Telefon'), taken);
    await press('Yadda saxla');
    await screen.findByText(/^Bu nömrə/);
    expect(screen.getByDisplayValue('Bahar')).toBeTruthy();
  });
});

describe('the import', () => {
  const upload = async (lines: string[]) => {
    phone.files['file:///m.csv'] = lines.join('\n');
    phone.picked = { uri: 'file:///m.csv', name: 'm.csv', mimeType: 'text/csv' };
    await press(/^(Fayl seç|Başqa fayl seç)$/);
    await press('Yüklə');
  };
  test('of a file with wrong rows nothing is taken, and each of them is named', async () => {
    const before = company.tables.customers.length;
    await open(CustomersImport);
    await upload(['name,phone,credit_limit', 'Bahar,+994501112233,', ',+994501112244,çox', 'Sahil,12,']);
    await screen.findByText('Bəzi sətirlər səhvdir. Heç nə yüklənmədi.');
    expect(screen.getByText(/^Sətir 3 · name: .* Sətir 3 · credit_limit: .* Sətir 4 · phone: /)).toBeTruthy();
    expect(company.tables.customers).toHaveLength(before);

    await upload(['name,phone', 'Bahar,+994501112233', `Təzə ad,${company.tables.customers[0].phone}`]);
    await screen.findByText('2 sətir yükləndi: 1 yeni, 1 yenilənib');
    await press('Bağla');
    await isClosed();
  });

  test('without an answer its rows may be there, and the same file goes again only after a question', async () => {
    await open(CustomersImport);
    company.faults.next({ kind: 'drop', match: 'POST /customers/import' });
    await upload(['name,phone', 'Bahar,+994501112233']);
    await screen.findByText(/^Cavab gəlmədi/);
    await press('Yüklə');
    await answer('Ləğv et');
    expect(screen.getByText(/^Cavab gəlmədi/)).toBeTruthy();
    await press('Yüklə');
    await answer('Yüklə');
    await screen.findByText('1 sətir yükləndi: 0 yeni, 1 yenilənib');
  });
});

describe("an agent's customers", () => {
  test("another agent's customer moves only after a question", async () => {
    const { customers } = company.tables;
    const agent = company.people.find((one) => one.key === 'agent')!;
    const taken = customers.find((row) => row.expeditor_name === 'Elşən Vəliyev' && row.status === 'active')!;
    await open(ExpeditorCustomers, { id: agent.id, name: 'Rəşad' });
    const add = async () => {
      await waitFor(() => expect(screen.getByRole('button', { name: 'Müştəri əlavə et' })).toBeEnabled());
      await press('Müştəri əlavə et');
      fireEvent.changeText(screen.getByPlaceholderText('Axtar'), taken.phone);
      await press(taken.name);
    };
    await add();
    await answer('Xeyr');
    expect(taken.expeditor_id).not.toBe(agent.id);
    await add();
    company.faults.next({ kind: 'drop', match: 'POST /customer-assignments' });
    await answer('Keçir');
    await waitFor(() => expect(taken.expeditor_id).toBe(agent.id));
    await screen.findByText(taken.name);
    expect(screen.queryByText('Yadda saxlanmadı')).toBeNull();
  });

  test.each([
    ['ILKIN', 0],
    ['İLKİN', 1],
    [' ilk ', 1],
    ['12', 2],
  ])('the search for "%s" finds %i', (query, count) => {
    const row = (customer_name: string | null) => ({
      id: '',
      customer_id: '',
      customer_name,
      customer_phone: '+99412',
    });
    expect(finder([row('İlkin Market'), row(null)])(query)).toHaveLength(count);
  });
});

test('a request that somebody else has decided leaves the list', async () => {
  const [request] = company.tables.customerRequests;
  await open(CustomerRequests);
  await screen.findByText(request.name);
  request.status = 'approved';
  await act(async () => fireEvent.press(screen.getAllByText('Rədd et')[0]));
  fireEvent.changeText(screen.getByPlaceholderText('Ekspeditor səbəbi görəcək'), 'Təkrar');
  await press('Rədd et', 2); // the sheet's button
  expect((await alerted()).message).toBe('Buna artıq qərar verilib.');
  await waitFor(() => expect(screen.queryByText(request.name)).toBeNull());
});

test('an invitation shows the one-time password once and closes when it has been shared', async () => {
  await open(PortalInviteScreen, { customer: company.tables.customers[3].id });
  const field = await screen.findByDisplayValue(company.tables.customers[3].phone);
  fireEvent.changeText(field, '+994 5012');
  await press('Dəvət et');
  await screen.findByText('Telefon tələb olunur');
  fireEvent.changeText(field, '050 123 45 67');
  await press('Dəvət et');
  expect(phone.alerts[0].message).toMatch(/^\+994501234567\n\nTq-\w+\n\n/);
  await answer('Paylaş');
  expect(phone.shared[0].text).toContain('Tq-');
  await isClosed();
});

test('an invitation whose answer is lost gives a new one-time password', async () => {
  const [customer] = company.tables.customers;
  const before = company.tables.portalUsers.length;
  await open(PortalInviteScreen, { customer: customer.id });
  fireEvent.changeText(await screen.findByLabelText('Telefon'), '+994 50 987 65 43');
  company.faults.next({ kind: 'drop', match: `POST /customers/${customer.id}/portal-users` });
  await press('Dəvət et');
  expect((await alerted()).message).toContain('+994 50 987 65 43');
  expect(company.tables.portalUsers).toHaveLength(before + 1);
});

test('a price list whose answer is lost is there once', async () => {
  company.faults.next({ kind: 'drop', match: 'POST /price-lists' });
  const { id } = await createPriceList('Topdan');
  expect((await fetchPriceLists()).filter((list) => list.name === 'Topdan')).toMatchObject([{ id }]);
});

test('a request that a colleague approves on other terms is not approved as the user has sent it', async () => {
  const [first, second] = company.tables.customerRequests.filter((one) => one.status === 'pending');
  const terms = { payment_terms: '7_days', name: 'Yeni Bazar' } as const;
  company.faults.next({ kind: 'drop', match: 'POST /customer-requests' });
  await approveCustomerRequest(first.id, { ...terms, phone: '+994 55 111 22 33' });
  expect(first.status).toBe('approved');

  colleagueBooks(company, { payment_terms: '30_days' });
  const press = () => approveCustomerRequest(second.id, { ...terms, phone: '+994 55 111 22 44' });
  await expect(press()).rejects.toThrow();
  await expect(press()).rejects.toThrow('Bu sorğuya artıq qərar verilib.');
});

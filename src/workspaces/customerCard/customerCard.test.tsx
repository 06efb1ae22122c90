import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs, startCompany } from 'demo/testing';
import { press } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { fetchFieldSummary, keptSummary, saveCustomerLocation } from '@/workspaces/customers/summary';
import { CustomerCard } from './customerCard';

beforeAll(() => initI18n());

let company: Company;
let asked: string[];

async function begin(person: string) {
  company = startCompany();
  await signInAs(company, person);
  const { fetch } = globalThis;
  asked = [];
  globalThis.fetch = (input, init) => {
    asked.push(`${init?.method ?? 'GET'} ${String(input).split('/api')[1]}`);
    return fetch(input, init);
  };
  return company.tables.customers;
}

const open = (id: string) => renderRouter({ 'field/[id]': () => <CustomerCard /> }, { initialUrl: `/field/${id}` });
const calls = (path: string) => asked.filter((call) => call.startsWith(`GET ${path}`)).length;

describe('the summary', () => {
  test("comes by the agent's own path where the common one has nothing, and only then", async () => {
    const [{ id }] = await begin('agent');
    company.faults.next({ kind: 'status', match: 'GET /customer-card', status: 404 });
    expect((await fetchFieldSummary(id)).customer.id).toBe(id);
    company.faults.next({ kind: 'status', match: 'GET /customer-card', status: 403 });
    await expect(fetchFieldSummary(id)).rejects.toMatchObject({ status: 403 });
    expect(calls('/field/customers')).toBe(1);
  });

  test('is read from the phone without a network, whichever path it came by', async () => {
    const [{ id }] = await begin('agent');
    company.faults.next({ kind: 'status', match: 'GET /customer-card', status: 404 });
    await fetchFieldSummary(id);
    phone.online = false;
    await waitFor(async () => expect((await fetchFieldSummary(id)).customer.id).toBe(id));
    phone.online = true;
  });
});

test('a place goes to the server with six decimals', async () => {
  const [customer] = await begin('agent');
  await saveCustomerLocation(customer.id, 40.4, 49.87654321, '');
  expect(customer).toMatchObject({ latitude: '40.400000', longitude: '49.876543' });
});

describe('the card', () => {
  test("of another agent's customer says so and shows nothing", async () => {
    const customers = await begin('agent');
    open(customers[1].id);
    await screen.findByText('Bu müştəri sizə təhkim olunmayıb.');
    expect(screen.queryByText(customers[1].name)).toBeNull();
  });

  test('shows the goods on deposit first, then each tab as it is opened', async () => {
    const [customer] = await begin('agent');
    open(customer.id);
    await screen.findAllByText(customer.name);
    await screen.findByText('Yolda olan mal');
    await screen.findByText(/Başqa mağazadan köçürülüb/);
    expect(calls(`/customers/${customer.id}/history`)).toBe(0);
    await press('Tarixçə');
    await waitFor(() => expect(calls(`/customers/${customer.id}/history`)).toBe(1));
    expect(screen.queryByText(/Başqa mağazadan köçürülüb/)).toBeNull();
  });

  test.each(['hang', 'status', 'html'] as const)(
    'opens with what the phone has kept and says of when it is: %s',
    async (kind) => {
      const [customer] = await begin('agent');
      await fetchFieldSummary(customer.id);
      await waitFor(async () => expect(await keptSummary(customer.id)).not.toBeNull());
      company.faults.next({ kind, times: 99 });
      open(customer.id);
      await screen.findAllByText(customer.name);
      await screen.findByText(/Server cavab vermir/, {}, { timeout: 3000 });
    },
  );

  test('asks for no counts and no deliveries of a customer without a store', async () => {
    const customers = await begin('owner');
    open(customers[1].id);
    await screen.findByText('Hesab');
    await waitFor(() => expect(calls('/consignment/deposits')).toBe(1));
    await screen.findByText('Açıq borclar');
    expect(calls('/consignment/settlements') + calls('/consignment/placements')).toBe(0);
  });

  test('keeps the sheet that says whether money is booked, also when it can not load anew', async () => {
    const [customer] = await begin('owner');
    const path = `GET /customers/${customer.id}`;
    renderRouter({ 'card/[id]': () => <CustomerCard office /> }, { initialUrl: `/card/${customer.id}` });
    await press('Avans qəbul et');
    fireEvent.changeText(await screen.findByLabelText('Məbləğ, ₼'), '5');
    company.faults.next({ kind: 'drop', match: 'POST /customer-payments' });
    company.faults.next({ kind: 'delay', ms: 1, match: `${path}/payments` });
    company.faults.next({ kind: 'status', match: path, times: 9 });
    const asks = calls(`/customers/${customer.id}`);
    await act(async () => void fireEvent.press(screen.getByRole('button', { name: 'Qəbul et' })));
    await waitFor(() => expect(calls(`/customers/${customer.id}`)).toBeGreaterThan(asks + 3));
    await screen.findByText(/hələ bilinmir/);
  });

  test('dials the digits of a number', async () => {
    const [customer] = await begin('agent');
    customer.phone = '+994 (50) 1#2';
    open(customer.id);
    await press('Zəng et');
    expect(phone.links.at(-1)).toBe('tel:+9945012');
  });

  test('saves the place where the phone is, but nothing without the permission', async () => {
    const customers = await begin('owner');
    const customer = customers[12]; // nobody has said yet where it is
    phone.fix = { latitude: 40.41, longitude: 49.86, accuracy: 5, speed: null, heading: null, at: Date.now() };
    phone.positionAllowed = false;
    open(customer.id);
    const locate = async () => {
      await press('Yerini qeyd et');
      await press('Müştəri mənim olduğum yerdədir');
    };
    await locate();
    await waitFor(() => expect(phone.alerts.at(-1)?.title).toMatch(/icazə/));
    expect(customer.latitude).toBeNull();
    phone.positionAllowed = true;
    await locate();
    await waitFor(() => expect(customer.latitude).toBe('40.410000'));
    await screen.findByText('Yol göstər');
  });

  test('shows a one-time password in the alert alone, and the new state of its user at once', async () => {
    const [customer] = await begin('owner');
    const user = company.tables.portalUsers[0];
    open(customer.id);
    await press(user.name);
    await act(async () => phone.alerts.at(-1)?.buttons?.[0].onPress?.());
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/Tq-/));
    const password = phone.alerts.at(-1)?.message?.match(/Tq-\S+/)?.[0] as string;
    expect(await screen.findAllByText('Hələ daxil olmayıb')).toHaveLength(2);
    expect(screen.queryByText(new RegExp(password))).toBeNull();
    expect(JSON.stringify([phone.store, phone.databases])).not.toContain(password);
  });
});

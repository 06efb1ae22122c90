import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { press, told, type } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import FieldOrderDetail from '@/app/(app)/field/orders/[id]';
import Pay from '@/app/(app)/field/pay';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { money } from '@/ui/format';
import { queueOrderEdit } from '../orderEdit';
import { partOf } from './deliveryRules';

beforeAll(() => initI18n());

test.each<[string, number | null, number | null]>([
  ['149,999', 150, 150],
  ['149.99', 150, null],
  ['400', 150, 400],
  ['400.01', 150, null],
  ['25,5', null, 25.5],
  ['0,004', null, null],
  ['1.250,00', null, null],
  ['', 0, null],
])('of 400, a part of "%s" with at least %s to pay is %s', (typed, least, paid) =>
  expect(partOf(typed, 400, least)).toBe(paid),
);

describe('the order card', () => {
  let company: Company;
  let order: Record<string, any>;
  const open = async () => {
    renderRouter(
      { 'field/orders/[id]': FieldOrderDetail, 'field/pay': () => null },
      { initialUrl: `/field/orders/${order.id}` },
    );
    await screen.findByText(order.customer_name);
  };
  const customer = () => company.tables.customers.find(({ id }) => id === order.customer_id) as Record<string, any>;
  beforeEach(async () => {
    company = startCompany();
    const agent = await signInAs(company, 'agent');
    await settleScope();
    order = company.tables.salesOrders.find(
      (one) => one.source === 'expeditor' && one.status === 'confirmed' && one.created_by === agent.id,
    ) as typeof order;
    Object.assign(customer(), { expeditor_id: agent.id, status: 'active', credit_limit: null });
  });

  test('an order over the credit limit asks again, for at least what the server wants paid', async () => {
    const total = Number(order.total);
    Object.assign(customer(), { current_balance: '0.00', credit_limit: total - 20 });
    await open();
    await press(/^Təhvil ver/);
    await press('Təsdiqlə');
    await screen.findByText(/ən azı 20,00 ₼ ödənilməlidir/);
    expect(screen.queryByText('Nisyə')).toBeNull();
    await press('Bir hissəsi nağd');
    expect(screen.getByDisplayValue('20.00')).toBeTruthy();
    await press('Təsdiqlə');
    const route = screen as unknown as ReturnType<typeof renderRouter>;
    await waitFor(() => expect(route.getPathname()).toBe('/field/pay'));
    expect(route.getSearchParams()).toMatchObject({ order: order.id, amt: '20.00', method: 'cash' });
    expect(order.status).toBe('confirmed');
  });

  test('a delivery whose answer is lost is seen to be delivered', async () => {
    await open();
    company.faults.next({ kind: 'drop', match: `POST /sales-orders/${order.id}/deliver` });
    await press(/^Təhvil ver/);
    await press('Təsdiqlə');
    await screen.findByText('Təhvil verildi');
    expect(order.status).toBe('completed');
  });

  test('an order that the office has taken back meanwhile is shown as it is, and can no longer be delivered', async () => {
    await open();
    order.status = 'cancelled';
    await press(/^Təhvil ver/);
    await press('Təsdiqlə');
    await waitFor(() => expect(screen.queryByText(/^Təhvil ver/)).toBeNull());
  });

  test('an order whose total the office has changed is not delivered for what the customer has signed for', async () => {
    renderRouter(
      { 'field/orders/[id]': FieldOrderDetail, 'field/pay': Pay },
      { initialUrl: `/field/orders/${order.id}` },
    );
    await press(/^Təhvil ver/);
    await press(/^Nağd · /);
    await press('Təsdiqlə');
    await press('Müştəri imzalamır');
    await type('Niyə imza yoxdur?', 'tələsir');
    losesAnswer(company, `/sales-orders/${order.id}/deliver`, 'GET /sales-orders', undefined, 'dead');
    for (const _ of ['sent', 'looked for']) {
      await press('İmzasız yadda saxla');
      await screen.findByText(/hələ bilinmir/);
    }
    company.faults.clear();
    order.total = String(2 * Number(order.total));
    await press('İmzasız yadda saxla');
    await told(/dəyişib/);
    await screen.findByText(`Təhvil ver · ${money(order.total)}`);
    expect(order.status).toBe('confirmed');
  });

  test('an order that was not delivered is cancelled only after a question', async () => {
    await open();
    await press('Çatdırılmadı');
    await press('Mağaza bağlı idi');
    await press('Sifarişi ləğv et');
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe('Mağaza bağlı idi'));
    expect(order.status).toBe('confirmed');
    await act(async () => pressAlert('Sifarişi ləğv et'));
    await screen.findByText(/Səbəb: Mağaza bağlı idi/);
    expect(order.status).toBe('cancelled');
  });

  test('a change that waits on the phone goes first, and the order is delivered as it then is', async () => {
    await open();
    const [line] = order.lines;
    const edit = { location_id: order.location_id, payment_terms: 'credit', notes: null, delivery_date: null };
    const lines = [{ product_id: line.product_id, qty: '1', unit_price: '5.00' }];
    phone.online = false;
    await act(() => queueOrderEdit(order as never, { ...edit, entry_date: null, lines }, 'change'));
    phone.online = true;
    order.status = 'submitted'; // the agent may change it
    await press(/^Təhvil ver/);
    await press('Təsdiqlə');
    await screen.findByText(/dəyişib/);
    await screen.findByText('1 ədəd × 5,00 ₼');
    expect(order.status).toBe('submitted');
  });
});

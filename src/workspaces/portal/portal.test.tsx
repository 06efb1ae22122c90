import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer, signInAsCustomer, startCompany } from 'demo/testing';
import { appOf, press, pressButton, told, type } from 'demo/user';
import { RefreshControl } from 'react-native';
import PortalLayout from '@/app/portal/_layout';
import PortalHome from '@/app/portal/index';
import PortalInvoices from '@/app/portal/invoices';
import PortalOrderScreen from '@/app/portal/orders/[id]';
import PortalNewOrder from '@/app/portal/orders/new';
import PortalStock from '@/app/portal/stock';
import PortalUsers from '@/app/portal/users/index';
import PortalNewUser from '@/app/portal/users/new';
import { type PortalOrder, usePortalStore } from '@/core/portal';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { money } from '@/ui/format';
import { linesOf, quantitiesOf, sumsOf } from './order/quantities';
import { canChange, progressOf } from './orders';

beforeAll(() => initI18n());

let company: Company;
beforeEach(() => {
  newPhone();
  company = startCompany();
});

const open = appOf(
  {
    'portal/_layout': PortalLayout,
    'portal/index': PortalHome,
    'portal/invoices': PortalInvoices,
    'portal/orders/new': PortalNewOrder,
    'portal/orders/[id]': PortalOrderScreen,
    'portal/stock': PortalStock,
    'portal/users/index': PortalUsers,
    'portal/users/new': PortalNewUser,
    login: () => null,
  },
  '/portal',
);
const own = (table: string, status: string): Row =>
  company.tables[table].find(
    (row) => row.customer_id === company.tables.customers[0].id && [row.status, row.confirm_status].includes(status),
  )!;

describe('an order', () => {
  const ME = { perms: ['portal.order'] } as never;
  test.each([
    ['submitted', undefined, true],
    ['confirmed', undefined, false],
    ['submitted', false, false],
    ['confirmed', true, true],
  ])('that is %s with can_cancel %s can be changed: %s', (status, can_cancel, can) => {
    expect(canChange(ME, { status, can_cancel })).toBe(can);
    expect(canChange(null, { status, can_cancel })).toBe(false);
  });

  test.each([
    ['submitted', 1],
    ['handed_to_expeditor', 3],
    ['completed', 4],
    ['rejected', undefined],
    ['invoiced', undefined],
  ])('that is %s has reached step %s', (status, reached) => {
    const steps = progressOf({ status } as PortalOrder);
    expect(steps.length ? steps.filter((step) => step.isDone).length : undefined).toBe(reached);
  });

  test('counts what was typed', () => {
    const line = (product_id: string, qty: string) => ({ product_id, qty }) as PortalOrder['lines'][0];
    expect(quantitiesOf({ lines: [line('a', '1.10'), line('b', '2.000'), line('a', '0.2')] })).toEqual({
      a: '1.3',
      b: '2',
    });
    const typed = { a: '1,5', gone: '2', none: '', zero: '0', bad: '1,2,3' };
    expect(linesOf(typed)).toEqual([
      { product_id: 'a', qty: 1.5 },
      { product_id: 'gone', qty: 2 },
    ]);
    expect(sumsOf(typed, new Map([['a', { price: '2.47' } as never]]))).toEqual({ count: 2, qty: 3.5, total: 3.71 });
  });

  test('is placed once though its answer is lost, and then stands on its card', async () => {
    await signInAsCustomer('customer-editor');
    const [first, second] = company.tables.products;
    const before = company.tables.salesOrders.length;
    open('/orders/new');
    await pressButton(`${first.name_az}: Əlavə et`);
    await type(first.name_az, '0'); // on the way to 0,5
    await type(first.name_az, '1,2,3');
    await press('Sifariş ver');
    await screen.findByText('Rəqəmi düzgün yazın');
    await type(first.name_az, '0,5');
    await press('Bütün məhsullar');
    await pressButton(`${second.name_az}: Əlavə et`);
    await type(second.name_az, '1,2,3');
    await press('Sifariş ver');
    await screen.findByText('Rəqəmi düzgün yazın');
    expect(company.tables.salesOrders).toHaveLength(before);
    await type(second.name_az, '3');
    company.faults.next({ kind: 'drop', match: 'POST /portal/orders' });
    await press('Sifariş ver');
    await screen.findByText('Sifariş göndərilib');
    expect(company.tables.salesOrders).toHaveLength(before + 1);
    expect(company.tables.salesOrders[0].lines.map((one: Row) => one.qty)).toEqual(['0.5', '3']);
  });

  test('tells what it costs when a price has changed since it was read', async () => {
    await signInAsCustomer('customer-editor');
    const [product] = company.tables.products;
    open('/orders/new');
    await pressButton(`${product.name_az}: Əlavə et`);
    const shown = money(product.sale_price);
    product.sale_price = '99.00'; // the office
    await press('Sifariş ver');
    await screen.findByText('Sifariş göndərilib');
    expect(phone.alerts.at(-1)?.title).toContain(`99,00 ₼ oldu, ${shown} yox`);
  });

  test('is not changed before it has loaded, and keeps what it held', async () => {
    await signInAsCustomer('customer-editor');
    const order = own('salesOrders', 'submitted');
    const [{ product_name, qty }] = order.lines;
    company.faults.next({ kind: 'status', match: `GET /portal/orders/${order.id}` });
    open(`/orders/new?edit=${order.id}`);
    const retry = await screen.findByText('Yenidən cəhd et');
    expect(screen.queryByText('Dəyişiklikləri saxla')).toBeNull();
    await act(async () => void fireEvent.press(retry));
    await pressButton(`${product_name}: artır`);
    const count = order.lines.length;
    await press('Dəyişiklikləri saxla');
    await screen.findByText('Sifariş göndərilib');
    expect(order.lines).toHaveLength(count);
    expect(order.lines[0].qty).toBe(String(Number(qty) + 1));
  });

  test('that is changed again after "back" shows what the office has changed since', async () => {
    await signInAsCustomer('customer-editor');
    const order = own('salesOrders', 'submitted');
    const [line] = order.lines;
    const view = open(`/orders/new?edit=${order.id}`);
    await type(line.product_name, '24');
    view.unmount();
    line.qty = '77';
    open(`/orders/new?edit=${order.id}`);
    await screen.findByDisplayValue('77');
    await press('Mənim yazdığımı göstər');
    await screen.findByDisplayValue('24');
  });

  test('has its quantities again after "back", until it is sent', async () => {
    await signInAsCustomer('customer-editor');
    const { name_az } = company.tables.products[0];
    const view = open('/orders/new');
    await pressButton(`${name_az}: Əlavə et`);
    await type(name_az, '24');
    view.unmount();
    const again = open('/orders/new');
    await screen.findByDisplayValue('24');
    await press('Sifariş ver');
    await screen.findByText('Sifariş göndərilib');
    again.unmount();
    open('/orders/new');
    await screen.findByLabelText(`${name_az}: Əlavə et`);
  });

  test('is not placed again from the form that was left after a lost answer', async () => {
    await signInAsCustomer('customer-editor');
    const [first, second] = company.tables.products;
    const before = company.tables.salesOrders.length;
    const lose = async (more?: () => Promise<void>) => {
      const view = open('/orders/new');
      await pressButton(`${first.name_az}: Əlavə et`);
      losesAnswer(company, '/portal/orders', 'GET /portal/orders');
      await press('Sifariş ver');
      await screen.findByText(/hələ bilinmir/);
      company.faults.clear();
      view.unmount();
      const again = open('/orders/new');
      await more?.();
      await press('Sifariş ver');
      return again;
    };
    const done = await lose();
    await told('Artıq yazılıb');
    await screen.findByText('Sifariş göndərilib');
    expect(company.tables.salesOrders).toHaveLength(before + 1);
    done.unmount();

    await lose(() => pressButton(`${second.name_az}: Əlavə et`));
    await screen.findByText(/əvvəl göndərdiyiniz/i);
    await press('Sifariş ver');
    await screen.findByText('Sifariş göndərilib');
    expect(company.tables.salesOrders).toHaveLength(before + 3);
    expect(company.tables.salesOrders[0].lines.map((one: Row) => one.product_id)).toEqual([second.id]);
  });

  test.each([
    ['stays one order', 'submitted', ['12,1']],
    ['and confirmed meanwhile is only followed by what is missing', 'confirmed', ['2', '10,3']],
  ])('corrected after a lost answer %s', async (_, status, ordered) => {
    await signInAsCustomer('customer-editor');
    const { products, salesOrders } = company.tables;
    const before = salesOrders.length;
    open('/orders/new');
    for (const { name_az } of products.slice(0, 2)) await pressButton(`${name_az}: Əlavə et`);
    await type(products[0].name_az, '10');
    await type(products[1].name_az, '3');
    losesAnswer(company, '/portal/orders', 'GET /portal/orders');
    await press('Sifariş ver');
    await screen.findByText(/hələ bilinmir/);
    company.faults.clear();
    salesOrders[0].status = status;
    await type(products[0].name_az, '12');
    await type(products[1].name_az, '1');
    if (status === 'submitted') company.faults.next({ kind: 'dead', match: 'PUT /portal/orders' });
    await press('Sifariş ver');
    await screen.findByText(/^Əvvəl göndərdiyiniz/);
    await press('Sifariş ver');
    await screen.findByText('Sifariş göndərilib');
    const placed = salesOrders.slice(0, salesOrders.length - before);
    expect(placed.map(({ lines }) => lines.map((one: Row) => one.qty).join())).toEqual(ordered);
    expect(phone.alerts).toEqual([]); // no "prices have changed"
  });

  test('has its quantities again when its session has ended and the same user is back', async () => {
    await signInAsCustomer('customer-editor');
    const { name_az } = company.tables.products[0];
    const view = open('/orders/new');
    await pressButton(`${name_az}: Əlavə et`);
    await type(name_az, '24');
    company.faults.next({ kind: 'status', status: 401, match: 'POST /portal/orders' });
    await press('Sifariş ver');
    await waitFor(() => expect(usePortalStore.getState().token).toBeNull());
    view.unmount();

    await signInAsCustomer('customer-admin');
    const other = open('/orders/new');
    await screen.findByLabelText(`${name_az}: Əlavə et`);
    other.unmount();
    await signInAsCustomer('customer-editor');
    open('/orders/new');
    await screen.findByDisplayValue('24');
  });
});

test('the home asks again for a user record that did not come, and then offers what the user may do', async () => {
  await signInAsCustomer('customer-admin');
  usePortalStore.setState({ me: null });
  company.faults.next({ kind: 'status', match: 'GET /portal/me' });
  open('');
  await screen.findByText(/^Borc və ödənişlər \(\d\)$/);
  expect(screen.queryByText('Yeni sifariş')).toBeNull();
  await press('Bağla'); // the welcome
  await act(async () => void screen.UNSAFE_getByType(RefreshControl).props.onRefresh());
  await screen.findByText('Yeni sifariş');
  screen.getByText('İstifadəçilər');
});

describe('a payment', () => {
  const begin = async () => {
    await signInAsCustomer('customer');
    const payment = own('payments', 'pending');
    open('/invoices?sub=payments');
    await press('Pulu verdiyinizi təsdiqləyin', 0);
    return payment;
  };

  test('is confirmed though the answer is lost', async () => {
    const payment = await begin();
    company.faults.next({ kind: 'drop', match: `POST /portal/payments/${payment.id}/confirm` });
    await press('Bəli, ödəmişəm');
    await screen.findByText('Ödənişlər (1)');
    expect(payment.confirm_status).toBe('confirmed');
  });

  test('is not confirmed with an amount that the customer has not seen', async () => {
    const payment = await begin();
    payment.amount = '999.00';
    await press('Bəli, ödəmişəm');
    await screen.findByText(/dəyişib/);
    expect(await screen.findAllByText('999,00 ₼')).toHaveLength(2); // on its card and in the sheet
    expect(payment.confirm_status).toBe('pending');
    await press('Bəli, ödəmişəm');
    await waitFor(() => expect(payment.confirm_status).toBe('confirmed'));
  });

  test.each<[string, object]>([
    ['taken back', { confirm_status: 'cancelled' }],
    ['booked for another customer', { customer_id: 'another' }],
  ])('that the office has %s meanwhile is told of, and not on the next one', async (_, change) => {
    Object.assign(await begin(), change);
    await press('Bəli, ödəmişəm');
    await told(/dəyişib/);
    await press('Pulu verdiyinizi təsdiqləyin', 0);
    await screen.findByText('Bəli, ödəmişəm');
    expect(screen.queryByText(/dəyişib/)).toBeNull();
  });
});

test('a search in the goods on deposit leaves the totals, and finds İ by i', async () => {
  await signInAsCustomer('customer');
  const lot = company.books.deposits
    .lines({ customer_id: company.tables.customers[0].id })
    .find((one) => Number(one.remaining))!;
  company.tables.depositLots.find((one) => one.id === lot.id)!.product_name = 'İSTİOT';
  open('/stock');
  await type('Məhsul axtar', ' istiot ');
  expect(screen.getAllByText(/ × /)).toHaveLength(1);
  screen.getByText(/^Cəmi · Say: /);
});

describe('the administrator of a customer', () => {
  beforeEach(() => signInAsCustomer('customer-admin'));
  const userOf = (name: string) => company.tables.portalUsers.find((one) => one.name === name)!;

  test('changes the rights of others, not his own', async () => {
    open('/users');
    await press('Sevda Hüseynova');
    expect(screen.queryByText('Şifrəni sıfırla')).toBeNull();
    await press('Ləğv et');
    await press('Könül Ağayeva');
    await press('Administrator et');
    await waitFor(() => expect(userOf('Könül Ağayeva').portal_role).toBe('admin'));
    await screen.findByText('+994554445566 · Administrator');
    await press('Könül Ağayeva');
    await press('Şifrəni sıfırla');
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/^\+994554445566\n\nTq-/));
  });

  test('does not let in again whom a colleague has just shut out', async () => {
    open('/users');
    await press('Könül Ağayeva');
    userOf('Könül Ağayeva').is_active = false;
    await press('Administrator et');
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/dəyişib/));
    expect(userOf('Könül Ağayeva').portal_role).toBe('editor');
  });

  test('invites somebody, who gets a one-time password', async () => {
    open('/users/new');
    await type('Telefon', '+994 12345');
    await press('Dəvət et');
    await screen.findByText('Telefon tələb olunur');
    await type('Telefon', ' +994 50 111 22 33 ');
    await press('Dəvət et');
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/^\+994 50 111 22 33\n\nTq-/));
    expect(company.tables.portalUsers.at(-1)).toMatchObject({ name: null, portal_role: 'editor' });
    await act(async () => phone.alerts.at(-1)?.buttons?.[0].onPress?.());
    await screen.findByText('Yeni istifadəçi');
  });
});

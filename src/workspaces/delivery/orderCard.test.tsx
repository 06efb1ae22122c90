import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { losesAnswer } from 'demo/testing';
import { press, startAs, type } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import OrderDetail from '@/app/(app)/manage/delivery/order/[id]';
import EditOrderScreen from '@/app/(app)/manage/delivery/order/edit/[id]';
import { NoAnswerError } from '@/core/api';
import { pressedIn } from '@/core/sendOnce';
import { i18n, initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { deliveryErr } from './errors';
import { bodyOf, NEW_ORDER, withCustomer } from './form/orderForm';
import { createOrder } from './orders';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('dispatcher');
});
const open = (id: string) =>
  renderRouter({ 'manage/delivery/order/[id]': OrderDetail }, { initialUrl: `/manage/delivery/order/${id}` });
const dl = (name: string) => String(i18n.t([`mobile.deliv2.dl.${name}`, `delivery.${name}`] as never));

test.each([
  ['after a lost answer', { kind: 'drop', match: 'POST /delivery/orders' } as const, false],
  ['while the order is still being moved', { kind: 'delay', ms: 300, match: 'POST /delivery/orders' } as const, true],
])('a chosen courier gets the order %s', async (_, fault, moving) => {
  const order = company.tables.deliveries.find((one) => one.status === 'new' && !one.sales_order_id)!;
  const other = company.tables.couriers.find((one) => one.id !== order.courier_id)!;
  open(order.id);
  await screen.findAllByText(dl('to_picking'));
  company.faults.next(fault);
  if (moving) await press(dl('to_picking'));
  await act(async () => void fireEvent.press(screen.getByLabelText(new RegExp(dl('assign_courier')))));
  await press(new RegExp(`^${other.name}`));
  await waitFor(() => expect(order.courier_id).toBe(other.id));
  expect(order.status).toBe(moving ? 'picking' : 'new');
  await waitFor(() => expect(screen.getAllByText(other.name).length).toBeGreaterThan(0));
  expect(screen.queryByText(deliveryErr(new NoAnswerError(''), 'assign'))).toBeNull();
});

test('an order that has just left with one courier is not given to another without a word', async () => {
  const order = company.tables.deliveries.find((one) => one.status === 'new' && !one.sales_order_id)!;
  const [driver, other] = company.tables.couriers.filter((one) => one.id !== order.courier_id);
  open(order.id);
  await screen.findAllByText(dl('to_picking'));
  await act(async () => void fireEvent.press(screen.getByLabelText(new RegExp(dl('assign_courier')))));
  Object.assign(order, { status: 'on_the_way', courier_id: driver.id, courier_name: driver.name });
  await press(new RegExp(`^${other.name}`));
  await screen.findByText(i18n.t('mobile.common.changed'));
  expect(order.courier_id).toBe(driver.id);
});

test('a delivery that is corrected after a lost answer stays one', async () => {
  const { deliveries: all, couriers, customers, products } = company.tables;
  const before = all.length;
  const sent = {
    ...bodyOf(withCustomer(NEW_ORDER, { id: customers[0].id, no: null, name: 'A', phone: '+994501112233' })),
    address: 'Nizami 5',
    lines: [{ product_id: products[0].id, qty: '1', unit_price: '2', serial_no: null }],
  };
  const form = {};
  const save = (change: object) => pressedIn(form, () => createOrder({ ...sent, ...change }));
  losesAnswer(company, '/delivery/orders', 'GET /delivery/orders');
  await expect(save({ note: 'a' })).rejects.toMatchObject({ reason: 'unknown' });
  company.faults.clear();
  await save({ note: 'b', courier_id: couriers[0].id });
  expect(all).toHaveLength(before + 1);
  expect(all.filter((one) => one.address === 'Nizami 5')).toMatchObject([
    { note: 'b', courier_id: couriers[0].id, delivery_fee: '3.00' },
  ]);
});

test('once the courier has set off, what was typed is saved without the goods', async () => {
  const order = company.tables.deliveries.find((one) => one.status === 'new' && !one.sales_order_id && one.lat)!;
  const [{ qty, name }] = order.lines;
  const field = `${name}: ${dl('qty')}`;
  renderRouter(
    { 'manage/delivery/order/[id]': OrderDetail, 'manage/delivery/order/edit/[id]': EditOrderScreen },
    { initialUrl: `/manage/delivery/order/edit/${order.id}` },
  );
  await type(field, '99');
  await type(dl('note'), 'Zəng edin');
  order.status = 'on_the_way';
  await press(dl('save'));
  await screen.findByText(i18n.t('mobile.common.changed'));
  expect(screen.getByLabelText(field).props.value).toBe(String(Number(qty)));
  await press(dl('save'));
  await screen.findByText(dl('edit_order'));
  expect(order).toMatchObject({ note: 'Zəng edin', lines: [{ qty }, ...order.lines.slice(1)] });
});

/** The server does the work; neither its answer nor the first look at it arrives. */
const loseAnswer = (match: string) => {
  const { fetch } = globalThis;
  company.faults.next({ kind: 'drop', match });
  globalThis.fetch = (input, init) => {
    if (init?.method === 'POST') {
      globalThis.fetch = fetch;
      company.faults.next({ kind: 'dead', match: 'GET /delivery/orders' });
    }
    return fetch(input, init);
  };
};

test('a step whose answer was lost does not swallow the press of the next one', async () => {
  const order = company.tables.deliveries.find((one) => one.status === 'new' && !one.sales_order_id)!;
  open(order.id);
  await screen.findAllByText(dl('to_picking'));
  loseAnswer('POST /delivery/orders');
  await press(dl('to_picking'));
  await waitFor(() => expect(screen.queryByText(dl('to_picking'))).toBeNull());
  await waitFor(() => expect(screen.queryByText(i18n.t('mobile.common.booked.unknown'))).toBeNull());
  await press(dl('to_on_the_way'));
  await waitFor(() => expect(order.status).toBe('on_the_way'));
});

test('a payment is put right once though the answer is lost', async () => {
  company = await startAs('owner');
  const order = company.tables.deliveries.find(
    (one) => one.status === 'delivered' && one.paid_with === 'cash' && !one.sales_order_id && !one.closed,
  )!;
  open(order.id);
  const change = (to: string) => dl('correct_payment').replace('{{to}}', dl(to));
  await press(change('pay_card'));
  await act(async () => void fireEvent.changeText(screen.getByLabelText(dl('correct_reason')), 'Kartla verib'));
  loseAnswer('POST /delivery/orders');
  await press(dl('correct_save'));
  await screen.findByText(change('pay_cash')); // no panel is open that would now book it back
  expect(order.paid_with).toBe('card');
});

test("a delivery is not reversed once a colleague has closed the courier's day", async () => {
  company = await startAs('owner');
  const order = company.tables.deliveries.find(
    (one) => one.status === 'delivered' && !one.sales_order_id && !one.closed,
  )!;
  open(order.id);
  await press(dl('correct_reverse'));
  await act(async () => void fireEvent.changeText(screen.getByLabelText(dl('correct_reason')), 'Səhv ünvan'));
  order.closed = true;
  await press(dl('correct_save'));
  await act(async () => pressAlert(dl('correct_save')));
  await screen.findByText(i18n.t('mobile.common.changed'));
  expect(order.status).toBe('delivered');
});

test('why goods come back is still there after a refusal', async () => {
  const order = company.tables.deliveries.find((one) => one.status === 'on_the_way' && !one.sales_order_id)!;
  open(order.id);
  await press(dl('to_returned'));
  await press(dl('reason_other'));
  await type(dl('reason_other_ph'), ' Lift xarabdır ');
  company.faults.next({ kind: 'status', status: 422, message: 'Olmaz', match: 'POST /delivery/orders' });
  await press(dl('confirm'));
  await screen.findByText('Olmaz');
  await press(dl('confirm'));
  await waitFor(() => expect(order).toMatchObject({ status: 'returned', return_reason: 'Lift xarabdır' }));
  await waitFor(() => expect(screen.queryByText(dl('return_reason'))).toBeNull());
});

import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { press, startAs } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import OrderDetail from '@/app/(app)/manage/delivery/order/[id]';
import { NoAnswerError } from '@/core/api';
import { i18n, initI18n } from '@/i18n/i18n';
import { deliveryError } from './text';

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
  expect(screen.queryByText(deliveryError(new NoAnswerError(''), 'assign'))).toBeNull();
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

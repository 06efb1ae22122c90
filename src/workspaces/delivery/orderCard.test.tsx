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
const dl = (name: string) => String(i18n.t([`mobile.deliv2.dl.${name}`, `delivery.${name}`] as never));

test.each([
  ['after a lost answer', { kind: 'drop', match: 'POST /delivery/orders' } as const, false],
  ['while the order is still being moved', { kind: 'delay', ms: 300, match: 'POST /delivery/orders' } as const, true],
])('a chosen courier gets the order %s', async (_, fault, moving) => {
  const order = company.tables.deliveries.find((one) => one.status === 'new' && !one.sales_order_id)!;
  const other = company.tables.couriers.find((one) => one.id !== order.courier_id)!;
  renderRouter({ 'manage/delivery/order/[id]': OrderDetail }, { initialUrl: `/manage/delivery/order/${order.id}` });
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

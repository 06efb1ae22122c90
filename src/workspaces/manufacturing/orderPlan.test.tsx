import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { type Row, uuid } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import OrderScreen from '@/app/(app)/manufacturing/production/[id]';
import { initI18n } from '@/i18n/i18n';
import { changedDates, endsLate, movable } from './order/planningRules';

beforeAll(() => initI18n());

const open = appOf(
  { 'manufacturing/_layout': ManufacturingLayout, 'manufacturing/production/[id]': OrderScreen },
  '/manufacturing',
);
const orderOf = ({ tables }: Company, n: number) =>
  tables.productionOrders.find(({ id }) => id === uuid(`production order ${n}`)) as Row;

test('only dates that were changed are sent, and an emptied one is cleared', () => {
  const order = { planned_start: '2026-11-28T05:00:00Z', due_date: '2026-11-30' };
  const at = '2026-11-28T05:00:00.000Z';
  expect(changedDates(order, at, '2026-11-30')).toEqual({});
  expect(changedDates(order, '', '2026-12-01')).toEqual({ planned_start: null, due_date: '2026-12-01' });
  expect(changedDates({ planned_start: null, due_date: null }, at, '')).toEqual({ planned_start: at });
});

test('an order is late from the first second after its day, by the clock of the phone', () => {
  const late = (...end: [number, number, number, number?, number?, number?]) =>
    endsLate({ due_date: '2026-11-28', planned_end: new Date(...end).toISOString() });
  expect([late(2026, 10, 28, 23, 59, 59), late(2026, 10, 29)]).toEqual([false, true]);
  expect(endsLate({ due_date: '2026-11-28', planned_end: null })).toBe(false);
});

test('a warehouse stays once goods have moved there', () => {
  const lines = (reserved_qty: string) => [{ issued_qty: '0.000', reserved_qty }] as never;
  expect(movable({ materials: lines('0.000'), receipts: [] })).toEqual({ source: true, goods: true });
  expect(movable({ materials: lines('0.5'), receipts: [{}] as never })).toEqual({ source: false, goods: false });
});

test('the planner sets the dates and has the operations placed from what stands in the field', async () => {
  const company = await startAs('production-head');
  const order = orderOf(company, 5);
  open(`/production/${order.id}`);
  await type('Son tarix', '31.02.2027');
  await pressButton('Tarixləri yadda saxla');
  expect(await screen.findByText(/^Tarixi gg\.aa\.iiii/)).toBeTruthy();
  await type('Son tarix', '5.3.2027');
  await pressButton('Tarixləri yadda saxla');
  await waitFor(() => expect(order.due_date).toBe('2027-03-05'));
  await press('Təcili');
  await waitFor(() => expect(order.priority).toBe(1));
  await type('Planlı başlanğıc', '1.3.2027 9.05');
  await pressButton('Plan et');
  expect(await screen.findByText(/^Plan edildi: 01\.03\.2027/)).toBeTruthy();
  expect(order.planned_start >= new Date(2027, 2, 1, 9, 5).toISOString()).toBe(true);
});

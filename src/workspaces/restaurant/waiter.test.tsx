import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer, signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { RefreshControl } from 'react-native';
import RestaurantLayout from '@/app/(app)/restaurant/_layout';
import OrderScreen from '@/app/(app)/restaurant/pos/[id]';
import OrderBoard from '@/app/(app)/restaurant/pos/index';
import AddItems from '@/app/(app)/restaurant/pos/menu';
import NewOrderScreen from '@/app/(app)/restaurant/pos/new';
import PayScreen from '@/app/(app)/restaurant/pos/pay';
import { initI18n } from '@/i18n/i18n';
import { findDishes } from './menuFinder';
import { modifierLabel } from './order/modifierSheet';
import { lastStepOf, lineActions, termsOf } from './order/rules';
import { openOrder, type RestaurantOrder, type RestaurantOrderLine } from './orders';

beforeAll(() => initI18n());

const open = appOf(
  {
    'restaurant/_layout': RestaurantLayout,
    'restaurant/pos/index': OrderBoard,
    'restaurant/pos/new': NewOrderScreen,
    'restaurant/pos/[id]': OrderScreen,
    'restaurant/pos/menu': AddItems,
    'restaurant/pos/pay': PayScreen,
  },
  '/restaurant',
);
const openOrders = ({ tables }: Company): Row[] => tables.restOrders.filter(({ status }) => status === 'open');
const orderAt = ({ tables }: Company, code: string) => {
  const table = tables.restTables.find((one) => one.code === code)!;
  return tables.restOrders.filter(({ table_id, status }) => table_id === table.id && status !== 'closed');
};

const order = (more: object) =>
  ({
    status: 'open',
    order_mode: 'dine_in',
    payment_status: 'unpaid',
    total: '20',
    paid_total: '0',
    ...more,
  }) as RestaurantOrder;
test.each([
  [{}, 'pay'],
  [{ paid_total: '19.99', payment_status: 'partial' }, 'pay'],
  [{ status: 'paid', payment_status: 'paid' }, 'close'],
  [{ total: '0' }, 'pay or close'],
  [{ order_mode: 'staff_meal' }, 'staff-meal'],
  [{ order_mode: 'staff_meal', status: 'closed' }, 'finished'],
  [{ status: 'voided' }, 'finished'],
])('an order with %j ends with "%s"', (more, step) => expect(lastStepOf(order(more))).toBe(step));

test.each([
  [{ status: 'added' }, {}, ['remove'], ['remove']],
  [{ status: 'sent' }, {}, [], ['comp', 'void']],
  [{ status: 'served', comped: true }, {}, [], []],
  [{ status: 'voided' }, {}, [], []],
  [{ status: 'added' }, { status: 'paid' }, [], []],
])('of a dish %j on an order %j a waiter can %j, a head waiter %j', (line, of, waiter, head) => {
  const actions = (discounts: boolean) => lineActions(order(of), line as RestaurantOrderLine, discounts);
  expect([actions(false), actions(true)]).toEqual([waiter, head]);
});

test('who sends to the kitchen agrees to the dishes that wait, not to what is cooked already', () => {
  const lines = [
    { id: 'a', status: 'added' },
    { id: 'b', status: 'sent' },
  ];
  const terms = (now: object[]) => JSON.stringify(termsOf(order({ lines: now }), 'send'));
  expect(terms([lines[0], { id: 'b', status: 'ready' }])).toBe(terms(lines));
  expect(terms([...lines, { id: 'c', status: 'added' }])).not.toBe(terms(lines));
});

test.each([
  ['isti', null, ['İsti kartof']],
  ['KARTOF Y2', null, ['İsti kartof']],
  ['kartof isti', null, []],
  [' çay ', 'bar', ['Çay']],
  ['', 'bar', ['Çay']],
])('"%s" in %s finds %j', (query, category, names) => {
  const dishes = [
    { name: 'İsti kartof', code: 'Y2', category_id: 'hot' },
    { name: 'Çay', code: 'Y3', category_id: 'bar' },
    { name: 'Çay dəsgahı', code: 'Y4', category_id: null },
  ];
  expect(findDishes(dishes)(query, category).map(({ name }) => name)).toEqual(names);
});

test.each([
  ['0.00', 'Pendir'],
  ['1.5', 'Pendir +1,50'],
  ['-1.5', 'Pendir -1,50'],
])('an option at %s reads "%s"', (price_delta, label) =>
  expect(modifierLabel({ name: 'Pendir', price_delta })).toBe(label),
);

test('two waiters who sit down at one table work on one order', async () => {
  const company = await startAs('waiter');
  open('/pos');
  await screen.findByText('T02');
  await act(() => signInAs(company, 'head-waiter'));
  const { restTables, restaurants } = company.tables;
  const table_id = restTables.find(({ code }) => code === 'T02')!.id;
  await openOrder({ client_uuid: 'a', restaurant_id: restaurants[0].id, order_mode: 'dine_in', table_id });
  await act(() => signInAs(company, 'waiter'));
  await press('T02'); // still free on the board
  expect(await screen.findByText('Sifariş boşdur')).toBeTruthy();
  expect(orderAt(company, 'T02')).toHaveLength(1);
});

test('an order whose answer was lost opens with the next press, and is not opened twice', async () => {
  const company = await startAs('waiter');
  open('/pos');
  await screen.findByText('T02');
  const before = openOrders(company).length;
  company.faults.next({ kind: 'drop', match: 'POST /restaurant/pos/orders' });
  await press('Sürətli sifariş', 0);
  await waitFor(() => expect(openOrders(company)).toHaveLength(before + 1));
  await screen.findByText(/^Cavab gəlmədi/);
  await press('Sürətli sifariş', 0);
  expect(await screen.findByText('Sifariş boşdur')).toBeTruthy();
  expect(openOrders(company)).toHaveLength(before + 1);
});

test('an evening at a table: dishes, kitchen, a bill in two parts with a tip, and its end', async () => {
  const company = await startAs('waiter');
  const stock = () => company.tables.stockMoves.filter(({ reason }) => reason === 'restaurant_consume').length;
  const before = stock();
  open('/pos');
  await press('T04');
  await pressButton('Yemək əlavə et');
  await type('Yemək axtar', 'tikə');
  company.faults.next({ kind: 'drop', match: 'POST /restaurant/pos/orders' });
  await press('Quzu tikə kabab');
  await press('Orta');
  await press('Acı sous +0,50');
  await press('Əlavə et');
  expect(await screen.findByText('Əlavə edildi: Quzu tikə kabab')).toBeTruthy();
  await pressButton(/^Sifarişə qayıt · 1/);
  expect(await screen.findByText('Orta, Acı sous')).toBeTruthy();
  await pressButton('Mətbəxə göndər');
  expect(await screen.findByText('Göndərilib')).toBeTruthy();

  const [{ lines, payments }] = orderAt(company, 'T04');
  expect(lines).toMatchObject([{ status: 'sent', unit_price: '15.50' }]);
  await pressButton(/^Ödə · 17,05/);
  await press('Kart');
  await type('Məbləğ', '10');
  await type('Bəxşiş', '2,50');
  company.faults.next({ kind: 'drop', match: 'POST /restaurant/pos/orders' });
  await pressButton('Ödənişi al');
  await pressButton(/^Ödə · 7,05/);
  await screen.findByDisplayValue('7.05');
  await pressButton('Ödənişi al');
  await pressButton('Bağla');
  await waitFor(() => expect(orderAt(company, 'T04')).toEqual([]));
  expect(payments).toMatchObject([
    { type: 'card', amount: '10.00', tip: '2.50' },
    { type: 'cash', amount: '7.05', tip: '0.00' },
  ]);
  expect(stock()).toBeGreaterThan(before);
});

test('dishes go to the kitchen at once, though the order has not loaded again', async () => {
  const company = await startAs('waiter');
  open('/pos');
  await press('T04');
  await pressButton('Yemək əlavə et');
  await press('Çoban salatı');
  await screen.findByText('Əlavə edildi: Çoban salatı');
  company.faults.next({ kind: 'delay', ms: 1000, match: 'GET /restaurant/pos/orders/' });
  await pressButton(/^Sifarişə qayıt · 1/);
  await pressButton('Mətbəxə göndər');
  expect(await screen.findByText('Göndərilib')).toBeTruthy();
});

test('the way back to the order waits for the dish tapped last, and stays shut when that is sold out', async () => {
  const company = await startAs('waiter');
  const slowly = () => company.faults.next({ kind: 'delay', ms: 1000, match: 'POST /restaurant/pos/orders' });
  open('/pos');
  await press('T04');
  await pressButton('Yemək əlavə et');
  await screen.findByText('Çoban salatı');
  slowly();
  await press('Çoban salatı');
  await pressButton(/^Sifarişə qayıt/);
  await pressButton('Mətbəxə göndər');
  expect(await screen.findByText('Göndərilib')).toBeTruthy();

  await pressButton('Yemək əlavə et');
  await screen.findByText('Çoban salatı');
  company.tables.menuItems.find(({ name }) => name === 'Çoban salatı')!.available = false;
  slowly();
  await press('Çoban salatı');
  await pressButton(/^Sifarişə qayıt · 1/);
  await screen.findByText('Bu yemək hazırda qurtarıb.');
  await pressButton(/^Sifarişə qayıt · 1/);
  await screen.findByText('Göndərilib');
});

test('a dish that fails at once also keeps the way back shut', async () => {
  const company = await startAs('waiter');
  open('/pos');
  await press('T04');
  await pressButton('Yemək əlavə et');
  await screen.findByText('Çoban salatı');
  company.faults.next({ kind: 'dead', match: 'POST /restaurant/pos/orders' });
  await press('Çoban salatı');
  await screen.findByText('Yadda saxlanmadı');
  await pressButton(/^Sifarişə qayıt/);
  await press('Çoban salatı');
  await screen.findByText('Əlavə edildi: Çoban salatı');
});

test('a reason that could not be sent stays in its sheet', async () => {
  const company = await startAs('head-waiter');
  const [there] = orderAt(company, 'T01');
  const line = there.lines.find(({ status }: Row) => status === 'served');
  open(`/pos/${there.id}`);
  await pressButton(`Ləğv et: ${line.name}`);
  await type('Ləğv səbəbi', 'Soyuq gəldi');
  company.faults.next({ kind: 'dead', match: 'POST /restaurant/pos/orders' });
  await pressButton('Ləğv et');
  await waitFor(() => expect(screen.getByRole('button', { name: 'Ləğv et' })).toBeEnabled());
  expect(line.status).toBe('served');
  expect(screen.getByDisplayValue('Soyuq gəldi')).toBeTruthy();
  await pressButton('Ləğv et');
  await waitFor(() => expect(line.status).toBe('voided'));
});

test('the sheet for a reason goes once the dish is found to be void', async () => {
  const company = await startAs('head-waiter');
  const [there] = orderAt(company, 'T01');
  const line = there.lines.find(({ status }: Row) => status === 'served');
  open(`/pos/${there.id}`);
  await pressButton(`Ləğv et: ${line.name}`);
  await type('Ləğv səbəbi', 'Soyuq gəldi');
  losesAnswer(company, '/void', 'GET /restaurant/pos', 'POST /restaurant/pos');
  await pressButton('Ləğv et');
  await screen.findAllByText(/hələ bilinmir/);
  company.faults.clear();
  await pressButton('Ləğv et');
  await waitFor(() => expect(screen.queryByDisplayValue('Soyuq gəldi')).toBeNull());
  expect(screen.getByText('İlk dəfə göndərdiyiniz kimi yazılıb.')).toBeTruthy();
});

test('a payment that a colleague has taken meanwhile is not taken again', async () => {
  const company = await startAs('waiter');
  const [there] = orderAt(company, 'T01');
  open(`/pos/pay?order=${there.id}`);
  await screen.findByDisplayValue('47.30');
  there.payments.push({ id: 'x', type: 'cash', amount: '40.00', tip: '0.00' });
  await pressButton('Ödənişi al');
  await screen.findByDisplayValue('7.30');
  expect(there.payments).toHaveLength(1);
});

test('a delivery is opened for its address, and a fee that is no number stops it', async () => {
  const company = await startAs('waiter');
  open(`/pos/new?mode=delivery&rid=${company.tables.restaurants[0].id}`);
  await type('Müştəri adı', ' Aysel ');
  await type('Ünvan', 'Nizami 48');
  await type('Çatdırılma haqqı', '2,,5');
  await pressButton('Sifarişi aç');
  const before = openOrders(company).length;
  await act(async () => {});
  expect(openOrders(company)).toHaveLength(before);
  await type('Çatdırılma haqqı', '2,5');
  await pressButton('Sifarişi aç');
  expect(await screen.findByText('Sifariş boşdur')).toBeTruthy();
  expect(openOrders(company)[0]).toMatchObject({
    ...{ customer_name: 'Aysel', customer_phone: null, delivery_address: 'Nizami 48', delivery_fee: '2.50' },
  });
});

test('a list of restaurants that did not come is no evening without orders', async () => {
  const company = await startAs('waiter');
  company.faults.next({ kind: 'status', match: 'GET /restaurant/restaurants', times: 2 });
  open('/pos');
  await pressButton('Yenidən cəhd et');
  expect(await screen.findByText('T02')).toBeTruthy();
});

test('the board follows the chosen restaurant, and says so when none is open', async () => {
  const company = await startAs('waiter');
  open('/pos');
  await pressButton('Restoran: Xəzər restoranı');
  await press('Sahil kafesi');
  expect(await screen.findByText('K1')).toBeTruthy();
  expect(screen.queryByText('T02')).toBeNull();

  for (const one of company.tables.restaurants) one.active = false;
  await act(async () => screen.UNSAFE_getByType(RefreshControl).props.onRefresh());
  expect(await screen.findByText('Masa yoxdur')).toBeTruthy();
  expect(screen.getByText('Açıq sifariş yoxdur')).toBeTruthy();
  expect(screen.getByRole('button', { name: 'Sürətli sifariş' })).toBeDisabled();
});

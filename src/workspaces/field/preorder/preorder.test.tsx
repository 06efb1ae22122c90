import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { appOf, press, pressButton } from 'demo/user';
import { Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import FieldOrder from '@/app/(app)/field/order';
import { enqueueJob, orderEditJob } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { stackScreenOptions } from '@/ui/header';
import { dropOrderEdit } from '@/workspaces/sales/orders';

beforeAll(() => initI18n());

let company: Company;
let agent: { id: string };
const open = appOf({ 'field/orders/index': () => null, 'field/order': FieldOrder }, '/field/order?');

beforeEach(async () => {
  phone.alerts = [];
  company = startCompany();
  agent = await signInAs(company, 'agent');
  await settleScope();
});
afterEach(() => {
  phone.online = true;
});

test('a new order is there once, though its answer is lost', async () => {
  const customer = company.tables.customers.find((one) => one.expeditor_id === agent.id) as Record<string, any>;
  const before = company.tables.salesOrders.length;
  open(`customer=${customer.id}&name=Mağaza`);
  const [add] = await screen.findAllByLabelText(/: artır$/);
  await act(async () => void fireEvent.press(add));
  await press('Davam et');
  company.faults.next({ kind: 'drop', match: 'POST /sales-orders' });
  await press(/^(Sifariş yarat|Təsdiqə göndər)$/);
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toMatch(/sifarişi yaradıldı/), { timeout: 4000 });
  expect(company.tables.salesOrders).toHaveLength(before + 1);
  expect(company.tables.salesOrders[0]).toMatchObject({ customer_id: customer.id, payment_terms: 'credit' });
});

test.each([
  ['submitted', 'stays one order', /sifarişi yaradıldı$/, '2'],
  ['confirmed', 'is named: it can be changed no more', /^Artıq yazılıb$/, '1'],
])('an order that is corrected after a lost answer, by then %s, %s', async (status, _, title, qty) => {
  const customer = company.tables.customers.find((one) => one.expeditor_id === agent.id) as Record<string, any>;
  const { salesOrders } = company.tables;
  const before = salesOrders.length;
  open(`customer=${customer.id}&name=Mağaza`);
  const more = async () => {
    const [add] = await screen.findAllByLabelText(/: artır$/);
    await act(async () => void fireEvent.press(add));
    await press('Davam et');
  };
  await more();
  losesAnswer(company, '/sales-orders', 'GET /sales-orders');
  await press(/^(Sifariş yarat|Təsdiqə göndər)$/);
  await screen.findByText(/^Cavab gəlmədi/, {}, { timeout: 4000 });
  company.faults.clear();
  salesOrders[0].status = status;
  await press('Geri');
  await more();
  await press(/^(Sifariş yarat|Təsdiqə göndər)$/);
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toMatch(title), { timeout: 4000 });
  expect(salesOrders).toHaveLength(before + 1);
  expect(salesOrders[0].lines).toMatchObject([{ qty }]);
});

test('back on the second step keeps the order, also when a link has opened it', async () => {
  const customer = company.tables.customers.find((one) => one.expeditor_id === agent.id) as Record<string, any>;
  renderRouter(
    {
      index: () => null,
      'field/_layout': () => <Stack screenOptions={stackScreenOptions} />,
      'field/order': FieldOrder,
    },
    { initialUrl: `/field/order?customer=${customer.id}&name=Mağaza` },
  );
  const [add] = await screen.findAllByLabelText(/: artır$/);
  await act(async () => void fireEvent.press(add));
  await press('Davam et');
  await act(async () => void fireEvent.press(screen.getByLabelText('Back')));
  await screen.findByText('Davam et');
  expect(screen.getByDisplayValue('1')).toBeTruthy();
});

test('a discount of the office is taken off what is left of its line, and never more than that', async () => {
  const order = company.tables.salesOrders.find(
    (one) => one.created_by === agent.id && one.status === 'submitted',
  ) as Row;
  order.lines = [{ ...order.lines[0], qty: '10', unit_price: '7.56', discount_amount: '15.00' }];
  open(`edit=${order.id}`);
  await screen.findByText('Endirim: 15,00 ₼');
  screen.getByText('60,60 ₼');
  await act(async () => void fireEvent.changeText(screen.getByDisplayValue('10'), '1'));
  await press('Davam et');
  await screen.findByText(/endirim malın dəyərindən çoxdur/);
  await act(async () => void fireEvent.changeText(screen.getByDisplayValue('1'), '5'));
  await press('Davam et');
  await screen.findByText('Endirim: 15,00 ₼');
  expect(screen.getAllByText('22,80 ₼')).toHaveLength(2);
  await press('Yadda saxla');
  await waitFor(() => expect(order.total).toBe('22.80'));
});

const gateway = () => {
  company.fetch = async () => new Response('<html>', { status: 502 });
};
test.each([
  ['without a network', () => void (phone.online = false)],
  ['while a gateway has lost the server', gateway],
])('a change made %s waits on the phone, with the lines that the phone does not show', async (_, goesAway) => {
  const order = company.tables.salesOrders.find(
    (one) => one.created_by === agent.id && one.status === 'submitted',
  ) as Record<string, any>;
  const customer = company.tables.customers.find(({ id }) => id === order.customer_id);
  Object.assign(customer as object, { expeditor_id: agent.id });
  const [first] = order.lines;
  order.lines.push({ ...first, id: 'gift', qty: '1', unit_price: '0.00', is_gift: true });
  open(`edit=${order.id}`);
  const field = await screen.findByDisplayValue(String(Number(first.qty)));
  await act(async () => void fireEvent.changeText(field, '1,2,3'));
  await press('Davam et');
  await screen.findByText('Davam et'); // what is no number leaves no line out
  await act(async () => void fireEvent.changeText(screen.getByDisplayValue('1,2,3'), '2,5'));
  await press('Davam et');
  await screen.findByText(/1 sətir telefonda göstərilmir/);
  goesAway();
  await press('Yadda saxla');
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Dəyişiklik telefonda saxlanıldı'));
  const sent = JSON.parse((await orderEditJob(order.id))?.payload ?? '{}');
  expect(sent.lines).toHaveLength(order.lines.length);
  expect(sent.lines[0]).toMatchObject({ product_id: first.product_id, qty: '2.5', unit_price: first.unit_price });
  expect(sent.lines.at(-1)).toMatchObject({ is_gift: true, qty: '1' });
  await dropOrderEdit(order.id);
});

test('goods added to an order cost what its customer pays, though his prices come late', async () => {
  const { salesOrders, customers } = company.tables;
  const order = salesOrders.find((one) => one.created_by === agent.id && one.status === 'submitted') as Row;
  Object.assign(customers.find(({ id }) => id === order.customer_id) as Row, { expeditor_id: agent.id });
  const { fetch } = company;
  let late = true;
  company.fetch = async (request) => {
    const asked = new URL(request.url).searchParams.get('product_ids');
    if (!request.url.includes('/prices?') || !asked) return fetch(request);
    if (late) return Response.json({}, { status: 503 });
    const price = { price: '0.10', source: 'list', last_price: null, last_date: null };
    return Response.json(Object.fromEntries(asked.split(',').map((id) => [id, price])));
  };
  open(`edit=${order.id}`);
  await screen.findByText(`Sifarişdə (${order.lines.length})`);
  await press('Bütün məhsullar');
  await pressButton(/: artır$/, 0);
  await press('Davam et');
  late = false;
  await press('Yadda saxla');
  await screen.findByText(/qiymətləri yükləndi/);
  await press('Yadda saxla');
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toMatch(/dəyişdirildi$/));
  expect(order.lines.filter((line: Row) => line.unit_price === '0.10')).toHaveLength(1);
});

test('an order with goods by the box is not changed here, also not once more', async () => {
  const order = company.tables.salesOrders.find(
    (one) => one.created_by === agent.id && one.status === 'submitted',
  ) as Row;
  Object.assign(order.lines[0], { alt_unit: true, unit: 'box' });
  await enqueueJob('waits', 'order_edit', { order_id: order.id, lines: [] });
  open(`edit=${order.id}`);
  await screen.findByText(/başqa ölçü vahidi ilə satılır \(qutu\)/);
  expect(screen.queryByText('Davam et')).toBeNull();
});

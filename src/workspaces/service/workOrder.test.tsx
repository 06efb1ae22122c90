import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { type Row, uuid } from 'demo/kit';
import { partId } from 'demo/service/parts';
import { losesAnswer } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import ServiceLayout from '@/app/(app)/service/_layout';
import OrderScreen from '@/app/(app)/service/work-orders/[id]';
import LineScreen from '@/app/(app)/service/work-orders/line';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { isBadNumber } from '@/ui/numbers';
import { searchServiceCustomers, searchServiceProducts } from './lists';
import { goodsOf, type Rights, stepsOf } from './order/rules';
import { typedDec } from './texts';
import { materialAction, type ServiceWorkOrder, type WoMaterial } from './workOrders';

beforeAll(() => initI18n());

const open = appOf(
  {
    'service/_layout': ServiceLayout,
    'service/work-orders/[id]': OrderScreen,
    'service/work-orders/line': LineScreen,
  },
  '/service/work-orders',
);
const orderOf = ({ tables }: Company, n: number) =>
  tables.serviceOrders.find(({ id }) => id === uuid(`service order ${n}`)) as Row;

test.each([
  ['1,5', '1.5', '1.5'],
  [' 2 ', '2', '2'],
  ['1,5,0', '', ''],
  ['1 000', '', ''],
  ['-3', '', ''],
  ['0', '0', ''],
  ['', '', ''],
  ['12.50', '12.50', '12.50'],
  ['12.000', '', ''], // thousands, in Azerbaijani
  ['abc', '', ''],
])('the typed figure "%s" is sent as "%s", and above zero as "%s"', (text, figure, positive) => {
  expect([typedDec(text), typedDec(text, { positive: true })]).toEqual([figure, positive]);
});

test('an English 1,250 is no quantity: it may mean thousands', async () => {
  await i18n.changeLanguage('en');
  expect([typedDec('1,250'), typedDec('1,250', { isBad: isBadNumber }), typedDec('1,25')]).toEqual(['', '', '1.25']);
  await i18n.changeLanguage('az');
});

test('customers are looked for without the blanks around the text, products with them', async () => {
  const company = await startAs('service-dispatcher');
  const asked: string[] = [];
  const { fetch } = company;
  company.fetch = (request) => {
    asked.push(request.url.split('/api')[1]);
    return fetch(request);
  };
  Object.assign(company.tables.customers[0], { name: null, phone: '+994501112233' });
  expect((await searchServiceCustomers(' 994501112233 '))[0]).toMatchObject({ name: '+994501112233', sub: null });
  await searchServiceCustomers(' boiler 12 ');
  await searchServiceProducts('freon ');
  expect(asked.slice(-2)).toEqual(['/customers?limit=30&q=boiler%2012', '/products?q=freon+&limit=30&offset=0']);
});

test.each([
  ['5', '3', '1', { there: 2, toIssue: 3 }],
  ['2.3', '0.1', '0', { there: 0.1, toIssue: 2.2 }],
  ['1.1', '3.3', '2.2', { there: 1.1, toIssue: 0 }],
])('of %s planned, %s issued and %s returned the rest is exact', (planned_qty, issued_qty, returned_qty, rest) => {
  expect(goodsOf({ planned_qty, issued_qty, returned_qty } as WoMaterial)).toEqual(rest);
});

test('an order offers the steps that its status and the rights allow', () => {
  const steps = (status: string, rights: string, more: object = {}) => {
    const order = { status, assignment_status: 'accepted', invoiced_amount: '0.00', ...more } as ServiceWorkOrder;
    const may = Object.fromEntries(rights.split(' ').map((right) => [right, true])) as Rights;
    return stepsOf(order, may)
      .map(({ name }) => name)
      .join(' ');
  };
  const all = 'create complete bill';
  expect(steps('assigned', '', { assignment_status: 'pending' })).toBe('accept decline');
  expect(steps('planned', all)).toBe('start cancel');
  expect(steps('in_progress', all)).toBe('complete cancel');
  expect(steps('billing_ready', all)).toBe('reject invoice invoice_partial');
  expect(steps('billing_ready', all, { customer_rejected: true })).toBe('reject');
  expect(steps('invoiced', all, { invoiced_amount: '9' })).toBe('credit_note close');
  expect(steps('closed', all, { invoiced_amount: '9' })).toBe('credit_note');
});

test('materials leave the warehouse once though the answer is lost, and come back', async () => {
  const company = await startAs('technician');
  const order = orderOf(company, 1);
  const there = () => company.books.stock.qty(partId('freon'), company.tables.locations[0].id);
  const before = there();
  open(`/${order.id}`);
  company.faults.next({ kind: 'drop', match: 'POST /service/work-orders' });
  await pressButton('Anbardan ver: 3');
  await pressButton('Anbara qaytar: 5');
  await screen.findByRole('button', { name: 'Anbardan ver: 5' });
  expect(order.materials[1]).toMatchObject({ issued_qty: '6.000', returned_qty: '6.000' });
  expect(there()).toBe(before + 2); // what had been taken earlier came back, too
});

test('who issues a material that a colleague has just taken is told so', async () => {
  const company = await startAs('service-dispatcher');
  const { books, tables } = company;
  const order = orderOf(company, 1);
  const line = order.materials.find((one: WoMaterial) => goodsOf(one).toIssue > 0);
  const { product_id } = line;
  const { toIssue } = goodsOf(line);
  const location_id = tables.serviceSettings[0].default_source_location_id;
  const delta = toIssue - books.stock.qty(product_id, location_id);
  books.stock.move({ product_id, location_id, delta, reason: 'opening' });
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.method === 'POST') await fetch(request.clone());
    return fetch(request);
  };
  await expect(materialAction(order.id, line.id, 'issue', String(toIssue))).rejects.toMatchObject({ status: 409 });
  expect(books.stock.qty(product_id, location_id)).toBe(0);
});

test('a photo from a place without a network waits, and is sent once', async () => {
  const company = await startAs('technician');
  const order = orderOf(company, 1);
  phone.files['file:///done.jpg.jpg'] = 'a picture';
  phone.picture = { uri: 'file:///done.jpg', width: 800, height: 600 };
  const screens = open(`/${order.id}`);
  await press('Çek');
  company.faults.next({ kind: 'dead', match: 'POST /service/work-orders' });
  await pressButton('Şəkil çək');
  expect(await screen.findByText('Göndərilməyib')).toBeTruthy();
  screens.unmount();
  company.faults.next({ kind: 'dead', match: 'GET /service/work-orders' });
  open(`/${order.id}`);
  expect(await screen.findByText('Göndərilməyib')).toBeTruthy(); // though the order doesn't load
  company.faults.next({ kind: 'drop', match: 'POST /service/work-orders' });
  await pressButton('Yenidən göndər');
  await screen.findByText(/^photo-\d+/);
  expect(screen.queryByText('Göndərilməyib')).toBeNull();
  expect(order.attachments).toHaveLength(3);
  expect(order.attachments[2].kind).toBe('receipt');
});

test('a photo that is there after all is gone from those that wait, and nothing is said to have changed', async () => {
  const company = await startAs('technician');
  const order = orderOf(company, 1);
  phone.files['file:///done.jpg.jpg'] = 'a picture';
  phone.picture = { uri: 'file:///done.jpg', width: 800, height: 600 };
  open(`/${order.id}`);
  await screen.findByRole('button', { name: 'Şəkil çək' });
  losesAnswer(company, '/attachments', 'GET /service/work-orders', 'POST /service/work-orders');
  await pressButton('Şəkil çək');
  await screen.findByText('Göndərilməyib');
  await screen.findByText(/hələ bilinmir/);
  company.faults.clear();
  await pressButton('Yenidən göndər');
  await screen.findByText(/^photo-\d+/);
  await waitFor(() => expect(screen.queryByText('Göndərilməyib')).toBeNull());
  expect(screen.queryByRole('alert')).toBeNull();
  expect(order.attachments).toHaveLength(3);
});

test('the invoice is about what is left, and written once', async () => {
  const company = await startAs('service-dispatcher');
  const order = orderOf(company, 9); // 394.27, of which 120.50 are invoiced
  const debts = company.tables.receivables.length;
  open(`/${order.id}`);
  await pressButton('Faktura yaz');
  expect(phone.alerts.at(-1)?.message).toBe('273,77 ₼');
  company.faults.next({ kind: 'drop', match: 'POST /service/work-orders' });
  pressAlert('Faktura yaz');
  await told('Bu sizinkidir?');
  pressAlert('Bəli');
  expect(await screen.findByRole('button', { name: 'Kredit-nota' })).toBeTruthy();
  expect(order).toMatchObject({ status: 'invoiced', invoiced_amount: '394.27' });
  expect(company.tables.receivables).toHaveLength(debts + 1);
});

test('a part of the bill is written once, though nobody knew at first whether it was', async () => {
  const company = await startAs('service-dispatcher');
  const order = orderOf(company, 9);
  open(`/${order.id}`);
  await pressButton('Hissə-hissə faktura');
  await type('Fakturanın məbləği', '100');
  const { fetch } = company;
  let reads = 0; // since it was sent: the first one fails, too
  company.fetch = async (request) => {
    if (request.method === 'GET' && order.invoiced_amount === '220.50' && ++reads === 1) throw new TypeError('dead');
    return fetch(request);
  };
  company.faults.next({ kind: 'drop', match: 'POST /service/work-orders' });
  await pressButton('Hissə-hissə faktura');
  await screen.findByText('Fakturasız qalıb: 173,77 ₼');
  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Hissə-hissə faktura' }).at(-1)).toBeEnabled());
  await pressButton('Hissə-hissə faktura');
  await told('Bu sizinkidir?');
  await act(async () => pressAlert('Bəli'));
  await waitFor(() => expect(screen.queryByDisplayValue('100')).toBeNull()); // it asks for no other press
  expect(order.invoiced_amount).toBe('220.50');
});

test('nobody stops the timer that a colleague has started since', async () => {
  const company = await startAs('technician2');
  const order = orderOf(company, 1);
  open(`/${order.id}`);
  await screen.findByText(/Taymeri dayandır/);
  const since = new Date().toISOString();
  order.timer_started_at = since;
  await pressButton(/Taymeri dayandır/);
  await screen.findByText(/Bu arada dəyişib/);
  expect(order.timer_started_at).toBe(since);
});

test('a reason that could not be sent stays in its sheet', async () => {
  const company = await startAs('technician2');
  const order = orderOf(company, 12);
  open(`/${order.id}`);
  await pressButton('Müştəri qəbul etmədi');
  await type(/^Müştəri niyə/, 'Qapı bağlanmır');
  company.faults.next({ kind: 'dead', match: 'POST /service/work-orders' });
  await pressButton('Müştəri qəbul etmədi');
  expect((await screen.findAllByText('Yadda saxlanmadı')).length).toBeGreaterThan(0);
  expect(screen.getByDisplayValue('Qapı bağlanmır')).toBeTruthy();
  await pressButton('Müştəri qəbul etmədi');
  expect(await screen.findByText('Müştəri işi qəbul etməyib: Qapı bağlanmır')).toBeTruthy();
});

test('hours are booked to the technician, and wait until he is known', async () => {
  const company = await startAs('technician2');
  const order = orderOf(company, 2);
  company.faults.next({ kind: 'dead', match: 'GET /service/work-orders' });
  open(`/line?type=time&id=${order.id}`);
  await type('Saat', '1,5');
  expect(screen.getByRole('button', { name: 'Əlavə et' })).toBeDisabled();
  await press('Məlumat yüklənmədi');
  await screen.findByText(order.technician_name);
  await pressButton('Əlavə et');
  await screen.findByText('Taymeri başlat');
  expect(order.times).toMatchObject([{ employee_id: order.technician_id, hours: '1.50', kind: 'work' }]);
});

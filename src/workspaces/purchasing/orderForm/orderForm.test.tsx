import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { type Row, uuid } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { press, startAs } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { makeLine, unreadable } from '../quickBuy/lines';
import { faultOf, type POFormLine } from './lines';
import { POForm } from './poForm';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('buyer');
});

const scan = async (text: string) => {
  const field = await screen.findByLabelText('Məhsulun barkodu');
  await act(async () => void fireEvent(field, 'submitEditing', { nativeEvent: { text } }));
};

test('pieces and weighed goods are ordered once, by scanning, though the answer is lost', async () => {
  const { purchaseOrders, suppliers, products } = company.tables;
  const before = purchaseOrders.length;
  const piece = products.find((one) => one.barcode && !one.scale_product_code)!;
  const weighed = products.find((one) => one.scale_product_code)!;
  renderRouter(
    { 'new-order': () => <POForm presetSupplierId={suppliers[0].id} />, 'manage/purchasing/orders/index': () => null },
    { initialUrl: '/new-order' },
  );
  const kilos = (grams: string) => `22${weighed.scale_product_code}${grams}0`;
  for (const code of [piece.barcode, kilos('00750'), kilos('01500')]) await scan(code);
  await screen.findByText(/\+1.5 kq → 2.25$/);
  await press('Seçin');
  await press(company.tables.locations[0].name);
  const price = (of: string) => screen.getByLabelText(`${of}: Qiymət, ƏDV ilə`);
  await act(async () => void fireEvent.changeText(price(piece.name_az), '1.234,50'));
  await act(async () => void fireEvent.changeText(price(weighed.name_az), '9,5'));
  await press('Qaralamanı saxla');
  await screen.findByText(/: Rəqəmi düzgün yazın$/);
  expect(purchaseOrders).toHaveLength(before);

  await act(async () => void fireEvent.changeText(price(piece.name_az), '1,5'));
  company.faults.next({ kind: 'drop', match: 'POST /purchase-orders' });
  await press('Qaralamanı saxla');
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Qaralama saxlanıldı'));
  expect(purchaseOrders).toHaveLength(before + 1);
  expect(purchaseOrders[0]).toMatchObject({ status: 'draft', total: '22.88', supplier_id: suppliers[0].id });
});

test('a code that no product has stays listed beside what is ordered', async () => {
  const [tea] = company.tables.products;
  renderRouter({ index: () => <POForm /> });
  for (const code of ['7770001', tea.barcode]) await scan(code);
  await screen.findByLabelText(new RegExp(`^${tea.name_az}: Miqdar`));
  expect(screen.getByRole('button', { name: '7770001' })).toBeTruthy();
});

test.each([
  ['quantity', '54760000000031', '2'],
  ['price', '5', '2.54760000000031'],
])('nothing is bought with a barcode scanned into the %s', (_, qty, price) => {
  expect(faultOf([{ qty, unit_cost: price } as POFormLine])?.key).toBe('bad_number');
  expect(unreadable([makeLine({ qty, purchase_price: price })])).toBeTruthy();
});

test('an order that is corrected after a lost answer stays one order', async () => {
  const { purchaseOrders, suppliers, products, locations } = company.tables;
  const before = purchaseOrders.length;
  const { barcode, name_az } = products.find((one) => one.barcode && !one.scale_product_code)!;
  renderRouter(
    { 'new-order': () => <POForm presetSupplierId={suppliers[0].id} />, 'manage/purchasing/orders/index': () => null },
    { initialUrl: '/new-order' },
  );
  await scan(barcode);
  await press('Seçin');
  await press(locations[0].name);
  const enter = async (field: string, text: string) =>
    act(async () => void fireEvent.changeText(await screen.findByLabelText(`${name_az}: ${field}`), text));
  await enter('Qiymət, ƏDV ilə', '2');
  losesAnswer(company, '/purchase-orders', 'GET /purchase-orders');
  await press('Qaralamanı saxla');
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await enter('Qiymət, ƏDV ilə', '3');
  await act(async () => void fireEvent(screen.getByLabelText('Qaralama kimi saxla'), 'valueChange', false));
  await press('Yarat və təsdiqlə');
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Sifariş yaradıldı'));
  expect(purchaseOrders).toHaveLength(before + 1);
  expect(purchaseOrders[0]).toMatchObject({ status: 'confirmed', total: '3.00' });
});

test("a colleague's change of another line stands when an order is saved", async () => {
  const { purchaseOrders, products } = company.tables;
  const [order] = purchaseOrders;
  const [mine, his] = products;
  const line = ({ id, name_az }: Row) => ({ id: uuid(name_az), product_id: id, product_name: name_az, qty: '1' });
  const linesOf = () => order.lines.map((one: Row) => [one.product_id, Number(one.qty), Number(one.unit_cost)]);
  Object.assign(order, { status: 'draft', lines: [mine, his].map((one) => ({ ...order.lines[0], ...line(one) })) });
  const { unit_cost } = order.lines[1];
  renderRouter(
    { 'old-order': () => <POForm editId={order.id} />, 'manage/purchasing/orders/[id]/index': () => null },
    { initialUrl: '/old-order' },
  );
  const price = await screen.findByLabelText(`${mine.name_az}: Qiymət, ƏDV ilə`);
  await act(async () => void fireEvent.changeText(price, '77'));
  order.lines = order.lines.map((one: Row, i: number) => ({
    ...one,
    id: uuid(`saved again ${i}`),
    qty: i ? '55' : '1',
  }));
  await press('Dəyişiklikləri saxla');
  await screen.findByText(/^Bu arada dəyişib/);
  await press('Dəyişiklikləri saxla');
  await waitFor(() => expect(linesOf()[0]).toEqual([mine.id, 1, 77]));
  expect(linesOf()).toEqual([
    [mine.id, 1, 77],
    [his.id, 55, Number(unit_cost)],
  ]);
});

test('who changes an order that a colleague has just confirmed learns that first', async () => {
  const [order] = company.tables.purchaseOrders;
  Object.assign(order, { status: 'draft', lines: [{ ...order.lines[0], qty: '10' }] });
  renderRouter(
    { 'old-order': () => <POForm editId={order.id} />, 'manage/purchasing/orders/[id]/index': () => null },
    { initialUrl: '/old-order' },
  );
  const qty = await screen.findByLabelText(/: Miqdar/);
  await act(async () => void fireEvent.changeText(qty, '20'));
  order.status = 'confirmed';
  await press('Dəyişiklikləri saxla');
  await screen.findByText(/^Bu arada dəyişib/);
  await screen.findByText(`${order.doc_no} · Təsdiqlənib`);
  expect(Number(order.lines[0].qty)).toBe(10);
  await press('Dəyişiklikləri saxla');
  await waitFor(() => expect(Number(order.lines[0].qty)).toBe(20));
});

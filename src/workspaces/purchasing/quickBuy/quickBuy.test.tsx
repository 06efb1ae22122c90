import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { press, startAs, type } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import QuickBuyScreen from '@/app/(app)/manage/purchasing/quick-buy';
import { initI18n } from '@/i18n/i18n';
import type { PurchaseOrderLine } from '../orders';
import { isPartOf } from '../quickBuy';
import {
  addProduct,
  addUnknown,
  bodyLine,
  isValid,
  makeLine,
  type QbLine,
  stillToBuy,
  vendorsOf,
  withRecord,
} from './lines';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('owner');
});

const milk = { id: 'm', name_az: 'Süd', barcode: '1' };

test('a product is on one line, however it gets there', () => {
  let lines: readonly QbLine[] = [];
  for (const more of [1.1, 2.2]) lines = addProduct(lines, milk, more);
  for (const code of ['77', '77']) lines = addUnknown(lines, code);
  expect(lines.map(({ mode, qty }) => [mode, qty])).toEqual([
    ['new', '2'],
    ['existing', '3.3'],
  ]);
});

test('what the catalogue knows fills in what nobody has typed, and the sale price stays as it is', () => {
  const record = { ...milk, cost_price: '1.2', sale_price: '1.80', preferred_supplier_id: 's' };
  const [line, typed] = withRecord(
    [makeLine({ product_id: 'm' }), makeLine({ product_id: 'm', purchase_price: '1.50', supplier_new_name: 'Yeni' })],
    record,
  );
  expect(line).toMatchObject({ purchase_price: '1.2', sale_price: '1.8', supplier_id: 's' });
  expect(typed).toMatchObject({ purchase_price: '1.50', supplier_id: '' });
  expect(bodyLine(line)).toMatchObject({ supplier_id: 's', sale_price: null });
  expect(bodyLine({ ...line, sale_price: '2,1' })).toMatchObject({ sale_price: 2.1 });
});

test.each<[string, Partial<QbLine>, boolean]>([
  ['the vendor of its product', { product_id: 'm' }, true],
  ['no vendor', { product_id: 'x' }, false],
  ['a new vendor', { product_id: 'x', supplier_new_name: 'A' }, true],
  ['no name', { mode: 'new', supplier_id: 's' }, false],
  ['no price', { product_id: 'm', purchase_price: '' }, false],
])('a line with %s', (_, fields, valid) => {
  expect(isValid(makeLine({ purchase_price: '1', ...fields }), { m: 's' })).toBe(valid);
});

test('new vendors that differ in case are one', () => {
  const names = ['Ağ Süd', ' ağ süd '];
  const lines = names.map((supplier_new_name) => makeLine({ product_id: 'm', purchase_price: '1', supplier_new_name }));
  expect(vendorsOf(lines, {})).toBe(1);
});

test('a purchase is known by the goods of its vendor, not by a product that somebody else has ordered', () => {
  const qb = (fields: Partial<QbLine>) => bodyLine(makeLine({ purchase_price: '1', ...fields }));
  const sent = [
    qb({ product_id: 'm', qty: '2', supplier_id: 's' }),
    qb({ mode: 'new', name: 'Nar suyu', supplier_new_name: 'Göyçay Nar' }),
    qb({ product_id: 'x' }),
  ];
  const order = (supplier_id: string, supplier_name: string, product_id: string, qty: string) =>
    isPartOf({ supplier_id, supplier_name, lines: [{ product_id, qty } as PurchaseOrderLine] }, sent);
  expect(order('s', 'Süd', 'm', '2.000')).toBe(true);
  expect(order('n', 'göyçay nar ', 'made', '1.000')).toBe(true);
  expect(order('u', 'Un', 'x', '1.000')).toBe(true);
  expect(order('s', 'Süd', 'm', '5.000')).toBe(false);
  expect(order('other', 'Un', 'm', '2.000')).toBe(false);
});

const wait = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

test('goods are bought once though the answer is lost; a line without a vendor stays, and only it is kept', async () => {
  const { purchaseOrders, formDrafts, suppliers } = company.tables;
  const before = purchaseOrders.length;
  renderRouter({ 'quick-buy': QuickBuyScreen }, { initialUrl: '/quick-buy' });
  await press('Yeni məhsul');
  await type('Məhsulun adı', 'Nar suyu');
  await type('Nar suyu: Alış qiyməti', '2,5');
  await press('Təchizatçını seçin');
  await press('Yeni təchizatçı');
  await type('Təchizatçı', 'Göyçay Nar');
  await press('Yeni məhsul');
  const [name] = await screen.findAllByLabelText('Məhsulun adı');
  await act(async () => void fireEvent.changeText(name, 'Limon'));
  await wait(2000);
  expect(formDrafts[0].payload.lines).toHaveLength(2);

  company.faults.next({ kind: 'drop', match: 'POST /quick-buy' });
  await press(/^Alışı yaz/);
  await screen.findByText('Alış yazıldı');
  expect(purchaseOrders).toHaveLength(before + 1);
  expect(suppliers[0].name).toBe('Göyçay Nar');

  await press('Yeni alış');
  await screen.findByDisplayValue('Limon');
  await wait(2000);
  await waitFor(() => expect(formDrafts).toHaveLength(1));
  expect(formDrafts[0].payload.lines).toMatchObject([{ name: 'Limon' }]);
});

test('what was scanned before the press is still looked up, and bought with the rest', async () => {
  const { products, purchaseOrders } = company.tables;
  const [first, second] = products.filter(
    (one) => one.barcode && one.preferred_supplier_id && Number(one.cost_price) > 0,
  );
  renderRouter({ 'quick-buy': QuickBuyScreen }, { initialUrl: '/quick-buy' });
  const field = await screen.findByLabelText('Barkod');
  const scan = (text: string) => fireEvent(field, 'submitEditing', { nativeEvent: { text } });
  await act(async () => scan(first.barcode));
  await screen.findByLabelText(`${first.name_az}: Miqdar`);
  await wait(1000);
  company.faults.next({ kind: 'delay', match: '/products', ms: 1000, times: 2 });
  await act(async () => {
    scan(second.barcode);
    scan(first.barcode);
  });
  await press(/^Alışı yaz/);
  await wait(5000);
  await screen.findByText('Alış yazıldı');
  const bought = purchaseOrders.filter((order) => order.lines.some((line: { qty: string }) => line.qty === '2.000'));
  expect(bought[0].lines[0].product_name).toBe(first.name_az);
});

test('nothing is bought without what was scanned before the press and could not be looked up', async () => {
  const { products, purchaseOrders } = company.tables;
  const [first, second] = products.filter(
    (one) => one.barcode && one.preferred_supplier_id && Number(one.cost_price) > 0,
  );
  const before = purchaseOrders.length;
  renderRouter({ 'quick-buy': QuickBuyScreen }, { initialUrl: '/quick-buy' });
  await scan(first);
  await wait(1000);
  company.faults.next({ kind: 'delay', match: '/products', ms: 1000 });
  company.faults.next({ kind: 'status', match: '/products', times: 9 });
  const field = await screen.findByLabelText('Barkod');
  await act(async () => {
    fireEvent(field, 'submitEditing', { nativeEvent: { text: first.barcode } });
    fireEvent(field, 'submitEditing', { nativeEvent: { text: second.barcode } });
  });
  await press(/^Alışı yaz/);
  await wait(5000);
  expect(purchaseOrders).toHaveLength(before);
  await press(/^Alışı yaz/); // who has read why
  await screen.findByText('Alış yazıldı');
});

const scan = async ({ barcode, name_az }: Row) => {
  const field = await screen.findByLabelText('Barkod');
  await act(async () => void fireEvent(field, 'submitEditing', { nativeEvent: { text: barcode } }));
  await screen.findByLabelText(`${name_az}: Miqdar`);
  await wait(2000);
};
/** Nobody knows then whether it is bought. */
const postInDark = async () => {
  losesAnswer(company, '/quick-buy', 'GET /purchase-orders');
  await press(/^Alışı yaz/);
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
};
const open = () => renderRouter({ 'quick-buy': QuickBuyScreen }, { initialUrl: '/quick-buy' });

test.each([
  ['on the form', false, false],
  ['in a draft that is restored', true, true],
  ['in a draft that is left', true, false],
])(
  'what turns out to be bought is bought once, also %s; what was added since is bought next',
  async (_, leave, restore) => {
    const { products, purchaseOrders } = company.tables;
    const before = purchaseOrders.length;
    const [first, second] = products.filter(
      (one) => one.barcode && one.preferred_supplier_id && Number(one.cost_price) > 0,
    );
    open();
    await scan(first);
    await postInDark();
    if (leave) {
      screen.unmount();
      open();
      await screen.findByText('Davam et');
    }
    if (restore) await press('Davam et');
    await scan(second);
    await press(/^Alışı yaz/);
    await screen.findByText(/^Əvvəl göndərdiyiniz/);
    expect(screen.queryByLabelText(`${first.name_az}: Miqdar`)).toBeNull();
    expect(screen.queryByText('Davam et')).toBeNull();
    await press(/^Alışı yaz/);
    await screen.findByText('Alış yazıldı');
    const bought = purchaseOrders.slice(0, purchaseOrders.length - before);
    expect(bought.map((order) => order.lines[0].product_name)).toEqual([second.name_az, first.name_az]);
    await wait(2000);
    expect(company.tables.formDrafts).toEqual([]);
  },
);

test('who corrects a price after a lost answer reads how the purchase is booked', async () => {
  const { products, purchaseOrders } = company.tables;
  const before = purchaseOrders.length;
  const tea = products.find((one) => one.barcode && one.preferred_supplier_id) as Row;
  open();
  await scan(tea);
  await type(`${tea.name_az}: Alış qiyməti`, '3');
  await postInDark();
  await type(`${tea.name_az}: Alış qiyməti`, '4');
  await press('İndi ödə');
  await press(/^Alışı yaz/);
  await screen.findByText(/^Cəmi: 3,00 ₼ · Sonra ödə$/);
  expect(purchaseOrders).toHaveLength(before + 1);
  const [{ doc_no, supplier_name }] = purchaseOrders;
  await screen.findByText(new RegExp(`ilk dəfə göndərdiyiniz kimi yazılıb \\(${doc_no} · ${supplier_name}\\)`));
});

test('of a quantity that has grown since the purchase, the rest is left to buy', () => {
  const bought = [bodyLine(makeLine({ product_id: 'm', qty: '1,1' }))];
  const lines = [makeLine({ product_id: 'm', qty: '3.3' }), makeLine({ product_id: 'x' })];
  expect(stillToBuy(lines, bought).map(({ qty }) => qty)).toEqual(['2.2', '1']);
});

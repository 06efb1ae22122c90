import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { partId } from 'demo/avto/exampleParts';
import { find } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import PartCard from '@/app/(app)/avto/parts/[id]';
import PartsCounter from '@/app/(app)/avto/parts/counter';
import EditPart from '@/app/(app)/avto/parts/edit';
import ImportParts from '@/app/(app)/avto/parts/import';
import PartsSearch from '@/app/(app)/avto/parts/index';
import PartLink from '@/app/(app)/avto/parts/link';
import NewPart from '@/app/(app)/avto/parts/new';
import PartsOrder from '@/app/(app)/avto/parts/order';
import PartsStock from '@/app/(app)/avto/parts/stock';
import { useFeaturesStore } from '@/core/features';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, pressAlert } from '@/platform/twins/phone';
import { linesOf, usePicks } from './part/proposal';
import { createPurchaseOrders, fetchProposal, searchParts } from './parts';
import { usePartsBasket } from './partsBasket';

beforeAll(() => initI18n());
beforeEach(() => {
  newPhone();
  usePartsBasket.getState().clear();
});

const open = appOf(
  {
    'avto/parts/index': PartsSearch,
    'avto/parts/[id]': PartCard,
    'avto/parts/counter': PartsCounter,
    'avto/parts/edit': EditPart,
    'avto/parts/import': ImportParts,
    'avto/parts/link': PartLink,
    'avto/parts/new': NewPart,
    'avto/parts/order': PartsOrder,
    'avto/parts/stock': PartsStock,
  },
  '/avto/parts',
);

async function pressTab(name: string | RegExp) {
  const tab = await screen.findByRole('tab', { name });
  await act(async () => void fireEvent.press(tab));
}

test('found by name, put into the basket, and sold on credit to a customer', async () => {
  const { tables } = await startAs('parts-clerk');
  open('');
  await type('Ad, nömrə və ya barkod', '5W-30');
  await pressButton('Səbətə at: Mühərrik yağı 5W-30');
  await pressTab(/^Kassa/);
  await press('Nisyə');
  await screen.findByText('Nisyə satış üçün müştəri seçin');
  expect(screen.getByRole('button', { name: 'Satışı keçir' })).toBeDisabled();
  const [customer] = tables.customers;
  await type('Müştərinin adı və ya telefonu', customer.name);
  await press(customer.name);
  await pressButton('Satışı keçir');
  await screen.findByText(/^Satıldı: /);
  expect(tables.sales[0]).toMatchObject({ customer_id: customer.id, tenders: [{ type: 'credit' }] });
  expect(usePartsBasket.getState()).toMatchObject({ lines: [], customer: null });
});

test('a part is found though it is scanned into the field for a car', async () => {
  await startAs('parts-clerk');
  const { barcode, name } = (await searchParts({ q: '5W-30' })).rows[0];
  open('');
  const car = await screen.findByPlaceholderText(/VIN/);
  fireEvent.changeText(car, barcode);
  fireEvent(car, 'submitEditing', { nativeEvent: { text: barcode } });
  await waitFor(() => expect(screen.getAllByRole('button', { name: /^Səbətə at/ })).toHaveLength(1));
  expect(screen.getByText(name)).toBeTruthy();
});

test('a sale without an answer is the same one after a look at another tab', async () => {
  const { tables, faults } = await startAs('parts-clerk');
  const before = tables.sales.length;
  usePartsBasket.getState().add((await searchParts({ q: '5W-30' })).rows[0]);
  open('/counter');
  await press('Kart');
  faults.next({ kind: 'drop', match: 'POST /avto/parts/counter-sale' });
  await pressButton('Satışı keçir');
  await screen.findByText(/^Cavab gəlmədi/);
  await pressTab('Anbar');
  await pressTab(/^Kassa/);
  await pressButton('Satışı keçir');
  await screen.findByText(`Satıldı: ${tables.sales[0].doc_no}, 13,50 ₼`);
  expect(tables.sales).toHaveLength(before + 1);
  expect(tables.sales[0].tenders[0].type).toBe('card');
});

test('no count is begun by a clerk who could not open it', async () => {
  await startAs('parts-clerk');
  open('/stock');
  await screen.findByRole('button', { name: 'Hissə anbarında sayım başlat' });
  act(() => useFeaturesStore.setState({ moduleRoutes: ['/avto'] }));
  expect(screen.queryByRole('button', { name: 'Hissə anbarında sayım başlat' })).toBeNull();
  act(() => useFeaturesStore.setState({ moduleRoutes: null }));
});

test('a corrected quantity stays through other screens, until the orders are made', async () => {
  const { tables } = await startAs('parts-clerk');
  const before = tables.purchaseOrders.length;
  open('/order');
  await type('Antifriz: Sifariş təklifi', '7,5');
  await pressTab('Anbar');
  await screen.findByText('Hissə anbarında sayım başlat');
  await pressTab('Sifariş');
  await screen.findByDisplayValue('7,5');
  await pressButton('Sifariş yarat (təchizatçı: 3)');
  await screen.findByText(/Qaralama alış sifarişləri/);
  expect(tables.purchaseOrders).toHaveLength(before + 3);
  const lines = tables.purchaseOrders.flatMap((order) => order.lines);
  expect(lines.find((line) => line.product_id === partId(2))).toMatchObject({ qty: '7.500' });
  await waitFor(() => expect(usePicks.getState()).toEqual({}));
});

test('what a colleague has ordered meanwhile shows, and is not ordered again', async () => {
  const { tables } = await startAs('parts-clerk');
  open('/order');
  await screen.findByRole('button', { name: 'Sifariş yarat (təchizatçı: 3)' });
  await createPurchaseOrders(linesOf((await fetchProposal()).rows, {}));
  const before = tables.purchaseOrders.length;
  await pressButton('Sifariş yarat (təchizatçı: 3)');
  await screen.findByText(/^Bu arada dəyişib/);
  expect(tables.purchaseOrders).toHaveLength(before);
});

test('orders whose answer was lost are not made again because a quantity has changed since', async () => {
  const { tables, faults } = await startAs('parts-clerk');
  const before = tables.purchaseOrders.length;
  open('/order');
  await type('Antifriz: Sifariş təklifi', '7,5');
  faults.next({ kind: 'drop', match: 'POST /avto/parts/proposal' });
  faults.next({ kind: 'dead', match: 'GET /purchase-orders/' }); // the look for them
  await pressButton('Sifariş yarat (təchizatçı: 3)');
  await screen.findByText(/^Cavab gəlmədi/);
  await type('Antifriz: Sifariş təklifi', '8');
  await pressButton('Sifariş yarat (təchizatçı: 3)');
  await screen.findByText(/^Əvvəl göndərdiyiniz/);
  expect(tables.purchaseOrders).toHaveLength(before + 3);
  expect(usePicks.getState()).toEqual({});
});

test('the card sets a bin, tells whether a car fits, and lets go of an analogue', async () => {
  const { tables } = await startAs('parts-clerk');
  const part = find(tables.avtoParts, partId(4));
  open(`/${part.id}`);
  await press('Rəf: A-5-5 · Dəyiş');
  await type('Rəf', 'b-i1');
  await pressButton('Yadda saxla');
  await screen.findByText('Rəf: B-I1 · Dəyiş');
  await type('VIN, nömrə və ya model', 'K4');
  expect(screen.getByRole('button', { name: 'Yoxla' })).toBeDisabled();
  await type('VIN, nömrə və ya model', 'Express');
  await pressButton('Yoxla');
  await screen.findByText(/^Şimşək Express .*: uyğun deyil$/);
  await pressButton(/^Əlaqəni sil/);
  pressAlert('Əlaqəni sil');
  await waitFor(() => expect(part.analogues).toEqual([]));
});

test('a supplier who has become inactive stays with the part when its note is saved', async () => {
  const { tables } = await startAs('parts-clerk');
  const part = find(tables.avtoParts, partId(5));
  find(tables.suppliers, part.supplier_id).status = 'inactive';
  const { supplier_id, service_price } = part;
  open(`/edit?id=${part.id}`);
  await type('Qeyd', 'Rəfdə');
  part.wholesale_price = '8.10'; // a colleague
  await pressButton('Yadda saxla');
  await screen.findByDisplayValue('8.1'); // it shows before it is agreed to
  await pressButton('Yadda saxla');
  await waitFor(() => expect(part.note).toBe('Rəfdə'));
  expect(part).toMatchObject({ supplier_id, service_price, wholesale_price: '8.1' });
});

test('"Save" adds the number and the car that are typed, but no make that is left from the last one', async () => {
  const { tables } = await startAs('parts-clerk');
  const part = find(tables.avtoParts, partId(5));
  const cars = part.fitment.length;
  const view = open(`/edit?id=${part.id}`);
  await type('Nömrə', 'zz-9');
  await type('Marka', 'Tufan');
  await type('Model', 'T5');
  await pressButton('Avtomobil əlavə et');
  await waitFor(() => expect(screen.getByLabelText('Model').props.value).toBe(''));
  await pressButton('Yadda saxla');
  await waitFor(() => expect(view.getPathname()).toBe(`/avto/parts/${part.id}`));
  expect(part.numbers.at(-1)).toMatchObject({ number: 'ZZ-9', kind: 'cross' });
  expect(part.fitment).toHaveLength(cars + 1);
  view.unmount();
  open(`/edit?id=${part.id}`);
  await type('Model', 'K4');
  await pressButton('Yadda saxla');
  await screen.findByText('Avtomobilin markasını yazın.');
  await type('Marka', 'Kəpəz');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(part.fitment.at(-1)).toMatchObject({ make: 'Kəpəz', model: 'K4' }));
});

test('a file is checked first, again for another vendor, and imported once although the answer is lost', async () => {
  const { tables, faults } = await startAs('parts-clerk');
  const before = tables.avtoParts.length;
  const uri = 'file:///parts.csv';
  phone.files[uri] = 'number,name,sale_price\nQQ-1,Qapı kilidi,20\nQQ-2,Güzgü,35';
  phone.picked = { uri, name: 'parts.csv', mimeType: 'text/csv', size: 60 };
  open('/import');
  await pressButton('Fayl');
  await pressButton('Faylı yoxla');
  await screen.findByText(/^Sətir: 2. Yeni: 2/);
  await pressButton(/^Təchizatçı/);
  await press(tables.suppliers[0].name);
  await pressButton('Faylı yoxla');
  await screen.findByRole('button', { name: 'İmport et' });
  faults.next({ kind: 'drop', match: 'POST /avto/parts/import' });
  await pressButton('İmport et');
  await screen.findByText(/^Yazıldı. Yeni: 2/);
  expect(tables.avtoParts).toHaveLength(before + 2);
  expect(screen.getByRole('button', { name: 'Faylı yoxla' })).toBeDisabled();
});

import { act, fireEvent, screen } from '@testing-library/react-native';
import { press, startAs } from 'demo/user';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import CartScreen from '@/app/(app)/pos/cart';
import SaleDone from '@/app/(app)/pos/done';
import { upsertProducts } from '@/core/catalog';
import { getDb } from '@/core/db';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { useCartStore } from './cart';
import { CatalogScreen } from './catalogScreen';
import { noteSold } from './checkout/sold';

beforeAll(() => initI18n());

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

test('two taps on a product that was searched for are two pieces of it, and no quick item', async () => {
  const { tables } = await startAs('cashier');
  const [milk, bread] = tables.products;
  await upsertProducts([milk, { ...bread, is_favorite: true }] as never);
  useCartStore.getState().clear();
  renderRouter({ index: () => <CatalogScreen /> });
  await press('Axtarış');
  const box = screen.getByPlaceholderText('Ad və ya barkod');
  fireEvent.changeText(box, milk.barcode);
  await press(milk.name_az);
  await pass(300);
  await press(milk.name_az);
  const sold = () => useCartStore.getState().lines.map(({ product, qty }) => [product.id, qty]);
  expect(sold()).toEqual([[milk.id, 2]]);
  fireEvent.changeText(box, `${milk.barcode}s`);
  expect(box).toHaveDisplayValue('s'); // the next search
  fireEvent.changeText(box, milk.barcode);
  await press(milk.name_az);
  await pass(600);
  expect(box).toHaveDisplayValue('');
  fireEvent.press(await screen.findByText(bread.name_az));
  expect(sold()).toHaveLength(1);
  await pass(600);
  fireEvent.press(screen.getByText(bread.name_az));
  expect(sold()).toHaveLength(2);
});

test('who has found a product by its name scans the next ones, with the cursor in the search or nowhere', async () => {
  const { tables } = await startAs('cashier');
  const [milk, bread] = tables.products;
  await upsertProducts([milk, { ...bread, barcode: 'ev-17' }] as never);
  useCartStore.getState().clear();
  renderRouter({ index: () => <CatalogScreen /> });
  await press('Axtarış');
  const box = screen.getByPlaceholderText('Ad və ya barkod');
  fireEvent.changeText(box, milk.name_az);
  await press(milk.name_az);
  await pass(1000);
  for (const field of [box, screen.getByPlaceholderText('Barkodu skan edin və ya yazın')]) {
    for (const code of [milk.barcode, 'ev-17']) {
      fireEvent.changeText(field, code);
      fireEvent(field, 'submitEditing', { nativeEvent: { text: code } });
      await pass(400);
    }
  }
  expect(box).toHaveDisplayValue('');
  expect(useCartStore.getState().lines.map(({ qty }) => qty)).toEqual([3, 2]);
});

test('a row that has come under the other thumb, because one above it has gone, takes no tap for a moment', async () => {
  const { tables } = await startAs('cashier');
  useCartStore.getState().clear();
  const products = tables.products.slice(0, 3) as never[];
  products.forEach(useCartStore.getState().addProduct);
  renderRouter({ index: () => <CartScreen /> });
  await pass(1000);
  const step = (sign: string, i: number) =>
    fireEvent.press(screen.getByLabelText(`${sign} ${tables.products[i].name_az}`));
  step('−', 1);
  act(() => {
    step('+', 0);
    step('+', 0); // before the first one is drawn
  });
  step('+', 2);
  const sold = () => useCartStore.getState().lines.map(({ qty }) => qty);
  expect(sold()).toEqual([3, 1]);
  await pass(500);
  step('+', 2);
  expect(sold()).toEqual([3, 2]);
});

test('the change of a sale stays in view, also after a second tap', async () => {
  await startAs('cashier');
  const sale = noteSold({ id: 'sale', doc: 'ST-1', total: '18', change: '2', sent: '1' });
  renderRouter({ _layout: () => <Stack />, 'pos/index': () => <Text>Kassa</Text>, 'pos/done': SaleDone });
  await act(async () => router.push({ pathname: '/pos/done', params: sale }));
  await press('Yeni satış');
  expect(screen.getByText('2,00 ₼')).toBeTruthy();
  await pass(1000);
  await press('Yeni satış');
  await screen.findByText('Kassa');
});

test('a sale that a full phone can hold only until the app ends is told as such', async () => {
  const { tables } = await startAs('cashier');
  useCartStore.getState().clear();
  useCartStore.getState().addProduct(tables.products[0] as never);
  renderRouter({ _layout: () => <Stack />, index: () => <CartScreen /> });
  const db = await getDb();
  await db.exec("CREATE TRIGGER full BEFORE INSERT ON meta BEGIN SELECT RAISE(FAIL, 'disk is full'); END");
  await press('Gözlət');
  expect(phone.alerts.at(-1)?.message).toContain('Telefonda yer yoxdur');
  expect(useCartStore.getState().lines).toHaveLength(1);
  await db.exec('DROP TRIGGER full');
});

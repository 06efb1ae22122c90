import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { appOf, press, startAs, type } from 'demo/user';
import EditProductScreen from '@/app/(app)/manage/inventory/catalog/[id]';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

let company: Company;
let product: Row;
const open = appOf(
  { 'manage/inventory/catalog/[id]': EditProductScreen, 'manage/inventory/catalog/index': () => null },
  '/manage/inventory/catalog/',
);
beforeEach(async () => {
  company = await startAs('owner');
  product = company.tables.products.find((one) => one.barcode && !one.sold_by_weight) as Row;
  open(product.id);
  await screen.findByDisplayValue(product.name_az);
});
const save = () => press('Yadda saxla');

test('the old price typed again after a lost answer is the price', async () => {
  const price = String(Number(product.sale_price));
  await type('Satış qiyməti', '99');
  company.faults.next({ kind: 'drop', match: 'PUT /products' });
  await save();
  await screen.findByText('Yadda saxlanmadı');
  expect(Number(product.sale_price)).toBe(99);
  await type('Satış qiyməti', price);
  await save();
  await waitFor(() => expect(screen.queryByLabelText('Satış qiyməti')).toBeNull());
  expect(Number(product.sale_price)).toBe(Number(price));
});

test("a new name leaves a colleague's change, once that has been shown", async () => {
  await type('Ad', 'Yaşıl çay');
  product.reorder_threshold = '7';
  await save();
  await screen.findByDisplayValue('7');
  expect(product.name_az).not.toBe('Yaşıl çay');
  await save();
  await waitFor(() => expect(product).toMatchObject({ name_az: 'Yaşıl çay', reorder_threshold: '7' }));
});

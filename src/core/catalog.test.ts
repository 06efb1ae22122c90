/*
 * Checks the phone's product table through the functions that fill and read it, and also how
 * server amounts are converted and how an update leaves other fields alone. One phone serves the
 * whole file, so products and outbox are emptied before each test and every test stores the rows
 * it needs.
 */
import { signInAs, startCompany } from 'demo/testing';
import { newPhone } from '@/platform/twins/phone';
import {
  countProducts,
  fetchProducts,
  findByBarcode,
  getProducts,
  type LocalProduct,
  replaceProducts,
  searchProducts,
  toProduct,
  updateProduct,
  upsertProducts,
} from './catalog';
import { getDb, getMeta, setMeta } from './db';
import { enqueueJob, unsyncedJobs } from './outbox';

const product = (id: string, more: Partial<LocalProduct> = {}): LocalProduct => ({
  id,
  barcode: `b${id}`,
  name_az: `Çay ${id}`,
  name_ru: null,
  category_id: null,
  cost_price: 1,
  sale_price: 2.5,
  vat_rate: 18,
  unit: 'pcs',
  promo_price: null,
  promo_from: null,
  promo_until: null,
  is_favorite: false,
  active: true,
  ...more,
});

newPhone();
beforeEach(async () => (await getDb()).exec('DELETE FROM products; DELETE FROM outbox;'));

test('the whole catalogue is replaced, also when a product stands on two pages', async () => {
  await replaceProducts([product('1'), product('2'), product('3', { active: false })]);
  // Product 4 comes twice and its later row, the one in kg, has to win. The count is 3 because the
  // inactive product 3 is stored as well, though getProducts leaves it out.
  await replaceProducts([
    product('2', { sale_price: 3 }),
    product('3', { active: false }),
    product('4'),
    product('4', { unit: 'kg' }),
  ]);
  expect(await countProducts()).toBe(3);
  expect(await getProducts(['1', '2', '3', '4'])).toEqual([
    product('2', { sale_price: 3 }),
    product('4', { unit: 'kg' }),
  ]);
});

test('a refresh by changes stores what is sold and removes what is not', async () => {
  await replaceProducts([product('1'), product('2')]);
  await upsertProducts([product('1', { active: false }), product('2', { name_az: 'Yeni' }), product('5')]);
  expect((await searchProducts('')).map((p) => p.name_az)).toEqual(['Yeni', 'Çay 5']);
});

test('a failing write leaves the old catalogue, and a sale queued meanwhile stays', async () => {
  await replaceProducts([product('1')]);
  // The null name has to make the insert fail after the old rows were deleted in the same
  // transaction, so product 1 is found again only if that delete is undone. The sale is queued
  // before the failure is awaited, so that both are under way together.
  const failing = replaceProducts([product('2'), { ...product('3'), name_az: null as never }]);
  await enqueueJob('sale', 'create_sale', { id: 'sale' });
  await expect(failing).rejects.toThrow();
  expect(await findByBarcode(' b1 ')).toMatchObject({ id: '1' });
  expect(await unsyncedJobs('create_sale')).toMatchObject([{ id: 'sale', status: 'pending' }]);
});

test('the search finds what contains the text, in capitals or not', async () => {
  const names = ['Мука высшего сорта', 'Un ƏLA növ', 'İNƏK südü', 'Qıfıl [A*]', 'Duz 5%'];
  await replaceProducts(names.map((name_az, i) => ({ ...product(String(i)), name_az })));
  const found = async (typed: string) => (await searchProducts(typed)).map(({ id }) => id).join();
  // The trimmed b3 hits a barcode, not a name. An underscore stands for one character and a
  // percent sign for any run of them, so the last text finds "Un ƏLA növ", while the bracket and
  // the star are taken literally.
  const typed = ['мука', 'ВЫСШ', 'əla', 'inək', 'QIFIL', '[a*', ' b3 ', 'süd_ğ', 'u%növ'];
  expect(await Promise.all(typed.map(found))).toEqual(['0', '0', '1', '2', '3', '3', '3', '', '1']);
});

test('typed text reaches SQL as a value', async () => {
  await replaceProducts([product('1'), product("2'; DROP TABLE products; --")]);
  expect(await searchProducts("'; DROP")).toHaveLength(1);
  expect(await findByBarcode("' OR 1=1 --")).toBeNull();
  await setMeta("a'b", '1');
  expect([await getMeta("a'b"), await getMeta('nothing')]).toEqual(['1', null]);
});

test('a changed product keeps what was not changed, and its cost', async () => {
  const company = startCompany();
  await signInAs(company, 'manager');
  const [first] = await fetchProducts();
  const before = { ...company.tables.products[0] };
  await updateProduct(first.id, { sale_price: 9.9 });
  // The update sends a null cost, so this also shows that the server takes null as "leave the cost
  // alone".
  expect(company.tables.products[0]).toMatchObject({ ...before, sale_price: 9.9, updated_at: expect.any(String) });
});

// The last case has a thousands comma, which Number can't read: the promo price becomes null,
// whereas an unreadable sale price or a missing cost becomes 0.
test.each([
  [
    { cost_price: '12.50', promo_price: '0' },
    { cost_price: 12.5, promo_price: 0 },
  ],
  [
    { cost_price: '', promo_price: null },
    { cost_price: 0, promo_price: null },
  ],
  [
    { sale_price: 'x', promo_price: '1,234.50' },
    { cost_price: 0, sale_price: 0, promo_price: null, unit: '', barcode: null },
  ],
])('amounts %j are read as %j', (record, expected) => {
  expect(toProduct({ id: '1', name_az: 'Çay', ...record })).toMatchObject(expected);
});

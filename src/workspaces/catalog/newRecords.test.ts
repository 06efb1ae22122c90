import type { Company } from 'demo/company';
import { signInAs, startCompany } from 'demo/testing';
import { createBrand, saveCategory, saveProduct } from '@/core/catalog';
import { pressedIn } from '@/core/sendOnce';
import { newPhone } from '@/platform/twins/phone';
import { emptyBrand } from './brands';
import { newEntry, saveEntry } from './quickEntry';
import { newGroup, newScale, scaleBody } from './scale/drafts';
import { saveScale, saveScaleGroup } from './scales';

let company: Company;
beforeEach(async () => {
  newPhone();
  company = startCompany({ products: 50 });
  await signInAs(company, 'owner');
});

const place = () => company.tables.locations[1].id;
type Case = [what: string, table: string, path: string, save: (name: string, form: { record: null }) => unknown];
test.each<Case>([
  ['product', 'products', '/products', (name_az) => saveProduct(null, { name_az, sale_price: 2 })],
  [
    'product with a barcode',
    'products',
    '/products',
    (name_az) => saveProduct(null, { name_az, barcode: name_az === 'Yay' ? '1' : '2' }),
  ],
  ['quick entry', 'products', '/products', (name_az, form) => saveEntry({ ...newEntry, name_az }, form)],
  ['category', 'categories', '/categories', (name) => saveCategory(null, { name, parent_id: null })],
  ['brand', 'brands', '/brands', (name) => createBrand({ ...emptyBrand, name })],
  ['scale', 'scales', '/scales', (name) => saveScale(null, scaleBody({ ...newScale, name, location_id: place() }))],
  [
    'group',
    'scaleGroups',
    '/scales/groups',
    (name) => saveScaleGroup(null, { ...newGroup, name, location_id: place() }),
  ],
])(
  'a new %s whose answers are lost is there once, also when its name was changed meanwhile',
  async (_, table, path, save) => {
    const form = { record: null };
    const press = (name: string) => pressedIn(form, () => save(name, form));
    const names = () => company.tables[table].map((row) => row.name_az ?? row.name);
    const before = names();
    const added = () => names().filter((name) => !before.includes(name));

    company.faults.next({ kind: 'drop', match: `POST ${path}` });
    await press('Yay');
    expect(added()).toEqual(['Yay']);

    company.faults.next({ kind: 'drop', match: `POST ${path}` });
    company.faults.next({ kind: 'delay', match: `GET ${path}`, ms: 1 }); // what is there before is read
    company.faults.next({ kind: 'dead', match: `GET ${path}` });
    await expect(press('Payız')).rejects.toThrow();
    await press('Qış');
    expect(added().sort()).toEqual(['Qış', 'Yay']);
  },
);

test('a product that was not made is not taken for another one of that name', async () => {
  const save = (name_az: string) => saveProduct(null, { name_az });
  await save('Su');
  company.faults.next({ kind: 'dead', match: 'POST /products', times: 2 });
  await expect(save('Duz')).rejects.toThrow();
  await expect(save('Su')).rejects.toThrow();
});

test('what another form has made before its answer was lost is not written over', async () => {
  const save = (name: string, form: object) => pressedIn(form, () => saveCategory(null, { name, parent_id: null }));
  const [left, next] = [{}, {}];
  const before = company.tables.categories.length;
  company.faults.next({ kind: 'drop', match: 'POST /categories' });
  company.faults.next({ kind: 'delay', match: 'GET /categories', ms: 1 }); // what is there before is read
  company.faults.next({ kind: 'dead', match: 'GET /categories', times: 2 });
  await expect(save('Yay', left)).rejects.toThrow();
  await expect(save('Qış', next)).rejects.toThrow(); // not sent: the first one's fate is unknown
  await expect(save('Qış', next)).rejects.toThrow(); // now it is known
  await save('Qış', next);
  const names = company.tables.categories.map((row) => row.name);
  expect([names.length - before, names.includes('Yay'), names.includes('Qış')]).toEqual([2, true, true]);
});

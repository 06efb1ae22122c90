/*
 * Drives the edit screens in the demo app while the test changes the same rows in the company's
 * tables behind the form. The pattern is load, type, change the row, save twice: the first press
 * must only show the notice that begins "Bu arada", the second must write the user's field and
 * leave the other person's alone. The last test covers the opposite case, where the row differs
 * only because the user's own save got through.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { appOf, press, startAs, type } from 'demo/user';
import BrandScreen from '@/app/(app)/manage/inventory/brands/[id]';
import CategoryScreen from '@/app/(app)/manage/inventory/categories/[id]';
import LabelScreen from '@/app/(app)/manage/inventory/labels/[id]';
import ScaleScreen from '@/app/(app)/manage/inventory/scales/[id]';
import GroupScreen from '@/app/(app)/manage/inventory/scales/groups/[id]';
import PluScreen from '@/app/(app)/manage/inventory/scales/plu-edit';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

/**
 * The paths in the tests follow these keys. The brand list draws nothing, as it is only where the
 * form goes after saving.
 */
const open = appOf({
  'brands/[id]': BrandScreen,
  'categories/[id]': CategoryScreen,
  'scales/[id]': ScaleScreen,
  'groups/[id]': GroupScreen,
  'labels/[id]': LabelScreen,
  plu: PluScreen,
  'manage/inventory/brands/index': () => null,
});
/**
 * `kept` and the fields of `theirs` must differ, or the final check could not hold for both.
 */
type Case = [form: string, table: keyof Company['tables'], field: string, kept: string, theirs: object];
test.each<Case>([
  ['/brands/', 'brands', 'Ad', 'name', { status: 'inactive' }],
  ['/categories/', 'categories', 'Ad', 'name', { parent_id: null }],
  ['/scales/', 'scales', 'Ad', 'name', { ip_address: '10.0.0.9' }],
  ['/groups/', 'scaleGroups', 'Qrupun adı', 'name', { active: false }],
  ['/plu?id=', 'products', 'Etiketdəki ad', 'scale_label_name', { plu_code: '99' }],
])("%s: a new name leaves a colleague's change, once that has been shown", async (path, table, field, kept, theirs) => {
  const company = await startAs('owner');
  // Only a weighed product will do for the label name. Elsewhere a row with a parent is wanted, so
  // that `parent_id: null` is a real change; tables without that field give undefined, which
  // passes, and their first row is taken.
  const row = company.tables[table].find((one) =>
    table === 'products' ? one.sold_by_weight : one.parent_id !== null,
  )!;
  open(path + row.id);
  await type(field, 'Yeni ad');
  // Has to come after the typing: by then the form holds the old values and can notice the
  // difference.
  Object.assign(row, theirs);
  await press('Yadda saxla');
  await screen.findByText(/^Bu arada/);
  // The notice alone is not enough; nothing may have been written yet.
  expect(row[kept]).not.toBe('Yeni ad');
  await press('Yadda saxla');
  await waitFor(() => expect(row).toMatchObject({ [kept]: 'Yeni ad', ...theirs }));
});

test('on one label two people can move different texts', async () => {
  const company = await startAs('owner');
  const template = company.tables.labelTemplates[0];
  open(`/labels/${template.id}`);
  // Each element has such a field, so the first one belongs to element 0.
  const [name] = await screen.findAllByLabelText('Soldan');
  await act(async () => void fireEvent.changeText(name, '3'));
  // Changes another element than the one edited, within the same `elements` value.
  template.elements = template.elements.map((one: Row, i: number) => (i === 1 ? { ...one, fontSize: 11 } : one));
  await press('Yadda saxla');
  await screen.findByText(/^Bu arada/);
  await press('Yadda saxla');
  // The empty objects also hold the count at four.
  await waitFor(() => expect(template.elements).toMatchObject([{ x: 3 }, { fontSize: 11 }, {}, {}]));
});

test('what was saved in a dead spot is saved with the next press, not told to have been changed', async () => {
  const company = await startAs('owner');
  const [brand] = company.tables.brands;
  const app = open(`/brands/${brand.id}`);
  await type('Ad', 'Yeni ad');
  // The write reaches the table but its answer does not reach the form, as the alert and the new
  // name below show together.
  losesAnswer(company, `/brands/${brand.id}`, 'GET /brands', `PUT /brands/${brand.id}`);
  await press('Yadda saxla');
  await screen.findByRole('alert');
  expect(brand.name).toBe('Yeni ad');
  company.faults.clear();
  await press('Yadda saxla');
  await waitFor(() => expect(app.getPathname()).toBe('/manage/inventory/brands'));
});

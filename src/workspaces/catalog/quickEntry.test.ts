import { act, fireEvent, screen } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { startAs, type } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import QuickEntryScreen from '@/app/(app)/manage/inventory/catalog/quick-entry';
import { initI18n } from '@/i18n/i18n';
import { newPhone } from '@/platform/twins/phone';
import { type Entry, entryFault, entryFields, newEntry, nextEntry, saveEntry } from './quickEntry';

beforeAll(() => initI18n());

const entry = (change: Partial<Entry>): Entry => ({ ...newEntry, name_az: 'Pendir', ...change });

test.each([
  ['18,5', 18.5],
  ['0', 0],
  ['', 18],
])('a VAT of "%s" is sent as %d', (vat_rate, sent) => {
  expect(entryFields(entry({ vat_rate })).vat_rate).toBe(sent);
});

test('no price counts as 0, which only a weighed product may not have', () => {
  expect(entryFields(entry({ sale_price: '.', barcode: ' ' }))).toMatchObject({ sale_price: 0, barcode: null });
  expect(entryFault(entry({ sale_price: '' }))).toBeNull();
  expect(entryFault(entry({ sale_price: '', sold_by_weight: true }))).toBe('mobile.inv2.qe.weighted_price_required');
  expect(entryFault(entry({ name_az: ' ' }))).toBe('mobile.products.required_name');
  expect(entryFault(entry({ sale_price: '1,234.50' }))).toBe('mobile.crm2.bad_number');
  expect(entryFault(entry({ cost_price: '1.2.3' }))).toBeNull();
  expect(entryFault(entry({ sale_price: '4001234567899' }))).toBe('mobile.crm2.bad_number');
  expect(entryFault(entry({ vat_rate: '47612345' }))).toBe('mobile.crm2.bad_number');
});

test('the next product keeps category, unit and VAT', () => {
  const next = nextEntry(
    entry({ category_id: 'c', uom_id: 'u', vat_rate: '0', sold_by_weight: true, sale_price: '5' }),
  );
  expect(next).toEqual({ ...newEntry, category_id: 'c', uom_id: 'u', vat_rate: '0' });
});

test('what is entered while a product is being saved belongs to the next one', () => {
  const saved = entry({ barcode: '1', vat_rate: '0' });
  expect(nextEntry(saved, { ...saved, barcode: '2' })).toEqual({ ...newEntry, barcode: '2', vat_rate: '0' });
});

test('what is scanned into the name, where the cursor waits, becomes the barcode and no product', async () => {
  const { tables } = await startAs('owner');
  const before = tables.products.length;
  renderRouter({ index: QuickEntryScreen });
  for (const code of ['4001234500001', '4001234500018']) {
    await type('Ad', code);
    await act(async () => void fireEvent(screen.getByLabelText('Ad'), 'submitEditing'));
    expect(screen.getByLabelText('Barkod').props.value).toBe(code);
  }
  expect(tables.products).toHaveLength(before);
});

test('a weighed product whose second step fails is not made twice', async () => {
  newPhone();
  const company = startCompany({ products: 5 });
  await signInAs(company, 'owner');
  const before = company.tables.products.length;
  const created = { record: null };
  const cheese = entry({ sold_by_weight: true, sale_price: '12,5' });
  company.faults.next({ kind: 'status', status: 500, match: 'PUT' });
  await expect(saveEntry(cheese, created)).rejects.toThrow();
  const saved = await saveEntry({ ...cheese, cost_price: '7' }, created);
  expect(company.tables.products).toHaveLength(before + 1);
  expect(company.tables.products.find(({ id }) => id === saved.id)).toMatchObject({
    barcode: saved.barcode,
    cost_price: 7,
  });
  expect(saved.barcode).toMatch(/^22\d{5}00000\d$/);
});

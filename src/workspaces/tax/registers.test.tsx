import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { appOf, press, startAs, type } from 'demo/user';
import Counterparties from '@/app/(app)/manage/finance/tax/counterparties';
import Asset from '@/app/(app)/manage/finance/tax/fixed-assets/[id]';
import { initI18n, setLanguage } from '@/i18n/i18n';

beforeAll(() => initI18n());
let company: Company;
beforeEach(async () => {
  company = await startAs('accountant');
});
const open = appOf({ counterparties: Counterparties, 'assets/[id]': Asset });

test('the tax number of a vendor has ten digits or is empty; what a colleague has marked meanwhile stays', async () => {
  const [vendor] = company.tables.suppliers;
  open('/counterparties');
  await press(vendor.name);
  await type('VÖEN', '130000001');
  expect(screen.getByText('VÖEN 10 rəqəmdən ibarətdir')).toBeTruthy();
  expect(screen.getByRole('button', { name: 'Yadda saxla' })).toBeDisabled();

  vendor.related_party = true;
  await type('VÖEN', '');
  await press('Yadda saxla');
  expect(await screen.findByText('Bu arada dəyişib, ona görə heç nə edilmədi. Yenidən baxın.')).toBeTruthy();
  await press('Yadda saxla');
  await waitFor(() => expect(vendor).toMatchObject({ voen: null, related_party: true }));
  await waitFor(() => expect(screen.queryByText('Yadda saxla')).toBeNull());
});

test('a new asset begins in the year of its list; thousands that English writes with a comma are no 250', async () => {
  await setLanguage('en');
  open('/assets/new?year=2019');
  const year = Number(day().slice(0, 4));
  expect(await screen.findByRole('radio', { name: '2019' })).toBeChecked();
  expect(screen.getAllByRole('radio')[0]).toHaveTextContent(String(year + 1));

  await type('Name', 'Warehouse');
  await type('Acquisition value', '250,000');
  await press('Save');
  expect(company.tables.taxAssets.some((asset) => asset.name === 'Warehouse')).toBe(false);
  await type('Acquisition value', '250000');
  await press('Save');
  await waitFor(() =>
    expect(company.tables.taxAssets.find((asset) => asset.name === 'Warehouse')).toMatchObject({
      year: 2019,
      acquisition_date: '2019-01-01',
      acquisition_value: '250000',
      value_end_year: '0',
      inventory_no: null,
    }),
  );
  await setLanguage('az');
});

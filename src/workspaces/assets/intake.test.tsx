import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { Text } from 'react-native';
import AssetForm from '@/app/(app)/manage/finance/fixed-assets/asset-form';
import FromStock from '@/app/(app)/manage/finance/fixed-assets/from-stock';
import Opening from '@/app/(app)/manage/finance/fixed-assets/opening';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { canTake, type AssetForm as Form, faultsByRow, NEW_ASSET, newAssetOf, withCategory } from './intakeRules';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('asset-keeper');
});
const FA = 'manage/finance/fixed-assets/';
const open = appOf(
  {
    [`${FA}asset-form`]: AssetForm,
    [`${FA}from-stock`]: FromStock,
    [`${FA}opening`]: Opening,
    [`${FA}asset/[id]`]: () => <Text>card</Text>,
    [`${FA}register`]: () => <Text>register</Text>,
  },
  `/${FA}`,
);
const cards = () => company.tables.fixedAssets;

const CATEGORY = { id: 'it', code: 'IT', name: 'IT', useful_life_months: 60, salvage_pct: '10' };
const typed = { salvage: true, life: true };
test.each<[string, Partial<Form>, Partial<Form>, Partial<Form>]>([
  ['a category', { cost: '1500' }, { category: 'it' }, { life: '60', salvage: '150.00' }],
  ['the cost', { category: 'it' }, { cost: '99,99' }, { life: '60', salvage: '10.00' }],
  ['a cost that is no number', { category: 'it' }, { cost: '1,,5' }, { salvage: '0.00' }],
  ['what was typed stays', { typed, life: '12', salvage: '1' }, { category: 'it' }, { life: '12', salvage: '1' }],
  ['no category any more', { category: 'it', life: '60' }, { category: '' }, { life: '60' }],
])('life and salvage value follow %s', (_, before, change, after) => {
  const form = { ...NEW_ASSET, ...before };
  expect({ ...form, ...withCategory(form, change, [CATEGORY]) }).toMatchObject(after);
});

test('a new asset is sent with what was left out', () => {
  const sent = newAssetOf({ ...NEW_ASSET, name: ' A ', quantity: '', salvage: '1500,5' }, '2026-05-01');
  expect(sent).toMatchObject({ name: 'A', cost: '0', salvage: '1500.5', useful_life_months: null, quantity: 1 });
  expect(sent.acquisition_date).toBe('2026-05-01');
});

test.each([
  ['2', '2.5', true],
  ['3', '2.5', false],
  ['0', 5, false],
  ['', 5, false],
])('%s of %s in stock can be taken: %s', (qty, onHand, can) => expect(canTake(qty, onHand)).toBe(can));

test('faults stand at their rows', () => {
  const faults = faultsByRow([
    { row: 3, field: 'cost', code: 'positive' },
    { row: 3, field: 'colour', code: 'odd' },
    { row: 4, code: 'asset_exists' },
  ]);
  expect([...faults]).toEqual([
    [3, 'İlkin dəyər: sıfırdan böyük olmalıdır; colour: odd'],
    [4, 'bu nömrə ilə əsas vəsait artıq var'],
  ]);
});

test('an asset is written down by hand, and opens', async () => {
  open('asset-form');
  await type('Adı', 'Printer');
  await pressButton('Kateqoriya: —');
  await press(/^IT/);
  await type('İlkin dəyər', '1000,50');
  expect(screen.getByRole('button', { name: 'Yadda saxla' })).toBeDisabled();
  await pressButton(/^Əks hesab/);
  await press(/^1090/);
  await pressButton('Yadda saxla');
  await screen.findByText('card');
  expect(cards().at(-1)).toMatchObject({ name: 'Printer', salvage: 50.03, acquisition_date: day() });
});

test('a note does not take back what a colleague has changed', async () => {
  const card = cards().find((one) => one.cost_center_id) as Row;
  open(`asset-form?id=${card.id}`);
  await type('Qeyd', 'Təmirdən çıxıb');
  const other = company.tables.costCenters.find(({ id }) => id !== card.cost_center_id) as Row;
  card.cost_center_id = other.id;
  await pressButton('Yadda saxla');
  await screen.findByRole('alert');
  expect(card.note).toBeFalsy();
  await pressButton('Yadda saxla');
  await screen.findByText('card');
  expect(card).toMatchObject({ note: 'Təmirdən çıxıb', cost_center_id: other.id });
});

test('goods become assets at the cost that was shown', async () => {
  const before = cards().length;
  const product = company.tables.products.find((one) => one.name_az.includes('süd')) as Row;
  open('from-stock');
  await type('Ad və ya barkod', product.name_az);
  await pressButton(/^Anbardakı mal/);
  await press(product.name_az);
  await pressButton(/^Kateqoriya/);
  await press(/^IT/);
  await type('Miqdar', '2');
  product.cost_price = '99.00';
  await pressButton('Əsas vəsaitə keçir');
  await screen.findByRole('alert');
  expect(cards()).toHaveLength(before);
  await pressButton('Əsas vəsaitə keçir');
  await screen.findByText('register');
  expect(cards().slice(before)).toMatchObject([{ name: product.name_az }, { status: 'not_in_use' }]);
});

const HEAD = 'name,category,cost,accumulated,remaining_months\n';
const pick = (lines: string) => {
  phone.picked = { uri: 'file:///old.csv', name: 'old.csv', mimeType: 'text/csv' };
  phone.files['file:///old.csv'] = HEAD + lines;
  return pressButton('Fayl seç');
};

test('a workbook is imported once, for the day for which it was checked', async () => {
  const before = cards().length;
  const confirm = () => screen.getByRole('button', { name: 'Gətir və keçir' });
  open('opening');
  await pick('Nasos,AV,0,0,12');
  await pressButton('Faylı yoxla');
  await screen.findByText('İlkin dəyər: sıfırdan böyük olmalıdır');
  expect(confirm()).toBeDisabled();
  await pick('Nasos,AV,1200,200,10');
  expect(screen.queryByText('Nasos')).toBeNull();
  await pressButton('Faylı yoxla');
  await screen.findByText('Nasos');

  losesAnswer(company, '/fixed-assets/opening/import', 'GET /fixed-assets/assets');
  await pressButton('Gətir və keçir');
  await screen.findByRole('alert');
  company.faults.clear();
  await pressButton('Gətir və keçir');
  await screen.findByText('register');
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toContain('Yeni kartlar: 1'));
  expect(cards().slice(before)).toMatchObject([{ name: 'Nasos', opening_accumulated: 200 }]);
});

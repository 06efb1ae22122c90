import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import Mapping from '@/app/(app)/manage/finance/tax/mapping';
import Rate from '@/app/(app)/manage/finance/tax/rate/[id]';
import Settings from '@/app/(app)/manage/finance/tax/settings';
import TaxCode from '@/app/(app)/manage/finance/tax-codes/[codeId]';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { codesOf } from '../taxCode/versions';
import type { TaxCode as Version } from '../taxCodes';
import { deadlineText, rateCodes } from './labels';

beforeAll(() => initI18n());
let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});
const open = appOf({ mapping: Mapping, settings: Settings, 'rate/[id]': Rate, 'codes/[codeId]': TaxCode });

test('a choice for an account keeps its other one, and stops where a colleague has changed that', async () => {
  const choices = () => company.tables.taxMappings.find((one) => one.id === '731.2');
  open('/mapping');
  await type('Kod və ya ad', '731.2');
  await waitFor(() => expect(screen.getAllByText('Bölüşdürülməyib')).toHaveLength(2));
  await press('Bölüşdürülməyib', 0);
  await press('Hədd daxilində çıxılır');
  await waitFor(() => expect(choices()).toMatchObject({ profit_tax_status: 'limited', fs_line: null }));

  await pressButton('Maliyyə hesabatlarında: Bölüşdürülməyib');
  await press('Ehtiyatlar');
  await waitFor(() => expect(choices()).toMatchObject({ profit_tax_status: 'limited', fs_line: 'inventories' }));

  Object.assign(choices()!, { profit_tax_status: 'deductible' });
  await pressButton('Maliyyə hesabatlarında: Ehtiyatlar');
  await press('Kreditor borcları');
  await told('Alınmadı');
  expect(choices()).toMatchObject({ profit_tax_status: 'deductible', fs_line: 'inventories' });
});

test('the rate of an excise goes out under the code of its goods', async () => {
  open('/rate/new');
  await press('ƏDV');
  await press('Aksiz');
  await type('Aksizli malın kodu', ' 2402 ');
  await type('Dərəcə', '12,5');
  await press('Yadda saxla');
  const stored = { rate: '12.5', threshold: null, valid_from: day(), note: null };
  await waitFor(() => expect(company.tables.taxRates.find((one) => one.code === 'excise.2402')).toMatchObject(stored));
});

test('a holiday that is being typed outlives a look at the rates', async () => {
  open('/settings');
  await press('Bayramlar');
  await type('Bayramın adı', 'Novruz');
  await press('Dərəcələr');
  await press('Bayramlar');
  expect(await screen.findByDisplayValue('Novruz')).toBeTruthy();
});

test('a new version begins as the old one, today and without its note', async () => {
  const old = company.tables.taxCodes.find((one) => one.code === 'ƏDV-QİSMƏN')!;
  old.note = 'Köhnə qeyd';
  open(`/codes/new?from=${old.id}`);
  await type('Dərəcə, %', '20');
  expect(screen.getByLabelText('Kod')).toBeDisabled();
  await press('Tam');
  await press('Yadda saxla');
  const { input_account_id } = old;
  const made = { rate: '20', recoverable_pct: '60', valid_from: day(), valid_to: null, note: null, input_account_id };
  await waitFor(() => expect(company.tables.taxCodes.at(-1)).toMatchObject({ code: old.code, ...made }));
});

const version = (code: string, tax_type: string, valid_from: string, valid_to: string | null = null) =>
  ({ id: `${code} ${valid_from}`, code, tax_type, valid_from, valid_to }) as Version;

test('each code is listed once, by the version that is valid, else by its first', () => {
  const versions = [
    version('SV', 'simplified', '2027-01-01'),
    version('Ə18', 'vat', '2023-01-01', '2023-12-31'),
    version('Ə18', 'vat', '2024-01-01'),
    version('B', 'vat', '2019-01-01', '2020-12-31'),
  ];
  expect(codesOf(versions, '2024-12-31').map(({ version: { id }, count }) => [id, count])).toEqual([
    ['B 2019-01-01', 1],
    ['Ə18 2024-01-01', 2],
    ['SV 2027-01-01', 1],
  ]);
});

test.each([
  [20, 1, 'gün 20, dövrdən 1 ay sonra'],
  [20, 0, 'gün 20, dövrdən 0 ay sonra'],
  [15, -1, 'gün 15, dövrün sonundan 1 ay əvvəl'],
  [null, 1, '—'],
  [20, null, '—'],
])('the day %s with the offset %s is %s', (on, offset, text) => expect(deadlineText(on, offset)).toBe(text));

test('a new rate is for what has one already, or for any excise', () =>
  expect(rateCodes(['vat', 'excise.2203', 'land', 'vat', 'excise.2208'])).toEqual(['land', 'vat', 'excise']));

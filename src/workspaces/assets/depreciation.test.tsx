import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import CategoryScreen from '@/app/(app)/manage/finance/fixed-assets/category';
import Forecast from '@/app/(app)/manage/finance/fixed-assets/reports/forecast';
import RunScreen from '@/app/(app)/manage/finance/fixed-assets/run';
import SettingsScreen from '@/app/(app)/manage/finance/fixed-assets/settings';
import TaxBookScreen from '@/app/(app)/manage/finance/fixed-assets/tax-book';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { drillSlices, type Part } from './report/slices';
import { entryLine, monthsAround } from './run/rules';
import type { RunRow } from './runs';
import { usualAccounts } from './setup/category';
import type { TaxGroup } from './taxBook';
import { choiceOf, inputsOf, isUnsaved } from './taxYear/rules';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('asset-accountant');
});
const FA = '/manage/finance/fixed-assets';
const open = appOf(
  {
    [`${FA}/category`]: CategoryScreen,
    [`${FA}/reports/forecast`]: Forecast,
    [`${FA}/run`]: RunScreen,
    [`${FA}/settings`]: SettingsScreen,
    [`${FA}/tax-book`]: TaxBookScreen,
  },
  FA,
);
const named = (name: string) => company.tables.fixedAssets.find((card) => card.name.startsWith(name)) as Row;

test('the entry of a month has a sum for each expense account', () => {
  const row = (expense_account_code: string | null, amount: string) => ({ expense_account_code, amount }) as RunRow;
  const rows = [row('7210', '30'), row('5070', '100.10'), row('5070', '49.9'), row(null, '1')];
  expect(entryLine({ rows, total: '181' })).toBe('Dt 5070 150,00 + Dt 7210 30,00 + Dt ? 1,00 · Kt 1120 181,00');
});

test('the months around this one always have the chosen one', () => {
  const months = monthsAround('2026-01', '2026-01');
  expect([months.length, months[0], months.at(-1)]).toEqual([37, '2027-01', '2024-01']);
  expect(monthsAround('2026-01', '2020-05')[0]).toBe('2020-05');
});

test('a month is posted for the sum that was agreed to', async () => {
  open('/run');
  await pressButton('Yazılışı keçir');
  named('Tərəzi').moves.push({ date: '2020-01-01', kind: 'add', cost: 9600 }); // a colleague, meanwhile
  const before = company.books.assets.runs().length;
  pressAlert('Yazılışı keçir');
  await told('Yadda saxlanmadı');
  expect(company.books.assets.runs()).toHaveLength(before);
  await waitFor(() => expect(screen.getByRole('button', { name: 'Yazılışı keçir' })).toBeEnabled());
  await pressButton('Yazılışı keçir');
  pressAlert('Yazılışı keçir');
  await told(/^Yazılış keçirildi/);
  expect(company.books.assets.runs()).toHaveLength(before + 1);
  await screen.findByRole('button', { name: 'Fərqi keçir' });
});

const part = (id: string, assets: Part['assets']): Part => {
  const figures = ['a', 'b'].map((name) => ({ id: name, label: name, value: 1 }));
  return { id, title: id, groups: [{ figures }], total: 2, assets };
};
test('a figure opens its assets below itself, and only there', () => {
  const parts = [part('1', { a: ['x'], b: ['y'] }), part('total', { a: ['x', 'z'] })];
  const details = ['x', 'y', 'z'].map((asset_id) => ({ asset_id }));
  const keys = (chosen: Parameters<typeof drillSlices>[2]) =>
    drillSlices(parts, details, chosen).map(({ key, first, last }) => key + (first ? ' [' : last ? ' ]' : ''));
  const closed = ['1 [', '1 0', '1 total ]', 'total [', 'total 0', 'total total ]'];
  expect(keys(null)).toEqual(closed);
  expect(keys({ part: 'total', figure: 'a' })).toEqual([
    ...closed.slice(0, 5),
    ...['total opened', 'total x', 'total z'],
    closed[5],
  ]);
});

test('another period closes the opened figure', async () => {
  open('/reports/forecast');
  await pressButton(/^\d\d\.\d{4}: /, 0);
  await screen.findByText('Mərkəzi anbarın binası 1');
  await press('5 il');
  await screen.findAllByRole('button', { name: /^\d{4}: / });
  expect(screen.queryByText('Mərkəzi anbarın binası 1')).toBeNull();
});

test('what is typed for a group stays while another is saved, and keeps the year open', async () => {
  open('/tax-book');
  await pressButton(/^Binalar/);
  await type(/^Seçilən dərəcə/, '5');
  await pressButton(/^Maşın və avadanlıq/);
  await type(/^Seçilən dərəcə/, '12,5');
  expect(screen.getByRole('button', { name: 'İli bağla' })).toBeDisabled();
  await pressButton('Yadda saxla');
  await screen.findByText(/^12,5%/);
  const choices = company.tables.assetTaxYears.at(-1)?.choices;
  expect(choices).toEqual({ machinery: { rate: '12.5', carry_forward_used: null, opening: null } });
  expect(screen.getByRole('button', { name: 'İli bağla' })).toBeDisabled();
  await pressButton(/^Binalar/);
  expect(screen.getByLabelText(/^Seçilən dərəcə/).props.value).toBe('5');
  await type(/^Seçilən dərəcə/, '');
  expect(screen.getByRole('button', { name: 'İli bağla' })).toBeEnabled();
});

const group = (more: object) =>
  ({
    ...{ rate: '20', rate_chosen: false, carry_forward_used: '0.00', opening: '1250.50', opening_source: 'manual' },
    ...more,
  }) as TaxGroup;
test('what is decided about a tax group, and what is left to the server', () => {
  expect(inputsOf(group({}))).toEqual({ rate: '', used: '', opening: '1250.5' });
  expect(choiceOf(group({}), { rate: '15,5', used: '', opening: '1250,5' })).toEqual({
    ...{ rate: '15.5', carry_forward_used: null, opening: '1250.5' },
  });
  const carried = group({ opening_source: 'previous_year' });
  expect(choiceOf(carried, { rate: '', used: '', opening: '7' }).opening).toBeNull();
  expect([isUnsaved(group({}), { opening: '1250,50' }), isUnsaved(group({}), { rate: '20' })]).toEqual([false, true]);
  expect(isUnsaved(group({ locked: true }), { rate: '20' })).toBe(false);
});

test('a new category takes the usual accounts', async () => {
  expect(usualAccounts([{ id: '7', code: '111', type: 'asset', name: '' }])).toMatchObject({ cost: '7', accum: '' });
  open('/category');
  await type(/^Kod/, 'yn');
  await type(/^Adı \(AZ\)/, 'Yeni');
  await pressButton(/^Amortizasiya xərci/);
  await type('Axtar', '721.5');
  await press(/^721\.5 /);
  await pressButton(/^Üsul/);
  await press('Azalan qalıq');
  await pressButton('Yadda saxla');
  await waitFor(() =>
    expect(company.tables.assetCategories.at(-1)).toMatchObject({
      code: 'yn',
      declining_factor: '2',
      salvage_pct: '0',
    }),
  );
});

test('settings keep what no field shows, and a threshold that is no number is not saved', async () => {
  Object.assign(company.tables.assetSettings[0], { accounting_standard: null });
  open('/settings');
  await type(/^Kapitallaşdırma həddi/, '5,0,0');
  await pressButton('Yadda saxla');
  await screen.findAllByRole('alert');
  expect(company.tables.assetSettings[0].capitalisation_threshold).toBe('500.00');
  await type(/^Kapitallaşdırma həddi/, '700,5');
  await type(/^Sahibkarın təsdiqi/, '');
  await pressButton('Yadda saxla');
  await told('Yadda saxlanıldı');
  expect(company.tables.assetSettings[0]).toMatchObject({
    ...{ capitalisation_threshold: '700.5', disposal_approval_amount: null, accounting_standard: null },
  });
  company.tables.assetSettings[0].capitalisation_threshold = '900.00'; // by a colleague
  await pressButton('Yadda saxla');
  await told('Yadda saxlanmadı');
  await pressButton('Yadda saxla');
  await told('Yadda saxlanıldı');
  expect(company.tables.assetSettings[0].capitalisation_threshold).toBe('900.00');
});

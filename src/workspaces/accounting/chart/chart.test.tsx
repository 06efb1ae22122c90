import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import AccountScreen from '@/app/(app)/manage/finance/accounting/accounts/[id]';
import ChartOfAccounts from '@/app/(app)/manage/finance/accounting/accounts/index';
import DimensionValues from '@/app/(app)/manage/finance/accounting/dimensions/[id]';
import Dimensions from '@/app/(app)/manage/finance/accounting/dimensions/index';
import AccountRoles from '@/app/(app)/manage/finance/accounting/settings';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { searcher } from '@/ui/search';
import { bodyOf, type ChartAccount, depthsOf, formOf, searchTexts } from '../accounts';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});

const PATH = 'manage/finance/accounting/';
const open = appOf(
  {
    [`${PATH}accounts/index`]: ChartOfAccounts,
    [`${PATH}accounts/[id]`]: AccountScreen,
    [`${PATH}dimensions/index`]: Dimensions,
    [`${PATH}dimensions/[id]`]: DimensionValues,
    [`${PATH}settings`]: AccountRoles,
  },
  `/${PATH}`,
);
const accountOf = (code: string) => company.tables.accounts.find((one) => one.code === code)!;
const isOn = (chip: string) => screen.getByRole('radio', { name: chip }).props.accessibilityState.checked;
const choose = async (field: string | RegExp, option: string) => {
  await pressButton(field);
  await press(option);
};

test('an account stands below those it belongs to, also in a chart that goes round', () => {
  const row = (id: string, parent_id: string | null) => ({ id, parent_id }) as ChartAccount;
  const rows = [row('a', null), row('b', 'a'), row('c', 'b'), row('lost', 'gone'), row('x', 'y'), row('y', 'x')];
  expect([...depthsOf(rows).values()]).toEqual([0, 1, 2, 0, 6, 6]);
});

test.each([
  ['', 2],
  [' icarə ', 1],
  ['Rent', 1],
  ['71', 2],
  ['xidmət icarə', 0],
  ['QALIQ', 1],
])('"%s" finds %i accounts', (query, count) => {
  const rows = [
    { code: '711', name: 'İcarə', name_en: 'Rent' },
    { code: '712', name: 'Xidmət qalıq', name_ru: null },
  ];
  expect(searcher(rows as ChartAccount[], searchTexts)(query)).toHaveLength(count);
});

test('a kind of analytics that was not chosen is not sent', () => {
  const slot = (dimension_type_id: string) => ({ dimension_type_id, required: true, turnover_only: false });
  const form = { ...formOf(null), code: ' 7 ', slots: [slot('a'), slot(''), slot('b')] };
  const { code, name_ru, dimensions } = bodyOf(form);
  expect([code, name_ru, dimensions.map((one) => one.dimension_type_id)]).toEqual(['7', null, ['a', 'b']]);
});

test('a new account takes its usual side and is made once, though the answer is lost', async () => {
  open('accounts/new');
  await screen.findByText('Hesabın növü');
  expect(isOn('Debet')).toBe(true);
  await press('Gəlir');
  expect(isOn('Kredit')).toBe(true);
  await type('Kod', '602');
  await type('Azərbaycanca ad', 'Xidmət gəliri');
  company.faults.next({ kind: 'drop', match: 'POST /accounting/accounts' });
  await press('Yadda saxla');
  await screen.findByText('Hesab kartını aç'); // the editor of the account that is there now
  const made = company.tables.accounts.filter((one) => one.code === '602');
  expect(made).toEqual([expect.objectContaining({ nature: 'credit', type: 'revenue', active: true })]);
});

test('an account in use keeps its code and type; a refused change stays in the form', async () => {
  open(`accounts/${accountOf('1030').id}`);
  await screen.findByText('yazılış var');
  expect(screen.getByLabelText('Kod').props.editable).toBe(false);
  expect(screen.queryByRole('radio', { name: 'Xərc' })).toBeNull();
  await press('Kredit');
  await type('Rusca ad', 'Долги покупателей');
  company.faults.next({ kind: 'status', match: 'PUT /accounting/accounts', status: 422, message: 'Olmaz' });
  await press('Yadda saxla');
  await screen.findByText('Olmaz');
  await press('Yadda saxla');
  await waitFor(() => expect(accountOf('1030')).toMatchObject({ name_ru: 'Долги покупателей', nature: 'credit' }));
});

test('who only reads the ledger changes neither an account nor a role', async () => {
  await signInAs(company, 'finance-reader');
  open(`accounts/${accountOf('301').id}`);
  await screen.findByText('Hesab kartını aç');
  expect(screen.getByLabelText('Azərbaycanca ad').props.editable).toBe(false);
  expect(screen.getByRole('button', { name: 'Yadda saxla' })).toBeDisabled();
  screen.unmount();
  open('settings');
  await choose(/^Kassa:/, '1020.1 · Dollar hesabı');
  await screen.findByText('1010 · Kassa');
  expect(screen.getByRole('button', { name: 'Yadda saxla' })).toBeDisabled();
});

test('roles are sent as picked, and a failure keeps the picks', async () => {
  const sent: unknown[] = [];
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (init?.method === 'PUT') sent.push(JSON.parse(String(init.body)));
    return send(input, init);
  };
  open('settings');
  await choose(/^Məzənnə gəliri:/, '711.3 · Nəqliyyat xərcləri');
  await press('Ləğv et');
  await choose(/^Bank:/, '1020.1 · Dollar hesabı');
  company.faults.next({ kind: 'status', match: 'PUT /accounting/settings', status: 403, message: 'Olmaz' });
  await press('Yadda saxla');
  await screen.findByText('Olmaz');
  await press('Yadda saxla');
  await told('Yadda saxlandı');
  expect(sent.at(-1)).toEqual({ mappings: { bank: accountOf('1020.1').id } });
  await screen.findByText('1020.1 · Dollar hesabı');
  expect(screen.queryByText('Ləğv et')).toBeNull();
});

test('a kind of analytics gets its values, and one of them is blocked and used again', async () => {
  open('dimensions');
  await type('Kod', 'region');
  await type('Azərbaycanca ad', 'Bölgə');
  await press('Yadda saxla');
  const kind = company.tables.dimensionTypes.at(-1)!;
  expect(kind).toMatchObject({ code: 'region', kind: 'custom' });
  await screen.findAllByText('Dəyər əlavə et');
  await type('Kod', 'B');
  await type('Azərbaycanca ad', 'Bakı');
  company.faults.next({ kind: 'drop', match: `POST /accounting/dimension-types/${kind.id}/values` });
  await pressButton('Dəyər əlavə et');
  await press('Bu gündən blokla');
  const value = () => company.tables.dimensionValues.filter((one) => one.type_id === kind.id);
  await waitFor(() =>
    expect(value()).toEqual([expect.objectContaining({ code: 'B', blocked_from: expect.any(String) })]),
  );
  Object.assign(value()[0], { name: 'Paytaxt', label: 'B · Paytaxt' }); // by a colleague
  await press('Blokdan çıxar');
  await screen.findByText('B · Paytaxt');
  await press('Blokdan çıxar');
  await waitFor(() => expect(value()[0]).toMatchObject({ name: 'Paytaxt', blocked_from: null }));
});

test('values of other records are only shown, and without the right to close nothing is counted', async () => {
  await signInAs(company, 'finance-reader');
  const count = jest.spyOn(globalThis, 'fetch');
  open('dimensions');
  await press('Kontragent');
  await screen.findByText(/sistemin öz qeydlərindən/);
  expect(screen.queryByText('Bu gündən blokla')).toBeNull();
  expect(screen.queryByText('Dəyər əlavə et')).toBeNull();
  expect(count.mock.calls.filter(([url]) => String(url).includes('backfill'))).toEqual([]);
});

test('the owner fills in the counterparties that entries lack', async () => {
  await signInAs(company, 'owner');
  open('dimensions');
  await press('Kontragentləri doldur');
  await told('Doldurulan sətirlər: 14, yazılışlar: 9');
  await waitFor(() => expect(screen.queryByText('Kontragentləri doldur')).toBeNull());
});

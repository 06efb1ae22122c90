import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { uuid } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, startAs, type } from 'demo/user';
import ExpenseScreen from '@/app/(app)/manage/finance/expense';
import ExpenseCard from '@/app/(app)/manage/finance/expenses/[id]';
import ExpenseCancelScreen from '@/app/(app)/manage/finance/expenses/cancel/[id]';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('accountant');
});

const choose = async (field: string, option: string) => {
  const found = await screen.findByLabelText(field);
  await act(async () => void fireEvent.press(found));
  await press(option);
};
const open = appOf(
  {
    'manage/finance/expense': ExpenseScreen,
    'manage/finance/expenses/index': () => null,
    'manage/finance/expenses/[id]': ExpenseCard,
    'manage/finance/expenses/cancel/[id]': ExpenseCancelScreen,
  },
  '/manage/finance/',
);
const rows = () => company.tables.expenses;
const spent = () => company.tables.moneyMoves.filter((move) => move.kind === 'expense').length;

test('an expense whose answer is lost is posted once and has left the kassa once', async () => {
  const [before, moves] = [rows().length, spent()];
  const app = open('expense');
  await choose('Xərc kateqoriyası', 'Nəqliyyat');
  await type('Məbləğ, ƏDV-siz', '12,5');
  await press('18%');
  await choose('Kassa', 'Ofisin xırda xərcləri');
  company.faults.next({ kind: 'drop', match: 'POST /finance/expenses' });
  await press('Keçir');
  await waitFor(() => expect(app.getPathname()).toBe('/manage/finance/expenses'));
  expect(rows()).toHaveLength(before + 1);
  expect(rows()[0]).toMatchObject({ status: 'posted', total: '14.75', category_name: 'Nəqliyyat' });
  expect(spent()).toBe(moves + 1);
});

test('who changes the amount after a lost answer learns that the first one is posted', async () => {
  const before = rows().length;
  open('expense');
  await type('Məbləğ, ƏDV-siz', '10');
  await choose('Kassa', 'Ofisin xırda xərcləri');
  company.faults.next({ kind: 'drop', match: 'POST /finance/expenses' });
  company.faults.next({ kind: 'delay', ms: 0, match: 'GET /finance/expenses' }); // what is there before comes, the look after it fails
  company.faults.next({ kind: 'status', match: 'GET /finance/expenses' });
  await press('Keçir');
  await screen.findByText(/Cavab gəlmədi/);
  await type('Məbləğ, ƏDV-siz', '12');
  await press('Keçir');
  await screen.findByText(/^Əvvəl göndərdiyiniz/);
  expect(rows()).toHaveLength(before + 1);
  await press('Keçir');
  await waitFor(() => expect(rows().slice(0, 2)).toMatchObject([{ total: '12.00' }, { total: '10.00' }]));
});

test('a draft is not posted for another vendor than the one that shows; its note may have changed', async () => {
  const draft = rows().find((one) => one.status === 'draft')!;
  open(`expenses/${draft.id}`);
  await screen.findByText('Keçir');
  const { id, name } = company.tables.suppliers.find((one) => one.id !== draft.supplier_id)!;
  Object.assign(draft, { supplier_id: id, supplier_name: name });
  await press('Keçir');
  await screen.findByText(/^Bu arada dəyişib/);
  expect(draft.status).toBe('draft');
  draft.memo = 'Taksi';
  await press('Keçir');
  await waitFor(() => expect(draft.status).toBe('posted'));
});

test('a draft keeps what the lists no longer offer or could not bring', async () => {
  const draft = rows().find((one) => one.status === 'draft')!;
  const old = company.tables.expenseCategories.find((one) => !one.active)!;
  const employee = company.tables.employees[3];
  Object.assign(draft, { category_id: old.id, category_name: old.name, tender: { no: 7 }, vat_rate: '8' });
  Object.assign(draft, { payment_method: 'accountable', employee_id: employee.id, employee_name: employee.name });
  company.faults.next({ kind: 'status', match: 'GET /employees', times: 9 });
  const app = open(`expense?id=${draft.id}`);
  await screen.findByText(old.name);
  await screen.findByText(new RegExp(`^${employee.name} · `)); // what will be sent, and that the list did not come
  await type('Qeyd', 'Taksi');
  await press('Qaralama');
  await waitFor(() => expect(app.getPathname()).toBe('/manage/finance/expenses'));
  expect(draft).toMatchObject({ status: 'draft', memo: 'Taksi', category_id: old.id, employee_id: employee.id });
  expect(draft).toMatchObject({ tender: { no: 7 }, vat_rate: '0' });
});

test('a posted expense is corrected through a new draft, also when the answer is lost', async () => {
  const posted = rows().find((one) => one.status === 'posted' && one.payment_method === 'cash')!;
  const [before, moves] = [rows().length, spent()];
  const app = open(`expense?id=${posted.id}`); // no form for it: its card opens
  await press('Xərci düzəlt');
  await type('Səbəb', 'Məbləğ səhvdir');
  company.faults.next({ kind: 'drop', match: `POST /finance/expenses/${posted.id}/cancel` });
  await press('Ləğv et və düzəlt');
  await waitFor(() => expect(posted.status).toBe('cancelled'));
  await waitFor(() => expect(app.getPathname()).toBe(`/manage/finance/expenses/${posted.replaced_by_id}`));
  await screen.findByText('Qaralamanı dəyiş');
  expect(rows()).toHaveLength(before + 1);
  expect(spent()).toBe(moves + 1);
});

test('a draft is cancelled or posted from its card; who only reads can do neither', async () => {
  const draft = rows().find((one) => one.status === 'draft' && one.payment_method === 'cash')!;
  await signInAs(company, 'finance-reader');
  await settleScope();
  const app = open(`expenses/${draft.id}`);
  await screen.findByText('Yanacaq');
  expect(screen.queryByText('Keçir')).toBeNull();
  app.unmount();
  await signInAs(company, 'accountant');
  await settleScope();
  open(`expenses/${draft.id}`);
  company.faults.next({ kind: 'drop', match: `POST /finance/expenses/${draft.id}/post` });
  await press('Keçir');
  await screen.findByText('Xərci düzəlt');
  expect(draft.status).toBe('posted');
});

test('a draft that a colleague has cancelled meanwhile is shown as it is', async () => {
  const draft = rows().find((one) => one.status === 'draft')!;
  open(`expenses/${draft.id}`);
  await screen.findByText('Keçir');
  draft.status = 'cancelled';
  await press('Keçir');
  await screen.findByText('Yalnız qaralamanı dəyişmək və ya ləğv etmək olar');
  await waitFor(() => expect(screen.queryByText('Keçir')).toBeNull());
});

test('a draft that a colleague has posted from another kassa is not said to be posted from this one', async () => {
  const draft = rows().find((one) => one.status === 'draft' && one.payment_method === 'cash')!;
  const other = company.tables.moneyNodes.find(({ id, kind, active }) => {
    return active && kind !== 'bank' && id !== draft.cash_location_id;
  })!;
  const app = open(`expense?id=${draft.id}`);
  await choose('Kassa: Ofisin xırda xərcləri', other.name);
  draft.status = 'posted';
  await press('Keçir');
  await waitFor(() => expect(app.getPathname()).toBe(`/manage/finance/expenses/${draft.id}`));
  expect(phone.alerts.at(-1)?.message).toBe('Yalnız qaralamanı dəyişmək və ya ləğv etmək olar');
});

test("a colleague's expense of the same amount from another kassa is not taken for the one that got no answer", async () => {
  phone.alerts = [];
  const app = open('expense');
  await type('Məbləğ, ƏDV-siz', '5');
  await choose('Kassa', 'Ofisin xırda xərcləri');
  company.faults.next({ kind: 'dead', match: 'POST /finance/expenses' });
  company.faults.next({ kind: 'delay', ms: 0, match: 'GET /finance/expenses' });
  company.faults.next({ kind: 'status', match: 'GET /finance/expenses' });
  await press('Keçir');
  await screen.findByText(/Cavab gəlmədi/);
  const like = rows().find((one) => one.payment_method === 'cash')!;
  rows().unshift({
    ...like,
    id: uuid('of a colleague'),
    supplier_id: null,
    total: '5.00',
    cash_location_id: uuid('x'),
  });
  const before = rows().length;
  await press('Keçir');
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  await act(async () => pressAlert('Xeyr'));
  await waitFor(() => expect(app.getPathname()).toBe('/manage/finance/expenses'));
  expect(rows()).toHaveLength(before + 1);
});

import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import JournalEntryScreen from '@/app/(app)/manage/finance/accounting/journal/[id]';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});

const open = appOf(
  { 'manage/finance/accounting/journal/[id]': JournalEntryScreen },
  '/manage/finance/accounting/journal/',
);
const entries = () => company.tables.journal;
const inState = (status: string) => entries().find((one) => one.status === status)!;
const choose = async (field: string, option: string | RegExp, nth = 0, code = '') => {
  const found = await screen.findAllByLabelText(field);
  await act(async () => void fireEvent.press(found[nth]));
  if (code) await type('Axtar', code);
  await press(option);
};

test('a new entry is posted once though its answer is lost, with its analytics', async () => {
  const before = entries().length;
  const app = open('new');
  await type('Məzmun', ' Rabitə haqqı ');
  await choose('Hesab', /^721\.4 · /, 0, '721.4');
  await choose('Xərc maddəsi', 'Rabitə');
  await choose('Hesab', /^1010 · /); // the other line's: the first one's field now names its account
  await type('Debet', '12,5', 0);
  await type('Kredit', '12.50', 1);
  company.faults.next({ kind: 'drop', match: 'POST /accounting/journal' });
  await press('Keçir');
  await told('Yazılış keçirildi');
  expect(entries()).toHaveLength(before + 1);
  expect(entries()[0]).toMatchObject({ status: 'posted', memo: 'Rabitə haqqı', reason: null });
  expect(entries()[0].lines).toMatchObject([
    { account_code: '721.4', debit: '12.50', dims: [{ slot: 1, label: 'Rabitə' }] },
    { account_code: '1010', credit: '12.50', dims: [] },
  ]);
  await waitFor(() => expect(app.getPathname()).toBe(`/manage/finance/accounting/journal/${entries()[0].id}`));
  await screen.findByText('Storno et');
});

test('a refused posting marks the line that is meant, though a blank one stands above it', async () => {
  open(inState('posting_error').id);
  await press('+ Sətir əlavə et');
  await press('+ Sətir əlavə et');
  await pressButton('Sil', 0);
  await choose('Kontragent', company.tables.customers[0].name as string); // of the supplier's account, now the first
  await choose('Hesab', /^721\.4 · /, 1, '721.4');
  await type('Debet', '310');
  await type('Səbəb', 'Qərar');
  await press('Keçir');
  await screen.findByText(/^Keçirmək olmur/);
  screen.getByText('Sətir 3: Analitika seçilməyib');
});

test('a draft keeps its analytics when the accounts did not come', async () => {
  const draft = inState('draft');
  const value = company.tables.dimensionValues.at(-1)!;
  draft.lines[0].dims = [{ slot: 1, value_id: value.id, type_name: 'Xərc maddəsi', label: value.label }];
  company.faults.next({ kind: 'status', match: 'GET /accounting/accounts' });
  open(draft.id);
  await type('Məzmun', 'Dəftərxana');
  await screen.findByText(new RegExp(`^${draft.lines[0].account_code} · `));
  await press('Qaralama');
  await told('Yadda saxlandı');
  expect(draft).toMatchObject({ status: 'draft', memo: 'Dəftərxana' });
  expect(draft.lines[0].dims).toMatchObject([{ value_id: value.id }]);
});

test('a month that is being closed asks for a reason, and a cancelled entry shows as its card', async () => {
  const failed = inState('posting_error');
  const headers: (string | null)[] = [];
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    if (init?.method === 'PUT') headers.push(new Headers(init.headers).get('X-Posting-Reason'));
    return send(input, init);
  };
  const code = 'period_soft_closed_reason_required';
  company.faults.next({ kind: 'status', match: 'PUT /accounting/journal', status: 422, code });
  open(failed.id);
  await screen.findByText(/^Sətir 1: Bu ay bağlanıb/);
  await press('Qaralama');
  await screen.findByText(/^Keçirmək olmur Bu ay/);
  await type('Səbəb', 'Gecikmiş sənəd');
  await press('Qaralama');
  await told('Yadda saxlandı');
  expect(headers).toEqual([null, encodeURIComponent('Gecikmiş sənəd')]);
  await press('Yazılışı ləğv et');
  await act(async () => pressAlert('Yazılışı ləğv et'));
  await screen.findByText('Ləğv edilib');
  expect(failed.status).toBe('cancelled');
});

test('an entry that turns out to be booked is not posted over by the changed one', async () => {
  const before = entries().length;
  open('new');
  await type('Məzmun', 'Rabitə');
  await choose('Hesab', /^1010 · /);
  await choose('Hesab', /^1010 · /);
  await type('Debet', '5', 0);
  await type('Kredit', '5', 1);
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    if (init?.method === 'POST') company.faults.next({ kind: 'dead', match: 'GET /accounting/journal' });
    return send(input, init);
  };
  company.faults.next({ kind: 'drop', match: 'POST /accounting/journal' });
  await press('Keçir');
  await screen.findByText(i18n.t('mobile.common.booked.unknown'));
  globalThis.fetch = send;
  await type('Debet', '7', 0);
  await type('Kredit', '7', 1);
  await press('Keçir');
  await screen.findByText(/^Əvvəl göndərdiyiniz yazılıb/);
  expect(entries()).toHaveLength(before + 1);
  expect(entries()[0].lines).toMatchObject([{ debit: '5.00' }, { credit: '5.00' }]);
});

test('a draft that a colleague changes meanwhile is posted with his lines, once they have shown', async () => {
  const draft = inState('draft');
  open(draft.id);
  await type('Məzmun', 'Dəftərxana');
  draft.memo = 'Kağız';
  draft.lines = [
    { ...draft.lines[0], debit: '8.00', credit: '0.00' },
    { ...draft.lines[1], debit: '0.00', credit: '8.00' },
  ];
  await press('Qaralama');
  await screen.findByText(i18n.t('mobile.common.changed'));
  await screen.findByDisplayValue('Kağız');
  await press('Mənim yazdığımı göstər');
  expect(draft.memo).toBe('Kağız');
  draft.reason = 'Audit';
  for (const _ of ['shown', 'saved']) await press('Qaralama');
  await told('Yadda saxlandı');
  expect(draft).toMatchObject({ memo: 'Dəftərxana', reason: 'Audit', lines: [{ debit: '8.00' }, { credit: '8.00' }] });
});

test('a draft that a colleague has posted is not told to be cancelled', async () => {
  const draft = inState('draft');
  open(draft.id);
  await press('Yazılışı ləğv et');
  draft.status = 'posted';
  await act(async () => pressAlert('Yazılışı ləğv et'));
  await screen.findByText(/Yazılışın statusu dəyişib/);
  expect(phone.alerts.at(-1)?.title).toBe('Yazılışı ləğv et');
});

test('an amount without an account is marked, and a draft leaves it out only after a question', async () => {
  const draft = inState('draft');
  const saved = structuredClone(draft.lines);
  const fault = `Sətir ${saved.length + 1}: Hesab seçin`;
  open(draft.id);
  await press('+ Sətir əlavə et');
  await type('Debet', '8');
  await type('Məzmun', 'Kağız');
  await press('Qaralama');
  await told(fault);
  screen.getByText(fault);
  expect(draft.memo).not.toBe('Kağız');
  await act(async () => pressAlert('Qaralama'));
  await told('Yadda saxlandı');
  expect(draft).toMatchObject({ memo: 'Kağız', lines: saved.map(({ account_code }: Row) => ({ account_code })) });
});

test('a value that was added while the app runs can be chosen', async () => {
  const first = open('new');
  await choose('Hesab', /^721\.4 · /, 0, '721.4');
  await screen.findByLabelText('Xərc maddəsi');
  first.unmount();
  const { dimensionValues } = company.tables;
  dimensionValues.push({
    ...dimensionValues.find(({ label }) => label === 'Rabitə'),
    id: 'new value',
    label: 'Yeni dəyər',
  });
  open('new');
  await choose('Hesab', /^721\.4 · /, 0, '721.4');
  await choose('Xərc maddəsi', 'Yeni dəyər');
});

import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs } from 'demo/testing';
import { appOf, press, startAs, told } from 'demo/user';
import ApprovalsScreen from '@/app/(app)/manage/finance/accounting/approvals';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { controlCodes, faultsOf } from './approvalCards';
import type { JournalEntry } from './entries';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});

const open = appOf({ 'manage/finance/accounting/approvals': ApprovalsScreen }, '/manage/finance/accounting/');
const entries = (status: string) => company.tables.journal.filter((one) => one.status === status);
/** Two more that wait. */
const wait = () => {
  const [first] = entries('pending_approval');
  for (const no of ['MJ-1', 'MJ-2']) company.tables.journal.push({ ...first, id: no, doc_no: no });
  return entries('pending_approval');
};

/** A colleague is quicker by a moment. */
const duringPost = (change: () => void) => {
  const { fetch } = company;
  company.fetch = (request) => {
    if (request.method === 'POST') change();
    return fetch(request);
  };
};

test('several entries are approved at once, also when the answer is lost', async () => {
  const waiting = wait();
  open('approvals');
  await press('Hamısını seç');
  await screen.findByText('Seçilənləri təsdiqlə (3)');
  await act(async () => void fireEvent.press(screen.getByRole('checkbox', { name: /^MJ-2/ })));
  company.faults.next({ kind: 'status', match: 'POST /accounting/approvals/approve', status: 403, message: 'Olmaz' });
  await press('Seçilənləri təsdiqlə (2)');
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe('Olmaz'));
  company.faults.next({ kind: 'drop', match: 'POST /accounting/approvals/approve' });
  await press('Seçilənləri təsdiqlə (2)');
  await told('Keçirilən yazılış: 2');
  expect(waiting.map((one) => one.status)).toEqual(['posted', 'posted', 'pending_approval']);
  await screen.findByText('TƏSDİQ GÖZLƏYİR · 1');
  screen.getByText('Seçilənləri təsdiqlə');
});

test('what a colleague has rejected meanwhile is not counted as approved after a lost answer', async () => {
  const [, , rejected] = wait();
  open('approvals');
  await press('Hamısını seç');
  await screen.findByText('Seçilənləri təsdiqlə (3)');
  company.faults.next({ kind: 'drop', match: 'POST /accounting/approvals/approve' });
  duringPost(() => Object.assign(rejected, { status: 'draft' }));
  await press('Seçilənləri təsdiqlə (3)');
  await told('Keçirilən yazılış: 2, alınmayan: 1');
});

test('what a colleague was quicker with is told, and other lines are not approved unseen', async () => {
  const [first, second] = wait();
  open('approvals');
  const approve = () => press('Təsdiqlə', 0);
  await screen.findAllByText('Təsdiqlə');
  first.lines = [{ ...first.lines[0], debit: '999.00' }, first.lines[1]];
  await approve();
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe(i18n.t('mobile.common.changed')));
  await screen.findByText(/999,00/);
  duringPost(() => Object.assign(first, { status: 'posted' }));
  await approve();
  await told('Başqası artıq baxıb: 1');
  expect(second.status).toBe('pending_approval');
});

test('of three entries posted again one that fails is told', async () => {
  const [failed] = entries('posting_error');
  const answer = [{ ...failed, errors: [] }, { ...failed, errors: [] }, failed];
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) =>
    String(input).endsWith('/approvals/retry') ? Response.json(answer) : send(input, init);
  open('approvals');
  await press('Hamısını yenidən keçir');
  await told('Keçirilən yazılış: 2, alınmayan: 1');
});

test('an entry is approved though its own page lists its lines in another order', async () => {
  const [entry] = entries('pending_approval');
  const { fetch } = company;
  company.fetch = async (request) =>
    request.url.endsWith(entry.id) ? Response.json({ ...entry, lines: entry.lines.toReversed() }) : fetch(request);
  open('approvals');
  await press('Təsdiqlə', 0);
  await told('Keçirilən yazılış: 1');
  expect(entry.status).toBe('posted');
});

test('a bank account is rejected after a question that shows its number', async () => {
  const account = company.tables.partyAccounts.find((one) => one.status === 'pending')!;
  open('approvals');
  await screen.findByText(account.iban);
  await press('Rədd et');
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe(account.iban));
  expect(account.status).toBe('pending');
  await act(async () => pressAlert('Rədd et'));
  await waitFor(() => expect(account.status).toBe('rejected'));
  await waitFor(() => expect(screen.queryByText(account.iban)).toBeNull());
});

test('who only reads sees what waits, without a way to decide', async () => {
  await signInAs(company, 'finance-reader');
  open('approvals');
  await screen.findByText('TƏSDİQ GÖZLƏYİR · 1');
  for (const name of ['Təsdiqlə', 'Hamısını seç', 'Hamısını yenidən keçir', 'Rədd et'])
    expect(screen.queryByText(name)).toBeNull();
  expect(screen.queryByRole('checkbox')).toBeNull();
});

test('a failed entry always has a reason, and a waiting one its accounts', () => {
  const entry = { errors: [], error_code: 'x', error_message: 'Ay bağlıdır' } as Partial<JournalEntry> as JournalEntry;
  expect(faultsOf(entry)).toBe('Ay bağlıdır');
  const lines = ['205', '343', '205'].map((account_code) => ({ account_code })) as JournalEntry['lines'];
  expect(controlCodes({ lines }, new Set(['205']))).toBe('205');
  expect(controlCodes({ lines }, new Set())).toBe('205, 343');
});

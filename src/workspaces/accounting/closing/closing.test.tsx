import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day, now } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { appOf, press, pressButton, startAs, told } from 'demo/user';
import FiscalPeriods from '@/app/(app)/manage/finance/accounting/fiscal-periods';
import Closing from '@/app/(app)/manage/finance/closing/index';
import MonthLocks from '@/app/(app)/manage/finance/closing/locks/[period]';
import Step from '@/app/(app)/manage/finance/closing/step';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { type ClosingStep, stepNote } from '../closingSteps';

beforeAll(() => initI18n());
let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('owner');
});
const open = appOf(
  {
    'manage/finance/accounting/fiscal-periods': FiscalPeriods,
    'manage/finance/closing/index': Closing,
    'manage/finance/closing/step': Step,
    'manage/finance/closing/locks/[period]': MonthLocks,
  },
  '/manage/finance/',
);
const pressRadio = async (name: string) => {
  const [first] = await screen.findAllByRole('radio', { name });
  await act(async () => void fireEvent.press(first));
};
const lastMonth = () => {
  const first = `${day().slice(0, 7)}-01`;
  return new Date(Date.parse(first) - 86_400_000).toISOString().slice(0, 7);
};

const year = Number(day().slice(0, 4));
/** A year of which two months are closed. */
const closeTwo = () => {
  company.tables.fiscalPeriods = Array.from({ length: 12 }, (_, i) => ({
    id: `${i}`,
    year: String(year),
    month: String(12 - i),
    closed_at: null,
    status: [3, 7].includes(12 - i) ? 'closed' : 'open',
  }));
};
const statuses = () => company.tables.fiscalPeriods.filter((one) => one.status === 'closed').map((one) => one.month);

test('closed months are reopened one after another until one fails', async () => {
  closeTwo();
  const send = globalThis.fetch;
  const sent: string[] = [];
  globalThis.fetch = async (input, init) => {
    const path = String(input instanceof Request ? input.url : input);
    if (!path.endsWith('/reopen')) return send(input, init);
    sent.push(path.split('/').slice(-3).join('/'));
    return Response.json({ detail: { code: 'x', message: 'Olmaz' } }, { status: 409 });
  };
  open('accounting/fiscal-periods');
  await press('Bütün bağlı ayları aç');
  await act(async () => pressAlert('Bəli'));
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe('Olmaz'));
  expect(sent).toEqual([`${year}/3/reopen`]);
  expect(statuses()).toEqual(['7', '3']);
});

test('pressed again after a lost answer, the months that are left are reopened, too', async () => {
  closeTwo();
  for (const one of company.tables.fiscalPeriods) Object.assign(one, { year, month: Number(one.month) });
  open('accounting/fiscal-periods');
  const openAll = async () => {
    await press('Bütün bağlı ayları aç');
    await act(async () => pressAlert('Bəli'));
  };
  await screen.findByText('Bütün bağlı ayları aç');
  losesAnswer(company, `/accounting/fiscal-periods/${year}/3/reopen`, 'GET /accounting/fiscal-periods');
  await openAll();
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/hələ bilinmir/));
  expect(statuses()).toEqual([7]);
  company.faults.clear();
  phone.alerts = [];
  await openAll();
  await waitFor(() => expect(statuses()).toEqual([]));
  expect(phone.alerts).toHaveLength(1); // the question
});

test('a locked section is opened with a reason only', async () => {
  const period = lastMonth();
  const [year, month] = period.split('-').map(Number);
  const id = `${year}-${month}-sales`;
  company.tables.periodLocks.push({ id, module: 'sales', status: 'hard', reason: 'month-end close', changed_by: 'N' });
  open(`closing/locks/${period}`);
  await screen.findByText(/ayın bağlanması/);
  fireEvent.press(screen.getAllByRole('radio', { name: 'Açıq' })[0]);
  fireEvent.changeText(await screen.findByLabelText('Açmağın səbəbi'), ' a ');
  expect(screen.getByRole('button', { name: 'Yadda saxla' })).toBeDisabled();
  fireEvent.changeText(screen.getByLabelText('Açmağın səbəbi'), ' Səhv faktura ');
  await press('Yadda saxla');
  await told('Yadda saxlandı');
  const saved = company.tables.periodLocks.find((one) => one.id === id);
  expect(saved).toMatchObject({ status: 'open', reason: 'Səhv faktura' });
});

test('a section that was locked in a dead spot is not told to have been changed by somebody', async () => {
  const period = lastMonth();
  const [year, month] = period.split('-').map(Number);
  open(`closing/locks/${period}`);
  await pressRadio('Məhdud');
  losesAnswer(company, `/finance/period-locks/${year}/${month}/sales`, 'GET /finance/period-locks', 'PUT /finance/');
  await press('Yadda saxla');
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/^Cavab gəlmədi/));
  company.faults.clear();
  await press('Yadda saxla');
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Artıq yazılıb'));
  await waitFor(() => expect(screen.queryByText('Yadda saxla')).toBeNull());
  await pressRadio('Açıq'); // the first try no longer stands in its way
  await press('Yadda saxla');
  await told('Yadda saxlandı');
});

test('a step whose answer got lost counts as done', async () => {
  company.tables.journal = [];
  open(`closing/step?period=${lastMonth()}&no=2`);
  company.faults.next({ kind: 'drop', match: 'POST /finance/closing/' });
  await press('Başla');
  await told('Yadda saxlandı');
  await screen.findByText('Addımı geri qaytar');
  expect(company.tables.closingSteps).toHaveLength(1);
});

test('a step is not begun again while the server may still be at work on it', async () => {
  company.tables.journal = [];
  open(`closing/step?period=${lastMonth()}&no=2`);
  company.faults.next({ kind: 'dead', match: 'POST /finance/closing/' });
  for (const _ of ['the connection is lost', 'a minute has not passed']) {
    phone.alerts = [];
    await press('Başla');
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe(i18n.t('mobile.common.booked.wait')));
  }
  expect(company.tables.closingSteps).toEqual([]);
});

test('two quick taps on "next step" run one, and the month is locked after a question only', async () => {
  const period = lastMonth();
  const ran = { status: 'done', ran_by: 'N', ran_at: now() };
  company.tables.closingSteps = [1, 2, 3, 4].map((no) => ({ id: `${period}-${no}`, ...ran }));
  open(`closing?period=${period}`);
  const next = () => press('Növbəti addım');
  await next();
  await next();
  await waitFor(() => expect(company.tables.closingSteps).toHaveLength(5));
  const button = screen.getByRole('button', { name: 'Növbəti addım' });
  await waitFor(() => expect(button).toBeEnabled(), { timeout: 3000 });
  await next();
  await told('Ayı kilidlə');
  expect(company.tables.closingSteps).toHaveLength(5);
  await act(async () => pressAlert('Ayı kilidlə'));
  await waitFor(() => expect(company.tables.closingSteps).toHaveLength(6));
});

test('while a step runs another month can be looked at, but no other step is run', async () => {
  open(`closing?period=${lastMonth()}`);
  await screen.findByText(/^Bitib: 0/);
  const { fetch } = company;
  let finish = () => {};
  const ready = new Promise<void>((resolve) => {
    finish = resolve;
  });
  company.fetch = async (request) => {
    if (request.method === 'POST') await ready;
    return fetch(request);
  };
  await press('Başla', 0);
  await pressButton('Növbəti ay');
  await waitFor(() => expect(screen.getAllByText('Başla')[0]).toBeDisabled());
  await act(async () => finish());
  await waitFor(() => expect(screen.getAllByText('Başla')[0]).toBeEnabled());
  expect(screen.queryByText(/^Bitib: 0/)).toBeTruthy();
  await pressButton('Əvvəlki ay');
  await screen.findByText(/^Bitib: 1/);
});

test.each<[Partial<ClosingStep>, string]>([
  [{ status: 'waived', waive_reason: 'yoxdur' }, 'Buraxılıb: yoxdur'],
  [{ kind: 'confirm', status: 'done', note: 'Baxdım' }, 'Baxdım'],
  [
    { live: { ok: false, note: 'new_code', metrics: { count: 3, left: '1.5' } }, note: 'old' },
    'new code · count: 3 · left: 1,50 ₼',
  ],
  [
    { code: 'pnl_close', metrics: { result: '1234.5' }, live: { ok: true, note: 'x', metrics: null } },
    'Ayın nəticəsi: 1 234,50 ₼',
  ],
  [{}, ''],
])('the note of %j', (part, text) => {
  const step = { code: 'rates', kind: 'check', status: 'not_started', live: null, note: null, metrics: null, ...part };
  expect(stepNote(step as ClosingStep).replace(/\u00a0/g, ' ')).toBe(text);
});

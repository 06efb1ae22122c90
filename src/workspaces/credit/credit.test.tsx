import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs, startCompany } from 'demo/testing';
import { appOf, press, type } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import CreditSettingsScreen from '@/app/(app)/credit/settings';
import NewSettlementScreen from '@/app/(app)/credit/settlements/new';
import { ApiError, post } from '@/core/api';
import { initI18n, setLanguage } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { dmy, today } from '@/ui/days';
import {
  type CreditDayReport,
  fetchInternalCredit,
  fetchInternalCredits,
  type InternalCredit,
  internalExportPath,
  type PartnerOpenCredit,
} from './calls';
import { contractText, isBehind, scheduleTotals } from './contract';
import { dayEntries, groupLabel, periodText } from './dayReport';
import { creditErr } from './errors';
import { categoryOptions, newPartner, partnerBody, partnerDraft } from './partner';
import { PartnerForm } from './partnerForm';
import { compare } from './settlement';
import { usePayment } from './usePayment';

beforeAll(() => initI18n());

test('an instant is shown by the day it names', () => {
  expect([dmy('2024-12-31T21:30:00Z'), dmy(''), dmy(null)]).toEqual(['31.12.2024', '', '']);
});

test('a refusal is worded by its code, then by the server, then in general', () => {
  const refused = (code: string, message = '') => new ApiError(409, message, '', { code });
  expect(creditErr(refused('credit_not_active'))).toBe('Bu müqavilə artıq bağlanıb.');
  expect(creditErr(refused('odd', 'Gün bağlanıb'))).toBe('Gün bağlanıb');
  expect(creditErr(refused('odd'), 'save')).toBe('Alınmadı. Yenidən cəhd edin.');
  expect(creditErr(new TypeError('fetch failed'))).toBe('Məlumat yüklənmədi');
});

test('the query of the contracts always names the status, and a search only when there is one', () => {
  expect(internalExportPath('all', '  ')).toBe('/credit/internal/export.xlsx?status=all');
  expect(internalExportPath('late', ' Əli Vəli ')).toMatch(/\?status=late&q=%C6%8Fli\+V%C9%99li$/);
});

const line = (n: number, more: object = {}) => ({
  n,
  due_date: `2026-0${n}-15`,
  principal: '100.00',
  interest: '2.50',
  payment: '102.50',
  paid: 0,
  waived: 0,
  status: 'waiting' as const,
  days_late: 0,
  ...more,
});
const contract = {
  doc_no: null,
  sale_date: '2026-01-10',
  customer_name: 'Aygün',
  customer_phone: null,
  products: ['Soyuducu', 'Soba'],
  sale_total: '1234.5',
  down_payment: 0,
  principal: '1234.50',
  months: 2,
  rate_pct: '2.50',
  interest_total: 5,
  monthly_payment: 102.5,
  lines: [line(1), line(2)],
} as unknown as InternalCredit;

test('the contract is shared as text, line by line, in the language of the app', async () => {
  const lines = contractText(contract).text.split('\n');
  expect(lines.slice(0, 3)).toEqual(['Hissə-hissə ödəniş müqaviləsi № ', '10.01.2026', '']);
  expect(lines[4]).toContain('Soyuducu, Soba');
  expect(lines[5]).toMatch(/1 234,50 ₼.* 2,5 %/);
  expect(lines.slice(7)).toEqual([
    ...['', 'Ödəniş cədvəli'],
    '1. 15.01.2026 — Əsas borc 100,00 ₼, Faiz 2,50 ₼, Ödəniş 102,50 ₼',
    '2. 15.02.2026 — Əsas borc 100,00 ₼, Faiz 2,50 ₼, Ödəniş 102,50 ₼',
    ...['', 'Satıcı: ____________', 'Alıcı: ____________'],
  ]);
  await setLanguage('en');
  expect(contractText(contract).paragraphs[2]).toMatch(/1,234\.50 ₼.* 2\.5 %/);
  await setLanguage('az');
});

test('an instalment is behind once its day is over, also when a part of it is paid', () => {
  const lines = [
    line(1, { status: 'late' }),
    line(2, { status: 'partial' }),
    line(3, { status: 'partial', days_late: 3 }),
  ];
  expect(lines.map(isBehind)).toEqual([true, false, true]);
  expect(scheduleTotals(lines).map(({ sum }) => sum)).toEqual([300, 7.5, 307.5, 0]);
});

test('the sales of the day report stand below the open group', () => {
  const groups = [
    { key: 'a', kind: 'cash_card' },
    { key: 'b', kind: 'partner', partner_name: 'Nar', term_months: 6 },
    { key: 'c', kind: 'odd' },
  ];
  const sales = ['b', 'a', 'b'].map((key, i) => ({ key, sale_id: `s${i}` }));
  const report = { date_from: '2026-05-01', date_to: '2026-05-01', rows: groups, sales } as unknown as CreditDayReport;
  expect(report.rows.map(groupLabel)).toEqual(['Nağd və kart', 'Nar · 6 ay', ' · 0 ay']);
  expect(dayEntries(report, 'b').map((entry) => entry.key)).toEqual(['a', 'b', 'b s0', 'b s2', 'c']);
  expect(dayEntries(report, 'gone')).toHaveLength(3);
  expect([periodText(report), periodText({ ...report, date_to: '2026-05-31' })]).toEqual([
    '01.05.2026',
    '01.05.2026 – 31.05.2026',
  ]);
});

test('a partner is sent without its unfinished tariffs', () => {
  const draft = newPartner();
  expect(draft.tariffs).toMatchObject([{ term_months: '12', pct: '', valid_from: today() }]);
  expect(partnerBody({ ...draft, name: ' Nar ', pay_days: '' })).toMatchObject({
    name: 'Nar',
    pay_days: 0,
    tariffs: [],
  });

  const tariffs = [{ category_id: null, term_months: 6, pct: '2.50', valid_from: '2026-01-01' }];
  const partner = { id: 'p', name: 'Nar', kind: 'bank', pay_days: 3, active: true, terms: [6], tariffs } as const;
  const edited = partnerDraft({ ...partner, cash_location_id: null, terms: [6], tariffs });
  expect(edited.tariffs[0]).toMatchObject({ category_id: '', pct: '2.5' });
  expect(partnerBody(edited).tariffs).toEqual([{ ...tariffs[0], pct: '2.5' }]);
});

test('a category is named with the one above it, where that is known', () => {
  const categories = [
    { id: '1', name: 'Ərzaq', parent_id: null },
    { id: '2', name: 'Çay', parent_id: '1' },
    { id: '3', name: 'Boya', parent_id: '9' },
  ];
  expect(categoryOptions(categories).map(({ label }) => label)).toEqual(['Ərzaq', 'Ərzaq › Çay', 'Boya']);
});

test.each([
  ['100.00', [], 0.1, true],
  ['100.10', [], 0, true],
  ['0', ['a', 'b', 'c'], 0, false],
  ['', ['c'], 150.1, false],
])('%s received without the sales %j leaves a difference of %d', (received, unticked, difference, all) => {
  const open = Object.entries({ a: '70.05', b: 80.05, c: '-50' }).map(
    ([sale_credit_id, expected]) => ({ sale_credit_id, expected }) as PartnerOpenCredit,
  );
  expect(compare(open, new Set(unticked), received)).toMatchObject({ difference, all });
});

test("a sale made since a partner's payment was compared with his sales is no part of it", async () => {
  const company = startCompany();
  await signInAs(company, 'owner');
  const { partnerCredits, creditPartners } = company.tables;
  const [partner] = creditPartners;
  renderRouter({ index: NewSettlementScreen }, { initialUrl: `/?partner=${partner.id}` });
  await screen.findByText('Hamısını seç');
  const first = partnerCredits.find((row) => row.partner_id === partner.id && !row.settled)!;
  const later: typeof first = { ...first, id: 'later', sale_doc_no: 'Sonrakı' };
  partnerCredits.push(later);
  fireEvent.changeText(screen.getByLabelText('Gələn məbləğ'), '1');
  fireEvent.changeText(screen.getByLabelText('Fərqin səbəbi'), 'Bank haqqı');
  company.faults.next({ kind: 'dead', match: 'POST /credit/settlements' });
  const confirm = () => act(async () => void fireEvent.press(screen.getByText('Hesablaşmanı təsdiqlə')));
  await confirm();
  await screen.findByText('Sonrakı');
  await confirm();
  await waitFor(() => expect(first.settled).toBe(true));
  expect(later.settled).toBe(false);
});

test("a partner's tariffs stay as a colleague has set them when only the days to pay are saved", async () => {
  const company = startCompany();
  await signInAs(company, 'owner');
  const [partner] = company.tables.creditPartners;
  renderRouter({ index: () => <PartnerForm id={partner.id} /> });
  await type('Neçə günə ödəyir', '9');
  const [first, ...others] = partner.tariffs;
  partner.tariffs = [{ ...first, pct: '1.50' }, ...others];
  await press('Yadda saxla');
  await screen.findByText(/^Bu arada dəyişib/);
  await press('Yadda saxla');
  await waitFor(() => expect(partner.pay_days).toBe(9));
  expect(Number(partner.tariffs[0].pct)).toBe(1.5);
});

test('a lone decimal mark is saved as no rate', async () => {
  const company = startCompany();
  await signInAs(company, 'owner');
  const [partner] = company.tables.creditPartners;
  const [settings] = company.tables.creditSettings;
  const before = [settings.default_rate_pct, partner.tariffs[0].pct];
  const forms = appOf({ settings: CreditSettingsScreen, partner: () => <PartnerForm id={partner.id} /> });
  for (const [path, field, told] of [
    ['/settings', 'Aylıq faiz, %', 2], // under the field, too
    ['/partner', 'Komissiya', 1],
  ] as const) {
    const { unmount } = forms(path);
    await type(field, ',', 0);
    await press('Yadda saxla');
    await waitFor(() => expect(screen.getAllByText('Rəqəmi düzgün yazın')).toHaveLength(told));
    unmount();
  }
  expect([settings.default_rate_pct, partner.tariffs[0].pct]).toEqual(before);
});

describe('a payment for a contract', () => {
  let company: Company;
  let id: string;
  let payment: ReturnType<typeof usePayment>;

  beforeEach(async () => {
    company = startCompany();
    await signInAs(company, 'owner');
    const { rows, counts } = await fetchInternalCredits('late', '');
    expect(counts).toMatchObject({ late: rows.length });
    id = rows[0].id;
    const Contract = () => {
      payment = usePayment(id);
      return <Text>{payment.credit?.payments.length}</Text>;
    };
    renderRouter({ index: Contract });
    await screen.findByText('1');
  });

  const store = () => company.tables.locations[1].id;

  const amounts = () => payment.credit?.payments.map((one) => one.amount);

  /** As another phone, or as a request that arrives late. */
  const book = (amount: string) =>
    post(`/credit/internal/${id}/payments`, { amount, location_id: store(), note: null });

  test.each([
    ['reads the contract', () => payment.reload()],
    ['presses', () => payment.pay(store())],
  ])('whose answer is lost is only told to be booked when the user %s again', async (_, again) => {
    company.faults.next({ kind: 'drop', match: 'POST /credit/internal' });
    company.faults.next({ kind: 'delay', ms: 1, match: 'GET /credit/internal', times: 2 });
    company.faults.next({ kind: 'status', match: 'GET /credit/internal', times: 2 });
    act(() => payment.set({ amount: '25.00' }));
    await act(() => Promise.all([payment.pay(store()), jest.advanceTimersByTimeAsync(50)]));
    expect(payment.refusal).toContain('hələ bilinmir');
    expect(payment.form.amount).toBe('25.00');

    await act(async () => void (await again()));
    expect(payment).toMatchObject({ refusal: null, done: expect.stringContaining('25,00 ₼'), form: { amount: '' } });
    expect(amounts()).toEqual(['25.00', expect.anything()]);
  });

  /** Pays, and says whether the payment that has come meanwhile was this one. */
  const payAsked = async (answer: 'Bəli' | 'Xeyr', close = false) => {
    const asked = phone.alerts.length;
    let paid: Promise<unknown> = Promise.resolve();
    act(() => {
      paid = payment.pay(store(), close);
    });
    await waitFor(() => expect(phone.alerts).toHaveLength(asked + 1));
    expect(phone.alerts.at(-1)?.message).toContain('25,00');
    await act(async () => {
      pressAlert(answer);
      await paid;
    });
  };

  test('that has come late is not taken for the next one, of another amount or closing the contract', async () => {
    for (const [amount, close] of [
      ['40', false],
      ['', true],
    ] as const) {
      company.faults.next({ kind: 'dead', match: 'POST /credit/internal' });
      act(() => payment.set({ amount: '25' }));
      await act(() => payment.pay(store()));
      await book('25');
      act(() => payment.set({ amount }));
      await act(() => payment.pay(store(), close));
      expect(payment).toMatchObject({ refusal: expect.stringContaining('dəyişib'), form: { amount } });
      await payAsked('Bəli', close);
      expect(payment).toMatchObject({ refusal: expect.anything(), form: { amount } });
      expect(payment.credit?.status).toBe('late');
      await act(() => payment.pay(store(), close));
    }
    expect(amounts()?.slice(1, 4)).toEqual(['25.00', '40.00', '25.00']);
    expect(payment.credit?.status).toBe('closed');
  });

  test.each([
    ['Bəli', ['25.00']],
    ['Xeyr', ['25.00', '25.00']],
  ] as const)('of which an equal one has come since it failed is taken as the user says: %s', async (answer, taken) => {
    company.faults.next({ kind: 'dead', match: 'POST /credit/internal' });
    act(() => payment.set({ amount: '25' }));
    await act(() => payment.pay(store()));
    await book('25');
    await act(async () => void (await payment.reload(true)));
    expect(payment.form.amount).toBe('25');
    await payAsked(answer);
    expect(payment).toMatchObject({ refusal: null, form: { amount: '' } });
    expect(amounts()).toEqual([...taken, expect.anything()]);
  });

  test('that the server refuses changes nothing and can be sent again at once', async () => {
    act(() => payment.set({ amount: '25000' }));
    await act(() => payment.pay(store()));
    expect(payment).toMatchObject({ refusal: 'Məbləğ qalan borcdan çoxdur.', done: null });
    act(() => payment.set({ amount: '25' }));
    await act(() => payment.pay(store()));
    expect(payment).toMatchObject({ refusal: null, done: 'Ödəniş qəbul edildi', form: { amount: '' } });
  });

  test('that closes the contract waits until the amount shows that a colleague has changed', async () => {
    const told = payment.credit?.close_amount;
    await book('25');
    await act(() => payment.pay(store(), true));
    expect(payment.refusal).toContain('dəyişib');
    expect(payment.credit).toMatchObject({ status: 'late', close_amount: expect.not.stringMatching(`^${told}$`) });
    await act(() => payment.pay(store(), true));
    expect(payment.credit?.status).toBe('closed');
  });

  test('that closes the contract leaves the amount to the server', async () => {
    const due = Number(payment.credit?.close_amount);
    act(() => payment.set({ amount: '25', note: ' Vaxtından əvvəl ' }));
    await act(() => payment.pay(store(), true));
    const { status, payments } = await fetchInternalCredit(id);
    expect([status, payments[0].kind, Number(payments[0].amount)]).toEqual(['closed', 'close', due]);
    expect(payments[0].note).toBe('Vaxtından əvvəl');
  });
});

import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs, startCompany } from 'demo/testing';
import { appOf, press, type } from 'demo/user';
import ExpPayExpeditorScreen from '@/app/(app)/manage/distribution/exp-pay/[userId]';
import ExpPayMonthScreen from '@/app/(app)/manage/distribution/exp-pay/index';
import ExpPayLineScreen from '@/app/(app)/manage/distribution/exp-pay/line';
import ExpPayPlanScreen from '@/app/(app)/manage/distribution/exp-pay/plan';
import { settleScope } from '@/core/scope';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { businessToday, shiftMonth } from '@/ui/days';
import { expPayExportPath, fetchExpPayHistory, fetchExpPayMonth, monthKey, parseMonth, thisMonth } from '../expPay';

beforeAll(() => initI18n());

let company: Company;
let asked: string[];
beforeEach(async () => {
  company = startCompany();
  asked = [];
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    asked.push(`${init?.method ?? 'GET'} ${String(input).split('/expeditor-pay')[1]} ${init?.body ?? ''}`.trim());
    return send(input, init);
  };
  await signInAs(company, 'field-manager');
  await settleScope();
});

const LAST = shiftMonth(businessToday().slice(0, 7), -1);
const open = appOf(
  {
    'manage/distribution/exp-pay/index': ExpPayMonthScreen,
    'manage/distribution/exp-pay/[userId]': ExpPayExpeditorScreen,
    'manage/distribution/exp-pay/line': ExpPayLineScreen,
    'manage/distribution/exp-pay/plan': ExpPayPlanScreen,
  },
  '/manage/distribution/exp-pay',
);
const isOff = (name: string | RegExp) =>
  screen.getByRole('button', { name }).props.accessibilityState?.disabled === true;

test('a month is read, exported and named by its key', async () => {
  expect(monthKey(2024, 3)).toBe('2024-03');
  expect(parseMonth('2024-13')).toEqual({ year: 2024, month: 13 });
  expect(parseMonth('2024-3')).toEqual(parseMonth(thisMonth()));
  const filter = { ...parseMonth('2024-03'), user_id: 'u 1', district: 'Xəzər' };
  await fetchExpPayMonth({ ...filter, lines: false });
  await fetchExpPayHistory(filter);
  expect(asked).toEqual([
    'GET ?year=2024&month=3&user_id=u+1&district=X%C9%99z%C9%99r&lines=false',
    'GET /history?year=2024&month=3&user_id=u+1',
  ]);
  expect(expPayExportPath({ ...filter, lines: false })).toMatch(
    /export\?year=2024&month=3&user_id=u\+1&district=[^&]+$/,
  );
});

test('"approve all" counts and approves the open plans of the whole month, also with a district chosen', async () => {
  const { expPayPlans: plans, payrollBonuses: payroll } = company.tables;
  const waiting = plans.filter((plan) => plan.month === LAST && !plan.approved_at);
  const before = payroll.length;
  open(`?month=${LAST}`);
  await press('Hamısı', 1);
  await press('Qaradağ');
  await press('Hamısını təsdiqlə', 0);
  expect(phone.alerts.at(-1)?.message).toContain(`${waiting.length} açıq planı`);
  const { cards } = await fetchExpPayMonth(parseMonth(LAST));
  await act(async () => pressAlert('Hamısını təsdiqlə'));
  await screen.findByText(`Təsdiqləndi: ${waiting.length - 1} · +994558102030: Ekspeditorun işçi kartı yoxdur`);
  const { year, month } = parseMonth(LAST);
  expect(asked).toContain(`POST /approve-all ${JSON.stringify({ year, month })}`);
  const bonusOf = (plan: string) => cards.find((card) => card.plan_id === plan)?.bonus;
  expect(payroll.slice(before).map((row) => row.amount)).toEqual(payroll.slice(before).map((row) => bonusOf(row.id)));
  expect(payroll.length - before).toBe(waiting.length - 1);
});

test('nothing is offered for approval when the open plans of the month could not be counted', async () => {
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) =>
    String(input).endsWith('&lines=false') ? Promise.reject(new TypeError('no network')) : send(input, init);
  open(`?month=${LAST}`);
  await screen.findAllByText('Təsdiqlə');
  expect(screen.queryByText('Hamısını təsdiqlə')).toBeNull();
});

test('a month whose approval got no answer is shown as approved, and has reached payroll once', async () => {
  const { expPayPlans: plans, payrollBonuses: payroll } = company.tables;
  const plan = plans.find((one) => one.month === LAST && !one.approved_at)!;
  open(`/${plan.user_id}?month=${LAST}`);
  await press('Təsdiqlə', 0);
  company.faults.next({ kind: 'drop', match: `POST /distribution/expeditor-pay/plans/${plan.id}/approve` });
  await act(async () => pressAlert('Təsdiqlə'));
  await screen.findByText('Ay təsdiqləndi, bonus əmək haqqına göndərildi');
  expect(payroll.filter((row) => row.id === plan.id)).toHaveLength(1);

  await press('Yenidən aç', 0);
  expect(isOff('Yenidən aç')).toBe(true);
  await type('Səbəb', 'Satış düzəldilib');
  await press('Yenidən aç', 0);
  await screen.findByText('Ay yenidən açıldı');
  expect(payroll.filter((row) => row.id === plan.id)).toHaveLength(0);
});

test('a month is approved only at the total that the question named', async () => {
  const { expPayPlans: plans, payrollBonuses: payroll } = company.tables;
  const plan = plans.find((one) => one.month === LAST && !one.approved_at)!;
  open(`/${plan.user_id}?month=${LAST}`);
  await press('Təsdiqlə', 0);
  const asked = phone.alerts.at(-1)?.message;
  Object.assign(plan, { rate: '1', manual: true }); // by a colleague
  await act(async () => pressAlert('Təsdiqlə'));
  await screen.findByText(i18n.t('mobile.common.changed'));
  expect(payroll.some((row) => row.id === plan.id)).toBe(false);
  await press('Təsdiqlə', 0);
  expect(phone.alerts.at(-1)?.message).not.toBe(asked);
  await act(async () => pressAlert('Təsdiqlə'));
  await waitFor(() => expect(payroll.some((row) => row.id === plan.id)).toBe(true));
});

test('a rate that is typed and not saved keeps its own agent and the whole month from approval, not the others', async () => {
  open(`?month=${LAST}`);
  await press('Əl ilə yaz', 0);
  await type('Əl ilə yaz', '7');
  const refusal = /yazdığınız hələ qeydə alınmayıb/;
  await press('Təsdiqlə', 0);
  expect(phone.alerts.at(-1)?.message).toMatch(refusal);
  await press('Hamısını təsdiqlə', 0);
  await screen.findByText(refusal);
  await press('Təsdiqlə', 1);
  expect(phone.alerts.at(-1)?.message).not.toMatch(refusal);
});

test('who approves but does not manage enters a rate by hand, and a rate of the set ends it', async () => {
  const plan = company.tables.expPayPlans.find((one) => one.month === LAST && !one.approved_at)!;
  await signInAs(company, 'accountant');
  open(`/${plan.user_id}?month=${LAST}`);
  await screen.findByText('Əl ilə yaz');
  for (const chip of screen.getAllByRole('radio')) expect(chip.props.accessibilityState.disabled).toBe(true);
  expect(screen.queryByText('Dəyiş')).toBeNull();
  await press('Əl ilə yaz');
  await type('Əl ilə yaz', '5,0');
  await type('Səbəb', 'Razılaşma');
  await press('Təsdiqlə', 0); // at the old rate
  expect(phone.alerts.at(-1)?.message).toMatch(/Əl ilə yaz”: orada yazdığınız hələ qeydə alınmayıb/);
  await press('Yadda saxla', 0);
  await screen.findByText('5 % · əl ilə');
  screen.unmount();

  await signInAs(company, 'field-manager');
  open(`/${plan.user_id}?month=${LAST}`);
  await press('5 %', 0);
  await screen.findByText('Faiz yadda saxlandı');
  await waitFor(() => expect(screen.queryByText('5 % · əl ilə')).toBeNull());
  expect(plan).toMatchObject({ rate: '5', manual: false });
});

test('a document gets its own rate or amount with a reason, and goes back to the rate of the month', async () => {
  const plan = company.tables.expPayPlans.find((one) => one.month === LAST && !one.approved_at)!;
  const doc = company.tables.expPayDocs.find((one) => one.user_id === plan.user_id && one.month === LAST && !one.own)!;
  const address = `/line?plan=${plan.id}&user=${plan.user_id}&type=${doc.doc_type}&doc=${doc.id}&month=${LAST}`;
  open(address);
  await press('Ayrıca faiz (%)');
  await type('Ayrıca faiz (%)', '12,5');
  expect(isOff('Yadda saxla')).toBe(true);
  await type('Səbəb', ' Yeni müştəri ');
  await press('Yadda saxla', 0);
  await waitFor(() => expect(doc.own).toMatchObject({ rate: '12.5', reason: 'Yeni müştəri' }));
  screen.unmount();

  open(address);
  expect((await screen.findByLabelText('Ayrıca faiz (%)')).props.value).toBe('12.5');
  await press(/^Ay faizi/);
  await press('Yadda saxla', 0);
  await waitFor(() => expect(doc.own).toBeNull());
});

test("a saved plan leaves what is typed in the others; last month's plans replace it", async () => {
  const now = shiftMonth(LAST, 1);
  open(`/plan?month=${now}`);
  await type('Hədəf (AZN)', '1500,50', 0);
  await type('Hədəf (AZN)', '2600', 1);
  await press('Yadda saxla', 0);
  await screen.findByText('Plan yadda saxlandı');
  const targets = () => screen.getAllByLabelText('Hədəf (AZN)').map((field) => field.props.value);
  expect(targets().slice(0, 2)).toEqual(['1500.5', '2600']);

  const before = company.tables.expPayPlans.length;
  company.faults.next({ kind: 'drop', match: 'POST /distribution/expeditor-pay/plans/copy' });
  await press('Keçən ayın planlarını köçür');
  await screen.findByText(`Köçürüldü: ${company.tables.expPayPlans.length - before}`);
  expect(company.tables.expPayPlans.length).toBeGreaterThan(before);
  expect(targets().slice(0, 2)).toEqual(['1500.5', '4500']);
});

test('a plan shows what was saved though the month does not load again, and what was approved though more is typed', async () => {
  const now = shiftMonth(LAST, 1);
  const plan = company.tables.expPayPlans.find((one) => one.month === now)!;
  open(`/plan?month=${now}`);
  const target = () => screen.getAllByLabelText('Hədəf (AZN)')[0].props.value;
  await type('Hədəf (AZN)', '1700', 0);
  await press('Yadda saxla', 1); // brings the cards anew
  await screen.findByText('Plan yadda saxlandı');
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    if (init?.method === 'PUT') company.faults.next({ kind: 'status', match: 'GET /distribution/expeditor-pay' });
    return send(input, init);
  };
  await press('Yadda saxla', 0);
  await waitFor(() => expect(screen.getAllByText('Plan yadda saxlandı')).toHaveLength(2));
  expect(target()).toBe('1700');

  await type('Hədəf (AZN)', '9000', 0);
  Object.assign(plan, { approved_at: new Date().toISOString(), approved_by: 'Murad' });
  await press('Yadda saxla', 0);
  await waitFor(() => expect(target()).toBe('1700'));
  expect(Number(plan.target)).toBe(1700);
});

import { waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { colleagueBooks } from 'demo/testing';
import { startAs } from 'demo/user';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { businessToday } from '@/ui/days';
import { billContract, runBilling } from './billing';
import {
  createContract,
  fetchContract,
  makeRenewalDeal,
  qs,
  remindOverdue,
  type SubsLine,
  setContractStatus,
} from './contracts';
import { stepsOf } from './steps';
import { blankLine, headFields, headInvalid, monthlyOf, NEW_HEAD } from './terms';
import { eventText, whySkipped } from './texts';

beforeAll(() => initI18n());

describe('without a server', () => {
  const line = (change: Partial<SubsLine>): SubsLine => ({ ...blankLine(), name: 'Çatdırılma', ...change });

  test('only what is billed again and again counts for the month', () => {
    const lines = [
      line({ cycle: 'year', unit_price: '1200' }),
      line({ cycle: 'quarter', unit_price: '300' }),
      line({ cycle: 'once', unit_price: '500' }),
      line({ unit_price: '70', active: false }),
      line({ qty: '2', unit_price: '100', discount_pct: '10' }),
    ];
    expect(monthlyOf(lines, '5')).toBeCloseTo(95 + 95 + 171);
  });

  test('terms are sent as numbers, nothing as null; others stop the save', () => {
    expect(headFields(NEW_HEAD)).toMatchObject({ term_months: 12, due_days: null, discount_pct: '0', note: null });
    expect(headFields({ ...NEW_HEAD, term_months: ' ', discount_pct: '2,5' })).toMatchObject({
      ...{ term_months: null, discount_pct: '2.5' },
    });
    const fits = { term_months: ['', '1', '007', '120'], due_days: ['0', '180'], discount_pct: ['', '100,0'] };
    const wrong = { term_months: ['0', '121', '1.5'], due_days: ['181'], discount_pct: ['100.01', '5.', '1e1'] };
    const invalid = (all: Record<string, string[]>) =>
      Object.entries(all).flatMap(([name, texts]) => texts.map((text) => headInvalid({ ...NEW_HEAD, [name]: text })));
    expect(new Set(invalid(fits))).toEqual(new Set([false]));
    expect(new Set(invalid(wrong))).toEqual(new Set([true]));
  });

  test.each([
    ['draft', 'activate trial cancel'],
    ['trial', 'suspend cancel bill_now renewal_deal'],
    ['suspended', 'resume cancel bill_now renewal_deal'],
    ['cancelled', 'reopen bill_now'],
    ['ended', 'bill_now'],
  ])('a contract that is %s can %s', (status, steps) => {
    const due_now = status === 'draft' ? null : { total: '5.00' };
    const contract = { status, end_date: '2030-01-01', due_now } as never;
    expect(stepsOf(contract, true).map(({ step }) => step)).toEqual(steps.split(' '));
    expect(stepsOf(contract, false).some(({ step }) => step === 'bill_now')).toBe(false);
  });

  test('the list is asked for what is chosen, encoded', () => {
    expect(qs({})).toBe('');
    const filter = { q: ' a&b c ', status: 'live', renew_within: null, overdue_only: false } as const;
    expect(qs(filter)).toBe('q=a%26b%20c&status=live');
  });

  test('a reason is told unless the system has acted, and a code has its words', () => {
    const event = { id: '1', kind: 'status', message: 'Bağlanır', at: '' };
    expect(eventText({ ...event, meta: { from: 'active', to: 'cancelled' } })).toBe('Aktiv → Ləğv edilib: Bağlanır');
    expect(eventText({ ...event, meta: { to: 'ended', auto: true } })).toBe(' → Bitib');
    const skipped = (error: object) => whySkipped({ contract_id: '1', doc_no: 'MQ-1', error });
    expect(skipped({ code: 'customer_inactive', message: 'x' })).toBe('Müştəri aktiv deyil');
    expect([skipped({ code: 'odd', message: 'Sabah' }), skipped({ code: 'odd' }), skipped({})]).toEqual([
      ...['Sabah', 'odd', ''],
    ]);
  });
});

describe('whatever answer is lost', () => {
  let company: Company;
  beforeEach(async () => {
    company = await startAs('subs-head');
  });
  const RUN = 'POST /subs/billing/run';
  const lose = (match: string) => company.faults.next({ kind: 'drop', match });
  const due = async () => {
    const all = company.tables.subsContracts.map(({ id }) => fetchContract(id));
    return (await Promise.all(all)).filter(({ due_now }) => due_now);
  };
  const invoices = () => company.tables.subsInvoices.length;

  test('a run bills each contract once', async () => {
    const [before, count] = [invoices(), (await due()).length - 1]; // one customer is blocked
    lose(RUN);
    expect(await runBilling(businessToday())).toMatchObject({ isFound: true, invoices: [] });
    expect(await runBilling(businessToday())).toMatchObject({ invoices: [], skipped: [{ doc_no: 'MQ-1012' }] });
    expect(invoices()).toBe(before + count);
  });

  test('a run that may still be at work is not started a second time', async () => {
    const before = invoices();
    company.faults.next({ kind: 'dead', match: RUN });
    await expect(runBilling(businessToday())).rejects.toMatchObject({ reason: 'wait' });
    await expect(runBilling(businessToday())).rejects.toMatchObject({ reason: 'wait' });
    expect(invoices()).toBe(before);
  });

  test('one contract is billed once, and owes what the invoice says', async () => {
    const [{ id, customer_id, due_now }] = await due();
    const customer = company.tables.customers.find((one) => one.id === customer_id) as Row;
    const [before, debt] = [invoices(), Number(customer.debt_amount)];
    lose(RUN);
    expect(await billContract(id)).toEqual({ made: 1 });
    expect(await billContract(id)).toEqual({ made: 0, skipped: undefined });
    expect(invoices()).toBe(before + 1);
    expect(Number(customer.debt_amount)).toBeCloseTo(debt + Number(due_now?.total));
  });

  test('there is one new contract, one renewal and one reminder', async () => {
    const { subsContracts: contracts, subsEvents: events, customers, crmDeals } = company.tables;
    const line = { ...blankLine(), name: 'Çatdırılma', unit_price: '45' };
    const body = { ...headFields(NEW_HEAD), start_date: businessToday(), customer_id: customers[30].id, lines: [line] };
    const count = contracts.length;
    lose('POST /subs/contracts');
    const { id } = await createContract(body);
    expect([contracts.length, contracts[0].id]).toEqual([count + 1, id]);

    lose('POST /subs/contracts');
    const made = await makeRenewalDeal(contracts[1].id);
    expect(made).toEqual({ deal_id: null, doc_no: crmDeals[0].doc_no });

    const late = contracts.filter(({ doc_no }) => ['MQ-1003', 'MQ-1004'].includes(doc_no));
    lose('POST /subs/overdue');
    await remindOverdue(late.map((one) => ({ id: one.id, customer_phone: '1' })));
    expect(events.filter(({ kind }) => kind === 'reminder')).toHaveLength(2);
  });

  test('a contract that a colleague has made with another discount is not the own one', async () => {
    const { customers, subsContracts: contracts } = company.tables;
    const lines = [{ ...blankLine(), name: 'Çatdırılma', unit_price: '45' }];
    const body = { ...headFields(NEW_HEAD), start_date: businessToday(), customer_id: customers[31].id, lines };
    const before = contracts.length;
    colleagueBooks(company, { discount_pct: '30' });
    const sent = createContract(body);
    sent.catch(() => {});
    await waitFor(() => expect(phone.alerts).toHaveLength(1));
    pressAlert('Xeyr');
    await expect(sent).rejects.toThrow();
    await createContract(body);
    expect(contracts.slice(0, contracts.length - before).map((one) => Number(one.discount_pct))).toEqual([0, 30]);
  });

  test('a cancellation with another reason is a colleague’s', async () => {
    const { id } = company.tables.subsContracts[0];
    const cancel = (reason: string) => setContractStatus(id, { action: 'cancel', effective: businessToday(), reason });
    lose('POST /subs/contracts');
    await cancel('Bağlanır');
    await expect(cancel('Bahadır')).rejects.toMatchObject({ code: 'invalid_state' });
  });
});

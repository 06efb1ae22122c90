import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { ordersOf } from 'demo/sales/orderBook';
import { signInAs, startCompany } from 'demo/testing';
import { NoAnswerError } from '@/core/api';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { eqfXmlPath } from './eqf';
import {
  approveOrder,
  completeOrder,
  deleteDraftOrder,
  fetchOrderCounts,
  isPaidAs,
  listOrders,
  proposeChange,
  rejectOrder,
} from './orders';
import { listSales, searchSales } from './sales';

let company: Company;
let asked: string[];
beforeAll(() => initI18n());
beforeEach(async () => {
  company = startCompany();
  await signInAs(company, 'manager');
  await settleScope();
  asked = [];
  const { fetch } = globalThis;
  globalThis.fetch = (input, init) => {
    asked.push(String(input).replace(/^.*\/api/, ''));
    return fetch(input, init);
  };
});

const ALL = 'payment_method=all&status=all';
test.each<[string, () => Promise<unknown>, string]>([
  ['all sales', () => listSales({}, 0), `/sales?limit=30&offset=0&date_preset=all&${ALL}`],
  [
    'a first day, which puts the preset aside',
    () => listSales({ date_preset: 'today', date_from: '2026-01-05', q: '  ' }, 30),
    `/sales?limit=30&offset=30&date_preset=all&date_from=2026-01-05&${ALL}`,
  ],
  ['sales of a customer', () => searchSales({ q: ' ST-1 ', customerId: 'c' }), '/sales?limit=30&q=ST-1&customer_id=c'],
  ['all orders', () => listOrders({ source: 'all' }, 0), '/sales-orders?limit=30&offset=0'],
  [
    'new orders of the portal',
    () => listOrders({ source: 'portal', status_filter: 'submitted', q: 'Şəki 1' }, 0),
    '/sales-orders?limit=30&offset=0&status_filter=submitted&source=portal&q=%C5%9E%C9%99ki+1',
  ],
  ['counts, of every source', () => fetchOrderCounts({ source: 'portal', q: 'a' }), '/sales-orders/counts?q=a'],
])('asks for %s', async (_, ask, path) => {
  await ask();
  expect(asked).toEqual([path]);
});

test('an e-invoice names only what it corrects', () => {
  expect(eqfXmlPath('7', { kod: 'QAIME_1', ds: '', dn: '' })).toBe('/eqf/sales-orders/7.xml?kod=QAIME_1');
  expect(() => eqfXmlPath('..', { kod: 'QAIME_1' })).toThrow();
});

const orderIn = (status: string, more = {}) =>
  company.tables.salesOrders.find((one) =>
    Object.entries({ status, source: 'office', ...more }).every(([field, value]) => one[field] === value),
  ) as { id: string } & Record<string, any>;

test('an order whose answer is lost is completed once, with its money', async () => {
  const order = orderIn('confirmed', { currency_code: 'USD' });
  const desk = company.books.money.safeOf(company.tables.locations[1].id) as string;
  const [sales, cash] = [company.tables.sales.length, company.books.money.balance(desk)];
  company.faults.next({ kind: 'drop', match: `POST /sales-orders/${order.id}/complete` });
  expect(await completeOrder(order.id, 'cash', desk)).toMatchObject({ status: 'completed' });
  expect(company.tables.sales).toHaveLength(sales + 1);
  expect(company.books.money.balance(desk)).toBeCloseTo(cash + 63.75);
});

test('money is not taken as booked when a colleague has given the goods on account meanwhile', async () => {
  const order = orderIn('confirmed', { currency_code: 'USD' });
  const desk = company.books.money.safeOf(company.tables.locations[1].id) as string;
  for (const customer of company.tables.customers) customer.credit_limit = null;
  company.faults.next({ kind: 'dead', match: `POST /sales-orders/${order.id}/complete`, times: 2 });
  await expect(completeOrder(order.id, 'cash', desk)).rejects.toThrow(NoAnswerError);
  ordersOf(company).complete(order as Row, { tender_type: 'credit' }, null);
  await expect(completeOrder(order.id, 'cash', desk)).rejects.toThrow('Bu sifariş artıq tamamlanıb.');
  await expect(completeOrder(order.id, 'cash', desk)).rejects.toMatchObject({ code: 'already_completed' });
});

test.each([
  [{ tender_type: 'cash' }, [['cash', '80.00']], true],
  [{ tender_type: 'credit' }, [['cash', '80.00']], false],
  [{ tender_type: 'credit' }, [['credit', 80]], true],
  [{ tender_type: 'internal_credit', down_payment: 5 }, [['credit', 80]], false],
  [
    { tender_type: 'internal_credit', down_payment: 5 },
    [
      ['cash', '5.00'],
      ['internal_credit', '75.00'],
    ],
    true,
  ],
  [
    { tender_type: 'internal_credit', down_payment: 5 },
    [
      ['cash', '10.00'],
      ['internal_credit', '70.00'],
    ],
    false,
  ],
] as const)('what was sent as %j and stands as %j is the same: %s', (sent, tenders, same) => {
  const there = { tenders: tenders.map(([type, amount]) => ({ type, amount })) };
  expect(isPaidAs(there, { account: 'cash', ...sent })).toBe(same);
});

test('of two who decide at the same moment one is told that the other was quicker', async () => {
  const [approved, cancelled, draft] = [
    orderIn('submitted'),
    orderIn('submitted', { source: 'portal' }),
    orderIn('draft'),
  ];
  approved.status = 'preparing';
  cancelled.status = 'cancelled';
  company.tables.salesOrders.splice(company.tables.salesOrders.indexOf(draft), 1);
  await expect(approveOrder(approved.id)).rejects.toMatchObject({ code: 'invalid_state' });
  await expect(rejectOrder(cancelled.id, 'Mal yoxdur')).rejects.toMatchObject({ code: 'invalid_state' });
  await deleteDraftOrder(draft.id); // it is gone, whoever did it
});

test('a change is proposed once, and is not the one that a colleague has proposed', async () => {
  const { id, lines } = company.tables.salesOrders.find(
    (one) => one.source === 'portal' && one.status === 'submitted' && one.lines.length > 1,
  ) as Record<string, any>;
  const change = (first: string) =>
    proposeChange(
      id,
      lines.map((line: { id: string; qty: string }, i: number) => ({ line_id: line.id, qty: i ? line.qty : first })),
      '',
    );
  company.faults.next({ kind: 'drop', match: `POST /sales-orders/${id}/propose-change` });
  expect(await change('0')).toMatchObject({ status: 'awaiting_customer' });
  await expect(change('1')).rejects.toMatchObject({ code: 'invalid_state' });
});

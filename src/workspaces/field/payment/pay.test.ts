/*
 * Runs the payment code against a demo company held in memory, with faults put in the way of
 * chosen requests. The main concern is that money is counted once, whether the request fails, its
 * answer is lost or the phone is offline. Each test starts with a new company, a signed-in agent
 * and an empty outbox. The last test checks the pure amount rules without any request.
 */
import type { Company } from 'demo/company';
import type { Fault } from 'demo/faults';
import { uuid } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { getDb } from '@/core/db';
import { unsyncedJobs } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { drainOutbox } from '@/core/sync';
import { initI18n } from '@/i18n/i18n';
import { setOnline } from '@/platform/twins/phone';
import { deliver } from '../deliver';
import type { FieldPayment, PaymentRow } from '../payments';
import { amountFor, debtAfterEdit, paidOf } from './rules';
import { sendPayment } from './sendPayment';

let company: Company;
beforeAll(() => initI18n());
beforeEach(async () => {
  // A test may leave the phone offline, so each one begins online again.
  setOnline(true);
  company = startCompany();
  await signInAs(company, 'agent');
  await settleScope();
  // The outbox isn't part of the new company, so jobs of an earlier test would otherwise be
  // counted.
  await (await getDb()).exec('DELETE FROM outbox');
});

/**
 * The odd amount is the mark by which taken() finds these payments among the company's others. The
 * reference is derived from the given name, so each case has its own.
 */
const payment = (ref: string): FieldPayment => ({
  customer_id: uuid('customer 0'),
  amount: '41.17',
  method: 'cash',
  note: null,
  signature_png: 'cGljdHVyZQ==',
  signer_name: null,
  unsigned_reason: null,
  client_ref: uuid(ref),
  taken_at: new Date().toISOString(),
});
const taken = () => company.tables.payments.filter((row) => row.amount === '41.17').length;

test('who may not take money keeps none on the phone', async () => {
  await signInAs(company, 'agent2');
  // Offline, the refusal has to come from the phone itself, since no server can answer.
  setOnline(false);
  await expect(sendPayment(payment('no right'))).rejects.toThrow('icazəniz yoxdur');
  expect(await unsyncedJobs('field_payment')).toEqual([]);
});

// Waiting is the number of jobs right after sending; afterwards is the number of payments after
// the outbox was drained. With a lost answer both are 1: the server already has the payment, the
// job is sent again, and still only one is counted. A plain 500 is a clear failure, so nothing is
// kept and nothing arrives later.
test.each<[string, Fault | null, answered: string, waiting: number, afterwards: number]>([
  ['arrives', null, 'recorded', 0, 1],
  ['waits where there is no answer', { kind: 'dead', match: 'POST /field-payments' }, 'waits', 1, 1],
  [
    'waits when only the answer is lost, and counts once',
    { kind: 'drop', match: 'POST /field-payments' },
    'waits',
    1,
    1,
  ],
  [
    'waits when a gateway gives up on it',
    { kind: 'status', status: 504, match: 'POST /field-payments' },
    'waits',
    1,
    1,
  ],
  [
    'is told when the server fails, and not kept',
    { kind: 'status', status: 500, match: 'POST /field' },
    'failed',
    0,
    0,
  ],
])('money that was taken %s', async (name, fault, answered, waiting, afterwards) => {
  if (fault) company.faults.next(fault);
  // A null row means the payment was put aside for later, which is read as waiting.
  const outcome = await sendPayment(payment(name)).then(
    (row) => row?.status ?? 'waits',
    () => 'failed',
  );
  expect(outcome).toBe(answered);
  expect(await unsyncedJobs('field_payment')).toHaveLength(waiting);
  await drainOutbox();
  expect(await unsyncedJobs('field_payment')).toEqual([]);
  expect(taken()).toBe(afterwards);
});

test('without a network nothing is asked, and the payment waits', async () => {
  setOnline(false);
  expect(await sendPayment(payment('offline'))).toBeNull();
  expect(await unsyncedJobs('field_payment')).toHaveLength(1);
});

test('an order whose delivery seemed lost is found delivered, with its money', async () => {
  const order = company.tables.salesOrders.find(
    (row) => row.source === 'expeditor' && row.status === 'confirmed' && row.customer_id !== uuid('customer 0'),
  );
  const customer = company.tables.customers.find((row) => row.id === order?.customer_id);
  // The order's customer is handed to the signed-in agent and has the credit limit lifted, so that
  // neither stands in the way of the delivery.
  Object.assign(customer ?? {}, {
    expeditor_id: company.people.find((one) => one.key === 'agent')?.id,
    credit_limit: null,
  });
  // The delivery goes through on the server and only the answer is lost, so deliver has to find
  // out by itself what became of the order.
  company.faults.next({ kind: 'drop', match: `POST /sales-orders/${order?.id}/deliver` });
  const { customer_id: _, note: __, taken_at: ___, ...money } = payment('delivery');
  const found = await deliver(String(order?.id), money);
  expect(found).toMatchObject({ unpaid: false, order: { status: 'completed' }, payment: { amount: '41.17' } });
  expect(taken()).toBe(1);
});

test('amounts are whole qəpik, and a text that is none is nothing', () => {
  // One comma is read as a decimal point. Two points or an empty text give 0, and 0.004 rounds
  // down to 0.
  expect(['1.115', '12,5', '1.2.3', '', '0,004'].map(paidOf)).toEqual([1.12, 12.5, 0, 0, 0]);
  // Halves round up: 128.45 / 2 = 64.225 becomes 64.23, and 0.01 stays 0.01 rather than 0.
  expect([128.45, 10.01, 0.01].map((debt) => amountFor('half', debt))).toEqual(['64.23', '5.01', '0.01']);
  const row = (status: string) => ({ amount: '100.00', status }) as PaymentRow;
  // A pending 100 isn't in the debt yet, so 500 - 80 = 420. A recorded one is given back first, so
  // 400 + 100 - 80 = 420.
  expect([debtAfterEdit(500, row('pending'), 80), debtAfterEdit(400, row('recorded'), 80)]).toEqual([420, 420]);
});

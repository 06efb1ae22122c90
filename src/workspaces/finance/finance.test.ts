import { waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { colleagueBooks, signInAs, startCompany } from 'demo/testing';
import { fetchLocationMovements, fetchMoneyNodes } from '@/core/company/moneyPlaces';
import { settleScope } from '@/core/scope';
import { pressedIn } from '@/core/sendOnce';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { createBusinessPayment, editBusinessPayment, fetchBusinessPayment } from './businessPayments';
import { createCashOrder } from './cash';
import { cancelPostedExpense, type ExpenseInput, fetchExpense, fetchExpenses, saveExpense } from './expenses';
import { fetchSuppliers } from './parties';
import { cancelCustomerReceipt, editCustomerReceipt, fetchCustomerReceipt, recordCustomerPayment } from './receipts';
import { fetchSupplierInvoices, saveSupplierInvoice } from './supplierInvoices';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = startCompany();
  await signInAs(company, 'owner');
  await settleScope();
});

const loses = (match: string) => company.faults.next({ kind: 'drop', match });
const money = { method: 'cash', cash_location_id: null, reference_no: null, received_by: null, note: null } as const;

const expense: ExpenseInput = {
  doc_date: day(),
  category_id: null,
  supplier_id: null,
  payment_method: 'accountable',
  cash_location_id: null,
  employee_id: null,
  vat_rate: '18',
  net_amount: '33.35',
  invoice_no: null,
  due_date: null,
  memo: null,
  contract_id: null,
  account_id: null,
  tender: null,
  eqaime_serial: null,
  campaign_id: null,
  crm_ad_id: null,
  lines: [],
  action: 'draft',
};

test('a payment whose answer is lost is booked once, also in another currency', async () => {
  const [customer] = company.tables.customers.filter((one) => one.status === 'active');
  const body = { ...money, customer_id: customer.id, contract_id: null, doc_date: day() };
  const count = () => company.tables.payments.length;
  const before = count();
  loses('POST /customer-payments');
  const made = await recordCustomerPayment({ ...body, amount: 41.5 }, customer as never, 41.5);
  expect(company.tables.payments.find(({ id }) => id === made.id)?.amount).toBe('41.50');
  loses('POST /customer-payments');
  const dollars = { ...body, currency_code: 'USD', amount_fc: 100, fx_rate: 1.72 };
  expect((await recordCustomerPayment(dollars, customer as never, 172)).doc_no).toBeTruthy();
  expect(count()).toBe(before + 2);

  loses(`POST /customer-payments/${made.id}/edit`);
  const change = { ...money, reason: 'səhv', amount: '40.00', doc_date: null };
  const next = await editCustomerReceipt(made.id, change);
  expect((await fetchCustomerReceipt(made.id)).replaced_by_id).toBe(next);
  loses(`POST /customer-payments/${next}/cancel`);
  await cancelCustomerReceipt(next, 'səhv');
  expect((await fetchCustomerReceipt(next)).status).toBe('cancelled');
});

test.each([
  ['a colleague has taken by transfer', { amount: 20 }, { method: 'transfer' }, '20,00'],
  [
    'in dollars, whose rate has changed meanwhile',
    { currency_code: 'USD', amount_fc: 100 },
    { fx_rate: 1.75 },
    '175,00',
  ],
])('the user is asked about a payment that %s', async (_, sum, booked, told) => {
  const [customer] = company.tables.customers.filter((one) => one.status === 'active');
  colleagueBooks(company, booked);
  const body = { ...money, ...sum, fx_rate: null, customer_id: customer.id, contract_id: null, doc_date: day() };
  const sent = recordCustomerPayment(body as never, customer as never, 'amount' in sum ? 20 : 170);
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toContain(told));
  pressAlert('Xeyr');
  await expect(sent).rejects.toThrow();
});

test('a payment of a business is found by the receipt of its first branch, and is corrected once', async () => {
  const { customers, businessPayments } = company.tables;
  const [branch] = customers.filter((one) => one.parent_customer_id);
  const splits = [{ branch_customer_id: branch.id as string, amount: '12.30' }];
  const fields = { ...money, amount: '12.30', splits };
  const before = businessPayments.length;
  loses('POST /business-payments');
  const business = branch.parent_customer_id as string;
  const { id } = await createBusinessPayment(
    { ...fields, business_customer_id: business, doc_date: day() },
    branch.name,
  );
  expect(businessPayments).toHaveLength(before + 1);
  loses(`POST /business-payments/${id}/edit`);
  await editBusinessPayment(id, { ...fields, reason: 'səhv', doc_date: null });
  expect((await fetchBusinessPayment(id)).edit_count).toBe(1);
});

test('the user tells his cash order from one that a colleague has written meanwhile', async () => {
  const node = (await fetchMoneyNodes()).find((one) => one.kind === 'safe' && one.active)!;
  const moves = async () => (await fetchLocationMovements(node.id, day(), day())).length;
  const before = await moves();
  const order = {
    direction: 'in',
    reason: 'owner_topup',
    amount: 77.7,
    reason_note: null,
    expense_category_id: null,
    location_id: company.tables.locations[0].id,
    entry_date: day(),
    node: node.id,
  } as const;
  const press = async (answer: string) => {
    const sent = createCashOrder(order);
    await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Bu sizinkidir?'));
    pressAlert(answer);
    await sent.finally(() => {
      phone.alerts = [];
    });
  };
  loses('POST /cash/adjustments');
  await press('Bəli');
  expect(await moves()).toBe(before + 1);

  company.faults.next({ kind: 'dead', match: 'POST /cash/adjustments' });
  const { fetch } = company;
  company.fetch = (request) => {
    if (request.method === 'POST') {
      company.fetch = fetch;
      company.books.money.move({ from: null, to: node.id, amount: 77.7, kind: 'adjustment', title: 'Xırda pul' });
    }
    return fetch(request);
  };
  await expect(press('Xeyr')).rejects.toThrow();
  await createCashOrder(order);
  expect(await moves()).toBe(before + 3);
});

test('the draft of an expense whose answer is lost is the one that is posted next', async () => {
  const { total } = await fetchExpenses();
  const form = {};
  const press = (body: ExpenseInput) => pressedIn(form, () => saveExpense(null, body));
  loses('POST /finance/expenses');
  company.faults.next({ kind: 'delay', ms: 0, match: 'GET /finance/expenses' }); // the look before is answered, those after not
  company.faults.next({ kind: 'status', match: 'GET /finance/expenses', times: 9 });
  await expect(press(expense)).rejects.toThrow();
  company.faults.clear();
  const [who] = company.tables.employees;
  const posted = await press({ ...expense, employee_id: who.id as string, memo: 'taksi', action: 'post' });
  expect(await fetchExpense(posted.id)).toMatchObject({ status: 'posted', memo: 'taksi' });
  expect((await fetchExpenses()).total).toBe(total! + 1);

  loses(`POST /finance/expenses/${posted.id}/cancel`);
  const draft = await cancelPostedExpense(posted.id, 'səhv', true);
  expect(await fetchExpense(draft)).toMatchObject({ status: 'draft', memo: 'taksi' });
});

test('an expense dated back is found behind the newer ones, in a list by date', async () => {
  const { expenses } = company.tables;
  const { total } = await fetchExpenses();
  const { fetch } = company;
  company.fetch = (request) => {
    expenses.sort((a, b) => b.doc_date.localeCompare(a.doc_date));
    return fetch(request);
  };
  loses('POST /finance/expenses');
  const { id } = await saveExpense(null, { ...expense, doc_date: day(-35) });
  expect(expenses.findIndex((one) => one.id === id)).toBeGreaterThan(30);
  expect((await fetchExpenses()).total).toBe(total! + 1);
});

test('a supplier invoice whose answer is lost is there once', async () => {
  const [supplier] = await fetchSuppliers();
  const { total } = await fetchSupplierInvoices();
  const line = { qty: '3', unit_price: '33.333', vat_rate: '18', description: 'Təmir', product_id: null };
  const none = { po_line_id: null, account_id: null, campaign_id: null, crm_ad_id: null, cost_center_id: null };
  loses('POST /finance/supplier-invoices');
  const made = await saveSupplierInvoice(null, {
    supplier_id: supplier.id,
    contract_id: null,
    po_id: null,
    category_id: null,
    account_id: null,
    invoice_no: null,
    invoice_date: day(),
    eqaime_serial: null,
    due_date: null,
    memo: null,
    lines: [{ ...line, ...none }],
    action: 'draft',
  });
  expect(made.status).toBe('draft');
  expect((await fetchSupplierInvoices()).total).toBe(total! + 1);
});

import { waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { post } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { addFaRepair } from './assets/acts';
import { fetchFaAssets } from './assets/assets';
import { disposeFaAsset } from './assets/disposals';
import { faFromStock, fetchFaStockItems } from './assets/intake';
import { createSettlement, fetchInternalCredits, fetchPartnerOpen, payInternalCredit } from './credit/calls';
import { allocatePayment, saveOpeningAdvance } from './customers/accounts';
import { closeCourierDay } from './delivery/cash';
import { postReturnBatch, returnSoldGoods } from './field/returns';
import { createBusinessPayment } from './finance/businessPayments';
import { recordCustomerPayment } from './finance/receipts';
import { addInput, createLoan, createRetro } from './payroll/inputs';
import { createAdvance, fetchSalarySummary, paySalary } from './payroll/payments';
import { giveBack } from './pos/return/giveBack';
import { everything, returnInput } from './pos/return/rules';
import type { Sale } from './pos/till';
import { addExtraCosts } from './purchasing/extraCosts';
import { payPurchaseOrder } from './purchasing/orders';
import { applySupplierAdvance } from './purchasing/payables';
import { createSupplierPayment } from './purchasing/payments';
import { createQuickBuy } from './purchasing/quickBuy';
import { receivePO } from './purchasing/receipt';
import { refundPurchaseReturn } from './purchasing/returns';
import { billContract } from './subs/billing';
import { fetchContract } from './subs/contracts';
import { addDepositEntry } from './tax/vat';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = startCompany();
  await signInAs(company, 'owner');
});
const one = (table: keyof Company['tables'], fits: (row: Row) => unknown) =>
  (company.tables[table] as Row[]).find(fits) as Row;

/** The next write is a colleague's first. `refused`: the company would book both, but for this conflict. */
function colleagueIsQuicker({ refused = false } = {}) {
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.method !== 'POST') return fetch(request);
    company.fetch = fetch;
    expect((await fetch(request.clone())).ok).toBe(true);
    if (refused) company.faults.next({ kind: 'status', status: 409, match: 'POST ' });
    return fetch(request);
  };
}

const soldTo = () => one('sales', (sale) => sale.customer_id && sale.status === 'completed');
const allOf = ({ lines }: Row) =>
  lines.map((line: Row) => ({ sale_line_id: line.id, qty: String(line.qty), condition: 'sellable' }));

test.each<[name: string, write: () => Promise<unknown>]>([
  [
    'a receipt',
    () => {
      const { id, lines } = one('purchaseOrders', (order) => order.status === 'confirmed');
      return receivePO(id, {
        ...{ receipt_date: day(), split_method: 'amount', costs: [], invoice_no: null, fx_rate: null },
        lines: lines.map((line: Row) => ({ line_id: line.id, receive_now: Number(line.remaining_qty) })),
      });
    },
  ],
  [
    "a supplier's refund",
    () => {
      const back = one('purchaseReturns', (row) => Number(row.credit_outstanding) > 0);
      return refundPurchaseReturn(back.id, Number(back.credit_outstanding), 'cash', null);
    },
  ],
  [
    'an advance to a supplier that pays a debt',
    () => {
      const advance = one('supplierPayments', (row) => Number(row.available_balance) > 0);
      const debt = one('payables', (row) => row.supplier_id === advance.supplier_id);
      Object.assign(debt, { amount: advance.available_balance, paid_amount: '0.00' });
      return applySupplierAdvance(advance.id, debt.id, Number(debt.amount));
    },
  ],
  [
    "a customer's payment that is put on a debt",
    () => {
      const payment = one('payments', (row) => Number(row.available_balance) > 0);
      const debt = one('receivables', () => true);
      const amount = Number(payment.available_balance);
      Object.assign(debt, { customer_id: payment.customer_id, amount: payment.available_balance, paid_amount: '0.00' });
      const allocations = [{ receivable_id: debt.id, amount }];
      return allocatePayment({ customer: payment.customer_id, payment: payment.id, allocations });
    },
  ],
  [
    'a return of one sale',
    () => {
      const sale = soldTo();
      return returnSoldGoods({ customer: sale.customer_id, sale: sale.id, lines: allOf(sale), reason: null });
    },
  ],
  [
    'a return by product',
    () => {
      const sale = soldTo();
      return postReturnBatch({
        ...{ customer_id: sale.customer_id, refund_method: 'cash', reason: null, doc_date: day() },
        ...{ gift_decision: 'keep', gift_note: null },
        groups: [{ sale_id: sale.id, refund_method: 'cash', debt_first: false, lines: allOf(sale) }],
      });
    },
  ],
  [
    'an asset out of stock',
    async () => {
      const item = (await fetchFaStockItems('')).find(({ on_hand }) => Number.isInteger(Number(on_hand)));
      const { product_id, location_id, on_hand, name } = item as NonNullable<typeof item>;
      const category_id = company.tables.assetCategories[1].id;
      const what = { product_id, location_id, category_id, qty: Number(on_hand), one_card_per_unit: false };
      return faFromStock({ ...what, date: day(), name: 'Rəf', note: null }, name);
    },
  ],
  [
    'a payment of a debt',
    () => {
      const debt = one('payables', (row) => !row.held && !row.cancelled && Number(row.paid_amount) === 0);
      debt.amount = '50.00';
      const what = { supplier_id: debt.supplier_id, payable_id: debt.id, is_advance: false };
      return createSupplierPayment({
        ...what,
        amount: 50,
        method: 'bank',
        account: 'bank',
        note: null,
        doc_date: day(),
      });
    },
  ],
  [
    "a payment of a purchase's debt",
    () => {
      const isOpen = (row: Row) => !row.held && !row.cancelled && Number(row.paid_amount) === 0;
      const debtOf = ({ id }: Row) => company.tables.payables.find((row) => row.ref_id === id && isOpen(row));
      const order = one('purchaseOrders', (row) => row.status === 'received' && debtOf(row));
      const debt = Object.assign(debtOf(order) as Row, { amount: '50.00' });
      const how = { method: 'bank', account: 'bank', cash_location_id: null, reference: null, payment_date: null };
      return payPurchaseOrder(order.id, { payee_id: debt.supplier_id, payable_id: debt.id, amount: 50, ...how });
    },
  ],
  [
    'a salary',
    async () => {
      const period = day().slice(0, 7);
      const staff = await fetchSalarySummary(period);
      const { employee_id, balance } = staff.find((row) => row.status === 'not_paid') as (typeof staff)[number];
      const to = { employee_id, period, amount: Number(balance) };
      return paySalary({ ...to, account: 'cash', note: null, doc_date: day() });
    },
  ],
  [
    'a return at the till',
    () => {
      const sale = soldTo() as Row & Sale;
      const entries = everything(sale, {}, {});
      const form = { entries, method: 'cash', reason: '', day: '', gift: 'ask', giftNote: '' } as const;
      return giveBack(sale.id, returnInput(sale, form, null));
    },
  ],
  [
    'the last payment of an instalment plan',
    async () => {
      const [credit] = (await fetchInternalCredits('active', '')).rows;
      const location_id = company.tables.locations[1].id;
      return payInternalCredit({ credit: credit.id, amount: '', location_id, note: null, close: true });
    },
  ],
  [
    "a credit partner's transfer",
    async () => {
      const { partner_id, partner_name: name } = one('partnerCredits', (row) => !row.settled);
      const [credit] = await fetchPartnerOpen(partner_id);
      const cash_location_id = one('moneyNodes', (node) => node.kind === 'bank').id;
      const what = { sale_credit_ids: [credit.sale_credit_id], received_amount: String(credit.expected) };
      const body = { ...what, partner_id, cash_location_id, paid_on: day(), note: null };
      return createSettlement({ partner: { id: partner_id, name }, body });
    },
  ],
  [
    'the disposal of an asset',
    async () => {
      const [asset] = await fetchFaAssets({ status: 'in_use' });
      const sale = { kind: 'sale', disposal_date: day(), amount_incl_vat: '590', settlement: 'cash' } as const;
      return disposeFaAsset(asset.id, { ...sale, customer_id: null, note: null }, null);
    },
  ],
])('%s is refused when a colleague has just booked the same', async (_, write) => {
  colleagueIsQuicker();
  await expect(write()).rejects.toMatchObject({ status: 409 });
});

test.each<[name: string, write: () => Promise<unknown>]>([
  [
    "a customer's payment",
    () => {
      const customer = one('customers', (row) => row.status === 'active');
      const how = { method: 'cash', cash_location_id: null, reference_no: null, received_by: null } as const;
      const body = { ...how, customer_id: customer.id, contract_id: null, note: null, doc_date: day() };
      return recordCustomerPayment({ ...body, amount: 41.5 }, { name: customer.name }, 41.5);
    },
  ],
  [
    'an advance on a salary',
    () => {
      const { id } = one('employees', (row) => row.active);
      const what = { employee_id: id, amount: 50, advance_date: day(), note: null };
      return createAdvance({ ...what, account: 'cash', location_id: company.tables.locations[1].id });
    },
  ],
  [
    "a courier's cash",
    () => {
      const { id } = one('couriers', () => true);
      return closeCourierDay(id, '5.00', undefined, null);
    },
  ],
  [
    'an advance to a supplier',
    () => {
      const { id } = one('suppliers', () => true);
      const what = { supplier_id: id, payable_id: null, is_advance: true };
      return createSupplierPayment({
        ...what,
        amount: 50,
        method: 'bank',
        account: 'bank',
        note: null,
        doc_date: day(),
      });
    },
  ],
  [
    'a payment of a business',
    () => {
      const branch = one('customers', (row) => row.parent_customer_id);
      const how = {
        method: 'cash',
        cash_location_id: null,
        reference_no: null,
        received_by: null,
        note: null,
      } as const;
      const what = { amount: '12.30', splits: [{ branch_customer_id: branch.id, amount: '12.30' }] };
      const business_customer_id = branch.parent_customer_id;
      return createBusinessPayment({ ...how, ...what, business_customer_id, doc_date: day() }, branch.name);
    },
  ],
  [
    'a quick purchase',
    () => {
      const { id: product_id, preferred_supplier_id: supplier_id } = one(
        'products',
        (row) => row.preferred_supplier_id,
      );
      const lines = [{ product_id, supplier_id, qty: 3, purchase_price: 2, sale_price: null }];
      const how = { pay_now: false, payment_account: null, invoice_no: null, draft: 'a' };
      return createQuickBuy({ ...how, location_id: company.tables.locations[1].id, lines });
    },
  ],
  [
    'an invoice of a contract',
    async () => {
      const all = await Promise.all(company.tables.subsContracts.map(({ id }) => fetchContract(id)));
      return billContract(all.find(({ due_now }) => due_now)?.id as string);
    },
  ],
  [
    'an opening advance',
    () => {
      const { id } = one('customers', (row) => row.status === 'active');
      const input = { customer_ref: id, amount: '33.00', date: day(), note: null, reference: null, external_ref: null };
      return saveOpeningAdvance(null, { input, andPost: true });
    },
  ],
  [
    'a loan to an employee',
    () => {
      const { id } = one('employees', (row) => row.active);
      return createLoan({ employee_id: id, principal: '300.00', installment: '50.00', start: day().slice(0, 7) });
    },
  ],
  [
    'an amount of a payroll',
    () => {
      const { id } = one('employees', (row) => row.active);
      return addInput(day().slice(0, 7), { employee_id: id, component: 'EXTRA', amount: '45.00', label: 'Bonus' });
    },
  ],
  [
    'an entry of the VAT deposit',
    () => addDepositEntry({ period: day().slice(0, 7), kind: 'received', amount: '77.00', note: null }),
  ],
  [
    'a repair of an asset',
    async () => {
      const [asset] = await fetchFaAssets({ status: 'in_use' });
      return addFaRepair(asset.id, { repair_date: day(), amount: '35.00', description: null });
    },
  ],
  [
    'a correction of an earlier salary',
    () => {
      const { id } = one('employees', (row) => row.active);
      const what = { component: 'BASE', difference: '25.00', reason: 'Overtime' };
      return createRetro({ ...what, employee_id: id, month: one('retroAdjustments', () => true).original });
    },
  ],
])("a conflict over %s stands beside a colleague's equal one", async (_, write) => {
  colleagueIsQuicker({ refused: true });
  await expect(write()).rejects.toMatchObject({ status: 409 });
});

test("a purchase's costs that never arrived are not taken for a colleague's equal ones", async () => {
  const order = one('purchaseOrders', ({ lines }) => lines.some((line: Row) => Number(line.received_qty) > 0));
  const cost = { kind: 'delivery', label: null, amount: 40, vat_amount: 0 } as const;
  const costs = [{ ...cost, currency_code: null, payee_id: null, eqaime_no: null }];
  const body = { split_method: 'amount', cost_date: day(), costs } as const;
  const path = `/purchase-orders/${order.id}/extra-costs`;
  const before = order.events.length;
  company.faults.next({ kind: 'dead', match: `POST ${path}` });
  await expect(addExtraCosts(order.id, { ...body, costs })).rejects.toThrow();
  await post(path, body); // the colleague's
  const again = addExtraCosts(order.id, { ...body, costs });
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  pressAlert('Xeyr');
  await again;
  expect(order.events).toHaveLength(before + 2);
});

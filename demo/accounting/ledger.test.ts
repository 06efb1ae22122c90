import { day, dec, type Row, round2, sum } from '../kit';
import { startCompany } from '../testing';

const company = startCompany();
const { tables, people, sessions } = company;
async function ask(call: string, sent?: object, as = 'owner'): Promise<any> {
  const [method, path] = call.split(' ');
  const { access_token } = sessions.open(people.find((one) => one.key === as)!);
  const headers = { Authorization: `Bearer ${access_token}`, 'Content-Type': 'application/json' };
  const request = new Request(`http://company.test/api${path}`, { method, headers, body: JSON.stringify(sent) });
  const answer = await company.fetch(request);
  const { detail, ...body } = await answer.json();
  expect([call, detail]).toEqual([call, undefined]);
  return body;
}

/** What customers and suppliers owe by the ledger, less what their own books say; and the result until yesterday. */
async function look() {
  const { rows, totals } = await ask(`GET /accounting/reports/turnover-balance?date_from=${day(-30)}&date_to=${day()}`);
  const { check_difference } = await ask('GET /accounting/reports/balance-sheet');
  expect([totals.debit, totals.closing_debit, check_difference]).toEqual([
    totals.credit,
    totals.closing_credit,
    '0.00',
  ]);
  const of = (code: string) => {
    const row = (rows as Row[]).find((one) => one.code === code);
    return row ? row.closing_debit - row.closing_credit : 0;
  };
  const owed = (parties: Row[]) =>
    sum(parties, (one) => one.debt_amount ?? 0) - sum(parties, (one) => one.advance_amount ?? 0);
  const before = await ask(`GET /accounting/reports/income-statement?date_from=${day(-90)}&date_to=${day(-1)}`);
  return {
    customers: round2(of('1030') - owed(tables.customers)),
    suppliers: round2(of('2010') + owed(tables.suppliers)),
    before: before.net_income,
  };
}

const product = tables.products.find((one) => one.unit === 'pcs' && !one.promo_price)!;
const [supplier] = tables.suppliers;
const buyer = tables.customers.find(
  (one) => one.status === 'active' && Number(one.overdue_amount) === 0 && Number(one.available_credit ?? 1000) > 100,
)!;
const seller = people.find(({ id }) => tables.shifts.some((one) => one.status === 'open' && one.cashier_id === id))!;
const location_id = tables.locations[1].id;

const DOCUMENTS: [string, () => Promise<unknown>][] = [
  [
    'goods sold on credit, some of which come back',
    async () => {
      const total = Number(product.sale_price) * 2;
      const line = { product_id: product.id, qty: 2, unit_price: product.sale_price, line_total: total, vat_rate: 18 };
      const money = { subtotal: total, discount_total: 0, grand_total: dec(total), points_to_redeem: 0 };
      const id = crypto.randomUUID();
      const sent = {
        id,
        customer_id: buyer.id,
        location_id,
        ...money,
        lines: [line],
        tenders: [{ type: 'credit', amount: total }],
      };
      const sale = await ask('POST /sales', sent, seller.key);
      const lines = [{ sale_line_id: sale.lines[0].id, qty: '1' }];
      await ask(`POST /customer-card/${buyer.id}/sales/${id}/return`, { lines });
      expect(Number(tables.receivables.find((one) => one.doc_no === sale.doc_no)?.paid_amount)).toBeCloseTo(total / 2);
    },
  ],
  [
    'goods that come at another cost',
    async () => {
      const bought = { product_id: product.id, qty: 10, unit_cost: Number(product.cost_price) * 2 };
      const order = await ask('POST /purchase-orders', { supplier_id: supplier.id, location_id, lines: [bought] });
      const lines = [{ line_id: order.lines[0].id, receive_now: 10 }];
      const costs = [{ kind: 'transport', amount: 12, vat_amount: 0 }];
      await ask(`POST /purchase-orders/${order.id}/receive`, { split_method: 'value', lines, costs });
    },
  ],
  [
    'a payment to a supplier, corrected and cancelled',
    async () => {
      const debt = tables.payables.find((one) => one.supplier_id === supplier.id && one.amount - one.paid_amount > 60)!;
      const way = { method: 'transfer', account: 'transfer', reason: 'Səhv' };
      const sent = { ...way, supplier_id: supplier.id, payable_id: debt.id, amount: 50 };
      const { id } = await ask('POST /supplier-payments', sent);
      await ask(`POST /supplier-payments/${id}/edit`, { ...way, amount: 40 });
      const next = tables.supplierPayments.find((one) => one.id === id)?.replaced_by_id;
      await ask(`POST /supplier-payments/${next}/cancel`, way);
    },
  ],
  [
    'an expense and a service that are paid later',
    async () => {
      const [{ id: category_id }] = tables.expenseCategories.filter((one) => one.active);
      const owed = { supplier_id: supplier.id, category_id, action: 'post' };
      const cost = { ...owed, payment_method: 'ap', doc_date: day(), net_amount: '100.00', vat_rate: '18', lines: [] };
      await ask('POST /finance/expenses', cost);
      const lines = [{ description: 'Təmir', qty: '1', unit_price: '80', vat_rate: '18', po_line_id: null }];
      await ask('POST /finance/supplier-invoices', { ...owed, invoice_date: day(), invoice_no: 'F-1', lines });
    },
  ],
  [
    'a debt in dollars that is paid at another rate',
    async () => {
      const { customer_id } = tables.receivables.find((one) => one.fx_rate && one.amount > one.paid_amount)!;
      const paid = { currency_code: 'USD', amount_fc: 20, fx_rate: 1.75, method: 'transfer' };
      await ask('POST /customer-payments', { customer_id, ...paid });
    },
  ],
];
test.each(DOCUMENTS)('the ledger and the books of debts stay one after %s', async (_, write) => {
  const before = await look();
  await write();
  expect(await look()).toEqual(before);
});

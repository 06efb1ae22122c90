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
  const { detail, ...body } = answer.status === 204 ? {} : await answer.json();
  expect([call, detail]).toEqual([call, undefined]);
  return body;
}

/** Debts, advances, money and goods by the ledger, less what their own books say; and the result until yesterday. */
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
  const owed = (parties: Row[], what: string) => sum(parties, (one) => one[what] ?? 0);
  const money = ['1010', '1010.1', '1010.2', '1020', '1020.1', '1090.1'];
  const { total } = await ask('GET /cash/balances');
  const { total_inventory_value } = await ask('GET /inventory/summary');
  const before = await ask(`GET /accounting/reports/income-statement?date_from=${day(-90)}&date_to=${day(-1)}`);
  const apart = (there: number, owned: number) => round2(there - owned) || 0; // never -0
  return {
    debts: [
      apart(of('1030'), owed(tables.customers, 'debt_amount')),
      apart(-of('2010'), owed(tables.suppliers, 'debt_amount')),
    ],
    advances: [
      apart(-of('2050'), owed(tables.customers, 'advance_amount')),
      apart(of('1097'), owed(tables.suppliers, 'advance_amount')),
    ],
    money: apart(sum(money, of), total),
    goods: Math.round(apart(of('205'), total_inventory_value)), // a piece's cost is rounded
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
      const later = [{ kind: 'customs', amount: 30, vat_amount: 5.4, payee_id: tables.suppliers[1].id }];
      await ask(`POST /purchase-orders/${order.id}/extra-costs`, { split_method: 'value', costs: later });
    },
  ],
  [
    'balances from before the company used the system',
    async () => {
      const [{ id: cash_location_id }] = tables.moneyNodes;
      const rows = [{ cash_location_id, amount: '512.40' }];
      const { money } = await ask('PUT /finance/opening-balances/money', { entry_date: day(-1), note: null, rows });
      expect(money[0].opening).toBe('512.40');
      await ask('POST /receivables', { customer_id: buyer.id, amount: 75 });
      const sent = { customer_ref: buyer.id, amount: 60, date: day(-1), note: null, reference: null };
      const { saved } = await ask('POST /customers/opening-advances?post=true', sent);
      await ask(`POST /customers/opening-advances/${saved[0].id}/reverse`, { reason: 'Səhv' });
      const { journals } = await ask(`GET /customers/opening-advances/${saved[0].id}`);
      for (const { doc_no } of journals) {
        expect((await ask(`GET /accounting/journal?q=${doc_no}`)).items).toMatchObject([
          { entry_date: expect.any(String) },
        ]);
      }
      expect(journals).toHaveLength(2);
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
  [
    'a payment at another rate that is cancelled',
    async () => {
      const debt = tables.receivables.find((one) => one.fx_rate && one.amount > one.paid_amount)!;
      const { customer_id, amount } = debt;
      const paid = { currency_code: 'USD', amount_fc: 20, fx_rate: 1.81, method: 'transfer' };
      const { id } = await ask('POST /customer-payments', { customer_id, ...paid });
      expect(debt.amount).not.toBe(amount);
      await ask(`POST /customer-payments/${id}/cancel`, { reason: 'Səhv' });
      expect(debt.amount).toBe(amount);
    },
  ],
  [
    'a service whose debt is cancelled before its invoice',
    async () => {
      const { id: category_id } = tables.expenseCategories.find((one) => one.active)!;
      const lines = [{ description: 'Təmir', qty: '1', unit_price: '60', vat_rate: '18', po_line_id: null }];
      const sent = { supplier_id: supplier.id, category_id, invoice_date: day(), invoice_no: 'F-2', lines };
      const { id, payable_id } = await ask('POST /finance/supplier-invoices', { ...sent, action: 'post' });
      await ask(`PUT /payables/${payable_id}/status`, { status: 'cancelled' });
      expect((await ask(`GET /finance/supplier-invoices/${id}`)).paid).toBe('0.00');
      await ask(`POST /finance/supplier-invoices/${id}/reverse`, { reason: 'Səhv yazılıb' });
    },
  ],
];
test.each(DOCUMENTS)('the ledger and the books of debts stay one after %s', async (_, write) => {
  const before = await look();
  expect(before).toMatchObject({ debts: [0, 0], advances: [0, 0], money: 0 });
  await write();
  expect(await look()).toEqual(before);
});

test('a month that is closed step by step takes no payment until it is opened again', async () => {
  const month = new Date(`${day().slice(0, 7)}-01`);
  month.setUTCDate(0);
  const doc_date = month.toISOString().slice(0, 10);
  const path = `${month.getUTCFullYear()}/${month.getUTCMonth() + 1}`;
  const stateOf = async () => {
    const { status, locks } = await ask(`GET /finance/closing/${path}`);
    return [status, locks[0].fiscal_status];
  };
  tables.journal = tables.journal.filter((one) => one.status === 'posted');
  const steps = ['run', 'run', 'run', 'confirm', 'run', 'run'];
  for (const [i, action] of steps.entries()) await ask(`POST /finance/closing/${path}/steps/${i + 1}/${action}`, {});
  expect(await stateOf()).toEqual(['closed', 'closed']);
  const pay = () => ask('POST /customer-payments', { customer_id: buyer.id, amount: 5, doc_date });
  await expect(pay()).rejects.toThrow('period_closed');
  await ask(`POST /accounting/fiscal-periods/${path}/reopen`);
  expect(await stateOf()).toEqual(['open', 'open']);
  await pay();

  const left = async () => {
    const { steps } = await ask(`GET /finance/closing/${path}`);
    return (steps as Row[]).filter((one) => one.status !== 'done').map(({ code, live }) => [code, live.metrics]);
  };
  expect(await left()).toEqual([['period_lock', {}]]);
  const accountOf = (code: string) => tables.accounts.find((one) => one.code === code)!.id;
  const line = { description: null, dims: [buyer.id], cost_center_id: null, project_id: null, campaign_id: null };
  const lines = [
    { ...line, account_id: accountOf('1030'), debit: 7, credit: 0 },
    { ...line, account_id: accountOf('611.1'), debit: 0, credit: 7, dims: [] },
  ];
  const entry = { entry_date: doc_date, memo: 'Düzəliş', reason: 'Audit', action: 'post', lines };
  expect((await ask('POST /accounting/journal', entry, 'accountant')).status).toBe('posted');
  expect(await left()).toMatchObject([
    ['subledgers', { ar: { difference: '-7.00' }, ap: { difference: '0.00' } }],
    ['pnl_close', {}],
    ['period_lock', {}],
  ]);
});

import type { Company } from '../company';
import { createCompany } from '../createCompany';
import { day, dec, type Row, round2, sum } from '../kit';

let company: Company;
beforeAll(() => {
  company = createCompany({ products: 120 });
});
async function ask(path: string, as = 'owner') {
  const person = company.people.find((one) => one.key === as)!;
  const Authorization = `Bearer ${company.sessions.open(person).access_token}`;
  const answer = await company.fetch(new Request(`http://company.test/api${path}`, { headers: { Authorization } }));
  return answer.json();
}
const total = (rows: readonly Row[], field: string) => round2(sum(rows, (row) => row[field]));

test.each([
  ['today', 0],
  ['of the last weeks', -40],
  ['of a year', -365],
])('no two reports contradict each other, the ledger or the list of sales %s', async (_, from) => {
  const days = `date_from=${day(from)}&date_to=${day()}`;
  const [pnl, statement, manager, month, margin, till, sales, gifts] = await Promise.all([
    ask(`/reports/daily-pnl?${days}`),
    ask(`/accounting/reports/income-statement?${days}`),
    ask(`/dashboard/manager?from=${day(from)}&to=${day()}`),
    ask(`/reports/month-end?${days}`),
    ask(`/reports/product-margin?${days}&compare=none&group_by=category`),
    ask(`/reports/pos-summary?${days}`),
    ask(`/sales/totals?${days}&include_archive=false`),
    ask(`/gifts/product-margin?${days}`),
  ]);
  const { net_revenue, gross_sales, gross_profit, net_profit, cogs } = pnl;
  expect(round2(gross_sales - pnl.vat_total - pnl.returns_total)).toBe(Number(net_revenue));
  expect(statement.net_income).toBe(net_profit);
  expect(manager.actual_sales).toEqual({ net: net_revenue, gross: gross_sales, returns: pnl.returns_total });
  expect(manager.profit).toMatchObject({ profit: net_profit, cogs });
  expect(month.sales).toMatchObject({ net_sales: net_revenue, gross_profit, cogs });
  expect(month.company.net_profit).toBe(net_profit);
  expect(margin.kpi).toMatchObject({ sales: net_revenue, cost: cogs, margin: gross_profit });
  expect(total(margin.groups, 'sales')).toBe(Number(net_revenue));
  expect(total(gifts, 'margin')).toBeCloseTo(Number(gross_profit), 1);
  expect(till.totals).toMatchObject({ turnover: gross_sales, sales_count: pnl.sales_count });
  expect(total(till.by_method, 'amount')).toBe(Number(gross_sales));
  expect(sales).toMatchObject({ total_revenue: gross_sales, sale_count: pnl.sales_count });
});

test('what an opened line of the profit lists comes to the line', async () => {
  const days = `date_from=${day(-90)}&date_to=${day()}`;
  const pnl = await ask(`/reports/daily-pnl?${days}`);
  const lines = { sales: 'gross_sales', returns: 'returns_total', cogs: 'cogs', salaries: 'salary_payments' };
  for (const [metric, field] of Object.entries({ ...lines, cash_in: 'cash_in', cash_out: 'cash_out' }))
    expect([metric, total(await ask(`/reports/daily-pnl/drill?metric=${metric}&${days}`), 'amount')]).toEqual([
      metric,
      Number(pnl[field]),
    ]);
});

test('every report has the same debts, in whatever buckets', async () => {
  const [aging, analytics, branches, byInvoice, customers, month] = await Promise.all([
    ask('/finance/aging?kind=ar'),
    ask('/analytics/ar-aging'),
    ask('/reports/branch-aging?level=branch&method=due'),
    ask('/reports/branch-aging?level=branch&method=invoice'),
    ask('/reports/customers-summary'),
    ask('/reports/month-end'),
  ]);
  for (const { debt, not_due, d0_30, d31_60, d61_90, d90 } of [branches.totals, byInvoice.totals]) {
    expect(debt).toBe(aging.total);
    expect(round2(sum([not_due, d0_30, d31_60, d61_90, d90], Number))).toBe(Number(debt));
  }
  expect([analytics.grand_total, customers.totals.ar_open_total, month.receivables.closing]).toEqual(
    Array(3).fill(aging.total),
  );
});

test('the payroll taxes of a month are the same in the calendar of taxes and in the return for hired work', async () => {
  const { items } = await ask('/tax/centre');
  const run = company.tables.payrollRuns.find((one) => one.status === 'APPROVED')!;
  const period = `${run.period_year}-${String(run.period_month).padStart(2, '0')}`;
  const [social, income] = ['payroll_social_pay', 'payroll_income_tax_pay'].map((tax) =>
    (items as Row[]).find((row) => row.tax_code === tax && row.period === period),
  );
  const { totals, total_to_pay, deadlines } = await ask(`/tax/payroll?period=${period}`);
  expect([income?.amount, dec(Number(social?.amount) + Number(income?.amount))]).toEqual([
    totals.income_tax,
    total_to_pay,
  ]);
  expect([social?.due, income?.due]).toEqual([deadlines.payroll_social_pay, deadlines.payroll_income_tax_pay]);
});

test('goods on deposit come and go by the steps that the month tells', async () => {
  const { deposit } = await ask(`/reports/month-end?date_from=${day(-60)}&date_to=${day(-10)}`);
  const value = (step: string) => Number(deposit[step].value);
  const [came, gone] = [value('dispatched') + value('transfers_in'), value('sold') + value('returned')];
  expect(round2(value('opening') + came - gone - value('shrinkage'))).toBe(value('closing'));
});

test('costs and salaries are told to those alone who may see them', async () => {
  const days = `date_from=${day(-30)}&date_to=${day()}`;
  const secrets = async (as: string) => {
    const { kpi, rows } = await ask(`/reports/product-margin?${days}&compare=prev&group_by=product`, as);
    const { given_cost } = await ask(`/gifts/report?${days}`, as);
    const { totals } = await ask(`/reports/hr-summary?${days}`, as);
    return [kpi.cost, rows[0].margin, given_cost, totals?.monthly_commitment];
  };
  expect((await secrets('owner')).every((amount) => Number(amount) > 0)).toBe(true);
  expect(await secrets('analyst')).toEqual([null, null, null, null]);
});

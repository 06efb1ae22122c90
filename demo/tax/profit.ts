import { ledgerOf } from '../accounting/ledger';
import type { Company } from '../company';
import { day, dec, type Row, round2, sum } from '../kit';
import { assetsOf } from './assets';
import { filingOf } from './filingBook';
import { lockOf } from './lock';
import { mappingOf } from './mapping';
import { advanceOf } from './money';
import { endOf, mustBePeriod, startOf } from './periods';
import { report, sees } from './report';
import { rateOf } from './settings';

/** The part of limited expenses that is taken off. */
const LIMIT = 0.5;

/** The profit tax of a year or a quarter, from what stands on the accounts. */
export function profitOf(company: Company, period: string) {
  const { tables } = company;
  const year = Number(period.slice(0, 4));
  const [from, to] = [startOf(period), endOf(period)];
  const lines = ledgerOf(company)
    .lines()
    .filter((line) => line.date >= from && line.date <= to);
  const turned = new Map<string, number>();
  for (const line of lines) {
    turned.set(line.account_id, (turned.get(line.account_id) ?? 0) + Number(line.debit) - Number(line.credit));
  }
  const rowsOf = (type: string, sign: 1 | -1) =>
    tables.accounts.flatMap((account) => {
      const amount = round2(sign * (turned.get(account.id) ?? 0));
      if (account.type !== type || amount === 0) return [];
      return [
        { account_id: account.id as string | null, code: account.code as string, name: account.name as string, amount },
      ];
    });
  const income_rows = rowsOf('revenue', -1);
  const income = (own: boolean) =>
    round2(
      sum(
        income_rows.filter((row) => row.code.startsWith('601') === own),
        (row) => row.amount,
      ),
    );

  const part = period.length === 4 ? 1 : 0.25;
  const { depreciation, property, land } = assetsOf(tables, year);
  const taxes = round2((property.annual_tax + land.total) * part);
  const expense_rows = [
    ...rowsOf('expense', 1).map((row) => {
      const status = mappingOf(tables, row.code).effective_profit_tax_status;
      return { ...row, mapped: status !== null, status: status ?? 'non_deductible' };
    }),
    { account_id: null, code: '—', name: 'Əmlak və torpaq vergisi', mapped: true, status: 'deductible', amount: taxes },
  ];
  const taken = (status: string) =>
    sum(
      expense_rows.filter((row) => row.status === status),
      (row) => row.amount,
    );
  const depreciation_groups = depreciation.groups.map(({ group, amount }) => ({
    group,
    amount: round2(amount * part),
  }));
  const tax_depreciation = round2(sum(depreciation_groups, (row) => row.amount));
  const expenses = taken('deductible') + taken('limited') * LIMIT + tax_depreciation;
  const taxable_profit = round2(Math.max(0, income(true) + income(false) - expenses));
  const rate = Number(rateOf(tables, 'profit_tax', to)?.rate ?? 0);
  return {
    income_sales: income(true),
    income_other: income(false),
    income_rows,
    expense_rows,
    tax_depreciation,
    taxable_profit,
    rate,
    profit_tax: round2((taxable_profit * rate) / 100),
    depreciation_groups,
    warnings: { unmapped_accounts: expense_rows.filter((row) => !row.mapped).map((row) => row.code) },
  };
}

export function profitTax(company: Company) {
  const { app, tables } = company;
  app.get('/tax/profit', (c) => {
    sees(c);
    const period = mustBePeriod(c.req.query('period'), 'year', 'quarter');
    const found = profitOf(company, period);
    const year = period.slice(0, 4);
    const quarters = [1, 2, 3, 4].map((n): Row => {
      const quarter = `${year}-Q${n}`;
      const { id, status, due, amount } = filingOf(company, 'profit_tax_advance', quarter);
      const paid_amount = status === 'paid' ? amount : null;
      return {
        id,
        period: quarter,
        status,
        due,
        paid_amount,
        calculated: startOf(quarter) > day() ? 0 : advanceOf(tables, quarter),
      };
    });
    const data = { locked: lockOf(company, 'profit_tax', year).locked, ...found, quarters };
    return report(c, data, `Menfeet vergisi ${period}`, () => [
      ['Hesab', 'Ad', 'Məbləğ'],
      ...[...found.income_rows, ...found.expense_rows].map((row) => [row.code, row.name, dec(row.amount)]),
      ['', 'Vergi tutulan mənfəət', dec(found.taxable_profit)],
      ['', 'Mənfəət vergisi', dec(found.profit_tax)],
    ]);
  });
}

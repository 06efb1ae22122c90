/*
 * Answers one request with a year's balance sheet, income statement, cash movement, equity
 * changes, notes and checks, next to the year before. `reckon` turns ledger lines into sums per
 * account, gathers these by statement line and adds the year's profit tax, which comes from the
 * profit report and not from the ledger. The route runs it for two years and shapes both results
 * into one object, which `report` sends as it is or as a table. Sums are kept as debit less credit
 * until a figure is read out, so the sign is turned there.
 */
import { ledgerOf } from '../accounting/ledger';
import type { Company } from '../company';
import { day, dec, type Row, round2, sum } from '../kit';
import { lockOf } from './lock';
import { mappingOf } from './mapping';
import { mustBePeriod } from './periods';
import { profitOf } from './profit';
import { report, sees } from './report';

/**
 * These names must match the `effective_fs_line` of the accounts, and their order is the order of
 * the rows shown. An account that stands on a line outside the four lists is in no total, and
 * since its line is not null it isn't reported as unmapped either.
 */
const ASSETS = ['cash', 'receivables', 'inventories', 'other_current_assets', 'fixed_assets'];
const EQUITY = ['share_capital', 'retained_earnings'];
const LIABILITIES = ['payables', 'tax_liabilities', 'other_liabilities'];
/**
 * Lines that tell of a span of time: the income statement takes their movement within the year,
 * retained earnings their movement since the books began.
 */
const YEAR = ['revenue', 'cost_of_sales', 'admin_selling_expenses', 'other_income', 'other_expenses', 'finance_costs'];

/** The year's statements, drawn up from the ledger by the line that each account stands on. */
export function financialStatements(company: Company) {
  const { app, tables } = company;
  const ledger = ledgerOf(company);

  /** What the lines of the statements come to at the end of a year, and the year's result. */
  function reckon(year: number) {
    // ISO dates sort as text, so the earlier of the year's end and today comes first. A running
    // year is thus drawn up as of today, a past one as of 31 December.
    const [first, last] = [`${year}-01-01`, [`${year}-12-31`, day()].sort()[0]];
    const lines = ledger.lines().filter((line) => line.date <= last);
    // For each account, debit less credit: `all` from the start of the books up to `last`, `year`
    // from 1 January. A debit of 100 and a credit of 30 give 70; accounts that live on credits
    // come out below 0.
    const turned = new Map<string, { all: number; year: number }>();
    for (const line of lines) {
      const sums = turned.get(line.account_code) ?? { all: 0, year: 0 };
      const amount = Number(line.debit) - Number(line.credit);
      sums.all += amount;
      if (line.date >= first) sums.year += amount;
      turned.set(line.account_code, sums);
    }
    const lineOf = (code: string) => mappingOf(tables, code).effective_fs_line;
    const on = (fs: string, what: 'all' | 'year') =>
      sum(
        [...turned].filter(([code]) => lineOf(code) === fs),
        ([, sums]) => sums[what],
      );
    // Income stands below 0 and costs above, so the minus makes a profit positive: revenue of
    // -1000 and costs of 600 sum to -400, a result of 400.
    const result = (what: 'all' | 'year') => -sum(YEAR, (fs) => on(fs, what));
    const tax = profitOf(company, String(year)).profit_tax;
    const balance: Record<string, number> = {};
    for (const fs of ASSETS) balance[fs] = round2(on(fs, 'all'));
    // Equity and liabilities grow by credits, so their sign is turned to show them as positive
    // amounts.
    for (const fs of [...EQUITY, ...LIABILITIES]) balance[fs] = round2(-on(fs, 'all'));
    // What stands on the income and cost accounts belongs to the owners, so the result since the
    // start is added here. The tax is taken off here and added to the liabilities in the next
    // step; both must use the same amount, or the two sides of the balance drift apart.
    balance.retained_earnings = round2(balance.retained_earnings + result('all') - tax);
    balance.tax_liabilities = round2(balance.tax_liabilities + tax);
    const total = (some: string[]) => round2(sum(some, (fs) => balance[fs]));
    // Costs stay negative here, so profit before tax is a plain sum and gross profit is revenue
    // plus cost of sales.
    const income = Object.fromEntries(YEAR.map((fs) => [fs, round2(-on(fs, 'year'))])) as Record<string, number>;
    const before = round2(sum(YEAR, (fs) => income[fs]));
    // Accounts without a statement line that still hold something. They are in no total, so with a
    // ledger whose debits equal its credits they show up in the balance difference. Rounding first
    // keeps tiny float remainders from naming an account.
    const unmapped = [...turned]
      .filter(([code, sums]) => lineOf(code) === null && round2(sums.all) !== 0)
      .map(([code]) => code);
    return { last, turned, balance, total, income, before, tax, unmapped };
  }
  type Year = ReturnType<typeof reckon>;

  app.get('/tax/financial-statements', (c) => {
    sees(c);
    const year = Number(mustBePeriod(c.req.query('year'), 'year'));
    const [now, then] = [reckon(year), reckon(year - 1)];
    const two = (of: (one: Year) => number) => ({ current: dec(of(now)), prior: dec(of(then)) });
    const lines = (some: string[]) => some.map((line) => ({ line, ...two((one) => one.balance[line]) }));
    const total = (some: string[]) => two((one) => one.total(some));
    const { income, before, tax } = now;
    // Rounded because `balance_ok` compares it with exactly 0, which sums of floats would seldom
    // hit.
    const difference = round2(now.total(ASSETS) - now.total(EQUITY) - now.total(LIABILITIES));
    // Which accounts make up each line, with the same signs as the statements. The result and the
    // tax that `reckon` adds to retained earnings and tax liabilities stand on no account here, so
    // the notes to those two lines can differ from the balance.
    const notes = [...ASSETS, ...EQUITY, ...LIABILITIES, ...YEAR].flatMap((line) => {
      const what = YEAR.includes(line) ? 'year' : 'all';
      const sign = ASSETS.includes(line) ? 1 : -1;
      const of = (one: Year, code: string) => sign * (one.turned.get(code)?.[what] ?? 0);
      // An account stays when either year has an amount, so one emptied this year still explains
      // the prior column. Group accounts are skipped.
      const accounts = tables.accounts
        .filter((account) => !account.is_group && mappingOf(tables, account.code).effective_fs_line === line)
        .map(({ id, code, name }) => ({ code, name, account_id: id, ...two((one) => of(one, code)) }))
        .filter((row) => Number(row.current) !== 0 || Number(row.prior) !== 0);
      // Adds up the rounded amounts of the rows, so the total agrees with what is shown under it.
      const whole = (field: 'current' | 'prior') => dec(sum(accounts, (row) => row[field]));
      return accounts.length > 0 ? [{ line, current: whole('current'), prior: whole('prior'), accounts }] : [];
    });
    // The whole change in cash counts as operating, as the other two flows are fixed at nothing;
    // opening plus operating therefore gives closing.
    const cash = round2(now.balance.cash - then.balance.cash);
    const opening = then.total(EQUITY);
    // Under `equity_changes`, `other` is what profit doesn't explain: an opening of 1000, a
    // closing of 1500 and a net profit of 400 leave 100. Adding 0 turns a negative zero into a
    // plain one.
    const data = {
      locked: lockOf(company, 'annual_fs', String(year)).locked,
      as_of: now.last,
      prior_as_of: then.last,
      balance: {
        assets: lines(ASSETS),
        equity: lines(EQUITY),
        liabilities: lines(LIABILITIES),
        assets_total: total(ASSETS),
        equity_total: total(EQUITY),
        liabilities_total: total(LIABILITIES),
      },
      pl: {
        revenue: dec(income.revenue),
        cost_of_sales: dec(income.cost_of_sales),
        gross_profit: dec(income.revenue + income.cost_of_sales),
        admin_selling_expenses: dec(income.admin_selling_expenses),
        other_income: dec(income.other_income),
        other_expenses: dec(income.other_expenses),
        finance_costs: dec(income.finance_costs),
        profit_before_tax: dec(before),
        income_tax: dec(-tax),
        net_profit: dec(before - tax),
        income_tax_from_report: true,
      },
      cash_flow: {
        opening_cash: dec(then.balance.cash),
        operating: dec(cash),
        investing: '0.00',
        financing: '0.00',
        closing_cash: dec(now.balance.cash),
      },
      equity_changes: {
        opening: dec(opening),
        profit: dec(before - tax),
        other: dec(round2(now.total(EQUITY) - opening - before + tax) + 0),
        closing: dec(now.total(EQUITY)),
      },
      notes,
      checks: {
        balance_ok: difference === 0,
        balance_difference: dec(difference),
        profit_ok: now.unmapped.every((code) => !code.startsWith('7')),
        unmapped_accounts: now.unmapped,
      },
    };
    // The table is built just for a workbook or paper. It holds the balance lines for both years
    // and then the income statement with this year's amounts; cash flow, equity changes, notes and
    // checks are in the JSON answer alone.
    return report(
      c,
      data,
      `Maliyyə hesabatları ${year}`,
      () =>
        [
          ['Sətir', String(year), String(year - 1)],
          ...[...data.balance.assets, ...data.balance.equity, ...data.balance.liabilities].map((row) => [
            row.line,
            row.current,
            row.prior,
          ]),
          ...(Object.entries(data.pl) as [string, unknown][]).map(([name, amount]) => [name, amount]),
        ] as Row[][],
    );
  });
}

import type { Company } from '../company';
import { type Ctx, day, dec, find, need, type Row, round2, sum } from '../kit';
import { financeDashboard } from './dashboard';
import { ledgerOf } from './ledger';
import { openingBalances } from './opening';

/** What the ledger comes to: turnovers, account cards, income statement and balance sheet. */
export function ledgerReports(company: Company) {
  const { app, tables } = company;
  financeDashboard(company);
  openingBalances(company);
  const ledger = ledgerOf(company);
  const period = (c: Ctx) => {
    need(c, 'accounting.view');
    const { date_from: from = day(-30), date_to: to = day() } = c.req.query();
    return { from, to };
  };
  const PATH = '/accounting/reports';

  app.get(`${PATH}/turnover-balance`, (c) => {
    const { from, to } = period(c);
    const lines = ledger.lines();
    const rows = tables.accounts
      .map(({ id, code, name, is_group }) => ({
        account_id: id,
        code,
        name,
        name_ru: null,
        name_en: null,
        level: code.includes('.') ? 1 : 0,
        is_rollup: is_group,
        expandable: false,
        ...ledger.balances(
          lines.filter((line) => line.account_id === id || (is_group && line.account_code.startsWith(`${code}.`))),
          from,
          to,
        ),
      }))
      .filter(
        (row) =>
          (c.req.query('groups') !== 'false' || !row.is_rollup) &&
          JSON.stringify(row).match(/"[1-9]\d*\.\d\d"|"0\.[^0]|"0\.0[^0]/),
      );
    return c.json({ rows, totals: ledger.balances(lines, from, to) });
  });

  app.get(`${PATH}/account-card/:id`, (c) => {
    const { from, to } = period(c);
    const { id, code, name } = find(tables.accounts, c.req.param('id'));
    const all = ledger.lines().filter((line) => line.account_id === id);
    const sums = ledger.balances(all, from, to);
    let balance = Number(sums.opening_debit) - Number(sums.opening_credit);
    const against = new Map<string, Row>();
    const lines = all
      .filter((line) => line.date >= from && line.date <= to)
      .map((line) => {
        balance = round2(balance + Number(line.debit) - Number(line.credit));
        const others = (line.entry.lines as Row[]).filter((one) => one.account_id !== id);
        for (const other of others) {
          const row = against.get(other.account_id) ?? {
            id: other.account_id,
            account_id: other.account_id,
            code: other.account_code,
            name: other.account_name,
            debit: 0,
            credit: 0,
          };
          row.debit += Number(line.debit);
          row.credit += Number(line.credit);
          against.set(other.account_id, row);
        }
        const { entry } = line;
        return {
          line_id: line.id,
          entry_id: entry.id,
          entry_date: entry.entry_date,
          doc_no: entry.ref_doc_no ?? entry.doc_no,
          memo: entry.memo,
          description: line.description,
          debit: line.debit,
          credit: line.credit,
          dims: [],
          corr_accounts: others.map((one) => one.account_code),
          balance: dec(Math.abs(balance)),
          balance_side: balance >= 0 ? 'debit' : 'credit',
        };
      });
    const correspondence = [...against.values()].map((row) => ({
      ...row,
      debit: dec(row.debit),
      credit: dec(row.credit),
    }));
    return c.json({ code, name, ...sums, truncated: false, lines, correspondence });
  });

  /** Accounts of one type with what stands on them; `sign` turns a credit balance into a figure above 0. */
  const section = (lines: readonly Row[], type: string, sign: 1 | -1) => {
    const rows = tables.accounts
      .filter((account) => account.type === type && !account.is_group)
      .map(({ id, code, name }) => {
        const own = lines.filter((line) => line.account_id === id);
        return { account_id: id, code, name, balance: dec(sign * sum(own, (line) => line.debit - line.credit)) };
      })
      .filter((row) => Number(row.balance) !== 0);
    return { rows, total: dec(sum(rows as unknown as Row[], (row) => row.balance)) };
  };
  app.get(`${PATH}/income-statement`, (c) => {
    const { from, to } = period(c);
    const lines = ledger.lines().filter((line) => line.date >= from && line.date <= to);
    const [revenue, expense] = [section(lines, 'revenue', -1), section(lines, 'expense', 1)];
    const net_income = dec(Number(revenue.total) - Number(expense.total));
    return c.json({ date_from: from, date_to: to, net_income, revenue, expense });
  });
  app.get(`${PATH}/balance-sheet`, (c) => {
    need(c, 'accounting.view');
    const { as_of = day() } = c.req.query();
    const lines = ledger.lines().filter((line) => line.date <= as_of);
    const [assets, liabilities, equity] = [
      section(lines, 'asset', 1),
      section(lines, 'liability', -1),
      section(lines, 'equity', -1),
    ];
    const retained = Number(section(lines, 'revenue', -1).total) - Number(section(lines, 'expense', 1).total);
    const other = Number(liabilities.total) + Number(equity.total) + retained;
    return c.json({
      as_of,
      assets,
      liabilities,
      equity,
      retained_earnings: dec(retained),
      check_difference: dec(Number(assets.total) - other),
    });
  });
}

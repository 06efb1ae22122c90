import type { Company } from '../company';
import { type Ctx, day, dec, find, groups, need, type Row, round2, sum } from '../kit';
import { sheet } from '../sheet';
import { financeDashboard } from './dashboard';
import { ledgerOf, SUMS } from './ledger';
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
  const dimOf = (line: Row, slot: number): Row | undefined => (line.dims as Row[]).find((one) => one.slot === slot);
  /** The lines with the analytic values that the query asks for; "none" are those without one. */
  const chosen = (c: Ctx, lines: readonly Row[]) => {
    const asked = [1, 2, 3].map((slot) => [slot, c.req.query(`dim${slot}`)] as const).filter(([, value]) => value);
    return lines.filter((line) => asked.every(([slot, value]) => (dimOf(line, slot)?.value_id ?? 'none') === value));
  };

  const turnovers = (c: Ctx) => {
    const { from, to } = period(c);
    const lines = ledger.lines();
    const rows = tables.accounts
      .map(({ id, code, name, is_group, dimensions }) => ({
        account_id: id,
        code,
        name,
        name_ru: null,
        name_en: null,
        level: code.includes('.') ? 1 : 0,
        is_rollup: is_group,
        expandable: !is_group && dimensions.length > 0,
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
    const leaves = rows.filter((row) => !row.is_rollup);
    return { rows, totals: Object.fromEntries(SUMS.map((name) => [name, dec(sum(leaves, (row) => row[name]))])) };
  };
  app.get(`${PATH}/turnover-balance`, (c) => c.json(turnovers(c)));
  app.get(`${PATH}/turnover-balance.xlsx`, (c) =>
    sheet(c, [
      ['Kod', 'Hesab', 'İlkin debet', 'İlkin kredit', 'Debet', 'Kredit', 'Son debet', 'Son kredit'],
      ...turnovers(c).rows.map((row) => [row.code, row.name, ...SUMS.map((name) => row[name])]),
    ]),
  );
  app.get(`${PATH}/turnover-balance/:id/by-dimension`, (c) => {
    const { from, to } = period(c);
    const slot = Number(c.req.query('slot')) || 1;
    const { id, dimensions } = find(tables.accounts, c.req.param('id'));
    const lines = chosen(c, ledger.lines()).filter((line) => line.account_id === id);
    const rows = groups(lines, (line) => dimOf(line, slot)?.value_id ?? '')
      .map(([value, own]) => {
        const { closing_debit, closing_credit } = ledger.balances(own, from, to);
        return { value_id: value || null, label: dimOf(own[0], slot)?.label ?? null, closing_debit, closing_credit };
      })
      .filter((row) => row.closing_debit !== row.closing_credit); // both are 0 where nothing is left
    return c.json({
      dimension_name: dimensions[slot - 1]?.dimension_name ?? null,
      next_slot: dimensions.length > slot ? slot + 1 : null,
      rows,
    });
  });

  const accountCard = (c: Ctx) => {
    const { from, to } = period(c);
    const { id, code, name } = find(tables.accounts, c.req.param('id'));
    const all = chosen(c, ledger.lines()).filter((line) => line.account_id === id);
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
          dims: line.dims,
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
    return { code, name, ...sums, truncated: false, lines, correspondence };
  };
  app.get(`${PATH}/account-card/:id`, (c) => c.json(accountCard(c)));
  app.get(`${PATH}/account-card/:id/export.xlsx`, (c) =>
    sheet(c, [
      ['Tarix', 'Sənəd', 'Məzmun', 'Debet', 'Kredit', 'Qalıq'],
      ...accountCard(c).lines.map((one) => [one.entry_date, one.doc_no, one.memo, one.debit, one.credit, one.balance]),
    ]),
  );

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
      check_difference: dec(round2(Number(assets.total) - other) || 0), // never "-0.00"
    });
  });
}

import { left } from '../books/ledger';
import type { Company } from '../company';
import { body, type Ctx, choose, day, dec, find, need, nextNo, type Row, refuse, round2, sum } from '../kit';
import { sheet } from '../sheet';
import { postings } from './postings';
import { findRate } from './rates';

const READS = ['accounting.view', 'accounting.post', 'ar.read', 'ap.read', 'cash.read'];

/** What debts and money in other currencies are worth on a day, and what the rates have brought or cost. */
export function fx(company: Company) {
  const { app, tables, books } = company;
  const { receivables, payables, customers, suppliers, moneyNodes } = tables;
  const ledger = postings(company);
  tables.fxDifferences = [];
  tables.fxRuns = [];

  const rateOf = (currency: string, on: string) => {
    const row = findRate(tables, currency, on);
    return row ? Number(row.rate) : null;
  };

  /** The open items of a day; those without a rate are left out. */
  function openItems(on: string): Row[] {
    const debts = (item_type: string, rows: Row[], parties: Row[]) =>
      rows
        .filter((debt) => debt.fx_rate && left(debt) > 0 && debt.date <= on)
        .map((debt) => ({
          ...{ item_type, item_id: debt.id, doc_no: debt.doc_no, party_id: debt.customer_id ?? debt.supplier_id },
          ...{ currency_code: debt.currency_code, booked: left(debt), open: left(debt) / debt.fx_rate },
          party_name: parties.find((one) => one.id === (debt.customer_id ?? debt.supplier_id))?.name ?? null,
        }));
    const cash = moneyNodes
      .filter((node) => node.fx_rate && books.money.balance(node.id, on) !== 0)
      .map((node) => {
        const booked = books.money.balance(node.id, on);
        const what = { item_type: 'cash', item_id: node.id, doc_no: null, party_id: null, party_name: node.name };
        return { ...what, currency_code: node.currency_code, booked, open: booked / node.fx_rate };
      });
    return [...debts('receivable', receivables, customers), ...debts('payable', payables, suppliers), ...cash].flatMap(
      ({ booked, open, ...item }) => {
        const rate = rateOf(item.currency_code, on);
        if (rate === null) return [];
        const worth = round2(open * rate);
        const diff = round2((worth - booked) * (item.item_type === 'payable' ? -1 : 1));
        const figures = { open_fc: dec(open), booked_azn: dec(booked), rate: dec(rate, 4), new_azn: dec(worth) };
        return { id: item.item_id, ...item, ...figures, diff_azn: dec(diff) };
      },
    );
  }
  const gains = (rows: readonly Row[]) => ({
    total_gain: dec(sum(rows, (row) => Math.max(0, Number(row.diff_azn)))),
    total_loss: dec(sum(rows, (row) => Math.max(0, -Number(row.diff_azn)))),
  });

  app.get('/fx/open-items', (c) => {
    need(c, ...READS);
    const { on = day() } = c.req.query();
    const items = choose(c, openItems(on), { filters: ['item_type', 'party_id'] });
    return c.json({ items, ...gains(items) });
  });
  app.get('/fx/cash-balances', (c) => {
    need(c, ...READS);
    const { on = day() } = c.req.query();
    return c.json(
      moneyNodes
        .filter((node) => node.fx_rate)
        .map(({ id, name, currency_code, fx_rate }) => {
          const booked = books.money.balance(id, on);
          const rate = rateOf(currency_code, on);
          return {
            ...{ id, name, currency_code, account_code: ledger.accountOf(id).code, open_fc: dec(booked / fx_rate) },
            ...{ booked_azn: dec(booked), rate: rate && dec(rate, 4) },
            azn_at_rate: rate && dec((booked / fx_rate) * rate),
          };
        }),
    );
  });

  app.get('/fx/revaluations', (c) => c.json((need(c, ...READS), tables.fxRuns.map(({ lines: _, ...run }) => run))));
  app.get('/fx/revaluations/:id', (c) => c.json((need(c, ...READS), find(tables.fxRuns, c.req.param('id')))));
  app.post('/fx/revaluations', async (c) => {
    const me = need(c, 'accounting.post');
    const { run_date } = await body(c);
    if (tables.fxRuns.some((run) => run.run_date === run_date)) refuse(409, 'fx_revaluation_exists');
    if (rateOf('USD', run_date) === null) refuse(409, 'fx_rate_missing', 'Bu günün məzənnəsi yoxdur.');
    const lines = openItems(run_date).filter((item) => Number(item.diff_azn) !== 0);
    if (lines.length === 0) refuse(409, 'fx_nothing_to_revalue', 'Fərqi olan açıq qalıq yoxdur.');
    const [year, month] = run_date.split('-').map(Number);
    const reverse_date = new Date(Date.UTC(year, month, 1)).toISOString().slice(0, 10);
    const run: Row = {
      ...{ id: crypto.randomUUID(), doc_no: nextNo(tables.fxRuns, 'MF'), run_date, reverse_date },
      ...{ created_by_name: me.name, ...gains(lines), lines },
    };
    tables.fxRuns.unshift(run);
    for (const [kind, date, way] of [
      ['unrealized', run_date, 1],
      ['unrealized_reversal', reverse_date, -1],
    ] as const) {
      for (const line of lines) {
        tables.fxDifferences.unshift({
          ...{ id: crypto.randomUUID(), kind, date, party_name: line.party_name, debt_doc_no: line.doc_no },
          side: { receivable: 'customer', payable: 'supplier' }[line.item_type as string] ?? 'cash',
          ...{ money_doc_no: null, currency_code: line.currency_code, amount_fc: line.open_fc, doc_rate: null },
          ...{ rate: line.rate, diff_azn: dec(way * Number(line.diff_azn)) },
        });
      }
    }
    return c.json(run, 201);
  });

  function differences(c: Ctx) {
    need(c, ...READS);
    const currency = c.req.query('currency');
    const rows = choose(c, tables.fxDifferences, { filters: ['side'], date: 'date' });
    return rows.filter((row) => !currency || row.currency_code === currency);
  }
  app.get('/fx/differences', (c) => {
    const rows = differences(c);
    const realized = gains(rows.filter((row) => row.kind === 'realized'));
    const other = gains(rows.filter((row) => row.kind !== 'realized'));
    const codes = [...new Set(rows.map((row) => row.currency_code))];
    const of = (code: string) =>
      dec(
        sum(
          rows.filter((row) => row.currency_code === code),
          (row) => row.diff_azn,
        ),
      );
    return c.json({
      ...{ realized_gain: realized.total_gain, realized_loss: realized.total_loss },
      ...{ unrealized_gain: other.total_gain, unrealized_loss: other.total_loss },
      by_currency: Object.fromEntries(codes.map((code) => [code, of(code)])),
      rows,
    });
  });
  app.get('/fx/differences.xlsx', (c) =>
    sheet(c, [
      ['Tarix', 'Kontragent', 'Valyuta', 'Fərq'],
      ...differences(c).map((row) => [row.date, row.party_name, row.currency_code, row.diff_azn]),
    ]),
  );
}

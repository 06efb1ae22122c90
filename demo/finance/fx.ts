import type { Company } from '../company';
import { body, type Ctx, choose, day, dec, find, need, refuse, sum } from '../kit';
import { sheet } from '../sheet';
import { postings } from './postings';
import { gains, revaluations } from './revaluation';

const READS = ['fx.report.view', 'fx.revaluation.post'];

/** What debts and money in other currencies are worth on a day, and what the rates have brought or cost. */
export function fx(company: Company) {
  const { app, tables, books } = company;
  const ledger = postings(company);
  tables.fxDifferences = [];
  tables.fxRuns = [];
  const { rateOf, openItems, post } = revaluations(company);

  app.get('/fx/open-items', (c) => {
    need(c, ...READS);
    const { on = day() } = c.req.query();
    const items = choose(c, openItems(on), { filters: ['item_type', 'party_id'] });
    const run = tables.fxRuns.find((one) => one.run_date === on);
    return c.json({ items, ...gains(items), posted_run_id: run?.id ?? null });
  });
  app.get('/fx/cash-balances', (c) => {
    need(c, ...READS);
    const { on = day() } = c.req.query();
    return c.json(
      tables.moneyNodes
        .filter((node) => node.fx_rate)
        .map(({ id, name, currency_code, fx_rate }) => {
          const booked = books.money.balance(id, on);
          const rate = rateOf(currency_code, on);
          return {
            id,
            name,
            currency_code,
            account_code: ledger.accountOf(id).code,
            open_fc: dec(booked / fx_rate),
            booked_azn: dec(booked),
            rate: rate && dec(rate, 4),
            azn_at_rate: rate && dec((booked / fx_rate) * rate),
          };
        }),
    );
  });

  app.get('/fx/revaluations', (c) => c.json((need(c, ...READS), tables.fxRuns.map(({ lines: _, ...run }) => run))));
  app.get('/fx/revaluations/:id', (c) => c.json((need(c, ...READS), find(tables.fxRuns, c.req.param('id')))));
  app.post('/fx/revaluations', async (c) => {
    const me = need(c, 'fx.revaluation.post');
    const { run_date } = await body(c);
    if (tables.fxRuns.some((run) => run.run_date === run_date)) refuse(409, 'fx_revaluation_exists');
    return c.json(post(run_date, me.name), 201);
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
      realized_gain: realized.total_gain,
      realized_loss: realized.total_loss,
      unrealized_gain: other.total_gain,
      unrealized_loss: other.total_loss,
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

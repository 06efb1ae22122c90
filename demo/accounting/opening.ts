import type { Company } from '../company';
import { postings } from '../finance/postings';
import { body, day, dayOf, dec, need, type Row, refuse, round2, timeOf } from '../kit';
import { mustBeOpen } from './closing';

/** What each money place held when the company began to work with the system. */
export function openingBalances(company: Company) {
  const { app, tables, books } = company;
  const { money } = books;
  const { accountOf } = postings(company);
  const answer = () => {
    const moves = tables.moneyMoves
      .filter((move) => move.kind === 'opened')
      .map(({ id, from, to, amount, title: note, created_at }) => {
        const node = tables.moneyNodes.find((one) => one.id === (to ?? from));
        const entry_date = dayOf(created_at);
        return { id, node_id: node?.id, node_name: node?.name, entry_date, amount: to ? amount : `-${amount}`, note };
      })
      .reverse();
    return {
      money: tables.moneyNodes.map((node) => {
        const { code: account_code, name: account_name } = accountOf(node.id);
        const { id, name, kind, currency_code, active } = node;
        const opening_date = moves.find((move) => move.node_id === id)?.entry_date ?? null;
        const opening = dec(money.opening(id));
        return { id, name, kind, currency_code, active, account_code, account_name, opening, opening_date };
      }),
      money_moves: moves,
    };
  };
  app.get('/finance/opening-balances', (c) => {
    need(c, 'accounting.view', 'accounting.post', 'cash.write');
    return c.json(answer());
  });
  app.put('/finance/opening-balances/money', async (c) => {
    need(c, 'accounting.post');
    const me = need(c, 'cash.write');
    const { entry_date, note, rows } = await body(c);
    if (entry_date > day()) refuse(422, 'opening_date_future');
    mustBeOpen(tables, 'cash_bank', entry_date);
    const changes = (rows as Row[]).map((row) => {
      const node = tables.moneyNodes.find((one) => one.id === row.cash_location_id);
      if (!node) return refuse(404, 'cash_location_not_found');
      const [amount, by] = [Number(row.amount), round2(Number(row.amount) - money.opening(node.id))];
      if (node.kind !== 'bank' && amount < 0) refuse(422, 'negative_cash_opening');
      if (by < 0) money.mustHave(node.id, -by);
      return { id: node.id, by };
    });
    for (const { id, by } of changes) {
      const how = { kind: 'opened', title: note, created_at: timeOf(entry_date), by: me.name };
      money.move({ [by > 0 ? 'to' : 'from']: id, amount: Math.abs(by), ...how });
    }
    return c.json(answer());
  });
}

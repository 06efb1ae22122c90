import type { Company } from '../company';
import { postings } from '../finance/postings';
import { body, day, dec, need, type Row, refuse, round2, uuid } from '../kit';

/** What each money place held when the company began to work with the system. */
export function openingBalances(company: Company) {
  const { app, tables } = company;
  const { accountOf } = postings(company);
  const moves: Row[] = [];
  const answer = () => ({
    money: tables.moneyNodes.map((node) => {
      const { code: account_code, name: account_name } = accountOf(node.id);
      const { id, name, kind, currency_code, active } = node;
      const opening_date = moves.find((move) => move.node_id === id)?.entry_date ?? null;
      const opening = dec(Number(node.opening ?? 0));
      return { id, name, kind, currency_code, active, account_code, account_name, opening, opening_date };
    }),
    money_moves: moves,
  });
  app.get('/finance/opening-balances', (c) => {
    need(c, 'accounting.view', 'accounting.post', 'cash.write');
    return c.json(answer());
  });
  app.put('/finance/opening-balances/money', async (c) => {
    need(c, 'accounting.post');
    need(c, 'cash.write');
    const { entry_date, note, rows } = await body(c);
    if (entry_date > day()) refuse(422, 'opening_date_future');
    const changes = (rows as Row[]).map((row) => ({
      node:
        tables.moneyNodes.find((node) => node.id === row.cash_location_id) ?? refuse(404, 'cash_location_not_found'),
      amount: Number(row.amount),
    }));
    if (changes.some(({ node, amount }) => node.kind !== 'bank' && amount < 0)) refuse(422, 'negative_cash_opening');
    for (const { node, amount } of changes) {
      const by = round2(amount - Number(node.opening ?? 0));
      node.opening = amount;
      const id = uuid(`opening ${moves.length}`);
      if (by) moves.unshift({ id, node_id: node.id, node_name: node.name, entry_date, amount: dec(by), note });
    }
    return c.json(answer());
  });
}

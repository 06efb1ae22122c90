import { accountId } from '../accounting/accounts';
import { newest } from '../books/money';
import type { Company } from '../company';
import { body, type Ctx, dayOf, dec, done, find, need, type Row, refuse, slice, sum } from '../kit';
import { isIban } from './iban';
import { postings } from './postings';

const KINDS = ['drawer', 'safe', 'petty_cash', 'bank', 'owner_drawings', 'other'];
const OF_A_SHOP = ['drawer', 'safe', 'petty_cash'];
const LOOKS = ['cash.read', 'cash.write', 'accounting.view', 'accounting.post', 'pos.use', 'ap.write', 'ar.write'];
const NONE = { account_id: null, iban: null, bank_name: null, swift: null, cash_limit: null };

/** The places where money lies: what they are, what is in them, and what went in and out. */
export function moneyPlaces(company: Company) {
  const { app, tables, books } = company;
  const { moneyNodes, moneyMoves, locations } = tables;
  const { money } = books;
  const ledger = postings(company);
  const show = ({ opening: _, ...node }: Row) => ({ ...NONE, ...node }) as unknown as Row;
  const one = (c: Ctx) => find(moneyNodes, c.req.param('id'));

  app.get('/finance/money-nodes', (c) => {
    need(c);
    return c.json(
      moneyNodes.map((node) => {
        const { code: account_code, name: account_name } = ledger.accountOf(node.id);
        const gl_balance = dec(sum(ledger.sharing(node.id), (place) => money.balance(place)));
        return { ...show(node), account_code, account_name, gl_balance };
      }),
    );
  });
  app.put('/finance/money-nodes/:id/account', async (c) => {
    need(c, 'accounting.post', 'admin.config');
    const node = one(c);
    const { create, account_id } = await body(c);
    if (create) {
      const common = find(tables.accounts, ledger.commonOf(node.id));
      const count = tables.accounts.filter((account) => account.code.startsWith(`${common.code}.`)).length;
      const code = `${common.code}.${count + 1}`;
      node.account_id = accountId(code);
      tables.accounts.splice(tables.accounts.indexOf(common) + 1 + count, 0, {
        ...common,
        id: node.account_id,
        code,
        name: node.name,
      });
    } else node.account_id = account_id && find(tables.accounts, account_id).id;
    const { code: account_code, name: account_name } = ledger.accountOf(node.id);
    return c.json({ ...show(node), account_code, account_name });
  });

  // ---------------------------------------------------------------- the places

  function checked(sent: Row | Record<string, any>, old?: Row) {
    const { kind, shop_location_id, iban, account_id } = { ...old, ...sent };
    const ofShop = OF_A_SHOP.includes(kind);
    if (!KINDS.includes(kind)) refuse(422, 'invalid_kind', 'Bu növ seçilə bilməz.');
    if (ofShop && !locations.some((place) => place.id === shop_location_id)) {
      refuse(422, 'shop_required', 'Mağazanı seçin.');
    }
    if (!ofShop && shop_location_id) refuse(422, 'shop_not_allowed', 'Bu növ üçün mağaza seçilmir.');
    if (iban && !isIban(iban)) refuse(422, 'invalid_iban', 'IBAN yanlışdır.');
    const account = tables.accounts.find((row) => row.id === account_id);
    if (account_id && (!account || account.is_group || account.type !== 'asset')) {
      refuse(422, 'invalid_account', 'Hesab uyğun deyil.');
    }
    return sent;
  }
  app.get('/cash/locations', (c) => {
    need(c);
    const all = c.req.query('include_inactive') === 'true';
    return c.json(moneyNodes.filter((node) => node.active || all).map(show));
  });
  app.post('/cash/locations', async (c) => {
    need(c, 'cash.write');
    const node = { shop_location_id: null, ...checked(await body(c)), id: crypto.randomUUID(), active: true };
    moneyNodes.push(node);
    return c.json(show(node), 201);
  });
  app.patch('/cash/locations/:id', async (c) => {
    need(c, 'cash.write');
    const [node, sent] = [one(c), await body(c)];
    const balance = money.balance(node.id);
    if (sent.active === false && balance !== 0) {
      refuse(409, 'balance_not_zero', 'Qalıq sıfır deyil.', { balance: dec(balance) });
    }
    return c.json(show(Object.assign(node, checked(sent, node), { id: node.id, kind: node.kind })));
  });
  app.delete('/cash/locations/:id', (c) => {
    need(c, 'cash.write');
    const node = one(c);
    const used = moneyMoves.filter((move) => move.from === node.id || move.to === node.id).length;
    if (used > 0) refuse(409, 'in_use', 'Bu yerdə hərəkət olub.', { adjustment_count: used });
    moneyNodes.splice(moneyNodes.indexOf(node), 1);
    return done(c);
  });

  // ---------------------------------------------------------------- what is in them

  app.get('/cash/locations/balances', (c) => {
    need(c, ...LOOKS);
    const on = c.req.query('as_of');
    return c.json(
      moneyNodes
        .map((node) => ({ ...show(node), balance: dec(money.balance(node.id, on)) }) as unknown as Row)
        .filter((node) => node.active || Number(node.balance) !== 0),
    );
  });
  app.get('/cash/balances', (c) => {
    need(c, ...LOOKS, 'payroll.run');
    const accounts = new Map(['cash', 'card', 'm10', 'birbank', 'transfer', 'other'].map((account) => [account, 0]));
    for (const place of money.places()) {
      const account = money.accountOf(place);
      accounts.set(account, (accounts.get(account) ?? 0) + money.balance(place));
    }
    return c.json({
      total: dec(sum([...accounts.values()], (balance) => balance)),
      accounts: [...accounts].map(([account, balance]) => ({ account, balance: dec(balance) })),
    });
  });
  app.get('/cash/locations/:id/movements', (c) => {
    need(c, 'cash.read', 'cash.write');
    const { id } = one(c);
    const { from_date = '', to_date = '9999' } = c.req.query();
    const rows = money.movesOf(id).filter((move) => {
      const date = dayOf(move.created_at);
      return date >= from_date && date <= to_date;
    });
    return c.json(
      slice(c, rows).map((move) => {
        const other = move.from === id ? move.to : move.from;
        return {
          id: move.id,
          flow: move.to === id ? 'in' : 'out',
          created_at: move.created_at,
          amount: move.amount,
          other_location_name: moneyNodes.find((node) => node.id === other)?.name ?? null,
          reason: [ledger.nameOf(move), move.title, move.doc_no].filter(Boolean).join(' · '),
          created_by_name: move.by ?? null,
        };
      }),
    );
  });
  app.get('/cash/movements', (c) => {
    need(c, 'cash.read', 'cash.write');
    const rows = moneyMoves.filter((move) => move.kind !== 'opening').reverse();
    const items = rows.sort(newest).flatMap((move) => {
      const [from, to] = [move.from, move.to].map((place) => place && money.accountOf(place));
      if (from === to) return []; // from one desk to another
      const row = { kind: ledger.kindOf(move), ts: move.created_at, amount: move.amount };
      return [
        ...(to ? [{ ...row, id: move.id, direction: 'in', account: to }] : []),
        ...(from ? [{ ...row, id: from && to ? `${move.id}-out` : move.id, direction: 'out', account: from }] : []),
      ];
    });
    return c.json({ items: slice(c, items, 100) });
  });
}

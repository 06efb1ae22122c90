import type { Company } from '../company';
import {
  body,
  type Ctx,
  day,
  dec,
  done,
  find,
  mustBe,
  need,
  nextNo,
  notFound,
  now,
  type Row,
  refuse,
  sum,
  uuid,
} from '../kit';
import type { Person } from '../people';
import { dayOf } from './activity';

const BECOMES: Record<string, string> = { accept: 'accepted', reject: 'rejected', cancel: 'cancelled' };

/** The money and the goods that agents carry, and what they hand to each other. */
export function kassa({ app, tables, books, people }: Company) {
  const { moneyNodes, locations, products, stock } = tables;
  const { money } = books;
  const person = (key: string) => people.find((one) => one.key === key) as Person;
  const [agent, agent2] = [person('agent'), person('agent2')];

  // ---------------------------------------------------------------- money

  const transfers: Row[] = [];
  tables.cashTransfers = transfers;
  const place = (id: string) => {
    const { name } = find(moneyNodes, id);
    return { id, name };
  };
  const send = (from: string, to: string, amount: number, more: object = {}) => {
    transfers.unshift({
      id: crypto.randomUUID(),
      doc_no: nextNo(transfers, 'PK'),
      status: 'pending',
      created_at: now(),
      from: place(from),
      to: place(to),
      amount: dec(amount),
      note: null,
      ...more,
    });
    return transfers[0];
  };
  const own = money.kassaOf(agent)?.id;
  const other = money.kassaOf(agent2)?.id;
  const safe = moneyNodes.find((node) => node.kind === 'safe')?.id;
  if (own && other && safe) {
    send(other, own, 80, { id: uuid('cash transfer in'), note: 'Xırda pul' });
    send(own, safe, 120, { id: uuid('cash transfer out') });
  }
  const waitingFrom = (id: string) =>
    sum(
      transfers.filter((row) => row.status === 'pending' && row.from.id === id),
      (row) => row.amount,
    );

  app.get('/field/kassa', (c) => {
    const me = need(c);
    const mine = money.kassaOf(me);
    const banks = moneyNodes
      .filter((node) => node.active && node.kind === 'bank')
      .map(({ id, name }) => ({ id, name }));
    if (!mine) return c.json({ kassa: null, pending: [], movements: [], targets: [], banks });
    const { id, name } = mine;
    const today = money.movesOf(id).filter((move) => dayOf(move.created_at) >= day());
    const pending = transfers.filter((row) => row.status === 'pending' && [row.from.id, row.to.id].includes(id));
    const balance = money.balance(id);
    const otherSide = ({ from, to }: Row) => moneyNodes.find((node) => node.id === (from === id ? to : from))?.name;
    const taken = today.filter((move) => move.kind === 'payment' && move.to === id);
    const groupOf = (node: Row) => (node.kind === 'bank' ? 'bank' : node.user_id ? 'expeditor' : 'kassa');
    return c.json({
      kassa: {
        id,
        name,
        balance: dec(balance),
        available: dec(balance - waitingFrom(id)),
        pending_out: dec(waitingFrom(id)),
        collected_today: dec(sum(taken, (move) => move.amount)),
        sent_today: dec(
          sum(
            today.filter((move) => move.kind === 'transfer' && move.from === id),
            (move) => move.amount,
          ),
        ),
      },
      pending,
      movements: [
        ...pending.map((row) => ({
          id: row.id,
          kind: 'transfer',
          status: 'pending',
          at: row.created_at,
          title: row.from.id === id ? row.to.name : row.from.name,
          amount: dec(row.from.id === id ? -row.amount : row.amount),
        })),
        ...today.map((move) => ({
          id: move.id,
          kind: move.kind === 'transfer' ? 'transfer' : 'payment', // in or out
          status: null,
          at: move.created_at,
          title: (move.kind === 'transfer' && otherSide(move)) || (move.title ?? move.doc_no ?? '—'),
          amount: dec(move.from === id ? -move.amount : move.amount),
        })),
      ],
      targets: moneyNodes
        .filter((node) => node.active && node.id !== id && (node.user_id || ['safe', 'bank'].includes(node.kind)))
        .map((node) => ({ id: node.id, name: node.name, group: groupOf(node) })),
      banks,
    });
  });
  app.post('/cash/transfers', async (c) => {
    const mine = money.kassaOf(need(c)) ?? notFound();
    const { to_location_id, amount, note } = await body(c);
    const available = money.balance(mine.id) - waitingFrom(mine.id);
    if (!(Number(amount) > 0)) refuse(422, 'amount_invalid');
    if (Number(amount) > available) refuse(409, 'more_than_available', 'Qalıq çatmır.', { available: dec(available) });
    return c.json(send(mine.id, to_location_id, Number(amount), { note }), 201);
  });
  app.post('/cash/transfers/:id/:action{accept|reject|cancel}', async (c) => {
    const me = need(c);
    const row = find(transfers, c.req.param('id'));
    const action = c.req.param('action');
    mustBe(row, 'pending');
    const side = action === 'cancel' ? row.from.id : row.to.id;
    if (money.kassaOf(me)?.id !== side) refuse(403, 'forbidden', 'Bu köçürmə sizin deyil.');
    row.status = BECOMES[action];
    if (action === 'accept') {
      const { doc_no, from, to, amount } = row;
      money.move({ from: from.id, to: to.id, amount: Number(amount), kind: 'transfer', title: to.name, doc_no });
    }
    return done(c);
  });

  // ---------------------------------------------------------------- goods

  const carOf = ({ id }: { id: string }) => locations.find((one) => one.user_id === id);
  const goodsIn = (car: Row) =>
    stock
      .filter((row) => row.location_id === car.id && row.qty_on_hand > 0)
      .flatMap(({ product_id, qty_on_hand }) => {
        const product = products.find((one) => one.id === product_id);
        if (!product) return [];
        const { name_az: name, barcode: code, unit, sale_price } = product;
        return [{ product_id, name, code, qty: String(qty_on_hand), unit, sale_price: dec(sale_price) }];
      });

  app.get('/field/car-stock', (c) => {
    const car = carOf(need(c));
    return c.json({ location_name: car?.name ?? null, as_of: now(), items: car ? goodsIn(car) : [] });
  });
  const inventory = (c: Ctx) => {
    need(c);
    const { q = '', warehouse_id, product_ids, offset = '0', limit = '50' } = c.req.query();
    const places = locations.filter((one) => one.location_type === 'warehouse' && one.active);
    const asked = product_ids?.split(',');
    const words = q.toLowerCase().split(/\s+/).filter(Boolean);
    const found = products
      .filter((one) => !asked || asked.includes(one.id))
      .filter((one) => words.every((word) => `${one.name_az} ${one.barcode}`.toLowerCase().includes(word)));
    const rows = found.flatMap((one) =>
      places
        .filter(({ id }) => (!warehouse_id || id === warehouse_id) && books.stock.qty(one.id, id) !== 0)
        .map(({ id, name }) => ({
          product_id: one.id,
          name: one.name_az,
          code: one.barcode,
          unit: one.unit,
          storage_location: null,
          warehouse_id: id,
          warehouse_name: name,
          on_hand: String(books.stock.qty(one.id, id)),
          available: String(Math.max(0, books.stock.qty(one.id, id))),
        })),
    );
    const end = Number(offset) + Number(limit);
    return c.json({
      items: rows.slice(Number(offset), end),
      total: rows.length,
      next_offset: end < rows.length ? end : null,
      as_of: now(),
      warehouses: places.map(({ id, name }) => ({ id, name })),
      default_warehouse_id: places[0]?.id ?? null,
    });
  };
  app.get('/customer-card/inventory', inventory);
  app.get('/field/inventory', inventory);

  const moves: Row[] = [];
  tables.fieldStockTransfers = moves;
  const hand = (from: Person, to: Person, lines: { product_id: string; qty: string }[], more: object = {}) => {
    moves.unshift({
      id: crypto.randomUUID(),
      doc_no: nextNo(moves, 'MK'),
      status: 'pending',
      created_at: now(),
      note: null,
      from_user_id: from.id,
      from_user_name: from.name,
      to_user_id: to.id,
      to_user_name: to.name,
      lines: lines.map(({ product_id, qty }) => {
        const { name_az: name, unit } = find(products, product_id);
        return { product_id, name, qty, unit };
      }),
      ...more,
    });
    return moves[0];
  };
  ['rejected', 'cancelled', 'accepted', 'pending'].forEach((status, i) => {
    const [from, to] = i % 2 ? [agent2, agent] : [agent, agent2];
    const lines = products.slice(i * 3, i * 3 + 2).map(({ id }) => ({ product_id: id, qty: String(2 + i) }));
    hand(from, to, lines, { id: uuid(`field transfer ${i}`), status });
  });
  const showMove = (c: Ctx, row: Row) => {
    const me = need(c);
    const waits = row.status === 'pending';
    return {
      ...row,
      direction: row.to_user_id === me.id ? 'in' : 'out',
      line_count: row.lines.length,
      total_qty: String(sum(row.lines, (line: Row) => line.qty)),
      can_accept: waits && row.to_user_id === me.id,
      can_reject: waits && row.to_user_id === me.id,
      can_cancel: waits && row.from_user_id === me.id,
    };
  };
  const mine = (c: Ctx) => {
    const me = need(c);
    return moves.filter((row) => [row.from_user_id, row.to_user_id].includes(me.id));
  };
  const PATH = '/field/stock-transfers';
  app.get(`${PATH}/source`, (c) => {
    const car = carOf(need(c));
    return c.json(car ? [{ id: car.id, name: car.name, items: goodsIn(car) }] : []);
  });
  app.get(PATH, (c) => {
    const { direction, status, limit = '50' } = c.req.query();
    const rows = mine(c)
      .map((row) => showMove(c, row))
      .filter(
        (row) => (!direction || row.direction === direction) && (!status || (row as unknown as Row).status === status),
      );
    return c.json(rows.slice(0, Number(limit)));
  });
  app.get(`${PATH}/:id`, (c) => c.json(showMove(c, find(mine(c), c.req.param('id')))));
  app.post(PATH, async (c) => {
    const me = need(c);
    const { to_user_id, from_location_id, lines, note } = await body(c);
    for (const { product_id, qty } of lines) {
      if (books.stock.qty(product_id, from_location_id) < Number(qty)) refuse(409, 'stock_changed', 'Qalıq dəyişib.');
    }
    const to = people.find((one) => one.id === to_user_id) ?? notFound();
    return c.json(showMove(c, hand(me, to, lines, { note, from_location_id })), 201);
  });
  app.post(`${PATH}/:id/:action{accept|reject|cancel}`, async (c) => {
    const row = find(mine(c), c.req.param('id'));
    const action = c.req.param('action');
    const shown = showMove(c, row) as Row;
    if (!shown[`can_${action}`]) mustBe(row, 'pending');
    if (!shown[`can_${action}`]) refuse(403, 'forbidden', 'Bu köçürmə sizin deyil.');
    const { reason = null } = await body(c);
    const [from, to] = [row.from_user_id, row.to_user_id].map((id) => carOf({ id })?.id ?? '');
    const isShort = row.lines.some((line: Row) => books.stock.qty(line.product_id, from) < Number(line.qty));
    if (action === 'accept' && isShort) refuse(409, 'stock_changed', 'Qalıq dəyişib.');
    Object.assign(row, { status: BECOMES[action], decision_note: reason, decided_by_name: need(c).name });
    if (action === 'accept') {
      for (const { product_id, qty } of row.lines) {
        const move = { product_id, reason: 'transfer', ref_doc_no: row.doc_no };
        books.stock.move({ ...move, location_id: from, delta: -Number(qty) });
        books.stock.move({ ...move, location_id: to, delta: Number(qty) });
      }
    }
    return c.json(showMove(c, row));
  });
}

/*
 * Sets up the routes through which the office opens deposit shops, sends goods to them and moves
 * goods off their shelves. Each route checks the request first and writes to the shared tables and
 * books afterwards. A placement is either delivered at once through deliverPlacement or left in
 * transit, where it still holds back warehouse stock and counts towards the shop's limit. A
 * transfer takes lots off one shelf and ends on another shop's shelf or in warehouse stock. Before
 * any route is added, tellPast fills the tables with papers for deposits that are already in the
 * books.
 */
import { round3 } from '../books/stock';
import type { Company } from '../company';
import { at, body, type Ctx, day, dec, find, may, need, nextNo, now, type Row, refuse, sum, uuid } from '../kit';
import { deliverPlacement, totalsOf } from './posting';

const READS = ['consignment.view', 'consignment.manage', 'consignment.settle'];
const HAIR = 0.004; // what rounding may add to a limit

/** New shops, goods given to them on deposit, and goods moved to another shop or back into a warehouse. */
export function depositPlacements(company: Company) {
  const { app, tables, books } = company;
  const { stores, customers, locations, products, placements } = tables;
  // Must exist before tellPast runs, because that pushes rows into this array and numbers them
  // from it.
  tables.consignmentTransfers ??= [];
  tellPast(company);

  /** The office's own work: an agent asks for goods in another way. */
  const office = (c: Ctx) => {
    // The permission alone is not enough: a person with the role expeditor is turned away even
    // when holding it.
    const me = need(c, 'consignment.manage');
    if (me.role === 'expeditor') refuse(403, 'forbidden', 'Bu əməliyyata icazəniz yoxdur.');
    return me;
  };
  /** What a document says of its goods. */
  const linesOf = (sent: unknown): Row[] => {
    // Anything that is not an array becomes an empty list and so ends in the no_lines refusal
    // below.
    const lines = (Array.isArray(sent) ? sent : []).map(({ product_id, qty, unit_price }) => {
      const { id, name_az, sale_price } = find(products, product_id);
      // Only a missing or null price falls back to the product's sale price; a price of 0 is kept,
      // so goods may be given at no charge.
      const price = String(unit_price ?? sale_price);
      // Written as a negated comparison so that text that is no number is refused too: NaN > 0 is
      // false.
      if (!(Number(qty) > 0)) refuse(422, 'qty_invalid', 'Say sıfırdan böyük olmalıdır.');
      if (!(Number(price) >= 0)) refuse(422, 'price_invalid', 'Qiymət düzgün deyil.');
      const what = { product_id: id, product_name: name_az, qty: String(round3(Number(qty))), unit_price: price };
      return { id: crypto.randomUUID(), ...what };
    });
    if (lines.length === 0) refuse(422, 'no_lines', 'Mal seçilməyib.');
    return lines;
  };

  app.post('/consignment/stores', async (c) => {
    office(c);
    const { name, customer_id, code = null } = await body(c);
    const customer = find(customers, customer_id);
    if (!String(name ?? '').trim()) refuse(422, 'name_required', 'Mağazanın adını yazın.');
    // Shops without a code skip this test, so many of them can stand side by side.
    if (code && stores.some((one) => one.code === code)) refuse(409, 'code_exists', 'Bu kod başqa mağazadadır.');
    customer.works_with_deposit = true;
    const store = { id: crypto.randomUUID(), name: name.trim(), code, customer_id, active: true, created_at: now() };
    // The limit starts as null, which the placement route reads as no limit at all. These two
    // fields are stored but are not part of the answer.
    stores.push({ ...store, deposit_limit: null, reconcile_every_days: 14 });
    return c.json(store, 201);
  });

  // ---------------------------------------------------------------- goods for a shop

  const coming = (fits: (row: Row) => boolean) => placements.filter((row) => row.status === 'in_transit' && fits(row));
  /** What a warehouse holds of a product and has not promised to a shop. */
  const free = (source: string, product: string) => {
    // A placement in transit has not left the stock book yet, as deliverPlacement makes that move.
    // Its goods must therefore be subtracted here, or the same pieces could be promised to two
    // shops.
    const promised = coming((row) => row.source_location_id === source).flatMap((row) => row.lines as Row[]);
    const gone = sum(
      promised.filter((line) => line.product_id === product),
      (line) => line.qty,
    );
    // With 10 in stock and 4 in transit, 6 are free; with 3 in stock and 4 in transit the answer
    // is 0, not -1.
    return Math.max(0, round3(books.stock.qty(product, source) - gone));
  };
  app.get('/consignment/free-stock', (c) => {
    need(c, ...READS);
    const { location_id, product_ids = '' } = c.req.query();
    const source = find(locations, location_id).id;
    return c.json(Object.fromEntries(product_ids.split(',').map((id) => [id, String(free(source, id))])));
  });

  app.post('/consignment/placements', async (c) => {
    const me = office(c);
    const { location_id, source_location_id, in_transit, override_limit, override_reason, ...sent } = await body(c);
    const store = find(stores, location_id);
    const source = find(locations, source_location_id);
    if (!source.active || source.is_damaged_bucket) refuse(409, 'bad_source', 'Bu anbardan mal verilmir.');
    const lines = linesOf(sent.lines);
    const totals = totalsOf(lines);
    // The limit is held against three sums: what lies in the shop, what is on its way there, and
    // this new document.
    const there = books.deposits.value({ store_id: store.id });
    const onItsWay = sum(
      coming((row) => row.location_id === store.id),
      (row) => row.total_value,
    );
    const after = there + onItsWay + Number(totals.total_value);
    // With a limit of 1000, 700 in the shop and 200 on the way, a document of 100 passes, while
    // one of 100.01 gives 1000.01 and is stopped.
    if (store.deposit_limit !== null && after > Number(store.deposit_limit) + HAIR) {
      const figures = { limit: store.deposit_limit, after: dec(after) };
      // The first refusal carries the figures, so the caller can send the request again with
      // override_limit. Only then do the permission and the written reason matter.
      if (!override_limit) refuse(409, 'deposit_limit', 'Mağazanın depozit limiti keçilir.', figures);
      if (!may(me, 'consignment.limit.override')) refuse(403, 'forbidden', 'Limiti keçmək icazəniz yoxdur.');
      if (!String(override_reason ?? '').trim()) refuse(422, 'override_reason_required', 'Səbəbi yazın.');
    }
    // When the settings allow negative stock, the loop runs over an empty list and free stock is
    // not looked at.
    for (const { product_id, product_name, qty } of tables.settings[0].allow_negative_stock ? [] : lines) {
      const have = free(source.id, product_id);
      if (Number(qty) > have) refuse(409, 'insufficient_stock', `${product_name}: anbarda yalnız ${have} var.`);
    }

    const placement: Row = {
      id: crypto.randomUUID(),
      doc_no: nextNo(placements, 'KY'),
      status: 'in_transit',
      placement_date: day(),
      location_id,
      location_name: store.name,
      customer_name: find(customers, store.customer_id).name,
      source_location_id,
      source_location_name: source.name,
      created_by: me.id,
      created_at: now(),
      note: sent.note ?? null,
      override_reason: override_reason ?? null,
      lines,
      ...totals,
    };
    // Delivery comes before the row is listed: if deliverPlacement refuses, no placement is left
    // behind. It also turns the status from in_transit to posted on this same object.
    if (!in_transit) deliverPlacement(company, placement);
    placements.unshift(placement);
    if (sent.next_reconcile_date) store.next_reconcile_date = sent.next_reconcile_date;
    return c.json(placement, 201);
  });

  // ---------------------------------------------------------------- off the shelf

  app.get('/consignment/transfers', (c) => {
    need(c, ...READS);
    const { location_id: place } = c.req.query();
    // Without a location the whole list is given; with one, a transfer matches from either end.
    return c.json(
      tables.consignmentTransfers.filter((row) => !place || [row.from_location_id, row.to_location_id].includes(place)),
    );
  });
  app.post('/consignment/transfers', async (c) => {
    office(c);
    const { from_location_id, to_location_id, lines: sent } = await body(c);
    const from = find(stores, from_location_id);
    // Whether the target is found among the shops decides the rest of the route; if not, it has to
    // be a warehouse or other location.
    const shop = stores.find((one) => one.id === to_location_id);
    const to = shop ?? find(locations, to_location_id);
    if (to === from) refuse(422, 'same_location', 'Mal haradan gedir, ora köçə bilməz.');
    if (!to.active || to.is_damaged_bucket) refuse(409, 'bad_destination', 'Bura mal köçürülmür.');
    const lines = linesOf(sent);
    const shelf = books.deposits.shelf({ store_id: from.id });
    for (const { product_id, product_name, qty } of lines) {
      // A product that the shelf does not list counts as 0, so asking for it is refused.
      const have = shelf.find((row) => row.product_id === product_id)?.on_hand ?? 0;
      if (Number(qty) > have) refuse(409, 'insufficient_stock', `${product_name}: rəfdə yalnız ${have} var.`);
    }

    const transfer = { id: crypto.randomUUID(), doc_no: nextNo(tables.consignmentTransfers, 'KK') };
    const paper = { doc_no: transfer.doc_no };
    for (const { product_id, qty } of lines) {
      const kind = shop ? 'consignment_transfer_out' : 'consignment_return';
      // take answers with the lots it drew from and how much came from each, which the shop branch
      // below needs.
      const taken = books.deposits.take(from.id, product_id, Number(qty), kind, paper);
      // Warehouse stock is booked by quantity alone, so one move for the line is enough and the
      // lots are not followed further.
      if (!shop) {
        const what = { product_id, location_id: to.id, ref_doc_no: transfer.doc_no, counterparty: from.name };
        books.stock.move({ ...what, delta: Number(qty), reason: 'consignment_transfer_in' });
        continue;
      }
      const moved = { ...paper, transfer_id: transfer.id };
      // Each part keeps the price of its own lot, not the price in the request. If 5 pieces come
      // as 3 at 10 and 2 at 12, the other shop receives two lots at those same prices.
      for (const { lot, qty: part } of taken) {
        const delivery = { ...moved, unit_price: lot.unit_price };
        books.deposits.place(shop, find(products, product_id), part, delivery, 'consignment_transfer_in');
      }
    }
    const row = {
      ...transfer,
      transfer_date: day(),
      created_at: now(),
      from_location_id,
      from_location_name: from.name,
      to_location_id,
      to_location_name: to.name,
      lines: lines.map(({ product_id, product_name, qty }) => ({ product_id, product_name, qty })),
    };
    tables.consignmentTransfers.unshift(row);
    return c.json(row, 201);
  });
}

/** The documents behind what the book of deposits holds from before. */
function tellPast({ tables }: Company) {
  // Works backwards from deposit lots: lots that share a placement or transfer id are gathered,
  // and one document is written for them.
  const { stores, customers, locations, placements, depositLots, consignmentTransfers } = tables;
  const [main] = locations;
  // Older rows may name no source; they get the first location, and a source that is already set
  // stays.
  for (const row of placements) row.source_location_id ??= main.id;
  const storeOf = (lot: Row) => find(stores, lot.store_id);
  const papers = (of: 'placement_id' | 'transfer_id') =>
    [...new Set<string>(depositLots.map((lot) => lot[of]))]
      .filter((id) => id && !placements.some((row) => row.id === id))
      .map((id) => ({ id, lots: depositLots.filter((lot) => lot[of] === id) }));
  // Adds up only the moves that brought goods in, which gives the quantity first placed and not
  // what is left. Moves of +10 and -3 give 10.
  const placed = (lot: Row) =>
    String(
      sum(
        tables.depositMoves.filter((move) => move.lot_id === lot.id && move.delta > 0),
        (move) => move.delta,
      ),
    );
  const goods = (lots: Row[]) =>
    lots.map((lot) => ({
      id: uuid(`line ${lot.id}`),
      product_id: lot.product_id,
      product_name: lot.product_name,
      qty: placed(lot),
      unit_price: lot.unit_price,
    }));
  for (const { id, lots } of papers('placement_id')) {
    // The first lot speaks for the whole group in shop, number and date, so lots under one id are
    // expected to agree on these.
    const store = storeOf(lots[0]);
    const lines = goods(lots);
    placements.push({
      id,
      doc_no: lots[0].doc_no,
      status: 'posted',
      placement_date: lots[0].date,
      lines,
      ...totalsOf(lines),
      location_id: store.id,
      location_name: store.name,
      customer_name: find(customers, store.customer_id).name,
      source_location_id: main.id,
      source_location_name: main.name,
      created_at: at(-60),
    });
  }
  for (const { id, lots } of papers('transfer_id')) {
    const to = storeOf(lots[0]);
    // The lots do not say where the goods came from, so another shop of the same customer is
    // taken. The data must hold such a second shop, or reading from.id fails.
    const from = stores.find((one) => one.customer_id === to.customer_id && one !== to) as Row;
    consignmentTransfers.push({
      id,
      doc_no: nextNo(consignmentTransfers, 'KK'),
      transfer_date: lots[0].date,
      from_location_id: from.id,
      from_location_name: from.name,
      to_location_id: to.id,
      to_location_name: to.name,
      lines: goods(lots).map(({ product_id, product_name, qty }) => ({ product_id, product_name, qty })),
    });
  }

  // One shop gets goods in two placements, and a third was called off. Another shop is still empty.
  const first = placements.findIndex((row) => row.location_id === stores[2].id);
  // Copies a placement under new ids. The number n goes into the row id and every line id, so the
  // copies do not clash with the source or with each other.
  const again = ({ lines, ...row }: Row, n: number, more: object) => ({
    ...row,
    id: uuid(`${row.id} again ${n}`),
    doc_no: nextNo(placements, 'KY'),
    ...more,
    lines: lines.map((line: Row) => ({ ...line, id: `${line.id}.${n}` })),
  });
  for (const status of ['cancelled', 'in_transit']) {
    // The list grows with each pass, which gives each copy its own n and document number. The copy
    // in transit counts as promised stock from then on.
    placements.splice(first + 1, 0, again(placements[first], placements.length, { status }));
  }
  const { customer_id, name } = stores[0];
  // Goes in just before the last shop and shifts that one by a place, so the lookup of stores[2]
  // above has to come first.
  stores.splice(-1, 0, {
    id: uuid('store that is empty'),
    name: `${name} (köşk)`,
    customer_id,
    code: 'M-190',
    active: true,
    deposit_limit: null,
    reconcile_every_days: 14,
  });
}

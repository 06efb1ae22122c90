/*
 * Moves goods between two places through a document that begins as a draft and ends confirmed or
 * cancelled. A draft changes no stock and reserves none; only confirming books the two movements,
 * one out and one in, and from then on the document stays as it is. Creating and editing share the
 * same checks, and answers pass through shown, which adds names that the stored row doesn't hold.
 * Example documents fill the table when the routes are set up.
 */
import type { Company } from '../company';
import { body, choose, day, dec, find, need, nextNo, now, page, past, type Row, refuse, uuid } from '../kit';
import { PEOPLE } from '../people';
import { docDate, mustBeOpen } from './days';

const READ = ['stock.read', 'stock.adjust'];

/** Goods on their way from one place to another, a product a document. */
export function transfers({ app, tables, books }: Company) {
  const { products, locations } = tables;
  tables.stockTransfers = examples(tables, books);

  // Names are looked up at each reading and not stored, so a renamed product or place shows its
  // new name on old documents as well.
  const shown = (row: Row) => {
    const product = products.find((one) => one.id === row.product_id);
    const placeName = (id: string) => locations.find((one) => one.id === id)?.name ?? null;
    return {
      ...row,
      product_name: product?.name_az ?? null,
      unit: product?.unit ?? null,
      from_location_name: placeName(row.from_location_id),
      to_location_name: placeName(row.to_location_id),
    };
  };
  // Returns just the fields a client may set, so a status or doc_no in the request never reaches
  // the row. A note left out becomes null, on editing too.
  const checked = (sent: Record<string, any>) => {
    const { from_location_id, to_location_id, product_id, qty, note = null } = sent;
    // Written as a negated test so that a missing or unreadable quantity, which becomes NaN, is
    // refused as well; qty <= 0 would let it through.
    if (!(Number(qty) > 0)) refuse(422, 'qty_invalid', 'Say sıfırdan böyük olmalıdır.');
    if (from_location_id === to_location_id) refuse(422, 'same_location', 'Mal haradan gedir, ora köçə bilməz.');
    for (const id of [from_location_id, to_location_id]) find(locations, id);
    find(products, product_id);
    return { from_location_id, to_location_id, product_id, qty: dec(qty, 3), note };
  };
  const draft = (row: Row) => {
    if (row.status !== 'draft') refuse(409, 'not_editable', 'Bu köçürmə artıq dəyişmir.');
  };

  app.get('/stock-transfers', (c) => {
    need(c, ...READ);
    const { status_filter, location_id } = c.req.query();
    // A location matches at either end, so the list for a shop shows what came and what left.
    const found = choose(c, tables.stockTransfers, { search: ['doc_no'], date: 'transfer_date' }).filter(
      (row) =>
        (!status_filter || row.status === status_filter) &&
        (!location_id || [row.from_location_id, row.to_location_id].includes(location_id)),
    );
    return page(c, found, {}, shown);
  });
  app.get('/stock-transfers/:id', (c) => {
    need(c, ...READ);
    return c.json(shown(find(tables.stockTransfers, c.req.param('id'))));
  });
  app.post('/stock-transfers', async (c) => {
    const me = need(c, 'stock.adjust');
    const sent = await body(c);
    const row = {
      id: crypto.randomUUID(),
      doc_no: nextNo(tables.stockTransfers, 'KC'),
      status: 'draft',
      transfer_date: docDate(tables, me, 'stock_transfer', sent.transfer_date),
      ...checked(sent),
      created_by_name: me.name,
      created_at: now(),
      confirmed_at: null,
    };
    // Put in only after the date and the fields have passed, and at the front, so the newest
    // stands first.
    tables.stockTransfers.unshift(row);
    return c.json(shown(row), 201);
  });
  app.put('/stock-transfers/:id', async (c) => {
    const me = need(c, 'stock.adjust');
    const row = find(tables.stockTransfers, c.req.param('id'));
    draft(row);
    const sent = await body(c);
    const transfer_date = docDate(tables, me, 'stock_transfer', sent.transfer_date, row.transfer_date);
    // The checks run while the arguments are worked out, before Object.assign touches the row, so
    // a refused edit leaves the draft as it was.
    return c.json(shown(Object.assign(row, checked(sent), { transfer_date })));
  });

  app.post('/stock-transfers/:id/confirm', (c) => {
    const me = need(c, 'stock.adjust');
    const row = find(tables.stockTransfers, c.req.param('id'));
    if (row.status === 'confirmed') refuse(409, 'already_confirmed', 'Köçürmə artıq təsdiqlənib.');
    if (row.status === 'cancelled') refuse(409, 'cancelled', 'Ləğv edilmiş köçürmə təsdiqlənmir.');
    // What counts is the date on the document, not the day of confirming.
    mustBeOpen(tables, row.transfer_date);
    const { product_id, from_location_id, to_location_id, doc_no } = row;
    const qty = Number(row.qty);
    // The draft held nothing back, so the goods may have gone since. This has to come before the
    // first move, or goods could be booked in one direction only.
    books.stock.mustHave(from_location_id, [{ product_id, qty }]);
    const [from_name, to_name] = [from_location_id, to_location_id].map((id) => find(locations, id).name);
    const one = { product_id, ref_doc_no: doc_no, from_name, to_name, user_name: me.name };
    // The levels are read around each move to show its effect. Moving 7.5 from a place with 10 to
    // one with 2 gives 10, -7.5, 2.5 and 2, +7.5, 9.5.
    const levels = [
      { location_id: from_location_id, change: -qty, reason: 'transfer_out' },
      { location_id: to_location_id, change: qty, reason: 'transfer_in' },
    ].map(({ location_id, change, reason }) => {
      const before = books.stock.qty(product_id, location_id);
      books.stock.move({ ...one, location_id, delta: change, reason });
      const after = books.stock.qty(product_id, location_id);
      const location_name = find(locations, location_id).name;
      return { location_id, location_name, before: dec(before, 3), change: dec(change, 3), after: dec(after, 3) };
    });
    // The handler has no await, so no other request can come between the moves and the new status,
    // and a second confirm finds the document already confirmed.
    Object.assign(row, { status: 'confirmed', confirmed_at: now() });
    return c.json({ transfer: shown(row), levels });
  });
  app.post('/stock-transfers/:id/cancel', (c) => {
    need(c, 'stock.adjust');
    const row = find(tables.stockTransfers, c.req.param('id'));
    // Once confirmed, the goods have moved and a change of status wouldn't bring them back.
    // Cancelling a cancelled one again changes nothing.
    if (row.status === 'confirmed') refuse(409, 'cannot_cancel_confirmed', 'Təsdiqlənmiş köçürmə ləğv olunmur.');
    return c.json(shown(Object.assign(row, { status: 'cancelled' })));
  });
}

/** What went from the warehouse to the shops lately; the confirmed ones stand in the stock book. */
function examples({ products, locations }: Company['tables'], { stock }: Company['books']): Row[] {
  const storekeeper = PEOPLE.find((one) => one.key === 'storekeeper')?.name;
  const [a, ...more] = products;
  // The first product is taken whatever its stock, so the list is not empty and the remainder by
  // its length below stays valid.
  const plenty = [a, ...more.filter((one) => stock.qty(one.id, locations[0].id) > 40)];
  return Array.from({ length: 14 }, (_, i) => {
    // The three newest are drafts, numbers 4 and 9 are cancelled and the other nine confirmed.
    const status = i < 3 ? 'draft' : i % 5 === 4 ? 'cancelled' : 'confirmed';
    // The third draft goes the other way, back to the warehouse; the others leave the first place
    // for the next three in turn.
    const [from, to] = i === 2 ? [locations[1], locations[0]] : [locations[0], locations[1 + (i % 3)]];
    const product = plenty[(3 + i * 5) % plenty.length];
    const at = past(-i, '10:40');
    // Numbers fall as i goes back in time, so the examples run newest first, like rows added
    // later.
    const doc_no = `KC-${1134 - i}`;
    const qty = product.unit === 'kg' ? 7.5 : 6 + i;
    if (status === 'confirmed') {
      const one = { product_id: product.id, ref_doc_no: doc_no, ts: at, user_name: storekeeper };
      const ends = { from_name: from.name, to_name: to.name };
      // Both ends are told with the document's past time, so that each place has its side of the
      // transfer in the book.
      stock.tell({ ...one, ...ends, location_id: from.id, delta: -qty, reason: 'transfer_out' });
      stock.tell({ ...one, ...ends, location_id: to.id, delta: qty, reason: 'transfer_in' });
    }
    return {
      id: uuid(`stock transfer ${i}`),
      doc_no,
      status,
      transfer_date: day(-i),
      from_location_id: from.id,
      to_location_id: to.id,
      product_id: product.id,
      qty: dec(qty, 3),
      note: i % 4 === 1 ? 'Rəflər boşalıb, səhər açılışına qədər çatdırılsın' : null,
      created_by_name: storekeeper,
      created_at: at,
      confirmed_at: status === 'confirmed' ? at : null,
    };
  });
}

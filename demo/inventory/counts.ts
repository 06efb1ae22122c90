/*
 * Keeps the stock counts from draft to posting. A count starts without lines; saving it replaces
 * them and notes what the books hold at that moment, and posting moves the stock by the difference
 * between the two figures. Each change passes through `draft`, so a posted or cancelled count
 * stays as it is. Setting up the routes also fills the table with examples, whose posted ones are
 * told to the stock as past movements.
 */
import { round3 } from '../books/stock';
import type { Company } from '../company';
import { body, choose, day, find, need, nextNo, now, page, past, type Row, refuse, uuid } from '../kit';
import { PEOPLE } from '../people';
import { docDate, mustBeOpen } from './days';

/**
 * The free fields of the header. On creation a missing one becomes null; on saving a missing one
 * is left alone.
 */
const HEAD = ['counter_name', 'zone', 'count_place', 'note'];

/** What the staff finds on the shelves. Posted, a count puts the stock right. */
export function counts({ app, tables, books }: Company) {
  const { products, locations } = tables;
  tables.stockCounts = examples(tables, books);

  const shown = ({ lines, ...row }: Row) => ({
    ...row,
    location_name: locations.find((one) => one.id === row.location_id)?.name ?? null,
  });
  // Names, units and barcodes are looked up at each reading and are not stored in the lines, so a
  // renamed product shows its new name in old counts as well.
  const whole = (row: Row) => ({
    ...shown(row),
    lines: row.lines.map((line: Row) => {
      const product = products.find((one) => one.id === line.product_id);
      return { ...line, product_name: product?.name_az, unit: product?.unit, barcode: product?.barcode ?? null };
    }),
  });
  const draft = (row: Row) => {
    if (row.status !== 'draft') refuse(409, 'not_draft', 'Bu sayım artıq bağlanıb.');
    return row;
  };

  app.get('/stock-counts', (c) => {
    need(c, 'stock.read', 'stock.adjust');
    const status = c.req.query('status_filter');
    const found = choose(c, tables.stockCounts, { search: ['doc_no'], filters: ['location_id'], date: 'count_date' });
    return page(
      c,
      found.filter((row) => !status || row.status === status),
      {},
      shown,
    );
  });
  app.get('/stock-counts/:id', (c) => {
    need(c, 'stock.read', 'stock.adjust');
    return c.json(whole(find(tables.stockCounts, c.req.param('id'))));
  });
  app.post('/stock-counts', async (c) => {
    const me = need(c, 'stock.adjust');
    const sent = await body(c);
    const row = {
      id: crypto.randomUUID(),
      doc_no: nextNo(tables.stockCounts, 'SY'),
      status: 'draft',
      count_date: docDate(tables, me, 'stock_count', sent.count_date),
      location_id: find(locations, sent.location_id).id,
      ...Object.fromEntries(HEAD.map((name) => [name, sent[name] ?? null])),
      created_at: now(),
      created_by_name: me.name,
      lines: [],
    };
    tables.stockCounts.unshift(row);
    return c.json(whole(row), 201);
  });
  /** The lines sent are all there are; each learns what the books have at the place now. */
  app.put('/stock-counts/:id', async (c) => {
    const me = need(c, 'stock.adjust');
    const row = draft(find(tables.stockCounts, c.req.param('id')));
    const sent = await body(c);
    // Without `lines` in the request the old ones stay, but their `system_qty` is read afresh, so
    // even saving a note renews the comparison. A null in `counted_qty` means not counted yet,
    // while 0 is a real result.
    const lines = (sent.lines ?? row.lines).map(({ product_id, counted_qty, reason }: Row) => ({
      product_id,
      counted_qty: counted_qty ?? null,
      reason: reason ?? null,
      system_qty: books.stock.qty(product_id, row.location_id),
    }));
    // A null becomes 0 in `Number`, so lines not yet counted pass here and are only stopped at
    // posting.
    if (lines.some((line: Row) => Number(line.counted_qty) < 0)) refuse(422, 'qty_invalid', 'Say mənfi ola bilməz.');
    // A field sent as null is cleared; one that is not sent keeps its value.
    const head = Object.fromEntries(HEAD.filter((name) => name in sent).map((name) => [name, sent[name]]));
    // Handing over the old date lets a person without the backdating right save a draft that
    // already has an earlier date. Its period must still be open.
    const count_date = docDate(tables, me, 'stock_count', sent.count_date, row.count_date);
    return c.json(whole(Object.assign(row, head, { count_date, lines })));
  });

  app.post('/stock-counts/:id/post', (c) => {
    const me = need(c, 'stock.adjust');
    const row = draft(find(tables.stockCounts, c.req.param('id')));
    // The period is checked again because it may have been closed since the draft was saved.
    mustBeOpen(tables, row.count_date);
    if (row.lines.length === 0) refuse(422, 'empty_count', 'Sayımda məhsul yoxdur.');
    if (row.lines.some((line: Row) => line.counted_qty === null)) {
      refuse(422, 'not_counted', 'Bəzi sətirlər sayılmayıb.');
    }
    for (const { product_id, counted_qty, system_qty } of row.lines) {
      // The difference is taken from the quantity noted at the last saving, not from the stock of
      // now. With 10 noted, 8 counted and 3 sold since, the move is -2 and brings the stock from 7
      // to 5. Rounding removes float remains such as 0.3 - 0.1 = 0.19999999999999998, which could
      // also pass for a difference where there is none.
      const delta = round3(Number(counted_qty) - system_qty);
      const one = { product_id, location_id: row.location_id, ref_doc_no: row.doc_no, user_name: me.name };
      if (delta !== 0) books.stock.move({ ...one, delta, reason: 'stock_count' });
    }
    // The new status makes `draft` refuse a second posting, which would move the stock twice.
    return c.json(whole(Object.assign(row, { status: 'posted', posted_at: now() })));
  });
  app.post('/stock-counts/:id/cancel', (c) => {
    need(c, 'stock.adjust');
    const row = draft(find(tables.stockCounts, c.req.param('id')));
    return c.json(whole(Object.assign(row, { status: 'cancelled' })));
  });
}

const ZONES = ['Quru ərzaq', 'Soyuducu', 'Vitrin', null];

function examples({ products, locations }: Company['tables'], { stock }: Company['books']): Row[] {
  const counter = PEOPLE.find((one) => one.key === 'storekeeper')?.name;
  return Array.from({ length: 12 }, (_, i) => {
    // Counts 0 to 2 are drafts, 4 and 9 are cancelled, and the other seven are posted.
    const status = i < 3 ? 'draft' : i % 5 === 4 ? 'cancelled' : 'posted';
    // Needs at least four locations, since `place.id` is read for each count.
    const place = locations[i % 4];
    const doc_no = `SY-${1042 - i}`;
    const made = past(-i * 3, '09:15');
    const zone = ZONES[i % 4];
    // Each count starts four products after the one before, so they overlap: count 0 has products
    // 0 to 7 and count 2 has 8 to 15. Count 1 takes up to 40 lines. Count 0 has one line without a
    // result, so it cannot be posted as it stands.
    const lines = products.slice(i * 4, i * 4 + (i === 1 ? 40 : 8)).map((product, n): Row => {
      const there = Math.max(0, stock.qty(product.id, place.id));
      // Among eight lines, 1 and 5 lack two pieces and 3 has one too many.
      const delta = n % 4 === 1 ? -2 : n % 7 === 3 ? 1 : 0;
      // A posted difference is already part of today's quantity, so the state before is worked
      // back from it: with 10 there and a delta of -2, the books had 12 and 10 were counted. A
      // draft goes the other way, from 10 in the books to 8 counted.
      if (status === 'posted' && delta !== 0) {
        const one = { product_id: product.id, location_id: place.id, ref_doc_no: doc_no, user_name: counter };
        stock.tell({ ...one, ts: made, delta, reason: 'stock_count' });
      }
      return {
        id: uuid(`count line ${i}.${n}`),
        product_id: product.id,
        // what is posted is in the stock of today
        system_qty: status === 'posted' ? there - delta : there,
        counted_qty: i === 0 && n === 5 ? null : status === 'posted' ? there : Math.max(0, there + delta),
        reason: delta !== 0 && n % 2 ? 'Qablaşdırma zədələnib' : null,
      };
    });
    return {
      id: uuid(`stock count ${i}`),
      doc_no,
      status,
      count_date: day(-i * 3),
      location_id: place.id,
      counter_name: i % 4 === 2 ? null : counter,
      zone: i % 4 === 2 ? null : zone,
      count_place: i % 3 ? null : `Rəf ${i + 1}`,
      note: i % 4 === 2 ? `Counter: ${counter} · Zone: ${zone}` : null,
      created_at: made,
      created_by_name: counter,
      lines,
    };
  });
}

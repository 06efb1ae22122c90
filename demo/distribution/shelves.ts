/*
 * Runs the count of a customer's shop from draft to booking, keeps photos and signatures, and
 * delivers placements in transit. A count starts as a copy of the deposit shelf; what is not
 * counted, returned, damaged or missing is taken as sold. While it is a draft or rejected it is
 * refreshed from the shelf, and submitting it either leaves it for approval or posts it at once.
 * At start the seeded counts get their lines first, and only then is one of them posted, because
 * that step chooses and rewrites those lines.
 */
import { round3 } from '../books/stock';
import type { Company } from '../company';
import { exampleFile } from '../exampleFile';
import { SIGNATURE } from '../field/payments';
import { body, type Ctx, day, dec, done, find, need, nextNo, notFound, now, type Row, refuse, sum, uuid } from '../kit';
import { deliverPlacement, postSettlement, reckon, showSettlement, totalsOf } from './posting';

const USES = ['consignment.manage', 'consignment.settle'];
const READS = ['consignment.view', 'consignment.settlements.approve', ...USES];
/**
 * A rejected count can be corrected and submitted again like a draft, but only a draft can be
 * deleted.
 */
const EDITABLE = ['draft', 'rejected'];
const BIGGEST = 10_000_000;

/** Counting the customers' shops, and handing over the goods that are on their way to them. */
export function shelves(company: Company) {
  const { app, tables, books } = company;
  const { customers, stores, locations, settlements, placements, moneyNodes, consignmentSettings } = tables;
  exampleGoods(company);

  // Read through a function so that a changed setting applies to the next line or submission.
  const rules = () => consignmentSettings[0];
  const goodsAt = (store: string) => books.deposits.shelf({ store_id: store });
  // Null in `counted_qty` means nobody has counted the product yet, which differs from a count of
  // '0'. Damaged and missing goods start with the actions set in the rules.
  const lineOf = ({ product_id, product_name, unit, unit_price, on_hand }: Row): Row => ({
    id: crypto.randomUUID(),
    product_id,
    product_name,
    unit,
    unit_price,
    expected_qty: String(on_hand),
    counted_qty: null,
    sold_qty: '0',
    returned_qty: '0',
    return_reason: null,
    extra_qty: '0',
    line_total: '0.00',
    damaged_qty: '0',
    damaged_action: rules().damaged_default,
    shrinkage_qty: '0',
    shrinkage_action: rules().lost_default,
  });

  // The counts of the past weeks: two pieces of each product were sold.
  for (const row of settlements) {
    // In a posted or cancelled count the sold goods have already left the shelf. With 5 on hand it
    // expects 7 and counts 5, while one still open expects 5 and counts 3. With a single piece on
    // hand, only 1 is sold.
    const isPast = row.status === 'posted' || row.status === 'cancelled';
    row.lines = goodsAt(row.location_id).map((goods) => {
      const sold = Math.min(2, goods.on_hand);
      const expected = isPast ? goods.on_hand + sold : goods.on_hand;
      const counted = { expected_qty: String(expected), counted_qty: String(round3(expected - sold)) };
      return { ...lineOf(goods), ...counted, sold_qty: String(sold) };
    });
    const harmed = row.lines.find((line: Row) => line.sold_qty === '2');
    // The two pieces sold become one damaged and one missing, so the line still adds up to what
    // was expected.
    if (row.status === 'pending_approval' && harmed) {
      Object.assign(harmed, { sold_qty: '0', damaged_qty: '1', shrinkage_qty: '1' }); // the approver decides
    }
    reckon(Object.assign(row, { paid_now: '0.00', due_date: day(14), expected_method: 'cash' }));
  }
  // Must follow the loop above, since it picks a count by the number of its lines.
  bookOne(company);

  /** A count that can still change follows the shelf: what has come since stands on it, too. */
  function renew(row: Row): Row {
    // Posted counts and those awaiting approval keep the numbers they were submitted with,
    // whatever the shelf does later.
    if (!EDITABLE.includes(row.status)) return row;
    // The shelf decides which lines exist: a product that has left it loses its line, and a new
    // one gets an uncounted line.
    row.lines = goodsAt(row.location_id).map((goods) => {
      const line = (row.lines as Row[]).find((one) => one.product_id === goods.product_id);
      if (!line) return lineOf(goods);
      // The count moves by as much as the shelf did, so the difference stays. With 10 expected, 8
      // counted and 13 now on hand, the count becomes 11 and the 2 sold remain. An uncounted line
      // stays null.
      const counted = line.counted_qty && round3(Number(line.counted_qty) + goods.on_hand - Number(line.expected_qty));
      // If the shelf fell from 10 to 1 after 8 were counted, the result would be -1. The old count
      // then means nothing and the line starts over, keeping its id so that it can still be
      // addressed.
      if (counted !== null && counted < 0) return { ...lineOf(goods), id: line.id };
      return { ...line, expected_qty: String(goods.on_hand), counted_qty: counted === null ? null : String(counted) };
    });
    return reckon(row);
  }

  const show = (row: Row) => showSettlement(company, row);
  const one = (c: Ctx) => find(settlements, c.req.param('id'));
  // Hands the row back, so the check can wrap a lookup inside a larger expression.
  const mustBe = (row: Row, ...statuses: string[]) => {
    if (!statuses.includes(row.status)) refuse(409, 'invalid_state', 'Hesablaşmanın vəziyyəti dəyişib.');
    return row;
  };
  // Rows that point to a resubmitted successor are passed over, so an old rejected count is not
  // reopened in place of its replacement.
  const atStore = (store: string, ...statuses: string[]) =>
    settlements.find((row) => row.location_id === store && statuses.includes(row.status) && !row.resubmitted_by_id);
  const noneWaits = (store: string) => {
    const waits = atStore(store, 'pending_approval');
    if (waits) refuse(409, 'settlement_pending', 'Təsdiq gözləyən hesablaşma var.', { doc_no: waits.doc_no });
  };

  app.post('/consignment/settlements', async (c) => {
    const me = need(c, ...USES);
    const store = find(stores, (await body(c)).location_id);
    noneWaits(store.id);
    // A shop has one open count at a time: asking again returns the existing one, refreshed, with
    // status 200 instead of 201.
    const open = atStore(store.id, ...EDITABLE);
    if (open) return c.json(show(renew(open)));
    const lines = goodsAt(store.id).map(lineOf);
    if (lines.length === 0) refuse(409, 'nothing_at_store', 'Depozitdə mal yoxdur.');
    const row: Row = {
      id: crypto.randomUUID(),
      doc_no: nextNo(settlements, 'KS'),
      status: 'draft',
      settlement_date: day(),
      location_id: store.id,
      location_name: store.name,
      customer_id: store.customer_id,
      created_by: me.id,
      customer_name: find(customers, store.customer_id).name,
      created_at: now(),
      lines,
    };
    // New counts go to the front, so a lookup that takes the first match finds the latest one.
    settlements.unshift(reckon(row));
    return c.json(show(row), 201);
  });
  app.get('/consignment/settlements/:id', (c) => {
    need(c, ...READS);
    // Reading also refreshes: a draft or rejected count is updated in the table itself, not just
    // in the answer.
    return c.json(show(renew(one(c))));
  });

  /** What was counted of a product; the rest of what stood there was sold. */
  function counted(line: Row, sent: Row): Row {
    // Fields not sent keep their earlier values, so the sum below is checked over the whole line.
    // The local `now` hides the imported clock function here.
    const now: Row = { ...line, ...sent };
    // With 10 expected, 6 counted, 1 returned and 1 damaged, 2 were sold. Extra goods stay out of
    // this sum, because they come from a warehouse and not from this shelf.
    const found = ['counted', 'returned', 'damaged', 'shrinkage'].map((what) => Number(now[`${what}_qty`]));
    // Tests for at least zero rather than for below zero, so that NaN fails as well.
    if (![...found, Number(now.extra_qty)].every((qty) => qty >= 0)) refuse(422, 'bad_qty', 'Say düzgün deyil.');
    const sold = round3(Number(now.expected_qty) - sum(found, Number));
    if (sold < 0) refuse(422, 'bad_sold_qty', 'Rəfdə olandan çoxdur.');
    // The sold quantity is always the computed one, even if another was sent. With refill locked,
    // the extra quantity is forced to equal it.
    return { ...now, sold_qty: String(sold), extra_qty: rules().refill_locked ? String(sold) : now.extra_qty };
  }
  app.patch('/consignment/settlements/:id', async (c) => {
    need(c, ...USES);
    // Refreshed before the sent lines are merged, so the quantities are checked against the
    // present shelf.
    const row = renew(mustBe(one(c), ...EDITABLE));
    const { lines = [], ...fields } = await body(c);
    const nameOf = (id: string | null | undefined, code: string): string | null => {
      const place = locations.find((one) => one.id === id);
      // A warehouse for damaged goods is refused as the source of extra goods but accepted for
      // returns; the error code tells the two uses apart. An empty id skips the refusal and gives
      // a null name.
      const isClosed = !place?.active || (code === 'bad_warehouse' && place.is_damaged_bucket);
      if (id && isClosed) refuse(422, code, 'Bu anbardan istifadə olunmur.');
      return place?.name ?? null;
    };
    const names = {
      extra_source_location_name: nameOf(fields.extra_source_location_id, 'bad_warehouse'),
      return_location_name: nameOf(fields.return_location_id, 'bad_return_warehouse'),
      cash_location_name: moneyNodes.find((node) => node.id === fields.cash_location_id)?.name ?? null,
    };
    // All sent lines are worked out before any is stored, so one bad quantity leaves the stored
    // counts unchanged.
    const now = (lines as Row[]).map((sent) => counted(find(row.lines as Row[], sent.id), sent));
    // Lines that were not sent stay as they are, in the same order.
    row.lines = (row.lines as Row[]).map((line) => now.find(({ id }) => id === line.id) ?? line);
    return c.json(show(reckon(Object.assign(row, fields, names))));
  });
  app.post('/consignment/settlements/:id/submit', (c) => {
    const me = need(c, ...USES);
    const row = mustBe(one(c), ...EDITABLE);
    noneWaits(row.location_id);
    // Returned goods need a warehouse to go to and extra goods one to come from. Both are checked
    // before the status changes or anything is posted.
    const has = (what: string) => row.lines.some((line: Row) => Number(line[`${what}_qty`]) > 0);
    if (has('returned') && !row.return_location_id) refuse(422, 'return_location_required', 'Anbarı seçin.');
    if (has('extra') && !row.extra_source_location_id) refuse(422, 'bad_warehouse', 'Anbarı seçin.');
    if (rules().count_approval) row.status = 'pending_approval';
    else postSettlement(company, row, me);
    // The reason of an earlier rejection is cleared, so a resubmitted count does not still carry
    // it.
    return c.json(show(Object.assign(row, { submitted_by_name: me.name, submitted_at: now(), reject_reason: null })));
  });
  app.delete('/consignment/settlements/:id', (c) => {
    need(c, ...USES);
    settlements.splice(settlements.indexOf(mustBe(one(c), 'draft')), 1);
    return done(c);
  });

  // ---------------------------------------------------------------- photos and signatures

  const images = new Map<string, { type: string; data: Uint8Array<ArrayBuffer> }>();
  for (const row of settlements.filter(({ status }) => status === 'pending_approval')) {
    const [photo, signature] = [uuid(`shelf photo ${row.id}`), uuid(`signature ${row.id}`)];
    images.set(photo, { type: 'image/gif', data: new Uint8Array(exampleFile('', '').data) });
    images.set(signature, { type: 'image/png', data: new Uint8Array(Buffer.from(SIGNATURE, 'base64')) });
    row.attachments = [
      { id: photo, kind: 'shelf_photo', signed_by_name: null },
      { id: signature, kind: 'signature', signed_by_name: 'Elnur Quliyev' },
    ];
  }
  // Counts and placements get the same four routes, each bound to its own table.
  for (const [kind, rows] of Object.entries({ settlements, placements })) {
    const path = `/consignment/${kind}/:id/attachments`;
    const filesOf = (c: Ctx): Row[] => {
      const owner = find(rows, c.req.param('id'));
      // The list is created on the owner itself, so what is pushed to it later is kept.
      owner.attachments ??= [];
      return owner.attachments;
    };
    app.get(path, (c) => {
      need(c, ...READS);
      return c.json(filesOf(c));
    });
    app.post(path, async (c) => {
      need(c, ...USES);
      const { file, kind: what, signed_by_name = null } = await c.req.parseBody();
      if (!(file instanceof File) || file.size === 0) return refuse(422, 'empty_file', 'Fayl boşdur.');
      if (file.size > BIGGEST) refuse(413, 'attachment_too_large', 'Fayl çox böyükdür.');
      const kept = { id: crypto.randomUUID(), kind: what, signed_by_name };
      // The content is stored before the attachment is listed, so a failed read leaves no entry
      // without a file.
      images.set(kept.id, { type: file.type, data: new Uint8Array(await file.arrayBuffer()) });
      filesOf(c).push(kept);
      return c.json(kept, 201);
    });
    app.get(`${path}/:file/file`, (c) => {
      need(c, ...READS);
      // The id is looked up in the owner's own list first, so a file opens only through the count
      // or placement it belongs to.
      const { data, type } = images.get(find(filesOf(c), c.req.param('file')).id) ?? notFound();
      return c.body(data, 200, { 'Content-Type': type });
    });
    app.delete(`${path}/:file`, (c) => {
      need(c, ...USES);
      const files = filesOf(c);
      files.splice(files.indexOf(find(files, c.req.param('file'))), 1);
      return done(c);
    });
  }

  // ---------------------------------------------------------------- goods on their way

  app.post('/consignment/placements/:id/deliver', async (c) => {
    need(c, ...USES);
    const placement = mustBe(find(placements, c.req.param('id')), 'in_transit');
    const { lines = [], reason = null } = await body(c);
    // Sent lines report a difference from what was shipped and need a reason; a delivery without
    // lines needs none.
    if (lines.length > 0 && !reason) refuse(422, 'reason_required', 'Səbəbi yazın.');
    deliverPlacement(company, placement, lines).short_reason = reason;
    return done(c);
  });

  app.get('/ar/pay-desks', (c) => {
    need(c);
    const kinds = ['drawer', 'safe', 'petty_cash', 'bank'];
    const desks = moneyNodes.filter((node) => node.active && kinds.includes(node.kind));
    return c.json(desks.map(({ id, name, kind }) => ({ id, name, kind })));
  });
}

/** What is on its way at the start has goods in it. */
function exampleGoods({ tables }: Company) {
  const { customers, products, stores, locations, placements } = tables;
  const [warehouse] = locations;
  // Each placement draws on its own products: the first takes 0 to 2, the second 5 to 7. A total
  // of 10 gives a third of 3 and quantities 4, 3 and 3, the first line taking the remainder so
  // that the sum holds.
  for (const [i, placement] of placements.filter((row) => row.status === 'in_transit').entries()) {
    const store = find(stores, placement.location_id);
    const third = Math.floor(Number(placement.total_qty) / 3);
    const lines = products.slice(i * 5, i * 5 + 3).map((product, n) => ({
      id: `${placement.id}.${n}`,
      product_id: product.id,
      product_name: product.name_az,
      qty: String(n === 0 ? placement.total_qty - 2 * third : third),
      unit_price: dec(product.sale_price),
    }));
    Object.assign(placement, {
      lines,
      ...totalsOf(lines),
      customer_name: find(customers, store.customer_id).name,
      source_location_id: warehouse.id,
      source_location_name: warehouse.name,
    });
  }
}

/** The latest booked count has every paper that can come of one, and they stand in the books. */
function bookOne(company: Company) {
  const { tables, books, people } = company;
  const { settlements, locations, salesOrders, placements } = tables;
  // Takes the shop from the last posted count with fewer than ten lines, then uses the first
  // posted count of that shop. Both had their lines built from the same shelf, so the limit holds
  // for the chosen one too.
  const store = settlements.filter((one) => one.status === 'posted' && one.lines.length < 10).at(-1)?.location_id;
  const row = settlements.find((one) => one.status === 'posted' && one.location_id === store);
  const agent = people.find((one) => one.key === 'agent');
  if (!row || !agent) return;
  const [{ id, name }] = locations;
  const shelf = books.deposits.shelf({ store_id: row.location_id });
  for (const [i, line] of (row.lines as Row[]).entries()) {
    // Expected quantities are set again from the present shelf, since the seeded ones include
    // pieces already gone and this count is about to be posted.
    const there = shelf.find((goods) => goods.product_id === line.product_id)?.on_hand ?? 0;
    const gone = i === 0 ? { sold_qty: '1', returned_qty: '1', extra_qty: '2' } : { sold_qty: '1' };
    // With 5 on the shelf, the first line counts 3, with 1 sold and 1 returned; any other line
    // counts 4, with 1 sold.
    const counted_qty = String(round3(there - (i === 0 ? 2 : 1)));
    Object.assign(line, {
      expected_qty: String(there),
      counted_qty,
      return_reason: i === 0 ? 'Не продаётся' : null,
      ...gone,
    });
  }
  // The first line has both returned and extra goods, so both warehouses are filled in, just as a
  // submitted count would need them.
  Object.assign(row, {
    settlement_date: day(),
    paid_now: '2.00',
    paid_method: 'cash',
    due_date: day(14),
    expected_method: 'transfer',
    return_location_id: id,
    return_location_name: name,
    extra_source_location_id: id,
    extra_source_location_name: name,
    submitted_by_name: agent.name,
    submitted_at: now(),
  });
  books.money.tell(() => postSettlement(company, row, { name: 'Murad Əlizadə' }));
  for (const rows of [salesOrders, placements]) rows.push(...rows.splice(0, 1)); // the story's own stay the first ones
}

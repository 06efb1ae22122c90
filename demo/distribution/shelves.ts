import type { Company } from '../company';
import { body, type Ctx, day, dec, done, find, need, nextNo, now, type Row, refuse, round2, sum } from '../kit';

const USES = ['consignment.manage', 'consignment.settle'];
const EDITABLE = ['draft', 'rejected'];
const BIGGEST = 10_000_000;

/** Counting the customers' shops, and handing over the goods that are on their way to them. */
export function shelves({ app, tables, books }: Company) {
  const { customers, products, stores, locations, settlements, placements, moneyNodes } = tables;
  const warehouse = locations[0];

  // What is on its way has goods in it.
  for (const [i, placement] of placements.entries()) {
    const goods = products.slice(i * 5, i * 5 + 3);
    const whole = Number(placement.total_qty);
    placement.source_location_name = warehouse.name;
    placement.customer_name = customers.find(
      ({ id }) => id === stores.find((store) => store.id === placement.location_id)?.customer_id,
    )?.name;
    const price = dec(Number(placement.total_value) / whole, 4);
    placement.lines = goods.map((product, n) => ({
      ...{ id: `${placement.id}.${n}`, product_id: product.id, product_name: product.name_az, unit_price: price },
      qty: String(n === 0 ? whole - 2 * Math.floor(whole / 3) : Math.floor(whole / 3)),
    }));
  }

  const shelfLines = (store: string): Row[] =>
    books.deposits.shelf({ store_id: store }).map((row) => ({
      ...{ id: crypto.randomUUID(), product_id: row.product_id, product_name: row.product_name, unit: row.unit },
      ...{ unit_price: dec(row.unit_price), expected_qty: String(row.on_hand), counted_qty: null, sold_qty: '0' },
      ...{ returned_qty: '0', return_reason: null, damaged_qty: '0', damaged_action: 'write_off', extra_qty: '0' },
      ...{ shrinkage_qty: '0', shrinkage_action: 'bill', line_total: '0.00' },
    }));
  const billed = (line: Row) =>
    Number(line.sold_qty) +
    (line.damaged_action === 'bill' ? Number(line.damaged_qty) : 0) +
    (line.shrinkage_action === 'bill' ? Number(line.shrinkage_qty) : 0);

  // The counts of the past months: two pieces of each product were sold.
  for (const row of settlements) {
    row.lines = shelfLines(row.location_id).map((line) => ({
      ...{ ...line, expected_qty: String(Number(line.expected_qty) + 2), counted_qty: line.expected_qty },
      ...{ sold_qty: '2', line_total: dec(2 * Number(line.unit_price)) },
    }));
    const total = dec(sum(row.lines as Row[], (line) => line.line_total));
    Object.assign(row, {
      billed_total: total,
      sold_total: total,
      paid_now: '0.00',
      remaining: total,
      due_date: day(14),
    });
  }

  function show(row: Row) {
    row.attachments ??= [];
    const customer = customers.find((one) => one.id === row.customer_id);
    return {
      ...{ approval_required: true, auto_refill: true, refill_locked: false, due_date: null, expected_method: null },
      ...{ extra_source_location_id: null, extra_source_location_name: null, return_location_id: null },
      ...{ return_location_name: null, paid_now: null, paid_method: null, cash_location_id: null },
      ...{ cash_location_name: null, decided_at: null, paid_effective: null, remaining: null, sold_total: null },
      ...{ extra_placement_no: null, extra_placement_status: null, refill_warning: null, sales_order_id: null },
      ...{ sales_order_no: null, return_transfer_no: null, reject_reason: null, cancel_reason: null },
      ...{
        customer_debt: customer ? books.customers.settled(customer).current_balance : '0.00',
        credit_limit: customer?.credit_limit ?? null,
      },
      ...row,
      attachments: row.attachments.map(({ data: _, ...file }: Row) => file),
    };
  }
  const one = (c: Ctx) => find(settlements, c.req.param('id'));
  const editable = (row: Row) => {
    if (!EDITABLE.includes(row.status)) refuse(409, 'invalid_state', 'Hesablaşmanın vəziyyəti dəyişib.');
    return row;
  };

  app.post('/consignment/settlements', async (c) => {
    const me = need(c, ...USES);
    const store = find(stores, (await body(c)).location_id);
    const lines = shelfLines(store.id);
    if (lines.length === 0) refuse(409, 'nothing_at_store', 'Depozitdə mal yoxdur.');
    const waits = settlements.find((row) => row.location_id === store.id && row.status === 'pending_approval');
    if (waits) refuse(409, 'settlement_pending', 'Təsdiq gözləyən hesablaşma var.', { doc_no: waits.doc_no });
    const row: Row = {
      ...{ id: crypto.randomUUID(), doc_no: nextNo(settlements, 'KS'), status: 'draft', settlement_date: day() },
      ...{ location_id: store.id, location_name: store.name, customer_id: store.customer_id, created_by: me.id },
      ...{ customer_name: find(customers, store.customer_id).name, created_at: now(), billed_total: null, lines },
    };
    settlements.unshift(row);
    return c.json(show(row), 201);
  });
  app.get('/consignment/settlements/:id', (c) => {
    need(c, 'consignment.view', ...USES);
    return c.json(show(one(c)));
  });
  app.patch('/consignment/settlements/:id', async (c) => {
    need(c, ...USES);
    const row = editable(one(c));
    const { lines = [], ...fields } = await body(c);
    for (const { id, ...sent } of lines as Row[]) {
      const line = find(row.lines as Row[], id);
      Object.assign(line, sent);
      const gone = Number(line.returned_qty) + Number(line.damaged_qty) + Number(line.shrinkage_qty);
      const sold = Number(line.expected_qty) - Number(line.counted_qty) - gone;
      if (sold < -0.0005) refuse(422, 'bad_sold_qty', 'Rəfdə olandan çoxdur.');
      line.sold_qty = String(Math.round(sold * 1000) / 1000);
      line.line_total = dec(round2(billed(line) * Number(line.unit_price)));
    }
    const nameOf = (id: string | null | undefined) => locations.find((place) => place.id === id)?.name ?? null;
    const total = round2(sum(row.lines as Row[], (line) => billed(line) * Number(line.unit_price)));
    Object.assign(row, fields, {
      ...{ return_location_name: nameOf(fields.return_location_id), billed_total: dec(total), sold_total: dec(total) },
      extra_source_location_name: nameOf(fields.extra_source_location_id),
      cash_location_name: moneyNodes.find((node) => node.id === fields.cash_location_id)?.name ?? null,
      paid_effective: dec(Math.min(total, Number(fields.paid_now))),
      remaining: dec(Math.max(0, total - Number(fields.paid_now))),
    });
    return c.json(show(row));
  });
  app.post('/consignment/settlements/:id/submit', (c) => {
    const me = need(c, ...USES);
    const row = editable(one(c));
    Object.assign(row, { status: 'pending_approval', submitted_by_name: me.name, submitted_at: now() });
    return c.json(show(row));
  });
  app.delete('/consignment/settlements/:id', (c) => {
    need(c, ...USES);
    settlements.splice(settlements.indexOf(editable(one(c))), 1);
    return done(c);
  });

  // ---------------------------------------------------------------- photos and signatures

  for (const [kind, rows] of Object.entries({ settlements, placements })) {
    const path = `/consignment/${kind}/:id/attachments`;
    const filesOf = (c: Ctx): Row[] => {
      const owner = find(rows, c.req.param('id'));
      owner.attachments ??= [];
      return owner.attachments;
    };
    app.get(path, (c) => {
      need(c, 'consignment.view', ...USES);
      return c.json(filesOf(c).map(({ data: _, ...file }) => file));
    });
    app.post(path, async (c) => {
      need(c, ...USES);
      const { file, kind: what, signed_by_name = null } = await c.req.parseBody();
      if (!(file instanceof File) || file.size === 0) return refuse(422, 'empty_file', 'Fayl boşdur.');
      if (file.size > BIGGEST) refuse(413, 'attachment_too_large', 'Fayl çox böyükdür.');
      const kept = { id: crypto.randomUUID(), kind: what, signed_by_name };
      filesOf(c).push({ ...kept, type: file.type, data: Buffer.from(await file.arrayBuffer()) });
      return c.json(kept, 201);
    });
    app.get(`${path}/:file/file`, (c) => {
      need(c, 'consignment.view', ...USES);
      const { data, type } = find(filesOf(c), c.req.param('file'));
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
    const placement = find(placements, c.req.param('id'));
    if (placement.status !== 'in_transit') refuse(409, 'invalid_state', 'Mal artıq təhvil verilib.');
    const { lines: short = [], reason = null } = await body(c);
    if (short.length > 0 && !reason) refuse(422, 'reason_required', 'Səbəbi yazın.');
    const store = find(stores, placement.location_id);
    for (const line of placement.lines as Row[]) {
      const taken = Number(short.find((one: Row) => one.line_id === line.id)?.qty ?? line.qty);
      if (taken <= 0) continue;
      const product = find(products, line.product_id);
      const what = { product_id: product.id, location_id: warehouse.id, ref_doc_no: placement.doc_no };
      books.stock.move({ ...what, delta: -taken, reason: 'consignment_out' });
      const { id: placement_id, doc_no } = placement;
      books.deposits.place(store, product, taken, { placement_id, doc_no, unit_price: line.unit_price });
    }
    Object.assign(placement, { status: 'posted', delivered_at: now(), short_reason: reason });
    return done(c);
  });

  app.get('/ar/pay-desks', (c) => {
    need(c);
    const kinds = ['drawer', 'safe', 'petty_cash', 'bank'];
    const desks = moneyNodes.filter((node) => node.active && kinds.includes(node.kind));
    return c.json(desks.map(({ id, name, kind }) => ({ id, name, kind })));
  });
}

/*
 * Keeps documents that correct a customer's opening goods and debt, and carries them from draft to
 * posted to reversed. `read` builds a document and gathers its errors, `make` numbers and stores
 * it, and `book` writes it into the deposit and customer books, with the sign turned round for a
 * reversal. The stock and debt shown beside a document are read from those books at the time of
 * asking. The list must stay newest first, since the next number is taken from its first row.
 */
import { round3 } from '../books/stock';
import type { Company } from '../company';
import { exampleFile } from '../exampleFile';
import { at, body, type Ctx, choose, day, dec, done, find, need, now, page, type Row, refuse, sum, uuid } from '../kit';

const RIGHT = 'consignment.opening.correct';
/**
 * A product without a cost price is valued at 75 % of its sale price, so 10.00 gives 7.50. A cost
 * of 0 is kept as 0.
 */
export const costOf = (product: Row) => Number(product.cost_price ?? product.sale_price * 0.75);

/** Documents that correct the goods and the debt with which a customer began. */
export function openingCorrections({ app, tables, books }: Company) {
  const { customers, products, stores } = tables;
  const ledger = books.customers;
  tables.openingCorrections = [];
  const corrections = tables.openingCorrections;

  const numberOf = (n: number) => `DAD-${String(n).padStart(5, '0')}`;
  const shelfOf = (row: Row) => books.deposits.shelf({ store_id: row.store_id });
  const onShelf = (row: Row, productId: string): number =>
    shelfOf(row).find((one) => one.product_id === productId)?.on_hand ?? 0;
  const balanceOf = (row: Row) => Number(ledger.settled(find(customers, row.customer_id)).current_balance);
  // Quantities are signed, so goods taken off the shelf lower the sum.
  const worth = (lines: Row[], price: (line: Row) => number) => sum(lines, (line) => line.quantity * price(line));
  const atPrice = (lines: Row[]) => worth(lines, (line) => line.price);
  // Uses the product's present cost, while `atPrice` uses the price stored on the line.
  const atCost = (lines: Row[]) => worth(lines, (line) => costOf(find(products, line.product_id)));

  /** The document that was sent, and what is wrong with it. */
  function read(sent: Row) {
    const customer = customers.find((one) => one.id === sent.customer_ref);
    // A document goes to the first shop found for the customer.
    const store = stores.find((one) => one.customer_id === customer?.id);
    const errors: { code: string; message: string }[] = [];
    const wrong = (code: string, message: string) => errors.push({ code, message });
    if (!customer) wrong('customer_not_found', 'Müştəri tapılmadı');
    else if (!store) wrong('no_store', 'Müştərinin mağazası yoxdur');
    if (!String(sent.reason ?? '').trim()) wrong('reason_required', 'Səbəb yoxdur');
    // Dates are compared as text and tomorrow still passes: on 10 May, 11 May is accepted and 12
    // May is not.
    if (sent.doc_date > day(1)) wrong('future_date', 'Tarix gələcəkdədir');
    // A missing price counts as 0 here because it is filled in further down. A missing debt figure
    // becomes NaN and is reported.
    const figures = [sent.receivable_delta, ...sent.lines.flatMap((one: Row) => [one.quantity, one.price ?? 0])];
    if (figures.some((figure) => !Number.isFinite(Number(figure)))) wrong('invalid_amount', 'Rəqəm səhvdir');
    const { doc_date, reason, reference, note, receivable_delta } = sent;
    const fields: Row = {
      id: '',
      customer_id: customer?.id,
      customer_name: customer?.name,
      store_id: store?.id,
      store_name: store?.name,
      doc_date,
      reason,
      reference,
      note,
      receivable_delta: dec(receivable_delta),
    };
    fields.lines = sent.lines.map(({ product_id, quantity, price }: Row) => {
      const product = find(products, product_id);
      // Needs `fields.store_id`, so the lines are added after the other fields. The price is the
      // one sent, else the one on the shelf, else the sale price.
      const own = shelfOf(fields).find((one) => one.product_id === product_id)?.unit_price;
      return {
        id: crypto.randomUUID(),
        product_id,
        product_name: product.name_az,
        quantity,
        price: dec(price ?? own ?? product.sale_price),
      };
    });
    return { fields, errors };
  }
  function checked(sent: Row) {
    const { fields, errors } = read(sent);
    if (errors.length > 0) refuse(422, 'validation_failed', 'Sənəddə səhv var', { errors });
    // The empty id has to go: `make` and the PUT spread these fields over a row and would
    // otherwise wipe its real id.
    const { id: _, ...rest } = fields;
    return rest;
  }

  const missing = (row: Row, sign: number) =>
    row.lines
      .map(({ product_id, product_name, quantity }: Row) => ({
        product_id,
        product_name,
        on_shelf: String(onShelf(row, product_id)),
        change: String(sign * quantity),
      }))
      .filter(({ on_shelf, change }: Row) => Number(on_shelf) + Number(change) < -0.0005);
  /** Writes the document into the books, or with −1 takes it back. */
  function book(row: Row, sign: 1 | -1) {
    // The shelf is checked for the whole document before the first write, so a shortage leaves the
    // books untouched.
    const short = missing(row, sign);
    if (short.length > 0) refuse(409, 'insufficient_shelf', 'Rəfdə bu qədər mal yoxdur', { products: short });
    const store = find(stores, row.store_id);
    const paper = { doc_no: row.doc_no };
    for (const { product_id, quantity, price } of row.lines) {
      const change = round3(sign * quantity);
      const product = find(products, product_id);
      // The sign decides the direction: a quantity of -2 takes two pieces when posted and puts two
      // back when reversed. A reversal adds opposite entries and does not delete the first ones.
      if (change > 0) {
        books.deposits.place(store, product, change, { ...paper, unit_price: price }, 'consignment_opening');
      } else books.deposits.take(store.id, product_id, -change, 'consignment_opening_reversal', paper);
    }
    const customer = find(customers, row.customer_id);
    // A debt change of -15 is booked as a receipt of 15 when posted and as a new debt of 15 when
    // reversed. With 0 neither branch runs.
    const debt = sign * Number(row.receivable_delta);
    if (debt > 0) ledger.owe(customer, { id: crypto.randomUUID(), amount: dec(debt), opening: true });
    if (debt < 0) {
      ledger.payOldest(ledger.receive(customer, -debt, { id: crypto.randomUUID(), method: 'opening' }));
    }
  }

  // An undefined field is dropped from JSON, so the list goes out without its lines.
  const listed = (row: Row) => ({ ...row, value_at_price: dec(atPrice(row.lines)), lines: undefined });
  // The "now" figures come from the books and move on with later documents. A draft has no line
  // cost yet, and the attachments are listed without their bytes.
  const shown = (row: Row) => {
    const shelf = shelfOf(row);
    return {
      ...row,
      value_at_price: dec(atPrice(row.lines)),
      value_at_cost: dec(atCost(row.lines)),
      shelf_units_now: String(round3(sum(shelf, (one) => one.on_hand))),
      shelf_value_now: dec(sum(shelf, (one) => one.value)),
      receivable_now: dec(balanceOf(row)),
      lines: row.lines.map((line: Row) => ({
        ...line,
        on_shelf_now: String(onShelf(row, line.product_id)),
        line_cost: row.status === 'draft' ? null : dec(atCost([line])),
      })),
      attachments: row.attachments.map(({ data, ...file }: Row) => file),
    };
  };
  const make = (fields: object): Row => {
    // Cuts off "DAD-" and counts on: after "DAD-00060" comes "DAD-00061", and an empty list starts
    // at 1.
    const doc_no = numberOf(1 + Number(corrections[0]?.doc_no.slice(4) ?? 0));
    // `fields` comes last, so the seeded documents can set their own id, status and creation time.
    const row = { id: crypto.randomUUID(), doc_no, status: 'draft', attachments: [], created_at: now(), ...fields };
    corrections.unshift(row);
    return row;
  };

  // ---------------------------------------------------------------- of the past months; the books hold what came of them

  const REASONS = [
    'Üzləşmədə fərq çıxdı',
    'Mal iki dəfə yazılmışdı',
    'Köhnə proqramda səhv say',
    'Borc düz köçürülməyib',
  ];
  const STATES = ['posted', 'posted', 'reversed', 'posted', 'draft'];
  // Runs from the oldest to the newest, because `make` puts each row in front and numbers upwards.
  // These rows do not go through `book`.
  for (let n = 0; n < 60; n++) {
    const store = stores[(n * 7) % stores.length];
    const customer = find(customers, store.customer_id);
    // Takes one or two products from a shifting start: `n` = 5 asks for positions 2 and 3. On a
    // short shelf the result may be empty.
    const goods = books.deposits.shelf({ store_id: store.id }).slice(n % 3, (n % 3) + 1 + (n % 2));
    const status = n === 59 ? 'draft' : STATES[n % STATES.length];
    // Goes from 90 days ago at `n` = 0 to 2 days ago at `n` = 59, so that a reversal one day later
    // is still in the past.
    const days = Math.floor((n - 60) * 1.5);
    make({
      id: uuid(`opening correction ${n}`),
      status,
      doc_date: day(days),
      created_at: at(days, '11:30'),
      customer_id: customer.id,
      customer_name: customer.name,
      store_id: store.id,
      store_name: store.name,
      reason: REASONS[n % 4],
      reference: n % 3 ? null : `Akt ${n + 12}`,
      note: null,
      receivable_delta: dec(n % 4 === 3 || goods.length === 0 ? -(20 + n * 1.5) : 0),
      lines: goods.map(({ product_id, product_name, unit_price }, i) => ({
        id: uuid(`line of opening correction ${n}.${i}`),
        product_id,
        product_name,
        quantity: String(i ? 1 : -1 - (n % 2)),
        price: dec(unit_price),
      })),
      attachments: n % 4 === 3 ? [exampleFile(`photo of correction ${n}`, 'uzlesme-akti', -days)] : [],
      ...(status === 'reversed' && { reversed_at: at(days + 1, '09:20'), reversal_reason: 'Səhv müştəriyə yazılıb' }),
    });
  }

  // ---------------------------------------------------------------- endpoints

  const path = '/consignment/opening-corrections';
  const one = (c: Ctx) => {
    need(c, RIGHT);
    return find(corrections, c.req.param('id'));
  };
  // Gate for changing, posting and deleting a document and for removing its files: once posted, it
  // can just be reversed.
  const draft = (c: Ctx) => {
    const row = one(c);
    return row.status === 'draft' ? row : refuse(409, 'not_draft', 'Sənəd artıq qaralama deyil.');
  };
  const post = (row: Row) => {
    // Booked first, so that a refusal leaves the document a draft.
    book(row, 1);
    row.status = 'posted';
  };

  app.get(path, (c) => {
    need(c, RIGHT);
    const search = ['doc_no', 'customer_name', 'reference', 'reason'];
    return page(c, choose(c, corrections, { search, filters: ['status'], date: 'doc_date' }), {}, listed);
  });
  app.get(`${path}/:id`, (c) => c.json(shown(one(c))));
  app.post(path, async (c) => {
    need(c, RIGHT);
    const sent = (await body(c)) as Row;
    if (c.req.query('dry_run') === 'true') {
      const { fields, errors } = read(sent);
      // Without a shop there is no shelf to calculate with, so just the errors are returned.
      if (!fields.store_id) return c.json({ ok: false, items: [], errors });
      const short = missing(fields, 1).map(({ product_name }: Row) => ({
        code: 'insufficient_shelf',
        message: product_name,
      }));
      const [shelf, debt] = [shelfOf(fields), balanceOf(fields)];
      const [units, value] = [sum(shelf, (row) => row.on_hand), sum(shelf, (row) => row.value)];
      const [more, worth] = [sum(fields.lines as Row[], (line) => line.quantity), atPrice(fields.lines)];
      // Shows the effect without writing it. With 200.00 on the shelf and 50.00 owed, two pieces
      // fewer at 10.00 and 20.00 more debt give 180.00 and 70.00, and the total stays 250.00.
      const owed = debt + Number(fields.receivable_delta);
      const item = {
        shelf_units_before: String(round3(units)),
        shelf_units_after: String(round3(units + more)),
        shelf_value_before: dec(value),
        shelf_value_after: dec(value + worth),
        receivable_before: dec(debt),
        receivable_after: dec(owed),
        total_before: dec(value + debt),
        total_after: dec(value + worth + owed),
      };
      // However many products are short, one shortage is reported.
      const all = [...errors, ...short.slice(0, 1)];
      return c.json({ ok: all.length === 0, items: [item], errors: all });
    }
    // The row is made before posting because the books need its number.
    const row = make(checked(sent));
    try {
      if (c.req.query('post') === 'true') post(row);
    } catch (e) {
      // `make` has put the row in front, and nothing is awaited in between, so the first row is
      // still this one.
      corrections.shift(); // all or nothing
      throw e;
    }
    return c.json({ created: [{ id: row.id }] }, 201);
  });
  app.put(`${path}/:id`, async (c) => {
    const row = draft(c);
    // Replaces the sent fields and all lines, which get new ids; the number, status and
    // attachments stay.
    Object.assign(row, checked((await body(c)) as Row));
    return done(c);
  });
  app.post(`${path}/:id/post`, (c) => {
    post(draft(c));
    return done(c);
  });
  app.post(`${path}/:id/reverse`, async (c) => {
    const row = one(c);
    const { reason } = await body(c);
    if (row.status !== 'posted') refuse(409, 'not_posted', 'Sənəd keçirilməyib.');
    if (!reason) refuse(422, 'reason_required', 'Səbəb yoxdur');
    // May refuse when goods that the document added have left the shelf since. The status changes
    // after that, so a refused reversal stays posted.
    book(row, -1);
    Object.assign(row, { status: 'reversed', reversed_at: now(), reversal_reason: reason });
    return done(c);
  });
  app.delete(`${path}/:id`, (c) => {
    corrections.splice(corrections.indexOf(draft(c)), 1);
    return done(c);
  });

  app.post(`${path}/:id/attachments`, async (c) => {
    const row = one(c);
    const { file } = await c.req.parseBody();
    // A form field may be missing or plain text; neither is a `File`, so both are refused together
    // with an empty file.
    if (!(file instanceof File) || file.size === 0) return refuse(422, 'empty_file', 'Fayl boşdur.');
    const data = Buffer.from(await file.arrayBuffer());
    const kept = { id: crypto.randomUUID(), filename: file.name, mime_type: file.type, size_bytes: file.size };
    // The bytes stay on the row, and the answer carries just the description. Files may be added
    // in any status, but removed from a draft only.
    row.attachments = [...row.attachments, { ...kept, data }];
    return c.json(kept, 201);
  });
  // Searches within the one document, so a file can't be reached through another document's id.
  const fileOf = (c: Ctx, row: Row) => find<Row>(row.attachments, c.req.param('file'));
  app.get(`${path}/:id/attachments/:file/file`, (c) => {
    const { data, mime_type } = fileOf(c, one(c));
    return c.body(data, 200, { 'Content-Type': mime_type });
  });
  app.delete(`${path}/:id/attachments/:file`, (c) => {
    const row = draft(c);
    const file = fileOf(c, row);
    row.attachments = row.attachments.filter((each: Row) => each !== file);
    return done(c);
  });
}

/*
 * Keeps write-off documents: goods taken out of a place for a purpose, perhaps charged to an
 * employee or customer, with files attached. A document goes from draft to posted to cancelled;
 * posting takes the goods from the stock book and fixes their cost, and cancelling puts them back
 * at that same cost. A draft may be edited or deleted, a posted one only cancelled. List, export
 * and report share one set of filters, and amounts of money are blanked for those without the
 * right to see costs.
 */
import type { Company } from '../company';
import { exampleFile } from '../exampleFile';
import {
  body,
  type Ctx,
  choose,
  day,
  dec,
  done,
  find,
  may,
  need,
  nextNo,
  now,
  page,
  past,
  type Row,
  refuse,
  sum,
  uuid,
} from '../kit';
import { PEOPLE, type Person } from '../people';
import { sheet } from '../sheet';
import { docDate, mustBeOpen } from './days';

const READ = ['stock.read', 'inventory.writeoff.create'];
const WRITE = 'inventory.writeoff.create';
const POST = 'inventory.writeoff.post';
/**
 * In bytes, so 10 MiB for a single file.
 */
const LARGEST = 10 * 1024 * 1024;
/**
 * Serves both as the fields of a list row and, without the leading id, as the headings of the
 * export, so the order matters.
 */
const LIST = 'id doc_no status doc_date location_name category_name person_name note total'.split(' ');
const MONTHS = 'Yanvar Fevral Mart Aprel May İyun İyul Avqust Sentyabr Oktyabr Noyabr Dekabr'.split(' ');

/** Goods that leave the stock without a sale, each for a purpose with its account. */
export function writeoffs(company: Company) {
  const { app, tables, books } = company;
  const { products, locations, employees, customers } = tables;
  const purposes = tables.expenseCategories;
  tables.writeOffs = examples(company);

  // A cost fixed on the line wins over the product's present one. A draft line has none, so its
  // total follows the price until posting. Null means that no cost is known.
  const costOf = (line: Row) =>
    line.unit_cost ?? products.find((one) => one.id === line.product_id)?.cost_price ?? null;
  // Number(null) is 0, so a line without a cost adds nothing: 2 at 3.50 and one with no cost make
  // 7.
  const totalOf = ({ lines }: Row) => dec(sum(lines, (line: Row) => Number(costOf(line)) * Number(line.qty)));
  /** What the goods have cost is not for everybody. */
  const shown = (row: Row, person: Person): Row => {
    const purpose = purposes.find((one) => one.id === row.category_id);
    // Without a person_type this falls to the customers, where a null person_id finds nobody and
    // the name stays null.
    const people = row.person_type === 'employee' ? employees : customers;
    return {
      ...row,
      location_name: locations.find((one) => one.id === row.location_id)?.name ?? null,
      category_name: purpose?.name ?? null,
      account_code: purpose?.account_code ?? null,
      account_name: purpose?.account_name ?? null,
      person_name: people.find((one) => one.id === row.person_id)?.name ?? null,
      total: may(person, 'inventory.cost.view') ? totalOf(row) : null,
    };
  };
  // The attachments and lines have to come after the spread, as they replace the raw ones: the
  // file bytes are dropped and unit costs hidden where the right is missing. in_stock is the level
  // now, not the one at posting.
  const whole = (row: Row, person: Person) => ({
    ...shown(row, person),
    attachments: row.attachments.map(({ data, ...file }: Row) => file),
    lines: row.lines.map((line: Row) => {
      const product = products.find((one) => one.id === line.product_id);
      return {
        ...line,
        product_name: product?.name_az ?? null,
        barcode: product?.barcode ?? null,
        unit: product?.unit ?? null,
        unit_cost: may(person, 'inventory.cost.view') ? costOf(line) : null,
        in_stock: books.stock.qty(line.product_id, row.location_id),
      };
    }),
  });
  // Newest first. The row must already have its history array, which is why creating fills it in
  // before logging.
  const log = (row: Row, action: string, person: Person, meta: object | null = null) =>
    row.history.unshift({ action, meta, by_name: person.name, at: now() });
  const one = (c: Ctx) => find(tables.writeOffs, c.req.param('id'));
  // Hands the row back so that a caller can find and check it in one step.
  const draft = (row: Row) => {
    if (row.status !== 'draft') refuse(409, 'not_draft', 'Yalnız qaralama dəyişir.');
    return row;
  };

  const asked = (c: Ctx) =>
    choose(c, tables.writeOffs, {
      search: ['doc_no', 'note'],
      filters: ['status', 'location_id', 'category_id'],
      date: 'doc_date',
    });
  app.get('/inventory/write-offs', (c) => {
    const me = need(c, ...READ);
    const found = asked(c).map((row) => shown(row, me));
    const total_cost = may(me, 'inventory.cost.view') ? dec(sum(found, (row) => row.total)) : null;
    // Narrowing to LIST also keeps the lines, with their costs, and the file bytes out of the
    // answer, since shown copies the whole row.
    return page(c, found, { total_count: found.length, total_cost }, (row) =>
      Object.fromEntries(LIST.map((name) => [name, row[name]])),
    );
  });
  app.get('/inventory/write-offs/export', (c) => {
    const me = need(c, ...READ);
    return sheet(c, [LIST.slice(1), ...asked(c).map((row) => LIST.slice(1).map((name) => shown(row, me)[name]))]);
  });

  const report = (c: Ctx, me: Person) => {
    const groups = new Map<string, { key: string; label: string; documents: Set<string>; qty: number; cost: number }>();
    // Drafts haven't left the stock and cancelled ones have come back, so only posted documents
    // count.
    for (const row of asked(c).filter(({ status }) => status === 'posted')) {
      const { category_name, person_name } = shown(row, me);
      for (const line of row.lines) {
        // All four groupings are laid out and the query picks one; no group means month, an
        // unknown one gives a group for each document. A doc_date of 2025-03-14 has the key
        // 2025-03 and the label Mart 2025.
        const [key, label] = {
          month: [
            row.doc_date.slice(0, 7),
            `${MONTHS[Number(row.doc_date.slice(5, 7)) - 1]} ${row.doc_date.slice(0, 4)}`,
          ],
          purpose: [row.category_id, category_name],
          person: [row.person_id ?? 'none', person_name ?? '—'],
          product: [line.product_id, products.find((p) => p.id === line.product_id)?.name_az ?? '—'],
        }[c.req.query('group') ?? 'month'] ?? [row.id, row.doc_no];
        const group = groups.get(key) ?? { key, label, documents: new Set(), qty: 0, cost: 0 };
        // A set, so a document with three lines in the same group counts once. By product, a
        // document counts in the group of each product it lists, so the docs column can add up to
        // more than there are documents.
        group.documents.add(row.id);
        group.qty += Number(line.qty);
        group.cost += Number(line.qty) * Number(costOf(line));
        groups.set(key, group);
      }
    }
    return [...groups.values()].map(({ documents, qty, cost, ...group }) => ({
      ...group,
      docs: documents.size,
      qty: dec(qty, 3),
      cost: may(me, 'inventory.cost.view') ? dec(cost) : null,
    }));
  };
  app.get('/inventory/write-offs/report', (c) => c.json(report(c, need(c, ...READ))));
  app.get('/inventory/write-offs/report/export', (c) =>
    sheet(c, [
      ['label', 'docs', 'qty', 'cost'],
      ...report(c, need(c, ...READ)).map((row) => [row.label, row.docs, row.qty, row.cost]),
    ]),
  );
  // Has to stay after the export and report routes: the router goes by order of registration, and
  // :id would match those words too.
  app.get('/inventory/write-offs/:id', (c) => {
    const me = need(c, ...READ);
    return c.json(whole(one(c), me));
  });

  // ---------------------------------------------------------------- writing

  const checked = (me: Person, sent: Row, old?: Row) => {
    const { location_id, category_id, person_type = null, person_id = null, note = null, lines = [] } = sent;
    const place = locations.find((row) => row.id === location_id);
    // An unknown place has no type and is refused by this same test.
    if (!['warehouse', 'store'].includes(place?.location_type)) refuse(422, 'bad_location', 'Anbar seçilməyib.');
    const purpose = purposes.find((row) => row.id === category_id);
    // A purpose that has been switched off is still accepted if the draft already has it, so that
    // an old draft can be saved.
    if (!purpose?.active && category_id !== old?.category_id) refuse(422, 'bad_purpose', 'Məqsəd seçilməyib.');
    // An unknown person_type gives an empty list, so the next check refuses it along with an
    // unknown person.
    const people: Row[] = { employee: employees, customer: customers }[person_type as string] ?? [];
    if (person_type && !people.some((row) => row.id === person_id)) refuse(422, 'bad_person', 'Şəxs seçilməyib.');
    if (lines.length === 0 || lines.some((line: Row) => !(Number(line.qty) > 0))) {
      refuse(422, 'bad_qty', 'Say sıfırdan böyük olmalıdır.');
    }
    // Lines are built anew on every save with new ids, so a line's id doesn't outlive an edit. A
    // cost sent by the client is ignored.
    return {
      doc_date: docDate(tables, me, 'stock_writeoff', sent.doc_date, old?.doc_date),
      location_id,
      category_id,
      person_type,
      person_id,
      note,
      lines: lines.map(({ product_id, qty }: Row) => ({
        id: crypto.randomUUID(),
        product_id: find(products, product_id).id,
        qty: dec(qty, 3),
        unit_cost: null, // as long as it is a draft, today's
      })),
    };
  };
  /** The goods leave at what they cost now. */
  function book(row: Row, me: Person) {
    // Checked here and not only at the route, because creating with post set gets this far with a
    // need for WRITE alone.
    if (!may(me, POST)) refuse(403, 'post_forbidden', 'Silinməni keçirməyə icazəniz yoxdur.');
    // Also keeps a document from being posted twice, which would take the goods out twice.
    draft(row);
    mustBeOpen(tables, row.doc_date);
    if (!purposes.find((one) => one.id === row.category_id)?.account_id) {
      refuse(409, 'purpose_without_account', 'Məqsədin xərc hesabı yoxdur.');
    }
    const name = (line: Row) => find(products, line.product_id).name_az;
    // Only a missing cost stops the posting; a cost of 0 is a known one and passes. The refusal
    // names all such products at once.
    const free = row.lines.filter((line: Row) => costOf(line) === null).map(name);
    if (free.length > 0) refuse(409, 'no_cost', 'Məhsulun maya dəyəri yoxdur.', { products: free });
    // The last check before anything changes: past this point the lines are booked one by one.
    books.stock.mustHave(row.location_id, row.lines);
    for (const line of row.lines) {
      // Written to the line before the move, so the document and the book carry the same cost and
      // later price changes don't reach it.
      line.unit_cost = costOf(line);
      const { product_id, qty, unit_cost } = line;
      const what = { product_id, location_id: row.location_id, ref_doc_no: row.doc_no, user_name: me.name };
      books.stock.move({ ...what, delta: -Number(qty), reason: 'writeoff', unit_price: unit_cost });
    }
    // Takes the number behind the two letters and the dash: SL-1058 gives JR-1058. A longer prefix
    // would need another cut.
    const journal_no = `JR-${row.doc_no.slice(3)}`;
    Object.assign(row, { status: 'posted', posted_at: now(), posted_by_name: me.name, journal_no });
    log(row, 'post', me);
  }

  app.post('/inventory/write-offs', async (c) => {
    const me = need(c, WRITE);
    const sent = (await body(c)) as Row;
    const doc_no = nextNo(tables.writeOffs, 'SL');
    // blank comes first so that the fields after it win; the two arrays are made here so that no
    // documents share them.
    const row: Row = { ...blank, id: crypto.randomUUID(), doc_no, ...checked(me, sent), attachments: [], history: [] };
    log(row, 'create', me);
    // Booked before the row enters the table, so if posting is refused, no draft is left behind
    // either.
    if (sent.post) book(row, me);
    tables.writeOffs.unshift(row);
    return c.json(whole(row, me), 201);
  });
  app.put('/inventory/write-offs/:id', async (c) => {
    const me = need(c, WRITE);
    const row = draft(one(c));
    // As checked runs first, a refused edit changes nothing. The old row goes along for its date
    // and purpose.
    Object.assign(row, checked(me, (await body(c)) as Row, row));
    log(row, 'edit', me);
    return c.json(whole(row, me));
  });
  app.post('/inventory/write-offs/:id/post', (c) => {
    const me = need(c, WRITE, POST);
    const row = one(c);
    book(row, me);
    return c.json(whole(row, me));
  });
  app.post('/inventory/write-offs/:id/cancel', async (c) => {
    const me = need(c, POST);
    const row = one(c);
    // A draft has moved no goods, so it is deleted instead, and a second cancelling would bring
    // the goods back twice.
    if (row.status !== 'posted') refuse(409, 'not_posted', 'Yalnız keçirilmiş silinmə ləğv olunur.');
    const { reason } = await body(c);
    if (!String(reason ?? '').trim()) refuse(422, 'reason_required', 'Səbəb yazılmayıb.');
    // Comes back at the cost fixed on posting, not today's, so the two movements cancel out in
    // value as well as quantity.
    for (const { product_id, qty, unit_cost } of row.lines) {
      const what = { product_id, location_id: row.location_id, ref_doc_no: row.doc_no, user_name: me.name };
      books.stock.move({ ...what, delta: Number(qty), reason: 'writeoff_cancel', unit_price: unit_cost });
    }
    const by = { cancelled_at: now(), cancelled_by_name: me.name, cancel_reason: reason };
    // The journal number stays and the reversal is named after it: JR-1058 becomes JR-1058/L.
    Object.assign(row, { status: 'cancelled', ...by, reversal_no: `${row.journal_no}/L` });
    log(row, 'cancel', me, { reason });
    return c.json(whole(row, me));
  });
  app.delete('/inventory/write-offs/:id', (c) => {
    need(c, WRITE);
    const row = draft(one(c));
    // Needs the very object from the table: for a copy indexOf would give -1, and splice would
    // remove the last document.
    tables.writeOffs.splice(tables.writeOffs.indexOf(row), 1);
    return done(c);
  });

  // ---------------------------------------------------------------- photos of the act

  app.post('/inventory/write-offs/:id/attachments', async (c) => {
    const me = need(c, WRITE);
    const row = one(c);
    // Files may still be added after posting, but removed only from a draft, so what was attached
    // to a posted document stays with it.
    if (row.status === 'cancelled') refuse(409, 'cancelled', 'Silinmə ləğv edilib.');
    const { file } = await c.req.parseBody();
    // A form field may also arrive as plain text, so the type is tested before the size.
    if (!(file instanceof File) || file.size === 0) return refuse(422, 'empty_file', 'Fayl boşdur.');
    if (file.size > LARGEST) return refuse(413, 'attachment_too_large', 'Fayl çox böyükdür.');
    const data = new Uint8Array(await file.arrayBuffer());
    // The description is kept apart from the bytes so that it alone can be sent back; the bytes
    // are joined to it only in the stored row.
    const kept = { id: crypto.randomUUID(), filename: file.name, mime_type: file.type, size_bytes: file.size };
    row.attachments.push({ ...kept, data });
    log(row, 'attach', me, { file: file.name });
    return c.json(kept, 201);
  });
  app.get('/inventory/write-offs/:id/attachments/:file', (c) => {
    need(c, ...READ);
    const file = find<Row>(one(c).attachments, c.req.param('file'));
    if (!file.data) return refuse(404, 'attachment_missing', 'Fayl serverdə yoxdur.');
    return c.body(file.data, 200, { 'Content-Type': file.mime_type });
  });
  app.delete('/inventory/write-offs/:id/attachments/:file', (c) => {
    const me = need(c, WRITE);
    const row = draft(one(c));
    const file = find<Row>(row.attachments, c.req.param('file'));
    row.attachments.splice(row.attachments.indexOf(file), 1);
    log(row, 'detach', me, { file: file.filename });
    return done(c);
  });
}

/**
 * What a document holds before posting and cancelling fill it in. Only plain values stand here, so
 * a spread is a full copy; an array would be shared by all documents.
 */
const blank = {
  status: 'draft',
  posted_at: null,
  posted_by_name: null,
  journal_no: null,
  cancelled_at: null,
  cancelled_by_name: null,
  cancel_reason: null,
  reversal_no: null,
};

function examples({ tables, books }: Company): Row[] {
  const { products, locations, employees, customers, expenseCategories: purposes } = tables;
  const [storekeeper, manager] = ['storekeeper', 'owner'].map((key) => PEOPLE.find((one) => one.key === key)?.name);
  return Array.from({ length: 16 }, (_, i): Row => {
    // The three newest are drafts, numbers 5 and 11 are cancelled and the rest posted. At six days
    // apart they reach 90 days back.
    const status = i < 3 ? 'draft' : i % 6 === 5 ? 'cancelled' : 'posted';
    const age = i * 6;
    const made = past(-age, '15:20');
    const doc_no = `SL-${1058 - i}`;
    // Numbers 3, 8 and 13 go to the fifth place, the others to the first three in turn, so at
    // least five places are needed.
    const place = locations[i % 5 === 3 ? 4 : i % 3];
    // Two to four neighbouring products, further along for each document: number 4 takes those at
    // 32 to 34. Products without a cost are left out, as posting would refuse them.
    const lines = products
      .slice(20 + i * 3, 22 + i * 3 + (i % 3))
      .filter((product) => product.cost_price !== null)
      .map((product, n) => ({
        id: uuid(`write-off line ${i}.${n}`),
        product_id: product.id,
        qty: dec(product.unit === 'kg' ? 1.25 : 1 + ((i + n) % 4), 3),
        unit_cost: status === 'draft' ? null : product.cost_price,
      }));
    // Drafts leave no trace in the book. A cancelled one is told out and back in, which adds up to
    // nothing.
    if (status !== 'draft') {
      for (const { product_id, qty, unit_cost } of lines) {
        const what = { product_id, location_id: place.id, ref_doc_no: doc_no, unit_price: unit_cost, ts: made };
        books.stock.tell({ ...what, delta: -Number(qty), reason: 'writeoff', user_name: manager });
        if (status === 'cancelled') {
          books.stock.tell({ ...what, delta: Number(qty), reason: 'writeoff_cancel', user_name: manager });
        }
      }
    }
    // Every other document names a person, by turns an employee and a customer. They are picked at
    // index 2 + i, so the employees must reach index 15 and the customers 17.
    const person_type = [null, 'employee', null, 'customer'][i % 4];
    const people = person_type === 'employee' ? employees : customers;
    // The journal number repeats the document's own, as book would make it.
    const posted = { posted_at: made, posted_by_name: manager, journal_no: `JR-${1058 - i}` };
    const cancelled = {
      cancelled_at: past(-age, '17:05'),
      cancelled_by_name: manager,
      cancel_reason: 'Səhv məhsul seçilib',
      reversal_no: `JR-${1058 - i}/L`,
    };
    // The order of the spreads counts: posted and cancelled come last to replace the nulls from
    // blank, and a false spreads nothing. A cancelled document gets both. The history is written
    // newest first, the way log keeps it.
    return {
      ...blank,
      id: uuid(`write-off ${i}`),
      doc_no,
      status,
      doc_date: day(-age),
      location_id: place.id,
      // the second draft is for a purpose without an account
      category_id: (i === 1 ? purposes.find((one) => one.active && !one.account_id) : purposes[5 + (i % 3)])?.id,
      person_type,
      person_id: person_type && people[2 + i].id,
      note: i % 3 === 0 ? 'Saxlama müddəti bitib, akt əlavə olunub' : null,
      lines,
      attachments: i % 4 === 0 ? [exampleFile(`write-off file ${i}`, `akt ${doc_no}`, age)] : [],
      history: [
        ...(status === 'cancelled'
          ? [
              {
                action: 'cancel',
                meta: { reason: cancelled.cancel_reason },
                by_name: manager,
                at: cancelled.cancelled_at,
              },
            ]
          : []),
        ...(status === 'draft' ? [] : [{ action: 'post', meta: null, by_name: manager, at: made }]),
        { action: 'create', meta: null, by_name: storekeeper, at: past(-age, '14:50') },
      ],
      ...(status !== 'draft' && posted),
      ...(status === 'cancelled' && cancelled),
    };
  });
}

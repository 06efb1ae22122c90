/*
 * Brings goods that already stood in customers' shops into the deposit books and takes their value
 * off the customers' debts. An import runs through `read`, which sorts lines into entries and
 * errors, then `report`, which computes figures without writing, and finally `book`. Lots, new
 * shops and payments carry the batch's id in `opening_batch`, and `rollBack` finds them by it. The
 * batch list is kept newest first, and three past batches are seeded before the endpoints are
 * registered.
 */
import type { Company } from '../company';
import {
  at,
  type Ctx,
  day,
  dec,
  done,
  find,
  groups,
  need,
  nextNo,
  now,
  Refusal,
  type Row,
  refuse,
  sum,
  uuid,
} from '../kit';
import { readSheet, sheet } from '../sheet';
import { costOf } from './openingCorrections';

type Line = Record<string, string>;
type Issue = { row: number; line: number; external_ref: string | null; field: string; message: string };
/**
 * `store` is the shop's name, not its row, because the shop may not exist until `book` creates it.
 */
type Entry = { customer: Row; store: string; product: Row; qty: number; price: number; ref: string | null };

const COLUMNS = ['customer', 'store', 'barcode', 'quantity', 'price', 'external_ref'];

/** What stood in the customers' shops when the company began to keep it here: files of it, and what they have brought. */
export function depositOpening({ app, tables, books }: Company) {
  const { customers, products, stores, depositLots, depositMoves } = tables;
  const ledger = books.customers;
  tables.openingBatches = [];
  const batches = tables.openingBatches;

  /** The person must be the company's owner or an administrator. */
  const office = (c: Ctx) => {
    // The right alone is not enough; the role is checked as well.
    const me = need(c, 'admin.settings');
    if (!['owner', 'admin'].includes(me.role)) refuse(403, 'owner_only', 'Bunu yalnız sahibkar edə bilər.');
    return me;
  };

  function read(lines: Line[]) {
    const errors: Issue[] = [];
    const entries: Entry[] = [];
    let skipped = 0;
    // References from posted batches. A line that carries one is counted as skipped, so a file can
    // be sent again with new lines added.
    const known = new Set(batches.filter(({ status }) => status === 'posted').flatMap(({ refs }) => refs));
    lines.forEach((line, i) => {
      const ref = line.external_ref || null;
      const customer = customers.find((one) => [one.doc_no, one.name].includes(line.customer));
      // The barcode is compared as text, since a file may deliver it as a number. A product
      // without a barcode can't match an empty cell.
      const product = products.find((one) => one.barcode && one.barcode === String(line.barcode));
      // An empty price falls back to the product's sale price. Text that is no number becomes NaN
      // and is caught by the negated tests below.
      const [qty, price] = [Number(line.quantity), Number(line.price || product?.sale_price)];
      const wrong = (field: string, message: string) =>
        errors.push({ row: i + 2, line: 1, external_ref: ref, field, message });
      // The skip test comes first, so a line already posted is not reported even if its product
      // has since gone. A line gets at most one error, from the first check it fails.
      if (ref && known.has(ref)) skipped++;
      else if (!customer) wrong('customer', 'Müştəri tapılmadı');
      else if (!product) wrong('barcode', 'Barkod kataloqda yoxdur');
      else if (!(qty > 0)) wrong('quantity', 'Say sıfırdan böyük olmalıdır');
      else if (!(price >= 0)) wrong('price', 'Qiymət oxunmur');
      else entries.push({ customer, store: line.store || customer.name, product, qty, price, ref });
    });
    return { errors, entries, skipped };
  }
  const storeOf = ({ customer, store }: Entry) =>
    stores.find((one) => one.customer_id === customer.id && one.name === store);

  // The goods' value at price is also what comes off the debt. Six pieces at 10.00 and seven at
  // 12.00 make 144.00; with 200.00 owed, 56.00 remains. The remainder goes negative when the goods
  // are worth more than the debt.
  const figures = (entries: Entry[], open: number) => {
    const value = sum(entries, ({ qty, price }) => qty * price);
    return {
      lines: entries.length,
      units: String(sum(entries, ({ qty }) => qty)),
      open_receivable: dec(open),
      receivable_offset: dec(value),
      remaining_receivable: dec(open - value),
      value_at_cost: dec(sum(entries, ({ qty, product }) => qty * costOf(product))),
      value_at_price: dec(value),
    };
  };
  // One entry for each shop. The customer's id is in the key because two customers may have shops
  // of the same name.
  const shops = (entries: Entry[]) =>
    groups(entries, ({ customer, store }) => `${customer.id} ${store}`).map(([, [first]]) => first);
  function report({ errors, entries, skipped }: ReturnType<typeof read>, as_of: string) {
    const owed = (customer: Row) => Number(ledger.settled(customer).debt_amount);
    const clients = groups(entries, ({ customer }) => customer.id).map(([customer_id, own]) => ({
      customer_id,
      customer_name: own[0].customer.name,
      skipped: 0,
      stores: shops(own).map((entry) => ({ name: entry.store, new: !storeOf(entry) })),
      ...figures(own, owed(own[0].customer)),
    }));
    // The open debt is summed over the clients, not the lines, so a customer with many lines is
    // counted once.
    const totals = {
      ...figures(
        entries,
        sum(clients, (client) => client.open_receivable),
      ),
      clients: clients.length,
      placements: shops(entries).length,
      skipped,
      new_stores: shops(entries).filter((entry) => !storeOf(entry)).length,
    };
    return { ok: errors.length === 0, error_count: errors.length, errors, as_of, totals, clients };
  }

  /** Puts the goods on the shelves. They were sold on paper before, so their value comes off the customers' debts. */
  function book(entries: Entry[], as_of: string, totals: object, created_at = now()): Row {
    // Goods are booked line by line, debts afterwards once per customer. The caller must have
    // refused a file with errors before this point.
    const batch: Row = { id: crypto.randomUUID(), batch_no: nextNo(batches, 'IQ'), status: 'posted', created_at };
    batch.doc_no = batch.batch_no;
    for (const entry of entries) {
      const { customer, product, qty, price } = entry;
      const made = { id: crypto.randomUUID(), name: entry.store, customer_id: customer.id, opening_batch: batch.id };
      // The shop is looked up anew for each line, so a second line for a new shop finds the one
      // just pushed. `Object.assign` returns `made` itself, which lets the next line tell a new
      // shop by identity.
      const store = storeOf(entry) ?? Object.assign(made, { active: true, deposit_limit: null });
      if (store === made) stores.push(made);
      customer.works_with_deposit = true;
      const delivery = { doc_no: batch.batch_no, ts: `${as_of}T08:00:00.000Z`, unit_price: dec(price) };
      const lot = books.deposits.place(store, product, qty, delivery, 'consignment_opening');
      // `opened` keeps the starting quantity; `rollBack` compares it with what remains.
      Object.assign(lot, { opening_batch: batch.id, opened: qty });
    }
    for (const [, own] of groups(entries, ({ customer }) => customer.id)) {
      // One receipt covers all the customer's goods in the batch, and the batch's id on it lets
      // `rollBack` undo it.
      const offset = sum(own, ({ qty, price }) => qty * price);
      const fields = { id: crypto.randomUUID(), method: 'opening', created_at, opening_batch: batch.id };
      ledger.payOldest(ledger.receive(own[0].customer, offset, fields));
    }
    const refs = entries.flatMap(({ ref }) => ref ?? []);
    batches.unshift(Object.assign(batch, { as_of, rolled_back_at: null, totals, refs }));
    return batch;
  }
  function rollBack(batch: Row) {
    const of = (row: Row) => row.opening_batch === batch.id;
    const lots = depositLots.filter(of);
    // Checked before anything is removed. If 6 pieces were opened and 5 remain, later documents
    // rest on this lot and the batch has to stay.
    if (lots.some((lot) => lot.remaining !== lot.opened)) {
      refuse(409, 'batch_has_later_documents', 'Bu mallarla sonra sənədlər yazılıb.');
    }
    // Collected while the lots still exist, because the moves are matched by lot id.
    const ids = new Set(lots.map(({ id }) => id));
    const drop = (rows: Row[], gone: (row: Row) => boolean) => {
      // `filter` makes a separate list first, so removing rows from the shared array does not
      // disturb the loop.
      for (const row of rows.filter(gone)) rows.splice(rows.indexOf(row), 1);
    };
    drop(depositMoves, (move) => ids.has(move.lot_id));
    drop(depositLots, of);
    // Runs after the lots are gone. A shop this batch created stays if another lot stands in it by
    // now.
    drop(stores, (store) => of(store) && !depositLots.some((lot) => lot.store_id === store.id));
    for (const payment of tables.payments.filter(of)) ledger.undo(payment);
    // Clearing the references lets the same file be imported again.
    Object.assign(batch, { status: 'rolled_back', rolled_back_at: now(), refs: [] });
  }

  // ---------------------------------------------------------------- what has been brought in

  const told = (clients: number, units: number, cost: number, offset: number) => ({
    clients,
    units: String(units),
    value_at_cost: dec(cost),
    receivable_offset: dec(offset),
  });
  const first = depositLots.filter((lot) => lot.opening);
  const units = 4; // of each product, by now sold
  const worth = (price: (product: Row) => number) => sum(first, (lot) => units * price(find(products, lot.product_id)));
  const old = { id: uuid('opening batch 1'), batch_no: 'IQ-1001', doc_no: 'IQ-1001', status: 'posted', refs: [] };
  const price = worth((product) => Number(product.sale_price));
  batches.push({
    ...old,
    created_at: at(-199, '17:40'),
    as_of: day(-200),
    rolled_back_at: null,
    totals: told(new Set(first.map((lot) => lot.customer_id)).size, first.length * units, worth(costOf), price),
  });
  // Ties the lots that existed from the start to the first batch, so that they are subject to the
  // same rollback check.
  for (const lot of first) Object.assign(lot, { opening_batch: old.id, opened: units });
  batches.unshift({
    id: uuid('opening batch 2'),
    batch_no: 'IQ-1002',
    doc_no: 'IQ-1002',
    status: 'rolled_back',
    refs: [],
    created_at: at(-150, '10:15'),
    as_of: day(-151),
    rolled_back_at: at(-150, '10:50'),
    totals: told(2, 31, 118.4, 164.9),
  });
  const last = stores.at(-1);
  if (last) {
    const customer = find(customers, last.customer_id);
    // Two products with 6 and 7 pieces. Since this batch is posted, an import with the references
    // OLD-0 or OLD-1 skips those lines.
    const entries = products.slice(50, 52).map((product, i) => {
      return { customer, store: last.name, product, qty: 6 + i, price: Number(product.sale_price), ref: `OLD-${i}` };
    });
    book(entries, day(-6), { clients: 1, ...figures(entries, 0) }, at(-5, '16:05'));
  }

  // ---------------------------------------------------------------- endpoints

  app.get('/consignment/opening/template.xlsx', (c) => {
    office(c);
    const examples = stores.slice(0, 3).map((store, i) => {
      // The values must stand in the order of `COLUMNS`.
      const { barcode, sale_price } = products[i + 30];
      return [find(customers, store.customer_id).name, store.name, barcode, 5 + i, sale_price, `QALIQ-${i + 1}`];
    });
    return sheet(c, [COLUMNS, ...examples]);
  });
  app.get('/consignment/opening/batches', (c) => {
    office(c);
    // The references and the doubled number are for internal use and are left out of the answer.
    return c.json(batches.map(({ refs, doc_no, ...batch }) => batch));
  });
  app.post('/consignment/opening/import', async (c) => {
    office(c);
    // A trial run is the default; goods are booked just when the query says exactly "false".
    const dry_run = c.req.query('dry_run') !== 'false';
    const as_of = c.req.query('as_of') || day();
    const json = c.req.header('Content-Type')?.includes('json');
    // Unreadable JSON becomes null and gets the same refusal as a body that is not a list.
    const lines = json ? await c.req.json().catch(() => null) : await readSheet(c);
    if (!Array.isArray(lines)) throw new Refusal(422, { message: 'Faylda sətirlərin siyahısı yoxdur.', errors: [] });
    const found = read(lines);
    // Computed before `book`, so debts and new shops are shown as they were before the import. The
    // same totals are stored with the batch.
    const answer = report(found, as_of);
    if (dry_run) return c.json({ dry_run, batch_no: null, ...answer });
    // One bad line refuses the whole file; a trial run returns the errors in a normal answer
    // instead.
    if (!answer.ok) {
      throw new Refusal(422, { message: 'Fayl səhvlərə görə qəbul olunmadı.', errors: answer.errors });
    }
    return c.json({ dry_run, batch_no: book(found.entries, as_of, answer.totals).batch_no, ...answer }, 201);
  });
  app.delete('/consignment/opening', (c) => {
    office(c);
    const batch = find(batches, c.req.query('batch_id'));
    if (batch.status !== 'posted') refuse(409, 'not_posted', 'Yükləmə artıq geri qaytarılıb.');
    rollBack(batch);
    return done(c);
  });
}

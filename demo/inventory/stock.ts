/*
 * Builds the stock list from the stock rows, the products, the places and the confirmed purchase
 * orders, and serves it with its filters, spreadsheet export and import, summary and product card.
 * Whatever changes a quantity here goes through books.stock.move, so the book holds the truth and
 * the list is worked out anew for each request. The lots for the expiry view are different: they
 * are made once, when the routes are set up, from the quantities of that moment.
 */
import { round3 } from '../books/stock';
import type { Company } from '../company';
import { body, type Ctx, day, dec, find, may, need, page, type Row, refuse, search, sum, uuid } from '../kit';
import { readSheet, sheet } from '../sheet';
import { docDate } from './days';
import { tellKinds } from './kinds';
import { allMovements } from './movements';

const READ = ['stock.read', 'stock.adjust'];
const COLUMNS = ['barcode', 'product_name', 'location_name', 'qty_on_hand', 'unit'];

/** Ordered and not received yet, by product and place. */
function comingTo(tables: Company['tables']) {
  const coming = new Map<string, number>();
  for (const order of tables.purchaseOrders) {
    // A draft order promises nothing yet, so only confirmed ones count as coming.
    if (order.status !== 'confirmed') continue;
    for (const { product_id, remaining_qty } of order.lines) {
      // The key has to have the same form as the id of a stock row, because the list and the
      // product card look up what is coming by that id.
      const key = `${product_id}.${order.location_id}`;
      coming.set(key, (coming.get(key) ?? 0) + Number(remaining_qty));
    }
  }
  return coming;
}
/** The stock as the list shows it: a row for each product in each place, product after product. */
export function stockList(tables: Company['tables']): Row[] {
  const { products, locations } = tables;
  const coming = comingTo(tables);
  const places = new Map(locations.map((one) => [one.id, one]));
  // The product's index is kept beside it: it gives the order of the list and the made-up shelf
  // label.
  const goods = new Map(products.map((product, i) => [product.id, { product, i }]));
  const totals = new Map<string, number>();
  for (const row of tables.stock) totals.set(row.product_id, (totals.get(row.product_id) ?? 0) + row.qty_on_hand);
  // Each stock row must point to a known product and place, as the casts skip that check. The sort
  // is stable, so the places of one product keep the order they have in the table.
  return tables.stock
    .map((row) => ({ row, ...(goods.get(row.product_id) as { product: Row; i: number }) }))
    .sort((a, b) => a.i - b.i)
    .map(({ row, product, i }) => {
      const place = places.get(row.location_id) as Row;
      const threshold = product.reorder_threshold;
      // Low is judged on the product's total over all places, out of stock on the single row. With
      // threshold 10 and 9 in one place and 0 in another, the first row is low_stock and the
      // second out_of_stock. A product without a threshold is never low.
      const isLow = threshold !== null && (totals.get(product.id) as number) <= Number(threshold);
      // Only rows in the place with code MAIN get a shelf, and not those whose index divides by 3.
      // Index 5 gives 'ABCD'[1] and 1 + 5, so B-6.
      return {
        ...row,
        product_name: product.name_az,
        barcode: product.barcode,
        category_id: product.category_id,
        location_name: place.name,
        storage_location: place.code === 'MAIN' && i % 3 ? `${'ABCD'[i % 4]}-${1 + (i % 12)}` : null,
        unit: product.unit,
        pending_receipt: coming.get(row.id) ?? 0,
        reorder_threshold: threshold,
        stock_status: row.qty_on_hand <= 0 ? 'out_of_stock' : isLow ? 'low_stock' : 'in_stock',
      };
    });
}

/** What lies where: the list, a product's card, corrections, and what runs out of date. */
export function stock(company: Company) {
  const { app, tables, books } = company;
  const { products, locations, categories } = tables;
  // Has to come before the expiry routes answer, since they read tables.lots.
  tables.lots = lots(tables, books.stock.qty);
  tellKinds(company);

  const onTheWay = () => comingTo(tables);
  const list = () => stockList(tables);

  /** What stands in a customer's shop belongs to the company, too. */
  const onShelves = (store: Row): Row[] =>
    books.deposits.shelf({ store_id: store.id }).map(({ id, product_id, product_name, unit, on_hand }) => ({
      id,
      product_id,
      product_name,
      unit,
      qty_on_hand: on_hand,
      stock_status: 'in_stock',
      location_id: store.id,
      location_name: store.name,
      storage_location: null,
      pending_receipt: 0,
      barcode: find(products, product_id).barcode,
      reorder_threshold: null,
    }));

  // Gives the category itself and everything beneath it at any depth. The parent links must form a
  // tree, as a loop would never end.
  const below = (category: string): string[] => [
    category,
    ...categories.filter((one) => one.parent_id === category).flatMap((one) => below(one.id)),
  ];
  const asked = (c: Ctx) => {
    const { q, location_id, stock_status, category_id, negative_only, low_stock_only } = c.req.query();
    // Null means that no category was asked for, while a set, even of one, does filter.
    const wanted = category_id ? new Set(below(category_id)) : null;
    const store = tables.stores.find((one) => one.id === location_id);
    // A location_id that belongs to a customer's shop switches the source from the stock rows to
    // that shop's shelf. Without one, the shops' shelves are not in the list at all.
    return search(store ? onShelves(store) : list(), q, ['product_name', 'barcode']).filter(
      (row) =>
        (!location_id || row.location_id === location_id) &&
        // what is low is still there
        (!stock_status || (stock_status === 'in_stock' ? row.qty_on_hand > 0 : row.stock_status === stock_status)) &&
        (!wanted || wanted.has(row.category_id)) &&
        (negative_only !== 'true' || row.qty_on_hand < 0) &&
        (low_stock_only !== 'true' || row.stock_status === 'low_stock'),
    );
  };

  app.get('/inventory/stock', (c) => {
    need(c);
    return page(c, asked(c));
  });
  app.get('/inventory/stock/export.xlsx', (c) => {
    need(c, ...READ);
    return sheet(c, [COLUMNS, ...asked(c).map((row) => COLUMNS.map((name) => row[name]))]);
  });
  // The unit is left out of the template, as the import doesn't read it. The product name is there
  // only for whoever fills in the sheet.
  app.get('/inventory/stock/import-template.xlsx', (c) => (need(c, 'stock.adjust'), sheet(c, [COLUMNS.slice(0, 4)])));
  app.post('/inventory/stock/import', async (c) => {
    const me = need(c, 'stock.adjust');
    // A decimal comma is accepted, so '12,5' becomes 12.5. A blank cell is made NaN on purpose:
    // Number('') would be 0 and would empty the place.
    const read = (await readSheet(c)).map((line) => ({
      qty: line.qty_on_hand?.trim() ? Number(line.qty_on_hand.replace(',', '.')) : Number.NaN,
      product: products.find((one) => one.barcode && one.barcode === line.barcode),
      place: locations.find((one) => one.name === line.location_name),
    }));
    const errors = read.flatMap(({ qty, product, place }, i) => {
      // Row numbers are those of the spreadsheet: the heading is row 1 and i starts at 0, so the
      // first line of data is row 2.
      const issue = (field: string, message: string) => [{ row: i + 2, field, message }];
      if (!product) return issue('barcode', 'Belə məhsul yoxdur');
      if (!place) return issue('location_name', 'Belə məkan yoxdur');
      return Number.isFinite(qty) ? [] : issue('qty_on_hand', 'Say oxunmur');
    });
    // Nothing is booked until every row has passed, so a sheet goes in whole or not at all.
    if (errors.length > 0) refuse(422, 'import_errors', 'Bəzi sətirlər səhvdir.', { errors });
    let updated = 0;
    for (const { qty, product, place } of read as { qty: number; product: Row; place: Row }[]) {
      // The sheet gives the level wanted, not the change: with 8 in the book and 5 in the sheet
      // the move is -3. The book is asked again for each row, so if a product and place come
      // twice, the last row wins.
      const delta = round3(qty - books.stock.qty(product.id, place.id));
      if (delta === 0) continue;
      const from = { product_id: product.id, location_id: place.id };
      books.stock.move({ ...from, delta, reason: 'adjustment', user_name: me.name });
      updated++;
    }
    return c.json({ total_rows: read.length, inserted: 0, updated, skipped: read.length - updated });
  });

  app.get('/inventory/summary', (c) => {
    const me = need(c);
    const rows = list();
    // The counts overlap: a row below zero is counted as out of stock and as negative.
    const count = (is: (row: Row) => boolean) => rows.filter(is).length;
    // A product with no cost price turns into 0 here and adds nothing to the value.
    const costs = new Map(products.map((product) => [product.id, Number(product.cost_price)]));
    const value = sum(rows, (row) => row.qty_on_hand * (costs.get(row.product_id) ?? 0));
    return c.json({
      total_inventory_value: may(me, 'inventory.cost.view') ? dec(value) : null,
      low_stock_items: count((row) => row.stock_status === 'low_stock'),
      out_of_stock_items: count((row) => row.stock_status === 'out_of_stock'),
      negative_stock_items: count((row) => row.qty_on_hand < 0),
      expiring_items: expiring(30).length,
    });
  });
  app.get('/inventory/movements', (c) => {
    const me = need(c, ...READ);
    return page(c, allMovements(tables, books, me));
  });

  app.get('/inventory/products/:id', (c) => {
    const me = need(c, ...READ);
    const product = find(products, c.req.param('id'));
    const coming = onTheWay();
    // Only the company's own places are added up; what stands on customers' shelves is not part of
    // this total.
    const held = tables.stock.filter((row) => row.product_id === product.id);
    const { id, name_az, barcode, unit, cost_price, sale_price, vat_rate, reorder_threshold } = product;
    const seen = may(me, 'inventory.cost.view') ? cost_price : null;
    return c.json({
      product: { id, name_az, barcode, unit, cost_price: seen, sale_price, vat_rate, reorder_threshold },
      total_qty: round3(sum(held, (row) => row.qty_on_hand)),
      stock: held.map(({ id: key, location_id, qty_on_hand }) => ({
        location_id,
        location_name: find(locations, location_id).name,
        qty_on_hand,
        pending_receipt: coming.get(key) ?? 0,
      })),
    });
  });
  app.post('/inventory/adjustments', async (c) => {
    const me = need(c, 'stock.adjust');
    const { product_id, location_id, delta, reason, doc_date } = await body(c);
    const from = { product_id: find(products, product_id).id, location_id: find(locations, location_id).id };
    docDate(tables, me, 'stock_adjustment', doc_date);
    const by = round3(Number(delta));
    // Tested after rounding, so a change too small for three decimals is refused like a plain
    // zero, and so is one that isn't a number.
    if (!by) refuse(422, 'no_change', 'Fərq sıfırdır.');
    // Only taking away needs cover; mustHave wants a positive quantity, hence the turned sign.
    if (by < 0) books.stock.mustHave(location_id, [{ product_id, qty: -by }]);
    // The movement's own reason is always 'adjustment', so the reason sent by the client travels
    // as counterparty. If it is just that same word, nothing is noted.
    const note = reason === 'adjustment' ? null : reason;
    books.stock.move({ ...from, delta: by, reason: 'adjustment', user_name: me.name, counterparty: note });
    return c.json({ ...from, qty_on_hand: books.stock.qty(product_id, location_id) }, 201);
  });

  // There is no lower limit, so lots already past their date are included, the oldest first. Dates
  // are compared as year-first text, which sorts like the calendar. The summary route above may
  // use this constant because its handler runs only once a request comes in.
  const expiring = (days: number, place?: string) =>
    tables.lots
      .filter((lot) => lot.remaining_qty > 0 && lot.expiry_date <= day(days))
      .filter((lot) => !place || lot.location_id === place)
      .sort((a, b) => a.expiry_date.localeCompare(b.expiry_date));
  app.get('/inventory/expiry', (c) => {
    need(c, ...READ);
    const { within_days, location_id } = c.req.query();
    // A missing, unreadable or zero within_days falls back to 30.
    return c.json(
      expiring(Number(within_days) || 30, location_id).map((lot) => {
        const { name_az, barcode } = find(products, lot.product_id);
        // Counted between whole dates, so a lot that ends today has 0 days left and is still
        // near_expiry; from -1 on it is expired.
        const days_left = Math.round((Date.parse(lot.expiry_date) - Date.parse(day())) / 86_400_000);
        return {
          ...lot,
          product_name: name_az,
          barcode,
          location_name: find(locations, lot.location_id).name,
          days_left,
          status: days_left < 0 ? 'expired' : 'near_expiry',
        };
      }),
    );
  });
}

/** Fresh goods end in a few days, others in months; in the central warehouse and in a shop. */
function lots({ products, locations }: Record<string, Row[]>, qty: (product: string, place: string) => number): Row[] {
  // Days from today; the negative ones have already run out, so both states appear in the expiry
  // view.
  const ENDS = [-12, -1, 0, 5, 5, 14, 25, 25, 58, 88, 170, 170];
  // Takes the first two places for each of the first 60 products and stops at 24 lots, so that
  // each entry of ENDS is used at most twice. A lot holds about a third of what is there: 10 gives
  // 3. Every fifth lot has no number.
  return products
    .slice(0, 60)
    .flatMap((product) =>
      [locations[0], locations[1]].map((place) => ({ product, place, there: qty(product.id, place.id) })),
    )
    .filter(({ there }) => there > 3)
    .slice(0, 2 * ENDS.length)
    .map(({ product, place, there }, i) => ({
      id: uuid(`lot ${i}`),
      product_id: product.id,
      location_id: place.id,
      lot_no: i % 5 === 4 ? null : `P-${2400 + i * 13}`,
      expiry_date: day(ENDS[i % ENDS.length]),
      remaining_qty: Math.max(1, Math.floor(there / 3)),
    }));
}

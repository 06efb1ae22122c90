/*
 * Keeps the documents that change a costing method or set standard prices, from draft to approval.
 * A draft gets its lines from `linesOf`; its prices can then be typed in, filled from a known cost
 * or imported from a sheet, and `whole` brings its quantities up to date each time it is shown.
 * Approval checks the date, later stock moves and prices, and then `apply` writes the method to
 * the category or the company settings and the new costs to the products. A document dated after
 * today becomes `scheduled` instead, and nothing is applied at that moment.
 */
import { lockOf } from '../accounting/closing';
import type { Company } from '../company';
import { body, type Ctx, day, dec, done, find, later, nextNo, now, type Row, refuse, round2, sum, uuid } from '../kit';
import { readSheet, sheet } from '../sheet';
import { type Goods, METHODS } from './goods';
import { must } from './rights';

const PERM: Record<string, string> = { method: 'cost.method.change', standard: 'cost.standard' };
const PREFIX: Record<string, string> = { method: 'MD', standard: 'SQ' };
/**
 * The order must match the cells of each exported row, and the import looks up `barcode`,
 * `product` and `new` by these names.
 */
const COLUMNS = ['barcode', 'product', 'quantity', 'old', 'new'];

/** The documents that change how goods are costed, or their standard price. */
export function costDocs(company: Company, goods: Goods) {
  const { app, tables } = company;
  const { products, categories, stockMoves } = tables;
  later(tables, 'costDocs', () => examples(company, goods));
  const known = () => new Map(products.map((product, i) => [product.id, { product, i }]));

  const one = (c: Ctx) => find(tables.costDocs, c.req.param('id'));
  const writer = (c: Ctx, doc: Row) => must(c, PERM[doc.kind]);
  // Hands the document back, so that a caller can check it and go on in one expression, as the
  // fill route does.
  const draft = (doc: Row) => {
    if (doc.status !== 'draft') refuse(409, 'not_draft', 'Yalnız qaralama dəyişir.');
    return doc;
  };
  // True when the document leaves its goods at a standard price, whichever kind it is. The
  // variance account warning and the price check at approval both hang on it.
  const priced = (doc: Row) => doc.kind === 'standard' || doc.new_method === 'standard';
  const head = ({ lines, category_id, scope, kind, ...doc }: Row) => ({
    ...doc,
    category: goods.nameOf(category_id),
    total_diff: dec(sum(lines, diffOf)),
  });
  /** What has moved of the goods since the day on which the document is to count. */
  const laterDocs = (doc: Row) => {
    // The day starts at midnight in UTC+4, so the first of March begins at 20:00 UTC on the last
    // day of February. Moves are compared with it as text, which needs `ts` in the same ISO form.
    const from = new Date(`${doc.doc_date}T00:00:00+04:00`).toISOString();
    const ids = new Set(doc.lines.map((line: Row) => line.product_id));
    // Counts documents, not moves: three moves with one `ref_doc_no` make one, and a move without
    // a number counts by its own id.
    return new Set(
      stockMoves.filter((row) => row.ts >= from && ids.has(row.product_id)).map((row) => row.ref_doc_no ?? row.id),
    ).size;
  };
  // Reading a draft also writes to it: the quantities are taken anew and stored in its lines,
  // before `head` works out the total from them. Once the document is no longer a draft, they stay
  // as they were.
  const whole = (doc: Row) => {
    if (doc.status === 'draft') {
      const there = goods.quantities(doc.doc_date);
      for (const line of doc.lines) line.qty = there.get(line.product_id) ?? 0;
    }
    const all = known();
    // The missing accounts are only reported; approval doesn't look at them.
    const [settings] = tables.costSettings;
    return {
      ...head(doc),
      later_docs: doc.status === 'draft' ? laterDocs(doc) : 0,
      warnings: [
        ...(settings.revaluation_account_id ? [] : ['revaluation_account_missing']),
        ...(priced(doc) && !settings.variance_account_id ? ['variance_account_missing'] : []),
      ],
      lines: doc.lines.map((line: Row) => ({ ...line, product: all.get(line.product_id)?.product.name_az ?? null })),
    };
  };

  app.get('/costing/docs', (c) => {
    const kind = c.req.query('kind') ?? 'method';
    must(c, PERM[kind], 'inventory.cost.view');
    const found = tables.costDocs.filter((doc) => doc.kind === kind);
    // Totals here rest on the quantities last stored in the lines, since `head` doesn't refresh
    // them.
    return c.json(found.map((doc) => ({ ...head(doc), line_count: doc.lines.length })));
  });
  app.get('/costing/docs/:id', (c) => {
    const doc = one(c);
    must(c, PERM[doc.kind], 'inventory.cost.view');
    return c.json(whole(doc));
  });
  app.get('/costing/docs/:id/export', (c) => {
    const doc = one(c);
    must(c, PERM[doc.kind], 'inventory.cost.view');
    const all = known();
    const rows = doc.lines.map((line: Row) => {
      const product = all.get(line.product_id)?.product;
      return [product?.barcode, product?.name_az, line.qty, line.old_cost, line.new_cost];
    });
    return sheet(c, [COLUMNS, ...rows]);
  });

  // ---------------------------------------------------------------- writing

  const mustStart = (date: string) => {
    if (!/^\d{4}-\d\d-01$/.test(date ?? '')) refuse(422, 'date_not_period_start', 'Tarix ayın 1-i olmalıdır.');
    const [year, month] = date.split('-').map(Number);
    // Only a hard lock stops the document; any other state of the period lets it through.
    if (lockOf(tables, 'inventory', year, month) === 'hard') refuse(409, 'period_closed', 'Dövr bağlıdır.');
  };
  app.post('/costing/docs', async (c) => {
    const { kind, scope, category_id = null, new_method = null, doc_date } = await body(c);
    // A kind without an entry in `PERM` asks for the right `nobody` instead of passing an
    // undefined one.
    must(c, PERM[kind] ?? 'nobody');
    mustStart(doc_date);
    if (category_id) find(categories, category_id);
    const doc: Row = { id: crypto.randomUUID(), doc_no: null, kind, doc_date, status: 'draft', category_id, lines: [] };
    if (kind === 'standard') {
      if (category_id && goods.method(category_id).method !== 'standard') {
        refuse(409, 'category_method_differs', 'Kateqoriyanın metodu başqadır.');
      }
      // Without a category this looks at the whole company, so a document is not opened with no
      // lines.
      if (goods.atStandard(category_id).length === 0) refuse(409, 'no_standard_products', 'Belə məhsul yoxdur.');
    } else {
      if (scope === 'category' && !category_id) refuse(422, 'category_required', 'Kateqoriya seçilməyib.');
      // The method in force is stored with the document, because later edits compare the new
      // method with it. `new_method` may still be null here; approval asks for it.
      const old_method = category_id ? goods.method(category_id).method : goods.companyMethod();
      if (new_method === old_method) refuse(409, 'same_method', 'Metod eynidir.');
      Object.assign(doc, { scope, old_method, new_method });
    }
    // Each kind has its own series, so `MD` and `SQ` numbers don't push each other on. The number
    // is taken after the checks.
    doc.doc_no = nextNo(
      tables.costDocs.filter((row) => row.kind === kind),
      PREFIX[kind],
    );
    // Has to follow the steps above, as `linesOf` reads the kind, category, date and new method
    // from the document.
    doc.lines = linesOf(doc, goods, products);
    tables.costDocs.unshift(doc);
    return c.json(whole(doc), 201);
  });
  const setPrices = (doc: Row, prices: Map<string, string>) => {
    // All prices are checked before the first line changes, so one bad price leaves the whole
    // document as it was.
    for (const price of prices.values()) {
      if (!Number.isFinite(Number(price))) refuse(422, 'unreadable_price', `"${price}" qiymət deyil`);
      if (Number(price) < 0) refuse(422, 'bad_price', 'Qiymət mənfi ola bilməz.');
    }
    for (const line of doc.lines) {
      const price = prices.get(line.product_id);
      // Lines without a price in the map keep theirs, and prices of products outside the document
      // are ignored.
      if (price !== undefined) line.new_cost = dec(price, 4);
    }
  };
  app.put('/costing/docs/:id', async (c) => {
    const doc = one(c);
    writer(c, doc);
    draft(doc);
    const { new_method, doc_date, lines } = await body(c);
    if (doc_date) doc.doc_date = doc_date; // approving it needs the first day of a month
    if (new_method) {
      if (!METHODS.includes(new_method)) refuse(422, 'method_required', 'Metod yoxdur.');
      if (new_method === doc.old_method) refuse(409, 'same_method', 'Metod eynidir.');
      doc.new_method = new_method;
      // Another method means other proposed costs, so the lines are built again and typed prices
      // are dropped. Prices sent in the same request must therefore be set after this.
      doc.lines = linesOf(doc, goods, products);
    }
    if (lines) setPrices(doc, new Map(lines.map((line: Row) => [line.product_id, line.new_cost])));
    return c.json(whole(doc));
  });
  app.post('/costing/docs/:id/fill', async (c) => {
    const doc = one(c);
    writer(c, doc);
    const { source } = await body(c);
    for (const line of draft(doc).lines) {
      // A line without a last purchase gets 0. If the document sets standard prices and the
      // product is in stock, approval then refuses it until a price is typed in.
      line.new_cost = dec((source === 'last_purchase' ? line.last_purchase : line.old_cost) ?? 0, 4);
    }
    return c.json(whole(doc));
  });
  app.post('/costing/docs/:id/import', async (c) => {
    const doc = one(c);
    writer(c, doc);
    draft(doc);
    const all = known();
    const read = await readSheet(c);
    // Each row is entered under both its barcode and its name; when a key repeats, the last row
    // wins.
    const rows = new Map(
      read.flatMap((row) => [row.barcode, row.product].filter(Boolean).map((key) => [key, row.new])),
    );
    const prices = new Map<string, string>();
    for (const { product_id } of doc.lines) {
      const product = all.get(product_id)?.product;
      // The barcode goes first, and the name is tried only when the barcode finds no price.
      const price = rows.get(product?.barcode) ?? rows.get(product?.name_az);
      // Turns a decimal comma into a point, "12,5" into "12.5". An empty cell is skipped, so the
      // line keeps its price.
      if (price) prices.set(product_id, price.replace(',', '.'));
    }
    if (prices.size === 0) refuse(422, 'nothing_matched', 'Uyğun məhsul tapılmadı.');
    setPrices(doc, prices);
    return c.json(whole(doc));
  });
  app.post('/costing/docs/:id/post', (c) => {
    const doc = one(c);
    writer(c, doc);
    draft(doc);
    // Checked again, because the date may have been edited and the period closed since the draft
    // was made.
    mustStart(doc.doc_date);
    if (doc.kind === 'method' && !doc.new_method) refuse(422, 'method_required', 'Metod seçilməyib.');
    // Must run while the document is still a draft: this call refreshes the quantities tested
    // below, and for any other status the count would be 0.
    const { later_docs: count } = whole(doc);
    if (count > 0) refuse(409, 'later_documents_exist', 'Sonrakı sənədlər var.', { count });
    // Only goods in stock need a price. The negated comparison also catches a cost that is not a
    // number.
    if (priced(doc) && doc.lines.some((line: Row) => line.qty > 0 && !(Number(line.new_cost) > 0))) {
      refuse(422, 'standard_price_required', 'Standart qiymət yazılmayıb.');
    }
    // Dates in year-month-day form compare correctly as text; a document dated today is posted and
    // applied at once.
    doc.status = doc.doc_date > day() ? 'scheduled' : 'posted';
    if (doc.status === 'posted') apply(doc);
    return c.json(whole(doc));
  });
  function apply(doc: Row) {
    // A method document changes one category or, without one, the company default. A standard one
    // changes no method, only the prices below.
    if (doc.category_id && doc.kind === 'method') find(categories, doc.category_id).costing_method = doc.new_method;
    else if (doc.kind === 'method') tables.costSettings[0].default_method = doc.new_method;
    const all = known();
    for (const { product_id, new_cost } of doc.lines) {
      const product = all.get(product_id)?.product;
      // A new cost of zero leaves the product's cost as it is, and products no longer in the list
      // are passed over.
      if (product && Number(new_cost) > 0) Object.assign(product, { cost_price: new_cost, updated_at: now() });
    }
  }
  app.delete('/costing/docs/:id', (c) => {
    const doc = one(c);
    writer(c, doc);
    if (doc.status !== 'draft') refuse(409, 'posted', 'Təsdiqlənmiş sənəd silinmir.');
    tables.costDocs.splice(tables.costDocs.indexOf(doc), 1);
    return done(c);
  });
}

/**
 * A quantity below zero counts as none: 10 pieces going from 2.00 to 2.50 differ by 5.00, while -3
 * pieces differ by 0.
 */
const diffOf = (line: Row) => round2(Math.max(0, Number(line.qty)) * (Number(line.new_cost) - Number(line.old_cost)));

/** Every product that the document is about, at what it costs now and would cost then. */
function linesOf(doc: Row, goods: Goods, products: Row[]): Row[] {
  const found = doc.kind === 'standard' ? goods.atStandard(doc.category_id) : goods.inheriting(doc.category_id);
  const there = goods.quantities(doc.doc_date);
  const places = new Map(products.map((product, i) => [product.id, i]));
  return found.map((product) => {
    const i = places.get(product.id) ?? 0;
    const cost = Number(product.cost_price);
    // The last purchase price is the cost moved by -2 to +4 percent, depending on the product's
    // place in the list: at place 6 a cost of 10 gives 10.40. A cost of zero stays zero.
    const bought = cost && cost * (1 + ((i % 7) - 2) / 100);
    const toStandard = doc.kind === 'standard' || doc.new_method === 'standard';
    // A standard price starts as the cost rounded to two decimals, 3.4567 becoming 3.46; `fifo`
    // proposes the last purchase price, and any other method, or none yet, keeps the cost.
    return {
      id: uuid(`${doc.id} ${product.id}`),
      product_id: product.id,
      qty: there.get(product.id) ?? 0,
      old_cost: dec(cost, 4),
      new_cost: dec(toStandard ? round2(cost) : doc.new_method === 'fifo' ? bought : cost, 4),
      last_purchase: doc.kind === 'standard' && bought ? dec(bought, 4) : null,
    };
  });
}

/** The first day of a month, `n` months from this one. */
const first = (n: number) => {
  const [year, month] = day().split('-').map(Number);
  // `Date.UTC` counts months from 0 and carries over the year, so one month back from January
  // gives December. Staying in UTC keeps the day from shifting when the text is cut.
  return new Date(Date.UTC(year, month - 1 + n, 1)).toISOString().slice(0, 10);
};

/** Documents in every state; the first one is for the whole company. */
function examples({ tables }: Company, goods: Goods): Row[] {
  const { categories, products } = tables;
  const id = (name: string) => categories.find((one) => one.name === name)?.id ?? null;
  const doc = (kind: string, no: number | null, status: string, doc_date: string, more: object): Row => {
    const row: Row = {
      id: uuid(`cost document ${kind} ${no}`),
      doc_no: no && `${PREFIX[kind]}-${no}`,
      kind,
      status,
      doc_date,
      category_id: null,
      lines: [],
      ...more,
    };
    // Only now, since `more` may have set the category and the new method that the lines depend
    // on.
    row.lines = linesOf(row, goods, products);
    if (kind === 'standard') {
      // Spreads the prices from -2 to +6 percent by line: an old cost of 10 gives 9.80, 10.00,
      // 10.20, 10.40, 10.60, and then starts over.
      for (const [i, line] of row.lines.entries())
        line.new_cost = dec(Number(line.old_cost) * (1 + ((i % 5) - 1) / 50), 2);
    }
    return row;
  };
  const change = (scope: string, category: string | null, old_method: string, new_method: string | null) => ({
    scope,
    category_id: category && id(category),
    old_method,
    new_method,
  });
  // The states are written directly, without `apply`, so the posted examples change no method or
  // price. The draft dated the 15th can't be approved until its date is moved to the first of a
  // month.
  return [
    doc('method', null, 'draft', first(1), change('company', null, 'avco', null)),
    doc('method', 1007, 'draft', first(1), change('category', 'Şirniyyat', 'avco', 'standard')),
    doc('method', 1006, 'draft', `${first(0).slice(0, 8)}15`, change('category', 'Konservlər', 'avco', 'fifo')),
    doc('method', 1005, 'scheduled', first(1), change('category', 'Boyalar', 'avco', 'fifo')),
    doc('method', 1004, 'cancelled', first(-1), change('category', 'Gigiyena', 'avco', 'fifo')),
    doc('method', 1003, 'posted', first(-4), change('category', 'Mətbəx', 'standard', 'avco')),
    doc('method', 1002, 'posted', first(-6), change('category', 'Ev təsərrüfatı', 'avco', 'standard')),
    doc('method', 1001, 'posted', first(-9), change('category', 'İçkilər', 'avco', 'fifo')),
    doc('standard', 1005, 'draft', first(1), {}),
    doc('standard', null, 'draft', first(0), { category_id: id('Kağız məmulatı') }),
    doc('standard', 1004, 'scheduled', first(1), { category_id: id('Yuyucu vasitələr') }),
    doc('standard', 1003, 'cancelled', first(0), { category_id: id('Kağız məmulatı') }),
    doc('standard', 1002, 'posted', first(-2), {}),
    doc('standard', 1001, 'posted', first(-5), { category_id: id('Yuyucu vasitələr') }),
  ];
}

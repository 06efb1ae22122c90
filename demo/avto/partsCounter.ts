/*
 * Runs the parts counter: search, sales, reordering, price list import and the upkeep of each
 * part. A part is two rows under one id, a product with name and prices and an `avtoParts` row
 * with numbers, fitment, bins and links, so `make` creates both and `write` divides the sent
 * fields between them. `stockOf` is the common measure of what is on hand and what work orders
 * have reserved; rows, sales and proposals all build on it. A sale is checked in full first and
 * only then booked to stock and to money or debt.
 */
import type { Company } from '../company';
import {
  body,
  type Ctx,
  day,
  dec,
  find,
  groups,
  may,
  need,
  nextNo,
  notFound,
  now,
  type Row,
  refuse,
  round2,
  search,
  sum,
} from '../kit';
import { pdf } from '../pdf';
import { newPurchaseOrder } from '../purchasing/orders';
import { readSheet } from '../sheet';
import { tellParts } from './exampleParts';
import { layUsedPart } from './scrap';
import { isClosed, reservedOf } from './workOrders';

const USES = ['avto.parts', 'avto.manage'];
/**
 * Per cent by customer tier. A tier not listed here, or no customer, means no discount.
 */
const DISCOUNTS: Record<string, number> = { bronze: 0, silver: 3, gold: 5, platinum: 10 };
const KEEPS = [0, 3]; // the warehouses that hold parts, the dealership's own first

/** The parts counter: what there is, what fits a car, what is sold over the counter and what has to be ordered. */
export function partsCounter(company: Company) {
  const { app, tables, books } = company;
  tellParts(company);
  for (const { vehicle_id, parts } of company.tables.avtoScraps ?? []) {
    for (const part of parts) layUsedPart(company, find(company.tables.avtoCars, vehicle_id), part);
  }
  // The handlers hold on to these arrays, so rows have to be added to them in place; a new array
  // put into `tables` later would not be seen here.
  const { products, locations, suppliers, customers } = tables;
  const [own] = locations;
  const places = KEEPS.map((i) => locations[i]);
  const partOf = (id: string | undefined): Row => {
    const part = tables.avtoParts.find((one) => one.id === id);
    return part ?? refuse(404, 'part_not_found', 'Hissə tapılmadı.');
  };
  const one = (c: Ctx) => partOf(c.req.param('id'));

  // ---------------------------------------------------------------- what a part looks like

  function stockOf(part: Row) {
    // Work orders draw on the dealership's own warehouse, so the whole reservation is held against
    // it: 10 there with 4 reserved leaves 6 available. The other warehouse offers all that it has.
    let reserved = reservedOf(tables, part.id);
    return places.flatMap(({ id: location_id, name: location }) => {
      const there = books.stock.qty(part.id, location_id);
      // An empty warehouse is left out, except the dealership's own. That one is therefore always
      // the first entry, which `showRow` relies on for the bin and the counter sale for its check.
      if (there === 0 && location_id !== own.id) return [];
      const held = location_id === own.id ? reserved : 0;
      reserved -= held;
      const bin = part.bins[location_id] ?? null;
      return {
        location_id,
        location,
        on_hand: dec(there, 3),
        reserved: dec(held, 3),
        available: dec(there - held, 3),
        bin,
      };
    });
  }
  // Counts what is still to arrive, not what was ordered, and includes drafts so that the same
  // need isn't proposed twice.
  const onOrder = (id: string) =>
    sum(
      tables.purchaseOrders
        .filter(({ status }) => ['draft', 'confirmed'].includes(status))
        .flatMap(({ lines }) => lines as Row[]),
      (line) => (line.product_id === id ? line.remaining_qty : 0),
    );
  // Null when the part has no number of that kind.
  const firstNumber = (part: Row, kind: string) => part.numbers.find((one: Row) => one.kind === kind)?.number ?? null;

  // `more` is spread last, so `group` and `relation` stay null unless the caller places the row
  // beneath another part.
  function showRow(part: Row, more: object = {}) {
    const { name_az: name, unit, barcode, sale_price } = find(products, part.id);
    const { id, part_brand, part_kind, numbers } = part;
    const stock = stockOf(part);
    return {
      ...{ id, name, part_brand, part_kind, unit, barcode, numbers },
      main_number: firstNumber(part, 'manufacturer') ?? firstNumber(part, 'oem'),
      oem_number: firstNumber(part, 'oem'),
      bin: stock[0]?.bin ?? null,
      available: dec(
        sum(stock, (line) => line.available),
        3,
      ),
      on_hand_total: dec(
        sum(stock, (line) => line.on_hand),
        3,
      ),
      prices: { retail: dec(sale_price) },
      ...{ group: null, relation: null, ...more },
    };
  }
  /** What is linked with a part, and how. */
  const relatives = (part: Row): [other: Row, relation: string][] => [
    ...part.analogues.map((id: string): [Row, string] => [partOf(id), 'analogue']),
    ...tables.avtoParts
      .filter((other) => other.replaces === part.id)
      .map((other): [Row, string] => [other, 'replacement']),
    ...(part.replaces ? [[partOf(part.replaces), 'replaced'] as [Row, string]] : []),
  ];
  function show(c: Ctx, part: Row) {
    const { name_az: name, unit, barcode, sale_price, cost_price, category_id } = find(products, part.id);
    const { id, part_brand, part_kind, numbers, fitment, note, min_qty, max_qty } = part;
    const { service_price, wholesale_price } = part;
    const supplier = suppliers.find((row) => row.id === part.supplier_id);
    // Prices are turned into numbers for the margin. A sale price of 50 with a cost of 35 gives
    // 30.0; a price of 0 gives null, as there is nothing to divide by.
    const [price, cost] = [Number(sale_price), Number(cost_price)];
    // Service and wholesale prices fall back to retail in `prices`, while the fields above them
    // show what was really entered. Cost and margin are left out altogether for those who may not
    // see costs.
    return {
      ...{ id, name, part_brand, part_kind, unit, barcode, numbers, fitment, note, min_qty, max_qty },
      ...{ service_price, wholesale_price },
      category: tables.categories.find((row) => row.id === category_id)?.name ?? null,
      preferred_supplier: supplier ? { id: supplier.id, name: supplier.name } : null,
      prices: {
        ...{ retail: dec(price), service: service_price ?? dec(price), wholesale: wholesale_price ?? dec(price) },
        ...(may(need(c), 'inventory.cost.view') && {
          cost: dec(cost),
          margin_pct: price ? dec(((price - cost) / price) * 100, 1) : null,
        }),
      },
      stock: stockOf(part),
      reserved: dec(reservedOf(tables, id), 3),
      on_order: dec(onOrder(id), 3),
      related: relatives(part).map(([other, relation]) => showRow(other, { relation })),
    };
  }
  const answer = (c: Ctx, part: Row, status: 200 | 201 = 200) => c.json(show(c, part), status);

  // ---------------------------------------------------------------- search

  /** A car by its VIN or plate, or by its make and model. */
  function carOf(text = '') {
    const asked = text.trim();
    // Blank text means that no car was asked about, so the search isn't narrowed.
    if (!asked) return null;
    const [known] = search(tables.avtoCars, asked, ['vin', 'plate', 'make', 'model']);
    // Also null when nothing is found, which the parts search treats as no filter and the fit
    // check answers with 404.
    if (!known) return null;
    const { make, model, year = null, engine = null } = known;
    return { make, model, year, engine };
  }
  // A part without fitment rows fits every car, and otherwise one matching row is enough. Missing
  // models and years leave that side open, and a car of unknown year passes any range. A row for
  // 2018 to 2021 takes a car of 2021 but not one of 2017.
  const fits = (part: Row, car: { make: string; model: string; year: number | null }) =>
    part.fitment.length === 0 ||
    part.fitment.some(
      (fit: Row) =>
        fit.make === car.make &&
        (!fit.model || fit.model === car.model) &&
        (!fit.year_from || !car.year || car.year >= fit.year_from) &&
        (!fit.year_to || !car.year || car.year <= fit.year_to),
    );
  app.get('/avto/parts', (c) => {
    need(c, ...USES);
    const { q, vehicle_q, with_analogues, limit = '80' } = c.req.query();
    const vehicle = carOf(vehicle_q);
    // Copies with the product's fields and all numbers joined into one text, so that one search
    // covers both rows of a part and nothing extra is stored.
    const named = tables.avtoParts.map((part): Row => {
      const { name_az, barcode } = find(products, part.id);
      const number = part.numbers.map((row: Row) => row.number).join(' ');
      return { ...part, name_az, barcode, number };
    });
    // The vehicle filter runs before the cut, so the limit counts only parts that fit.
    const found = search(named, q, ['name_az', 'barcode', 'number', 'part_brand'])
      .filter((part) => !vehicle || fits(part, vehicle))
      .slice(0, Number(limit));
    const ids = new Set(found.map((part) => part.id));
    const rows = found.flatMap((part) => {
      // Linked parts are added only when something was searched for, and those already found by
      // themselves are skipped so as not to appear beneath another as well.
      const others = q && with_analogues !== 'false' ? relatives(part).filter(([other]) => !ids.has(other.id)) : [];
      // The found part and its relatives share its id as `group`, which lets a reader of the list
      // keep them together.
      const group = others.length > 0 ? part.id : null;
      return [showRow(part, { group }), ...others.map(([other, relation]) => showRow(other, { group, relation }))];
    });
    // Cut a second time, because the relatives may have taken the list past the limit.
    return c.json({ rows: rows.slice(0, Number(limit)), vehicle, location_id: own.id });
  });

  app.get('/avto/parts/customers', (c) => {
    need(c, ...USES);
    const found = search(customers, c.req.query('q'), ['name', 'phone', 'doc_no']).slice(0, 20);
    return c.json(
      found.map(({ id, name, phone, tier }) => ({ id, name, phone, tier, discount_pct: dec(DISCOUNTS[tier] ?? 0) })),
    );
  });

  // ---------------------------------------------------------------- the counter

  app.post('/avto/parts/counter-sale', async (c) => {
    const me = need(c, ...USES);
    const sent = await body(c);
    const customer = sent.customer_id ? find(customers, sent.customer_id) : null;
    // A debt has to be owed by somebody, so credit without a customer is refused before anything
    // is written.
    if (sent.payment === 'credit' && !customer) refuse(422, 'credit_requires_customer', 'Borc üçün müştəri seçin.');
    // Compared with what is available at the dealership and not with what is on hand: with 10
    // there and 4 reserved, a sale of 8 is refused. All the short lines are gathered, so one
    // refusal names them together.
    const short = sent.lines.flatMap(({ product_id, qty }: Row) => {
      const available = stockOf(partOf(product_id))[0].available;
      return Number(qty) > Number(available) ? { product_id, available } : [];
    });
    if (short.length > 0) refuse(409, 'reserved_stock', 'Hissələr naryadlar üçün saxlanılıb.', { lines: short });
    const discount_pct = DISCOUNTS[customer?.tier] ?? 0;
    const lines: Row[] = sent.lines.map(({ product_id, qty }: Row): Row => {
      const { name_az: product_name, sale_price } = find(products, product_id);
      // The discount is taken per line and rounded there. 3 pieces at 20.00 for a gold customer
      // come to 57.00, and the discount is the difference to 60.00, so the two always add up to
      // the full price.
      const line_total = round2(Number(sale_price) * Number(qty) * (1 - discount_pct / 100));
      return {
        ...{ id: crypto.randomUUID(), product_id, product_name, qty: Number(qty), unit_price: dec(sale_price) },
        ...{ line_discount: dec(Number(sale_price) * Number(qty) - line_total), line_total: dec(line_total) },
        ...{ vat_rate: 18, is_gift: false },
      };
    });
    // Summed from the rounded lines, so the total agrees with what the receipt lists.
    const amount = round2(sum(lines, (line) => line.line_total));
    // The sale's id comes from the caller; the receipt's address is built from it further down.
    const sale: Row = {
      ...{ id: sent.id, doc_no: nextNo(tables.sales, 'ST'), status: 'completed', server_ts: now(), cashier_id: me.id },
      ...{ customer_id: customer?.id ?? null, customer_name: customer?.name ?? null, location_id: own.id },
      ...{ shift_id: null, lines, tenders: [{ type: sent.payment, amount }], points_to_redeem: 0 },
      subtotal: dec(sum(lines, (line) => line.qty * Number(line.unit_price))),
      discount_total: dec(sum(lines, (line) => line.line_discount)),
      grand_total: dec(amount),
    };
    tables.sales.unshift(sale);
    // Each line leaves the dealership's warehouse as a negative movement that carries the sale's
    // number.
    for (const { product_id, qty, unit_price } of lines) {
      const move = { product_id, location_id: own.id, delta: -qty, unit_price, counterparty: sale.customer_name };
      books.stock.move({ ...move, reason: 'sale', ref_doc_no: sale.doc_no });
    }
    const { doc_no } = sale;
    // Cash goes into the drawer and card payments to the bank. Credit yields false, so no money
    // moves and the customer owes the amount instead.
    const to = sent.payment === 'cash' ? books.money.drawerOf(own.id) : sent.payment === 'card' && books.money.bank();
    if (to) books.money.move({ to, amount, kind: 'sale', doc_no });
    if (sent.payment === 'credit' && customer) {
      // The debt falls due in 30 days and keeps the sale's number, which ties the two together.
      const debt = { id: crypto.randomUUID(), doc_no, date: day(), due_date: day(30), amount: dec(amount) };
      books.customers.owe(customer, debt);
    }
    const pdf_path = `/avto/parts/receipts/${sale.id}`;
    return c.json({ doc_no, grand_total: sale.grand_total, discount_pct: dec(discount_pct), pdf_path }, 201);
  });
  app.get('/avto/parts/receipts/:sale', (c) => {
    need(c, ...USES);
    const sale = find(tables.sales, c.req.param('sale'));
    const lines = sale.lines.map((line: Row) => `${line.qty} x ${line.unit_price}  ${line.product_name}`);
    return pdf(c, [`ÇEK ${sale.doc_no}`, ...lines, `CƏMİ ${sale.grand_total}`]);
  });

  // ---------------------------------------------------------------- ordering

  /** Open orders that wait for the part. */
  const waitFor = (id: string) =>
    tables.workOrders
      .filter((order) => !isClosed(order))
      .filter((order) => order.parts.some((line: Row) => line.product_id === id && +line.issued_qty < +line.qty))
      .map((order) => order.wo_no);
  app.get('/avto/parts/proposal', (c) => {
    need(c, ...USES);
    const all = tables.avtoParts.map((part) => {
      const { name_az: name, cost_price: last_cost } = find(products, part.id);
      const stock = sum(stockOf(part), (line) => line.on_hand);
      const reserved = reservedOf(tables, part.id);
      const on_order = onOrder(part.id);
      // What will be left once the reservations are served and the open orders have arrived.
      const free = stock - reserved + on_order;
      const [min, max] = [Number(part.min_qty), Number(part.max_qty)];
      // Below the minimum the stock is filled up to the maximum: with a minimum of 4, a maximum of
      // 10 and 3 free, 7 are proposed. Missing limits count as 0, so a shortfall of 2 proposes
      // just those 2.
      const proposal = free < min ? max - free : Math.max(0, -free);
      // `special` is judged on stock alone and comes before the minimum. With 1 in stock, 3
      // reserved and 2 on order the reason is `special` although the proposal is 0, since the
      // goods are already coming.
      return {
        ...{ product_id: part.id, name, number: firstNumber(part, 'manufacturer'), min_qty: part.min_qty },
        ...{ max_qty: part.max_qty, stock: dec(stock, 3), reserved: dec(reserved, 3), on_order: dec(on_order, 3) },
        ...{ proposal: dec(proposal, 3), supplier_id: part.supplier_id, last_cost },
        supplier_name: suppliers.find((row) => row.id === part.supplier_id)?.name ?? null,
        reason: reserved > stock ? 'special' : free < min ? 'below_min' : 'enough',
        work_orders: waitFor(part.id),
      };
    });
    const value = (rows: typeof all) => sum(rows, (row) => Number(row.stock) * Number(row.last_cost));
    // A demo choice by position, the parts at 6, 17, 28 and so on; movements play no part in it.
    const still = all.filter((_, i) => i % 11 === 6);
    // The rows leave out parts with enough stock unless all are asked for, but the figures cover
    // every part either way.
    return c.json({
      rows: all.filter((row) => c.req.query('show_all') === 'true' || row.reason !== 'enough'),
      kpis: {
        ...{ stock_value: dec(value(all)), turnover: '3.4', dead_stock_value: dec(value(still)), dead_stock_days: 180 },
        ...{ dead_stock_items: still.length, fill_rate_pct: '92.5' },
      },
    });
  });
  app.post('/avto/parts/proposal/create-pos', async (c) => {
    need(c, ...USES);
    const { lines } = await body(c);
    // One purchase order for each supplier, delivered to the dealership's own warehouse.
    const orders = groups(lines as Row[], (line) => line.supplier_id).map(([supplier_id, theirs]) =>
      newPurchaseOrder(tables, {
        ...{ supplier_id, location_id: own.id },
        lines: theirs.map(({ product_id, qty, unit_cost }) => ({
          ...{ product_id, qty: Number(qty), unit_cost: Number(unit_cost) },
        })),
      }),
    );
    return c.json(
      orders.map(({ doc_no, lines: there }) => ({ doc_no, lines: there.length })),
      201,
    );
  });

  // ---------------------------------------------------------------- parts from a supplier's list

  app.post('/avto/parts/import', async (c) => {
    need(c, ...USES);
    const { dry_run, supplier_id } = await c.req.parseBody();
    if (supplier_id && !suppliers.some((row) => row.id === supplier_id)) {
      refuse(404, 'supplier_not_found', 'Təchizatçı tapılmadı.');
    }
    const rows = await readSheet(c);
    // The answer reads its columns from the first row, so there has to be one.
    if (rows.length === 0) refuse(422, 'file_empty', 'Fayl boşdur.');
    // Matches any of a part's numbers, but only when written exactly alike.
    const known = (number: string) =>
      tables.avtoParts.find((part) => part.numbers.some((row: Row) => row.number === number));
    // Rows lacking a number or a name are skipped and counted, without stopping the import.
    const usable = rows.filter((row) => row.number && row.name);
    // Worked out before the loop, because afterwards every usable row would be known and nothing
    // would count as created. A dry run reports the same figures.
    const fresh = usable.filter((row) => !known(row.number));
    if (dry_run !== 'true') {
      for (const row of usable) {
        // Asked again for each row: when a number comes twice in the sheet, the second row finds
        // the part made by the first and updates it.
        const there = known(row.number);
        const fields = { sale_price: row.sale_price, cost_price: row.cost_price };
        // For a part that exists only the prices change, and an empty cell keeps the old one.
        if (there)
          Object.assign(find(products, there.id), Object.fromEntries(Object.entries(fields).filter(([, v]) => v)));
        else
          make({
            ...fields,
            name: row.name,
            part_brand: row.brand ?? null,
            preferred_supplier_id: supplier_id ?? null,
            numbers: [{ number: row.number, kind: 'manufacturer', brand: row.brand ?? null }],
          });
      }
    }
    return c.json({
      ...{ dry_run: dry_run === 'true', rows: rows.length, created: fresh.length },
      ...{ updated: usable.length - fresh.length, skipped: rows.length - usable.length, columns: Object.keys(rows[0]) },
    });
  });

  // ---------------------------------------------------------------- one part

  const withIds = (rows: Row[] = []) => rows.map((row) => ({ ...row, id: crypto.randomUUID() }));
  // From the name used in requests to the product's own field.
  const OF_PRODUCT = {
    name: 'name_az',
    unit: 'unit',
    barcode: 'barcode',
    sale_price: 'sale_price',
    cost_price: 'cost_price',
  };
  const OF_PART = ['part_brand', 'part_kind', 'service_price', 'wholesale_price', 'min_qty', 'max_qty', 'note'];
  // Goes by whether a field was sent and not by its value, so null clears a field and one left out
  // stays as it was. Numbers and fitment are ignored here, as they have routes of their own.
  function write(part: Row, sent: Record<string, any>) {
    const product = find(products, part.id);
    for (const [from, to] of Object.entries(OF_PRODUCT)) if (from in sent) product[to] = sent[from];
    for (const name of OF_PART) if (name in sent) part[name] = sent[name];
    if ('preferred_supplier_id' in sent) part.supplier_id = sent.preferred_supplier_id;
    return part;
  }
  // Has to run before `make` or `write`, which change the tables at once. The part's own id is
  // left out of the comparison, so saving it with an unchanged barcode passes.
  const mustBeNew = (barcode: string | null, id?: string) => {
    if (barcode && products.some((row) => row.barcode === barcode && row.id !== id)) {
      refuse(409, 'barcode_taken', 'Bu barkod başqa maldadır.');
    }
  };
  function make(sent: Record<string, any>) {
    const id = crypto.randomUUID();
    // The first product serves as a template for fields not named here. Those that must not be
    // inherited, such as barcodes and prices, are reset.
    products.push({
      ...products[0],
      id,
      name_ru: null,
      barcode: null,
      extra_barcodes: [],
      sale_price: '0.00',
      cost_price: null,
      unit: 'pcs',
      created_at: now(),
    });
    const part: Row = {
      ...{ id, part_brand: null, part_kind: null, bins: {}, min_qty: null, max_qty: null, supplier_id: null },
      ...{ service_price: null, wholesale_price: null, note: null, analogues: [], replaces: null },
      ...{ numbers: withIds(sent.numbers), fitment: withIds(sent.fitment) },
    };
    tables.avtoParts.unshift(part);
    // Comes after the product was added, because `write` looks it up by the shared id.
    return write(part, sent);
  }
  app.post('/avto/parts', async (c) => {
    need(c, ...USES);
    const sent = await body(c);
    mustBeNew(sent.barcode);
    return answer(c, make(sent), 201);
  });
  // Must stay below the fixed paths such as `/avto/parts/proposal`: this pattern matches them too,
  // and the route registered first answers.
  app.get('/avto/parts/:id', (c) => {
    need(c, ...USES);
    return answer(c, one(c));
  });
  app.patch('/avto/parts/:id', async (c) => {
    need(c, ...USES);
    const sent = await body(c);
    mustBeNew(sent.barcode, c.req.param('id'));
    return answer(c, write(one(c), sent));
  });
  app.get('/avto/parts/:id/fits', (c) => {
    need(c, ...USES);
    const vehicle = carOf(c.req.query('q')) ?? refuse(404, 'vehicle_not_found', 'Avtomobil tapılmadı.');
    return c.json({ vehicle, fits: fits(one(c), vehicle) });
  });
  app.put('/avto/parts/:id/bin', async (c) => {
    need(c, 'stock.adjust', 'avto.manage');
    const part = one(c);
    const { location_id, bin } = await body(c);
    // Bins are kept per warehouse, so setting one leaves the others as they are.
    part.bins[location_id] = bin;
    return answer(c, part);
  });
  // Numbers and fitment are both lists of rows with ids, so one loop registers adding and removing
  // for each. New rows get their id here, even if one was sent.
  for (const name of ['numbers', 'fitment']) {
    app.post(`/avto/parts/:id/${name}`, async (c) => {
      need(c, ...USES);
      const part = one(c);
      part[name].push(...withIds([(await body(c)) as Row]));
      return answer(c, part, 201);
    });
    app.delete(`/avto/parts/:id/${name}/:row`, (c) => {
      need(c, ...USES);
      const part = one(c);
      const row = find(part[name] as Row[], c.req.param('row'));
      // Compares the row itself and not its content, so a second row with equal values stays.
      part[name] = part[name].filter((other: Row) => other !== row);
      return answer(c, part);
    });
  }
  app.post('/avto/parts/:id/links', async (c) => {
    need(c, ...USES);
    const part = one(c);
    const { other_product_id, kind } = await body(c);
    // A part linked to itself would turn up among its own relatives.
    if (other_product_id === part.id) refuse(422, 'link_self', 'Hissəni özünə bağlamaq olmaz.');
    const other = partOf(other_product_id);
    // Supersession is stored on the newer part only, one at a time, and `relatives` reads it from
    // both ends. Analogues are written on both parts, and the set keeps a repeated link from being
    // listed twice.
    if (kind === 'supersession') part.replaces = other.id;
    else {
      part.analogues = [...new Set([...part.analogues, other.id])];
      other.analogues = [...new Set([...other.analogues, part.id])];
    }
    return answer(c, part, 201);
  });
  app.delete('/avto/parts/:id/links/:other', (c) => {
    need(c, ...USES);
    const part = one(c);
    const other = partOf(c.req.param('other'));
    // Answers 404 when the two aren't linked in any way.
    if (!relatives(part).some(([row]) => row === other)) notFound();
    // Clears both directions and both kinds of link, since the request doesn't say which kind is
    // meant or which part holds it.
    for (const [from, to] of [
      [part, other],
      [other, part],
    ]) {
      from.analogues = from.analogues.filter((id: string) => id !== to.id);
      if (from.replaces === to.id) from.replaces = null;
    }
    return answer(c, part);
  });
  app.get('/avto/parts/:id/movements', (c) => {
    need(c, ...USES);
    const { id } = one(c);
    return c.json(
      tables.stockMoves
        .filter((move) => move.product_id === id)
        .map(({ ts, reason, location_name, ref_doc_no, delta }) => ({
          ...{ at: ts, reason, location: location_name, note: ref_doc_no, delta: dec(delta, 3) },
        }))
        .sort((a, b) => b.at.localeCompare(a.at)),
    );
  });
  // Gives one entry for each matching line, so a sale with the part on two lines shows up twice.
  // The order is that of the sales table, where the counter puts new sales first.
  app.get('/avto/parts/:id/sales', (c) => {
    need(c, ...USES);
    const { id } = one(c);
    return c.json(
      tables.sales.flatMap(({ server_ts, doc_no, customer_name, lines }) =>
        (lines as Row[])
          .filter((line) => line.product_id === id)
          .map(({ qty, unit_price, line_total }) => ({
            ...{ at: server_ts, doc_no, customer: customer_name, qty, unit_price, total: line_total },
          })),
      ),
    );
  });
}

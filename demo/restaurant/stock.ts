import type { Company } from '../company';
import { body, day, dec, mustBe, need, nextNo, type Row, refuse, sum } from '../kit';
import { newPurchaseOrder } from '../purchasing/orders';
import { businessDay, type House } from './house';
import { sees } from './rights';

const POS = 'restaurant.pos';
const WASTE = `spoilage expiry prep_waste cooking_error customer_rejection breakage quality overproduction
  accidental`.split(/\s+/);
const MOVES = ['submitted', 'approved', 'ordered', 'received', 'rejected'];

/** A restaurant's own store: what lies there, its counts, what it asks for, gets and throws away. */
export function kitchenStock({ app, tables, books }: Company, house: House) {
  const { products, locations, restCounts, requisitions, restTransfers, restWaste } = tables;
  const { stock } = books;
  const storeOf = (restaurant: Row): string =>
    restaurant.location_id ?? refuse(409, 'no_location', 'Restoranın əsas anbarı təyin olunmayıb.');
  const product = (id: unknown): Row =>
    products.find((one) => one.id === id) ?? refuse(404, 'product_not_found', 'Məhsul tapılmadı.');
  const of = (rows: Row[], { id }: Row) => rows.filter((one) => one.restaurant_id === id);
  const lying = (place: string) =>
    tables.stock
      .filter((row) => row.location_id === place)
      .map((row) => ({ product: product(row.product_id), qty: Number(row.qty_on_hand) }));
  const one = (rows: Row[], id: string | undefined, code: string): Row =>
    rows.find((row) => row.id === id) ?? refuse(404, code);

  app.get('/restaurant/inventory/stock', (c) => {
    sees(c);
    const restaurant = house.asked(c);
    const rows = lying(storeOf(restaurant)).map(({ product, qty }) => {
      const least = restaurant.minimums?.[product.id] ?? null;
      return {
        ...{ product_id: product.id, name: product.name_az, unit: product.unit, on_hand: dec(qty, 3) },
        ...{ reorder_threshold: least, value: dec(qty * Number(product.cost_price)) },
        low: least !== null && qty <= Number(least),
      };
    });
    const missing = rows.filter((row) => Number(row.on_hand) < 0).length;
    return c.json({
      ...{ rows, total_value: dec(sum(rows, ({ value }) => value)), low_count: rows.filter(({ low }) => low).length },
      note: missing > 0 ? `${missing} məhsulun qalığı mənfidir: mədaxil yazılmayıb.` : null,
    });
  });

  // ---------------------------------------------------------------- counts

  const shownCount = (count: Row) => ({
    ...count,
    lines: count.lines.map((line: Row) => ({
      ...line,
      variance: dec(line.counted_qty === null ? 0 : Number(line.counted_qty) - Number(line.system_qty), 3),
    })),
  });
  const count = (id: string | undefined) => one(restCounts, id, 'count_not_found');
  const draft = (id: string | undefined) => {
    const found = count(id);
    return found.status === 'posted' ? refuse(409, 'posted', 'Sayım artıq təsdiqlənib.') : found;
  };
  app.get('/restaurant/counts', (c) => {
    need(c, POS);
    return c.json(of(restCounts, house.asked(c)).map(({ lines: _, ...head }) => head));
  });
  app.get('/restaurant/counts/:id', (c) => c.json((need(c, POS), shownCount(count(c.req.param('id'))))));
  app.post('/restaurant/counts', async (c) => {
    need(c, POS);
    const { restaurant_id, blind } = await body(c);
    const restaurant = house.restaurant(restaurant_id);
    const row: Row = {
      ...{ id: crypto.randomUUID(), doc_no: nextNo(restCounts, 'RS'), restaurant_id, blind, status: 'draft' },
      count_date: day(),
      lines: lying(storeOf(restaurant)).map(({ product, qty }) => countLine(product, qty)),
    };
    restCounts.unshift(row);
    return c.json(shownCount(row), 201);
  });
  app.put('/restaurant/counts/:id', async (c) => {
    need(c, POS);
    const row = draft(c.req.param('id'));
    for (const { id, counted_qty } of (await body(c)).lines) {
      const line = row.lines.find((one: Row) => one.id === id) ?? refuse(404, 'line_not_found');
      if (!(Number(counted_qty) >= 0)) refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');
      line.counted_qty = dec(counted_qty, 3);
    }
    return c.json(shownCount(row));
  });
  app.post('/restaurant/counts/:id/post', (c) => {
    need(c, 'restaurant.settings.manage');
    const row = draft(c.req.param('id'));
    if (row.lines.some((line: Row) => line.counted_qty === null)) refuse(422, 'incomplete', 'Hər sətri sayın.');
    const location_id = storeOf(house.restaurant(row.restaurant_id));
    for (const line of row.lines) {
      const delta = Number(line.counted_qty) - stock.qty(line.product_id, location_id);
      const move = { product_id: line.product_id, location_id, delta, ref_doc_no: row.doc_no };
      if (delta !== 0) stock.move({ ...move, reason: 'restaurant_count' });
    }
    return c.json(shownCount(Object.assign(row, { status: 'posted' })));
  });

  // ---------------------------------------------------------------- what it asks for

  app.get('/restaurant/requisitions', (c) => c.json((need(c, POS), of(requisitions, house.asked(c)))));
  app.post('/restaurant/requisitions', async (c) => {
    need(c, POS);
    const sent = await body(c);
    house.restaurant(sent.restaurant_id);
    if (sent.lines.length === 0) refuse(422, 'empty', 'Tələbdə məhsul yoxdur.');
    const lines = sent.lines.map((line: Row) => ({ ...line, product_name: product(line.product_id).name_az }));
    const row = { ...sent, id: crypto.randomUUID(), doc_no: nextNo(requisitions, 'TL'), status: 'submitted', lines };
    requisitions.unshift(row);
    return c.json(row, 201);
  });
  const requisition = (id: string | undefined) => one(requisitions, id, 'requisition_not_found');
  app.post('/restaurant/requisitions/:id/status', async (c) => {
    need(c, 'restaurant.settings.manage', 'po.write');
    const row = requisition(c.req.param('id'));
    const { status } = await body(c);
    if (!MOVES.includes(status) || row.status === status) refuse(409, 'bad_status');
    return c.json(Object.assign(row, { status }));
  });
  app.post('/restaurant/requisitions/:id/create-po', async (c) => {
    need(c, 'restaurant.settings.manage', 'po.write');
    const row = requisition(c.req.param('id'));
    mustBe(row, 'submitted', 'approved');
    const { supplier_id } = await body(c);
    if (!tables.suppliers.some(({ id }) => id === supplier_id)) refuse(404, 'supplier_not_found');
    const location_id = storeOf(house.restaurant(row.restaurant_id));
    const lines = row.lines.map((line: Row) => ({
      ...{ product_id: line.product_id, qty: Number(line.qty), unit_cost: null },
    }));
    const made = newPurchaseOrder(tables, { supplier_id, location_id, lines });
    Object.assign(row, { status: 'ordered' });
    return c.json({ id: made.id, po_no: made.doc_no }, 201);
  });

  // ---------------------------------------------------------------- transfers and waste

  app.get('/restaurant/transfers', (c) => c.json((need(c, POS), of(restTransfers, house.asked(c)))));
  app.post('/restaurant/transfers', async (c) => {
    need(c, POS);
    const sent = await body(c);
    const [from, to] = [sent.from_location_id, sent.to_location_id].map((id) =>
      one(locations, id, 'location_not_found'),
    );
    if (from === to) refuse(422, 'same_location', 'Eyni anbar ola bilməz.');
    const goods = sent.lines.map((line: Row) => ({ product: product(line.product_id), qty: Number(line.qty) }));
    stock.mustHave(from.id, sent.lines);
    const row: Row = {
      ...{ id: crypto.randomUUID(), restaurant_id: house.restaurant(sent.restaurant_id).id },
      ...{ doc_no: nextNo(restTransfers, 'RT'), transfer_date: day() },
      ...{ from_location_name: from.name, to_location_name: to.name },
      lines: goods.map((one: { product: Row; qty: number }) => ({
        ...{ product_name: one.product.name_az, qty: dec(one.qty, 3) },
      })),
    };
    for (const { product, qty } of goods) {
      const move = { product_id: product.id, ref_doc_no: row.doc_no };
      stock.move({ ...move, location_id: from.id, delta: -qty, reason: 'restaurant_transfer_out' });
      stock.move({ ...move, location_id: to.id, delta: qty, reason: 'restaurant_transfer_in' });
    }
    restTransfers.unshift(row);
    return c.json(row, 201);
  });

  app.get('/restaurant/waste', (c) => c.json((need(c, POS), of(restWaste, house.asked(c)))));
  app.post('/restaurant/waste', async (c) => {
    need(c, POS);
    const sent = await body(c);
    const restaurant = house.restaurant(sent.restaurant_id);
    if (!WASTE.includes(sent.reason)) refuse(422, 'bad_reason', 'Səbəb düzgün deyil.');
    const row = wasteOf(product(sent.product_id), sent, businessDay(restaurant));
    const move = { product_id: sent.product_id, location_id: storeOf(restaurant), delta: -row.taken };
    stock.move({ ...move, reason: 'restaurant_waste' });
    restWaste.unshift(row);
    return c.json(row, 201);
  });
}

export const countLine = (product: Row, qty: number, counted: number | null = null): Row => ({
  ...{ id: crypto.randomUUID(), product_id: product.id, product_name: product.name_az, unit: product.unit },
  ...{ system_qty: dec(qty, 3), counted_qty: counted === null ? null : dec(counted, 3) },
});

/** `taken` is in the product's own unit. */
export function wasteOf(product: Row, sent: Record<string, any>, business_date: string): Row {
  const isPart = (sent.uom === 'g' && product.unit === 'kg') || (sent.uom === 'ml' && product.unit === 'l');
  const taken = Number(sent.qty) * (isPart ? 0.001 : 1);
  return {
    ...{ id: crypto.randomUUID(), restaurant_id: sent.restaurant_id, product_name: product.name_az, taken },
    ...{ qty: dec(sent.qty, 3), uom: sent.uom, reason: sent.reason, notes: sent.notes ?? null, business_date },
    total_cost: dec(taken * Number(product.cost_price)),
  };
}

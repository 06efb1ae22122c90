import type { Company } from '../company';
import { body, type Ctx, dec, find, may, need, now, type Row, refuse, sum } from '../kit';
import { moveCar, named, pay, vinTail } from './carBook';
import { lifetimeOf } from './cars';

const SEES = ['avto.view', 'avto.manage'];

/** Puts a used part among the others, so that it has a card and lies in the warehouse. */
export function layUsedPart({ tables, books }: Pick<Company, 'tables' | 'books'>, car: Row, part: Row) {
  const { product_id: id, name, price, in_stock, oem } = part;
  const { products, locations, avtoParts } = tables;
  const sums = { sale_price: dec(price), cost_price: '0.0000', location_prices: [] };
  products.push({
    ...{ ...products[0], id, name_az: `${name} ${car.make} ${car.model}`, name_ru: null, unit: 'pcs', ...sums },
    ...{ barcode: null, extra_barcodes: [], plu_code: null, image_url: null, created_at: now() },
  });
  avtoParts.push({
    ...{ id, part_brand: car.make, part_kind: 'used', bins: {}, min_qty: null, max_qty: null, supplier_id: null },
    numbers: oem ? [{ id: crypto.randomUUID(), number: oem, kind: 'oem', brand: car.make }] : [],
    fitment: [{ id: crypto.randomUUID(), ...named(car), year_from: car.year, year_to: car.year, engine: null }],
    ...{ service_price: null, wholesale_price: null, note: null, analogues: [], replaces: null },
  });
  if (in_stock > 0) {
    books.stock.move({ product_id: id, location_id: locations[0].id, delta: in_stock, reason: 'opening' });
  }
}

/** Cars that go to their parts, and the used parts that come of them. */
export function scrapping({ app, tables, books }: Company) {
  const carOf = (c: Ctx) => find(tables.avtoCars, c.req.param('id'));
  const caseOf = (car: Row) => tables.avtoScraps.find((one) => one.vehicle_id === car.id);
  /** What is left of a used part, wherever it was sold or used. */
  const leftOf = ({ product_id }: Row) => sum(tables.locations, (one) => books.stock.qty(product_id, one.id));
  const answer = (c: Ctx, car: Row, status: 200 | 201 = 200) => {
    const { id, vin, plate = null, stage } = car;
    const found = caseOf(car);
    const { vehicle_id: _, parts = [], ...scrap } = found ?? ({} as Row);
    return c.json(
      {
        vehicle: { id, ...named(car), vin, plate, stage },
        scrap: found ? scrap : null,
        parts: parts.map((part: Row) => ({ ...part, in_stock: leftOf(part) })),
        lifetime: may(need(c), 'avto.costs') ? lifetimeOf(tables, car) : null,
      },
      status,
    );
  };
  const openOf = (c: Ctx) => {
    need(c, 'avto.manage');
    const scrap = caseOf(carOf(c));
    if (scrap?.status !== 'open') return refuse(409, 'closed', 'Utilizasiya bağlanıb.');
    return scrap;
  };

  app.get('/avto/vehicles/:id/scrap', (c) => {
    need(c, ...SEES);
    return answer(c, carOf(c));
  });
  app.post('/avto/vehicles/:id/scrap', async (c) => {
    const me = need(c, 'avto.manage');
    const car = carOf(c);
    if (caseOf(car)) refuse(409, 'wrong_status', 'Avtomobil artıq utilizasiyadadır.');
    const { reason, final_km, buy_price, buy_paid_account } = await body(c);
    tables.avtoScraps.unshift({
      ...{ id: crypto.randomUUID(), vehicle_id: car.id, status: 'open', reason, final_km: final_km ?? null },
      ...{
        buy_price: buy_price ?? null,
        documents: {},
        metal_amount: '0.00',
        metal_kg: null,
        parts: [],
        created_at: now(),
      },
    });
    pay(books, buy_paid_account, -Number(buy_price ?? 0), { kind: 'car_buy_back', title: car.owner?.name });
    moveCar(car, 'scrapped', me, reason);
    return answer(c, car, 201);
  });
  app.patch('/avto/vehicles/:id/scrap', async (c) => {
    const scrap = openOf(c);
    const { documents, ...sent } = await body(c);
    if (documents) scrap.documents = { ...scrap.documents, ...documents };
    if ('metal_amount' in sent) Object.assign(scrap, { ...sent, metal_amount: dec(sent.metal_amount) });
    return answer(c, carOf(c));
  });
  app.post('/avto/vehicles/:id/scrap/parts', async (c) => {
    const scrap = openOf(c);
    const { name, condition, price, oem } = await body(c);
    const made = { name, condition, oem: oem ?? null, price: dec(price), in_stock: 1, active: true };
    const part = { id: '', product_id: crypto.randomUUID(), ...made };
    scrap.parts.push(part);
    layUsedPart({ tables, books }, carOf(c), part);
    return answer(c, carOf(c), 201);
  });
  app.delete('/avto/vehicles/:id/scrap/parts/:part', (c) => {
    const part = openOf(c).parts.find((one: Row) => one.product_id === c.req.param('part'));
    if (!part || !leftOf(part)) refuse(409, 'wrong_status', 'Hissə artıq satılıb.');
    part.active = false;
    for (const { id: location_id } of tables.locations) {
      const { product_id } = part;
      const there = books.stock.qty(product_id, location_id);
      if (there) books.stock.move({ product_id, location_id, delta: -there, reason: 'adjustment' });
    }
    return answer(c, carOf(c));
  });
  app.post('/avto/vehicles/:id/scrap/close', (c) => {
    Object.assign(openOf(c), { status: 'closed', closed_at: now() });
    return answer(c, carOf(c));
  });

  app.get('/avto/used-parts', (c) => {
    need(c, 'avto.parts', 'avto.manage');
    const rows = tables.avtoScraps.flatMap((scrap) => {
      const car = find(tables.avtoCars, scrap.vehicle_id);
      return scrap.parts
        .map((part: Row) => ({ ...part, in_stock: leftOf(part) }))
        .filter((part: Row) => part.in_stock > 0)
        .map(({ product_id: id, name, condition, in_stock, price }: Row) => ({
          ...{ id, name, condition, in_stock, price, vehicle: { ...named(car), vin_tail: vinTail(car) } },
        }));
    });
    return c.json({ rows });
  });
}

import type { Company } from '../company';
import { body, type Ctx, dec, find, need, now, type Row, refuse } from '../kit';
import { moveCar, named, pay, vinTail } from './carBook';
import { lifetimeOf } from './cars';

const SEES = ['avto.view', 'avto.manage'];

/** Cars that go to their parts, and the used parts that come of them. */
export function scrapping({ app, tables, books }: Company) {
  const carOf = (c: Ctx) => find(tables.avtoCars, c.req.param('id'));
  const caseOf = (car: Row) => tables.avtoScraps.find((one) => one.vehicle_id === car.id);
  const answer = (c: Ctx, car: Row, status: 200 | 201 = 200) => {
    const { id, vin, plate = null, stage } = car;
    const found = caseOf(car);
    const { vehicle_id: _, parts = [], ...scrap } = found ?? ({} as Row);
    return c.json(
      {
        vehicle: { id, ...named(car), vin, plate, stage },
        scrap: found ? scrap : null,
        parts,
        lifetime: lifetimeOf(tables, car),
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
    scrap.parts.push({ product_id: crypto.randomUUID(), ...made });
    return answer(c, carOf(c), 201);
  });
  app.delete('/avto/vehicles/:id/scrap/parts/:part', (c) => {
    const part = openOf(c).parts.find((one: Row) => one.product_id === c.req.param('part'));
    if (!part?.in_stock) refuse(409, 'wrong_status', 'Hissə artıq satılıb.');
    Object.assign(part, { active: false, in_stock: 0 });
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
        .filter((part: Row) => part.in_stock > 0)
        .map(({ product_id: id, name, condition, in_stock, price }: Row) => ({
          ...{ id, name, condition, in_stock, price, vehicle: { ...named(car), vin_tail: vinTail(car) } },
        }));
    });
    return c.json({ rows });
  });
}

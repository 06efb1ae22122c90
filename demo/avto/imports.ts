/*
 * Serves the cars being brought in from abroad and the shipments they travel in. A shipment keeps
 * no list of its cars: each car carries a `shipment_id`, and `carsOf` gathers them whenever a
 * stage or a cost has to reach the whole load. Stages and costs are then written car by car
 * through `moveCar` and `bookCost`, so the shipment itself holds neither.
 */
import type { Company } from '../company';
import { body, type Ctx, find, need, type Row, refuse, round2 } from '../kit';
import { bookCost, isOnWay, moveCar, note, rateOf, showImport } from './carBook';

const SEES = ['avto.view', 'avto.manage'];
const KINDS = ['stage', 'document'];

/** Equal shares to the qəpik; the first ones bear what is left over. */
function split(amount: number, count: number): number[] {
  // Works in whole qəpik so that the shares add up to the amount exactly. 100 over 3 cars is 10
  // 000 coins, 3 333 each with 1 left over: 33.34, 33.33 and 33.33.
  const coins = Math.round(amount * 100);
  return Array.from({ length: count }, (_, i) =>
    round2((Math.floor(coins / count) + (i < coins % count ? 1 : 0)) / 100),
  );
}

/** Cars on their way from abroad, and the containers that carry them. */
export function imports(company: Company) {
  const { app, tables } = company;
  const shipmentOf = (c: Ctx) => find(tables.avtoShipments, c.req.param('id'));
  const carsOf = (shipment: Row) => tables.avtoCars.filter((car) => car.shipment_id === shipment.id);

  app.get('/avto/import', (c) => {
    const me = need(c, ...SEES);
    // A purchased car counts only once it has a shipment; until then it isn't part of the import.
    const cars = tables.avtoCars.filter((car) => isOnWay(car) || (car.stage === 'purchased' && car.shipment_id));
    const events = cars.flatMap((car) =>
      (car.events ?? [])
        .filter((event: Row) => KINDS.includes(event.kind))
        .map((event: Row) => ({ ...event, vehicle: `${car.make} ${car.model} ${car.year}`, vehicle_id: car.id })),
    );
    // Sorted across all cars before the cut, so the 25 kept are the newest overall and not those
    // of the first cars.
    events.sort((a: Row, b: Row) => b.at.localeCompare(a.at));
    return c.json({ vehicles: cars.map((car) => showImport(tables, car, me)), events: events.slice(0, 25) });
  });

  app.get('/avto/shipments', (c) => {
    need(c, ...SEES);
    const openOnly = c.req.query('open_only') === 'true';
    return c.json(tables.avtoShipments.filter((one) => !openOnly || !one.arrived_date));
  });
  app.post('/avto/shipments', async (c) => {
    const me = need(c, 'avto.manage');
    const { vehicle_ids = [], ...fields } = await body(c);
    // Checked before anything is stored, so a refused shipment leaves no car linked to it.
    if (tables.avtoShipments.some((one) => one.ref === fields.ref)) {
      refuse(409, 'ref_exists', 'Bu nömrə ilə reys artıq var.');
    }
    const shipment: Row = { id: crypto.randomUUID(), arrived_date: null, ...fields };
    tables.avtoShipments.unshift(shipment);
    for (const id of vehicle_ids) {
      const car = find(tables.avtoCars, id);
      // Overwrites an earlier link, so a car is in one shipment at a time.
      car.shipment_id = shipment.id;
      note(car, 'shipment', { message: fields.ref }, me.name);
    }
    return c.json(shipment, 201);
  });
  app.patch('/avto/shipments/:id', async (c) => {
    need(c, 'avto.manage');
    const { eta } = await body(c);
    return c.json(Object.assign(shipmentOf(c), { eta }));
  });
  app.post('/avto/shipments/:id/stage', async (c) => {
    const me = need(c, 'avto.manage');
    const { stage } = await body(c);
    // Cars that have gone past the journey, or already stand at this stage, are left alone and not
    // counted in the answer.
    const moving = carsOf(shipmentOf(c)).filter(
      (car) => (isOnWay(car) || car.stage === 'purchased') && car.stage !== stage,
    );
    for (const car of moving) moveCar(car, stage, me);
    return c.json({ moved: moving.length });
  });
  app.post('/avto/shipments/:id/costs', async (c) => {
    const me = need(c, 'avto.manage');
    need(c, 'avto.costs');
    const sent = await body(c);
    const cars = carsOf(shipmentOf(c));
    if (cars.length === 0) refuse(409, 'shipment_empty', 'Reysdə avtomobil yoxdur.');
    // Written as a negated comparison so that text which isn't a number is refused too: NaN is
    // never greater than 0.
    if (!(Number(sent.amount) > 0)) refuse(422, 'amount_bad', 'Məbləğ sıfırdan böyük olmalıdır.');
    const shares = split(Number(sent.amount), cars.length);
    // The converted total is split by itself. Converting each rounded share instead could leave
    // the manats a qəpik off the total.
    const manats = split(Number(sent.amount) * rateOf(tables, sent), cars.length);
    cars.forEach((car, i) => {
      bookCost(company, car, { ...sent, amount: shares[i], amount_azn: manats[i] }, me);
    });
    return c.json({ cars: cars.length }, 201);
  });
}

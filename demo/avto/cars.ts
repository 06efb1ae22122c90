/*
 * Serves the cars over HTTP: the board, one card, its history, costs, files and lifetime sums, and
 * the settings. Each handler first asks need for the right to go on, then works on the rows in
 * company.tables directly, so a change shows in the next request without a save step. Handlers
 * that change a car mostly leave an event through note and answer with showWholeCar. Two helpers
 * are exported: addCarFile puts a file on a car, and lifetimeOf adds up what it brought and cost.
 */
import type { Company } from '../company';
import { body, type Ctx, dec, find, may, need, now, type Row, refuse, search } from '../kit';
import {
  avtoSettings,
  bookCost,
  CLOSED,
  isAged,
  isVin,
  landedCost,
  moveByHand,
  note,
  SEES,
  showCar,
  showWholeCar,
} from './carBook';
import { carPicture } from './carPicture';
import { MODELS } from './exampleCars';

const MANAGES = 'avto.manage';

/** Cars: the board, the card and the form, with what the owner has set up. */
export function cars(company: Company) {
  const { app, tables } = company;
  const carOf = (c: Ctx) => find(tables.avtoCars, c.req.param('id'));
  // Compares the moments at which the two cars entered the stage they are in now, b before a so
  // that the latest comes first. A car with no entry for its stage counts as '' and sinks to the
  // end.
  const newestFirst = (a: Row, b: Row) => (b.timeline?.[b.stage] ?? '').localeCompare(a.timeline?.[a.stage] ?? '');

  app.get('/avto/vehicles', (c) => {
    const me = need(c, ...SEES);
    const stages = c.req.queries('stage') ?? [];
    const all = c.req.query('include_closed') === 'true';
    // Stages named in the query win over include_closed: asking for a closed stage shows it even
    // without the flag. With no stage named, closed cars are left out unless include_closed is
    // exactly 'true'.
    const asked = tables.avtoCars.filter((car) =>
      stages.length > 0 ? stages.includes(car.stage) : all || !CLOSED.includes(car.stage),
    );
    const found = search(asked, c.req.query('q'), ['vin', 'make', 'model', 'year', 'plate', 'stock_no', 'colour']);
    return c.json(found.sort(newestFirst).map((car) => showCar(tables, car, me)));
  });
  app.get('/avto/vehicles/:id', (c) => {
    const me = need(c, ...SEES);
    return c.json(showWholeCar(tables, carOf(c), me));
  });
  app.get('/avto/vehicles/:id/events', (c) => {
    const seesCosts = may(need(c, ...SEES), 'avto.costs');
    const events: Row[] = carOf(c).events ?? [];
    return c.json(events.filter((event) => seesCosts || event.kind !== 'cost')); // it names the amount
  });

  // ---------------------------------------------------------------- a new or a changed car

  app.get('/avto/vin/:vin', (c) => {
    need(c, MANAGES);
    const vin = c.req.param('vin').toUpperCase();
    // A model is looked for only when the whole VIN passes isVin, by comparing its first four
    // characters with mark. A VIN that fails still gets an answer, with decoded false and empty
    // fields, so the form can be filled by hand.
    const model = isVin(vin) ? MODELS.find((one) => one.mark === vin.slice(0, 4)) : undefined;
    const none = { make: null, model: null, trim: null, engine: null, fuel: null, gearbox: null, drive: null };
    // Takes mark and price out, so that neither reaches the answer. With no model found, the nulls
    // of none stand in, which keeps the same keys in both cases; a known trim overrides the null
    // set in the answer.
    const { mark: _, price: __, ...known } = model ?? { mark: '', price: 0, ...none };
    const year = model ? 2010 + '0123456789ABCDEFGHIJ'.indexOf(vin[9]) : null;
    const existing_vehicle_id = tables.avtoCars.find((car) => car.vin === vin)?.id ?? null;
    return c.json({ decoded: !!model, vin, trim: null, ...known, year, existing_vehicle_id });
  });
  app.post('/avto/vehicles', async (c) => {
    const me = need(c, MANAGES);
    // The purchase money is split off here because it becomes cost entries further down and must
    // not end up as fields of the car.
    const { purchase_price, auction_fee, currency, rate, paid_account, ...fields } = await body(c);
    if (!isVin(fields.vin)) refuse(422, 'vin_bad', 'VIN düzgün deyil.');
    if (tables.avtoCars.some((car) => car.vin === fields.vin)) refuse(409, 'vin_exists', 'Bu VIN artıq var.');
    const stage = fields.origin === 'customer' ? 'customer' : 'purchased';
    // Takes the number out of each 'AV-117' as 117; a car without a stock number counts as 0. The
    // next one is the highest plus one, with 100 as the floor, so the first car ever gets AV-101
    // and a highest of 117 gives AV-118. Customers' own cars get null.
    const numbers = tables.avtoCars.map((car) => Number(car.stock_no?.split('-')[1]) || 0);
    const car: Row = {
      ...{ id: crypto.randomUUID(), stage, timeline: { [stage]: now() }, costs: [], papers: {}, files: [] },
      stock_no: stage === 'customer' ? null : `AV-${Math.max(...numbers, 100) + 1}`,
      ...fields,
    };
    tables.avtoCars.unshift(car);
    note(car, 'created', {}, me.name);
    const paid = { currency, rate, paid_account, payee: fields.source_seller };
    // An amount that is absent, empty, zero or not a number is falsy after Number, and then no
    // cost is booked. Both costs share the currency, rate, account and seller in paid.
    if (Number(purchase_price)) bookCost(company, car, { ...paid, cost_type: 'price', amount: purchase_price }, me);
    if (Number(auction_fee)) bookCost(company, car, { ...paid, cost_type: 'auction', amount: auction_fee }, me);
    return c.json(showWholeCar(tables, car, me), 201);
  });
  app.patch('/avto/vehicles/:id', async (c) => {
    const me = need(c, MANAGES);
    const car = carOf(c);
    // These four are dropped from what was sent, so an edit cannot alter them. The stage in
    // particular has its own route, which goes through moveByHand.
    const { id: _, vin: __, origin: ___, stage: ____, ...changes } = await body(c);
    Object.assign(car, changes);
    note(car, 'edited', {}, me.name);
    return c.json(showWholeCar(tables, car, me));
  });

  // ---------------------------------------------------------------- what is done with a car

  app.post('/avto/vehicles/:id/stage', async (c) => {
    const me = need(c, MANAGES);
    const car = carOf(c);
    const { stage, note: why } = await body(c);
    moveByHand(car, stage, me, why ?? null);
    return c.json(showWholeCar(tables, car, me));
  });
  app.post('/avto/vehicles/:id/costs', async (c) => {
    const me = need(c, MANAGES);
    const car = carOf(c);
    const sent = await body(c);
    // Written as a negated comparison so that text such as 'abc' is refused too: it becomes NaN,
    // and NaN <= 0 would be false and let it pass.
    if (!(Number(sent.amount) > 0)) refuse(422, 'amount_bad', 'Məbləğ sıfırdan böyük olmalıdır.');
    if (CLOSED.includes(car.stage)) refuse(409, 'closed', 'Avtomobil artıq bağlanıb.');
    return c.json(bookCost(company, car, sent, me), 201);
  });
  app.post('/avto/vehicles/:id/files', async (c) => {
    const me = need(c, MANAGES, ...SEES);
    const car = carOf(c);
    const { file, kind, doc_type } = await c.req.parseBody();
    // A field that is absent or sent as plain text is not a File. The return also tells the
    // compiler that file is a File from here on.
    if (!(file instanceof File)) return refuse(422, 'file_missing', 'Fayl yoxdur.');
    addCarFile(car, { kind, doc_type, type: file.type, data: Buffer.from(await file.arrayBuffer()) });
    // A paper with a named type also stamps car.papers with the time it came, under that type; a
    // later upload of the same type replaces the stamp, while both files stay in car.files.
    if (kind === 'document' && typeof doc_type === 'string') {
      car.papers = { ...car.papers, [doc_type]: now() };
      note(car, 'document', { message: doc_type }, me.name);
    } else note(car, 'photo', {}, me.name);
    return c.json(showWholeCar(tables, car, me), 201);
  });
  app.get('/avto/vehicles/:id/files/:file', (c) => {
    need(c, ...SEES);
    const car = carOf(c);
    const { type, data } = find<Row>(car.files ?? [], c.req.param('file'));
    // A file stored without data is answered with the drawn car in its colour, and the content
    // type has to switch to SVG along with it.
    return c.body(data ?? carPicture(car.colour), 200, { 'Content-Type': data ? type : 'image/svg+xml' });
  });

  /** The visits to the workshop are work orders of the same car. */
  app.get('/avto/vehicles/:id/lifetime', (c) => {
    need(c, 'avto.costs');
    return c.json(lifetimeOf(tables, carOf(c)));
  });

  // ---------------------------------------------------------------- the owner's counts and settings

  app.get('/avto/summary', (c) => {
    need(c, ...SEES);
    const { aged_stock_days } = avtoSettings(tables);
    return c.json({ aged: tables.avtoCars.filter((car) => isAged(tables, car)).length, aged_stock_days });
  });
  app.get('/avto/settings', (c) => {
    need(c);
    return c.json(avtoSettings(tables));
  });
  app.put('/avto/settings', async (c) => {
    need(c, MANAGES);
    // Merges what was sent into the settings object, so keys that were not sent keep their values.
    return c.json(Object.assign(avtoSettings(tables), await body(c)));
  });
}

/** Adds a picture or a paper to a car, and gives its id. */
export function addCarFile(car: Row, file: Record<string, unknown>): string {
  const id = crypto.randomUUID();
  // The given file should carry no id of its own: it is spread after the new id and would override
  // it, and the returned id would then find nothing.
  car.files = [...(car.files ?? []), { id, ...file }];
  return id;
}

/** What the car has brought and cost in all its years. */
export function lifetimeOf({ workOrders = [], avtoScraps = [] }: Company['tables'], car: Row) {
  // Labour alone: 2.5 norm hours at a rate of 40 are worth 100. Parts used on the order are not
  // counted here.
  const worth = (order: Row) =>
    order.jobs.reduce((sum: number, job: Row) => sum + Number(job.norm_hours) * Number(job.rate), 0);
  // Only delivered visits count, so work still under way does not change the sums.
  const visits = workOrders.filter((one) => one.vehicle_id === car.id && one.stage === 'delivered');
  const scrap = avtoScraps.find((one) => one.vehicle_id === car.id);
  // Adds the prices of the parts marked active; a car that was not scrapped has no parts and gives
  // 0.
  const parts = (scrap?.parts ?? []).reduce((sum: number, one: Row) => sum + (one.active ? Number(one.price) : 0), 0);
  const metal = Number(scrap?.metal_amount ?? 0);
  const year = (at?: string) => (at ? Number(at.slice(0, 4)) : null);
  // Money spent is negative and money earned positive, so the total is a plain sum: bought for
  // 12000, sold for 14500 and serviced for 300 gives 2800. Lines of zero are dropped, including
  // the -0 that negating an empty amount gives, because -0 !== 0 is false.
  const lines: Row[] = [
    { id: '', kind: 'purchase', amount: -landedCost(car), year: year(car.purchase_date), ref: car.stock_no },
    { id: '', kind: 'sale', amount: Number(car.sold_price ?? 0), year: year(car.timeline?.sold) },
    { id: '', kind: 'service', amount: visits.reduce((sum, one) => sum + worth(one), 0), count: visits.length },
    { id: '', kind: 'buy_back', amount: -Number(scrap?.buy_price ?? 0), year: year(scrap?.created_at) },
    { id: '', kind: 'parts_metal', amount: parts + metal, parts: dec(parts), metal: dec(metal) },
  ].filter((line) => line.amount !== 0);
  // Amounts stay numbers until here, since dec prepares them for display and the total must be
  // summed first. The null count is overridden only by the service line, which has its own.
  return {
    lines: lines.map(({ id: _, ...line }) => ({ count: null, ...line, amount: dec(line.amount) })),
    total: dec(lines.reduce((sum, line) => sum + line.amount, 0)),
  };
}

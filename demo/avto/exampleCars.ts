/*
 * Builds the demo dealership's stock: shipments dated around today, and cars whose dates, money,
 * papers and history agree with the stage they stand in. exampleCars goes through the stage counts
 * and has makeCar build one row per car. There the timeline comes first, the costs follow from the
 * steps in it, the prices from the costs, and the events from all of these. Random choices come
 * from one roll shared by all cars, so the order of calls shapes the data. Ids are derived from
 * stage and index, which lets sales data point at a car without searching for it.
 */
import { day, dec, dice, past, type Row, round2, uuid } from '../kit';
import { CHAIN } from './carBook';

/** What the dealership trades in. The first letters of a VIN tell the model. */
export const MODELS = [
  {
    mark: 'TF5S',
    make: 'Tufan',
    model: 'T5',
    engine: '1.6',
    fuel: 'petrol',
    gearbox: 'automatic',
    drive: 'FWD',
    price: 9800,
  },
  {
    mark: 'TF7C',
    make: 'Tufan',
    model: 'T7 Cross',
    engine: '2.0',
    fuel: 'hybrid',
    gearbox: 'cvt',
    drive: 'AWD',
    price: 18400,
  },
  {
    mark: 'KP2H',
    make: 'Kəpəz',
    model: 'K2',
    engine: '1.2',
    fuel: 'petrol',
    gearbox: 'manual',
    drive: 'FWD',
    price: 5200,
  },
  {
    mark: 'KP4W',
    make: 'Kəpəz',
    model: 'K4',
    engine: '1.8',
    fuel: 'diesel',
    gearbox: 'automatic',
    drive: 'FWD',
    price: 11600,
  },
  {
    mark: 'SM3L',
    make: 'Şimşək',
    model: 'S300',
    engine: '3.0',
    fuel: 'petrol',
    gearbox: 'automatic',
    drive: 'RWD',
    price: 27500,
  },
  {
    mark: 'SMEX',
    make: 'Şimşək',
    model: 'Express',
    engine: '2.2',
    fuel: 'diesel',
    gearbox: 'manual',
    drive: 'RWD',
    price: 13900,
  },
  {
    mark: 'XZE1',
    make: 'Xəzri',
    model: 'E1',
    engine: null,
    fuel: 'electric',
    gearbox: 'automatic',
    drive: 'AWD',
    price: 24100,
  },
];

const COLOURS = ['Ağ', 'Qara', 'Gümüşü', 'Qırmızı', 'Mavi', 'Boz'];
const SELLERS: [country: string, seller: string][] = [
  ['US', 'Eastport Auto Auction'],
  ['AE', 'Gulf Motors Trading'],
  ['KR', 'Hanbit Export'],
  ['GE', 'Rustavi Avto'],
];

/** How many cars stand where. */
const COUNTS: [stage: string, count: number][] = [
  ['purchased', 12],
  ['to_port', 10],
  ['at_sea', 18],
  ['at_port', 7],
  ['customs', 9],
  ['prep', 16],
  ['for_sale', 48],
  ['reserved', 5],
  ['trade_in', 3],
  ['customer', 6],
  ['scrapped', 4],
  ['sold', 162],
];
/** How long each stage takes on average. */
const TAKES = [6, 8, 31, 5, 7, 9, 30];

/**
 * i counts from 0 within a stage. The sales data builds the same ids, up to carId('for_sale', 30)
 * and carId('reserved', 4), so those counts must not fall below 31 and 5.
 */
export const carId = (stage: string, i: number) => uuid(`car ${stage} ${i}`);
/**
 * i is the position in the rows of exampleShipments, and CARRIED uses the same positions. A row
 * put in the middle would move cars to another shipment.
 */
const shipmentId = (i: number) => uuid(`car shipment ${i}`);

/** Under way, late, arrived and empty, by the day of arrival. */
export function exampleShipments(): Row[] {
  const rows: [
    ref: string,
    kind: string,
    carrier: string,
    from: string,
    left: number,
    eta: number,
    arrived: boolean,
  ][] = [
    ['TQCU 204817-3', 'container', 'Northline Shipping', 'Savannah', -24, 9, false],
    ['TQCU 198440-6', 'container', 'Northline Shipping', 'Newark', -47, -4, false],
    ['RO-3318', 'roro', 'Qara Dəniz Xətti', 'Dubay', -12, 16, false],
    ['TQCU 187205-1', 'container', 'Northline Shipping', 'Busan', -58, -9, true],
    ['TIR 90-KT-114', 'truck', 'Kür Trans', 'Poti', -14, -7, true],
    ['TQCU 211093-8', 'container', 'Northline Shipping', 'Savannah', 3, 41, false],
  ];
  // left and eta are days from today, so an eta of -4 without an arrival is late. An arrival falls
  // one day after the eta: -9 gives -8.
  return rows.map(([ref, kind, carrier, route_from, left, eta, arrived], i) => ({
    ...{ id: shipmentId(i), ref, kind, carrier, route_from, route_to: 'Bakı', departure_date: day(left) },
    ...{ eta: day(eta), arrived_date: arrived ? day(eta + 1) : null },
  }));
}
/** The shipments that cars of a stage travel on; the last one carries none yet. */
const CARRIED: Record<string, number[]> = { to_port: [2], at_sea: [0, 1, 2], at_port: [3, 4], customs: [3, 4] };

/** Three hundred cars in all stages, the same at every start but for their days. */
export function exampleCars(): Row[] {
  const roll = dice(29);
  // Raised before use, so the numbers run from 101 to 400 over all stages, while i starts again at
  // 0 in each stage.
  let number = 100;
  return COUNTS.flatMap(([stage, count]) => Array.from({ length: count }, (_, i) => makeCar(stage, i, ++number, roll)));
}

function makeCar(stage: string, i: number, number: number, roll: (below: number) => number): Row {
  const id = carId(stage, i);
  // Counts the ids given out for this car. nextId keeps the first 24 characters of the car's id
  // and writes the count over the last 12, so the third one ends in 000000000003. Costs, events
  // and photos share the count.
  let made = 0;
  /** Ids that are the same at every start, without making a name for each. */
  const nextId = () => id.slice(0, 24) + String(++made).padStart(12, '0');
  const { mark, price, ...model } = MODELS[roll(MODELS.length)];
  const age = roll(10);
  // Each year of age takes off five percent. A price of 9800 at age 4 with a roll of 3 gives 9800
  // * 0.8 + 300 = 8140.
  const bought = round2(price * (1 - age * 0.05) + roll(9) * 100);
  const [source_country, source_seller] = SELLERS[roll(SELLERS.length)];

  // The way that it has come, backwards from today.
  const isClosed = ['sold', 'customer', 'scrapped'].includes(stage);
  // Days since the car entered its present stage. Closed cars lie four days apart, so the last of
  // 162 sold ones left 2 + 161 * 4 = 646 days ago.
  const waits =
    stage === 'customs' && i === 0 ? 26 : stage === 'for_sale' ? 2 + i * 3 : isClosed ? 2 + i * 4 : roll(6) + 1;
  const inChain = CHAIN.indexOf(stage);
  const walked =
    stage === 'customer' || stage === 'trade_in' ? [] : CHAIN.slice(0, inChain < 0 ? CHAIN.length : inChain + 1);
  // A stage outside the chain is put at the end. A scrapped car passes through sold first, so
  // reached('sold') holds for it and it gets a plate and a sold price as well.
  const steps = inChain < 0 ? [...walked, ...(stage === 'scrapped' ? ['sold'] : []), stage] : walked;
  const timeline: Record<string, string> = {};
  let days = waits;
  // Goes from the newest step to the oldest, moving further back each time. The TAKES entry is the
  // gap before the step just written; a step without an entry counts 20. With 31 days and a roll
  // of 3 the gap is 1 + round(31 * 1.0) = 32. The added 1 keeps two steps from falling on the same
  // day.
  for (const step of [...steps].reverse()) {
    timeline[step] = past(-days, `${10 + (i % 8)}:${10 + (number % 45)}`);
    days += 1 + Math.round((TAKES[CHAIN.indexOf(step) - 1] ?? 20) * (0.7 + roll(6) / 10));
  }
  // A customer's own car was not bought. The null later leaves out its price cost, seller, lot and
  // stock number.
  const purchase_date = stage === 'customer' ? null : timeline[steps[0]].slice(0, 10);
  const reached = (one: string) => one in timeline;

  // What it has cost on the way.
  const buyer = 'Mətin Cəlilov';
  const costs: Row[] = [];
  // Adds one row with the amount in its own currency and in AZN: 385 USD at 1.7 is 654.5. The date
  // is that of the step named in when, or day() if the car has no such step.
  const cost = (
    cost_type: string,
    amount: number,
    currency: string,
    when: string,
    payee: string,
    paid: string | null,
  ) => {
    const rate = currency === 'USD' ? 1.7 : 1;
    const amount_azn = dec(round2(amount * rate));
    const money = { amount: dec(amount), currency, rate: dec(rate, 4), amount_azn };
    const cost_date = timeline[when]?.slice(0, 10) ?? day();
    costs.push({ id: nextId(), cost_type, cost_date, payee, description: null, paid_account: paid, ...money });
  };
  if (purchase_date) {
    cost('price', bought, 'USD', steps[0], source_seller, 'transfer');
    if (source_country === 'US') cost('auction', 385 + roll(5) * 20, 'USD', 'purchased', source_seller, 'transfer');
  }
  if (reached('at_sea')) cost('freight', 950 + roll(8) * 50, 'USD', 'at_sea', 'Northline Shipping', 'transfer');
  if (reached('prep')) cost('customs', round2(bought * 0.31 + 210.35), 'AZN', 'customs', 'Gömrük Komitəsi', 'transfer');
  if (reached('for_sale')) cost('prep', 180 + roll(9) * 35, 'AZN', 'prep', 'Usta Servis', roll(3) ? 'cash' : null);
  const landed = costs.reduce((sum, one) => sum + Number(one.amount_azn), 0);

  // Prices: one in forty is sold at a loss, and one for sale has none yet.
  const factor = number % 40 === 7 ? 0.94 : 1.08 + roll(8) / 100;
  // Rounded to hundreds: 18,430 landed at 1.10 is 20,273, so 20,300. The sold price takes 97 to
  // 100 percent of that in steps of 50: 98 percent is 19,894, so 19,900.
  const list = Math.round((landed * factor) / 100) * 100;
  const priced = reached('prep') && !(stage === 'prep' && i % 3 === 0);
  const sold = reached('sold') ? Math.round((list * (0.97 + roll(4) / 100)) / 50) * 50 : null;

  const papers: Record<string, string> = {};
  const events: Row[] = [];
  const event = (kind: string, when: string, more: object) =>
    events.push({
      id: nextId(),
      kind,
      from_stage: null,
      to_stage: null,
      message: null,
      at: when,
      actor: buyer,
      ...more,
    });
  // A paper takes the time of its step. Without the check, an unreached step would give an event
  // with no time, and the sort below would fail on it.
  const paper = (type: string, step: string) => {
    if (!reached(step)) return;
    papers[type] = timeline[step];
    event('document', timeline[step], { message: type });
  };
  for (const [n, to_stage] of steps.entries()) {
    event('stage', timeline[to_stage], { from_stage: steps[n - 1] ?? null, to_stage });
  }
  paper('invoice', 'purchased');
  paper('title', 'to_port');
  if (!(stage === 'at_port' && i === 1)) paper('bill_of_lading', 'at_sea');
  paper('customs_declaration', 'prep');
  paper('inspection', 'for_sale');
  paper('registration', 'sold');
  for (const { cost_type, amount, currency, cost_date } of costs) {
    event('cost', `${cost_date}T09:30:00.000Z`, { message: `${cost_type} ${amount} ${currency}` });
  }
  if (stage === 'for_sale' && i === 0) {
    for (let n = 1; n <= 6; n++) event('edited', past(-waits - n, '15:20'), {});
  }
  // Newest first. Comparing text works as long as the times share one ISO form, which is why the
  // cost events spell theirs out in full.
  events.sort((a, b) => b.at.localeCompare(a.at));

  // Stages missing from CARRIED give null below. Within the others every ninth car has no
  // shipment, and the rest take turns: at sea, i = 4 goes on shipment 1 and i = 8 on none.
  const carriers = CARRIED[stage];
  const hasPhotos = reached('at_port') && !(stage === 'prep' && i % 4 === 1);
  const year = new Date().getFullYear() - 1 - age;
  // The VIN has 17 characters: mark (4), roll (5), year sign (1) and number (7). The sign is found
  // by counting from 2010, so 2021 gives B. For car 237 the tail is 1,000,000 + 237 * 2,917 =
  // 1691329, and a plate would be 67-AV-237.
  return {
    ...{ id, stage, ...model, year, trim: ['Comfort', 'Premium', null][roll(3)], generation: null },
    vin: `${mark}${String(roll(90_000) + 10_000)}${'0123456789ABCDEFGHIJ'[year - 2010] ?? '0'}${String(1_000_000 + number * 2_917).slice(0, 7)}`,
    ...{ colour: COLOURS[roll(COLOURS.length)], mileage_km: 12_400 + age * 14_350 + roll(900) * 10 },
    plate:
      reached('sold') || stage === 'customer' ? `${10 + (number % 90)}-AV-${String(number).padStart(3, '0')}` : null,
    stock_no: purchase_date ? `AV-${number}` : null,
    location: reached('prep') ? ['Nərimanov meydançası', 'Yasamal salonu'][number % 2] : null,
    origin: purchase_date ? 'purchase' : 'customer',
    ...(purchase_date && { source_country, source_seller, lot_no: `${480_000 + number * 37}`, purchase_date }),
    list_price: priced ? dec(list) : null,
    min_price: priced ? dec(Math.round((list * 0.96) / 50) * 50) : null,
    sold_price: sold && dec(sold),
    ...(priced && { warranty_months: 6, warranty_km: 10_000 }),
    shipment_id: carriers && i % 9 !== 8 ? shipmentId(carriers[i % carriers.length]) : null,
    ...{ timeline, costs, papers, events },
    files: hasPhotos ? Array.from({ length: 1 + (i % 4) }, () => ({ id: nextId(), kind: 'photo' })) : [],
  };
}

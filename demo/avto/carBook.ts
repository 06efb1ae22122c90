import type { Company } from '../company';
import { day, dayOf, dec, find, may, now, type Row, refuse, round2, sum } from '../kit';
import type { Person } from '../people';

// What a car costs and brings, how long it stands and what it still lacks: reckoned from the one table `tables.avtoCars`
// for the board, the card, the approvals, the deals and the dashboard. A car holds its `timeline` (stage: when), `costs`,
// `papers` (type: when it came), `files` and `events`; what it lacks counts as none.

type Tables = Company['tables'];

export const CHAIN = ['purchased', 'to_port', 'at_sea', 'at_port', 'customs', 'prep', 'for_sale'];
export const IN_STOCK = ['prep', 'for_sale', 'reserved'];
export const CLOSED = ['sold', 'customer', 'scrapped'];
const ON_WAY = ['to_port', 'at_sea', 'at_port', 'customs'];

/** The papers of a car; those that it can't be sold without. */
const PAPERS: [type: string, needed: boolean][] = [
  ['invoice', false],
  ['title', true],
  ['bill_of_lading', false],
  ['customs_declaration', true],
  ['inspection', true],
  ['registration', false],
];

/** Who may see cars at all, and who sells them. */
export const SEES = ['avto.view', 'avto.manage', 'avto.sales', 'avto.approve'];
export const SEES_SALES = ['avto.sales', 'avto.approve', 'avto.manage'];

export const avtoSettings = ({ avtoSettings }: Tables) => avtoSettings[0];
export const carOf = ({ avtoCars }: Tables, id: string | null | undefined) => find(avtoCars, id ?? undefined);

const daysFrom = (instant: string, to = now()) =>
  Math.max(0, Math.round((Date.parse(dayOf(to)) - Date.parse(dayOf(instant))) / 86_400_000));
const startOf = (car: Row): string => car.purchase_date ?? Object.values<string>(car.timeline ?? {}).sort()[0] ?? now();
export const daysInStock = (car: Row) => daysFrom(startOf(car), car.timeline?.sold ?? now());
export const isAged = (tables: Tables, car: Row) =>
  IN_STOCK.includes(car.stage) && daysInStock(car) >= avtoSettings(tables).aged_stock_days;

export const landedCost = (car: Row) => round2(sum(car.costs ?? [], (cost: Row) => cost.amount_azn));
/** What is left of a price; null while nobody knows what the car has cost. */
export const marginAt = (car: Row, price: unknown) =>
  car.costs?.length > 0 && price ? round2(Number(price) - landedCost(car)) : null;

const lacks = (car: Row, type: string) => !car.papers?.[type];
export const blockersOf = (car: Row): string[] => [
  ...PAPERS.filter(([type, needed]) => needed && lacks(car, type)).map(([type]) => `doc_missing:${type}`),
  ...(car.list_price ? [] : ['no_price']),
  ...(car.files?.some((file: Row) => file.kind === 'photo') ? [] : ['no_photo']),
];
function alertsOf(tables: Tables, car: Row) {
  const days = daysFrom(car.timeline?.[car.stage] ?? now());
  const eta = tables.avtoShipments.find((one) => one.id === car.shipment_id)?.eta;
  return [
    ...(car.stage === 'customs' && days > avtoSettings(tables).customs_alert_days
      ? [{ code: 'customs_long', days }]
      : []),
    ...(['to_port', 'at_sea'].includes(car.stage) && eta && eta < day() ? [{ code: 'eta_passed', eta }] : []),
    ...(['at_port', 'customs'].includes(car.stage) && lacks(car, 'bill_of_lading')
      ? [{ code: 'doc_missing', doc: 'bill_of_lading' }]
      : []),
  ];
}

const shipmentOf = (tables: Tables, car: Row) => {
  const found = tables.avtoShipments.find((one) => one.id === car.shipment_id);
  if (!found) return null;
  const { id, ref, eta, route_from, route_to, departure_date } = found;
  return { id, ref, eta, route_from, route_to, departure_date };
};
const orNull = (car: Row, ...names: string[]) => Object.fromEntries(names.map((name) => [name, car[name] ?? null]));

/** "make", "model" and "year", by which other records name a car. */
export const named = ({ make, model, year }: Row) => ({ make, model, year: year ?? null });
export const vinTail = (car: Row) => car.vin.slice(-6);

/** A car as a list shows it to this person: what it has cost is not for everybody. */
export function showCar(tables: Tables, car: Row, person: Person) {
  const seesCosts = may(person, 'avto.costs') && car.costs?.length > 0;
  const margin = marginAt(car, car.sold_price ?? car.list_price);
  return {
    ...{ id: car.id, vin: car.vin, vin_tail: vinTail(car), ...named(car), stage: car.stage },
    ...orNull(car, 'colour', 'mileage_km', 'plate', 'stock_no', 'source_country', 'source_seller'),
    ...orNull(car, 'list_price', 'min_price', 'sold_price'),
    landed_cost: seesCosts ? dec(landedCost(car)) : null,
    margin: seesCosts && margin !== null ? dec(margin) : null,
    stage_at: car.timeline?.[car.stage] ?? null,
    days_in_stage: daysFrom(car.timeline?.[car.stage] ?? now()),
    days_in_stock: daysInStock(car),
    shipment: shipmentOf(tables, car),
    alerts: alertsOf(tables, car),
    cover_photo_id: car.files?.find((file: Row) => file.kind === 'photo')?.id ?? null,
  };
}

export const showWholeCar = (tables: Tables, car: Row, person: Person) => ({
  ...showCar(tables, car, person),
  ...orNull(car, 'trim', 'generation', 'engine', 'fuel', 'gearbox', 'drive', 'location', 'lot_no', 'purchase_date'),
  ...orNull(car, 'note', 'warranty_months', 'warranty_km'),
  origin: car.origin ?? 'purchase',
  timeline: car.timeline ?? {},
  sale_blockers: blockersOf(car),
  costs: may(person, 'avto.costs') ? (car.costs ?? []) : null,
  documents: PAPERS.map(([doc_type, required_for_sale]) => ({
    ...{ doc_type, required_for_sale },
    received: !lacks(car, doc_type),
  })),
  files: (car.files ?? []).map(({ id, kind }: Row) => ({ id, kind })),
});

/** A car on its way, with how far it has come. */
export const showImport = (tables: Tables, car: Row, person: Person) => ({
  ...showCar(tables, car, person),
  progress: Math.round((CHAIN.indexOf(car.stage) / (CHAIN.length - 1)) * 100),
  docs_received: PAPERS.filter(([type]) => !lacks(car, type)).length,
  docs_total: PAPERS.length,
});
export const isOnWay = (car: Row) => ON_WAY.includes(car.stage);

// ---------------------------------------------------------------- what happens to a car

export function note(car: Row, kind: string, more: object = {}, actor: string | null = null) {
  car.events ??= [];
  const none = { from_stage: null, to_stage: null, message: null };
  car.events.unshift({ id: crypto.randomUUID(), kind, ...none, at: now(), actor, ...more });
}

/** Puts a car where its documents take it; `moveByHand` asks first whether that may be. */
export function moveCar(car: Row, to_stage: string, by: Person, message: string | null = null) {
  const from_stage = car.stage;
  if (from_stage === to_stage) return;
  car.stage = to_stage;
  car.timeline = { ...car.timeline, [to_stage]: now() };
  note(car, 'stage', { from_stage, to_stage, message }, by.name);
}
export function moveByHand(car: Row, stage: string, by: Person, message: string | null) {
  const open = car.stage === 'trade_in' ? ['prep', 'for_sale'] : CHAIN.includes(car.stage) ? CHAIN : [];
  if (!open.includes(stage)) refuse(409, 'stage_locked', 'Bu mərhələdən əl ilə keçirmək olmaz.');
  const blockers = blockersOf(car);
  if (stage === 'for_sale' && blockers.length > 0) {
    refuse(409, 'sale_not_ready', 'Avtomobil satışa hazır deyil.', { blockers });
  }
  moveCar(car, stage, by, message);
}

/** The pattern of a number that identifies a car. */
export const isVin = (vin: unknown) => /^[A-Z0-9]{17}$/.test(String(vin));

/** Manats for one of the currency: as it was said, else the company's own. */
export function rateOf(tables: Tables, { currency = 'AZN', rate }: Record<string, any>): number {
  const usual: Record<string, number> = { EUR: 1.85, AED: 0.463, KRW: 0.00125 };
  if (currency === 'AZN') return 1;
  return Number(rate ?? usual[currency] ?? avtoSettings(tables).default_usd_rate);
}

/** Books a cost of a car: in manats, and paid from where it was said. */
export function bookCost({ tables, books }: Company, car: Row, sent: Record<string, any>, by: Person) {
  const { cost_type, amount, currency = 'AZN', payee = null, description = null, paid_account = null } = sent;
  const rate = rateOf(tables, sent);
  const amount_azn = sent.amount_azn ?? round2(Number(amount) * rate);
  const cost: Row = {
    ...{ id: crypto.randomUUID(), cost_type, cost_date: day(), payee, description, paid_account, currency },
    ...{ amount: dec(amount), rate: dec(rate, 6), amount_azn: dec(amount_azn) },
  };
  car.costs = [...(car.costs ?? []), cost];
  note(car, 'cost', { message: `${cost_type} ${dec(amount)} ${currency}` }, by.name);
  pay(books, paid_account, -amount_azn, { kind: 'car_cost', title: payee });
  return cost;
}

/** Money that came in for a car, or went out; an account of null means that it is still owed. */
export function pay(
  books: Company['books'],
  account: string | null,
  amount: number,
  more: { kind: string; title?: string | null; doc_no?: string },
) {
  if (!account || amount === 0) return;
  const place = books.money.general(account);
  books.money.move({ [amount > 0 ? 'to' : 'from']: place, amount: Math.abs(round2(amount)), ...more });
}

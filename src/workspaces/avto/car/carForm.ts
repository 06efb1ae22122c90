import { dec, dotted } from '@/ui/numbers';
import { orNull } from '@/ui/orNull';
import { isBadRate, type PaidChoice, paidAccount, rateOf } from '../cost/paidFrom';
import { isBadKm, isBadPrice, readKm } from '../numbers';
import type { Drive, Fuel, Gearbox, PurchaseCurrency } from '../stages';
import type { AvtoVehicle, AvtoVinDecode, CarFields, NewCar } from '../vehicles';

// What the form of a car holds, and what is sent of it.

export type CarForm = {
  origin: AvtoVehicle['origin'];
  vin: string;
  make: string;
  model: string;
  trim: string;
  generation: string;
  engine: string;
  colour: string;
  plate: string;
  location: string;
  source_country: string;
  source_seller: string;
  lot_no: string;
  note: string;
  year: string;
  mileage_km: string;
  warranty_months: string;
  warranty_km: string;
  list_price: string;
  min_price: string;
  fuel: Fuel | null;
  gearbox: Gearbox | null;
  drive: Drive | null;
  /** Null while what is typed is no day. */
  purchase_date: string | null;
  // Of a new car that was bought:
  purchase_price: string;
  auction_fee: string;
  currency: PurchaseCurrency;
  rate: string;
  paid: PaidChoice;
};

export const NEW_CAR: CarForm = {
  ...{ origin: 'purchase', vin: '', make: '', model: '', trim: '', generation: '', engine: '', colour: '', plate: '' },
  ...{ location: '', source_country: '', source_seller: '', lot_no: '', note: '' },
  ...{ year: '', mileage_km: '', warranty_months: '', warranty_km: '', list_price: '', min_price: '' },
  ...{ fuel: null, gearbox: null, drive: null, purchase_date: '' },
  ...{ purchase_price: '', auction_fee: '', currency: 'USD', rate: '', paid: 'owed' },
};

const text = (value: string | number | null) => String(value ?? '');

export const carForm = (car: AvtoVehicle): CarForm => ({
  ...NEW_CAR,
  origin: car.origin,
  vin: car.vin,
  make: text(car.make),
  model: text(car.model),
  trim: text(car.trim),
  generation: text(car.generation),
  engine: text(car.engine),
  colour: text(car.colour),
  plate: text(car.plate),
  location: text(car.location),
  source_country: text(car.source_country),
  source_seller: text(car.source_seller),
  lot_no: text(car.lot_no),
  note: text(car.note),
  year: text(car.year),
  mileage_km: text(car.mileage_km),
  warranty_months: text(car.warranty_months),
  warranty_km: text(car.warranty_km),
  list_price: dec(car.list_price),
  min_price: dec(car.min_price),
  fuel: car.fuel,
  gearbox: car.gearbox,
  drive: car.drive,
  purchase_date: car.purchase_date ?? '',
});

export const VIN_LENGTH = 17;
/** Small letters count as large ones in every language: a VIN has no İ. */
export const keepVin = (typed: string): string =>
  typed
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, VIN_LENGTH);

/** Whether there is enough of it for the server to judge. */
export const isWholeCar = ({ vin, make, model }: CarForm): boolean =>
  vin.length === VIN_LENGTH && make.trim() !== '' && model.trim() !== '';

const SPACED = /^\d{1,3}( \d{3})+$/; // it is marked, and the car is saved without it
/** Whether one of the numbers that show is none. `money`: the fields of the purchase show, too. */
export function hasBadNumber(form: CarForm, money: boolean): boolean {
  if (isBadKm(form.mileage_km) && !SPACED.test(form.mileage_km.trim())) return true;
  if (form.origin !== 'purchase') return false;
  if (isBadPrice(form.list_price, form.min_price) || isBadKm(form.warranty_km)) return true;
  return money && (isBadPrice(form.purchase_price, form.auction_fee) || isBadRate(form.currency, form.rate));
}

/** What no longer shows may hold anything. */
const price = (typed: string) => (isBadPrice(typed) ? null : dotted(typed) || null);

export const fieldsOf = (form: CarForm): CarFields => ({
  make: form.make.trim(),
  model: form.model.trim(),
  trim: orNull(form.trim),
  generation: orNull(form.generation),
  engine: orNull(form.engine),
  colour: orNull(form.colour),
  plate: orNull(form.plate),
  location: orNull(form.location),
  source_country: orNull(form.source_country.toUpperCase()),
  source_seller: orNull(form.source_seller),
  lot_no: orNull(form.lot_no),
  note: orNull(form.note),
  year: readKm(form.year),
  mileage_km: readKm(form.mileage_km),
  warranty_months: readKm(form.warranty_months),
  warranty_km: readKm(form.warranty_km),
  list_price: price(form.list_price),
  min_price: price(form.min_price),
  fuel: form.fuel,
  gearbox: form.gearbox,
  drive: form.drive,
  purchase_date: form.purchase_date || null,
});

/** `money`: whoever adds it may say what it has cost. */
export const newCarOf = (form: CarForm, money: boolean): NewCar => ({
  vin: form.vin,
  ...fieldsOf(form),
  origin: form.origin,
  ...(form.origin === 'purchase' &&
    money && {
      purchase_price: price(form.purchase_price),
      auction_fee: price(form.auction_fee),
      currency: form.currency,
      rate: form.currency === 'AZN' ? '1' : rateOf(form.currency, form.rate),
      paid_account: paidAccount(form.paid),
    }),
});

/** What the VIN tells takes the place of what was typed; what it doesn't tell stays. */
export function decodedInto(form: CarForm, found: AvtoVinDecode): Partial<CarForm> {
  if (!found.decoded) return {};
  const { vin, make, model, trim, engine, year, fuel, gearbox, drive } = found;
  return {
    vin,
    make: make ?? form.make,
    model: model ?? form.model,
    trim: trim ?? form.trim,
    engine: engine ?? form.engine,
    year: year ? String(year) : form.year,
    fuel: fuel ?? form.fuel,
    gearbox: gearbox ?? form.gearbox,
    drive: drive ?? form.drive,
  };
}

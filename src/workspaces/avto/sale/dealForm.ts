import { isWholePhone } from '@/core/phone';
import { aboveZero, num } from '@/ui/numbers';
import { orNull } from '@/ui/orNull';
import type { CarPrices, NewDeal } from '../deals';
import { isBadKm, isBadPrice, readKm } from '../numbers';

// What the form of a new sale holds, when it can be sent, and as what.

export type DealForm = {
  vehicle: string | null;
  /** What is known of that car; null for one that is not on offer. */
  car: CarPrices | null;
  name: string;
  phone: string;
  price: string;
  approval_note: string;
  has_trade_in: boolean;
  vin: string;
  make: string;
  model: string;
  year: string;
  mileage_km: string;
  value: string;
  warranty_months: string;
  warranty_km: string;
};

export const NEW_DEAL: DealForm = {
  ...{ vehicle: null, car: null, name: '', phone: '', price: '', approval_note: '', has_trade_in: false },
  ...{ vin: '', make: '', model: '', year: '', mileage_km: '', value: '', warranty_months: '', warranty_km: '' },
};

const SHORTEST_VIN = 11; // older cars have less than 17

/** Whether the owner has to agree. Without a price of its own the list price counts. */
export function isBelowMin({ car, price }: DealForm): boolean {
  const asked = Number(aboveZero(price) || car?.list_price || 0);
  return car?.min_price != null && asked > 0 && asked < Number(car.min_price);
}

/** Whether one of the numbers that show is none. */
const hasBadNumber = (form: DealForm): boolean =>
  isBadPrice(form.price) ||
  isBadKm(form.warranty_km) ||
  (form.has_trade_in && (isBadPrice(form.value) || isBadKm(form.mileage_km)));

const isTradeInWhole = ({ has_trade_in, vin, make, model, value }: DealForm): boolean =>
  !has_trade_in || (vin.trim().length >= SHORTEST_VIN && !!make.trim() && !!model.trim() && num(value) > 0);

export const canOpenDeal = (form: DealForm, lead: string | null): boolean =>
  form.vehicle !== null &&
  (lead !== null || isWholePhone(form.phone)) &&
  isTradeInWhole(form) &&
  (!isBelowMin(form) || form.approval_note.trim() !== '') &&
  !hasBadNumber(form);

const count = (typed: string) => readKm(typed) || null;

export const newDealOf = (form: DealForm, vehicle: string, lead: string | null): NewDeal => ({
  vehicle_id: vehicle,
  lead_id: lead,
  name: lead ? null : orNull(form.name),
  phone: lead ? null : form.phone.trim(),
  price: aboveZero(form.price) || null,
  trade_in: form.has_trade_in
    ? {
        vin: form.vin.trim().toUpperCase(),
        make: form.make.trim(),
        model: form.model.trim(),
        year: count(form.year),
        mileage_km: count(form.mileage_km),
        value: aboveZero(form.value),
      }
    : null,
  warranty_months: count(form.warranty_months),
  warranty_km: count(form.warranty_km),
  approval_note: isBelowMin(form) ? orNull(form.approval_note) : null,
});

import { create } from 'zustand';
import { onOtherUser } from '@/core/stored';
import { randomUUID } from '@/platform/device';
import { dotted } from '@/ui/numbers';
import { orNull } from '@/ui/orNull';
import { readKm } from '../numbers';
import { nextMark } from '../service/damages';
import type { AvtoCarLookupRow, AvtoDamageMark, AvtoReceptionRequest, ContactChannel } from '../serviceOrders';
import type { Moment } from './moments';

// A car that is taken in. What was entered stays until its order is made, also while the adviser looks at the plan.

/** What a booking of the plan knows already. */
export type Booked = { booking?: string; plate?: string; name?: string; phone?: string; note?: string };

type Contact = { name: string; phone: string };

export type ReceptionDraft = {
  key: string;
  booking: string | null;
  /** What the car is looked up by. */
  search: string;
  car: AvtoCarLookupRow | null;
  /** Of a car that is not known yet. */
  vin: string;
  make: string;
  model: string;
  year: string;
  plate: string;
  name: string;
  phone: string;
  kind: 'customer' | 'warranty';
  complaint: string;
  mileage: string;
  fuel: number | null;
  items: string;
  spare: boolean;
  keys: number;
  promised: Moment | null;
  contact: ContactChannel;
  damages: readonly AvtoDamageMark[];
  /** The number of a damage. */
  selected: number | null;
  bay: string | null;
  start: Moment | null;
  /** Job types in the order in which they were ticked. */
  jobs: readonly string[];
  /** What cars have filled in, and what stood there before. */
  filled: { mileage: string; contact: { was: Contact; is: Contact } | null };
};

export const newReception = ({ booking, plate = '', name = '', phone = '', note = '' }: Booked): ReceptionDraft => ({
  key: randomUUID(),
  booking: booking ?? null,
  ...{ search: plate, car: null, vin: '', make: '', model: '', year: '', plate },
  ...{ name, phone, kind: 'customer', complaint: note },
  ...{ mileage: '', fuel: null, items: '', spare: true, keys: 1, promised: null, contact: 'whatsapp' },
  ...{ damages: [], selected: null, bay: null, start: null, jobs: [] },
  filled: { mileage: '', contact: null },
});

/** The one that was begun; null until something is entered. */
export const useReception = create<{ draft: ReceptionDraft | null }>(() => ({ draft: null }));
onOtherUser(() => useReception.setState({ draft: null }));
/** Once its order is made. One that was begun meanwhile stays. */
export const endReception = (key: string) =>
  useReception.setState(({ draft }) => ({ draft: draft?.key === key ? null : draft }));

// ---------------------------------------------------------------- the car

/** The car brings its mileage where none was entered, and its owner. */
export function withCar(draft: ReceptionDraft, car: AvtoCarLookupRow): Partial<ReceptionDraft> {
  const { name, phone, filled } = draft;
  const last = filled.contact;
  /** What stood there before any car filled it in, unless it was edited since. */
  const own = {
    name: last?.is.name === name ? last.was.name : name,
    phone: last?.is.phone === phone ? last.was.phone : phone,
  };
  const is = car.owner ? { name: car.owner.name ?? '', phone: car.owner.phone ?? '' } : own;
  const fills = draft.mileage.trim() === '' && !!car.mileage_km;
  const mileage = fills ? String(car.mileage_km) : draft.mileage;
  return {
    car,
    ...is,
    mileage,
    filled: { mileage: fills ? mileage : '', contact: car.owner ? { was: own, is } : null },
  };
}

/** Another car has run another distance. */
export const withoutCar = ({ mileage, filled }: ReceptionDraft): Partial<ReceptionDraft> => ({
  car: null,
  mileage: mileage === filled.mileage ? '' : mileage,
  filled: { ...filled, mileage: '' },
});

/** Capitals as on plates: an Azerbaijani keyboard writes "İ". */
export const plainCapitals = (text: string) => text.toUpperCase().replace(/İ/g, 'I');
/** The VIN of a new car: what was searched for, until another one is entered. */
export const vinOf = ({ vin, search }: Pick<ReceptionDraft, 'vin' | 'search'>) =>
  plainCapitals((vin.trim() || search).replace(/[\s-]/g, ''));

// ---------------------------------------------------------------- the damages

export const withDamage = (draft: ReceptionDraft, place: { x: number; y: number }): Partial<ReceptionDraft> => {
  const n = nextMark(draft.damages);
  return { damages: [...draft.damages, { n, ...place, note: '' }], selected: n };
};

// ---------------------------------------------------------------- what is sent

const VIN_LENGTH = 17;
const PHONE_DIGITS = 9;

/** What is still missing: the car, or a phone of the customer. */
export function missingIn(draft: ReceptionDraft): 'need_car' | 'need_phone' | null {
  const { car, make, model, phone } = draft;
  if (!car && (vinOf(draft).length !== VIN_LENGTH || !make.trim() || !model.trim())) return 'need_car';
  return car?.owner || phone.replace(/\D/g, '').length >= PHONE_DIGITS ? null : 'need_phone';
}

export function receptionBody(draft: ReceptionDraft): AvtoReceptionRequest {
  const { car, phone, booking } = draft;
  const isNew = car === null;
  const keepsOwner = car?.owner && phone === (car.owner.phone ?? '');
  return {
    kind: draft.kind,
    vehicle_id: car?.id ?? null,
    vin: isNew ? vinOf(draft) : null,
    make: isNew ? draft.make.trim() : null,
    model: isNew ? draft.model.trim() : null,
    year: isNew ? Number(dotted(draft.year)) || null : null,
    plate: car ? car.plate || null : orNull(draft.plate),
    customer_id: keepsOwner ? (car.owner?.id ?? null) : null,
    customer_name: orNull(draft.name),
    customer_phone: orNull(phone),
    booking_id: booking,
    source: booking ? 'booking' : 'walk_in',
    mileage_km: readKm(draft.mileage) || null,
    fuel_pct: draft.fuel,
    items_left: orNull(draft.items),
    spare_wheel: draft.spare,
    keys_count: draft.keys,
    promised_at: draft.promised?.at ?? null,
    contact_channel: draft.contact,
    complaint: orNull(draft.complaint),
    damages: [...draft.damages],
    bay_id: draft.bay,
    planned_start: draft.start?.at ?? null,
    job_type_ids: [...draft.jobs],
  };
}

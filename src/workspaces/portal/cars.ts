import type { Amount } from '@/core/amount';
import { ApiError, api, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { portalApi, usePortalStore } from '@/core/portal';
import { fmtDateTime, joined } from '@/ui/format';

// The customer's cars in the workshop, and its public booking page, which anybody may use without signing in.

type Warranty = { active: boolean; until: string | null; km?: number | null };
type Due = { title: string; due_date?: string | null; due_km?: number | null };

export type PortalCarSummary = {
  id: string;
  make: string | null;
  model: string | null;
  year: number | null;
  plate: string | null;
  mileage_km: number | null;
  colour?: string | null;
  visits: number;
  last_visit?: string | null;
  warranty?: Warranty | null;
  /** The work order that is under way. */
  open_order?: { wo_no: string; stage: string; estimate_path?: string | null } | null;
  next_reminder?: Due | null;
};
type BookingPath = {
  /** The booking page on the company's site; none when it takes no bookings. */
  booking_path?: string | null;
};
export type PortalVisit = { id: string; starts_at: string; service?: string | null };
export type PortalCarOrder = {
  id: string;
  wo_no: string;
  stage: string;
  created_at: string;
  delivered_at?: string | null;
  mileage_km: number | null;
  complaint?: string | null;
  jobs: { name: string; amount: Amount; approval: string }[];
  /** Without what the customer has declined. */
  total: Amount;
  estimate_path?: string | null;
};
export type PortalCar = BookingPath & {
  car: Pick<PortalCarSummary, 'make' | 'model' | 'year' | 'plate' | 'mileage_km' | 'colour' | 'warranty'> & {
    vin: string | null;
    engine?: string | null;
  };
  bookings: PortalVisit[];
  reminders: Due[];
  orders: PortalCarOrder[];
};

export const fetchPortalCars = (signal?: AbortSignal) =>
  portalApi<BookingPath & { cars: PortalCarSummary[] }>('/avto/cars', { signal });
export const fetchPortalCar = (id: string, signal?: AbortSignal) =>
  portalApi<PortalCar>(`/avto/cars/${pathId(id)}`, { signal });

// ---------------------------------------------------------------- the public booking page

/** What names the workshop in the address of its booking page; the empty text for none. */
export const bookingToken = (link: string): string => link.split('/').filter(Boolean).at(-1) ?? '';

export type BookPage = {
  shop_name?: string | null;
  services: { id: string; name: string; price_from: Amount }[];
  days: string[];
};
const page = (token: string) => `/avto-book/${pathId(token)}`;
const open = { auth: false };

export const fetchBookPage = (token: string) => api<BookPage>(page(token), open);
/** The free times of a day, as long as the services take. */
export const fetchBookSlots = (token: string, day: string, services: readonly string[]) =>
  api<{ slots: string[] }>(`${page(token)}/slots${query({ day, job_type_ids: services })}`, open);

type Booking = {
  token: string;
  /** What the services are called, to know the visit by after a lost answer. */
  services: string[];
  body: {
    name: string;
    phone: string;
    plate: string | null;
    job_type_ids: string[];
    note: string | null;
    starts_at: string;
  };
};

const plain = (plate: string | null) => (plate ?? '').toUpperCase().replace(/İ/g, 'I').replace(/[\s-]/g, '');

/** The customer's car with this plate, however he writes it. */
export const carWith = (plate: string | null, cars: readonly PortalCarSummary[]) =>
  cars.find((one) => plain(plate) && plain(one.plate) === plain(plate));

/** The visits that are booked for the customer's car with this plate. */
async function visitsOf(plate: string | null, signal: AbortSignal): Promise<PortalVisit[]> {
  const car = carWith(plate, (await fetchPortalCars(signal)).cars);
  if (!car) throw new ApiError(403, ''); // of another car the customer can't see whether it is booked
  return (await fetchPortalCar(car.id, signal)).bookings;
}

export const bookService = createsRecord({
  kind: 'portal_visit',
  of: ({ body: { plate } }: Booking) => ({ id: usePortalStore.getState().me?.customer_user_id ?? '', plate }),
  list: ({ plate }, signal) => visitsOf(plate, signal),
  same: ({ starts_at, service }, { services, body }) =>
    Date.parse(starts_at) === Date.parse(body.starts_at) &&
    services.every((name) => !service || service.includes(name)),
  name: ({ starts_at, service }) => joined(fmtDateTime(starts_at), service),
  send: ({ token, body }, signal) => post<{ starts_at: string }>(page(token), body, { ...open, signal }),
});

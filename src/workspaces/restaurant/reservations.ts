import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

export const RESERVATION_STATUSES = [
  'requested',
  'confirmed',
  'arrived',
  'seated',
  'completed',
  'cancelled',
  'no_show',
] as const;
export const WAITLIST_STATUSES = ['waiting', 'notified', 'seated', 'left', 'cancelled'] as const;

export type Reservation = {
  id: string;
  customer_name: string;
  phone: string | null;
  res_date: string;
  /** HH:MM:SS */
  res_time: string;
  guests: number;
  occasion: string | null;
  status: string;
};
/** Guests who wait for a table. */
export type WaitlistEntry = {
  id: string;
  customer_name: string;
  phone: string | null;
  guests: number;
  est_wait_min: number;
  status: string;
};

const PATH = '/restaurant/frontdesk';
const RESERVATIONS = `${PATH}/reservations`;
const WAITLIST = `${PATH}/waitlist`;

export const fetchReservations = (restaurant_id: string, res_date: string, signal?: AbortSignal) =>
  api<Reservation[]>(RESERVATIONS + query({ restaurant_id, res_date }), { signal });
export const fetchWaitlist = (restaurant_id: string, signal?: AbortSignal) =>
  api<WaitlistEntry[]>(WAITLIST + query({ restaurant_id }), { signal });

type In = { restaurant_id: string };
const placeOf = ({ restaurant_id, res_date }: In & { res_date: string }) => ({ id: restaurant_id, res_date });
const hidden = <T extends In>({ restaurant_id: _, ...sent }: T) => sent;

export const createReservation = createsRecord({
  kind: 'reservation',
  forOne: true,
  of: (input: In & Omit<Reservation, 'id' | 'status'>) => placeOf(input),
  list: ({ id, res_date }, signal) => fetchReservations(id, res_date, signal),
  same: (there, sent) => sameFields(there, hidden(sent)),
  name: ({ customer_name }) => customer_name,
  send: (body, signal) => post<Reservation>(RESERVATIONS, body, { signal }),
});
export const createWaitlist = createsRecord({
  kind: 'waitlist_entry',
  forOne: true,
  of: ({ restaurant_id }: In & Omit<WaitlistEntry, 'id' | 'status'>) => restaurant_id,
  list: fetchWaitlist,
  same: (there, sent) => sameFields(there, hidden(sent)),
  name: ({ customer_name }) => customer_name,
  send: (body, signal) => post<WaitlistEntry>(WAITLIST, body, { signal }),
});

const moveReservation = changesState({
  kind: 'reservation_status',
  decides: false,
  of: ({ id, restaurant_id, res_date }: In & { id: string; res_date: string; status: string }) => ({
    ...{ id, restaurant_id, res_date },
  }),
  read: async ({ id, restaurant_id, res_date }, signal) =>
    (await fetchReservations(restaurant_id, res_date, signal)).find((one) => one.id === id) ?? null,
  reached: (there, { status }) => there?.status === status,
  send: ({ id, status }, signal) => post<unknown>(`${RESERVATIONS}/${pathId(id)}/status`, { status }, { signal }),
});
export const setReservationStatus = (restaurant_id: string, { id, res_date }: Reservation, status: string) =>
  moveReservation({ id, restaurant_id, res_date, status });

const moveWaitlist = changesState({
  kind: 'waitlist_status',
  decides: false,
  of: ({ id, restaurant_id }: In & { id: string; status: string }) => ({ id, restaurant_id }),
  read: async ({ id, restaurant_id }, signal) =>
    (await fetchWaitlist(restaurant_id, signal)).find((one) => one.id === id) ?? null,
  reached: (there, { status }) => there?.status === status,
  send: ({ id, status }, signal) => post<unknown>(`${WAITLIST}/${pathId(id)}/status`, { status }, { signal }),
});
export const setWaitlistStatus = (restaurant_id: string, { id }: WaitlistEntry, status: string) =>
  moveWaitlist({ id, restaurant_id, status });

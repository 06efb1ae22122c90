import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { joined } from '@/ui/format';
import type { Tone } from '@/ui/theme';
import type { Hidden } from './employees';
import { ownFilter } from './own';
import type { PayQuote } from './payQuotes';

export const TRIP_TONE = {
  pending: 'orange',
  approved: 'green',
  completed: 'blue',
  rejected: 'red',
  cancelled: 'grey',
} as const satisfies Record<string, Tone>;
export type TripStatus = keyof typeof TRIP_TONE;
export const TRIP_STATUSES = Object.keys(TRIP_TONE) as TripStatus[];
export const TRIP_TYPES = ['DOMESTIC', 'INTERNATIONAL'] as const;

export type BusinessTrip = {
  id: string;
  trip_no: string;
  employee_id: string;
  employee_name: string;
  destination: string;
  trip_type: (typeof TRIP_TYPES)[number];
  purpose?: string | null;
  start_date: string;
  end_date: string;
  total_days: Amount;
  /** For each day. */
  daily_allowance?: Hidden;
  advance_amount?: Hidden;
  review_notes?: string | null;
  status: TripStatus;
};
const PATH = '/hr/business-trips';
export type TripFilter = { employee_id?: string; status?: TripStatus };
export const fetchTrips = ({ employee_id, status }: TripFilter = {}, signal?: AbortSignal) =>
  api<BusinessTrip[]>(PATH + query({ employee_id, status }), { signal });
export const fetchOwnTrips = async (signal?: AbortSignal) => fetchTrips(await ownFilter(), signal);

type Wanted = Pick<BusinessTrip, 'destination' | 'trip_type' | 'start_date' | 'end_date'> & { purpose: string | null };
/** One's own, which names nobody, or somebody's that the office files. */
export type TripInput =
  Wanted | (Wanted & { employee_id: string | null; daily_allowance: string | null; advance_amount: string | null });
const submit = createsRecord({
  kind: 'business_trip',
  forOne: true,
  of: ({ body }: { body: TripInput; past: boolean }) => ('employee_id' in body ? (body.employee_id ?? '') : 'own'),
  list: (employee, signal) =>
    employee === 'own' ? fetchOwnTrips(signal) : fetchTrips({ employee_id: employee }, signal),
  same: (there, { body: { purpose: _, ...body } }) => sameFields(there, body),
  name: ({ trip_no, destination, employee_name }) => joined(trip_no, destination, employee_name),
  send: ({ body, past }, signal) => post<unknown>(past ? `${PATH}/record` : PATH, body, { signal }),
});
/** `past`: the trip is over, and recorded as approved. */
export const submitTrip = (body: TripInput, past = false) => submit({ body, past });

const TO = { approve: 'approved', reject: 'rejected', complete: 'completed', cancel: 'cancelled' } as const;
export type TripAction = keyof typeof TO;
const review = changesState({
  kind: 'trip_review',
  decides: true,
  of: ({ id, employee }: { id: string; employee: string; action: TripAction }) => ({ id, employee }),
  read: async ({ id, employee }, signal) =>
    (await fetchTrips({ employee_id: employee }, signal)).find((one) => one.id === id) ?? null,
  reached: (there, { action }) => there?.status === TO[action],
  send: ({ id, action }, signal) => post<unknown>(`${PATH}/${pathId(id)}/action`, { action }, { signal }),
});
export const reviewTrip = ({ id, employee_id }: BusinessTrip, action: TripAction) =>
  review({ id, employee: employee_id, action });

/** What the payroll pays for it; `basis` also has its `working_days` and `rest_days`. */
export const fetchTripQuote = (id: string) => api<PayQuote>(`${PATH}/${pathId(id)}/pay-quote`);

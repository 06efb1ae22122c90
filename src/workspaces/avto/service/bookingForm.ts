import { addDays, hourOf, parseIso } from '@/ui/days';
import { orNull } from '@/ui/orNull';
import type { AvtoBooking } from '../servicePlan';

// A car that is booked into the workshop. Days and hours are those of the phone's clock.

/** What the plan or a reminder knows already. */
export type Asked = {
  day?: string;
  reminder?: string;
  vehicle?: string;
  customer?: string;
  name?: string;
  phone?: string;
  plate?: string;
  what?: string;
};

export const BOOKING_HOURS = [9, 10, 11, 12, 13, 14, 15, 16, 17, 18];
export const LENGTHS = [0.5, 1, 1.5, 2, 3, 4];
export const BOOKING_SOURCES = ['phone', 'whatsapp', 'walk_in', 'reminder'] as const;
const HOUR = 3_600_000;

export const bookingForm = ({ reminder, name = '', phone = '', plate = '', what = '' }: Asked) => ({
  /** Null while nobody chose one: the first. */
  day: null as string | null,
  hour: null as number | null,
  length: 1,
  bay: null as string | null,
  source: (reminder ? 'reminder' : 'phone') as AvtoBooking['source'],
  ...{ name, phone, plate, what },
});
export type BookingForm = ReturnType<typeof bookingForm>;

/** The week to choose from. */
export const bookingDays = (asked: string | undefined, today: string): string[] => {
  const first = asked && parseIso(asked) ? asked : today;
  return Array.from({ length: 7 }, (_, i) => addDays(first, i));
};

/** Whether it is known when somebody comes, and who or what. */
export const isBookable = ({ hour, name, phone, plate }: BookingForm) =>
  hour !== null && [name, phone, plate].some((text) => text.trim() !== '');

export function bookingOf(form: BookingForm, day: string, { vehicle, customer, reminder }: Asked): AvtoBooking {
  const starts_at = hourOf(day, form.hour ?? BOOKING_HOURS[0]);
  return {
    bay_id: form.bay,
    starts_at,
    ends_at: new Date(Date.parse(starts_at) + form.length * HOUR).toISOString(),
    vehicle_id: orNull(vehicle),
    customer_id: orNull(customer),
    name: orNull(form.name),
    phone: orNull(form.phone),
    plate: orNull(form.plate),
    service_text: orNull(form.what),
    source: form.source,
    reminder_id: orNull(reminder),
  };
}

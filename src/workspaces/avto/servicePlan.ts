import { api, patch, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { bakuDay } from '@/ui/format';
import type { AvtoBay } from './serviceLists';
import type { AvtoServiceCar, ContactChannel, WoStage } from './serviceOrders';

// What is planned when and on which bay: work orders and bookings, and whom to remind of the next service.

const PATH = '/avto/service';

type Slot = {
  id: string;
  /** Null: no bay. It may also be one that is switched off, which `bays` doesn't have. */
  bay_id: string | null;
  starts_at: string;
  ends_at: string | null;
  service_text: string | null;
};
export type PlannedOrder = Slot & { type: 'order'; title: string; wo_no: string; stage: WoStage; kind: string };
export type PlannedBooking = Slot & {
  type: 'booking';
  name: string | null;
  phone: string | null;
  plate: string | null;
  source: string;
};
export type AvtoPlanItem = PlannedOrder | PlannedBooking;
export type AvtoServicePlan = {
  bays: AvtoBay[];
  items: AvtoPlanItem[];
  /** Open orders without a slot. */
  unplanned_orders: number;
};

export const fetchPlan = (day: string, signal?: AbortSignal) =>
  api<AvtoServicePlan>(`${PATH}/plan${query({ day })}`, { signal });

// ---------------------------------------------------------------- bookings and moves

export type AvtoBooking = {
  bay_id: string | null;
  starts_at: string;
  ends_at: string;
  vehicle_id: string | null;
  customer_id: string | null;
  name: string | null;
  phone: string | null;
  plate: string | null;
  service_text: string | null;
  source: 'phone' | 'whatsapp' | 'walk_in' | 'reminder';
  reminder_id: string | null;
};

const sameInstant = (a: string, b: string) => Date.parse(a) === Date.parse(b);
const isBooking = (item: AvtoPlanItem): item is PlannedBooking => item.type === 'booking';

export const createBooking = createsRecord({
  kind: 'avto_booking',
  forOne: true,
  of: ({ starts_at }: AvtoBooking) => bakuDay(starts_at),
  list: async (day, signal) => (await fetchPlan(day, signal)).items.filter(isBooking),
  same: (item, { starts_at, ends_at, bay_id, name, phone, plate, service_text }) =>
    sameInstant(item.starts_at, starts_at) &&
    sameInstant(item.ends_at ?? ends_at, ends_at) &&
    sameFields(item, { bay_id, name, phone, plate, service_text }),
  name: ({ name, plate }) => name ?? plate ?? '',
  send: (body, signal) => post<void>(`${PATH}/bookings`, body, { signal }),
});

type Move<B> = { id: string; body: B };
const move = <B extends { bay_id: string | null }>(
  kind: string,
  type: AvtoPlanItem['type'],
  startOf: (body: B) => string,
  path: (id: string) => string,
) => {
  const write = changesState({
    kind,
    decides: false,
    of: ({ id, body }: Move<B>) => ({ id, day: bakuDay(startOf(body)) }),
    read: ({ day }, signal) => fetchPlan(day, signal),
    reached: (plan, { id, body }) =>
      (plan?.items ?? []).some(
        (item) =>
          item.type === type &&
          item.id === id &&
          item.bay_id === body.bay_id &&
          sameInstant(item.starts_at, startOf(body)),
      ),
    send: ({ id, body }, signal) => patch<void>(path(id), body, { signal }),
  });
  return (id: string, body: B) => write({ id, body });
};
/** Plans a work order on a bay and for a time. */
export const scheduleOrder = move(
  'avto_order_move',
  'order',
  (body: { bay_id: string | null; planned_start: string }) => body.planned_start,
  (id) => `${PATH}/orders/${pathId(id)}/schedule`,
);
export const moveBooking = move(
  'avto_booking_move',
  'booking',
  (body: { bay_id: string | null; starts_at: string; ends_at: string }) => body.starts_at,
  (id) => `${PATH}/bookings/${pathId(id)}`,
);

// ---------------------------------------------------------------- reminders

export type AvtoReminder = {
  id: string;
  title: string;
  vehicle: AvtoServiceCar | null;
  customer: { id: string; name: string; phone: string | null } | null;
  /** Less than 0 when it is overdue. */
  days_left: number | null;
  due_soon: boolean;
  due_km: number | null;
  /** What the car has run by now, as the server reckons. */
  estimated_km: number | null;
  due_date: string | null;
  source: string;
  status: string;
  sent_at: string | null;
  sent_channel: string | null;
};
export type ReminderStatus = 'open' | 'sent' | 'all';

export const fetchReminders = (status: ReminderStatus = 'open', withinDays?: number, signal?: AbortSignal) =>
  api<AvtoReminder[]>(`${PATH}/reminders${query({ status, within_days: withinDays })}`, { signal });

/** The customer is still to be brought in. */
export const isReminderOpen = ({ status }: Pick<AvtoReminder, 'status'>) => status === 'open' || status === 'sent';

const reminder = (id: string) => `${PATH}/reminders/${pathId(id)}`;
const readReminder = async ({ id }: { id: string }, signal: AbortSignal) =>
  (await fetchReminders('all', undefined, signal)).find((one) => one.id === id) ?? null;

const markSent = changesState({
  kind: 'avto_reminder_sent',
  decides: false,
  of: ({ id }: { id: string; channel: ContactChannel; before: string | null }) => ({ id }),
  read: readReminder,
  reached: (there, { channel, before }) => there?.sent_channel === channel && (there.sent_at ?? '') > (before ?? ''),
  send: ({ id, channel }, signal) => post<void>(`${reminder(id)}/sent`, { channel }, { signal }),
});
/** Notes that the customer was contacted. */
export const reminderSent = ({ id, sent_at }: Pick<AvtoReminder, 'id' | 'sent_at'>, channel: ContactChannel) =>
  markSent({ id, channel, before: sent_at });

const dismiss = changesState({
  kind: 'avto_reminder_dismiss',
  decides: false,
  of: ({ id }: { id: string }) => ({ id }),
  read: async (of, signal) => (await fetchReminders('open', undefined, signal)).find(({ id }) => id === of.id) ?? null,
  reached: (open) => open === null,
  send: ({ id }, signal) => post<void>(`${reminder(id)}/dismiss`, {}, { signal }),
});
export const reminderDismiss = (id: string) => dismiss({ id });

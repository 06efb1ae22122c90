/*
 * Lets customers book a visit without signing in, as long as the settings allow it. The token in
 * the path is the only key: `open` compares it with the configured path at the start of every
 * route. `slotsOf` works out the free times from the opening hours and the bookings already made,
 * and the booking route asks it again before it stores anything.
 */
import type { Company } from '../company';
import { body, type Ctx, day, dec, find, notFound, now, refuse, sum } from '../kit';
import { carOf } from './workOrders';

const MINUTE = 60_000;
/**
 * The hourly price for job types without a rate of their own: 1.5 hours are shown as from 60.00.
 */
const USUAL_RATE = 40;

/** Where customers book a visit, when the workshop lets them: the public page's path. */
export const bookingPath = ({ bookingSettings: [settings] }: Company['tables']): string | null =>
  settings.enabled ? settings.path : null;

/** The workshop's public booking page, which anybody may use without signing in. */
export function onlineBooking({ app, tables }: Company) {
  // With booking switched off the path is null, which equals no address, so the page is simply not
  // found.
  const open = (c: Ctx) => {
    if (bookingPath(tables) !== `/avto-book/${c.req.param('token')}`) notFound();
    return tables.bookingSettings[0];
  };
  const typesOf = (ids: readonly string[]) => ids.map((id) => find(tables.jobTypes, id));
  // In milliseconds, and never under an hour: jobs of 0.4 hours take 60 minutes, jobs of 2.5 hours
  // take 150. No jobs chosen gives an hour too.
  const lengthOf = (ids: readonly string[]) => Math.max(60, sum(typesOf(ids), (type) => type.norm_hours) * 60) * MINUTE;

  /** The times at which the workshop is open and has no other visit booked. */
  const slotsOf = (on: string, ids: readonly string[]) => {
    const { open_hour, close_hour, slot_minutes } = tables.bookingSettings[0];
    // Opening hours are local time at a fixed +04:00, whatever zone the server runs in.
    const midnight = Date.parse(`${on}T00:00:00+04:00`);
    const slots: string[] = [];
    // Closing time limits the start and not the end: open until 18 with steps of 30 minutes, the
    // last start is 17:30.
    for (let minute = open_hour * 60; minute < close_hour * 60; minute += slot_minutes) {
      const from = new Date(midnight + minute * MINUTE).toISOString();
      const to = new Date(Date.parse(from) + lengthOf(ids)).toISOString();
      // Two visits clash when each begins before the other ends, so one may start at the very
      // minute another finishes. A booking in any bay blocks the time.
      const isTaken = tables.avtoBookings.some(({ starts_at, ends_at }) => starts_at < to && ends_at > from);
      if (from > now() && !isTaken) slots.push(from);
    }
    return slots;
  };

  app.get('/avto-book/:token', (c) => {
    const { days_ahead } = open(c);
    return c.json({
      shop_name: 'Xəzər Servis',
      services: tables.jobTypes
        .filter((type) => type.active)
        .map(({ id, name, norm_hours, rate }) => ({
          id,
          name,
          price_from: dec(Number(norm_hours) * Number(rate ?? USUAL_RATE)),
        })),
      days: Array.from({ length: days_ahead }, (_, i) => day(i + 1)),
    });
  });
  app.get('/avto-book/:token/slots', (c) => {
    open(c);
    return c.json({ slots: slotsOf(c.req.query('day') ?? day(), c.req.queries('job_type_ids') ?? []) });
  });
  app.post('/avto-book/:token', async (c) => {
    open(c);
    const { name, phone, plate, job_type_ids, note, starts_at } = await body(c);
    // Shifts by four hours before cutting off the date, since a start at 21:00 UTC already belongs
    // to the next local day.
    const on = new Date(Date.parse(starts_at) + 4 * 60 * MINUTE).toISOString().slice(0, 10);
    // The time must be written exactly as the slots route gave it. Nothing is awaited between this
    // check and the push below, so two requests can't both get the same slot.
    if (!slotsOf(on, job_type_ids).includes(starts_at)) refuse(409, 'slot_taken', 'Bu vaxt artıq tutulub.');
    // Without a plate no car is looked for; otherwise a car that has none could be matched.
    const car = tables.avtoCars.find((one) => plate && one.plate === plate);
    const names = typesOf(job_type_ids).map((type) => type.name);
    tables.avtoBookings.push({
      id: crypto.randomUUID(),
      ...{ bay_id: null, starts_at, ends_at: new Date(Date.parse(starts_at) + lengthOf(job_type_ids)).toISOString() },
      ...{ vehicle_id: carOf(tables, car?.id ?? null)?.id ?? null, customer_id: car?.owner?.id ?? null },
      ...{ reminder_id: null, name, phone, plate, source: 'online' },
      service_text: [...names, note].filter(Boolean).join(', ') || null,
    });
    return c.json({ starts_at }, 201);
  });
}

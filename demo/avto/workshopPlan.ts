/*
 * Builds the day plan of the bays from work orders and bookings, moves both in time, and keeps the
 * reminders of the next service. `itemsOf` brings orders and bookings into one shape, which serves
 * the plan and also `mustBeFree`, the check made before something is put on a bay. Ends of orders,
 * days left and the like are worked out at each reading and not stored. A booking made from a
 * reminder also changes that reminder's status.
 */
import type { Company } from '../company';
import { body, day, dayOf, done, find, need, now, type Row, refuse, sum } from '../kit';
import { onlineBooking } from './onlineBooking';
import { carOf, isClosed, mustBeOpen, showOrder } from './workOrders';

const USES = ['avto.service', 'avto.manage'];
const READS = [...USES, 'avto.view'];
const HOUR = 3_600_000;

/** When an order leaves its bay: after the norms of its jobs, and at least an hour. */
const endOf = (order: Row) => {
  // Jobs of 0.7 and 0.5 hours make 1.2, so a start at 09:00 ends at 10:12; a single job of 0.5, or
  // no job, still takes the full hour.
  const hours = Math.max(
    1,
    sum(order.jobs as Row[], (job) => job.norm_hours),
  );
  // Needs a start that can be parsed: `toISOString` throws on an invalid date.
  return new Date(Date.parse(order.planned_start) + hours * HOUR).toISOString();
};

/** What is planned when and on which bay, and the reminders of the next service. */
export function workshopPlan(company: Company) {
  const { app, tables } = company;
  onlineBooking(company);

  /** Work orders and bookings of a day. */
  const itemsOf = (on: string) => [
    ...tables.workOrders
      .filter((order) => order.stage !== 'cancelled' && dayOf(order.planned_start) === on)
      .map((order) => {
        // The start is renamed to `starts_at`, as bookings call it, so both kinds can be compared
        // on one bay. The end follows from the jobs, so adding one may lengthen the order in the
        // plan.
        const { id, wo_no, stage, kind, bay_id, planned_start: starts_at, jobs, complaint } = order;
        // If the car isn't found the title is just empty, and an order without jobs shows its
        // complaint as the service.
        const car = carOf(tables, order.vehicle_id);
        return {
          ...{ type: 'order', id, wo_no, stage, kind, bay_id, starts_at, ends_at: endOf(order) },
          title: [car?.make, car?.model, car?.plate].filter(Boolean).join(' '),
          service_text: jobs.map((job: Row) => job.name).join(', ') || complaint,
        };
      }),
    ...tables.avtoBookings
      .filter((booking) => dayOf(booking.starts_at) === on)
      .map(({ vehicle_id: _, customer_id: __, reminder_id: ___, ...booking }) => ({ type: 'booking', ...booking })),
  ];

  app.get('/avto/service/plan', (c) => {
    need(c, ...READS);
    // The bays are filtered into a new array, so sorting leaves the table's order alone. Unplanned
    // orders are counted over the whole table, whatever day is asked for.
    return c.json({
      bays: tables.bays.filter((bay) => bay.active).sort((a, b) => a.sort - b.sort),
      items: itemsOf(c.req.query('day') ?? day()),
      unplanned_orders: tables.workOrders.filter((order) => !isClosed(order) && !order.planned_start).length,
    });
  });

  /** Refuses a bay that has something else at that time. */
  const mustBeFree = (id: string, bay: string | null, from: string, to: string) => {
    // Leaves out the item that is being moved, which would otherwise collide with itself. Without
    // a bay nothing is left to collide with.
    const there = itemsOf(dayOf(from)).filter((item: any) => item.id !== id && item.bay_id === bay && bay);
    // Times that only touch don't collide: 10:00 to 11:00 leaves room for 11:00 to 12:00. An item
    // without an end counts as the moment it starts. The times are compared as texts, which needs
    // them all in the same ISO form.
    if (there.some((item: any) => item.starts_at < to && (item.ends_at ?? item.starts_at) > from)) {
      refuse(409, 'bay_busy', 'Post bu vaxt tutulub.');
    }
  };
  app.patch('/avto/service/orders/:id/schedule', async (c) => {
    need(c, ...USES);
    const order = find(tables.workOrders, c.req.param('id'));
    mustBeOpen(order);
    const { bay_id, planned_start } = await body(c);
    // The end is worked out on a copy with the new start, so a refusal leaves the order where it
    // was.
    mustBeFree(order.id, bay_id, planned_start, endOf({ ...order, planned_start }));
    return c.json(showOrder(tables, Object.assign(order, { bay_id, planned_start })));
  });
  app.post('/avto/service/bookings', async (c) => {
    need(c, ...USES);
    const sent = await body(c);
    // The new booking has no id yet, so the empty one leaves out nothing.
    mustBeFree('', sent.bay_id, sent.starts_at, sent.ends_at);
    const booking: Row = { id: crypto.randomUUID(), ...sent };
    tables.avtoBookings.push(booking);
    // The reminder this booking came from leaves the list of open ones; a booking without a
    // reminder finds none here.
    const reminder = tables.avtoReminders.find((one) => one.id === sent.reminder_id);
    if (reminder) reminder.status = 'booked';
    return c.json(booking, 201);
  });
  app.patch('/avto/service/bookings/:id', async (c) => {
    need(c, ...USES);
    const booking = find(tables.avtoBookings, c.req.param('id'));
    const { bay_id, starts_at, ends_at } = await body(c);
    mustBeFree(booking.id, bay_id, starts_at, ends_at);
    return c.json(Object.assign(booking, { bay_id, starts_at, ends_at }));
  });

  // ---------------------------------------------------------------- reminders

  const show = ({ car, due_date, ...reminder }: Row) => {
    // Negative once the date has passed, which also counts as due soon. Today being the 1st, the
    // 15th gives 14 and is due soon, the 16th gives 15 and isn't.
    const days_left = due_date ? Math.round((Date.parse(due_date) - Date.parse(day())) / (24 * HOUR)) : null;
    const there = tables.avtoCars.find((one) => one.id === car);
    return {
      ...reminder,
      ...{ due_date, days_left, due_soon: days_left !== null && days_left <= 14 },
      vehicle: carOf(tables, car),
      customer: there?.owner ?? null,
      estimated_km: there?.mileage_km ? there.mileage_km + 1200 : null,
    };
  };
  app.get('/avto/service/reminders', (c) => {
    need(c, ...READS);
    const { status = 'open', within_days } = c.req.query();
    // Only open reminders are shown unless a status or "all" is asked for. With `within_days`, one
    // without a due date counts as 0 days and so stays in the list.
    const found = tables.avtoReminders
      .filter((one) => status === 'all' || one.status === status)
      .map(show)
      .filter((one) => !within_days || (one.days_left ?? 0) <= Number(within_days));
    // Here a missing date counts as 999, which puts those reminders behind the ones that are due
    // sooner.
    return c.json(found.sort((a, b) => (a.days_left ?? 999) - (b.days_left ?? 999)));
  });
  app.post('/avto/service/reminders/:id/sent', async (c) => {
    need(c, ...USES);
    const { channel } = await body(c);
    const reminder = find(tables.avtoReminders, c.req.param('id'));
    // Only notes that the customer was told and how; no message leaves from here.
    Object.assign(reminder, { status: 'sent', sent_at: now(), sent_channel: channel });
    return done(c);
  });
  app.post('/avto/service/reminders/:id/dismiss', (c) => {
    need(c, ...USES);
    find(tables.avtoReminders, c.req.param('id')).status = 'dismissed';
    return done(c);
  });
}

/*
 * Answers two portal routes: a short list of the customer's cars, and one car with its bookings,
 * reminders and work orders. Both start from own, which asks need for the person and keeps the
 * cars whose owner has that person's customer_id. The other helpers here derive orders, reminders
 * and warranty from the shared tables without changing them.
 */
import { bookingPath } from '../avto/onlineBooking';
import { showJob, totalsOf, visitsOf } from '../avto/workOrders';
import type { Company } from '../company';
import { type Ctx, day, find, now, type Row } from '../kit';

/** The customer's cars as the workshop knows them. `need` gives the customer's person who asks. */
export function portalCars({ app, tables }: Company, need: (c: Ctx) => Row) {
  const own = (c: Ctx) => {
    const { customer_id } = need(c);
    return tables.avtoCars.filter((car) => car.owner?.id === customer_id);
  };
  // Newest order first, without the cancelled ones. filter makes a new array, so sort does not
  // reorder tables.workOrders; both find calls in the list route rely on this order to hit the
  // latest match.
  const ordersOf = (car: Row) =>
    tables.workOrders
      .filter((order) => order.vehicle_id === car.id && order.stage !== 'cancelled')
      .sort((a, b) => b.created_at.localeCompare(a.created_at));
  const remindersOf = (car: Row) =>
    tables.avtoReminders
      .filter((one) => one.car === car.id && one.status === 'open')
      .map(({ title, due_date, due_km }) => ({ title, due_date, due_km }));
  // The last day still counts: a warranty until 2030-05-31 is active on that day and not on the
  // next. The mileage limit is passed on but plays no part in active.
  const warrantyOf = ({ warranty_until: until, warranty_km: km }: Row) =>
    until ? { until, km, active: until >= day() } : null;

  app.get('/portal/avto/cars', (c) => {
    const cars = own(c).map((car) => {
      const { id, make, model, year, plate, mileage_km, colour } = car;
      const orders = ordersOf(car);
      const open = orders.find((order) => order.stage !== 'delivered');
      return {
        ...{ id, make, model, year, plate, mileage_km, colour },
        visits: visitsOf(tables, id),
        last_visit: orders.find((order) => order.delivered_at)?.delivered_at ?? null,
        warranty: warrantyOf(car),
        open_order: open ? { wo_no: open.wo_no, stage: open.stage, estimate_path: open.approval_path } : null,
        next_reminder: remindersOf(car)[0] ?? null,
      };
    });
    return c.json({ cars, booking_path: bookingPath(tables) });
  });
  app.get('/portal/avto/cars/:id', (c) => {
    // Searches the customer's own cars only, so the id of somebody else's car is treated like an
    // unknown one.
    const car = find(own(c), c.req.param('id'));
    const { make, model, year, plate, vin, mileage_km, engine, colour } = car;
    return c.json({
      car: { make, model, year, plate, vin, mileage_km, engine, colour, warranty: warrantyOf(car) },
      booking_path: bookingPath(tables),
      bookings: tables.avtoBookings
        .filter((one) => one.vehicle_id === car.id && one.starts_at > now())
        .map(({ id, starts_at, service_text: service }) => ({ id, starts_at, service })),
      reminders: remindersOf(car),
      orders: ordersOf(car).map((order) => {
        const { id, wo_no, stage, created_at, delivered_at, mileage_km, complaint, approval_path } = order;
        return {
          ...{ id, wo_no, stage, created_at, delivered_at, mileage_km, complaint, estimate_path: approval_path },
          jobs: order.jobs.map(showJob).map(({ name, amount, approval }: Row) => ({ name, amount, approval })),
          total: totalsOf(order).total,
        };
      }),
    });
  });
}

/*
 * Serves the dispatcher's day plan, the ways to change it, the reports on it and the delivery
 * settings. The handlers that change the plan write straight into the shared orders and couriers,
 * then answer with today's plan worked out anew by planOf. Orders are handed out by spread, which
 * balances open orders among active couriers, while a courier named by hand locks the order
 * against later rebuilding. Both report routes draw on reportOf, which groups orders by day and
 * courier.
 */
import type { Company } from '../company';
import { body, day, dayOf, dec, may, need, type Row, refuse, sum } from '../kit';
import { pdf } from '../pdf';
import { sheet } from '../sheet';
import { deliveriesOf, OPEN } from './deliveries';
import { planOf } from './plan';

const READ = ['delivery.dispatch', 'delivery.reports'];

/** Who brings what on a day: the plan, its changes, and what came of it. */
export function planning(company: Company) {
  const { app } = company;
  const deliveries = deliveriesOf(company);
  const { orders, couriers, ofCourier, rules } = deliveries;
  const today = () => planOf(deliveries, day(), day());

  /** Gives the open orders that nobody has fixed to those who work, in turn. */
  function spread(chosen: Row[]) {
    const working = couriers.filter((one) => one.active);
    for (const order of chosen) {
      // The loads are asked for again with each order, so that orders handed out a moment ago can
      // count. The copy keeps sort from reordering couriers, and since sorting is stable, a tie
      // goes to the courier listed first.
      const [least] = [...working].sort((a, b) => ofCourier(a.id, ...OPEN).length - ofCourier(b.id, ...OPEN).length);
      // An order without a pin, or with nobody working, ends up with no courier. The lock is
      // cleared as well, so a later rebuild may move the order again.
      Object.assign(order, {
        courier_id: order.lat ? (least?.id ?? null) : null,
        sequence: null,
        assign_locked: false,
      });
    }
  }
  const plannable = (order: Row) => ['new', 'picking'].includes(order.status);

  app.get('/delivery/plan', (c) => {
    const person = need(c, ...READ);
    const plan = planOf(deliveries, c.req.query('day') ?? day(), day());
    // The plan is editable only if the day is today and the person may dispatch; those who merely
    // read reports get it as false.
    return c.json({ ...plan, editable: plan.editable && may(person, 'delivery.dispatch') });
  });
  app.post('/delivery/plan/move', async (c) => {
    need(c, 'delivery.dispatch');
    const { keys = [], courier_id } = await body(c);
    // Keys that are unknown or whose order is no longer open are passed over without an error.
    const chosen = orders.filter((order) => keys.includes(order.id) && OPEN.includes(order.status));
    if (!courier_id) {
      // Checked before spread runs, so one order on the way stops the whole request and nothing is
      // moved. Naming a courier does not go through this check.
      if (chosen.some((order) => order.status === 'on_the_way')) refuse(409, 'on_the_way', 'Mal artıq kuryerdədir.');
      spread(chosen);
    } else {
      // The lock keeps this choice: rebuild and switching a courier off both leave locked orders
      // where they are.
      for (const order of chosen) Object.assign(order, { courier_id, sequence: null, assign_locked: true });
    }
    return c.json(today());
  });
  app.post('/delivery/plan/rebuild', (c) => {
    need(c, 'delivery.dispatch');
    const free = orders.filter(
      (order) => plannable(order) && !order.assign_locked && dayOf(order.created_at) === day(),
    );
    // All are released before the first is handed out, otherwise their old couriers would still
    // carry them in the load count and the result would depend on the earlier plan.
    for (const order of free) order.courier_id = null;
    spread(free);
    return c.json(today());
  });
  app.put('/delivery/plan/couriers/:id', async (c) => {
    need(c, 'delivery.dispatch');
    const courier = couriers.find((one) => one.id === c.req.param('id')) ?? refuse(404, 'not_found', 'Tapılmadı.');
    // Must be set before spread, which picks from active couriers; otherwise his own orders could
    // come straight back to him.
    courier.active = Boolean((await body(c)).active);
    // Without auto_plan he keeps his orders. With it, only unlocked ones not yet on the way are
    // handed to others.
    if (!courier.active && rules.auto_plan) {
      spread(ofCourier(courier.id).filter((order) => plannable(order) && !order.assign_locked));
    }
    return c.json(today());
  });
  app.get('/delivery/plan/qaime', (c) => {
    need(c, ...READ);
    const { courier_id, day: asked = day() } = c.req.query();
    const mine = planOf(deliveries, asked, day()).rows.filter((row) => row.courier_id === courier_id);
    return pdf(
      c,
      mine.map((row) => `${row.delivery_no}  ${row.customer_name ?? ''}  ${row.total}`),
    );
  });

  const reportOf = (from: string, to: string) => {
    // Dates are compared as text and both ends are included. An order without a date becomes an
    // empty string, which sorts before any real start date.
    const done = orders.filter((order) => {
      const date = dayOf(order.created_at) ?? '';
      return order.courier_id && order.status !== 'cancelled' && date >= from && date <= to;
    });
    const days = [...new Set(done.map((order) => dayOf(order.created_at)))].sort();
    // One row for each day and courier that had orders; the empty array drops the pairs without
    // any.
    const rows = days.flatMap((date) =>
      couriers.flatMap(({ id, name }) => {
        const mine = done.filter((order) => order.courier_id === id && dayOf(order.created_at) === date);
        if (mine.length === 0) return [];
        const back = mine.filter((order) => order.status === 'returned');
        const reasons: Record<string, number> = {};
        // A return without a code counts in not_delivered but not here: three returns coded a, a
        // and none give { a: 2 } beside a count of 3.
        for (const { return_reason_code: code } of back) if (code) reasons[code] = (reasons[code] ?? 0) + 1;
        const paid = (by: string) =>
          dec(
            sum(
              mine.filter((order) => order.paid_with === by),
              (order) => order.amount_to_collect,
            ),
          );
        // The kilometres are a flat 4.3 for each order with a pin, not the length from routeOf:
        // three such orders give 12.9.
        return {
          date,
          courier_id: id,
          courier_name: name,
          orders: mine.length,
          not_delivered: back.length,
          reasons,
          delivered: mine.filter((order) => order.status === 'delivered').length,
          km: dec(mine.filter((order) => order.lat).length * 4.3, 1),
          cash: paid('cash'),
          card: paid('card'),
        };
      }),
    );
    const all = (name: 'orders' | 'delivered' | 'not_delivered') => sum(rows, (row) => row[name]);
    const money = (name: 'cash' | 'card') => dec(sum(rows, (row) => row[name]));
    const totals = {
      orders: all('orders'),
      delivered: all('delivered'),
      not_delivered: all('not_delivered'),
      km: dec(
        sum(rows, (row) => row.km),
        1,
      ),
      cash: money('cash'),
      card: money('card'),
    };
    return { rows, totals };
  };
  app.get('/delivery/plan/report', (c) => {
    need(c, ...READ);
    const { date_from = day(), date_to = day() } = c.req.query();
    return c.json(reportOf(date_from, date_to));
  });
  app.get('/delivery/plan/report.xlsx', (c) => {
    need(c, ...READ);
    const { date_from = day(), date_to = day() } = c.req.query();
    const { rows } = reportOf(date_from, date_to);
    // The order of these cells must match the titles in the heading row below.
    const cells = rows.map((row) => [
      row.date,
      row.courier_name,
      row.orders,
      row.delivered,
      row.km,
      row.cash,
      row.card,
    ]);
    return sheet(c, [['Gün', 'Kuryer', 'Sifariş', 'Çatdırılıb', 'km', 'Nağd', 'Kart'], ...cells]);
  });

  app.get('/delivery/settings', (c) => {
    need(c, ...READ, 'wholesale.upload');
    return c.json(rules);
  });
  app.put('/delivery/settings', async (c) => {
    need(c, 'delivery.dispatch', 'wholesale.upload');
    // road_routing is dropped from the request, so it can't be changed here. The rest is merged
    // into the same rules object that planOf reads, and so counts from the next plan on.
    const { road_routing: _, ...changes } = await body(c);
    return c.json(Object.assign(rules, changes));
  });
}

import type { Company } from '../company';
import { body, type Ctx, day, dayOf, dec, done, find, need, now, type Row, refuse, sum } from '../kit';
import { pdf } from '../pdf';
import { deliveriesOf, OPEN } from './deliveries';
import { routeOf } from './plan';

const MOVES: Record<string, string> = { depart: 'on_the_way', delivered: 'delivered', returned: 'returned' };

/** The courier's phone: his shift, his route, and what he does at each door. */
export function courier(company: Company) {
  const { app } = company;
  const deliveries = deliveriesOf(company);
  const { couriers, ofCourier, move, cashOn, goodsOn } = deliveries;
  const me = (c: Ctx) => find(couriers, need(c).id);
  const isToday = (order: Row, field = 'created_at') => dayOf(order[field]) === day();
  const shiftOf = ({ on_shift, started_at }: Row) => ({ on_shift, started_at });

  app.get('/courier/shift', (c) => c.json(shiftOf(me(c))));
  app.post('/courier/shift', async (c) => {
    const { on } = await body(c);
    const courier = couriers.find((one) => one.id === need(c).id);
    if (!courier) return done(c); // somebody of the office signs out
    if (on !== courier.on_shift) Object.assign(courier, { on_shift: on, started_at: on ? now() : null });
    return c.json(shiftOf(courier));
  });
  app.post('/courier/location', async (c) => {
    const { lat, lng } = await body(c);
    const courier = couriers.find((one) => one.id === need(c).id);
    if (courier) courier.position = { lat: Number(lat), lng: Number(lng), at: now() };
    return done(c);
  });

  app.get('/courier/route', (c) => {
    const courier = me(c);
    const { lat, lng } = c.req.query();
    const start = lat ? { lat: Number(lat), lng: Number(lng) } : courier.position;
    const { stops, total_km, total_min, placed } = routeOf(deliveries, courier.id, start);
    const ended = ofCourier(courier.id, 'delivered', 'returned', 'cancelled');
    const finished = ended.filter((order) => isToday(order, 'delivered_at') || isToday(order, 'returned_at'));
    return c.json({
      stops,
      done: finished.map((order) => ({ ...order, stop: null, leg_km: null, leg_min: null, has_location: !!order.lat })),
      counts: {
        total: stops.length + finished.length,
        delivered: finished.filter((order) => order.status === 'delivered').length,
      },
      plan: placed > 0 ? { stops: placed, total_km: dec(total_km, 1), total_min } : null,
      distance_left_km: total_km,
      gps_interval_s: deliveries.rules.gps_interval_s,
      start: start ?? null,
      warehouse: { lat: '40.421500', lng: '49.947200' },
    });
  });
  app.post('/courier/route/recalculate', (c) => {
    for (const order of ofCourier(me(c).id)) order.sequence = null;
    return done(c);
  });
  app.post('/courier/route-order', async (c) => {
    const { order_ids = [] } = await body(c);
    const mine = ofCourier(me(c).id, ...OPEN);
    for (const order of mine) order.sequence = order_ids.indexOf(order.id) + 1 || null;
    return done(c);
  });
  app.post('/courier/depart-all', (c) => {
    for (const order of ofCourier(me(c).id, 'new', 'picking')) move(order, 'on_the_way', { id: '', force_short: true });
    return done(c);
  });

  const mine = (c: Ctx, id: string) =>
    ofCourier(me(c).id).find((order) => order.id === id) ?? refuse(404, 'not_found', 'Sifariş sizdə deyil.');
  app.get('/courier/orders/:id', (c) => c.json(mine(c, c.req.param('id'))));
  app.get('/courier/orders/:id/qaime', (c) => {
    const order = mine(c, c.req.param('id'));
    const goods = order.lines.map((line: Row) => `${line.qty} x ${line.name}`);
    return pdf(c, [`Qaime ${order.sales_order_doc_no ?? order.doc_no}`, order.customer_name, order.address, ...goods]);
  });
  app.post('/courier/orders/:id/:action{depart|delivered|returned}', async (c) => {
    const order = mine(c, c.req.param('id'));
    const how = await body(c);
    return c.json(move(order, MOVES[c.req.param('action')], { id: '', force_short: true, ...how }));
  });

  app.get('/courier/on-hand', (c) => {
    const { id } = me(c);
    return c.json({ cash_on_hand: dec(cashOn(id)), goods: goodsOn(id) });
  });
  app.get('/courier/summary', (c) => {
    const { id } = me(c);
    const period = c.req.query('period') === 'month' ? 'month' : 'today';
    const from = period === 'month' ? `${day().slice(0, 8)}01` : day();
    const rows = ofCourier(id).filter((order) => dayOf(order.created_at) >= from && order.status !== 'cancelled');
    const figures = (of: Row[]) => {
      const paid = (by: string) => of.filter((order) => order.paid_with === by);
      return {
        delivered: of.filter((order) => order.status === 'delivered').length,
        returned: of.filter((order) => order.status === 'returned').length,
        cash: dec(sum(paid('cash'), (order) => order.amount_to_collect)),
        card: dec(sum(paid('card'), (order) => order.amount_to_collect)),
      };
    };
    const days = [...new Set(rows.map((order) => dayOf(order.created_at)))].sort().reverse();
    return c.json({
      period,
      total: rows.length,
      ...figures(rows),
      left_to_collect: dec(
        sum(
          rows.filter((order) => OPEN.includes(order.status)),
          (order) => order.amount_to_collect,
        ),
      ),
      cash_on_hand: dec(cashOn(id)),
      avg_delivery_minutes: rows.length > 0 ? 34 : null,
      days: days.map((date) => ({ date, ...figures(rows.filter((order) => dayOf(order.created_at) === date)) })),
    });
  });
}

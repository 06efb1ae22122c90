/*
 * Builds the delivery plan of one day from the orders and couriers held in Deliveries, and changes
 * none of them. routeOf walks a courier's stops and chains the legs, so each leg starts where the
 * last stop with coordinates was. planOf asks for those routes only when the day is today, indexes
 * the stops by order id and joins them to the day's orders. The same routes then feed the totals
 * of each courier, so rows and courier cards agree on stop numbers and legs.
 */
import { dayOf, dec, type Row } from '../kit';
import type { Deliveries } from './deliveries';

type Point = { lat: number; lng: number };
const DEPOT: Point = { lat: 40.4215, lng: 49.9472 };
const SPEED = 28; // km an hour, and five minutes at each door

/**
 * An empty, null or numeric zero latitude means no point. Only lat is tested, so an order that has
 * it must have lng too.
 */
const pointOf = (row: Row): Point | null => (row.lat ? { lat: Number(row.lat), lng: Number(row.lng) } : null);
const round1 = (n: number) => Math.round(n * 10) / 10;
/** Along a straight line, made longer as streets are. */
function kmBetween(a: Point, b: Point) {
  // A degree of latitude is about 111 km; a degree of longitude shrinks to about 85 km near the
  // depot's latitude, so both factors hold only for that region. Points 0.01 degrees apart north
  // to south give 1.11 km, times 1.3 is 1.443, returned as 1.4.
  const north = (a.lat - b.lat) * 111;
  const east = (a.lng - b.lng) * 85;
  return round1(1.3 * Math.hypot(north, east));
}

/** The courier's open orders in driving order, each with the way to it. */
export function routeOf({ stopsOf, couriers }: Deliveries, courier: string, start?: Point | null) {
  // A start passed in wins, then the courier's last known position, then the depot.
  let from = start ?? couriers.find((one) => one.id === courier)?.position ?? DEPOT;
  let stop = 0;
  let km = 0;
  let min = 0;
  const stops = stopsOf(courier).map((order) => {
    const to = pointOf(order);
    // An order without a point stays in the list but gets no number and leaves from alone, so the
    // next leg is measured from the last stop that had one.
    if (!to) return { ...order, stop: null, leg_km: null, leg_min: null, has_location: false };
    const leg_km = kmBetween(from, to);
    // A leg of 1.4 km takes 3 minutes at 28 km an hour, and 8 with the time at the door.
    const leg_min = Math.round((leg_km / SPEED) * 60) + 5;
    from = to;
    stop += 1;
    km += leg_km;
    min += leg_min;
    return {
      ...order,
      stop,
      leg_km: dec(leg_km, 1),
      leg_min,
      has_location: true,
      distance_km: round1(km),
      eta_minutes: min,
    };
  });
  // The legs are already rounded, so the total is the sum of the legs shown; rounding again only
  // removes floating point noise. placed counts the stops with coordinates and can be less than
  // stops.length.
  return { stops: stops as Row[], total_km: round1(km), total_min: min, placed: stop };
}

const NO_ROUTE: ReturnType<typeof routeOf> = { stops: [], total_km: 0, total_min: 0, placed: 0 };
const STATES: Record<string, string> = { new: 'planned', picking: 'planned' };

/** Who delivers what on a day. */
export function planOf(deliveries: Deliveries, day: string, today: string) {
  const { rules, orders, couriers, ofCourier, cashOn } = deliveries;
  const legs = new Map<string, Row>();
  // On another day the map stays empty: rows then carry null for stop and leg, and couriers fall
  // back to NO_ROUTE.
  const routes = new Map(day === today ? couriers.map(({ id }) => [id, routeOf(deliveries, id)]) : []);
  for (const { stops } of routes.values()) for (const stop of stops) legs.set(stop.id, stop);

  const ofDay = orders.filter((order) => dayOf(order.created_at) === day && order.status !== 'cancelled');
  // Past picking, the order's own status is the state. Before that a missing pin outranks the
  // courier: an order with a courier but no latitude is still no_pin.
  const stateOf = (order: Row) => {
    if (!['new', 'picking'].includes(order.status)) return order.status;
    return order.lat ? (order.courier_id ? STATES[order.status] : 'unassigned') : 'no_pin';
  };
  const rows = ofDay.map((order) => {
    const { stop = null, leg_km = null, leg_min = null } = legs.get(order.id) ?? ({} as Row);
    return {
      key: order.id,
      so_no: order.sales_order_doc_no,
      delivery_no: order.doc_no,
      doc_no: order.doc_no,
      customer_name: order.customer_name,
      customer_phone: order.customer_phone,
      urgent: order.urgent,
      district: null,
      total: order.total,
      courier_id: order.courier_id,
      courier_name: couriers.find(({ id }) => id === order.courier_id)?.name ?? null,
      stop,
      leg_km,
      leg_min,
      assign_locked: !!order.assign_locked,
      state: stateOf(order),
      address: order.address,
      lat: order.lat,
      lng: order.lng,
      has_pin: !!order.lat,
      delivered_lat: order.delivered_lat ?? null,
      delivered_lng: order.delivered_lng ?? null,
      delivered_at: order.delivered_at,
      returned_at: order.returned_at ?? null,
      paid_with: order.paid_with,
      received_by_name: order.received_by_name ?? null,
      return_reason: order.return_reason,
      return_reason_code: order.return_reason_code,
      sales_order_id: order.sales_order_id,
      delivery_id: order.id,
    };
  });
  const collected = (id: string, by: string) =>
    ofDay
      .filter((order) => order.courier_id === id && order.paid_with === by)
      .reduce((total, order) => total + Number(order.amount_to_collect), 0);
  return {
    rows,
    couriers: couriers.map((courier) => {
      const { stops, total_km, total_min, placed } = routes.get(courier.id) ?? NO_ROUTE;
      // Stops without a pin have a null number, so the first entry of the list may not be the next
      // stop.
      const next = stops.find((stop) => stop.stop === 1);
      const mine = ofDay.filter((order) => order.courier_id === courier.id);
      // No position counts as endless silence, so a courier on shift who has never reported is
      // shown as lost.
      const silent = courier.position ? Date.now() - Date.parse(courier.position.at) : Number.POSITIVE_INFINITY;
      return {
        id: courier.id,
        name: courier.name,
        phone: courier.phone,
        active: courier.active,
        manual: courier.manual,
        orders: mine.length,
        delivered: mine.filter((order) => order.status === 'delivered').length,
        returned: mine.filter((order) => order.status === 'returned').length,
        stops: placed,
        total_km: dec(total_km, 1),
        total_min,
        next_stop: next ? { stop: 1, customer_name: next.customer_name, leg_min: next.leg_min } : null,
        position: courier.position,
        moving: ofCourier(courier.id, 'on_the_way').length > 0,
        location_lost: courier.on_shift && silent > rules.location_lost_min * 60_000,
        cash: dec(collected(courier.id, 'cash')),
        card: dec(collected(courier.id, 'card')),
        cash_on_hand: dec(cashOn(courier.id)),
      };
    }),
    counts: { total: rows.length },
    provider: 'straight',
    auto_plan: rules.auto_plan,
    today: day === today,
    editable: day === today,
  };
}

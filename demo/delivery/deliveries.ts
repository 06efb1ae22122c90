import type { Company } from '../company';
import { dec, dice, now, past, type Row, refuse, round2, sum, uuid } from '../kit';
import type { Person } from '../people';
import { STREETS, someone } from '../story/names';

// What couriers carry to the customers' doors. `tables.deliveries` are the orders, `tables.couriers` the couriers with
// their shifts and positions; the money they hold lies in a kassa of their own, the goods are on the orders on their way.

const LIVE = ['on_the_way', 'free', 'at_warehouse', 'delivering', 'waiting', 'offline'];
export const OPEN = ['new', 'picking', 'on_the_way'];
/** Its goods have left the warehouse and are neither with the customer nor back. */
export const isWithCourier = ({ status, stock_out, restocked_at }: Row) =>
  ['on_the_way', 'returned'].includes(status) && stock_out && !restocked_at;

export type Deliveries = ReturnType<typeof makeDeliveries>;
const known = new WeakMap<Company, Deliveries>();

/** The deliveries of a company, made when the first workspace asks for them. */
export function deliveriesOf(company: Company): Deliveries {
  const made = known.get(company) ?? makeDeliveries(company);
  known.set(company, made);
  return made;
}

function makeDeliveries({ tables, books, people, name: company }: Company) {
  const { customers, products, locations, moneyNodes, salesOrders, settings } = tables;
  const { money, stock } = books;
  const warehouse = locations[0];
  const roll = dice(31);

  const mine = people.filter((person) => person.role === 'courier' && person.company === company);
  const couriers: Row[] = LIVE.map((status, i) => {
    const person: Person | undefined = mine[i];
    const id = person?.id ?? uuid(`courier ${i}`);
    const kassa = { id: uuid(`money courier ${i}`), kind: 'other', currency_code: 'AZN', active: true };
    const name = person?.name ?? someone(i * 2 + 20);
    if (!money.kassaOf({ id })) {
      moneyNodes.push({ ...kassa, user_id: id, name: `${name} (kassa)`, opening: 0, shop_location_id: null });
    }
    return {
      id,
      name,
      status,
      phone: i === 4 ? null : (person?.phone ?? `+99455${6_100_000 + i * 8311}`),
      on_shift: status !== 'offline',
      started_at: status === 'offline' ? null : past(0, '08:50'),
      // One has never told where he is, and one has been silent for an hour.
      position: i === 5 ? null : { ...near(i), at: new Date(Date.now() - (i === 3 ? 65 : i) * 60_000).toISOString() },
      last_close: null,
      active: true,
      manual: false,
    };
  });
  function near(i: number) {
    return { lat: 40.39 + (i % 3) * 0.012, lng: 49.85 + (i % 4) * 0.018 };
  }

  /** The company's rules for deliveries and wholesale prices. */
  const rules = {
    warehouse_location_id: warehouse.id,
    store_phone: '+994 12 555 10 10',
    default_delivery_fee: '3.00',
    default_markup_pct: '25',
    price_rounding: '0.1',
    wholesale_stale_days: 7,
    wholesale_safety_margin: '3',
    avg_speed_kmh: '28',
    stop_minutes: 5,
    warehouse_lat: '40.421500',
    warehouse_lng: '49.947200',
    auto_plan: true,
    route_return_to_warehouse: true,
    gps_interval_s: 45,
    location_lost_min: 20,
    road_routing: false,
  };

  const orders: Row[] = [];
  const lineOf = (product: Row, qty: number, price = Number(product.sale_price), serial_no: string | null = null) => ({
    id: crypto.randomUUID(),
    product_id: product.id,
    barcode: product.barcode,
    name: product.name_az,
    serial_no,
    qty: String(qty),
    unit_price: dec(price),
    line_total: dec(price * qty),
  });
  /** The totals that follow from the goods, the fee and how the customer pays. */
  function reckon(order: Row) {
    order.total = dec(sum(order.lines, (line: Row) => line.line_total) + Number(order.delivery_fee ?? 0));
    const due = order.on_credit || order.payment_type === 'prepaid' ? 0 : Number(order.total);
    order.amount_to_collect = dec(due);
    return order;
  }
  const nextNo = () => `CT-${3001 + orders.length}`;
  const log = (order: Row, to: string, note: string | null = null, atTime = now()) => {
    const courier = couriers.find((one) => one.id === order.courier_id);
    order.log.push({ at: atTime, from: order.status ?? null, to, note, courier_name: courier?.name ?? null });
    order.status = to;
  };
  function add(fields: Row): Row {
    const order: Row = {
      doc_no: nextNo(),
      status: null,
      source: 'phone',
      customer_id: null,
      courier_id: null,
      log: [],
      flat: null,
      floor: null,
      entrance: null,
      lat: null,
      lng: null,
      time_window: null,
      urgent: false,
      note: null,
      payment_type: 'cash',
      paid_with: null,
      on_credit: false,
      delivery_fee: '3.00',
      stock_out: false,
      sales_order_id: null,
      sales_order_doc_no: null,
      return_reason_code: null,
      return_reason: null,
      restocked_at: null,
      delivered_at: null,
      cancel_reason: null,
      created_at: now(),
      closed: false,
      ...fields,
    };
    orders.unshift(reckon(order));
    log(order, 'new', null, order.created_at);
    return order;
  }

  const take = (order: Row, sign: 1 | -1, reason: string) => {
    if (order.sales_order_id) return; // the sales order moves its goods itself
    for (const { product_id, qty } of order.lines) {
      const move = { product_id, location_id: warehouse.id, reason, ref_doc_no: order.doc_no };
      stock.move({ ...move, delta: sign * Number(qty) });
    }
  };
  const shortOf = (order: Row) =>
    order.sales_order_id || settings[0].allow_negative_stock
      ? []
      : order.lines
          .map((line: Row) => ({ name: line.name, need: line.qty, have: stock.qty(line.product_id, warehouse.id) }))
          .filter(({ need, have }: Row) => have < Number(need));
  const kassaOf = (courier: string | null) => (courier ? money.kassaOf({ id: courier })?.id : null);

  type Follower = (order: Row, to: string) => void;
  const followers: Follower[] = [];

  /** Moves an order on, as the courier or the office says. */
  function move(order: Row, to: string, how: Row = { id: '' }) {
    const from: Record<string, string[]> = {
      picking: ['new'],
      on_the_way: ['new', 'picking'],
      delivered: ['on_the_way'],
      returned: ['on_the_way'],
      cancelled: ['new', 'picking'],
    };
    if (!from[to]?.includes(order.status)) refuse(409, 'invalid_state', 'Sifarişin vəziyyəti artıq dəyişib.');
    const time = how.at ?? now();
    if (to === 'on_the_way') {
      if (!order.courier_id) refuse(409, 'no_courier', 'Kuryer seçilməyib.');
      const items = shortOf(order);
      if (items.length > 0 && !how.force_short) {
        refuse(409, 'stock_short_warning', 'Anbarda mal çatmır.', { warehouse: warehouse.name, items });
      }
      take(order, -1, 'courier_out');
      Object.assign(order, { stock_out: true, departed_at: time });
    }
    if (to === 'delivered') {
      const due = Number(order.amount_to_collect);
      if (due > 0 && !how.payment) refuse(422, 'payment_required', 'Nağd və ya kart seçin.');
      const paid_with = due > 0 ? how.payment : null;
      Object.assign(order, { paid_with, delivered_at: time, received_by_name: how.received_by_name ?? null });
      if (paid_with === 'cash') {
        const to = kassaOf(order.courier_id);
        money.move({ to, amount: due, kind: 'delivery', doc_no: order.doc_no, created_at: time });
      }
    }
    if (to === 'returned') {
      const { reason = null, reason_code = null } = how;
      Object.assign(order, { return_reason: reason, return_reason_code: reason_code, returned_at: time });
    }
    if (to === 'cancelled') order.cancel_reason = how.reason ?? null;
    if (how.lat) Object.assign(order, { delivered_lat: how.lat, delivered_lng: how.lng });
    log(order, to, to === 'delivered' ? (how.payment ?? 'prepaid') : (how.reason ?? null), time);
    for (const tell of followers) tell(order, to);
    return order;
  }
  function restock(order: Row) {
    if (order.status !== 'returned' || order.restocked_at) refuse(409, 'invalid_state', 'Mal artıq qaytarılıb.');
    take(order, 1, 'courier_return');
    order.restocked_at = now();
    for (const tell of followers) tell(order, 'restocked');
    return order;
  }

  /** The orders of today and of the days before, as the couriers have left them. */
  function tell() {
    const wanted = (i: number) =>
      [0, 1, 2].slice(0, 1 + (i % 3)).map((n) => products[(i * 17 + n * 41 + 1) % Math.min(400, products.length)]);
    const PAY = ['cash', 'card', 'cash', 'prepaid'];
    const sentOut = salesOrders.filter(({ status }) => status === 'handed_to_expeditor');
    for (let i = 0; i < 66; i++) {
      const ago = i < 40 ? -Math.ceil((40 - i) / 6) : 0; // the last ones are today's
      const customer = customers[(i * 7 + 2) % customers.length];
      // The courier who signs in here has half of today's orders.
      const whose = ago === 0 && i % 2 ? 0 : i % 5;
      const courier = ago === 0 && i % 13 === 12 ? null : couriers[whose];
      const order = add({
        id: uuid(`delivery ${i}`),
        customer_id: customer.id,
        customer_name: customer.name,
        customer_phone: customer.phone,
        assign_locked: i === 56,
        address: customer.address ?? STREETS[i % STREETS.length],
        lat: customer.latitude,
        lng: customer.longitude,
        flat: i % 3 ? String(1 + roll(90)) : null,
        floor: i % 3 ? String(1 + roll(16)) : null,
        entrance: i % 3 ? String(1 + roll(4)) : null,
        source: ['whatsapp', 'instagram', 'facebook', 'phone', 'other'][i % 5],
        time_window: i % 11 === 5 ? '09:00–11:00' : ['10:00–12:00', '14:00–16:00', null, '18:00–20:00'][i % 4],
        urgent: i % 9 === 8,
        note: i % 8 === 2 ? 'Qapının zəngi işləmir, zəng edin.' : null,
        payment_type: PAY[i % 4],
        on_credit: i % 16 === 10,
        courier_id: courier?.id ?? null,
        created_at: past(ago, '09:05'),
        lines: wanted(i).map((product, n) =>
          lineOf(product, 1 + ((i + n) % 4), undefined, i === 50 ? 'SN-40718' : null),
        ),
      });
      if (i % 12 === 4) {
        const from = sentOut[Math.floor(i / 12) % sentOut.length];
        Object.assign(order, { sales_order_id: from.id, sales_order_doc_no: from.doc_no });
      }
      const todays = ['new', 'delivered', 'on_the_way', 'picking', 'delivered', 'on_the_way', 'returned'];
      const end = ago === 0 ? todays[i % 7] : i % 9 === 4 ? 'returned' : i % 10 === 7 ? 'cancelled' : 'delivered';
      if (end === 'new' || !courier) continue;
      if (end === 'cancelled') {
        move(order, 'cancelled', { id: '', reason: 'Müştəri imtina etdi', at: past(ago, '09:40') });
        continue;
      }
      if (end === 'picking') {
        move(order, 'picking', { id: '', at: past(ago, '09:20') });
        continue;
      }
      move(order, 'on_the_way', { id: '', force_short: true, at: past(ago, '10:10') });
      const at = past(ago, `1${1 + (i % 7)}:${10 + (i % 5) * 9}`);
      const where = { lat: order.lat, lng: order.lng };
      if (end === 'delivered') {
        const payment = order.amount_to_collect === '0.00' ? undefined : i % 14 === 8 ? 'card' : PAY[i % 2];
        move(order, 'delivered', { id: '', payment, at, received_by_name: someone(i), ...where });
      }
      if (end === 'returned') {
        move(order, 'returned', { id: '', reason: 'Müştərinin yeri bağlı idi', reason_code: 'closed', at, ...where });
        if (i % 2) restock(order);
      }
      if (ago < 0) order.closed = true;
    }
    // What was collected on the days before has been handed in, but for a rest that one courier still holds.
    couriers.forEach((courier, i) => {
      const { id } = courier;
      const before = orders.filter((order) => order.closed && order.courier_id === id && order.paid_with === 'cash');
      const collected = sum(before, (order) => order.amount_to_collect);
      const left = i === 2 ? Math.min(35, collected) : 0;
      const to = money.safeOf(locations[1].id);
      const amount = round2(collected - left);
      const at = past(-1, '19:10');
      money.move({ from: kassaOf(id), to, amount, kind: 'courier_close', created_at: at });
      if (collected > 0) courier.last_close = { at, amount: dec(amount), expected: dec(collected) };
    });
  }
  tables.couriers = couriers;
  tables.deliveries = orders;
  tell();

  const ofCourier = (id: string, ...statuses: string[]) =>
    orders.filter((order) => order.courier_id === id && (statuses.length === 0 || statuses.includes(order.status)));
  /** The courier's open orders in the order in which he drives; those without a place on the map come last. */
  const stopsOf = (id: string) =>
    ofCourier(id, ...OPEN).sort(
      (a, b) =>
        Number(!a.lat) - Number(!b.lat) || (a.sequence ?? 99) - (b.sequence ?? 99) || (a.doc_no < b.doc_no ? -1 : 1),
    );
  return {
    /** Hears how orders go on, and "restocked". */
    follow: (one: Follower) => void followers.push(one),
    rules,
    orders,
    couriers,
    warehouse,
    add,
    lineOf,
    reckon,
    log,
    move,
    restock,
    ofCourier,
    stopsOf,
    cashOn: (id: string) => money.balance(kassaOf(id)),
    kassaOf,
    /** What he carries: the goods of the orders on their way, and of those that came back. */
    goodsOn(id: string) {
      const goods = new Map<string, Row>();
      const held = ofCourier(id).filter(isWithCourier);
      for (const line of held.flatMap((order) => order.lines as Row[])) {
        const known = goods.get(line.product_id) ?? { id: line.product_id, name: line.name, qty: 0 };
        goods.set(line.product_id, { ...known, qty: known.qty + Number(line.qty) });
      }
      return [...goods.values()].map(({ id, name, qty }) => ({ product_id: id, name, qty: String(qty) }));
    },
  };
}

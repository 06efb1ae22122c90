import type { Company } from '../company';
import { at, body, choose, day, dayOf, dec, done, find, need, now, type Row, refuse, round2, sum } from '../kit';
import { deliveriesOf, isWithCourier, OPEN } from './deliveries';
import { planOf, routeOf } from './plan';

const READ = ['delivery.dispatch', 'delivery.reports'];

/** The dispatcher's side: orders, couriers, the day's plan, the couriers' money. */
export function deliveryOffice(company: Company) {
  const { app, tables, books } = company;
  const { products, customers, moneyNodes } = tables;
  const deliveries = deliveriesOf(company);
  const { orders, couriers, warehouse, move, restock, add, lineOf, reckon, log, ofCourier, cashOn, goodsOn } =
    deliveries;
  const nameOf = (id: string | null) => couriers.find((one) => one.id === id)?.name ?? null;
  const show = (order: Row) => ({
    ...order,
    courier_name: nameOf(order.courier_id),
    tracking_path: `/track/${order.doc_no}`,
    correctable: order.status === 'delivered' && !order.sales_order_id && !order.closed,
  });

  // ---------------------------------------------------------------- orders

  app.get('/delivery/orders', (c) => {
    need(c, ...READ);
    const { date } = c.req.query();
    const statuses = c.req.queries('status') ?? [];
    const inDay = (order: Row) =>
      !date ||
      OPEN.includes(order.status) ||
      [order.created_at, order.delivered_at, order.returned_at].some((time) => dayOf(time) === date);
    const found = choose(c, orders, { search: ['doc_no', 'customer_name', 'customer_phone', 'address'] });
    return c.json(
      found.filter((order) => inDay(order) && (statuses.length === 0 || statuses.includes(order.status))).map(show),
    );
  });
  app.get('/delivery/orders/:id', (c) => {
    need(c, ...READ);
    return c.json(show(find(orders, c.req.param('id'))));
  });
  const goodsOf = (sent: Row[]) =>
    sent.map(({ product_id, qty, unit_price, serial_no }) =>
      lineOf(find(products, product_id), Number(qty), Number(unit_price), serial_no),
    );
  app.post('/delivery/orders', async (c) => {
    need(c, 'delivery.dispatch');
    const { lines = [], ...fields } = await body(c);
    if (lines.length === 0) refuse(422, 'no_lines', 'Sifarişdə məhsul yoxdur.');
    if (fields.delivery_fee === null) delete fields.delivery_fee; // the company's usual one
    return c.json(show(add({ id: crypto.randomUUID(), ...fields, lines: goodsOf(lines) })), 201);
  });
  app.patch('/delivery/orders/:id', async (c) => {
    need(c, 'delivery.dispatch');
    const order = find(orders, c.req.param('id'));
    if (!OPEN.includes(order.status)) refuse(409, 'invalid_state', 'Sifariş artıq bağlanıb.');
    const { lines, ...fields } = await body(c);
    if (lines && order.sales_order_id) refuse(409, 'linked_sales_order', 'Məhsullar satış sifarişində dəyişdirilir.');
    if (lines && order.status === 'on_the_way') refuse(409, 'on_the_way', 'Mal artıq kuryerdədir.');
    return c.json(show(reckon(Object.assign(order, fields, lines && { lines: goodsOf(lines) }))));
  });
  app.post('/delivery/orders/:id/status', async (c) => {
    need(c, 'delivery.dispatch');
    const { status, ...how } = await body(c);
    return c.json(show(move(find(orders, c.req.param('id')), status, { id: '', ...how })));
  });
  app.post('/delivery/orders/:id/restock', (c) => {
    need(c, ...READ);
    return c.json(show(restock(find(orders, c.req.param('id')))));
  });
  app.post('/delivery/orders/:id/correct', async (c) => {
    need(c, 'delivery.reports');
    const order = find(orders, c.req.param('id'));
    const { action, payment, reason } = await body(c);
    if (!reason) refuse(422, 'reason_required', 'Səbəb yazılmalıdır.');
    if (order.status !== 'delivered') refuse(409, 'not_delivered', 'Sifariş çatdırılmayıb.');
    if (order.sales_order_id) refuse(409, 'not_correctable', 'Satış sifarişini düzəldin.');
    if (order.closed) refuse(409, 'invalid_state', 'Kuryerin günü artıq bağlanıb.');
    const kassa = deliveries.kassaOf(order.courier_id);
    const amount = Number(order.amount_to_collect);
    const paidCash = order.paid_with === 'cash';
    if (paidCash) books.money.move({ from: kassa, amount, kind: 'correction', doc_no: order.doc_no });
    if (action === 'payment') {
      if (payment === 'cash') books.money.move({ to: kassa, amount, kind: 'correction', doc_no: order.doc_no });
      order.paid_with = payment;
      log(order, 'delivered', reason);
    } else {
      Object.assign(order, { paid_with: null, delivered_at: null });
      log(order, 'on_the_way', reason);
    }
    return c.json(show(order));
  });
  app.get('/delivery/orders/:id/assign-options', (c) => {
    need(c, ...READ);
    return c.json(
      couriers.map(({ id, name, on_shift, position }, i) => ({
        courier_id: id,
        name,
        on_shift,
        active_orders: ofCourier(id, ...OPEN).length,
        from: null,
        distance_km: position ? round2(1.4 + i * 0.9) : null,
        eta_minutes: position ? 8 + i * 4 : null,
      })),
    );
  });
  app.post('/delivery/orders/:id/assign', async (c) => {
    need(c, 'delivery.dispatch');
    const order = find(orders, c.req.param('id'));
    const { courier_id } = await body(c);
    if (!OPEN.includes(order.status)) refuse(409, 'invalid_state', 'Sifariş artıq bağlanıb.');
    if (order.status === 'on_the_way' && !courier_id) refuse(409, 'on_the_way', 'Mal artıq kuryerdədir.');
    Object.assign(order, { courier_id, sequence: null, assign_locked: !!courier_id });
    log(order, order.status, `assign:${courier_id ?? ''}`);
    return c.json(show(order));
  });
  app.get('/delivery/products/search', (c) => {
    need(c, 'delivery.dispatch');
    const found = choose(c, products, { search: ['name_az', 'barcode'], activeOnly: true }).slice(0, 30);
    return c.json(
      found.map((product, i) => {
        const qty = books.stock.qty(product.id, warehouse.id);
        return {
          id: product.id,
          name: product.name_az,
          barcode: product.barcode,
          sale_price: dec(product.sale_price),
          availability: qty > 0 ? 'anbar' : i % 2 ? 'topdan' : 'none',
          anbar_qty: String(qty),
          topdan: qty > 0 || i % 2 === 0 ? [] : [{ qty: '24', date_label: day(-3), stale: false }],
        };
      }),
    );
  });
  app.get('/delivery/customers/:id/defaults', (c) => {
    need(c, 'delivery.dispatch');
    const customer = find(customers, c.req.param('id'));
    const last = orders.find((order) => order.customer_id === customer.id);
    return c.json({
      name: customer.name,
      phone: customer.phone,
      customer_no: customer.doc_no,
      address: customer.address,
      flat: last?.flat ?? null,
      floor: last?.floor ?? null,
      entrance: last?.entrance ?? null,
      lat: customer.latitude,
      lng: customer.longitude,
    });
  });

  // ---------------------------------------------------------------- couriers and the plan

  app.get('/delivery/couriers', (c) => {
    need(c, ...READ);
    const plan = planOf(deliveries, day(), day());
    return c.json({
      warehouse: { lat: warehouse.latitude, lng: warehouse.longitude },
      couriers: couriers.map((courier) => {
        const today = plan.couriers.find((one) => one.id === courier.id);
        const under = ofCourier(courier.id, 'on_the_way')[0];
        const { position } = courier;
        return {
          id: courier.id,
          name: courier.name,
          phone: courier.phone,
          status: courier.status,
          on_shift: courier.on_shift,
          position,
          trail: position ? [3, 2, 1, 0].map((n) => [position.lat - n * 0.004, position.lng - n * n * 0.002]) : [],
          current_order: under
            ? { doc_no: under.doc_no, address: under.address, departed_at: under.departed_at ?? null }
            : null,
          done_today: today?.delivered,
          total_today: today?.orders,
          returned_today: today?.returned,
          active: ofCourier(courier.id, ...OPEN).length,
          cash_on_hand: dec(cashOn(courier.id)),
          goods: goodsOn(courier.id).map(({ name, qty }) => ({ name, qty })),
          route: routeOf(deliveries, courier.id).stops.map((stop, i) => ({
            order_id: stop.id,
            stop: stop.stop ?? i + 1,
            doc_no: stop.doc_no,
            urgent: stop.urgent,
            status: stop.status,
            address: stop.address,
            time_window: stop.time_window,
            distance_km: stop.distance_km ?? null,
            eta_minutes: stop.eta_minutes ?? null,
            sequence: stop.sequence ?? null,
          })),
        };
      }),
    });
  });
  app.post('/delivery/couriers/:id/route-order', async (c) => {
    need(c, 'delivery.dispatch');
    const { order_ids = [] } = await body(c);
    const mine = ofCourier(c.req.param('id'), ...OPEN);
    if (order_ids.some((id: string) => !mine.some((order) => order.id === id))) {
      refuse(409, 'bad_orders', 'Hər sifariş bu kuryerin aktiv sifarişi olmalıdır.');
    }
    for (const order of mine) order.sequence = order_ids.indexOf(order.id) + 1 || null;
    find(couriers, c.req.param('id')).manual = true;
    return done(c);
  });
  app.delete('/delivery/couriers/:id/route-order', (c) => {
    need(c, 'delivery.dispatch');
    for (const order of ofCourier(c.req.param('id'))) order.sequence = null;
    find(couriers, c.req.param('id')).manual = false;
    return done(c);
  });

  // ---------------------------------------------------------------- the couriers' money

  const sinceClose = (id: string) => ofCourier(id, 'delivered').filter((order) => !order.closed);
  const paid = (rows: Row[], by: string) =>
    sum(
      rows.filter((order) => order.paid_with === by),
      (order) => order.amount_to_collect,
    );
  const notRestocked = (id: string) => ofCourier(id, 'returned').filter(isWithCourier);
  const desks = () => moneyNodes.filter((node) => node.active && ['drawer', 'safe', 'petty_cash'].includes(node.kind));
  const handovers: Row[] = couriers.flatMap(({ id, last_close }) =>
    last_close ? [{ id: `${id}.close`, courier_id: id, ...last_close }] : [],
  );

  app.get('/delivery/couriers/:id/cash', (c) => {
    need(c, ...READ);
    const courier = find(couriers, c.req.param('id'));
    const rows = sinceClose(courier.id);
    return c.json({
      name: courier.name,
      phone: courier.phone,
      last_close: courier.last_close,
      cash_on_hand: dec(cashOn(courier.id)),
      cash_since_close: dec(paid(rows, 'cash')),
      card_since_close: dec(paid(rows, 'card')),
      orders: rows.map((order) => ({
        id: order.id,
        doc_no: order.doc_no,
        customer_name: order.customer_name,
        paid_with: order.paid_with,
        delivered_at: order.delivered_at,
        sales_order_doc_no: order.sales_order_doc_no,
        receipt_no: `QB-${order.doc_no.slice(3)}`,
        cash: dec(paid([order], 'cash')),
        card: dec(paid([order], 'card')),
      })),
      desks: desks().map(({ id, name }) => ({ id, name })),
      goods: goodsOn(courier.id).map(({ name, qty }) => ({ name, qty })),
      returns_not_restocked: notRestocked(courier.id).length,
    });
  });
  app.post('/delivery/couriers/:id/close-day', async (c) => {
    need(c, 'delivery.reports');
    const courier = find(couriers, c.req.param('id'));
    const { amount, cash_location_id } = await body(c);
    const received = Number(amount);
    if (!(received >= 0)) refuse(422, 'bad_amount', 'Məbləğ yanlışdır.');
    const desk = cash_location_id ? desks().find((node) => node.id === cash_location_id) : desks()[0];
    if (!desk) refuse(409, 'invalid_cash_desk', 'Kassanı seçin.');
    const expected = cashOn(courier.id);
    books.money.move({ from: deliveries.kassaOf(courier.id), to: desk.id, amount: received, kind: 'courier_close' });
    const back = notRestocked(courier.id).map(restock);
    for (const order of ofCourier(courier.id, 'delivered', 'returned')) order.closed = true;
    courier.last_close = { at: now(), amount: dec(received), expected: dec(expected) };
    handovers.unshift({ id: crypto.randomUUID(), courier_id: courier.id, ...courier.last_close });
    return c.json({
      expected: dec(expected),
      received: dec(received),
      cash_on_hand: dec(cashOn(courier.id)),
      restocked_orders: back.length,
    });
  });

  // ---------------------------------------------------------------- reports

  const pieces = (rows: Row[]) =>
    sum(
      rows.flatMap((order) => order.lines as Row[]),
      (line) => line.qty,
    );
  const goodsFigures = (rows: Row[]) => ({
    taken: String(pieces(rows.filter((order) => order.stock_out))),
    delivered: String(pieces(rows.filter((order) => order.status === 'delivered'))),
    returned: String(pieces(rows.filter((order) => order.status === 'returned'))),
    on_hand: String(pieces(rows.filter(isWithCourier))),
  });
  const moneyFigures = (rows: Row[]) => ({ cash: dec(paid(rows, 'cash')), card: dec(paid(rows, 'card')) });

  app.get('/delivery/reports/courier-day', (c) => {
    need(c, 'delivery.reports');
    const date = c.req.query('date') ?? day();
    const given = handovers.filter((row) => dayOf(row.at) === date);
    return c.json({
      couriers: couriers.map(({ id, name }) => {
        const rows = ofCourier(id).filter((order) => dayOf(order.created_at) === date);
        return {
          courier_id: id,
          name,
          ...goodsFigures(rows),
          ...moneyFigures(rows),
          handed_in: dec(
            sum(
              given.filter((row) => row.courier_id === id),
              (row) => row.amount,
            ),
          ),
          cash_on_hand: dec(cashOn(id)),
          returns_not_restocked: notRestocked(id).length,
        };
      }),
      handovers: given,
    });
  });
  app.get('/delivery/reports/dashboard', (c) => {
    need(c, 'delivery.reports');
    const { period = 'today', courier_id } = c.req.query();
    const from = at(period === 'month' ? -30 : period === 'week' ? -7 : 0, '00:00');
    const rows = orders.filter(
      (order) => order.created_at >= from && order.courier_id && (!courier_id || order.courier_id === courier_id),
    );
    const shown = couriers.filter(({ id }) => !courier_id || id === courier_id);
    const goods = [...new Map(rows.flatMap((o) => o.lines as Row[]).map((l) => [l.product_id, l.name]))].slice(0, 40);
    return c.json({
      totals: {
        ...goodsFigures(rows),
        ...moneyFigures(rows),
        cash_on_hand: dec(sum(shown, ({ id }) => cashOn(id))),
        delivered_orders: rows.filter((order) => order.status === 'delivered').length,
        returned_orders: rows.filter((order) => order.status === 'returned').length,
      },
      couriers: shown.map(({ id, name }, i) => {
        const mine = rows.filter((order) => order.courier_id === id);
        return {
          courier_id: id,
          name,
          ...goodsFigures(mine),
          ...moneyFigures(mine),
          cash_on_hand: dec(cashOn(id)),
          avg_delivery_minutes: mine.length > 0 ? 28 + i * 3 : null,
        };
      }),
      products: goods.map(([product_id, name]) => {
        const only = rows.map((order) => ({
          ...order,
          lines: order.lines.filter((line: Row) => line.product_id === product_id),
        }));
        return { product_id, name, ...goodsFigures(only) };
      }),
    });
  });
}

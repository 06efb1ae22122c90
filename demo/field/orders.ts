import type { Company } from '../company';
import { body, type Ctx, day, done, find, mustBe, need, nextNo, now, type Row, refuse } from '../kit';
import type { Person } from '../people';
import { correctDelivery } from '../sales/couriers';
import { ordersOf } from '../sales/orderBook';
import { fillLines, newOrder } from '../story/orders';
import { takeFieldPayment } from './payments';

const READ = ['sales_orders.read', 'sales_orders.write'];
const WRITE = 'sales_orders.write';

/** Orders and sales of the agents, and what the warehouse gives them to deliver. */
export function fieldOrders(company: Company) {
  const { app, tables, books, people } = company;
  const { customers, products, salesOrders, locations } = tables;
  const book = ordersOf(company);
  const settings = { approval_expeditor: true, approver_own_skip: false, auto_approve_max: '500.00' };

  const mine = (c: Ctx, order: Row) => {
    const me = need(c);
    return me.role !== 'expeditor' || find(customers, order.customer_id).expeditor_id === me.id;
  };
  const asked = (c: Ctx) =>
    find(
      salesOrders.filter((order) => mine(c, order)),
      c.req.param('id'),
    );
  const carOf = (person: { id: string }) => locations.find((place) => place.user_id === person.id);

  /** The customer has the goods: the order is a sale, and what was not paid becomes a debt. */
  function handOver(order: Row, from: string, by: Person) {
    book.takeGoods(order, from);
    book.writeSale(order, [{ id: '', type: 'credit', amount: Number(order.total) }], by);
    return book.owe(order);
  }

  app.get('/sales-orders/flow-settings', (c) => c.json((need(c, ...READ), settings)));
  app.post('/sales-orders', async (c) => {
    const me = need(c, WRITE);
    const { save_as_draft, resubmit_of, lines = [], ...sent } = await body(c);
    const customer = find(customers, sent.customer_id);
    const van = sent.expeditor_type === 'van_sale';
    const filled = fillLines(products, lines);
    const car = carOf(me);
    if (van) {
      const short = filled.lines.filter(
        (line: Row) => books.stock.qty(line.product_id, car?.id ?? '') < Number(line.qty),
      );
      if (!car || short.length > 0) {
        const items = short.map((line: Row) => ({
          name: line.product_name,
          have: String(books.stock.qty(line.product_id, car?.id ?? '')),
          need: line.qty,
        }));
        refuse(409, 'insufficient_stock', 'Maşında kifayət qədər mal yoxdur.', { items });
      }
      const total = Number(filled.total);
      book.checkCredit(customer, total, sent.payment_terms === 'credit' ? 0 : total);
    }
    const atOnce = !settings.approval_expeditor || Number(filled.total) <= Number(settings.auto_approve_max);
    const status = save_as_draft ? 'draft' : van ? 'completed' : atOnce ? 'confirmed' : 'submitted';
    const order = newOrder(customer, {
      id: crypto.randomUUID(),
      doc_no: nextNo(salesOrders, 'SF'),
      source: 'expeditor',
      ...sent,
      status,
      created_by: me.id,
      approval_required: !atOnce,
      step_times: { [status]: now() },
      ...filled,
    });
    salesOrders.unshift(order);
    if (van && car) {
      const debt = handOver(order, car.id, me);
      if (order.payment_terms !== 'credit') {
        const kassa = order.payment_terms === 'cash' ? books.money.kassaOf(me)?.id : null;
        const money = books.customers.receive(customer, Number(order.total), {
          id: crypto.randomUUID(),
          method: order.payment_terms,
          source: 'delivery',
          cash_location_id: kassa ?? null,
        });
        books.customers.pay(money, [{ debt_id: debt.id, amount: Number(order.total) }]);
        books.money.move({
          to: kassa ?? books.money.general(order.payment_terms),
          amount: Number(order.total),
          kind: 'payment',
          title: customer.name,
          doc_no: order.doc_no,
        });
      }
    }
    const replaced = salesOrders.find((row) => row.id === resubmit_of);
    if (replaced) Object.assign(replaced, { resubmitted_by_id: order.id, resubmitted_by_doc_no: order.doc_no });
    return c.json(book.show(order, me), 201);
  });

  app.put('/sales-orders/:id', async (c) => {
    const me = need(c, WRITE);
    const order = asked(c);
    const { order_id, client_ref, client_at, base_version, lines, ...header } = await body(c);
    const open = me.role === 'expeditor' ? ['draft', 'submitted', 'rejected'] : ['draft', 'submitted', 'confirmed'];
    if (!open.includes(order.status)) refuse(409, 'already_approved', 'Sifariş artıq təsdiqlənib.');
    if (base_version && base_version !== order.version) refuse(409, 'changed_meanwhile', 'Sifariş bu arada dəyişib.');
    Object.assign(order, header, fillLines(products, lines));
    correctDelivery(company, order);
    const by = { by: me, edited_at: now(), edited_by_name: me.name };
    book.reach(order, order.status === 'rejected' ? 'submitted' : order.status, { action: 'edited', ...by });
    return c.json(book.show(order, me));
  });
  app.delete('/sales-orders/:id', (c) => {
    need(c, 'sales.order.delete_draft');
    const order = asked(c);
    mustBe(order, 'draft');
    salesOrders.splice(salesOrders.indexOf(order), 1);
    return done(c);
  });
  app.post('/sales-orders/:id/deliver', async (c) => {
    const me = need(c, WRITE);
    const order = asked(c);
    mustBe(order, 'confirmed', 'preparing', 'ready', 'handed_to_expeditor', 'expeditor_received');
    const { payment } = await body(c);
    book.checkCredit(find(customers, order.customer_id), Number(order.total), Number(payment?.amount ?? 0));
    handOver(order, order.location_id, me);
    book.reach(order, 'completed', { action: 'complete', by: me });
    const row =
      payment && takeFieldPayment(company, me, { ...payment, customer_id: order.customer_id, taken_at: now() });
    return c.json({ order: book.show(order, me), payment_id: row?.id ?? null, payment_status: row?.status ?? null });
  });
  app.post('/sales-orders/:id/not-delivered', async (c) => {
    const me = need(c, WRITE);
    const order = asked(c);
    const { reason, action } = await body(c);
    const not_delivered = { at: now(), reason };
    if (action === 'cancel') book.reach(order, 'cancelled', { action: 'cancel', by: me, reason, not_delivered });
    else Object.assign(order, { delivery_date: day(1), not_delivered, version: order.version + 1 });
    return c.json(book.show(order, me));
  });

  // ---------------------------------------------------------------- orders that the warehouse gives to an agent

  const handed = (order: Row) => ({
    id: order.id,
    status: order.status,
    doc_no: order.doc_no,
    customer_name: order.customer_name,
    customer_phone: find(customers, order.customer_id).phone,
    warehouse_name: locations.find((place) => place.id === order.location_id)?.name ?? null,
    delivery_address: find(customers, order.customer_id).address,
    total: order.total,
    lines: order.lines,
    steps: [
      ['handover', 'handed_to_expeditor', order.handed_by_name],
      ['received', 'expeditor_received', order.expeditor_name],
      ['complete', 'completed', order.expeditor_name],
    ].flatMap(([action, status, by_name]) =>
      order.step_times[status] ? [{ action, by_name, at: order.step_times[status] }] : [],
    ),
    handed_by_name: order.handed_by_name,
    handed_at: order.step_times.handed_to_expeditor ?? null,
    received_at: order.step_times.expeditor_received ?? null,
    completed_at: order.step_times.completed ?? null,
    payment: order.payment ?? null,
  });
  const ofAgent = (c: Ctx) => {
    const me = need(c, 'field.use', WRITE);
    return salesOrders.filter((order) => order.handover_expeditor_id === me.id);
  };
  app.get('/field/orders', (c) => {
    const since = day(-(Number(c.req.query('done_days')) || 7));
    const shown = ofAgent(c).filter(
      ({ status, step_times }) =>
        ['handed_to_expeditor', 'expeditor_received'].includes(status) ||
        (status === 'completed' && String(step_times.completed) >= since),
    );
    return c.json(shown.map(handed));
  });
  app.post('/field/orders/:id/received', (c) => {
    const order = find(ofAgent(c), c.req.param('id'));
    mustBe(order, 'handed_to_expeditor');
    const at = now();
    return c.json(handed(book.reach(order, 'expeditor_received', { action: 'receive', by: need(c), received_at: at })));
  });
  app.post('/field/orders/:id/deliver', async (c) => {
    const order = find(ofAgent(c), c.req.param('id'));
    mustBe(order, 'expeditor_received');
    const { paid_amount, ...more } = await body(c);
    handOver(order, order.location_id, need(c));
    book.reach(order, 'completed', { action: 'complete', by: need(c) });
    if (Number(paid_amount) > 0) {
      const sent = { ...more, amount: paid_amount, customer_id: order.customer_id };
      const { id, kind, doc_no, amount, method, status } = takeFieldPayment(company, need(c), sent);
      order.payment = { id, kind, doc_no, amount, method, status };
    }
    return c.json(handed(order));
  });

  app.get('/field/expeditors', (c) => {
    const me = need(c);
    const others = people.filter((person) => person.role === 'expeditor' && person.id !== me.id);
    return c.json(others.map(({ id, name, phone }) => ({ id, name, phone })));
  });
  app.get('/field/warehouses', (c) => {
    need(c);
    const places = locations.filter((place) => place.location_type === 'warehouse' && place.active);
    return c.json(places.map(({ id, name }, i) => ({ id, name, is_default: i === 0 })));
  });
}

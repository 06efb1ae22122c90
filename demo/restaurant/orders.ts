/*
 * Takes an order from opening through its lines, the kitchen and payment to closing. Each endpoint
 * finds the order through `house`, checks its state, changes the row in place and answers with
 * `house.shown`, where the sums are worked out afresh. Lines start as 'added' and become 'sent';
 * payments that cover the total make the order 'paid'; `finish` closes it, frees the table and
 * takes the ingredients out of stock.
 */
import type { Company } from '../company';
import { body, dec, may, need, now, Refusal, type Row, refuse } from '../kit';
import { businessDay, type House, isDone } from './house';
import type { Kitchen } from './recipes';

const PATH = '/restaurant/pos/orders';
const POS = 'restaurant.pos';
const MODES = ['dine_in', 'takeaway', 'delivery', 'quick', 'staff_meal'];
const badStatus = () => refuse(409, 'bad_status', 'Sifarişin vəziyyəti buna icazə vermir.');

/** Orders from the first dish to the closed bill. */
export function orders({ app, tables, books }: Company, house: House, kitchen: Kitchen) {
  const { menuItems, modifierGroups, restTables } = tables;
  /** Nothing is added to an order that is paid or over. */
  const editable = (id: string) => {
    const order = house.order(id);
    // 'paid' needs its own test because `isDone` doesn't count it: such an order stays in the open
    // list until it is closed.
    return isDone(order) || order.status === 'paid' ? badStatus() : order;
  };
  const lineOf = (order: Row, id: string): Row =>
    order.lines.find((line: Row) => line.id === id) ?? refuse(404, 'line_not_found', 'Sətir tapılmadı.');

  app.get(PATH, (c) => {
    need(c, POS);
    const { id } = house.asked(c);
    return c.json(tables.restOrders.filter((one) => one.restaurant_id === id && !isDone(one)).map(house.shown));
  });
  app.get(`${PATH}/:id`, (c) => c.json((need(c, POS), house.shown(house.order(c.req.param('id'))))));

  // The counter is shared by all restaurants, and the first order made here gets R-5001.
  let made = 0;
  app.post(PATH, async (c) => {
    const me = need(c, POS);
    const sent = await body(c);
    const restaurant = house.restaurant(sent.restaurant_id);
    // With a cutoff of 04:00, an order opened at 02:30 belongs to the day before. The date is
    // stored, so it stays the same if the order is closed later.
    const business_date = businessDay(restaurant);
    if (house.isClosedDay(restaurant, business_date)) refuse(409, 'already_closed', 'Bu iş günü artıq bağlanıb.');
    if (!MODES.includes(sent.order_mode)) badStatus();
    const table = sent.table_id && restTables.find((one) => one.id === sent.table_id);
    // Just dine-in orders must have a table. In other modes a `table_id` that matches nothing is
    // stored as null.
    if (sent.order_mode === 'dine_in' && !table) refuse(404, 'table_not_found', 'Masa tapılmadı.');
    // The number of guests is half the table's seats, rounded up: 5 seats give 3, and no table
    // gives 1.
    const order: Row = {
      id: crypto.randomUUID(),
      order_no: `R-${5001 + made++}`,
      ...{ restaurant_id: restaurant.id, order_mode: sent.order_mode, table_id: table?.id ?? null },
      ...{ customer_name: sent.customer_name ?? null, customer_phone: sent.customer_phone ?? null },
      ...{ delivery_address: sent.delivery_address ?? null, delivery_fee: dec(sent.delivery_fee ?? 0) },
      delivery_status: ['takeaway', 'delivery'].includes(sent.order_mode) ? 'received' : null,
      ...{ status: 'open', needs_acceptance: false, guests: table ? Math.ceil(table.capacity / 2) : 1 },
      ...{ business_date, opened_at: now(), waiter_id: me.id, waiter_name: me.name, lines: [], payments: [] },
    };
    // New orders go to the front, so the list of open orders begins with the latest.
    tables.restOrders.unshift(order);
    return c.json(house.shown(order), 201);
  });

  /** What was chosen with a dish, if its groups allow that. */
  const chosen = (item: Row, ids: string[]) => {
    const groups = modifierGroups.filter((group) => group.active && item.modifier_group_ids.includes(group.id));
    const options: Row[] = groups.flatMap((group) => group.modifiers);
    // Ids are looked up just among the dish's active groups, so an option from another group is
    // refused. An id sent twice is found twice and counts as two choices below.
    const found = ids.map((id) => options.find((one) => one.id === id) ?? refuse(404, 'group_not_found'));
    for (const group of groups) {
      const count = found.filter((one) => group.modifiers.includes(one)).length;
      // A required group asks for at least one choice even if its `min_select` is 0.
      const least = Math.max(group.min_select, group.required ? 1 : 0);
      if (count < least) throw new Refusal(422, `«${group.name}»: ən azı ${least} seçim edin.`);
      // A `max_select` of 0 means no upper limit.
      if (group.max_select > 0 && count > group.max_select) {
        throw new Refusal(422, `«${group.name}»: ən çoxu ${group.max_select} seçim ola bilər.`);
      }
    }
    return found;
  };
  app.post(`${PATH}/:id/lines`, async (c) => {
    need(c, POS);
    const order = editable(c.req.param('id'));
    const { menu_item_id, qty, modifier_ids } = await body(c);
    const item = menuItems.find((one) => one.id === menu_item_id && one.active) ?? refuse(404, 'item_not_found');
    if (!item.available) refuse(409, 'item_unavailable', 'Bu yemək qurtarıb.');
    // `chosen` may refuse, and it runs before the push, so the order is then left as it was. The
    // price is fixed at this moment: a dish of 10 with options of 1.50 and 0.50 gets a unit price
    // of 12, whatever the menu says later.
    order.lines.push(lineFor(item, chosen(item, modifier_ids), { qty: dec(qty, 3) }));
    return c.json(house.shown(order), 201);
  });
  app.delete(`${PATH}/:id/lines/:line`, (c) => {
    need(c, POS);
    const order = editable(c.req.param('id'));
    const line = lineOf(order, c.req.param('line'));
    // Once a line is sent it can't be deleted, but it can still be voided with a reason.
    if (line.status !== 'added') refuse(409, 'already_sent', 'Mətbəxə göndərilib.');
    order.lines.splice(order.lines.indexOf(line), 1);
    return c.json(house.shown(order));
  });
  // Both changes take the line off the bill, since `isCharged` skips it. They differ in stock:
  // `finish` passes over voided lines but still takes the ingredients of comped ones.
  for (const [name, change] of [
    ['void', { status: 'voided' }],
    ['comp', { comped: true }],
  ] as const) {
    app.post(`${PATH}/:id/lines/:line/${name}`, async (c) => {
      const me = need(c, 'restaurant.discount');
      const order = editable(c.req.param('id'));
      const line = lineOf(order, c.req.param('line'));
      const { reason } = await body(c);
      if (!String(reason ?? '').trim()) refuse(422, 'reason_required', 'Səbəbi yazın.');
      if (line.comped || line.status === 'voided') badStatus();
      // The name makes the keys, such as `void_reason` and `void_by`.
      Object.assign(line, change, { [`${name}_reason`]: reason, [`${name}_by`]: me.name });
      return c.json(house.shown(order));
    });
  }

  app.post(`${PATH}/:id/accept`, (c) => {
    need(c, POS);
    const order = house.order(c.req.param('id'));
    if (!order.needs_acceptance) badStatus();
    order.needs_acceptance = false;
    return c.json(house.shown(order));
  });
  app.post(`${PATH}/:id/send`, (c) => {
    need(c, POS);
    const order = editable(c.req.param('id'));
    const added = order.lines.filter((line: Row) => line.status === 'added');
    // An order that waits for acceptance can't go to the kitchen until the accept endpoint clears
    // the flag.
    if (added.length === 0 || order.needs_acceptance) badStatus();
    // Lines sent earlier keep their status and time, so dishes can be added and sent in several
    // rounds.
    for (const line of added) Object.assign(line, { status: 'sent', sent_at: now() });
    return c.json(house.shown(order));
  });

  app.post(`${PATH}/:id/pay`, async (c) => {
    need(c, POS);
    const order = house.order(c.req.param('id'));
    const { type, amount, tip } = await body(c);
    if (isDone(order) || order.order_mode === 'staff_meal' || order.status === 'paid') badStatus();
    // Put as a negation so that NaN fails as well: a missing amount or tip is refused, while a tip
    // of 0 passes.
    if (!(Number(amount) > 0 && Number(tip) >= 0)) throw new Refusal(422, 'Məbləğ düzgün deyil.');
    order.payments.push({ id: crypto.randomUUID(), type, amount: dec(amount), tip: dec(tip), paid_at: now() });
    // Tips don't count towards the total. On a bill of 30, a payment of 10 leaves the order open;
    // 20 more makes it 'paid', which stops further lines and payments.
    if (house.totals(order).payment_status === 'paid') order.status = 'paid';
    return c.json(house.shown(order));
  });

  /** The order is over: its table is free, and what was cooked has left the store. */
  const finish = (order: Row) => {
    // `finish` doesn't check the state itself. Callers must refuse a finished order first, or its
    // ingredients would leave the stock twice.
    Object.assign(order, { status: 'closed', closed_at: now() });
    const table = restTables.find((one) => one.id === order.table_id);
    if (table) table.state = 'available';
    const { kitchen_location_id, location_id } = house.restaurant(order.restaurant_id);
    // The kitchen's own location comes first, then the restaurant's. With neither, the loop runs
    // over an empty list and no stock moves.
    const place = kitchen_location_id ?? location_id;
    for (const line of place ? order.lines : []) {
      if (['voided', 'cancelled'].includes(line.status)) continue;
      const item = menuItems.find((one) => one.id === line.menu_item_id);
      // A dish that has left the menu or has no recipe yields an empty list, so nothing is moved
      // for it.
      for (const { product, qty } of kitchen.needs(item, Number(line.qty))) {
        const move = { product_id: product.id, location_id: place, delta: -qty, ref_doc_no: order.order_no };
        books.stock.move({ ...move, reason: 'restaurant_consume' });
      }
    }
  };
  app.post(`${PATH}/:id/close`, (c) => {
    need(c, POS);
    const order = house.order(c.req.param('id'));
    if (isDone(order) || order.order_mode === 'staff_meal') badStatus();
    const { total, paid_total } = house.totals(order);
    // Compares the sums, not `payment_status`: a bill of 0 can be closed although it counts as
    // 'unpaid'.
    if (paid_total < total) refuse(409, 'not_paid', 'Sifariş tam ödənilməyib.');
    finish(order);
    return c.json(house.shown(order));
  });
  app.post(`${PATH}/:id/staff-meal`, (c) => {
    const me = need(c, POS);
    const order = house.order(c.req.param('id'));
    // Staff meals end here without payment; the close endpoint refuses them, and this one refuses
    // the other modes.
    if (isDone(order) || order.order_mode !== 'staff_meal' || !may(me, POS)) badStatus();
    finish(order);
    return c.json(house.shown(order));
  });
}

/** A dish on an order. */
export const lineFor = (item: Row, options: readonly Row[], more: object = {}): Row => ({
  id: crypto.randomUUID(),
  ...{ menu_item_id: item.id, name: item.name, qty: '1.000', status: 'added', comped: false, sent_at: null },
  unit_price: dec(options.reduce((price, one) => price + Number(one.price_delta), Number(item.price))),
  modifiers: options.map(({ id, name, price_delta }) => ({ id, name, price_delta })),
  ...{ notes: null, has_service: item.service_charge_applicable },
  ...more,
});

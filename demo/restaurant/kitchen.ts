/*
 * Shows the kitchen its dishes as tickets and moves them, and deliveries, forward one step at a
 * time. Both lists start from `open`, so an order that is closed, cancelled or voided drops out.
 * The steps are written to the same order rows that the order endpoints use.
 */
import type { Company } from '../company';
import { body, need, now, type Row, refuse } from '../kit';
import { type House, isDone, isInKitchen } from './house';

/**
 * The order of the entries is the rule: a status may change just to its right-hand neighbour.
 */
const COOKING = ['sent', 'preparing', 'ready', 'served'];
const STAGES = ['received', 'preparing', 'ready', 'dispatched', 'delivered'];

/** What is cooked, and what leaves the house. */
export function kitchenDisplay({ app, tables }: Company, house: House) {
  const open = (restaurant: Row) =>
    tables.restOrders.filter((one) => one.restaurant_id === restaurant.id && !isDone(one));
  const itemOf = (line: Row) => tables.menuItems.find((one) => one.id === line.menu_item_id);
  const badStatus = () => refuse(409, 'bad_status', 'Bu addım mümkün deyil.');

  app.get('/restaurant/pos/kds', (c) => {
    need(c, 'restaurant.kitchen');
    const station = c.req.query('station');
    // There is one ticket for each line, not for each order; `house.shown` supplies the table's
    // code.
    const tickets = open(house.asked(c)).flatMap((order) => {
      const { table_code, order_no } = house.shown(order) as Row;
      return order.lines
        .filter(isInKitchen)
        .filter((line: Row) => !station || itemOf(line)?.kitchen_station === station)
        .map((line: Row) => ({
          ...{ line_id: line.id, table_code, order_no, qty: line.qty, name: line.name, notes: line.notes },
          ...{ status: line.status, sent_at: line.sent_at, allergens: itemOf(line)?.allergens ?? null },
          modifiers: line.modifiers.map(({ name }: Row) => name),
        }));
    });
    return c.json(tickets.sort((a, b) => String(a.sent_at).localeCompare(String(b.sent_at))));
  });
  app.post('/restaurant/pos/lines/:id/status', async (c) => {
    need(c, 'restaurant.kitchen');
    const { status } = await body(c);
    // Lines are searched across the open orders of all restaurants, as the path holds no order id.
    // A line of a finished order gives 404.
    const lines: Row[] = tables.restOrders.filter((one) => !isDone(one)).flatMap(({ lines }) => lines);
    const line = lines.find(({ id }) => id === c.req.param('id')) ?? refuse(404, 'line_not_found', 'Sətir tapılmadı.');
    const at = COOKING.indexOf(line.status);
    // From 'preparing', at index 1, the next is 'ready'; going from 'sent' straight to 'ready' is
    // refused. A line still 'added' has index -1, and without the first test it could become
    // 'sent' here, past the checks of the send endpoint.
    if (at < 0 || COOKING[at + 1] !== status) badStatus();
    Object.assign(line, { status, [`${status}_at`]: now() });
    return c.json(line);
  });

  app.get('/restaurant/pos/delivery', (c) => {
    need(c, 'restaurant.pos');
    const leaving = open(house.asked(c)).filter(({ order_mode }) => ['takeaway', 'delivery'].includes(order_mode));
    return c.json(leaving.map(house.shown));
  });
  app.post('/restaurant/pos/orders/:id/delivery', async (c) => {
    need(c, 'restaurant.pos');
    const order = house.order(c.req.param('id'));
    const { delivery_status } = await body(c);
    const at = STAGES.indexOf(order.delivery_status);
    // Takeaway orders also start as 'received' but are refused here by their mode.
    if (order.order_mode !== 'delivery' || at < 0 || STAGES[at + 1] !== delivery_status) badStatus();
    order.delivery_status = delivery_status;
    return c.json({ id: order.id, delivery_status });
  });
}

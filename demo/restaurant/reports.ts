import type { Company } from '../company';
import { type Ctx, dec, groups, type Row, round2, sum } from '../kit';
import { figures, portionsOf } from './day';
import { businessDay, type House, isDone, isInKitchen, lineTotal } from './house';
import type { Kitchen } from './recipes';
import { sees } from './rights';

/** What the managers look at: the day as it runs, and what sold in a period. */
export function restaurantReports({ app, tables }: Company, house: House, kitchen: Kitchen) {
  const ordersOf = (restaurant: Row, from: string, to: string) =>
    tables.restOrders.filter(
      (one) => one.restaurant_id === restaurant.id && one.business_date >= from && one.business_date <= to,
    );
  const asked = (c: Ctx) =>
    ordersOf(house.asked(c), c.req.query('date_from') ?? '', c.req.query('date_to') ?? '9').filter(
      (one) => ['paid', 'closed'].includes(one.status) && one.order_mode !== 'staff_meal',
    );

  app.get('/restaurant/reports/dashboard', (c) => {
    sees(c);
    const restaurant = house.asked(c);
    const business_date = businessDay(restaurant);
    const there = ordersOf(restaurant, business_date, business_date);
    const open = there.filter((one) => !isDone(one));
    const { gross_sales, orders_count, guests } = figures(there, house);
    const lines: Row[] = open.flatMap((one) => one.lines);
    const floor = tables.restTables.filter((one) => one.restaurant_id === restaurant.id && one.active);
    return c.json({
      ...{ business_date, gross_sales, orders: orders_count, guests, open_orders: open.length },
      avg_check: dec(orders_count ? Number(gross_sales) / orders_count : 0),
      kitchen_active: lines.filter(isInKitchen).length,
      tables_occupied: floor.filter((one) => ['occupied', 'bill'].includes(house.tableStatus(one))).length,
      tables_total: floor.length,
    });
  });

  const byItem = (orders: Row[]) =>
    groups(portionsOf(orders), ({ menu_item_id }) => menu_item_id)
      .map(([id, lines]) => ({
        ...{ id, name: lines[0].name, qty: sum(lines, ({ qty }) => qty), sales: round2(sum(lines, lineTotal)) },
      }))
      .sort((a, b) => b.qty - a.qty || b.sales - a.sales);
  app.get('/restaurant/reports/sales-by-item', (c) => {
    sees(c);
    return c.json(byItem(asked(c)).map(({ name, qty, sales }) => ({ name, qty: dec(qty, 3), sales: dec(sales) })));
  });

  app.get('/restaurant/reports/menu-engineering', (c) => {
    sees(c);
    const rows = byItem(asked(c)).map((row) => {
      const item = tables.menuItems.find((one) => one.id === row.id);
      const cost = round2(item ? row.qty * kitchen.cost(item) : 0);
      return { ...row, cost, margin: round2(row.sales - cost) };
    });
    const middle = (of: (row: (typeof rows)[number]) => number) =>
      rows.map(of).sort((a, b) => a - b)[Math.floor(rows.length / 2)] ?? 0;
    const [usual, gain] = [middle(({ qty }) => qty), middle(({ margin, qty }) => margin / qty)];
    const items = rows.map(({ name, qty, sales, cost, margin }) => ({
      name,
      klass: margin / qty >= gain ? (qty >= usual ? 'star' : 'puzzle') : qty >= usual ? 'plowhorse' : 'dog',
      ...{ qty: dec(qty, 3), sales: dec(sales), cost: dec(cost), margin: dec(margin) },
      food_cost_pct: dec(sales > 0 ? (100 * cost) / sales : 0),
    }));
    return c.json({ items });
  });

  app.get('/restaurant/reports/tips', (c) => {
    sees(c);
    const tipOf = (order: Row) => sum(order.payments, ({ tip }: Row) => tip);
    const tipped = asked(c).filter((one) => tipOf(one) > 0);
    const rows = groups(tipped, ({ waiter_id }) => waiter_id).map(([, orders]) => ({
      ...{ waiter_name: orders[0].waiter_name, orders: orders.length, tips: dec(sum(orders, tipOf)) },
    }));
    return c.json({ total_tips: dec(sum(rows, ({ tips }) => tips)), rows });
  });
}

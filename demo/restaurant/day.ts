import type { Company } from '../company';
import { body, dec, done, need, type Row, refuse, round2, sum } from '../kit';
import { businessDay, type House, isCharged, isDone, isInKitchen } from './house';
import { sees } from './rights';

const VAT = 18;

/** What a business day has brought, and its end. */
export function businessDays({ app, tables }: Company, house: House) {
  const summary = (restaurant: Row) => {
    const business_date = businessDay(restaurant);
    const there = tables.restOrders.filter(
      (one) => one.restaurant_id === restaurant.id && one.business_date === business_date,
    );
    const open = there.filter((one) => !isDone(one));
    const lines: Row[] = open.flatMap((one) => one.lines);
    return {
      ...{ business_date, already_closed: house.isClosedDay(restaurant, business_date) },
      open_orders: open.length,
      unpaid_orders: open.filter(
        (one) => one.order_mode !== 'staff_meal' && house.totals(one).payment_status !== 'paid',
      ).length,
      kitchen_pending: lines.filter(isInKitchen).length,
      ...figures(there, house),
    };
  };
  app.get('/restaurant/dayclose/summary', (c) => c.json((sees(c), summary(house.asked(c)))));
  app.get('/restaurant/dayclose/history', (c) => {
    sees(c);
    const { id } = house.asked(c);
    return c.json(tables.restDays.filter((one) => one.restaurant_id === id));
  });
  app.post('/restaurant/dayclose', async (c) => {
    need(c, 'restaurant.dayclose');
    const { restaurant_id, force } = await body(c);
    const now = summary(house.restaurant(restaurant_id));
    if (now.already_closed) refuse(409, 'already_closed', 'Bu iş günü artıq bağlanıb.');
    if (now.open_orders + now.unpaid_orders > 0 && !force) refuse(409, 'open_exceptions', 'Açıq sifarişlər var.');
    tables.restDays.unshift({ id: crypto.randomUUID(), restaurant_id, ...now });
    return c.json(tables.restDays[0], 201);
  });

  const failed = () => tables.restOrders.filter((one) => one.posting_error !== undefined);
  app.get('/restaurant/sync/failed', (c) => {
    sees(c);
    return c.json(
      failed().map((one) => ({
        ...{ id: one.id, order_no: one.order_no, business_date: one.business_date, error: one.posting_error },
        total: dec(house.totals(one).total),
      })),
    );
  });
  app.post('/restaurant/sync/orders/:id/retry-finance', (c) => {
    need(c, 'restaurant.dayclose');
    const order = failed().find((one) => one.id === c.req.param('id')) ?? refuse(404, 'order_not_found');
    if (order.posting_stays) refuse(409, 'posting_failed', order.posting_error);
    delete order.posting_error;
    return done(c);
  });
}

/** What orders have sold. Meals of the staff are no sales. */
export function figures(orders: readonly Row[], house: House) {
  const sold = orders.filter((one) => ['paid', 'closed'].includes(one.status) && one.order_mode !== 'staff_meal');
  const totals = sold.map(house.totals);
  const gross = round2(sum(totals, ({ total }) => total));
  const tax = round2((gross * VAT) / (100 + VAT));
  const payments: Row[] = orders.flatMap((one) => one.payments);
  const paidBy = (type: string) =>
    sum(
      payments.filter((one) => one.type === type),
      ({ amount }) => amount,
    );
  const givenBack = sum(totals, ({ total, paid_total }) => Math.max(0, paid_total - total));
  return {
    orders_count: sold.length,
    guests: sum(sold, ({ guests }) => guests),
    ...{ gross_sales: dec(gross), net_sales: dec(gross - tax), tax_total: dec(tax) },
    ...{ cash_total: dec(paidBy('cash') - givenBack), card_total: dec(paidBy('card')) },
    service_charge: dec(sum(totals, ({ service_charge }) => service_charge)),
  };
}

export const portionsOf = (orders: readonly Row[]): Row[] => orders.flatMap((one) => one.lines.filter(isCharged));

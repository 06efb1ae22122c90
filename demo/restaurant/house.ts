import type { Company } from '../company';
import { type Ctx, dec, type Row, refuse, round2, sum } from '../kit';

// What all of a restaurant's endpoints go by: its business day, and what an order comes to.

const BAKU = 4 * 3_600_000;
/** The day to which an instant belongs: it ends at the restaurant's own hour, not at midnight. */
export function businessDay({ business_day_cutoff }: Row, at = Date.now()): string {
  const [hours, minutes] = String(business_day_cutoff).split(':').map(Number);
  return new Date(at + BAKU - (60 * hours + minutes) * 60_000).toISOString().slice(0, 10);
}

export const isDone = ({ status }: Row) => ['closed', 'cancelled', 'voided'].includes(status);
/** A dish that is cooked or waits to be served. */
export const isInKitchen = ({ status }: Row) => ['sent', 'preparing', 'ready'].includes(status);
/** What is neither cancelled nor given free. */
export const isCharged = (line: Row) => !line.comped && !['voided', 'cancelled'].includes(line.status);
export const lineTotal = ({ qty, unit_price }: Row) => round2(Number(qty) * Number(unit_price));

/** An order's sums: guests at a table pay for the service, others for the way. */
export function totalsOf(order: Row, restaurant: Row) {
  const charged = order.lines.filter(isCharged);
  const subtotal = sum(charged, lineTotal);
  const served = sum(
    charged.filter((line: Row) => line.has_service),
    lineTotal,
  );
  const share = order.order_mode === 'dine_in' ? Number(restaurant.service_charge_pct) / 100 : 0;
  const service_charge = round2(served * share + Number(order.delivery_fee ?? 0));
  const total = round2(subtotal + service_charge);
  const paid_total = round2(sum(order.payments, (one: Row) => one.amount));
  const payment_status = paid_total > 0 && paid_total >= total ? 'paid' : paid_total > 0 ? 'partial' : 'unpaid';
  return { subtotal, service_charge, total, paid_total, payment_status };
}

export type House = ReturnType<typeof makeHouse>;
export function makeHouse({ tables }: Company) {
  const restaurant = (id: unknown): Row =>
    tables.restaurants.find((one) => one.id === id) ?? refuse(404, 'restaurant_not_found', 'Restoran tapılmadı.');
  const ofOrder = ({ restaurant_id }: Row) => restaurant(restaurant_id);
  const order = (id: string | undefined): Row =>
    tables.restOrders.find((one) => one.id === id) ?? refuse(404, 'order_not_found', 'Sifariş tapılmadı.');
  const table = (id: unknown) => tables.restTables.find((one) => one.id === id);
  const totals = (one: Row) => totalsOf(one, ofOrder(one));
  const ordersAt = ({ id }: Row) => tables.restOrders.filter((one) => one.table_id === id && !isDone(one));
  return {
    restaurant,
    /** The one that the query asks for. */
    asked: (c: Ctx) => restaurant(c.req.query('restaurant_id')),
    order,
    totals,
    ordersAt,
    /** As the server sends it. */
    shown: (one: Row) => {
      const { payment_status, ...sums } = totals(one);
      const { menu: _, ...order } = one;
      return {
        ...order,
        ...Object.fromEntries(Object.entries(sums).map(([name, value]) => [name, dec(value)])),
        payment_status,
        table_code: table(one.table_id)?.code ?? null,
        lines: one.lines.map((line: Row) => ({ ...line, line_total: dec(lineTotal(line)) })),
      };
    },
    /** What goes on at a table: its orders say more than what was noted of it. */
    tableStatus: (one: Row) => {
      const open = ordersAt(one);
      if (open.some((order) => totals(order).paid_total > 0)) return 'bill';
      return open.length > 0 ? 'occupied' : one.state;
    },
    isClosedDay: ({ id }: Row, day: string) =>
      tables.restDays.some((one) => one.restaurant_id === id && one.business_date === day),
  };
}

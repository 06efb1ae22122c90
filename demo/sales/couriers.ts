import type { Company } from '../company';
import { deliveriesOf, OPEN } from '../delivery/deliveries';
import { dec, find, now, type Row, refuse } from '../kit';
import { ordersOf } from './orderBook';

export type ToCourier = ReturnType<typeof courierOrders>;

/** What a courier takes along for an order, and collects, in manats. */
function carriedFor(company: Company, { lines, payment_terms, fx_rate }: Row) {
  const { lineOf } = deliveriesOf(company);
  const inAzn = (amount: unknown) => dec(Number(amount) * Number(fx_rate ?? 1));
  return {
    payment_type: payment_terms === 'card' ? 'card' : 'cash',
    on_credit: !['cash', 'card'].includes(payment_terms),
    lines: lines.map(({ product_id, qty, unit_price, line_total }: Row) => ({
      ...lineOf(find(company.tables.products, product_id), Number(qty), Number(inAzn(unit_price))),
      line_total: inAzn(line_total),
    })),
  };
}
/** An order that was changed before its courier has left: he takes along what it says now. */
export function correctDelivery(company: Company, order: Row) {
  const { orders, reckon } = deliveriesOf(company);
  const delivery = orders.find((one) => one.id === order.delivery_id && ['new', 'picking'].includes(one.status));
  if (delivery) reckon(Object.assign(delivery, carriedFor(company, order)));
}

/** Gives orders to the delivery office, and hears what becomes of them. */
export function courierOrders(company: Company) {
  const { tables } = company;
  const book = ordersOf(company);
  const deliveries = deliveriesOf(company);

  /** The goods go and come with the courier, and with the delivery the order becomes a sale. */
  deliveries.follow((delivery, to) => {
    const order = tables.salesOrders.find((one) => one.delivery_id === delivery.id);
    if (!order || order.status === 'completed') return;
    if (to === 'on_the_way') {
      book.takeGoods(order);
      book.reach(order, 'handed_to_expeditor', { action: 'courier_depart', handed_at: now() });
    }
    if (to === 'returned') book.reach(order, 'ready', { action: 'courier_return', reason: delivery.return_reason });
    if (to === 'restocked') book.bringBack(order);
    if (to === 'delivered') {
      if (delivery.on_credit) book.owe(order);
      const type = delivery.on_credit ? 'credit' : (delivery.paid_with ?? 'card');
      book.writeSale(order, [{ type, amount: Number(delivery.total) }], null);
      book.reach(order, 'completed', { action: 'courier_auto' });
    }
  });

  return (order: Row, { courier_id = null, address, time_window = null }: Record<string, any>) => {
    book.mustStand(order, 'confirmed', 'preparing', 'ready');
    const last = book.deliveryOf(order);
    if (OPEN.includes(last?.status)) refuse(409, 'courier_delivery_active', 'Sifariş artıq çatdırılmadadır.');
    if (last?.status === 'returned' && !last.restocked) refuse(409, 'courier_return_not_restocked');
    const { id, name, phone, latitude: lat, longitude: lng } = find(tables.customers, order.customer_id);
    if (!address) refuse(422, 'address_required', 'Ünvan yazılmalıdır.');
    if (!phone) refuse(422, 'phone_required', 'Müştərinin telefonu lazımdır.');
    const delivery = deliveries.add({
      id: crypto.randomUUID(),
      sales_order_id: order.id,
      sales_order_doc_no: order.doc_no,
      source: 'other',
      customer_id: id,
      customer_name: name,
      customer_phone: phone,
      address,
      time_window,
      lat,
      lng,
      courier_id,
      delivery_fee: '0.00',
      ...carriedFor(company, order),
    });
    order.delivery_id = delivery.id;
    order.version += 1;
    return delivery;
  };
}

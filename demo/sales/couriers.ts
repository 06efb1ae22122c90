import type { Company } from '../company';
import { deliveriesOf, OPEN } from '../delivery/deliveries';
import { find, now, type Row, refuse } from '../kit';
import { ordersOf } from './orderBook';

export type ToCourier = ReturnType<typeof courierOrders>;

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
      book.writeSale(order, [{ type, amount: Number(order.total) }], null);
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
      payment_type: order.payment_terms === 'card' ? 'card' : 'cash',
      on_credit: !['cash', 'card'].includes(order.payment_terms),
      lines: order.lines.map((line: Row) =>
        deliveries.lineOf(find(tables.products, line.product_id), Number(line.qty), Number(line.unit_price)),
      ),
    });
    order.delivery_id = delivery.id;
    order.version += 1;
    return delivery;
  };
}

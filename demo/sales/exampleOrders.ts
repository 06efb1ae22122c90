import type { Company } from '../company';
import { deliveriesOf } from '../delivery/deliveries';
import { exampleFile } from '../exampleFile';
import { day, past, type Row, uuid } from '../kit';
import { fillLines, newOrder } from '../story/orders';
import type { ToCourier } from './couriers';
import { ordersOf } from './orderBook';

const WAY = [
  'draft',
  'submitted',
  'accepted',
  'awaiting_customer',
  'confirmed',
  'preparing',
  'ready',
  'handed_to_expeditor',
  'expeditor_received',
  'completed',
];
const STATUSES = [...WAY, 'cancelled', 'rejected'];
const TERMS = ['cash', 'credit', 'card', '15_days', 'cash', '30_days'];
const METHODS = ['pickup', 'expeditor', 'courier'];

/** Orders in every status from every source, and some that show what else an order can hold. */
export function exampleOrders(company: Company, send: ToCourier) {
  const { tables, people } = company;
  const { products, salesOrders, locations } = tables;
  const book = ordersOf(company);
  const deliveries = deliveriesOf(company);
  const customers = tables.customers.filter((one) => one.status === 'active' && one.phone && one.name).slice(12);
  const person = (key: string) => people.find((one) => one.key === key);
  const [agent, manager, keeper] = ['agent', 'manager', 'storekeeper'].map(person);
  let made = 0;
  const nth = (n: number) => products[Math.max(0, n) % products.length]; // a test's company has few goods

  type Wanted = { status: string; source?: string; ago?: number; lines?: object[] } & Record<string, unknown>;
  function add({ status, source = 'office', ago = 0, lines, ...more }: Wanted): Row {
    const i = made++;
    const hour = (n: number) => past(-ago, `${String(9 + Math.floor(n / 2)).padStart(2, '0')}:${n % 2 ? '40' : '10'}`);
    // What has ended otherwise was never confirmed; only the portal knows an accepted order.
    const skipped = [
      ...(source === 'portal' ? [] : source === 'office' ? ['submitted', 'accepted'] : ['accepted']),
      ...(source === 'expeditor' || more.delivery_method === 'expeditor'
        ? []
        : ['handed_to_expeditor', 'expeditor_received']),
    ];
    const passed = WAY.slice(1, WAY.indexOf(status) + 1).filter((one) => one === status || !skipped.includes(one));
    const times = (passed.length > 0 || status === 'draft' ? passed : ['submitted', status]).filter(
      (one) => one === status || one !== 'awaiting_customer',
    );
    const step_times = Object.fromEntries(times.map((one, n) => [one, hour(n + 1)]));
    const by = source === 'expeditor' ? agent : source === 'office' ? manager : null;
    const handed = status === 'handed_to_expeditor' || status === 'expeditor_received';
    const decided = WAY.indexOf(status) >= 4 || status === 'rejected';
    const order = newOrder(customers[i % customers.length], {
      id: uuid(`example order ${i}`),
      doc_no: `SF-${2400 - i}`,
      status,
      source,
      payment_terms: TERMS[i % 6],
      entry_date: day(-ago),
      created_at: hour(0),
      step_times,
      created_by: by?.id ?? null,
      ...(source === 'portal' && { created_by_name: customers[i % customers.length].contact_person }),
      ...(source === 'portal' && status !== 'submitted' && { seen_at: hour(1) }),
      ...(source === 'expeditor' && { created_latitude: '40.409264', created_longitude: '49.867092' }),
      approval_required: source !== 'office' || ['submitted', 'accepted', 'awaiting_customer'].includes(status),
      ...(decided && { decided_at: step_times.confirmed ?? step_times.rejected, decided_by_name: manager?.name }),
      ...(handed && { handover_expeditor_id: agent?.id, expeditor_name: agent?.name, handed_by_name: keeper?.name }),
      handed_at: step_times.handed_to_expeditor ?? null,
      received_at: step_times.expeditor_received ?? null,
      goods_out: handed || status === 'completed',
      order_channel: source === 'office' ? 'phone' : null,
      ...(status === 'rejected' && { reject_reason: 'Bu qiymətə artıq satılmır' }),
      ...fillLines(
        products,
        (lines ?? [0, 1].map((n) => ({ qty: 2 + ((i + n) % 4), product_id: nth((i * 7 + n * 3) % 50).id }))).map(
          (line, n) => ({ id: uuid(`example order line ${i}.${n}`), ...line }),
        ),
      ),
      ...more,
    });
    salesOrders.push(order);
    if (status === 'completed') {
      const type = ['cash', 'card'].includes(order.payment_terms) ? order.payment_terms : 'credit';
      if (type === 'credit') book.owe(order);
      book.writeSale(order, [{ type, amount: Number(order.total) }], manager ?? null, step_times.completed);
    }
    return order;
  }
  const cheap = products.findIndex((one) => one.sale_price < 1 && one.unit === 'pcs');
  const line = (n: number, qty: number, more: object = {}) => ({ product_id: nth(n).id, qty, ...more });

  // ---------------------------------------------------------------- what an order can hold

  add({
    status: 'confirmed',
    delivery_method: 'pickup',
    payment_terms: 'cash',
    currency_code: 'USD',
    fx_rate: '1.7',
    lines: [line(0, 3, { unit_price: 12.5 })],
  });
  add({
    status: 'ready',
    delivery_method: 'pickup',
    payment_terms: 'cash',
    gift_approval: 'pending',
    lines: [line(20, 10), line(cheap, 2, { is_gift: true })],
  });
  add({
    status: 'confirmed',
    delivery_method: 'pickup',
    gift_approval: 'approved',
    gift_approved_by_name: manager?.name,
    lines: [line(21, 12), line(cheap, 1, { is_gift: true, gift_reason_name: 'Sadiq müştəri' })],
  });
  const lot = (lot_no: string, days: number, qty: number) => ({ lot_no, expiry_date: day(days), qty: String(qty) });
  add({
    status: 'preparing',
    delivery_method: 'pickup',
    payment_terms: 'card',
    notes: 'Qutuları ayrı yığın.',
    contact_person: 'Aytən Səmədova',
    customer_po_no: 'PO-7781',
    due_date: day(10),
    salesperson_name: manager?.name,
    lines: [
      line(1, 8, { lots: [lot('L-0417', 25, 5), lot('L-0422', 60, 3)], description: 'Ən təzə partiyadan' }),
      line(2, 4, { lots: [lot('L-0390', 12, 4)], discount_amount: '1.20' }),
      line(10, 2, { alt_unit: true, unit: 'box', base_qty: '24', base_unit: 'pcs', unit_price: 14.4 }),
    ],
  });
  add({
    status: 'confirmed',
    delivery_method: 'pickup',
    payment_terms: 'cash',
    lines: [line(3, 2), line(4, (tables.stock.find((row) => row.product_id === nth(4).id)?.qty_on_hand ?? 0) + 40)],
  });
  add({
    status: 'confirmed',
    source: 'expeditor',
    created_by: uuid('person who left'),
    created_by_name: 'Tofiq Əhmədov',
    handover_reset_reason: 'Agentin maşını xarab olub',
  });
  add({
    status: 'completed',
    delivery_method: 'pickup',
    payment_terms: 'card',
    ago: 2,
    order_channel: 'instagram',
    channel_id: uuid('sales channel 0'),
    channel_name: 'Onlayn bazar',
    commission_pct: '12',
    credit_note_no: 'KN-1004',
  });
  add({
    status: 'submitted',
    source: 'portal',
    delivery_method: 'courier',
    notes: 'Zəhmət olmasa, səhər gətirin',
    lines: [line(7, 5), line(8, 400), line(11, 3)],
  });

  // ---------------------------------------------------------------- given to a courier

  const { couriers } = deliveries;
  const address = 'Nizami küçəsi 84, mənzil 12';
  const ENDS: [end: string, more?: object][] = [
    ['new'],
    ['picking'],
    ['on_the_way'],
    ['returned'],
    ['restocked'],
    ['cancelled', { reason: 'Müştəri özü götürəcək' }],
    ['delivered', { payment: 'cash', received_by_name: 'Aynur' }],
  ];
  for (const [end, how] of ENDS) {
    const order = add({ status: 'ready', delivery_method: 'courier', payment_terms: 'cash' });
    const courier_id = end === 'new' ? null : couriers[4].id;
    const delivery = send(order, { courier_id, address, time_window: '14:00-16:00' });
    const step = (to: string, more: object = {}) =>
      deliveries.move(delivery, to, { id: '', force_short: true, ...more });
    if (end === 'picking' || end === 'cancelled') step(end, how);
    if (['on_the_way', 'returned', 'restocked', 'delivered'].includes(end)) step('on_the_way');
    if (end === 'returned' || end === 'restocked') step('returned', { reason: 'Ünvanda heç kim yox idi' });
    if (end === 'restocked') deliveries.restock(delivery);
    if (end === 'delivered') step('delivered', how);
  }

  // ---------------------------------------------------------------- every status from every source

  for (const [n, source] of ['office', 'portal', 'expeditor'].entries()) {
    for (const [i, status] of STATUSES.entries()) {
      const given = ['handed_to_expeditor', 'expeditor_received'].includes(status);
      const delivery_method = source === 'expeditor' || given ? 'expeditor' : METHODS[(i + n) % 3];
      const change_note = status === 'awaiting_customer' ? 'Qatıq azdır, bu qədər göndərə bilərik' : null;
      const van = source === 'expeditor' && status === 'completed';
      const expeditor_type = van ? 'van_sale' : 'pre_order';
      const payment_terms = status === 'completed' ? '15_days' : TERMS[(i + n) % 6];
      add({
        status,
        source,
        payment_terms,
        delivery_method,
        expeditor_type,
        change_note,
        ago: 1 + ((i + n) % 9),
        location_id: locations[0].id,
        attachments: ['draft', 'confirmed', 'completed'].includes(status)
          ? [exampleFile(`file of ${source} ${status}`, 'Müştərinin möhürlü sifariş vərəqi')]
          : [],
      });
    }
  }
}

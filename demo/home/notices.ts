/*
 * Keeps the notifications of each person and lets other code add to them. There is one store per
 * company, and inside it one array per person, built on first use from example rows and cut down
 * to what that person's rights let them see. Later calls return the same array, and new notices go
 * to its front. The company's tables must be filled before the first list is asked for, because
 * the examples read their rows directly.
 */
import type { Company } from '../company';
import { may, now, type Row, uuid } from '../kit';
import { watchOf } from '../manager/reorderWatch';
import type { Person } from '../people';

/**
 * The order of the places matters: tell takes them as its trailing arguments, so callers pass them
 * one by one.
 */
type Notice = [kind: string, title: string, text: string, data?: object];

/**
 * Keyed weakly by the company object, so a store does not keep its company in memory and two
 * companies do not share one.
 */
const known = new WeakMap<Company, ReturnType<typeof makeNotices>>();
/** What each person of a company has been told, the newest first. */
export function noticesOf(company: Company) {
  const made = known.get(company) ?? makeNotices(company);
  known.set(company, made);
  return made;
}

/** One notification of each kind and one that opens nothing, then those of the days before. */
function firstNotices(company: Company): Notice[] {
  // The first customer and lead, two sales orders and three payments are read without a check, so
  // they must exist. Only paymentChanges may be empty.
  const { customers, salesOrders, payments, paymentChanges, crmLeads } = company.tables;
  const watch = watchOf(company);
  const late = watch.list().filter((row) => row.status === 'late').length;
  // Customers follow the examples, so the first, second and fifth places are still filled when the
  // watch has fewer than five examples.
  const [unseen, seen, , , eventful] = [...watch.examples, ...customers];
  const of = (customer: Row) => ({ customer_id: customer.id });
  const task_id = watch.read(unseen).open_task?.id;
  const order_id = salesOrders[0].id;
  const request = payments.find((row) => row.kind === 'request') ?? payments[0];
  const list: Notice[] = [
    ['reorder_summary', 'Gecikən müştərilər', `${late} müştərinin sifarişi gecikir.`],
    ['reorder_late', 'Sifariş gecikir', eventful.name, of(eventful)],
    ['reorder_task', 'Yeni tapşırıq', 'Müştəriyə zəng edin.', { ...of(unseen), task_id }],
    ['reorder_order_arrived', 'Sifariş gəldi', customers[0].name, { ...of(customers[0]), order_id }],
    ['sales_order', 'Anbar sifarişi təhvil verdi', 'SF-2256', { status: 'handed_to_expeditor' }],
    ['field_payment', 'Ödəniş təsdiq gözləyir', request.customer_name, { id: request.id }],
    ['tax_deadline', 'Vergi müddəti', 'ƏDV bəyannaməsinə 3 gün qalıb.'],
    ['reorder_task_opened', 'Tapşırıq açıldı', seen.name, of(seen)],
    ['route_order_added', 'Marşruta sifariş əlavə olundu', 'ÇT-1047'],
    ['route_order_removed', 'Marşrutdan sifariş çıxarıldı', 'ÇT-1039'],
    ['route_changed', 'Marşrut dəyişdi', 'Bu günkü sıraya baxın.'],
    ['courier_departed', 'Kuryer yola çıxdı', 'Kamran Şirinov'],
    ['courier_location_lost', 'Kuryerin mövqeyi itdi', 'Kamran Şirinov'],
    ['delivery_delivered', 'Sifariş çatdırıldı', 'ÇT-1042'],
    ['delivery_returned', 'Sifariş geri qayıtdı', 'ÇT-1040'],
    ['courier_day_finished', 'Kuryer günü bitirdi', 'Kamran Şirinov'],
    ['sales_order', 'Sifariş təsdiqləndi', salesOrders[1].doc_no, { order_id: salesOrders[1].id }],
    ['customer_payment', 'Ödəniş qəbul edildi', payments[1].customer_name, { id: payments[1].id }],
    ['payment_change', 'Ödəniş düzəldildi', payments[2].customer_name, { id: paymentChanges[0]?.id }],
    ['crm_digest', 'Günün xülasəsi', '4 yeni lid, 2 gecikən zəng.'],
    ['crm_new_lead', 'Yeni lid', crmLeads[0].name, { lead_id: crmLeads[0].id }],
    ['server_update', 'Server yeniləndi', 'Gecə saat 03:00-da.'],
  ];
  // Fills the list up to 60: 22 stand above, so 38 follow. Three kinds take turns: i = 0 is a late
  // order, i = 1 a confirmed one, i = 2 the delivery ÇT-1036.
  const earlier = Array.from({ length: 60 - list.length }, (_, i): Notice => {
    const customer = watch.examples[i % 7] ?? customers[i];
    const order = salesOrders[2 + i] ?? salesOrders[0];
    if (i % 3 === 0) return ['reorder_late', 'Sifariş gecikir', customer.name, of(customer)];
    if (i % 3 === 1) return ['sales_order', 'Sifariş təsdiqləndi', order.doc_no, { order_id: order.id }];
    return ['delivery_delivered', 'Sifariş çatdırıldı', `ÇT-${1038 - i}`];
  });
  return [...list, ...earlier];
}

function makeNotices(company: Company) {
  const told = new Map<string, Row[]>();
  const written = (id: string, [kind, title, text, data]: Notice): Row => ({
    id,
    kind,
    category: kind.startsWith('reorder') ? 'order_control' : 'other',
    title,
    body: text,
    created_at: now(),
    read_at: null,
    data: { type: kind, notification_id: id, ...data },
  });
  // Rights are looked at only when the list is first built; a later change of rights leaves it as
  // it is.
  function of(me: Person): Row[] {
    const there = told.get(me.id);
    if (there) return there;
    const controlsOrders = may(me, 'customers.reorder.view', 'customers.reorder.own');
    const seesPayments = may(me, 'payment.approve', 'ar.read', 'ar.write');
    // Ages and unread marks go by the place before filtering: i = 0 is 18 minutes old, i = 1 three
    // hours. Of the seven unread, four are reorder notices and one is a payment, so someone with
    // neither right starts with two unread.
    const rows = firstNotices(company)
      .map(
        (notice, i): Row => ({
          ...written(uuid(`notice ${i}`), notice),
          created_at: new Date(Date.now() - (0.3 + i * 2.7) * 3_600_000).toISOString(),
          read_at: i < 7 ? null : now(),
        }),
      )
      .filter((notice) => controlsOrders || notice.category !== 'order_control')
      .filter((notice) => seesPayments || !notice.kind.includes('payment'));
    told.set(me.id, rows);
    return rows;
  }
  // Calling of first builds the person's opening list if need be, so the new notice lands on top
  // of it.
  const tell = (person: Person, ...notice: Notice) => void of(person).unshift(written(crypto.randomUUID(), notice));
  return { of, tell };
}

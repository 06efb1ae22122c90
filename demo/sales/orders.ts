/*
 * Registers the HTTP routes through which staff list, inspect, decide and hand over sales orders,
 * working directly on the rows of tables.salesOrders. A request is checked for permissions,
 * narrowed to the orders that the person may see, and then either read through the order book or
 * changed by an act. Status changes made here go through book.reach once the act has tested the
 * current status, and stock is consulted before approval and handover. A refusal ends the request,
 * so checks have to come before writes. The answer to an act is the changed order, shown afresh.
 */
import type { Company } from '../company';
import { deliveriesOf, OPEN } from '../delivery/deliveries';
import { body, type Ctx, choose, dec, done, find, may, need, now, page, type Row, refuse, round2, sum } from '../kit';
import { pdf } from '../pdf';
import type { Person } from '../people';
import { courierOrders } from './couriers';
import { exampleOrders } from './exampleOrders';
import { ordersOf } from './orderBook';

const READ = ['sales_orders.read', 'sales_orders.write'];
const WRITE = 'sales_orders.write';
const APPROVE = 'sales_orders.approve';
/**
 * Statuses in which the goods are with the expeditor. Cancelling and changing the delivery method
 * are barred here, and handover-reset is possible only here.
 */
const GIVEN = ['handed_to_expeditor', 'expeditor_received'];
/**
 * Upper limit in bytes for one attachment, compared with file.size. A file of exactly 5,000,000
 * bytes still passes.
 */
const BIGGEST = 5_000_000;

/** What the office does with sales orders, wherever they come from. */
export function salesOffice(company: Company) {
  const { app, tables, books, people } = company;
  const { customers, salesOrders, settings } = tables;
  const book = ordersOf(company);
  const { reach, mustStand } = book;
  // A person with the role expeditor reaches only orders of customers assigned to them; other
  // roles are not narrowed. The link is looked up on the customer at each request, so reassigning
  // a customer moves its older orders too.
  const mine = (me: Person, order: Row) =>
    me.role !== 'expeditor' || find(customers, order.customer_id).expeditor_id === me.id;
  // Orders out of the person's reach are removed before the id is looked up, so they get the same
  // answer as an id that does not exist. The routes for a single order depend on this for their
  // access rule.
  const asked = (c: Ctx) =>
    find(
      salesOrders.filter((order) => mine(need(c, ...READ), order)),
      c.req.param('id'),
    );

  // ---------------------------------------------------------------- lists

  /** What the query finds, from whatever source. */
  function found(c: Ctx) {
    const me = need(c, ...READ);
    const { status_filter, delivery_method: by, expeditor_id, deliverer_id } = c.req.query();
    // The delivery_method parameter has two meanings. With van_sale or pre_order it picks
    // expeditor orders by expeditor_type; with another value it compares the order's own
    // delivery_method and leaves expeditor orders out.
    const how = (order: Row) =>
      ['van_sale', 'pre_order'].includes(by)
        ? order.source === 'expeditor' && order.expeditor_type === by
        : order.delivery_method === by && order.source !== 'expeditor';
    // The deliverer filter matches either the expeditor who took the goods or the courier of the
    // order's delivery, so one parameter serves both kinds of carrier. An empty or absent
    // parameter does not narrow the result.
    return choose(c, salesOrders, {
      search: ['doc_no', 'customer_name', 'customer_po_no'],
      filters: ['customer_id'],
      date: 'entry_date',
    }).filter(
      (order) =>
        mine(me, order) &&
        (!status_filter || order.status === status_filter) &&
        (!by || how(order)) &&
        (!expeditor_id || order.created_by === expeditor_id) &&
        (!deliverer_id || [order.handover_expeditor_id, book.deliveryOf(order)?.courier_id].includes(deliverer_id)),
    );
  }
  app.get('/sales-orders', (c) => {
    const { source } = c.req.query();
    // The source is filtered here and not in found, because the counts route needs rows of every
    // source to split them itself.
    const rows = found(c).filter((order) => !source || order.source === source);
    rows.sort((a, b) => b.created_at.localeCompare(a.created_at));
    return page(c, rows, {}, book.showRow);
  });
  app.get('/sales-orders/counts', (c) => {
    // The other filters of the list apply to these figures too, but source does not. portal_new is
    // the part of portal that still has the status submitted.
    const rows = found(c);
    const portal = rows.filter((order) => order.source === 'portal');
    return c.json({
      all: rows.length,
      portal: portal.length,
      portal_new: portal.filter((order) => order.status === 'submitted').length,
      expeditor: rows.filter((order) => order.source === 'expeditor').length,
    });
  });
  app.get('/sales-orders/handover-expeditors', (c) => {
    need(c, ...READ);
    // An unknown or absent customer_id leaves customer undefined, and then no agent is marked as
    // assigned.
    const customer = customers.find((one) => one.id === c.req.query('customer_id'));
    const agents = people.filter((person) => person.role === 'expeditor');
    return c.json(agents.map(({ id, name }) => ({ id, name, assigned: customer?.expeditor_id === id })));
  });
  app.get('/sales-orders/handover-couriers', (c) => {
    need(c, ...READ);
    const { couriers } = deliveriesOf(company);
    return c.json(couriers.filter((one) => one.active).map(({ id, name }) => ({ id, name })));
  });

  // ---------------------------------------------------------------- one order

  /** The orders that a manager decides, with what helps to. */
  app.get('/sales-orders/approval-queue', (c) => {
    need(c, APPROVE, ...READ);
    const nameOf = (id: string) => tables.locations.find((place) => place.id === id)?.name ?? null;
    const waiting = salesOrders.filter((order) => order.status === 'submitted');
    return c.json(
      waiting.map((order) => {
        // shortages is a const declared further down. That works because this handler runs on a
        // request, after salesOffice has finished setting up.
        const missing = shortages(order);
        // unit_price is what the order holds and current_price what the product costs now, so a
        // price change shows. The short figure belongs to the product, so two lines of one product
        // repeat the same number; do not add them up.
        const lines = order.lines.map(({ id: line_id, product_id, product_name, qty, unit_price }: Row) => ({
          line_id,
          product_id,
          product_name,
          qty,
          unit_price,
          current_price: dec(tables.products.find((one) => one.id === product_id)?.sale_price ?? 0),
          available: String(books.stock.qty(product_id, order.location_id)),
          short: missing.find((one) => one.product_id === product_id)?.short ?? '0',
        }));
        const { id, doc_no, customer_name, entry_date, created_at, notes } = order;
        return {
          id,
          doc_no,
          customer_name,
          entry_date,
          created_at,
          notes,
          lines,
          stock_ok: missing.length === 0,
          location_name: nameOf(order.location_id),
          delivery_address: customers.find((one) => one.id === order.customer_id)?.address ?? null,
        };
      }),
    );
  });
  // Fixed paths such as counts and approval-queue must be registered before this route, because
  // :id would match them as well.
  app.get('/sales-orders/:id', (c) => c.json(book.show(asked(c), need(c))));
  app.get('/sales-orders/:id/status-log', (c) => c.json(book.logOf(asked(c))));
  // The comma expression runs the permission check first and drops its result; only the pay desks
  // are sent.
  app.get('/sales-orders/:id/pay-desks', (c) => c.json((need(c, WRITE, 'pos.use'), book.payDesks(asked(c)))));
  /** What the order's warehouse lacks for it. */
  const shortages = (order: Row): Row[] =>
    book.goods(order).flatMap(({ product_id, qty }: { product_id: string; qty: number }) => {
      // With 3 on hand and 5 ordered the entry says short '2'; with 5 or more on hand the product
      // yields no entry. The name comes from the first line with that product, so book.goods may
      // name only products that the order's lines contain.
      const on_hand = books.stock.qty(product_id, order.location_id);
      const product = order.lines.find((line: Row) => line.product_id === product_id).product_name;
      if (on_hand >= qty) return [];
      return [
        { product_id, product, on_hand: String(on_hand), qty: String(qty), short: String(round2(qty - on_hand)) },
      ];
    });
  app.get('/costing/sales-orders/:id/stock-check', (c) => {
    const order = asked(c);
    // Once goods_out is set the stock is not compared, since goods that have left would otherwise
    // be counted as lacking.
    const missing = order.goods_out ? [] : shortages(order);
    return c.json({ allow_negative: settings[0].allow_negative_stock, shortages: missing });
  });
  app.get('/sales-orders/:id/pdf', (c) => {
    const order = asked(c);
    const title = c.req.query('qaime') ? 'QAIME' : 'SATIS SIFARISI';
    const lines = order.lines.map((line: Row) => `${line.qty} x ${line.unit_price}  ${line.product_name}`);
    return pdf(c, [
      `${title} ${order.doc_no}`,
      order.customer_name,
      ...lines,
      `CƏMİ ${order.total} ${order.currency_code}`,
    ]);
  });

  // ---------------------------------------------------------------- what is done with it

  type Act = (order: Row, me: Person, sent: Record<string, any>) => unknown;
  // Builds the route for one act, in a fixed sequence: permission, order, body, act, answer. The
  // delivery act is reached by PUT, the others by POST.
  const action = (name: string, perms: string[], act: Act) =>
    app.on(name === 'delivery' ? 'PUT' : 'POST', `/sales-orders/:id/${name}`, async (c) => {
      const me = need(c, ...perms);
      const order = asked(c);
      // The act changes the order in place and its return value is dropped without being awaited,
      // so the change must be complete when it returns. The answer below is read from the same
      // row.
      act(order, me, await body(c));
      return c.json(book.show(order, me));
    });
  // A reason of blanks only is trimmed to an empty string and refused like an absent one.
  const reasonOf = ({ reason }: Record<string, any>) =>
    String(reason ?? '').trim() || refuse(422, 'reason_required', 'Səbəb yazılmalıdır.');
  const decided = (me: Person) => ({ by: me, decided_at: now(), decided_by_name: me.name });

  action('confirm', [WRITE, APPROVE], (order, by) => {
    mustStand(order, 'draft');
    // A missing approval_required counts as required; only an explicit false lifts it. The order
    // then goes straight to confirmed, as it does when the person may approve.
    const waits = order.approval_required !== false && !may(by, APPROVE);
    reach(order, waits ? 'submitted' : 'confirmed', { action: waits ? 'submit' : 'confirm', by });
  });
  action('accept', [APPROVE], (order, me) => {
    mustStand(order, 'submitted');
    reach(order, 'accepted', decided(me));
  });
  /** The order with lower quantities; what falls to 0 leaves it. */
  function lowered(order: Row, sent: Row[]): Row {
    // Lines that are not mentioned keep their quantity, and sent ids that match no line are
    // ignored. Take 10 at 2.50 and 4 at 3.00, with 6 and 0 sent: the second line goes, the first
    // totals 15.00, and so does the order.
    const wanted = order.lines.map((line: Row) => Number(sent.find((one) => one.line_id === line.id)?.qty ?? line.qty));
    const had = order.lines.map((line: Row) => Number(line.qty));
    if (wanted.some((qty: number, i: number) => qty > had[i])) refuse(422, 'qty_increase', 'Miqdar artırıla bilməz.');
    if (!wanted.some((qty: number) => qty > 0)) refuse(422, 'empty_order', 'Sifariş boş qalır.');
    const lines = order.lines.flatMap((line: Row, i: number) => {
      const line_total = dec(Number(line.unit_price) * wanted[i]);
      return wanted[i] > 0 ? [{ ...line, qty: String(wanted[i]), line_total }] : [];
    });
    // A copy is returned and the order stays untouched, so callers can still refuse before they
    // store the result.
    return { ...order, lines, total: dec(sum(lines, (line: Row) => line.line_total)) };
  }
  action('approve', [APPROVE], (order, me, sent) => {
    if (order.status === 'confirmed') refuse(409, 'already_approved', 'Sifariş artıq təsdiqlənib.');
    mustStand(order, 'submitted', 'accepted');
    const agreed = sent.lines ? lowered(order, sent.lines) : order;
    // Stock is compared with the lowered quantities, so a manager can approve part of an order
    // that is short as a whole. When negative stock is allowed the comparison is skipped.
    const missing = settings[0].allow_negative_stock ? [] : shortages(agreed);
    if (missing.length > 0) {
      refuse(409, 'insufficient_stock', 'Anbarda mal çatmır.', {
        shortages: missing.map(({ product_id, on_hand }) => ({ product_id, available: on_hand })),
        items: missing.map(({ product, on_hand, qty }) => ({ name: product, have: on_hand, need: qty })),
      });
    }
    // Stored only after the stock check, so a refused approval leaves lines and total as they
    // were. Without sent lines this assigns the order's own values.
    Object.assign(order, { lines: agreed.lines, total: agreed.total });
    reach(order, 'confirmed', { action: 'approve', ...decided(me) });
  });
  action('reject', [APPROVE], (order, me, sent) => {
    mustStand(order, 'submitted', 'accepted', 'awaiting_customer');
    const reason = reasonOf(sent);
    reach(order, 'rejected', { action: 'reject', reason, reject_reason: reason, ...decided(me) });
  });
  action('cancel', [WRITE, APPROVE], (order, by) => {
    if (order.status === 'completed') refuse(409, 'cannot_cancel_completed', 'Tamamlanmış sifariş ləğv olunmur.');
    if (GIVEN.includes(order.status)) refuse(409, 'handed_over', 'Mal artıq ekspeditora verilib.');
    // An order without a delivery gives undefined here, which is not an open status, so it may be
    // cancelled.
    if (OPEN.includes(book.deliveryOf(order)?.status)) refuse(409, 'courier_delivery_active');
    if (['cancelled', 'rejected'].includes(order.status)) mustStand(order);
    reach(order, 'cancelled', { action: 'cancel', by });
  });
  action('advance', [WRITE, 'delivery.dispatch'], (order, by, { to }) => {
    // Any value of to other than 'ready', or none, means the step from confirmed to preparing.
    // Ready can be reached only from preparing.
    mustStand(order, to === 'ready' ? 'preparing' : 'confirmed');
    reach(order, to === 'ready' ? 'ready' : 'preparing', { by });
  });
  action('propose-change', [APPROVE], (order, by, { lines = [], note }) => {
    mustStand(order, 'submitted', 'accepted');
    const agreed = lowered(order, lines);
    const pieces = ({ lines: all }: Row) => sum<Row>(all, (line) => line.qty);
    // Quantities can only fall in lowered, so equal sums mean that no line changed. An empty or
    // absent list of lines ends here as well.
    if (pieces(agreed) === pieces(order)) refuse(422, 'no_change', 'Heç nə dəyişməyib.');
    Object.assign(order, { lines: agreed.lines, total: agreed.total });
    reach(order, 'awaiting_customer', {
      action: 'propose_change',
      reason: note || null,
      change_note: note || null,
      by,
    });
  });
  action('handover', [APPROVE], (order, by, { expeditor_id }) => {
    mustStand(order, 'confirmed', 'preparing', 'ready');
    const agent = people.find((person) => person.id === expeditor_id && person.role === 'expeditor');
    if (!agent) return refuse(404, 'not_found', 'Ekspeditor tapılmadı.');
    // The stock check must come before takeGoods, and both before the status changes, so that an
    // order is not marked as handed over while its goods are lacking.
    books.stock.mustHave(order.location_id, book.goods(order));
    book.takeGoods(order);
    const handed = {
      handover_expeditor_id: agent.id,
      expeditor_name: agent.name,
      handed_by_name: by.name,
      handed_at: now(),
    };
    // received_at is reset to null, so a receipt from an earlier handover does not count for this
    // one.
    return reach(order, 'handed_to_expeditor', { action: 'handover', by, received_at: null, ...handed });
  });
  action('handover-reset', ['sales_orders.handover.reset'], (order, by, sent) => {
    mustStand(order, ...GIVEN);
    // The reason is demanded before bringBack, so a request without one is refused before any
    // goods move.
    const reason = reasonOf(sent);
    book.bringBack(order);
    const nobody = { handover_expeditor_id: null, expeditor_name: null, handed_at: null, received_at: null };
    reach(order, 'confirmed', { action: 'reset', by, reason, handover_reset_reason: reason, ...nobody });
  });
  action('delivery', [WRITE, 'delivery.dispatch'], (order, _, { delivery_method }) => {
    if (GIVEN.includes(order.status) || ['completed', 'cancelled', 'rejected'].includes(order.status)) mustStand(order);
    if (OPEN.includes(book.deliveryOf(order)?.status)) refuse(409, 'courier_delivery_active');
    // The status stays the same, so this bypasses reach and raises the version itself.
    Object.assign(order, { delivery_method, version: order.version + 1 });
  });
  action('gift-approve', ['sales.gift.approve'], (order, me) => {
    // Only pending passes; an order with no gift_approval at all gets the same refusal as one
    // already approved.
    if (order.gift_approval !== 'pending') refuse(409, 'already_approved', 'Hədiyyələr artıq təsdiqlənib.');
    Object.assign(order, { gift_approval: 'approved', gift_approved_by_name: me.name });
  });
  action('complete', [WRITE, 'pos.use'], (order, me, sent) => book.complete(order, sent, me));
  app.post('/sales-orders/:id/seen', (c) => {
    const order = asked(c);
    // Only the first viewing is recorded; later calls keep the earlier time.
    order.seen_at ??= now();
    return done(c);
  });

  const send = courierOrders(company);
  action('courier', [APPROVE], (order, _, sent) => send(order, sent));

  // ---------------------------------------------------------------- files

  app.post('/sales-orders/:id/attachments', async (c) => {
    need(c, WRITE);
    const order = asked(c);
    const { file } = await c.req.parseBody();
    // The form field may be absent or plain text, so its type is tested before its size is read.
    if (!(file instanceof File) || file.size === 0) return refuse(422, 'empty_file', 'Fayl boşdur.');
    if (file.size > BIGGEST) refuse(413, 'attachment_too_large', 'Fayl çox böyükdür.');
    const data = Buffer.from(await file.arrayBuffer());
    const row = { filename: file.name, mime_type: file.type, size_bytes: file.size, uploaded_at: now() };
    // The record without the bytes is what the client receives; the bytes are added only to the
    // copy kept on the order.
    const kept = { id: crypto.randomUUID(), ...row };
    order.attachments = [...(order.attachments ?? []), { ...kept, data }];
    return c.json(kept, 201);
  });
  // The search covers this order's attachments only, so a file id from another order is not found.
  const fileOf = (c: Ctx, order: Row) => find<Row>(order.attachments ?? [], c.req.param('file'));
  app.get('/sales-orders/:id/attachments/:file', (c) => {
    const { data, mime_type } = fileOf(c, asked(c));
    return c.body(data, 200, { 'Content-Type': mime_type });
  });
  app.delete('/sales-orders/:id/attachments/:file', (c) => {
    need(c, WRITE);
    const order = asked(c);
    const file = fileOf(c, order);
    order.attachments = order.attachments.filter((one: Row) => one !== file);
    return done(c);
  });
  // Runs last because the examples are given the same send function as the courier act.
  exampleOrders(company, send);
}

/*
 * Registers the HTTP routes that surround the work orders: requests, quotations, task templates,
 * settings, and the dashboard and report figures. Handlers check rights with `need` before they
 * touch data, then read or change the shared rows of `tables` in place. Once a draft or sent
 * quotation is approved, converting it calls `book.add`, and the new order's id is written back to
 * the quotation and its request. The figures are computed from the orders on every call and rely
 * on the amounts that `book.reckon` has stored there.
 */
import type { Company } from '../company';
import { body, type Ctx, choose, day, dayOf, dec, done, groups, need, now, type Row, refuse, sum } from '../kit';
import { numberAfter } from '../manufacturing/goods';
import { isOpen, type OrderBook } from './orderBook';

const SEES = ['service.view', 'service_request.manage', 'service_quotation.manage'];

/** Requests, quotations, checklists, settings and reports. */
export function serviceOffice({ app, tables }: Company, book: OrderBook) {
  // These are the live arrays, shared with the work order routes. Change them in place (unshift,
  // push, splice); a new array put into `tables` later would not be seen here.
  const { serviceOrders: orders, serviceRequests: requests, serviceQuotes: quotes, serviceTemplates } = tables;
  // The one settings row is taken when the routes are registered, so `tables.serviceSettings` must
  // be filled before.
  const [settings] = tables.serviceSettings;

  // The comma expression runs `need` first and then yields the rows, so a refusal comes before any
  // data is sent.
  app.get('/service/requests', (c) => c.json((need(c, ...SEES), requests)));
  app.post('/service/requests', async (c) => {
    need(c, 'service_request.manage');
    const sent = await body(c);
    // The customer name is looked up last, so it replaces any name in the body and is null for an
    // unknown id. `work_order_id` stays null until an order is made from the request.
    const row = {
      id: crypto.randomUUID(),
      ...{ req_no: numberAfter(requests, 'req_no', 'XS'), status: 'new', created_at: now(), work_order_id: null },
      ...{ ...sent, customer_name: book.nameOf('customers', sent.customer_id) },
    };
    requests.unshift(row);
    return c.json(row, 201);
  });

  // ---------------------------------------------------------------- quotations

  const quoteOf = (c: Ctx) => quotes.find((one) => one.id === c.req.param('id')) ?? refuse(404, 'quotation_not_found');
  // The caller chooses the error code, so one check can answer 409 with `bad_status` or with
  // `not_approved`.
  const mustBe = (quote: Row, code: string, ...statuses: string[]) =>
    void (statuses.includes(quote.status) || refuse(409, code));
  app.get('/service/quotations', (c) => c.json((need(c, ...SEES), choose(c, quotes, { filters: ['status'] }))));
  app.get('/service/quotations/:id', (c) => c.json((need(c, ...SEES), quoteOf(c))));
  app.post('/service/quotations', async (c) => {
    need(c, 'service_quotation.manage');
    const sent = await body(c);
    // Refused here because `nameOf` would only give null for an unknown customer and the quotation
    // would still be stored.
    if (!tables.customers.some((one) => one.id === sent.customer_id)) refuse(404, 'customer_not_found');
    const quote = newQuote(tables, book, sent);
    return c.json(quote, 201);
  });
  app.post('/service/quotations/:id/status', async (c) => {
    need(c, 'service_quotation.manage');
    const quote = quoteOf(c);
    const { action } = await body(c);
    // Sending is possible from draft only. Any other action counts as a rejection, which a sent
    // quotation may also receive.
    if (action === 'send') mustBe(quote, 'bad_status', 'draft');
    else mustBe(quote, 'bad_status', 'draft', 'sent');
    return c.json(Object.assign(quote, { status: action === 'send' ? 'sent' : 'rejected' }));
  });
  app.post('/service/quotations/:id/approve', (c) => {
    need(c, 'service_quotation.manage');
    const quote = quoteOf(c);
    // A quotation need not have been sent: approval straight from draft is allowed.
    mustBe(quote, 'bad_status', 'draft', 'sent');
    return c.json(Object.assign(quote, { status: 'approved' }));
  });
  app.post('/service/quotations/:id/convert', (c) => {
    need(c, 'work_order.create');
    const quote = quoteOf(c);
    // Tested before the status: a converted quotation is no longer `approved`, so the other order
    // would answer `not_approved` instead of `already_converted`.
    if (quote.work_order_id) refuse(409, 'already_converted');
    mustBe(quote, 'not_approved', 'approved');
    const { customer_id, service_type, pricing_method, total, request_id } = quote;
    // With a fixed price `reckon` bills the fee alone, so the whole total becomes the fee: a
    // quotation of 500.00 is billed as 500.00. With the other methods the fee is added to lines or
    // costs, so it starts at 0.00 and the total is kept only as `quoted_amount`.
    const fee = pricing_method === 'fixed' ? total : '0.00';
    // Made before quotation and request are marked, so that a refusal in `add` leaves both as they
    // were.
    const order = book.add({ customer_id, service_type, pricing_method, service_fee: fee, quoted_amount: total });
    Object.assign(quote, { status: 'converted', work_order_id: order.id });
    // A quotation made without a request has a null `request_id`, finds nothing here and converts
    // all the same.
    const request = requests.find((one) => one.id === request_id);
    if (request) Object.assign(request, { work_order_id: order.id, status: 'assigned' });
    return c.json(order, 201);
  });

  // ---------------------------------------------------------------- checklists and settings

  const TEMPLATES = '/service/task-templates';
  app.get(TEMPLATES, (c) => c.json((need(c, 'work_order.create', 'service.settings.manage'), serviceTemplates)));
  app.post(TEMPLATES, async (c) => {
    need(c, 'service.settings.manage');
    const { items, ...sent } = await body(c);
    // The position in the sent list becomes `sort_order` and overrides one in the item: three
    // items get 0, 1 and 2.
    const ordered = items.map((item: Row, sort_order: number) => ({ ...item, sort_order }));
    const row = { id: crypto.randomUUID(), active: true, ...sent, items: ordered };
    serviceTemplates.push(row);
    return c.json(row, 201);
  });
  app.delete(`${TEMPLATES}/:id`, (c) => {
    need(c, 'service.settings.manage');
    const one = serviceTemplates.find((row) => row.id === c.req.param('id')) ?? refuse(404, 'template_not_found');
    // Removed in place, since the work order routes hold the same array. Tasks already made from
    // the template are separate objects and stay.
    serviceTemplates.splice(serviceTemplates.indexOf(one), 1);
    return done(c);
  });

  app.get('/service/profile', (c) => c.json((need(c), { profile: settings.profile })));
  app.get('/service/settings', (c) => c.json((need(c, 'service.settings.manage'), settings)));
  app.patch('/service/settings', async (c) => {
    need(c, 'service.settings.manage');
    const sent = await body(c);
    // The object must remain the same one, because it is shared with the table that `reckon`
    // reads. The id comes last so that the body cannot change it.
    Object.assign(settings, sent, { id: settings.id });
    // New rates and markups reach open orders at once. Finished orders keep their stored amounts
    // until a later step reckons them.
    for (const order of orders) if (isOpen(order)) book.reckon(order);
    return c.json(settings);
  });

  // ---------------------------------------------------------------- figures

  const isDone = (order: Row) => ['completed', 'billing_ready', 'invoiced', 'closed'].includes(order.status);
  // A partly invoiced order still counts here, since its status becomes `invoiced` only when
  // nothing is left to bill.
  const unbilled = (order: Row) => ['completed', 'billing_ready'].includes(order.status);
  // Dates are compared as text, which works because the year stands first, then month and day. An
  // order planned for today is not late; `isDue` counts it.
  const isLate = (order: Row) => isOpen(order) && order.planned_date !== null && order.planned_date < day();
  const isDue = (order: Row) => isOpen(order) && order.planned_date === day();
  // Revenue is the billable amount, whether or not it has been invoiced.
  const earned = (rows: Row[]) => ({
    jobs: rows.length,
    revenue: dec(sum(rows, (order) => order.billable_amount)),
    profit: dec(sum(rows, (order) => order.gross_profit)),
  });
  app.get('/service/dashboard', (c) => {
    need(c, 'service.view');
    const count = (test: (order: Row) => boolean) => orders.filter(test).length;
    // The first seven characters of a day are its year and month, so this takes the orders
    // completed in the current calendar month.
    const month = earned(
      orders.filter((order) => isDone(order) && dayOf(order.completed_at).startsWith(day().slice(0, 7))),
    );
    return c.json({
      open_jobs: count(isOpen),
      in_progress: count(({ status }) => status === 'in_progress'),
      due_today: count(isDue),
      overdue: count(isLate),
      billing_ready: count(({ status }) => status === 'billing_ready'),
      unbilled_count: count(unbilled),
      revenue_mtd: month.revenue,
      profit_mtd: month.profit,
    });
  });
  app.get('/service/reports', (c) => {
    need(c, 'service.view');
    // This window of 90 days limits only the figures by technician and by service type; the
    // workload and the lists below look at all orders.
    const finished = orders.filter((order) => isDone(order) && dayOf(order.completed_at) >= day(-90));
    // Orders without a value in the field share the group with the key ''.
    const by = (rows: Row[], field: string) => groups(rows, (order) => order[field] ?? '');
    // The first order speaks for its group, which is enough because the rows were grouped by
    // `technician_id`. The group must not be empty.
    const technician = ([{ technician_id, technician_name }]: Row[]) => ({ technician_id, technician_name });
    const list = (test: (order: Row) => boolean, ...fields: string[]) =>
      orders
        .filter(test)
        .map((order) =>
          Object.fromEntries(['id', 'wo_no', 'customer_name', ...fields].map((name) => [name, order[name]])),
        );
    return c.json({
      by_technician: by(finished, 'technician_id').map(([, rows]) => ({ ...technician(rows), ...earned(rows) })),
      by_service_type: by(finished, 'service_type').map(([type, rows]) => ({ service_type: type, ...earned(rows) })),
      technician_workload: by(orders.filter(isOpen), 'technician_id').map(([, rows]) => ({
        ...{ ...technician(rows), open_jobs: rows.length },
      })),
      due_today: list(isDue, 'technician_name', 'status'),
      unbilled: list(unbilled, 'completed_at', 'total_cost'),
      overdue: list(isLate, 'planned_date', 'status'),
      cancelled: list(({ status }) => status === 'cancelled', 'service_type'),
    });
  });
}

type Sent = Record<string, any>;
/** A quotation with its total. */
export function newQuote(tables: Company['tables'], book: OrderBook, { id = crypto.randomUUID(), ...sent }: Sent): Row {
  // Line ids are built from the quotation's id and the position, so quotation `q` has `q.0`, `q.1`
  // and so on. The total is always computed: 3 at 12.50 gives 37.50, whatever total was sent.
  const lines = sent.lines.map((line: Row, i: number) => ({
    ...{ ...line, id: `${id}.${i}`, line_total: dec(Number(line.qty) * Number(line.unit_price)) },
  }));
  const { travel_fee = 0, discount_amount = 0, tax_amount = 0 } = sent;
  // Amounts may arrive as text. Subtraction converts by itself, but `+` would join text, hence
  // `Number` on the added ones. Lines of 100 with travel 20, discount 10 and tax 18 make 128; a
  // discount of 150 would make -12, which is stored as 0.00.
  const total = sum(lines, (line: Row) => line.line_total) + Number(travel_fee) - discount_amount + Number(tax_amount);
  // Later spreads win: first the defaults, then what the caller sent, then the computed values. So
  // a caller can set `valid_until` or `request_id`, but not the total or the customer name.
  const quote: Row = {
    id,
    quote_no: numberAfter(tables.serviceQuotes, 'quote_no', 'QT'),
    ...{ status: 'draft', created_at: now(), valid_until: day(14), description: null, request_id: null },
    ...{ pricing_method: 'fixed', work_order_id: null },
    ...sent,
    ...{ lines, travel_fee: dec(travel_fee), discount_amount: dec(discount_amount), tax_amount: dec(tax_amount) },
    ...{ customer_name: book.nameOf('customers', sent.customer_id), total: dec(Math.max(0, total)) },
  };
  tables.serviceQuotes.unshift(quote);
  return quote;
}

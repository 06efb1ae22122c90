/*
 * Lists, totals and shows sales by merging the current, past and archived tables on each request,
 * and keeps the fiscal events that belong to them. Setup comes first: the example data fills in
 * the sales and the event list, and then the routes read both. The list and the totals share one
 * search, so they agree for the same query. Payment method, source and paid state are worked out
 * from a sale when needed, and a fiscal retry adds an event without rewriting earlier ones.
 */
import type { Company } from '../company';
import {
  body,
  type Ctx,
  choose,
  day,
  dec,
  done,
  find,
  may,
  need,
  now,
  page,
  past,
  type Row,
  refuse,
  sum,
  uuid,
} from '../kit';

const READ = ['pos.use', 'sales.read', 'ar.write'];
const ADDRESS = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

/** The first and the last day of a period. */
const PERIODS: Record<string, () => [from: string, to: string]> = {
  today: () => [day(), day()],
  yesterday: () => [day(-1), day(-1)],
  // The week starts on Monday. getUTCDay gives 0 for Sunday, so adding 6 modulo 7 counts the days
  // since Monday: Wednesday is 3 and goes back 2 days, Sunday goes back 6.
  this_week: () => [day(-((new Date(day()).getUTCDay() + 6) % 7)), day()],
  this_month: () => [`${day().slice(0, 7)}-01`, day()],
  // Today counts as one of the 30 days, hence 29 back.
  last_30_days: () => [day(-29), day()],
};

/** Sales as the office reads them, those of the till and those that orders have become. */
export function sales(company: Company) {
  const { app, tables, people } = company;
  const { customers, locations, products } = tables;
  // One array is shared by tables, the example data and the routes below. Add to it in place; a
  // new array would part them.
  const events: Row[] = [];
  tables.fiscalEvents = events;
  exampleSales(company, events);
  tables.archivedSales = Array.from({ length: 14 }, (_, i): Row => {
    const customer = customers[(i * 3 + 1) % customers.length];
    // These rows have no tenders, so payment_method is set outright; without it methodOf would
    // answer 'other'.
    return {
      id: uuid(`archived sale ${i}`),
      doc_no: `A-${318 - i}`,
      status: 'completed',
      archived: true,
      lines: [],
      server_ts: past(-420 - i * 9),
      customer_id: customer.id,
      customer_name: customer.name,
      tenders: [],
      grand_total: dec(35 + i * 17.4),
      payment_method: i % 3 ? 'cash' : 'credit',
    };
  });

  // ---------------------------------------------------------------- what a sale looks like

  const methodOf = ({ payment_method, tenders }: Row): string => {
    if (payment_method) return payment_method;
    // Types that contain 'credit' count as one. Two cash payments give cash, cash with card gives
    // mixed, and no tender at all gives other.
    const types = [...new Set<string>(tenders.map((one: Row) => (/credit/.test(one.type) ? 'credit' : one.type)))];
    return types.length > 1 ? 'mixed' : (types[0] ?? 'other');
  };
  const sourceOf = (sale: Row) => (['portal', 'expeditor'].includes(sale.source) ? sale.source : 'normal');
  const showRow = (sale: Row): Row => {
    // Lines and tenders are taken out to keep list rows small; show puts them back for a single
    // sale.
    const { lines, tenders, ...row } = sale;
    return {
      ...row,
      payment_method: methodOf(sale),
      customer_phone: customers.find((one) => one.id === sale.customer_id)?.phone ?? null,
      location_name: locations.find((one) => one.id === sale.location_id)?.name ?? null,
      cashier_name: people.find((one) => one.id === sale.cashier_id)?.name ?? null,
    };
  };
  function show(c: Ctx, sale: Row): Row {
    const costs = may(need(c), 'inventory.cost.view');
    const receipt = events.find((event) => event.sale_id === sale.id && event.status === 'success');
    // Line totals include VAT, so the tax is the share rate / (100 + rate): a line of 118 at 18
    // percent holds 18. A line without a rate adds nothing.
    return {
      ...showRow(sale),
      change_given: sale.change_given ?? '0.00',
      tenders: sale.tenders,
      vat_total: dec(
        sum(sale.lines, (line: Row) => (line.line_total * (line.vat_rate ?? 0)) / (100 + Number(line.vat_rate ?? 0))),
      ),
      fiscal_id: receipt?.fiscal_id ?? null,
      fiscal_device_sn: receipt?.device_sn ?? null,
      lines: sale.lines.map((line: Row) => {
        const product = products.find((one) => one.id === line.product_id);
        // The cost is lifted out of the line so that it can be sent only to those who may view
        // costs. The product's cost price steps in when the line has no unit_cost.
        const { unit_cost = product?.cost_price ?? null, ...shown } = line;
        return { ...shown, unit: line.unit ?? product?.unit, ...(costs && { unit_cost }) };
      }),
    };
  }

  // ---------------------------------------------------------------- lists

  const isUnpaid = (sale: Row) => {
    // The debt is found by the sale's own document number or through the order that the sale came
    // from. With no debt found, the sale counts as paid.
    const debt = tables.receivables.find((row) => row.doc_no === sale.doc_no || row.id === debtOf(sale));
    return Boolean(debt && Number(debt.amount) > Number(debt.paid_amount));
  };
  const debtOf = (sale: Row) => tables.salesOrders.find((order) => order.id === sale.sales_order_id)?.debt_id;
  // Filter values that are not stored as a status but worked out. Other values are compared with
  // sale.status.
  const STATUS: Record<string, (sale: Row) => boolean> = {
    archived: (sale) => Boolean(sale.archived),
    credit_unpaid: (sale) => methodOf(sale) === 'credit' && isUnpaid(sale),
    credit_paid: (sale) => methodOf(sale) === 'credit' && !isUnpaid(sale),
  };
  function found(c: Ctx) {
    need(c, ...READ, 'reports.view');
    const {
      date_preset = 'all',
      date_from,
      date_to,
      payment_method: by,
      status,
      source,
      include_archive,
    } = c.req.query();
    // A known preset overrides date_from and date_to. 'all' and unknown names fall back to those
    // two, either of which may be absent to leave that side open.
    const [from, to] = PERIODS[date_preset]?.() ?? [date_from, date_to];
    const own = [...tables.sales, ...tables.pastSales];
    // Archived sales are included unless the parameter is exactly 'false'.
    const rows = include_archive === 'false' ? own : [...own, ...tables.archivedSales];
    return choose(c, rows, { search: ['doc_no', 'customer_name'], filters: ['customer_id', 'cashier_id'] })
      .filter((sale) => {
        // The shift moves the day boundary: a sale at 21:30 UTC belongs to the next day, 01:30
        // local time. Dates written this way can be compared as text.
        const made = new Date(Date.parse(sale.server_ts) + 4 * 3_600_000).toISOString().slice(0, 10); // in Baku
        return (
          (!from || made >= from) &&
          (!to || made <= to) &&
          (!by || by === 'all' || methodOf(sale) === by) &&
          (!status || status === 'all' || (STATUS[status]?.(sale) ?? sale.status === status)) &&
          (!source || sourceOf(sale) === source)
        );
      })
      .sort((a, b) => b.server_ts.localeCompare(a.server_ts));
  }
  app.get('/sales', (c) => page(c, found(c), {}, showRow));
  app.get('/sales/totals', (c) => {
    const rows = found(c);
    const total = sum(rows, (sale) => sale.grand_total);
    // With no sales the divisor becomes 1, so the average is zero and not NaN.
    return c.json({ total_revenue: dec(total), sale_count: rows.length, avg_sale: dec(total / (rows.length || 1)) });
  });
  app.get('/sales/cashiers', (c) => {
    need(c, ...READ);
    // Only current sales are consulted, so someone who appears just in past or archived sales is
    // not offered.
    const sellers = new Set(tables.sales.map((sale) => sale.cashier_id));
    const shown = people.filter((person) => sellers.has(person.id));
    return c.json(shown.map(({ id, name, phone, role }) => ({ id, name, phone, role })));
  });

  // ---------------------------------------------------------------- one sale

  const asked = (c: Ctx) => {
    need(c, 'pos.use', 'sales.read');
    return find([...tables.sales, ...tables.archivedSales, ...tables.pastSales], c.req.param('id'));
  };
  app.get('/sales/:id', (c) => c.json(show(c, asked(c))));
  app.post('/sales/:id/email', async (c) => {
    // Called for its checks alone: the person must be permitted and the sale must exist before the
    // address is looked at.
    asked(c);
    const { recipient } = await body(c);
    if (!ADDRESS.test(recipient ?? '')) refuse(422, 'invalid_email', 'E-poçt ünvanı yanlışdır.');
    // Addresses ending in .invalid take the path of a failed sending, which makes that answer
    // reachable on demand.
    if (recipient.endsWith('.invalid')) refuse(502, 'email_send_failed', 'Məktub göndərilmədi.');
    return done(c);
  });
  // Newest first, which the retry relies on. The filter makes a new array, so sorting does not
  // disturb the shared events.
  const eventsOf = (sale: Row) =>
    events
      .filter((event) => event.sale_id === sale.id)
      .sort((a, b) => b.submitted_at.localeCompare(a.submitted_at))
      .map(({ sale_id, ...event }) => event);
  app.get('/sales/:id/fiscal/events', (c) => c.json(eventsOf(asked(c))));
  app.post('/sales/:id/fiscal/retry', (c) => {
    need(c, 'payroll.run');
    const sale = asked(c);
    // Only the latest event decides, and a sale without events is refused too. The success added
    // below becomes the latest, so a second retry is turned down.
    if (eventsOf(sale)[0]?.status !== 'failed') refuse(409, 'invalid_state', 'Çek artıq göndərilib.');
    events.push(receipt(sale, 'success', now()));
    return done(c);
  });
}

/**
 * The fiscal_id is derived from the sale's id alone, not from the time, and exists only for a
 * success. Event ids include status and time, which keeps attempts for one sale apart.
 */
const receipt = (sale: Row, status: string, submitted_at: string): Row => ({
  id: uuid(`fiscal ${sale.id} ${status} ${submitted_at}`),
  sale_id: sale.id,
  status,
  submitted_at,
  fiscal_id: status === 'success' ? uuid(`receipt ${sale.id}`).slice(0, 13).replace('-', '').toUpperCase() : null,
  device_sn: 'KA-00418823',
  error_message: status === 'failed' ? 'Kassa aparatı cavab vermədi' : null,
});

/** Sales in which each thing that a card tells can be seen. */
function exampleSales(company: Company, events: Row[]) {
  const { tables } = company;
  const later = (sale: Row, seconds: number) => new Date(Date.parse(sale.server_ts) + seconds * 1000).toISOString();
  tables.sales.forEach((sale, i) => {
    // Fills only a missing location, alternating between the second and third, so at least three
    // locations must exist.
    sale.location_id ??= tables.locations[1 + (i % 2)].id;
    if (i % 9 === 4) events.push(receipt(sale, 'failed', later(sale, 2)));
    if (i % 9 === 5) events.push(receipt(sale, 'pending', later(sale, 2)));
    // Of the failed sales, those at 4, 22 and so on get a success 15 minutes later, while 13 and
    // 31 stay failed and can be retried.
    if (i % 18 === 4) events.push(receipt(sale, 'success', later(sale, 900))); // tried again
    if (i % 9 !== 4 && i % 9 !== 5) events.push(receipt(sale, 'success', later(sale, 2)));
  });
  const paidBy = ['m10', 'birbank', 'other', 'mixed'];
  for (const [n, type] of paidBy.entries()) {
    const sale = tables.sales[20 + n];
    if (!sale) continue;
    const total = Number(sale.grand_total);
    // Cash takes the whole units of half the total and card the rest: 45.30 splits into 22 and
    // 23.30. The parts must add up to the total.
    const cash = Math.floor(total / 2);
    const mixed = [
      { type: 'cash', amount: cash },
      { type: 'card', amount: Number(dec(total - cash)) },
    ];
    sale.tenders = type === 'mixed' ? mixed : [{ type, amount: total }];
  }
  const open = tables.sales[24];
  // With fewer than 25 sales there is nothing to attach the draft return to, so it is left out.
  if (!open) return;
  tables.saleReturns.push({
    id: uuid('return not completed'),
    sale_id: open.id,
    doc_no: 'QT-1090',
    status: 'draft',
    created_at: past(0, '12:30'),
    server_ts: past(0, '12:30'),
    refund_method: 'cash',
    reason: 'damaged',
    refund_amount: open.lines[0].line_total,
    lines: [{ sale_line_id: open.lines[0].id, qty: '1' }],
  });
}

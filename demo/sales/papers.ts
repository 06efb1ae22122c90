/*
 * Serves invoice XML for sales orders, a searchable list of credit notes and the sales channels.
 * The invoice routes read the shared salesOrders rows and write the XML on request, singly or
 * packed into a zip, without changing an order. Credit notes and channels are built once when the
 * function runs, put on tables, and served from those same arrays.
 */
import type { Company } from '../company';
import { type Ctx, choose, dec, find, need, page, past, type Row, refuse, resource, sum, uuid } from '../kit';
import { pack } from '../sheet';

const ORDERS = ['sales_orders.read', 'sales_orders.write'];
/**
 * Pairs of code and label. The first pair also supplies the default code when a request names
 * none, so its position matters.
 */
const KINDS = [
  ['QAIME_1', 'Malların təqdim edilməsi'],
  ['QAIME_2', 'Xidmətlərin göstərilməsi'],
  ['QAIME_3', 'Malların qaytarılması'],
  ['QAIME_AA', 'Avans ödənişi'],
  ['QAIME_DQ', 'Dəqiqləşdirmə'],
];

/** Invoices for the tax office, credit notes, and the channels that orders come from. */
export function salesPapers({ app, tables }: Company) {
  const { customers, salesOrders } = tables;

  // ---------------------------------------------------------------- e-invoices

  const orderOf = (c: Ctx) => find(salesOrders, c.req.param('id')?.replace(/\.xml$/, ''));
  // An empty list means ready. A total that is zero, negative or not a number gives the second
  // message, and both messages can appear together.
  const issues = (order: Row) => {
    const customer = find(customers, order.customer_id);
    return [
      ...(customer.vat_code ? [] : [{ message: 'Müştərinin VÖEN-i yazılmayıb.' }]),
      ...(Number(order.total) > 0 ? [] : [{ message: 'Sifarişin məbləği sıfırdır.' }]),
    ];
  };
  const xml = (order: Row, kod: string) =>
    `<?xml version="1.0" encoding="UTF-8"?>\n<root kod="${kod}"><sened no="${order.doc_no}" cem="${order.total}"/></root>\n`;
  app.get('/eqf/kods', (c) =>
    c.json((need(c, ...ORDERS, 'eqf.export'), KINDS.map(([kod, label]) => ({ kod, label })))),
  );
  app.get('/eqf/sales-orders/:id/check', (c) => {
    need(c, ...ORDERS);
    // The result only informs the caller; the routes that write XML do not consult it. The id may
    // end in .xml here too, since orderOf strips that ending.
    const found = issues(orderOf(c));
    return c.json({ ready: found.length === 0, issues: found });
  });
  app.get('/eqf/sales-orders/:id', (c) => {
    need(c, ...ORDERS);
    return c.body(xml(orderOf(c), c.req.query('kod') ?? KINDS[0][0]), 200, { 'Content-Type': 'application/xml' });
  });
  app.get('/eqf/export.zip', (c) => {
    need(c, 'eqf.export');
    const kod = c.req.query('kod') ?? KINDS[0][0];
    // The zip holds completed orders only, whereas the single route above writes the XML of an
    // order in any status.
    const rows = choose(c, salesOrders, { date: 'entry_date' }).filter((order) => order.status === 'completed');
    if (rows.length === 0) refuse(404, 'not_found', 'Bu dövrdə sənəd yoxdur.');
    // The document number names the entry, so it must be unique: of two equal names only the later
    // would remain.
    const files = Object.fromEntries(rows.map((order) => [`EQF_${order.doc_no}.xml`, xml(order, kod)]));
    return c.body(new Uint8Array(pack(files)), 200, { 'Content-Type': 'application/zip' });
  });

  // ---------------------------------------------------------------- credit notes

  const notes = Array.from({ length: 9 }, (_, i): Row => {
    const customer = customers[(i * 5) % customers.length];
    // The note at index 6 has no number, so readers must cope with null. Amounts rise by 23.40
    // from 18.50 to 205.70, and notes at odd indexes point to a receivable if one exists at that
    // index.
    return {
      id: uuid(`credit note ${i}`),
      doc_no: i === 6 ? null : `KN-${1009 - i}`,
      created_at: past(-i * 4, '16:20'),
      customer_id: customer.id,
      customer_name: customer.name,
      customer_phone: customer.phone,
      amount: dec(18.5 + i * 23.4),
      ref_type: ['sale_return', 'work_order', 'sale_return'][i % 3],
      applied_to_receivable_id: i % 2 ? (tables.receivables[i]?.id ?? null) : null,
    };
  });
  tables.creditNotes = notes;
  app.get('/credit-notes', (c) => {
    need(c, 'sales.read', ...ORDERS, 'ar.read');
    const found = choose(c, notes, {
      search: ['doc_no', 'customer_name', 'customer_phone'],
      filters: ['customer_id'],
      date: 'created_at',
    });
    // The total is taken over everything found, before paging, so it does not depend on the page
    // asked for.
    return page(c, found, { total_amount: dec(sum(found, (note) => note.amount)) });
  });

  // ---------------------------------------------------------------- channels

  tables.salesChannels = (
    [
      ['Onlayn bazar', '12', true],
      ['Yemək çatdırılması tətbiqi', '18.5', true],
      ['Korporativ sifarişlər', '0', true],
      ['Köhnə mobil tətbiq', '7', false],
    ] as const
  ).map(([name, commission_pct, active], i) => ({ id: uuid(`sales channel ${i}`), name, commission_pct, active }));
  // The routes work on the array that tables holds, so other users of tables.salesChannels share
  // its rows.
  resource(app, '/sales-channels', tables.salesChannels, {
    read: ['sales.read', ...ORDERS],
    write: ['admin.config'],
    filters: ['active'],
    required: ['name'],
  });
}

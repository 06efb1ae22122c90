import { mustBeOpen } from '../accounting/closing';
import type { Company } from '../company';
import {
  body,
  type Ctx,
  choose,
  dec,
  find,
  mustDate,
  need,
  nextNo,
  now,
  page,
  type Row,
  refuse,
  round2,
  sum,
  timeOf,
} from '../kit';
import { netOf } from '../purchasing/costs';
import { campaignOf } from './campaigns';

const WRITES = ['accounting.post', 'ap.write'];
const READS = [...WRITES, 'accounting.view', 'ap.read'];
type Sent = Record<string, any>;

const netLine = (line: Row | Sent) => round2(Number(line.qty) * Number(line.unit_price));
/** A cancelled debt is settled, but nobody has paid it. */
const paidOf = (debt: Row) => (debt.cancelled ? 0 : Number(debt.paid_amount));

/** What suppliers bill for services, and for goods of orders that are invoiced apart (`invoiced_apart`). */
export function openSupplierInvoices(company: Company) {
  const { tables, books } = company;
  const { suppliers, payables, purchaseOrders } = tables;
  tables.supplierInvoices ??= [];
  const rows = tables.supplierInvoices;

  /** What of an order's line can be invoiced: goods that came, and services to their amount. */
  function leftOf(order: Row, line: Row) {
    const invoiced = Number(line.invoiced_qty);
    const apart = order.invoiced_apart;
    const unit = netOf(Number(line.line_total) / Number(line.qty));
    const came = Number(line.received_qty);
    const qty = line.is_service ? (apart || came === 0 ? Number(line.qty) : 0) : apart ? came : 0;
    return { unit, qty: Math.max(0, qty - invoiced), left: round2(Math.max(0, qty - invoiced) * unit) };
  }
  const lineOf = (order: Row | undefined, id: string | null) =>
    order?.lines.find((one: Row) => one.id === id) as Row | undefined;

  function write(row: Row, { action: _, lines = [], ...sent }: Sent) {
    const supplier = find(suppliers, sent.supplier_id);
    const order = purchaseOrders.find((one) => one.id === sent.po_id);
    const contract = tables.contracts.find((one) => one.id === sent.contract_id);
    if (contract && contract.party_id !== supplier.id) refuse(422, 'contract_mismatch', 'Müqavilə uyğun deyil.');
    if (order && order.supplier_id !== supplier.id) refuse(422, 'po_supplier_mismatch', 'Sifariş başqasınındır.');
    const vat = (line: Row) => round2((netLine(line) * Number(line.vat_rate)) / 100);
    return Object.assign(row, sent, {
      supplier_name: supplier.name,
      po_doc_no: order?.doc_no ?? null,
      category_name: tables.expenseCategories.find((one) => one.id === sent.category_id)?.name ?? null,
      total: dec(sum(lines as Row[], (line) => netLine(line) + vat(line))),
      lines: (lines as Row[]).map((line) => ({
        ...line,
        id: line.id ?? crypto.randomUUID(),
        ...campaignOf(tables, line.campaign_id),
      })),
    });
  }
  function check(row: Row) {
    const order = purchaseOrders.find((one) => one.id === row.po_id);
    if (row.lines.length === 0) refuse(422, 'no_lines', 'Ən azı bir sətir əlavə edin.');
    if (order && ['draft', 'cancelled'].includes(order.status)) refuse(409, 'po_not_open', 'Sifariş açıq deyil.');
    for (const line of row.lines as Row[]) {
      if (!(netLine(line) > 0)) refuse(422, 'invalid_amount', 'Məbləğ sıfırdan böyük olmalıdır.');
      const ordered = lineOf(order, line.po_line_id);
      if (!order || !ordered) continue;
      const { left, qty } = leftOf(order, ordered);
      if (ordered.is_service) {
        if (Number(ordered.received_qty) === 0) refuse(409, 'service_not_confirmed', 'Əvvəlcə xidməti təsdiqləyin.');
        if (netLine(line) > left) refuse(409, 'over_invoice', 'Sifarişdə qalandan çoxdur.');
      } else {
        if (!order.invoiced_apart) refuse(409, 'po_line_not_service', 'Mal anbara qəbul edilir.');
        if (Number(line.qty) > qty) refuse(409, 'over_invoice_qty', 'Qəbul olunandan çoxdur.');
      }
    }
  }
  /** Marks what an invoice takes of its order's lines, or gives it back. */
  function mark(row: Row, way: 1 | -1) {
    const order = purchaseOrders.find((one) => one.id === row.po_id);
    for (const line of row.lines as Row[]) {
      const ordered = lineOf(order, line.po_line_id);
      if (!order || !ordered) continue;
      const qty = ordered.is_service ? netLine(line) / leftOf(order, ordered).unit : Number(line.qty);
      ordered.invoiced_qty = dec(Number(ordered.invoiced_qty) + way * qty, 3);
    }
  }
  function post(row: Row) {
    check(row);
    mark(row, 1);
    row.doc_no ??= nextNo(rows, 'TF');
    const { doc_no, invoice_date: date, due_date, contract_id, invoice_no } = row;
    const debt = { id: crypto.randomUUID(), amount: row.total, date, due_date: due_date ?? date, contract_id };
    const of = { ref_type: 'supplier_invoice', ref_id: row.id, ref_doc_no: doc_no, invoice_no };
    const owed = books.suppliers.owe(find(suppliers, row.supplier_id), { ...debt, ...of, created_at: timeOf(date) });
    return Object.assign(row, { status: 'posted', payable_id: owed.id });
  }
  function reverse(row: Row, reason: string) {
    const debt = find(payables, row.payable_id);
    if (paidOf(debt) > 0) refuse(409, 'invoice_paid', 'Əvvəlcə ödənişi ləğv edin.');
    mark(row, -1);
    Object.assign(debt, { cancelled: true, was: debt.amount, paid_amount: debt.amount });
    books.suppliers.settled(find(suppliers, debt.supplier_id));
    return Object.assign(row, { status: 'reversed', reverse_reason: reason });
  }
  const create = (sent: Sent, more: object = {}): Row => {
    const row = { id: crypto.randomUUID(), doc_no: null, status: 'draft', created_at: now(), reverse_reason: null };
    write(Object.assign(row, more), sent);
    rows.unshift(row);
    return row;
  };
  return { leftOf, write, check, post, reverse, create };
}

export function supplierInvoices(company: Company) {
  const { app, tables } = company;
  const book = openSupplierInvoices(company);
  const PATH = '/finance/supplier-invoices';
  const one = (c: Ctx) => find(tables.supplierInvoices, c.req.param('id'));
  const draft = (row: Row) =>
    row.status === 'draft' ? row : refuse(409, 'not_editable', 'Yalnız qaralama dəyişdirilir.');
  const show = (row: Row) => {
    const debt = row.status === 'posted' && tables.payables.find((debt) => debt.id === row.payable_id);
    return { ...row, payable_doc_no: debt ? debt.doc_no : null, paid: debt ? dec(paidOf(debt)) : null };
  };

  app.get(PATH, (c) => {
    need(c, ...READS);
    const search = ['doc_no', 'invoice_no', 'memo', 'supplier_name'];
    return page(c, choose(c, tables.supplierInvoices, { search, filters: ['status'] }), {}, show);
  });
  app.get(`${PATH}/from-po/:id`, (c) => {
    need(c, ...READS);
    const order = find(tables.purchaseOrders, c.req.param('id'));
    if (['draft', 'cancelled'].includes(order.status)) refuse(409, 'po_not_open', 'Sifariş açıq deyil.');
    return c.json({
      po_id: order.id,
      po_doc_no: order.doc_no,
      supplier_id: order.supplier_id,
      supplier_name: order.supplier_name,
      lines: (order.lines as Row[]).map((line) => {
        const { unit, qty, left } = book.leftOf(order, line);
        return {
          po_line_id: line.id,
          product_id: line.product_id,
          product_name: line.product_name,
          description: line.description ?? null,
          kind: line.is_service ? 'service' : 'goods',
          left: dec(left),
          left_qty: line.is_service ? null : String(qty),
          unit_price: dec(unit, 4),
          vat_rate: '18.00',
          campaign_id: line.campaign_id ?? null,
          needs_confirmation: Boolean(line.is_service) && Number(line.received_qty) === 0,
        };
      }),
    });
  });
  app.get(`${PATH}/:id`, (c) => c.json((need(c, ...READS), show(one(c)))));
  const save = async (c: Ctx, old: Row | null) => {
    const me = need(c, ...WRITES);
    const sent = await body(c);
    if (sent.invoice_date !== old?.invoice_date) mustDate(me, sent.invoice_date, 'backdate.supplier_invoice');
    if (sent.action === 'post') {
      mustBeOpen(tables, 'purchasing', sent.invoice_date);
      book.check(book.write({} as Row, sent)); // a refused one leaves no draft
    }
    const row = old ? book.write(old, sent) : book.create(sent);
    return c.json(show(sent.action === 'post' ? book.post(row) : row), old ? 200 : 201);
  };
  app.post(PATH, (c) => save(c, null));
  app.put(`${PATH}/:id`, (c) => save(c, draft(one(c))));
  app.post(`${PATH}/:id/post`, (c) => {
    need(c, ...WRITES);
    const row = draft(one(c));
    mustBeOpen(tables, 'purchasing', row.invoice_date);
    return c.json(show(book.post(row)));
  });
  app.post(`${PATH}/:id/cancel`, (c) => {
    need(c, ...WRITES);
    return c.json(show(Object.assign(draft(one(c)), { status: 'cancelled' })));
  });
  app.post(`${PATH}/:id/reverse`, async (c) => {
    need(c, 'accounting.post');
    const row = one(c);
    const { reason } = await body(c);
    if (row.status !== 'posted') refuse(409, 'not_editable', 'Faktura keçirilməyib.');
    if (!(reason?.trim().length >= 3)) refuse(422, 'reason_required', 'Səbəbi yazın.');
    return c.json(show(book.reverse(row, reason)));
  });
  app.patch(`${PATH}/:id/lines/:line/campaign`, async (c) => {
    need(c, ...WRITES);
    const row = one(c);
    const { campaign_id } = await body(c);
    Object.assign(find(row.lines as Row[], c.req.param('line')), campaignOf(tables, campaign_id));
    return c.json(show(row));
  });
}

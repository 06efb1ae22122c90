/*
 * Handles returns to suppliers from the search for a received order line to the settled credit. A
 * return starts as a draft, which touches neither stock nor debts. Confirming it takes the goods
 * out of stock, lowers the open debts of the order, and turns what is left into a credit or a
 * refund; a credit can be paid out later. All routes work on one list, which is also placed in the
 * shared tables and starts with a few sample rows.
 */
import type { Company } from '../company';
import {
  body,
  type Ctx,
  choose,
  day,
  dec,
  find,
  mustBe,
  need,
  nextNo,
  now,
  page,
  past,
  type Row,
  refuse,
  round2,
  sum,
  uuid,
} from '../kit';

/**
 * The statuses an order can have once its goods are in; only such orders can be searched or
 * returned from.
 */
const CAME = ['received', 'partially_paid', 'paid', 'completed'];

/** Goods that go back to a supplier, and the credit that follows. */
export function purchaseReturns({ app, tables, books }: Company) {
  const { products, suppliers, locations } = tables;
  const returns: Row[] = [];
  // Both names point to the same array, so rows must be added in place; assigning a new array
  // would part the two.
  tables.purchaseReturns = returns;

  const debtsOf = (order: Row) => tables.payables.filter((debt) => debt.ref_id === order.id && !debt.cancelled);
  const isPaid = (order: Row) => {
    const debts = debtsOf(order);
    // An order without any live debt counts as paid as well.
    return debts.length === 0 || debts.every((debt) => Number(debt.paid_amount) >= Number(debt.amount));
  };
  // Takes the id of an order line. Drafts and cancelled returns do not count, so they leave the
  // returnable quantity as it is.
  const returned = (line: string) =>
    sum(
      returns.filter((one) => one.po_line_id === line && one.status === 'confirmed'),
      (one) => one.qty,
    );
  /** What a unit has cost after the discounts, as it is credited. */
  const netOf = (order: Row, line: Row) => {
    const cost = Number(line.unit_cost);
    const all = sum(order.lines as Row[], (one) => Number(one.qty) * Number(one.unit_cost));
    const ofLine = Number(line.discount_amount) / Number(line.qty);
    // The header discount is shared out by cost. For a unit cost of 10, a line discount of 5 on 5
    // units, and a header discount of 10 on an order of 100, the result is 10 - 1 - 1 = 8. The
    // fallback to 1 avoids a division by zero, and the result is never negative.
    return Math.max(0, cost - ofLine - (Number(order.header_discount_amount ?? 0) * cost) / (all || 1));
  };
  const make = (order: Row, line: Row, fields: Row): Row => {
    // The given fields come last and override the defaults, such as status or created_by_name.
    // They must hold qty, since the value of the return is worked out from it.
    const row = {
      doc_no: nextNo(returns, 'TQ'),
      status: 'draft',
      po_id: order.id,
      po_line_id: line.id,
      po_doc_no: order.doc_no,
      supplier_id: order.supplier_id,
      supplier_name: order.supplier_name,
      product_id: line.product_id,
      product_name: line.product_name,
      unit: line.unit,
      unit_cost: dec(netOf(order, line), 4),
      return_value: dec(round2(netOf(order, line) * Number(fields.qty))),
      location_id: order.location_id,
      location_name: order.location_name,
      confirmed_at: null,
      note: null,
      refunded_amount: '0.00',
      credit_outstanding: '0.00',
      created_by_name: 'Emin Rüstəmov',
      ...fields,
    };
    // The row has to be in the list before the next one is made, because nextNo picks the number
    // from that list.
    returns.unshift(row);
    return row;
  };

  const came = tables.purchaseOrders.filter((order) => CAME.includes(order.status));
  ['draft', 'confirmed', 'confirmed', 'cancelled'].forEach((status, i) => {
    // Takes every third order from the end of the list; with too few orders the index finds
    // nothing and the sample is skipped.
    const order = came[came.length - 1 - i * 3];
    if (!order) return;
    const row = make(order, order.lines[0], {
      id: uuid(`purchase return ${i}`),
      qty: '2',
      return_date: day(-i - 1),
      status,
      confirmed_at: status === 'confirmed' ? past(-i, '15:20') : null,
      note: i ? null : 'Qablaşdırma cırılıb',
    });
    // The two confirmed samples show both outcomes, an open credit and a finished refund. Only the
    // rows are filled in; no stock, debt or money is moved.
    if (i === 1) row.credit_outstanding = row.return_value;
    if (i === 2) row.refunded_amount = row.return_value;
  });

  app.get('/purchase-returns/search-po-lines', (c) => {
    need(c, 'po.read', 'po.write');
    const { doc_no, supplier_id, barcode } = c.req.query();
    // Without a barcode every line is wanted. The same test picks the orders and then the lines
    // shown, while the subtotal still covers the whole order.
    const isWanted = (line: Row) => !barcode || find(products, line.product_id).barcode === barcode;
    const found = tables.purchaseOrders.filter(
      (order) =>
        CAME.includes(order.status) &&
        (!doc_no || order.doc_no === doc_no) &&
        (!supplier_id || order.supplier_id === supplier_id) &&
        order.lines.some(isWanted),
    );
    return c.json(
      found.slice(0, 100).map((order) => ({
        po_id: order.id,
        doc_no: order.doc_no,
        supplier_name: order.supplier_name,
        grn_no: order.grn_no,
        location_name: order.location_name,
        received_at: order.received_at,
        is_paid: isPaid(order),
        subtotal: dec(sum(order.lines as Row[], (line) => Number(line.qty) * Number(line.unit_cost))),
        header_discount_amount: order.header_discount_amount,
        lines: order.lines.filter(isWanted).map((line: Row) => ({
          line_id: line.id,
          product_name: line.product_name,
          unit: line.unit,
          qty: line.qty,
          unit_cost: line.unit_cost,
          discount_amount: line.discount_amount,
          returnable_qty: dec(Number(line.received_qty) - returned(line.id), 3),
          already_returned: dec(returned(line.id), 3),
        })),
      })),
    );
  });
  app.get('/purchase-returns', (c) => {
    need(c, 'po.read', 'po.write');
    return page(c, choose(c, returns, { search: ['doc_no', 'product_name', 'supplier_name'], filters: ['status'] }));
  });
  const one = (c: Ctx) => find(returns, c.req.param('id'));
  // The comma makes the permission check run first; the row is what gets sent.
  app.get('/purchase-returns/:id', (c) => c.json((need(c, 'po.read', 'po.write', 'ap.read'), one(c))));
  app.post('/purchase-returns', async (c) => {
    const me = need(c, 'po.write');
    const { po_id, po_line_id, qty, return_date, note, acknowledge_paid } = await body(c);
    const order = find(tables.purchaseOrders, po_id);
    const line = find(order.lines as Row[], po_line_id);
    if (!CAME.includes(order.status)) refuse(409, 'po_not_received', 'Sifariş qəbul olunmayıb.');
    // Returning goods that are already paid for needs an explicit confirmation by the caller.
    if (isPaid(order) && !acknowledge_paid) refuse(409, 'payment_exists', 'Sifariş artıq ödənilib.');
    // With 10 received and 4 returned, 6 passes and 7 is refused; the small allowance absorbs
    // float noise.
    if (Number(qty) > Number(line.received_qty) - returned(line.id) + 1e-9) {
      refuse(409, 'exceeds_received', 'Qəbul ediləndən çoxdur.');
    }
    const fields = { id: crypto.randomUUID(), qty: dec(qty, 3), return_date, note, created_by_name: me.name };
    return c.json(make(order, line, { ...fields, created_at: now() }), 201);
  });
  app.post('/purchase-returns/:id/:action{confirm|cancel}', async (c) => {
    need(c, 'po.write');
    const row = one(c);
    const { credit_action, account } = await body(c);
    if (c.req.param('action') === 'cancel') {
      // Checked ahead of mustBe so that a confirmed return gets its own error code.
      if (row.status === 'confirmed') refuse(409, 'cannot_cancel_confirmed', 'Təsdiqlənmiş qaytarma ləğv edilmir.');
      mustBe(row, 'draft');
      return c.json(Object.assign(row, { status: 'cancelled' }));
    }
    if (row.status === 'confirmed') refuse(409, 'already_confirmed', 'Bu qaytarma artıq təsdiqlənib.');
    mustBe(row, 'draft');
    const { product_id, location_id, doc_no: ref_doc_no } = row;
    // The goods may have been sold since they came, so the stock is checked before anything is
    // written.
    if (books.stock.qty(product_id, location_id) < Number(row.qty)) refuse(409, 'insufficient_stock', 'Mal qalmayıb.');
    const what = { product_id, location_id, ref_doc_no, reason: 'purchase_return' };
    books.stock.move({ ...what, delta: -Number(row.qty), unit_price: row.unit_cost });
    Object.assign(row, { status: 'confirmed', confirmed_at: now() });
    // Runs once per return, since a confirmed row is turned away above.
    settle(row, credit_action, account);
    return c.json(row);
  });

  /** An open debt goes down first; the rest is an advance, or comes back as money. */
  function settle(row: Row, action: string, account: string) {
    const supplier = find(suppliers, row.supplier_id);
    // Extra costs of the same order may be owed to other payees; their debts must not shrink.
    const debts = debtsOf(find(tables.purchaseOrders, row.po_id)).filter((debt) => debt.supplier_id === supplier.id);
    let rest = Number(row.return_value);
    for (const debt of debts) {
      // Lowers the amount owed, not the amount paid. A return of 120 against a debt of 100 with 30
      // paid takes off the open 70, leaving the debt at 30 and a rest of 50.
      const much = Math.min(rest, round2(Number(debt.amount) - Number(debt.paid_amount)));
      debt.amount = dec(Number(debt.amount) - much);
      rest = round2(rest - much);
    }
    books.suppliers.settled(supplier);
    if (rest <= 0) return;
    if (action === 'cash') return refund(row, rest, account);
    row.credit_outstanding = dec(rest);
  }
  function refund(row: Row, amount: number, account: string) {
    // Any account other than cash means the bank.
    const to = account === 'cash' ? books.money.safeOf(locations[1].id) : books.money.bank();
    books.money.move({ to, amount, kind: 'supplier_refund', doc_no: row.doc_no });
    row.refunded_amount = dec(Number(row.refunded_amount) + amount);
    // Called straight from a confirmation, the credit is still 0.00, and the lower bound keeps it
    // there; a later refund reduces it.
    row.credit_outstanding = dec(Math.max(0, Number(row.credit_outstanding) - amount));
  }
  app.post('/purchase-returns/:id/refund', async (c) => {
    need(c, 'ap.write');
    const row = one(c);
    const { amount, account } = await body(c);
    if (Number(row.credit_outstanding) <= 0) refuse(409, 'credit_already_settled', 'Artıq hesablaşılıb.');
    // Partial refunds are fine. The allowance is below one cent, so a credit of 50.00 permits
    // 50.00 but not 50.01.
    if (Number(amount) > Number(row.credit_outstanding) + 0.001) refuse(409, 'refund_exceeds_credit', 'Çoxdur.');
    refund(row, Number(amount), account);
    return c.json(row);
  });
}

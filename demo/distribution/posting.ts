/*
 * Carries deliveries and shop counts into the books of stock, deposits, customers and money. A
 * delivery moves goods from the warehouse to the shop's deposit. Posting a count checks it against
 * the shelf, works out its sums with reckon, takes the goods off the shelf and then writes the
 * sale, the return and the refill, in that order. Those steps leave their document numbers on the
 * count's row, and cancelSettlement later uses them, along with the count's own number, to find
 * and reverse what was written.
 */
import { round3 } from '../books/stock';
import type { Company } from '../company';
import { day, dec, find, nextNo, now, type Row, refuse, round2, sum } from '../kit';
import type { Person } from '../people';
import { ordersOf } from '../sales/orderBook';
import { fillLines, newOrder } from '../story/orders';

// What counts and deliveries write into the company's books.

/** Halves go up, also where the binary fraction lies a hair below. */
const cents = (n: number) => Math.round(Number((n * 100).toPrecision(14))) / 100;

/**
 * Damaged or lost goods cost the shop something only when their action is 'bill'; with any other
 * value, or none, the charged quantity is 0.
 */
const charged = (line: Row, what: 'damaged' | 'shrinkage') =>
  line[`${what}_action`] === 'bill' ? Number(line[`${what}_qty`]) : 0;
/**
 * With 5 sold, 2 damaged and billed, and 1 lost but not billed, the billed quantity is 7.
 */
const billedQty = (line: Row) => round3(Number(line.sold_qty) + charged(line, 'damaged') + charged(line, 'shrinkage'));

/** Works out what a count comes to: all is added up and then rounded, once. */
export function reckon(row: Row): Row {
  const lines: Row[] = row.lines;
  // Rounding once can differ from adding up the rounded lines: three lines of 0.335 show 0.34
  // each, yet the total is 1.005 and becomes 1.01, not 1.02.
  const value = (qty: (line: Row) => number) => cents(sum(lines, (line) => qty(line) * Number(line.unit_price)));
  for (const line of lines) {
    line.line_total = dec(cents(billedQty(line) * Number(line.unit_price)));
    // A line that was not counted keeps its expected quantity as the new balance.
    line.new_balance = line.counted_qty ?? line.expected_qty;
  }
  const total = value(billedQty);
  // Payment is capped at the bill, so the remainder does not go below zero: 100 handed over for a
  // bill of 80 counts as 80. No payment counts as 0.
  const paid = Math.min(total, cents(Number(row.paid_now ?? 0)));
  // Writes the sums into the row that was passed in and returns that same object.
  return Object.assign(row, {
    billed_total: dec(total),
    sold_total: dec(value((line) => Number(line.sold_qty))),
    paid_effective: dec(paid),
    remaining: dec(round2(total - paid)),
    extra_total: dec(value((line) => Number(line.extra_qty))),
  });
}

/** A count as every answer tells it. */
export function showSettlement({ tables, books }: Company, row: Row) {
  const customer = find(tables.customers, row.customer_id);
  const { count_approval: approval_required, auto_refill, refill_locked } = tables.consignmentSettings[0];
  const { debt_amount: customer_debt, credit_limit = null } = books.customers.settled(customer);
  // The refill's status is read from the placement each time, so it follows a later delivery or
  // cancellation.
  const refill = tables.placements.find((one) => one.doc_no === row.extra_placement_no);
  // The order of the spread matters: the nulls come first so that each field is present, the row
  // then replaces those it has, and the refill status comes last so that the row cannot override
  // it.
  return {
    approval_required,
    auto_refill,
    refill_locked,
    customer_debt,
    credit_limit,
    attachments: [],
    extra_source_location_id: null,
    extra_source_location_name: null,
    return_location_id: null,
    return_location_name: null,
    paid_now: null,
    paid_method: null,
    cash_location_id: null,
    cash_location_name: null,
    due_date: null,
    expected_method: null,
    decided_at: null,
    extra_placement_no: null,
    refill_warning: null,
    sales_order_id: null,
    sales_order_no: null,
    return_transfer_no: null,
    reject_reason: null,
    cancel_reason: null,
    ...row,
    extra_placement_status: refill?.status ?? null,
  };
}

/** Goods leave the warehouse for a shop that takes them. `short` names the lines of which it takes less. */
export function deliverPlacement({ tables, books }: Company, placement: Row, short: readonly Row[] = []): Row {
  const { locations, products, stores } = tables;
  const from = placement.source_location_id ?? locations[0].id;
  const store = find(stores, placement.location_id);
  // Works on copies, so the placement keeps its old lines if a refusal follows.
  const lines: Row[] = placement.lines.map((line: Row) => {
    // A line that is not named in `short` is taken in full. A named quantity of 0 is kept and
    // means that the line is left behind.
    const taken = short.find((one) => one.line_id === line.id)?.qty ?? line.qty;
    if (!(Number(taken) >= 0 && Number(taken) <= Number(line.qty))) refuse(422, 'bad_qty', 'Say düzgün deyil.');
    return { ...line, qty: String(taken) };
  });
  // Lines with 0 stay on the document but move no goods.
  const taken = lines.filter((line) => Number(line.qty) > 0);
  if (taken.length === 0) refuse(422, 'nothing_taken', 'Heç nə götürülmür.');
  // Has to come before the loop, so that a shortage is met before the first line has been moved.
  books.stock.mustHave(from, taken as never);
  const { id: placement_id, doc_no } = placement;
  for (const { product_id, qty, unit_price } of taken) {
    const what = { product_id, location_id: from, ref_doc_no: doc_no, counterparty: placement.customer_name };
    books.stock.move({ ...what, delta: -qty, reason: 'consignment_out' });
    // Puts the goods on deposit with the document's own price and the placement's id, which ties
    // the lots to this paper.
    books.deposits.place(store, find(products, product_id), Number(qty), { placement_id, doc_no, unit_price });
  }
  // Lines and totals now show what was taken: of 10 pieces with 7 accepted, the placement says 7,
  // and the earlier 10 is no longer kept on it.
  return Object.assign(placement, { lines, status: 'posted', delivered_at: now(), ...totalsOf(lines) });
}
export const totalsOf = (lines: readonly Row[]) => ({
  total_qty: String(round3(sum(lines, (line) => line.qty))),
  total_value: dec(cents(sum(lines, (line) => line.qty * line.unit_price))),
});

/**
 * Books a count: the goods leave the shelf; what was sold becomes an order with its debt and payment, what comes back lies
 * in the warehouse, and the refill is on its way. `decisions` tell what becomes of damaged and lost goods, by line.
 */
export function postSettlement(
  company: Company,
  row: Row,
  by: Pick<Person, 'name'>,
  decisions: readonly Row[] = [],
): Row {
  const { tables, books } = company;
  const { customers, settlements } = tables;
  // Decisions come before reckon, because choosing 'bill' raises the billed quantity and with it
  // the total. A decision that is left out keeps what the line already says.
  for (const { id, damaged_action, shrinkage_action } of decisions) {
    const line = find(row.lines as Row[], id);
    if (damaged_action) line.damaged_action = damaged_action;
    if (shrinkage_action) line.shrinkage_action = shrinkage_action;
  }
  const lines: Row[] = row.lines;
  // The shelf is read again at posting, since goods may have moved after the count was made.
  const shelf = books.deposits.shelf({ store_id: row.location_id });
  for (const line of lines) {
    const there = shelf.find((one) => one.product_id === line.product_id)?.on_hand ?? 0;
    const gone = ['sold', 'returned', 'damaged', 'shrinkage'].map((what) => Number(line[`${what}_qty`]));
    // Both sides are rounded to the same precision, or a sum like 0.1 + 0.2 would seem larger than
    // 0.3. All lines are checked before any goods are taken.
    if (round3(sum(gone, Number)) > round3(there)) refuse(409, 'deposit_changed', 'Depozit saydan sonra dəyişib.');
  }
  reckon(row);
  const customer = find(customers, row.customer_id);
  const papers = { doc_no: row.doc_no };
  // Zero quantities write no move. The count's number goes with every move, and cancelSettlement
  // undoes the deposit book by that number.
  const take = (line: Row, qty: number, kind: string) => {
    if (qty > 0) books.deposits.take(row.location_id, line.product_id, qty, `consignment_${kind}`, papers);
  };
  // Billed damage and loss leave as part of the sale, and only the unbilled rest goes under its
  // own kind, so nothing is taken twice. With 5 sold, 1 returned, 2 damaged and billed, and 1 lost
  // but not billed, the moves are 7, 1, 0 and 1, which makes 9.
  for (const line of lines) {
    take(line, billedQty(line), 'sale');
    take(line, Number(line.returned_qty), 'return');
    take(line, Number(line.damaged_qty) - charged(line, 'damaged'), 'damaged');
    take(line, Number(line.shrinkage_qty) - charged(line, 'shrinkage'), 'shrinkage');
  }

  sell(company, row, customer);
  // Runs before refill, so goods that come back to the warehouse the refill is drawn from can
  // already be sent out again.
  bringBack(company, row);
  refill(company, row);
  // The row must already be in the list: for an unknown row indexOf gives -1, and splice would
  // then remove the last count instead.
  settlements.splice(settlements.indexOf(row), 1);
  settlements.unshift(row); // the latest count stands first
  find(tables.stores, row.location_id).next_reconcile_date = null; // the next one is reckoned from it
  return Object.assign(row, { status: 'posted', decided_at: now(), decided_by_name: by.name });
}

/** The order of what was sold or charged, its debt, and the payment that was taken in the shop. */
function sell(company: Company, row: Row, customer: Row) {
  const { tables, books, people } = company;
  const sold: Row[] = row.lines.filter((line: Row) => billedQty(line) > 0);
  // A count with nothing billed gets no order, debt or payment.
  if (sold.length === 0) return;
  const lines = sold.map((line) => {
    const { product_id, unit_price } = line;
    return { id: crypto.randomUUID(), product_id, unit_price, qty: billedQty(line) };
  });
  const paid = Number(row.paid_effective);
  const agent = people.find((one) => one.id === row.created_by);
  // The total stands after the lines from fillLines, so the order carries exactly the sum that
  // reckon worked out.
  const order = newOrder(customer, {
    id: crypto.randomUUID(),
    doc_no: nextNo(tables.salesOrders, 'SF'),
    status: 'confirmed',
    source: 'expeditor',
    expeditor_type: 'van_sale',
    created_by: row.created_by,
    goods_out: true,
    due_date: row.due_date ?? day(),
    payment_terms: Number(row.remaining) > 0 ? 'credit' : row.paid_method,
    approval_required: false,
    ...fillLines(tables.products, lines),
    total: row.billed_total,
  });
  tables.salesOrders.unshift(order);
  Object.assign(row, { sales_order_id: order.id, sales_order_no: order.doc_no });
  const orders = ordersOf(company);
  const debt = orders.owe(order);
  // The two parts make up the whole bill: 50 paid of 80 gives 50 by the chosen method and 30 on
  // credit. A part of 0 is left out.
  const tenders = [
    { type: row.paid_method, amount: paid },
    { type: 'credit', amount: Number(row.remaining) },
  ];
  orders.writeSale(
    order,
    tenders.filter((one) => one.amount > 0),
    agent ?? null,
  );
  // The order is completed even when part of it is still owed; the debt written above carries the
  // rest.
  orders.reach(order, 'completed', { action: 'complete', by: agent });
  if (paid <= 0) return;
  // count_no links the payment to the count, and cancelSettlement finds it again by this field.
  const payment = books.customers.receive(customer, paid, {
    id: crypto.randomUUID(),
    doc_date: day(),
    method: row.paid_method,
    count_no: row.doc_no,
    collector_id: row.created_by,
    taken_by_name: agent?.name ?? null,
    cash_location_id: row.cash_location_id,
  });
  // Sets the payment against the debt of this very order.
  books.customers.pay(payment, [{ debt_id: debt.id, amount: paid }]);
  const own = row.paid_method === 'cash' ? books.money.kassaOf({ id: row.created_by })?.id : books.money.bank();
  // A location named on the count wins, then the agent's own till for cash or the bank for other
  // methods, and last the drawer of the second location.
  const to = row.cash_location_id ?? own ?? books.money.drawerOf(tables.locations[1].id);
  books.money.move({ to, amount: paid, kind: 'payment', doc_no: payment.doc_no, title: customer.name });
}

/**
 * Books only the warehouse side of a return; postSettlement has already taken these goods off the
 * shelf.
 */
function bringBack({ tables, books }: Company, row: Row) {
  const lines = row.lines.filter((line: Row) => Number(line.returned_qty) > 0);
  if (lines.length === 0) return;
  // The return location is needed only when something comes back, so it is looked up after the
  // empty case.
  const to = find(tables.locations, row.return_location_id);
  tables.consignmentTransfers ??= [];
  const doc_no = nextNo(tables.consignmentTransfers, 'KK');
  for (const { product_id, returned_qty } of lines) {
    const what = { product_id, location_id: to.id, ref_doc_no: doc_no, counterparty: row.customer_name };
    books.stock.move({ ...what, delta: Number(returned_qty), reason: 'consignment_transfer_in' });
  }
  tables.consignmentTransfers.unshift({
    id: crypto.randomUUID(),
    doc_no,
    transfer_date: day(),
    created_at: now(),
    from_location_id: row.location_id,
    from_location_name: row.location_name,
    to_location_id: to.id,
    to_location_name: to.name,
    lines: lines.map(({ product_id, product_name, returned_qty: qty }: Row) => ({ product_id, product_name, qty })),
  });
  row.return_transfer_no = doc_no;
}

/** What the shop gets for what was sold, as far as the warehouse has it. */
function refill({ tables, books }: Company, row: Row) {
  const wanted: Row[] = row.lines.filter((line: Row) => Number(line.extra_qty) > 0);
  if (wanted.length === 0) return;
  const from = find(tables.locations, row.extra_source_location_id);
  const lines = wanted.map((line) => {
    const { product_id, product_name, unit_price, extra_qty } = line;
    // Sends no more than the stock holds: 10 wanted with 6 there sends 6 and leaves 4 short. A
    // negative stock counts as 0.
    const qty = Math.min(Number(extra_qty), Math.max(0, books.stock.qty(product_id, from.id)));
    return { id: crypto.randomUUID(), product_id, product_name, unit_price, qty: String(qty), short: extra_qty - qty };
  });
  const cut = lines.filter((line) => line.short > 0);
  // Set before the early return below, so the warning is there even when nothing at all can be
  // sent.
  if (cut.length > 0)
    row.refill_warning = cut.map((line) => `${line.product_name} (−${round3(line.short)})`).join(', ');
  const sent = lines.filter((line) => Number(line.qty) > 0).map(({ short: _, ...line }) => line);
  if (sent.length === 0) return;
  const doc_no = nextNo(tables.placements, 'KY');
  // No stock is moved here. The placement waits in transit, and its goods leave the warehouse only
  // when deliverPlacement runs on it.
  tables.placements.unshift({
    id: crypto.randomUUID(),
    doc_no,
    status: 'in_transit',
    placement_date: day(),
    created_by: row.created_by,
    location_id: row.location_id,
    location_name: row.location_name,
    customer_name: row.customer_name,
    source_location_id: from.id,
    source_location_name: from.name,
    lines: sent,
    ...totalsOf(sent),
  });
  row.extra_placement_no = doc_no;
}

/** Takes a booked count back, with every paper that has come of it. A refill that was delivered stays in the shop. */
export function cancelSettlement(company: Company, row: Row, by: Pick<Person, 'name'>, reason: string): Row {
  const { tables, books } = company;
  const { payments, receivables, salesOrders, sales, placements, moneyMoves } = tables;
  // When the deposit book finds nothing to undo under this number, the goods have to be put back
  // by hand in the loop below.
  const isTold = !books.deposits.undo(row.doc_no); // of the past weeks the books know the result only
  for (const { product_id, returned_qty, expected_qty, counted_qty, unit_price } of row.lines as Row[]) {
    // What the count took off the shelf is the gap between expected and counted: 12 expected and 9
    // counted puts 3 back, at the line's price.
    const back = round3(expected_qty - counted_qty);
    if (isTold && back > 0) {
      const [store, product] = [find(tables.stores, row.location_id), find(tables.products, product_id)];
      books.deposits.place(store, product, back, { doc_no: row.doc_no, unit_price });
    }
    const what = { product_id, location_id: row.return_location_id, ref_doc_no: row.doc_no };
    // Returned goods had gone into the warehouse, so they leave it again as the shop gets them
    // back.
    if (Number(returned_qty) > 0) {
      books.stock.move({ ...what, delta: -returned_qty, reason: 'consignment_transfer_out' });
    }
  }
  const payment = payments.find((one) => one.count_no === row.doc_no);
  // Looked up before the payment is undone, because the money move is found through the payment's
  // number.
  const paid = payment && moneyMoves.find((one) => one.doc_no === payment.doc_no);
  if (payment) books.customers.undo(payment);
  // The refund comes out of the same place that received the money, and for the same amount.
  if (paid) books.money.move({ from: paid.to, amount: Number(paid.amount), kind: 'refund', doc_no: paid.doc_no });
  const order = salesOrders.find((one) => one.id === row.sales_order_id);
  // Order, debt and sale are linked by ids; each step is skipped when its paper does not exist, as
  // with a count that billed nothing.
  const debt = receivables.find((one) => one.id === order?.debt_id);
  if (order) ordersOf(company).reach(order, 'cancelled', { action: 'cancel', by, reason });
  if (debt) receivables.splice(receivables.indexOf(debt), 1);
  const sale = sales.find((one) => one.id === order?.completed_sale_id);
  if (sale) sales.splice(sales.indexOf(sale), 1);
  // Called only after the payment, debt and sale are gone, so that the customer is settled without
  // them.
  books.customers.settled(find(tables.customers, row.customer_id));
  const refill = placements.find((one) => one.doc_no === row.extra_placement_no);
  // Cancelling a refill that is still on its way also frees its goods, since only placements in
  // transit count as promised.
  if (refill?.status === 'in_transit') refill.status = 'cancelled';
  return Object.assign(row, { status: 'cancelled', cancel_reason: reason });
}

/*
 * Lets an agent ask to take goods back from a shop's deposit and lets the office approve or reject
 * the request. Each request is checked against what stands on the shelf less what other pending
 * requests already ask for, and is then kept in `depositReturns`. With approval switched on it
 * waits as pending; otherwise it is booked at once. Booking, through either path, takes the goods
 * off the deposit, puts them into the warehouse stock and marks the request approved.
 */
import type { Company } from '../company';
import { body, type Ctx, find, need, nextNo, now, type Row, refuse, sum } from '../kit';

/** Goods on deposit that an agent wants to take back, and what the office decides. */
export function depositReturnRequests({ app, tables, books, people }: Company) {
  const { customers, depositReturns, locations, products, stores, settings } = tables;
  // Only an explicit false turns approval off; a setting that is absent still means approval. It
  // is read on each call, so a change applies to the next request.
  const byApproval = () => settings[0].deposit_return_approval !== false;

  // A product without a row on the shelf counts as zero, so asking for it is refused.
  const onShelf = (store: string, product: string) =>
    books.deposits.shelf({ store_id: store }).find((row) => row.product_id === product)?.on_hand ?? 0;
  // Only pending requests count here. Approved ones have already left the shelf through `book`,
  // and counting them too would subtract the goods twice.
  const askedFor = (store: string, product: string) =>
    sum(
      depositReturns
        .filter((row) => row.status === 'pending' && row.store_id === store)
        .flatMap((row) => row.lines as Row[])
        .filter((line) => line.product_id === product),
      (line) => line.qty,
    );
  /** The goods go into the warehouse. */
  function book(request: Row, by: string | null) {
    const { doc_no, customer_name: counterparty, store_id, warehouse_id: location_id, lines } = request;
    // This loop runs to its end before the first movement, so a refusal here leaves deposit and
    // stock as they were.
    for (const { product_id, qty } of lines as Row[])
      if (onShelf(store_id, product_id) < Number(qty)) refuse(409, 'exceeds_deposit', 'Depozitdə bu qədər mal yoxdur.');
    for (const { product_id, qty } of lines as Row[]) {
      // Both movements carry the same document number and quantity, so what leaves the deposit can
      // be matched to what enters the warehouse.
      books.deposits.take(store_id, product_id, Number(qty), 'consignment_return', { doc_no });
      const what = { product_id, location_id, ref_doc_no: doc_no, counterparty };
      books.stock.move({ ...what, delta: Number(qty), reason: 'consignment_return' });
    }
    // The status changes last: a request refused above stays as it was and can still be decided.
    Object.assign(request, { status: 'approved', decided_at: now(), decided_by_name: by });
  }

  app.post('/field/customers/:id/deposit-return-requests', async (c) => {
    const me = need(c, 'consignment.manage');
    const customer = find(customers, c.req.param('id'));
    const { resubmit_of, ...sent } = await body(c);
    const store = find(stores, sent.store_id);
    for (const { product_id, qty } of sent.lines as Row[]) {
      const [on_deposit, pending] = [onShelf(store.id, product_id), askedFor(store.id, product_id)];
      // With 10 on deposit and 4 pending, 6 passes and 7 is refused. The small allowance absorbs
      // floating-point error in the subtraction. The negated comparison also refuses a quantity
      // that is not a number.
      if (!(Number(qty) > 0) || Number(qty) > on_deposit - pending + 0.0005)
        refuse(409, 'exceeds_deposit', 'Depozitdə bu qədər mal yoxdur.', { product_id, on_deposit, pending });
    }
    const request: Row = {
      id: crypto.randomUUID(),
      doc_no: nextNo(depositReturns, 'KQ'),
      status: 'pending',
      ...sent,
      customer_id: customer.id,
      customer_name: customer.name,
      store_name: store.name,
      warehouse_name: find(locations, sent.warehouse_id).name,
      placement_doc_no:
        books.deposits.lines({ store_id: store.id }).find((lot) => lot.placement_id === sent.placement_id)
          ?.placement_doc_no ?? null,
      lines: (sent.lines as Row[]).map((line) => {
        const { name_az: product_name, sku = null } = find(products, line.product_id);
        return { ...line, product_name, sku };
      }),
      created_by: me.id,
      requested_by_name: me.name,
      created_at: now(),
      requested_at: now(),
    };
    // Booking comes before the request joins the list, so a refused booking leaves no request
    // behind.
    if (!byApproval()) book(request, me.name);
    depositReturns.unshift(request);
    // The replaced request keeps its status and only gains a pointer to its successor. An absent
    // or unknown id matches nothing and is ignored.
    const replaced = depositReturns.find((row) => row.id === resubmit_of);
    if (replaced) Object.assign(replaced, { resubmitted_by_id: request.id, resubmitted_by_doc_no: request.doc_no });
    return c.json(request, 201);
  });
  app.get('/field/deposit-return-requests/mode', (c) => {
    need(c);
    return c.json({ approval: byApproval() });
  });

  // The row is spread last, so a name stored with the request wins; the lookup serves rows that
  // lack one.
  const show = (row: Row) => ({
    requested_by_name: people.find((one) => one.id === row.created_by)?.name ?? null,
    ...row,
  });
  app.get('/consignment/return-requests', (c) => {
    need(c, 'consignment.view', 'consignment.returns.approve');
    return c.json(depositReturns.filter((row) => row.status === c.req.query('status')).map(show));
  });
  app.get('/consignment/return-requests/:id', (c) => {
    need(c, 'consignment.view', 'consignment.returns.approve');
    return c.json(show(find(depositReturns, c.req.param('id'))));
  });
  // Both decisions pass through here, which keeps an approved request from being booked a second
  // time.
  const waiting = (c: Ctx) => {
    const request = find(depositReturns, c.req.param('id'));
    if (request.status !== 'pending') refuse(409, 'invalid_state', 'Sorğu artıq cavablandırılıb.');
    return request;
  };
  app.post('/consignment/return-requests/:id/approve', (c) => {
    const me = need(c, 'consignment.returns.approve');
    const request = waiting(c);
    // The shelf may have shrunk since the request was made, so `book` checks it again; on refusal
    // the request stays pending.
    book(request, me.name);
    return c.json(request);
  });
  app.post('/consignment/return-requests/:id/reject', async (c) => {
    const me = need(c, 'consignment.returns.approve');
    const { reason } = await body(c);
    if (!reason?.trim()) refuse(422, 'reason_required', 'Səbəbi yazın.');
    const decided = { decided_at: now(), decided_by_name: me.name };
    // The state is checked after the body has been read, with no waiting between check and write,
    // so another decision cannot slip in between.
    return c.json(Object.assign(waiting(c), { status: 'rejected', reject_reason: reason, ...decided }));
  });
}

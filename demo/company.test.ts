import { createCompany } from './createCompany';
import { day, mustBe, type Row, resource, uuid } from './kit';
import { ean13 } from './story/goods';

let company: ReturnType<typeof createCompany>;
beforeEach(() => {
  company = createCompany({ products: 120 });
});

/** One of the people at a phone: what they call is answered with the status and the body. */
function phoneOf(key: string) {
  const person = company.people.find((p) => p.key === key)!;
  const { access_token, refresh_token } = company.sessions.open(person);
  const call = async (line: string, sent?: object, headers: Record<string, string> = {}): Promise<[number, any]> => {
    const [method, path] = line.split(' ');
    const request = new Request(`http://company.test/api${path}`, {
      method,
      headers: { Authorization: `Bearer ${access_token}`, 'Content-Type': 'application/json', ...headers },
      ...(sent && { body: JSON.stringify(sent) }),
    });
    const answer = await company.fetch(request);
    return [answer.status, answer.headers.get('Content-Type')?.includes('json') ? await answer.json() : null];
  };
  return Object.assign(call, { refresh_token, person });
}

test('a list is read in pages that hold each row once, and is searched without regard to letters', async () => {
  const call = phoneOf('owner');
  const { length } = company.tables.products;
  const limit = Math.ceil(length / 3);
  const starts = [0, limit, 2 * limit];
  const pages = await Promise.all(starts.map((offset) => call(`GET /products?limit=${limit}&offset=${offset}`)));
  expect(pages.map(([, p]) => [p.items.length, p.total, p.has_more])).toEqual([
    [limit, length, true],
    [limit, length, true],
    [length - 2 * limit, length, false],
  ]);
  expect(new Set(pages.flatMap(([, p]) => p.items.map((row: Row) => row.id))).size).toBe(length);
  const [, found] = await call(`GET /products?q=${encodeURIComponent('SUD pasterize 1,5%')}`);
  expect(found.items.map((row: Row) => row.name_az)).toEqual(['Pasterizə olunmuş süd «Göygöl» 1,5% 0,5 l']);
});

test('a resource lists, makes, changes, deletes and acts, each for those who may', async () => {
  const papers: Row[] = [0, 1, 2, 3].map((i) => ({
    id: uuid(`paper ${i}`),
    doc_no: `SL-${2000 + i}`,
    note: `Sənəd ${i}`,
    doc_date: day(-i),
    status: i % 2 ? 'posted' : 'draft',
    active: i !== 2,
  }));
  resource(company.app, '/papers', papers, {
    read: ['stock.read'],
    write: ['stock.adjust'],
    search: ['note'],
    filters: ['status'],
    date: 'doc_date',
    activeOnly: true,
    required: ['note'],
    number: 'SL',
    more: (found) => ({ count: found.length }),
    actions: { post: (row) => (mustBe(row, 'draft'), { status: 'posted' }) },
  });
  const [manager, clerk, cashier] = ['manager', 'clerk', 'cashier'].map(phoneOf);
  const notes = async (query: string) => (await clerk(`GET /papers?${query}`))[1].items.map((p: Row) => p.note);
  expect(await notes('status=all')).toEqual(['Sənəd 0', 'Sənəd 1', 'Sənəd 3']);
  expect(await notes('status=draft&include_inactive=true')).toEqual(['Sənəd 0', 'Sənəd 2']);
  expect(await notes(`date_from=${day(-1)}&q=sened`)).toEqual(['Sənəd 0', 'Sənəd 1']);

  expect((await cashier('GET /papers'))[0]).toBe(403);
  expect((await clerk('POST /papers', { note: 'x' }))[0]).toBe(403);
  expect(await manager('POST /papers', { note: ' ' })).toEqual([
    422,
    { detail: [expect.objectContaining({ loc: ['body', 'note'] })] },
  ]);
  const [, made] = await manager('POST /papers', { note: 'Yeni', status: 'draft', active: true });
  expect(made.doc_no).toBe('SL-2004');
  const path = `/papers/${made.id}`;
  await manager(`PUT ${path}`, { note: 'Düzəldilmiş' });
  expect((await manager(`POST ${path}/post`))[1]).toMatchObject({ note: 'Düzəldilmiş', status: 'posted' });
  expect(await manager(`POST ${path}/post`)).toEqual([
    409,
    { detail: expect.objectContaining({ code: 'wrong_status' }) },
  ]);
  expect([(await manager(`DELETE ${path}`))[0], (await clerk(`GET ${path}`))[0]]).toEqual([204, 404]);
});

test('a write that is sent again, even at the same moment, happens once and gets the same answer', async () => {
  const call = phoneOf('agent');
  const payment = { client_ref: uuid('payment'), amount: '4.20', customer_id: uuid('customer 0'), method: 'cash' };
  const pay = (headers = {}) => call('POST /field-payments', payment, headers);
  const [first, second] = await Promise.all([pay(), pay()]);
  expect(second).toEqual(first);
  expect(await pay({ 'X-Captured-At': '2026-01-02T03:04:05.000Z' })).toEqual(first);
  expect(company.tables.payments.filter((row) => row.amount === payment.amount)).toHaveLength(1);

  const queued = { 'X-Captured-At': '2026-01-02T03:04:05.000Z' };
  for (const name of ['A-1', 'A-1', 'A-2']) await phoneOf('owner')('POST /brands', { name }, queued);
  expect(company.tables.received.map((row) => row.name)).toEqual(['A-1', 'A-2']);

  company.sessions.expire();
  expect((await pay())[0]).toBe(401);
});

test('a refused write may be tried again, and a record can be changed more than once', async () => {
  const call = phoneOf('owner');
  company.faults.next({ kind: 'status', status: 422, match: 'POST /brands' });
  const brand = { id: uuid('brand new'), name: 'Yeni' };
  expect((await call('POST /brands', brand))[0]).toBe(422);
  expect((await call('POST /brands', brand))[0]).toBe(201);
  for (const name of ['Bir', 'İki']) await call(`PUT /brands/${brand.id}`, { ...brand, name });
  expect((await call(`GET /brands/${brand.id}`))[1].name).toBe('İki');
});

test.each([
  [{ kind: 'status', status: 409, code: 'over_limit' }, 'answers 409', 0],
  [{ kind: 'drop' }, 'fails', 1],
  [{ kind: 'dead' }, 'fails', 0],
  [{ kind: 'hang' }, 'is silent', 0],
  [{ kind: 'delay', ms: 5 }, 'answers 201', 1],
  [{ kind: 'html' }, 'answers 200', 0],
  [{ kind: 'expire' }, 'answers 401', 0],
  [{ kind: 'replace' }, 'answers 401', 0],
] as const)('after the fault %j the server %s', async (fault, outcome, stored) => {
  const call = phoneOf('agent');
  await call('POST /demo/faults', { ...fault, match: '/field-payments' });
  const before = company.tables.payments.length;
  expect((await call('GET /healthz'))[0]).toBe(200); // not the call that is meant
  const answer = call('POST /field-payments', { customer_id: uuid('customer 0'), amount: 5 }).then(
    ([status]) => `answers ${status}`,
    () => 'fails',
  );
  const silence = new Promise((resolve) => setTimeout(resolve, 300, 'is silent'));
  expect(await Promise.race([answer, silence])).toBe(outcome);
  expect(company.tables.payments).toHaveLength(before + stored);
});

test('an access token lives two minutes, a refresh token works once', async () => {
  const call = phoneOf('agent');
  const start = Date.now();
  const clock = jest.spyOn(Date, 'now').mockReturnValue(start + 110_000);
  expect((await call('GET /auth/me'))[0]).toBe(200);
  clock.mockReturnValue(start + 130_000);
  expect((await call('GET /auth/me'))[0]).toBe(401);
  const refresh = () => call('POST /auth/refresh', { refresh_token: call.refresh_token });
  expect([(await refresh())[0], (await refresh())[0]]).toEqual([200, 401]);
  clock.mockRestore();
});

test('a sale, a payment and a return stand in the same books, whichever list is asked', async () => {
  const [owner, cashier] = ['owner', 'cashier'].map(phoneOf);
  const { customers, locations, products } = company.tables;
  const shop = locations[1].id;
  const customer = customers.find((one) => one.status === 'active' && !one.overdue_days && one.available_credit > 400)!;
  const product = products.find((one) => company.books.stock.qty(one.id, shop) > 20)!;
  const look = async () => {
    const [, card] = await owner(`GET /customer-card/${customer.id}`);
    const [, { items }] = await owner(`GET /inventory/products/${product.id}/movements?location_id=${shop}`);
    const [, places] = await owner('GET /cash/locations/balances');
    const [, { rows }] = await owner('GET /ar/debts');
    const owed = rows.find((row: Row) => row.customer_id === customer.id)?.debt ?? '0.00';
    expect([card.totals.debt, (await owner(`GET /customers/${customer.id}`))[1].debt_amount]).toEqual([owed, owed]);
    expect(Number(items[0].balance)).toBe(company.books.stock.qty(product.id, shop));
    const drawer = places.find((row: Row) => row.shop_location_id === shop && row.kind === 'drawer');
    return [owed, items[0].balance, drawer.balance].map(Number);
  };
  await cashier('POST /shifts/open', { location_id: shop, opening_float: 100 });
  const start = await look();
  const since = async () => (await look()).map((figure, i) => Math.round((figure - start[i]) * 100) / 100);

  const line = { product_id: product.id, qty: 3, unit_price: 20, line_total: 60 };
  const tenders = [...[25, 5].map((amount) => ({ type: 'cash', amount })), { type: 'credit', amount: 30 }];
  const amounts = { subtotal: 60, discount_total: 0, grand_total: 60, points_to_redeem: 0 };
  const sent = { id: uuid('a sale'), location_id: shop, customer_id: customer.id, lines: [line], tenders, ...amounts };
  const [, sale] = await cashier('POST /sales', sent);
  expect(await since()).toEqual([30, -3, 30]);
  const cash_location_id = company.books.money.drawerOf(shop);
  await owner('POST /customer-payments', { customer_id: customer.id, amount: start[0] + 10, cash_location_id });
  expect(await since()).toEqual([20 - start[0], -3, 40 + start[0]]);
  const lines = [{ sale_line_id: sale.lines[0].id, qty: 1, line_total: 20 }];
  await owner(`POST /sales/${sale.id}/return`, { lines, refund_method: 'cash' });
  expect(await since()).toEqual([20 - start[0], -2, 20 + start[0]]);
  await owner(`POST /sales/${sale.id}/return`, { lines, refund_method: 'credit' });
  expect(await since()).toEqual([0 - start[0], -1, 20 + start[0]]);
  expect((await owner('GET /credit-notes'))[1].items[0]).toMatchObject({ customer_id: customer.id, amount: '20.00' });
});

test('goods on deposit are the same by shop, by delivery and by movement', async () => {
  const [customer] = company.tables.customers;
  const owner = phoneOf('owner');
  const [, { totals, deposit }] = await owner(`GET /customer-card/${customer.id}`);
  const [, { lines }] = await owner(`GET /consignment/customers/${customer.id}/deposit-lines`);
  const [, { items }] = await owner(`GET /customers/${customer.id}/consignment/movements`);
  const total = (rows: Row[], field: string) => rows.reduce((all, row) => all + Number(row[field]), 0);
  expect(Number(totals.deposit_qty)).toBeGreaterThan(0);
  expect([total(deposit, 'on_hand'), total(lines, 'remaining'), total(items, 'delta')]).toEqual(
    Array(3).fill(Number(totals.deposit_qty)),
  );
  for (const row of lines) {
    expect(row.placed - row.sold - row.returned - row.written_off).toBe(Number(row.remaining));
  }
});

test('a count that needs no approval is booked at once: shelf, sale, debt, money, return and refill', async () => {
  const { tables, books } = company;
  const call = phoneOf('agent');
  tables.consignmentSettings[0].count_approval = false;
  const [main] = tables.locations;
  const store = tables.stores.at(-1)!;
  for (const row of tables.settlements) if (row.location_id === store.id) row.status = 'posted';
  const customer = tables.customers.find((one) => one.id === store.customer_id)!;
  const [, draft] = await call('POST /consignment/settlements', { location_id: store.id });
  expect((await call('POST /consignment/settlements', { location_id: store.id }))[1].id).toBe(draft.id);
  const [line] = draft.lines;
  const [kassa, there] = [books.money.kassaOf(phoneOf('agent').person)!.id, Number(line.expected_qty)];
  const state = () => ({
    shelf: books.deposits.shelf({ store_id: store.id }).find((row) => row.product_id === line.product_id)?.on_hand ?? 0,
    stock: books.stock.qty(line.product_id, main.id),
    debt: Number(books.customers.settled(customer).current_balance),
    cash: books.money.balance(kassa),
  });
  const before = state();
  const counted = { counted_qty: there - 3, returned_qty: 1, damaged_qty: 1, shrinkage_qty: 0, extra_qty: 1 };
  const path = `/consignment/settlements/${draft.id}`;
  const places = { return_location_id: main.id, extra_source_location_id: main.id };
  await call(`PATCH ${path}`, {
    ...places,
    paid_now: '0.10',
    paid_method: 'cash',
    lines: [{ id: line.id, ...counted }],
  });
  const [, posted] = await call(`POST ${path}/submit`);
  const price = Number(line.unit_price);
  expect(posted).toMatchObject({
    status: 'posted',
    billed_total: price.toFixed(2),
    extra_placement_status: 'in_transit',
  });
  expect(state()).toEqual({
    shelf: there - 3,
    stock: before.stock + 1,
    debt: expect.closeTo(before.debt + price - 0.1, 2),
    cash: expect.closeTo(before.cash + 0.1, 2),
  });
  const refill = tables.placements.find((row) => row.doc_no === posted.extra_placement_no)!;
  await call(`POST /consignment/placements/${refill.id}/deliver`, {});
  expect(state()).toMatchObject({ shelf: there - 2, stock: before.stock });

  const cancelled = await phoneOf('owner')(`POST ${path}/cancel`, { reason: 'Səhv mağaza' });
  expect(cancelled).toEqual([200, expect.objectContaining({ status: 'cancelled', attachments: [] })]);
  expect(state()).toEqual({ ...before, shelf: there + 1, stock: before.stock - 1 }); // the refill stays
});

test('a neighbour on the same server sees nothing of the company', async () => {
  await phoneOf('owner')('POST /brands', { name: 'Gizli' });
  expect((await phoneOf('neighbour')('GET /brands?q=gizli'))[1].total).toBe(0);
  expect((await phoneOf('manager')('GET /brands?q=gizli'))[1].total).toBe(1);
});

test('the goods look like those of a shop and are the same at every start', () => {
  const { products, categories } = createCompany().tables;
  expect(products.length).toBeGreaterThanOrEqual(3000);
  expect(new Set(products.map((p) => p.name_az)).size).toBe(products.length);
  expect(products.slice(100).filter((p) => p.barcode && ean13(p.barcode.slice(0, 12)) !== p.barcode)).toEqual([]);
  const depth = (id: string | null): number => (id ? 1 + depth(categories.find((row) => row.id === id)!.parent_id) : 0);
  expect(new Set(products.slice(0, 300).map((p) => depth(p.category_id)))).toEqual(new Set([3]));
  const now = new Date().toISOString();
  const offers = products.filter((p) => p.promo_price);
  const states = offers.map((p) => (p.promo_until < now ? 'past' : p.promo_from > now ? 'future' : 'current'));
  expect(new Set(states)).toEqual(new Set(['past', 'current', 'future']));
  expect(company.tables.products[7].id).toBe(products[7].id);
});

test('what a customer owes is the same on all papers, and only an editor orders', async () => {
  const signIn = async (phone: string) => {
    const sent = { method: 'POST', body: JSON.stringify({ phone, password: 'tarquen' }) };
    const { access_token } = await (
      await company.fetch(new Request('http://company.test/api/portal/auth/login', sent))
    ).json();
    return (path: string, body?: object) =>
      company.fetch(
        new Request(`http://company.test/api/portal${path}`, {
          headers: { Authorization: `Bearer ${access_token}` },
          ...(body && { method: 'POST', body: JSON.stringify(body) }),
        }),
      );
  };
  const [viewer, editor] = [await signIn('+994552223344'), await signIn('+994554445566')];
  const [{ debt }, { total_outstanding }] = [
    await (await viewer('/summary')).json(),
    await (await viewer('/invoices')).json(),
  ];
  expect([debt, Number(debt) > 0]).toEqual([total_outstanding, true]);

  const order = { lines: [{ product_id: uuid('product 0'), qty: 3 }] };
  expect((await viewer('/orders', order)).status).toBe(403);
  const waiting = async () => (await phoneOf('owner')('GET /approvals/inbox'))[1].portal_orders;
  const before = await waiting();
  const made = await (await editor('/orders', order)).json();
  expect([made.lines[0].qty, await waiting()]).toEqual(['3', before + 1]);
});

test('a courier who has not left yet takes along what the order says now, and collects it in manats', async () => {
  const call = phoneOf('owner');
  const order = company.tables.salesOrders.find((one) => one.status === 'confirmed' && one.source === 'office')!;
  Object.assign(order, { delivery_method: 'courier', currency_code: 'USD', fx_rate: '1.7' });
  await call(`POST /sales-orders/${order.id}/courier`, { address: 'Nizami 5' });
  const [{ product_id }] = order.lines;
  const lines = [{ product_id, qty: '2', unit_price: '9.00', discount_amount: '3.00' }];
  await call(`PUT /sales-orders/${order.id}`, { lines, payment_terms: 'cash' });
  const carried = company.tables.deliveries.find((one) => one.id === order.delivery_id);
  expect(carried).toMatchObject({ lines: [{ product_id, qty: '2' }], amount_to_collect: '25.50' });
});

test('an export that was edited comes back in as changes', async () => {
  const headers = { Authorization: `Bearer ${company.sessions.open(company.people[0]).access_token}` };
  const at = 'http://company.test/api/products';
  const exported = await (await company.fetch(new Request(`${at}/export.xlsx?q=plombir`, { headers }))).blob();
  const send = async (file: Blob, name: string) => {
    const body = new FormData();
    body.append('file', file, name);
    const answer = await company.fetch(new Request(`${at}/import`, { method: 'POST', headers, body }));
    return [answer.status, await answer.json()];
  };
  expect(await send(exported, 'a.xlsx')).toMatchObject([200, { total_rows: 2, inserted: 0, updated: 2 }]);
  const rows = (...lines: string[]) => new Blob([['name_az,barcode,sale_price', ...lines].join('\n')]);
  expect(await send(rows('"Süd 2,5%",4600000000001,2.50'), 'b.csv')).toMatchObject([200, { inserted: 1 }]);
  expect(company.tables.products.at(-1)).toMatchObject({ name_az: 'Süd 2,5%', sale_price: '2.50' });
  expect(await send(rows('Səhv,,iki manat'), 'c.csv')).toMatchObject([
    422,
    { detail: { errors: [{ row: 2, field: 'sale_price' }] } },
  ]);
});

/*
 * Registers the /portal routes on the company's app: sign-in by password or by code, then orders,
 * payments, invoices, catalogue, deposit goods, a summary and users. A successful sign-in goes
 * through open, which stores a fresh token for the person; the remaining routes call me, which
 * finds that person again or ends the request with 401. Orders, payments and users are built once
 * when portal runs and then changed in memory, while goods and deposit rows are derived from
 * tables.products on each call.
 */
import { randomUUID } from 'node:crypto';
import type { Company } from './company';
import { at, body, type Ctx, day, dec, find, now, Refusal, type Row, refuse, uuid } from './kit';
import { CODE, PASSWORD, PORTAL_PEOPLE, type PortalPerson } from './people';

/** The portal of the trade customers, with tokens of its own. */
export function portal({ app, tables }: Company) {
  const tokens = new Map<string, PortalPerson>();
  const passwords = new Map(PORTAL_PEOPLE.map((p) => [p.id, PASSWORD]));
  const challenges = new Map<string, PortalPerson>();
  // Keeps only the digits, so that '+12 (3)' and '12-3' both become '123' and byPhone matches a
  // number however it is typed.
  const digits = (phone: unknown) => String(phone).replace(/\D/g, '');
  const byPhone = (phone: unknown) => PORTAL_PEOPLE.find((p) => digits(p.phone) === digits(phone));
  const open = (person: PortalPerson) => {
    const access_token = randomUUID();
    tokens.set(access_token, person);
    return { access_token };
  };
  const me = (c: Ctx): PortalPerson => {
    // The slice drops the seven characters of 'Bearer '. A missing header falls back to an empty
    // string, which open never stores as a token, so the request ends with 401.
    const person = tokens.get((c.req.header('Authorization') ?? '').slice(7));
    if (!person) throw new Refusal(401, { code: 'not_signed_in' });
    return person;
  };

  app.post('/portal/auth/login', async (c) => {
    const { phone, password } = await body(c);
    const person = byPhone(phone);
    if (!person || passwords.get(person.id) !== password) throw new Refusal(401, 'bad_login');
    return c.json(open(person));
  });
  app.post('/portal/auth/otp/request', async (c) => {
    const person = byPhone((await body(c)).phone);
    if (!person) throw new Refusal(404, 'Bu nömrə ilə müştəri yoxdur.');
    const challenge_id = randomUUID();
    challenges.set(challenge_id, person);
    return c.json({ challenge_id });
  });
  app.post('/portal/auth/otp/verify', async (c) => {
    const { challenge_id, code } = await body(c);
    const person = challenges.get(challenge_id);
    if (!person || code !== CODE) throw new Refusal(401, 'Kod yanlışdır.');
    return c.json(open(person));
  });
  app.post('/portal/auth/change-password', async (c) => {
    const person = me(c);
    const { current_password, new_password } = await body(c);
    if (passwords.get(person.id) !== current_password) refuse(400, 'wrong_password', 'Cari şifrə yanlışdır.');
    passwords.set(person.id, new_password);
    person.mustChange = false;
    return c.body(null, 204);
  });
  app.get('/portal/me', (c) => {
    const { id, phone, name, perms, role, mustChange } = me(c);
    return c.json({ customer_user_id: id, phone, name, perms, portal_role: role, must_change_password: mustChange });
  });

  // Only the first 60 active products are used. The seeded orders take positions 0 to 17 and the
  // deposit 20 to 25, so the two draw on different goods.
  const goods = () => tables.products.filter((p) => p.active).slice(0, 60);
  const line = (p: Row, qty: number) => ({
    product_id: p.id,
    product_name: p.name_az,
    qty,
    unit_price: dec(Number(p.sale_price)),
    line_total: dec(Number(p.sale_price) * qty),
  });
  const orders: Row[] = ['submitted', 'confirmed', 'handed_to_expeditor', 'completed', 'rejected', 'cancelled'].map(
    (status, i) => {
      // Each order takes the next three goods with quantities 2, 3 and 4: for i = 2 these are
      // positions 6, 7 and 8. With too few goods the slice is shorter or empty, and the total
      // still starts from 0.
      const lines = goods()
        .slice(i * 3, i * 3 + 3)
        .map((p, n) => line(p, n + 2));
      // The times follow from i. For i = 3 the order is created at at(-9), decided and handed over
      // at at(-8) and received at at(-7), while i = 0 is still undecided and has null for all
      // three later times.
      return {
        id: uuid(`portal order ${i}`),
        doc_no: `SF-${2300 + i}`,
        status,
        lines,
        total: dec(lines.reduce((sum, l) => sum + Number(l.line_total), 0)),
        created_at: at(-i * 3),
        decided_at: i ? at(-i * 3 + 1) : null,
        handed_at: i === 2 || i === 3 ? at(-i * 3 + 1) : null,
        received_at: i === 3 ? at(-i * 3 + 2) : null,
        expeditor_name: i > 1 ? 'Rəşad Həsənov' : null,
        reject_reason: status === 'rejected' ? 'Anbarda qalmayıb' : null,
        can_cancel: status === 'submitted',
      };
    },
  );
  // Builds lines and total for a new order as well as a changed one. The client supplies
  // product_id and qty, but name and price come from tables.products.
  const fill = async (c: Ctx) => {
    const { lines } = await body(c);
    const filled = lines.map((l: Row) => line(find(tables.products, l.product_id), l.qty));
    return { lines: filled, total: dec(filled.reduce((sum: number, l: Row) => sum + Number(l.line_total), 0)) };
  };
  // The comma expression runs me(c) first and drops its result; without a valid token it throws
  // before any data is read. Several routes below use the same pattern.
  app.get('/portal/orders', (c) => c.json((me(c), orders)));
  app.get('/portal/orders/:id', (c) => c.json((me(c), find(orders, c.req.param('id')))));
  app.post('/portal/orders', async (c) => {
    me(c);
    // fill settles before unshift runs, so a failure there leaves the list as it was. The number
    // uses the length before the insert: with the six seeded orders the first new one is SF-2312.
    // The order goes to the front, which is why orders[0] is the answer.
    orders.unshift({
      id: randomUUID(),
      doc_no: `SF-${2306 + orders.length}`,
      status: 'submitted',
      created_at: now(),
      can_cancel: true,
      ...(await fill(c)),
    });
    return c.json(orders[0], 201);
  });
  app.put('/portal/orders/:id', async (c) =>
    c.json((me(c), Object.assign(find(orders, c.req.param('id')), await fill(c)))),
  );
  app.post('/portal/orders/:id/cancel', (c) => {
    me(c);
    Object.assign(find(orders, c.req.param('id')), { status: 'cancelled', can_cancel: false });
    return c.body(null, 204);
  });

  const payments: Row[] = ['pending', 'confirmed', 'confirmed'].map((status, i) => ({
    id: uuid(`portal payment ${i}`),
    doc_ref: `ÖD-${510 + i}`,
    date: day(-i * 5),
    method: i ? 'cash' : 'transfer',
    expeditor_name: 'Rəşad Həsənov',
    amount: dec(120 + i * 35),
    status,
    confirmed_at: i ? at(-i * 5) : null,
  }));
  app.get('/portal/payments', (c) => {
    me(c);
    const status = c.req.query('status') ?? 'all';
    return c.json(payments.filter((p) => status === 'all' || p.status === status));
  });
  app.post('/portal/payments/:id/confirm', (c) =>
    c.json((me(c), Object.assign(find(payments, c.req.param('id')), { status: 'confirmed', confirmed_at: now() }))),
  );
  app.get('/portal/invoices', (c) => {
    me(c);
    const rows = [
      ['QF-881', 480, 480, 'paid'],
      ['QF-902', 350, 100, 'partially_paid'],
      ['QF-917', 212.4, 0, 'overdue'],
    ].map(([doc_no, amount, paid, status]) => ({
      id: uuid(String(doc_no)),
      doc_no,
      amount: dec(Number(amount)),
      paid_amount: dec(Number(paid)),
      outstanding: dec(Number(amount) - Number(paid)),
      status,
    }));
    // This fixed total has to match the rows above: 0 + 250 + 212.40 = 462.40. The debt in
    // /portal/summary repeats it, so a changed amount has to be carried into both places.
    return c.json({ rows, total_outstanding: '462.40' });
  });
  app.get('/portal/catalog', (c) =>
    c.json(
      (me(c),
      goods().map((p, i) => ({
        product_id: p.id,
        name: p.name_az,
        price: p.sale_price,
        currency: 'AZN',
        unit: p.unit,
        image_url: null,
        available_qty: i % 7 === 3 ? null : String((i * 13) % 90),
      }))),
    ),
  );
  const deposit = () =>
    goods()
      .slice(20, 26)
      .map((p, i) => ({
        store_id: uuid('deposit store'),
        store_name: '«Bərəkət» Market',
        product_id: p.id,
        product_name: p.name_az,
        on_hand: String(4 + i),
        unit_price: p.sale_price,
        value: dec((4 + i) * Number(p.sale_price)),
      }));
  const totals = () => ({
    qty: String(deposit().reduce((sum, r) => sum + Number(r.on_hand), 0)),
    value: dec(deposit().reduce((sum, r) => sum + Number(r.value), 0)),
  });
  app.get('/portal/deposit-stock', (c) => c.json((me(c), deposit())));
  app.get('/portal/deposit-stock/totals', (c) => c.json((me(c), totals())));
  app.get('/portal/summary', (c) => {
    me(c);
    const sold = deposit()
      .slice(0, 2)
      .map((r) => ({
        date: day(-1),
        doc_no: 'KS-77',
        product_name: r.product_name,
        qty: '2',
        unit_price: r.unit_price,
        amount: dec(2 * Number(r.unit_price)),
      }));
    // payments_pending_confirm is counted on each call, so it drops from 1 to 0 once the pending
    // payment is confirmed; debt and the month's sales are fixed figures.
    return c.json({
      debt: '462.40',
      deposit: totals(),
      month: {
        from: `${day().slice(0, 7)}-01`,
        name: 'Bu ay',
        sales: '1840.00',
        approved_pending: { count: 1, total: '212.40' },
      },
      payments_pending_confirm: payments.filter((p) => p.status === 'pending').length,
      sold_from_deposit: sold,
      sold_since_last_login: sold.slice(0, 1),
      prev_login_at: at(-2),
    });
  });

  const users: Row[] = PORTAL_PEOPLE.map((p) => ({
    id: p.id,
    phone: p.phone,
    name: p.name,
    portal_role: p.role,
    is_active: true,
  }));
  const temporary = () => `Tq-${randomUUID().slice(0, 6)}`;
  app.get('/portal/users', (c) => c.json((me(c), users)));
  app.post('/portal/users', async (c) => {
    me(c);
    const user = { id: randomUUID(), is_active: true, ...(await body(c)) };
    // The row is stored as it is; temp_password is added only to the copy that goes out in the
    // answer.
    users.push(user);
    return c.json({ ...user, temp_password: temporary() }, 201);
  });
  app.patch('/portal/users/:id', async (c) => {
    me(c);
    const { reset_password, ...change } = await body(c);
    Object.assign(find(users, c.req.param('id')), change);
    return c.json(reset_password ? { temp_password: temporary() } : {});
  });
}

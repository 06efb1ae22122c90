/*
 * Serves the portal from the company's shared tables, so an order placed or a payment confirmed
 * here changes those tables themselves. Sign-in puts a user row into tokens under a new token;
 * need turns the token back into that row and checks the permission a route asks for. own then
 * narrows a table to the rows of that user's customer, and show or payment gives a row the shape
 * the client receives.
 */
import { randomUUID } from 'node:crypto';
import { digits } from '../auth';
import { isMoney } from '../books/ledger';
import type { Company } from '../company';
import {
  at,
  body,
  type Ctx,
  day,
  dec,
  done,
  find,
  mustBe,
  nextNo,
  now,
  Refusal,
  type Row,
  refuse,
  sum,
  uuid,
} from '../kit';
import { CODE, PORTAL_PEOPLE } from '../people';
import { ordersOf } from '../sales/orderBook';
import { fillLines, newOrder } from '../story/orders';
import { portalCars } from './cars';
import { passwordOf, setPassword, temporary } from './passwords';

/**
 * Every portal_role has to be a key here: need calls includes on the entry and would throw a
 * TypeError for an unknown role. /portal/me sends the same list to the client.
 */
const PERMS: Record<string, string[]> = {
  viewer: [],
  editor: ['portal.order'],
  admin: ['portal.order', 'portal.users.manage'],
};
const ENDED = ['completed', 'rejected', 'cancelled'];
const MONTHS = 'yanvar,fevral,mart,aprel,may,iyun,iyul,avqust,sentyabr,oktyabr,noyabr,dekabr'.split(',');

/** The portal of the trade customers, with sessions of its own. */
export function portal(company: Company) {
  const { app, tables, books } = company;
  const papers = [tables.salesOrders, tables.stores, tables.receivables, tables.payments];
  // Finds an active customer with no row in any of the four tables, which gives the people marked
  // second a portal without history. The search runs once, so those tables have to be filled
  // before portal is called.
  const isNew = ({ id, status }: Row) =>
    status === 'active' && !papers.some((rows) => rows.some((row) => row.customer_id === id));
  const [first, second] = [tables.customers[0], tables.customers.find(isNew)];
  tables.portalUsers = [
    ...PORTAL_PEOPLE.map(({ key, second: isSecond, ...user }) => ({
      ...user,
      customer_id: (isSecond ? second : first)?.id,
      is_active: true,
    })),
    {
      id: uuid('portal left'),
      customer_id: first.id,
      name: 'Rauf Quliyev',
      phone: '+994556667788',
      portal_role: 'viewer',
      must_change_password: false,
      is_active: false,
    },
  ];
  const users = tables.portalUsers;
  const tokens = new Map<string, Row>();
  const challenges = new Map<string, Row>();

  const byPhone = (phone: unknown) => users.find((user) => user.is_active && digits(user.phone) === digits(phone));
  const open = (user: Row) => {
    const access_token = randomUUID();
    tokens.set(access_token, user);
    return { access_token };
  };
  const need = (c: Ctx, perm?: string): Row => {
    const user = tokens.get((c.req.header('Authorization') ?? '').slice(7));
    // The token leads to the live user row, so setting is_active to false also shuts out sessions
    // that are already open.
    if (!user?.is_active) throw new Refusal(401, { code: 'not_signed_in' });
    // Without perm, being signed in is enough. An editor passes 'portal.order' but gets 403 for
    // 'portal.users.manage', and a viewer gets 403 for both.
    if (perm && !PERMS[user.portal_role].includes(perm)) refuse(403, 'forbidden', 'Bu əməliyyata icazəniz yoxdur.');
    return user;
  };

  app.post('/portal/auth/login', async (c) => {
    const { phone, password } = await body(c);
    const user = byPhone(phone);
    if (!user || passwordOf(user) !== password) throw new Refusal(401, 'Telefon və ya şifrə yanlışdır.');
    return c.json(open(user));
  });
  app.post('/portal/auth/otp/request', async (c) => {
    const user = byPhone((await body(c)).phone);
    if (!user) throw new Refusal(404, 'Bu nömrə ilə müştəri yoxdur.');
    const challenge_id = randomUUID();
    challenges.set(challenge_id, user);
    return c.json({ challenge_id });
  });
  app.post('/portal/auth/otp/verify', async (c) => {
    const { challenge_id, code } = await body(c);
    const user = challenges.get(challenge_id);
    if (!user || code !== CODE) throw new Refusal(401, 'Kod yanlışdır.');
    // A challenge is good for one sign-in; after a wrong code it stays in the map, so the user can
    // try again.
    challenges.delete(challenge_id);
    return c.json(open(user));
  });
  app.post('/portal/auth/change-password', async (c) => {
    const user = need(c);
    const { current_password, new_password } = await body(c);
    if (passwordOf(user) !== current_password) refuse(400, 'wrong_password', 'Cari şifrə yanlışdır.');
    setPassword(user, new_password);
    user.must_change_password = false;
    return done(c);
  });
  app.get('/portal/me', (c) => {
    const { id, is_active, ...user } = need(c);
    return c.json({ customer_user_id: id, perms: PERMS[user.portal_role], ...user });
  });

  // ---------------------------------------------------------------- orders

  /** What belongs to the customer whose person asks. */
  const own = (user: Row, rows: Row[]) => rows.filter((row) => row.customer_id === user.customer_id);
  // step_times holds a time for a step that was reached; a missing one becomes null. can_cancel
  // tests the same status that the cancel route demands through mustBe.
  const show = ({ id, doc_no, status, total, created_at, step_times, expeditor_name, reject_reason, lines }: Row) => ({
    id,
    doc_no,
    status,
    total,
    created_at,
    expeditor_name,
    reject_reason,
    lines,
    decided_at: step_times.confirmed ?? null,
    handed_at: step_times.handed_to_expeditor ?? null,
    received_at: step_times.expeditor_received ?? null,
    can_cancel: status === 'submitted',
  });
  const ordered = async (c: Ctx) => {
    // Lines whose quantity is zero, negative or not a number are dropped, and a missing list
    // counts as empty. Quantities 0 and 3 leave one line; 0 alone ends in 422. Only product_id and
    // qty are passed on to fillLines, each line under a new id.
    const lines: Row[] = ((await body(c)).lines ?? []).filter((line: Row) => Number(line.qty) > 0);
    if (lines.length === 0) refuse(422, 'empty_order', 'Sifariş boşdur.');
    return fillLines(
      tables.products,
      lines.map(({ product_id, qty }) => ({ id: randomUUID(), product_id, qty })),
    );
  };
  app.get('/portal/orders', (c) => c.json(own(need(c), tables.salesOrders).map(show)));
  app.get('/portal/orders/:id', (c) => c.json(show(find(own(need(c), tables.salesOrders), c.req.param('id')))));
  app.post('/portal/orders', async (c) => {
    const { customer_id } = need(c, 'portal.order');
    const order = newOrder(find(tables.customers, customer_id), {
      id: randomUUID(),
      doc_no: nextNo(tables.salesOrders, 'SF'),
      ...(await ordered(c)),
    });
    tables.salesOrders.unshift(order);
    return c.json(show(order), 201);
  });
  app.put('/portal/orders/:id', async (c) => {
    const order = find(own(need(c, 'portal.order'), tables.salesOrders), c.req.param('id'));
    mustBe(order, 'submitted');
    return c.json(show(Object.assign(order, await ordered(c), { version: order.version + 1 })));
  });
  app.post('/portal/orders/:id/cancel', (c) => {
    const order = find(own(need(c, 'portal.order'), tables.salesOrders), c.req.param('id'));
    mustBe(order, 'submitted');
    Object.assign(order, { status: 'cancelled', step_index: -1 });
    return done(c);
  });
  /** The customer agrees to what the office has changed in his order. */
  app.post('/portal/orders/:id/accept-change', (c) => {
    const user = need(c, 'portal.order');
    const order = find(own(user, tables.salesOrders), c.req.param('id'));
    mustBe(order, 'awaiting_customer');
    return c.json(show(ordersOf(company).reach(order, 'accepted', { by: { name: user.name } })));
  });
  app.get('/portal/catalog', (c) => {
    need(c);
    // Quantities at the first location by product_id. A product without a row there shows '0',
    // while every seventh one from index 3 (3, 10, 17) shows null whatever the stock.
    const inMain = new Map(
      tables.stock
        .filter((row) => row.location_id === tables.locations[0].id)
        .map((row) => [row.product_id, row.qty_on_hand]),
    );
    return c.json(
      tables.products
        .filter((p) => p.active)
        .map((p, i) => ({
          product_id: p.id,
          name: p.name_az,
          price: p.sale_price,
          currency: 'AZN',
          unit: p.unit,
          image_url: p.image_url,
          available_qty: i % 7 === 3 ? null : String(inMain.get(p.id) ?? 0),
        })),
    );
  });

  // ---------------------------------------------------------------- debts, payments and goods on deposit

  app.get('/portal/invoices', (c) => {
    // A debt due today is not yet overdue, since due_date must lie before day(). A paid row stays
    // paid whatever its date. With an amount of 350 and 100 paid, outstanding comes to 250.
    const rows = own(need(c), tables.receivables).map(({ id, doc_no, amount, paid_amount, status, due_date }) => ({
      id,
      doc_no,
      amount,
      paid_amount,
      outstanding: dec(amount - paid_amount),
      status: status !== 'paid' && due_date < day() ? 'overdue' : status,
    }));
    return c.json({ rows, total_outstanding: dec(sum(rows, (row) => row.outstanding)) });
  });
  const payment = ({
    id,
    doc_no,
    created_at,
    method,
    amount,
    taken_by_name,
    confirm_status,
    customer_confirmed_at,
  }: Row) => ({
    id,
    method,
    amount,
    doc_ref: doc_no,
    date: created_at,
    expeditor_name: taken_by_name,
    status: confirm_status,
    confirmed_at: customer_confirmed_at,
  });
  // The status filter has to follow map(payment), because only there does confirm_status become
  // status.
  app.get('/portal/payments', (c) => {
    const { status = 'all' } = c.req.query();
    return c.json(
      own(need(c), tables.payments)
        .filter(isMoney)
        .map(payment)
        .filter((row) => status === 'all' || row.status === status),
    );
  });
  app.post('/portal/payments/:id/confirm', (c) => {
    const paid = find(own(need(c), tables.payments), c.req.param('id'));
    if (paid.confirm_status !== 'pending') refuse(409, 'already_confirmed', 'Bu ödəniş artıq təsdiqlənib.');
    return c.json(payment(Object.assign(paid, { confirm_status: 'confirmed', customer_confirmed_at: now() })));
  });

  const deposit = ({ customer_id }: Row) => books.deposits.shelf({ customer_id });
  const totals = (user: Row) => ({
    qty: String(sum(deposit(user), (row) => row.on_hand)),
    value: dec(sum(deposit(user), (row) => row.value)),
  });
  app.get('/portal/deposit-stock', (c) => c.json(deposit(need(c))));
  app.get('/portal/deposit-stock/totals', (c) => c.json(totals(need(c))));

  app.get('/portal/summary', (c) => {
    const user = need(c);
    const { customer_id } = user;
    const orders = own(user, tables.salesOrders).filter((order) => order.entry_date.slice(0, 7) === day().slice(0, 7));
    const completed = orders.filter((order) => order.status === 'completed');
    // Confirmed but not yet ended. 'completed' is in ENDED, so no order counts both here and in
    // the month's sales.
    const approved = orders.filter((order) => order.step_times.confirmed && !ENDED.includes(order.status));
    // The three latest sales from the deposit. A sale carries a negative delta, so the sign is
    // turned round: delta -4 at a price of 2.5 gives a quantity of 4 and an amount of 10.
    const sold = books.deposits
      .moves({ customer_id })
      .filter((move) => move.kind === 'consignment_sale')
      .sort((a, b) => b.ts.localeCompare(a.ts))
      .slice(0, 3)
      .map(({ ts, doc_no, product_name, delta, lot_id }) => {
        const unit_price = books.deposits.priceOf(lot_id);
        const what = { date: ts.slice(0, 10), doc_no, product_name, qty: String(-delta), unit_price };
        return { ...what, amount: dec(-delta * Number(unit_price)) };
      });
    const prev_login_at = at(-21);
    // MONTHS counts from 0, so month 03 reads index 2, 'mart'. sold_since_last_login compares
    // dates without the time, so a sale on the day of prev_login_at counts, and it looks only at
    // the three sales in sold.
    return c.json({
      debt: find(tables.customers, customer_id).debt_amount,
      deposit: totals(user),
      month: {
        from: `${day().slice(0, 7)}-01`,
        name: MONTHS[Number(day().slice(5, 7)) - 1],
        sales: dec(sum(completed, (order) => order.total)),
        approved_pending:
          approved.length > 0 ? { count: approved.length, total: dec(sum(approved, (order) => order.total)) } : null,
      },
      payments_pending_confirm: own(user, tables.payments).filter((row) => row.confirm_status === 'pending').length,
      sold_from_deposit: sold,
      sold_since_last_login: sold.filter((row) => row.date >= prev_login_at.slice(0, 10)),
      prev_login_at,
    });
  });

  portalCars(company, need);

  // ---------------------------------------------------------------- the customer's own people

  const colleagues = (c: Ctx) => {
    // Checks the permission and sets the bounds: a user of another customer is not among the rows
    // that PATCH searches.
    const { customer_id } = need(c, 'portal.users.manage');
    return users.filter((user) => user.customer_id === customer_id);
  };
  app.get('/portal/users', (c) => c.json(colleagues(c)));
  app.post('/portal/users', async (c) => {
    const { customer_id } = need(c, 'portal.users.manage');
    const { phone, name = null, portal_role } = await body(c);
    // Compares with the users of all customers, inactive ones too, because byPhone identifies a
    // user by the phone alone.
    if (users.some((user) => digits(user.phone) === digits(phone))) refuse(409, 'phone_taken', 'Bu nömrə artıq var.');
    const user = { id: randomUUID(), customer_id, phone, name, portal_role, is_active: true };
    users.push(user);
    // temporary has to get the row that was pushed, not a copy, as the password is kept in a
    // WeakMap under that object. It also sets must_change_password, but after ...user has been
    // spread, so the stored row has the flag and the answer does not.
    return c.json({ ...user, ...temporary(user) }, 201);
  });
  app.patch('/portal/users/:id', async (c) => {
    const user = find(colleagues(c), c.req.param('id'));
    const { reset_password, ...change } = await body(c);
    // Changes the row in place, so open sessions and the stored password, both tied to this
    // object, stay with it.
    Object.assign(user, change);
    return c.json(reset_password ? temporary(user) : {});
  });
}

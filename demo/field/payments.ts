import type { Company } from '../company';
import {
  at,
  body,
  type Ctx,
  day,
  dayOf,
  dec,
  find,
  may,
  mustBe,
  need,
  nextNo,
  notFound,
  now,
  type Row,
  uuid,
} from '../kit';
import type { Person } from '../people';

const APPROVAL_MIN = 300;
/** A customer's signature as a picture. */
export const SIGNATURE =
  'iVBORw0KGgoAAAANSUhEUgAAAHgAAAAoAQMAAAAPJKxmAAAABlBMVEX///8RGCdvNzcLAAAA/klEQVR42r2RTUoDQRCFX1HQvfECgoeYA0zGq9QqS40Eks0oLXMALxDvkL2QTC6QE4zDHCDgMgaCWDVl/BnX2jR0f/26mlevgb8YlH4yD7n+zYMjdAO9w9Yh6DSm1jmSldKSXj85CJDhzvlaGUwrenPenScIo0DmtkZPEiTeL6hyPuaSl/GxOtk+rJHnccHM094jPUgGWutuZlhvXiBn40vVJ97DWBDKvZa3jdImdZmg3DNTe9HrdYFw1PaofU6mo5DQdFRRM3OHxanvuep6h0UbphVwo1z6G/0tjQK3qtfq1PSo+hzOuNKNxWGL6R+BRqu2D/oKuA/wOyf813gHz7NMVpz9zBgAAAAASUVORK5CYII=';

/** Where money that an agent has taken lies: cash in his kassa, if no place was named. */
const placeOf = ({ books: { money } }: Company, row: Row): string | undefined =>
  row.cash_location_id ??
  (row.method === 'cash' ? money.kassaOf({ id: row.collector_id })?.id : money.general(row.method));

/** Money that an agent has taken. A larger sum waits for the office; a smaller one pays the oldest debts at once. */
export function takeFieldPayment(company: Company, me: Person, sent: Row | Record<string, any>): Row {
  const { tables, books } = company;
  const customer = find(tables.customers, sent.customer_id);
  const amount = Number(sent.amount);
  const waits = amount > APPROVAL_MIN;
  const fields: Row = {
    id: crypto.randomUUID(),
    kind: waits ? 'request' : 'payment',
    status: waits ? 'pending' : 'recorded',
    method: sent.method,
    note: sent.note ?? null,
    signature_png: sent.signature_png ?? null,
    signer_name: sent.signer_name ?? null,
    unsigned_reason: sent.unsigned_reason ?? null,
    cash_location_id: sent.cash_location_id ?? null,
    collector_id: me.id,
    taken_by_name: me.name,
    created_at: sent.taken_at ?? now(),
    confirm_status: 'pending',
    customer_confirmed_at: null,
    history: [
      { at: now(), by_name: me.name, action: 'create', old: null, new: { amount: dec(amount), method: sent.method } },
    ],
  };
  if (waits) {
    const row: Row = {
      customer_id: customer.id,
      customer_name: customer.name,
      doc_no: nextNo(tables.payments, 'OD'),
      amount: dec(amount),
      available_balance: '0.00',
      shares: [],
      ...fields,
    };
    tables.payments.unshift(row);
    return row;
  }
  const row = books.customers.receive(customer, amount, fields);
  books.customers.payOldest(row);
  books.money.move({
    to: placeOf(company, row),
    amount,
    kind: 'payment',
    title: customer.name,
    doc_no: row.doc_no,
  });
  return row;
}

/** What agents take from customers: payments, requests for the office's approval, and wishes to change one. */
export function fieldPayments(company: Company) {
  const { app, tables, books, people } = company;
  const { customers, payments } = tables;
  const agent = people.find((person) => person.key === 'agent') as Person;
  const changes: Row[] = [];
  tables.paymentChanges = changes;

  // A week of the agent's work, with everything that can have become of a payment.
  const own = customers.filter((row) => row.expeditor_id === agent.id);
  const made = [
    [0, 640, 'cash', 'pending'],
    [0, 120.5, 'cash', 'recorded'],
    [-1, 815, 'transfer', 'pending'],
    [-1, 88, 'card', 'recorded', { signature_png: null, unsigned_reason: 'Mağazanın sahibi yerində deyildi' }],
    [-2, 420, 'cash', 'rejected', { reject_reason: 'Məbləğ qəbzlə uyğun gəlmir' }],
    [-3, 64.2, 'cash', 'cancelled'],
    [-4, 150, 'cash', 'recorded', { edited: true }],
    [-8, 75.4, 'cash', 'recorded', { day_closed: true }],
  ] as const;
  made.forEach(([ago, amount, method, status, more], i) => {
    const customer = own[i % own.length] ?? customers[i];
    const kind = ['pending', 'rejected'].includes(status) ? 'request' : 'payment';
    payments.push({
      id: uuid(`field payment ${i}`),
      kind,
      status,
      method,
      customer_id: customer.id,
      customer_name: customer.name,
      doc_no: `OD-${1801 + i}`,
      amount: dec(amount),
      available_balance: '0.00',
      shares: [],
      signature_png: SIGNATURE,
      signer_name: 'Əli',
      unsigned_reason: null,
      note: null,
      collector_id: agent.id,
      taken_by_name: agent.name,
      created_at: [at(ago, `1${i}:20`), now()].sort()[0],
      confirm_status: 'confirmed',
      customer_confirmed_at: null,
      cash_location_id: null,
      history: [],
      ...more,
    });
    if (ago < 0 || method !== 'cash' || status !== 'recorded') return; // the kassa began the day with what came before
    const { doc_no, created_at } = payments[payments.length - 1];
    const to = books.money.kassaOf(agent)?.id;
    books.money.move({ to, amount, kind: 'payment', title: customer.name, doc_no, created_at });
  });

  const wish = (row: Row) => changes.filter((change) => change.payment_id === row.id).at(-1) ?? null;
  const show = (c: Ctx, row: Row): Row => {
    const me = need(c);
    const isMine = row.collector_id === me.id;
    const live = ['pending', 'recorded', 'approved'].includes(row.status);
    const change = wish(row);
    return {
      id: row.id,
      kind: row.kind ?? 'payment',
      doc_no: row.doc_no,
      payment_no: null,
      customer_id: row.customer_id,
      customer_name: row.customer_name,
      collector_name: row.taken_by_name ?? null,
      amount: row.amount,
      method: row.method,
      note: row.note ?? null,
      status: row.status ?? 'recorded',
      taken_at: row.created_at,
      signed: Boolean(row.signature_png),
      signer_name: row.signer_name ?? null,
      unsigned_reason: row.unsigned_reason ?? null,
      debt_after: find(customers, row.customer_id).debt_amount,
      can_edit: isMine && live && (row.kind === 'request' || dayOf(row.created_at) >= day(-1)) && !row.day_closed,
      can_request: isMine && live && row.kind !== 'request' && change?.status !== 'pending',
      edited: row.edited ?? false,
      day_closed: row.day_closed ?? false,
      reject_reason: row.reject_reason ?? null,
      pending_change: change,
      history: row.history ?? [],
    };
  };
  const showChange = (c: Ctx, change: Row): Row => ({
    ...show(c, find(payments, change.payment_id)),
    id: change.id,
    kind: 'change',
    change_kind: change.kind,
    status: change.status,
    note: change.reason,
    amount: change.amount,
    method: change.method,
    old_amount: change.old_amount,
    old_method: change.old_method,
    payment_no: change.doc_no,
    can_edit: false,
    can_request: false,
    pending_change: null,
    reject_reason: change.reject_reason ?? null,
  });
  const tell = (c: Ctx, row: Row, action: string, more: object = {}) => {
    row.history = [...(row.history ?? []), { at: now(), by_name: need(c).name, action, old: null, new: null, ...more }];
  };
  const visible = (c: Ctx, row: Row): Row => {
    const me = need(c);
    return row.collector_id === me.id || may(me, 'payment.approve', 'ar.read', 'ar.write') ? row : notFound();
  };
  const requests = () => payments.filter((row) => row.kind === 'request');
  const asked = (c: Ctx, rows = payments) => visible(c, find(rows, c.req.param('id')));

  app.get('/field-payments/settings', (c) =>
    c.json({
      approval: true,
      approval_min: dec(APPROVAL_MIN),
      signature_required: false,
      applies_to_me: need(c).role === 'expeditor',
    }),
  );
  app.get('/field-payments', (c) => {
    need(c, 'payment.approve');
    const waiting = changes.filter((change) => change.status === 'pending').map((change) => showChange(c, change));
    return c.json([
      ...requests()
        .filter((row) => row.status === 'pending')
        .map((row) => show(c, row)),
      ...waiting,
    ]);
  });
  app.post('/field-payments', async (c) => {
    const me = need(c, 'ar.write', 'field.use');
    return c.json(show(c, takeFieldPayment(company, me, await body(c))), 201);
  });
  app.get('/me/payments', (c) => {
    const me = need(c);
    const since = day(-(Number(c.req.query('days')) || 14));
    const rows = payments.filter((row) => row.collector_id === me.id && row.created_at >= since);
    return c.json(rows.sort((a, b) => (a.created_at < b.created_at ? 1 : -1)).map((row) => show(c, row)));
  });
  app.get('/field-payments/:id', (c) => c.json(show(c, asked(c, requests()))));
  app.get('/customer-payments/:id/row', (c) => c.json(show(c, asked(c))));
  app.get('/payment-changes/:id', (c) => c.json(showChange(c, find(changes, c.req.param('id')))));
  app.get('/field-payments/:id/destinations', (c) => {
    need(c, 'payment.approve');
    const row = asked(c, requests());
    const kassa = books.money.kassaOf({ id: row.collector_id });
    const places = tables.moneyNodes.filter((node) => node.active && ['safe', 'bank'].includes(node.kind));
    const options = [kassa, ...places].flatMap((node) =>
      node ? [{ id: node.id, name: node.name, own_kassa: node === kassa }] : [],
    );
    return c.json({ options, default_id: kassa?.id ?? options[0]?.id ?? null });
  });

  const signature = (c: Ctx, row: Row) =>
    row.signature_png
      ? c.body(Buffer.from(row.signature_png, 'base64'), 200, { 'Content-Type': 'image/png' })
      : notFound();
  app.get('/field-payments/:id/signature.png', (c) => signature(c, asked(c, requests())));
  app.get('/customer-payments/:id/signature.png', (c) => signature(c, asked(c)));
  app.get('/payment-changes/:id/signature.png', (c) =>
    signature(c, find(payments, find(changes, c.req.param('id')).payment_id)),
  );

  // ---------------------------------------------------------------- decisions and changes

  const answer = (c: Ctx, row: Row) => c.json(show(c, row));
  app.post('/field-payments/:id/approve', async (c) => {
    need(c, 'payment.approve');
    const row = asked(c, requests());
    mustBe(row, 'pending');
    const { cash_location_id } = await body(c);
    Object.assign(row, { status: 'approved', available_balance: row.amount });
    books.customers.payOldest(row);
    const to = cash_location_id ?? row.cash_location_id ?? books.money.kassaOf({ id: row.collector_id })?.id;
    const { customer_name: title, doc_no } = row;
    row.cash_location_id = to;
    books.money.move({ to, amount: Number(row.amount), kind: 'payment', title, doc_no });
    tell(c, row, 'approve');
    return answer(c, row);
  });
  app.post('/field-payments/:id/reject', async (c) => {
    need(c, 'payment.approve');
    const row = asked(c, requests());
    mustBe(row, 'pending');
    const { reason } = await body(c);
    Object.assign(row, { status: 'rejected', reject_reason: reason });
    tell(c, row, 'reject', { reason });
    return answer(c, row);
  });

  /** What a payment had paid is owed again; the payment itself stays in the lists. */
  function release(row: Row) {
    const place = payments.indexOf(row);
    books.customers.undo(row);
    payments.splice(place, 0, Object.assign(row, { shares: [] }));
  }

  /** Puts other figures into a payment; what is booked already is taken back and booked anew. */
  function edit(row: Row, { amount, method, note }: Record<string, any>) {
    const booked = row.kind !== 'request';
    if (booked) {
      const { customer_name: title, doc_no } = row;
      release(row);
      const more = Number(amount) - Number(row.amount);
      row.cash_location_id = placeOf(company, row); // also when it turns out to be no cash
      books.money.move({
        [more > 0 ? 'to' : 'from']: row.cash_location_id,
        amount: Math.abs(more),
        kind: 'payment',
        title,
        doc_no,
      });
    }
    Object.assign(row, { amount: dec(amount), method, edited: true, ...(note !== undefined && { note }) });
    if (!booked) return;
    Object.assign(row, { available_balance: row.amount, shares: [] });
    books.customers.payOldest(row);
  }
  function cancel(row: Row) {
    if (row.kind !== 'request') {
      release(row);
      const { customer_name: title, doc_no } = row;
      books.money.move({ from: placeOf(company, row), amount: Number(row.amount), kind: 'payment', title, doc_no });
    }
    Object.assign(row, { status: 'cancelled', available_balance: '0.00' });
  }
  const editOwn = async (c: Ctx) => {
    const row = asked(c);
    mustBe(row, 'pending', 'recorded', 'approved');
    const sent = await body(c);
    const old = { amount: row.amount, method: row.method };
    edit(row, sent);
    tell(c, row, 'edit', { old, new: { amount: row.amount, method: row.method }, reason: sent.reason });
    return answer(c, row);
  };
  const cancelOwn = async (c: Ctx) => {
    const row = asked(c);
    mustBe(row, 'pending', 'recorded', 'approved');
    cancel(row);
    tell(c, row, 'cancel', { reason: (await body(c)).reason });
    return answer(c, row);
  };
  app.put('/field-payments/:id', editOwn);
  app.post('/field-payments/:id/cancel', cancelOwn);
  app.post('/customer-payments/:id/edit-own', editOwn);
  app.post('/customer-payments/:id/cancel-own', cancelOwn);

  app.post('/customer-payments/:id/change-request', async (c) => {
    const row = asked(c);
    const sent = await body(c);
    changes.push({
      id: crypto.randomUUID(),
      payment_id: row.id,
      doc_no: row.doc_no,
      status: 'pending',
      kind: sent.kind,
      amount: sent.amount ?? row.amount,
      method: sent.method ?? row.method,
      reason: sent.reason,
      old_amount: row.amount,
      old_method: row.method,
      note: sent.note,
    });
    return answer(c, row);
  });
  const settle = (status: string) => async (c: Ctx) => {
    const change = find(changes, c.req.param('id'));
    const row = find(payments, change.payment_id);
    if (status !== 'withdrawn') need(c, 'payment.approve');
    mustBe(change, 'pending');
    const { reason } = await body(c);
    Object.assign(change, { status, reject_reason: reason ?? null });
    if (status === 'approved') change.kind === 'cancel' ? cancel(row) : edit(row, change);
    tell(c, row, `change_${status}`, { reason });
    return c.json(showChange(c, change));
  };
  app.post('/payment-changes/:id/withdraw', settle('withdrawn'));
  app.post('/payment-changes/:id/approve', settle('approved'));
  app.post('/payment-changes/:id/reject', settle('rejected'));
}

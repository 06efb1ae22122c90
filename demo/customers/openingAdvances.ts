/*
 * Keeps documents for advances paid before the books began, and turns them into payments in the
 * customer ledger. A document starts as a draft, which can be edited, posted or deleted; a posted
 * one can only be reversed, and it then stays in the list. Input from the create and edit
 * endpoints goes through `judge` and `checked` before a row changes, while a dry run uses `judge`
 * alone and saves nothing. Posting creates the ledger payment, and the payment's
 * `opening_advance_id` is the link by which later steps find it. Four example documents are made
 * at start with the same functions that the endpoints use.
 */
import { randomUUID } from 'node:crypto';
import { isClosed } from '../accounting/closing';
import { entryNo } from '../accounting/ledger';
import type { Company } from '../company';
import {
  at,
  body,
  type Ctx,
  choose,
  day,
  dayOf,
  dec,
  done,
  find,
  need,
  nextNo,
  now,
  page,
  type Row,
  refuse,
  sum,
  uuid,
} from '../kit';

type Told = { code: string; message: string };
const READS = ['customers.opening_advance', 'customers.read'];
const WRITES = 'customers.opening_advance';

/** Money that customers had paid before the company kept its books here. */
export function openingAdvances({ app, tables, books }: Company) {
  const { customers, payments } = tables;
  const ledger = books.customers;
  tables.openingAdvances = [];
  const advances = tables.openingAdvances;

  const note = (code: string, message: string): Told => ({ code, message });
  /** What keeps the fields from being saved, and what the user should know. `own`: the document they are for. */
  function judge(sent: Row, own?: Row) {
    const customer = customers.find((one) => one.id === sent.customer_ref);
    // A twin is another document with the same external number. `own` is left out of the search so
    // that a draft being edited does not clash with itself, and a blank number has no twin.
    const twin = sent.external_ref && advances.find((one) => one !== own && one.external_ref === sent.external_ref);
    const errors: Told[] = [];
    if (!customer) errors.push(note('customer_not_found', 'Müştəri tapılmadı'));
    if (!(Number(sent.amount) > 0)) errors.push(note('invalid_amount', 'Məbləğ səhvdir'));
    // The format is tested first because the next two branches compare the date as text and cut
    // the year and month out of it.
    if (!/^\d{4}-\d\d-\d\d$/.test(sent.date ?? '')) errors.push(note('invalid_date', 'Tarix səhvdir'));
    else if (sent.date > day()) errors.push(note('future_date', 'Tarix gələcəkdədir'));
    else if (isClosed(tables, Number(sent.date.slice(0, 4)), Number(sent.date.slice(5, 7))))
      errors.push(note('period_closed', 'Dövr bağlıdır'));
    // What passes without an error matters to the create endpoint: a draft twin of the same
    // customer will be overwritten, and a posted twin with equal amount and date counts as already
    // loaded. If 420 was posted, sending 420.00 with the same date passes, while 400 gives
    // `already_loaded_differs`.
    if (twin && twin.customer_id !== sent.customer_ref) {
      errors.push(note('external_ref_other_customer', 'Xarici nömrə başqa müştəridədir'));
    } else if (twin && (own || twin.status === 'reversed')) {
      errors.push(note('external_ref_exists', 'Xarici nömrə artıq var'));
    } else if (twin?.status === 'posted' && (Number(twin.amount) !== Number(sent.amount) || twin.date !== sent.date)) {
      errors.push(note('already_loaded_differs', 'Keçirilmiş sənəd fərqlidir'));
    }
    const warnings =
      customer && ledger.open(customer).length > 0 ? [note('customer_has_debt', 'Müştərinin borcu var')] : [];
    return { customer, twin, errors, warnings };
  }
  function checked(sent: Row, own?: Row) {
    const { customer, twin, errors } = judge(sent, own);
    if (errors.length > 0) refuse(422, 'validation_failed', 'Məlumatda səhv var', { errors });
    // Picks the accepted fields by name, so a body cannot set `status`, `journals` or the document
    // number. Here `note` is the sent text and hides the helper of that name.
    const { amount, date, note, reference, external_ref } = sent;
    const fields = {
      customer_id: customer?.id,
      customer_name: customer?.name,
      customer_no: customer?.doc_no,
      date,
      note,
      reference,
      external_ref,
      amount: dec(Number(amount)),
    };
    return { twin, fields };
  }

  /** One of the ledger's entries for it: what it has posted, then what took that back. */
  const entry = (row: Row, how: string, date: string) => {
    const id = uuid(`${how} ${row.id}`);
    return { id, doc_no: entryNo(id), date };
  };
  // Does not look at the status itself: callers must pass a draft, or a second payment would be
  // made for the same document. The journal entry carries the advance's own date, while the
  // payment carries the moment of posting.
  function post(row: Row, by: string | null, when = now()) {
    const customer = find(customers, row.customer_id);
    const made = { created_at: when, method: 'opening', opening_advance_id: row.id };
    const payment = ledger.receive(customer, Number(row.amount), { id: randomUUID(), ...made });
    return Object.assign(row, {
      status: 'posted',
      posted_at: when,
      posted_by_name: by,
      payment_doc_no: payment.doc_no,
      journals: [entry(row, 'posted', row.date)],
    });
  }
  const paymentOf = (row: Row) => payments.find((one) => one.opening_advance_id === row.id);

  // `fields` is spread last, so the examples can set their own `created_at`. New rows go to the
  // front, which keeps the latest one first.
  const make = (fields: Row, by: string | null): Row => {
    const row = {
      doc_no: nextNo(advances, 'AA'),
      status: 'draft',
      created_at: now(),
      created_by_name: by,
      journals: [],
      ...fields,
    };
    advances.unshift(row);
    return row;
  };
  const shelfOf = (customer: Row) => books.deposits.value({ customer_id: customer.id });
  const shown = (row: Row) => {
    const customer = ledger.settled(find(customers, row.customer_id)) as Row;
    const [balance, shelf] = [Number(customer.current_balance), shelfOf(customer)];
    const payment = paymentOf(row);
    // The part of the advance already used against debts: 420 with 300 still available gives 120.
    // A draft has no payment and shows 0.00.
    return {
      ...row,
      applied: payment ? dec(payment.amount - payment.available_balance) : '0.00',
      customer_now: { balance: dec(balance), shelf: dec(shelf), net: dec(balance + shelf) },
    };
  };

  const story: [customer: number, amount: number, made: number, note: string | null][] = [
    [18, 150.5, -34, 'Köhnə proqramdan, 12 nömrəli qəbz'],
    [22, 420, -33, null],
    [27, 75, -33, 'İki dəfə yazılıb'],
    [41, 260, -2, 'Müştəri ilə üzləşmə gözlənilir'],
  ];
  const [who, other] = ['Günay Əliyeva', 'Leyla Məmmədova'];
  for (const [n, [customer, amount, made, note]] of story.entries()) {
    const { id, name, doc_no } = customers[customer];
    const fields = { id: uuid(`opening advance ${n}`), created_at: at(made, '11:20'), date: day(made), note };
    const of = { customer_id: id, customer_name: name, customer_no: doc_no, amount: dec(amount) };
    const refs = { reference: n === 0 ? 'Qəbz 12' : null, external_ref: n === 1 ? 'OLD-0417' : null };
    const row = make({ ...fields, ...of, ...refs }, who);
    if (n < 3) post(row, other, at(made + 1, '09:40'));
  }
  // Since `make` puts new rows in front, the four examples now stand in reverse: index 1 is the
  // third one (75) and index 2 the second (420), whose customer is `customers[22]`.
  reverse(advances[1], 'Eyni avans ikinci dəfə yazılıb', who, at(-30, '15:10'));
  const used = paymentOf(advances[2]);
  const debt = ledger.open(customers[22])[0];
  // Pays at most 120 and no more than the debt still lacks: with 300 owed and 250 paid, 50 is
  // used.
  if (used && debt) ledger.pay(used, [{ debt_id: debt.id, amount: Math.min(120, debt.amount - debt.paid_amount) }]);

  // Has to remain a function declaration: the example above calls it before this line, which a
  // `const` would not allow.
  function reverse(row: Row, reason: string, by: string | null, when = now()) {
    const payment = paymentOf(row);
    if (payment) ledger.undo(payment);
    row.journals.push(entry(row, 'reversed', dayOf(when)));
    Object.assign(row, { status: 'reversed', reversed_at: when, reversed_by_name: by, reversal_reason: reason });
  }

  // ---------------------------------------------------------------- endpoints

  const path = '/customers/opening-advances';
  const one = (c: Ctx) => find(advances, c.req.param('id'));
  const draft = (row: Row) => (row.status === 'draft' ? row : refuse(409, 'not_draft'));

  app.get(path, (c) => {
    need(c, ...READS);
    const found = choose(c, advances, {
      search: ['doc_no', 'customer_name', 'customer_no', 'reference', 'external_ref', 'note'],
      filters: ['status', 'customer_id'],
      date: 'date',
    });
    // The sum covers all the documents found, not just the page that is sent.
    return page(c, found, { amount: dec(sum(found, (row) => row.amount)) });
  });
  app.get(`${path}/:id`, (c) => {
    need(c, ...READS);
    return c.json(shown(one(c)));
  });
  app.post(path, async (c) => {
    const me = need(c, WRITES);
    const sent = (await body(c)) as Row;
    if (c.req.query('dry_run') === 'true') {
      const { customer, errors, warnings } = judge(sent);
      const [before, shelf] = customer ? [Number(ledger.settled(customer).current_balance), shelfOf(customer)] : [0, 0];
      // An unreadable amount counts as 0, so the preview still has numbers beside its errors. With
      // a balance of 100, a shelf of 30 and an advance of 150, the balance goes to -50 and the net
      // from 130 to -20.
      const after = before - (Number(sent.amount) || 0);
      const item = {
        balance_before: dec(before),
        balance_after: dec(after),
        shelf_value: dec(shelf),
        net_before: dec(before + shelf),
        net_after: dec(after + shelf),
      };
      return c.json({ ok: errors.length === 0, errors, warnings, items: customer ? [item] : [] });
    }
    const { twin, fields } = checked(sent);
    if (twin?.status === 'posted') return c.json({ saved: [] }); // loaded before
    // A twin that gets this far is a draft, so it takes the new fields and keeps its id and number
    // instead of becoming a second document.
    const row = twin ? Object.assign(twin, fields) : make({ id: randomUUID(), ...fields }, me.name);
    if (c.req.query('post') === 'true') post(row, me.name);
    return c.json({ saved: [{ id: row.id }] }, 201);
  });
  app.put(`${path}/:id`, async (c) => {
    need(c, WRITES);
    const row = draft(one(c));
    // `checked` runs before `Object.assign` writes, so refused input leaves the draft as it was.
    return c.json(shown(Object.assign(row, checked((await body(c)) as Row, row).fields)));
  });
  app.post(`${path}/:id/post`, (c) => {
    const me = need(c, WRITES);
    return c.json(shown(post(draft(one(c)), me.name)));
  });
  app.post(`${path}/:id/reverse`, async (c) => {
    const me = need(c, WRITES);
    const row = one(c);
    if (row.status !== 'posted') refuse(409, 'not_posted');
    reverse(row, (await body(c)).reason, me.name);
    return done(c);
  });
  app.delete(`${path}/:id`, (c) => {
    need(c, WRITES);
    advances.splice(advances.indexOf(draft(one(c))), 1);
    return done(c);
  });
}

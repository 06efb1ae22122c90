/*
 * Registers the routes for what customers owe: entering opening debts, spreading payments over
 * debts, listing debtors and putting off due dates. New debts and allocations are written through
 * the customers' ledger, and left gives the unpaid part of a debt wherever one is measured. The
 * debtors function feeds both the JSON list and the sheet, so the two follow the same filters.
 * Ages are counted in whole days from today by daysTo.
 */
import { randomUUID } from 'node:crypto';
import { isMoney, left, type Share } from '../books/ledger';
import type { Company } from '../company';
import { body, type Ctx, day, dec, done, find, need, page, type Row, refuse, search, sum } from '../kit';
import { sheet } from '../sheet';
import { openingAdvances } from './openingAdvances';

const GROUPS = { d0_30: 0, d31_60: -31, d61_90: -61, d90: -91 }; // the newest day of each, from the day they are as of
/**
 * Negative for the past: -3 is three days ago, 0 is today.
 */
const daysTo = (date: string) => Math.round((Date.parse(date) - Date.parse(day())) / 86_400_000);

export function customerAccounts(company: Company) {
  const { app, tables, books } = company;
  const { customers, receivables, payments } = tables;
  const ledger = books.customers;
  openingAdvances(company);

  // ---------------------------------------------------------------- debts

  const READS = ['ar.read', 'ar.write'];

  app.get('/receivables', (c) => {
    need(c, ...READS, 'customers.read');
    const { status, customer_id } = c.req.query();
    // Outstanding is not compared with the stored status but means that something is left to pay;
    // other values must equal the debt's status.
    const rows = receivables.filter(
      (debt) =>
        (!customer_id || debt.customer_id === customer_id) &&
        (!status || (status === 'outstanding' ? left(debt) > 0 : debt.status === status)),
    );
    return page(c, rows);
  });
  // Text that is not a number becomes NaN, fails the comparison and is refused just like zero or
  // less.
  const positive = (amount: unknown) => {
    const n = Number(amount);
    return n > 0 ? n : refuse(422, 'invalid_amount', 'Məbləğ sıfırdan böyük olmalıdır.');
  };
  app.post('/receivables', async (c) => {
    need(c, 'ar.write');
    const { customer_id, amount, invoice_date, due_date, notes } = await body(c);
    // Without an invoice date the debt is dated today, and without a due date it falls due on its
    // own date.
    const date = invoice_date ?? day();
    const debt = {
      id: randomUUID(),
      date,
      due_date: due_date ?? date,
      amount: dec(positive(amount)),
      notes,
      opening: true,
    };
    return c.json(ledger.owe(find(customers, customer_id), debt), 201);
  });
  app.post('/receivables/opening-buckets', async (c) => {
    need(c, 'ar.write');
    const { customer_id, as_of, ...sent } = await body(c);
    const customer = find(customers, customer_id);
    // Groups that are missing or zero are dropped; a negative or unreadable amount stays in, so
    // that positive can refuse it.
    const parts = Object.entries(GROUPS).filter(([group]) => Number(sent[group] ?? 0) !== 0);
    // Also refuses a request with no amounts at all, since the sum of nothing is 0.
    positive(sum(parts, ([group]) => sent[group]));
    const made = parts.map(([group, age]) => {
      // Shifts the group's age by the distance to the as-of day: for d31_60 as of ten days ago,
      // -31 + -10 = -41, a debt dated 41 days back.
      const date = day(age + daysTo(as_of ?? day()));
      const amount = dec(positive(sent[group]));
      // Due on its own date, so that the whole age of the debt counts as overdue.
      return ledger.owe(customer, { id: randomUUID(), date, due_date: date, amount, opening: true });
    });
    return c.json(made, 201);
  });

  // ---------------------------------------------------------------- money of the customers

  app.post('/customer-payments/:id/allocate', async (c) => {
    need(c, 'ar.write');
    const payment = find(payments, c.req.param('id'));
    const { allocations } = await body(c);
    const shares: Share[] = allocations.map((one: Row) => ({ debt_id: one.receivable_id, amount: Number(one.amount) }));
    const total = sum(shares, (share) => share.amount);
    // Half a hundredth of slack, because sums of fractions drift: 0.1 + 0.2 comes out slightly
    // above 0.3 and would otherwise be refused against a balance of 0.30.
    if (total > Number(payment.available_balance) + 0.005) refuse(409, 'allocation_failed');
    // The shares are checked before the ledger is called, so a refusal here leaves the payment and
    // the debts untouched.
    for (const share of shares) {
      // The debt must belong to the customer who paid; another customer's debt is answered as not
      // found.
      const debt = receivables.find((one) => one.id === share.debt_id && one.customer_id === payment.customer_id);
      if (!debt) refuse(404, 'receivable_not_found');
      else if (share.amount > left(debt) + 0.005) refuse(409, 'allocation_failed');
    }
    ledger.pay(payment, shares);
    return done(c);
  });

  // ---------------------------------------------------------------- who owes, and since when

  const BUCKETS = ['not_due', 'this_week', 'overdue_1_30', 'overdue_30_plus'];
  // By days to the due date: -31 is overdue_30_plus, -30 to -1 overdue_1_30, 0 to 7 this_week, and
  // 8 or more not_due.
  const bucketOf = (debt: Row) => {
    const days = daysTo(debt.due_date);
    return days < -30 ? 'overdue_30_plus' : days < 0 ? 'overdue_1_30' : days <= 7 ? 'this_week' : 'not_due';
  };
  // Two wider names lie over the four buckets: all, which is also the default, and overdue, which
  // joins both overdue ones. An unknown name matches nothing.
  const inBucket = (debt: Row, bucket = 'all') =>
    bucket === 'all' || (bucket === 'overdue' ? daysTo(debt.due_date) < 0 : bucketOf(debt) === bucket);

  // The bucket filter narrows the rows only. Totals and counts come from found, before that
  // filter, so they stay the same whichever bucket is chosen.
  function debtors(c: Ctx) {
    need(c, ...READS);
    const { q, bucket, method, expeditor_id, district, deposit_only } = c.req.query();
    // The first open debt supplies the expected method, the nearest due date and the days overdue,
    // so this relies on the ledger giving the earliest due date first.
    const found = search(customers, q, ['name', 'phone', 'doc_no'])
      .map((customer) => ({ customer, debts: ledger.open(customer) }))
      .filter(
        ({ customer, debts }) =>
          debts.length > 0 &&
          (!method || debts[0].expected_method === method) &&
          (!expeditor_id || customer.expeditor_id === expeditor_id) &&
          (!district || customer.district === district) &&
          (!deposit_only || customer.works_with_deposit),
      );
    // One debt in the bucket is enough to keep the customer, whose row then shows his whole debt
    // and not just that bucket's part.
    const rows = found
      .filter(({ debts }) => debts.some((debt) => inBucket(debt, bucket)))
      .map(({ customer, debts }) => {
        const { id, name, phone, district, expeditor_name } = customer;
        // The newest money payment. Sorting works on the filtered copy, so the payments table
        // keeps its order; without a payment the last-payment fields become null.
        const paid = payments
          .filter((one) => one.customer_id === id && isMoney(one))
          .sort((a, b) => (a.created_at > b.created_at ? -1 : 1))[0];
        return {
          customer_id: id,
          customer_name: name,
          phone,
          district,
          expeditor_name,
          debt: dec(sum(debts, left)),
          nearest_due: debts[0].due_date,
          overdue_days: Math.max(0, -daysTo(debts[0].due_date)),
          expected_method: debts[0].expected_method ?? null,
          last_payment_at: paid?.created_at ?? null,
          last_payment_amount: paid?.amount ?? null,
          deposit_value: dec(books.deposits.value({ customer_id: id })),
          buckets: Object.fromEntries(
            BUCKETS.map((bucket) => [
              bucket,
              dec(
                sum(
                  debts.filter((debt) => bucketOf(debt) === bucket),
                  left,
                ),
              ),
            ]),
          ),
        };
      })
      .sort((a, b) => Number(b.debt) - Number(a.debt));
    const all = found.flatMap(({ debts }) => debts);
    const owed = (name?: string) =>
      dec(
        sum(
          all.filter((debt) => inBucket(debt, name)),
          left,
        ),
      );
    // Counts customers, not debts: one with debts both overdue and due this week is in both
    // counts.
    const count = (name?: string) => found.filter(({ debts }) => debts.some((debt) => inBucket(debt, name))).length;
    return {
      rows,
      totals: {
        total: owed(),
        not_due: owed('not_due'),
        this_week: owed('this_week'),
        overdue_1_30: owed('overdue_1_30'),
        overdue_30_plus: owed('overdue_30_plus'),
      },
      counts: { all: count(), overdue: count('overdue'), this_week: count('this_week') },
    };
  }
  app.get('/ar/debts', (c) => c.json(debtors(c)));
  app.get('/ar/debts.xlsx', (c) =>
    sheet(c, [
      ['Müştəri', 'Telefon', 'Borc', 'Son tarix'],
      ...debtors(c).rows.map((row) => [row.customer_name, row.phone, row.debt, row.nearest_due]),
    ]),
  );
  app.get('/ar/collectors', (c) => {
    need(c, ...READS);
    const people = company.people.filter((one) => one.company === company.name && one.role === 'expeditor');
    return c.json(people.map(({ id, name }) => ({ id, name })));
  });
  app.get('/ar/debts/:id/documents', (c) => {
    need(c, ...READS);
    const debts = ledger.open(find(customers, c.req.param('id')));
    // A debt with an exchange rate also shows the rest in its own currency: 170 left at a rate of
    // 1.7 is 100. Without a rate both currency fields are null.
    return c.json(
      debts.map((debt) => ({
        receivable_id: debt.id,
        doc_no: debt.doc_no,
        count_no: debt.count_no ?? null,
        date: debt.date,
        due_date: debt.due_date,
        original_due_date: debt.original_due_date ?? null,
        extended: debt.extended ?? false,
        days: daysTo(debt.due_date),
        amount: debt.amount,
        paid: debt.paid_amount,
        remaining: dec(left(debt)),
        currency_code: debt.fx_rate ? debt.currency_code : null,
        remaining_fc: debt.fx_rate ? dec(left(debt) / debt.fx_rate) : null,
        expected_method: debt.expected_method ?? null,
      })),
    );
  });
  app.post('/ar/receivables/:id/due-date', async (c) => {
    need(c, 'ar.due_date.extend');
    const debt = find(receivables, c.req.param('id'));
    const { due_date, reason } = await body(c);
    if (!reason?.trim()) refuse(422, 'reason_required', 'Səbəbi yazın.');
    // Comparing as text works because YYYY-MM-DD days sort like dates. The same day is allowed.
    if (due_date < debt.due_date) refuse(422, 'due_date_earlier', 'Yeni tarix indiki son tarixdən əvvəl ola bilməz.');
    // The original date is set at the first extension and kept by later ones. The new values are
    // read before the assignment, so due_date here is still the old one.
    Object.assign(debt, {
      original_due_date: debt.original_due_date ?? debt.due_date,
      extended: true,
      due_date,
      extension_reason: reason,
    });
    // Comes after the new date is in place, so that the customer is settled with it.
    ledger.settled(find(customers, debt.customer_id));
    return done(c);
  });
}

/*
 * Registers the read routes for one customer: the card, the history, the deposit lines and the
 * managers' view. Each of them starts with asked, which checks the right, finds the customer and
 * holds agents to their own. The rest is gathered from the tables and from the deposit, CRM,
 * subscription and project books, filtered by customer id and sorted with the newest first where
 * order matters.
 */
import { isMoney, left } from '../books/ledger';
import type { Company } from '../company';
import { crmBook } from '../crm/book';
import { type Ctx, dayOf, dec, find, need, notFound, now, page, type Row, sum } from '../kit';
import { projectBook } from '../projects/book';
import { subsBook } from '../subs/book';
import { exampleCards } from './exampleCards';

const READ = ['customers.read', 'customers.write'];

/** All that the card of one customer shows, for the agents who visit him and for the office. */
export function customerCard(company: Company) {
  const { app, tables, books } = company;
  const { customers, receivables, payments, salesOrders } = tables;
  exampleCards(company);

  const { listed } = projectBook(company);
  // Null, not an empty list, when the customer has no projects. The nested counts are flattened
  // into done and tasks.
  const projectsOf = (customer: Row) => {
    const rows = tables.projects.filter((project) => project.customer_id === customer.id).map(listed);
    return rows.length > 0
      ? rows.map(({ counts, ...row }) => ({ ...row, done: counts.done, tasks: counts.tasks }))
      : null;
  };

  /** Agents see their own customers only. */
  const asked = (c: Ctx): Row => {
    const me = need(c, ...READ);
    const row = find(customers, c.req.param('id'));
    // An agent asking for somebody else's customer gets a not-found answer, which does not tell
    // him that the customer exists.
    return me.role === 'expeditor' && row.expeditor_id !== me.id ? notFound() : row;
  };
  // Takes the customer first and returns the row test, so it can be handed straight to filter.
  const of = (customer: Row) => (row: Row) => row.customer_id === customer.id;
  // Puts the greater value first by plain comparison, so the key must hold text that sorts by
  // time, such as ISO stamps of one format.
  const newest = (key: string) => (a: Row, b: Row) => (a[key] < b[key] ? 1 : -1);

  // Joins present and past sales and leaves out those without a document number. The full time
  // stays in at for sorting, as date holds only the day.
  const salesOf = (customer: Row): Row[] =>
    [...tables.sales, ...tables.pastSales]
      .filter((sale) => sale.customer_id === customer.id && sale.doc_no)
      .map(({ id, doc_no, server_ts, grand_total, status }) => ({
        ...{ id, doc_no, status },
        date: dayOf(server_ts),
        total: dec(grand_total),
        at: server_ts,
      }))
      .sort(newest('at'));

  const summary = (c: Ctx) => {
    const customer = asked(c);
    const debts = receivables.filter(of(customer)).filter((row) => left(row) > 0);
    // Money in any status. The pending totals need the unapproved payments, so these are taken out
    // only for the list of collections.
    const taken = payments.filter(of(customer)).filter(isMoney).sort(newest('created_at'));
    const booked = taken.filter((row) => !['pending', 'rejected', 'cancelled'].includes(row.status));
    const goods = books.deposits.shelf({ customer_id: customer.id });
    const deposit = sum(goods, (row) => row.value);
    const debt = sum(debts, left);
    // Negative when the advance is larger than the debt: 120 owed with 50 in advance gives 70, and
    // with 150 gives -30.
    const balance = debt - Number(customer.advance_amount);
    const { id, name, phone, address, latitude, longitude } = customer;
    // The total balance adds the value of deposit goods to the balance, and is null when no goods
    // are on the shelf.
    return c.json({
      customer: { id, name, phone, address, latitude, longitude },
      totals: {
        debt: dec(debt),
        current_balance: dec(balance),
        total_balance: goods.length > 0 ? dec(balance + deposit) : null,
        deposit_value: dec(deposit),
        deposit_qty: String(sum(goods, (row) => row.on_hand)),
        payments_pending_approval: dec(
          sum(
            taken.filter((row) => row.status === 'pending'),
            (row) => row.amount,
          ),
        ),
        payments_pending_confirm: taken.filter((row) => row.confirm_status === 'pending').length,
      },
      debt: debts.map((row) => ({
        id: row.id,
        doc_no: row.doc_no,
        created_at: `${row.date}T00:00:00+04:00`,
        outstanding: dec(left(row)),
      })),
      deposit: goods,
      sales: salesOf(customer),
      collections: booked.map(({ id, doc_no, method, created_at, amount, confirm_status, customer_confirmed_at }) => ({
        id,
        doc_no,
        method,
        created_at,
        amount,
        confirm_status,
        customer_confirmed_at,
        signed: confirm_status === 'confirmed',
        ref_doc_no: null,
      })),
    });
  };
  app.get('/customer-card/:id', summary);
  app.get('/field/customers/:id', summary);

  app.get('/customers/:id/history', (c) => {
    const customer = asked(c);
    // Gives events of different kinds one shape, with nulls for what a kind lacks. The extra
    // fields come last and so replace the defaults. Of the given time and now the earlier is
    // taken, because a deposit placement has only a day and gets a fixed hour that may still lie
    // ahead.
    const event = (type: string, row: Row, when: string, more: object = {}) => ({
      type,
      id: row.id,
      doc_no: row.doc_no,
      at: [when, now()].sort()[0], // today's at the latest now
      title: null,
      qty: null,
      note: null,
      amount: null,
      status: row.status ?? null,
      ...more,
    });
    // A payment shows its confirmation status in place of its own. Archive documents join for any
    // non-empty include_archive, even the text false.
    const events = [
      ...salesOrders
        .filter(of(customer))
        .map((row) => event('sales_order', row, row.created_at, { amount: row.total })),
      ...salesOf(customer).map((row) => event('sale', row, row.at, { amount: row.total })),
      ...payments.filter(of(customer)).map((row) =>
        event('payment', row, row.created_at, {
          amount: row.amount,
          note: row.taken_by_name,
          status: row.confirm_status,
        }),
      ),
      ...books.deposits.lines({ customer_id: customer.id }).map((row) =>
        event(
          row.source === 'transfer' ? 'deposit_transfer' : 'deposit_placement',
          row,
          `${row.placement_date}T20:30:00Z`,
          {
            doc_no: row.placement_doc_no,
            title: row.product_name,
            qty: row.placed,
          },
        ),
      ),
      ...tables.depositReturns.filter(of(customer)).map((row) => event('deposit_return_request', row, row.created_at)),
      ...(c.req.query('include_archive') ? tables.archiveDocuments : [])
        .filter(of(customer))
        .map((row) => event('archive', row, row.doc_date, { archive_type: row.doc_type, amount: row.total })),
    ].sort(newest('at'));
    // The events of all kinds are sorted together before paging, so a page can mix kinds and still
    // run from newest to oldest.
    return page(c, events);
  });

  // ---------------------------------------------------------------- the customer's shops

  app.get('/consignment/customers/:id/deposit-lines', (c) =>
    c.json({ lines: books.deposits.lines({ customer_id: asked(c).id }) }),
  );

  const { ofCustomer } = crmBook(company);
  app.get('/mgmt/customers/:id', (c) => {
    const customer = asked(c);
    const contracts = subsBook(company).ofCustomer(customer);
    // Contracts and projects follow the spread, so they win over fields of the same name from the
    // CRM book.
    return c.json({ ...ofCustomer(customer), contracts, projects: projectsOf(customer) });
  });
}

/*
 * Links some customers into businesses with branches at the start, then registers the routes for
 * listing, editing and archiving customers and for managing their portal users. A branch is itself
 * a customer that points to its business by parent_customer_id. Most customer data goes out
 * through shown, which adds settled balances and branch counts, while created and edited customers
 * pass through checked. Agents are held to their own customers by wanted for lists and by mine for
 * a single one.
 */
import { randomUUID } from 'node:crypto';
import { digits } from '../auth';
import type { Company } from '../company';
import { body, type Ctx, dec, done, find, fold, need, page, type Row, refuse, search, sum, uuid } from '../kit';
import { temporary } from '../portal/passwords';
import { sheet } from '../sheet';

const BRANCH_TYPES = ['Mağaza', 'Restoran', 'Anbar', 'Kiosk'];

/** Two companies with shops of their own; one of the shops is closed. */
function makeBranches(customers: Row[], types: Row[]) {
  // The numbers are positions in the customers list: customer 2 heads 32, 62 and 92, and customer
  // 6 heads 36. The list must reach position 92, or the assignment fails on undefined.
  for (const [head, branches] of [
    [2, [32, 62, 92]],
    [6, [36]],
  ] as const) {
    const business = Object.assign(customers[head], { is_business: true, status: 'active' });
    branches.forEach((i, n) => {
      // The receiver is the branch's own contact, while the owner is the contact of the business.
      // The position n also picks the branch type, and the third branch becomes the archived one.
      Object.assign(customers[i], {
        parent_customer_id: business.id,
        parent_customer_name: business.name,
        branch_type_id: types[n].id,
        branch_type_name: types[n].name,
        receiver_name: customers[i].contact_person,
        receiver_phone: customers[i].phone,
        owner_name: business.contact_person,
        owner_phone: business.phone,
        status: n === 2 ? 'archived' : 'active',
      });
    });
  }
}

/** The customers themselves. What hangs on them (prices, accounts, the archive) is answered by modules that come first. */
export function customers({ app, tables, books }: Company) {
  const { customers, receivables, payments, regions, stores } = tables;
  tables.branchTypes = BRANCH_TYPES.map((name) => ({ id: uuid(`branch type ${name}`), name }));
  // Has to come after the branch types are made, because their ids are copied into the branches.
  makeBranches(customers, tables.branchTypes);
  // Archived branches are included; callers that want active ones filter again.
  const branchesOf = (row: Row) => customers.filter((one) => one.parent_customer_id === row.id);
  const readers = ['customers.read', 'customers.write', 'pos.use'];

  const shown = (row: Row) => ({
    ...books.customers.settled(row),
    branch_count: branchesOf(row).length,
    active_branch_count: branchesOf(row).filter((one) => one.status !== 'archived').length,
  });
  // The spend and the number of sales start from fixed bases and grow with the customer's debts:
  // two debts of 100 and 60 give 1240 + 160 = 1400 and 7 + 2 = 9 sales.
  const profile = (row: Row) => {
    const spent = receivables.filter((one) => one.customer_id === row.id);
    const { current_balance, available_credit, overdue_amount, payment_terms, advance_amount } = shown(row) as any;
    return {
      ...shown(row),
      lifetime_spend: dec(1240 + sum(spent, (one) => one.amount)),
      sales_count: 7 + spent.length,
      financial_summary: {
        current_balance,
        available_credit,
        overdue_amount,
        payment_terms,
        unallocated_advance: advance_amount,
      },
    };
  };

  // Days with their fraction. A customer without a sale is infinitely far back, so he falls under
  // no30 and no90 and never under d7 or d30.
  const daysSince = (row: Row) =>
    row.last_sale_at ? (Date.now() - Date.parse(row.last_sale_at)) / 86_400_000 : Number.POSITIVE_INFINITY;
  const DEBT: Record<string, (row: Row) => boolean> = {
    debtor: (row) => row.debt_amount > 0,
    overdue: (row) => row.overdue_amount > 0,
    // A null limit means no limit, while a limit of 0 makes any positive balance too much.
    over_limit: (row) => row.credit_limit !== null && Number(row.current_balance) > row.credit_limit,
    none: (row) => Number(row.debt_amount) === 0,
  };
  const BOUGHT: Record<string, (row: Row) => boolean> = {
    d7: (row) => daysSince(row) <= 7,
    d30: (row) => daysSince(row) <= 30,
    // The exact opposite of d30, so a sale 30.5 days ago belongs here and one exactly 30 days ago
    // does not.
    no30: (row) => daysSince(row) > 30,
    no90: (row) => daysSince(row) > 90,
    never: (row) => !row.last_sale_at,
  };
  /** The customers that a list or its export asks for; agents see their own. */
  function wanted(c: Ctx): Row[] {
    const me = need(c, ...readers);
    const q = c.req.query();
    // Agents are narrowed down before the search and the filters, so no query parameter can bring
    // in another agent's customers.
    const mine = me.role === 'expeditor' ? customers.filter((row) => row.expeditor_id === me.id) : customers;
    // Without a status the archived are hidden; all brings them back. An unknown debt or
    // last_purchase value filters nothing. Terms know two sides, cash and everything else, so any
    // other value keeps the customers who don't pay in cash.
    const rows = search(mine, q.q, ['name', 'phone', 'doc_no', 'address']).filter(
      (row) =>
        (q.status ? q.status === 'all' || row.status === q.status : row.status !== 'archived') &&
        (!DEBT[q.debt] || DEBT[q.debt](row)) &&
        (!BOUGHT[q.last_purchase] || BOUGHT[q.last_purchase](row)) &&
        (!q.terms || q.terms === 'all' || (q.terms === 'cash') === (row.payment_terms === 'cash')) &&
        (!q.tier || row.tier === q.tier) &&
        (!q.region || row.district === q.region) &&
        (!q.expeditor || (q.expeditor === 'none' ? !row.expeditor_id : row.expeditor_id === q.expeditor)) &&
        (!q.price_list || (q.price_list === 'none' ? !row.price_list_id : row.price_list_id === q.price_list)) &&
        (!q.business || row.parent_customer_id === q.business) &&
        (!q.branch_type || row.branch_type_id === q.branch_type) &&
        (!q.view || (q.view === 'branches' ? row.parent_customer_id : row.is_business)),
    );
    // Sorts the filtered copy, so the order of the customers table does not change.
    return q.sort === 'name' ? rows.sort((a, b) => (fold(a.name) < fold(b.name) ? -1 : 1)) : rows;
  }

  /** Fills in the names that go with the ids, and lets no two customers have one phone. */
  function checked(fields: Row, old: Row | null): Row {
    // Phones are compared by digits alone, so spaces and signs don't hide a duplicate. An empty
    // phone is not checked, and an edited customer is not compared with himself.
    const phone = digits(fields.phone);
    const taken = phone && customers.find((row) => row !== old && digits(row.phone) === phone);
    if (taken) refuse(409, 'duplicate_phone', `Bu nömrə «${taken.name}» müştərisindədir.`);
    // Tests whether the id was sent at all: a missing id leaves the stored name alone, while a
    // null or unknown one sets the name to null.
    const named = (key: string, rows: readonly Row[]) =>
      `${key}_id` in fields && { [`${key}_name`]: rows.find((row) => row.id === fields[`${key}_id`])?.name ?? null };
    return {
      ...fields,
      ...named('price_list', tables.priceLists),
      ...named('expeditor', tables.employees.map(asUser)),
    };
  }
  // A customer's expeditor_id holds a user id, so employees are given theirs as id before the name
  // is looked up.
  const asUser = (row: Row): Row => ({ ...row, id: row.user_id });

  app.get('/customers', (c) => page(c, wanted(c), {}, shown));
  app.get('/customers/export.xlsx', (c) =>
    sheet(c, [
      ['Müştəri №', 'Ad', 'Telefon', 'Borc'],
      ...wanted(c).map((row) => [row.doc_no, row.name, row.phone, row.current_balance]),
    ]),
  );

  app.get('/customers/lookup', (c) => {
    need(c);
    const { q, field, customer_id, business_only, expeditor_id, limit } = c.req.query();
    const districts = c.req.queries('district') ?? [];
    // Archived customers are never offered. With field set to number the search looks at the
    // document number alone.
    const found = search(customers, q, field === 'number' ? ['doc_no'] : ['name', 'phone', 'doc_no']).filter(
      (row) =>
        row.status !== 'archived' &&
        (!customer_id || row.id === customer_id) &&
        (!business_only || row.is_business) &&
        (districts.length === 0 || districts.includes(row.district)) &&
        (!expeditor_id || row.expeditor_id === expeditor_id),
    );
    // A limit that is missing, zero or not a number becomes 50.
    return c.json(
      found.slice(0, Number(limit) || 50).map((row) => {
        const own = stores.filter((store) => store.customer_id === row.id);
        return {
          customer_id: row.id,
          customer_no: row.doc_no,
          name: row.name,
          phone: row.phone,
          shop_names: own.map((store) => store.name),
          stores: own.map((store) => ({ store_id: store.id })),
        };
      }),
    );
  });

  app.post('/customers/bulk-expeditor', async (c) => {
    need(c, 'customers.assign');
    const { customer_ids, expeditor_id } = await body(c);
    const agent = tables.employees.find((row) => row.user_id === expeditor_id);
    // Customers who already have this agent are skipped, so updated tells how many really changed.
    const changed = customers.filter((row) => customer_ids.includes(row.id) && row.expeditor_id !== expeditor_id);
    // An id that matches no employee is still stored, with null as the name.
    for (const row of changed) Object.assign(row, { expeditor_id, expeditor_name: agent?.name ?? null });
    return c.json({ updated: changed.length });
  });

  const mine = (c: Ctx): Row => {
    const me = need(c, ...readers);
    const row = find(customers, c.req.param('id'));
    // For another agent's customer it looks up an id that is not there, so the answer is the same
    // as for an unknown customer.
    return me.role === 'expeditor' && row.expeditor_id !== me.id ? find(customers, 'none') : row;
  };
  app.get('/customers/:id', (c) => c.json(profile(mine(c))));
  app.post('/customers', async (c) => {
    need(c, 'customers.write');
    const fields = checked((await body(c)) as Row, null);
    // Numbered from the count: with 100 customers the next is M-1101. The routes here archive
    // customers and don't remove them, so the count grows with each new one.
    const doc_no = `M-${1001 + customers.length}`;
    // The order decides who wins: sent fields replace the defaults, and the fresh id replaces any
    // that was sent.
    const row = { doc_no, advance_amount: '0.00', points_balance: 0, last_sale_at: null, ...fields, id: randomUUID() };
    customers.push(row);
    return c.json(profile(row), 201);
  });
  app.put('/customers/:id', async (c) => {
    need(c, 'customers.write');
    const row = find(customers, c.req.param('id'));
    // The fields are checked before the assignment begins, so a duplicate phone leaves the row as
    // it was. The id is put back last, so the body can't change it.
    return c.json(profile(Object.assign(row, checked((await body(c)) as Row, row), { id: row.id })));
  });
  app.patch('/customers/:id/location', async (c) => {
    const { latitude, longitude, address } = await body(c);
    // An empty or missing address keeps the old one, while the coordinates are replaced each time.
    // Going through mine lets agents place their own customers only.
    Object.assign(mine(c), { latitude, longitude, ...(address && { address }) });
    return done(c);
  });

  app.post('/customers/:id/archive', (c) => {
    need(c, 'customers.write');
    const row = find(customers, c.req.param('id'));
    // A business can be archived only after its branches; a customer without branches passes at
    // once.
    if (branchesOf(row).some((one) => one.status !== 'archived')) {
      refuse(409, 'business_has_active_branches', 'Biznesin aktiv filialları var.');
    }
    row.status = 'archived';
    return done(c);
  });
  app.post('/customers/:id/activate', (c) => {
    need(c, 'customers.write');
    find(customers, c.req.param('id')).status = 'active';
    return done(c);
  });

  app.get('/customers/:id/business-card', (c) => {
    need(c, 'customers.read', 'customers.write');
    const business = find(customers, c.req.param('id'));
    const branches = branchesOf(business).map(shown) as any[];
    const own = shown(business) as any;
    // Adds the business to all its branches, archived ones too: 100 of its own with branches of 40
    // and 10 gives 150.
    const total = (field: string) => dec(sum([own, ...branches], (row) => row[field]));
    return c.json({
      total_debt: total('debt_amount'),
      total_advance: total('advance_amount'),
      total_balance: total('current_balance'),
      total_old_debt: total('old_debt_amount'),
      total_overdue: total('overdue_amount'),
      own: { debt_amount: own.debt_amount, advance_amount: own.advance_amount },
      business: { name: business.name, phone: business.phone },
      branches,
    });
  });

  // The comma runs need before the list is built, so the check comes first.
  app.get('/regions', (c) => c.json({ regions: (need(c), regions.map((row) => row.name)) }));
  app.get('/branch-types', (c) => c.json((need(c), tables.branchTypes)));

  // ---------------------------------------------------------------- the customer's people in the portal

  const usersOf = (row: Row) =>
    tables.portalUsers.filter((user) => (user.customer_id ?? tables.customers[0].id) === row.id);
  // Switches the user on and issues a temporary password, for a new user and for a reset alike, so
  // a reset also lets a switched-off user back in.
  const letIn = (user: Row) => temporary(Object.assign(user, { is_active: true }));
  app.get('/customers/:id/portal-users', (c) =>
    c.json((need(c, 'customers.read', 'customers.write'), usersOf(find(customers, c.req.param('id'))))),
  );
  app.post('/customers/:id/portal-users', async (c) => {
    need(c, 'customers.write');
    const row = find(customers, c.req.param('id'));
    const { phone, name, portal_role } = await body(c);
    // Looks through the portal users of all customers, switched-off ones too, so one number can't
    // serve two of them.
    if (tables.portalUsers.some((user) => digits(user.phone) === digits(phone))) {
      refuse(409, 'phone_taken', 'Bu nömrə ilə portal istifadəçisi var.');
    }
    const user: Row = { id: randomUUID(), customer_id: row.id, phone, name, portal_role };
    tables.portalUsers.push(user);
    return c.json(letIn(user), 201);
  });
  app.post('/customers/:id/portal-users/:user/reset-password', (c) => {
    need(c, 'customers.write');
    // The user is sought among this customer's own, so an id that belongs to another customer is
    // not found.
    return c.json(letIn(find(usersOf(find(customers, c.req.param('id'))), c.req.param('user'))));
  });
  app.delete('/customers/:id/portal-users/:user', (c) => {
    need(c, 'customers.write');
    // The user is kept and only switched off, so he stays in the list and his phone stays taken.
    find(usersOf(find(customers, c.req.param('id'))), c.req.param('user')).is_active = false;
    return done(c);
  });

  /** What the customer has paid; `only_unallocated` leaves those that still have money for a debt. */
  app.get('/customers/:id/payments', (c) => {
    need(c, 'customers.read', 'customers.write', 'ar.read', 'cash.read');
    const row = find(customers, c.req.param('id'));
    // A payment without an available balance is shown with 0.00, and so drops out when only
    // unallocated ones are asked for.
    const rows = payments
      .filter((one) => one.customer_id === row.id)
      .map((one) => ({ ...one, available_balance: one.available_balance ?? '0.00' }));
    return c.json(c.req.query('only_unallocated') ? rows.filter((one) => Number(one.available_balance) > 0) : rows);
  });
}

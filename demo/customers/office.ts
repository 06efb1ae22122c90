/*
 * Fills out the example's customer requests, then registers the office's endpoints for assigning
 * customers to agents, deciding on proposed customers and importing a spreadsheet. The handlers
 * share the `customers` and `customerRequests` arrays and change their rows in place, so what one
 * endpoint writes shows in the next answer of another. An assignment has no record of its own: it
 * is the `expeditor_id` and `expeditor_name` on the customer. Approval and import both create
 * customers, number them from the array's length and recognise a known customer by the digits of
 * the phone.
 */
import { digits } from '../auth';
import type { Company } from '../company';
import { at, body, done, find, need, nextNo, now, past, type Row, refuse, uuid } from '../kit';
import { PEOPLE } from '../people';
import { readSheet, sheet } from '../sheet';

/**
 * Serves both as the template's header row and as the list of columns that the import writes to a
 * customer, so a name added here takes effect in both.
 */
const COLUMNS = ['name', 'phone', 'contact_person', 'address', 'district', 'vat_code', 'payment_terms', 'credit_limit'];
const TERMS = ['cash', 'credit', '7_days', '15_days', '30_days'];

/** What an agent's proposal looks like once the office has seen it, and what makes it doubtful. */
function tellRequests(requests: Row[], customers: Row[]) {
  const like = (i: number, ...reasons: string[]) => {
    const { id, name, phone, vat_code } = customers[i];
    return { id, name, phone, vat_code, reasons };
  };
  // Rows are picked by position: three requests and 41 customers must exist before this runs, or
  // `customers[40]` and its like would be undefined.
  const [first, second, third] = requests;
  Object.assign(first, {
    tax_id: '1405566771',
    latitude: '40.409264',
    longitude: '49.867092',
    note: 'Mal səhər saat 9-dan sonra qəbul olunur, giriş həyət tərəfdəndir.',
    possible_duplicates: [like(31, 'name', 'nearby'), like(4, 'tax_id')],
  });
  Object.assign(second, { latitude: '40.377100', longitude: null });
  const known = customers[40];
  Object.assign(third, {
    name: known.name,
    customer_name: known.name,
    customer_id: known.id,
    phone: known.phone,
    decided_by_name: 'Leyla Məmmədova',
    decided_at: past(-1, '10:05'),
  });
  // Copied after `second` got its coordinates, so the missing longitude comes along; the fields
  // after the spread replace what must differ.
  requests.push({
    ...second,
    id: uuid('customer request 3'),
    doc_no: nextNo(requests, 'MS'),
    status: 'rejected',
    name: '«Nəğmə» Kafesi',
    customer_name: '«Nəğmə» Kafesi',
    phone: '+994705550177',
    created_by: PEOPLE.find((one) => one.key === 'agent2')?.id,
    requested_by_name: 'Elşən Vəliyev',
    created_at: at(-9, '16:20'),
    requested_at: at(-9, '16:20'),
    decided_by_name: 'Elçin Quliyev',
    decided_at: at(-8, '09:30'),
    reject_reason: 'Obyekt hələ açılmayıb',
    resubmitted_by_id: second.id, // it has been sent again, so nobody has to mend it
    resubmitted_by_doc_no: second.doc_no,
  });
}

/** The office's work on customers: whose they are, whom the agents propose, and the upload of many at once. */
export function customerOffice({ app, name: company, tables }: Company) {
  const { customers, customerRequests: requests } = tables;
  tellRequests(requests, customers);

  // ---------------------------------------------------------------- the agents' customers

  const agents = PEOPLE.filter((one) => one.role === 'expeditor' && one.company === company);
  const formerAgent = { id: uuid('former agent'), name: 'Vüsal Qədirov', phone: '+994505557788' };
  // Without a name, this agent appears on assigned customers by phone, because an assignment
  // stores `agent.name ?? agent.phone`.
  const newAgent = { id: uuid('new agent'), name: null, phone: '+994505557799' };
  const expeditors = [...agents, newAgent, formerAgent];

  app.get('/customer-assignments/expeditors', (c) => {
    need(c, 'customers.assign', 'reports.view', 'customers.reorder.view');
    return c.json(
      expeditors.map(({ id, name, phone }) => ({
        id,
        name,
        phone,
        customer_count: customers.filter((row) => row.expeditor_id === id).length,
        is_active: id !== formerAgent.id,
      })),
    );
  });
  // The comma expression runs `need` first and then yields the list. The new and the former agent
  // are not among these options, though the fuller list above has them.
  app.get('/customer-assignments/expeditor-options', (c) =>
    c.json((need(c), agents.map(({ id, name }) => ({ id, name })))),
  );
  app.get('/customer-assignments', (c) => {
    need(c, 'customers.assign');
    const rows = customers.filter((row) => row.expeditor_id === c.req.query('expeditor_user_id'));
    return c.json(
      rows.map((row) => ({
        id: uuid(`assignment ${row.id}`),
        customer_id: row.id,
        customer_name: row.name,
        customer_phone: row.phone,
      })),
    );
  });
  app.post('/customer-assignments', async (c) => {
    need(c, 'customers.assign');
    const { expeditor_user_id, customer_id, reassign } = await body(c);
    const row = find(customers, customer_id);
    const agent = find(expeditors as Row[], expeditor_user_id);
    // Taking a customer from another agent needs `reassign`; a customer without an agent, or the
    // same agent again, goes through without it.
    if (row.expeditor_id && row.expeditor_id !== agent.id && !reassign) {
      refuse(409, 'already_assigned', `Müştəri ${row.expeditor_name} adlı ekspeditordadır.`);
    }
    Object.assign(row, { expeditor_id: agent.id, expeditor_name: agent.name ?? agent.phone });
    return done(c);
  });
  app.delete('/customer-assignments/:customer_id', (c) => {
    need(c, 'customers.assign');
    Object.assign(find(customers, c.req.param('customer_id')), { expeditor_id: null, expeditor_name: null });
    return done(c);
  });

  // ---------------------------------------------------------------- customers whom the agents propose

  const undecided = (id: string) => {
    const request = find(requests, id);
    if (request.status !== 'pending') refuse(409, 'invalid_state', 'Bu sorğuya artıq qərar verilib.');
    return request;
  };
  app.get('/customer-requests', (c) => {
    need(c, 'customers.read');
    const { status } = c.req.query();
    return c.json(requests.filter((row) => !status || row.status === status));
  });
  app.get('/customer-requests/:id', (c) => c.json((need(c, 'customers.read'), find(requests, c.req.param('id')))));
  app.post('/customer-requests/:id/reject', async (c) => {
    const me = need(c, 'customers.requests.approve');
    const { reason } = await body(c);
    Object.assign(undecided(c.req.param('id')), {
      status: 'rejected',
      reject_reason: reason,
      decided_by_name: me.name,
      decided_at: now(),
    });
    return done(c);
  });
  app.post('/customer-requests/:id/approve', async (c) => {
    const me = need(c, 'customers.requests.approve');
    const request = undecided(c.req.param('id'));
    // The body wins over the request, so the office can correct fields while approving. The merged
    // copy feeds the new customer; the stored request keeps what the agent sent and gains just the
    // decision and the customer's id.
    const corrected = { ...request, ...(await body(c)) } as Row;
    const { name, phone, contact_person, address, district, latitude, longitude, payment_terms, created_by } =
      corrected;
    // Checked before anything is written, so after this refusal the request is still pending and
    // can be approved with another phone.
    const taken = customers.find((row) => digits(row.phone) === digits(phone));
    if (taken) refuse(409, 'duplicate_phone', `Bu nömrə «${taken.name}» müştərisindədir.`);
    // `doc_no` is worked out before the push: with 60 customers in the array the next one is
    // M-1061. Numbers stay distinct as long as customers are appended and not removed.
    const customer: Row = {
      name,
      phone,
      contact_person,
      address,
      district,
      latitude,
      longitude,
      payment_terms,
      id: crypto.randomUUID(),
      doc_no: `M-${1001 + customers.length}`,
      vat_code: corrected.tax_id ?? null,
      status: 'active',
      tier: 'bronze',
      credit_limit: null,
      advance_amount: '0.00',
      points_balance: 0,
      last_sale_at: null,
      price_list_id: null,
      expeditor_id: created_by,
      expeditor_name: request.requested_by_name,
    };
    customers.push(customer);
    Object.assign(request, {
      status: 'approved',
      customer_id: customer.id,
      decided_by_name: me.name,
      decided_at: now(),
    });
    return done(c);
  });

  // ---------------------------------------------------------------- many customers at once

  app.get('/customers/import-template.xlsx', (c) => {
    need(c, 'customers.write');
    const example = ['«Bahar» Market', '+994501234567', 'Aynur Səmədova', 'Nizami küç. 12', 'Nəsimi', '', 'cash', ''];
    return sheet(c, [COLUMNS, example]);
  });
  /** All rows or none. A known phone number is a known customer. */
  app.post('/customers/import', async (c) => {
    need(c, 'customers.write');
    const rows = await readSheet(c);
    // Gathers the faults of the whole sheet into one answer. The first data row has index 0 but
    // stands in sheet row 2, below the header, hence `i + 2`. A blank credit limit passes, while
    // text such as "abc" becomes NaN, fails `>= 0` and is reported just like a negative number.
    const errors = rows.flatMap((row, i) => {
      const wrong = (field: string, message: string) => ({ row: i + 2, field, message });
      return [
        ...(row.name ? [] : [wrong('name', 'Ad yazılmayıb')]),
        ...(digits(row.phone).length >= 9 ? [] : [wrong('phone', 'Telefon nömrəsi tam deyil')]),
        ...(!row.payment_terms || TERMS.includes(row.payment_terms)
          ? []
          : [wrong('payment_terms', 'Belə şərt yoxdur')]),
        ...(!row.credit_limit || Number(row.credit_limit) >= 0 ? [] : [wrong('credit_limit', 'Ədəd deyil')]),
      ];
    });
    if (errors.length > 0) refuse(422, 'import_errors', 'Bəzi sətirlər səhvdir. Heç nə yüklənmədi.', { errors });
    const result = { total_rows: rows.length, inserted: 0, updated: 0 };
    for (const row of rows) {
      // Blank cells and unknown columns drop out, so an update keeps the stored value where the
      // sheet has none. It follows that an import cannot clear a field.
      const filled = Object.fromEntries(Object.entries(row).filter(([name, value]) => value && COLUMNS.includes(name)));
      // Searched anew for each row, so customers added earlier in this loop are found too: two
      // rows with the same new phone count as one inserted and one updated.
      const known = customers.find((one) => digits(one.phone) === digits(row.phone));
      result[known ? 'updated' : 'inserted']++;
      if (known) Object.assign(known, filled);
      else {
        // Order matters: `filled` overrides the default terms, and `credit_limit` after it
        // replaces the sheet's text with a number or null.
        customers.push({
          id: crypto.randomUUID(),
          doc_no: `M-${1001 + customers.length}`,
          status: 'active',
          tier: 'bronze',
          payment_terms: 'cash',
          advance_amount: '0.00',
          last_sale_at: null,
          ...filled,
          credit_limit: row.credit_limit ? Number(row.credit_limit) : null,
        });
      }
    }
    return c.json(result);
  });
}

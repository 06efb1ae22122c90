import { digits } from '../auth';
import type { Company } from '../company';
import { body, type Ctx, fold, need, nextNo, now, past, type Row, refuse, uuid } from '../kit';
import type { Person } from '../people';

/** What the agents ask of the office: new customers, and goods on deposit that are to come back. */
export function fieldRequests({ app, tables, books, people }: Company) {
  const { customers, customerRequests, depositReturns, locations, stores } = tables;
  const agent = people.find((person) => person.key === 'agent') as Person;
  tellReturns();
  customerRequests.push({
    ...customerRequests[1],
    id: uuid('customer request to fix'),
    doc_no: nextNo(customerRequests, 'MS'),
    status: 'rejected',
    name: '«Ağ Şəhər» Çayxanası',
    customer_name: '«Ağ Şəhər» Çayxanası',
    phone: '+994705550188',
    created_by: agent.id,
    requested_by_name: agent.name,
    created_at: past(-4, '13:05'),
    requested_at: past(-4, '13:05'),
    decided_by_name: 'Elçin Quliyev',
    decided_at: past(-3, '09:15'),
    reject_reason: 'VÖEN yazılmayıb. Sahibindən soruşub yenidən göndərin.',
  });

  /** Two of them are as the office has them; a third has come back. */
  function tellReturns() {
    const [first] = depositReturns;
    depositReturns.push({
      ...first,
      id: uuid('deposit return to fix'),
      doc_no: nextNo(depositReturns, 'KQ'),
      status: 'rejected',
      created_at: past(-6, '15:30'),
      reject_reason: 'Miqdar aktla düz gəlmir.',
    });
    for (const row of depositReturns) {
      const lots = books.deposits.lines({ customer_id: row.customer_id }).filter((lot) => Number(lot.remaining) > 0);
      const [lot] = lots;
      const decided = row.status !== 'pending';
      Object.assign(row, {
        store_id: lot?.store_id ?? null,
        store_name: stores.find((store) => store.id === lot?.store_id)?.name ?? null,
        placement_id: lot?.placement_id ?? null,
        placement_doc_no: lot?.placement_doc_no ?? null,
        warehouse_id: locations[0].id,
        warehouse_name: locations[0].name,
        reason: 'Satılmır, müştəri geri qaytarır',
        lines: lots
          .slice(0, 2)
          .map(({ product_id, product_name }, i) => ({ product_id, product_name, qty: `${2 + i}` })),
        requested_at: row.created_at,
        decided_at: decided ? now() : null,
        decided_by_name: decided ? 'Elçin Quliyev' : null,
      });
    }
  }

  const may = (c: Ctx) => need(c, 'field.use', 'sales_orders.write');
  const approval = () => tables.settings[0].customer_request_approval !== false;

  app.get('/field/customer-requests/mode', (c) => c.json((may(c), { approval: approval() })));
  app.get('/field/customer-requests', (c) => {
    const me = may(c);
    return c.json(customerRequests.filter((row) => row.created_by === me.id));
  });
  app.post('/field/customer-requests', async (c) => {
    const me = may(c);
    const { confirm_similar, resubmit_of, ...sent } = await body(c);
    const phone = digits(sent.phone);
    const known = customers.find((row) => digits(row.phone) === phone);
    if (known) {
      const own = me.role !== 'expeditor' || known.expeditor_id === me.id;
      const named = own && { existing_id: known.id, existing_name: known.name };
      refuse(409, 'duplicate_phone', 'Bu nömrə ilə müştəri var.', named || {});
    }
    const waiting = customerRequests.find((row) => digits(row.phone) === phone && row.status === 'pending');
    if (waiting) refuse(409, 'duplicate_request', 'Bu nömrə ilə sorğu gözləyir.', { doc_no: waiting.doc_no });
    const matches = customers
      .map((row) => {
        const reasons = [
          ...(fold(row.name) === fold(sent.name) ? ['name'] : []),
          ...(sent.tax_id && row.vat_code === sent.tax_id ? ['tax_id'] : []),
        ];
        return { name: row.name, address: row.address, reasons };
      })
      .filter(({ reasons }) => reasons.length > 0);
    if (matches.length > 0 && !confirm_similar) {
      refuse(409, 'possible_duplicates', 'Oxşar müştəri var.', { matches });
    }
    const request: Row = {
      id: crypto.randomUUID(),
      doc_no: nextNo(customerRequests, 'MS'),
      status: 'pending',
      ...sent,
      customer_name: sent.name,
      customer_id: null,
      created_by: me.id,
      requested_by_name: me.name,
      created_at: now(),
      requested_at: now(),
      possible_duplicates: [],
    };
    if (!approval()) {
      const { name, contact_person, address, district, latitude, longitude, tax_id } = sent;
      const customer: Row = {
        name,
        phone: sent.phone,
        contact_person,
        address,
        district,
        latitude,
        longitude,
        vat_code: tax_id,
        id: crypto.randomUUID(),
        doc_no: `M-${1001 + customers.length}`,
        status: 'active',
        tier: 'bronze',
        payment_terms: 'cash',
        credit_limit: null,
        price_list_id: null,
        advance_amount: '0.00',
        points_balance: 0,
        last_sale_at: null,
        expeditor_id: me.id,
        expeditor_name: me.name,
      };
      customers.push(customer);
      Object.assign(request, { status: 'approved', customer_id: customer.id, decided_at: now() });
    }
    customerRequests.unshift(request);
    const replaced = customerRequests.find((row) => row.id === resubmit_of);
    if (replaced) Object.assign(replaced, { resubmitted_by_id: request.id, resubmitted_by_doc_no: request.doc_no });
    return c.json(request, 201);
  });

  app.get('/field/deposit-return-requests', (c) => {
    const me = may(c);
    const { customer_id } = c.req.query();
    return c.json(
      depositReturns.filter((row) => row.created_by === me.id && (!customer_id || row.customer_id === customer_id)),
    );
  });
}

import type { Company } from '../company';
import {
  body,
  type Ctx,
  choose,
  day,
  dec,
  find,
  need,
  nextNo,
  now,
  page,
  past,
  type Row,
  refuse,
  round2,
  sum,
  uuid,
} from '../kit';
import { pdf } from '../pdf';

type Line = { product_id: string; qty: number; unit_cost: number | null } & Record<string, unknown>;
type Asked = { supplier_id: string; location_id: string; notes?: string | null; lines: Line[] } & Record<string, any>;

/** A draft of an order; its figures follow from its lines. */
export function newPurchaseOrder(tables: Company['tables'], asked: Asked) {
  const { purchaseOrders } = tables;
  const order: Row = {
    id: crypto.randomUUID(),
    doc_no: nextNo(purchaseOrders, 'AS'),
    kind: 'goods',
    status: 'draft',
    created_at: new Date().toISOString(),
    expected_delivery_date: null,
    payment_terms: null,
    currency_code: null,
    notes: null,
    header_discount_amount: '0.00',
    grn_no: null,
    received_at: null,
    completed_at: null,
    invoice_no: null,
    events: [],
  };
  order.events.push({ kind: 'created', when: order.created_at, ref_doc_no: order.doc_no, detail: null, amount: null });
  purchaseOrders.unshift(write(tables, order, asked));
  return order;
}

/** Puts what was sent into an order. What was not sent stays. */
function write({ products, suppliers, locations }: Company['tables'], order: Row, asked: Asked): Row {
  const { save_as_draft: _, lines: sent = [], ...fields } = asked;
  const lines = sent.map(({ qty, unit_cost, ...line }, i): Row => {
    const product = find(products, line.product_id);
    const price = unit_cost ?? round2((Number(product.cost_price) || 0) * (1 + Number(product.vat_rate ?? 18) / 100));
    const discount = Number(line.discount_amount ?? 0);
    return {
      id: crypto.randomUUID(),
      line_no: i + 1,
      ...line,
      product_name: product.name_az,
      unit: product.unit,
      qty: dec(qty, 3),
      unit_cost: dec(price, 4),
      discount_amount: dec(discount),
      line_total: dec(line.is_gift ? 0 : price * qty - discount),
      received_qty: '0.000',
      remaining_qty: dec(qty, 3),
      invoiced_qty: '0.000',
      ...((fields.kind ?? order.kind) === 'service' && { is_service: true }),
    };
  });
  const total = round2(sum(lines, (line) => line.line_total) - Number(fields.header_discount_amount ?? 0));
  return Object.assign(order, fields, {
    supplier_name: suppliers.find((one) => one.id === asked.supplier_id)?.name ?? null,
    location_name: locations.find((one) => one.id === asked.location_id)?.name ?? null,
    lines,
    subtotal: dec(total),
    vat_total: dec(round2((total * 18) / 118)),
    total: dec(total),
  });
}

const purchaseDebts = ({ payables }: Company['tables'], order: Row) =>
  payables.filter((debt) => debt.ref_id === order.id && !debt.cancelled);
/** The order as it stands: what is paid follows from its debts. */
export function shownPurchase(tables: Company['tables'], { events: _, settled, ...order }: Row): Row {
  const debts = purchaseDebts(tables, order as Row);
  const inOwn = (debt: Row, amount: string) => round2(Number(amount) / (debt.rate ?? 1)); // a receipt is owed in manats
  const owed = settled ? Number(order.total) : sum(debts, (debt) => inOwn(debt, debt.amount));
  const paid = settled ? owed : sum(debts, (debt) => inOwn(debt, debt.paid_amount));
  let status = order.status;
  if (status === 'received' && paid > 0) status = paid < owed ? 'partially_paid' : 'paid';
  const balance = settled || debts.length > 0 ? owed - paid : Number(order.total);
  return { ...order, status, paid_amount: dec(paid), balance_amount: dec(status === 'cancelled' ? 0 : balance) };
}

const STORY = [
  'draft',
  'confirmed',
  'received',
  'partially_paid',
  'paid',
  'completed',
  'cancelled',
  'confirmed',
  'received',
];

export function purchaseOrders({ app, tables, books }: Company) {
  const { products, suppliers, locations } = tables;
  tables.purchaseOrders = [];
  tables.goodsReceived = [];
  tell();

  /** Those of the last months, and the older ones. */
  const all = () => [...tables.purchaseOrders, ...tables.pastPurchases];
  const one = (c: Ctx) => find(all(), c.req.param('id'));
  const nameOf = (id: string) => suppliers.find((row) => row.id === id)?.name ?? null;
  const debtsOf = (order: Row) => purchaseDebts(tables, order);

  const show = (order: Row) => shownPurchase(tables, order);

  app.get('/purchase-orders', (c) => {
    need(c, 'po.read', 'po.write', 'reports.view');
    const shown = all().map((order) => show(order) as unknown as Row);
    const search = ['doc_no', 'supplier_name'];
    return page(c, choose(c, shown, { search, filters: ['status', 'supplier_id'], date: 'created_at' }));
  });
  app.get('/purchase-orders/:id', (c) => c.json((need(c, 'po.read', 'po.write'), show(one(c)))));
  app.get('/purchase-orders/:id/pdf', (c) => {
    need(c, 'po.read', 'po.write');
    const order = one(c);
    const lines = order.lines.map((line: Row) => `${line.qty} x ${line.unit_cost}  ${line.product_name}`);
    const total = `CƏMİ ${order.total} ${order.currency_code ?? 'AZN'}`;
    return pdf(c, [`ALIS SIFARISI ${order.doc_no ?? ''}`, order.supplier_name ?? '', ...lines, total]);
  });
  const checked = (asked: Asked) => {
    const supplier = find(suppliers, asked.supplier_id);
    if (supplier.status === 'inactive') refuse(409, 'supplier_inactive', 'Təchizatçı deaktivdir.');
    if (!(asked.lines?.length > 0)) refuse(422, 'no_lines', 'Sifarişdə məhsul yoxdur.');
    return asked;
  };
  app.post('/purchase-orders', async (c) => {
    const me = need(c, 'po.write');
    const asked = checked((await body(c)) as Asked);
    const order = newPurchaseOrder(tables, asked);
    Object.assign(order, { created_by_name: me.name, status: asked.save_as_draft ? 'draft' : 'confirmed' });
    return c.json(show(order), 201);
  });
  app.put('/purchase-orders/:id', async (c) => {
    need(c, 'po.write');
    const order = one(c);
    if (!['draft', 'confirmed'].includes(order.status)) refuse(409, 'po_not_editable', 'Sifariş dəyişdirilmir.');
    return c.json(show(write(tables, order, checked((await body(c)) as Asked))));
  });
  app.post('/purchase-orders/:id/:action{confirm|cancel|complete}', (c) => {
    const me = need(c, 'po.write', 'po.approve');
    const order = one(c);
    const { status } = show(order);
    const action = c.req.param('action');
    if (action === 'confirm' && status !== 'draft') refuse(409, 'invalid_state', 'Statusu buna icazə vermir.');
    if (action === 'cancel' && !['draft', 'confirmed'].includes(status)) {
      refuse(409, status === 'completed' ? 'cannot_cancel_completed' : 'cannot_cancel_received', 'Ləğv edilmir.');
    }
    if (action === 'complete' && !['received', 'partially_paid', 'paid'].includes(status)) {
      refuse(409, 'cannot_complete', 'Hələ mal qəbul olunmayıb.');
    }
    order.status = { confirm: 'confirmed', cancel: 'cancelled', complete: 'completed' }[action];
    if (action === 'complete') order.completed_at = now();
    if (action !== 'confirm') {
      order.events.push({ kind: order.status, when: now(), ref_doc_no: order.doc_no, detail: me.name, amount: null });
    }
    return c.json(show(order));
  });

  // ---------------------------------------------------------------- who is owed what, and what is paid

  app.get('/purchase-orders/:id/landed', (c) => {
    need(c, 'po.read', 'po.write', 'ap.write');
    const order = one(c);
    const debts = debtsOf(order);
    const left = (debt: Row) => Number(debt.amount) - Number(debt.paid_amount);
    const payees = [...new Set(debts.map((debt) => debt.supplier_id))].map((payee_id) => {
      const his = debts.filter((debt) => debt.supplier_id === payee_id);
      return {
        payee_id,
        payee_name: nameOf(payee_id),
        amount: dec(sum(his, (debt) => debt.amount)),
        left: dec(sum(his, left)),
        kinds: [...new Set(his.flatMap((debt) => debt.kinds ?? []))],
        payable_ids: his.map((debt) => debt.id),
      };
    });
    const ids = new Set(debts.map((debt) => debt.id));
    const payments = tables.supplierPayments.filter((payment) => payment.shares.some((s: Row) => ids.has(s.debt_id)));
    return c.json({
      payees,
      debts: debts.map((debt) => {
        const days_left = Math.round((Date.parse(debt.due_date) - Date.parse(day())) / 86_400_000);
        return {
          payable_id: debt.id,
          payee_id: debt.supplier_id,
          payee_name: nameOf(debt.supplier_id),
          doc_no: debt.doc_no,
          status: debt.status,
          grn_no: debt.grn_no ?? null,
          due_date: debt.due_date,
          overdue: left(debt) > 0 && days_left < 0,
          days_left,
          amount: debt.amount,
          paid: debt.paid_amount,
          left: dec(left(debt)),
          currency_code: debt.currency_code === 'AZN' ? null : debt.currency_code,
        };
      }),
      payments: payments.map((payment) => ({
        id: payment.id,
        payee_name: payment.supplier_name,
        date: payment.created_at,
        method: payment.method,
        amount: dec(
          sum(
            payment.shares.filter((share: Row) => ids.has(share.debt_id)),
            (share: Row) => share.amount,
          ),
        ),
        cash_location_name: tables.moneyNodes.find((node) => node.id === payment.cash_location_id)?.name ?? null,
        payable_doc_no: debts.find((debt) => debt.id === payment.shares[0]?.debt_id)?.doc_no ?? null,
        reference: payment.reference ?? null,
      })),
    });
  });
  app.get('/purchase-orders/:id/events', (c) => {
    need(c, 'po.read', 'po.write');
    return c.json({ events: [...one(c).events].reverse() });
  });
  app.post('/purchase-orders/:id/pay', async (c) => {
    need(c, 'ap.write');
    const order = one(c);
    const { payee_id, payable_id, amount, method, account, cash_location_id, reference, payment_date } = await body(c);
    if (!['received', 'partially_paid', 'paid', 'completed'].includes(show(order).status)) {
      refuse(409, 'cannot_pay_yet', 'Hələ mal qəbul olunmayıb.');
    }
    const his = debtsOf(order).filter((debt) => debt.supplier_id === payee_id);
    if (his.length === 0) refuse(409, 'payable_not_found', 'Borc tapılmadı.');
    if (his.some((debt) => debt.held && (!payable_id || debt.id === payable_id))) {
      refuse(409, 'payable_on_hold', 'Borc dayandırılıb.');
    }
    const open = his.filter((debt) => debt.status !== 'paid' && (!payable_id || debt.id === payable_id));
    const owed = round2(sum(open, (debt) => Number(debt.amount) - Number(debt.paid_amount)));
    if (owed <= 0) refuse(409, 'no_open_payable', 'Açıq borc qalmayıb.');
    if (Number(amount) > owed + 0.001) refuse(409, 'payment_exceeds_balance', 'Məbləğ borcdan çoxdur.');
    const from = cash_location_id ?? (account === 'cash' ? books.money.safeOf(locations[1].id) : books.money.bank());
    if (books.money.balance(from) < Number(amount)) refuse(409, 'insufficient_funds', 'Hesabda pul çatmır.');
    const payment = books.suppliers.receive(find(suppliers, payee_id), Number(amount), {
      id: crypto.randomUUID(),
      method,
      account,
      cash_location_id: from,
      reference,
      status: 'paid',
      created_at: payment_date ? new Date(payment_date).toISOString() : now(),
    });
    let rest = Number(amount);
    books.suppliers.pay(
      payment,
      open.flatMap((debt) => {
        const share = Math.min(rest, round2(Number(debt.amount) - Number(debt.paid_amount)));
        rest = round2(rest - share);
        return share > 0 ? [{ debt_id: debt.id, amount: share }] : [];
      }),
    );
    books.money.move({ from, amount: Number(amount), kind: 'supplier_payment', doc_no: payment.doc_no });
    order.events.push({
      kind: 'payment',
      when: now(),
      ref_doc_no: payment.doc_no,
      detail: method,
      amount: dec(amount),
    });
    return c.json({}, 201);
  });

  /** Half a year of orders in every state. */
  function tell() {
    for (let i = 107; i >= 0; i--) {
      const lines: Line[] = [0, 1, 2].slice(0, 1 + (i % 3)).map((n) => ({
        product_id: products[(60 + i * 4 + n) % products.length].id,
        qty: 20 + n * 10,
        unit_cost: null,
        ...(i % 11 === 3 && n === 1 && { is_gift: true, gift_mode: 'free' }),
        ...(i % 7 === 2 && n === 0 && { discount_amount: 4.5 }),
        ...(i === 19 && { is_service: true }),
      }));
      const status = STORY[i % STORY.length];
      const ago = -2 - Math.round(i * 1.6);
      const supplier = suppliers[i % 7];
      const asked = { supplier_id: supplier.id, location_id: locations[i % 3 ? 0 : 1].id, lines };
      const order = newPurchaseOrder(tables, asked);
      Object.assign(order, {
        id: uuid(`purchase order ${i}`),
        doc_no: i === 20 ? null : `AS-${1220 - i}`,
        created_at: past(ago, '10:05'),
        expected_delivery_date: day(ago + 5),
        payment_terms: supplier.payment_terms,
        status,
        currency_code: i % 19 === 7 ? 'USD' : null,
        created_by_name: 'Emin Rüstəmov',
        kind: i === 19 ? 'service' : 'goods',
        notes: i % 6 === 1 ? 'Səhər saat 11-ə qədər gətirilsin.' : null,
      });
      order.events[0].when = order.created_at;
      if (!['received', 'partially_paid', 'paid', 'completed'].includes(status)) continue;

      const grn_no = `MQ-${2120 - i}`;
      const half = i % 9 === 8; // the rest is still to come
      for (const line of order.lines as Row[]) {
        const came = Number(line.qty) * (half ? 0.5 : 1);
        Object.assign(line, { received_qty: dec(came, 3), remaining_qty: dec(Number(line.qty) - came, 3) });
        tables.goodsReceived.unshift({
          id: uuid(`goods received ${line.id}`),
          grn_no,
          po_id: order.id,
          po_doc_no: order.doc_no,
          product_name: line.product_name,
          barcode: find(products, line.product_id).barcode,
          supplier_name: order.supplier_name,
          location_name: order.location_name,
          when: past(ago + 1, '11:30'),
          qty: String(came),
          total_cost: dec((Number(line.line_total) * came) / Number(line.qty) / 1.18),
        });
      }
      const amount = dec(Number(order.total) * (half ? 0.5 : 1));
      Object.assign(order, { status: status === 'completed' ? status : 'received', grn_no });
      Object.assign(order, { received_at: past(ago + 1, '11:30') });
      order.events.push({ kind: 'received', when: order.received_at, ref_doc_no: grn_no, detail: null, amount });
      order.settled = i > 40; // what was bought long ago is paid
      if (order.settled) continue;
      const debt = books.suppliers.owe(supplier, {
        id: uuid(`purchase debt ${i}`),
        amount,
        grn_no,
        ref_type: 'purchase_order',
        ref_id: order.id,
        ref_doc_no: order.doc_no,
        date: day(ago + 1),
        invoice_date: day(ago + 1),
        due_date: day(ago + 16),
        created_at: order.received_at,
        currency_code: order.currency_code ?? 'AZN',
      });
      if (status === 'received') continue;
      const part = status === 'partially_paid' ? round2(Number(amount) * 0.4) : Number(amount);
      const payment = books.suppliers.receive(supplier, part, {
        id: uuid(`purchase payment ${i}`),
        created_at: past(ago + 3, '12:10'),
        method: 'transfer',
        account: 'transfer',
        status: 'paid',
        cash_location_id: books.money.bank(),
      });
      books.suppliers.pay(payment, [{ debt_id: debt.id, amount: part }]);
      const paid = { kind: 'payment', when: payment.created_at, ref_doc_no: payment.doc_no, detail: 'transfer' };
      order.events.push({ ...paid, amount: dec(part) });
    }
  }
}

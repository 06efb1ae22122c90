import { mustBeOpen } from '../accounting/closing';
import type { Company } from '../company';
import {
  body,
  type Ctx,
  day,
  dayOf,
  dec,
  find,
  need,
  page,
  type Row,
  refuse,
  round2,
  search,
  sum,
  timeOf,
} from '../kit';

const READ = ['ap.read', 'ap.write', 'vendors.read', 'vendors.write', 'po.read', 'po.write'];

/** Suppliers with their accounts: what the company owes them, what it has paid, also ahead. */
export function payables({ app, tables, books }: Company) {
  const { suppliers, payables: debts, supplierPayments, locations } = tables;
  const left = (debt: Row) => round2(Number(debt.amount) - Number(debt.paid_amount));
  const nameOf = (id: string) => suppliers.find((one) => one.id === id)?.name ?? null;

  // ---------------------------------------------------------------- suppliers

  const advancesOf = (id: string) =>
    supplierPayments.filter((one) => one.supplier_id === id && Number(one.available_balance) > 0);
  app.get('/suppliers/:id', (c) => {
    need(c, ...READ);
    const { active: _, ...supplier } = find(suppliers, c.req.param('id'));
    const open = debts.filter((debt) => debt.supplier_id === supplier.id && left(debt) > 0);
    const paid = supplierPayments.filter((one) => one.supplier_id === supplier.id && one.status !== 'cancelled');
    return c.json({
      ...supplier,
      purchase_order_count: tables.purchaseOrders.filter((order) => order.supplier_id === supplier.id).length,
      financial_summary: {
        current_balance: dec(sum(open, left)),
        available_advance: dec(sum(advancesOf(supplier.id), (one) => one.available_balance)),
        unpaid_purchase_orders: new Set(open.flatMap((debt) => debt.ref_id ?? [])).size,
        last_payment_date:
          paid
            .map((one) => dayOf(one.created_at))
            .sort()
            .at(-1) ?? null,
        payment_terms: supplier.payment_terms,
        currency: 'AZN',
      },
    });
  });
  app.post('/suppliers/:id/:action{activate|deactivate}', (c) => {
    need(c, 'vendors.write');
    const active = c.req.param('action') === 'activate';
    return c.json(
      Object.assign(find(suppliers, c.req.param('id')), { active, status: active ? 'active' : 'inactive' }),
    );
  });
  app.get('/suppliers/:id/ledger', (c) => {
    need(c, ...READ);
    const id = c.req.param('id');
    const entries = [
      ...debts
        .filter((debt) => debt.supplier_id === id && !debt.cancelled)
        .map((debt) => ({
          type: 'po',
          id: debt.ref_id ?? debt.id,
          date: debt.date,
          doc_no: debt.ref_doc_no ?? debt.doc_no,
          description: debt.grn_no ?? null,
          debit: Number(debt.amount),
          credit: 0,
        })),
      ...supplierPayments
        .filter((one) => one.supplier_id === id && one.status !== 'cancelled')
        .map((one) => ({
          type: one.shares.length > 0 ? 'payment' : 'advance',
          id: one.id,
          date: dayOf(one.created_at),
          doc_no: one.doc_no,
          description: one.note ?? null,
          debit: 0,
          credit: Number(one.amount),
        })),
    ].sort((a, b) => (a.date < b.date ? -1 : 1));
    let balance = 0;
    return c.json(
      entries.map((entry) => {
        balance = round2(balance + entry.debit - entry.credit);
        return { ...entry, debit: dec(entry.debit), credit: dec(entry.credit), balance: dec(balance) };
      }),
    );
  });
  app.get('/suppliers/:id/advances', (c) => {
    need(c, ...READ);
    const rows = advancesOf(c.req.param('id'));
    return c.json({
      advances: rows.map((one) => ({
        id: one.id,
        created_at: one.created_at,
        unapplied_amount: one.available_balance,
        account: one.account ?? one.method,
      })),
      total_available: dec(sum(rows, (one) => one.available_balance)),
    });
  });

  // ---------------------------------------------------------------- debts

  const statusOf = (debt: Row) => {
    if (debt.cancelled) return 'cancelled';
    if (debt.held) return 'on_hold';
    return left(debt) <= 0 ? 'paid' : Number(debt.paid_amount) > 0 ? 'partial' : 'open';
  };
  const showDebt = (debt: Row) => ({
    invoice_no: null,
    notes: null,
    ref_type: 'manual',
    ref_id: null,
    ref_doc_no: null,
    grn_no: null,
    linked_po_id: null,
    linked_po_doc_no: null,
    invoice_date: debt.date,
    invoice_amount: debt.amount,
    ...debt,
    status: statusOf(debt),
    display_status: null,
    supplier_name: nameOf(debt.supplier_id),
    currency_code: debt.currency_code === 'AZN' ? null : debt.currency_code,
    ...(debt.cancelled && { paid_amount: '0.00' }),
  });
  const paymentsOf = (debt: Row) =>
    supplierPayments.flatMap((one) => {
      const shares = [...one.shares, ...(one.undone ?? [])].filter((share: Row) => share.debt_id === debt.id);
      if (shares.length === 0) return [];
      const amount = dec(sum(shares, (share: Row) => share.amount));
      const gone = one.status === 'cancelled';
      return [
        {
          id: one.id,
          created_at: one.created_at,
          amount: gone ? '0.00' : amount,
          status: one.status ?? 'paid',
          cancelled_amount: gone ? amount : null,
          cancel_reason: one.cancel_reason ?? null,
          from_advance: !!one.is_advance,
          method: one.method,
          account: one.account ?? one.method,
          note: one.note ?? null,
        },
      ];
    });
  app.get('/payables', (c) => {
    need(c, ...READ);
    const { status, q } = c.req.query();
    const rows = debts.map((debt) => showDebt(debt) as unknown as Row).sort((a, b) => (a.date > b.date ? -1 : 1));
    const open = ['open', 'partial', 'on_hold'];
    const shown = rows.filter((row) => !status || (status === 'outstanding' ? open : [status]).includes(row.status));
    return page(c, search(shown, q, ['doc_no', 'supplier_name', 'ref_doc_no', 'grn_no']));
  });
  app.get('/payables/:id', (c) => {
    need(c, ...READ);
    const debt = find(debts, c.req.param('id'));
    return c.json({ ...showDebt(debt), payments: paymentsOf(debt) });
  });
  app.put('/payables/:id', async (c) => {
    need(c, 'ap.write');
    const { invoice_date, due_date, notes } = await body(c);
    const debt = find(debts, c.req.param('id'));
    return c.json(showDebt(Object.assign(debt, { invoice_date, due_date: due_date ?? debt.due_date, notes })));
  });
  app.put('/payables/:id/status', async (c) => {
    need(c, 'ap.write');
    const debt = find(debts, c.req.param('id'));
    const { status } = await body(c);
    const is = statusOf(debt);
    if (is === 'paid') refuse(409, 'cannot_change_paid', 'Borc tam ödənilib.');
    if (is === 'cancelled') refuse(409, 'cannot_change_cancelled', 'Borc ləğv edilib.');
    if (status === 'cancelled') {
      if (Number(debt.paid_amount) > 0) refuse(409, 'cannot_cancel_with_payment', 'Borc üzrə ödəniş var.');
      Object.assign(debt, { cancelled: true, was: debt.amount, paid_amount: debt.amount });
      books.suppliers.settled(find(suppliers, debt.supplier_id));
    } else debt.held = status === 'on_hold';
    return c.json(showDebt(debt));
  });

  // ---------------------------------------------------------------- payments

  for (const one of supplierPayments) {
    one.is_advance ??= one.shares.length === 0;
    one.account ??= one.method;
  }
  const showPayment = (one: Row) => {
    const share = one.shares[0] ?? one.undone?.[0];
    const debt = share && debts.find((row) => row.id === share.debt_id);
    return {
      status: 'paid',
      cancelled_amount: null,
      cancel_reason: null,
      replaced_by_id: null,
      reference: null,
      note: null,
      cash_location_id: null,
      currency_code: null,
      amount_fc: null,
      ...one,
      unapplied_amount: one.available_balance,
      payable_id: one.is_advance ? null : (debt?.id ?? null),
      payable_doc_no: one.is_advance ? null : (debt?.doc_no ?? null),
      advance_debts: one.is_advance
        ? one.shares.map(({ debt_id, amount }: Row) => ({
            payable_id: debt_id,
            amount: dec(amount),
            doc_no: debts.find((row) => row.id === debt_id)?.doc_no ?? null,
          }))
        : [],
    };
  };
  const from = (account: string, node?: string | null) =>
    node ?? (account === 'cash' ? books.money.safeOf(locations[1].id) : books.money.bank());
  function pay(supplier: Row, amount: number, fields: Row) {
    const node = from(fields.account, fields.cash_location_id);
    if (books.money.balance(node) < amount) refuse(409, 'insufficient_funds', 'Hesabda kifayət qədər pul yoxdur.');
    const one = books.suppliers.receive(supplier, amount, { ...fields, cash_location_id: node, status: 'paid' });
    books.money.move({ from: node, amount, kind: 'supplier_payment', doc_no: one.doc_no });
    return one;
  }

  app.get('/supplier-payments', (c) => {
    need(c, ...READ);
    const rows = [...supplierPayments].sort((a, b) => (a.created_at > b.created_at ? -1 : 1));
    return page(c, rows, {}, (row) => {
      const { advance_debts: _, supplier_name: __, ...shown } = showPayment(row) as unknown as Row;
      return shown;
    });
  });
  const payment = (c: Ctx) => find(supplierPayments, c.req.param('id'));
  app.get('/supplier-payments/:id', (c) => c.json((need(c, ...READ), showPayment(payment(c)))));
  app.post('/supplier-payments', async (c) => {
    need(c, 'ap.write');
    const { supplier_id, payable_id, amount, doc_date, ...fields } = await body(c);
    mustBeOpen(tables, 'cash_bank', doc_date ?? day());
    const debt = payable_id ? find(debts, payable_id) : null;
    if (!(Number(amount) > 0)) refuse(422, 'amount_invalid', 'Məbləğ yanlışdır.');
    if (debt?.held) refuse(409, 'payable_on_hold', 'Borc dayandırılıb.');
    if (debt && Number(amount) > left(debt) + 0.001) refuse(409, 'payment_exceeds_balance', 'Məbləğ borcdan çoxdur.');
    const id = crypto.randomUUID();
    const what = { id, ...fields, is_advance: !debt, created_at: timeOf(doc_date) };
    const one = pay(find(suppliers, supplier_id), Number(amount), what);
    if (debt) books.suppliers.pay(one, [{ debt_id: debt.id, amount: Number(amount) }]);
    return c.json(showPayment(one), 201);
  });
  app.post('/supplier-payments/:id/apply', async (c) => {
    need(c, 'ap.write');
    const { payable_id, amount } = await body(c);
    const debt = find(debts, payable_id);
    const much = Math.min(Number(amount), left(debt));
    if (Number(payment(c).available_balance) <= 0) refuse(409, 'advance_exhausted', 'Avansdan heç nə qalmayıb.');
    if (much <= 0) refuse(409, 'nothing_to_apply', 'Borc artıq bağlıdır.');
    books.suppliers.pay(payment(c), [{ debt_id: debt.id, amount: much }]);
    return c.json({});
  });
  /** Takes a payment back; it stays in the list as a cancelled one. */
  function undo(one: Row, reason: string) {
    if (one.status === 'cancelled') refuse(409, 'already_cancelled', 'Ödəniş artıq ləğv edilib.');
    const shares = one.shares;
    books.suppliers.undo(one);
    const { cash_location_id: to, doc_no } = one;
    books.money.move({ to, amount: Number(one.amount), kind: 'supplier_payment', doc_no });
    Object.assign(one, { status: 'cancelled', cancelled_amount: one.amount, cancel_reason: reason });
    Object.assign(one, { shares: [], undone: shares, available_balance: '0.00' });
    supplierPayments.push(one);
    return shares;
  }
  app.post('/supplier-payments/:id/cancel', async (c) => {
    need(c, 'ap.payment.cancel');
    const { reason } = await body(c);
    if (!reason) refuse(422, 'reason_required', 'Səbəb yazılmalıdır.');
    undo(payment(c), reason);
    return c.json(showPayment(payment(c)));
  });
  app.post('/supplier-payments/:id/edit', async (c) => {
    need(c, 'ap.payment.edit');
    const old = payment(c);
    const { reason, amount, doc_date, ...fields } = await body(c);
    if (!reason) refuse(422, 'reason_required', 'Səbəb yazılmalıdır.');
    mustBeOpen(tables, 'cash_bank', doc_date ?? dayOf(old.created_at));
    const shares = undo(old, reason);
    const { method, account, is_advance, supplier_id } = old;
    const id = crypto.randomUUID();
    const created_at = doc_date ? timeOf(doc_date) : old.created_at;
    const what = { id, method, account, is_advance, ...fields, created_at };
    const one = pay(find(suppliers, supplier_id), Number(amount), what);
    let rest = Number(amount);
    for (const { debt_id } of shares) {
      const much = Math.min(rest, left(find(debts, debt_id)));
      rest = round2(rest - much);
      if (much > 0) books.suppliers.pay(one, [{ debt_id, amount: much }]);
    }
    old.replaced_by_id = one.id;
    return c.json(showPayment(one));
  });
}

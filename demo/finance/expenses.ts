import { mustBeOpen } from '../accounting/closing';
import type { Company } from '../company';
import {
  body,
  type Ctx,
  choose,
  dec,
  find,
  mustBe,
  need,
  nextNo,
  now,
  page,
  type Row,
  refuse,
  round2,
  sum,
  timeOf,
} from '../kit';
import type { Person } from '../people';
import { campaignOf } from './campaigns';

const WRITES = ['accounting.post', 'cash.write', 'ap.write'];
const READS = [...WRITES, 'accounting.view', 'cash.read', 'ap.read'];
type Sent = Record<string, any>;

/** What the company has spent: a posted expense has left a money place, or is owed to a supplier or an employee. */
export function openExpenses(company: Company) {
  const { tables, books } = company;
  const { suppliers, payables, moneyNodes, employees } = tables;
  tables.expenses ??= [];
  const rows = tables.expenses;
  const nameIn = (list: Row[], id: string | null) => list.find((one) => one.id === id)?.name ?? null;

  function write(row: Row, { action: _, lines = [], ...sent }: Sent) {
    const net = round2(Number(sent.net_amount));
    if (!(net > 0)) refuse(422, 'invalid_amount', 'Məbləğ sıfırdan böyük olmalıdır.');
    const contract = tables.contracts.find((one) => one.id === sent.contract_id);
    if (contract && contract.party_id !== sent.supplier_id) {
      refuse(422, 'contract_mismatch', 'Müqavilə bu təchizatçının deyil.');
    }
    const vat = round2((net * Number(sent.vat_rate)) / 100);
    return Object.assign(row, sent, campaignOf(tables, sent.campaign_id), {
      net_amount: dec(net),
      vat_amount: dec(vat),
      total: dec(net + vat),
      category_name: nameIn(tables.expenseCategories, sent.category_id),
      supplier_name: nameIn(suppliers, sent.supplier_id),
      employee_name: nameIn(employees, sent.employee_id),
      cash_location_name: nameIn(moneyNodes, sent.cash_location_id),
      contract_number: contract?.number ?? null,
      lines: lines.map((line: Row) => ({ ...line, id: line.id ?? crypto.randomUUID() })),
    });
  }
  function check(row: Row) {
    const { payment_method: method, cash_location_id: place, lines } = row;
    if (method === 'ap' && !row.supplier_id) refuse(422, 'supplier_required', 'Təchizatçını seçin.');
    if (method === 'accountable' && !row.employee_id) refuse(422, 'employee_required', 'Kimin ödədiyini seçin.');
    if (lines.length > 0 && round2(sum(lines as Row[], (line) => line.amount) - Number(row.net_amount)) !== 0) {
      refuse(422, 'split_mismatch', 'Bölgü məbləğə bərabər deyil.');
    }
    if (method !== 'cash' && method !== 'bank') return;
    const node = moneyNodes.find((one) => one.id === place);
    if (!node?.active) refuse(422, 'cash_location_required', 'Kassanı və ya bank hesabını seçin.');
    if ((node?.kind === 'bank') !== (method === 'bank')) refuse(422, 'invalid_cash_desk', 'Kassa uyğun deyil.');
    books.money.mustHave(place, Number(row.total));
  }
  function post(row: Row, by: Person) {
    check(row);
    const [amount, title] = [Number(row.total), row.memo ?? row.category_name];
    const { doc_no, doc_date, cash_location_id: from } = row;
    const created_at = timeOf(doc_date);
    if (row.payment_method === 'ap') {
      const debt = { id: crypto.randomUUID(), amount: row.total, date: doc_date, due_date: row.due_date ?? doc_date };
      const of = { ref_type: 'expense', ref_id: row.id, ref_doc_no: doc_no, contract_id: row.contract_id ?? null };
      row.payable_id = books.suppliers.owe(find(suppliers, row.supplier_id), { ...debt, ...of, created_at }).id;
    } else if (from) books.money.move({ from, amount, kind: 'expense', title, doc_no, created_at, by: by.name });
    return Object.assign(row, { status: 'posted', posted_at: now() });
  }
  /** Takes a posted expense back: its money returns, or its debt is gone. */
  function cancel(row: Row, reason: string, by: Person) {
    const { doc_no, cash_location_id: to, payable_id, total } = row;
    const debt = payables.find((one) => one.id === payable_id);
    if (debt && !debt.cancelled && Number(debt.paid_amount) > 0) {
      refuse(409, 'cannot_cancel_with_payment', 'Borc üzrə ödəniş var: əvvəlcə onu ləğv edin.');
    }
    if (debt) {
      Object.assign(debt, { cancelled: true, was: debt.amount, paid_amount: debt.amount });
      books.suppliers.settled(find(suppliers, debt.supplier_id));
    } else if (to) {
      books.money.move({ to, amount: Number(total), kind: 'expense', title: reason, doc_no, by: by.name });
    }
    return Object.assign(row, { status: 'cancelled', cancel_reason: reason });
  }
  const create = (sent: Sent, more: object = {}): Row => {
    const row = {
      id: crypto.randomUUID(),
      doc_no: nextNo(rows, 'XR'),
      status: 'draft',
      created_at: now(),
      payable_id: null,
      cancel_reason: null,
      replaced_by_id: null,
      ...more,
    };
    write(row, sent);
    rows.unshift(row);
    return row;
  };
  return { write, check, post, cancel, create };
}

export function expenses(company: Company) {
  const { app, tables } = company;
  const book = openExpenses(company);
  const one = (c: Ctx) => find(tables.expenses, c.req.param('id'));
  const draft = (row: Row) =>
    row.status === 'draft' ? row : refuse(409, 'not_editable', 'Yalnız qaralama dəyişdirilir.');
  const check = (row: Row) => {
    mustBeOpen(tables, 'cash_bank', row.doc_date);
    book.check(row);
  };

  app.get('/finance/expenses', (c) => {
    need(c, ...READS);
    const search = ['doc_no', 'memo', 'invoice_no', 'supplier_name', 'category_name'];
    return page(c, choose(c, tables.expenses, { search, filters: ['status'] }));
  });
  app.get('/finance/expenses/:id', (c) => c.json((need(c, ...READS), one(c))));
  app.post('/finance/expenses', async (c) => {
    const me = need(c, ...WRITES);
    const sent = await body(c);
    if (sent.action === 'post') check(book.write({} as Row, sent)); // a refused one leaves no draft
    const row = book.create(sent);
    return c.json(sent.action === 'post' ? book.post(row, me) : row, 201);
  });
  app.put('/finance/expenses/:id', async (c) => {
    const me = need(c, ...WRITES);
    const [row, sent] = [draft(one(c)), await body(c)];
    if (sent.action === 'post') check(book.write({} as Row, sent));
    book.write(row, sent);
    return c.json(sent.action === 'post' ? book.post(row, me) : row);
  });
  app.post('/finance/expenses/:id/post', (c) => {
    const me = need(c, ...WRITES);
    const row = draft(one(c));
    check(row);
    return c.json(book.post(row, me));
  });
  app.post('/finance/expenses/:id/cancel', async (c) => {
    const row = one(c);
    const { reason, make_copy } = await body(c);
    if (row.status === 'draft') return c.json((need(c, ...WRITES), Object.assign(row, { status: 'cancelled' })));
    const me = need(c, 'expense.cancel');
    if (row.status !== 'posted') refuse(409, 'invalid_status', 'Xərc artıq ləğv edilib.');
    if (!reason) refuse(422, 'reason_required', 'Səbəbi yazın.');
    book.cancel(row, reason, me);
    if (!make_copy) return c.json(row);
    const { id: _, doc_no: __, status: ___, created_at: ____, ...same } = row;
    const copy = book.create({ ...same, payable_id: null, cancel_reason: null });
    row.replaced_by_id = copy.id;
    return c.json(copy);
  });
  app.patch('/finance/expenses/:id/campaign', async (c) => {
    need(c, ...WRITES);
    const row = one(c);
    mustBe(row, 'draft', 'posted');
    const { line_id, campaign_id } = await body(c);
    const { campaign_doc_no: _, ...campaign } = campaignOf(tables, campaign_id);
    Object.assign(line_id ? find(row.lines as Row[], line_id) : row, campaign);
    return c.json(row);
  });
}

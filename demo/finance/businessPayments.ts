import { mustBeOpen } from '../accounting/closing';
import type { Company } from '../company';
import {
  body,
  type Ctx,
  day,
  dayOf,
  dec,
  find,
  mustDate,
  need,
  nextNo,
  now,
  type Row,
  refuse,
  round2,
  sum,
} from '../kit';
import type { Person } from '../people';
import { openReceipts } from './receipts';

/** Money of a business that is split over its branches: each gets a receipt of its own. */
export function openBusinessPayments(company: Company) {
  const { tables, books, people } = company;
  const { customers, payments } = tables;
  const { mustFit, mustGiveBack, nodeOf, take, cancel } = openReceipts(company);
  tables.businessPayments ??= [];
  const rows = tables.businessPayments;

  function checked(sent: Record<string, any>, business: Row) {
    const { splits = [], amount, method, cash_location_id } = sent;
    const ids = splits.map((split: Row) => split.branch_customer_id);
    if (!(Number(amount) > 0) || splits.length === 0) refuse(422, 'invalid_amount', 'Ən azı bir məbləğ yazın.');
    if (new Set(ids).size < ids.length) refuse(422, 'split_duplicate_branch', 'Filial iki dəfə yazılıb.');
    for (const id of ids) {
      if (customers.find((one) => one.id === id)?.parent_customer_id !== business.id) {
        refuse(422, 'split_not_branch', 'Pay yalnız bu biznesin filialına yazıla bilər.');
      }
    }
    if (round2(sum(splits, (split: Row) => split.amount) - Number(amount)) !== 0) {
      refuse(422, 'split_total_mismatch', 'Filialların payı ödənişə bərabər deyil.');
    }
    mustFit(method, cash_location_id);
  }
  /** Writes the shares as receipts of the branches; each pays its oldest debts. */
  function split(row: Row, { splits, doc_date, amount, received_by, ...sent }: Record<string, any>, by: Person) {
    const receiver = people.find((person) => person.id === received_by) ?? by;
    const received = { received_by: receiver.id, received_by_name: receiver.name };
    const { method, cash_location_id = null, reference_no = null, note = null } = sent;
    const fields = { method, cash_location_id, reference_no, note, ...received };
    Object.assign(row, fields, { amount: dec(amount) });
    row.receipts = splits.map((share: Row) => {
      const branch = find(customers, share.branch_customer_id);
      const made = { id: crypto.randomUUID(), business_payment_id: row.id, doc_date };
      const receipt = take(branch, Number(share.amount), { ...fields, ...made }, by);
      books.customers.payOldest(receipt);
      row.created_at = receipt.created_at;
      return receipt.id;
    });
    return row;
  }
  const receiptsOf = (row: Row) => (row.receipts as string[]).map((id) => find(payments, id));
  const show = (row: Row) => ({
    ...row,
    business_name: find(customers, row.business_customer_id).name,
    cash_location_name: nodeOf(row)?.name ?? null,
    lines: receiptsOf(row).map((receipt) => {
      const branch = find(customers, receipt.customer_id);
      const advance = Number(receipt.available_balance);
      return {
        payment_id: receipt.id,
        branch_customer_id: branch.id,
        branch_name: branch.name,
        branch_no: branch.doc_no,
        doc_no: receipt.doc_no,
        zone: branch.district,
        amount: receipt.cancelled_amount ?? receipt.amount,
        applied: dec(sum(receipt.shares, (share: Row) => share.amount)),
        advance: dec(advance),
      };
    }),
  });
  const make = (business: Row, sent: Record<string, any>, by: Person, id: string = crypto.randomUUID()): Row => {
    checked(sent, business);
    const row: Row = {
      id,
      doc_no: nextNo(rows, 'BO'),
      business_customer_id: business.id,
      status: 'posted',
      user_name: by.name,
      cancel_reason: null,
      cancelled_at: null,
      cancelled_by_name: null,
      edit_count: 0,
      edited_at: null,
      edited_by_name: null,
      edit_reason: null,
    };
    rows.unshift(split(row, sent, by));
    return row;
  };
  function edit(row: Row, { reason, ...sent }: Record<string, any>, by: Person) {
    checked(sent, find(customers, row.business_customer_id));
    mustGiveBack(row, sent);
    for (const receipt of receiptsOf(row)) cancel(receipt, reason, by);
    split(row, { ...sent, doc_date: sent.doc_date ?? dayOf(row.created_at) }, by);
    const how = { edited_at: now(), edited_by_name: by.name, edit_reason: reason };
    return Object.assign(row, { edit_count: row.edit_count + 1, ...how });
  }
  function undo(row: Row, reason: string, by: Person) {
    mustGiveBack(row);
    for (const receipt of receiptsOf(row)) cancel(receipt, reason, by);
    const how = { cancel_reason: reason, cancelled_at: now(), cancelled_by_name: by.name };
    return Object.assign(row, { status: 'cancelled', ...how });
  }
  return { make, edit, undo, show };
}

export function businessPayments(company: Company) {
  const { app, tables } = company;
  const { make, edit, undo, show } = openBusinessPayments(company);
  const standing = (c: Ctx, reason: unknown) => {
    const row = find(tables.businessPayments, c.req.param('id'));
    if (!reason) refuse(422, 'reason_required', 'Səbəbi yazın.');
    if (row.status === 'cancelled') refuse(409, 'already_cancelled', 'Ödəniş artıq ləğv edilib.');
    return row;
  };

  app.post('/business-payments', async (c) => {
    const me = need(c, 'ar.write');
    const { business_customer_id, ...sent } = await body(c);
    mustDate(me, sent.doc_date ?? day(), 'backdate.customer_payment');
    mustBeOpen(tables, 'cash_bank', sent.doc_date ?? day());
    const business = tables.customers.find((row) => row.id === business_customer_id);
    return c.json(show(make(business ?? refuse(404, 'business_not_found', 'Biznes tapılmadı.'), sent, me)), 201);
  });
  app.get('/business-payments/:id', (c) => {
    need(c, 'ar.read', 'ar.write');
    return c.json(show(find(tables.businessPayments, c.req.param('id'))));
  });
  app.post('/business-payments/:id/edit', async (c) => {
    const me = need(c, 'ar.payment.edit');
    const sent = await body(c);
    const row = standing(c, sent.reason);
    if (sent.doc_date) mustDate(me, sent.doc_date, 'backdate.customer_payment');
    mustBeOpen(tables, 'cash_bank', sent.doc_date ?? dayOf(row.created_at));
    return c.json(show(edit(row, sent, me)));
  });
  app.post('/business-payments/:id/cancel', async (c) => {
    const me = need(c, 'ar.payment.cancel');
    const { reason } = await body(c);
    return c.json(show(undo(standing(c, reason), reason, me)));
  });
}

import { mustBeOpen } from '../accounting/closing';
import { isMoney, left } from '../books/ledger';
import { newest } from '../books/money';
import type { Company } from '../company';
import {
  body,
  type Ctx,
  choose,
  day,
  dayOf,
  dec,
  find,
  may,
  mustDate,
  need,
  type Row,
  refuse,
  round2,
  sum,
  timeOf,
} from '../kit';
import { pdf } from '../pdf';
import type { Person } from '../people';
import { sheet } from '../sheet';
import { findRate, rateOn, takeRate } from './rates';

const LOOKS = ['ar.read', 'ar.write'];

/** The money of the customers: each payment lies in a place, or in the general account of its way of paying. */
export function openReceipts({ tables, books }: Company) {
  const { customers, payments, moneyNodes, moneyMoves, receivables } = tables;
  const { money, customers: ledger } = books;
  /** Where it lies: as it says, or as the book of money knows of one that agents have taken. */
  const placeOf = (row: Row): string =>
    row.cash_location_id ??
    (row.doc_no && moneyMoves.find((move) => move.doc_no === row.doc_no && move.to)?.to) ??
    money.general(row.pays ?? row.method);
  const nodeOf = (row: Row) => {
    const place = placeOf(row);
    return moneyNodes.find((node) => node.id === place);
  };

  function mustFit(method: string, desk?: string | null) {
    const node = desk && find(moneyNodes, desk);
    if (node && (!node.active || (node.kind === 'bank') === (method === 'cash'))) {
      refuse(422, 'invalid_cash_desk', 'Nağd pul kassaya, kart və köçürmə bank hesabına yazılır.');
    }
  }
  /** Writes a payment into both books; it waits there to be put on debts. */
  function take(customer: Row, amount: number, { doc_date, ...fields }: Row, by: Person): Row {
    const created_at = timeOf(doc_date);
    const row = ledger.receive(customer, amount, { source: 'office', taken_by_name: by.name, ...fields, created_at });
    const { doc_no } = row;
    money.move({ to: placeOf(row), amount, kind: 'payment', doc_no, title: customer.name, created_at, by: by.name });
    return row;
  }
  /** Refuses to take back money that has left its place, but for what `instead` brings there again. */
  function mustGiveBack(row: Row | Record<string, any>, instead?: Record<string, any>) {
    const again = instead && placeOf(instead as Row) === placeOf(row as Row) ? Number(instead.amount) : 0;
    if (Number(row.amount) > again) money.mustHave(placeOf(row as Row), round2(Number(row.amount) - again));
  }
  /** Takes a payment out of both books; it stays in the lists as a cancelled one. */
  function cancel(row: Row, reason: string, by: Person) {
    const { amount, doc_no, customer_name: title } = row;
    money.move({ from: placeOf(row), amount: Number(amount), kind: 'payment', doc_no, title, by: by.name });
    const place = payments.indexOf(row);
    ledger.undo(row);
    payments.splice(place, 0, row);
    Object.assign(row, { status: 'cancelled', cancel_reason: reason, cancelled_amount: amount });
    Object.assign(row, { shares: [], available_balance: '0.00' });
  }
  /** Writes another payment in place of one. */
  function correct(old: Row, { reason, amount, doc_date, ...sent }: Record<string, any>, by: Person): Row {
    const { received_by, received_by_name, taken_by_name, contract_id, source, count_no } = old;
    const kept = { received_by, received_by_name, taken_by_name, contract_id, source, count_no };
    const fields = { ...kept, ...sent, id: crypto.randomUUID(), doc_date: doc_date ?? dayOf(old.created_at) };
    cancel(old, reason, by);
    const row = take(find(customers, old.customer_id), Number(amount), fields, by);
    ledger.payOldest(row, contract_id);
    for (const one of tables.fxDifferences) if (one.money_doc_no === old.doc_no) one.money_doc_no = row.doc_no;
    old.replaced_by_id = row.id;
    return row;
  }
  const ordersOf = (row: Row): string[] =>
    (row.shares ?? []).flatMap(({ debt_id }: Row) => {
      const no = receivables.find((debt) => debt.id === debt_id)?.doc_no ?? '';
      return no.startsWith('SF') ? [no] : [];
    });
  return { nodeOf, placeOf, mustFit, mustGiveBack, take, cancel, correct, ordersOf };
}

export function receipts(company: Company) {
  const { app, tables, books } = company;
  const { customers, payments, receivables, moneyNodes } = tables;
  const { money, customers: ledger } = books;
  const { nodeOf, mustFit, mustGiveBack, take, cancel, correct, ordersOf } = openReceipts(company);

  app.get('/ar/pay-desks', (c) => {
    need(c);
    const desks = moneyNodes.filter(
      (node) => node.active && !node.may_owe && !node.user_id && node.kind !== 'owner_drawings',
    );
    return c.json(desks.map(({ id, name, kind }) => ({ id, name, kind })));
  });

  // ---------------------------------------------------------------- the list

  const booked = () => payments.filter((row) => !['pending', 'rejected'].includes(row.status) && isMoney(row));
  const sourceOf = (row: Row) => row.source ?? (row.count_no ? 'count' : row.collector_id ? 'delivery' : 'office');
  const listed = (row: Row): Row => ({
    id: row.id,
    customer_id: row.customer_id,
    customer_name: row.customer_name,
    doc_no: row.doc_no,
    amount: row.amount,
    at: row.created_at,
    method: row.method,
    orders: ordersOf(row),
    cash_location_id: nodeOf(row)?.id ?? null,
    where: nodeOf(row)?.name ?? row.pays ?? row.method,
    received_by_name: row.received_by_name ?? row.taken_by_name ?? null,
    reference_no: row.reference_no ?? null,
    received_by: row.received_by ?? row.collector_id ?? null,
    source: sourceOf(row),
    count_no: row.count_no ?? null,
    status: row.status === 'cancelled' ? 'cancelled' : 'received',
    business_payment_id: row.business_payment_id ?? null,
  });
  function asked(c: Ctx) {
    need(c, ...LOOKS);
    const rows = booked()
      .map(listed)
      .map((row) => ({ ...row, date: dayOf(row.at), created_at: row.at }) as unknown as Row);
    return choose(c, rows, {
      search: ['customer_name', 'doc_no', 'reference_no', 'customer_id'],
      filters: ['method', 'cash_location_id', 'received_by', 'source', 'customer_id'],
      date: 'date',
    })
      .reverse()
      .sort(newest);
  }
  app.get('/ar/receipts', (c) => {
    const rows = asked(c);
    const live = rows.filter((row) => row.status !== 'cancelled');
    const total = (of: (row: Row) => boolean) => dec(sum(live.filter(of), (row) => row.amount));
    const counted = (row: Row) => row.source === 'count';
    const people = new Set(live.filter(counted).map((row) => row.received_by_name));
    const desks = money.places().filter((place) => money.accountOf(place) === 'cash');
    return c.json({
      rows,
      totals: {
        total: total(() => true),
        count: live.length,
        cash: total((row) => row.method === 'cash'),
        bank: total((row) => row.method !== 'cash'),
        from_counts: total(counted),
        cash_desk_balance: dec(sum(desks, (place) => money.balance(place))),
        from_counts_by_person: [...people].map((name) => ({
          name,
          amount: total((row) => counted(row) && row.received_by_name === name),
        })),
      },
    });
  });
  app.get('/ar/receipts.xlsx', (c) =>
    sheet(c, [
      ['Tarix', 'Sənəd', 'Müştəri', 'Məbləğ', 'Üsul', 'Kassa'],
      ...asked(c).map((row) => [row.date, row.doc_no, row.customer_name, row.amount, row.method, row.where]),
    ]),
  );

  // ---------------------------------------------------------------- one payment

  const show = (row: Row) => ({
    reference_no: null,
    note: null,
    replaced_by_id: null,
    business_payment_id: null,
    cancel_reason: null,
    cancelled_amount: null,
    ...row,
    cash_location_id: nodeOf(row)?.id ?? null,
    cash_location_name: nodeOf(row)?.name ?? null,
  });
  const one = (c: Ctx) => find(booked(), c.req.param('id'));

  type Paid = { currency: string; rate: number; on: string };
  /** The rate at which a payment closes a debt in another currency. */
  const rateFor = (debt: Row, { currency, rate, on }: Paid): number => {
    if (debt.currency_code === currency) return rate;
    return (currency === 'AZN' && Number(findRate(tables, debt.currency_code, on)?.rate)) || debt.fx_rate;
  };
  const worth = (debt: Row, paid: Paid) =>
    debt.fx_rate ? round2((left(debt) / debt.fx_rate) * rateFor(debt, paid)) : left(debt);
  /** Gives the debts of a customer the rates of his payment, and tells what that has brought or cost. */
  function revalue(customer: Row, paid: Paid, money_doc_no: string) {
    for (const debt of ledger.open(customer).filter((one) => one.fx_rate && worth(one, paid) !== left(one))) {
      const [rate, fc, diff] = [rateFor(debt, paid), left(debt) / debt.fx_rate, round2(worth(debt, paid) - left(debt))];
      tables.fxDifferences.unshift({
        id: crypto.randomUUID(),
        kind: 'realized',
        date: paid.on,
        side: 'customer',
        party_name: customer.name,
        debt_doc_no: debt.doc_no,
        money_doc_no,
        currency_code: debt.currency_code,
        amount_fc: dec(fc),
        doc_rate: dec(debt.fx_rate, 4),
        rate: dec(rate, 4),
        diff_azn: dec(diff),
      });
      Object.assign(debt, { amount: dec(Number(debt.amount) + diff), fx_rate: rate });
    }
  }

  /** What is owed again since a payment was cancelled has its own rate again. */
  function devalue({ customer_id, doc_no }: Row) {
    for (const one of tables.fxDifferences.filter((row) => row.money_doc_no === doc_no)) {
      const debt = receivables.find((row) => row.doc_no === one.debt_doc_no);
      if (!debt || dec(debt.fx_rate, 4) !== one.rate) continue; // paid at another rate since
      const fc = left(debt) / debt.fx_rate;
      const isWhole = Math.abs(fc - one.amount_fc) < 0.01;
      const diff = isWhole ? Number(one.diff_azn) : round2(left(debt) - fc * one.doc_rate);
      Object.assign(debt, { amount: dec(debt.amount - diff), fx_rate: Number(one.doc_rate) });
      Object.assign(one, { amount_fc: dec(one.amount_fc - fc), diff_azn: dec(one.diff_azn - diff) });
    }
    tables.fxDifferences = tables.fxDifferences.filter((one) => Number(one.diff_azn) !== 0);
    ledger.settled(find(customers, customer_id));
  }

  app.post('/customer-payments', async (c) => {
    const me = need(c, 'ar.write');
    const sent = await body(c);
    const { customer_id, currency_code = 'AZN', amount_fc, fx_rate, account, method = 'cash', received_by } = sent;
    const { doc_date = day(), allocations, contract_id = null, cash_location_id = null } = sent;
    mustDate(me, doc_date, 'backdate.customer_payment');
    mustBeOpen(tables, 'cash_bank', doc_date);
    const customer = customers.find((row) => row.id === customer_id) ?? refuse(404, 'not_found', 'Müştəri tapılmadı.');
    if (customer.status === 'blocked') refuse(409, 'customer_blocked', 'Müştəri bloklanıb.');
    const foreign = currency_code !== 'AZN';
    if (foreign && fx_rate && !may(me, 'fx.rate.override'))
      refuse(403, 'forbidden', 'Məzənnəni dəyişmək icazəniz yoxdur.');
    const amount = round2(
      foreign ? amount_fc * (fx_rate || Number(rateOn(tables, currency_code, doc_date).rate)) : Number(sent.amount),
    );
    if (!(amount > 0)) refuse(422, 'invalid_amount', 'Məbləğ sıfırdan böyük olmalıdır.');
    if (contract_id && !tables.contracts.some((row) => row.id === contract_id && row.party_id === customer_id)) {
      refuse(422, 'contract_mismatch', 'Müqavilə bu müştərinin deyil.');
    }
    mustFit(method, cash_location_id);
    const shares = (allocations as Row[] | undefined)?.map((share) => {
      const debt = receivables.find((row) => row.id === share.receivable_id && row.customer_id === customer_id);
      if (!debt) return refuse(404, 'receivable_not_found', 'Borc sənədi tapılmadı.');
      return { debt_id: debt.id, amount: round2(Number(share.amount)) };
    });
    if (shares && round2(sum(shares, (share) => share.amount)) > amount) {
      refuse(422, 'allocation_exceeds_payment', 'Bölgü ödənişdən çoxdur.');
    }
    const rate = foreign ? Number(fx_rate) || takeRate(tables, currency_code, doc_date) : 1;
    const paid = { currency: currency_code, rate, on: doc_date };
    if (shares?.some((share) => share.amount > worth(find(receivables, share.debt_id), paid))) {
      refuse(422, 'allocation_failed', 'Bölgü borcdan çoxdur.');
    }
    const receiver = company.people.find((person) => person.id === received_by) ?? me;
    const row = take(
      customer,
      amount,
      {
        id: crypto.randomUUID(),
        method,
        doc_date,
        contract_id,
        cash_location_id,
        note: sent.note ?? null,
        reference_no: sent.reference_no ?? null,
        received_by: receiver.id,
        received_by_name: receiver.name,
        ...(account && { account, pays: account === 'bank' ? 'transfer' : account }),
        ...(foreign && { currency_code, amount_fc: dec(amount_fc), fx_rate: rate }),
      },
      me,
    );
    revalue(customer, paid, row.doc_no);
    if (shares) ledger.pay(row, shares);
    else ledger.payOldest(row, contract_id);
    return c.json(show(row), 201);
  });
  app.get('/customer-payments/:id', (c) => c.json((need(c, ...LOOKS), show(one(c)))));
  app.get('/customer-payments/:id/receipt.pdf', (c) => {
    need(c, ...LOOKS);
    const row = listed(one(c));
    return pdf(c, [
      'QƏBZ',
      ...[row.doc_no, dayOf(row.at), row.customer_name, `${row.amount} ₼`, row.where].map(String),
    ]);
  });

  /** A payment that stands and is not a part of another one. */
  function own(c: Ctx, reason: unknown) {
    const row = one(c);
    if (!reason) refuse(422, 'reason_required', 'Səbəbi yazın.');
    if (row.business_payment_id) refuse(409, 'part_of_business_payment', 'Bu, biznes ödənişinin bir hissəsidir.');
    if (row.status === 'cancelled' || row.replaced_by_id) refuse(409, 'already_cancelled', 'Ödəniş artıq ləğv edilib.');
    return row;
  }
  app.post('/customer-payments/:id/cancel', async (c) => {
    const me = need(c, 'ar.payment.cancel');
    const { reason } = await body(c);
    const row = own(c, reason);
    mustGiveBack(row);
    cancel(row, reason, me);
    devalue(row);
    return c.json(show(row));
  });
  app.post('/customer-payments/:id/edit', async (c) => {
    const me = need(c, 'ar.payment.edit');
    const sent = await body(c);
    const old = own(c, sent.reason);
    if (!(Number(sent.amount) > 0)) refuse(422, 'invalid_amount', 'Məbləğ sıfırdan böyük olmalıdır.');
    if (sent.doc_date) mustDate(me, sent.doc_date, 'backdate.customer_payment');
    mustBeOpen(tables, 'cash_bank', sent.doc_date ?? dayOf(old.created_at));
    mustFit(sent.method, sent.cash_location_id);
    mustGiveBack(old, sent);
    return c.json(show(correct(old, sent, me)));
  });
}

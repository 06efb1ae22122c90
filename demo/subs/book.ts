/*
 * Keeps subscription contracts: works out which periods are due, writes invoices for them and
 * derives the figures that lists and cards show. `dueOf` gathers unbilled periods on copies of the
 * lines, `due` sorts contracts into billable and skipped, and `bill` turns one result into an
 * invoice and moves `billed_until` on the real lines. A posted invoice also gets a sales order and
 * a debt through `sell`, and from then on its open amount is read from that debt. The functions
 * share the company's own tables, so what `bill` writes shows at once in the figures.
 */
import { left } from '../books/ledger';
import type { Company } from '../company';
import { day, dec, find, nextNo, now, type Row, refuse, round2, sum, timeOf, uuid } from '../kit';
import { newOrder } from '../story/orders';
import { daysTo, lastDay, MONTHS, nextPeriod } from './periods';

// Subscription contracts. What they bring, what is due and what is overdue is never stored: every list, card and report
// reads it here.

const TABLES = ['subsContracts', 'subsInvoices', 'subsEvents'];
const VAT = 18;
/**
 * Turns a percentage into a factor: 10 gives 0.9, and a missing discount gives 1.
 */
const less = (percent: unknown) => 1 - Number(percent ?? 0) / 100;
const BILLED = ['active', 'trial'];

export type Invoice = { contract: Row; rows: Row[]; total: number };
type Skipped = { contract_id: string; doc_no: string; error: { code: string; message: string } };

export function subsBook(company: Company) {
  const { tables, books, people } = company;
  // Existing tables are kept. The arrays taken below are the company's own and must be changed in
  // place; a new array put into `tables` later would not be seen here.
  for (const name of TABLES) tables[name] ??= [];
  const { subsContracts: contracts, subsInvoices: invoices, subsEvents: events } = tables;
  const customerOf = ({ customer_id }: Row) => find(tables.customers, customer_id);
  const invoicesOf = ({ id }: Row) => invoices.filter((one) => one.contract_id === id);

  // Events go in newest first. The id comes from the number of events, so removing one would let a
  // later id repeat. `more` is spread last to fill in message and meta.
  const event = (of: Row, kind: string, more: object = {}, actor_name: string | null = null, at = now()) =>
    events.unshift({
      ...{ id: uuid(`subscription event ${events.length}`), of: of.id, kind, message: null, meta: null, at },
      ...{ actor_name, ...more },
    });

  // ---------------------------------------------------------------- figures

  const amountOf = (contract: Row, line: Row) =>
    Number(line.qty) * Number(line.unit_price) * less(line.discount_pct) * less(contract.discount_pct);
  // A stopped line, or a cycle without a length in `MONTHS`, brings 0, which also avoids dividing
  // by zero or undefined. An amount of 90 for a cycle of three months counts as 30.
  const monthly = (contract: Row, line: Row) =>
    line.active && MONTHS[line.cycle] ? amountOf(contract, line) / MONTHS[line.cycle] : 0;
  const mrrOf = (contract: Row) => round2(sum(contract.lines as Row[], (line) => monthly(contract, line)));

  /** What is still owed for an invoice: as the customer's account has it, once it is there. */
  function openOf(invoice: Row): number {
    // Only posted invoices have a debt. `bill` writes their own `paid` as 0, so payments are read
    // from the receivable; the others fall back on total less paid.
    const debt = invoice.debt_id && tables.receivables.find((one) => one.id === invoice.debt_id);
    return debt ? left(debt) : round2(Number(invoice.total) - Number(invoice.paid));
  }
  // Dates are ISO strings, which compare in calendar order. An invoice due today is not late yet.
  const isLate = (invoice: Row) => openOf(invoice) > 0 && invoice.due_date < day();
  function overdueOf(contract: Row) {
    const late = invoicesOf(contract).filter(isLate);
    const first = late.map((one) => one.due_date).sort()[0];
    // Days count from the oldest late invoice; with none late, `first` is undefined and the days
    // are 0.
    return { amount: round2(sum(late, openOf)), days: first ? -daysTo(first) : 0 };
  }

  // ---------------------------------------------------------------- billing

  /** What is due by a day. A period that an invoice has is never due again. */
  function dueOf(contract: Row, as_of = day()): Invoice | null {
    // A cancelled contract may still have periods to bill, so it passes here; draft, suspended and
    // ended ones do not.
    if (![...BILLED, 'cancelled'].includes(contract.status)) return null;
    const rows = (contract.lines as Row[]).flatMap((line) => {
      const found: Row[] = [];
      // The copy lets the loop step through several periods without marking the real line as
      // billed. Three unbilled months yield three rows; moving `billed_until` on is what lets
      // `nextPeriod` advance and the loop end.
      const to = { ...line };
      while (line.active) {
        const next = nextPeriod(contract, to);
        if (!next || next.due > as_of) break;
        found.push({ ...next, id: line.id, name: line.name, total: dec(round2(amountOf(contract, line))) });
        to.billed_until = next.to;
      }
      return found;
    });
    // Null means that no period is due. Periods that add up to 0 still give a result, which
    // `whyNot` then turns down.
    return rows.length > 0 ? { contract, rows, total: round2(sum(rows, (row) => row.total)) } : null;
  }
  const whyNot = (contract: Row, due: Invoice) => {
    if (customerOf(contract).status !== 'active') return ['customer_inactive', 'The customer is not active'];
    return due.total > 0 ? null : ['nothing_to_bill', 'There is nothing to pay'];
  };
  /** All that is due by a day, and the contracts that can't be billed. */
  function due(as_of: string, of: readonly Row[] = contracts) {
    const found: Invoice[] = [];
    const skipped: Skipped[] = [];
    for (const contract of of) {
      const one = dueOf(contract, as_of);
      // Contracts with nothing due have no reason either and land in neither list.
      const reason = one && whyNot(contract, one);
      if (one && !reason) found.push(one);
      if (reason) {
        const [code, message] = reason;
        skipped.push({ contract_id: contract.id, doc_no: contract.doc_no, error: { code, message } });
      }
    }
    return { found, skipped };
  }

  const spanOf = (rows: Row[]) => ({
    period_from: rows.map((row) => row.from).sort()[0],
    period_to: rows
      .map((row) => row.to)
      .sort()
      .at(-1),
  });
  /** Writes an invoice: from then on these periods are billed. `posted`: it also stands in the customer's account. */
  function bill({ contract, rows, total }: Invoice, date = day(), posted = true): Row {
    // With `??` a contract can set 0 days, which counts as its own term and not as a missing one.
    const days = contract.due_days ?? tables.subsSettings[0].due_days;
    // Parsed and printed in UTC, so the day can't shift with the time zone: 30 January plus 5 days
    // gives 4 February.
    const due_date = new Date(Date.parse(date) + days * 86_400_000).toISOString().slice(0, 10);
    // Prices include VAT, so a total of 118 holds 18 of it. An invoice that isn't posted counts as
    // paid in full from the start.
    const invoice: Row = {
      ...{ id: uuid(`subscription invoice ${invoices.length}`), contract_id: contract.id, bill_date: date, due_date },
      ...{ ...spanOf(rows), total: dec(total), vat: dec((total * VAT) / (100 + VAT)), paid: dec(posted ? 0 : total) },
      ...{ doc_no: `AF-${1001 + invoices.length}`, sales_order_id: null, so_doc_no: null, debt_id: null },
      lines: rows.map(({ name, from, to, total }) => ({ name, from, to, total })),
    };
    // `sell` reads the id, dates and total of the invoice, so the invoice is built first with
    // empty links, which the result then fills.
    if (posted) Object.assign(invoice, sell(contract, invoice, rows));
    invoices.unshift(invoice);
    // Rows of one line run from older to newer, so the last one written leaves the latest end.
    for (const row of rows) find(contract.lines as Row[], row.id).billed_until = row.to;
    // Adds whole terms until the end reaches the billing date. The new end is counted from
    // `start_date`, not from the old end, so short months can't make it drift: 12 months so far
    // and a term of 12 give month 24. Checking `term_months` keeps a missing or zero term from
    // looping forever.
    while (contract.auto_renew && contract.end_date && contract.term_months && contract.end_date < date) {
      contract.end_date = lastDay(contract.start_date, monthsTo(contract) + contract.term_months);
      event(contract, 'renewed', { meta: { end_date: contract.end_date } }, null, timeOf(date));
    }
    event(contract, 'invoice', { message: invoice.doc_no, meta: { total: invoice.total } }, null, timeOf(date));
    return invoice;
  }
  /** How many months a contract's term has so far. */
  function monthsTo({ start_date, end_date }: Row) {
    let months = 0;
    // Rounds up to a whole month when the end falls inside one. The caller must make sure that
    // there is an end date.
    while (lastDay(start_date, months) < end_date) months++;
    return months;
  }
  /** The sales order and the debt of an invoice. */
  function sell(contract: Row, invoice: Row, rows: Row[]) {
    const customer = customerOf(contract);
    // The order is born completed, with one line per billed period. Quantity is 1, so unit price
    // and line total are the same.
    const order = newOrder(customer, {
      ...{ id: uuid(`order of ${invoice.id}`), doc_no: nextNo(tables.salesOrders, 'SF'), source: 'office' },
      ...{ status: 'completed', delivery_method: 'pickup', payment_terms: 'credit', approval_required: false },
      ...{
        entry_date: invoice.bill_date,
        created_at: timeOf(invoice.bill_date),
        goods_out: true,
        notes: contract.doc_no,
      },
      ...{ due_date: invoice.due_date, total: invoice.total, step_times: { completed: timeOf(invoice.bill_date) } },
      lines: rows.map((row, i) => ({
        ...{
          id: `${invoice.id} ${i}`,
          line_no: i + 1,
          product_id: null,
          product_name: row.name,
          unit: 'pcs',
          qty: '1',
        },
        ...{ unit_price: row.total, line_total: row.total, vat_rate: VAT },
        vat_amount: dec((row.total * VAT) / (100 + VAT)),
      })),
    });
    tables.salesOrders.push(order);
    const debt = books.customers.owe(customer, {
      ...{ id: uuid(`debt of ${invoice.id}`), doc_no: order.doc_no, date: invoice.bill_date },
      ...{ due_date: invoice.due_date, amount: invoice.total },
    });
    // The order points to its debt here; the returned ids give the invoice its links to both.
    order.debt_id = debt.id;
    return { sales_order_id: order.id, so_doc_no: order.doc_no, debt_id: debt.id };
  }

  // ---------------------------------------------------------------- what a contract looks like

  function listed(contract: Row) {
    const { id, doc_no, status, start_date, end_date, auto_renew } = contract;
    const customer = customerOf(contract);
    const overdue = overdueOf(contract);
    return {
      ...{ id, doc_no, status, start_date, end_date, auto_renew, customer_id: customer.id },
      ...{ customer_name: customer.name, customer_phone: customer.phone },
      owner_name: people.find((one) => one.id === contract.owner_id)?.name ?? null,
      ...{ mrr: dec(mrrOf(contract)), renewal_in_days: end_date ? daysTo(end_date) : null },
      ...{ overdue_amount: dec(overdue.amount), overdue_days: overdue.days },
    };
  }
  /** What is paid for days still to come. */
  const deferred = (invoice: Row) =>
    sum(invoice.lines as Row[], ({ from, to, total }) => {
      // Both ends count, so a period from the 1st to the 30th has 30 days. With 10 days still to
      // come, a total of 60 defers 20; the clamp gives 0 for a past period and the full total for
      // one not yet begun.
      const all = daysTo(to, from) + 1;
      return (Number(total) * Math.min(all, Math.max(0, daysTo(to)))) / all;
    });
  function shownInvoice(invoice: Row) {
    const open = openOf(invoice);
    const { debt_id: _, contract_id: __, ...row } = invoice;
    // Derived from what is open, so that payments in the customer's account show up here too.
    const paid = round2(Number(invoice.total) - open);
    return {
      ...{ ...row, paid: dec(paid), overdue: isLate(invoice), deferred: dec(deferred(invoice)) },
      status: open <= 0 ? 'paid' : paid > 0 ? 'partial' : 'unpaid',
    };
  }
  function card(contract: Row) {
    const { pauses: _, created_at: __, ...head } = contract;
    const all = invoicesOf(contract);
    const now = dueOf(contract);
    return {
      ...head,
      ...listed(contract),
      due_now: now && now.total > 0 ? { total: dec(now.total) } : null,
      deferred_left: dec(round2(sum(all, deferred))),
      lines: (contract.lines as Row[]).map((line) => ({
        ...line,
        next_bill_date: (line.active && BILLED.includes(contract.status) && nextPeriod(contract, line)?.due) || null,
        ...{ amount: dec(round2(amountOf(contract, line))), monthly: dec(round2(monthly(contract, line))) },
      })),
      invoices: all.map(shownInvoice),
      events: events.filter((one) => one.of === contract.id).map(({ of: _, ...one }) => one),
    };
  }

  /** For the customer's card; null when there are none. */
  function ofCustomer({ id }: Row) {
    const own = contracts.filter((one) => one.customer_id === id).map(listed);
    return own.length > 0 ? own.map((one) => ({ ...one, overdue: one.overdue_amount })) : null;
  }

  return {
    ...{ contracts, invoices, event, due, dueOf, bill, listed, card, monthly, overdueOf, ofCustomer },
    // Only the ended state is refused; cancelled and suspended contracts pass.
    mustRun: ({ status }: Row) => {
      if (status === 'ended') refuse(409, 'contract_ended', 'The contract has ended');
    },
  };
}

/*
 * Fills the company's subscription tables with sample contracts and replays their billing up to
 * today. Each entry of `CONTRACTS` gives a customer, price plans and offsets in months and days;
 * `tellContracts` turns it into a contract row and bills it date by date through `subsBook`. The
 * final status is set only after billing, since `dueOf` returns nothing for suspended or ended
 * contracts.
 */
import type { Company } from '../company';
import { day, type Row, timeOf, uuid } from '../kit';
import { subsBook } from './book';
import { addMonths, lastDay, nextPeriod } from './periods';

/**
 * `customer` and the plan numbers are positions in `tables.customers` and `tables.pricePlans`, so
 * reordering those tables changes what is told here.
 */
type Told = {
  customer: number;
  /** Price plans by their place, each with what differs. */
  lines: [plan: number, more?: object][];
  /** How many months ago it began, and in how many days the next month does. */
  months?: number;
  /**
   * Can be negative: with 0 months, -5 means that the contract began five days ago.
   */
  next?: number;
  /**
   * Null makes the contract open-ended; left out, the term is 12 months.
   */
  term?: number | null;
  /**
   * The status in which the contract ends up; left out, it is active.
   */
  status?: string;
  /**
   * Contract fields that replace the defaults, being spread after them.
   */
  more?: object;
  /** What was billed in so many last days is still to be paid. */
  owes?: number;
  /** Nothing was billed in so many last days: it is due now. After a short month it was due up to three days ago. */
  unbilled?: number;
};

/**
 * Ids and document numbers come from the position, and the first entry is tied to a deal, so new
 * entries belong at the end.
 */
const CONTRACTS: Told[] = [
  {
    customer: 0,
    months: 14,
    next: 12,
    lines: [
      [0, { qty: '3.000' }],
      [2, { qty: '2.000', discount_pct: '10' }],
    ],
  },
  {
    customer: 0,
    months: 0,
    next: -5,
    lines: [[1]],
    status: 'trial',
    more: { trial_until: day(20), auto_renew: false },
  },
  { customer: 94, months: 8, next: 16, lines: [[1], [4]], owes: 50 },
  { customer: 97, months: 20, next: 9, lines: [[0, { qty: '2.000' }], [8]], owes: 30, more: { due_days: 5 } },
  { customer: 98, months: 5, next: 22, lines: [[7]], owes: 60, more: { due_days: 14, discount_pct: '5' } },
  { customer: 63, months: 12, next: 12, lines: [[1], [3]], more: { auto_renew: false } },
  { customer: 65, months: 24, next: 25, lines: [[2, { qty: '4.000' }]] },
  {
    customer: 66,
    months: 3,
    next: 0,
    lines: [
      [0, { qty: '4.000' }],
      [5, { qty: '6.000' }],
    ],
    unbilled: 4,
  },
  { customer: 67, months: 7, next: 0, lines: [[8, { qty: '2.000' }]], unbilled: 4, term: null },
  { customer: 68, months: 13, next: 0, lines: [[0]], unbilled: 4, more: { bill_in_advance: false } },
  { customer: 70, months: 10, next: 4, lines: [[1, { qty: '2.000' }]] },
  { customer: 69, months: 9, next: 0, lines: [[1]], unbilled: 4 }, // blocked
  { customer: 71, months: 0, next: 10, lines: [[0], [4]], status: 'draft' },
  { customer: 72, months: 0, next: 3, lines: [], status: 'draft', term: null, more: { note: 'Tariflər danışılır' } },
  {
    ...{ customer: 73, months: 11, next: 15, lines: [[1]], status: 'suspended' },
    more: { pauses: [{ from: day(-20), to: null }] },
  },
  {
    ...{ customer: 75, months: 16, next: 6, lines: [[8], [9, { qty: '5.000' }]], status: 'cancelled' },
    more: { cancel_effective: day(18), cancel_reason: 'Mağaza bağlanır' },
  },
  {
    ...{ customer: 76, months: 18, next: 8, lines: [[0]], status: 'cancelled' },
    more: { cancel_effective: day(-100), cancel_reason: 'Qiymət baha gəldi' },
  },
  { customer: 77, months: 18, next: 14, term: 12, lines: [[1]], status: 'ended', more: { auto_renew: false } },
  { customer: 78, months: 120, next: 18, lines: [[0, { qty: '2.000' }]] },
  {
    ...{ customer: 80, months: 22, next: 19 },
    lines: [[1], [2, { start_date: day(-95), qty: '3.000' }], [8, { active: false, stopped_on: day(-40) }]],
  },
  ...[81, 82, 83, 85, 86, 87, 88, 90, 91, 92].map(
    (customer, i): Told => ({
      ...{ customer, months: 2 + i * 2, next: 5 + i * 2, lines: [[i % 2 ? 0 : 8, { qty: `${1 + (i % 3)}.000` }]] },
      ...(i === 4 && { more: { pauses: [{ from: day(-75), to: day(-45) }] } }),
    }),
  ),
];

/** Contracts in every state, billed month by month as they would have been. */
export function tellContracts(company: Company) {
  const { tables, people } = company;
  // Creates the subscription tables when they are absent, so it must come before the first push.
  const book = subsBook(company);
  const owner = people.find((one) => one.key === 'subs-head');
  const by = owner?.name ?? null;
  for (const [i, told] of CONTRACTS.entries()) {
    const { customer, months = 0, next = 0, term = 12, status = 'active', more, owes = 0, unbilled = 0 } = told;
    // With 14 months and `next` 12, it goes to the day 12 days ahead and then 14 months back, so
    // the contract's next month begins in 12 days.
    const start_date = addMonths(day(next), -months);
    // The earlier of start and today: a draft that starts in 10 days was still written today.
    const written = timeOf([start_date, day()].sort()[0]);
    // Begins as active whatever the final status, so that `dueOf` lets its history be billed.
    const contract: Row = {
      ...{ id: uuid(`subscription ${i}`), doc_no: `MQ-${1001 + i}`, customer_id: tables.customers[customer].id },
      ...{ owner_id: owner?.id ?? null, status: 'active', start_date, end_date: term && lastDay(start_date, term) },
      ...{ term_months: term, trial_until: null, auto_renew: term !== null, bill_in_advance: true, due_days: null },
      ...{ discount_pct: '0.00', note: null, cancel_effective: null, cancel_reason: null, pauses: [] },
      ...{ deal_id: i === 0 ? tables.crmDeals[4].id : null, created_at: written, ...more },
      lines: told.lines.map(([plan, fields], n) => {
        // The price comes from the plan, while `fields` can replace the quantity, discount, start
        // or activity of this one line.
        const { id, name, kind, cycle, unit, price } = tables.pricePlans[plan];
        return {
          ...{ id: uuid(`subscription line ${i}.${n}`), plan_id: id, name, kind, cycle, unit, unit_price: price },
          ...{ qty: '1.000', discount_pct: '0.00', start_date, active: true, billed_until: null, ...fields },
        };
      }),
    };
    tables.subsContracts.push(contract);
    book.event(contract, 'created', {}, by, written);
    // A draft gets no status event and no invoices.
    if (status === 'draft') {
      contract.status = status;
      continue;
    }
    const first = status === 'trial' ? 'trial' : 'active';
    book.event(contract, 'status', { meta: { from: 'draft', to: first } }, by, written);
    for (;;) {
      // The earliest due date among the active lines wins. Lines due on the same day share one
      // invoice, and `bill` moves them on, so the next turn finds a later date.
      const dates = (contract.lines as Row[]).flatMap((line) => (line.active && nextPeriod(contract, line)?.due) || []);
      const date = dates.sort()[0];
      // With `unbilled` 4, a period due four days ago is still billed, while one due three days
      // ago is left as due now.
      if (!date || date > day(-unbilled)) break;
      const due = book.dueOf(contract, date);
      if (!due) break;
      // The last argument is `posted`. With `owes` 50, an invoice dated 49 days ago becomes a debt
      // and one dated 50 days ago counts as paid. With 0, no date passes the test, so everything
      // is paid.
      book.bill(due, date, date > day(-owes));
    }
    if (status === first) {
      contract.status = status;
      continue;
    }
    // Cancelled is not in the map, so that change is dated 110 days ago. The map is built for
    // every status, and `pauses` may be empty, hence the `?.`.
    const since = { suspended: contract.pauses[0]?.from, ended: contract.end_date }[status] ?? day(-110);
    contract.status = status;
    // A contract that ended did so by itself: the event is marked auto and names no actor.
    const how = { meta: { from: first, to: status, auto: status === 'ended' }, message: contract.cancel_reason };
    book.event(contract, 'status', how, status === 'ended' ? null : by, timeOf(since));
  }
}

/*
 * Works out how monthly revenue moved, from the contracts as they stand now: for each month it
 * compares what a contract brought on the last day before it and on its own last day. The invoices
 * serve only the billed sum.
 */
import { day, dec, type Row, round2, sum } from '../kit';
import type { subsBook } from './book';
import { addMonths, lastDay } from './periods';

type Book = ReturnType<typeof subsBook>;
const STORED = 13; // months whose figures were kept; the ones before follow from the invoices

/** The day from which on a contract brings nothing. */
const leftOn = ({ status, cancel_effective, end_date, pauses }: Row): string | null => {
  if (status === 'cancelled') return cancel_effective;
  if (status === 'ended') return end_date;
  // A suspended contract must have at least one pause; the last one counts.
  return status === 'suspended' ? pauses.at(-1).from : null;
};

/** How the monthly revenue has changed, month by month. */
export function movement({ contracts, invoices, monthly }: Book, months: number) {
  const first = `${day().slice(0, 8)}01`;
  const on = (contract: Row, date: string) => {
    const left = leftOn(contract);
    // The day of leaving itself already brings nothing.
    if (contract.status === 'draft' || contract.start_date > date || (left && left <= date)) return 0;
    return round2(
      sum(contract.lines as Row[], (line) => {
        const stands = (line.start_date ?? contract.start_date) <= date && (line.active || line.stopped_on > date);
        // `monthly` gives 0 for an inactive line, so one that stopped after `date` is passed as
        // active.
        return stands ? monthly(contract, { ...line, active: true }) : 0;
      }),
    );
  };
  const rows = Array.from({ length: months }, (_, i) => {
    const ago = months - 1 - i;
    const start = addMonths(first, -ago);
    const end = lastDay(start, 1);
    // The previous row's `end` falls on the same day, so each row opens with the amount at which
    // the one before closed.
    const before = lastDay(addMonths(start, -1), 1);
    const each = contracts.map((contract) => [on(contract, before), on(contract, end)]);
    const total = (of: (from: number, to: number) => number) => round2(sum(each, ([from, to]) => of(from, to)));
    const [from, churn] = [total((a) => a), total((a, b) => (b === 0 ? a : 0))];
    // Start plus new and expansion, less contraction and churn, gives end. Going from 100 to 80 is
    // a contraction of 20, going to 0 a churn of 100. A churn of 30 on a start of 400 is a rate of
    // 7.5.
    return {
      ...{ month: start.slice(0, 7), source: ago >= STORED ? 'invoices' : 'snapshot', start: dec(from) },
      new: dec(total((a, b) => (a === 0 ? b : 0))),
      expansion: dec(total((a, b) => (a > 0 && b > a ? b - a : 0))),
      contraction: dec(total((a, b) => (b > 0 && b < a ? a - b : 0))),
      ...{ churn: dec(churn), end: dec(total((_, b) => b)), contracts: each.filter(([, to]) => to > 0).length },
      churn_rate: from > 0 ? Math.round((1000 * churn) / from) / 10 : 0,
      billed: dec(
        sum(
          invoices.filter((one) => one.bill_date.startsWith(start.slice(0, 7))),
          (one) => one.total,
        ),
      ),
    };
  });
  // Twelve months before the current one: the oldest month that a row labels as a snapshot.
  return { rows, first_snapshot: addMonths(first, 1 - STORED).slice(0, 7) };
}

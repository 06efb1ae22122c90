/*
 * Restates debts and cash held in other currencies at the rate of a given day and records what
 * that changes in manat. `openItems` computes the lines; `post` keeps those with a difference,
 * stores them as a run and writes them to `fxDifferences` twice, the second time negated for the
 * next month. `fxStory` fills the same table with sample history: it posts one run through
 * `revaluations`, then adds realized differences directly. The tables are changed in place, new
 * rows first.
 */
import { left } from '../books/ledger';
import type { Company } from '../company';
import { day, dec, nextNo, type Row, refuse, round2, sum } from '../kit';
import { PEOPLE } from '../people';
import { findRate } from './rates';

/** Gains and losses of items or differences, both above 0. */
export const gains = (rows: readonly Row[]) => ({
  total_gain: dec(sum(rows, (row) => Math.max(0, Number(row.diff_azn)))),
  total_loss: dec(sum(rows, (row) => Math.max(0, -Number(row.diff_azn)))),
});

/** Values what is open in other currencies at the rate of a day. */
export function revaluations({ tables, books }: Company) {
  const { receivables, payables, customers, suppliers, moneyNodes } = tables;
  // Null means that the day has no rate: `openItems` then drops the item, while `post` refuses the
  // run.
  const rateOf = (currency: string, on: string) => {
    const row = findRate(tables, currency, on);
    return row ? Number(row.rate) : null;
  };

  /** The open items of a day; those without a rate are left out. */
  function openItems(on: string): Row[] {
    // `fx_rate` marks a debt in another currency and is also the rate it was booked at, so
    // dividing what is left by it gives the currency amount: 184 left at 1.84 is 100 open.
    const debts = (item_type: string, rows: Row[], parties: Row[]) =>
      rows
        .filter((debt) => debt.fx_rate && left(debt) > 0 && debt.date <= on)
        .map((debt) => ({
          item_type,
          item_id: debt.id,
          doc_no: debt.doc_no,
          party_id: debt.customer_id ?? debt.supplier_id,
          currency_code: debt.currency_code,
          booked: left(debt),
          open: left(debt) / debt.fx_rate,
          party_name: parties.find((one) => one.id === (debt.customer_id ?? debt.supplier_id))?.name ?? null,
        }));
    // A negative balance stays in, unlike a debt with nothing left; only a zero balance is
    // skipped.
    const cash = moneyNodes
      .filter((node) => node.fx_rate && books.money.balance(node.id, on) !== 0)
      .map((node) => {
        const booked = books.money.balance(node.id, on);
        const what = { item_type: 'cash', item_id: node.id, doc_no: null, party_id: null, party_name: node.name };
        return { ...what, currency_code: node.currency_code, booked, open: booked / node.fx_rate };
      });
    return [...debts('receivable', receivables, customers), ...debts('payable', payables, suppliers), ...cash].flatMap(
      ({ booked, open, ...item }) => {
        const rate = rateOf(item.currency_code, on);
        if (rate === null) return [];
        const worth = round2(open * rate);
        // Owing more is a loss, hence the flipped sign for payables. With 100 open at 1.9725 the
        // worth is 197.25; against 184 booked that is 13.25 for a receivable and -13.25 for a
        // payable.
        const diff = round2((worth - booked) * (item.item_type === 'payable' ? -1 : 1));
        const figures = { open_fc: dec(open), booked_azn: dec(booked), rate: dec(rate, 4), new_azn: dec(worth) };
        return { id: item.item_id, ...item, ...figures, diff_azn: dec(diff) };
      },
    );
  }

  /** Posts the differences of a day, and their reversal on the 1st of the next month. */
  function post(run_date: string, by: string | null) {
    // The USD rate stands for the whole day here; an item in another currency that has no rate is
    // merely missing from the lines.
    if (rateOf('USD', run_date) === null) refuse(409, 'fx_rate_missing', 'Bu günün məzənnəsi yoxdur.');
    const lines = openItems(run_date).filter((item) => Number(item.diff_azn) !== 0);
    if (lines.length === 0) refuse(409, 'fx_nothing_to_revalue', 'Fərqi olan açıq qalıq yoxdur.');
    const [year, month] = run_date.split('-').map(Number);
    // `month` counts from 1 but `Date.UTC` counts from 0, so the same number means the next month.
    // 12 rolls over: a run on 31 December is reversed on 1 January.
    const reverse_date = new Date(Date.UTC(year, month, 1)).toISOString().slice(0, 10);
    const run: Row = {
      id: crypto.randomUUID(),
      doc_no: nextNo(tables.fxRuns, 'MF'),
      run_date,
      reverse_date,
      created_by_name: by,
      ...gains(lines),
      lines,
    };
    tables.fxRuns.unshift(run);
    // Both sets are written now, even if the reversal's date is still to come. Each line's pair
    // adds up to zero.
    for (const [kind, date, way] of [
      ['unrealized', run_date, 1],
      ['unrealized_reversal', reverse_date, -1],
    ] as const) {
      for (const line of lines) {
        tables.fxDifferences.unshift({
          id: crypto.randomUUID(),
          kind,
          date,
          party_name: line.party_name,
          debt_doc_no: line.doc_no,
          side: { receivable: 'customer', payable: 'supplier' }[line.item_type as string] ?? 'cash',
          money_doc_no: null,
          currency_code: line.currency_code,
          amount_fc: line.open_fc,
          doc_rate: null,
          rate: line.rate,
          diff_azn: dec(way * Number(line.diff_azn)),
        });
      }
    }
    return run;
  }
  return { rateOf, openItems, post };
}

/** What the rates have brought and cost until today: an earlier revaluation, and payments at another rate. */
export function fxStory(company: Company) {
  const { fxDifferences, payables, receivables } = company.tables;
  const debt = payables.find((one) => one.currency_code === 'EUR');
  if (!debt) return;
  const yesterday = day(-1); // may be the phone's today
  // Going back by yesterday's day of the month lands on the last day of the month before: if
  // yesterday was 14 May, this is 30 April.
  const lastMonth = day(-1 - Number(yesterday.slice(8))).slice(0, 7);
  // One day before that month starts, here 31 March, so the reversal of 1 April is already in the
  // past.
  const end = new Date(Date.parse(`${lastMonth}-01`) - 86_400_000).toISOString().slice(0, 10);
  const accountant = PEOPLE.find((one) => one.key === 'accountant');
  revaluations(company).post(end, accountant?.name ?? null);
  const paid = (side: string, debt: Row | undefined, fc: number, was: number, rate: number) => {
    if (!debt) return;
    const parties = company.tables[`${side}s`];
    const party = parties.find((one) => one.id === (debt.customer_id ?? debt.supplier_id));
    // Only the difference is recorded, no payment. For the supplier, 100 × (1.9725 - 1.84) is
    // 13.25 more to pay, so -13.25; for the customer, 250 × 0.01 is a gain of 2.50.
    fxDifferences.unshift({
      id: crypto.randomUUID(),
      kind: 'realized',
      date: `${day().slice(0, 7)}-01`,
      side,
      party_name: party?.name,
      debt_doc_no: debt.doc_no,
      money_doc_no: null,
      currency_code: debt.currency_code,
      amount_fc: dec(fc),
      doc_rate: dec(was, 4),
      rate: dec(rate, 4),
      diff_azn: dec(fc * (rate - was) * (side === 'supplier' ? -1 : 1)),
    });
  };
  paid('supplier', debt, 100, 1.84, 1.9725);
  paid(
    'customer',
    receivables.find((one) => one.currency_code === 'USD'),
    250,
    1.69,
    1.7,
  );
}

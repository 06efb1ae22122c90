import type { Company } from '../company';
import { postings } from '../finance/postings';
import { dayOf, dec, type Row, round2, sum } from '../kit';
import { type Post, tradeEntries } from '../tax/entries';
import { debtEntries } from './debts';
import { goodsEntries } from './goods';

export type Ledger = ReturnType<typeof ledgerOf>;
const PARTY_ACCOUNTS = ['1030', '2010'];
export const SUMS = ['opening_debit', 'opening_credit', 'debit', 'credit', 'closing_debit', 'closing_credit'] as const;

/** The number of a document's entry, known by its id. */
export const entryNo = (id: string) => `JE-${id.slice(0, 6).toUpperCase()}`;

/**
 * The general ledger: an entry for each move of money, for each sale, purchase and return with its VAT, and those written by
 * hand (`tables.journal`).
 */
export function ledgerOf(company: Company) {
  const { tables } = company;
  const { sidesOf, nameOf } = postings(company);

  const line = (account: Row, entry: string, side: 'debit' | 'credit', amount: unknown): Row => ({
    id: `${entry}.${side}`,
    account_id: account.id,
    account_code: account.code,
    account_name: account.name,
    debit: '0.00',
    credit: '0.00',
    [side]: dec(Number(amount)),
    description: null,
    dims: [],
  });
  /** Who owes or is owed, on the accounts that are kept by counterparty. */
  const withParty = (one: Row, party: Row | null | undefined): Row => ({
    ...one,
    dims:
      party && PARTY_ACCOUNTS.includes(one.account_code)
        ? [{ slot: 1, value_id: party.id, type_name: 'Kontragent', label: party.name ?? party.phone }]
        : [],
  });
  const posted = (fields: { id: string; created_at: string } & Record<string, unknown>): Row => ({
    doc_no: entryNo(fields.id),
    status: 'posted',
    reason: null,
    rejection_reason: null,
    errors: [],
    created_by_name: null,
    posted_by_name: null,
    posted_at: fields.created_at,
    approved_by_name: null,
    reversal_of_id: null,
    reversed_by_id: null,
    ...fields,
  });
  /** Whose money each document was. */
  const payers = () => {
    const { payments, supplierPayments, sales, customers, suppliers } = tables;
    const known = new Map([...customers, ...suppliers].map((one) => [one.id, one]));
    return new Map(
      [...payments, ...supplierPayments, ...sales].map((one) => [
        one.doc_no,
        known.get(one.customer_id ?? one.supplier_id),
      ]),
    );
  };
  const ofMove = (move: Row, party?: Row): Row => {
    const { debit, credit } = sidesOf(move);
    const side = (account: Row, name: 'debit' | 'credit') =>
      withParty(line(account, move.id, name, move.amount), party);
    return posted({
      id: move.id,
      entry_date: dayOf(move.created_at),
      memo: nameOf(move),
      ref_type: REFS[move.kind] ?? 'cash_adjustment',
      ref_doc_no: move.doc_no ?? null,
      lines: [side(debit, 'debit'), side(credit, 'credit')],
      created_by_name: move.created_by_name ?? null,
      created_at: move.created_at,
    });
  };
  const traded = (): Row[] => {
    const accounts = new Map(tables.accounts.map((one) => [one.code, one]));
    const post: Post = ({ id, date, ref, doc_no, party, ...entry }, sides) => {
      const lines = sides
        .filter(([, amount]) => amount !== 0)
        .map(([code, amount]) => {
          const account = accounts.get(code) as Row;
          const own = line(account, id, amount > 0 ? 'debit' : 'credit', Math.abs(amount));
          return withParty({ ...own, id: `${id}.${code}` }, party);
        });
      return posted({ id, entry_date: date, ref_type: ref, ref_doc_no: doc_no, lines, ...entry });
    };
    return [...tradeEntries(company, post), ...debtEntries(company, post), ...goodsEntries(company, post)];
  };
  /** The newest first. */
  const ofDocuments = () => {
    const of = payers();
    return [...tables.moneyMoves.map((move) => ofMove(move, of.get(move.doc_no))), ...traded()];
  };
  const entries = (): Row[] =>
    [...tables.journal, ...ofDocuments()].sort((a, b) =>
      a.entry_date === b.entry_date ? (a.created_at > b.created_at ? -1 : 1) : a.entry_date > b.entry_date ? -1 : 1,
    );
  const lines = (): Row[] =>
    entries()
      .filter((entry) => ['posted', 'reversed'].includes(entry.status))
      .flatMap((entry) => (entry.lines as Row[]).map((one): Row => ({ ...one, entry, date: entry.entry_date })))
      .reverse();

  /** What an account, or some of its lines, had before a period, what came in it, and what is left. */
  function balances(some: readonly Row[], from: string, to: string) {
    const part = (fits: (line: Row) => boolean) => {
      const own = some.filter(fits);
      return [sum(own, (one) => one.debit), sum(own, (one) => one.credit)];
    };
    const [openingDebit, openingCredit] = part((one) => one.date < from);
    const [debit, credit] = part((one) => one.date >= from && one.date <= to);
    const opening = round2(openingDebit - openingCredit);
    const closing = round2(opening + debit - credit);
    const split = (balance: number) => [Math.max(0, balance), Math.max(0, -balance)];
    const values = [...split(opening), debit, credit, ...split(closing)];
    return Object.fromEntries(SUMS.map((name, i) => [name, dec(values[i])])) as Record<(typeof SUMS)[number], string>;
  }
  /** What documents have brought each account, less what they have taken from it, by counterparty. */
  const moved = () => {
    const sums = new Map<string, Map<string, number>>();
    for (const one of ofDocuments().flatMap((entry) => entry.lines as Row[])) {
      const own = sums.get(one.account_code) ?? new Map<string, number>();
      const party = one.dims[0]?.value_id ?? '';
      own.set(party, (own.get(party) ?? 0) + Number(one.debit) - Number(one.credit));
      sums.set(one.account_code, own);
    }
    return sums;
  };
  return { entries, lines, balances, line, withParty, moved };
}

const REFS: Record<string, string | undefined> = {
  sale: 'sale',
  refund: 'sale_return',
  payment: 'customer_payment',
  supplier_payment: 'supplier_payment',
  supplier_refund: 'supplier_refund',
  expense: 'expense_document',
  delivery: 'customer_payment',
};

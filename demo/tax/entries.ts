import type { Company } from '../company';
import { day, type Row, round2, sum, uuid } from '../kit';
import { endOf } from './periods';
import { isSale, type Paper, papersOf, pastMonths } from './trade';

// What sales, purchases and returns post to the ledger, and the deposit account through which their VAT is paid.

/** A posting: the account, and what it is debited with; less than 0 is a credit. */
export type Side = [code: string, amount: number];
export type Post = (
  entry: {
    id: string;
    memo: string;
    date: string;
    created_at: string;
    ref: string;
    doc_no: string | null;
    party?: Row | null;
  },
  sides: Side[],
) => Row;

const REFS: Record<Paper['kind'], [ref: string, memo: string]> = {
  sale: ['sale', 'Satış'],
  sale_return: ['sale_return', 'Satışın qaytarılması'],
  purchase: ['po_receipt', 'Mal qəbulu'],
  purchase_return: ['purchase_return', 'Alışın qaytarılması'],
};

/** Whether the VAT of a purchase is taken off: not without the supplier's e-invoice. */
export const isRecoverable = (paper: Paper) => Boolean(paper.doc.eqaime_no);

const known = new WeakMap<Paper, Row>();

/** Their entries, one a document. */
export function tradeEntries(company: Company, post: Post): Row[] {
  const ofPaper = (paper: Paper): Row => {
    const there = known.get(paper);
    if (there) return there;
    const { id, kind, gross, net, vat, date, created_at, doc_no, party } = paper;
    const [ref, memo] = REFS[kind];
    const cost = round2(sum(paper.lines, (line) => line.cost));
    const sides: Side[] = isSale(paper)
      ? [
          ['1030', gross],
          ['601', -net],
          ['2060', -vat],
          ['701', cost],
          ['205', -cost],
        ]
      : [
          ['205', net],
          ['1060', vat],
          ['2010', -gross],
        ];
    const entry = post({ id, memo, date, created_at, ref, doc_no, party }, sides);
    known.set(paper, entry);
    return entry;
  };
  const papers = papersOf(company);
  return [...papers.map(ofPaper), ...depositEntries(company, papers, post)];
}

/** The VAT of a month: what sales have brought, and what purchases take off. */
export function vatOfMonth(papers: readonly Paper[], month: string) {
  const own = papers.filter((paper) => paper.date.startsWith(month));
  const vat = (some: readonly Paper[]) => round2(sum(some, (paper) => paper.vat));
  const bought = own.filter((paper) => !isSale(paper));
  const [output, input, recoverable] = [vat(own.filter(isSale)), vat(bought), vat(bought.filter(isRecoverable))];
  return { output, input, recoverable, payable: round2(output - recoverable) };
}

/** The same with what accountants have posted by hand: what every screen calls the VAT of the month. */
export function vatOf(company: Company, month: string, papers = papersOf(company)) {
  const own = vatOfMonth(papers, month);
  const byHand = (code: string) =>
    sum(
      company.tables.journal
        .filter((entry) => ['posted', 'reversed'].includes(entry.status) && entry.entry_date.startsWith(month))
        .flatMap((entry) => (entry.lines as Row[]).filter((line) => line.account_code === code)),
      (line) => Number(line.debit) - Number(line.credit),
    );
  const [sold, bought] = [-byHand('2060'), byHand('1060')];
  return {
    output: round2(own.output + sold),
    input: round2(own.input + bought),
    recoverable: round2(own.recoverable + bought),
    payable: round2(own.payable + sold - bought),
  };
}

/** What goes through the deposit account in a month: the VAT of each document, the day after it. */
export const depositedIn = (papers: readonly Paper[], month: string) =>
  vatOfMonth(
    papers.filter((paper) => paper.date < day()),
    month,
  );

/** Buyers pay their VAT into the deposit account, from where it goes to suppliers and to the budget. */
function depositEntries(company: Company, papers: readonly Paper[], post: Post): Row[] {
  const byMonth = pastMonths().flatMap((month) => {
    const { output, recoverable } = depositedIn(papers, month);
    const date = [endOf(month), day()].sort()[0];
    const what = { date, created_at: `${date}T08:00:00.000Z`, ref: 'cash_adjustment', doc_no: null };
    const move = (key: string, memo: string, from: string, to: string, amount: number) =>
      post({ ...what, id: uuid(`vat deposit ${month} ${key}`), memo }, [
        [to, amount],
        [from, -amount],
      ]);
    return [
      move('received', 'Alıcıların ödədiyi ƏDV', '1030', '1025', output),
      move('suppliers', 'Təchizatçılara ödənilən ƏDV', '1025', '2010', recoverable),
    ];
  });
  const paid = company.tables.taxFilings.filter((row) => row.tax_code === 'vat' && row.paid_at && Number(row.amount));
  const toBudget = paid.map((row) =>
    post(
      {
        id: uuid(`vat paid ${row.period}`),
        memo: 'Büdcəyə ödənilən ƏDV',
        date: row.paid_at,
        created_at: `${row.paid_at}T08:00:00.000Z`,
        ref: 'cash_adjustment',
        doc_no: row.receipt_no,
      },
      [
        ['2061', Number(row.amount)],
        ['1025', -Number(row.amount)],
      ],
    ),
  );
  const AGAINST: Record<string, [from: string, to: string]> = {
    opening: ['3030', '1025'],
    received: ['1030', '1025'],
    paid_suppliers: ['1025', '2010'],
    paid_budget: ['1025', '2061'],
  };
  const byHand = company.tables.vatDeposit.map(({ id, kind, amount, note, period }) => {
    const [from, to] = AGAINST[kind];
    const date = [endOf(period), day()].sort()[0];
    const created_at = `${date}T08:00:00.000Z`;
    return post({ id, memo: note ?? 'ƏDV depozit hesabı', date, created_at, ref: 'cash_adjustment', doc_no: null }, [
      [to, Number(amount)],
      [from, -Number(amount)],
    ]);
  });
  return [...byMonth, ...toBudget, ...byHand];
}

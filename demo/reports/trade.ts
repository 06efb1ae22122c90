import { ledgerOf } from '../accounting/ledger';
import type { Company } from '../company';
import { type Ctx, day, refuse, round2, sum } from '../kit';
import { isSale, type Paper, type PaperLine, papersOf } from '../tax/trade';

// What all reports on sales are sums of: the documents, and the ledger where they have posted to. Whoever sums them up
// another way contradicts the others.

export type Days = { date_from: string; date_to: string; has: (date: string) => boolean };

export const between = (date_from: string, date_to: string): Days => ({
  date_from,
  date_to,
  has: (date) => date >= date_from && date <= date_to,
});

/** The days that a report is asked for. */
export function askedDays(c: Ctx): Days {
  const { date_from = day(), date_to = day() } = c.req.query();
  if (date_to < date_from) refuse(422, 'bad_range', 'Son gün ilk gündən əvvəldir.');
  return between(date_from, date_to);
}

/** Sales and what came back of them. */
export const tradeIn = (company: Company, { has }: Pick<Days, 'has'>): Paper[] =>
  papersOf(company).filter((paper) => isSale(paper) && has(paper.date));
export const sold = (papers: readonly Paper[]) => papers.filter((paper) => paper.kind === 'sale');
export const back = (papers: readonly Paper[]) => papers.filter((paper) => paper.kind === 'sale_return');

export type SoldLine = PaperLine & { paper: Paper };
export const linesOf = (papers: readonly Paper[]): SoldLine[] =>
  papers.flatMap((paper) => paper.lines.map((line) => ({ ...line, paper })));
export const netOf = (line: PaperLine) => line.gross - line.vat;

/**
 * What some lines come to. Gross is what was sold, `net` what is left of it without VAT and returns; the VAT is that of the
 * goods that were not returned, so that gross − VAT − returns is `net`.
 */
export function figuresOf(lines: readonly SoldLine[], withVat = true) {
  const part = (kind: Paper['kind']) =>
    round2(
      Math.abs(
        sum(
          lines.filter((line) => line.paper.kind === kind),
          (line) => (withVat ? line.gross : netOf(line)),
        ),
      ),
    );
  const net = round2(sum(lines, netOf));
  const cogs = round2(sum(lines, (line) => line.cost));
  return {
    gross: part('sale'),
    returns: part('sale_return'),
    vat: round2(sum(lines, (line) => line.vat)),
    net,
    cogs,
    profit: round2(net - cogs),
  };
}

const OF_TRADE = ['601', '701'];
const SALARIES = '721.1';

/** What else the ledger knows of income and expenses: salaries, and all that is neither sale nor salary. */
export function restOfResult(company: Company, { has }: Pick<Days, 'has'>) {
  const types = new Map(company.tables.accounts.map((one) => [one.id, one.type]));
  const operations = ledgerOf(company)
    .lines()
    .filter((line) => has(line.date) && ['revenue', 'expense'].includes(types.get(line.account_id)))
    .filter(({ entry, account_code }) => !(OF_TRADE.includes(account_code) && /^sale/.test(entry.ref_type)))
    .map((line) => ({
      income: types.get(line.account_id) === 'revenue',
      salary: line.account_code === SALARIES,
      label: line.entry.memo ?? line.account_name,
      date: line.date as string,
      detail: [line.entry.ref_doc_no, line.account_name].filter(Boolean).join(' · '),
      cost: Number(line.debit) - Number(line.credit),
    }));
  const total = (some: typeof operations) => round2(sum(some, (one) => one.cost));
  const salaries = operations.filter((one) => one.salary);
  const income = operations.filter((one) => one.income);
  const expenses = operations.filter((one) => !one.income && !one.salary);
  return {
    salaries,
    income,
    expenses,
    salary: total(salaries),
    cash_in: round2(-total(income)),
    cash_out: total(expenses),
  };
}

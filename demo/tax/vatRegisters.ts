/*
 * Serves the VAT registers of a month over HTTP: a page with totals, a rebuild of missing entries
 * and a spreadsheet. Nothing is stored as a register; each request derives the rows anew from the
 * ledger lines on the two VAT accounts, joined with the trade papers. The one state kept here is
 * the table of gaps, which says which entries count as absent. The page sets the ledger's sum
 * against the sum without those entries, and the rebuild closes the gap by changing their state.
 */
import { ledgerOf } from '../accounting/ledger';
import type { Company } from '../company';
import { dec, groups, need, type Row, sum, uuid } from '../kit';
import { sheet } from '../sheet';
import { voenOf } from './counterparties';
import { isRecoverable, vatOf } from './entries';
import { lockOf, mustBeUnlocked } from './lock';
import { monthAt, mustBePeriod } from './periods';
import { EDIT, sees } from './report';
import { papersOf } from './trade';

/**
 * The sign makes both registers read as positive: a sale that credits 2060 with 18 gives debit
 * less credit = -18, times -1 = 18.
 */
const SIDES = { sales: { account: '2060', sign: -1 }, purchase: { account: '1060', sign: 1 } } as const;
type Kind = keyof typeof SIDES;

/** The VAT of a month entry by entry, beside the accounts that must say the same. */
export function vatRegisters(company: Company) {
  const { app, tables } = company;
  const ledger = ledgerOf(company);
  /** Entries from before there were registers: "missing", and "rebuild" once they were put in. */
  tables.vatRegisterGaps = [{ id: uuid(`past sale ${monthAt(-1)} 6`), state: 'missing' }];
  // An entry without a gap record gives undefined, which counts as present in the register.
  const gapOf = (entry: string) => tables.vatRegisterGaps.find((one) => one.id === entry)?.state;

  /** All that is posted to the account of a register in a month, one row an entry. */
  function posted(kind: Kind, month: string): Row[] {
    const { account, sign } = SIDES[kind];
    // A paper and its journal entry share one id. An entry without a paper was posted by hand: its
    // row has no base or tax code and its source is "manual".
    const papers = new Map(papersOf(company).map((paper) => [paper.id, paper]));
    const lines = ledger.lines().filter((line) => line.account_code === account && line.date.startsWith(month));
    return groups(lines, (line) => line.entry.id).map(([id, own]) => {
      const paper = papers.get(id);
      const { entry } = own[0];
      return {
        id: `${id}.${kind}`,
        journal_entry_id: id,
        doc_no: paper?.doc_no ?? entry.ref_doc_no ?? entry.doc_no,
        entry_date: entry.entry_date,
        party_name: paper?.party?.name ?? null,
        voen: voenOf(paper?.party ?? null),
        base: paper
          ? dec(
              sum(
                paper.lines.filter((line) => line.rate > 0),
                (line) => line.gross - line.vat,
              ),
            )
          : null,
        tax_code: paper ? 'ƏDV18' : null,
        vat: dec(sign * sum(own, (line) => Number(line.debit) - Number(line.credit))),
        source: gapOf(id) === 'rebuild' ? 'rebuild' : paper ? 'posting' : 'manual',
        recoverable: kind === 'purchase' ? !paper || isRecoverable(paper) : null,
      };
    });
  }
  // Only "missing" hides a row; "rebuild" shows it again and changes its source.
  const isThere = (row: Row) => gapOf(row.journal_entry_id) !== 'missing';
  const vat = (rows: readonly Row[]) => sum(rows, (row) => row.vat);

  const PATH = '/finance/vat/registers';
  app.get(PATH, (c) => {
    sees(c, 'accounting.view');
    const month = mustBePeriod(c.req.query('period'), 'month');
    const all = { sales: posted('sales', month), purchase: posted('purchase', month) };
    const { output, input, recoverable, payable } = vatOf(company, month);
    const { locked, locked_at } = lockOf(company, 'vat', month);
    const reconciliation = (['sales', 'purchase'] as const).map((kind) => {
      // If the account holds 180 and a missing entry carries 36 of it, the register totals 144 and
      // the difference is 36.
      const [gl, register] = [vat(all[kind]), vat(all[kind].filter(isThere))];
      const sums = { gl: dec(gl), register_total: dec(register), difference: dec(gl - register) };
      return { kind, account_codes: [SIDES[kind].account], ...sums };
    });
    // The lists leave missing entries out, while taxable_sales above the lists still counts their
    // base.
    const [sales, purchases] = [all.sales.filter(isThere), all.purchase.filter(isThere)];
    return c.json({
      locked,
      locked_at,
      taxable_sales: dec(sum(all.sales, (row) => row.base ?? 0)),
      output_vat: dec(output),
      input_vat: dec(input),
      input_recoverable: dec(recoverable),
      input_not_recoverable: dec(input - recoverable),
      payable: dec(payable),
      reconciliation,
      unbased_rows: [...sales, ...purchases].filter((row) => row.base === null).length,
      sales,
      purchases,
    });
  });
  app.post(`${PATH}/rebuild`, (c) => {
    need(c, 'accounting.post', EDIT);
    const month = mustBePeriod(c.req.query('period'), 'month');
    // This stands before any change, so a locked month keeps its gaps.
    mustBeUnlocked(company, month);
    const rows = [...posted('sales', month), ...posted('purchase', month)].filter((row) => !isThere(row));
    for (const { journal_entry_id } of rows) {
      // The cast holds because a row gets here only through a gap record marked "missing". Once
      // changed it no longer matches, so a second rebuild of the month adds 0.
      Object.assign(tables.vatRegisterGaps.find((one) => one.id === journal_entry_id) as Row, { state: 'rebuild' });
    }
    return c.json({ added: rows.length });
  });
  app.get(`${PATH}.xlsx`, (c) => {
    sees(c, 'accounting.view');
    // Any other kind, or none at all, gives the sales register.
    const kind: Kind = c.req.query('kind') === 'purchase' ? 'purchase' : 'sales';
    const rows = posted(kind, mustBePeriod(c.req.query('period'), 'month')).filter(isThere);
    return sheet(c, [
      ['Sənəd', 'Tarix', 'Tərəf', 'VÖEN', 'Məbləğ', 'ƏDV'],
      ...rows.map((row) => [row.doc_no, row.entry_date, row.party_name, row.voen, row.base, row.vat]),
    ]);
  });
}

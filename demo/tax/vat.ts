/*
 * Reports a month's VAT: the registers of sales and purchases, the declaration, the deposit
 * account and what still has to be put right. The documents come from `papersOf`; sales are split
 * by the VAT type of their lines, purchases are taken whole. Two tables hold what people add by
 * hand: `vatTypes`, the types chosen for lines, and `vatDeposit`, movements of the deposit
 * account. Both are read again at each request, so a change shows in the next report, and the
 * routes that write to them first check that the month isn't locked.
 */
import type { Company } from '../company';
import { body, dec, done, find, groups, need, type Row, refuse, round2, sum } from '../kit';
import { voenOf } from './counterparties';
import { depositedIn, isRecoverable, vatOf } from './entries';
import { LISTS } from './lists';
import { lockOf, mustBeUnlocked } from './lock';
import { monthAt, mustBePeriod, shiftMonth } from './periods';
import { EDIT, report, sees } from './report';
import { firstMonth, isSale, type Paper, type PaperLine, papersOf } from './trade';

/**
 * What a hand-made entry may be, and the keys of the account's figures. `closing` is missing
 * because it is worked out from these four.
 */
const DEPOSIT = ['opening', 'received', 'paid_suppliers', 'paid_budget'] as const;

/** The VAT type of a line: the one chosen for it, or the one that follows from its rate. Null still has to be chosen. */
export function vatTypeOf({ vatTypes }: Company['tables'], paper: Paper, line: PaperLine): string | null {
  // A choice made by hand goes before everything, even a rate above 0. It changes the type alone;
  // the line's rate and VAT amount stay.
  const chosen = vatTypes.find((one) => one.id === line.id)?.vat_type;
  if (chosen) return chosen;
  if (line.rate > 0) return 'standard';
  // `PaperLine` doesn't carry the type, so the raw line is looked up. A return keeps the document
  // and line ids of what was sold or bought, so it gets the same type.
  const own = (paper.doc.lines as Row[]).find((one) => one.id === line.id);
  // At a rate of 0, a line marked `untyped` gives null, one with a type of its own keeps it, and
  // one with neither counts as exempt.
  return own?.untyped ? null : (own?.vat_type ?? 'exempt');
}
/** Whether the company must send an e-invoice for it: not for what is sold at the till. */
export const isInvoiced = (paper: Paper) => isSale(paper) && Boolean(paper.doc.business);

/**
 * Dates begin with year and month, so the month's text as a prefix picks its documents.
 */
const ofMonth = (company: Company, month: string) => papersOf(company).filter((paper) => paper.date.startsWith(month));

/** What has to be put right before the VAT of a month is filed. */
export function warningsOf(company: Company, month: string, papers = ofMonth(company, month)) {
  const without = papers.filter((paper) => paper.kind === 'purchase' && !isRecoverable(paper));
  const nameless = papers.filter((paper) => isInvoiced(paper) && !voenOf(paper.party));
  // A customer with several invoices is named once, so this count is of names and not of
  // documents.
  const names = [...new Set(nameless.map((paper) => paper.party?.name as string))];
  const untyped = papers.flatMap((paper) =>
    paper.lines.filter((line) => vatTypeOf(company.tables, paper, line) === null).map((line) => ({ paper, line })),
  );
  // `problems` counts the kinds of trouble, from 0 to 3: five purchases without an e-invoice and
  // two untyped lines make 2, not 7.
  return {
    untyped,
    problems: [without, names, untyped].filter((some) => some.length > 0).length,
    warnings: {
      purchases_without_eqaime: { count: without.length, vat: dec(sum(without, (paper) => paper.vat)) },
      customers_without_voen: { count: names.length, names },
      lines_without_vat_type: { count: untyped.length },
    },
  };
}

/** The VAT report of a month, its deposit account, and the lines that lack a VAT type. */
export function vatReport(company: Company) {
  const { app, tables } = company;
  tables.vatTypes = [];
  tables.vatDeposit = [
    { id: 'vat-deposit-1', period: monthAt(-1), kind: 'received', amount: '120.00', note: 'Bank arayışı üzrə düzəliş' },
    { id: 'vat-deposit-2', period: monthAt(-1), kind: 'paid_suppliers', amount: '45.50', note: null },
  ];

  /** What the account held and how it moved: by the ledger, and by what was written by hand. */
  function depositOf(month: string, papers: Paper[]): Record<(typeof DEPOSIT)[number] | 'closing', number> {
    // Each month opens with the closing sum of the one before, back to the first month of the
    // books, which opens at 0. A late entry in an old month thus moves all that follow. `papers`
    // must hold the documents of all months, not just this one.
    const opening = month <= firstMonth() ? 0 : depositOf(shiftMonth(month, -1), papers).closing;
    const { output, recoverable } = depositedIn(papers, month);
    // Payments count in the month they were made, whichever period they are for. A filing without
    // `paid_at` drops out.
    const budget = tables.taxFilings.filter((row) => row.tax_code === 'vat' && row.paid_at?.startsWith(month));
    const own = (kind: string) =>
      sum(
        tables.vatDeposit.filter((one) => one.period === month && one.kind === kind),
        (one) => one.amount,
      );
    // Entries by hand are added to what the documents and filings give, so they correct those
    // figures and don't replace them.
    const sums = {
      opening: round2(opening + own('opening')),
      received: round2(output + own('received')),
      paid_suppliers: round2(recoverable + own('paid_suppliers')),
      paid_budget: round2(sum(budget, (row) => row.amount ?? 0) + own('paid_budget')),
    };
    // With nothing but the two entries set up above and an opening of 0, this is 120.00 - 45.50 =
    // 74.50.
    return { ...sums, closing: round2(sums.opening + sums.received - sums.paid_suppliers - sums.paid_budget) };
  }

  // Net and VAT are passed in because a sale with lines of several types gives several rows, each
  // with its part. For a return, `doc_id` opens the original document while `doc_no` is the
  // return's own.
  const rowOf = (paper: Paper, net: number, vat: number, more: object) => ({
    doc_id: paper.doc.id,
    doc_no: paper.doc_no,
    is_return: paper.kind.endsWith('return'),
    date: paper.date,
    counterparty: paper.party?.name ?? null,
    voen: voenOf(paper.party),
    net: dec(net),
    vat: dec(vat),
    ...more,
  });

  app.get('/tax/vat', (c) => {
    sees(c);
    const month = mustBePeriod(c.req.query('period'), 'month');
    // Kept whole because the deposit account is reckoned from the first month on; the rest of the
    // report uses the month's part.
    const all = papersOf(company);
    const papers = all.filter((paper) => paper.date.startsWith(month));
    // Returns go to the side of what they reverse, and as their amounts are below 0 they lessen
    // its sums.
    const [sold, bought] = [papers.filter(isSale), papers.filter((paper) => !isSale(paper))];
    /** The parts of the documents by the VAT type of their lines. */
    const parts = sold.flatMap((paper) =>
      groups(paper.lines, (line) => vatTypeOf(tables, paper, line) ?? 'none').map(([type, lines]) => {
        // A sale with a line of 118 at 18% and one of 50 at a rate of 0 gives two parts: net 100
        // with VAT 18, and net 50 with VAT 0.
        const vat = round2(sum(lines, (line) => line.vat));
        return { paper, type, vat, net: round2(sum(lines, (line) => line.gross) - vat) };
      }),
    );
    const sales_register = parts
      .filter((part) => part.type === 'standard')
      .map(({ paper, net, vat }) => {
        // Here `none` means an e-invoice is due but the customer has no VOEN; it has nothing to do
        // with the `none` that groups untyped lines.
        const doc_type = !isInvoiced(paper) ? 'receipt' : voenOf(paper.party) ? 'eqaime' : 'none';
        return rowOf(paper, net, vat, { doc_type });
      });
    const zero_exempt_register = parts
      .filter((part) => part.type !== 'standard')
      .map(({ paper, type, net, vat }) => rowOf(paper, net, vat, { vat_type: type === 'none' ? null : type }));
    const purchase_register = bought.map((paper) => {
      // A purchase whose e-invoice hasn't come lacks these fields; the defaults make them null, so
      // the keys stay in the answer.
      const { eqaime_no = null, eqaime_date = null } = paper.doc;
      return rowOf(paper, paper.net, paper.vat, { eqaime_no, eqaime_date, recoverable: isRecoverable(paper) });
    });

    const sums = (some: readonly { net: number; vat: number }[]) => ({
      net: dec(sum(some, (one) => one.net)),
      vat: dec(sum(some, (one) => one.vat)),
    });
    // The keys are what a declaration line names in `source_key`. A type with no sales this month
    // still gets its entry, and `payable` is VAT alone, so its net is fixed at nothing.
    const figures: Record<string, { net: string; vat: string }> = {
      ...Object.fromEntries(LISTS.vat_types.map((type) => [type, sums(parts.filter((part) => part.type === type))])),
      input_recoverable: sums(bought.filter(isRecoverable)),
      input_unrecoverable: sums(bought.filter((paper) => !isRecoverable(paper))),
      payable: { net: '0.00', vat: dec(vatOf(company, month, papers).payable) },
    };
    // A `source_key` that isn't among the figures spreads nothing, and the line comes out without
    // `net` and `vat`.
    const declaration = tables.declarationLines
      .filter((line) => line.tax_code === 'vat' && line.active)
      .map(({ line_code, label, source_key }) => ({ line_code, label, source_key, ...figures[source_key] }) as const);
    const { locked } = lockOf(company, 'vat', month);
    const deposit = Object.fromEntries(
      Object.entries(depositOf(month, all)).map(([name, amount]) => [name, dec(amount)]),
    );
    // Handing over the month's documents spares gathering them a second time.
    const { warnings } = warningsOf(company, month, papers);
    const data = { locked, declaration, deposit, warnings, sales_register, purchase_register, zero_exempt_register };
    return report(c, data, `ƏDV ${month}`, () => [
      ['Sətir', 'Ad', 'Məbləğ', 'ƏDV'],
      ...declaration.map((line) => [line.line_code, line.label, line.net, line.vat]),
    ]);
  });

  // ---------------------------------------------------------------- the deposit by hand

  app.get('/tax/vat/deposit-entries', (c) => {
    sees(c);
    const period = mustBePeriod(c.req.query('period'), 'month');
    return c.json(tables.vatDeposit.filter((one) => one.period === period));
  });
  app.post('/tax/vat/deposit-entries', async (c) => {
    need(c, EDIT);
    const { period, kind, amount, note } = await body(c);
    mustBePeriod(period, 'month');
    mustBeUnlocked(company, period);
    // Amounts below 0 pass, so an entry can also take something off a figure.
    if (!DEPOSIT.includes(kind) || !Number.isFinite(Number(amount))) refuse(422, 'bad_amount', 'Rəqəm düzgün deyil.');
    const row = { id: crypto.randomUUID(), period, kind, amount: dec(amount), note };
    tables.vatDeposit.push(row);
    return c.json(row, 201);
  });
  app.delete('/tax/vat/deposit-entries/:id', (c) => {
    need(c, EDIT);
    const row = find(tables.vatDeposit, c.req.param('id'));
    // The request names just an id, so the month to check comes from the entry itself.
    mustBeUnlocked(company, row.period);
    // `indexOf` compares by identity, so `row` must be the table's own object; a copy would give
    // -1 and the last entry would be removed instead.
    tables.vatDeposit.splice(tables.vatDeposit.indexOf(row), 1);
    return done(c);
  });

  // ---------------------------------------------------------------- lines without a VAT type

  app.get('/tax/vat/untyped-lines', (c) => {
    sees(c);
    const { untyped } = warningsOf(company, mustBePeriod(c.req.query('period'), 'month'));
    return c.json(
      untyped.map(({ paper, line }) => ({
        line_id: line.id,
        kind: isSale(paper) ? 'sale' : 'purchase',
        doc_id: paper.doc.id,
        doc_no: paper.doc_no,
        date: paper.date,
        product: line.product,
        gross: dec(line.gross),
      })),
    );
  });
  app.put('/tax/vat/line-type', async (c) => {
    need(c, EDIT);
    const { line_id, vat_type } = await body(c);
    // The request doesn't say which month the line is in, so the documents of all months are
    // searched.
    const paper = papersOf(company).find((one) => one.lines.some((line) => line.id === line_id));
    if (!paper || !LISTS.vat_types.includes(vat_type)) return refuse(422, 'unknown_code', 'Belə seçim yoxdur.');
    // This passes a full date where the deposit routes pass a month, so `mustBeUnlocked` has to
    // take both.
    mustBeUnlocked(company, paper.date);
    // Dropping the earlier choice first keeps at most one for each line. The array is replaced and
    // not changed in place, so read it from `tables` each time and don't hold on to it.
    tables.vatTypes = [...tables.vatTypes.filter((one) => one.id !== line_id), { id: line_id, vat_type }];
    return done(c);
  });
}

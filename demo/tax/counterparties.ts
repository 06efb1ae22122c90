/*
 * Shows customers and suppliers in one common shape for tax purposes, lets their tax fields be
 * edited, and totals the year's dealings with related parties. The tax fields live on the customer
 * and supplier rows themselves, so an edit here changes the same rows that the papers' parties are
 * read from. Defaults are filled in once at the start, and voenOf and partyTypeOf hide the
 * differences between the two kinds of row.
 */
import type { Company } from '../company';
import { body, type Ctx, dec, done, find, groups, need, notFound, type Row, refuse, search, sum } from '../kit';
import { mustBePeriod } from './periods';
import { EDIT, report, sees } from './report';
import { isSale, papersOf } from './trade';

const VOEN = /^\d{10}$/;
/** "legal" unless somebody has said otherwise. */
export const partyTypeOf = (party: Row): string => party.party_type ?? 'legal';
/** Suppliers keep the number under another name than customers. */
export const voenOf = (party: Row | null): string | null => party?.voen ?? party?.vat_code ?? null;

/** Customers and suppliers as the tax reports see them, and the dealings with those that are related to the company. */
export function taxCounterparties(company: Company) {
  const { app, tables } = company;
  const { customers, suppliers } = tables;
  Object.assign(suppliers[4], { party_type: 'individual' });
  Object.assign(suppliers[5], { party_type: 'non_resident' });
  Object.assign(suppliers[1], { related_party: true });
  // Has to run after the party types are set above, or the individual and the non-resident would
  // count as VAT payers. A value that is already there is kept.
  for (const one of suppliers) one.vat_payer ??= partyTypeOf(one) === 'legal';
  // The positions 3 and 5 used below count within this shorter list, not among all customers.
  const buyers = customers.filter((one) => one.vat_code);
  for (const one of buyers) one.vat_payer ??= true;
  Object.assign(buyers[3], { related_party: true });
  Object.assign(buyers[5], { vat_code: buyers[5].vat_code.slice(1) }); // a digit is missing

  const sides: Record<string, Row[]> = { customer: customers, supplier: suppliers };
  // A missing number and a malformed one both give voen_valid false, which is what the
  // only_problems filter looks for.
  const show = (party: Row): Row => {
    const voen = voenOf(party);
    return {
      id: party.id,
      name: party.name,
      voen,
      voen_valid: voen !== null && VOEN.test(voen),
      party_type: partyTypeOf(party),
      vat_payer: party.vat_payer ?? false,
      related_party: party.related_party ?? false,
    };
  };
  const side = (kind: string | undefined) => sides[kind ?? ''] ?? notFound();

  app.get('/tax/counterparties', (c) => {
    sees(c);
    const { kind, q, only_problems } = c.req.query();
    const rows = side(kind)
      .filter((party) => party.status !== 'archived' && party.name)
      .map(show)
      .filter((row) => only_problems !== 'true' || !row.voen_valid);
    return c.json(search(rows, q, ['name', 'voen']));
  });
  app.put('/tax/counterparties/:kind/:id', async (c) => {
    need(c, EDIT);
    const kind = c.req.param('kind');
    const party = find(side(kind), c.req.param('id'));
    // The body has to carry all four fields: one that is left out is written as undefined, after
    // which a party type, for example, reads as "legal" again.
    const { voen, party_type, vat_payer, related_party } = await body(c);
    if (voen && !VOEN.test(voen)) refuse(422, 'invalid_voen', 'VÖEN 10 rəqəmdən ibarətdir.');
    // The number must be unique only within its own side, so a firm that both buys and sells may
    // appear once as a customer and once as a supplier.
    if (voen && side(kind).some((one) => one !== party && voenOf(one) === voen))
      refuse(409, 'duplicate_voen', 'Bu VÖEN başqa kontragentindir.');
    Object.assign(party, { party_type, vat_payer, related_party, [kind === 'customer' ? 'vat_code' : 'voen']: voen });
    return done(c);
  });

  const related = (c: Ctx) => {
    const year = mustBePeriod(c.req.query('year'), 'year');
    const papers = papersOf(company).filter((paper) => paper.date.startsWith(year) && paper.party?.related_party);
    // The kind is part of the key, so sales and purchases are never mixed in one row; it is read
    // back as the part before the first space.
    return groups(papers, (paper) => `${isSale(paper) ? 'customer' : 'supplier'} ${paper.party?.id}`).map(
      ([key, own]) => {
        // Papers without a party were filtered out above and a group shares one party id, so the
        // first paper can speak for all.
        const party = own[0].party as Row;
        const amount = dec(sum(own, (paper) => paper.gross));
        return {
          kind: key.split(' ')[0],
          party_id: party.id,
          name: party.name,
          voen: voenOf(party),
          documents: own.length,
          amount,
        };
      },
    );
  };
  app.get('/tax/related-parties', (c) => {
    sees(c);
    const rows = related(c);
    // Adds up the amounts as shown in the rows, so the total agrees with them.
    const data = { rows, total: dec(sum(rows, (row) => row.amount)) };
    return report(c, data, `Əlaqəli tərəflər ${c.req.query('year')}`, () => [
      ['Ad', 'VÖEN', 'Sənəd', 'Məbləğ'],
      ...rows.map((row) => [row.name, row.voen, row.documents, row.amount]),
    ]);
  });
}

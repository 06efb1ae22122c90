import type { Company } from '../company';
import { dec, type Row, round2, sum } from '../kit';
import { assetsOf } from './assets';
import { partyTypeOf } from './counterparties';
import { abroadOf, rentOf } from './money';
import { endOf, monthsOf, mustBePeriod, shiftQuarter } from './periods';
import { report, sees } from './report';
import { rateOf } from './settings';
import { isSale, papersOf } from './trade';

/** What is kept back from people and firms abroad that the company pays, and from nobody else. */
export function withheldOf(tables: Company['tables'], quarter: string) {
  const paidTo: [supplier: Row, of: (month: string) => number][] = [
    [tables.suppliers[4], rentOf],
    [tables.suppliers[5], abroadOf],
  ];
  const rows = paidTo.flatMap(([supplier, of]) => {
    const party_type = partyTypeOf(supplier);
    const rate = Number(rateOf(tables, `wht_${party_type}`)?.rate ?? 0);
    const paid = round2(sum(monthsOf(quarter), of));
    const row = { supplier_id: supplier.id as string, name: supplier.name as string, party_type, rate, paid };
    return rate ? [{ ...row, withheld: round2((paid * rate) / 100) }] : [];
  });
  return { rows, total: round2(sum(rows, (row) => row.withheld)) };
}

/** What a company without VAT would pay, what is withheld, and what property tax is reckoned from. */
export function otherTaxes(company: Company) {
  const { app, tables } = company;
  app.get('/tax/other', (c) => {
    sees(c);
    const quarter = mustBePeriod(c.req.query('period'), 'quarter');
    const papers = papersOf(company).filter(isSale);
    const sold = (of: string) => {
      const months = monthsOf(of);
      return sum(
        papers.filter((paper) => months.includes(paper.date.slice(0, 7))),
        (paper) => paper.net,
      );
    };
    const { rate, threshold } = rateOf(tables, 'simplified_tax', endOf(quarter)) ?? { rate: 0, threshold: 0 };
    const turnover = round2(sold(quarter));
    const turnover_12m = round2(sum([0, -1, -2, -3], (n) => sold(shiftQuarter(quarter, n))));
    const threshold_pct = Number(threshold) ? Math.round((turnover_12m / Number(threshold)) * 1000) / 10 : 0;
    const { property } = assetsOf(tables, Number(quarter.slice(0, 4)));
    const step = (property.end - property.start) / 4;
    const [start, end] = [0, 1].map((n) => round2(property.start + step * (Number(quarter.slice(6)) - 1 + n)));
    const withholding = withheldOf(tables, quarter);
    const tax = round2((turnover * Number(rate)) / 100);
    const near_threshold = threshold_pct >= 90 && threshold_pct < 100;
    const data = {
      simplified: { turnover, turnover_12m, rate, tax, threshold, threshold_pct, near_threshold },
      withholding,
      property: { start, end, average: round2((start + end) / 2) },
    };
    return report(c, data, `Digər vergilər ${quarter}`, () => [
      ['Dövriyyə', dec(turnover)],
      ['Sadələşdirilmiş vergi', dec(tax)],
      ...withholding.rows.map((row) => [row.name, dec(row.withheld)]),
    ]);
  });
}

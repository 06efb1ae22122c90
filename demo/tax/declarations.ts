/*
 * Gathers the figures for the property, land and excise declarations into one report. Property and
 * land come from assetsOf for the year asked, while excise is estimated from the turnover of a
 * single month, so the route needs both a year and a period. Due dates and filing states are taken
 * from the filing book, and whether a tax applies at all from its rule.
 */
import type { Company } from '../company';
import { day, dec, groups, type Row, round2, sum } from '../kit';
import { assetsOf } from './assets';
import { filingOf, ruleOf } from './filingBook';
import { mustBePeriod } from './periods';
import { report, sees } from './report';
import { rateOf } from './settings';
import { turnoverOf } from './trade';

/** Taxed goods by their code, and how many litres or packets of them are sold for a thousand manats of sales. */
const EXCISED = { '2203': 42, '2208': 3.5, '2402': 12 };

/** The excise of a month; there is none on goods without a rate. */
export function exciseOf(tables: Company['tables'], period: string) {
  const rows = Object.entries(EXCISED).map(([excise_code, share]) => {
    // A turnover of 50,000 with a share of 42 gives 2,100 units. A month that has not begun counts
    // as 0; "YYYY-MM" texts compare in date order.
    const qty = period > day().slice(0, 7) ? 0 : round2((turnoverOf(period) * share) / 1000);
    // Without a rate the tax stays null, to tell it from a tax of zero, and the total counts it as
    // 0.
    const rate = rateOf(tables, `excise.${excise_code}`)?.rate ?? null;
    return {
      excise_code,
      qty,
      rate_per_unit: rate as string | null,
      tax: rate === null ? null : round2(qty * Number(rate)),
    };
  });
  return { period, rows, total: round2(sum(rows, (row) => row.tax ?? 0)) };
}

/** Property, land and excise, which are reckoned from registers of their own. */
export function taxDeclarations(company: Company) {
  const { app, tables } = company;
  app.get('/tax/declarations', (c) => {
    sees(c);
    const year = Number(mustBePeriod(c.req.query('year'), 'year'));
    const month = mustBePeriod(c.req.query('period'), 'month');
    const { own, base, property, land } = assetsOf(tables, year);
    const taxed = own.filter((row) => !row.exempt);
    // Rows whose location cannot be found are grouped together under a dash.
    const placeOf = (row: Row) => tables.locations.find((one) => one.id === row.location_id)?.name ?? '—';
    // Each advance is a fifth of the previous year's property tax: 500 last year makes four
    // advances of 100.
    const advance = round2(assetsOf(tables, year - 1).property.annual_tax / 5);
    const advances = [1, 2, 3, 4].map((n) => {
      // An amount from the filing takes the place of the reckoned advance, even when it is 0.
      const { period, due, status, amount } = filingOf(company, 'property_tax_advance', `${year}-Q${n}`);
      return { period, due, status, amount: amount ?? advance };
    });
    const plots = tables.landPlots.map(({ id, name, area_m2, purpose, region, exempt }) => {
      const tax = land.plots.find((one) => one.id === id)?.tax ?? 0;
      return { id, name, area_m2, purpose, region, exempt, tax };
    });
    const excise = exciseOf(tables, month);
    // A tax without a rule is reported as not enabled.
    const taxes = ['property_tax', 'land_tax', 'excise', 'road_tax', 'mining_tax'];
    const data = {
      enabled: Object.fromEntries(taxes.map((tax) => [tax, ruleOf(tables, tax)?.enabled ?? false])),
      property: {
        by_location: groups(taxed, placeOf).map(([location, rows]) => ({ location, ...base(rows) })),
        exempt: property.exempt,
        rate: property.rate,
        annual_tax: property.annual_tax,
        advances,
      },
      land: {
        plots,
        total: land.total,
        payments: [{ due: filingOf(company, 'land_tax', String(year)).due, amount: land.total }],
      },
      excise,
    };
    // An excise row without a rate keeps its null tax here, while the total below it is still a
    // number.
    return report(c, data, `Bəyannamələr ${year}`, () => [
      ['Əmlak vergisi', dec(property.annual_tax)],
      ...plots.map((plot) => [plot.name, dec(plot.tax)]),
      ['Torpaq vergisi', dec(land.total)],
      ...excise.rows.map((row) => [row.excise_code, row.qty, row.tax]),
      ['Aksiz', dec(excise.total)],
    ]);
  });
}

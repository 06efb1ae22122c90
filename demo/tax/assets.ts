/*
 * Fills the tables of fixed assets and land plots, serves them for editing, and reckons wear,
 * property tax and land tax from them. An asset has a separate row for each year it was held, with
 * its value at the start and at the end of that year. assetsOf only reads the tables and can be
 * called for any year, but taxAssets has to have filled them first. The summary route sends its
 * figures as they are.
 */
import type { Company } from '../company';
import { day, dec, type Row, refuse, resource, round2, sum, uuid } from '../kit';
import { EDIT, sees, VIEW } from './report';
import { rateOf } from './settings';

/** Per cent of its value that an asset of a group loses in a year. */
const WEAR: Record<string, number> = {
  'depr.buildings': 7,
  'depr.machinery': 20,
  'depr.computers': 25,
  'depr.vehicles': 25,
  'depr.other': 20,
};
/** A year's tax on 100 m², by purpose, in each region. */
const GROUND: Record<string, [baku: number, ganja_sumgait: number, other: number]> = {
  industrial: [10, 8, 6],
  residential: [0.6, 0.5, 0.4],
  agricultural: [0.06, 0.06, 0.06],
};
/**
 * The order must match the tuples in GROUND, because a region's position here picks the rate:
 * "other" is at 2, so industrial land there costs 6. An unknown region gives -1 and no rate.
 */
const REGIONS = ['baku', 'ganja_sumgait', 'other'];

/**
 * place is an index into the locations table and years is how many years ago the asset was bought.
 * Whatever is in more, apart from disposed, replaces the defaults of the row.
 */
type Asset = [name: string, group: string, place: number, years: number, cost: number, more?: Record<string, unknown>];
const ASSETS: Asset[] = [
  ['Mərkəzi anbarın binası', 'buildings', 0, 6, 64_000],
  ['Nərimanov mağazasının təmiri', 'buildings', 1, 3, 14_000],
  ['Soyuducu kameralar', 'machinery', 0, 4, 11_500],
  ['Furqon 10-RH-417', 'vehicles', 0, 2, 13_000],
  ['Kassa kompüterləri', 'computers', 1, 1, 2_400],
  ['Günəş panelləri', 'machinery', 0, 1, 4_800, { exempt: true, note: 'Alternativ enerji güzəşti' }],
  ['Köhnə yükləyici', 'machinery', 3, 5, 4_200, { disposed: true }],
];

/**
 * Gives 0 for a missing or non-numeric value. wearOf relies on that: a zero start value makes it
 * fall back to the cost. A van of 13,000 at 25% loses 3,250 in its first year, and 2,437.50 in the
 * next, from a start value of 9,750.
 */
const amount = (row: Row, field: string) => Number(row[field]) || 0;

/** What an asset loses in its year: a new one begins with what it has cost. */
const wearOf = (row: Row) =>
  round2(((amount(row, 'value_start_year') || amount(row, 'acquisition_value')) * (WEAR[row.depr_group] ?? 0)) / 100);

/** What the assets and plots of a year come to. */
export function assetsOf({ taxAssets, landPlots, taxRates }: Company['tables'], year: number) {
  const own = taxAssets.filter((row) => Number(row.year) === year);
  // The average is the mean of the start and end totals: 12,000 and 9,000 give 10,500. An asset
  // bought in the year starts at 0 and so enters with half of its end value.
  const base = (rows: readonly Row[]) => {
    const [start, end] = ['value_start_year', 'value_end_year'].map((field) => round2(sum(rows, (row) => row[field])));
    return { start, end, average: round2((start + end) / 2) };
  };
  // Exempt assets wear too and are counted here. Groups that lose nothing are left out.
  const groups = Object.entries(WEAR)
    .map(([group, rate]) => ({
      group,
      rate,
      amount: round2(
        sum(
          own.filter((row) => row.depr_group === group),
          wearOf,
        ),
      ),
    }))
    .filter((one) => one.amount > 0);
  // The exempt part is only reported; the annual tax is taken from the average of the taxed part.
  const [taxed, exempt] = [base(own.filter((row) => !row.exempt)), base(own.filter((row) => row.exempt))];
  const rate = Number(rateOf({ taxRates }, 'property_tax', `${year}-12-31`)?.rate ?? 0);
  // Plots carry no year, so land comes to the same for whichever year is asked. 3,200 m² of
  // industrial land in Baku at 10 per 100 m² is 320. An unknown rate stays null in the answer but
  // counts as 0 in the tax.
  const plots = landPlots.map((plot) => {
    const rate_per_100m2 = GROUND[plot.purpose]?.[REGIONS.indexOf(plot.region)] ?? null;
    return {
      id: plot.id,
      rate_per_100m2,
      tax: plot.exempt ? 0 : round2(((rate_per_100m2 ?? 0) * Number(plot.area_m2)) / 100),
    };
  });
  return {
    own,
    base,
    depreciation: { groups, total: round2(sum(groups, (one) => one.amount)) },
    property: { ...taxed, exempt, rate, annual_tax: round2((taxed.average * rate) / 100) },
    land: { plots, total: round2(sum(plots, (plot) => plot.tax)) },
  };
}

/** What property, land and profit tax are reckoned from. */
export function taxAssets({ app, tables }: Company) {
  const { locations } = tables;
  const thisYear = Number(day().slice(0, 4));
  tables.taxAssets = [thisYear, thisYear - 1, thisYear - 2].flatMap((year) =>
    ASSETS.flatMap(([name, group, place, years, cost, { disposed, ...more } = {}], i): Row[] => {
      const bought = thisYear - years;
      const gone = disposed ? thisYear - 1 : null;
      // No row before the purchase or after the year of disposal. The disposed asset therefore has
      // its last row in the previous year, ending at 0.00.
      if (year < bought || (gone !== null && year > gone)) return [];
      // The value falls by the group's rate on what is left, not on the cost: 11,500 at 20% is
      // 9,200 after one year and 7,360 after two.
      const left = (age: number) => dec(cost * (1 - (WEAR[`depr.${group}`] ?? 0) / 100) ** age);
      return [
        {
          id: uuid(`tax asset ${i} ${year}`),
          name,
          inventory_no: i === 1 ? null : `ƏV-${101 + i}`,
          depr_group: `depr.${group}`,
          location_id: locations[place].id,
          year,
          acquisition_date: `${bought}-02-15`,
          acquisition_value: dec(cost),
          value_start_year: year === bought ? '0.00' : left(year - bought),
          value_end_year: year === gone ? '0.00' : left(year - bought + 1),
          exempt: false,
          disposed_at: year === gone ? `${year}-09-10` : null,
          note: null,
          ...more,
        },
      ];
    }),
  );
  const plot = (n: number, name: string, area: number, purpose: string, region: string, more: object = {}): Row => ({
    id: uuid(`land plot ${n}`),
    name,
    cadastre_no: `40${n}0${n}1${n}7`,
    area_m2: dec(area),
    purpose,
    region,
    exempt: false,
    note: null,
    ...more,
  });
  tables.landPlots = [
    plot(1, 'Mərkəzi anbarın sahəsi', 3200, 'industrial', 'baku'),
    plot(2, 'Xırdalan anbarının sahəsi', 1250.5, 'industrial', 'other'),
    plot(3, 'Sumqayıtdakı boş sahə', 600, 'residential', 'ganja_sumgait', { cadastre_no: null }),
    plot(4, 'Park üçün verilən sahə', 400, 'industrial', 'baku', { exempt: true, note: 'Bələdiyyə ilə müqavilə' }),
  ];

  const rights = { read: [VIEW], write: [EDIT], bare: true, required: ['name'] };
  // Checks only the fields that were sent, so a partial edit passes. The negated comparison
  // refuses text that is not a number as well as negative amounts.
  const checked = (fields: Record<string, any>) => {
    for (const field of ['acquisition_value', 'value_start_year', 'value_end_year', 'area_m2']) {
      if (field in fields && !(Number(fields[field]) >= 0)) refuse(422, 'bad_amount', 'Rəqəm düzgün deyil.');
    }
    return fields;
  };
  resource(app, '/tax/fixed-assets', tables.taxAssets, { ...rights, filters: ['year'], check: checked });
  resource(app, '/tax/land-plots', tables.landPlots, { ...rights, check: checked });
  app.get('/tax/assets/summary', (c) => {
    sees(c);
    const { depreciation, property, land } = assetsOf(tables, Number(c.req.query('year')));
    return c.json({ depreciation, property, land });
  });
}

import type { TaxCentreRow } from './filings';

type Row = Pick<TaxCentreRow, 'tax_code' | 'period'>;
const year = ({ period }: Row) => `year=${period.slice(0, 4)}`;
const period = (row: Row) => `period=${row.period}`;

/** The report of each tax, with what it has to know; payroll taxes have none. */
const REPORTS: Record<string, [screen: string, ...query: ((row: Row) => string)[]] | undefined> = {
  vat: ['vat', period],
  profit_tax: ['profit', period],
  profit_tax_advance: ['profit', period],
  property_tax: ['declarations', year],
  property_tax_advance: ['declarations', year],
  land_tax: ['declarations', year],
  excise: ['declarations', year, period],
  road_tax: ['declarations', year],
  mining_tax: ['declarations', year],
  annual_fs: ['fs', year],
  wht_other: ['other', period],
  simplified_tax: ['other', period],
  nka_reconciliation: ['nka', period],
  transfer_pricing: ['related-parties', year],
};

export const filingRoute = ({ tax_code, period }: Row) =>
  `/manage/finance/tax/${encodeURIComponent(tax_code)}/${encodeURIComponent(period)}`;

/** Where a row leads: to the report of its tax, or to the filing itself, which only opens for those who may change it. */
export function routeOf(row: Row, edits: boolean): string | null {
  const [screen, ...query] = REPORTS[row.tax_code] ?? [];
  if (screen) return `/manage/finance/tax/${screen}?${query.map((part) => part(row)).join('&')}`;
  return edits ? filingRoute(row) : null;
}

/** Nothing is left to do; what is filed and still to be paid has a status of its own. */
const isDone = ({ status }: Pick<TaxCentreRow, 'status'>) => ['paid', 'filed'].includes(status);

/** One row a tax: the first period with something left to do, else the last one. */
export function nextOfEach<R extends TaxCentreRow>(rows: readonly R[]): R[] {
  const taxes = [...new Set(rows.map((row) => row.tax_code))];
  return taxes.flatMap((tax) => {
    const own = rows.filter((row) => row.tax_code === tax);
    return own.find((row) => !isDone(row)) ?? own.slice(-1);
  });
}

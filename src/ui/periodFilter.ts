import { monthRange, type Range } from './days';

export const DIMENSIONS = ['customer', 'store', 'expeditor', 'product', 'warehouse'] as const;
export type Dimension = (typeof DIMENSIONS)[number];

/** What a report is asked for; it travels from screen to screen in the route's parameters. */
export type PeriodFilter = Range & { customer_no?: string } & { [field in `${Dimension}_${'id' | 'name'}`]?: string };

/** Route parameters of a record, without what is not set. */
export const toParams = (record: Record<string, unknown>): Record<string, string> =>
  Object.fromEntries(Object.entries(record).flatMap(([key, value]) => (value ? [[key, String(value)]] : [])));

export function fromParams(params: Record<string, string | undefined>): PeriodFilter {
  const read = (name: string) => params[name] || undefined;
  const month = monthRange(new Date());
  const filter: PeriodFilter = { from: read('from') ?? month.from, to: read('to') ?? month.to };
  filter.customer_no = read('customer_no');
  for (const d of DIMENSIONS) {
    filter[`${d}_id`] = read(`${d}_id`);
    filter[`${d}_name`] = read(`${d}_name`);
  }
  return filter;
}

/** The query of a report: ids only, the names are for people. */
export const apiFilters = (f: PeriodFilter) => ({
  from: f.from,
  to: f.to,
  customer_id: f.customer_id,
  store_id: f.store_id,
  expeditor_id: f.expeditor_id,
  product_id: f.product_id,
  warehouse_id: f.warehouse_id,
});

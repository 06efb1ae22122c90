import { isWholeMonth, monthLabel, monthRange, parseIso, type Range } from '@/ui/days';
import { DIMENSIONS, type Dimension, type PeriodFilter } from '@/ui/periodFilter';

export const PRESETS = ['this_month', 'last_month', 'last_3', 'this_year'] as const;
export type Preset = (typeof PRESETS)[number];

/** The days of a usual period, as of today. */
export function preset(key: Preset): Range {
  const now = new Date();
  const month = monthRange(now);
  if (key === 'this_month') return month;
  if (key === 'last_month') return monthRange(now, -1);
  return { from: key === 'last_3' ? monthRange(now, -2).from : `${month.from.slice(0, 4)}-01-01`, to: month.to };
}

/** What was chosen up to "today" on an earlier day goes on with the days; a month of its own ends with its last one. */
export function goOn(filter: PeriodFilter, day: string, today: string): PeriodFilter {
  const { from, to } = filter;
  if (to !== day || !from.endsWith('-01')) return filter;
  const month = from.slice(0, 7) === day.slice(0, 7) && parseIso(from);
  return { ...filter, to: month ? monthRange(month).to : today };
}

export const DIMENSION_TEXT = {
  customer: 'mgrdash.customer',
  store: 'monthend.f_shop',
  expeditor: 'mgrdash.expeditor',
  product: 'mgrdash.product',
  warehouse: 'mgrdash.warehouse',
} as const satisfies Record<Dimension, string>;

export const activeDimensions = (filter: PeriodFilter) => DIMENSIONS.filter((one) => filter[`${one}_id`]);

const without = (filter: PeriodFilter, ...names: Dimension[]): PeriodFilter => ({
  ...filter,
  ...Object.fromEntries(names.flatMap((name) => [`${name}_id`, `${name}_name`].map((field) => [field, undefined]))),
});
/** A store belongs to its customer and goes with it. */
export const removeDimension = (filter: PeriodFilter, name: Dimension): PeriodFilter =>
  name === 'customer' ? { ...without(filter, 'customer', 'store'), customer_no: undefined } : without(filter, name);

/** The month's name, or the first and the last day. */
export const periodText = (range: Range, language: string) =>
  isWholeMonth(range) ? monthLabel(range.from, language) : `${range.from} – ${range.to}`;

export function rangeFault({ from, to }: Range): 'mobile.mgr.bad_date' | 'mgrdash.bad_range' | null {
  if (!parseIso(from) || !parseIso(to)) return 'mobile.mgr.bad_date';
  return to.trim() < from.trim() ? 'mgrdash.bad_range' : null;
}

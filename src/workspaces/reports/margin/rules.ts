import type { TFunction } from 'i18next';
import type { Amount } from '@/core/amount';
import { monthName } from '@/ui/days';
import { fmtDate, money } from '@/ui/format';
import { numberOf, sumMoney, sumQty } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';
import type { PmClass, PmDetail, PmRow, PmSaleLine } from '../productMargin';
import { qty } from '../report/format';

export const CLASS_TONE: Record<PmClass, Tone> = { star: 'green', volume: 'blue', potential: 'purple', weak: 'red' };

/** The order of the products; without costs only the middle two. */
export const PM_SORTS = ['margin', 'sales', 'qty', 'margin_pct'] as const;
export type PmSort = (typeof PM_SORTS)[number];

const LOWEST = -Number.MAX_VALUE;
/** The products that are sold, the highest figure first. */
export const ranked = (rows: readonly PmRow[], by: PmSort): PmRow[] =>
  rows
    .filter((row) => !row.dead)
    .map((row) => ({ row, n: numberOf(row[by], LOWEST, LOWEST) }))
    .sort((a, b) => b.n - a.n)
    .map(({ row }) => row);

/** The month of YYYY-MM by its name. */
export function monthText(month: string, language: string): string {
  const of = Number(month.slice(5, 7));
  return of >= 1 && of <= 12 ? monthName(of, language) : month.slice(0, 7);
}

/** The month as it stands in "Forecast for January", which is small in Russian. */
export const forecastMonth = (month: string, language: string) => {
  const name = monthText(month, language);
  return language === 'ru' ? name.toLowerCase() : name;
};
type Forecast = { sales: Amount | null; margin?: Amount | null };
/** What the forecast expects, a line each: a quantity, and amounts by their names. */
export const forecastText = (t: TFunction, pieces: string, { sales, margin }: Forecast, costs: boolean) =>
  [
    pieces,
    `${t('mobile.rep3.pm.c_sales')}: ${money(sales)}`,
    costs && margin != null && `${t('mobile.rep3.pm.c_margin')}: ${money(margin)}`,
  ]
    .filter(Boolean)
    .join('\n');

/** What to do about a product, in whole words. */
export function adviceText(t: TFunction, { action, suggested_qty, days_left, last_sale }: PmRow): string {
  if (!action) return '';
  const filling = { qty: qty(suggested_qty), days: qty(days_left), date: fmtDate(last_sale) };
  return t(`mobile.rep3.pm.act_text.${action}`, filling);
}

const MOST = 8;
/** Who bought most, and the sum of all others. */
export function buyersOf(customers: PmDetail['customers']) {
  const others = customers.slice(MOST);
  return {
    shown: customers.slice(0, MOST),
    others: others.length > 0 && {
      count: others.length,
      sales: sumMoney(others.map((one) => one.sales)),
      qty: sumQty(others.map((one) => one.qty)),
    },
  };
}

export type PmDocument = Pick<PmSaleLine, 'doc_no' | 'date' | 'kind' | 'sale_id' | 'customer'> & {
  qty: number;
  sales: number;
  margin: number;
};
/** The lines summed up by document, in the order of their first ones. A return can have the id of its sale. */
export function documentsOf(lines: readonly PmSaleLine[]): PmDocument[] {
  const documents = new Map<string, PmSaleLine[]>();
  for (const line of lines) {
    const key = `${line.kind} ${line.doc_id}`;
    const own = documents.get(key);
    if (own) own.push(line);
    else documents.set(key, [line]);
  }
  const sumOf = (own: PmSaleLine[], of: (line: PmSaleLine) => Amount | null | undefined) => sumMoney(own.map(of));
  return [...documents.values()].map((own) => {
    const { doc_no, date, kind, sale_id, customer } = own[0];
    return {
      ...{ doc_no, date, kind, sale_id, customer },
      qty: sumQty(own.map((line) => line.base_qty ?? line.qty)),
      sales: sumOf(own, (line) => line.sales),
      margin: sumOf(own, (line) => line.margin),
    };
  });
}

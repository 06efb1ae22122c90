import type { TFunction } from 'i18next';
import type { Amount } from '@/core/amount';
import type { Cell } from '@/core/csv';
import { codeText } from '@/i18n/codeText';
import { decimal, fmtDate, fmtDateTime, joined, moneyPlain, NONE } from '@/ui/format';
import { numberOf, sumMoney } from '@/ui/numbers';
import { fetchDebts } from '@/workspaces/customers/receivables';
import { fetchReceipts } from '@/workspaces/finance/receipts';
import { fetchExpeditorReport, fetchUnsold } from './consignment';
import type { ReportDays } from './days';
import { type DepositStep, fetchMonthEnd, type MonthEndCustomer } from './monthEnd';

// The reports on goods on deposit as tables of texts: the screen and the file show the same cells.

export const CONSIGNMENT_TABS = ['deposit', 'aging', 'receipts', 'expeditors', 'month_end', 'unsold'] as const;
export type ConsignmentTab = (typeof CONSIGNMENT_TABS)[number];
/** `idle`: for how many days at least unsold goods have not been sold. */
export type ConsignmentFilter = ReportDays & { tab: ConsignmentTab; expeditor: string | null; idle: number };

export type ConsignmentTable = {
  header: string[];
  /** The first cell says what the row is about. */
  rows: Cell[][];
  /** Of unsold goods, row by row, the store where they stand. */
  stores?: string[];
};
type Column<R> = readonly [title: string, cell: (row: R) => Cell];
const tableOf = <R>(rows: readonly R[], columns: readonly Column<R>[]): ConsignmentTable => ({
  header: columns.map(([title]) => title),
  rows: rows.map((row) => columns.map(([, cell]) => cell(row))),
});
const amount = (value: Amount | null | undefined) => moneyPlain(value ?? 0);

/** In whole per cent, halves up: counted in qəpik, so that none is missed. */
export function shareSold(sold: number, there: number): string {
  const [part, whole] = [sold, there].map((n) => Math.round(n * 100));
  return whole > 0 ? `${Math.round((part * 100) / whole)}%` : NONE;
}

/** The customers of a month; what was sold without one has no row. */
const customersOf = async ({ date_from, date_to, expeditor: expeditor_user_id }: ConsignmentFilter) =>
  (await fetchMonthEnd({ date_from, date_to, expeditor_user_id })).customers.filter((one) => one.customer_id);
const onShelf = (row: MonthEndCustomer, ...steps: DepositStep[]) =>
  sumMoney(steps.map((step) => row[`deposit_${step}_value`]));

const TABLES: Record<ConsignmentTab, (t: TFunction, filter: ConsignmentFilter) => Promise<ConsignmentTable>> = {
  deposit: async (t, filter) =>
    tableOf(
      (await customersOf(filter)).filter((row) =>
        (['opening', 'dispatched', 'closing'] as const).some((step) => onShelf(row, step) !== 0),
      ),
      [
        [t('mobile.rep3.customer'), (row) => row.customer_name || NONE],
        [t('mobile.rep3.dist.opening'), (row) => amount(onShelf(row, 'opening'))],
        [t('mobile.rep3.dist.given'), (row) => amount(onShelf(row, 'dispatched', 'transfers_in'))],
        [t('mobile.rep3.dist.sold'), (row) => amount(onShelf(row, 'sold'))],
        [t('mobile.rep3.dist.returned'), (row) => amount(onShelf(row, 'returned', 'shrinkage'))],
        [t('mobile.rep3.dist.closing'), (row) => amount(onShelf(row, 'closing'))],
        [
          t('mobile.rep3.dist.sell_pct'),
          (row) => shareSold(onShelf(row, 'sold'), onShelf(row, 'opening', 'dispatched', 'transfers_in')),
        ],
        [t('mobile.rep3.dist.debt'), (row) => amount(row.debt_closing)],
        [t('mobile.rep3.dist.paid'), (row) => amount(row.collections)],
      ],
    ),

  month_end: async (t, filter) =>
    tableOf(await customersOf(filter), [
      [t('mobile.rep3.customer'), (row) => row.customer_name || NONE],
      [t('mobile.rep3.expeditor'), (row) => row.expeditor_name || NONE],
      [t('mobile.rep3.net_sales'), (row) => amount(row.net_sales)],
      [t('mobile.rep3.dist.paid'), (row) => amount(row.collections)],
      [t('mobile.rep3.dist.debt_open'), (row) => amount(row.debt_opening)],
      [t('mobile.rep3.dist.debt_close'), (row) => amount(row.debt_closing)],
      [t('mobile.rep3.dist.deposit_close'), (row) => amount(row.deposit_closing_value)],
    ]),

  aging: async (t, { expeditor: expeditor_id }) =>
    tableOf((await fetchDebts({ bucket: 'all', expeditor_id, deposit_only: true })).rows, [
      [t('mobile.rep3.customer'), (row) => row.customer_name || NONE],
      [t('mobile.rep3.dist.not_due'), (row) => amount(row.buckets?.not_due)],
      [t('mobile.rep3.dist.this_week'), (row) => amount(row.buckets?.this_week)],
      [t('mobile.rep3.dist.overdue_1_30'), (row) => amount(row.buckets?.overdue_1_30)],
      [t('mobile.rep3.dist.overdue_30_plus'), (row) => amount(row.buckets?.overdue_30_plus)],
      [t('mobile.rep3.dist.debt'), (row) => amount(row.debt)],
    ]),

  receipts: async (t, { date_from, date_to, expeditor: received_by }) => {
    const { rows } = await fetchReceipts({ date_from, date_to, received_by });
    return tableOf(
      rows.filter((row) => row.status !== 'cancelled'),
      [
        [t('mobile.rep3.dist.time'), (row) => fmtDateTime(row.at)],
        [t('mobile.rep3.customer'), (row) => row.customer_name || NONE],
        [t('mobile.rep3.dist.doc'), (row) => row.doc_no || NONE],
        [t('mobile.rep3.dist.source'), (row) => row.count_no || t('mobile.rep3.dist.office')],
        [t('mobile.rep3.dist.who'), (row) => row.received_by_name || NONE],
        [t('mobile.rep3.dist.method'), (row) => codeText('mobile.fin2.method.', row.method)],
        [t('mobile.rep3.dist.amount'), (row) => amount(row.amount)],
      ],
    );
  },

  expeditors: async (t, { expeditor, ...days }) =>
    tableOf(await fetchExpeditorReport(days, expeditor), [
      [t('mobile.rep3.expeditor'), (row) => row.expeditor_name],
      [t('mobile.rep3.dist.deposits'), (row) => row.deposits],
      [t('mobile.rep3.dist.given'), (row) => amount(row.deposit_value)],
      [t('mobile.rep3.dist.counts'), (row) => row.counts],
      [t('mobile.rep3.dist.sales'), (row) => amount(row.sales)],
      [t('mobile.rep3.dist.shop'), (row) => amount(row.taken_at_shop)],
      [t('mobile.rep3.dist.on_debt'), (row) => amount(row.on_debt)],
    ]),

  unsold: async (t, { idle, expeditor }) => {
    const rows = await fetchUnsold(idle, expeditor);
    const table = tableOf(rows, [
      [t('mobile.rep3.dist.store'), (row) => joined(row.customer_name || NONE, row.store_name)],
      [t('mobile.rep3.product'), (row) => row.product_name || NONE],
      [t('mobile.rep3.qty'), (row) => decimal(numberOf(row.qty))],
      [t('mobile.rep3.dist.value'), (row) => amount(row.value)],
      [t('mobile.rep3.dist.last_sold'), (row) => fmtDate(row.last_sold)],
      [t('mobile.rep3.dist.idle'), (row) => row.idle_days ?? NONE],
    ]);
    return { ...table, stores: rows.map((row) => row.store_id) };
  },
};
export const fetchConsignmentTable = (t: TFunction, filter: ConsignmentFilter) => TABLES[filter.tab](t, filter);

/** The days of a month so far. */
export function monthDays(month: string, today: string): ReportDays {
  const last = new Date(Date.UTC(Number(month.slice(0, 4)), Number(month.slice(5, 7)), 0)).toISOString().slice(0, 10);
  return { date_from: `${month}-01`, date_to: last < today ? last : today };
}
/** A typed number of days: a month without one, a year at most. */
export const idleDays = (text: string): number => Math.min(Number(text) || 30, 365);

import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { fmtDate, joined, minus, money, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { type PeriodFilter, toParams } from '@/ui/periodFilter';
import type { DrillKind, DrillPage, DrillRow } from '../dashboard';
import { bucketsOf, expensesText } from './rules';

export const DRILL_TITLE = {
  deposits: 'mgrdash.deposit',
  sales: 'mgrdash.actual_sales',
  payments: 'mgrdash.payments',
  debt: 'mgrdash.debt',
  profit: 'mgrdash.profit',
} as const satisfies Record<DrillKind, string>;

type Cell = { label: string; value: string; red?: boolean };
const text = (key: string) => textOf(`mgrdash.${key}`);
const sum = (amount: Amount | null | undefined) => money(amount ?? '0');

/** The sums over the whole list. */
export function totalsOf(kind: DrillKind, totals: DrillPage['totals']): Cell[] {
  const t = totals as Record<string, Amount | undefined> & { aging?: DrillPage<'debt'>['totals']['aging'] };
  const cell = (key: string, amount: Amount | undefined): Cell => ({ label: text(key), value: sum(amount) });
  const less = (key: string, amount: Amount | undefined): Cell => ({ label: text(key), value: minus(amount ?? '0') });
  switch (kind) {
    case 'deposits':
      return [cell('value', t.value), { label: text('qty'), value: serverQty(t.qty ?? 0) }];
    case 'sales':
      return [cell('net_ex_vat', t.net), cell('gross', t.gross), { ...less('returns', t.returns), red: true }];
    case 'payments':
      return [cell('amount', t.amount), { label: text('count'), value: String(t.count ?? 0) }];
    case 'debt':
      return [
        { ...cell('total', t.total), red: true },
        ...bucketsOf(t.aging).map(({ label, tone, amount }) => ({ label, value: money(amount), red: tone === 'red' })),
      ];
    case 'profit':
      return t.profit === undefined
        ? [cell('gross_profit', t.gross_profit), cell('net_sales', t.net_sales), less('cogs', t.cogs)]
        : [
            cell('profit', t.profit),
            cell('net_sales', t.net_sales),
            { label: text('expenses'), value: expensesText(t.expenses ?? '0') },
          ];
  }
}

export type Shown = { title: string; sub: string; value: string; red?: boolean; aging?: DrillRow<'debt'>['aging'] };

const SHOW: { [K in DrillKind]: (row: DrillRow<K>) => Shown } = {
  deposits: (row) => ({
    title: row.name || (row.source_type === 'unassigned' ? text('unassigned') : '—'),
    sub: joined(
      row.stores?.length
        ? row.stores.map((store) => store.store_name).join(', ')
        : row.customers != null && `${text('customer')}: ${row.customers}`,
      `${text('qty')}: ${serverQty(row.qty)}`,
    ),
    value: money(row.value),
  }),
  sales: (row) => ({
    title: [text(row.source_type === 'sale_return' ? 'return' : 'sale'), row.doc_no].filter(Boolean).join(' '),
    sub: joined(fmtDate(row.date), row.customer_name || text('walk_in'), row.expeditor_name),
    value: money(row.net),
    red: row.source_type === 'sale_return' || Number(row.net) < 0,
  }),
  payments: (row) => ({
    title: row.customer_name || '—',
    sub: joined(fmtDate(row.date), codeText('accounts.', row.method), row.expeditor_name),
    value: money(row.amount),
  }),
  debt: (row) => ({
    title: row.customer_name || '—',
    sub: joined(row.expeditor_name, `${text('oldest_days')}: ${row.oldest_days}`),
    value: money(row.total),
    red: true,
    aging: row.aging,
  }),
  profit: (row) => {
    const made = row.profit ?? (row as { gross_profit?: Amount }).gross_profit;
    const part = (key: string, amount: Amount | null | undefined) => `${text(key)} ${money(amount)}`;
    return {
      title: (row.source_type === 'period' ? row.key : row.name) || '—',
      sub:
        row.profit === undefined
          ? joined(`${text('qty')}: ${serverQty(row.qty ?? 0)}`, part('net_sales', row.net_sales))
          : joined(part('net_sales', row.net_sales), part('cogs', row.cogs), part('expenses', row.expenses)),
      value: money(made),
      red: numberOf(made) < 0,
    };
  },
};
export const showRow = <K extends DrillKind>(kind: K, row: DrillRow<K>): Shown => SHOW[kind](row);

type Target =
  | { pathname: '/manager'; params: Record<string, string> }
  | { pathname: '/manage/sales/[id]' | '/manage/inventory/catalog/[id]'; params: { id: string } };

/** What a row leads to: a document, a product, or the figures of a customer, an agent or a period. */
export function targetOf(kind: DrillKind, row: DrillRow, filter: PeriodFilter): Target | null {
  const one = row as Record<string, string | null | undefined> & { source_type: string };
  const summary = (change: object) => ({ pathname: '/manager' as const, params: toParams({ ...filter, ...change }) });
  const customer = (id?: string | null, name?: string | null) =>
    id ? summary({ customer_id: id, customer_name: name, customer_no: null, lock: 'customer' }) : null;
  const { source_id, name, from, to } = one;
  switch (one.source_type) {
    case 'customer':
      return kind === 'debt' ? customer(one.customer_id, one.customer_name) : customer(source_id, name);
    case 'customer_payment':
      return customer(one.customer_id, one.customer_name);
    case 'sale':
    case 'sale_return':
      return one.sale_id ? { pathname: '/manage/sales/[id]', params: { id: one.sale_id } } : null;
    case 'product':
      return source_id ? { pathname: '/manage/inventory/catalog/[id]', params: { id: source_id } } : null;
    case 'user':
      return source_id ? summary({ expeditor_id: source_id, expeditor_name: name }) : null;
    case 'period':
      return from && to ? summary({ from, to }) : null;
    default:
      return null;
  }
}

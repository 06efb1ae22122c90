import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { pathId, query } from '@/core/paths';
import type { apiFilters } from '@/ui/periodFilter';

type Filters = ReturnType<typeof apiFilters>;
export type Aging = { d0_30: Amount; d31_60: Amount; d60_plus: Amount };

export type ManagerSummary = {
  /** The goods at the customers' shops, at selling price and at cost. */
  deposit: { value: Amount; qty: Amount; value_cost?: Amount | null };
  actual_sales: { net: Amount; gross: Amount; returns: Amount };
  /** Approved orders that are no sales yet. */
  approved_pending?: { count: number; net: Amount; total: Amount } | null;
  collected: { amount: Amount; count: number };
  customer_debt: { total: Amount; aging?: Aging | null };
  profit: { profit: Amount; net_sales: Amount; cogs: Amount; expenses: Amount };
  /** The day that the debt is told of, as it is shown. */
  as_of: string;
};

/** The figures that have rows behind them, and by what these can be grouped; the first is the usual one. */
export const DRILL_GROUPS = {
  deposits: ['customer', 'product', 'expeditor'],
  sales: [],
  payments: [],
  debt: [],
  profit: ['month', 'product'],
} as const;
export type DrillKind = keyof typeof DRILL_GROUPS;

type Source<T extends string> = {
  /** Made of the row's content, since the server gives none: a row that has moved to the next page is known by it. */
  id: string;
  source_type: T;
  source_id?: string | null;
};
type Profit =
  | { profit: Amount; net_sales: Amount; cogs?: Amount; expenses: Amount }
  | { profit?: undefined; gross_profit: Amount; net_sales: Amount; cogs?: Amount; qty?: Amount };
type Drills = {
  deposits: {
    totals: { value: Amount; qty: Amount };
    row: Source<'customer' | 'product' | 'user' | 'unassigned'> & {
      name: string | null;
      stores?: { store_name: string }[] | null;
      customers?: number | null;
      qty: Amount;
      value: Amount;
    };
  };
  sales: {
    totals: { net: Amount; gross: Amount; returns: Amount };
    row: Source<'sale' | 'sale_return'> & {
      sale_id: string;
      doc_no: string | null;
      date: string;
      /** None for somebody who walked in. */
      customer_name: string | null;
      expeditor_name: string | null;
      net: Amount;
    };
  };
  payments: {
    totals: { amount: Amount; count: number };
    row: Source<'customer_payment'> & {
      customer_id: string;
      customer_name: string | null;
      date: string;
      method: string;
      expeditor_name: string | null;
      amount: Amount;
    };
  };
  debt: {
    totals: { total: Amount; aging: Aging };
    row: Source<'customer'> & {
      customer_id: string;
      customer_name: string | null;
      expeditor_name: string | null;
      oldest_days: number;
      total: Amount;
      aging: Aging;
    };
  };
  profit: {
    totals: Profit;
    row: Source<'period' | 'product'> & {
      /** The name of the period. */
      key?: string | null;
      name?: string | null;
      from?: string | null;
      to?: string | null;
    } & Profit;
  };
};
export type DrillRow<K extends DrillKind = DrillKind> = Drills[K]['row'];
export type DrillPage<K extends DrillKind = DrillKind> = {
  items: DrillRow<K>[];
  total: number;
  totals: Drills[K]['totals'];
};
type Page<K extends DrillKind> = { offset: number; limit?: number; groupBy?: (typeof DRILL_GROUPS)[K][number] };

export const fetchManagerSummary = (filters: Filters) =>
  api<ManagerSummary>(`/dashboard/manager${query(filters) || '?'}`);

/** The rows behind one figure. The next page starts at the number of rows that are there already. */
export async function fetchDrill<K extends DrillKind>(
  kind: K,
  filters: Filters,
  { offset, limit = 50, groupBy }: Page<K>,
): Promise<DrillPage<K>> {
  const asked = query({ ...filters, offset, limit, group_by: groupBy });
  const page = await api<DrillPage<K>>(`/dashboard/manager/${pathId(kind)}${asked}`);
  return { ...page, items: page.items.map((row) => ({ ...row, id: JSON.stringify(row) })) };
}

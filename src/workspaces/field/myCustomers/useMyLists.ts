/*
 * Turns customers, deposits and waiting requests into the rows, counts and total debt of a list
 * screen. The work has two memoised steps: readLists joins the data, counts the rows of each
 * filter and prepares one search per list, and find then applies the query and the filter. Typing
 * a query therefore repeats only the second step.
 */
import { useMemo } from 'react';
import { sumMoney } from '@/ui/numbers';
import type { CustomerRow } from '@/workspaces/customers/records';
import type { CustomerRequest } from '@/workspaces/customers/requests';
import type { DepositRow } from '@/workspaces/distribution/settlements';
import { type CustomerFilter, type CustomerLine, customerLines, isComing, isDue, plainSearch } from './lines';

/**
 * The key itself tells the three kinds of row apart; there is no separate tag.
 */
export type Row = { customer: CustomerLine } | { deposit: DepositRow } | { request: CustomerRequest };

const owing = ({ debt }: CustomerLine) => debt > 0;
const holding = ({ depositQty }: CustomerLine) => depositQty > 0;

function readLists(
  customers: readonly CustomerRow[],
  deposits: readonly DepositRow[] | null,
  waiting: readonly CustomerRequest[],
) {
  // With deposits null the customers still get their lines, just with no shops and nothing held.
  const lines = customerLines(customers, deposits ?? []);
  const counts: [CustomerFilter, number][] = [
    ['all', lines.length],
    ['debt', lines.filter(owing).length],
  ];
  // Null leaves out the three deposit filters, while an empty list keeps them with a count of 0.
  // The counts are taken before any search, so a query doesn't change them.
  if (deposits) {
    counts.push(['deposit', lines.filter(holding).length]);
    counts.push(['today', deposits.filter(isDue).length], ['transit', deposits.filter(isComing).length]);
  }
  counts.push(['pending', waiting.length]);
  return {
    counts,
    customers: plainSearch(lines, ({ name, phone, stores }) => [name, phone, ...stores]),
    deposits: plainSearch(deposits ?? [], ({ customer_name, store_name }) => [customer_name, store_name]),
    waiting: plainSearch(waiting, ({ name, phone }) => [name, phone]),
  };
}

function find(
  lists: ReturnType<typeof readLists>,
  filter: CustomerFilter,
  query: string,
): { rows: Row[]; debt: number } {
  if (filter === 'pending') return { rows: lists.waiting(query).map((request) => ({ request })), debt: 0 };
  // These two filters list shops, not customers: a customer with two shops due appears twice.
  if (filter === 'today' || filter === 'transit') {
    const deposits = lists.deposits(query).filter(filter === 'today' ? isDue : isComing);
    return { rows: deposits.map((deposit) => ({ deposit })), debt: 0 };
  }
  const all = lists.customers(query);
  const shown = filter === 'debt' ? all.filter(owing) : filter === 'deposit' ? all.filter(holding) : all;
  // The debt is summed over the rows left after search and filter, so debts of 10 and 99.5 on show
  // give 109.5.
  return { rows: shown.map((customer) => ({ customer })), debt: sumMoney(shown.map(({ debt }) => debt)) };
}

const NONE: never[] = [];

/** What the agent's customers screen lists. There may be thousands: they are read once an answer, searched once a query. */
export function useMyLists(
  customers: readonly CustomerRow[] | null,
  deposits: readonly DepositRow[] | null,
  waiting: readonly CustomerRequest[] | null,
  filter: CustomerFilter,
  query: string,
) {
  // The memo compares arrays by identity, so a caller has to pass the same array until a new
  // answer comes, or everything is read again at each render.
  const lists = useMemo(() => readLists(customers ?? NONE, deposits, waiting ?? NONE), [customers, deposits, waiting]);
  const found = useMemo(() => find(lists, filter, query), [lists, filter, query]);
  return { counts: lists.counts, ...found };
}

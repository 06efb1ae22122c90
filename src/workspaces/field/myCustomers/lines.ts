import { isRefusal } from '@/core/api';
import { azLower, inAzOrder } from '@/ui/azOrder';
import { numberOf, sumMoney, sumQty } from '@/ui/numbers';
import type { CustomerRow } from '@/workspaces/customers/records';
import { type DepositRow, fetchDeposits } from '@/workspaces/distribution/settlements';
import { fetchMyCustomerRequests } from '../requests';

export const FILTERS = ['all', 'debt', 'deposit', 'today', 'transit', 'pending'] as const;
export type CustomerFilter = (typeof FILTERS)[number];

/** A customer with what he owes and what of the company's goods he holds. */
export type CustomerLine = {
  id: string;
  name: string;
  phone: string;
  debt: number;
  depositQty: number;
  depositValue: number;
  stores: string[];
};

/** Who owes most comes first, then by name. */
export function customerLines(customers: readonly CustomerRow[], deposits: readonly DepositRow[]): CustomerLine[] {
  const held = new Map<string, DepositRow[]>();
  for (const row of deposits) {
    if (!row.customer_id) continue;
    const known = held.get(row.customer_id);
    if (known) known.push(row);
    else held.set(row.customer_id, [row]);
  }
  const lines = customers.map(({ id, name, phone, current_balance }): CustomerLine => {
    const own = held.get(id) ?? [];
    return {
      id,
      name: name ?? '',
      phone: phone ?? '',
      debt: numberOf(current_balance),
      depositQty: sumQty(own.map((row) => row.on_hand_qty)),
      depositValue: sumMoney(own.map((row) => row.value)),
      stores: own.map((row) => row.store_name),
    };
  });
  return inAzOrder(lines, ({ name }) => name).sort((a, b) => b.debt - a.debt);
}

export const isDue = ({ state }: DepositRow) => state === 'overdue' || state === 'today';
export const isComing = ({ in_transit_qty }: DepositRow) => numberOf(in_transit_qty) > 0;

/** I is ı in Azerbaijani names and i in foreign ones, so a capital one stands for both. */
const lowered = (text: string) => [azLower(text), text.replace(/İ/g, 'i').toLowerCase()];

/** Finds a text as it is written, whatever its case. The rows are read once, at the first query. */
export function plainSearch<T>(rows: readonly T[], fieldsOf: (row: T) => (string | null | undefined)[]) {
  let texts: string[] | null = null;
  return (query: string): readonly T[] => {
    const sought = lowered(query.trim());
    if (!sought[0]) return rows;
    texts ??= rows.map((row) => lowered(fieldsOf(row).join('\n')).join('\n'));
    const all = texts;
    return rows.filter((_, i) => sought.some((one) => all[i].includes(one)));
  };
}

/** A refusal is an answer: there is nothing for this user. */
const unlessRefused =
  <T>(none: T) =>
  (e: unknown) => {
    if (isRefusal(e)) return none;
    throw e;
  };

export const loadDeposits = () =>
  fetchDeposits('all')
    .then(({ rows }) => ({ rows: rows as DepositRow[] | null }))
    .catch(unlessRefused({ rows: null }));
export const loadWaiting = () =>
  fetchMyCustomerRequests()
    .then((rows) => rows.filter(({ status }) => status === 'pending'))
    .catch(unlessRefused([]));

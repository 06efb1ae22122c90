import { lower } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import type { DepositRow } from './settlements';
import { type ConsignmentStore, storeValue } from './stores';

export const STORE_CHIPS = ['all', 'overdue', 'transit'] as const;
export type StoreChip = (typeof STORE_CHIPS)[number];

export type ListedStore = { store: ConsignmentStore; deposit: DepositRow | undefined };
export const isOverdue = ({ deposit }: ListedStore) => (deposit?.overdue_days ?? 0) > 0;
const isComing = ({ store }: ListedStore) => numberOf(store.in_transit_value) > 0;

/** The longest overdue on top; of the others, those with the most on deposit. */
export function listedStores(stores: readonly ConsignmentStore[], deposits: readonly DepositRow[]): ListedStore[] {
  const byStore = new Map(deposits.map((row) => [row.store_id, row]));
  const days = ({ deposit }: ListedStore) => deposit?.overdue_days ?? 0;
  const value = ({ store }: ListedStore) => storeValue(store) || 0; // not every shop has one
  return stores
    .map((store) => ({ store, deposit: byStore.get(store.id) }))
    .sort((a, b) => days(b) - days(a) || value(b) - value(a));
}

export const ofChip = (rows: readonly ListedStore[], chip: string): readonly ListedStore[] =>
  chip === 'overdue' ? rows.filter(isOverdue) : chip === 'transit' ? rows.filter(isComing) : rows;

/** The text is looked for as it stands, in one piece. */
export function searched(rows: readonly ListedStore[], query: string): readonly ListedStore[] {
  const text = lower(query.trim());
  return rows.filter(({ store, deposit }) =>
    [store.name, store.customer_name, deposit?.expeditor_name, store.code].some((one) =>
      lower(one ?? '').includes(text),
    ),
  );
}

/** The only state that a row of the list tells. */
export const stateOf = (row: ListedStore): 'inactive' | 'overdue' | 'coming' | null =>
  !row.store.active ? 'inactive' : isOverdue(row) ? 'overdue' : isComing(row) ? 'coming' : null;

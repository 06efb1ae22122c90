import type { Amount } from '../amount';
import { api, del, patch, post, put } from '../api';
import { changesState, createsRecord, savesRecord } from '../booked';
import { pathId, query } from '../paths';

/** In the order in which they are shown; one that is not listed here goes under "other". */
export const CASH_KINDS = ['drawer', 'safe', 'petty_cash', 'bank', 'owner_drawings', 'other'] as const;
export type CashKind = (typeof CASH_KINDS)[number];
/** These belong to one shop. */
export const PER_SHOP_KINDS: readonly string[] = ['drawer', 'safe', 'petty_cash'] satisfies CashKind[];

/** A place where money is held. */
export type MoneyNode = {
  id: string;
  name: string;
  kind: CashKind;
  currency_code: string;
  shop_location_id: string | null;
  active: boolean;
  bank_name?: string | null;
  iban?: string | null;
  swift?: string | null;
};
/** With the ledger account that it posts to; several places may share one. */
export type LedgerNode = MoneyNode & {
  account_id: string | null;
  account_code: string | null;
  account_name: string | null;
  /** Of the account, not of the place. */
  gl_balance: Amount;
  /** The most cash that it should hold. */
  cash_limit: Amount | null;
};
export type BalanceNode = MoneyNode & { balance: Amount };

export type NodeMovement = {
  id: string;
  flow: 'in' | 'out';
  created_at: string;
  /** Where the money came from or went to. */
  other_location_name: string | null;
  reason: string | null;
  created_by_name: string | null;
  /** Above 0 both ways. */
  amount: Amount;
};

const PLACES = '/cash/locations';
const place = (id: string) => `${PLACES}/${pathId(id)}`;

/** All of them, also those that are no longer used. */
export const fetchMoneyNodes = (signal?: AbortSignal) => api<LedgerNode[]>('/finance/money-nodes', { signal });
export const fetchCashLocations = (inactiveToo = false, signal?: AbortSignal) =>
  api<MoneyNode[]>(PLACES + query({ include_inactive: inactiveToo || null }), { signal });
/** Where money that isn't cash can go. */
export const fetchBanks = async () =>
  (await fetchCashLocations()).filter(({ kind, active }) => kind === 'bank' && active);
/** What lies in each place now, or at the end of a day. */
export const fetchLocationBalances = (asOf?: string | null) =>
  api<BalanceNode[]>(`${PLACES}/balances${query({ as_of: asOf })}`);
/** The newest first, two hundred at most. */
export const fetchLocationMovements = (id: string, from?: string | null, to?: string | null, signal?: AbortSignal) =>
  api<NodeMovement[]>(`${place(id)}/movements${query({ from_date: from, to_date: to, limit: 200 })}`, { signal });

export type PlaceInput = { kind: CashKind; name: string; currency_code: string } & (
  | { shop_location_id: string | null }
  | { iban: string | null; bank_name: string | null; swift: string | null; account_id: string | null }
);

const createCashLocation = createsRecord({
  kind: 'money_place',
  of: (_: PlaceInput) => 'new',
  list: (_, signal) => fetchCashLocations(true, signal),
  same: (there, { kind, name }) => there.kind === kind && there.name === name,
  send: (body, signal) => post<MoneyNode>(PLACES, body, { signal }),
});
/** Without an id a new one. The kind of one that is there stays. */
export const saveCashLocation = savesRecord(createCashLocation, (id, { kind: _, ...body }: PlaceInput) =>
  patch<MoneyNode>(place(id), body),
);
export const deactivateCashLocation = (id: string) => patch<MoneyNode>(place(id), { active: false });
export const deleteCashLocation = changesState({
  kind: 'money_place_delete',
  decides: false,
  of: (id: string) => id,
  read: async (id, signal) => (await fetchCashLocations(true, signal)).some((node) => node.id === id),
  reached: (isThere) => !isThere,
  send: (id, signal) => del<void>(place(id), undefined, { signal }),
});

/** An account of its own, one that is there already, or, with null, the general one. */
export type AccountLink = { create: true } | { account_id: string | null };
const link = changesState({
  kind: 'money_place_account',
  decides: true,
  of: ({ id }: { id: string; was: string | null; link: AccountLink }) => id,
  read: async (id, signal) => (await fetchMoneyNodes(signal)).find((node) => node.id === id) ?? null,
  reached: (node, { was, link }) =>
    node !== null &&
    ('account_id' in link && link.account_id ? node.account_id === link.account_id : node.account_id !== was),
  send: ({ id, link }, signal) =>
    put<{ account_code: string | null }>(`/finance/money-nodes/${pathId(id)}/account`, link, { signal }),
});
/** Gives the account that the place posts to from now on. */
export const setMoneyNodeAccount = async (node: Pick<LedgerNode, 'id' | 'account_id'>, to: AccountLink) =>
  (await link({ id: node.id, was: node.account_id, link: to }))?.account_code ?? null;

import type { Amount } from '@/core/amount';
import { api, put } from '@/core/api';
import { changesState } from '@/core/booked';
import { lower } from '@/ui/format';
import { amountOf, isBadMoney, numberOf } from '@/ui/numbers';

export type OpeningMoneyRow = {
  id: string;
  name: string;
  kind: string;
  currency_code: string;
  account_code: string | null;
  account_name: string | null;
  /** In manats, whatever the currency. */
  opening: Amount;
  opening_date: string | null;
  active: boolean;
};
export type OpeningMove = {
  id: string;
  node_id: string;
  node_name: string;
  entry_date: string;
  amount: Amount;
  note: string | null;
};
export type OpeningBalances = { money: OpeningMoneyRow[]; money_moves: OpeningMove[] };
type OpeningInput = {
  entry_date: string;
  note: string | null;
  /** The full balances, not the differences. */
  rows: { cash_location_id: string; amount: string }[];
};

const PATH = '/finance/opening-balances';
export const fetchOpening = (signal?: AbortSignal) => api<OpeningBalances>(PATH, { signal });
export const saveOpening = changesState({
  kind: 'opening_balances',
  decides: true,
  of: (_: OpeningInput) => 'money',
  read: (_, signal) => fetchOpening(signal),
  reached: (there, { rows }) =>
    rows.every(({ cash_location_id, amount }) =>
      there?.money.some((node) => node.id === cash_location_id && numberOf(node.opening) === Number(amount)),
    ),
  send: (input, signal) => put<OpeningBalances>(`${PATH}/money`, input, { signal }),
});

export const isBank = (node: Pick<OpeningMoneyRow, 'kind'>) => node.kind === 'bank';

type Typed = Record<string, string>;
const balanceOf = (text: string) => text.replace(/\s/g, '');
export const isUnreadable = (text = '') => isBadMoney(balanceOf(text));
/** What is to be saved: the nodes whose typed balance is another one than theirs. */
export const changedRows = (nodes: readonly OpeningMoneyRow[], typed: Typed) =>
  nodes.flatMap(({ id, opening }) => {
    const text = balanceOf(typed[id] ?? '');
    if (!text || isUnreadable(text) || amountOf(text) === numberOf(opening)) return [];
    return [{ cash_location_id: id, amount: amountOf(text).toFixed(2) }];
  });

export type OpeningFilter = { text: string; kind: string; state: string; inactive: boolean };
/** Those with an unreadable amount stay in view: nothing can be saved before it is put right. */
export function filterNodes(nodes: readonly OpeningMoneyRow[], filter: OpeningFilter, typed: Typed = {}) {
  const { text, kind, state, inactive } = filter;
  const wanted = lower(text.trim());
  return nodes.filter((node) => {
    const entered = numberOf(node.opening) !== 0;
    if (isUnreadable(typed[node.id])) return true;
    return (
      (inactive || node.active || entered) &&
      (kind === 'all' || isBank(node) === (kind === 'bank')) &&
      (state === 'all' || entered === (state === 'entered')) &&
      lower(`${node.name} ${node.account_code ?? ''}`).includes(wanted)
    );
  });
}

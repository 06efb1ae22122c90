import type { Amount } from '../amount';
import { api } from '../api';

/** How money moved, and the general account that it lies on. */
export const PAY_ACCOUNTS = ['cash', 'card', 'm10', 'birbank', 'transfer', 'other'] as const;
export type PayAccount = (typeof PAY_ACCOUNTS)[number];
export type AccountBalances = Record<string, number>;

/** Null: the user may not see them, or they did not come. Then nothing is held back for lack of money. */
export async function fetchAccountBalances(): Promise<AccountBalances | null> {
  try {
    const { accounts } = await api<{ accounts: { account: string; balance: Amount }[] }>('/cash/balances');
    return Object.fromEntries(accounts.map(({ account, balance }) => [account, Number(balance)]));
  } catch {
    return null;
  }
}

import { isBadMoney, numberOf, roundMoney, sumMoney } from '@/ui/numbers';
import type { OpenReceivable } from '@/workspaces/customers/receivables';

/** Manats for one unit of each currency whose rate is known. */
export type Rates = Record<string, number | undefined>;
/** What is left of a debt, in manats. */
export type Left = { id: string; left: number };
/** What somebody has typed for each debt, by its id. */
export type Shares = Record<string, string>;

/** Debts in a currency are worth what its rate says now; without one, what the server says. */
export const leftOf = (debt: OpenReceivable, rates: Rates): Left => {
  const rate = debt.currency_code && rates[debt.currency_code];
  const known = rate && debt.remaining_fc != null;
  return {
    id: debt.receivable_id,
    left: known ? roundMoney(numberOf(debt.remaining_fc) * rate) : numberOf(debt.remaining),
  };
};

/** Pays the debts in the order of the list. */
export function fifo(debts: readonly Left[], amount: number): number[] {
  let rest = amount;
  return debts.map(({ left }) => {
    const paid = Math.max(0, Math.min(rest, left));
    rest -= paid;
    return roundMoney(paid);
  });
}

/** A share is a number, and not less than nothing. */
export const isBadShare = (text: string) => isBadMoney(text) || numberOf(text) < 0;

/** How the payment closes the debts: by itself, or as typed. */
export function splitOf(debts: readonly Left[], amount: number, typed: Shares | null) {
  const parts = typed ? debts.map(({ id }) => roundMoney(numberOf(typed[id]))) : fifo(debts, amount);
  const [paid, before] = [sumMoney(parts), sumMoney(debts.map(({ left }) => left))];
  return {
    parts,
    before,
    after: Math.max(0, roundMoney(before - paid)),
    /** What no debt takes up; below 0 more is split than was paid. */
    ahead: roundMoney(amount - paid),
    bad: typed !== null && debts.some(({ id }) => isBadShare(typed[id] ?? '')),
  };
}

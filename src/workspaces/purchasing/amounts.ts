import type { Amount } from '@/core/amount';
import { money, moneyPlain, qty } from '@/ui/format';
import { numberOf, roundQty } from '@/ui/numbers';

export const isForeign = (currency: string | null | undefined): boolean => !!currency && currency !== 'AZN';

/** An amount in the currency of its order or debt. */
export const inCurrency = (value: Amount | null | undefined, currency: string | null | undefined): string =>
  isForeign(currency) ? `${moneyPlain(value)} ${currency}` : money(value);

/** A typed quantity or price; 0 for nothing. What is no number is marked and stops the save. */
export const parseNum = (text: string): number => Math.max(0, numberOf(text));

/** A quantity as a field shows it. */
export const fmtQty = (n: number): string => qty(roundQty(n));

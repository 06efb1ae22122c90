import type { Amount } from '@/core/amount';
import { numberOf, roundMoney } from '@/ui/numbers';

/** How money moved, and the general account that it lies on. */
export const PAY_ACCOUNTS = ['cash', 'card', 'm10', 'birbank', 'transfer', 'other'] as const;
export type PayAccount = (typeof PAY_ACCOUNTS)[number];

/** The server's rounding may differ by one qəpik. */
export const isSameMoney = (a: Amount | null | undefined, b: Amount | null | undefined) =>
  roundMoney(Math.abs(numberOf(a) - numberOf(b))) <= 0.01;

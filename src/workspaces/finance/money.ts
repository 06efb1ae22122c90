import type { Amount } from '@/core/amount';
import { numberOf, roundMoney } from '@/ui/numbers';

/** The server's rounding may differ by one qəpik. */
export const isSameMoney = (a: Amount | null | undefined, b: Amount | null | undefined) =>
  roundMoney(Math.abs(numberOf(a) - numberOf(b))) <= 0.01;

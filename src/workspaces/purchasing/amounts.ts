import { qty } from '@/ui/format';
import { numberOf, roundQty } from '@/ui/numbers';

/** A typed quantity or price; 0 for nothing. What is no number is marked and stops the save. */
export const parseNum = (text: string): number => Math.max(0, numberOf(text));

/** A quantity as a field shows it. */
export const fmtQty = (n: number): string => qty(roundQty(n));

import { isBadMoney, keepNumber, numberOf } from '@/ui/numbers';
import { round2 } from './pricing';

/** What a field for an amount keeps of the typing: digits and one point, also where a comma was typed. */
export const cleanAmount = (text: string) => keepNumber(text, { comma: 'all', decimals: 99 });

/** The amount of a typed text to the cent; 0 for nothing and for what is no number. */
export const amountOf = (text: string) => (isBadMoney(text) ? 0 : round2(numberOf(text)));

import type { Amount } from '@/core/amount';
import { errorText } from '@/ui/errors';
import { minus, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';
import type { Aging } from '../dashboard';

export const managerErr = (e: unknown) => errorText(e, { status: { 403: 'mobile.mgr.forbidden' } });

/** What the expenses take from the profit, less the other income; where that is more, they add to it. */
export const expensesText = (expenses: Amount) =>
  numberOf(expenses) < 0 ? `+${money(-numberOf(expenses))}` : minus(expenses);

const BUCKETS = [
  { key: 'd0_30', label: '0–30', tone: 'green' },
  { key: 'd31_60', label: '31–60', tone: 'orange' },
  { key: 'd60_plus', label: '60+', tone: 'red' },
] as const satisfies { key: keyof Aging; label: string; tone: Tone }[];
/** A debt by its age in days. */
export const bucketsOf = (aging: Partial<Aging> | null | undefined) =>
  BUCKETS.map(({ key, ...bucket }) => ({ ...bucket, amount: aging?.[key] }));

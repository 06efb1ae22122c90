import type { TFunction } from 'i18next';
import type { Amount } from '@/core/amount';
import { decimal, NONE, writeNumber } from '@/ui/format';
import { readDecimal } from '@/ui/numbers';

type Figure = Amount | null | undefined;
const isNone = (value: Figure): value is null | undefined | '' => value === null || value === undefined || value === '';

/** A quantity in a report: at most three decimals, with the language's mark. What is no number stands as it is. */
export function qty(value: Figure): string {
  if (isNone(value)) return NONE;
  const n = readDecimal(value);
  return Number.isFinite(n) ? decimal(writeNumber(n, { most: 3 })) : String(value);
}

/** A percentage in a report; `signed` says "+" where something has grown. */
export function pct(value: Figure, signed = false): string {
  const n = isNone(value) ? Number.NaN : readDecimal(value);
  if (!Number.isFinite(n)) return NONE;
  return `${signed && n > 0 ? '+' : ''}${decimal(n, 1)}%`;
}

/** How many days something lasts; a part of one is written as a quantity is. */
export function daysText(t: TFunction, days: Figure): string {
  if (isNone(days)) return NONE;
  const count = readDecimal(days);
  return Number.isInteger(count) ? t('mobile.rep3.n_days', { count }) : t('mobile.rep3.days_bucket', { b: qty(days) });
}

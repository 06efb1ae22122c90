import type { TFunction } from 'i18next';
import type { Amount } from '@/core/amount';
import { shiftMonth, today } from '@/ui/days';
import { errorText, notDone } from '@/ui/errors';
import { writeNumber } from '@/ui/format';
import { readDecimal } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';
import type { CostDocStatus, CostMethod } from './costing';

/** A figure of the server: a number, or a decimal text with a point. What is missing or unreadable counts as 0. */
export function costNumber(value: Amount | null | undefined): number {
  const n = readDecimal(value ?? 0);
  return Number.isFinite(n) ? n : 0;
}

/** A cost, written the same in every language. Who shows money adds " ₼". */
export const cfmt = (value: Amount | null | undefined, decimals = 2): string =>
  writeNumber(costNumber(value), { decimals, group: ' ', mark: ',', minus: '−' });

/** A quantity beside such figures: at most three decimals. */
export function cqty(value: Amount | null | undefined): string {
  const n = costNumber(value);
  return Number.isInteger(n) ? cfmt(n, 0) : cfmt(n, 3).replace(/,?0+$/, '');
}

/** Why a call of the costing failed. */
export const costErr = (e: unknown, action?: string): string =>
  errorText(e, {
    keys: (code) => [`mobile.inv2.cost.err.${code}`],
    values: ({ count }) => ({ count: count ?? 0 }),
    none: notDone(action),
  });

const STATUS: Record<CostDocStatus, Tone> = { draft: 'grey', scheduled: 'orange', posted: 'green', cancelled: 'red' };

export const statusBadge = (status: CostDocStatus, t: TFunction) => ({
  label: t(`mobile.inv2.cost.status.${status}`),
  tone: STATUS[status] ?? 'grey',
});

export const methodText = (method: CostMethod, t: TFunction): string => t(`mobile.inv2.cost.m.${method}`);

/** The first day of the month after a day. */
export const nextPeriodStart = (day = today()): string => `${shiftMonth(day, 1)}-01`;

export const isPeriodStart = (day: string): boolean => day.endsWith('-01');

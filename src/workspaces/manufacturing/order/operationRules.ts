import type { Amount } from '@/core/amount';
import { dotted, isBadQty, num, numberOf, roundQty } from '@/ui/numbers';
import type { Finish, WorkOrder } from '../workOrders';
import type { SCRAP_REASONS } from './rules';

/** Neither done nor cancelled. */
export const isLeft = ({ status }: Pick<WorkOrder, 'status'>) => status !== 'done' && status !== 'cancelled';
export const hasStarted = (all: readonly Pick<WorkOrder, 'status'>[]) =>
  all.some(({ status }) => !['pending', 'ready', 'cancelled'].includes(status));

type Step = Pick<WorkOrder, 'seq' | 'status' | 'planned_qty' | 'done_qty'> & { scrap_qty: Amount | null };
/** Whose turn it is. Operations with the same number go side by side. */
export const isNext = (step: Step, all: readonly Step[]) =>
  isLeft(step) && !all.some((one) => isLeft(one) && one.seq < step.seq);
/** With it the goods are finished. */
export const isLast = (step: Step, all: readonly Step[]) =>
  !all.some((one) => one.status !== 'cancelled' && one.seq > step.seq);
/** How much there still is to work on: what the operation before has passed on, else the planned quantity. `scrap` is typed. */
export function leftOf(step: Step, all: readonly Step[], scrap = '') {
  const earlier = all.filter((one) => one.status === 'done' && one.seq < step.seq);
  const [before] = earlier.sort((a, b) => b.seq - a.seq);
  const base = before ? before.done_qty : step.planned_qty;
  return Math.max(0, roundQty(Number(base) - Number(step.done_qty) - Number(step.scrap_qty) - numberOf(scrap)));
}

export const FINISH = {
  /** Null until somebody types: then it is what is left. */
  good: null as string | null,
  ...{ scrap: '0', minutes: '', lot: '' },
  reason: null as (typeof SCRAP_REASONS)[number] | null,
  operator: null as { user_id: string; name: string } | null,
  /** Null until somebody types: then it is the day until which the product keeps. */
  expiry: null as string | null,
};
export type FinishForm = typeof FINISH;
export const isBadFinish = ({ good, scrap, minutes }: FinishForm) => [good ?? '', scrap, minutes].some(isBadQty);
/** `expiry` is a day, or nothing. */
export const finishOf = (form: FinishForm, left: number, last: { expiry: string } | null): Finish => {
  const loses = num(form.scrap) > 0;
  return {
    qty_good: dotted(form.good) || String(left),
    qty_scrap: loses ? dotted(form.scrap) : '0',
    scrap_reason: loses ? form.reason : null,
    minutes: dotted(form.minutes) || null,
    lot_no: (last && form.lot.trim()) || null,
    expiry_date: last?.expiry || null,
    operator_user_id: form.operator?.user_id ?? null,
    operator_name: form.operator?.name ?? null,
  };
};

import { ApiError, isRefusal } from '@/core/api';
import { hasPerm, useAuthStore } from '@/core/session';
import { useSyncStore } from '@/core/syncStore';
import { round2 } from '../pricing';
import { loadCurrentShift, queueCashAdjustment, shiftIsSent } from '../shiftStore';
import { type CashAdjustment, createCashAdjustment, getCurrentShift, isNoConnection } from '../shifts';

const QUICK = 5000;

/** Without a connection only those can move cash who need nobody's approval. */
export class NeedsManagerError extends Error {
  constructor() {
    super('needs_manager');
    this.name = 'NeedsManagerError';
  }
}

/** What has gone in or out of the drawer in this shift, as the server has it; null without its answer. */
async function movedSoFar(direction: CashAdjustment['direction']): Promise<number | null> {
  try {
    const shift = await getCurrentShift(QUICK);
    return Number(shift?.[`adjustments_${direction}_total`] ?? 0);
  } catch (e) {
    if (isNoConnection(e)) return null;
    throw e;
  }
}

/**
 * Records cash put into or taken out of the drawer: "queued" when it waits on this phone. A movement carries no id, so
 * after a lost answer the sums of the shift tell whether it was booked. One mover serves one visit to the screen.
 */
export function cashMover() {
  let unsure: { direction: string; amount: number; before: number } | null = null;
  const isBooked = ({ direction, amount }: CashAdjustment, sum: number | null) =>
    sum !== null &&
    unsure?.direction === direction &&
    unsure.amount === amount &&
    round2(sum - unsure.before) === amount;

  async function book(adjustment: CashAdjustment, approval: string | null): Promise<boolean> {
    const { direction, amount } = adjustment;
    const before = await movedSoFar(direction);
    if (before === null || isBooked(adjustment, before)) return before !== null;
    unsure = { direction, amount, before };
    try {
      await createCashAdjustment(adjustment, approval);
      return true;
    } catch (e) {
      if (isRefusal(e)) unsure = null;
      if (e instanceof ApiError) throw e;
      return isBooked(adjustment, await movedSoFar(direction).catch(() => null));
    }
  }

  return async (adjustment: CashAdjustment, approval: string | null = null): Promise<'booked' | 'queued'> => {
    const tries = approval !== null || (useSyncStore.getState().online && (await shiftIsSent()));
    if (tries && (await book(adjustment, approval))) {
      loadCurrentShift();
      return 'booked';
    }
    if (approval !== null) throw new Error('no_answer');
    if (!hasPerm(useAuthStore.getState().claims, 'cash.write')) throw new NeedsManagerError();
    await queueCashAdjustment(adjustment);
    return 'queued';
  };
}

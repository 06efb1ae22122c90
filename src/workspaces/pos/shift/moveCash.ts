import { changesTotals, UnsureError } from '@/core/booked';
import { isPending } from '@/core/outbox';
import { hasPerm, useAuthStore } from '@/core/session';
import { useSyncStore } from '@/core/syncStore';
import { loadCurrentShift, queueCashAdjustment, shiftIsSent, useShiftStore } from '../shiftStore';
import { type CashAdjustment, createCashAdjustment, fetchShift, isNoConnection, readCurrentShift } from '../shifts';

/** Without a connection only those can move cash who need nobody's approval. */
export class NeedsManagerError extends Error {
  constructor() {
    super('needs_manager');
    this.name = 'NeedsManagerError';
  }
}

/** A movement carries no id: the sums of the shift tell whether it is booked. */
const book = changesTotals({
  kind: 'cash_move',
  of: (_: CashAdjustment) => ({ id: 'drawer', shift: useShiftStore.getState().shift?.id }),
  read: async ({ shift }, signal) => {
    const now = await readCurrentShift(signal);
    return shift && now?.id !== shift ? fetchShift(shift, signal) : now; // it may be over by the time of the question
  },
  totals: (shift) => ({
    in: Number(shift?.adjustments_in_total ?? 0),
    out: Number(shift?.adjustments_out_total ?? 0),
  }),
  change: ({ direction, amount }) => ({ [direction]: amount }),
  limit: 15_000,
  send: (adjustment, signal, approval: string | null | undefined) => createCashAdjustment(adjustment, approval, signal),
});

/** A queued movement that may be booked already is looked for, and only then sent. */
export const movementCare = {
  send: async ({ lost, ops }: { lost?: unknown; ops?: unknown }) => {
    if (!lost) return false;
    await book((ops as { payload: CashAdjustment }[])[0].payload);
    return true;
  },
};

/** Records cash put into or taken out of the drawer: "queued" when it waits on this phone. */
export async function moveCash(
  adjustment: CashAdjustment,
  approval: string | null = null,
): Promise<'booked' | 'queued'> {
  let lost = false;
  const inTurn = async () => (await shiftIsSent()) && !(await isPending('cash_adjustment'));
  if (approval !== null || (useSyncStore.getState().online && (await inTurn()))) {
    try {
      await book(adjustment, approval);
      loadCurrentShift();
      return 'booked';
    } catch (e) {
      if (approval !== null || !isNoConnection(e)) throw e;
      if (e instanceof UnsureError && e.reason !== 'unknown' && e.reason !== 'wait') throw e;
      lost = e instanceof UnsureError;
    }
  }
  if (!hasPerm(useAuthStore.getState().claims, 'cash.write')) throw new NeedsManagerError();
  await queueCashAdjustment(adjustment, lost);
  return 'queued';
}

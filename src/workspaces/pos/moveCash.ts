import { NoAnswerError } from '@/core/api';
import { changesTotals } from '@/core/booked';
import { isPending } from '@/core/outbox';
import { UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { useSyncStore } from '@/core/syncStore';
import { timeLimit } from '@/core/timeLimit';
import { loadCurrentShift, queueCashAdjustment, samePerson, shiftIsSent, useShiftStore } from './shiftStore';
import {
  type CashAdjustment,
  createCashAdjustment,
  fetchShift,
  isNoConnection,
  readCurrentShift,
  type Shift,
} from './shifts';

/** Without a connection only those can move cash who need nobody's approval. */
export class NeedsManagerError extends Error {
  constructor() {
    super('needs_manager');
    this.name = 'NeedsManagerError';
  }
}

type Direction = CashAdjustment['direction'];
const LONGEST = 15_000;
const LATEST = 75_000; // ms until a try that was given up is surely over

const readShift = async ({ shift }: { shift?: string }, signal: AbortSignal) => {
  const now = await readCurrentShift(signal);
  return shift && now?.id !== shift ? fetchShift(shift, signal) : now; // it may be over by the time of the question
};
const totals = (shift: Shift | null | undefined): Record<Direction, number> => ({
  in: Number(shift?.adjustments_in_total ?? 0),
  out: Number(shift?.adjustments_out_total ?? 0),
});

/** A movement carries no id: the sums of the shift tell whether it is booked. */
const book = changesTotals({
  kind: 'cash_move',
  of: (_: CashAdjustment) => ({ id: 'drawer', shift: useShiftStore.getState().shift?.id }),
  read: readShift,
  totals,
  change: ({ direction, amount }) => ({ [direction]: amount }),
  limit: LONGEST,
  send: (adjustment, signal, approval: string | null | undefined) => createCashAdjustment(adjustment, approval, signal),
});

type Tried = { shift?: string; moved: Record<string, number>; until: number };

/** A queued movement that may be booked already: the sums of the shift in which it was tried tell. */
export async function movementIsBooked(write: object, before: unknown): Promise<boolean> {
  const { direction, amount } = (write as { ops: { payload: CashAdjustment }[] }).ops[0].payload;
  const { shift, moved, until } = before as Tried;
  const now = totals(await timeLimit(LONGEST, (signal) => readShift({ shift }, signal)));
  if (Math.abs(now[direction] - moved[direction] - amount) < 0.005) return true;
  const left = until - Date.now();
  if (left > 0 && left < 2 * LATEST) throw new NoAnswerError('the server may still be at work on it');
  return false;
}

/** Records cash put into or taken out of the drawer: "queued" when it waits on this phone. */
export async function moveCash(
  adjustment: CashAdjustment,
  approval: string | null = null,
): Promise<'booked' | 'queued'> {
  const check = samePerson();
  const inTurn = async () => (await shiftIsSent()) && !(await isPending('cash_adjustment'));
  if (approval !== null || (useSyncStore.getState().online && (await inTurn()))) {
    try {
      await book(adjustment, approval);
      loadCurrentShift();
      return 'booked';
    } catch (e) {
      if (approval !== null || !isNoConnection(e)) throw e;
      if (e instanceof UnsureError && e.reason !== 'unknown' && e.reason !== 'wait') throw e;
    }
  }
  check();
  if (!hasPerm(useAuthStore.getState().claims, 'cash.write')) throw new NeedsManagerError();
  const tried = await book.unsettled(adjustment);
  if (!tried?.before) await queueCashAdjustment(adjustment);
  else {
    const before: Tried = { shift: tried.of.shift, moved: tried.before, until: tried.until };
    await queueCashAdjustment(adjustment, before, (tx) => book.handOver(adjustment, tx));
  }
  return 'queued';
}

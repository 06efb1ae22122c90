import { create } from 'zustand';
import { isRefusal } from '@/core/api';
import { fetchPlaces } from '@/core/company/places';
import { getMeta, type Statements, setMeta } from '@/core/db';
import { enqueueJob, isPending, type Kept, readdressJobs } from '@/core/outbox';
import { inScope } from '@/core/scope';
import { ToldError } from '@/core/sendOnce';
import { canUsePos, useAuthStore } from '@/core/session';
import { onOtherCompany, readStored, sameCompany, writeStored } from '@/core/stored';
import { drainOutbox } from '@/core/sync';
import { refreshSyncCounts, useSyncStore } from '@/core/syncStore';
import { timeLimit } from '@/core/timeLimit';
import { i18n } from '@/i18n/i18n';
import { randomUUID } from '@/platform/device';
import { getItem, setItem } from '@/platform/secureStore';
import {
  type CashAdjustment,
  closeShift,
  fetchShift,
  getCurrentShift,
  isNoConnection,
  openShift,
  type Shift,
  type ShiftCloseInput,
  type ShiftOpenInput,
  TILL_JOBS,
} from './shifts';

const CURRENT = 'current_shift';
const LOCATIONS = 'pos_locations';
const DEVICE = 'kesta_device_id';
const WAIT_FOR_JOBS = 4000;
const WAIT_FOR_ANSWER = 4000;
const LONGEST = 15_000;

type ShiftState = {
  shift: Shift | null;
  loading: boolean;
  setShift: (shift: Shift | null) => void;
  setLoading: (loading: boolean) => void;
};

export const useShiftStore = create<ShiftState>()((set) => ({
  shift: null,
  loading: false,
  setShift: (shift) => set({ shift }),
  setLoading: (loading) => set({ loading }),
}));
const { setShift, setLoading } = useShiftStore.getState();

// Counts the openings, closings and loads: what a load brings that began before the last of them is out of date.
let turns = 0;
onOtherCompany(() => {
  turns++;
  useShiftStore.setState({ shift: null, loading: false });
});

// A shift belongs to a person: whoever signs in next on the phone neither sells in it nor closes it.
const me = () => useAuthStore.getState().claims?.sub;
let user = me();
useAuthStore.subscribe(() => {
  const now = me();
  if (!now || now === user) return;
  if (user) {
    turns++;
    useShiftStore.setState({ shift: null, loading: false });
  }
  user = now;
});
const own = () => `${CURRENT}|${me()}`;
async function readOwn(): Promise<Shift | null> {
  const key = own();
  // The one under the common key is of an earlier version of the app, and may be a colleague's.
  const kept = await inScope(async (tx) => (await getMeta(key, tx)) ?? (await getMeta(CURRENT, tx)));
  const shift: Shift | null = kept ? JSON.parse(kept) : null;
  return shift?.sub && shift.sub !== me() ? null : shift;
}
function store(shift: Shift | null) {
  const key = own();
  return (tx: Statements) => setMeta(key, shift ? JSON.stringify(shift) : '', tx);
}

/** Never fails: the copy only serves a restart without a network, and the shift itself has been opened or closed. */
async function remember(shift: Shift | null) {
  setShift(shift);
  await inScope(store(shift)).catch(() => {});
}
const turnTo = (shift: Shift | null) => {
  turns++;
  setLoading(false);
  return remember(shift);
};

let naming: Promise<string> | null = null;
/** This installation's own name towards the server. A phone that cannot read or keep it sells all the same. */
export function getDeviceId(): Promise<string> {
  naming ??= (async () => {
    const known = await getItem(DEVICE).catch(() => null); // unreadable, as after a move to another phone
    if (known) return known;
    const id = randomUUID();
    await setItem(DEVICE, id).catch(() => {});
    return id;
  })();
  return naming;
}

// ---------------------------------------------------------------- what waits to be sent

type Op = { entity_type: 'shift' | 'cash_adjustment'; entity_id: string; op_type: 'create' | 'update' };

type Also = (tx: Statements) => Promise<void>;
async function queueSyncOp(kind: string, op: Op, payload: object, also?: Also, before?: object) {
  const op_id = randomUUID();
  const client_ts = new Date().toISOString();
  const ops = [{ op_id, ...op, payload, client_ts, device_id: await getDeviceId() }];
  const kept: Kept = { before };
  await enqueueJob(op_id, kind, { ops, kept }, also);
  refreshSyncCounts().catch(() => {});
  drainOutbox().catch(() => {});
}

/** Whether an opening or a closing still waits to be sent. */
export const shiftSyncPending = () => isPending('shift_open', 'shift_close');

const pause = (ms: number) => new Promise((over) => setTimeout(over, ms));

/** Whether the server knows in which shift the till is. What waits is sent first, for a moment. */
export async function shiftIsSent(): Promise<boolean> {
  if (!(await shiftSyncPending())) return true;
  await Promise.race([drainOutbox().catch(() => {}), pause(WAIT_FOR_JOBS)]);
  return !(await shiftSyncPending());
}

/** A shift begins and ends on the server only after all that was sold and paid before: else its figures would be wrong. */
async function tillIsSent(): Promise<boolean> {
  const waits = () => isPending(...TILL_JOBS);
  const until = Date.now() + WAIT_FOR_JOBS;
  for (let left = WAIT_FOR_JOBS; await waits(); left = until - Date.now()) {
    if (left <= 0) return false;
    await Promise.race([drainOutbox().catch(() => {}), pause(left)]);
    await pause(100); // another drain may have been at it
  }
  return true;
}

// ---------------------------------------------------------------- the current shift

/** Never fails: without an answer the shift last known stays. */
export async function loadCurrentShift() {
  const turn = ++turns;
  const put = (shift: Shift | null) => turn === turns && setShift(shift);
  setLoading(true);
  try {
    if (!useShiftStore.getState().shift) put(await readOwn()); // a slow server holds up no sale
    if (await shiftSyncPending()) {
      drainOutbox().catch(() => {});
      put(await readOwn()); // the server doesn't know yet what is queued
    } else {
      const shift = (await getCurrentShift()) ?? null;
      if (turn === turns) await remember(shift);
    }
  } catch {
    const known = await readOwn().catch(() => null);
    if (known) put(known);
  } finally {
    if (turn === turns) setLoading(false);
  }
}

export async function loadLocations(): Promise<{ id: string; name: string }[]> {
  try {
    const locations = await timeLimit(LONGEST, fetchPlaces);
    await writeStored(LOCATIONS, locations).catch(() => {});
    return locations;
  } catch (e) {
    const known = await readStored<{ id: string; name: string }[]>(LOCATIONS).catch(() => null);
    if (known) return known;
    throw e;
  }
}

/** The open shift on the server after a call without an answer: null for none, undefined when that stays unknown too. */
const shiftNow = (): Promise<Shift | null | undefined> =>
  getCurrentShift(WAIT_FOR_ANSWER).then(
    (shift) => shift ?? null,
    () => undefined,
  );

/** The open shift with all that was sold before; undefined when that can't be learnt at once. */
export const settledShift = async (): Promise<Shift | null | undefined> =>
  useSyncStore.getState().online && (await tillIsSent()) ? shiftNow() : undefined;

/** Nothing of one person is done in the name of the next. */
export function samePerson() {
  const company = sameCompany();
  const before = me();
  return () => {
    company();
    if (me() !== before) throw new Error('another user has signed in');
  };
}

/** What is kept on the phone until later needs the right to it now: afterwards nobody could take it back. */
export function mustSell() {
  if (!canUsePos(useAuthStore.getState().claims)) throw new ToldError(i18n.t('mobile.common.no_right'));
}

/** Opens a shift; true when only the phone knows of it so far. A refusal of the server fails. */
export async function doOpenShift(input: ShiftOpenInput): Promise<boolean> {
  const check = samePerson();
  if (useSyncStore.getState().online && (await tillIsSent())) {
    const opened = await openShift(input).catch(async (e) => {
      const open = await shiftNow(); // only the answer may have been lost, or another phone has opened one
      if (open || isNoConnection(e)) return open;
      throw e;
    });
    check();
    if (opened) {
      await turnTo(opened);
      return false;
    }
  }
  check();
  mustSell();
  const { pre_open_adjustment: _, ...opening } = input;
  const id = randomUUID();
  const started_at = new Date().toISOString();
  const shift: Shift = {
    id,
    location_id: input.location_id,
    cashier_id: '',
    opening_float: String(input.opening_float),
    status: 'open',
    started_at,
    terminal_name: input.terminal_name ?? null,
    opening_source: input.opening_source,
    opening_source_note: input.opening_source_note ?? null,
    current_expected_cash: String(input.opening_float),
    sales_count: 0,
    offline: true,
  };
  await queueSyncOp('shift_open', { entity_type: 'shift', entity_id: id, op_type: 'create' }, opening, store(shift));
  await turnTo(shift);
  return true;
}

async function isClosedWith(id: string, { closing_counted }: ShiftCloseInput): Promise<boolean> {
  const shift = await timeLimit(LONGEST, (signal) => fetchShift(id, signal));
  return shift.status === 'closed' && Number(shift.closing_counted) === closing_counted;
}

/** Closes the current shift and gives it back: with the server's figures, or `offline` when it waits to be sent. */
export async function doCloseShift(input: ShiftCloseInput): Promise<Shift> {
  const known = useShiftStore.getState().shift;
  const check = samePerson();
  if (useSyncStore.getState().online && (await tillIsSent())) {
    try {
      const closed = await closeShift(input);
      check();
      await turnTo(null);
      return closed;
    } catch (e) {
      const over = (await shiftNow()) === null; // only the answer may have been lost, or another phone has closed it
      check();
      if (over) await turnTo(null);
      // An earlier press may have closed it though the server had answered with an error.
      const ours = over && known && (!isRefusal(e) || (await isClosedWith(known.id, input).catch(() => false)));
      check();
      if (ours) return { ...known, status: 'closed', ended_at: new Date().toISOString() };
      if (!isNoConnection(e)) throw e;
    }
  }
  check();
  const shift = useShiftStore.getState().shift ?? known; // what waited may have told meanwhile which one it is
  if (!shift) throw new Error('no_open_shift');
  const op: Op = { entity_type: 'shift', entity_id: shift.id, op_type: 'update' };
  await queueSyncOp('shift_close', op, { ...input, note: input.notes ?? null }, store(null));
  await turnTo(null);
  return { ...shift, status: 'closed', ended_at: new Date().toISOString(), offline: true };
}

// ---------------------------------------------------------------- what the server refuses of the queue

type Sent = { ops: { entity_id: string; payload: ShiftCloseInput }[] };

/**
 * An opening was refused, and a shift of the same person is open: it is the one whose answer was lost. What waits for the
 * phone's own shift goes to that one.
 */
export async function openingIsSettled(write: object, { by }: Kept): Promise<boolean> {
  if (by !== me()) return false;
  const [{ entity_id }] = (write as Sent).ops;
  const open = await getCurrentShift(LONGEST);
  if (!open) return false;
  const { shift } = useShiftStore.getState();
  const isOurs = shift?.id === entity_id || (await readOwn())?.id === entity_id;
  await readdressJobs('shift_close', entity_id, open.id, isOurs ? store(open) : undefined);
  if (shift?.id === entity_id) await turnTo(open);
  return true;
}

/** A closing was refused, and the shift is closed with the same count: only its answer had been lost. */
export async function closingIsSettled(write: object): Promise<boolean> {
  const [{ entity_id, payload }] = (write as Sent).ops;
  return isClosedWith(entity_id, payload);
}

/** `before`: what is known of a first try whose answer was lost. */
export const queueCashAdjustment = (adjustment: CashAdjustment, before?: object, also?: Also) =>
  queueSyncOp(
    'cash_adjustment',
    { entity_type: 'cash_adjustment', entity_id: randomUUID(), op_type: 'create' },
    adjustment,
    also,
    before,
  );

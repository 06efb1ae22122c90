import { ApiError, clockAhead, isPage, isRefusal, keptAnswer, keptSince } from '@/core/api';
import {
  actingUser,
  dropJob,
  enqueueJob,
  forgetTried,
  type Kept,
  type OutboxJob,
  storeTried,
  unsyncedJobs,
} from '@/core/outbox';
import { queue } from '@/core/queue';
import { writeCached } from '@/core/readCache';
import { sameTerms } from '@/core/sameFields';
import { lookNow, ToldError, UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { sameCompany, sameUser } from '@/core/stored';
import { drainOutbox } from '@/core/sync';
import { refreshSyncCounts, useSyncStore } from '@/core/syncStore';
import { timeLimit, within } from '@/core/timeLimit';
import { textOf } from '@/i18n/i18n';
import { randomUUID } from '@/platform/device';
import { joined, serverQty, uom } from '@/ui/format';
import { numberOf, sumQty } from '@/ui/numbers';
import type { FloorOperator } from './floorStore';
import { leftOf } from './order/operationRules';
import {
  type FloorAction,
  type FloorMaterials,
  type FloorQueue,
  type FloorWorkOrder,
  fetchShopfloorQueue,
  fetchShopfloorWO,
  floorAction,
  floorMaterials,
  keptQueue,
  workOrderPath,
} from './shopfloor';
import { fetchOrderWorkOrders, type WorkOrder } from './workOrders';

/*
 * What operators do at a terminal. Each action has an id of its own and is tried on the server first. Without an answer it
 * is stored under the same id, and the sync engine sends it later: the server knows a repeat. What moves stock never waits.
 *
 * A screen shows what the server last told, with all that still waits laid over it.
 */

const ANSWER = 15_000;
const STOCK_ANSWER = 30_000;
const WAIT_FOR_JOBS = 4_000;
/** Who may work at a terminal has one of these. */
export const RIGHTS = ['manufacturing.shopfloor', 'production_order.issue'];

/** An operation, and the moment up to which its minutes are counted. */
export type FloorState = { wo: FloorWorkOrder; at: number } & OfCopy;
/** When the server told it, for what the phone shows in place of an answer. */
type OfCopy = { keptAt?: string };
function stateOf(wo: FloorWorkOrder): FloorState {
  const keptAt = keptSince(wo);
  return { wo, at: Date.parse(keptAt ?? '') || Date.now(), keptAt };
}

// ---------------------------------------------------------------- how an action changes an operation

type Write = FloorAction & {
  wo_id: string;
  operator_token: string | null;
  operator?: string;
  operator_id?: string | null;
  kept?: Kept;
};
export type FloorJob = OutboxJob & { data: Write };

const isRunning = ({ status, open_log }: FloorWorkOrder) =>
  status === 'in_progress' && (open_log?.kind === 'work' || open_log?.kind === 'setup');
const counted = ({ wo, at }: FloorState, until: number) =>
  Math.max(0, numberOf(wo.elapsed_min) + (isRunning(wo) ? (until - at) / 60_000 : 0));
/** The minutes worked so far. */
export const minutesAt = (state: FloorState, now: number) => counted(state, Math.max(now, state.at));
export const ticks = ({ wo }: FloorState) => isRunning(wo);

const BECOMES = { start: 'in_progress', pause: 'paused', finish: 'done' } as const;
type Counted = Pick<FloorWorkOrder, 'status' | 'done_qty'> & { scrap_qty?: FloorWorkOrder['scrap_qty'] };
function countIn<T extends Counted>(row: T, { action, body }: FloorAction): T {
  const more = (there: Counted['scrap_qty'], made: unknown) => String(sumQty([there, made as string | null]));
  const made = 'qty_good' in body;
  return {
    ...row,
    status: action === 'record' ? row.status : BECOMES[action],
    ...(made && { done_qty: more(row.done_qty, body.qty_good), scrap_qty: more(row.scrap_qty, body.qty_scrap) }),
  };
}

type Lot = { product_id: string; lot_no: string; qty: string };
/** The operation as it will be once the server has taken the action. */
export function after(state: FloorState, { action, body }: FloorAction): FloorState {
  const { wo } = state;
  const started_at = String(body.occurred_at);
  const time = Date.parse(started_at);
  const next = { ...countIn(wo, { action, body }), elapsed_min: String(counted(state, time)) };
  const reason = (body.downtime_reason_id as string | null | undefined) ?? null;
  if (action === 'start') {
    next.open_log = { kind: 'work', started_at, ended_at: null };
    next.operator_name = (body.operator_name as string | null) ?? wo.operator_name;
  } else if (action === 'pause') {
    next.open_log = { kind: reason ? 'downtime' : 'pause', started_at, ended_at: null, downtime_reason_id: reason };
  } else if (action === 'finish') {
    next.open_log = null;
  }
  const lots = ((body.lots as Lot[] | undefined) ?? []).map(({ product_id, ...lot }, i) => ({
    id: `${body.client_action_id} ${i}`,
    product_name: wo.materials.find((one) => one.product_id === product_id)?.name ?? null,
    ...lot,
  }));
  if (lots.length > 0) next.lots = [...wo.lots, ...lots];
  return { ...state, wo: next, at: time };
}

// ---------------------------------------------------------------- what waits on this phone

export const readFloorJob = (job: OutboxJob): FloorJob => ({ ...job, data: JSON.parse(job.payload) });
/** What the server does not have yet, or has refused: of one operation or of all, the newest first. */
export const floorJobs = async (order?: string): Promise<FloorJob[]> =>
  (await unsyncedJobs('floor_action'))
    .map(readFloorJob)
    .filter(({ data }) => order === undefined || data.wo_id === order);
const waiting = async (order?: string) =>
  (await floorJobs(order))
    .filter(({ status }) => status === 'pending')
    .map(({ data }) => data)
    .reverse();
/** The same once no action of the operation is on its way: the server may have it by now, and it would count twice. */
const waitingAfter = (order: string) => inTurn(order, () => waiting(order));

const me = () => useAuthStore.getState().claims?.sub;

export async function dropFloorJob(id: string) {
  await dropJob(id);
  await refreshSyncCounts();
}

/**
 * While something waits, the server's answer would lack it, or have it twice when only an answer was lost: the phone's own
 * copy serves as long as `anew` does not ask for another one.
 */
export async function loadOperation(id: string, token: string | null, anew = false): Promise<FloorState> {
  const check = sameUser();
  if (anew) await inTurn(id, () => isSent(id, false)).catch(() => {}); // what waits may be booked there already
  const isOwn = !anew && (await waitingAfter(id)).length > 0;
  check(); // another company must not get the operator's token
  const copy = isOwn ? await keptAnswer<FloorWorkOrder>(workOrderPath(id)) : null;
  const wo = copy ?? (await fetchShopfloorWO(id, token));
  return (await waiting(id)).reduce(after, stateOf(wo));
}
export async function copyOfOperation(id: string): Promise<FloorState | null> {
  const wo = await keptAnswer<FloorWorkOrder>(workOrderPath(id));
  return wo && (await waiting(id)).reduce(after, stateOf(wo));
}

async function withWaiting(told: FloorQueue): Promise<FloorQueue & OfCopy> {
  const writes = await waiting().catch(() => []);
  const items = told.items.map(async (item) => {
    const mine = writes.filter(({ wo_id }) => wo_id === item.id);
    if (mine.length === 0) return [item];
    const own = await copyOfOperation(item.id).catch(() => null); // the queue may have been told of them already
    const { status, done_qty, scrap_qty } = own?.wo ?? mine.reduce(countIn, item);
    return status === 'done' ? [] : [{ ...item, status, done_qty, scrap_qty }];
  });
  return { ...told, items: (await Promise.all(items)).flat(), keptAt: keptSince(told) };
}
export async function loadQueue(center: string, token: string | null) {
  const told = await fetchShopfloorQueue(center, token);
  if (!keptSince(told)) keepOperations(told, token).catch(() => {});
  return withWaiting(told);
}

const AHEAD = 20; // operations
const known = new Map<string, string>(); // as the queue had them when they were read
let keeps = false;
/** Reads what comes next, as far as it has changed, so that it can be worked on without a network. */
async function keepOperations({ items }: FloorQueue, token: string | null) {
  if (keeps) return;
  keeps = true;
  const check = sameUser();
  try {
    for (const { id, status, done_qty, scrap_qty } of items.slice(0, AHEAD)) {
      const [key, now] = [`${me()}|${id}`, JSON.stringify([status, done_qty, scrap_qty])];
      if ((await waitingAfter(id)).length > 0) continue; // a newer copy may hold it, and would then have it twice
      if (known.get(key) === now && (await keptAnswer(workOrderPath(id)))) continue;
      check();
      if (keptSince(await fetchShopfloorWO(id, token))) return; // the network has gone
      known.set(key, now);
    }
  } finally {
    keeps = false;
  }
}
/** The same from what the phone has kept, for a server that takes its time. */
export async function copyOfQueue(center: string): Promise<(FloorQueue & OfCopy) | null> {
  const told = await keptQueue(center);
  return told && withWaiting(told);
}

// ---------------------------------------------------------------- sending

export class NeedsInternet extends ToldError {
  constructor(what: 'finish_online' | 'materials_online') {
    super(textOf(`mobile.mfg2.floor3.${what}`));
  }
}
/** Somebody has changed the operation since it was shown. */
export class Outdated extends ToldError {
  constructor(
    readonly now: FloorState,
    text = textOf('mobile.common.changed'),
  ) {
    super(text);
  }
}

/** Nobody has judged the call: there was no answer, or a gateway gave one in the server's place. A 500 is the server's own. */
export const isNetworkError = (e: unknown) =>
  !(e instanceof ToldError) &&
  (!(e instanceof ApiError) || [408, 429, 502, 503, 504].includes(e.status) || isPage(e.body));
const orElse = (failure: Error) => (e: unknown) => {
  throw isNetworkError(e) ? failure : e;
};
/** The terminal's own session has ended: the action waits until it is signed in again. */
const isSignedOut = (e: unknown) => e instanceof ApiError && e.status === 401 && !isRefusal(e);

// An action that still waits for its answer is not overtaken by the next one of the same operation.
const turns = new Map<string, ReturnType<typeof queue>>();
function inTurn<T>(order: string, work: () => Promise<T>) {
  const turn = turns.get(order) ?? queue();
  turns.set(order, turn);
  return turn(work);
}

const pause = (ms: number) => new Promise((over) => setTimeout(over, ms));
/** Whether nothing of the operation waits any more. What does is sent first; `patient` also waits for a delivery that runs. */
async function isSent(order: string, patient: boolean): Promise<boolean> {
  const until = Date.now() + WAIT_FOR_JOBS;
  while ((await waiting(order)).length > 0) {
    const left = until - Date.now();
    if (left <= 0 || !useSyncStore.getState().online) return false;
    await within(left, drainOutbox()).catch(() => {});
    if (!patient) return (await waiting(order)).length === 0;
    await pause(100);
  }
  return true;
}

/** The answer to an action is what the phone has from then on, as that to a read. */
async function remembered(answer: Promise<FloorWorkOrder>): Promise<FloorState> {
  const user = me();
  const wo = await answer;
  if (user && user === me()) writeCached(`${user}|${workOrderPath(wo.id)}`, JSON.stringify(wo));
  return stateOf(wo);
}

const figuresOf = ({ status, planned_qty, done_qty, scrap_qty, materials }: FloorWorkOrder) => [
  status,
  ...[planned_qty, done_qty, scrap_qty].map((n) => numberOf(n)),
  materials.map((one) => [
    one.product_id,
    ...[one.required_qty, one.consumed_qty, one.issued_qty].map((n) => numberOf(n)),
  ]),
];
type Steps = readonly WorkOrder[];
/** What the order's operations have come to; as it was seen where the terminal may not ask for it. */
const stepsNow = (order: string, seen: Steps): Promise<Steps> =>
  lookNow((signal) => fetchOrderWorkOrders(order, signal)).catch((e) => {
    if (isRefusal(e)) return seen;
    throw e;
  });
/**
 * Fails when the operator has seen other figures: the office or a colleague has been at it. `steps` are those of the order
 * for what goes by how much the operation before has passed on.
 */
async function lookFirst(wo: FloorWorkOrder, token: string | null, steps?: Steps) {
  const [there, now] = await Promise.all([
    lookNow(() => fetchShopfloorWO(wo.id, token)),
    steps && stepsNow(wo.po_id, steps),
  ]);
  const isLess = steps && now && leftOf(wo, steps) !== leftOf(wo, now);
  if (isLess || !sameTerms(figuresOf(there), figuresOf(wo))) throw new Outdated(stateOf(there));
}
const tried = new Set<string>(); // the ids of what may be booked already: the server knows them
/** What moves stock: only on the figures that the operator has seen, unless it is the same press once more. */
async function sendNow(
  id: string,
  { wo }: FloorState,
  token: string | null,
  needs: NeedsInternet,
  send: (signal: AbortSignal) => Promise<FloorWorkOrder>,
  steps?: Steps,
): Promise<FloorState> {
  const check = sameUser();
  if (!(await isSent(wo.id, true))) throw needs;
  if (!tried.has(id)) {
    await lookFirst(wo, token, steps).catch(orElse(needs));
  }
  check();
  tried.add(id);
  return remembered(timeLimit(STOCK_ANSWER, send)).catch((e) => {
    if (isRefusal(e)) tried.delete(id);
    return orElse(new UnsureError('unknown'))(e);
  });
}

const ids = new WeakMap<object, string>();
/**
 * The id of what a form sends: the same one until something in the form is changed, and so the form is another object. Each
 * form starts with an object of its own: one shared by two operations would make their actions one and the same.
 */
export function actionId(form: object): string {
  const id = ids.get(form) ?? randomUUID();
  ids.set(form, id);
  return id;
}

/** What is stored is sent in the operator's name later: the server would refuse what his pass no longer covers. */
function mayWait({ token, expires_at }: FloorOperator, by: string) {
  const { claims } = useAuthStore.getState();
  if (claims?.sub === by && !hasPerm(claims, ...RIGHTS)) throw new ToldError(textOf('mobile.common.no_right'));
  const code = 'operator_pass_expired';
  if (token && Date.parse(expires_at ?? '') <= Date.now() - clockAhead()) throw new ApiError(401, code, code, { code });
}

/** Gives the operation as it is now, or as it will be when the action only waits on the phone. A finish goes by `steps`. */
export function sendFloorAction(
  shown: FloorState,
  { action, body: typed }: FloorAction,
  operator: FloorOperator,
  id = randomUUID(),
  steps: Steps = [],
): Promise<{ state: FloorState; queued: boolean }> {
  const { wo } = shown;
  const token = operator.token ?? null;
  const [by, check, checkUser] = [actingUser(), sameCompany(), sameUser()];
  const body = { ...typed, client_action_id: id, occurred_at: new Date().toISOString() };
  const send = (signal: AbortSignal) => floorAction(wo.id, { action, body }, token, signal);
  return inTurn(wo.id, async () => {
    if (action === 'finish' && wo.finish_moves_stock) {
      const needs = new NeedsInternet('finish_online');
      return { state: await sendNow(id, shown, token, needs, send, steps), queued: false };
    }
    const kept: Kept = { about: joined(wo.po_no, `${wo.seq} ${wo.name}`) };
    const write: Write = {
      ...{ wo_id: wo.id, action, body, operator_token: token },
      ...{ operator: operator.name, operator_id: operator.user_id, kept },
    };
    let isOpen = false; // whether it may be booked, so that the same must go out again
    if ((await isSent(wo.id, false)) && by === actingUser()) {
      try {
        if (action === 'finish') await lookFirst(wo, token, steps); // what is left goes by what the others have recorded
        checkUser(); // it would go out in the next one's name
        isOpen = useSyncStore.getState().online;
        if (isOpen) await storeTried(id, 'floor_action', write, by);
        const state = await remembered(timeLimit(ANSWER, send));
        await forgetTried(id);
        return { state, queued: false };
      } catch (e) {
        isOpen &&= !isSignedOut(e);
        if (!isOpen || !isNetworkError(e)) await forgetTried(id);
        if (!isNetworkError(e) && !isSignedOut(e)) throw e;
      }
    }
    if (!isOpen) mayWait(operator, by);
    check(); // it lies among the data of the company before, and goes out there
    await enqueueJob(id, 'floor_action', write, undefined, by);
    refreshSyncCounts().catch(() => {});
    return { state: after(shown, { action, body }), queued: true };
  });
}

type Extra = { id: string; product_id: string; qty: string; before: string[] };
/** By operation: a material beyond the recipe that was sent without an answer, and the lines that were there before. */
const extras = new Map<string, Extra>();
/** Fails when that is booked, and the form that sent it has been changed since: it would be taken twice. */
async function lookForExtra({ id: order }: FloorWorkOrder, id: string, token: string | null) {
  const sent = extras.get(order);
  if (!sent || sent.id === id) return;
  const check = sameUser();
  const there = await lookNow(() => fetchShopfloorWO(order, token));
  check();
  extras.delete(order);
  const booked = there.materials.find(
    (line) =>
      !sent.before.includes(line.material_id) &&
      line.product_id === sent.product_id &&
      numberOf(line.consumed_qty) === numberOf(sent.qty),
  );
  if (!booked) return;
  const what = joined(booked.name, `${serverQty(booked.consumed_qty)} ${uom(booked.uom)}`);
  throw new Outdated(stateOf(there), textOf('mobile.common.booked.earlier_as', { what }));
}

/** What an operation has used up. It moves stock, so it never waits on the phone. */
export const sendMaterials = (
  shown: FloorState,
  body: Omit<FloorMaterials, 'client_action_id'>,
  token: string | null,
  id: string,
) =>
  inTurn(shown.wo.id, async () => {
    const { wo } = shown;
    const needs = new NeedsInternet('materials_online');
    await lookForExtra(wo, id, token).catch(orElse(needs));
    try {
      const state = await sendNow(id, shown, token, needs, (signal) =>
        floorMaterials(wo.id, { client_action_id: id, ...body }, token, signal),
      );
      extras.delete(wo.id);
      return state;
    } catch (e) {
      const [extra] = body.add;
      if (extra && e instanceof UnsureError && !extras.has(wo.id)) {
        extras.set(wo.id, { ...extra, id, before: wo.materials.map(({ material_id }) => material_id) });
      }
      throw e;
    }
  });

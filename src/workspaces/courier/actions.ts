import { create } from 'zustand';
import { ApiError, post } from '@/core/api';
import { setMeta } from '@/core/db';
import {
  actingUser,
  enqueueJob,
  forgetTried,
  isPending,
  type Kept,
  otherAmount,
  readRefused,
  storeTried,
  unsyncedAbout,
} from '@/core/outbox';
import { pathId } from '@/core/paths';
import { inScope } from '@/core/scope';
import { onOtherCompany, readStored, sameCompany } from '@/core/stored';
import { drainAll } from '@/core/sync';
import { timeLimit, within } from '@/core/timeLimit';
import { textOf } from '@/i18n/i18n';
import { randomUUID } from '@/platform/device';
import { joined } from '@/ui/format';
import { refusalText } from '@/ui/toldJobs';
import {
  type CourierDayRoute,
  type DeliveryOrder,
  type DeliveryStatus,
  fetchCourierOrder,
  isPaidWith,
  type RouteStop,
} from './calls';
import { courierErr } from './errors';

/*
 * What a courier does with an order, also in a dead spot. Each action is tried on the server first. Without an answer it
 * is stored as a job, and in the same step the route on the phone shows its effect; the sync engine sends it later.
 */

export type CourierAction = 'depart' | 'delivered' | 'returned';
export type CourierActionResult =
  { kind: 'done'; order: DeliveryOrder } | { kind: 'rejected'; message: string } | { kind: 'queued' };

const ACTIONS: readonly CourierAction[] = ['depart', 'delivered', 'returned'];
const KINDS = ACTIONS.map((action) => `courier_${action}`);
const actionOf = (kind: string) => kind.slice('courier_'.length) as CourierAction;
export const BECOMES: Record<CourierAction, DeliveryStatus> = {
  depart: 'on_the_way',
  delivered: 'delivered',
  returned: 'returned',
};
/** Who has delivered an order has also left with it. */
export const hasLeft = ({ status }: DeliveryOrder) => Object.values(BECOMES).includes(status);
/**
 * Whether the order is where the action takes it, with the money as it was taken. In words, when the office has written down
 * another payment.
 */
function isThere(action: CourierAction, sent: { payment?: unknown }, order: DeliveryOrder): boolean | string {
  const { status, paid_with } = order;
  if (action !== 'delivered') return status === BECOMES[action] || (action === 'depart' && hasLeft(order));
  if (status !== 'delivered') return false;
  return isPaidWith(order, sent.payment) || (paid_with ? textOf(`delivery.delivered_${paid_with}`) : false);
}

// ---------------------------------------------------------------- the route on the phone

const CACHE = 'courier_route_v1';
type Stored = { at: number; user: string | null; route: CourierDayRoute | null };
const me = () => actingUser() || null; // also when his session has just ended
const stored = (route: CourierDayRoute) => JSON.stringify({ at: Date.now(), user: me(), route } satisfies Stored);

type CourierState = {
  route: CourierDayRoute | null;
  /** Whose route it is. */
  owner: string | null;
  /** What waits to be sent, by order. */
  queued: Readonly<Record<string, CourierAction>>;
  setRoute: (route: CourierDayRoute | null) => void;
  setQueued: (queued: Record<string, CourierAction>) => void;
  applyLocal: (order: string, action: CourierAction) => void;
  restore: () => Promise<void>;
  order: (id: string) => RouteStop | null;
};

/** The route as it is once the action has happened. Its counts, plan and legs come with the server's next one. */
function withAction(route: CourierDayRoute, order: string, action: CourierAction): CourierDayRoute {
  const stop = route.stops.find(({ id }) => id === order);
  if (!stop) return route;
  const changed = { ...stop, status: BECOMES[action] };
  if (action === 'depart') return { ...route, stops: route.stops.map((one) => (one === stop ? changed : one)) };
  return { ...route, stops: route.stops.filter((one) => one !== stop), done: [changed, ...route.done] };
}

export const withActions = (route: CourierDayRoute, actions: Readonly<Record<string, CourierAction>>) =>
  Object.entries(actions).reduce((shown, [order, action]) => withAction(shown, order, action), route);

export const useCourierStore = create<CourierState>()((set, get) => ({
  route: null,
  owner: null,
  queued: {},
  setRoute: (route) => {
    set({ route, owner: me() });
    if (route) inScope((tx) => setMeta(CACHE, stored(route), tx)).catch(() => {});
  },
  setQueued: (queued) => set({ queued }),
  applyLocal: (order, action) => {
    const { route, queued, setRoute } = get();
    if (route) setRoute(withAction(route, order, action));
    set({ queued: { ...queued, [order]: action } });
  },
  restore: async () => {
    const user = me();
    if (get().owner !== user) set({ route: null, owner: user, queued: {} });
    if (get().route) return;
    const kept = await readStored<Stored>(CACHE).catch(() => null);
    if (!kept?.route || kept.user !== user || get().route || me() !== user) return;
    set({ route: kept.route, owner: user });
    const queued = await loadQueued().catch(() => null); // the app may have been ended before they were sent
    const { route, owner } = get();
    if (!queued || !route || owner !== user) return;
    set({ route: withActions(route, queued), queued: { ...queued, ...get().queued } });
  },
  order: (id) => {
    const { stops = [], done = [] } = get().route ?? {};
    return [...stops, ...done].find((stop) => stop.id === id) ?? null;
  },
}));
onOtherCompany(() => useCourierStore.setState({ route: null, owner: null, queued: {} }));

// ---------------------------------------------------------------- what waits on the phone

/** What waits for each order: the action that counts when there are several. */
export async function loadQueued(): Promise<Record<string, CourierAction>> {
  const waiting = (await unsyncedAbout(KINDS, 'order_id')).filter(({ status }) => status === 'pending');
  const strongest = waiting.sort((a, b) => KINDS.indexOf(a.kind) - KINDS.indexOf(b.kind));
  return Object.fromEntries(strongest.map(({ about, kind }) => [about, actionOf(kind)]));
}

/** What the server has refused of it. `name` is the order's number and customer. */
export async function failedCourierJobs() {
  const failed = (await unsyncedAbout(KINDS, 'order_id')).filter(({ status }) => status === 'failed');
  return failed.map(({ about, name, last_error }) => {
    return { order_id: about, name, error: refusalText(readRefused(last_error ?? ''), courierErr) };
  });
}

/** A refused action that has happened all the same, by an earlier try whose answer was lost, is no conflict. */
export async function actionIsSettled(kind: string, write: Record<string, unknown>, { taken }: Kept) {
  const order = await fetchCourierOrder(String(write.order_id));
  const there = isThere(actionOf(kind), write, order);
  return there === true ? (otherAmount(order, taken) ?? true) : there;
}

// ---------------------------------------------------------------- doing it

const ANSWER = 20_000;
const QUEUE = 4_000;

const waitsFor = async (order: string) => order in (await loadQueued());

/** A refusal judges the order, but for one of the session: then nothing is known. */
const isJudged = (e: unknown): e is ApiError => e instanceof ApiError && e.status < 500 && e.status !== 401;

/** `taken`: the money that the courier was shown and took. */
export async function runCourierAction(
  order: string,
  action: CourierAction,
  body: object = {},
  taken?: number,
): Promise<CourierActionResult> {
  const [by, check, id] = [actingUser(), sameCompany(), randomUUID()];
  const stop = useCourierStore.getState().order(order);
  const kept: Kept = { about: joined(stop?.doc_no, stop?.customer_name), taken };
  const job = [id, `courier_${action}`, { order_id: order, ...body, kept }] as const;
  /** In the name of who has pressed: by now a colleague may have signed in. */
  const keep = async () => {
    check();
    return queue(order, action, job, by);
  };
  await storeTried(...job, by);
  try {
    // What was done before with this order goes first: else "delivered" could overtake the departure.
    if (await waitsFor(order).catch(() => false)) {
      await within(QUEUE, drainAll()).catch(() => {}); // it may be on its way already
      if (await waitsFor(order)) return await keep();
    }
    // As long as something waits, the connection is silent, or just back: he doesn't stand long at each door.
    const limit = (await isPending(...KINDS).catch(() => false)) ? QUEUE : ANSWER;
    if (actingUser() !== by) return await keep();
    const path = `/courier/orders/${pathId(order)}/${action}`;
    return { kind: 'done', order: await timeLimit(limit, (signal) => post<DeliveryOrder>(path, body, { signal })) };
  } catch (e) {
    if (!isJudged(e)) return await keep();
    // An earlier try may have reached the server without its answer reaching the phone.
    const now = e.status === 409 ? await within(QUEUE, fetchCourierOrder(order)).catch(() => null) : null;
    const there = now && isThere(action, body, now);
    if (now && there === true) return { kind: 'done', order: now };
    return { kind: 'rejected', message: typeof there === 'string' ? there : courierErr(e) };
  } finally {
    await forgetTried(id);
  }
}

async function queue(
  order: string,
  action: CourierAction,
  job: readonly [id: string, kind: string, payload: object],
  by: string,
): Promise<CourierActionResult> {
  const { route, applyLocal } = useCourierStore.getState();
  const isShown = actingUser() === by;
  const changed = isShown && route && withAction(route, order, action);
  const also = changed ? (tx: Parameters<typeof setMeta>[2]) => setMeta(CACHE, stored(changed), tx) : undefined;
  await enqueueJob(...job, also, by);
  if (isShown) applyLocal(order, action);
  return { kind: 'queued' };
}

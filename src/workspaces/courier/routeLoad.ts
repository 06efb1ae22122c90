import { ApiError } from '@/core/api';
import { actingUser } from '@/core/outbox';
import { drainOutbox } from '@/core/sync';
import { within } from '@/core/timeLimit';
import { failedCourierJobs, loadQueued, useCourierStore, withActions } from './actions';
import { fetchRoute } from './calls';
import { prefetchQaime } from './qaime';
import { currentFix, flushPendingLocation, setTrackingInterval } from './tracking';

const QUEUE = 4_000;
let newest = 0;

/**
 * The route as the server has it, with what still waits on the phone. Gives what the server has refused of the queued
 * actions. Of two loads the one that started last counts: the other gives null, also when it fails.
 */
export async function loadRoute() {
  const mine = ++newest;
  const by = actingUser();
  const isLate = () => mine !== newest || actingUser() !== by;
  try {
    return await load(isLate);
  } catch (e) {
    if (isLate()) return null;
    throw e;
  }
}

async function load(isLate: () => boolean) {
  await within(QUEUE, drainOutbox()).catch(() => {});
  await within(QUEUE, flushPendingLocation());
  const before = await loadQueued();
  const route = await fetchRoute(await currentFix());
  if (isLate()) return null;
  const queued = await loadQueued();
  const failed = await failedCourierJobs();
  // What was sent while the server answered may not be in its route yet.
  const sent = Object.entries(before).filter(([order]) => !failed.some(({ order_id }) => order_id === order));
  const store = useCourierStore.getState();
  store.setRoute(withActions(route, { ...Object.fromEntries(sent), ...queued }));
  store.setQueued(queued);
  setTrackingInterval(route.gps_interval_s);
  prefetchQaime(route.stops.filter((stop) => stop.sales_order_id).map((stop) => stop.id));
  return failed;
}

/** Why the route did not come: the key of a text, or the server's own words. */
export const routeFault = (e: unknown): { key: 'mobile.feature_off.title' | 'mobile.courier.queued' } | string => {
  if (!(e instanceof ApiError)) return { key: 'mobile.courier.queued' };
  return e.status === 404 ? { key: 'mobile.feature_off.title' } : e.message;
};

import { isConnected, onNetwork } from '@/platform/network';
import { ApiError, api, clockAhead, isAboutPass, isRefusal } from './api';
import {
  fetchCategories,
  fetchProducts,
  fetchProductsChangedSince,
  replaceCategories,
  replaceProducts,
  upsertProducts,
} from './catalog';
import { getMeta, setMeta } from './db';
import {
  JOB_REGISTRY,
  jobCare,
  MAYBE_BOOKED,
  markJobDone,
  markJobFailed,
  type OutboxJob,
  pendingJobs,
  type Refused,
  recordJobRetry,
  retryFailedJobs,
} from './outbox';
import { IdError } from './paths';
import { dropOldCopies, writeCached } from './readCache';
import { currentScope, currentSession, exclusive, settleScope } from './scope';
import { useAuthStore } from './session';
import { refreshSyncCounts, useSyncStore } from './syncStore';
import { timeLimit } from './timeLimit';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DRAIN_INTERVAL = 15_000;
const BATCH = 50;
const JOB_TIMEOUT = MINUTE;
const SLOW = 10_000; // characters a second
const CHANGES_UP_TO = 7 * 24 * HOUR; // an older catalogue is read anew
const OVERLAP = 10 * MINUTE; // a change may bear a time from before it could be read
export const CATALOG_MAX_AGE_MS = 6 * HOUR;

const patch = useSyncStore.getState().patch;

let stopNetwork: (() => void) | null = null;
let timer: ReturnType<typeof setInterval> | null = null;

// The start may not have settled whose data the phone holds, as with a full disk. The next drain tries both again.
const drainQuietly = () =>
  void settleScope()
    .then(drainOutbox)
    .catch(() => {});

/** Starts what runs as long as a member of staff is signed in. */
export async function startSync() {
  const heard = (connected: boolean | null) => {
    const online = connected !== false;
    patch({ online });
    if (online) drainQuietly();
  };
  const network = onNetwork(heard);
  stopNetwork?.();
  stopNetwork = network;
  if (timer) clearInterval(timer);
  timer = setInterval(() => useSyncStore.getState().online && drainQuietly(), DRAIN_INTERVAL);
  // What changed while nobody listened is reported by no event.
  isConnected().then(
    (connected) => stopNetwork === network && heard(connected),
    () => {},
  );
  await settleScope();
  dropOldCopies();
  await refreshSyncCounts();
  if (stopNetwork !== network) return; // stopped or started again meanwhile
  drainQuietly();
  refreshCatalogIfStale(CATALOG_MAX_AGE_MS);
}

export function stopSync() {
  stopNetwork?.();
  stopNetwork = null;
  if (timer) clearInterval(timer);
  timer = null;
}

/** The write will never be taken. */
const isPermanent = (e: unknown): e is Error => e instanceof IdError || isRefusal(e);

/** A question about a write that the server won't answer to this user has no answer; any other failure lets it wait. */
const unlessRefused = (e: unknown) => {
  if (!isPermanent(e)) throw e;
  return null;
};

function reasonOf({ kind }: OutboxJob, e: Error): Refused {
  if (!(e instanceof ApiError && e.code)) return e.message;
  if (isAboutPass(e)) return { code: String(e.code) }; // the same operator's next pass will do
  return JOB_REGISTRY[kind]?.explained ? { ...Object(e.detail), code: e.code, message: e.message } : e.message;
}

async function refuse(job: OutboxJob, session: string, reason: Refused) {
  if (currentSession() !== session) return; // nobody else can ask about it: it is sent once more when its author is back
  const { kept = {}, ...write } = JSON.parse(job.payload);
  const settled = await jobCare[job.kind]?.isSettled?.(write, kept).catch(unlessRefused);
  return settled === true ? markJobDone(job.id) : markJobFailed(job.id, settled || reason, job.payload);
}

/** Sends a write of the user whose session it is, unless that one ends before. */
async function send(job: OutboxJob, session: string) {
  const spec = JOB_REGISTRY[job.kind];
  if (!spec) return markJobFailed(job.id, `unknown job kind: ${job.kind}`);
  const { kept, ...payload } = JSON.parse(job.payload);
  if (kept?.before) {
    const booked = await jobCare[job.kind]?.isBooked?.(payload, kept.before).catch(unlessRefused);
    if (booked === null) return markJobFailed(job.id, { code: MAYBE_BOOKED });
    if (booked) return markJobDone(job.id);
  }
  if (kept?.saw) {
    const reason = await jobCare[job.kind]?.isOvertaken?.(payload, kept.saw).catch(unlessRefused);
    if (reason) return markJobFailed(job.id, reason);
  }
  if (currentSession() !== session) return;
  const limit = JOB_TIMEOUT + Math.floor(job.payload.length / SLOW) * 1000; // a photo takes its time on a bad line
  const answer = await timeLimit(limit, (signal) =>
    api(spec.path(payload), {
      method: spec.method,
      body: JSON.stringify(spec.body ? spec.body(payload) : payload),
      headers: { 'X-Captured-At': job.created_at, ...spec.headers?.(payload) },
      signal,
    }),
  );
  const reason = spec.refused?.(answer, kept);
  if (reason) return refuse(job, session, reason);
  await markJobDone(job.id);
  const user = useAuthStore.getState().claims?.sub;
  if (spec.cache && user && answer && currentSession() === session)
    await writeCached(`${user}|${spec.cache(payload)}`, JSON.stringify(answer));
}

/** True when there may be more to send: one drain ends after fifty. */
async function sendBatch(): Promise<boolean> {
  for (let sent = 0; sent < BATCH; sent++) {
    const session = currentSession();
    const [job] = await pendingJobs(1); // asked each time: workspaces take jobs back, and users change
    if (!job) return false;
    if (currentSession() !== session) continue;
    try {
      await send(job, session).catch((e) => {
        if (!isPermanent(e)) throw e;
        return refuse(job, session, reasonOf(job, e));
      });
    } catch (e) {
      await recordJobRetry(job.id, (e as Error)?.message || String(e));
      return false;
    }
  }
  return true;
}

let running: Promise<boolean> | null = null;

/** One at a time: a second one would send the same writes beside it. */
const drain = () => {
  running ??= sendBatch().finally(() => {
    running = null;
    return refreshSyncCounts();
  });
  return running;
};

/** Sends the queued writes, oldest first, one at a time. A write that cannot reach the server holds up the later ones. */
export async function drainOutbox() {
  if (!running) await drain();
}

/** The same until nothing is left, or something doesn't get through. */
export async function drainAll() {
  await running;
  while (await drain());
}

let reading: Promise<void> | null = null;

/** Sends everything again, also what the server refused before, and reads the catalogue anew. */
export async function syncNow() {
  await retryFailedJobs();
  await drainOutbox();
  reading ??= refreshCatalog().finally(() => {
    reading = null;
  });
  await reading; // pressed twice, it is one download
}

/** Downloads, then writes unless another company has taken over the phone meanwhile. Never fails: the store says why. */
async function refresh(download: () => Promise<() => Promise<void>>) {
  const scope = currentScope();
  const started = Date.now();
  patch({ syncing: true, error: null });
  try {
    const write = await download();
    await exclusive(async () => {
      if (!scope || currentScope() !== scope || (await getMeta('scope')) !== scope) return;
      await write();
      // Never later than the server's own time: what changes after it is asked for next.
      await setMeta('last_catalog_sync', new Date(started - clockAhead()).toISOString());
    });
  } catch (e) {
    patch({ error: (e as Error)?.message || String(e) });
  }
  await refreshSyncCounts().catch(() => {});
  patch({ syncing: false });
}

export const refreshCatalog = () =>
  refresh(async () => {
    const [products, categories] = await Promise.all([fetchProducts(), fetchCategories()]);
    return async () => {
      await replaceProducts(products);
      await replaceCategories(categories);
    };
  });

const refreshCatalogChanges = (since: number) =>
  refresh(async () => {
    const changedSince = fetchProductsChangedSince(new Date(since - OVERLAP).toISOString());
    const [products, categories] = await Promise.all([changedSince, fetchCategories()]);
    return async () => {
      await upsertProducts(products);
      await replaceCategories(categories);
    };
  });

export async function refreshCatalogIfStale(maxAge: number) {
  await refreshSyncCounts().catch(() => {}); // before the first count the catalogue would look empty
  const { lastCatalogSyncAt, productCount } = useSyncStore.getState();
  const since = Date.parse(lastCatalogSyncAt ?? '');
  const age = Date.now() - since;
  const usable = productCount > 0 && age >= 0; // a refresh in the future: the phone's clock was set back
  if (usable && age < maxAge) return;
  if (usable && age < CHANGES_UP_TO) await refreshCatalogChanges(since);
  else await refreshCatalog();
}

import { getDb, type Statements } from './db';
import { pathId } from './paths';
import { currentScope, inScope } from './scope';
import { type Claims, hasPerm, useAuthStore } from './session';

export type OutboxJob = {
  id: string;
  kind: string;
  payload: string;
  status: 'pending' | 'done' | 'failed';
  attempts: number;
  last_error: string | null;
  created_at: string;
  /** The id of the user whose work it is; the empty text when nobody knows. */
  author: string;
};

type Payload = Record<string, unknown>;

/** Why the server has not taken a write: its own words, or a code with what belongs to it. */
export type Refused = string | ({ code: string } & Record<string, unknown>);

/** The code of a write that may be booked, when the server does not tell this user. Sent again, it is not asked about. */
export const MAYBE_BOOKED = 'maybe_booked';

/** What is stored of a refusal, as it was given. */
export function readRefused(stored: string): Refused {
  try {
    const told = JSON.parse(stored);
    return typeof told?.code === 'string' ? told : stored;
  } catch {
    return stored;
  }
}

/** How a job of one kind becomes a request. */
export type JobSpec = {
  method: 'POST' | 'PUT' | 'PATCH';
  path: (p: Payload) => string;
  body?: (p: Payload) => unknown;
  headers?: (p: Payload) => Record<string, string>;
  /** The reason, when the server turned the write down inside a successful answer, or has booked it in another way. */
  refused?: (answer: unknown, kept?: Kept) => Refused | null;
  /** The path whose offline copy the answer becomes. */
  cache?: (p: Payload) => string;
  /** A refusal is kept with its code and all that belongs to it, for a workspace whose texts name that. */
  explained?: boolean;
};

/** What only the phone needs to know of a queued write: it lies in the payload under `kept` and is not sent along. */
export type Kept = {
  /** Whose work it is: it goes out in his session only. */
  by?: string;
  name?: string;
  /** For whoever reads of it later: the customer, the number of the order. */
  about?: string;
  /** What was on the server before a first try whose answer was lost. A refusal settles that. */
  before?: unknown;
  /** What the user saw when he changed it. It is asked about each time before the write is sent. */
  saw?: unknown;
  /** The money that he took for it. */
  taken?: number;
};

/** What a workspace is asked about its own queued writes. Without an answer from the server they wait. */
export type JobCare = {
  /** Before one is sent that may have been booked: whether it is. */
  isBooked?: (write: Payload, before: unknown) => Promise<boolean>;
  /** Before one is sent that would replace something: why not, when a colleague has changed that meanwhile. */
  isOvertaken?: (write: Payload, saw: unknown) => Promise<Refused | null>;
  /** After a refusal: whether the server has the work all the same. The write then goes, unless there is a reason to tell. */
  isSettled?: (write: Payload, kept: Kept) => Promise<boolean | Refused>;
};
/** By the kind of the write. The workspaces put theirs in when the app starts. */
export const jobCare: Partial<Record<string, JobCare>> = {};

const id = (value: unknown) => pathId(String(value));

function syncRejected(answer: unknown): string | null {
  const result = (answer as { results?: { status?: string; conflict_reason?: string | null }[] } | undefined)
    ?.results?.[0];
  if (!result) return 'no_result';
  if (result.status !== 'rejected') return null;
  return result.conflict_reason || 'rejected';
}

type SoldBefore = { doc_no?: string | null; customer_name?: string | null; tenders?: { type: string }[] };
/** What waits here was paid at once. If the server has the sale with a debt, an earlier try on account had reached it. */
export function soldOnAccount(answer: unknown): Refused | null {
  const { doc_no, customer_name, tenders } = (answer ?? {}) as SoldBefore;
  if (!tenders?.some(({ type }) => type.endsWith('credit'))) return null;
  return { code: 'sold_on_account', doc_no, customer_name };
}

type Delivered = { amount_to_collect?: string | number | null; paid_with?: string | null };
/** The courier took what his phone showed. If the office has changed the order since, the books say that he took another sum. */
export function otherAmount(answer: unknown, taken?: number): Refused | null {
  const { amount_to_collect, paid_with } = (answer ?? {}) as Delivered;
  const due = Number(amount_to_collect);
  if (taken === undefined || amount_to_collect == null || due === taken) return null;
  if (due === 0 && paid_with) return null; // it is paid, so nothing is left to collect
  return { code: 'other_amount', taken, due };
}

const post = (path: (p: Payload) => string): JobSpec => ({ method: 'POST', path });
const syncUpload: JobSpec = { ...post(() => '/sync/upload'), refused: syncRejected };
const courier = (action: string) => ({
  ...post((p) => `/courier/orders/${id(p.order_id)}/${action}`),
  explained: true,
});
const salesOrder = (p: Payload) => `/sales-orders/${id(p.order_id)}`;
const operation = (p: Payload) => `/manufacturing/shopfloor/work-orders/${id(p.wo_id)}`;

export const JOB_REGISTRY: Partial<Record<string, JobSpec>> = {
  create_sale: { ...post(() => '/sales'), refused: soldOnAccount, explained: true },
  shift_open: syncUpload,
  shift_close: syncUpload,
  cash_adjustment: syncUpload,
  create_customer_request: post(() => '/field/customer-requests'),
  order_edit: { method: 'PUT', path: salesOrder, cache: salesOrder, explained: true },
  field_payment: post(() => '/field-payments'),
  courier_depart: courier('depart'),
  courier_delivered: { ...courier('delivered'), refused: (answer, kept) => otherAmount(answer, kept?.taken) },
  courier_returned: courier('returned'),
  fa_count_scan: { ...post((p) => `/fixed-assets/counts/${id(p.count_id)}/scan`), explained: true },
  floor_action: {
    ...post((p) => `${operation(p)}/${id(p.action)}`),
    cache: operation,
    explained: true,
    body: (p) => p.body,
    headers: (p): Record<string, string> => (p.operator_token ? { 'X-Operator-Token': String(p.operator_token) } : {}),
  },
  avto_timer: { ...post((p) => `/avto/mechanic/jobs/${id(p.job_id)}/${id(p.action)}`), explained: true },
  avto_inspection: {
    method: 'PATCH',
    path: (p) => `/avto/service/orders/${id(p.wo_id)}/inspection/${id(p.item_id)}`,
    explained: true,
  },
};

// The status index serves this form; "not done" would read every row, with its signatures.
const UNSENT = "status IN ('pending', 'failed')";
// Booked, only with another sum: whoever did it has to read so, and nothing is left to send.
const BOOKED = `ifnull(last_error, '') LIKE '{"code":"other_amount"%'`;
// By the order of storing, not by the time: the phone's clock may have been set back meanwhile.
const NEWEST = 'ORDER BY rowid DESC';

const me = () => useAuthStore.getState().claims?.sub ?? '';
let last = me(); // whose session may just have ended while he was storing something
useAuthStore.subscribe(() => {
  last = me() || last;
});
/** One's own work, and what was stored before the phone noted whose it is. */
const OWN = "author IN ('', ?)";

/** The user's name, as the home screen last had it. */
async function myName(tx: Statements, user: string) {
  const home = "SELECT body ->> '$.user.name' AS name FROM read_cache WHERE key = ?";
  const row = await tx.first<{ name: string | null }>(home, `${user}|/mobile/home`).catch(() => null);
  return row?.name ?? undefined;
}

const insert = async (tx: Statements, by: string, jobId: string, kind: string, payload: object, status = 'pending') => {
  const kept: Kept = { ...(payload as { kept?: Kept }).kept, by, name: await myName(tx, by) };
  await tx.run(
    'INSERT INTO outbox (id, kind, payload, status, created_at) VALUES (?, ?, ?, ?, ?)',
    jobId,
    kind,
    JSON.stringify({ ...payload, kept }),
    status,
    new Date().toISOString(),
  );
};

type Also = (tx: Statements) => Promise<unknown>;

/** The user who acts now. A write that is stored only after a try names him: by then a colleague may have signed in. */
export const actingUser = () => last;

/** Stores a write for later, and in the same step what `also` stores. Both then survive the end of the app. */
export async function enqueueJob(jobId: string, kind: string, payload: object, also?: Also, author = last) {
  await inScope(async (tx) => {
    const tried = await tx.run("UPDATE outbox SET status = 'pending' WHERE id = ? AND status = 'sending'", jobId);
    if (tried.changes === 0) await insert(tx, author, jobId, kind, payload);
    await also?.(tx);
  });
}

/**
 * Stores a write that is tried on the server first, so that it outlives the app. Nobody sees it until `enqueueJob` lets it wait,
 * for want of an answer, or the next start does. After an answer `forgetTried` removes it.
 */
export const storeTried = (jobId: string, kind: string, payload: object, author = last) =>
  inScope((tx) => insert(tx, author, jobId, kind, payload, 'sending')).catch(() => {}); // a full phone sends all the same
/** Sent once more, it does no harm. */
export const forgetTried = (jobId: string) =>
  getDb()
    .then((db) => db.run("DELETE FROM outbox WHERE id = ? AND status = 'sending'", jobId))
    .catch(() => {});

/** Puts a new job in the place of one that has become out of date; neither both nor none is ever stored. */
export async function replaceJob(oldId: string, jobId: string, kind: string, payload: object) {
  const author = last;
  await inScope(async (tx) => {
    await tx.run('DELETE FROM outbox WHERE id = ?', oldId);
    await insert(tx, author, jobId, kind, payload);
  });
}

/** What may be sent now, oldest first: nothing while the phone still holds the data of another company. */
export async function pendingJobs(limit = 50): Promise<OutboxJob[]> {
  const [user, scope] = [me(), currentScope()];
  return (await getDb()).all(
    // Found in the index alone: sorted with all they hold, their photos would be read each time.
    `SELECT * FROM outbox WHERE rowid IN (
       SELECT rowid FROM outbox
       WHERE status = 'pending' AND ${OWN} AND (SELECT value FROM meta WHERE key = 'scope') = ?
       ORDER BY rowid LIMIT ?
     ) ORDER BY rowid`,
    user,
    scope,
    limit,
  );
}

export async function countUnsynced(): Promise<number> {
  const user = me();
  const count = `SELECT count(*) AS n FROM outbox WHERE ${UNSENT} AND ${OWN}`;
  return (await (await getDb()).first<{ n: number }>(count, user))?.n ?? 0;
}

export async function markJobDone(jobId: string) {
  // Tokens, signatures and photos have served their purpose and need not lie on the phone.
  const gone = ['operator_token', 'signature_png', 'photo', 'photo_base64', 'payment.signature_png'];
  await (await getDb()).run(
    `UPDATE outbox SET status = 'done', last_error = NULL,
       payload = json_remove(payload, ${gone.map((key) => `'$.${key}'`).join(', ')})
     WHERE id = ?`,
    jobId,
  );
}

/** `sent`: the payload that was refused. One that has been changed meanwhile, as by an operator's new pass, goes out again. */
export async function markJobFailed(jobId: string, reason: Refused, sent: string | null = null) {
  const db = await getDb();
  await db.run(
    `UPDATE outbox SET status = 'failed', attempts = attempts + 1, last_error = ?,
       payload = json_remove(payload, '$.kept.before')
     WHERE id = ? AND payload = ifnull(?, payload)`,
    typeof reason === 'string' ? reason : JSON.stringify(reason),
    jobId,
    sent,
  );
}

/** What waits about one record is about another one from now on. */
export async function readdressJobs(kind: string, from: string, to: string, also?: Also) {
  await inScope(async (tx) => {
    await tx.run(
      "UPDATE outbox SET payload = replace(payload, ?, ?) WHERE kind = ? AND status <> 'done'",
      from,
      to,
      kind,
    );
    await also?.(tx);
  });
}

export async function recordJobRetry(jobId: string, message: string) {
  const db = await getDb();
  await db.run('UPDATE outbox SET attempts = attempts + 1, last_error = ? WHERE id = ?', message, jobId);
}

export async function retryFailedJobs() {
  const user = me();
  // What may be booked is sent again only by who has decided so.
  await (await getDb()).run(
    `UPDATE outbox SET status = 'pending' WHERE status = 'failed' AND ${OWN} AND NOT ${BOOKED} AND last_error IS NOT ?`,
    user,
    JSON.stringify({ code: MAYBE_BOOKED }),
  );
}

/** Only this one: what has been entered anew meanwhile must not go out a second time. */
export async function retryJob(jobId: string) {
  const user = me();
  await (await getDb()).run(
    `UPDATE outbox SET status = 'pending' WHERE status = 'failed' AND ${OWN} AND id = ?`,
    user,
    jobId,
  );
}

/** The newest write that has failed, for whatever reason. */
export async function latestFailure(): Promise<OutboxJob | null> {
  const user = me();
  const newest = `SELECT max(rowid) FROM outbox WHERE ${UNSENT} AND ${OWN} AND last_error IS NOT NULL`;
  return (await getDb()).first(`SELECT * FROM outbox WHERE rowid = (${newest})`, user);
}

const PATIENCE = 4; // tries, one every 15 seconds

/** What somebody has to know of: refused writes, and those that don't get through although there is a network. */
export async function stuckJobs(kinds: readonly string[], online: boolean): Promise<OutboxJob[]> {
  const user = me();
  return (await getDb()).all(
    `SELECT * FROM outbox WHERE ${UNSENT} AND ${OWN} AND kind IN (SELECT value FROM json_each(?))
       AND last_error IS NOT NULL AND (status = 'failed' OR attempts >= ?) ${NEWEST}`,
    user,
    JSON.stringify(kinds),
    online ? PATIENCE : Number.MAX_SAFE_INTEGER,
  );
}

export async function unsyncedJobs(kind: string): Promise<OutboxJob[]> {
  const user = me();
  return (await getDb()).all(`SELECT * FROM outbox WHERE kind = ? AND ${UNSENT} AND ${OWN} ${NEWEST}`, kind, user);
}

/** An operator's new pass serves what he has done here before, also what was refused only because the old one had run out. */
export async function renewPass(operator: string, token: string) {
  const user = me();
  await (await getDb()).run(
    `UPDATE outbox SET status = 'pending', last_error = NULL, payload = json_set(payload, '$.operator_token', ?)
     WHERE kind = 'floor_action' AND ${UNSENT} AND ${OWN} AND payload ->> '$.operator_id' = ?
       AND payload ->> '$.operator_token' IS NOT NULL
       AND (status = 'pending' OR last_error LIKE '{"code":"operator_pass_%')`,
    token,
    user,
    operator,
  );
}

export type JobAbout = Pick<OutboxJob, 'id' | 'kind' | 'status' | 'last_error'> & {
  about: string;
  name: string | null;
};
/**
 * Of these kinds: what they are about, the field `key` of their payload, and what it is called, without reading their
 * photos. Oldest first.
 */
export async function unsyncedAbout(kinds: readonly string[], key: string): Promise<JobAbout[]> {
  const user = me();
  return (await getDb()).all(
    `SELECT id, kind, status, last_error, json_extract(payload, ?) AS about,
       json_extract(payload, '$.kept.about') AS name FROM outbox
     WHERE ${UNSENT} AND ${OWN} AND kind IN (SELECT value FROM json_each(?))
       AND json_extract(payload, ?) IS NOT NULL ORDER BY rowid`,
    `$.${key}`,
    user,
    JSON.stringify(kinds),
    `$.${key}`,
  );
}

export async function orderEditJob(orderId: string): Promise<OutboxJob | null> {
  const user = me();
  return (await getDb()).first(
    `SELECT * FROM outbox WHERE kind = 'order_edit' AND ${UNSENT} AND ${OWN}
       AND json_extract(payload, '$.order_id') = ? ${NEWEST} LIMIT 1`,
    user,
    orderId,
  );
}

/** Only one's own, but for who looks after the users: what a colleague never comes back for can be entered by hand. */
export async function dropJob(jobId: string) {
  const [user, all] = [me(), canDiscardAll(useAuthStore.getState().claims)];
  await (await getDb()).run(`DELETE FROM outbox WHERE id = ? AND (${OWN} OR ?)`, jobId, user, Number(all));
}
export const canDiscardAll = (claims: Claims | null) => hasPerm(claims, 'admin.users.manage');

/** Whether a job of one of these kinds still waits for its turn. */
export async function isPending(...kinds: string[]): Promise<boolean> {
  const user = me();
  const waiting = `SELECT 1 FROM outbox WHERE status = 'pending' AND ${OWN}
    AND kind IN (SELECT value FROM json_each(?)) LIMIT 1`;
  return (await (await getDb()).first(waiting, user, JSON.stringify(kinds))) !== null;
}

// ---------------------------------------------------------------- what colleagues have left on this phone

const OTHERS = "author NOT IN ('', ?)";

/** It waits until its author signs in here again. */
export type LeftWork = { author: string; name: string | null; count: number };
export async function leftByOthers(): Promise<LeftWork[]> {
  const user = me();
  return (await getDb()).all(
    `SELECT author, max(payload ->> '$.kept.name') AS name, count(*) AS count FROM outbox
     WHERE ${UNSENT} AND NOT ${BOOKED} AND ${OTHERS} GROUP BY author ORDER BY min(rowid)`,
    user,
  );
}

export const leftBy = async (author: string): Promise<OutboxJob[]> =>
  (await getDb()).all(`SELECT * FROM outbox WHERE ${UNSENT} AND NOT ${BOOKED} AND author = ? ORDER BY rowid`, author);

/** Whether the server lacks something of these kinds that colleagues have done on this phone. */
export async function othersLack(...kinds: string[]): Promise<boolean> {
  const user = me();
  const left = `SELECT 1 FROM outbox WHERE ${UNSENT} AND ${OTHERS} AND kind IN (SELECT value FROM json_each(?)) LIMIT 1`;
  return (await (await getDb()).first(left, user, JSON.stringify(kinds))) !== null;
}

/** Whoever has done it: what somebody owes falls by it. */
export const pendingOfAll = async (kind: string): Promise<OutboxJob[]> =>
  (await getDb()).all("SELECT * FROM outbox WHERE kind = ? AND status = 'pending'", kind);

import { ApiError, post } from '@/core/api';
import {
  actingUser,
  enqueueJob,
  forgetTried,
  isPending,
  type Kept,
  type Refused,
  storeTried,
  unsyncedJobs,
} from '@/core/outbox';
import { pathId } from '@/core/paths';
import { queue } from '@/core/queue';
import { sameFields } from '@/core/sameFields';
import { hasPerm, useAuthStore } from '@/core/session';
import { sameCompany } from '@/core/stored';
import { drainAll } from '@/core/sync';
import { refreshSyncCounts } from '@/core/syncStore';
import { timeLimit, within } from '@/core/timeLimit';
import { i18n } from '@/i18n/i18n';
import { randomUUID } from '@/platform/device';
import { avtoErr } from './errors';
import { fetchInspected } from './inspection';
import { type AvtoMechanicDay, fetchMyJobs } from './mechanic';
import { type InspectionChange, patchInspection, TIMER_BECOMES, type TimerAction } from './serviceOrders';

/*
 * What works at the car without a network: the timer of a job and the inspection. Each action is tried on the server first.
 * Without an answer it is stored, and the sync engine sends it later. One after another: the next one is sent when the one
 * before is answered or stored, and none overtakes what still waits.
 */

export type OfflineSaveResult<A = unknown> =
  { kind: 'done'; data: A } | { kind: 'rejected'; message: string } | { kind: 'queued' };

const KINDS = ['avto_timer', 'avto_inspection'] as const;
type Kind = (typeof KINDS)[number];
const ANSWER = 20_000;
const QUEUE = 4_000;
const SILENCE = 15_000;
let silentUntil = 0; // when a connection hangs, the next actions are stored at once: the app may be ended any time

type Action<A> = {
  kind: Kind;
  /** What is stored when there is no answer. */
  write: TimerWrite | InspectionWrite;
  /** For whoever reads of it later. */
  about?: string;
  /** What it replaces. */
  saw?: InspectionChange;
  /** One of them is needed. */
  rights: string[];
  send: (signal: AbortSignal) => Promise<A>;
  /** How things stand, when they are by now as the action wants them: an earlier try may have reached the server. */
  there: () => Promise<A | null>;
};

export type TimerWrite = { job_id: string; action: TimerAction; at: string };
export type InspectionWrite = { wo_id: string; item_id: string } & Partial<{ status: string; value: string | null }>;

const inTurn = queue();
/** A refusal judges the action, but for one of the session: then nothing is known. */
const isJudged = (e: unknown): e is ApiError => e instanceof ApiError && e.status < 500 && e.status !== 401;

async function attempt<A>(
  { send, there }: Action<A>,
  by: string,
  keep: () => Promise<OfflineSaveResult<A>>,
): Promise<OfflineSaveResult<A>> {
  const start = Date.now();
  const noteSilence = () => {
    if (Date.now() - start >= QUEUE) silentUntil = Date.now() + SILENCE;
  };
  if (actingUser() !== by) return keep();
  if (await isPending(...KINDS).catch(() => false)) {
    if (start < silentUntil) return keep();
    await within(QUEUE, drainAll()).catch(() => {}); // it may be on its way already
    noteSilence();
    if (actingUser() !== by || (await isPending(...KINDS))) return keep();
  }
  try {
    return { kind: 'done', data: await timeLimit(ANSWER, send) };
  } catch (e) {
    if (!isJudged(e)) {
      noteSilence();
      return keep();
    }
    const data = e.status === 409 ? await within(QUEUE, there()).catch(() => null) : null;
    return data ? { kind: 'done', data } : { kind: 'rejected', message: avtoErr(e) };
  }
}

/** Goes by how things are at the press: a colleague who signs in before it is sent or stored does not do it in his name. */
function act<A>(action: Action<A>): Promise<OfflineSaveResult<A>> {
  const { kind, write, about, saw, rights } = action;
  const [by, check] = [actingUser(), sameCompany()];
  const mayWait = hasPerm(useAuthStore.getState().claims, ...rights);
  const kept: Kept = { about, saw };
  const job = [randomUUID(), kind, { ...write, kept }] as const;
  const keep = async (): Promise<OfflineSaveResult<A>> => {
    check();
    if (!mayWait) return { kind: 'rejected', message: i18n.t('mobile.common.no_right') };
    await enqueueJob(...job, undefined, by);
    refreshSyncCounts().catch(() => {});
    return { kind: 'queued' };
  };
  const stored = mayWait && storeTried(...job, by); // also as long as it waits for its turn
  return inTurn(async () => {
    await stored;
    return attempt(action, by, keep).finally(() => forgetTried(job[0]));
  });
}

// ---------------------------------------------------------------- the timer

async function dayWhere({ job_id, action }: Pick<TimerWrite, 'job_id' | 'action'>): Promise<AvtoMechanicDay | null> {
  const day = await fetchMyJobs();
  return day.jobs.some(({ id, work_status }) => id === job_id && work_status === TIMER_BECOMES[action]) ? day : null;
}

/**
 * Starts, pauses or finishes a mechanic's own job. Done, it gives his day as it is now. `about` names the job, `at` is the time
 * of the press.
 */
export const runTimer = (job: string, action: TimerAction, about?: string, at = new Date().toISOString()) => {
  const write: TimerWrite = { job_id: job, action, at };
  return act<AvtoMechanicDay>({
    kind: 'avto_timer',
    write,
    about,
    rights: ['avto.mechanic'],
    send: (signal) => post(`/avto/mechanic/jobs/${pathId(job)}/${action}`, {}, { signal }),
    there: () => dayWhere(write),
  });
};

// ---------------------------------------------------------------- the inspection

async function lineWhere({ wo_id, item_id, ...change }: InspectionWrite) {
  const order = await fetchInspected(wo_id);
  const line = order.inspection.find(({ id }) => id === item_id);
  return line && sameFields(line, change) ? line : null;
}

type About = { /** Names the order and the line. */ about?: string; saw?: InspectionChange };

/** Changes a line of the checklist. `saw` is what stood there. */
export const saveInspection = (order: string, line: string, change: InspectionChange, { about, saw }: About = {}) => {
  const write: InspectionWrite = { wo_id: order, item_id: line, ...change };
  return act<unknown>({
    kind: 'avto_inspection',
    write,
    about,
    saw,
    rights: ['avto.mechanic', 'avto.service'],
    send: async (signal) => (await patchInspection(order, line, change, signal)) ?? {},
    there: () => lineWhere(write),
  });
};

// ---------------------------------------------------------------- what waits on the phone

/** The timers that the server does not know of yet, the oldest first: they are laid over what it tells. */
export const waitingTimers = async (): Promise<TimerWrite[]> =>
  (await unsyncedJobs('avto_timer'))
    .filter(({ status }) => status === 'pending')
    .reverse()
    .map(({ payload }) => JSON.parse(payload));
/**
 * What the server tells, with the timers that it does not know of. It is asked again when one was sent meanwhile: laid over an
 * answer that has it already, its time would count twice.
 */
export async function withWaiting<T>(read: () => Promise<T>): Promise<{ answer: T; waiting: TimerWrite[] }> {
  for (;;) {
    const waiting = await waitingTimers();
    const answer = await read();
    const still = new Set((await waitingTimers()).map(({ at }) => at));
    if (waiting.every(({ at }) => still.has(at))) return { answer, waiting };
  }
}
/** The changes of one order's checklist that the server does not have, the oldest first. */
export const unsentInspection = async (order: string) =>
  (await unsyncedJobs('avto_inspection')).reverse().flatMap(({ payload, status }) => {
    const { wo_id, item_id, kept: _, ...change } = JSON.parse(payload) as InspectionWrite & { kept: Kept };
    return wo_id === order ? { line: item_id, change: change as InspectionChange, refused: status === 'failed' } : [];
  });

/** What a colleague has found while this finding waited is newer, and stays. */
export async function findingIsOvertaken(write: Record<string, unknown>, saw: unknown): Promise<Refused | null> {
  const { wo_id, item_id, ...change } = write as InspectionWrite;
  const now = (await fetchInspected(wo_id)).inspection.find(({ id }) => id === item_id);
  if (!now || sameFields(now, change) || sameFields(now, saw as object)) return null;
  return { code: 'newer_finding', ...('status' in change ? { status: now.status } : { value: now.value }) };
}

/** A refused action that has happened all the same, by an earlier try whose answer was lost, is no conflict. */
export const mechanicActionIsSettled = async (kind: string, write: Record<string, unknown>): Promise<boolean> =>
  (await (kind === 'avto_timer' ? dayWhere(write as TimerWrite) : lineWhere(write as InspectionWrite))) !== null;

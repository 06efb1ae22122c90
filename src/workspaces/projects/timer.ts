import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';

/** The time on a project that the signed-in user is measuring. */
export type ProjectTimer = { started_at: string; project_name?: string | null; note?: string | null };

const PATH = '/projects/time/timer';
/** Null: none runs. */
export const fetchTimer = async (signal?: AbortSignal) => (await api<ProjectTimer | null>(PATH, { signal })) ?? null;

export type TimerInput = { project_id: string; task_id: string | null; note: string | null; billable: boolean };
const start = changesState({
  kind: 'project_timer_start',
  decides: false,
  of: ({ body }: { body: TimerInput; project: string | null }) => body.project_id,
  read: (_, signal) => fetchTimer(signal),
  reached: (running, { body, project }) =>
    running !== null && (running.note ?? null) === body.note && (running.project_name ?? null) === project,
  send: ({ body }, signal) => post<unknown>(`${PATH}/start`, body, { signal }),
});
/** A running timer tells its project by the name only. */
export const startTimer = (body: TimerInput, project: string | null) => start({ body, project });

/** The server writes the time into the timesheet. After a lost answer it isn't known how many hours. */
export const stopTimer = changesState({
  kind: 'project_timer',
  decides: false,
  of: ({ started_at }: ProjectTimer) => started_at,
  read: (_, signal) => fetchTimer(signal),
  reached: (running, { started_at }) => running?.started_at !== started_at,
  send: (_, signal) => post<{ hours: Amount }>(`${PATH}/stop`, undefined, { signal }),
});

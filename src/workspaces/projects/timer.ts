import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { errorIn } from '@/ui/errors';

const refused = errorIn('prj.errors');
export const projectErr = (e: unknown, action?: string) => refused(e, action, 'mobile.crm.load_error');

/** The time on a project that the signed-in user is measuring. */
export type ProjectTimer = { started_at: string; project_name?: string | null; note?: string | null };

const PATH = '/projects/time/timer';
/** Null: none runs. */
export const fetchTimer = async (signal?: AbortSignal) => (await api<ProjectTimer | null>(PATH, { signal })) ?? null;

/** The server writes the time into the timesheet. */
export const stopTimer = changesState({
  kind: 'project_timer',
  decides: false,
  of: ({ started_at }: ProjectTimer) => started_at,
  read: (_, signal) => fetchTimer(signal),
  reached: (running, { started_at }) => running?.started_at !== started_at,
  send: (_, signal) => post<{ hours: number | string }>(`${PATH}/stop`, undefined, { signal }),
});

import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState, changesTotals } from '@/core/booked';
import { query } from '@/core/paths';
import { sumQty } from '@/ui/numbers';

export type WeekState = 'empty' | 'draft' | 'submitted' | 'returned' | 'approved' | 'billed';
export type ProjectName = { id: string; name: string; doc_no: string | null };
/** A week's hours on a project or on one of its tasks. */
export type PrjWeekRow = {
  project_id: string | null;
  project_name: string | null;
  task_id: string | null;
  task_title: string | null;
  change_id: string | null;
  billable: boolean;
  note: string | null;
  /** From Monday on. */
  hours: Amount[];
  /** It can't be changed any more. */
  locked: boolean;
  status?: WeekState | null;
  return_reason?: string | null;
};
/** The time of one day. */
export type PrjTimeEntry = {
  id: string;
  work_date: string;
  project_name: string | null;
  task_id: string | null;
  note: string | null;
  hours: Amount;
  billable: boolean;
  /** The entry that this one corrects. */
  correction_of: string | null;
};
export type PrjWeek = {
  /** Its Monday. */
  week_start: string;
  state: WeekState;
  total: Amount;
  /** On which time can be booked. */
  projects: ProjectName[];
  rows: PrjWeekRow[];
  /** What can only be corrected. */
  locked_entries: PrjTimeEntry[];
};

const PATH = '/projects/time';
export const fetchWeek = (week_start: string, signal?: AbortSignal) =>
  api<PrjWeek>(`${PATH}/week${query({ week_start })}`, { signal });

export type SentRow = Pick<PrjWeekRow, 'project_id' | 'task_id' | 'change_id' | 'billable' | 'note'> & {
  hours: string[];
};
/** Replaces all rows that are not locked: sent twice, it is the same week. */
export const saveWeek = (week_start: string, rows: SentRow[]) =>
  put<PrjWeek>(`${PATH}/week`, { week_start, rows } satisfies object);
export const submitWeek = changesState({
  kind: 'project_week',
  decides: false,
  of: (week_start: string) => week_start,
  read: fetchWeek,
  reached: (there) => there?.state === 'submitted',
  send: (week_start, signal) => post<unknown>(`${PATH}/submit`, { week_start }, { signal }),
});

type Correction = { week_start: string; entry_id: string; hours: string; note: string };
export const addCorrection = changesTotals({
  kind: 'project_correction',
  of: ({ week_start }: Correction) => week_start,
  read: fetchWeek,
  totals: ({ total, rows }) => {
    const written = sumQty(rows.flatMap(({ locked, hours }) => (locked ? [] : hours))); // a save changes these
    return { total: Number(total) - written };
  },
  change: ({ hours }) => ({ total: Number(hours) }),
  send: ({ week_start: _, ...body }, signal) => post<unknown>(`${PATH}/correction`, body, { signal }),
});

/** What somebody has worked on a project in a week and wants approved. */
export type PrjApproval = {
  project_id: string;
  user_id: string;
  week_start: string;
  user_name: string | null;
  project_name: string | null;
  hours: Amount;
  billable: Amount;
  entries: PrjTimeEntry[];
};
export const fetchApprovals = (signal?: AbortSignal) => api<PrjApproval[]>(`${PATH}/approvals`, { signal });

type Decision = Pick<PrjApproval, 'project_id' | 'user_id' | 'week_start'> & {
  approve: boolean;
  reason: string | null;
};
const isOf =
  (sent: Pick<PrjApproval, 'project_id' | 'user_id' | 'week_start'>) =>
  (one: PrjApproval): boolean =>
    String(one.project_id) === sent.project_id &&
    String(one.user_id) === sent.user_id &&
    one.week_start === sent.week_start;
/** True. After a lost answer null: it is decided, but nobody knows how. */
export const decideWeek = changesState({
  kind: 'project_time_decision',
  decides: true,
  of: ({ project_id, user_id, week_start }: Decision) => ({
    ...{ id: `${project_id}/${user_id}/${week_start}`, project_id },
    ...{ user_id, week_start },
  }),
  read: async (of, signal) => (await fetchApprovals(signal)).find(isOf(of)) ?? null,
  reached: (there) => there === null,
  send: async (body, signal) => {
    await post(`${PATH}/decide`, body, { signal });
    return true;
  },
});

export const TIME_GROUPS = ['project', 'person', 'week'] as const;
export type TimeGroup = (typeof TIME_GROUPS)[number];
export type PrjTimeReport = {
  rows: {
    key: string;
    /** Of a week its Monday. */
    label: string | null;
    hours: Amount;
    billable: Amount;
    billable_share: number;
    approved: Amount;
    pending: Amount;
  }[];
  /** Who has not written all weeks, by their Mondays. */
  gaps: { user_id: string; name: string | null; missing_weeks: string[]; unapproved_weeks: string[] }[];
};
export const fetchTimeReport = (filter: { group: TimeGroup; date_from: string; date_to: string }) =>
  api<PrjTimeReport>(`${PATH}/report${query(filter)}`);

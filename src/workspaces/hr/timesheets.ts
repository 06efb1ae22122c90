import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState } from '@/core/booked';
import { monthPath, pathId, query, yearMonth } from '@/core/paths';
import type { Tone } from '@/ui/theme';
import type { DayKind } from './calendar';
import type { Finding } from './errors';

// Months are texts YYYY-MM.

export const TS_TONE = {
  NOT_STARTED: 'grey',
  DRAFT: 'grey',
  SUBMITTED: 'orange',
  RETURNED: 'red',
  APPROVED: 'green',
  LOCKED: 'blue',
  REOPENED: 'purple',
} as const satisfies Record<string, Tone>;
export type TimesheetStatus = keyof typeof TS_TONE;

export const WORK_TYPES = ['ONSHORE', 'REMOTE', 'BUSINESS_TRIP', 'NON_WORKING'] as const;
export type WorkType = (typeof WORK_TYPES)[number];
export type PeriodStatus = 'OPEN' | 'LOCKED';

export type TimesheetEntry = {
  work_type: WorkType;
  /** By category, such as ONSHORE_HOURS. */
  quantities: Record<string, { quantity: Amount }>;
  note?: string | null;
  /** "RETURNED" when the reviewer wants the day corrected. */
  approval_state?: string | null;
  return_reason?: string | null;
};
export type TimesheetDay = {
  date: string;
  kind: DayKind;
  /** The employee's schedule expects work. */
  scheduled: boolean;
  expected_hours: Amount;
  calendar_norm: Amount;
  leave?: { type: string; half_day: boolean } | null;
  trip_no?: string | null;
  /** This user may change it now. */
  editable: boolean;
  entry?: TimesheetEntry | null;
};
export type Timesheet = {
  /** None before it has begun. */
  timesheet_id?: string | null;
  employee_name: string;
  status: TimesheetStatus;
  period_status: PeriodStatus;
  return_reason?: string | null;
  overtime_rounding_minutes: number;
  totals: Record<string, Amount | null>;
  findings: (Finding & { blocking: boolean })[];
  days: TimesheetDay[];
};
/** A changed day as it is sent. */
export type DayInput =
  | { date: string; clear: true }
  | { date: string; work_type: WorkType; quantities: Record<string, string>; note: string | null };

/** Without an employee it is the signed-in one's own. */
export type SheetOf = { employee: string | null; month: string };
const SHEETS = '/hr/timesheets';
const at = ({ employee, month }: SheetOf, end = '') =>
  `${employee === null ? '/hr/my/timesheet' : `${SHEETS}/${pathId(employee)}`}/${monthPath(month)}${end}`;
const keyed = ({ employee, month }: SheetOf) => ({ id: `${employee ?? 'own'} ${month}`, employee, month });

export const fetchTimesheet = (of: SheetOf, signal?: AbortSignal) => api<Timesheet>(at(of), { signal });
/** Sent again it says the same. */
export const saveDays = (of: SheetOf, days: readonly DayInput[]) => put<Timesheet>(at(of, '/days'), { days });
/** Fills the empty days as the employee's schedule has them; done twice it does no harm. */
export const fillDays = (employee: string, month: string) =>
  post<Timesheet & { filled?: number }>(at({ employee, month }, '/fill-from-schedule'));

const submit = changesState({
  kind: 'timesheet_submission',
  decides: true,
  of: (sent: SheetOf & { comment: string }) => keyed(sent),
  read: fetchTimesheet,
  reached: (there) => there?.status === 'SUBMITTED',
  send: ({ comment, ...of }, signal) =>
    post<Timesheet>(at(of, '/submit'), { confirmed: true, comment: comment || undefined }, { signal }),
});
export const submitTimesheet = (of: SheetOf, comment = '') => submit({ ...of, comment: comment.trim() });

const recall = changesState({
  kind: 'timesheet_recall',
  decides: false,
  of: (month: string) => keyed({ employee: null, month }),
  read: fetchTimesheet,
  reached: (there) => there?.status === 'DRAFT',
  send: (month, signal) => post<Timesheet>(at({ employee: null, month }, '/recall'), undefined, { signal }),
});
/** Takes one's own month back while nobody has decided about it. */
export const recallTimesheet = (month: string) => recall(month);

// ---------------------------------------------------------------- what the reviewer decides

export type SheetDecision =
  | { action: 'approve' }
  | { action: 'return'; dates: readonly string[]; reason: string }
  | { action: 'reject' | 'reopen'; reason: string };
const isReturned = ({ days }: Timesheet, dates: readonly string[]) =>
  days.every(({ date, entry }) => !dates.includes(date) || entry?.approval_state === 'RETURNED');
const REACHED: Record<SheetDecision['action'], readonly TimesheetStatus[]> = {
  approve: ['APPROVED', 'LOCKED'],
  return: ['RETURNED'],
  reject: ['RETURNED', 'DRAFT'],
  reopen: ['REOPENED'],
};
const decide = changesState({
  kind: 'timesheet_decision',
  decides: true,
  of: ({ employee, month }: { id: string; employee: string; month: string; decision: SheetDecision }) =>
    keyed({ employee, month }),
  read: fetchTimesheet,
  reached: (there, { decision }) =>
    !!there &&
    REACHED[decision.action].includes(there.status) &&
    (decision.action === 'approve' || !there.return_reason || there.return_reason === decision.reason) &&
    (decision.action !== 'return' || isReturned(there, decision.dates)),
  send: ({ id, decision: { action, ...body } }, signal) =>
    post<unknown>(`${SHEETS}/${pathId(id)}/${action}`, action === 'approve' ? undefined : body, { signal }),
});
/** `id`: the `timesheet_id`. Some answers are the new timesheet: read it again. */
export const decideTimesheet = (id: string, employee: string, month: string, decision: SheetDecision) =>
  decide({ id, employee, month, decision });

// ---------------------------------------------------------------- everybody's month

export type BoardRow = {
  employee_id: string;
  employee_name: string;
  employee_no?: string | null;
  status: TimesheetStatus;
  timesheet_id?: string | null;
  totals: Record<string, Amount | null>;
  submitted_at?: string | null;
  warnings?: string | null;
};
export type TimesheetBoard = {
  rows: BoardRow[];
  counts: Partial<Record<TimesheetStatus, number>>;
  period_status: PeriodStatus;
  can_lock: boolean;
  /** It can't be locked yet; the text itself is not shown. */
  cannot_lock_reason?: string | null;
  undecided?: number | null;
};
export const fetchTimesheetBoard = (month: string, signal?: AbortSignal) =>
  api<TimesheetBoard>(SHEETS + query(yearMonth(month)), { signal });

export type BulkApproval = { approved: unknown[]; skipped: unknown[]; board?: TimesheetBoard | null };
const isDecided = ({ rows }: TimesheetBoard, ids: readonly string[]) =>
  ids.every((id) => REACHED.approve.includes(rows.find((row) => row.timesheet_id === id)?.status as never));
const approveAll = changesState({
  kind: 'timesheet_approvals',
  decides: true,
  of: ({ month }: { ids: readonly string[]; month: string }) => ({ id: month }),
  read: ({ id }, signal) => fetchTimesheetBoard(id, signal),
  reached: (board, { ids }) => !!board && isDecided(board, ids),
  send: ({ ids, month }, signal) =>
    post<BulkApproval>(`${SHEETS}/bulk-approve`, { ids, ...yearMonth(month) }, { signal }),
});
export async function approveTimesheets(ids: readonly string[], month: string): Promise<BulkApproval> {
  const answer = await approveAll({ ids, month });
  return !answer || 'rows' in answer ? { approved: [...ids], skipped: [], board: answer } : answer;
}

export type PeriodAction = 'lock' | 'unlock';
const turn = changesState({
  kind: 'timesheet_period',
  decides: true,
  of: ({ month }: { month: string; action: PeriodAction; reason: string }) => ({ id: month }),
  read: ({ id }, signal) => fetchTimesheetBoard(id, signal),
  reached: (board, { action }) => board?.period_status === (action === 'lock' ? 'LOCKED' : 'OPEN'),
  send: ({ month, action, reason }, signal) =>
    post<unknown>(`/hr/timesheet-periods/${monthPath(month)}/${action}`, { reason }, { signal }),
});
/** Locked, the month's approved timesheets stay as they are for the payroll. */
export const turnPeriod = (month: string, action: PeriodAction, reason: string) => turn({ month, action, reason });

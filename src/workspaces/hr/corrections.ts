import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { monthPath, pathId } from '@/core/paths';
import type { WorkType } from './timesheets';

/** What an employee wants changed in a day that is approved already. */
export type TimesheetCorrection = {
  id: string;
  employee_name: string;
  work_date: string;
  requested_entry?: { work_type?: WorkType | null; quantities?: Record<string, Amount> | null } | null;
  reason: string;
};
const PATH = '/hr/timesheet-corrections';
/** Those that nobody has decided about. */
export const fetchCorrections = (signal?: AbortSignal) =>
  api<TimesheetCorrection[]>(`${PATH}?status=PENDING`, { signal });

export type CorrectionInput = {
  date: string;
  reason: string;
  /** Of the same day. */
  entry: { date: string; work_type: WorkType; quantities: Record<string, string> };
};
/** For the signed-in employee. A second one does no harm. */
export const requestCorrection = (month: string, body: CorrectionInput) =>
  post<unknown>(`/hr/my/timesheet/${monthPath(month)}/corrections`, body);

const decide = changesState({
  kind: 'timesheet_correction',
  decides: true,
  of: ({ id }: { id: string; approve: boolean }) => id,
  read: async (id, signal) => (await fetchCorrections(signal)).some((one) => one.id === id),
  reached: (isOpen) => !isOpen,
  send: ({ id, approve }, signal) => post<unknown>(`${PATH}/${pathId(id)}/decide`, { approve }, { signal }),
});
/** After a lost answer it is only known that somebody has decided, not how: say no more than that. */
export const decideCorrection = (id: string, approve: boolean) => decide({ id, approve });

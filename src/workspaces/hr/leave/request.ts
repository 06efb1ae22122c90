import type { LeaveRequestInput } from '../leaveRequests';
import type { LeaveType } from '../leaveTypes';

/** Days that nobody has touched are empty, and become today. */
export const START = { employee: '', type: '', start: '', end: '', half: false, previous: false, reason: '' };
export type RequestForm = typeof START;

/** The days that the form shows: the last one is never before the first. */
export function daysOf({ start, end, half }: RequestForm, today: string) {
  const first = start || today;
  const last = end || today;
  return { first, last: half || last < first ? first : last };
}

/** The last day goes along with the first where it would be before it, and with half a day. */
export const withStart = (form: RequestForm, start: string, today: string): Partial<RequestForm> =>
  form.half || start > daysOf(form, today).last ? { start, end: start } : { start };
export const withHalf = ({ start, end }: RequestForm, half: boolean): Partial<RequestForm> => ({
  half,
  end: half ? start : end,
});
/** Some types are taken by whole days only. */
export const withType = (form: RequestForm, type: LeaveType | undefined): Partial<RequestForm> => ({
  type: type?.id ?? '',
  half: form.half && type?.allow_half_day !== false,
});

/** `own`: the signed-in employee asks. */
export function bodyOf(form: RequestForm, own: boolean, today: string): LeaveRequestInput {
  const { first, last } = daysOf(form, today);
  return {
    employee_id: own ? null : form.employee,
    leave_type_id: form.type,
    start_date: first,
    end_date: last,
    half_day: form.half,
    use_previous_periods: !own && form.previous,
    reason: form.reason.trim() || null,
  };
}

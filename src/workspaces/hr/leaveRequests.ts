import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { joined } from '@/ui/format';
import type { Tone } from '@/ui/theme';
import { ownFilter } from './own';

export const LEAVE_STATUSES = ['pending', 'approved', 'rejected', 'cancelled'] as const;
export type LeaveStatus = (typeof LEAVE_STATUSES)[number];
export const LEAVE_TONE: Record<LeaveStatus, Tone> = {
  pending: 'orange',
  approved: 'green',
  rejected: 'red',
  cancelled: 'grey',
};

export type LeaveRequest = {
  id: string;
  request_no?: string | null;
  employee_id: string;
  employee_name: string;
  leave_type_id: string;
  leave_type_name: string;
  leave_type_color?: string | null;
  start_date: string;
  end_date: string;
  half_day: boolean;
  total_days?: Amount | null;
  status: LeaveStatus;
  reason?: string | null;
  reviewer_notes?: string | null;
  cancel_reason?: string | null;
  /** The years that the days are taken from; "RELEASED" no longer counts. */
  allocations?: { entitlement_year: number; days: Amount; status: string }[] | null;
};

const PATH = '/hr/leave-requests';
export type LeaveFilter = { status?: LeaveStatus; year?: number; employee_id?: string };
export const fetchLeaveRequests = ({ status, year, employee_id }: LeaveFilter, signal?: AbortSignal) =>
  api<LeaveRequest[]>(PATH + query({ status, year, employee_id }), { signal });
export const fetchOwnLeaveRequests = async (signal?: AbortSignal) => fetchLeaveRequests(await ownFilter(), signal);

export type LeaveRequestInput = {
  /** Null: the signed-in one. */
  employee_id: string | null;
  leave_type_id: string;
  start_date: string;
  /** The same as the first for half a day. */
  end_date: string;
  half_day: boolean;
  use_previous_periods: boolean;
  reason: string | null;
};
export type LeavePreview = {
  days: Amount;
  /** By the year that they are taken from. */
  portions: { year: number; days: Amount; available_before: Amount; available_after: Amount }[];
  /** What keeps the request from being accepted. */
  problems: { code: string; message: string }[];
};
export const previewLeave = (body: LeaveRequestInput) => post<LeavePreview>(`${PATH}/preview`, body);

export const submitLeave = createsRecord({
  kind: 'leave_request',
  forOne: true,
  of: ({ employee_id }: LeaveRequestInput) => employee_id ?? 'own',
  list: (employee, signal) =>
    employee === 'own' ? fetchOwnLeaveRequests(signal) : fetchLeaveRequests({ employee_id: employee }, signal),
  same: (there, { leave_type_id, start_date, end_date, half_day }) =>
    sameFields(there, { leave_type_id, start_date, end_date, half_day }),
  name: ({ request_no, leave_type_name, employee_name }) => joined(request_no ?? leave_type_name, employee_name),
  send: (body, signal) => post<unknown>(PATH, body, { signal }),
});

export type LeaveAction = 'approve' | 'reject' | 'cancel' | 'cancel-approved';
const TO: Record<LeaveAction, LeaveStatus> = {
  approve: 'approved',
  reject: 'rejected',
  cancel: 'cancelled',
  'cancel-approved': 'cancelled',
};
/** What each sends of the note. */
const BODY: Record<LeaveAction, (note: string) => object | undefined> = {
  approve: () => ({}),
  reject: (note) => ({ notes: note || null }),
  cancel: () => undefined,
  'cancel-approved': (note) => ({ reason: note }),
};
type Review = { id: string; employee: string; action: LeaveAction; note: string };
const review = changesState({
  kind: 'leave_review',
  decides: true,
  of: ({ id, employee }: Review) => ({ id, employee }),
  read: async ({ id, employee }, signal) =>
    (await fetchLeaveRequests({ employee_id: employee }, signal)).find((one) => one.id === id) ?? null,
  reached: (there, { action, note }) =>
    there?.status === TO[action] &&
    (action !== 'reject' || (there.reviewer_notes ?? '') === note) &&
    (action !== 'cancel-approved' || there.cancel_reason === note),
  send: ({ id, action, note }, signal) =>
    post<unknown>(`${PATH}/${pathId(id)}/${action}`, BODY[action](note), { signal }),
});
export const reviewLeave = ({ id, employee_id }: LeaveRequest, action: LeaveAction, note = '') =>
  review({ id, employee: employee_id, action, note: note.trim() });

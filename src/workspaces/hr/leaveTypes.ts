import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

export const LEAVE_CATEGORIES = ['PAID', 'UNPAID', 'MEDICAL', 'EDUCATIONAL', 'STATUTORY', 'FAMILY'] as const;
export type LeaveTypeInput = {
  code: string | null;
  name: string;
  category: (typeof LEAVE_CATEGORIES)[number];
  paid: boolean;
  /** #RRGGBB */
  color: string;
  is_active: boolean;
  /** Null: no balance is kept. */
  annual_entitlement_days: Amount | null;
  accrues_monthly: boolean;
  monthly_accrual_days: Amount | null;
  /** Null: all of it goes into the next year. */
  carry_forward_limit_days: Amount | null;
  carry_forward_expiry_months: number | null;
  /** Days inside a leave that don't count. */
  exclude_weekends: boolean;
  exclude_holidays: boolean;
  negative_balance_allowed: boolean;
  max_negative_days: Amount | null;
  max_consecutive_days: number | null;
  /** Each year has a balance of its own, and the oldest is used first. */
  keep_balances_by_year: boolean;
  /** More days from so many years of work on. */
  seniority_brackets: { min_years: Amount; days: Amount }[] | null;
  allow_half_day: boolean;
};
export type LeaveType = LeaveTypeInput & { id: string };

const PATH = '/hr/leave-types';
/** The inactive ones too. */
export const fetchLeaveTypes = (signal?: AbortSignal) => api<LeaveType[]>(PATH, { signal });
/** What the signed-in employee may ask for. */
export const fetchMyLeaveTypes = () => api<LeaveType[]>('/hr/my/leave-types');

const createLeaveType = createsRecord({
  kind: 'leave_type',
  of: (_: LeaveTypeInput) => 'all',
  list: (_, signal) => fetchLeaveTypes(signal),
  same: sameFields,
  send: (body, signal) => post<unknown>(PATH, body, { signal }),
});
/** Without an id a new one. */
export const saveLeaveType = savesRecord(createLeaveType, (id, body) => put<unknown>(`${PATH}/${pathId(id)}`, body));
/** Adds those of the Azerbaijani labour law that are not there yet, and tells how many. */
export const seedLeaveTypes = async () => (await post<{ created: number }>(`${PATH}/seed-az`)).created;

import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import type { Gender } from './employees';

/** The days of one kind of leave that somebody has in a year. */
export type LeaveBalance = {
  id: string;
  leave_type_id: string;
  leave_type_name: string;
  leave_type_color?: string | null;
  year: number;
  entitlement_days: Amount;
  carried_forward_days: Amount;
  adjustment_days: Amount;
  used_days: Amount;
  /** Asked for, and not decided or not taken yet. */
  reserved_days: Amount;
  /** Paid out. */
  compensated_days: Amount;
  available: Amount;
  /** How the entitlement was made up: for `formatBasis`. */
  entitlement_basis?: string | null;
};
export type YearBalance = Pick<
  LeaveBalance,
  'id' | 'leave_type_name' | 'year' | 'entitlement_days' | 'used_days' | 'compensated_days' | 'available'
>;
/** One movement of a balance. */
export type LeaveMovement = {
  id: string;
  effective_date: string;
  tx_type: string;
  /** Above 0 it adds days. */
  amount: Amount;
  year: number;
  available_after: Amount;
  source_ref?: string | null;
  source_type?: string | null;
  notes?: string | null;
};

const PATH = '/hr/leave-balances';
export const fetchLeaveBalances = (employee_id: string, year: number) =>
  api<LeaveBalance[]>(PATH + query({ employee_id, year }));
/** By the working year in which the days were earned. */
export const fetchBalancesByYear = (employee_id: string) =>
  api<YearBalance[]>(`${PATH}/by-year${query({ employee_id })}`);
/** Of all years. */
export const fetchLeaveLedger = (employee_id: string, leave_type_id: string, signal?: AbortSignal) =>
  api<LeaveMovement[]>(`/hr/leave-ledger${query({ employee_id, leave_type_id })}`, { signal });

type Correction = { employee_id: string; leave_type_id: string; year: number; reason: string };
const of = ({ employee_id, leave_type_id }: Correction) => ({ id: employee_id, type: leave_type_id });
const list = ({ id, type }: { id: string; type: string }, signal: AbortSignal) => fetchLeaveLedger(id, type, signal);

/** `days` with a sign: below 0 it takes some away. */
export const adjustLeave = createsRecord({
  kind: 'leave_adjustment',
  of: (sent: Correction & { days: string }) => of(sent),
  list,
  noMoney: true,
  same: (there, { year, days }) => sameFields(there, { tx_type: 'ADJUSTMENT', year, amount: days }),
  send: (body, signal) => post<unknown>(`${PATH}/adjust`, body, { signal }),
});
/** However many there were, so many are available now. */
export const setAvailableLeave = createsRecord({
  kind: 'leave_available',
  of: (sent: Correction & { available: string }) => of(sent),
  list,
  noMoney: true,
  same: (there, { year, available }) => sameFields(there, { year, available_after: available }),
  send: (body, signal) => put<unknown>(`${PATH}/set-available`, body, { signal }),
});

// ---------------------------------------------------------------- jobs for everybody

export type LeaveJobResult = {
  /** Nothing was written. */
  dry_run: boolean;
  /** Every key but `employee_id` is a column. */
  rows: Record<string, unknown>[];
};
/** Adds a month's days, `month` as YYYY-MM. Done twice it does no harm. */
export const accrueLeave = (month: string, dry_run: boolean) =>
  post<LeaveJobResult>(
    `/hr/leave/accrual${query({ year: month.slice(0, 4), month: Number(month.slice(5, 7)), dry_run })}`,
  );

const yearEnd = (closing_year: number, dry_run: boolean, signal?: AbortSignal) =>
  post<LeaveJobResult>(`/hr/leave/year-end${query({ closing_year, dry_run })}`, undefined, { signal });
/** Shows what the end of the year would carry over and let expire. */
export const tryYearEnd = (year: number) => yearEnd(year, true);
const listed = ({ rows }: LeaveJobResult) => rows.map((row) => `${row.employee_id} ${row.leave_type}`);
const endYear = changesState({
  kind: 'leave_year_end',
  decides: false,
  of: ({ year }: { year: number; listed: string[] }) => ({ id: String(year), year }),
  read: ({ year }, signal) => yearEnd(year, true, signal),
  // A trial lists nothing more of what it listed just before.
  reached: (trial, { listed: before }) => {
    const left = new Set(trial ? listed(trial) : []);
    return before.length > 0 && !before.some((one) => left.has(one));
  },
  send: ({ year }, signal) => yearEnd(year, false, signal),
  limit: 60_000,
  goesOn: () => true,
});
/** Carries a year's days over. After a lost answer: what its trial had listed. */
export async function closeLeaveYear(year: number): Promise<LeaveJobResult> {
  const trial = await tryYearEnd(year);
  const answer = (await endYear({ year, listed: listed(trial) })) as LeaveJobResult;
  return answer.dry_run ? { ...trial, dry_run: false } : answer;
}

// ---------------------------------------------------------------- what the yearly days are made up of

export const LEAVE_BASE_CATEGORIES = ['WORKER', 'SPECIALIST', 'PEDAGOGICAL_42', 'PEDAGOGICAL_56', 'DISABLED'] as const;
export type EligibilityInput = {
  /** Null: the days of the leave type itself. */
  leave_base_category: (typeof LEAVE_BASE_CATEGORIES)[number] | null;
  /** Years with other employers. */
  prior_experience_years: Amount;
  leave_children_under_14: number;
  leave_disabled_child: boolean;
  leave_single_father: boolean;
  leave_extra_days: Amount;
  leave_extra_reason: string | null;
};
export type LeaveEligibility = EligibilityInput & {
  gender?: Gender | null;
  /** The annual leave; none when the company has no such type. */
  leave_type_id?: string | null;
  leave_type_name?: string | null;
  year: number;
  total: Amount;
  parts: { code: string; days: Amount; detail?: string | null }[];
  experience_years: Amount;
  first_leave_from?: string | null;
};
const eligibility = (employee: string) => `/hr/employees/${pathId(employee)}/leave-eligibility`;
export const fetchEligibility = (employee: string) => api<LeaveEligibility>(eligibility(employee));
export const saveEligibility = (employee: string, body: EligibilityInput) =>
  put<LeaveEligibility>(eligibility(employee), body);

import type { Amount } from '@/core/amount';
import { api, del, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { type EmploymentStatus, type EmploymentType, type Hidden, withNewStaff } from './employees';

// The dated records of an employee: each is in force from its day, and the server keeps their history.

/** Without an end it is in force until further notice. */
type Dated = { id: string; effective_from: string; effective_to?: string | null };

export type Salary = Dated & { monthly_base_salary: Hidden; reason?: string | null };
export type Contract = {
  id: string;
  contract_no: string;
  contract_type: EmploymentType;
  status: 'DRAFT' | 'ACTIVE' | 'EXPIRED' | 'RENEWED' | 'TERMINATED';
  start_date: string;
  end_date?: string | null;
  probation_end_date?: string | null;
  notice_period_days: number;
  signed_at?: string | null;
  notes?: string | null;
};
export type ComponentMethod = 'FIXED_AMOUNT' | 'PERCENT_OF_BASE';
export type AssignedComponent = Dated & {
  component_name?: string | null;
  component_code?: string | null;
  kind?: 'EARNING' | 'DEDUCTION' | null;
  method: ComponentMethod;
  amount: Hidden;
  /** A fraction: 0.155 is 15.5 %. */
  percent: Hidden;
};
export type StaffAccount = {
  id: string;
  bank_name: string;
  iban: string;
  swift_bic?: string | null;
  /** What of the pay goes there, in percent. */
  split_percent: Amount;
  is_primary: boolean;
  active: boolean;
};
export const SCHEDULE_TYPES = ['FIXED', 'SHIFT', 'FLEXIBLE'] as const;
export type WorkSchedule = Dated & {
  schedule_code: string;
  name?: string | null;
  schedule_type: (typeof SCHEDULE_TYPES)[number];
  /** Seven of "1" and "0", Monday first. */
  work_days: string;
  work_start?: string | null;
  work_end?: string | null;
  break_minutes: number;
  standard_hours_day: Amount;
  /** Without it the working calendar's norm counts. */
  standard_hours_month?: Amount | null;
};
export const WEEKDAYS = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const;
export type Weekday = (typeof WEEKDAYS)[number];
export const REDUCED_CATEGORIES = ['PREGNANCY', 'CHILD_UNDER_18_MONTHS', 'OTHER'] as const;
export type ReducedTime = Dated & {
  category: (typeof REDUCED_CATEGORIES)[number];
  weekly_hours_limit: Amount;
  feeding_breaks: boolean;
  children_under_18_months?: number | null;
  break_minutes_per_3h?: number | null;
  order_no?: string | null;
  order_date?: string | null;
} & Partial<Record<`daily_norm_${Weekday}`, Amount | null>>;
export type Alimony = Dated & {
  alimony_type: 'PERCENTAGE' | 'FIXED';
  /** A fraction. */
  rate?: Amount | null;
  fixed_amount: Hidden;
  order_reference?: string | null;
  order_date?: string | null;
  issuing_authority?: string | null;
  recipient_name?: string | null;
};
export type StatusRow = Dated & { status: EmploymentStatus; reason?: string | null };

/** The kinds, as the addresses of the screens call them. */
export type RecordOf = {
  compensation: Salary;
  contracts: Contract;
  components: AssignedComponent;
  bank: StaffAccount;
  schedule: WorkSchedule;
  reduced: ReducedTime;
  alimony: Alimony;
  status: StatusRow;
};
export type RecordKind = keyof RecordOf;
const LISTS: Record<RecordKind, string> = {
  compensation: 'compensation',
  contracts: 'contracts',
  components: 'components',
  bank: 'bank-accounts',
  schedule: 'work-schedules',
  reduced: 'reduced-working-time',
  alimony: 'alimony',
  status: 'status-history',
};
const at = (employee: string, end: string) => `/hr/employees/${pathId(employee)}/${end}`;
export const fetchRecords = <K extends RecordKind>(kind: K, employee: string, signal?: AbortSignal) =>
  api<RecordOf[K][]>(at(employee, LISTS[kind]), { signal });

type Added = { employee: string; body: object };
const adds = (kind: RecordKind) =>
  createsRecord({
    kind: `employee_${kind}`,
    of: ({ employee }: Added) => employee,
    list: (employee, signal) => fetchRecords(kind, employee, signal),
    same: (there, { body }) => sameFields(there, body),
    send: ({ employee, body }, signal) =>
      post<unknown>(kind === 'status' ? `/employees/${pathId(employee)}/status` : at(employee, LISTS[kind]), body, {
        signal,
      }),
  });
const ADDS = Object.fromEntries((Object.keys(LISTS) as RecordKind[]).map((kind) => [kind, adds(kind)]));
/** A new record of a kind; a new status changes the employee's. */
export function addRecord(kind: RecordKind, employee: string, body: object) {
  const work = ADDS[kind]({ employee, body });
  return kind === 'status' ? withNewStaff(work) : work;
}

type Row = { id: string; employee: string };
/** How a record ends or goes, by a list that shows it. */
const ends = <K extends RecordKind, B = undefined>(
  kind: K,
  reached: (there: RecordOf[K] | null, body: B) => boolean,
  send: (id: string, body: B, signal: AbortSignal) => Promise<unknown>,
) => {
  const end = changesState({
    kind: `employee_${kind}_end`,
    decides: true,
    of: ({ id, employee }: Row & { body: B }) => ({ id, employee }),
    read: async ({ id, employee }, signal) =>
      (await fetchRecords(kind, employee, signal)).find((one) => one.id === id) ?? null,
    reached: (there, { body }) => reached(there, body),
    send: ({ id, body }, signal) => send(pathId(id), body, signal),
  });
  return (employee: string, id: string, body: B) => end({ id, employee, body });
};
const isGone = (there: unknown) => there === null;
const drop = (list: string) => (id: string, _: unknown, signal: AbortSignal) =>
  del<void>(`/hr/${list}/${id}`, undefined, { signal });
const closes = (list: string) => (id: string, effective_to: string, signal: AbortSignal) =>
  post<unknown>(`/hr/${list}/${id}/end`, { effective_to }, { signal });

const DROPS = {
  compensation: ends('compensation', isGone, drop('compensation')),
  bank: ends('bank', (there) => !there?.active, drop('bank-accounts')),
  schedule: ends('schedule', isGone, drop('work-schedules')),
  reduced: ends('reduced', isGone, drop('reduced-working-time')),
};
/** Deletes a record; a bank account stays in the list and is no longer used. */
export const deleteRecord = (kind: keyof typeof DROPS, employee: string, id: string) =>
  DROPS[kind](employee, id, undefined);

const isOver = (there: { effective_to?: string | null } | null, day: string) => there?.effective_to === day;
const ENDS = {
  components: ends('components', isOver, closes('component-assignments')),
  alimony: ends('alimony', isOver, closes('alimony')),
};
/** The last day on which it is in force. */
export const endRecord = (kind: keyof typeof ENDS, employee: string, id: string, day: string) =>
  ENDS[kind](employee, id, day);

export const terminateContract = ends(
  'contracts',
  (there, body: { end_date: string; reason: string }) =>
    there?.status === 'TERMINATED' && there.end_date === body.end_date,
  (id, body, signal) => post<unknown>(`/hr/contracts/${id}/terminate`, body, { signal }),
);

// ---------------------------------------------------------------- vacation that is paid out

export type UnusedVacation = {
  id: string;
  period_year: number;
  period_month: number;
  days: Amount | null;
  average_daily?: Amount | null;
  gross_amount: Hidden;
  /** False: only the gross amount was entered, and it is paid outside the payroll. */
  paid_by_payroll: boolean;
  /** The days taken from each year's balance. */
  balance_allocation?: Record<string, Amount> | null;
};
const UNUSED = 'unused-vacation';
export const fetchUnusedVacation = (employee: string, signal?: AbortSignal) =>
  api<UnusedVacation[]>(at(employee, UNUSED), { signal });
/** The record of a month, YYYY-MM: there is one at most. */
export const unusedOf = (rows: readonly UnusedVacation[], month: string) =>
  rows.find(
    (row) => row.period_year * 12 + row.period_month === Number(month.slice(0, 4)) * 12 + Number(month.slice(5)),
  );
const monthOf = (employee: string, month: string) =>
  at(employee, `${UNUSED}/${Number(month.slice(0, 4))}/${Number(month.slice(5, 7))}`);

export type UnusedInput =
  | { days: string; leave_type_id: string | null; deduct_balance: boolean; note: string | null }
  | { gross_amount: string; note: string | null };
type OfMonth = { employee: string; month: string };
const place = ({ employee, month }: OfMonth) => ({ id: `${employee} ${month}`, employee, month });
const readMonth = async ({ employee, month }: OfMonth, signal: AbortSignal) =>
  unusedOf(await fetchUnusedVacation(employee, signal), month) ?? null;

const saveMonth = changesState({
  kind: 'unused_vacation',
  forOne: true,
  decides: true,
  of: (sent: OfMonth & { body: UnusedInput }) => place(sent),
  read: readMonth,
  reached: (there, { body }) => there !== null && there.paid_by_payroll === 'days' in body && sameFields(there, body),
  send: ({ employee, month, body }, signal) => put<unknown>(monthOf(employee, month), body, { signal }),
});
/** Replaces the month's record, should there be one: ask first. */
export const saveUnusedVacation = (employee: string, month: string, body: UnusedInput) =>
  saveMonth({ employee, month, body });

const deleteMonth = changesState({
  kind: 'unused_vacation_deletion',
  decides: true,
  of: (sent: OfMonth) => place(sent),
  read: readMonth,
  reached: isGone,
  send: ({ employee, month }, signal) => del<void>(monthOf(employee, month), undefined, { signal }),
});
export const deleteUnusedVacation = (employee: string, month: string) => deleteMonth({ employee, month });

import { api, post } from '@/core/api';
import { changesState, createsRecord, deletesRecord } from '@/core/booked';
import { monthPath, pathId, query, yearMonth } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { fetchEmployee, type Hidden } from '@/workspaces/hr/employees';

// What the office enters between two payroll runs. Months are texts YYYY-MM.

/** The lists tell only the name of the person whose id was sent. */
const isOf = async (name: string, employee: string, signal: AbortSignal) =>
  (await fetchEmployee(employee, signal)).name === name;

// ---------------------------------------------------------------- amounts of one month

export const COMPONENTS = ['EXTRA', 'OTHER_DEDUCTION', 'LIFE_INSURANCE', 'VACATION_OVERRIDE', 'SICK_OVERRIDE'] as const;
export type PayrollInput = {
  id: string;
  employee_name: string;
  component: string;
  label?: string | null;
  amount: Hidden;
  /** Only those entered by hand ("MANUAL") can be deleted. */
  source: string;
};
const INPUTS = '/hr/payroll/inputs';
export const fetchInputs = (month: string, signal?: AbortSignal) =>
  api<PayrollInput[]>(INPUTS + query(yearMonth(month)), { signal });

export type InputDraft = {
  employee_id: string;
  component: (typeof COMPONENTS)[number];
  amount: string;
  label: string | null;
};
const add = createsRecord({
  kind: 'payroll_input',
  decides: true,
  of: ({ month }: { month: string; draft: InputDraft }) => month,
  list: fetchInputs,
  same: async (there, { draft: { employee_id, ...draft } }, signal) =>
    sameFields(there, draft) && isOf(there.employee_name, employee_id, signal),
  name: ({ employee_name, label }) => [employee_name, label].filter(Boolean).join(' · '),
  send: ({ month, draft }, signal) =>
    post<unknown>(INPUTS, { ...draft, ...yearMonth(month), reason: null }, { signal }),
});
export const addInput = (month: string, draft: InputDraft) => add({ month, draft });
const removeInput = deletesRecord(
  'payroll_input_deletion',
  ({ month }: { id: string; month: string }, signal) => fetchInputs(month, signal),
  INPUTS,
);
export const deleteInput = (id: string, month: string) => removeInput({ id, month });

// ---------------------------------------------------------------- loans

export type PayrollLoan = {
  id: string;
  loan_no: string;
  employee_name: string;
  status: string;
  principal: Hidden;
  /** Each month. */
  installment: Hidden;
  /** The first month, as the server writes it. */
  start: string;
  balance: Hidden;
  installments?: { period: string; amount: Hidden; paid_amount: Hidden; status: string }[] | null;
};
const LOANS = '/hr/loans';
export const fetchLoans = (signal?: AbortSignal) => api<PayrollLoan[]>(LOANS, { signal });

export type LoanInput = { employee_id: string; principal: string; installment: string; start: string };
export const createLoan = createsRecord({
  kind: 'payroll_loan',
  decides: true,
  of: ({ employee_id }: LoanInput) => employee_id,
  list: (_, signal) => fetchLoans(signal),
  same: async (there, { employee_id, principal, installment }, signal) =>
    sameFields(there, { principal, installment }) && isOf(there.employee_name, employee_id, signal),
  name: ({ loan_no, employee_name }) => `${loan_no} · ${employee_name}`,
  send: ({ start, ...body }, signal) => {
    const { year, month } = yearMonth(start);
    return post<unknown>(LOANS, { ...body, start_year: year, start_month: month }, { signal });
  },
});

type Ended = { id: string; reason: string };
const writeOff = changesState({
  kind: 'payroll_loan_write_off',
  decides: true,
  of: ({ id }: Ended) => id,
  read: async (id, signal) => (await fetchLoans(signal)).find((one) => one.id === id) ?? null,
  reached: (there) => there?.status === 'WRITTEN_OFF',
  send: ({ id, reason }, signal) => post<unknown>(`${LOANS}/${pathId(id)}/write-off`, { reason }, { signal }),
});
export const writeOffLoan = (id: string, reason: string) => writeOff({ id, reason });

// ---------------------------------------------------------------- differences of earlier months

export type RetroAdjustment = {
  id: string;
  employee_name: string;
  /** The month that it corrects. */
  original: string;
  component: string;
  /** Below 0 it is held back. */
  difference: Hidden;
  reason: string;
  status: string;
  /** The month in which it is paid. */
  settled_into?: string | null;
};
const RETROS = '/hr/retro-adjustments';
export const fetchRetros = (signal?: AbortSignal) => api<RetroAdjustment[]>(RETROS, { signal });

export type RetroPreview = { ok: boolean; gross_difference: Hidden; net_difference: Hidden; reason?: string | null };
/** What the month would come to if it were calculated today. */
export const previewRetro = (employee: string, month: string) =>
  api<RetroPreview>(`${RETROS}/preview/${pathId(employee)}/${monthPath(month)}`);

export type RetroInput = { employee_id: string; month: string; component: string; difference: string; reason: string };
export const createRetro = createsRecord({
  kind: 'retro_adjustment',
  decides: true,
  of: ({ employee_id }: RetroInput) => employee_id,
  list: (_, signal) => fetchRetros(signal),
  same: async (there, { employee_id, month, component, difference, reason }, signal) =>
    sameFields(there, { original: month, component, difference, reason }) &&
    isOf(there.employee_name, employee_id, signal),
  name: ({ employee_name, component }) => `${employee_name} · ${component}`,
  send: ({ month, ...body }, signal) => post<unknown>(RETROS, { ...body, ...yearMonth(month) }, { signal }),
});

type Retro = { id: string; status: 'SETTLED' | 'CANCELLED'; month?: string; reason?: string };
const end = changesState({
  kind: 'retro_adjustment_end',
  decides: true,
  of: ({ id }: Retro) => id,
  read: async (id, signal) => (await fetchRetros(signal)).find((one) => one.id === id) ?? null,
  reached: (there, { status, month }) =>
    there?.status === status && (!month || !there.settled_into || there.settled_into.includes(month)),
  send: ({ id, month, reason }, signal) =>
    month
      ? post<unknown>(`${RETROS}/${pathId(id)}/settle`, yearMonth(month), { signal })
      : post<unknown>(`${RETROS}/${pathId(id)}/cancel`, { reason }, { signal }),
});
export const settleRetro = (id: string, month: string) => end({ id, status: 'SETTLED', month });
export const cancelRetro = (id: string, reason: string) => end({ id, status: 'CANCELLED', reason });

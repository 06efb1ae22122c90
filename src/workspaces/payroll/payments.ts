import type { Amount } from '@/core/amount';
import { api, fetchAllPages, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { fetchEmployees } from '@/core/company/employees';
import type { PayAccount } from '@/core/company/payAccounts';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { i18n } from '@/i18n/i18n';
import { monthLabel } from '@/ui/days';
import { joined } from '@/ui/format';
import { numberOf, sumMoney } from '@/ui/numbers';
import type { Hidden } from '@/workspaces/hr/employees';

// Salaries and advances that the office pays out of one of the company's accounts. Months are texts YYYY-MM.

export type SalaryAdvance = {
  id: string;
  employee_id: string;
  employee_name?: string | null;
  amount: Amount;
  advance_date: string;
  account: string;
  note?: string | null;
  status: 'outstanding' | 'settled';
};
const ADVANCES = '/employee-advances';
/** All of them: an old one may still be open. */
export const fetchAdvances = () => fetchAllPages<SalaryAdvance>(ADVANCES, 200);

export type AdvanceInput = {
  employee_id: string;
  amount: number;
  advance_date: string;
  account: PayAccount;
  location_id: string;
  note: string | null;
};
export const createAdvance = createsRecord({
  kind: 'salary_advance',
  forOne: true,
  decides: true,
  of: ({ employee_id }: AdvanceInput) => employee_id,
  list: async (employee) => (await fetchAdvances()).filter((one) => one.employee_id === employee),
  same: (there, { amount, advance_date, account }) => sameFields(there, { amount, advance_date, account }),
  name: ({ employee_name }) => employee_name ?? '',
  send: (body, signal) => post<unknown>(ADVANCES, body, { signal }),
});

const settle = changesState({
  kind: 'salary_advance_settlement',
  decides: true,
  of: (id: string) => id,
  read: async (id) => (await fetchAdvances()).find((one) => one.id === id) ?? null,
  reached: (there) => there?.status === 'settled',
  send: (id, signal) => post<unknown>(`${ADVANCES}/${pathId(id)}/settle`, undefined, { signal }),
});
export const settleAdvance = (id: string) => settle(id);

// ---------------------------------------------------------------- salaries

export type SalaryPayment = {
  id: string;
  employee_id: string;
  period: string;
  amount: Amount;
  account: string;
  created_at: string;
};
const PAYMENTS = '/salary-payments';
const fetchNewest = async (signal?: AbortSignal) =>
  (await api<{ items: SalaryPayment[] }>(`${PAYMENTS}?limit=200`, { signal })).items;

/** The newest 200, each with its employee's name; null for one whom nobody knows any more. */
export async function fetchSalaryPayments(): Promise<(SalaryPayment & { employee_name: string | null })[]> {
  type Named = { id: string; name: string | null };
  const [payments, staff] = await Promise.all([
    fetchNewest(),
    fetchEmployees<Named>(({ id, name }) => ({ id, name }), true),
  ]);
  const names = new Map(staff.map(({ id, name }) => [id, name]));
  return payments.map((one) => ({ ...one, employee_name: names.get(one.employee_id) ?? null }));
}
export const SALARIES_EXCEL = `${PAYMENTS}/export.xlsx`;

export type SalaryInput = {
  employee_id: string;
  period: string;
  amount: number;
  account: PayAccount;
  note: string | null;
  doc_date: string;
};
type PaidSalary = SalaryInput & {
  /** The employee's name, to tell of it. */
  employee?: string;
};
export const paySalary = createsRecord({
  kind: 'salary_payment',
  forOne: true,
  decides: true,
  of: ({ employee_id }: PaidSalary) => employee_id,
  list: async (employee, signal) => (await fetchNewest(signal)).filter((one) => one.employee_id === employee),
  same: (there, { period, amount, account }) => sameFields(there, { period, amount, account }),
  name: ({ period }, { employee }) => joined(employee, monthLabel(`${period}-01`, i18n.language)),
  send: ({ employee: _, ...body }, signal) => post<unknown>(PAYMENTS, body, { signal }),
});

/** How much of somebody's salary of a month is paid. */
export type SalarySummary = {
  employee_id: string;
  employee_name: string;
  role_title?: string | null;
  monthly_salary: Hidden;
  salary_paid: Hidden;
  advances_this_month: Hidden;
  total_paid: Hidden;
  /** What is left to pay. */
  balance: Hidden;
  status: 'paid' | 'partial' | 'not_paid';
};
export const fetchSalarySummary = (period: string) => api<SalarySummary[]>(`/hr/salary-summary${query({ period })}`);

/** Somebody who has got too much leaves no less to pay to the others. */
export function salaryTotals(rows: readonly SalarySummary[]) {
  const counts = { paid: 0, partial: 0, not_paid: 0 };
  for (const { status } of rows) counts[status]++;
  return {
    payroll: sumMoney(rows.map((one) => one.monthly_salary)),
    paid: sumMoney(rows.map((one) => one.total_paid)),
    remaining: sumMoney(rows.map((one) => Math.max(0, numberOf(one.balance)))),
    counts,
  };
}

import type { Amount } from '@/core/amount';
import { api, put } from '@/core/api';
import { changesState, deletesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { calculate } from './calculation';

// The simpler payroll of companies that need no runs: a month's payslips are calculated, then approved one by one.

export type SimplePayslip = {
  id: string;
  employee_id: string;
  status: 'draft' | 'approved' | 'paid';
  gross_pay: Amount;
  income_tax: Amount;
  dsmf_employee: Amount;
  dsmf_employer: Amount;
  unemployment_employee?: Amount | null;
  medical_employee?: Amount | null;
  advance_deductions?: Amount | null;
  other_deductions?: Amount | null;
  net_pay: Amount;
  working_days: Amount;
  days_present: Amount;
  notes?: string | null;
};
const PATH = '/payslips';
/** Of a month, YYYY-MM. */
export const fetchPayslips = (period: string, signal?: AbortSignal) =>
  api<SimplePayslip[]>(PATH + query({ period }), { signal });

/** Those that can still be approved or deleted: all, or the one with this id. */
export const draftsOf = (all: readonly SimplePayslip[], id = 'all') =>
  all.filter((one) => one.status === 'draft' && (id === 'all' || id === one.id));

export type Calculated = { period: string; generated: number; skipped: number };
/** Those that are there already stay. */
export const calculatePayslips = (period: string) => calculate<Calculated>(`/payroll/run${query({ period })}`);

type OfMonth = { id: string; period: string };
const approve = changesState({
  kind: 'payslip_approval',
  decides: true,
  of: (of: OfMonth) => of,
  read: async ({ id, period }, signal) => (await fetchPayslips(period, signal)).find((one) => one.id === id) ?? null,
  reached: (there) => !!there && there.status !== 'draft',
  send: ({ id }, signal) => put<unknown>(`${PATH}/${pathId(id)}/approve`, undefined, { signal }),
});
export const approvePayslip = (id: string, period: string) => approve({ id, period });
const remove = deletesRecord('payslip_deletion', ({ period }: OfMonth, signal) => fetchPayslips(period, signal), PATH);
export const deletePayslip = (id: string, period: string) => remove({ id, period });

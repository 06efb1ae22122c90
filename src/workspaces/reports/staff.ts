import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { numberOf, roundMoney } from '@/ui/numbers';
import type { ReportDays } from './days';
import { reportPath } from './query';

/** Amounts are null for who may not see salaries. */
export type HrSummary = {
  totals: {
    active_employees: number;
    new_hires: number;
    /** The fixed salaries of a month. */
    monthly_commitment: Amount | null;
    payroll_total: Amount | null;
    payroll_count: number;
    advances_outstanding: Amount | null;
    advances_open_count: number;
  };
  daily_series: { date: string; payroll: Amount | null }[];
  by_role: {
    role_title: string;
    employees: number;
    monthly_commitment: Amount | null;
    paid_in_window: Amount | null;
  }[];
  top_earners: {
    employee_id: string;
    name: string;
    role_title: string | null;
    payments_count: number;
    paid_in_window: Amount | null;
  }[];
  open_advances: {
    employee_id: string;
    name: string;
    role_title: string | null;
    advance_date: string;
    account: string | null;
    note: string | null;
    outstanding: Amount | null;
  }[];
};
export const fetchHrSummary = (days: ReportDays) => api<HrSummary>(reportPath('/reports/hr-summary', days));

/** Per active employee; nothing for who may not see salaries. */
export const averageSalary = ({ monthly_commitment, active_employees }: HrSummary['totals']): number | null => {
  if (monthly_commitment === null) return null;
  return active_employees > 0 ? roundMoney(numberOf(monthly_commitment) / active_employees) : 0;
};

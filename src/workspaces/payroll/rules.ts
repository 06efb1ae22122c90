import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { pathId } from '@/core/paths';
import type { Hidden } from '@/workspaces/hr/employees';
import type { PayLine } from './runs';

// By what the payroll reckons. All of it is only changed, so that a save sent again says the same.

export const PAY_BASES = [
  'HOURLY_RATE',
  'OVERTIME_RATE',
  'FLAT_PER_UNIT',
  'FIXED_MONTHLY',
  'MONTHLY_SALARY_MULTIPLE',
] as const;
export type PayRuleInput = {
  label: string;
  basis: (typeof PAY_BASES)[number];
  multiplier: Amount;
  flat_amount: Hidden;
  gross_up_factor: Amount | null;
  /** Null from the server: this user may not see it, and must not save the rule without it. */
  exempt_per_unit: Hidden;
  exempt_income_tax: boolean;
  exempt_contributions: boolean;
  alimony_eligible: boolean;
  active: boolean;
};
/** How the hours or units of one timesheet category are paid. */
export type PayRule = PayRuleInput & { id: string; category_code: string };
const PAY_RULES = '/hr/pay-rules';
export const fetchPayRules = () => api<PayRule[]>(PAY_RULES);
export const savePayRule = (id: string, body: PayRuleInput) => put<unknown>(`${PAY_RULES}/${pathId(id)}`, body);

/** The rates of the law from a day on: shares as fractions, thresholds in manats. */
export type StatutoryRates = { [group: string]: Amount | null | { [rate: string]: Amount | null } };
export type StatutoryRuleInput = {
  code: string;
  effective_from: string;
  /** Null: until further notice. */
  effective_to: string | null;
  rule_json: StatutoryRates;
  notes: string | null;
};
export type StatutoryRule = StatutoryRuleInput & { id: string };
const STATUTORY = '/hr/statutory-rules';
export const fetchStatutoryRules = () => api<StatutoryRule[]>(STATUTORY);
export const saveStatutoryRule = (id: string, body: StatutoryRuleInput) =>
  put<StatutoryRule>(`${STATUTORY}/${pathId(id)}`, body);

export type HrSettings = {
  /** What a run pays: approved timesheets, or the salary by the days of the schedule. */
  payroll_basis: 'TIMESHEET' | 'FIXED_SALARY';
  /** Nobody approves a run that he has calculated himself. */
  approver_must_differ: boolean;
  overtime_rounding_minutes: number | null;
  night_start: string | null;
  night_end: string | null;
  standard_daily_hours: Amount | null;
  max_daily_hours: Amount | null;
  max_monthly_overtime_hours: Amount | null;
  vacation_reference_months: number | null;
  vacation_days_per_month: Amount | null;
  sick_pay_percent: Amount | null;
  /** Fractions. */
  hard_conditions_rate: Amount | null;
  life_insurance_max_share: Amount | null;
  allow_backdated_leave: boolean;
  /** Never sent back. */
  statutory_sector?: string | null;
};
const SETTINGS = '/hr/settings';
export const fetchHrSettings = () => api<HrSettings>(SETTINGS);
export const saveHrSettings = ({ statutory_sector: _, ...body }: HrSettings) => put<HrSettings>(SETTINGS, body);

/** Amounts as texts; an empty one is "0". */
export type PayQuestion = {
  gross: string;
  /** What of it is free of tax. */
  exempt: string;
  sick: string;
  life_insurance: string;
  /** The day whose rates count; null leaves it to the server. */
  on: string | null;
  alimony_type?: 'PERCENTAGE';
  alimony_rate?: string;
};
export type PayPreview = {
  gross: Hidden;
  net_pay: Hidden;
  employer_cost: Hidden;
  employee_total: Hidden;
  employer_total: Hidden;
  rule_code: string;
  trace: Omit<PayLine, 'kind'>[];
};
/** What is left of a salary. */
export const previewPay = (question: PayQuestion) => post<PayPreview>('/hr/statutory/preview', question);

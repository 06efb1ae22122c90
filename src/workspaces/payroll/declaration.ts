import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';

export const TAX_COLUMNS = [
  'gross',
  'income_tax',
  'dsmf_ee',
  'unemp_ee',
  'med_ee',
  'dsmf_er',
  'unemp_er',
  'med_er',
] as const;
export type TaxAmounts = Record<(typeof TAX_COLUMNS)[number], Amount | null>;
type Change = { employee_id: string; name: string; date: string };
/** The return for hired work, of a month (YYYY-MM) or a quarter (YYYY-Qn). */
export type PayrollDeclaration = {
  locked: boolean;
  /** Names and months for which figures are missing, or come from the simple payslips. */
  warnings: { missing_fin: string[]; no_statutory_rule?: string[] | null; legacy_source?: string[] | null };
  rows: (TaxAmounts & { employee_id: string; name: string; fin?: string | null; role_title?: string | null })[];
  totals: TaxAmounts;
  statutory_rules?: string[] | null;
  employee_part: Amount | null;
  employer_part: Amount | null;
  total_to_pay: Amount | null;
  deadlines: {
    payroll_social_pay?: string | null;
    payroll_income_tax_pay?: string | null;
    payroll_unified?: string | null;
  };
  hires: Change[];
  dismissals: Change[];
};
const PATH = '/tax/payroll';
export const fetchDeclaration = (period: string) => api<PayrollDeclaration>(PATH + query({ period }));
export const declarationFile = (period: string, format: 'xlsx' | 'pdf') => PATH + query({ period, format });
export type FilingFrequency = 'monthly' | 'quarterly' | 'annual';
export const fetchFilingFrequency = async () =>
  (await api<{ frequency: FilingFrequency }>(`${PATH}/frequency`)).frequency;

import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';
import { shiftMonth } from '@/ui/days';
import { lastMonth, lastQuarter, shiftQuarter } from '@/workspaces/tax/periods';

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
export const declarationPath = (period: string) => PATH + query({ period });
export const fetchDeclaration = (period: string) => api<PayrollDeclaration>(declarationPath(period));
export type FilingFrequency = 'monthly' | 'quarterly' | 'annual';
export const fetchFilingFrequency = async () =>
  (await api<{ frequency: FilingFrequency }>(`${PATH}/frequency`)).frequency;

const back = (count: number, at: (n: number) => string) => Array.from({ length: count }, (_, i) => at(-i));
/** The periods that can be looked at, the newest whole one first. Who files once a year looks at months, too. */
export const declarationPeriods = (frequency: FilingFrequency, today: string): string[] =>
  frequency === 'quarterly'
    ? back(8, (n) => shiftQuarter(lastQuarter(today), n))
    : back(18, (n) => shiftMonth(lastMonth(today), n));

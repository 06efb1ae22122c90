import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';

type Two = { current: Amount; prior: Amount };
/** `line`: a code of `fs_lines`. */
export type FsLine = Two & { line: string };
export type FinancialStatements = {
  /** The year's filing "annual_fs" is. */
  locked: boolean;
  as_of: string;
  prior_as_of: string;
  balance: Record<'assets' | 'equity' | 'liabilities', FsLine[]> &
    Record<'assets_total' | 'equity_total' | 'liabilities_total', Two>;
  pl: Record<(typeof PL_FIGURES)[number], Amount> & { income_tax_from_report: boolean };
  cash_flow: Record<(typeof CASH_FIGURES)[number], Amount>;
  equity_changes: Record<(typeof EQUITY_FIGURES)[number], Amount>;
  notes: (FsLine & { accounts: (Two & { code: string; name: string; account_id: string | null })[] })[];
  checks: {
    balance_ok: boolean;
    balance_difference: Amount;
    profit_ok: boolean;
    /** Codes of accounts that no line covers. */
    unmapped_accounts: string[];
  };
};
export const PL_FIGURES = [
  ...['revenue', 'cost_of_sales', 'gross_profit', 'admin_selling_expenses', 'other_income', 'other_expenses'],
  ...['finance_costs', 'profit_before_tax', 'income_tax', 'net_profit'],
] as const;
export const CASH_FIGURES = ['opening_cash', 'operating', 'investing', 'financing', 'closing_cash'] as const;
export const EQUITY_FIGURES = ['opening', 'profit', 'other', 'closing'] as const;

/** `standard`: a code of `standards`. */
export const fsPath = (year: number, standard: string) => `/tax/financial-statements${query({ year, standard })}`;
export const fetchFinancialStatements = (year: number, standard: string) =>
  api<FinancialStatements>(fsPath(year, standard));

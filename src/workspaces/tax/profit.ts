import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';
import { numberOf } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';

type AccountRow = { account_id: string; code: string; name: string; amount: Amount };
export type ProfitTaxReport = {
  /** The year's filing "profit_tax" is. */
  locked: boolean;
  /** Codes of accounts whose expenses are in no group. */
  warnings: { unmapped_accounts: string[] };
  income_sales: Amount;
  income_other: Amount;
  income_rows: AccountRow[];
  /** `status`: a code of `profit_tax_statuses`. Without an `account_id` it is another tax. */
  expense_rows: (Omit<AccountRow, 'account_id'> & { account_id: string | null; mapped: boolean; status: string })[];
  tax_depreciation: Amount;
  taxable_profit: Amount;
  /** Per cent. */
  rate: Amount | null;
  profit_tax: Amount;
  /** What is paid ahead, by quarters. */
  quarters: { period: string; status: string; due: string | null; paid_amount: Amount | null; calculated: Amount }[];
  depreciation_groups: { group: string; amount: Amount }[];
};
/** `period`: a year or a quarter. */
export const profitTaxPath = (period: string) => `/tax/profit${query({ period })}`;
export const fetchProfitTax = (period: string) => api<ProfitTaxReport>(profitTaxPath(period));

export type OtherTaxSummary = {
  simplified: {
    turnover: Amount;
    turnover_12m: Amount;
    /** Per cent. */
    rate: Amount | null;
    tax: Amount;
    /** Above it a company must pay VAT. */
    threshold: Amount;
    /** How much of it is reached, in per cent. */
    threshold_pct: Amount | null;
    near_threshold: boolean;
  };
  /** Kept back from what suppliers were paid. */
  withholding: {
    rows: {
      supplier_id: string;
      name: string;
      party_type: string;
      rate: Amount | null;
      withheld: Amount;
      paid: Amount;
    }[];
    total: Amount;
  };
  property: { start: Amount; end: Amount; average: Amount };
};
/** `period`: a quarter. */
export const otherTaxPath = (period: string) => `/tax/other${query({ period })}`;
export const fetchOtherTax = (period: string) => api<OtherTaxSummary>(otherTaxPath(period));

/** How near the turnover is to where VAT begins: its colour, and what is said of it. */
type Reached = Pick<OtherTaxSummary['simplified'], 'threshold_pct' | 'near_threshold'>;
export function thresholdOf({ threshold_pct, near_threshold }: Reached) {
  const percent = numberOf(threshold_pct);
  const found = (tone: Tone, note: 'tax.over_threshold' | 'tax.near_threshold' | null) => ({ percent, tone, note });
  if (percent >= 100) return found('red', 'tax.over_threshold');
  return near_threshold ? found('orange', 'tax.near_threshold') : found('green', null);
}

import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { pathId, query } from '@/core/paths';

export type Balances = Record<
  'opening_debit' | 'opening_credit' | 'debit' | 'credit' | 'closing_debit' | 'closing_credit',
  Amount | null
>;
/** Lines with a certain analytic value by slot (1 to 3); null: those without one. */
export type DimFilter = Record<number, string | null>;
const dims = (filter: DimFilter) =>
  Object.fromEntries(Object.entries(filter).map(([slot, value]) => [`dim${slot}`, value ?? 'none']));

const PATH = '/accounting/reports';

export type TurnoverRow = Balances & {
  account_id: string;
  code: string;
  name: string;
  name_ru?: string | null;
  name_en?: string | null;
  /** How deep it lies in the chart. */
  level: number;
  /** The total of a group. */
  is_rollup: boolean;
  /** It can be opened by its analytic values. */
  expandable: boolean;
};
export type TurnoverBalance = { rows: TurnoverRow[]; totals: Balances };
export const fetchTurnoverBalance = (date_from: string, date_to: string, groups: boolean) =>
  api<TurnoverBalance>(`${PATH}/turnover-balance${query({ date_from, date_to, groups })}`);
export const turnoverExportPath = (date_from: string, date_to: string, groups: boolean) =>
  `${PATH}/turnover-balance.xlsx${query({ date_from, date_to, groups })}`;

export type DimensionTurnover = {
  dimension_name: string | null;
  /** The slot by which its rows can be opened further. */
  next_slot: number | null;
  rows: {
    value_id: string | null;
    label: string | null;
    closing_debit: Amount | null;
    closing_credit: Amount | null;
  }[];
};
export const fetchTurnoverByDimension = (
  account: string,
  slot: number,
  date_from: string,
  date_to: string,
  filter: DimFilter,
) =>
  api<DimensionTurnover>(
    `${PATH}/turnover-balance/${pathId(account)}/by-dimension${query({ slot, date_from, date_to, ...dims(filter) })}`,
  );

export type AccountCardLine = {
  line_id: string;
  entry_id: string;
  entry_date: string;
  doc_no: string | null;
  memo: string | null;
  description: string | null;
  debit: Amount;
  credit: Amount;
  dims: { slot: number; type_name: string; label: string }[];
  corr_accounts: string[];
  balance: Amount;
  /** "debit", else the credit side. */
  balance_side: string;
};
export type AccountCardReport = Balances & {
  code: string;
  name: string;
  /** Not all lines have come. */
  truncated: boolean;
  lines: AccountCardLine[];
  correspondence: { account_id: string; code: string; name: string; debit: Amount; credit: Amount }[];
};
export const fetchAccountCard = (account: string, date_from: string, date_to: string, filter: DimFilter = {}) =>
  api<AccountCardReport>(`${PATH}/account-card/${pathId(account)}${query({ date_from, date_to, ...dims(filter) })}`);
export const accountCardExportPath = (account: string, date_from: string, date_to: string, filter: DimFilter = {}) =>
  `${PATH}/account-card/${pathId(account)}/export.xlsx${query({ date_from, date_to, ...dims(filter) })}`;

export type StatementSection = {
  rows: { account_id: string; code: string; name: string; balance: Amount }[];
  total: Amount;
};
export type IncomeStatementReport = {
  date_from: string;
  date_to: string;
  net_income: Amount;
  revenue: StatementSection;
  expense: StatementSection;
};
export const fetchIncomeStatement = (date_from: string, date_to: string) =>
  api<IncomeStatementReport>(`${PATH}/income-statement${query({ date_from, date_to })}`);
export type BalanceSheetReport = {
  as_of: string;
  /** 0 when both sides agree. */
  check_difference: Amount;
  assets: StatementSection;
  liabilities: StatementSection;
  equity: StatementSection;
  retained_earnings: Amount;
};
export const fetchBalanceSheet = (as_of: string) => api<BalanceSheetReport>(`${PATH}/balance-sheet${query({ as_of })}`);

export type FinanceDashboardData = {
  year: number;
  month: number;
  as_of: string;
  kpis: Record<
    | ('cash' | 'ar' | 'ar_over_60' | 'ap' | 'ap_overdue' | 'ap_due_7')
    | ('vat_payable' | 'vat_output' | 'vat_input' | 'close_done' | 'close_total' | 'close_warnings'),
    Amount
  > & { close_status: string };
  exceptions: { kind: string; tone: 'red' | 'amber' | 'blue'; count: number; amount: Amount | null; link: string }[];
  ar_aging: { label: string; amount: Amount }[];
};
export const fetchFinanceDashboard = () => api<FinanceDashboardData>('/finance/dashboard');

import { api, put } from '@/core/api';
import type { GlAccount } from '@/core/company/ledgerAccounts';

/** What the server posts by itself, by the type of account it goes to: for each role the company names one account. */
export const ROLE_GROUPS = [
  {
    title: 'mobile.acc3.acc.settings_group_assets',
    family: 'acc',
    types: ['asset'],
    roles: [
      ...['cash', 'bank', 'ar', 'inventory', 'vat_input'],
      ...['credit_partner_receivable', 'credit_internal_receivable'],
    ],
  },
  {
    title: 'mobile.acc3.acc.settings_group_liabilities',
    family: 'acc',
    types: ['liability'],
    roles: ['ap', 'vat_output', 'customer_advances', 'grni'],
  },
  {
    title: 'mobile.acc3.acc.settings_group_equity',
    family: 'acc',
    types: ['equity'],
    roles: ['owner_equity', 'retained_earnings', 'opening_equity', 'consignment_opening'],
  },
  {
    title: 'mobile.acc3.acc.settings_group_revenue',
    family: 'acc',
    types: ['revenue'],
    roles: ['sales_revenue', 'sales_returns', 'discount_allowed', 'misc_income', 'credit_interest_income'],
  },
  {
    title: 'mobile.acc3.acc.settings_group_expenses',
    family: 'acc',
    types: ['expense'],
    roles: ['cogs', 'salary_expense', 'misc_expense', 'purchase_price_variance', 'credit_commission'],
  },
  {
    title: 'mobile.acc3.fx.settings_group',
    family: 'fx',
    types: ['revenue', 'expense'],
    roles: ['fx_gain', 'fx_loss', 'fx_unrealized_gain', 'fx_unrealized_loss', 'fx_rounding'],
  },
] as const;

export type AccountRoleSettings = {
  settings: { role: string; account_id: string | null }[];
  accounts: GlAccount[];
};
const PATH = '/accounting/settings';
export const fetchAccountingSettings = () => api<AccountRoleSettings>(PATH);
/** Account ids by role; the others stay as they are. */
export const saveAccountingSettings = (mappings: Record<string, string>) => put<unknown>(PATH, { mappings });

/** The active accounts of these types, type by type. */
export const offeredFor = (types: readonly string[], accounts: readonly GlAccount[]) =>
  types.flatMap((type) => accounts.filter((one) => one.active && one.type === type));

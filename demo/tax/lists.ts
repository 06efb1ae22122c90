import type { Company } from '../company';
import { sees } from './report';

/** The codes that the tax screens offer. */
export const LISTS = {
  standards: ['ifrs', 'national'],
  party_types: ['legal', 'individual', 'non_resident'],
  depr_groups: ['buildings', 'machinery', 'computers', 'vehicles', 'other'].map((group) => `depr.${group}`),
  land_purposes: ['industrial', 'residential', 'agricultural'],
  land_regions: ['baku', 'ganja_sumgait', 'other'],
  profit_tax_statuses: ['deductible', 'limited', 'non_deductible'],
  fs_lines: [
    ...['cash', 'receivables', 'inventories', 'other_current_assets', 'fixed_assets'],
    ...['share_capital', 'retained_earnings', 'payables', 'tax_liabilities', 'other_liabilities'],
    ...['revenue', 'cost_of_sales', 'admin_selling_expenses', 'other_income', 'other_expenses', 'finance_costs'],
  ],
  frequencies: ['monthly', 'quarterly', 'annual'],
  vat_types: ['standard', 'zero', 'exempt', 'outside'],
};

export function taxLists({ app, tables }: Company) {
  app.get('/tax/lov', (c) => {
    sees(c);
    return c.json({ ...LISTS, tax_codes: tables.taxRules.map((rule) => rule.tax_code) });
  });
}

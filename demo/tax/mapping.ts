import type { Company } from '../company';
import { body, done, find, need, type Row, refuse, uuid } from '../kit';
import { LISTS } from './lists';
import { EDIT, sees } from './report';

/** The group and the line of accounts whose code begins so; the first that fits counts. */
const USUAL: [code: string, line: string | null, group?: string | null][] = [
  ['102', 'cash'],
  ['1010', 'cash'],
  ['1030', 'receivables'],
  ['1060', 'tax_liabilities'],
  ['1090', 'other_liabilities'],
  ['1095', 'receivables'],
  ['1097', 'receivables'],
  ['11', 'fixed_assets'],
  ['2010', 'payables'],
  ['2050', 'other_liabilities'],
  ['206', 'tax_liabilities'],
  ['2070', 'payables'],
  ['20', 'inventories'],
  ['301', 'share_capital'],
  ['3', 'retained_earnings'],
  ['601', 'revenue'],
  ['6', 'other_income'],
  ['701', 'cost_of_sales', 'deductible'],
  ['711.7', 'admin_selling_expenses', 'limited'],
  ['731.1', 'finance_costs', 'deductible'],
  ['731.2', null, null], // losses of goods: somebody has to decide
  ['731', 'other_expenses', 'non_deductible'],
  ['721.5', 'admin_selling_expenses', 'non_deductible'], // the tax has a depreciation of its own
  ['7', 'admin_selling_expenses', 'deductible'],
];

/** Where an account stands, by choice or by its code. */
export function mappingOf({ taxMappings }: Company['tables'], code: string) {
  const chosen = taxMappings.find((one) => one.id === code);
  const [, line = null, group = null] = USUAL.find(([begin]) => code.startsWith(begin)) ?? [];
  const profit_tax_status: string | null = chosen?.profit_tax_status ?? null;
  const fs_line: string | null = chosen?.fs_line ?? null;
  return {
    profit_tax_status,
    fs_line,
    effective_profit_tax_status: profit_tax_status ?? group,
    effective_fs_line: fs_line ?? line,
  };
}

const LINES: [tax: string, code: string, label: string, source: string][] = [
  ['vat', '301', 'ƏDV tutulan əməliyyatlar', 'standard'],
  ['vat', '302', 'Sıfır dərəcəsi ilə əməliyyatlar', 'zero'],
  ['vat', '303', 'ƏDV-dən azad əməliyyatlar', 'exempt'],
  ['vat', '304', 'ƏDV tutulmayan əməliyyatlar', 'outside'],
  ['vat', '316', 'Əvəzləşdirilən ƏDV', 'input_recoverable'],
  ['vat', '317', 'Əvəzləşdirilməyən ƏDV', 'input_unrecoverable'],
  ['vat', '320', 'Ödənilməli ƏDV', 'payable'],
  ['profit_tax', '200.1', 'Satışdan gəlir', 'income_sales'],
  ['profit_tax', '200.2', 'Digər gəlirlər', 'income_other'],
  ['profit_tax', '205', 'Vergi tutulan mənfəət', 'taxable_profit'],
  ['property_tax', '401', 'Əmlakın orta illik dəyəri', 'property_average'],
  ['land_tax', '501', 'Torpaq vergisi', 'land_total'],
];

/** How accounts and figures become the lines of statements and declarations. */
export function taxMapping({ app, tables }: Company) {
  tables.taxMappings = [];
  tables.declarationLines = LINES.map(
    ([tax_code, line_code, label, source_key], i): Row => ({
      id: uuid(`declaration line ${tax_code} ${line_code}`),
      tax_code,
      line_code,
      label,
      source_key,
      sort_order: (i + 1) * 10,
      active: true,
    }),
  );
  app.get('/tax/settings/declaration-lines', (c) => c.json((sees(c), tables.declarationLines)));
  app.put('/tax/settings/declaration-lines/:id', async (c) => {
    need(c, EDIT);
    const { label, line_code, sort_order, active } = await body(c);
    if (!label || !line_code) refuse(422, 'name_required', 'Kodu və adı yazın.');
    Object.assign(find(tables.declarationLines, c.req.param('id')), { label, line_code, sort_order, active });
    const taxes = [...new Set(LINES.map(([tax]) => tax))];
    const place = (line: Row) => taxes.indexOf(line.tax_code) * 10_000 + Number(line.sort_order);
    tables.declarationLines.sort((a, b) => place(a) - place(b));
    return done(c);
  });

  app.get('/tax/accounts/mapping', (c) => {
    sees(c);
    return c.json(
      tables.accounts
        .filter((account) => account.active)
        .map(({ id, code, name, type, is_group }) => ({
          id,
          code,
          name,
          type,
          is_header: is_group,
          ...mappingOf(tables, code),
        })),
    );
  });
  app.put('/tax/accounts/:id/mapping', async (c) => {
    need(c, EDIT);
    const { code: id } = find(tables.accounts, c.req.param('id'));
    const { profit_tax_status, fs_line } = await body(c);
    const unknown = (value: string | null, list: string[]) => value !== null && !list.includes(value);
    if (unknown(profit_tax_status, LISTS.profit_tax_statuses) || unknown(fs_line, LISTS.fs_lines))
      refuse(422, 'unknown_code', 'Belə seçim yoxdur.');
    tables.taxMappings = [...tables.taxMappings.filter((one) => one.id !== id), { id, profit_tax_status, fs_line }];
    return done(c);
  });
}

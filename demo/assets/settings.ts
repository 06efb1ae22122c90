/*
 * Fills the tables of asset categories and asset settings with starting rows, then serves the
 * routes that read and change them. Both tables belong to the company passed in, and the cards and
 * the tax book read the same settings row, so a saved change counts from the next request on.
 * Reading goes through `sees`, writing asks for `fixed_assets.settings`. A category that is sent
 * passes `checked` before anything is stored.
 */
import { accountId } from '../accounting/accounts';
import { ACCOUNTS } from '../books/assets';
import type { Company } from '../company';
import { body, find, need, type Row, refuse, uuid } from '../kit';
import { sees } from './show';

/**
 * `salvage` is a percentage, and `tax` must be a key of `GROUPS` in the tax book.
 */
type Category = [code: string, name: string, en: string, ru: string, months: number, salvage: number, tax: string];
/** The products of the shops that become assets point to the first two. */
const CATEGORIES: Category[] = [
  ['IT', 'Kompüter texnikası', 'Computers', 'Компьютеры', 48, 5, 'computers'],
  ['MB', 'Mebel', 'Furniture', 'Мебель', 84, 0, 'other'],
  ['BN', 'Binalar', 'Buildings', 'Здания', 360, 10, 'buildings'],
  ['AV', 'Avadanlıq', 'Equipment', 'Оборудование', 96, 5, 'machinery'],
  ['NV', 'Nəqliyyat', 'Vehicles', 'Транспорт', 84, 10, 'vehicles'],
  ['QM', 'Proqram təminatı', 'Software', 'Программы', 36, 0, 'intangible'],
];

/** By which rules assets lose value, and the kinds that they fall into. */
export function assetSettings({ app, tables, books }: Company) {
  const usual = {
    active: true,
    declining_factor: null,
    cost_account_id: accountId(ACCOUNTS.cost),
    accum_account_id: accountId(ACCOUNTS.worn),
    expense_account_id: accountId(ACCOUNTS.expense),
    cip_account_id: accountId(ACCOUNTS.waiting),
    gain_account_id: accountId(ACCOUNTS.gain),
    loss_account_id: accountId(ACCOUNTS.loss),
  };
  // The id is made from the position, so inserting or reordering rows would hand a known id to
  // another category. The method comes after `usual`, because `NV` has to replace the null
  // `declining_factor` with '2'.
  tables.assetCategories = CATEGORIES.map(([code, name, name_en, name_ru, months, salvage_pct, tax_group], i) => ({
    id: uuid(`asset category ${i + 1}`),
    ...{ code, name, name_en, name_ru, tax_group, salvage_pct },
    useful_life_months: months,
    ...usual,
    ...(code === 'NV' ? { method: 'declining', declining_factor: '2' } : { method: 'straight_line' }),
  }));
  // An inactive category, numbered on from the six above. `active: false` must follow `usual`,
  // which sets it to true.
  tables.assetCategories.push({
    id: uuid('asset category 7'),
    ...{ code: 'KT', name: 'Köhnə texnika', name_en: null, name_ru: null, tax_group: null, salvage_pct: 0 },
    ...usual,
    ...{ useful_life_months: 60, method: 'straight_line', active: false },
  });
  tables.assetSettings = [
    {
      id: 'settings',
      capitalisation_threshold: '500.00',
      start_rule: 'next_month',
      disposal_month_depreciated: true,
      small_business_coefficient: null,
      disposal_approval_amount: '5000.00',
      accounting_standard: 'numss',
      tax_disposal_rule: 'proceeds',
      revaluation_reserve_account_id: null,
    },
  ];

  // Only the names in `first` are used: `now` reads the values from the live row each time and
  // leaves out `id`.
  const { id: _, ...first } = tables.assetSettings[0];
  const now = (): Row =>
    Object.fromEntries(Object.keys(first).map((name) => [name, tables.assetSettings[0][name]])) as Row;
  app.get('/fixed-assets/settings', (c) => c.json((sees(c), now())));
  app.put('/fixed-assets/settings', async (c) => {
    need(c, 'fixed_assets.settings');
    // Merges into the one row, so settings that are not sent keep their value.
    Object.assign(tables.assetSettings[0], await body(c));
    return c.json(now());
  });

  // The count is taken from the cards on each read and never stored in the category.
  const counted = (one: Row) => ({
    ...one,
    asset_count: books.assets.cards().filter((card) => card.category_id === one.id).length,
  });
  app.get('/fixed-assets/categories', (c) => {
    sees(c);
    const all = c.req.query('include_inactive') === 'true';
    return c.json(tables.assetCategories.filter((one) => one.active || all).map(counted));
  });
  app.get('/fixed-assets/categories/:id', (c) => {
    sees(c);
    return c.json(find(tables.assetCategories, c.req.param('id')));
  });
  const checked = (sent: Record<string, any>, old?: Row) => {
    // `old` is the category being changed; without that exception it could not keep its own code.
    if (tables.assetCategories.some((one) => one.code === sent.code && one !== old))
      refuse(409, 'fa_category_code_taken', 'Bu kodla kateqoriya var.');
    // Looks only at what was sent, so a change must name these four accounts again even when they
    // stay the same. Gain and loss accounts may be missing.
    for (const name of ['cost', 'accum', 'expense', 'cip'])
      if (!sent[`${name}_account_id`]) refuse(422, 'fa_account_missing', 'Hesabı seçin.');
    return sent;
  };
  app.post('/fixed-assets/categories', async (c) => {
    need(c, 'fixed_assets.settings');
    const category: Row = { id: crypto.randomUUID(), ...checked(await body(c)) };
    tables.assetCategories.push(category);
    return c.json(category, 201);
  });
  app.put('/fixed-assets/categories/:id', async (c) => {
    need(c, 'fixed_assets.settings');
    const category = find(tables.assetCategories, c.req.param('id'));
    // `checked` runs before the merge, so a refused change leaves the category as it was.
    return c.json(Object.assign(category, checked(await body(c), category)));
  });
}

import type { Company } from '../company';
import { body, find, need, type Row, refuse } from '../kit';
import { accountId } from './accounts';

const NATURE: Record<string, string> = { liability: 'credit', equity: 'credit', revenue: 'credit' };
const OFF = { currency_accounting: false, quantity_accounting: false, reconciliation_required: false };
/** What documents have posted to. */
const USED = [
  ...[
    '1010',
    '1020',
    '1025',
    '1030',
    '1060',
    '1090',
    '1097',
    '205',
    '2010',
    '2050',
    '2060',
    '2061',
    '2062',
    '3030',
    '601',
    '701',
  ],
  ...['711.3', '711.7', '721.1', '721.2', '721.4', '721.9', '731.2'],
];
const ROLES: Record<string, string> = {
  cash: '1010',
  bank: '1020',
  ar: '1030',
  inventory: '205',
  vat_input: '1060',
  ap: '2010',
  vat_output: '2060',
  customer_advances: '2050',
  owner_equity: '301',
  retained_earnings: '341',
  opening_equity: '3030',
  sales_revenue: '601',
  cogs: '701',
  misc_expense: '721.9',
  purchase_price_variance: '701.5',
  fx_gain: '611.1',
  fx_loss: '731.1',
};

/** What accountants change in the chart: its accounts, what these are analysed by, and what documents post to. */
export function chart({ app, tables }: Company) {
  for (const row of tables.accounts) {
    const head = tables.accounts.find((one) => one.code === row.code.split('.')[0] && one !== row);
    Object.assign(row, { ...OFF, nature: NATURE[row.type] ?? 'debit', parent_id: head?.id ?? null });
    Object.assign(row, { name_ru: null, name_en: null, active_from: null, active_to: null });
    row.in_use = USED.includes(row.code);
  }
  const checked = (sent: Record<string, any>, old?: Row) => {
    if (!sent.code || !sent.name) refuse(422, 'name_required', 'Kodu və adı yazın.');
    if (tables.accounts.some((one) => one.code === sent.code && one !== old))
      refuse(409, 'code_taken', 'Bu kodla hesab artıq var.');
    if (old?.in_use && (old.code !== sent.code || old.type !== sent.type))
      refuse(409, 'account_in_use', 'Hesaba yazılış olub: kodu və növü dəyişmir.');
    for (let up = sent.parent_id; old && up; up = find(tables.accounts, up).parent_id)
      if (up === old.id) refuse(422, 'parent_cycle', 'Hesab öz altındakı hesaba bağlana bilməz.');
    const dimensions = (sent.dimensions as Row[]).map((slot) => ({
      ...slot,
      dimension_name: find(tables.dimensionTypes, slot.dimension_type_id).name,
    }));
    return { ...sent, dimensions };
  };
  app.post('/accounting/accounts', async (c) => {
    need(c, 'accounting.post');
    const sent = checked(await body(c));
    const account: Row = { id: crypto.randomUUID(), in_use: false, ...sent };
    const { accounts } = tables;
    const above = accounts
      .map((one) => !!account.parent_id && [one.id, one.parent_id].includes(account.parent_id))
      .lastIndexOf(true);
    accounts.splice(above < 0 ? accounts.length : above + 1, 0, account);
    return c.json(account, 201);
  });
  app.put('/accounting/accounts/:id', async (c) => {
    need(c, 'accounting.post');
    const account = find(tables.accounts, c.req.param('id'));
    return c.json(Object.assign(account, checked(await body(c), account)));
  });

  const roles = new Map(Object.entries(ROLES).map(([role, code]) => [role, accountId(code)]));
  app.get('/accounting/settings', (c) => {
    need(c, 'accounting.view');
    const settings = [...roles].map(([role, account_id]) => ({ role, account_id }));
    return c.json({ settings, accounts: tables.accounts.filter((one) => !one.is_group) });
  });
  app.put('/accounting/settings', async (c) => {
    need(c, 'accounting.post');
    const { mappings } = await body(c);
    for (const [role, id] of Object.entries<string>(mappings)) roles.set(role, find(tables.accounts, id).id);
    return c.json({});
  });

  // ---------------------------------------------------------------- analytics

  const mustBeNew = (rows: Row[], code: string) =>
    rows.some((one) => one.code === code) && refuse(409, 'code_taken', 'Bu kod artıq var.');
  app.post('/accounting/dimension-types', async (c) => {
    need(c, 'accounting.post');
    const { code, name, kind } = await body(c);
    mustBeNew(tables.dimensionTypes, code);
    const type = { id: crypto.randomUUID(), code, name, kind, system: false, active: true, has_own_values: true };
    tables.dimensionTypes.push(type);
    return c.json(type, 201);
  });
  app.post('/accounting/dimension-types/:id/values', async (c) => {
    need(c, 'accounting.post');
    const type = find(tables.dimensionTypes, c.req.param('id'));
    if (!type.has_own_values) refuse(409, 'entity_values', 'Bu siyahı burada dəyişdirilmir.');
    const { code, name } = await body(c);
    mustBeNew(
      tables.dimensionValues.filter((one) => one.type_id === type.id),
      code,
    );
    const value = { id: crypto.randomUUID(), type_id: type.id, code, name, label: name, blocked_from: null };
    tables.dimensionValues.push(value);
    return c.json(value, 201);
  });
  app.put('/accounting/dimension-values/:id', async (c) => {
    need(c, 'accounting.post');
    const { code, name, blocked_from } = await body(c);
    return c.json(
      Object.assign(find(tables.dimensionValues, c.req.param('id')), { code, name, label: name, blocked_from }),
    );
  });

  let without = { lines: 14, entries: 9 };
  app.post('/accounting/dimensions/backfill-parties', (c) => {
    need(c, 'accounting.close');
    const found = without;
    if (c.req.query('dry_run') !== 'true') without = { lines: 0, entries: 0 };
    return c.json(found);
  });
}

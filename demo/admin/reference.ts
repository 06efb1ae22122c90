import type { Company } from '../company';
import { body, need, notFound, type Row, refuse, resource, uuid } from '../kit';

const LIMITS = ['pos_discount_max_pct_cashier', 'pos_discount_max_pct_manager', 'birthday_discount_pct'];
const AMOUNTS = [
  ...LIMITS,
  ...['loyalty_points_per_azn', 'loyalty_points_redeem_rate'],
  ...['po_min_margin_pct', 'po_extras_warn_pct', 'po_price_warn_pct'],
];

/** The company's short lists and its settings. */
export function reference({ app, tables }: Company) {
  const { regions, customers, locations, settings } = tables;
  const unique = (rows: Row[]) => (fields: Record<string, any>, old: Row | null) => {
    if (rows.some((row) => row !== old && row.name === fields.name)) refuse(409, 'duplicate_name', 'Bu ad artıq var.');
    return old ? fields : { active: true, ...fields };
  };

  const shownRegion = ({ name, area_description = null, active }: Row) => ({
    name,
    area_description,
    active,
    customers: customers.filter((customer) => customer.district === name).length,
  });
  const checkRegion = unique(regions);
  app.get('/admin/regions', (c) => c.json((need(c, 'admin.settings'), regions.map(shownRegion))));
  app.post('/admin/regions', async (c) => {
    need(c, 'admin.settings');
    const { name, area_description } = await body(c);
    const row = { id: uuid(`region ${name}`), ...checkRegion({ name, area_description }, null) } as Row;
    regions.push(row);
    return c.json(shownRegion(row), 201);
  });
  app.patch('/admin/regions/:name', async (c) => {
    need(c, 'admin.settings');
    const was = c.req.param('name');
    const row = regions.find(({ name }) => name === was) ?? notFound();
    Object.assign(row, checkRegion(await body(c), row));
    for (const customer of customers) if (customer.district === was) customer.district = row.name;
    return c.json(shownRegion(row));
  });

  for (const type of tables.branchTypes) type.active ??= true;
  resource(app, '/admin/branch-types', tables.branchTypes, {
    bare: true,
    write: ['admin.settings'],
    required: ['name'],
    check: unique(tables.branchTypes),
    show: (type) => ({ ...type, branches: customers.filter((one) => one.branch_type_id === type.id).length }),
  });

  const stores = locations.filter((one) => one.location_type === 'store');
  tables.registers = ['Kassa 1', 'Kassa 2', 'Köhnə kassa'].map((name, i) => ({
    id: uuid(`register ${i}`),
    name,
    location_id: stores[i % stores.length]?.id ?? null,
    pos_locked: i === 1,
    active: i < 2,
  }));
  resource(app, '/registers', tables.registers, {
    bare: true,
    write: ['registers.manage'],
    required: ['name'],
    check: unique(tables.registers),
  });

  app.put('/settings', async (c) => {
    need(c, 'admin.settings');
    const { pos_return_passcode: code, ...sent } = await body(c);
    if (!String(sent.name ?? '').trim()) refuse(422, 'name_required', 'Şirkətin adı yazılmayıb.');
    const bad = AMOUNTS.some((name) => name in sent && !/^\d+(\.\d+)?$/.test(sent[name]));
    if (bad || LIMITS.some((name) => Number(sent[name]) > 100)) refuse(422, 'invalid_number', 'Rəqəm yanlışdır.');
    Object.assign(settings[0], sent, code !== undefined && { pos_return_passcode_set: code !== '' });
    return c.json(settings[0]);
  });
}

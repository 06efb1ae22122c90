import type { Company } from '../company';
import { at, body, find, need, notFound, now, past, type Row, refuse, resource, slice, uuid } from '../kit';
import { sheet } from '../sheet';

/** The department of a shop in which a category is weighed. */
const DEPARTMENTS: Record<string, string> = {
  Ət: 'Ət',
  Toyuq: 'Ət',
  Pendir: 'Pendir',
  Meyvə: 'Meyvə-tərəvəz',
  Tərəvəz: 'Meyvə-tərəvəz',
};

export function scales({ app, tables }: Company) {
  const { categories, locations, products } = tables;

  // Sixty-one products go to the scales; the next one still waits for its codes, the others are weighed at the till.
  const weighed = products.filter((p) => p.sold_by_weight && p.active);
  for (const [i, product] of weighed.entries()) {
    const category = categories.find((one) => one.id === product.category_id)?.name;
    product.scale_department = DEPARTMENTS[category] ?? null;
    product.active_for_scale = i <= 61;
    if (i % 4 === 0) product.scale_label_name = product.name_az.split(' «')[0];
    if (i === 61) Object.assign(product, { plu_code: null, scale_product_code: null });
  }
  /** How each product last reached the scales. What was changed since then waits for the next time. */
  tables.pluSyncs = weighed.slice(0, 61).map((product, i) => ({
    id: product.id,
    status: i % 20 === 6 ? 'failed' : 'synced',
    as_of: i % 9 === 4 ? null : product.updated_at,
  }));
  const syncStatus = ({ id, updated_at }: Row) => {
    const sync = tables.pluSyncs.find((one) => one.id === id);
    return sync && (sync.as_of === updated_at ? sync.status : 'pending');
  };

  const group = (
    key: string,
    name: string,
    place: number,
    departments: string[],
    chosen: Row[],
    active = true,
  ): Row => ({
    id: uuid(`scale group ${key}`),
    name,
    location_id: locations[place].id,
    active,
    departments,
    product_ids: chosen.map((product) => product.id),
  });
  const groups = [
    group('fresh', 'Ət və pendir piştaxtası', 1, ['Ət', 'Pendir'], weighed.slice(2, 5)),
    group('fruit', 'Meyvə-tərəvəz zalı', 2, ['Meyvə-tərəvəz'], []),
    group('sweets', 'Bayram şirniyyatı', 1, [], weighed.slice(3, 6), false),
    group('new', 'Yeni piştaxta', 2, [], []),
  ];
  tables.scaleGroups = groups;

  const scale = (key: string, name: string, place: number, more: object): Row => ({
    id: uuid(`scale ${key}`),
    name,
    location_id: locations[place].id,
    brand: 'Mizan',
    model: 'M-30',
    ip_address: null,
    port: null,
    com_port: null,
    baud_rate: null,
    scale_group_id: null,
    sync_schedule: 'manual',
    active: true,
    last_sync_at: null,
    ...more,
  });
  const lan = (end: number) => ({ connection_type: 'LAN', ip_address: `192.168.1.${end}`, port: 4001 });
  tables.scales = [
    scale('meat', 'Ət piştaxtası', 1, {
      ...lan(51),
      scale_group_id: groups[0].id,
      sync_schedule: 'every_15m',
      last_sync_at: at(-1, '21:15'),
    }),
    scale('cheese', 'Pendir piştaxtası', 1, {
      connection_type: 'RS232',
      com_port: 'COM3',
      baud_rate: 9600,
      scale_group_id: groups[0].id,
      sync_schedule: 'daily',
      last_sync_at: at(-2, '22:00'),
    }),
    scale('fruit', 'Meyvə-tərəvəz zalı', 2, {
      ...lan(61),
      model: 'M-15 etiketli',
      scale_group_id: groups[1].id,
      sync_schedule: 'hourly',
      last_sync_at: at(-1, '21:00'),
    }),
    scale('sweets', 'Şirniyyat tərəzisi', 2, { connection_type: 'USB', brand: null, model: null }),
    scale('old', 'Köhnə Bayıl tərəzisi', 5, { ...lan(12), active: false, last_sync_at: at(-210, '10:30') }),
  ];

  const total = tables.pluSyncs.length;
  const sync = (
    key: string,
    on: string,
    started_at: string,
    sync_type: string,
    status: string,
    errors: object[] = [],
  ) => ({
    id: uuid(`scale sync ${key}`),
    scale_id: uuid(`scale ${on}`),
    started_at,
    sync_type,
    status,
    total_products: total,
    success_count: status === 'success' ? total : status === 'partial' ? total - errors.length : 0,
    failed_count: status === 'failed' ? total : errors.length,
    errors,
  });
  const refused = (product: Row | undefined, message: string) => ({ plu_code: product?.plu_code ?? '1', message });
  tables.scaleSyncs = [
    sync('1', 'fruit', past(0, '10:00'), 'connector', 'in_progress'),
    sync('2', 'meat', at(-1, '21:15'), 'connector', 'success'),
    sync('3', 'fruit', at(-1, '21:00'), 'connector', 'partial', [
      refused(weighed[6], 'Ad 40 simvoldan uzundur'),
      refused(weighed[2], 'Qiymət tərəzinin həddindən böyükdür'),
      { message: 'Tərəzi cavab vermədi' },
    ]),
    sync('4', 'fruit', at(-1, '20:00'), 'connector', 'failed', [{ message: 'Tərəzi ilə əlaqə yoxdur' }]),
    sync('5', 'cheese', at(-2, '22:00'), 'manual_mark', 'success'),
    sync('6', 'cheese', at(-3, '22:00'), 'connector', 'failed'),
    sync('7', 'given away', at(-40, '16:20'), 'manual_export', 'success'),
  ];

  const pluItem = (product: Row) => ({
    product_id: product.id,
    name_az: product.name_az,
    sale_price: Number(product.sale_price),
    sold_by_weight: product.sold_by_weight,
    plu_code: product.plu_code,
    scale_product_code: product.scale_product_code,
    scale_label_name: product.scale_label_name,
    scale_department: product.scale_department,
    active_for_scale: product.active_for_scale,
    scale_sync_status: syncStatus(product),
  });
  app.get('/scales/plu-items', (c) => {
    need(c, 'scale.read');
    return c.json(products.filter((p) => p.active && (p.sold_by_weight || p.active_for_scale)).map(pluItem));
  });
  app.patch('/scales/products/:id/plu', async (c) => {
    need(c, 'scale.manage');
    const product = find(products, c.req.param('id'));
    const { plu_code, scale_product_code, scale_label_name, scale_department, active_for_scale } = await body(c);
    const taken = (name: string, code: unknown) => code && products.some((p) => p !== product && p[name] === code);
    if (taken('plu_code', plu_code)) refuse(409, 'plu_exists', 'Bu PLU kodu başqa məhsuldadır.');
    if (taken('scale_product_code', scale_product_code)) {
      refuse(409, 'scale_product_code_exists', 'Bu tərəzi kodu başqa məhsuldadır.');
    }
    const changes = { plu_code, scale_product_code, scale_label_name, scale_department, active_for_scale };
    return c.json(pluItem(Object.assign(product, changes, { updated_at: now() })));
  });

  /** What a scale gets: the departments and products of its group, or everything when it is in none. */
  const goodsOf = ({ scale_group_id }: Row) => {
    const own = groups.find((one) => one.id === scale_group_id);
    const belongs = ({ id, scale_department }: Row) =>
      !own || own.departments.includes(scale_department) || own.product_ids.includes(id);
    return products.filter((p) => p.active && p.active_for_scale && p.plu_code && belongs(p));
  };
  /** A downloaded file counts as a sync of the scale that it is for. */
  const exported = (to: Row, goods: Row[]) => {
    to.last_sync_at = now();
    const sent = { ...sync(crypto.randomUUID(), '', now(), 'manual_export', 'success'), scale_id: to.id };
    tables.scaleSyncs.unshift({ ...sent, total_products: goods.length, success_count: goods.length });
    const ids = new Set(goods.map((product) => product.id));
    tables.pluSyncs = [
      ...tables.pluSyncs.filter((one) => !ids.has(one.id)),
      ...goods.map(({ id, updated_at }) => ({ id, status: 'synced', as_of: updated_at })),
    ];
  };
  const cells = (p: Row) => [p.plu_code, p.scale_product_code, p.scale_label_name ?? p.name_az, p.sale_price];
  app.get('/products/scale-export.xlsx', (c, next) => {
    const id = c.req.query('scale_id');
    if (!id) return next(); // the workbook of the whole catalogue
    need(c, 'scale.export');
    const to = find(tables.scales, id);
    const goods = goodsOf(to);
    exported(to, goods);
    return Promise.resolve(sheet(c, [['PLU', 'Kod', 'Ad', 'Qiymət'], ...goods.map(cells)]));
  });
  app.get('/scales/plu-export', (c) => {
    need(c, 'scale.read');
    const mark = { terezi: ';', cas: ',', turk_terezi: '\t' }[c.req.query('format') ?? ''];
    if (!mark) return refuse(422, 'unknown_format', 'Belə format yoxdur.');
    for (const to of tables.scales) if (to.active) exported(to, goodsOf(to));
    const goods = goodsOf({ id: '' });
    return c.text(goods.map((product) => cells(product).join(mark)).join('\r\n'));
  });

  app.get('/scales/sync-history', (c) => {
    need(c, 'scale.read');
    const status = c.req.query('status_filter');
    return c.json(slice(c, status ? tables.scaleSyncs.filter((one) => one.status === status) : tables.scaleSyncs));
  });
  app.get('/scales/:id/sync-history', (c) => {
    need(c, 'scale.read');
    return c.json(tables.scaleSyncs.filter((one) => one.scale_id === c.req.param('id')));
  });

  const check = (fields: Record<string, any>) => {
    if (!locations.some((place) => place.id === fields.location_id)) refuse(422, 'unknown_location');
    return fields;
  };
  const rules = { read: ['scale.read'], write: ['scale.manage'], bare: true, required: ['name'], check };
  app.all('/scales/groups', notFound); // only with the slash
  resource(app, '/scales/groups/', groups, rules);
  resource(app, '/scales/groups', groups, {
    ...rules,
    remove: ({ id }) => {
      for (const one of tables.scales) if (one.scale_group_id === id) one.scale_group_id = null;
    },
  });
  resource(app, '/scales', tables.scales, {
    ...rules,
    check: (fields, old) => {
      const { name, scale_group_id } = check(fields);
      if (scale_group_id && !groups.some((one) => one.id === scale_group_id)) refuse(422, 'unknown_scale_group');
      if (tables.scales.some((one) => one !== old && one.name === name)) refuse(409, 'duplicate_scale_name');
      return old ? fields : { last_sync_at: null, ...fields };
    },
  });
}

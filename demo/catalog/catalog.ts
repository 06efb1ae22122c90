import type { Company } from '../company';
import { at, choose, dec, done, find, may, need, notFound, now, page, type Row, refuse, resource, uuid } from '../kit';
import { readSheet, sheet } from '../sheet';
import { ean13 } from '../story/goods';
import { exampleGoods } from './exampleGoods';

const FIND_BY = ['name_az', 'name_ru', 'barcode'];
const COLUMNS = ['name_az', 'name_ru', 'barcode', 'unit', 'sale_price', 'vat_rate'];
const NUMBERS = ['sale_price', 'vat_rate'];

export function catalog({ app, tables }: Company) {
  const { brands, categories, products, suppliers } = tables;
  tables.uploads = exampleGoods(tables);
  tables.priceChanges = products.slice(0, 80).flatMap((p, i) =>
    ['sale_price', 'cost_price'].map((field, n) => ({
      id: uuid(`price change ${i} ${field}`),
      product_id: p.id,
      field,
      changed_at: at(-10 - i - n, '09:40'),
      old_value: dec(p[field] * 0.95),
      new_value: p[field],
    })),
  );

  /** No two products have the same code, and each change of a price is kept. */
  const check = (fields: Record<string, any>, old: Row | null) => {
    const taken = (name: string) => fields[name] && products.some((p) => p !== old && p[name] === fields[name]);
    if (taken('barcode')) refuse(409, 'barcode_exists', 'Bu barkod başqa məhsuldadır.');
    if (taken('plu_code')) refuse(409, 'plu_exists', 'Bu PLU kodu başqa məhsuldadır.');
    if (taken('scale_product_code')) refuse(409, 'scale_product_code_exists', 'Bu tərəzi kodu başqa məhsuldadır.');
    const cost_price = fields.cost_price ?? old?.cost_price ?? null; // none sent: unchanged
    const changed: Record<string, any> = { ...fields, cost_price };
    for (const field of ['sale_price', 'cost_price']) {
      if (!old || !(field in changed) || Number(changed[field]) === Number(old[field])) continue;
      const [old_value, new_value] = [old[field], changed[field]];
      tables.priceChanges.unshift({
        id: crypto.randomUUID(),
        product_id: old.id,
        field,
        changed_at: now(),
        old_value,
        new_value,
      });
    }
    return changed;
  };

  app.get('/products', (c) => {
    const seesCost = may(need(c), 'inventory.cost.view');
    const since = c.req.query('updated_since') ?? '';
    const found = choose(c, products, { search: FIND_BY }).filter((p) => p.updated_at >= since);
    return page(c, found, {}, (p) => (seesCost ? p : { ...p, cost_price: null }));
  });
  app.get('/products/by-barcode', (c) => {
    need(c);
    const code = c.req.query('code') ?? '';
    return c.json(products.find((p) => p.barcode === code || p.extra_barcodes?.includes(code)) ?? notFound());
  });
  let made = 0;
  app.get('/products/next-barcode', (c) => c.json({ barcode: (need(c), ean13(`2000${10_000_000 + ++made}`)) }));
  const nextPlu = () => String(products.reduce((top, p) => Math.max(top, Number(p.plu_code) || 0), 0) + 1);
  app.get('/products/next-codes', (c) => {
    need(c);
    return c.json({ next_scale_product_code: nextPlu().padStart(5, '0'), next_plu_code: nextPlu() });
  });

  app.get('/products/picker', (c) => {
    need(c);
    const lean = products.filter((p) => p.active);
    return c.json(
      lean.map(({ id, name_az, barcode, unit, cost_price }) => ({ id, name_az, barcode, unit, cost_price })),
    );
  });

  app.get('/products/export.xlsx', (c) => {
    need(c);
    return sheet(c, [COLUMNS, ...choose(c, products, { search: FIND_BY }).map((p) => COLUMNS.map((name) => p[name]))]);
  });
  app.get('/products/scale-export.xlsx', (c) => {
    need(c, 'scale.export');
    const weighed = products.filter((p) => p.active_for_scale);
    return sheet(c, [['PLU', 'Ad', 'Qiymət'], ...weighed.map((p) => [p.plu_code, p.name_az, p.sale_price])]);
  });
  app.get('/products/import-template.xlsx', (c) => (need(c), sheet(c, [COLUMNS])));
  for (const onlyKnown of [false, true]) {
    app.post(onlyKnown ? '/products/import-update' : '/products/import', async (c) => {
      need(c, 'catalog.write');
      const rows = await readSheet(c);
      const errors = rows.flatMap((row, i) => [
        ...(row.name_az || onlyKnown ? [] : [{ row: i + 2, field: 'name_az', message: 'Ad yazılmayıb' }]),
        ...NUMBERS.filter((name) => row[name] && !(Number(row[name]) >= 0)).map((field) => ({
          row: i + 2,
          field,
          message: `"${row[field]}" ədəd deyil`,
        })),
      ]);
      if (errors.length > 0) refuse(422, 'import_errors', 'Bəzi sətirlər səhvdir.', { errors });
      const result = { total_rows: rows.length, inserted: 0, updated: 0, skipped: 0, skipped_barcodes: [] as string[] };
      for (const row of rows) {
        const filled = Object.fromEntries(
          Object.entries(row).filter(([name, value]) => value && COLUMNS.includes(name)),
        );
        const known = row.barcode && products.find((p) => p.barcode === row.barcode);
        if (known) {
          Object.assign(known, check(filled, known), { updated_at: now() });
          result.updated++;
        } else if (onlyKnown) {
          result.skipped++;
          if (row.barcode) result.skipped_barcodes.push(row.barcode);
        } else {
          products.push({
            id: crypto.randomUUID(),
            unit: 'pcs',
            vat_rate: 18,
            active: true,
            ...filled,
            updated_at: now(),
          });
          result.inserted++;
        }
      }
      return c.json(result);
    });
  }

  app.delete('/products/:id', (c) => {
    need(c, 'catalog.write');
    Object.assign(find(products, c.req.param('id')), { active: false, updated_at: now() });
    return done(c);
  });
  resource(app, '/products', products, {
    write: ['catalog.write'],
    required: ['name_az'],
    show: (row, c) => (may(need(c), 'inventory.cost.view') ? row : { ...row, cost_price: null }),
    check: ({ auto_assign_codes, ...fields }, old) => {
      const codes = auto_assign_codes &&
        fields.sold_by_weight && { plu_code: nextPlu(), scale_product_code: nextPlu().padStart(5, '0') };
      return check({ ...(!old && { active: true, updated_at: now() }), ...fields, ...codes }, old);
    },
  });

  /** Who sells us a product last, and for how much. */
  const purchase = (product: Row) => {
    const i = products.indexOf(product);
    const unit_price = Number(product.cost_price) * 1.18;
    const { id: supplier_id, name: supplier_name } = suppliers[i % 7];
    return {
      product_id: product.id,
      supplier_id,
      supplier_name,
      price_date: at(-(i % 40)).slice(0, 10),
      unit_price: dec(unit_price),
      vat_included: true,
      unit_price_ex_vat: dec(unit_price / 1.18, 4),
      po_doc_no: `SA-${1001 + (i % 90)}`,
    };
  };
  app.get('/product-purchase-prices', (c) => {
    need(c);
    return c.json(products.map(purchase).filter((row) => row.supplier_id === c.req.query('supplier_id')));
  });
  app.get('/products/:id/price-history', (c) => {
    need(c);
    const { id } = find(products, c.req.param('id'));
    return c.json(tables.priceChanges.filter((change) => change.product_id === id));
  });
  app.get('/products/:id/cost', (c) => {
    need(c, 'inventory.cost.view');
    const product = find(products, c.req.param('id'));
    const [cost, sale] = [Number(product.cost_price), Number(product.sale_price)];
    const stock = tables.stock.filter((row) => row.product_id === product.id);
    const on_hand = stock.reduce((total, row) => total + row.qty_on_hand, 0);
    const bought = purchase(product);
    const net = sale / (1 + Number(product.vat_rate) / 100);
    const [received, landed] = [Math.ceil(on_hand * 0.7) || 120, cost * 1.02];
    const before = on_hand - received;
    const part = (kind: string, share: number) => ({ kind, per_unit: dec(landed * share, 4) });
    const receipt = (date: string, po_doc_no: string, landed_unit_cost: number) => ({
      date,
      po_doc_no,
      kind: 'receipt',
      qty: String(received),
      purchase_price: dec(landed_unit_cost * 0.88, 4),
      extra_per_unit: dec(landed_unit_cost * 0.12, 4),
      landed_unit_cost: dec(landed_unit_cost, 4),
    });
    return c.json({
      name: product.name_az,
      unit: product.unit,
      on_hand,
      avg_cost: product.cost_price,
      formula: before > 0 && {
        qty_before: before,
        cost_before: dec((cost * on_hand - landed * received) / before, 4),
        qty: received,
        landed: dec(landed, 4),
        total_qty: on_hand,
        cost_after: product.cost_price,
      },
      last_receipt_landed: dec(landed, 4),
      last_receipt_parts: [
        part('purchase', 0.88),
        part('delivery', 0.05),
        part('customs', 0.04),
        part('insurance', 0.01),
        part('other', 0.02),
      ],
      purchase_prices: [bought],
      sale_price: product.sale_price,
      sale_price_ex_vat: dec(net),
      margin: dec(net - cost),
      margin_pct: net ? dec(((net - cost) / net) * 100, 1) : null,
      history: [
        {
          ...receipt(bought.price_date, bought.po_doc_no, landed),
          kind: 'extra_cost',
          extra_per_unit: '0.15',
          stock_part: '12.60',
          cogs_part: '5.40',
        },
        receipt(bought.price_date, bought.po_doc_no, landed),
        receipt(at(-75).slice(0, 10), 'SA-1000', cost * 0.97),
      ],
    });
  });

  app.post('/products/:id/photo', async (c) => {
    need(c, 'catalog.write');
    const product = find(products, c.req.param('id'));
    const { file } = await c.req.parseBody();
    if (!(file instanceof File)) return refuse(422, 'no_file', 'Fayl yoxdur.');
    const id = `/uploads/${product.id}.jpg`;
    tables.uploads = tables.uploads.filter((upload) => upload.id !== id);
    tables.uploads.push({ id, type: file.type, data: new Uint8Array(await file.arrayBuffer()) });
    return c.json(Object.assign(product, { image_url: id, updated_at: now() }));
  });
  app.delete('/products/:id/photo', (c) => {
    need(c, 'catalog.write');
    return c.json(Object.assign(find(products, c.req.param('id')), { image_url: null, updated_at: now() }));
  });
  app.get('/uploads/:name', (c) => {
    const { data, type } = find(tables.uploads, `/uploads/${c.req.param('name')}`);
    return c.body(data, 200, { 'Content-Type': type });
  });

  /** Whether a record would lie below itself. */
  const circular = (rows: Row[], key: string, id: string | undefined, parent: string | null | undefined): boolean =>
    parent === id || (!!parent && circular(rows, key, id, rows.find((row) => row.id === parent)?.[key]));
  resource(app, '/categories', categories, {
    bare: true,
    write: ['catalog.write'],
    required: ['name'],
    show: (row) => ({ ...row, product_count: products.filter((p) => p.active && p.category_id === row.id).length }),
    check: (fields, old) => {
      if (old && circular(categories, 'parent_id', old.id, fields.parent_id)) {
        refuse(409, 'category_parent_cycle', 'Kateqoriya özünün alt kateqoriyası ola bilməz.');
      }
      return fields;
    },
    remove: (row) => {
      for (const child of categories) if (child.parent_id === row.id) child.parent_id = row.parent_id;
      for (const product of products) {
        if (product.category_id === row.id) Object.assign(product, { category_id: null, updated_at: now() });
      }
    },
  });
  resource(app, '/brands', brands, {
    write: ['catalog.write'],
    search: ['name', 'code'],
    filters: ['status'],
    required: ['name'],
    check: (fields, old) => {
      const { code, parent_brand_id } = fields;
      if (code && !/^[A-Z0-9._-]+$/.test(code)) refuse(422, 'brand_code_invalid');
      if (code && brands.some((brand) => brand !== old && brand.code === code)) refuse(409, 'brand_code_taken');
      if (old && circular(brands, 'parent_brand_id', old.id, parent_brand_id)) refuse(409, 'brand_parent_cycle');
      return fields;
    },
  });
  resource(app, '/suppliers', suppliers, {
    write: ['vendors.write'],
    search: ['name', 'contact_person', 'phone'],
    filters: ['status'],
    required: ['name'],
  });
}

/*
 * Answers the HTTP requests about goods: products with their codes, prices and photos, and the
 * categories, brands and suppliers around them. The lists are plain arrays that also stand in
 * `tables`, and the handlers change them in place, so whoever holds the same array sees a change
 * at once. Creating and editing a product go through `free`, while the product list and the single
 * product go out through `show`, which decides whether the cost is seen.
 */
import type { Company } from './company';
import { ean13, makeGoods } from './goods';
import { at, body, dec, find, may, need, notFound, now, page, type Row, refuse, resource, search } from './kit';
import { sheet } from './sheet';
import { SUPPLIERS } from './story';

export function catalog({ app, tables, options }: Company) {
  const { products, categories, brands } = makeGoods(options.products ?? 3000);
  // Must happen before `makeStock` is called with these tables: it takes `products` out of them
  // once and would not see a list put there later.
  Object.assign(tables, { products, categories, brands, suppliers: SUPPLIERS });

  // Hides the cost in a copy, since blanking it on the row itself would lose it for everybody.
  const show = (row: Row, seesCost: boolean) => (seesCost ? row : { ...row, cost_price: null });
  // Whoever may not see the cost gets it as null and may send that null back with the form, so a
  // missing or null cost keeps the old one; 0 counts as a cost.
  const free = (fields: Record<string, any>, old: Row | null) => {
    // `p !== old` lets a product keep its own barcode. Products that were deleted still hold
    // theirs, as their rows stay in the list.
    const taken = fields.barcode && products.some((p) => p !== old && p.barcode === fields.barcode);
    if (taken) refuse(409, 'barcode_exists', 'Bu barkod başqa məhsuldadır.');
    return { ...fields, updated_at: now(), cost_price: fields.cost_price ?? old?.cost_price ?? null };
  };

  app.get('/products', (c) => {
    const me = need(c);
    const since = c.req.query('updated_since');
    const changed = since ? products.filter((p) => p.updated_at >= since) : products;
    const found = search(changed, c.req.query('q'), ['name_az', 'name_ru', 'barcode']);
    return page(
      c,
      found.map((p) => show(p, may(me, 'inventory.cost.view'))),
    );
  });
  app.get('/products/by-barcode', (c) => {
    need(c);
    const code = c.req.query('code') ?? '';
    return c.json(products.find((p) => p.barcode === code || p.extra_barcodes?.includes(code)) ?? notFound());
  });
  let made = 0;
  // One above the highest PLU in use: 7 and 12 give 13, and no codes at all give 1. Nothing is
  // reserved, so the answer stays the same until a product with that code is stored.
  const nextPlu = () => String(Math.max(0, ...products.map((p) => Number(p.plu_code) || 0)) + 1);
  app.get('/products/next-barcode', (c) => c.json({ barcode: (need(c), ean13(`2000${String(10000000 + ++made)}`)) }));
  app.get('/products/next-codes', (c) => {
    need(c);
    return c.json({ next_scale_product_code: nextPlu().padStart(5, '0'), next_plu_code: nextPlu() });
  });
  app.get('/products/export.xlsx', (c) => {
    need(c);
    const rows = search(products, c.req.query('q'), ['name_az', 'name_ru', 'barcode']);
    return sheet(c, [['Ad', 'Barkod', 'Qiymət'], ...rows.map((p) => [p.name_az, p.barcode, p.sale_price])]);
  });
  app.get('/products/scale-export.xlsx', (c) => {
    need(c);
    return sheet(c, [
      ['PLU', 'Ad', 'Qiymət'],
      ...products.filter((p) => p.plu_code).map((p) => [p.plu_code, p.name_az, p.sale_price]),
    ]);
  });
  app.get('/products/import-template.xlsx', (c) => (need(c), sheet(c, [['name_az', 'barcode', 'sale_price']])));
  for (const path of ['/products/import', '/products/import-update']) {
    app.post(path, (c) =>
      c.json({
        created: (need(c, 'catalog.write'), 12),
        updated: 3,
        skipped: 1,
        errors: [{ row: 7, message: 'Barkod təkrarlanır' }],
      }),
    );
  }

  // Stands after the fixed paths because handlers match in the order they are registered: further
  // up, it would take "export.xlsx" for an id.
  app.get('/products/:id', (c) => {
    const me = need(c);
    return c.json(show(find(products, c.req.param('id')), may(me, 'inventory.cost.view')));
  });
  app.post('/products', async (c) => {
    need(c, 'catalog.write');
    const { auto_assign_codes, ...fields } = await body(c);
    // Both calls give the same number, as the product is not in the list yet: 13 becomes PLU "13"
    // and scale code "00013".
    if (auto_assign_codes && fields.sold_by_weight)
      Object.assign(fields, { plu_code: nextPlu(), scale_product_code: nextPlu().padStart(5, '0') });
    const row = { id: crypto.randomUUID(), active: true, ...free(fields, null) };
    products.push(row);
    return c.json(row, 201);
  });
  app.put('/products/:id', async (c) => {
    need(c, 'catalog.write');
    const row = find(products, c.req.param('id'));
    return c.json(Object.assign(row, free(await body(c), row)));
  });
  // The row stays, marked inactive, so what refers to the product still finds it. The new
  // `updated_at` brings the deletion to those who ask with `updated_since`.
  app.delete('/products/:id', (c) => {
    need(c, 'catalog.write');
    Object.assign(find(products, c.req.param('id')), { active: false, updated_at: now() });
    return c.body(null, 204);
  });
  app.get('/products/:id/price-history', (c) => {
    need(c);
    // Both entries are worked out from today's sale price, not from a stored history: a price of
    // 10 tells of a rise from 9.5 to 10, and of a cost that went from 6 to 7.2.
    const price = Number(find(products, c.req.param('id')).sale_price);
    return c.json([
      {
        at: at(-12),
        field: 'sale_price',
        old_value: dec(price * 0.95),
        new_value: dec(price),
        user_name: 'Elçin Quliyev',
      },
      {
        at: at(-60),
        field: 'cost_price',
        old_value: dec(price * 0.6),
        new_value: dec(price * 0.72),
        user_name: 'Elçin Quliyev',
      },
    ]);
  });
  app.get('/costing/products/:id/method', (c) => c.json({ method: (need(c), 'average') }));
  app.post('/products/:id/photo', async (c) => {
    need(c, 'catalog.write');
    const row = find(products, c.req.param('id'));
    const file = (await c.req.parseBody()).file;
    if (!(file instanceof File)) refuse(422, 'no_file', 'Fayl yoxdur');
    // The time in the name gives each new photo another address, so a cached older picture is not
    // shown in its place.
    const name = `/uploads/${row.id}-${Date.now()}.jpg`;
    tables.uploads.push({ id: name, type: file.type, data: new Uint8Array(await file.arrayBuffer()) });
    return c.json(Object.assign(row, { image_url: name, updated_at: now() }));
  });
  app.delete(
    '/products/:id/photo',
    (c) => (need(c, 'catalog.write'), c.json(Object.assign(find(products, c.req.param('id')), { image_url: null }))),
  );
  app.get('/uploads/:name', (c) => {
    // Uploads are kept under their whole path as id, so the prefix is put back before the search.
    const file = find(tables.uploads, `/uploads/${c.req.param('name')}`);
    return c.body(file.data, 200, { 'Content-Type': file.type });
  });
  app.get('/product-purchase-prices', (c) =>
    c.json((need(c), products.slice(0, 30).map((p) => ({ product_id: p.id, price: p.cost_price })))),
  );

  resource(app, '/categories', categories, { bare: true, write: ['catalog.write'] });
  resource(app, '/brands', brands, { write: ['catalog.write'], search: ['name', 'code'] });
  resource(app, '/suppliers', SUPPLIERS, { write: ['vendors.write'], search: ['name', 'contact', 'phone'] });
  app.get('/fixed-assets/lov', (c) =>
    c.json({
      categories:
        (need(c),
        [
          { id: 'computers', name: 'Kompüter texnikası' },
          { id: 'furniture', name: 'Mebel' },
        ]),
    }),
  );
}

/*
 * Turns a wholesaler's spreadsheet into stock and purchase prices, and proposes sale prices from
 * them. A supplier needs a saved column profile first; preview then reads the file into an upload,
 * which may be corrected through links between codes and products and is applied once. The preview
 * is worked out again from the stored lines at each of these steps, so it reflects the links,
 * markups and lists of that moment. Lists, links, uploads and markup rules live in memory, inside
 * the closure.
 */
import type { Company } from '../company';
import { body, dec, done, find, need, now, past, type Row, refuse, round2 } from '../kit';
import { columnOf, readLines } from '../sheet';
import { deliveriesOf } from './deliveries';

type Listed = { qty: number; price: number };

/** The price lists of wholesalers and the markups that make sale prices of them. */
export function wholesale(company: Company) {
  const { app, tables } = company;
  const { products, categories } = tables;
  const { rules: settings } = deliveriesOf(company);
  // At most eight active suppliers, as new objects, so profiles and dates set here don't touch the
  // company's table. Only the first starts with a profile; for the others a preview is refused
  // until one is saved.
  const suppliers: Row[] = tables.suppliers
    .filter((one) => one.active !== false)
    .slice(0, 8)
    .map(({ id, name }, i) => ({
      id,
      name,
      last_applied_at: null,
      profile:
        i === 0
          ? { header_row: 1, code_col: 'A', name_col: 'B', price_col: 'C', stock_col: 'D', barcode_col: null }
          : null,
    }));
  /** What each wholesaler has listed last, and which product his codes mean. */
  const lists = new Map<string, Map<string, Listed>>();
  // The key is the supplier's id, a space and his code, because two wholesalers may use the same
  // code for different products.
  const codes = new Map<string, string>();
  const [first] = suppliers;
  if (first) {
    // Gives the first supplier an earlier list to compare with: up to sixteen products, with
    // quantities 6, 11, 16 and so on, at three quarters of the sale price.
    const listed = products
      .slice(8, 24)
      .map((one, i) => [one.id, { qty: 6 + i * 5, price: round2(one.sale_price * 0.75) }] as const);
    lists.set(first.id, new Map(listed));
    first.last_applied_at = past(-9, '16:20');
  }
  const uploads: Row[] = [];
  const markups: Row[] = [];

  // A rule for the product itself wins over one for its category. The test for category_id keeps
  // rules without a category from matching products that have none.
  const markupOf = (product: Row) =>
    markups.find((rule) => rule.product_id === product.id) ??
    markups.find((rule) => rule.category_id && rule.category_id === product.category_id);
  const saleOf = (product: Row, price: number) => {
    const rule = markupOf(product);
    // A markup of 0 is a real value and is kept; only null or undefined falls back to the default.
    const pct = Number(rule?.markup_pct ?? settings.default_markup_pct);
    // A rounding step of 0 becomes 0.01, which avoids dividing by zero below. With price 10.30,
    // markup 20 and step 0.5, 12.36 / 0.5 is 24.72, rounded to 25 steps, so 12.50 is proposed.
    const step = Number(rule?.rounding ?? settings.price_rounding) || 0.01;
    return { markup_pct: String(pct), proposed: dec(Math.round((price * (1 + pct / 100)) / step) * step) };
  };

  // Only compares and stores nothing, so it can be run as often as needed. Once the upload is
  // applied, its own figures are in lists and would be the old ones.
  function preview(upload: Row) {
    const before = lists.get(upload.supplier_id);
    const rows = upload.lines.map((line: Row) => {
      const { code, name, barcode } = line;
      const linked = codes.get(`${upload.supplier_id} ${code}`);
      // A link made by hand comes first. Otherwise a line with a barcode is matched by that alone,
      // with no second try by code; a line without one has its code compared with both sku and
      // barcode.
      const product = products.find((one) =>
        linked ? one.id === linked : barcode ? one.barcode === barcode : one.sku === code || one.barcode === code,
      );
      const old = product && before?.get(product.id);
      const sale = product && saleOf(product, line.price);
      // Put through dec like the proposed price, so that the comparisons below are between values
      // of the same form.
      const now = product ? dec(product.sale_price) : null;
      return {
        row_no: line.row_no,
        code,
        name,
        product_id: product?.id ?? null,
        product_name: product?.name_az ?? null,
        match: product ? (linked ? 'linked' : barcode ? 'barcode' : 'code') : null,
        qty: String(line.qty),
        old_qty: old ? String(old.qty) : null,
        price: dec(line.price),
        old_price: old ? dec(old.price) : null,
        price_changed: !!old && old.price !== line.price,
        current_sale_price: now,
        proposed_sale_price: sale?.proposed ?? null,
        markup_pct: sale?.markup_pct ?? null,
        sale_price_changes: !!sale && sale.proposed !== now,
        apply_sale_price: !!sale && sale.proposed !== now,
      };
    });
    const listed = new Set(rows.map((row: Row) => row.product_id));
    // Products that had stock in the last list and are absent from this file. Those already at
    // zero are left out, so they aren't reported again with each upload.
    const gone = [...(before ?? [])].filter(([id, { qty }]) => !listed.has(id) && qty > 0);
    return {
      upload_id: upload.id,
      total_rows: rows.length,
      previous_upload_at: upload.previous_upload_at,
      matched: rows.filter((row: Row) => row.product_id).length,
      unmatched: rows.filter((row: Row) => !row.product_id).length,
      missing: gone.length,
      price_changes: rows.filter((row: Row) => row.price_changed).length,
      rows,
      missing_in_list: gone.map(([id, { qty }]) => ({
        product_id: id,
        name: find(products, id).name_az,
        old_qty: String(qty),
      })),
    };
  }

  app.get('/wholesale/suppliers', (c) => {
    need(c, 'wholesale.upload');
    return c.json(suppliers);
  });
  app.put('/wholesale/profiles/:id', async (c) => {
    need(c, 'wholesale.upload');
    find(suppliers, c.req.param('id')).profile = await body(c);
    return done(c);
  });
  app.post('/wholesale/:id/preview', async (c) => {
    need(c, 'wholesale.upload');
    const supplier = find(suppliers, c.req.param('id'));
    const { profile } = supplier;
    if (!profile) return refuse(409, 'no_profile', 'Əvvəlcə sütunları saxlayın.');
    const all = await readLines(c);
    // header_row counts from 1, the array from 0.
    const head = all[profile.header_row - 1] ?? [];
    const column = (name: string | null) => {
      if (!name) return -1;
      // A title in the heading row wins, whatever its case; only then are one or two letters read
      // as a column such as B or AA. An unset column gives -1, which reads as an undefined cell:
      // no name or barcode, and zero for price or stock.
      const at = head.findIndex((title) => title.trim().toLowerCase() === name.toLowerCase());
      const place = at >= 0 ? at : /^[A-Za-z]{1,2}$/.test(name) ? columnOf(name.toUpperCase()) : -1;
      return place >= 0 && place < head.length ? place : refuse(422, 'bad_column', 'Sütun tapılmadı.');
    };
    const names = ['code_col', 'name_col', 'price_col', 'stock_col', 'barcode_col'];
    const [code, name, price, stock, barcode] = names.map((one) => column(profile[one]));
    // Takes a decimal comma, so 12,5 becomes 12.5; blank or unreadable text becomes 0.
    const number = (text: string | undefined) => Number((text ?? '').replace(',', '.')) || 0;
    // Lines without a code are dropped, but row_no still counts them and so points at the row in
    // the file: with the heading in row 1, the first line after it is row 2.
    const lines = all.slice(profile.header_row).flatMap((cells, i) =>
      cells[code]?.trim()
        ? [
            {
              row_no: profile.header_row + i + 1,
              code: cells[code].trim(),
              name: cells[name]?.trim() || null,
              price: number(cells[price]),
              qty: number(cells[stock]),
              barcode: cells[barcode]?.trim() || null,
            },
          ]
        : [],
    );
    if (lines.length === 0) return refuse(422, 'empty_file', 'Fayl boşdur.');
    // Kept with the upload because applying overwrites the supplier's date.
    const previous_upload_at = supplier.last_applied_at;
    const upload = { id: crypto.randomUUID(), supplier_id: supplier.id, previous_upload_at, lines };
    uploads.unshift(upload);
    return c.json(preview(upload));
  });
  app.post('/wholesale/uploads/:id/link', async (c) => {
    need(c, 'wholesale.upload');
    const upload = find(uploads, c.req.param('id'));
    const { code, product_id } = await body(c);
    // The link belongs to the supplier, not to this upload, so his later files use it too.
    codes.set(`${upload.supplier_id} ${code}`, find(products, product_id).id);
    return c.json(preview(upload));
  });
  app.post('/wholesale/uploads/:id/apply', async (c) => {
    need(c, 'wholesale.upload');
    const upload = find(uploads, c.req.param('id'));
    if (upload.applied) refuse(409, 'already_applied', 'Bu yükləmə artıq tətbiq olunub.');
    const { update_sale_price, skip_sale_price_product_ids: skipped = [] } = await body(c);
    // Must run before the new list is stored, since it compares with the old one to find what is
    // missing.
    const { rows, missing_in_list } = preview(upload);
    const list = new Map(lists.get(upload.supplier_id));
    // Everything starts at zero with its last price, and the rows below fill in what the file has.
    // A product listed before with 6 pieces and now absent stays in the list with 0.
    for (const [id, { price }] of list) list.set(id, { qty: 0, price });
    let repriced = 0;
    for (const row of rows) {
      if (!row.product_id) continue;
      // If two rows lead to the same product, the later one stands.
      list.set(row.product_id, { qty: Number(row.qty), price: Number(row.price) });
      // Quantity and purchase price are stored by now; these conditions hold back only the sale
      // price.
      if (!update_sale_price || !row.apply_sale_price || skipped.includes(row.product_id)) continue;
      Object.assign(find(products, row.product_id), { sale_price: row.proposed_sale_price, updated_at: now() });
      repriced++;
    }
    lists.set(upload.supplier_id, list);
    upload.applied = true;
    find(suppliers, upload.supplier_id).last_applied_at = now();
    // Counts matched rows, so a product listed twice counts twice.
    const matched = rows.filter((row: Row) => row.product_id).length;
    return c.json({ updated: matched, zeroed: missing_in_list.length, sale_prices: repriced });
  });

  app.get('/wholesale/markup-rules', (c) => {
    need(c, 'wholesale.upload');
    const { default_markup_pct, price_rounding } = settings;
    return c.json({ default_markup_pct, price_rounding, rules: markups });
  });
  app.post('/wholesale/markup-rules', async (c) => {
    need(c, 'wholesale.upload');
    const { scope, product_id, category_id, markup_pct, rounding } = await body(c);
    const target =
      scope === 'product'
        ? products.find((one) => one.id === product_id)
        : categories.find((one) => one.id === category_id);
    if (!target) return refuse(422, 'bad_target', 'Kateqoriya və ya məhsul seçin.');
    const rule = {
      id: crypto.randomUUID(),
      scope,
      product_id,
      category_id,
      markup_pct,
      rounding,
      target_name: target.name_az ?? target.name,
    };
    // A new rule for the same target replaces the old one: after 20 and then 25 percent for one
    // category, only 25 is left.
    const same = markups.findIndex((one) => one.product_id === product_id && one.category_id === category_id);
    if (same >= 0) markups.splice(same, 1);
    markups.unshift(rule);
    return c.json(rule, 201);
  });
  app.delete('/wholesale/markup-rules/:id', (c) => {
    need(c, 'wholesale.upload');
    // indexOf compares by identity, so find has to return the very object held in markups.
    markups.splice(markups.indexOf(find(markups, c.req.param('id'))), 1);
    return done(c);
  });
}

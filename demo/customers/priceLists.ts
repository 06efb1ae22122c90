/*
 * Serves price lists with their items, answers what a customer pays for a product, and looks up
 * consignment stores. Items of all lists share one array, `tables.priceListItems`, and `setPrice`
 * is the one way the endpoints change it. Customers point to a list by `price_list_id`, so member
 * counts and prices are worked out from the rows at each request. A price comes from the
 * customer's active list if the product is on it, and otherwise from the product's sale price.
 */
import type { Company } from '../company';
import { at, body, dec, done, find, need, past, type Row, refuse, resource, search, uuid } from '../kit';
import { readSheet } from '../sheet';

/**
 * The first list gets every third of the first 150 products, the second every fourth, and so on. A
 * sale price of 10 with a discount of 10 percent gives 9. The id joins list and product just as
 * `setPrice` does; if the two differed, changing a price would add a second item.
 */
const makeItems = (lists: Row[], products: Row[]): Row[] =>
  lists.flatMap((list, n) =>
    products
      .slice(0, 150)
      .filter((_, i) => i % (n + 3) === 0)
      .map(({ id, sale_price }) => ({
        id: `${list.id}.${id}`,
        price_list_id: list.id,
        product_id: id,
        price: dec(Number(sale_price) * (1 - list.discount_pct / 100)),
      })),
  );

/** Price lists, what each customer pays by them, and the lookup of the customers' consignment stores. */
export function priceLists({ app, tables }: Company) {
  const { customers, priceLists: lists, products } = tables;
  // Built before the next line adds another list, so that list starts without items.
  tables.priceListItems = makeItems(lists, products);
  lists.push({ id: uuid('price list holidays'), name: 'Bayram qiymətləri', discount_pct: 0, active: true });
  const old = lists[2];
  for (const i of [4, 7]) Object.assign(customers[i], { price_list_id: old.id, price_list_name: old.name });

  const byId = new Map<string, Row>();
  /** Products are added later, too: by other workspaces of the example and by whoever uses it. */
  const productOf = (id: string): Row | undefined => {
    // Differing counts show that products were added, and the map is then refilled. It holds the
    // product rows themselves, so a changed name or price needs no refill.
    if (byId.size !== products.length) for (const product of products) byId.set(product.id, product);
    return byId.get(id);
  };
  // Reads the array from `tables` each time, because `setPrice` puts a new array there when it
  // removes an item and a kept reference would go stale.
  const itemsOf = (list: Row | undefined) => tables.priceListItems.filter((item) => item.price_list_id === list?.id);
  const membersOf = (list: Row) => customers.filter((row) => row.price_list_id === list.id);
  const setPrice = (list: Row, product_id: string, price: string | null) => {
    const id = `${list.id}.${product_id}`;
    const items = tables.priceListItems;
    const known = items.find((item) => item.id === id);
    // A null price takes the product off the list; if it was not there, the filter keeps
    // everything.
    if (price === null) tables.priceListItems = items.filter((item) => item !== known);
    else if (known) known.price = price;
    else items.push({ id, price_list_id: list.id, product_id, price });
  };

  const list = (id: string | undefined) => find(lists, id);
  app.get('/price-lists/:id/items', (c) => {
    need(c, 'catalog.read', 'catalog.write');
    const items = itemsOf(list(c.req.param('id'))).flatMap(({ product_id, price }) => {
      const product = productOf(product_id);
      if (!product) return [];
      return { product_id, name: product.name_az, code: product.barcode, base_price: dec(+product.sale_price), price };
    });
    return c.json(items);
  });
  app.put('/price-lists/:id/items', async (c) => {
    need(c, 'catalog.write');
    const prices = (await body(c)) as unknown as { product_id: string; price: string | null }[];
    const one = list(c.req.param('id'));
    // Checks the whole batch before the first price is set, so a bad one leaves the list
    // unchanged. Two decimals are required: "12.50" passes, "12.5" does not.
    if (prices.some(({ price }) => price !== null && !/^\d+\.\d\d$/.test(price))) refuse(422, 'bad_price');
    for (const { product_id, price } of prices) setPrice(one, product_id, price);
    return done(c);
  });
  app.post('/price-lists/:id/import', async (c) => {
    need(c, 'catalog.write');
    const one = list(c.req.param('id'));
    // Columns count by position, code first and price second, whatever their headings say.
    const rows = (await readSheet(c)).map(Object.values);
    const unknown_codes: string[] = [];
    for (const [code, price] of rows) {
      const product = products.find((p) => [p.barcode, p.plu_code, p.scale_product_code].includes(code));
      // A blank price removes the product from the list, and a decimal comma is accepted: "12,50"
      // is read as 12.5. Unknown codes are reported without stopping the other rows.
      if (product) setPrice(one, product.id, price ? dec(Number(price.replace(',', '.'))) : null);
      else unknown_codes.push(code);
    }
    return c.json({ updated: rows.length - unknown_codes.length, unknown_codes });
  });
  app.delete('/price-lists/:id', (c) => {
    need(c, 'catalog.write');
    const one = list(c.req.param('id'));
    const deleted = membersOf(one).length === 0;
    // A list that customers still point to is switched off instead of removed, so their
    // `price_list_id` keeps its target while `pricesOf` falls back to base prices.
    if (deleted) lists.splice(lists.indexOf(one), 1);
    else one.active = false;
    return c.json({ deleted });
  });
  resource(app, '/price-lists', lists, {
    read: ['catalog.read', 'customers.read', 'customers.write'],
    write: ['catalog.write'],
    bare: true,
    required: ['name'],
    show: (row) => ({
      id: row.id,
      name: row.name,
      active: row.active,
      note: row.note ?? null,
      item_count: itemsOf(row).length,
      customer_count: membersOf(row).length,
    }),
  });

  app.post('/customers/bulk-price-list', async (c) => {
    need(c, 'customers.write');
    const { customer_ids, price_list_id } = await body(c);
    const price_list_name = price_list_id && list(price_list_id).name;
    const changed = customers.filter((row) => customer_ids.includes(row.id) && row.price_list_id !== price_list_id);
    // Must be counted before the loop overwrites the old lists. Of five chosen customers, with one
    // already on this list and two on another, four are updated and two of them moved.
    const moved = changed.filter((row) => row.price_list_id).length;
    for (const row of changed) Object.assign(row, { price_list_id, price_list_name });
    return c.json({ updated: changed.length, moved });
  });

  // ---------------------------------------------------------------- what a customer pays

  /** The last time that a customer bought each product, at what was its price then. */
  const boughtBy = (customer: Row) => {
    const n = customers.indexOf(customer);
    const times = customer.last_sale_at ? 12 : 0;
    return new Map(
      Array.from({ length: times }, (_, k) => {
        // Purchases are derived from the customer's position, not read from orders. With 150
        // products or more, the customer at index 2 gets products 14, 25, 36 and so on, twelve
        // different ones, at 1, 0.92 and 1.06 times the sale price in turn.
        const product = products[(n * 7 + k * 11) % Math.min(products.length, 150)];
        const last_price = dec(Number(product.sale_price) * [1, 0.92, 1.06][k % 3]);
        return [product.id as string, { last_price, last_date: k ? at(-3 - k * 6) : past(0) }];
      }),
    );
  };
  const pricesOf = (customer: Row) => {
    const bought = boughtBy(customer);
    const own = lists.find((row) => row.id === customer.price_list_id && row.active);
    const listed = new Map(itemsOf(own).map((item) => [item.product_id as string, item.price as string]));
    const priceOf = (id: string) => ({
      price: listed.get(id) ?? dec(Number(productOf(id)?.sale_price)),
      source: listed.has(id) ? 'list' : 'base',
      ...(bought.get(id) ?? { last_price: null, last_date: null }),
    });
    return { priceOf, known: [...new Set([...listed.keys(), ...bought.keys()])] };
  };
  const readers = ['customers.read', 'customers.write', 'sales_orders.read', 'sales_orders.write'];
  app.get('/customers/:id/prices', (c) => {
    need(c, ...readers);
    const { priceOf } = pricesOf(find(customers, c.req.param('id')));
    // Ids without a product are left out of the answer; their base price would otherwise be
    // computed from undefined.
    const asked = (c.req.query('product_ids') ?? '').split(',').filter((id) => productOf(id));
    return c.json(Object.fromEntries(asked.map((id) => [id, priceOf(id)])));
  });
  app.get('/customers/:id/price-overview', (c) => {
    need(c, ...readers);
    const customer = find(customers, c.req.param('id'));
    const { priceOf, known } = pricesOf(customer);
    // Unlike `pricesOf`, this also finds a list that is switched off, so the answer can name it
    // and mark it inactive while the rows show base prices.
    const own = lists.find((row) => row.id === customer.price_list_id);
    return c.json({
      price_list_name: own?.name ?? null,
      price_list_active: own?.active ?? true,
      rows: known.map((id) => {
        const { price, ...rest } = priceOf(id);
        const product = productOf(id) as Row;
        const { name_az: name, barcode: code, sale_price } = product;
        return { product_id: id, name, code, base_price: dec(Number(sale_price)), customer_price: price, ...rest };
      }),
    });
  });

  app.get('/consignment/stores/lookup', (c) => {
    need(c);
    const { q, customer_id, expeditor_id, limit } = c.req.query();
    const districts = c.req.queries('district') ?? [];
    const rows = tables.stores.flatMap(({ id, name, customer_id: of }): Row[] => {
      const owner = find(customers, of);
      // An absent filter lets every store through; those given must all hold, and several
      // districts count as alternatives.
      const fits =
        (!customer_id || owner.id === customer_id) &&
        (districts.length === 0 || districts.includes(owner.district)) &&
        (!expeditor_id || owner.expeditor_id === expeditor_id);
      if (!fits) return [];
      const shop = { id, store_id: id, store_name: name };
      return [{ ...shop, customer_id: of, customer_no: owner.doc_no, customer_name: owner.name }];
    });
    // Cut after the search, so the limit counts matches. A missing, zero or non-numeric limit
    // means 50.
    return c.json(search(rows, q, ['store_name', 'customer_name', 'customer_no']).slice(0, Number(limit) || 50));
  });
}

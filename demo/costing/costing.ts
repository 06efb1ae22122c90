/*
 * Sets up the costing settings, the routes that show and change the method of a category, and then
 * the costing documents, valuation and reports. They share one `goods` helper and one settings
 * row, and rows are changed in place, so a method set by a document shows up here on the next
 * request. A category takes a new method directly only while no active product in it or below it
 * has a quantity; otherwise the change has to go through a document.
 */
import { accountId } from '../accounting/accounts';
import type { Company } from '../company';
import { body, done, find, need, type Row, refuse, uuid } from '../kit';
import { costDocs } from './docs';
import { METHODS, makeGoods } from './goods';
import { costingReports } from './reports';
import { must } from './rights';
import { valuation } from './valuation';

const READ = ['inventory.cost.view', 'cost.settings', 'cost.method.change', 'cost.standard'];

/** How the cost of goods is worked out, what changes it, and what the stock is worth. */
export function costing(company: Company) {
  const { app, tables } = company;
  const [shop] = tables.settings;
  tables.costSettings = [
    {
      id: uuid('cost settings'),
      default_method: 'avco',
      level: 'company',
      negative_cost: 'last_purchase',
      negative_autofix: true,
      variance_account_id: null,
      revaluation_account_id: accountId('611.4'),
    },
  ];
  // The row itself, not a copy: approving a method document for the whole company writes
  // `default_method` into this same object.
  const [settings] = tables.costSettings;
  const goods = makeGoods(company);
  const { categories, products, accounts } = tables;

  const called = (id: string | null) => {
    const account = accounts.find((one) => one.id === id);
    return account ? `${account.code} ${account.name}` : null;
  };
  const shownSettings = () => ({
    ...settings,
    allow_negative_stock: shop.allow_negative_stock,
    inventory_account: called(accountId('205')),
    cogs_account: called(accountId('701')),
    variance_account: called(settings.variance_account_id),
    revaluation_account: called(settings.revaluation_account_id),
    standard_in_use: goods.atStandard(null).length > 0,
  });
  app.get('/costing/settings', (c) => c.json((must(c, ...READ), shownSettings())));
  app.put('/costing/settings', async (c) => {
    must(c, 'cost.settings');
    const { level, allow_negative_stock, ...rules } = await body(c);
    if (level !== 'company') refuse(409, 'level_not_available', 'Bu səviyyə hələ yoxdur.');
    // Both accounts may be left empty, but a given one must exist and must not be a group. The
    // checks come before the first write, so a refused request changes nothing.
    for (const id of [rules.variance_account_id, rules.revaluation_account_id]) {
      if (id && !accounts.some((one) => one.id === id && !one.is_group))
        refuse(422, 'unknown_account', 'Hesab yoxdur.');
    }
    shop.allow_negative_stock = allow_negative_stock === true;
    // Picks the fields by name, so a `default_method` or `id` in the body can't slip into the row.
    const { negative_cost, negative_autofix, variance_account_id, revaluation_account_id } = rules;
    Object.assign(settings, { negative_cost, negative_autofix, variance_account_id, revaluation_account_id });
    return c.json(shownSettings());
  });

  app.get('/costing/categories', (c) => {
    must(c, ...READ);
    const there = goods.quantities('9999-12-31');
    const counts = new Map<string, { all: number; inStock: number }>();
    for (const product of products.filter((one) => one.active)) {
      const count = counts.get(product.category_id) ?? { all: 0, inStock: 0 };
      count.all++;
      // Any quantity other than zero counts, one below zero too.
      if (there.get(product.id)) count.inStock++;
      counts.set(product.category_id, count);
    }
    return c.json(
      categories.map(({ id, name, parent_id, costing_method }) => {
        // With an inherited method, `source` names the category it comes from; it stays empty when
        // the method is the category's own.
        const { method, source } = goods.method(id);
        // Adds up the categories below: counts of 3 and 2 products, with 1 and 2 in stock, give 5
        // and 3. A category without active products has no entry and adds zeros.
        const all = goods.below(id).map((one) => counts.get(one) ?? { all: 0, inStock: 0 });
        return {
          id,
          name,
          parent_id,
          costing_method,
          effective_method: method,
          source: source && source.id !== id ? source.name : '',
          product_count: all.reduce((n, one) => n + one.all, 0),
          stock_product_count: all.reduce((n, one) => n + one.inStock, 0),
        };
      }),
    );
  });
  app.put('/costing/categories/:id/method', async (c) => {
    must(c, 'cost.settings');
    const category: Row = find(categories, c.req.param('id'));
    const { costing_method } = await body(c);
    // `null` passes on purpose: it clears the category's own method.
    if (costing_method !== null && !METHODS.includes(costing_method)) refuse(422, 'method_required', 'Metod yoxdur.');
    const there = goods.quantities('9999-12-31');
    const inside = new Set(goods.below(category.id));
    if (products.some((one) => one.active && inside.has(one.category_id) && there.get(one.id))) {
      refuse(409, 'method_change_doc_required', 'Metodu sənədlə dəyişin.');
    }
    category.costing_method = costing_method;
    return done(c);
  });
  app.get('/costing/products/:id/method', (c) => {
    need(c);
    return c.json({ method: goods.method(find(products, c.req.param('id')).category_id).method });
  });

  costDocs(company, goods);
  valuation(company, goods);
  costingReports(company, goods);
}

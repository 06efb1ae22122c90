import type { Company } from '../company';
import { body, day, dec, find, type Row, round2, sum, uuid } from '../kit';
import type { Goods } from './goods';
import { must } from './rights';

// By how much the stock has always been below its account, and the entries that have closed that.
const DIFFERENCE = -340.5;

/** What the goods are worth at a date, against the inventory account. */
export function valuation({ app, tables }: Company, goods: Goods) {
  const { products, categories } = tables;
  tables.ledgerFixes = [];

  const report = (on: string, { location_id, method, category_id }: Record<string, string> = {}) => {
    const there = goods.quantities(on, location_id);
    const inside = category_id ? new Set(goods.below(category_id)) : null;
    const known = new Map(
      categories.map((one) => [one.id, { name: one.name, method: goods.method(one.id).method }] as const),
    );
    const rows = products.flatMap((product) => {
      const qty = there.get(product.id) ?? 0;
      const category = known.get(product.category_id);
      const by = category?.method ?? goods.companyMethod();
      if (qty === 0 || (method && by !== method) || (inside && !inside.has(product.category_id))) return [];
      const cost = Number(product.cost_price);
      return {
        product_id: product.id,
        name: product.name_az,
        method: by,
        qty,
        unit_cost: dec(cost, 4),
        value: dec(qty * cost),
        category: category?.name ?? '',
        flag: qty < 0 ? 'negative' : cost === 0 ? 'zero_cost' : '',
      };
    });
    const total = round2(sum(rows, (row) => row.value));
    const closed = sum(
      tables.ledgerFixes.filter((one) => one.date <= on),
      (one) => one.amount,
    );
    const whole = !location_id && !method && !category_id;
    const diff = round2(DIFFERENCE - closed);
    return {
      rows,
      total: dec(total),
      gl_balance: whole ? dec(total - diff) : null,
      gl_diff: whole ? dec(diff) : null,
      zero_cost_count: rows.filter((row) => row.flag === 'zero_cost').length,
      negative_count: rows.filter((row) => row.flag === 'negative').length,
    };
  };
  app.get('/costing/reports/valuation', (c) => {
    must(c, 'inventory.cost.view');
    const { on = day(), ...filter } = c.req.query();
    if (filter.category_id) find(categories, filter.category_id);
    return c.json(report(on, filter));
  });
  app.post('/costing/reports/valuation/reconcile', async (c) => {
    must(c, 'cost.settings');
    const { on = day() } = await body(c);
    const fix: Row = { id: uuid(`ledger fix ${on}`), date: on, amount: Number(report(on).gl_diff) };
    if (fix.amount !== 0) tables.ledgerFixes.push(fix);
    return c.json(report(on));
  });
}

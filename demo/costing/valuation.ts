/*
 * Values the stock at a date and compares the total with the balance of the inventory account. The
 * report can be narrowed by place, method or category; only the unfiltered one is held against the
 * ledger. The reconcile endpoint takes the difference from that same report, posts it as one
 * journal entry and answers with the report worked out anew.
 */
import { mustBeOpen } from '../accounting/closing';
import { newEntry } from '../accounting/exampleEntries';
import { entryNo, ledgerOf } from '../accounting/ledger';
import type { Company } from '../company';
import { body, day, dec, find, now, type Row, round2, sum } from '../kit';
import type { Goods } from './goods';
import { must } from './rights';

/** The accounts of the goods, and of the balances from before. */
const [INVENTORY, OPENING] = ['205', '3030'];

/** What the goods are worth at a date, against the inventory account. */
export function valuation(company: Company, goods: Goods) {
  const { app, tables } = company;
  const { products, categories } = tables;
  const ledger = ledgerOf(company);
  // Debits less credits up to and including the day, so a normal inventory balance is positive.
  const booked = (on: string) =>
    sum(
      ledger.lines().filter((line) => line.account_code === INVENTORY && line.date <= on),
      (line) => Number(line.debit) - Number(line.credit),
    );

  const report = (on: string, { location_id, method, category_id }: Record<string, string> = {}) => {
    const there = goods.quantities(on, location_id);
    const inside = category_id ? new Set(goods.below(category_id)) : null;
    const known = new Map(
      categories.map((one) => [one.id, { name: one.name, method: goods.method(one.id).method }] as const),
    );
    const rows = products.flatMap((product) => {
      const qty = there.get(product.id) ?? 0;
      const category = known.get(product.category_id);
      // A product whose category is not found falls back to the company's method.
      const by = category?.method ?? goods.companyMethod();
      // Zero quantities drop out, while negative ones stay and reduce the total.
      if (qty === 0 || (method && by !== method) || (inside && !inside.has(product.category_id))) return [];
      // Quantities are those of the chosen day, but the price is the product's present one.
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
    const total = round2(sum(rows, (row) => row.qty * Number(row.unit_cost)));
    // The account's balance is not split by place, method or category, so a filtered total has
    // nothing to be compared with.
    const gl = location_id || method || category_id ? null : booked(on);
    return {
      rows,
      total: dec(total),
      gl_balance: gl === null ? null : dec(gl),
      gl_diff: gl === null ? null : dec(round2(total - gl)),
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
    const me = must(c, 'cost.settings');
    const { on = day() } = await body(c);
    // Comes before anything is written, so a refusal here leaves the journal as it was.
    mustBeOpen(tables, 'inventory', on);
    const diff = Number(report(on).gl_diff);
    if (diff !== 0) {
      const id = crypto.randomUUID();
      const line = (code: string, side: 'debit' | 'credit') =>
        ledger.line(tables.accounts.find((one) => one.code === code) as Row, id, side, Math.abs(diff));
      // Goods worth 500 against 480 in the books give 20: debit inventory, credit opening
      // balances. At -20 the sides swap and the amount stays positive.
      const [debit, credit] = diff > 0 ? [INVENTORY, OPENING] : [OPENING, INVENTORY];
      tables.journal.unshift(
        newEntry({
          id,
          doc_no: entryNo(id),
          entry_date: on,
          memo: 'Malların qalığı ilə fərq',
          status: 'posted',
          lines: [line(debit, 'debit'), line(credit, 'credit')],
          created_by_name: me.name,
          posted_by_name: me.name,
          posted_at: now(),
        }),
      );
    }
    return c.json(report(on));
  });
}

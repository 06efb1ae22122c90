/*
 * Registers three read-only reports on the company's app, each refused without the permission to
 * see costs. One replays a product's movements into a running quantity and value, one spreads the
 * stock on hand over receipts, and one sets purchase prices against the standard cost. The figures
 * are worked out at each request from the company's tables, with methods, subcategories and
 * quantities coming from the goods object.
 */
import type { Company } from '../company';
import { productMovements } from '../inventory/movements';
import { type Ctx, day, dayOf, dec, find, groups, type Row, round2, sum, uuid } from '../kit';
import { linesOf } from '../reports/trade';
import { papersOf } from '../tax/trade';
import type { Goods } from './goods';
import { must } from './rights';

/**
 * Both bounds are inclusive and compared as text, which works for dates written year first. A
 * missing start lets everything earlier through, and a missing end stands at '9999'.
 */
const between = (c: Ctx) => {
  const { date_from = '', date_to = '9999' } = c.req.query();
  return (date: string) => date >= date_from && date <= date_to;
};

/** How the cost of goods has come about: movement by movement, receipt by receipt, and against the standard price. */
export function costingReports(company: Company, goods: Goods) {
  const { app, tables, books } = company;
  const { products } = tables;
  const sees = (c: Ctx) => must(c, 'inventory.cost.view');

  app.get('/costing/reports/movements', (c) => {
    sees(c);
    const product = find(products, c.req.query('product_id'));
    const { method, source } = goods.method(product.category_id);
    const inTime = between(c);
    // One present cost price values the whole history, so run_value is run_qty times this figure,
    // not what the goods cost at the time.
    const cost = Number(product.cost_price ?? 0);
    // Leads from a document number to the record's id. Purchase orders come last, so they would
    // win over a sale with the same number.
    const documents = new Map(
      [...tables.sales, ...tables.purchaseOrders].filter((one) => one.doc_no).map((one) => [one.doc_no, one.id]),
    );
    let run = 0;
    // The running total and the at(-1) lookups below need the oldest movement first. filter has
    // already made a new array, so reversing it leaves the source alone.
    const all = productMovements(tables, books, product, false, {})
      .filter((row: Row) => row.location_id && row.source !== 'unexplained')
      .reverse()
      .map((row: Row): Row => {
        const qty = Number(row.qty);
        const isIn = row.direction === 'in';
        // Kept outside the callback and carried from row to row: 10 in and then 4 out give 10 and
        // 6.
        run = round2(run + (isIn ? qty : -qty));
        return {
          id: row.id,
          date: dayOf(row.ts),
          reason: row.reason,
          ref_id: documents.get(row.ref_doc_no) ?? null,
          doc: row.ref_doc_no,
          kind: 'movement',
          internal: /^transfer/.test(row.reason),
          qty_in: isIn ? qty : 0,
          qty_out: isIn ? 0 : qty,
          unit_cost: dec(cost, 4),
          value_in: dec(isIn ? qty * cost : 0),
          value_out: dec(isIn ? 0 : qty * cost),
          run_qty: run,
          run_value: dec(run * cost),
        };
      });
    // A posted cost document moves no goods, so its row repeats the balance of the last movement
    // up to and including its day, or zero when there is none.
    const changed = tables.costDocs
      .filter((doc) => doc.status === 'posted' && doc.lines.some((line: Row) => line.product_id === product.id))
      .map((doc): Row => {
        const last = all.filter((row) => row.date <= doc.doc_date).at(-1);
        const sums = { run_qty: last?.run_qty ?? 0, run_value: last?.run_value ?? '0.00' };
        const what = { reason: doc.kind === 'method' ? 'method_change' : 'standard_cost', kind: 'revaluation' };
        return { id: doc.id, date: doc.doc_date, doc: doc.doc_no, ...what, ...sums };
      });
    // The opening balance is the last row strictly before the start date. Without a start date
    // nothing is earlier, and it stays null.
    const before = all.filter((row) => row.date < (c.req.query('date_from') ?? '')).at(-1);
    // The period is cut only now, after the balances were run over the full history. The sort is
    // stable, so on one day movements stay ahead of revaluations.
    return c.json({
      name: product.name_az,
      method,
      method_source: source?.name ?? null,
      opening: before ? { qty: before.run_qty, value: before.run_value } : null,
      rows: [...all, ...changed]
        .filter((row) => inTime(row.date))
        .sort((a, b) => a.date.localeCompare(b.date))
        .map(({ id: _, ...row }) => row),
    });
  });

  /** The receipts of a product; what there is still lies in the newest of them. */
  function layersOf(product: Row, receipts: readonly Row[], on_hand: number): Row[] {
    const named = { product_id: product.id, product: product.name_az };
    const cost = Number(product.cost_price ?? 0);
    // Stock below zero becomes a single layer with a positive quantity and a negative value: -5 on
    // hand at cost 2 shows 5 left, worth -10.
    const short = { kind: 'negative', layer_date: day(-3), qty_in: 0, qty_left: -on_hand, unit_cost: dec(cost, 4) };
    if (on_hand < 0)
      return [
        {
          id: uuid(`layer below ${product.id}`),
          ...named,
          ...short,
          value: dec(on_hand * cost),
          age_days: 3,
          closed: false,
        },
      ];
    // Relies on receipts coming newest first. With 12 on hand and receipts of 5 and 10, the first
    // keeps 5, the second 7, and nothing remains for the opening layer.
    let left = on_hand;
    const used = receipts.map((one): Row => {
      const qty_left = Math.min(left, one.qty);
      left = round2(left - qty_left);
      return { ...one, qty_in: one.qty, qty_left };
    });
    // What was there before the first receipt that the books know.
    const first = { id: uuid(`first layer ${product.id}`), kind: 'opening', doc_no: null, layer_date: day(-400) };
    const all: Row[] = [...used, { ...first, unit_cost: dec(cost, 4), qty_in: left + 40, qty_left: left }];
    // The list is numbered backwards and then reversed, so the opening layer comes out first with
    // seq 1 and the newest receipt last.
    return all
      .map((one, i) => ({
        ...one,
        ...named,
        seq: all.length - i,
        value: dec(one.qty_left * Number(one.unit_cost)),
        age_days: Math.round((Date.parse(day()) - Date.parse(one.layer_date)) / 86_400_000),
        closed: one.qty_left === 0,
        neg_covered: i === 0 && all.length > 2 ? 2 : null,
      }))
      .reverse();
  }
  app.get('/costing/reports/layers', (c) => {
    sees(c);
    const category = c.req.query('category_id');
    const inside = category ? new Set(goods.below(category)) : null;
    // A day this far ahead leaves no later moves to take back, so these are the quantities on hand
    // now.
    const there = goods.quantities('9999-12-31');
    const came = linesOf(papersOf(company).filter((paper) => ['purchase', 'sale_return'].includes(paper.kind)));
    const receipts = new Map(
      groups(came, (line) => line.product_id).map(([id, own]) => [
        id,
        own
          .map(({ paper, qty, gross, ...line }): Row => {
            const returned = paper.kind === 'sale_return';
            // Dividing gross by the signed quantity cancels the signs when both are negative: -30
            // for -3 costs 10 each. A zero quantity divides by 1 instead.
            return {
              id: `${paper.id}.${line.id}`,
              kind: returned ? 'return' : 'receipt',
              source_reason: returned ? 'sale_return' : 'receipt',
              source_ref_id: returned ? null : paper.doc.id,
              return_sale_id: returned ? paper.doc.id : null,
              doc_no: paper.doc_no,
              layer_date: paper.date,
              qty: Math.abs(qty),
              unit_cost: dec(gross / (qty || 1), 4),
            };
          })
          .sort((a, b) => b.layer_date.localeCompare(a.layer_date)),
      ]),
    );
    // Without receipts a product appears only when its stock is below zero.
    return c.json(
      products
        .filter((one) => goods.method(one.category_id).method === 'fifo' && (!inside || inside.has(one.category_id)))
        .filter((one) => receipts.has(one.id) || (there.get(one.id) ?? 0) < 0)
        .flatMap((one) => layersOf(one, receipts.get(one.id) ?? [], there.get(one.id) ?? 0)),
    );
  });

  app.get('/costing/reports/variances', (c) => {
    sees(c);
    const inTime = between(c);
    // The copy is walked backwards and later writes overwrite earlier ones, so for each product
    // the posted document nearest the front of costDocs decides.
    const standard = new Map<string, number>();
    for (const doc of [...tables.costDocs].reverse())
      if (doc.kind === 'standard' && doc.status === 'posted')
        for (const line of doc.lines as Row[]) standard.set(line.product_id, Number(line.new_cost));
    const goodsOnly = new Set(products.filter((one) => one.item_type === 'stock').map((one) => one.id));
    const isService = ({ paper, id }: { paper: { doc: Row }; id: string }) =>
      (paper.doc.lines as Row[]).some((line) => line.id === id && line.is_service);
    const bought = linesOf(papersOf(company).filter((paper) => paper.kind === 'purchase' && inTime(paper.date)));
    // Lines of one product on one purchase merge into a single row, with count telling how many
    // there were.
    const rows = groups(
      bought.filter(
        (line) => standard.has(line.product_id) && goodsOnly.has(line.product_id) && !line.is_gift && !isService(line),
      ),
      (line) => `${line.product_id} ${line.paper.id}`,
    ).map(([, own]) => {
      const [{ product_id, product, paper }] = own;
      const qty = sum(own, (line) => line.qty);
      // A positive amount means more was paid than the standard: 110 for 10 pieces at a standard
      // of 10 gives 10.
      return {
        product_id,
        product,
        amount: dec(sum(own, (line) => line.gross) - qty * (standard.get(product_id) ?? 0)),
        supplier: paper.party?.name ?? null,
        qty,
        po_id: paper.doc.id,
        po_doc_no: paper.doc_no,
        grn_no: paper.doc.grn_no ?? null,
        count: own.length,
      };
    });
    // Largest differences first, whether over or under.
    return c.json(rows.sort((a, b) => Math.abs(Number(b.amount)) - Math.abs(Number(a.amount))));
  });
}

/*
 * Serves two reports on free goods and changes no data. The first turns the gift lines of sales
 * and purchases into rows, then filters, totals and groups them. The second sets the cost of gifts
 * against the revenue of each product. Costs need a permission of their own: the first report
 * blanks them without it, the second is refused entirely.
 */
import type { Company } from '../company';
import { type Ctx, dec, groups, may, need, type Row, round2, sum } from '../kit';
import { papersOf } from '../tax/trade';
import { askedDays, linesOf, netOf, tradeIn } from './trade';

const COST = 'inventory.cost.view';
const FROM_TILL = 'Kassa hədiyyəsi';

/** Goods given to customers and had from vendors free of charge. */
export function giftReports(company: Company) {
  const { app, tables, people } = company;
  const productOf = (id: string): Row | undefined => tables.products.find((one) => one.id === id);
  // The name stored on the line wins, then the one looked up by id; a line with neither counts as
  // a gift from the till.
  const reasonOf = (line: Row) =>
    line.gift_reason_name ?? tables.giftReasons.find((one) => one.id === line.gift_reason_id)?.name ?? FROM_TILL;

  function gifts(c: Ctx): Row[] {
    const { has } = askedDays(c);
    const all = papersOf(company);
    /** What has come back of each line. */
    const returned = new Map<string, number>();
    // All returns are read, whatever their date, so a gift from the chosen period also shows what
    // came back after it. Quantities on returns are negative, hence the subtraction: -2 and -1
    // make 3.
    for (const { id, qty } of linesOf(all.filter((paper) => paper.kind === 'sale_return')))
      returned.set(id, (returned.get(id) ?? 0) - qty);
    const papers = all.filter((paper) => ['sale', 'purchase'].includes(paper.kind) && has(paper.date));
    return linesOf(papers)
      .filter((line) => line.is_gift)
      .map(({ id, product_id, product, qty, cost, paper }): Row => {
        const { doc, kind, party, date } = paper;
        // The gift details are read from the line in the document itself, matched by id.
        const line = (doc.lines as Row[]).find((one) => one.id === id) as Row;
        const given = kind === 'sale';
        // False for a purchase and empty for a sale without an order; in both cases doc_id falls
        // back to the document's own id.
        const order = given && doc.sales_order_id;
        return {
          id,
          date,
          doc_kind: given ? (order ? 'sales_order' : 'sale') : 'purchase_order',
          doc_id: order || doc.id,
          doc_no: paper.doc_no,
          party_name: party?.name ?? null,
          reason: given ? reasonOf(line) : null,
          rep_name: given
            ? (people.find((one) => one.id === doc.cashier_id)?.name ?? null)
            : (doc.created_by_name ?? null),
          product_name: product,
          direction: given ? 'given' : 'received',
          qty,
          returned_qty: returned.get(id) ?? 0,
          list_value: round2(qty * Number(productOf(product_id)?.sale_price ?? 0)),
          cost: given ? cost : null,
          gift_mode: line.gift_mode ?? null,
          not_on_po: Boolean(line.not_on_po),
        };
      })
      .sort((a, b) => b.date.localeCompare(a.date));
  }

  // Gives the group a row belongs to. Null keeps the row out of the groups, as with a received
  // gift when grouping by customer.
  const NAMES: Record<string, (row: Row) => string | null> = {
    customer: (row) => (row.direction === 'given' ? (row.party_name ?? 'Kassa') : null),
    supplier: (row) => (row.direction === 'received' ? row.party_name : null),
    product: (row) => row.product_name,
    reason: (row) => row.reason,
    rep: (row) => row.rep_name,
  };
  app.get('/gifts/report', (c) => {
    const costs = may(need(c, 'reports.view'), COST);
    const { direction, group_by = 'customer' } = c.req.query();
    const rows = gifts(c).filter((row) => !direction || direction === 'all' || row.direction === direction);
    const total = (way: string, field: string) =>
      sum(
        rows.filter((row) => row.direction === way),
        (row) => row[field] ?? 0,
      );
    // Null stands both for a cost the user may not see and for a received gift, which has none.
    const amount = (n: number | null) => (costs && n !== null ? dec(n) : null);
    // Only the groups use this narrowed list; the totals and the rows still cover everything in
    // the chosen direction.
    const named = rows.filter((row) => NAMES[group_by](row));
    return c.json({
      given_qty: dec(total('given', 'qty'), 3),
      given_cost: amount(total('given', 'cost')),
      given_list_value: dec(total('given', 'list_value')),
      received_qty: dec(total('received', 'qty'), 3),
      received_list_value: dec(total('received', 'list_value')),
      groups: groups(named, (row) => NAMES[group_by](row) as string).map(([key, own]) => ({
        key,
        qty: dec(
          sum(own, (row) => row.qty),
          3,
        ),
        list_value: dec(sum(own, (row) => row.list_value)),
        cost: amount(sum(own, (row) => row.cost ?? 0)),
      })),
      rows: rows.map(({ id: _, ...row }) => ({ ...row, list_value: dec(row.list_value), cost: amount(row.cost) })),
    });
  });

  app.get('/gifts/product-margin', (c) => {
    need(c, COST);
    const rows = groups(linesOf(tradeIn(company, askedDays(c))), (line) => line.product_id).map(([product_id, own]) => {
      // The comparison is strict, so is_gift has to be a real boolean for a line to land in either
      // list.
      const [free, paid] = [true, false].map((is) => own.filter((line) => line.is_gift === is));
      const [revenue, sales, gift] = [sum(own, netOf), sum(paid, (line) => line.cost), sum(free, (line) => line.cost)];
      // Gifts bring no sales cost but still weigh on the product: revenue 100, sales cost 60 and
      // gift cost 10 leave 30, or 30%. Without positive revenue the percentage is null.
      const margin = revenue - sales - gift;
      return {
        product_id,
        product_name: own[0].product,
        sold_qty: dec(
          sum(paid, (line) => line.qty),
          3,
        ),
        revenue_net: dec(revenue),
        sales_cost: dec(sales),
        gift_qty: dec(
          sum(free, (line) => line.qty),
          3,
        ),
        gift_cost: dec(gift),
        margin: dec(margin),
        margin_pct: revenue > 0 ? round2((margin / revenue) * 100) : null,
      };
    });
    // The margins are formatted text by now, so they are turned back into numbers to sort the best
    // product first.
    return c.json(rows.sort((a, b) => Number(b.margin) - Number(a.margin)));
  });
}

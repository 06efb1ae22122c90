import type { Company } from '../company';
import { body, type Ctx, dec, find, mustBe, need, type Row, refuse, sum } from '../kit';

/** Goods of one sale that an agent takes back: they are counted against what the customer owes. */
export function fieldReturns({ app, tables, books }: Company) {
  const { customers, sales } = tables;
  // Some of the till's customers are the agent's, so that he has sales of which goods can come back.
  sales.slice(0, 12).forEach((sale, i) => {
    const customer = customers[(i % 3) * 2];
    if (!sale.customer_id) Object.assign(sale, { customer_id: customer.id, customer_name: customer.name });
  });
  const back = new Map<string, number>();
  const left = (line: Row) => Number(line.qty) - (back.get(line.id) ?? 0);
  const net = (line: Row) => Number(line.line_total) / Number(line.qty);
  const asked = (c: Ctx) => find(sales, c.req.param('sale'));

  for (const root of ['/customer-card', '/field/customers']) {
    app.get(`${root}/:id/sales/:sale`, (c) => {
      need(c);
      const { doc_no, server_ts, lines } = asked(c);
      return c.json({
        doc_no,
        date: server_ts,
        lines: lines.map((line: Row) => ({
          ...{ sale_line_id: line.id, product_id: line.product_id, product_name: line.product_name },
          ...{ sold_qty: String(line.qty), returnable_qty: String(left(line)), unit_net: dec(net(line)) },
        })),
      });
    });
    app.post(`${root}/:id/sales/:sale/return`, async (c) => {
      need(c, 'ar.write');
      const sale = asked(c);
      mustBe(sale, 'completed', 'partially_returned');
      const { lines } = await body(c);
      const taken: { qty: number; line: Row }[] = lines.map((one: Row) => ({
        qty: Number(one.qty),
        line: find(sale.lines as Row[], one.sale_line_id),
      }));
      if (taken.some(({ qty, line }) => qty > left(line))) refuse(409, 'over_return');
      for (const { qty, line } of taken) back.set(line.id, (back.get(line.id) ?? 0) + qty);
      const refund = sum(taken, ({ qty, line }) => qty * net(line));
      const customer = find(customers, c.req.param('id'));
      const fields = { id: crypto.randomUUID(), method: 'return', status: 'recorded' };
      books.customers.payOldest(books.customers.receive(customer, refund, fields));
      return c.json({ refund_amount: dec(refund) });
    });
  }
}

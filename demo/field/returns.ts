import { left as leftOf } from '../books/ledger';
import type { Company } from '../company';
import { body, type Ctx, dec, find, may, mustBe, need, type Row, refuse, sum } from '../kit';
import { RETURN_PASSCODE } from '../pos/till';
import { type Taken, takenBack } from '../sales/takenBack';

/** Goods of one sale that an agent takes back: they are counted against what the customer owes. */
export function fieldReturns(company: Company) {
  const { app, tables } = company;
  const { customers, sales } = tables;
  // Some of the till's customers are the agent's, so that he has sales of which goods can come back.
  sales.slice(0, 12).forEach((sale, i) => {
    const customer = customers[(i % 3) * 2];
    if (!sale.customer_id) Object.assign(sale, { customer_id: customer.id, customer_name: customer.name });
  });
  const { returned, debtOf, take } = takenBack(company);
  const left = (line: Row) => Number(line.qty) - returned(line);
  const net = (line: Row) => Number(line.line_total) / Number(line.qty);
  const asked = (c: Ctx) => find([...tables.sales, ...tables.pastSales], c.req.param('sale'));

  // ---------------------------------------------------------------- by product, over all sales of a customer

  const takenOf = (sale: Row, lines: Row[]): Taken[] =>
    lines.map((one) => ({ qty: Number(one.qty), line: find(sale.lines as Row[], one.sale_line_id) }));
  /** Only as much as is left, and all of it where the customer pays by instalments. */
  const mustFit = (sale: Row, taken: readonly Taken[], of?: object) => {
    if (taken.some(({ qty, line }) => qty > left(line))) refuse(409, 'over_return', undefined, of);
    const stays = (line: Row) => left(line) > sum(taken, (one) => (one.line === line ? one.qty : 0));
    if (sale.tenders.some(({ type }: Row) => type === 'internal_credit') && (sale.lines as Row[]).some(stays))
      refuse(409, 'credit_internal_full_return', 'Kreditlə satış yalnız tam qaytarılır.', of);
  };
  const isOpen = (sale: Row) => ['completed', 'partially_returned'].includes(sale.status);
  app.get('/sales/returns/lookup', (c) => {
    need(c, 'pos.use', 'pos.refund', 'ar.write');
    const customer = find(customers, c.req.query('customer_id'));
    const lines = sales
      .filter((sale) => sale.customer_id === customer.id && isOpen(sale))
      .flatMap((sale) => sale.lines.map((line: Row) => ({ sale, line })))
      .filter(({ line }) => left(line) > 0);
    return c.json(
      lines.map(({ sale, line }) => {
        const product = tables.products.find((one) => one.id === line.product_id);
        const debt = debtOf(sale);
        return {
          sale_id: sale.id,
          sale_line_id: line.id,
          sale_ts: sale.server_ts,
          sale_doc_no: sale.doc_no,
          sales_order_doc_no: null,
          product_id: line.product_id,
          product_name: line.product_name,
          unit: product?.unit ?? 'pcs',
          barcode: product?.barcode ?? null,
          is_gift: Boolean(line.is_gift),
          remaining: String(left(line)),
          unit_refund: dec(net(line)),
          whole_only: product?.unit !== 'kg',
          tender_types: sale.tenders.map(({ type }: Row) => type),
          open_debt: dec(debt ? leftOf(debt) : 0),
        };
      }),
    );
  });
  app.post('/sales/returns/batch', async (c) => {
    const me = need(c, 'pos.use', 'pos.refund', 'ar.write');
    const { groups, admin_passcode, doc_date, reason } = await body(c);
    if (!may(me, 'pos.refund') && admin_passcode !== RETURN_PASSCODE) refuse(403, 'invalid_passcode', 'Kod yanlışdır.');
    const asked: { sale: Row; taken: Taken[]; how: Row }[] = groups.map(({ sale_id, lines, ...how }: Row) => {
      const sale = find(sales, sale_id);
      const of = { sale_id, sale_doc_no: sale.doc_no };
      if (!isOpen(sale)) refuse(409, 'not_returnable', undefined, of);
      if (doc_date < sale.server_ts.slice(0, 10)) {
        refuse(422, 'doc_date_before_source', undefined, { ...of, source_date: sale.server_ts });
      }
      const taken = takenOf(sale, lines);
      mustFit(sale, taken, of);
      return { sale, taken, how };
    });
    return c.json(
      asked.map(({ sale, taken, how: { refund_method, debt_first } }) =>
        take(me, sale, taken, { refund_method, debt_first, doc_date, reason }),
      ),
    );
  });

  // ---------------------------------------------------------------- of one sale

  for (const root of ['/customer-card', '/field/customers']) {
    app.get(`${root}/:id/sales/:sale`, (c) => {
      need(c);
      const { doc_no, server_ts, lines } = asked(c);
      return c.json({
        doc_no,
        date: server_ts,
        lines: lines.map((line: Row) => ({
          sale_line_id: line.id,
          product_id: line.product_id,
          product_name: line.product_name,
          sold_qty: String(line.qty),
          returnable_qty: String(left(line)),
          unit_net: dec(net(line)),
        })),
      });
    });
    app.post(`${root}/:id/sales/:sale/return`, async (c) => {
      const me = need(c, 'ar.write');
      const sale = asked(c);
      mustBe(sale, 'completed', 'partially_returned');
      const { lines, reason } = await body(c);
      const taken = takenOf(sale, lines);
      mustFit(sale, taken);
      const { refund_amount } = take(me, sale, taken, { refund_method: 'credit', reason });
      return c.json({ refund_amount });
    });
  }
}

import { isMoney } from '../books/ledger';
import type { Company } from '../company';
import { type Ctx, dec, need, type Row, round2, sum } from '../kit';
import { dayOf } from './activity';

/** What an agent's customers have bought, given back and paid in a period. */
export function fieldReports({ app, tables }: Company) {
  const { customers, payments, salesOrders } = tables;

  const asked = (c: Ctx) => {
    const me = need(c, 'field.use', 'reports.view');
    const { date_from = '', date_to = '9' } = c.req.query();
    const within = (instant: string) => dayOf(instant) >= date_from && dayOf(instant) <= date_to;
    const own = new Set(customers.filter((row) => row.expeditor_id === me.id).map((row) => row.id));
    const paid = payments.filter(
      (row) =>
        (row.collector_id === me.id || own.has(row.customer_id)) &&
        !['pending', 'rejected', 'cancelled'].includes(row.status) &&
        isMoney(row) &&
        within(row.created_at),
    );
    return { me, date_from, date_to, within, paid };
  };
  const payers = (rows: Row[]) => new Set(rows.map((row) => row.customer_id)).size;

  app.get('/reports/expeditor-collections', (c) => {
    const { me, paid } = asked(c);
    const items = paid
      .sort((a, b) => (a.created_at < b.created_at ? 1 : -1))
      .map(({ id, customer_id, customer_name, created_at, method, doc_no, amount, collector_id, taken_by_name }) => {
        const by_me = collector_id === me.id;
        const who = by_me || taken_by_name === me.name ? null : (taken_by_name ?? null);
        return {
          id,
          customer_id,
          customer_name,
          paid_at: created_at,
          method,
          doc_no,
          amount,
          by_me,
          taken_by_name: who,
        };
      });
    return c.json({
      total: dec(sum(paid, (row) => row.amount)),
      count: paid.length,
      customer_count: payers(paid),
      items,
    });
  });

  app.get('/reports/expeditor-turnover', (c) => {
    const { me, date_from, date_to, within, paid } = asked(c);
    const sold = salesOrders.filter(
      (row) => row.created_by === me.id && row.status === 'completed' && within(row.created_at),
    );
    const back = tables.saleReturns.filter((row) => row.created_by === me.id && within(row.created_at));
    const [gross, returned] = [sum(sold, (row) => row.total), sum(back, (row) => row.refund_amount)];
    return c.json({
      date_from,
      date_to,
      gross_sales: dec(gross),
      sales_returns: dec(returned),
      net_sales: dec(round2(gross - returned)),
      collections: dec(sum(paid, (row) => row.amount)),
      customer_count: payers(sold),
    });
  });
}

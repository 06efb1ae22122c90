import { isMoney, left } from '../books/ledger';
import type { Company } from '../company';
import { type Ctx, day, dayOf, dec, find, groups, need, type Row, round2, slice, sum } from '../kit';
import { figuresOf, linesOf, netOf, restOfResult, type SoldLine, tradeIn } from '../reports/trade';

const VAT = 1.18;
const AGES = [
  ['d0_30', 0, 30],
  ['d31_60', 31, 60],
  ['d60_plus', 61, Number.POSITIVE_INFINITY],
] as const;

/** The managers' figures of a period, and the rows that they are made of. */
export function managerDashboard(company: Company) {
  const { app, tables, books } = company;
  const { customers, products, receivables, payments, stores } = tables;

  function asked(c: Ctx) {
    need(c, 'reports.view');
    const { from = day(), to = day(), customer_id, store_id, expeditor_id, product_id } = c.req.query();
    const customer = customer_id || (store_id && find(stores, store_id).customer_id);
    const ofCustomer = (id: string | null | undefined) =>
      (!customer || id === customer) &&
      (!expeditor_id || (!!id && customers.find((one) => one.id === id)?.expeditor_id === expeditor_id));
    return { from, to, product_id, store_id, ofCustomer, inTime: (date: string) => date >= from && date <= to };
  }
  type Asked = ReturnType<typeof asked>;

  const expeditorOf = (customerId?: string | null) =>
    customers.find((one) => one.id === customerId)?.expeditor_name ?? null;

  /** Sales, and what came back as less than 0; the newest first. */
  const salesOf = ({ ofCustomer, inTime, product_id }: Asked): Row[] =>
    tradeIn(company, { has: inTime })
      .filter((paper) => ofCustomer(paper.party?.id))
      .map((paper) => {
        const lines = linesOf([paper]).filter((line) => !product_id || line.product_id === product_id);
        return {
          id: paper.id,
          source_type: paper.kind,
          source_id: paper.id,
          sale_id: paper.doc.id,
          doc_no: paper.doc_no,
          date: paper.date,
          customer_name: paper.party?.name ?? null,
          expeditor_name: expeditorOf(paper.party?.id),
          lines,
          gross: round2(sum(lines, (line) => line.gross)),
          net: dec(sum(lines, netOf)),
          sign: paper.kind === 'sale' ? 1 : -1,
        };
      })
      .filter((row) => row.gross !== 0)
      .sort((a, b) => (a.date > b.date ? -1 : 1));
  const costOf = (row: Row) => sum(row.lines as SoldLine[], (line) => line.cost);

  const shelves = ({ ofCustomer, product_id, store_id }: Asked) =>
    books.deposits.shelf({ product_id, store_id }).filter((row) => ofCustomer(row.customer_id));
  /** Neither what still waits or was rejected, nor what was no money. */
  const isTaken = (row: Row) => !row.cancelled_at && !['pending', 'rejected'].includes(row.status) && isMoney(row);
  const taken = ({ ofCustomer, inTime }: Asked) =>
    payments.filter((row) => inTime(dayOf(row.created_at)) && ofCustomer(row.customer_id) && isTaken(row));
  const age = (debt: Row) => Math.max(0, Math.round((Date.parse(day()) - Date.parse(debt.due_date)) / 86_400_000));
  const debts = ({ ofCustomer }: Asked) => receivables.filter((row) => left(row) > 0 && ofCustomer(row.customer_id));
  const aging = (rows: Row[]) =>
    Object.fromEntries(
      AGES.map(([key, least, most]) => [
        key,
        dec(
          sum(
            rows.filter((row) => age(row) >= least && age(row) <= most),
            left,
          ),
        ),
      ]),
    );
  function profitOf(query: Asked) {
    const sales = salesOf(query);
    const net = sum(sales, (row) => row.net);
    const cogs = sum(sales, costOf);
    const { salary, cash_in, cash_out } = restOfResult(company, { has: query.inTime });
    const expenses = salary + cash_out - cash_in;
    return { profit: dec(net - cogs - expenses), net_sales: dec(net), cogs: dec(cogs), expenses: dec(expenses) };
  }

  app.get('/dashboard/manager', (c) => {
    const query = asked(c);
    const [goods, sales, money, open] = [shelves(query), salesOf(query), taken(query), debts(query)];
    const waiting = tables.salesOrders.filter(
      (order) => order.status === 'confirmed' && query.ofCustomer(order.customer_id),
    );
    const coming = sum(waiting, (order) => order.total);
    const part = (sign: number) =>
      sum(
        sales.filter((row) => row.sign === sign),
        (row) => sign * row.gross,
      );
    return c.json({
      deposit: {
        value: dec(sum(goods, (row) => row.value)),
        qty: String(sum(goods, (row) => row.on_hand)),
        value_cost: dec(sum(goods, (row) => row.on_hand * Number(find(products, row.product_id).cost_price))),
      },
      actual_sales: { net: dec(sum(sales, (row) => row.net)), gross: dec(part(1)), returns: dec(part(-1)) },
      approved_pending: { count: waiting.length, net: dec(coming / VAT), total: dec(coming) },
      collected: { amount: dec(sum(money, (row) => row.amount)), count: money.length },
      customer_debt: { total: dec(sum(open, left)), aging: aging(open) },
      profit: profitOf(query),
      as_of: day().split('-').reverse().join('.'),
    });
  });

  const LISTS: Record<string, (query: Asked, by: string | undefined) => { rows: object[]; totals: object }> = {
    deposits(query, by = 'customer') {
      const goods = shelves(query).map((row): Row => {
        const customer = find(customers, row.customer_id);
        return {
          ...row,
          customer_name: customer.name,
          user_id: customer.expeditor_id,
          user_name: customer.expeditor_name,
        };
      });
      const key = { customer: 'customer_id', product: 'product_id', expeditor: 'user_id' }[by] ?? 'customer_id';
      const rows = groups(goods, (row) => row[key]).map(([source_id, of]) => ({
        source_type: by === 'expeditor' ? (source_id ? 'user' : 'unassigned') : by,
        source_id: source_id ?? null,
        name: of[0][key.replace('_id', '_name')] ?? null,
        ...(by === 'customer'
          ? { stores: groups(of, (row) => row.store_name).map(([store_name]) => ({ store_name })) }
          : { customers: groups(of, (row) => row.customer_id).length }),
        qty: String(sum(of, (row) => row.on_hand)),
        value: dec(sum(of, (row) => row.value)),
      }));
      const totals = { value: dec(sum(goods, (row) => row.value)), qty: String(sum(goods, (row) => row.on_hand)) };
      return { rows, totals };
    },
    sales(query) {
      const rows = salesOf(query);
      const part = (sign: number) =>
        sum(
          rows.filter((row) => row.sign === sign),
          (row) => sign * row.gross,
        );
      return {
        rows: rows.map(({ lines: _, sign: __, ...row }) => row),
        totals: { net: dec(sum(rows, (row) => row.net)), gross: dec(part(1)), returns: dec(part(-1)) },
      };
    },
    payments(query) {
      const rows = taken(query).map((row) => ({
        id: row.id,
        source_type: 'customer_payment',
        source_id: row.id,
        customer_id: row.customer_id,
        customer_name: row.customer_name,
        date: dayOf(row.created_at),
        method: row.method,
        amount: row.amount,
        expeditor_name: expeditorOf(row.customer_id),
      }));
      return {
        rows: rows.reverse(),
        totals: { amount: dec(sum(rows as Row[], (row) => row.amount)), count: rows.length },
      };
    },
    debt(query) {
      const open = debts(query);
      const rows = groups(open, (row) => row.customer_id).map(([customer_id, of]) => ({
        source_type: 'customer',
        source_id: customer_id,
        customer_id,
        total: dec(sum(of, left)),
        customer_name: find(customers, customer_id).name,
        expeditor_name: expeditorOf(customer_id),
        oldest_days: Math.max(...of.map(age)),
        aging: aging(of),
      }));
      rows.sort((a, b) => Number(b.total) - Number(a.total));
      return { rows, totals: { total: dec(sum(open, left)), aging: aging(open) } };
    },
    profit(query, by = 'month') {
      if (by === 'month') {
        const months: string[] = [];
        for (let month = query.from.slice(0, 7); month <= query.to.slice(0, 7); ) {
          months.push(month);
          month = new Date(Date.parse(`${month}-28`) + 4 * 86_400_000).toISOString().slice(0, 7);
        }
        const rows = months.map((month) => {
          const last = new Date(Date.UTC(Number(month.slice(0, 4)), Number(month.slice(5)), 0))
            .toISOString()
            .slice(0, 10);
          const [from, to] = [[`${month}-01`, query.from].sort()[1], [last, query.to].sort()[0]];
          const inTime = (date: string) => date >= from && date <= to;
          return { source_type: 'period', key: month, from, to, ...profitOf({ ...query, inTime }) };
        });
        return { rows, totals: profitOf(query) };
      }
      const lines = salesOf(query).flatMap((sale) => sale.lines as SoldLine[]);
      const of = (some: readonly SoldLine[]) => {
        const { net, cogs, profit } = figuresOf(some);
        const qty = String(sum(some, (line) => line.qty));
        return { gross_profit: dec(profit), net_sales: dec(net), cogs: dec(cogs), qty };
      };
      const rows = groups(lines, (line) => line.product_id).map(([source_id, some]) => ({
        source_type: 'product',
        source_id,
        name: some[0].product,
        ...of(some),
      }));
      return { rows, totals: of(lines) };
    },
  };
  app.get('/dashboard/manager/:kind', (c) => {
    const query = asked(c);
    const { rows, totals } = LISTS[c.req.param('kind')](query, c.req.query('group_by'));
    return c.json({ items: slice(c, rows as Row[]), total: rows.length, totals });
  });
}

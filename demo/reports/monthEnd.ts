import { left } from '../books/ledger';
import type { Company } from '../company';
import { type Ctx, day, dayOf, dec, find, groups, may, need, type Row, sum } from '../kit';
import { pdf } from '../pdf';
import { sheet } from '../sheet';
import type { Paper } from '../tax/trade';
import { askedDays, type Days, figuresOf, linesOf, restOfResult, sold, tradeIn } from './trade';

const SOURCES = ['normal', 'portal', 'expeditor'];
const sourceOf = (paper: Paper) => (SOURCES.includes(paper.doc.source) ? paper.doc.source : 'normal');
const STEPS = ['opening', 'dispatched', 'transfers_in', 'sold', 'returned', 'shrinkage', 'closing'] as const;
/** What has put goods on a customer's shelf or taken them from there. */
const stepOf = ({ kind, delta }: Row): (typeof STEPS)[number] => {
  if (kind === 'consignment_placement') return 'dispatched';
  if (delta > 0 || kind === 'consignment_transfer_out') return 'transfers_in';
  if (kind === 'consignment_sale') return 'sold';
  return kind === 'consignment_return' ? 'returned' : 'shrinkage';
};
const AGES = { d0_30: 30, d31_60: 60, d60_plus: Number.POSITIVE_INFINITY };

/** A month of a company whose goods stand with its customers, and the reports on these goods. */
export function monthEndReports(company: Company) {
  const { app, tables, books } = company;
  const { customers, products, receivables, payments, stores } = tables;

  /** How the goods on deposit have moved, by the steps that the report tells. */
  function depositOf(days: Days, moves: readonly Row[]) {
    const costs = new Map(products.map((one) => [one.id, Number(one.cost_price ?? 0)]));
    const total = (some: readonly Row[]) => ({
      qty: sum(some, (move) => move.delta),
      value: sum(some, (move) => move.delta * Number(books.deposits.priceOf(move.lot_id))),
      cost: sum(some, (move) => move.delta * (costs.get(move.product_id) ?? 0)),
    });
    const during = moves.filter((move) => days.has(dayOf(move.ts)));
    return Object.fromEntries(
      STEPS.map((step) => {
        if (step === 'opening') return [step, total(moves.filter((move) => dayOf(move.ts) < days.date_from))];
        if (step === 'closing') return [step, total(moves.filter((move) => dayOf(move.ts) <= days.date_to))];
        const { qty, value, cost } = total(during.filter((move) => stepOf(move) === step));
        const sign = step === 'dispatched' || step === 'transfers_in' ? 1 : -1;
        return [step, { qty: sign * qty, value: sign * value, cost: sign * cost }];
      }),
    ) as Record<(typeof STEPS)[number], { qty: number; value: number; cost: number }>;
  }
  /** What was owed before and after, and what has come and gone between. */
  function debtOf({ date_from, date_to, has }: Days, whose: (customerId: string) => boolean) {
    const paid = new Map<string, { on: string; amount: number }[]>();
    for (const { created_at, shares } of payments)
      for (const { debt_id, amount } of (shares ?? []) as Row[])
        paid.set(debt_id, [...(paid.get(debt_id) ?? []), { on: dayOf(created_at), amount: Number(amount) }]);
    const own = receivables.filter((debt) => whose(debt.customer_id));
    const shares = (debt: Row, fits: (on: string) => boolean) =>
      sum(
        (paid.get(debt.id) ?? []).filter((one) => fits(one.on)),
        (one) => one.amount,
      );
    const at = (fits: (date: string) => boolean) =>
      sum(
        own.filter((debt) => fits(debt.date)),
        (debt) => left(debt) + shares(debt, (on) => !fits(on)),
      );
    const [opening, closing] = [at((date) => date < date_from), at((date) => date <= date_to)];
    const collections = sum(own, (debt) => shares(debt, has));
    return { opening, closing, collections, charges: closing - opening + collections };
  }

  function report(c: Ctx) {
    const me = need(c, 'reports.view', 'consignment.view');
    const days = askedDays(c);
    const { expeditor_user_id, source, store_id, customer_id: asked } = c.req.query();
    const customer_id = asked || (store_id && find(stores, store_id).customer_id);
    const filtered = Boolean(expeditor_user_id || customer_id || source);
    const expeditorOf = new Map(customers.map((one) => [one.id, one.expeditor_id]));
    const whose = (id?: string | null) =>
      (!customer_id || id === customer_id) &&
      (!expeditor_user_id || (!!id && expeditorOf.get(id) === expeditor_user_id));

    const all = tradeIn(company, days).filter((paper) => whose(paper.party?.id));
    const papers = all.filter((paper) => !source || sourceOf(paper) === source);
    const moves = books.deposits.moves({ store_id, customer_id }).filter((move) => whose(move.customer_id));
    const [figures, deposit, debt] = [figuresOf(linesOf(papers)), depositOf(days, moves), debtOf(days, whose)];
    const waiting = tables.salesOrders.filter((order) => order.status === 'confirmed' && whose(order.customer_id));
    const pending = sum(waiting, (order) => order.total) / 1.18; // without VAT, as what is sold
    const open = customers.filter((one) => whose(one.id)).flatMap((one) => books.customers.open(one));
    const ageOf = (one: Row) => (Date.parse(day()) - Date.parse(one.due_date)) / 86_400_000;
    const byAge = groups(open, (one) => Object.entries(AGES).find(([, most]) => ageOf(one) <= most)?.[0] ?? '');
    const costs = may(me, 'inventory.cost.view', 'consignment.view');

    const rows = customers
      .filter((one) => whose(one.id))
      .map((one) => {
        const own = papers.filter((paper) => paper.party?.id === one.id);
        const shelf = depositOf(
          days,
          moves.filter((move) => move.customer_id === one.id),
        );
        const owed = debtOf(days, (id) => id === one.id);
        const { net, profit } = figuresOf(linesOf(own));
        return {
          customer_id: one.id,
          customer_name: one.name ?? one.phone,
          expeditor_user_id: one.expeditor_id,
          expeditor_name: one.expeditor_name,
          net_sales: dec(net),
          gross_profit: dec(profit),
          collections: dec(owed.collections),
          debt_opening: dec(owed.opening),
          debt_closing: dec(owed.closing),
          deposit_closing_qty: dec(shelf.closing.qty, 3),
          ...Object.fromEntries(STEPS.map((step) => [`deposit_${step}_value`, dec(shelf[step].value)])),
        };
      })
      .filter((row) =>
        [row.net_sales, row.collections, row.debt_opening, row.debt_closing, row.deposit_closing_qty].some(Number),
      )
      .sort((a, b) => Number(b.net_sales) - Number(a.net_sales));
    const walkIn = figuresOf(linesOf(papers.filter((paper) => !paper.party)));
    const { salary, cash_in, cash_out } = filtered
      ? { salary: 0, cash_in: 0, cash_out: 0 }
      : restOfResult(company, days);
    const paid = tables.moneyMoves.filter(
      (move) => move.kind === 'supplier_payment' && move.from && days.has(dayOf(move.created_at)),
    );
    return {
      summary: {
        deposit_value: dec(deposit.closing.value),
        sold: dec(figures.net),
        approved_pending: dec(pending),
        approved_pending_count: waiting.length,
        debt: dec(debt.closing),
      },
      // Also what the chosen one is compared with.
      sales_by_source: Object.fromEntries(
        SOURCES.map((name) => {
          const own = all.filter((paper) => sourceOf(paper) === name);
          return [name, { net: dec(figuresOf(linesOf(own)).net), count: sold(own).length }];
        }),
      ),
      sales: {
        net_sales: dec(figures.net),
        gross_sales: dec(figures.gross),
        returns: dec(figures.returns),
        vat: dec(figures.vat),
        cogs: dec(figures.cogs),
        gross_profit: dec(figures.profit),
        walk_in_net_sales: dec(walkIn.net),
      },
      approved_pending: { net: dec(pending), count: waiting.length },
      company: filtered
        ? null
        : {
            net_profit: dec(figures.profit - salary + cash_in - cash_out),
            total_expenses: dec(salary + cash_out),
            salary_payments: dec(salary),
            supplier_payments: dec(sum(paid, (move) => move.amount)),
          },
      deposit: Object.fromEntries(
        STEPS.map((step) => {
          const { qty, value, cost } = deposit[step];
          return [step, { qty: dec(qty, 3), value: dec(value), value_cost: costs ? dec(cost) : null }];
        }),
      ),
      receivables: {
        ...Object.fromEntries(Object.entries(debt).map(([name, amount]) => [name, dec(amount)])),
        aging: {
          ...Object.fromEntries(Object.keys(AGES).map((name) => [name, '0.00'])),
          ...Object.fromEntries(byAge.map(([name, own]) => [name, dec(sum(own, left))])),
        },
      },
      expeditors: groups(rows, (row) => row.expeditor_user_id ?? '').map(([id, own]) => ({
        expeditor_user_id: id || null,
        expeditor_name: own[0].expeditor_name ?? null,
        customers: own.length,
        net_sales: dec(sum(own, (row) => row.net_sales)),
        collections: dec(sum(own, (row) => row.collections)),
      })),
      customers: [
        ...rows.map(({ expeditor_user_id: _, ...row }) => row),
        ...(walkIn.gross > 0
          ? [
              {
                net_sales: dec(walkIn.net),
                gross_profit: dec(walkIn.profit),
                collections: '0.00',
                debt_closing: '0.00',
              },
            ]
          : []),
      ],
    };
  }
  const table = (c: Ctx) => [
    ['Müştəri', 'Satış', 'Yığılan', 'Borc', 'Depozit'],
    ...(report(c).customers as unknown as Row[]).map((row) => [
      row.customer_name ?? '—',
      row.net_sales,
      row.collections,
      row.debt_closing,
      row.deposit_closing_value ?? '',
    ]),
  ];
  app.get('/reports/month-end', (c) => c.json(report(c)));
  app.get('/reports/month-end/export.xlsx', (c) => sheet(c, table(c)));
  app.get('/reports/month-end/export.pdf', (c) =>
    pdf(
      c,
      table(c).map((row) => row.join('  ')),
    ),
  );

  // ---------------------------------------------------------------- the goods on deposit

  const theirs = (expeditor?: string) => (customerId: string) =>
    !expeditor || find(customers, customerId).expeditor_id === expeditor;
  app.get('/distribution/reports/expeditors', (c) => {
    need(c, 'consignment.view');
    const { has } = askedDays(c);
    const mine = theirs(c.req.query('expeditor_id'));
    const agents = groups(
      customers.filter((one) => one.works_with_deposit && one.expeditor_id && mine(one.id)),
      (one) => one.expeditor_id,
    );
    return c.json(
      agents.map(([, own]) => {
        const ids = new Set(own.map((one) => one.id));
        const given = books.deposits
          .moves({})
          .filter((move) => ids.has(move.customer_id) && stepOf(move) === 'dispatched' && has(dayOf(move.ts)));
        const counts = tables.settlements.filter(
          (row) => row.status === 'posted' && ids.has(row.customer_id) && has(row.settlement_date),
        );
        return {
          expeditor_name: own[0].expeditor_name,
          deposits: groups(given, (move) => `${move.doc_no} ${move.store_id}`).length,
          deposit_value: dec(sum(given, (move) => move.delta * Number(books.deposits.priceOf(move.lot_id)))),
          counts: counts.length,
          sales: dec(sum(counts, (row) => row.billed_total ?? 0)),
          taken_at_shop: dec(sum(counts, (row) => row.paid_effective ?? 0)),
          on_debt: dec(sum(counts, (row) => row.remaining ?? 0)),
        };
      }),
    );
  });
  app.get('/distribution/reports/unsold', (c) => {
    need(c, 'consignment.view');
    const mine = theirs(c.req.query('expeditor_id'));
    const least = Number(c.req.query('days')) || 30;
    const sales = new Map<string, string>();
    const came = new Map<string, string>();
    for (const { store_id, product_id, kind, ts, delta } of books.deposits.moves({})) {
      const key = `${store_id}.${product_id}`;
      const dates = kind === 'consignment_sale' ? sales : delta > 0 ? came : null;
      if (dates && dayOf(ts) > (dates.get(key) ?? '')) dates.set(key, dayOf(ts));
    }
    return c.json(
      books.deposits
        .shelf()
        .filter((row) => mine(row.customer_id))
        .map((row) => {
          const last = sales.get(row.id) ?? null;
          const since = last ?? came.get(row.id) ?? day();
          return {
            store_id: row.store_id,
            store_name: row.store_name,
            customer_name: find(customers, row.customer_id).name,
            product_name: row.product_name,
            qty: row.on_hand,
            value: row.value,
            last_sold: last,
            idle_days: Math.round((Date.parse(day()) - Date.parse(since)) / 86_400_000),
          };
        })
        .filter((row) => row.idle_days >= least)
        .sort((a, b) => b.idle_days - a.idle_days),
    );
  });
}

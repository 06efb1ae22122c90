import { left } from '../books/ledger';
import type { Company } from '../company';
import { type Ctx, day, dayOf, dec, groups, need, now, type Row, search, sum } from '../kit';
import { shownPurchase } from '../purchasing/orders';
import { sheet } from '../sheet';
import { papersOf } from '../tax/trade';
import { eachDay } from './sales';
import { askedDays } from './trade';

/** What moves money, by the words of the report. */
const SOURCES: Record<string, string> = {
  sale: 'sales',
  refund: 'sales',
  payment: 'customer_payments',
  delivery: 'customer_payments',
  supplier_payment: 'supplier_payments',
  supplier_refund: 'supplier_payments',
  salary: 'salary_payments',
};
const AGES = { current: 30, d31_60: 60, d61_90: 90, d90_plus: Number.POSITIVE_INFINITY };
const GROUPS = { d0_30: 30, d31_60: 60, d61_90: 90, d90: Number.POSITIVE_INFINITY };
const daysSince = (date: string, on = day()) => Math.round((Date.parse(on) - Date.parse(date)) / 86_400_000);
/** The first bucket that an age fits into. */
const bucketOf = (buckets: Record<string, number>, age: number) =>
  Object.keys(buckets).find((name) => age <= buckets[name]) as string;

/** What came in and went out, what was bought, and how old the debts are. */
export function moneyReports(company: Company) {
  const { app, tables, books } = company;
  const { customers, suppliers, moneyNodes } = tables;

  app.get('/reports/cash-flow-summary', (c) => {
    need(c, 'cash.read', 'cash.write');
    const days = askedDays(c);
    // Money that only changes its place has neither come nor gone.
    const moves = tables.moneyMoves
      .filter((move) => move.kind !== 'opening' && !(move.from && move.to) && days.has(dayOf(move.created_at)))
      .map((move): Row => {
        const [place, direction] = move.to ? [move.to, 'in'] : [move.from, 'out'];
        const account = moneyNodes.find((one) => one.id === place)?.name ?? 'Ümumi hesab';
        const source = SOURCES[move.kind] ?? (direction === 'in' ? 'cash_in_adj' : 'cash_out_adj');
        return { ...move, direction, account, source };
      })
      .reverse()
      .sort((a, b) => b.created_at.localeCompare(a.created_at));
    const flow = (some: readonly Row[]) => {
      const part = (way: string) =>
        sum(
          some.filter((one) => one.direction === way),
          (one) => one.amount,
        );
      return { in: dec(part('in')), out: dec(part('out')), net: dec(part('in') - part('out')) };
    };
    const byDay = new Map(groups(moves, (move) => dayOf(move.created_at)));
    return c.json({
      totals: flow(moves),
      daily_series: eachDay(days).map((date) => ({ date, ...flow(byDay.get(date) ?? []) })),
      by_account: groups(moves, (move) => move.account).map(([account, own]) => ({ account, ...flow(own) })),
      by_source: groups(moves, (move) => `${move.source} ${move.direction}`).map(([, own]) => ({
        source: own[0].source,
        direction: own[0].direction,
        count: own.length,
        amount: dec(sum(own, (one) => one.amount)),
      })),
      recent: moves.slice(0, 50).map((move) => ({
        id: move.id,
        source: move.source,
        direction: move.direction,
        when: move.created_at,
        account: move.account,
        note: move.title,
        amount: move.amount,
      })),
    });
  });

  app.get('/reports/purchasing-summary', (c) => {
    need(c, 'reports.view');
    const days = askedDays(c);
    const received = papersOf(company).filter((paper) => paper.kind === 'purchase' && days.has(paper.date));
    const orders = [...tables.purchaseOrders, ...tables.pastPurchases]
      .filter((order) => days.has(order.created_at.slice(0, 10)))
      .map((order) => shownPurchase(tables, order));
    const paid = tables.moneyMoves.filter(
      (move) => move.kind === 'supplier_payment' && move.from && days.has(dayOf(move.created_at)),
    );
    const by = groups(received, (paper) => paper.party?.id ?? '');
    return c.json({
      totals: {
        spend: dec(sum(received, (paper) => paper.gross)),
        po_count: orders.length,
        receipts_count: received.length,
        payments_total: dec(sum(paid, (move) => move.amount)),
        suppliers_used_count: by.length,
        open_po_count: orders.filter((order) => ['confirmed', 'received', 'partially_paid'].includes(order.status))
          .length,
      },
      daily_series: eachDay(days).map((date) => ({
        date,
        spend: dec(
          sum(
            received.filter((paper) => paper.date === date),
            (paper) => paper.gross,
          ),
        ),
      })),
      by_supplier: by
        .map(([supplier_id, own]) => ({
          supplier_id,
          name: own[0].party?.name ?? null,
          receipts_count: own.length,
          spend: dec(sum(own, (paper) => paper.gross)),
        }))
        .sort((a, b) => Number(b.spend) - Number(a.spend)),
      by_status: groups(orders, (order) => order.status).map(([status, own]) => ({
        status,
        count: own.length,
        value: dec(sum(own, (order) => order.total)),
      })),
    });
  });

  // ---------------------------------------------------------------- how old the debts are

  app.get('/analytics/:kind{(ar|ap)-aging}', (c) => {
    need(c, 'reports.view');
    const [parties, ledger] =
      c.req.param('kind') === 'ap-aging' ? [suppliers, books.suppliers] : [customers, books.customers];
    const split = (debts: readonly Row[]) => {
      const by = groups(debts, (debt) => bucketOf(AGES, daysSince(debt.due_date)));
      return Object.fromEntries(by.map(([name, own]) => [name, dec(sum(own, left))]));
    };
    const all = parties.map((party) => ({ party, debts: ledger.open(party) })).filter(({ debts }) => debts.length > 0);
    const debts = all.flatMap((one) => one.debts);
    return c.json({
      as_of: now(),
      grand_total: dec(sum(debts, left)),
      totals: split(debts),
      rows: all
        .map(({ party, debts }) => ({
          party_id: party.id,
          party_name: party.name ?? party.phone,
          party_doc_no: party.doc_no,
          total: dec(sum(debts, left)),
          buckets: split(debts),
        }))
        .sort((a, b) => Number(b.total) - Number(a.total)),
    });
  });

  /** Each debt in the group of its age; with the due date as its beginning, one that is not due yet stands apart. */
  function ages(own: readonly Row[], c: Ctx) {
    const { method = 'due', as_of = day(), date_from = '', date_to = '9999' } = c.req.query();
    const debts = own
      .flatMap((one) => books.customers.open(one))
      .filter((debt) => debt.date <= as_of && debt.date >= date_from && debt.date <= date_to);
    const ageOf = (debt: Row) => daysSince(method === 'due' ? debt.due_date : debt.date, as_of);
    const isDue = (debt: Row) => method !== 'due' || ageOf(debt) > 0;
    const total = (some: readonly Row[]) => sum(some, left);
    const by = new Map(groups(debts.filter(isDue), (debt) => bucketOf(GROUPS, ageOf(debt))));
    const advance = sum(own, (one) => books.customers.settled(one).advance_amount);
    return {
      debt: dec(total(debts)),
      advance: dec(advance),
      balance: dec(total(debts) - advance),
      not_due: dec(total(debts.filter((debt) => !isDue(debt)))),
      ...Object.fromEntries(Object.keys(GROUPS).map((name) => [name, dec(total(by.get(name) ?? []))])),
    };
  }
  function branches(c: Ctx) {
    need(c, 'reports.view', 'ar.read');
    const { level, region, branch_type, business, q } = c.req.query();
    const found = search(customers, q, ['name', 'phone', 'doc_no']).filter(
      (one) =>
        (!region || one.district === region) &&
        (!branch_type || one.branch_type_id === branch_type) &&
        (!business || one.id === business || one.parent_customer_id === business),
    );
    const byBusiness = groups(found, (one) => one.parent_customer_id ?? one.id).filter(([id]) =>
      customers.some((one) => one.id === id && one.is_business),
    );
    const rows =
      level === 'business'
        ? byBusiness.map(([id, own]) => {
            const head = customers.find((one) => one.id === id) as Row;
            const branch_count = customers.filter((one) => one.parent_customer_id === id).length;
            return {
              own,
              customer_id: id,
              name: head.name,
              customer_no: head.doc_no,
              zone: head.district,
              branch_count,
            };
          })
        : found.map((one) => ({
            own: [one],
            customer_id: one.id,
            name: one.name ?? one.phone,
            customer_no: one.doc_no,
            zone: one.district ?? null,
            business_name: one.parent_customer_name ?? null,
            branch_type: one.branch_type_name ?? null,
          }));
    const shown = rows
      .map(({ own, ...row }) => ({ own, row: { ...row, ...ages(own, c) } }))
      .filter(({ row }) => Number(row.debt) !== 0 || Number(row.advance) !== 0)
      .sort((a, b) => Number(b.row.balance) - Number(a.row.balance));
    return {
      totals: ages(
        shown.flatMap(({ own }) => own),
        c,
      ),
      rows: shown.map(({ row }) => row),
    };
  }
  app.get('/reports/branch-aging', (c) => c.json(branches(c)));
  app.get('/reports/branch-aging.xlsx', (c) =>
    sheet(c, [
      ['Nömrə', 'Ad', 'Borc', 'Avans', 'Qalıq'],
      ...branches(c).rows.map((row) => [row.customer_no, row.name, row.debt, row.advance, row.balance]),
    ]),
  );
}

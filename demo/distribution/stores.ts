/*
 * Gives the office its views of shops with goods on deposit: the lists, one shop's shelf and
 * movements, a report and a panel of totals. At start it fills in codes, limits and count
 * intervals; after that its routes answer GET requests, working the figures out anew from the
 * deposit books, counts, placements and payments. The date of a shop's next count decides whether
 * it is overdue, due today or later. Taking the first posted count as the latest relies on counts
 * being kept newest first.
 */
import type { Company } from '../company';
import { type Ctx, day, dayOf, dec, find, need, type Row, slice, sum } from '../kit';

const READS = ['consignment.view', 'consignment.manage', 'consignment.settle'];
const EACH = 14; // days from one count to the next
/**
 * Works in UTC on a plain date, so neither the local zone nor a clock change can shift the day:
 * the 5th plus 14 gives the 19th.
 */
const daysAfter = (from: string, n: number) => new Date(Date.parse(from) + n * 86_400_000).toISOString().slice(0, 10);

/** The shops with goods on deposit, as the office follows them: list, card, panel and report. */
export function depositStores({ app, tables, books, people }: Company) {
  const { stores, customers, settlements, placements, locations, payments } = tables;
  // The limits repeat after every fifth shop. Null stays null, while 0 becomes '0.00', so no limit
  // and a limit of zero remain distinct.
  const LIMITS = [null, 0, 400, 250, 5000];
  for (const [i, store] of stores.entries()) {
    store.code ??= `M-${101 + i}`;
    store.active ??= i !== 4;
    store.deposit_limit = LIMITS[i % LIMITS.length]?.toFixed(2) ?? null;
    // Every third shop, beginning with the first, gets no interval of its own; `nextCount` then
    // falls back to the usual 14 days.
    store.reconcile_every_days ??= i % 3 ? EACH : null;
  }

  const customerOf = (store: Row) => find(customers, store.customer_id);
  const goodsAt = (store: Row) => books.deposits.shelf({ store_id: store.id });
  const comingTo = (store: Row) =>
    placements.filter((row) => row.location_id === store.id && row.status === 'in_transit');
  // The first match is the latest count only because new counts are put at the front of the table.
  const lastCount = (store: Row) => settlements.find((row) => row.location_id === store.id && row.status === 'posted');
  // A date set on the shop wins over the computed one. A shop with neither such a date nor a
  // posted count gets null.
  const nextCount = (store: Row): string | null => {
    const last = lastCount(store)?.settlement_date;
    return store.next_reconcile_date ?? (last && daysAfter(last, store.reconcile_every_days ?? EACH)) ?? null;
  };
  // Three days past the date gives 3, the day itself 0, and a date ahead a negative number. An
  // empty shelf or a missing date gives -1, so tests for zero or more leave those shops out.
  const overdueDays = (store: Row) => {
    const next = goodsAt(store).length > 0 && nextCount(store);
    return next ? Math.round((Date.parse(day()) - Date.parse(next)) / 86_400_000) : -1;
  };

  const show = (store: Row) => {
    const goods = goodsAt(store);
    const value = dec(sum(goods, (row) => row.value));
    return {
      ...store,
      customer_name: customerOf(store).name,
      deposit_value: value,
      on_hand_value: value,
      on_hand_qty: String(sum(goods, (row) => row.on_hand)),
      in_transit_value: dec(sum(comingTo(store), (row) => row.total_value)),
      next_reconcile_date: nextCount(store),
    };
  };

  app.get('/consignment/stores', (c) => {
    need(c, ...READS);
    return c.json(stores.map(show));
  });

  /** The count that a movement comes from. What was sold before today's story was counted by the next one. */
  const paperOf = (store: Row, move: Row, all: readonly Row[]) =>
    move.delta > 0 || move.kind === 'consignment_transfer_out'
      ? undefined
      : (settlements.find((row) => row.doc_no === move.doc_no) ??
        settlements
          .filter((row) => row.location_id === store.id && row.status === 'posted')
          .filter((row) => !all.some(({ doc_no }) => doc_no === row.doc_no)) // one posted today has moves of its own
          .reverse()
          .find((row) => !move.doc_no && row.settlement_date >= dayOf(move.ts)));
  /** Deposits, counts and returns, with what stood on the shelf after each. */
  function movements(store: Row) {
    // Outgoing movements of any other kind are shown as part of a count.
    const kinds: Record<string, string> = { consignment_return: 'return', consignment_transfer_out: 'return' };
    const documents = new Map<string, Row>();
    let balance = 0;
    // Oldest first, because the balance is built up movement by movement.
    const all = books.deposits.moves({ store_id: store.id }).sort((a, b) => a.ts.localeCompare(b.ts));
    for (const move of all) {
      const kind = move.delta > 0 ? 'deposit' : (kinds[move.kind] ?? 'count');
      // Each movement is valued at the price of its own lot, so one product can leave at different
      // prices. Taking 2 pieces at 3.50 changes the balance by -7.
      const value = move.delta * Number(books.deposits.priceOf(move.lot_id));
      balance += value;
      // A movement without a document number goes to the earliest posted count on or after its
      // day. With counts on the 5th and the 19th, a sale on the 7th belongs to the 19th.
      const paper = paperOf(store, move, all);
      // Movements of one paper share a key and merge into one row, so a count of ten products
      // shows once. Without a count the day joins the key, keeping different days apart.
      const key = `${kind} ${paper?.doc_no ?? move.doc_no} ${paper ? '' : dayOf(move.ts)}`;
      const row: Row = documents.get(key) ?? {
        id: key,
        kind,
        doc_id: paper?.id ?? move.id,
        doc_no: paper?.doc_no ?? move.doc_no,
        so_no: paper?.sales_order_no ?? null,
        at: move.ts,
        status: 'posted',
        change: 0,
      };
      // The change adds up over all movements of the document, while the balance is overwritten
      // and ends as the value after the last one. The change stays a number until the return, so
      // it can be added to.
      documents.set(key, Object.assign(row, { change: row.change + value, balance: dec(balance) }));
    }
    // Goods in transit do not alter the balance until delivered, so these rows show the present
    // one.
    const coming = comingTo(store).map((row) => ({
      kind: 'deposit',
      doc_id: row.id,
      doc_no: row.doc_no,
      so_no: null,
      at: row.placement_date,
      status: 'in_transit',
      change: row.total_value,
      balance: dec(balance),
    }));
    // The map keeps the order in which documents first appeared; reversed, the newest come first,
    // below what is still on its way.
    return [...coming, ...[...documents.values()].reverse().map((row) => ({ ...row, change: dec(row.change) }))];
  }
  app.get('/consignment/stores/:id/overview', (c) => {
    need(c, ...READS);
    const store = find(stores, c.req.param('id'));
    const goods = goodsAt(store);
    return c.json({
      customer_id: store.customer_id,
      expeditor_name: customerOf(store).expeditor_name ?? null,
      home_warehouse_id: locations[0].id,
      next_count: nextCount(store),
      on_shelf_value: dec(sum(goods, (row) => row.value)),
      on_shelf_qty: String(sum(goods, (row) => row.on_hand)),
      in_transit_value: dec(sum(comingTo(store), (row) => row.total_value)),
      shelf: goods.map(({ product_id, product_name, on_hand, unit_price, value }) => ({
        product_id,
        product_name,
        qty: String(on_hand),
        price: unit_price,
        value,
      })),
      movements: movements(store),
    });
  });

  // An expeditor matches only customers assigned to them; other roles with the permission match
  // every customer.
  const own = (c: Ctx, customer: Row) => {
    const me = need(c, ...READS);
    return me.role !== 'expeditor' || customer.expeditor_id === me.id;
  };
  app.get('/consignment/deposits', (c) => {
    need(c, ...READS);
    const { customer_id, status } = c.req.query();
    // An empty array drops the shop from the result, so filtering and mapping happen in one pass.
    const rows = stores.flatMap((store) => {
      const customer = customerOf(store);
      const coming = comingTo(store);
      if (customer_id ? customer.id !== customer_id : !own(c, customer)) return [];
      if (status === 'in_transit' && coming.length === 0) return [];
      const [goods, last, late] = [goodsAt(store), lastCount(store), overdueDays(store)];
      // A value of 2 means overdue, 0 today and -1 later; the days shown never go below zero.
      return {
        store_id: store.id,
        store_name: store.name,
        customer_id: customer.id,
        customer_name: customer.name,
        expeditor_id: customer.expeditor_id ?? null,
        expeditor_name: customer.expeditor_name ?? null,
        state: late > 0 ? 'overdue' : late === 0 ? 'today' : 'later',
        overdue_days: Math.max(0, late),
        on_hand_qty: String(sum(goods, (row) => row.on_hand)),
        value: dec(sum(goods, (row) => row.value)),
        in_transit_qty: String(sum(coming, (row) => row.total_qty)),
        in_transit_value: dec(sum(coming, (row) => row.total_value)),
        last_count_date: last?.settlement_date ?? null,
        last_count_no: last?.doc_no ?? null,
      };
    });
    return c.json({ rows });
  });

  // The permission check sits here, so both list routes depend on calling this function. A filter
  // that is not given lets every row through.
  const listed = (rows: Row[], c: Ctx) => {
    need(c, ...READS);
    const { location_id, status } = c.req.query();
    return rows.filter(
      (row) => (!location_id || row.location_id === location_id) && (!status || row.status === status),
    );
  };
  app.get('/consignment/placements', (c) => c.json(listed(placements, c)));
  app.get('/consignment/settlements', (c) => c.json(slice(c, listed(settlements, c), 2000)));

  app.get('/consignment/report', (c) => {
    need(c, 'consignment.view', 'consignment.manage');
    const rows = stores.map((store) => {
      const lines = books.deposits.lines({ store_id: store.id });
      const counts = settlements.filter((row) => row.location_id === store.id && row.status === 'posted');
      // Multiplies a quantity of each lot by that lot's own price, so goods already sold or
      // written off keep the value they were placed at.
      const worth = (of: string) => dec(sum(lines, (line) => Number(line[of]) * Number(line.unit_price)));
      return {
        store_id: store.id,
        store_name: store.name,
        customer_name: customerOf(store).name,
        deposit_value: dec(sum(lines, (line) => line.value)),
        on_hand_value: dec(sum(lines, (line) => line.value)),
        placed_value: worth('placed'),
        sold_total: worth('sold'),
        shrinkage_total: worth('written_off'),
        settlements: counts.length,
        last_settlement: counts[0]?.settlement_date ?? null,
      };
    });
    // Added up from the rows themselves, so each total agrees with its column.
    const total = (of: 'deposit_value' | 'sold_total' | 'shrinkage_total') => dec(sum(rows, (row) => row[of]));
    return c.json({
      total_deposit_value: total('deposit_value'),
      total_on_hand_value: total('deposit_value'),
      total_sold: total('sold_total'),
      total_shrinkage: total('shrinkage_total'),
      rows,
    });
  });

  // Days to go back, with today included: a week is today and the 6 days before it. An unknown
  // period falls back to today.
  const DAYS: Record<string, number> = { today: 0, week: 6, month: 29 };
  app.get('/distribution/panel', (c) => {
    need(c, 'consignment.view');
    const { period = 'today', expeditor_id } = c.req.query();
    const from = day(-(DAYS[period] ?? 0));
    // Ownership follows the customer's expeditor, not whoever made the count or took the payment.
    const theirs = (customerId: string) => !expeditor_id || find(customers, customerId).expeditor_id === expeditor_id;
    // Dates written year first compare correctly as plain strings.
    const since = (date: string) => date >= from;
    const shops = stores.filter((store) => theirs(store.customer_id));
    const deposits = shops.map((store) => ({ store, goods: goodsAt(store) })).filter(({ goods }) => goods.length > 0);
    const worth = ({ goods }: { goods: Row[] }) => sum(goods, (row) => row.value);
    // Filtering the customers, rather than mapping the shops, lists a customer with two shops
    // once, so their debt is not added twice. Shops with an empty shelf count too, since debt can
    // outlast the goods.
    const buyers = customers.filter(({ id }) => shops.some((store) => store.customer_id === id));
    const debts = buyers.flatMap((customer) => {
      const { debt_amount, overdue_amount, overdue_days } = books.customers.settled(customer);
      const [first] = books.customers.open(customer);
      // Customers with nothing open are left out; for the others, the first open entry supplies
      // the due date.
      return first
        ? [{ customer, debt: debt_amount, overdue: overdue_amount, days: overdue_days, due: first.due_date }]
        : [];
    });
    const late = debts.filter((row) => row.days > 0);
    // Counts only money actually taken: a known method, not cancelled, and not waiting or
    // rejected. A payment without a status passes.
    const isMoney = ({ status, method, cancelled_at }: Row) =>
      ['cash', 'card', 'transfer'].includes(method) &&
      !cancelled_at &&
      !['pending', 'rejected', 'cancelled'].includes(status);
    const taken = payments.filter((row) => since(dayOf(row.created_at)) && theirs(row.customer_id) && isMoney(row));
    // The methods asked for are the same three that `isMoney` admits, so the three sums make up
    // the total.
    const by = (method: string) =>
      dec(
        sum(
          taken.filter((row) => row.method === method),
          (row) => row.amount,
        ),
      );
    // Follows the chosen period, while the number of counts awaiting approval is taken from the
    // whole table, so old ones stay visible.
    const counts = settlements.filter((row) => since(row.settlement_date) && theirs(row.customer_id));
    const posted = counts.filter((row) => row.status === 'posted');
    // Zero is included, so shops due today are listed with the overdue ones.
    const due = deposits.filter(({ store }) => overdueDays(store) >= 0);
    return c.json({
      date_from: from,
      date_to: day(),
      deposit: {
        value: dec(sum(deposits, worth)),
        customers: new Set(deposits.map(({ store }) => store.customer_id)).size,
        units: String(sum(deposits, ({ goods }) => sum(goods, (row) => row.on_hand))),
      },
      debt: {
        total: dec(sum(debts, (row) => row.debt)),
        overdue: dec(sum(late, (row) => row.overdue)),
        overdue_customers: late.length,
      },
      cash: {
        total: dec(sum(taken, (row) => row.amount)),
        cash: by('cash'),
        card: by('card'),
        transfer: by('transfer'),
        from_counts: dec(sum(posted, (row) => row.paid_now ?? 0)),
      },
      sales: {
        total: dec(sum(posted, (row) => row.billed_total ?? 0)),
        counts: posted.length,
        pending: settlements.filter((row) => row.status === 'pending_approval' && theirs(row.customer_id)).length,
      },
      counts_due: due.map(({ store, goods }) => {
        // Takes the last lot the books list for the shop; without one, the deposit fields are
        // null.
        const [lot] = books.deposits.lines({ store_id: store.id }).reverse();
        return {
          store_id: store.id,
          store_name: store.name,
          customer_name: customerOf(store).name,
          expeditor_name: customerOf(store).expeditor_name ?? null,
          overdue_days: overdueDays(store),
          state: overdueDays(store) > 0 ? 'overdue' : 'today',
          value: dec(worth({ goods })),
          last_deposit_no: lot?.placement_doc_no ?? null,
          last_deposit_date: lot?.placement_date ?? null,
        };
      }),
      payments_expected_total: dec(sum(debts, (row) => row.debt)),
      payments_expected: debts.map(({ customer, debt, due, days }) => ({
        customer_id: customer.id,
        customer_name: customer.name,
        nearest_due: due,
        debt,
        expected_method: null,
        overdue_days: days,
      })),
      expeditors: people
        .filter((one) => one.role === 'expeditor' && (!expeditor_id || one.id === expeditor_id))
        .map((one) => {
          // Credited to whoever created the count, while the totals above follow the customer's
          // expeditor, so the two can differ.
          const mine = posted.filter((row) => row.created_by === one.id);
          const sales = sum(mine, (row) => row.billed_total ?? 0);
          // What was billed but not paid at the shop is shown as debt: 50 billed and 20 paid leave
          // 30.
          const paid = sum(mine, (row) => row.paid_now ?? 0);
          return {
            expeditor_id: one.id,
            expeditor_name: one.name,
            sales: dec(sales),
            counts: mine.length,
            deposits: placements.filter((row) => row.created_by === one.id && since(row.placement_date)).length,
            taken_at_shop: dec(paid),
            on_debt: dec(sales - paid),
          };
        }),
    });
  });
}

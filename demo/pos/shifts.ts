/*
 * Runs the cash shifts of the tills: it seeds demo shifts, opens and closes them, records cash put
 * into or taken out of a drawer, and applies operations uploaded in a batch. While a shift is open
 * its figures are worked out on each read from the sales, returns and moves linked to it; closing
 * copies them into the row, which is then shown as stored. The routes and the batch upload share
 * the same start, move and end functions, so both meet the same refusals. Those functions also
 * post to the money book, which keeps drawer balances in step with the shift rows. They count on a
 * refusal throwing, because the lines after one have no guard of their own.
 */
import { randomUUID } from 'node:crypto';
import type { Company } from '../company';
import {
  at,
  body,
  type Ctx,
  day,
  dayOf,
  dec,
  find,
  later,
  may,
  need,
  now,
  page,
  past,
  type Row,
  refuse,
  resource,
  sum,
  uuid,
} from '../kit';
import { pdf } from '../pdf';
import { PEOPLE, type Person } from '../people';

/**
 * Maps each figure of a shift to the tender type it adds up. A type that is not listed here still
 * counts, but under other_tenders_total, so adding an entry moves its amounts out of that figure.
 */
const FIGURES = {
  cash_tenders_total: 'cash',
  card_tenders_total: 'card',
  credit_tenders_total: 'credit',
  partner_credit_tenders_total: 'partner_credit',
  internal_credit_tenders_total: 'internal_credit',
};
/**
 * The places counted cash can go at closing. The amounts sent for these fields must add up to
 * closing_counted, so a new destination has to be listed here or closings that use it will be
 * refused.
 */
const ALLOCATION = [
  'closing_keep',
  'closing_to_safe',
  'closing_to_bank',
  'closing_owner_withdrawal',
  'closing_other_out',
];

/** What money and goods are spent on, with the account that carries it; without one nothing can be written off for it. */
const EXPENSES: [name: string, account_code: string | null, account_name: string | null][] = [
  ['Nəqliyyat', '711.3', 'Nəqliyyat xərcləri'],
  ['Ofis ləvazimatı', '721.4', 'Ofis xərcləri'],
  ['Su və çay', null, null],
  ['Təmir', '721.6', 'Təmir xərcləri'],
  ['Köhnə reklam', null, null],
  ['Xarab olmuş mal', '731.2', 'Mal itkiləri'],
  ['Daxili istifadə', '721.9', 'Digər inzibati xərclər'],
  ['Hədiyyə və dequstasiya', '711.7', 'Təqdimat xərcləri'],
];

/** What some sales come to, as a shift tells it. */
function soldIn(sales: readonly Row[]) {
  // A sale may be paid in several tenders, so they are pooled first. A sale of 30 paid 20 in cash
  // and 10 by card adds 20 to one figure and 10 to another, yet counts once in sales_count.
  const tenders = sales.flatMap((sale) => sale.tenders as Row[]);
  const total = (fits: (type: string) => boolean) =>
    dec(
      sum(
        tenders.filter(({ type }) => fits(type)),
        ({ amount }) => amount,
      ),
    );
  const known = Object.values(FIGURES);
  return {
    ...Object.fromEntries(Object.entries(FIGURES).map(([field, of]) => [field, total((type) => type === of)])),
    other_tenders_total: total((type) => !known.includes(type)),
    sales_count: sales.length,
    discounts_total: dec(sum(sales, (sale) => sale.discount_total ?? 0)),
  } as Record<string, string | number>;
}

/** The shift with its figures as they are now. */
export function shownShift(tables: Company['tables'], shift: Row): Row {
  // A shift that is not open keeps the figures stored in its row. Recomputing would let later
  // records change a shift that has already been counted.
  if (shift.status !== 'open') return shift;
  const sales = tables.sales.filter((sale) => sale.shift_id === shift.id);
  const returns = tables.saleReturns.filter((row) => row.shift_id === shift.id);
  const moves = tables.cashMoves.filter((move) => move.shift_id === shift.id);
  const figures = soldIn(sales);
  const total = (rows: readonly Row[], keep: (row: Row) => boolean, field = 'amount') =>
    dec(sum(rows.filter(keep), (row) => row[field]));
  // Only refunds paid in cash reduce the drawer. returns_total below covers refunds of every
  // method, so the two can differ.
  const cashBack = Number(total(returns, (row) => row.refund_method === 'cash', 'refund_amount'));
  const into = total(moves, (move) => move.direction === 'in');
  const out = total(moves, (move) => move.direction === 'out');
  const drawer = tables.moneyNodes.find(
    (node) => node.kind === 'drawer' && node.shop_location_id === shift.location_id,
  )?.id;
  // Customer payments carry no shift id here, so they are matched by the cashier's name and by
  // time since the shift began. The filters below then keep only what entered or left this
  // location's drawer.
  const debts = tables.moneyMoves.filter(
    (move) => move.kind === 'payment' && move.by === shift.cashier_name && move.created_at >= shift.started_at,
  );
  const paid =
    Number(total(debts, (move) => move.to === drawer)) - Number(total(debts, (move) => move.from === drawer));
  const cash = Number(figures.cash_tenders_total) + paid;
  // With a float of 100, cash sales of 40, customer payments of 10, 5 put in, 15 taken out and 20
  // refunded in cash, the drawer should hold 100 + 50 + 5 - 15 - 20 = 120. Card and credit tenders
  // play no part.
  const expected = Number(shift.opening_float) + cash + Number(into) - Number(out) - cashBack;
  return {
    ...shift,
    ...figures,
    returns_total: total(returns, () => true, 'refund_amount'),
    adjustments_in_total: into,
    adjustments_out_total: out,
    customer_payments_total: dec(paid),
    current_expected_cash: dec(expected),
  };
}

/** The shifts of the tills with the cash that moves in them. Their totals come from what was sold. */
export function shifts({ app, tables, books }: Company) {
  const { locations } = tables;
  const { money } = books;
  const shop = locations[1];
  const cashier = PEOPLE.find((person) => person.key === 'cashier') as Person;
  // Builds a seeded shift for i days ago. Odd numbers get the location at index 2 and "Kassa 2",
  // even ones the location at index 1 and "Kassa 1". Sales are matched by cashier and day rather
  // than by shift id, and fields comes last so that it can override anything before it.
  const made = (i: number, fields: object): Row => ({
    id: uuid(`shift ${i}`),
    location_id: locations[1 + (i % 2)].id,
    location_name: locations[1 + (i % 2)].name,
    cashier_id: cashier.id,
    cashier_name: cashier.name,
    terminal_name: i % 2 ? 'Kassa 2' : 'Kassa 1',
    status: 'closed',
    started_at: at(-i, '09:00'),
    ended_at: at(-i, '21:30'),
    opening_float: '100.00',
    opening_source: 'carry_over',
    opening_source_note: null,
    ...soldIn(tables.sales.filter((sale) => sale.cashier_id === cashier.id && dayOf(sale.server_ts) === day(-i))),
    note: null,
    variance: '0.00',
    ...fields,
  });
  // Completes a seeded shift so that its numbers agree with each other. The computed closing
  // fields come after the row and therefore win over values passed in fields.
  const closed = (i: number, variance: number, fields: object = {}): Row => {
    const row = made(i, fields);
    const expected =
      100 +
      Number(row.cash_tenders_total) +
      Number(row.adjustments_in_total ?? 0) +
      Number(row.customer_payments_total ?? 0) -
      Number(row.adjustments_out_total ?? 0) -
      Number(row.supplier_payments_total ?? 0) -
      Number(row.returns_total ?? 0);
    const counted = expected + variance;
    // Whatever is neither taken away nor kept goes to the safe, so the five parts add up to the
    // counted cash. For shift 3 the expected cash is 100 + 50 + 120 - 30 - 80 = 160 plus cash
    // sales; 35 goes elsewhere and 100 stays, which leaves 25 plus cash sales for the safe.
    const away = sum(['closing_to_bank', 'closing_owner_withdrawal', 'closing_other_out'], (field) => row[field] ?? 0);
    return {
      ...row,
      expected_cash: dec(expected),
      closing_counted: dec(counted),
      closing_keep: '100.00',
      closing_to_safe: dec(counted - away - 100),
      variance: dec(variance),
    };
  };
  const owner = PEOPLE.find((person) => person.key === 'owner') as Person;
  tables.cashMoves = [];
  // The rows are built inside a callback, and made reads tables.sales when it runs, so the sales
  // must be in place by then. The open shift comes first and the closed ones follow from newest to
  // oldest, the order the lookups below depend on.
  later(tables, 'shifts', () => [
    made(0, {
      location_id: shop.id,
      location_name: shop.name,
      cashier_id: owner.id,
      cashier_name: owner.name,
      status: 'open',
      started_at: past(0, '09:00'),
      ended_at: null,
      variance: null,
    }),
    closed(1, 3),
    closed(2, -12.5, { note: 'Sayım təkrar edildi' }),
    closed(3, 0, {
      adjustments_in_total: '50.00',
      adjustments_out_total: '30.00',
      customer_payments_total: '120.00',
      supplier_payments_total: '80.00',
      closing_to_bank: '20.00',
      closing_owner_withdrawal: '10.00',
      closing_other_out: '5.00',
    }),
    ...[4, 5, 6].map((i) => closed(i, 0)),
  ]);

  const shown = (shift: Row) => shownShift(tables, shift);
  const open = (person: Person) => tables.shifts.find((row) => row.cashier_id === person.id && row.status === 'open');
  const nameOf = (id: string) => locations.find((row) => row.id === id)?.name;

  // Opens a shift for the person, who may have only one open at a time. An id or started_at
  // supplied by the caller is kept, which lets an uploaded shift be found again by its own id when
  // its closing arrives.
  function start(me: Person, fields: Row) {
    if (open(me)) refuse(409, 'shift_already_open', 'Açıq növbəniz var.');
    // Taken out so that it is not stored in the shift row.
    const { pre_open_adjustment, ...opening } = fields;
    const shift: Row = {
      ...opening,
      id: fields.id ?? randomUUID(),
      opening_float: dec(Number(fields.opening_float)),
      terminal_name: fields.terminal_name ?? null,
      location_name: nameOf(fields.location_id),
      cashier_id: me.id,
      cashier_name: me.name,
      status: 'open',
      started_at: fields.started_at ?? now(),
      ended_at: null,
    };
    // Added at the front because last-closed and carry-over take the first match as the latest.
    tables.shifts.unshift(shift);
    money.counted(money.drawerOf(shift.location_id), Number(shift.opening_float));
    return shift;
  }
  // Closes a shift after checking how the counted cash is split. All checks come before the first
  // posting, so a refused split leaves both the money book and the shift as they were.
  function end(shift: Row, sent: Row, ended_at = now()) {
    const expected = Number((shown(shift) as Row).current_expected_cash);
    const parts = ALLOCATION.map((field) => Number(sent[field] ?? 0));
    if (parts.some((part) => part < 0)) refuse(422, 'negative_allocation');
    // Half a cent of slack absorbs floating-point error. Counted cash of 250 passes with 100 kept
    // and 150 to the safe, while 100 and 149 is refused.
    if (Math.abs(sum(parts, (part) => part) - Number(sent.closing_counted)) > 0.005) refuse(422, 'allocation_mismatch');
    if (sent.closing_other_out > 0 && !sent.closing_other_out_note) refuse(422, 'other_out_note_required');
    const from = money.drawerOf(shift.location_id);
    money.counted(from, Number(sent.closing_counted));
    for (const [field, amount] of ALLOCATION.map((name, i) => [name, parts[i]] as const)) {
      // Only the safe and the bank have an account to receive the money. For an owner withdrawal
      // or other outgoings, to stays undefined, so the move has a source and no destination. Cash
      // that is kept does not move at all.
      const to = { closing_to_safe: money.safeOf(shift.location_id), closing_to_bank: money.bank() }[field as string];
      if (from && field !== 'closing_keep') money.move({ from, to, amount, kind: 'shift_close' });
    }
    // The arguments are evaluated before anything is assigned, so shown still sees an open shift
    // and returns live figures, which are thereby frozen into the row. The last object wins over
    // what was sent. Counting 250 against an expected 252.50 gives a variance of -2.50; a shortage
    // is negative.
    return Object.assign(shift, shown(shift), sent, {
      status: 'closed',
      ended_at,
      note: sent.notes ?? null,
      expected_cash: dec(expected),
      closing_counted: dec(Number(sent.closing_counted)),
      variance: dec(Number(sent.closing_counted) - expected),
    });
  }
  // Puts cash into the drawer of the person's open shift or takes it out. The caller decides
  // whether the move is approved, as the routes and the upload establish that differently.
  function move(me: Person, fields: Row, approved: boolean) {
    const shift = open(me);
    if (!shift) return refuse(409, 'no_open_shift', 'Açıq növbə yoxdur.');
    if (!approved) refuse(403, 'needs_manager_approval', 'Menecer təsdiqi lazımdır.');
    const drawer = money.drawerOf(shift.location_id);
    const balance = money.balance(drawer);
    // Only outgoing cash is checked against the drawer: taking 50 from a balance of 30 is refused
    // and the balance is sent back, while taking exactly 30 passes.
    if (fields.direction === 'out' && Number(fields.amount) > balance) {
      refuse(422, 'insufficient_cash', 'Kassada kifayət qədər pul yoxdur.', { balance: dec(balance) });
    }
    // The move is recorded twice on purpose: here for the shift's adjustment totals, and below in
    // the money book for the drawer's balance. Dropping either one makes the two disagree.
    tables.cashMoves.unshift({ ...fields, id: randomUUID(), shift_id: shift.id, created_at: now() });
    const [way, amount] = [fields.direction === 'in' ? 'to' : 'from', Number(fields.amount)];
    money.move({ [way]: drawer, amount, kind: 'adjustment', title: fields.reason });
  }

  // The fixed paths must be registered before /shifts/:id, which would otherwise take "current"
  // for an id.
  app.get('/shifts/current', (c) => {
    const shift = open(need(c, 'pos.use'));
    return c.json(shift ? shown(shift) : null);
  });
  app.get('/shifts/last-closed', (c) => {
    const me = need(c, 'pos.use');
    return c.json(tables.shifts.find((row) => row.cashier_id === me.id && row.status === 'closed') ?? null);
  });
  app.get('/shifts/carry-over', (c) => {
    need(c, 'pos.use');
    const last = tables.shifts.find((row) => row.location_id === c.req.query('location_id') && row.status === 'closed');
    // Offers the cash left in the drawer by the latest closed shift of this location as the next
    // opening float, or null if there is none.
    return c.json({ expected: last?.closing_keep ?? null });
  });
  app.post('/shifts/open', async (c) => c.json(shown(start(need(c, 'pos.use'), (await body(c)) as Row)), 201));
  app.post('/shifts/close', async (c) => {
    const shift = open(need(c, 'pos.use'));
    if (!shift) return refuse(409, 'no_open_shift', 'Açıq növbə yoxdur.');
    return c.json(end(shift, (await body(c)) as Row));
  });
  app.get('/shifts', (c) => {
    need(c, 'cash.read');
    const status = c.req.query('status');
    return page(
      c,
      tables.shifts.filter((row) => !status || row.status === status),
      {},
      shown,
    );
  });
  app.get('/shifts/:id', (c) =>
    c.json((need(c, 'cash.read', 'pos.use'), shown(find(tables.shifts, c.req.param('id'))))),
  );
  app.get('/shifts/:id/z-report', (c) => {
    need(c, 'pos.use', 'cash.read');
    const shift = shown(find(tables.shifts, c.req.param('id'))) as Row;
    // Picks amounts by the shape of their names, so a new field appears on the report only if it
    // fits the pattern. expected_cash and closing_counted match; sales_count and closing_keep do
    // not.
    const amounts = Object.entries(shift).filter(([key]) => /_total$|_cash$|counted|variance|float/.test(key));
    return pdf(c, [
      'Z-HESABAT',
      `${shift.location_name} · ${shift.cashier_name}`,
      ...amounts.map((pair) => pair.join(': ')),
    ]);
  });

  // ---------------------------------------------------------------- cash

  app.post('/cash/adjustments', async (c, next) => {
    const me = need(c, 'pos.use', 'cash.write');
    const sent = (await body(c)) as Row;
    if (sent.from_location_id || sent.to_location_id) return next(); // the office's, of any place
    // Someone without cash.write can still make the move by sending the id of an approval granted
    // for that permission.
    move(me, sent, may(me, 'cash.write') || isApproved(c, 'cash.write'));
    return c.json({}, 201);
  });
  const isApproved = (c: Ctx, perm: string) =>
    tables.approvals.some((row) => row.id === c.req.header('X-Manager-Approval') && row.perm === perm);
  // Account ids are derived from the account code, so they point to a real account only if the
  // accounts table builds its ids from the same text.
  tables.expenseCategories = EXPENSES.map(([name, account_code, account_name], i) => ({
    id: uuid(`expense category ${i}`),
    name,
    active: name !== 'Köhnə reklam',
    account_id: account_code ? uuid(`account ${account_code}`) : null,
    account_code,
    account_name,
  }));
  resource(app, '/expense-categories', tables.expenseCategories, {
    write: ['admin.config'],
    filters: ['active'],
    required: ['name'],
    // Keeps the copied account code and name in step with account_id. A change that does not
    // mention the account leaves them alone; a null or unknown id sets both to null.
    check: (fields) => {
      if (fields.account_id === undefined) return fields;
      const account = tables.accounts.find((one) => one.id === fields.account_id);
      return { ...fields, account_code: account?.code ?? null, account_name: account?.name ?? null };
    },
  });

  // ---------------------------------------------------------------- what the tills did without a connection

  /** Each operation is judged for itself; a refused one does not stop those behind it. */
  function apply(me: Person, op: Row) {
    const { entity_type, entity_id, op_type, payload, client_ts } = op;
    // Unlike the route, an uploaded adjustment cannot lean on a manager's approval: only the
    // person's own cash.write counts.
    if (entity_type === 'cash_adjustment') return move(me, payload, may(me, 'cash.write'));
    if (op_type === 'create') return start(me, { ...payload, id: entity_id, started_at: client_ts });
    // Whatever is neither an adjustment nor a create is taken as a closing. The shift is found by
    // the id in the operation, and the time from the device becomes its end.
    const shift = tables.shifts.find((row) => row.id === entity_id);
    if (shift?.status !== 'open') return refuse(409, 'no_open_shift');
    return end(shift, payload, client_ts);
  }
  app.post('/sync/upload', async (c) => {
    const me = need(c);
    const { ops = [] } = await body(c);
    // Operations run in the order sent, so a shift created by one can be closed by a later one in
    // the same upload.
    const results = ops.map((op: Row) => {
      try {
        apply(me, op);
        return { op_id: op.op_id, status: 'applied', conflict_reason: null };
      } catch (e) {
        // A refusal carries its code in detail; any other error has none and is reported as plain
        // "rejected".
        const { code = 'rejected' } = ((e as { detail?: { code?: string } }).detail ?? {}) as { code?: string };
        return { op_id: op.op_id, status: 'rejected', conflict_reason: code };
      }
    });
    return c.json({ results });
  });
}

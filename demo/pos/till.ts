/*
 * Handles sales at the till, returns of sold goods and the manager approvals that some actions
 * need. It first fills the tables with demo sales and returns, then registers the routes. A new
 * sale is judged as a whole before anything is stored, after which its lines move stock, its
 * tenders move money and a credit tender creates a debt. A return runs the same way backwards: it
 * is checked against what was sold and what already came back, then stock and refund are posted
 * and the sale's status is updated. Approvals are kept as tokens in a shared table, which the cash
 * routes of the shifts read as well.
 */
import { randomUUID } from 'node:crypto';
import { digits } from '../auth';
import type { Company } from '../company';
import {
  body,
  type Ctx,
  day,
  dec,
  done,
  find,
  may,
  need,
  nextNo,
  now,
  past,
  type Row,
  refuse,
  round2,
  sum,
  uuid,
} from '../kit';
import { pdf } from '../pdf';
import { PEOPLE, type Person } from '../people';
import { takenBack } from '../sales/takenBack';

/** What a manager types on the cashier's phone, and what opens returns to cashiers. */
export const MANAGER_PIN = '2468';
export const RETURN_PASSCODE = '1357';
/** What a cashier may pay back without a manager. */
const ALONE = 10;

/**
 * Each row holds the name, name_ru and name_en of one gift reason, in that order.
 */
const REASONS = [
  ['Aksiya hədiyyəsi', 'Подарок по акции', 'Promotion gift'],
  ['Sadiq müştəri', 'Постоянный клиент', 'Loyal customer'],
  ['Üzrxahlıq', 'Извинение', 'Apology'],
];

/** Sales of the till, their returns, and gifts. */
export function till(company: Company) {
  const { app, tables, books } = company;
  const { customers, products, settings } = tables;
  const { customers: debts, money, stock } = books;
  // Demo sales use only products sold by the piece and without a promotional price, so whole
  // quantities and the plain sale price are right for them.
  const loose = products.filter((product) => product.unit === 'pcs' && !product.promo_price);
  tables.giftReasons = REASONS.map(([name, name_ru, name_en], i) => ({
    id: uuid(`gift reason ${i}`),
    name,
    name_ru,
    name_en,
    active: true,
  }));
  // Whom the checkout treats in a way of its own: a birthday with points, hardly any credit left, known by phone only.
  const [month, debt] = [day().slice(5, 7), Number(customers[14].debt_amount)];
  Object.assign(customers[17], { birthday_date: `1988-${month}-15`, points_balance: 250 });
  // The limit is set from the debt read above, 12.50 higher: a debt of 300 gets a limit of 312.50.
  Object.assign(customers[14], { credit_limit: debt + 12.5 });
  Object.assign(customers[25], { name: null });
  tables.approvals = [];
  tables.saleReturns = [];

  // ---------------------------------------------------------------- the sales of today and of the days before

  const cashier = PEOPLE.find((person) => person.key === 'cashier') as Person;
  // Builds demo sale i with every value derived from i, so the same products and prices give the
  // same sales. Sale 4, for example, has two lines with quantities 2 and 3 and is paid on credit
  // by customers[4].
  const old = (i: number): Row => {
    const lines = [0, 1, 2].slice(0, 1 + (i % 3)).map((n) => {
      const product = loose[(i * 5 + n * 3) % loose.length];
      const qty = 1 + ((i + n) % 3);
      // Sale 8 is the one with a gift: 8 % 3 is 2, so it has three lines, and the third costs
      // nothing.
      const is_gift = i === 8 && n === 2;
      const line_total = is_gift ? 0 : round2(product.sale_price * qty);
      return {
        id: uuid(`sale line ${i}.${n}`),
        product_id: product.id,
        product_name: product.name_az,
        qty,
        unit_price: is_gift ? '0.00' : dec(Number(product.sale_price)),
        line_discount: '0.00',
        line_total: dec(line_total),
        vat_rate: 18,
        is_gift,
      };
    });
    const grand_total = dec(sum(lines, (line) => line.line_total));
    // The first seven sales run through the tender types, so each kind appears at least once; all
    // later ones are paid in cash. Cash and card sales name no customer.
    const type = ['cash', 'card', 'cash', 'cash', 'credit', 'partner_credit', 'internal_credit'][i] ?? 'cash';
    const customer = type === 'cash' || type === 'card' ? null : customers[i];
    // Sales 0 to 11 are dated today and the rest go back in groups of six: sale 12 falls two days
    // ago at 19:15. shift_id stays null, so these sales never enter the live figures of an open
    // shift.
    return {
      id: uuid(`sale ${i}`),
      doc_no: i === 7 ? null : `ST-${1120 - i}`,
      status: 'completed',
      server_ts: past(i < 12 ? 0 : -Math.floor(i / 6), `${String(20 - (i % 11)).padStart(2, '0')}:15`),
      cashier_id: cashier.id,
      customer_id: customer?.id ?? null,
      customer_name: customer?.name ?? null,
      subtotal: grand_total,
      discount_total: '0.00',
      grand_total,
      shift_id: null,
      lines,
      tenders: [{ type, amount: Number(grand_total), ...(type === 'internal_credit' && { months: 6, rate_pct: 2 }) }],
    };
  };
  // Without suitable products the length is 0 and no sale is built, which avoids indexing by a
  // remainder of zero.
  tables.sales = Array.from({ length: loose.length && 40 }, (_, i) => old(i));
  // Records a demo return and marks its sale to match. A partial return takes back the first line
  // only, so the sale needs at least two lines for that status to be true; sale 1 has exactly two.
  const oldReturn = (i: number, whole: boolean) => {
    const sale = tables.sales[i];
    const lines = whole ? sale.lines : sale.lines.slice(0, 1);
    sale.status = whole ? 'returned' : 'partially_returned';
    tables.saleReturns.push({
      id: uuid(`sale return ${i}`),
      sale_id: sale.id,
      doc_no: `QT-${1001 + i}`,
      created_at: past(0, '12:00'),
      refund_method: 'cash',
      refund_amount: dec(sum(lines, (line: Row) => line.line_total)),
      lines: lines.map((line: Row) => ({ sale_line_id: line.id, qty: String(line.qty) })),
    });
  };
  if (tables.sales.length > 0) {
    oldReturn(1, false);
    oldReturn(2, true);
  }

  // ---------------------------------------------------------------- selling

  const openShift = (me: Person) => tables.shifts.find((row) => row.cashier_id === me.id && row.status === 'open');
  // The highest discount in percent for this person. The owner gets null, meaning no cap, and
  // every role other than owner and manager falls under the cashier's setting.
  const cap = (me: Person) =>
    me.role === 'owner'
      ? null
      : Number(settings[0][`pos_discount_max_pct_${me.role === 'manager' ? 'manager' : 'cashier'}`]);

  /** What the server won't take, in the order in which it looks. */
  function judge(me: Person, sale: Row) {
    if (!openShift(me)) refuse(409, 'no_open_shift', 'Açıq növbə yoxdur.');
    const total = (rows: Row[], field: string) => sum(rows, (row) => row[field]);
    // Tenders must cover the sum of the lines; a difference of about one cent is tolerated for
    // rounding.
    if (Math.abs(total(sale.tenders, 'amount') - total(sale.lines, 'line_total')) > 0.011) {
      refuse(422, 'tender_mismatch', 'Ödəniş məbləği satışın cəminə bərabər deyil.');
    }
    const most = cap(me);
    const subtotal = Number(sale.subtotal);
    // The small additions forgive rounding. With a cap of 10 and a subtotal of 200 the limit is
    // 200 * 10.01 / 100 + 0.005 = 20.025, so a discount of 20.02 passes and 20.03 is refused.
    if (most !== null && sale.discount_total > (subtotal * (most + 0.01)) / 100 + 0.005) {
      refuse(422, 'discount_over_cap', 'Endirim həddi keçilib.', {
        cap_pct: most,
        effective_pct: round2((sale.discount_total / subtotal) * 100),
      });
    }
    if (sale.lines.some((line: Row) => line.is_gift && !line.gift_reason_id)) refuse(422, 'gift_reason_required');
    // Only tenders of type "credit" are held against the customer's standing. partner_credit and
    // internal_credit are left out, so a sale paid with those alone ends its checks here.
    const owed = total(
      sale.tenders.filter((tender: Row) => tender.type === 'credit'),
      'amount',
    );
    if (owed === 0) return;
    const customer = customers.find((row) => row.id === sale.customer_id);
    if (!customer) return refuse(422, 'credit_requires_customer');
    const { name: customer_name, available_credit, overdue_amount } = customer;
    if (customer.status === 'blocked') refuse(409, 'customer_blocked', undefined, { customer_name });
    if (customer.status === 'inactive') refuse(409, 'customer_inactive', undefined, { customer_name });
    if (overdue_amount > 0) refuse(409, 'customer_overdue', undefined, { overdue_amount });
    // A null available_credit means there is no limit. Otherwise the credit part may use up the
    // remainder exactly but not exceed it.
    if (available_credit !== null && owed > Number(available_credit)) {
      refuse(409, 'credit_limit_exceeded', undefined, { available: available_credit, requested: dec(owed) });
    }
  }

  app.post('/sales', async (c) => {
    const me = need(c, 'pos.use');
    const sent = (await body(c)) as Row;
    const known = tables.sales.find((row) => row.id === sent.id);
    // This must come before judging and posting, or a repeated request would move stock and money
    // a second time.
    if (known) return c.json(known); // the same sale, sent again
    judge(me, sent);
    const customer = customers.find((row) => row.id === sent.customer_id);
    const sale: Row = {
      ...sent,
      doc_no: nextNo(tables.sales, 'ST'),
      status: 'completed',
      server_ts: now(),
      cashier_id: me.id,
      customer_name: customer?.name ?? null,
      shift_id: openShift(me)?.id ?? null,
      lines: sent.lines.map((line: Row) => ({
        ...line,
        id: randomUUID(),
        product_name: products.find((product) => product.id === line.product_id)?.name_az ?? '—',
      })),
    };
    tables.sales.unshift(sale);
    const { location_id, doc_no } = sale;
    for (const { product_id, qty, unit_price } of sale.lines) {
      const line = { product_id, location_id, delta: -qty, unit_price, counterparty: sale.customer_name };
      stock.move({ ...line, reason: 'sale', ref_doc_no: doc_no });
    }
    for (const { type, amount, cash_location_id } of sale.tenders) {
      // Any type ending in "credit" brings in no money now, so nothing is posted for it. Cash goes
      // to the drawer of the sale's location; other types go to the account named in the tender
      // or, failing that, to the general one for the type.
      if (!/credit$/.test(type)) {
        const to = type === 'cash' ? money.drawerOf(location_id) : (cash_location_id ?? money.general(type));
        money.move({ to, amount, kind: 'sale', doc_no });
      }
      // Only a plain credit tender becomes a debt, due in 30 days, and only for the credit part: a
      // sale of 100 with 40 paid in cash leaves 60 owed.
      if (type !== 'credit' || !customer) continue;
      debts.owe(customer, { id: randomUUID(), doc_no, date: day(), due_date: day(30), amount: dec(amount) });
    }
    if (customer) {
      customer.points_balance = Number(customer.points_balance) - sale.points_to_redeem;
      customer.last_sale_at = now();
    }
    return c.json(sale, 201);
  });

  // Looks through current and past sales alike, so receipts and returns work for both.
  const saleOf = (c: Ctx) => find([...tables.sales, ...tables.pastSales], c.req.param('id'));
  app.get('/sales/:id/pdf', (c) => {
    need(c, 'pos.use', 'sales.read');
    const sale = saleOf(c);
    const lines = sale.lines.map((line: Row) => `${line.qty} x ${line.unit_price}  ${line.product_name}`);
    return pdf(c, [`ÇEK ${sale.doc_no}`, sale.server_ts, ...lines, `CƏMİ ${sale.grand_total}`]);
  });

  // ---------------------------------------------------------------- taking goods back

  const isApproved = (token: string | undefined, perm: string) =>
    tables.approvals.some((row) => row.id === token && row.perm === perm);
  const allOf = (sale: Row) => tables.saleReturns.filter((row) => row.sale_id === sale.id);
  /** What has come back: a return that is not completed has not. */
  const returnsOf = (sale: Row) => allOf(sale).filter((row) => row.status !== 'draft');

  app.get('/sales/:id/returns', (c) =>
    c.json(
      (need(c, 'pos.use', 'sales.read'), allOf(saleOf(c))).map((row) => ({
        server_ts: row.created_at,
        ...row,
      })),
    ),
  );
  app.post('/sales/:id/return', async (c) => {
    const me = need(c, 'pos.use', 'pos.refund');
    const sale = saleOf(c);
    const sent = await body(c);
    if (!['completed', 'partially_returned'].includes(sale.status)) refuse(409, 'not_returnable');
    const value = sum(sent.lines, (line: Row) => line.line_total);
    const inParts = sale.tenders.some(({ type }: Row) => type === 'internal_credit');
    const refund = takenBack(company).toRefund(sale, value);
    // Without the pos.refund permission a person needs the passcode, and above the limit a
    // manager's approval too: a refund of 10 passes with the passcode alone, 10.01 does not.
    if (!may(me, 'pos.refund')) {
      if (sent.admin_passcode !== RETURN_PASSCODE) refuse(403, 'invalid_passcode', 'Kod yanlışdır.');
      if (refund > ALONE && !isApproved(c.req.header('X-Manager-Approval'), 'pos.refund')) {
        refuse(403, 'needs_manager_approval', 'Menecer təsdiqi lazımdır.');
      }
    }
    // How much of a line has already come back. It reads the table afresh on each call, so its
    // answer changes once the new return is stored below.
    const back = (line: Row) =>
      sum(
        returnsOf(sale).flatMap((row) => row.lines.filter((one: Row) => one.sale_line_id === line.id)),
        (one) => one.qty,
      );
    const taken = (id: string) =>
      sum(
        sent.lines.filter((line: Row) => line.sale_line_id === id),
        (line: Row) => line.qty,
      );
    // Earlier returns and this one together may not exceed what was sold. Of 3 pieces with 1
    // already back, 2 more are accepted and 3 are refused; the slack allows for fractional
    // quantities.
    if (sale.lines.some((line: Row) => back(line) + taken(line.id) > Number(line.qty) + 0.0005))
      refuse(409, 'over_return');
    // A sale with an internal_credit tender can only come back whole, so every line must be
    // completed by this request.
    if (inParts && sale.lines.some((line: Row) => back(line) + taken(line.id) < Number(line.qty) - 0.0005))
      refuse(409, 'credit_internal_full_return', 'Kreditlə satış yalnız tam qaytarılır.');
    // Gifts the customer would still hold after this return. Keeping them takes an explicit "keep"
    // and a note; both refusals list the gifts so that the caller can ask about them.
    const gifts = sale.lines
      .filter((line: Row) => line.is_gift && back(line) + taken(line.id) < Number(line.qty))
      .map((line: Row) => ({ sale_line_id: line.id, qty: Number(line.qty) - back(line) }));
    if (gifts.length > 0 && sent.gift_decision !== 'keep') refuse(409, 'gift_condition_broken', undefined, { gifts });
    if (gifts.length > 0 && !sent.gift_note) refuse(422, 'gift_note_required', undefined, { gifts });
    // The sent fields bring the lines and the refund method, which the checks on later returns and
    // the shift's cash figures read from this row.
    const row: Row = {
      id: randomUUID(),
      sale_id: sale.id,
      shift_id: openShift(me)?.id ?? null,
      doc_no: nextNo(tables.saleReturns, 'QT'),
      created_at: now(),
      refund_amount: dec(refund),
      ...sent,
    } as Row;
    tables.saleReturns.push(row);
    // Demo sales carry no location, so the goods then go to the location of the person's open
    // shift, or to a fixed one if no shift is open.
    const location_id = sale.location_id ?? openShift(me)?.location_id ?? tables.locations[1].id;
    for (const { sale_line_id, qty } of sent.lines) {
      const { product_id } = sale.lines.find((line: Row) => line.id === sale_line_id);
      stock.move({ product_id, location_id, delta: Number(qty), reason: 'sale_return', ref_doc_no: row.doc_no });
    }
    if (sent.refund_method === 'cash') {
      money.move({ from: money.drawerOf(location_id), amount: refund, kind: 'refund', doc_no: row.doc_no });
    }
    if (sent.refund_method === 'credit' && sale.customer_id) takenBack(company).credit(sale, refund);
    // The new return is already stored, so back includes it and taken must not be added again.
    const whole = sale.lines.every((line: Row) => back(line) > Number(line.qty) - 0.0005);
    sale.status = whole ? 'returned' : 'partially_returned';
    return c.json(row, 201);
  });

  // ---------------------------------------------------------------- a manager's consent

  app.post('/settings/verify-return-passcode', async (c) => {
    need(c, 'pos.use', 'pos.refund', 'ar.write');
    if ((await body(c)).passcode !== RETURN_PASSCODE) refuse(403, 'invalid_passcode', 'Kod yanlışdır.');
    return done(c);
  });
  app.post('/auth/manager-approval', async (c) => {
    need(c);
    const { manager_phone, manager_pin, perm } = await body(c);
    // Both numbers go through digits, so the comparison is made on the same form of each.
    const manager = PEOPLE.find((person) => digits(person.phone) === digits(manager_phone));
    if (!manager || !['manager', 'owner'].includes(manager.role)) return refuse(403, 'invalid_manager');
    if (manager_pin !== MANAGER_PIN) refuse(403, 'invalid_pin');
    // A manager can pass on only a permission they hold. The token is later sent in the
    // X-Manager-Approval header by whoever needs the consent.
    if (!may(manager, perm)) refuse(403, 'manager_lacks_perm');
    const token = randomUUID();
    tables.approvals.push({ id: token, perm });
    return c.json({ token });
  });
}

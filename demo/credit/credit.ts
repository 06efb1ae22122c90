/*
 * Serves sales on credit of two kinds: those financed by a partner, who pays the shop later less a
 * commission, and the shop's own instalment contracts. Quotes only calculate, while payments and
 * settlements change the credit rows and then move the money. The contract, debt and day-report
 * handlers call book() before they read those rows. Cost and profit figures in quotes and single
 * records are blanked by one shared helper for people without the permission to see them.
 */
import type { Company } from '../company';
import {
  body,
  type Ctx,
  choose,
  day,
  dec,
  find,
  may,
  need,
  notFound,
  type Row,
  refuse,
  resource,
  round2,
  search,
  sum,
  uuid,
} from '../kit';
import { sheet } from '../sheet';
import { makeCreditBook, sumOf, tenderOf, termsOf } from './creditBook';
import { contractView, monthsAfter, schedule } from './instalments';

type Fields = Record<string, any>;

export function credit({ app, tables, books: { money } }: Company) {
  const { book, close, commissionPct, costOf, nameOf, pay, seller, settle } = makeCreditBook(tables);
  const { creditPartners, creditSettings, creditSettlements, internalCredits, moneyNodes, partnerCredits } = tables;

  // ---------------------------------------------------------------- partners, settings

  const SEES = ['credit.setup', 'credit.view_profit'];
  // Used by the plain list and by the resource below, so a partner has the same shape in both.
  const partnerView = (row: Row) => ({
    ...row,
    terms: termsOf(row),
    cash_location_name: nameOf(moneyNodes, row.cash_location_id),
  });
  // A returned sale still counts as open until it is settled.
  const open = (row: Row) => partnerCredits.filter((one) => one.partner_id === row.id && !one.settled);

  // Registered ahead of the resource on the same path, so this handler answers the list and asks
  // only for somebody signed in.
  app.get('/credit/partners', (c) => {
    need(c); // the till offers them
    return c.json(choose(c, creditPartners, { activeOnly: true }).map(partnerView));
  });
  app.get('/credit/partners/:id/open', (c) => {
    need(c, ...SEES);
    book();
    return c.json(
      open(find(creditPartners, c.req.param('id'))).map((row) => ({
        sale_credit_id: row.id,
        sale_id: row.sale_id,
        doc_no: row.sale_doc_no,
        sale_date: row.sale_date,
        contract_no: row.contract_no,
        credit_amount: row.credit_amount,
        commission: row.commission_amount,
        expected: dec(row.expected),
        returned: row.returned,
      })),
    );
  });
  resource(app, '/credit/partners', creditPartners, {
    read: SEES,
    write: ['credit.setup'],
    required: ['name'],
    show: partnerView,
    // Comparing with old lets a partner keep its own name when it is edited.
    check: (fields, old) => {
      if (creditPartners.some((one) => one !== old && one.name === fields.name)) refuse(409, 'credit_partner_exists');
      const places = fields.tariffs.map((one: Row) => [one.category_id, one.term_months, one.valid_from].join());
      // Two tariffs clash when category, term and start date all agree. A missing category joins
      // as an empty part, so two general tariffs for 6 months from one day clash as well.
      if (new Set(places).size < places.length) refuse(409, 'credit_tariff_duplicate');
      return fields;
    },
  });

  // The comma runs the permission check first and then yields the settings.
  app.get('/credit/settings', (c) => c.json((need(c), creditSettings[0])));
  app.put('/credit/settings', async (c) => {
    need(c, 'credit.setup');
    const sent = await body(c);
    // Written as a negated comparison so that a missing or non-numeric value is refused too, not
    // only zero and below.
    if (!(sent.default_months > 0) || sent.default_months > sent.max_months) refuse(422, 'credit_months_invalid');
    // Changes the one settings row in place. Fields that were not sent keep their value, and the
    // next instalment quote already sees a new max_months.
    return c.json(Object.assign(creditSettings[0], sent));
  });

  // ---------------------------------------------------------------- quotes

  /** Cost and profit are for those who may see them. */
  const shown = (c: Ctx, row: Fields, ...secret: string[]) =>
    may(need(c), 'credit.view_profit') ? row : { ...row, ...Object.fromEntries(secret.map((name) => [name, null])) };
  // The fields of a partner credit that are sent as null to those who may not see profit.
  const EARNINGS = ['commission_pct', 'commission_amount', 'net_amount', 'cost_amount', 'profit'];

  app.post('/credit/quote', async (c) => {
    need(c, 'credit.sell');
    const { partner_id, term_months, credit_amount, lines } = await body(c);
    const giver = find(creditPartners, partner_id);
    const pct = commissionPct(giver, term_months, lines);
    // Having no tariff is an ordinary answer with ok false, not an error status. The test is for
    // null, so a commission of 0 percent is still a valid tariff.
    if (pct === null) return c.json({ ok: false, code: 'credit_no_tariff', message: 'Bu müddətə tarif yoxdur.' });
    const [total, cost] = [round2(sum(lines, (line: Row) => line.line_total)), costOf(lines)];
    const commission = round2((credit_amount * pct) / 100);
    // A sale of 1000 with 800 on credit at 5 percent and a cost of 700 gives 200 in cash, 40
    // commission, 760 net from the partner and a profit of 260.
    const quote = {
      ok: true,
      partner_name: giver.name,
      sale_total: total,
      cash_part: round2(total - credit_amount),
      credit_amount,
      commission_pct: pct,
      commission_amount: commission,
      net_amount: round2(credit_amount - commission),
      cost_amount: cost,
      profit: round2(total - commission - cost),
    };
    return c.json(shown(c, quote, ...EARNINGS));
  });
  app.post('/credit/internal/quote', async (c) => {
    need(c, 'credit.sell');
    const { total, down_payment, months, rate_pct, first_due, lines } = await body(c);
    // Refusals of a quote come back as a normal answer with a code and a message, as in the
    // partner quote.
    const no = (code: string, message: string) => c.json({ ok: false, code, message });
    const most = creditSettings[0].max_months;
    if (months > most) return no('credit_months_invalid', `Ən uzun müddət ${most} aydır.`);
    // Today itself is refused as well; the earliest first payment is tomorrow.
    if (first_due && first_due <= day()) return no('credit_first_due_past', 'İlk ödəniş bu gündən sonra olmalıdır.');
    const principal = round2(total - down_payment);
    // Without a chosen date the first instalment falls a month from today.
    const first = first_due ?? monthsAfter(day(), 1);
    const plan = schedule(principal, months, rate_pct, first);
    const interest = round2(sum(plan, (line) => line.interest));
    // Here interest adds to the profit instead of a commission lowering it: 1200 sold at a cost of
    // 900 with 60 interest earns 360. monthly_payment is that of the first instalment, so the plan
    // needs at least one line.
    const quote = {
      ok: true,
      principal: dec(principal),
      interest_total: dec(interest),
      monthly_payment: dec(plan[0].payment),
      profit: dec(total - costOf(lines) + interest),
      first_due: first,
      lines: plan.map(({ n, due_date, payment }) => ({ n, due_date, payment: dec(payment) })),
    };
    return c.json(shown(c, quote, 'profit'));
  });

  // ---------------------------------------------------------------- contracts

  const READS = ['credit.sell', 'credit.view_profit'];
  // Feeds both the list and the spreadsheet, so they filter and sort alike. The most overdue
  // contracts come first, and among equals the largest remaining debt.
  const contracts = (c: Ctx) => {
    need(c, ...READS);
    book();
    const rows = internalCredits
      .map(contractView)
      .sort((a, b) => b.overdue_days - a.overdue_days || b.total_left - a.total_left);
    const found = search(rows, c.req.query('q'), ['doc_no', 'customer_name', 'customer_phone']);
    const status = c.req.query('status') ?? 'all';
    const fits = (row: Row, wanted: string) => wanted === 'all' || row.status === wanted;
    // Counted after the search but before the status filter, so the number beside each status
    // stays the same whichever one is chosen.
    const counts = Object.fromEntries(
      ['all', 'active', 'late', 'closed'].map((one) => [one, found.filter((row) => fits(row, one)).length]),
    );
    return { rows: found.filter((row) => fits(row, status)), counts };
  };
  const contract = (c: Ctx, row: Row) => c.json(shown(c, contractView(row), 'profit'));

  app.get('/credit/internal', (c) => c.json(contracts(c)));
  // Has to stand before the route with :id, which would otherwise take export.xlsx for a
  // contract's id.
  app.get('/credit/internal/export.xlsx', (c) => {
    const rows = contracts(c).rows.map((row) => [row.doc_no, row.customer_name, row.status, row.total_left]);
    return sheet(c, [['Müqavilə', 'Müştəri', 'Status', 'Qalıq'], ...rows]);
  });
  app.get('/credit/internal/by-sale/:id', (c) => {
    need(c);
    book();
    return contract(c, internalCredits.find((one) => one.sale_id === c.req.param('id')) ?? notFound());
  });
  app.get('/credit/internal/:id', (c) => {
    need(c, ...READS);
    book();
    return contract(c, find(internalCredits, c.req.param('id')));
  });
  // Paying an instalment and closing early share their checks and the booking of money, so one
  // loop registers both.
  for (const action of ['payments', 'close']) {
    app.post(`/credit/internal/:id/${action}`, async (c) => {
      const { name: by } = need(c, 'credit.sell');
      book();
      const row = find(internalCredits, c.req.param('id'));
      const { amount, location_id, note } = await body(c);
      // These checks come before anything changes, so a refused request leaves the contract and
      // the drawer as they were.
      if (row.ended) refuse(409, 'credit_not_active');
      if (!location_id) refuse(422, 'location_required');
      if (action === 'close') close(row, note, { by });
      else {
        if (!(Number(amount) > 0)) refuse(422, 'credit_payment_zero');
        // With 50 left, a payment of 60 is refused rather than kept as a credit balance.
        if (Number(amount) > Number(contractView(row).total_left)) refuse(422, 'credit_payment_too_big');
        pay(row, Number(amount), note, { by });
        // The view is worked out again after the payment; once nothing is left, the contract ends
        // and takes no more payments.
        if (Number(contractView(row).total_left) === 0) row.ended = 'closed';
      }
      // A close ignores the amount sent, so the money movement reads amount and number from the
      // contract's first payment. That holds only while pay and close put the new payment at the
      // front of the list.
      const [{ amount: paid, doc_no }] = row.payments;
      const to = money.drawerOf(location_id);
      money.move({ to, amount: Number(paid), kind: 'payment', doc_no, title: row.customer_name, by });
      return contract(c, row);
    });
  }
  app.get('/credit/sale/:id', (c) => {
    need(c);
    book();
    const row = partnerCredits.find((one) => one.sale_id === c.req.param('id')) ?? notFound();
    return c.json(shown(c, row, ...EARNINGS));
  });

  // ---------------------------------------------------------------- what partners owe and pay

  const debts = (c: Ctx) => {
    need(c, ...SEES);
    book();
    return creditPartners.flatMap((row) => {
      const due = open(row);
      // flatMap drops the empty array, so partners with nothing open do not appear.
      if (due.length === 0) return [];
      // Returned sales do not make a partner late. If only those are open, today stands in and no
      // delay results.
      const first =
        due
          .filter((one) => !one.returned)
          .map((one) => one.sale_date)
          .sort()[0] ?? day();
      // Days past the agreed term: with pay_days 10 and the oldest sale 15 days ago it is 5. A
      // sale 7 days ago gives -3, shown below as 0 and not late.
      const late_days = Math.round((Date.parse(day(-row.pay_days)) - Date.parse(first)) / 86_400_000);
      return {
        partner_id: row.id,
        partner_name: row.name,
        owed: dec(sum(due, (one) => one.expected)),
        count: due.length,
        oldest: first,
        late: late_days > 0,
        late_days: Math.max(0, late_days),
      };
    });
  };
  app.get('/credit/partner-debts', (c) => c.json(debts(c)));
  app.get('/credit/partner-debts/export.xlsx', (c) =>
    sheet(c, [['Tərəfdaş', 'Borc'], ...debts(c).map((row) => [row.partner_name, row.owed])]),
  );
  app.get('/credit/settlements', (c) => c.json((need(c, ...SEES), creditSettlements)));
  app.get('/credit/settlements/:id', (c) => c.json((need(c, ...SEES), find(creditSettlements, c.req.param('id')))));
  app.post('/credit/settlements', async (c) => {
    need(c, 'credit.setup');
    const sent = await body(c);
    // Ids that match no credit are simply left out of the rows.
    const rows = partnerCredits.filter((row) => sent.sale_credit_ids.includes(row.id));
    const received = Number(sent.received_amount);
    if (!sent.cash_location_id) refuse(422, 'credit_bank_required');
    if (!nameOf(moneyNodes, sent.cash_location_id)) refuse(422, 'invalid_cash_desk');
    // One credit already settled refuses the whole batch, so no commission or debt is cleared
    // twice.
    if (rows.some((row) => row.settled)) refuse(409, 'credit_already_paid');
    // A difference either way needs an explanation: 760 expected and 750 received passes only with
    // a note.
    if (round2(sum(rows, (row) => row.expected) - received) !== 0 && !sent.note) refuse(422, 'credit_note_required');
    const settlement = settle(find(creditPartners, sent.partner_id), rows, received, sent);
    const { doc_no, partner_name: title } = settlement;
    // Follows settle because the movement carries the document number and partner name of the
    // settlement.
    money.move({ to: sent.cash_location_id, amount: received, kind: 'payment', doc_no, title });
    return c.json(settlement, 201);
  });

  // ---------------------------------------------------------------- the day

  const FIGURES = ['sales', 'commission', 'net', 'cost', 'profit', 'interest', 'today', 'later'];
  // Turns a sale into its figures for the day, kept as plain numbers so that totals can add them
  // before they are formatted.
  function daySale(sale: Row): Row {
    const financed = partnerCredits.find((row) => row.sale_id === sale.id);
    const lent = internalCredits.find((row) => row.sale_id === sale.id);
    // The order decides: a partner's credit comes first, then an own contract, then a sale with a
    // credit tender, and whatever remains is cash or card.
    const kind = financed ? 'partner' : lent ? 'internal' : tenderOf(sale, 'credit') ? 'nisye' : 'cash_card';
    const commission = Number(financed?.commission_amount ?? 0);
    const interest = Number(lent?.interest_total ?? 0);
    const [sales, cost, today] = [Number(sale.grand_total), costOf(sale.lines), sumOf(sale, 'cash', 'card')];
    // A sale of 1000 with 200 paid now, 40 commission and a cost of 700 gives net 960, profit 260
    // and later 760. In general today plus later equals net plus interest. The key splits partner
    // sales by partner and term, while other kinds form one group each.
    return {
      id: sale.id,
      sale_id: sale.id,
      key: financed ? `${financed.partner_id}.${financed.term_months}` : kind,
      kind,
      partner_id: financed?.partner_id,
      partner_name: financed?.partner_name,
      term_months: financed?.term_months,
      doc_no: sale.doc_no,
      at: sale.server_ts,
      location_id: sale.location_id,
      cashier_id: sale.cashier_id,
      cashier_name: sale.cashier_name ?? null,
      contract_no: financed?.contract_no ?? lent?.doc_no ?? null,
      sales,
      commission,
      cost,
      interest,
      today,
      net: sales - commission,
      profit: sales - commission - cost + interest,
      later: sales - today - commission + interest,
    };
  }
  const written = (row: Row) => ({ ...row, ...Object.fromEntries(FIGURES.map((name) => [name, dec(row[name])])) });
  // Adds the raw numbers and formats only the sum, so rounding of single rows does not pile up.
  const totals = (rows: Row[]) => ({
    count: rows.length,
    ...Object.fromEntries(FIGURES.map((name) => [name, dec(sum(rows, (row) => row[name]))])),
  });
  app.get('/credit/day-report', (c) => {
    need(c, 'credit.view_profit');
    book();
    // Returned sales are left out before anything is counted.
    const days = tables.sales.filter((sale) => sale.status !== 'returned');
    const all = choose(c, days.map(daySale), { date: 'at' });
    const { date_from, date_to, ...query } = c.req.query();
    // A filter that is missing or empty lets every row pass. Filtering by partner also removes the
    // sales without one.
    const rows = all.filter((row) =>
      ['location_id', 'cashier_id', 'partner_id'].every((name) => !query[name] || row[name] === query[name]),
    );
    // A Set keeps the order of insertion, so groups appear in the order of their first sale.
    const keys = [...new Set(rows.map((row) => row.key))];
    return c.json({
      date_from,
      date_to,
      rows: keys.map((key) => {
        const group = rows.filter((row) => row.key === key);
        // The key is built from these values, so the first row can speak for its whole group.
        const { kind, partner_name, term_months } = group[0];
        return { key, kind, partner_name, term_months, ...totals(group) };
      }),
      total: { key: 'total', kind: 'total', ...totals(rows) },
      sales: rows.map(written),
      cashiers: [
        { id: seller.id, name: seller.name },
        { id: uuid('person former'), name: null },
      ],
      truncated: rows.length > 15,
    });
  });
}

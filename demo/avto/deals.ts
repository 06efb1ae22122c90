/*
 * Carries the sale of a car from a draft to the handover or to a cancellation. Routes add payments
 * and extras to a deal, and settle then derives its status from them, while the car and the sales
 * lead are moved along. Money that has really come in is booked through book, and taken out again
 * on cancelling. A price below the car's minimum opens an approval that holds back deposit and
 * handover until it is decided. Delivered and cancelled deals are closed to the routes that use
 * openOf.
 */
import type { Company } from '../company';
import { body, type Ctx, dec, find, may, need, nextNo, now, type Row, refuse, round2, search, sum } from '../kit';
import type { Person } from '../people';
import { landedCost, marginAt, moveCar, named, note, pay, SEES_SALES, vinTail } from './carBook';
import { moveLead } from './leads';

type Tables = Company['tables'];
/**
 * settle moves a deal among these three in either direction; 'delivered' and 'cancelled' are
 * outside them and end it.
 */
const OPEN = ['draft', 'deposit', 'paid'];

/** What a deal comes to, and what payments and agreements cover of it. */
function totalsOf(deal: Row) {
  // Planned payments cover the price as received ones do, and only refunded ones count as nothing.
  // A price of 20000 with two extras at 150 totals 20300; 5000 received and 15300 planned by a
  // bank leave a balance of 0. Overpaying makes the balance negative.
  const extras = sum(deal.extras as Row[], (one) => Number(one.qty) * Number(one.price));
  const covered = sum(deal.payments as Row[], (one) => (one.status === 'refunded' ? 0 : one.amount));
  const total = Number(deal.price) + extras;
  return { extras: dec(extras), total: dec(total), covered: dec(covered), balance: dec(round2(total - covered)) };
}
const askedOf = ({ avtoApprovals }: Tables, deal: Row) => avtoApprovals.find((one) => one.deal_id === deal.id);

function showRow(tables: Tables, deal: Row) {
  const { id, doc_no, status, customer, created_at, price } = deal;
  const car = find(tables.avtoCars, deal.vehicle_id);
  return {
    ...{ id, doc_no, status, customer, created_at, price, vehicle: named(car) },
    approval_status: askedOf(tables, deal)?.status ?? null,
    balance: totalsOf(deal).balance,
  };
}
function showDeal(tables: Tables, deal: Row, me: Person) {
  const car = find(tables.avtoCars, deal.vehicle_id);
  const asked = askedOf(tables, deal);
  const cost = landedCost(car);
  // Someone without the right 'avto.costs' gets null, and the whole margin block is then left out,
  // because cost or margin beside the price would give the other away.
  const margin = may(me, 'avto.costs') ? marginAt(car, deal.price) : null;
  const { vehicle_id: _, ...shown } = deal;
  // The discount stops at 0 when the price is above the list price. The margin percentage is taken
  // of the cost, not of the price: 2000 on a cost of 16000 is 12.5.
  return {
    ...shown,
    vehicle: { ...named(car), vin_tail: vinTail(car) },
    discount: dec(Math.max(0, Number(deal.list_price) - Number(deal.price))),
    totals: totalsOf(deal),
    margin:
      margin === null
        ? null
        : { cost: dec(cost), margin: dec(margin), margin_pct: Math.round((margin / cost) * 1000) / 10 },
    approval_status: asked?.status ?? null,
    approval: asked ? { id: asked.id, kind: asked.kind, decision_note: asked.decision_note } : null,
  };
}

/** The sales of cars, from the first deposit to the handover. */
export function carDeals({ app, tables, books }: Company) {
  const answer = (c: Ctx, deal: Row, me: Person, status: 200 | 201 = 200) => c.json(showDeal(tables, deal, me), status);
  const dealOf = (c: Ctx) => find(tables.avtoDeals, c.req.param('id'));
  const carOf = (deal: Row) => find(tables.avtoCars, deal.vehicle_id);
  // The way in for routes that change money, extras or the outcome; it refuses a deal that is
  // already closed.
  const openOf = (c: Ctx) => {
    const deal = dealOf(c);
    if (!OPEN.includes(deal.status)) refuse(409, 'closed', 'Satış artıq bağlanıb.');
    return deal;
  };
  const mustBeAllowed = (deal: Row) => {
    // Only 'pending' and 'rejected' hold a deal back; no request at all, or one with another
    // status, lets it pass.
    const status = askedOf(tables, deal)?.status;
    if (status === 'pending' || status === 'rejected') refuse(409, `approval_${status}`, 'Sahibin təsdiqi yoxdur.');
  };
  // Planned and refunded payments do not count, so a promise from a bank does not hold a car.
  const holdsMoney = (deal: Row) => deal.payments.some((one: Row) => one.status === 'received');
  /** Its car may have been scrapped, or be reserved for somebody else. */
  const mustHaveCar = (deal: Row) => {
    // What stage is right depends on the deal's own money. Once one deal has a deposit, its car is
    // 'reserved'; a second deal on that car holds no money, expects 'for_sale' and is refused.
    if (carOf(deal).stage !== (holdsMoney(deal) ? 'reserved' : 'for_sale'))
      refuse(409, 'not_for_sale', 'Avtomobil artıq satılır.');
  };
  /** A deal that holds money holds its car, too. */
  const settle = (deal: Row, me: Person) => {
    // Must run after each change to payments or extras, since the status is derived and not kept
    // up otherwise. The status follows the balance, while car and lead move only for money
    // received. Nothing is moved back here: a received payment cannot be deleted, and refunds
    // happen only on cancelling.
    const isPaid = Number(totalsOf(deal).balance) <= 0;
    const hasMoney = holdsMoney(deal);
    deal.status = isPaid ? 'paid' : hasMoney ? 'deposit' : 'draft';
    if (hasMoney) moveCar(carOf(deal), 'reserved', me);
    if (hasMoney) moveLead(tables, deal.lead_id, 'deposit', me);
  };
  const add = (deal: Row, payment: object, method: string, received: boolean) => {
    // The payment is spread over the null defaults, and the method, status and time are set after
    // it, so they cannot be overridden by it. Only a received payment reaches the books.
    const row: Row = {
      ...{ id: crypto.randomUUID(), provider: null, months: null, ...payment, method },
      ...{ status: received ? 'received' : 'planned', received_at: received ? now() : null },
    } as never;
    deal.payments.push(row);
    if (received) book(deal, row);
  };
  // A sign of -1 books the same amount the other way, which is how a refund is made.
  const book = ({ doc_no, customer }: Row, { amount, method }: Row, sign = 1) =>
    pay(books, method, sign * Number(amount), { kind: 'car_sale', title: customer?.name, doc_no });

  app.get('/avto/deals', (c) => {
    need(c, ...SEES_SALES);
    const statuses = c.req.queries('status') ?? [];
    const asked = tables.avtoDeals.filter((deal) => statuses.length === 0 || statuses.includes(deal.status));
    const rows = asked.map((deal) => {
      const { make, model, vin } = carOf(deal);
      // Joins car and customer into one text, so a single search covers both. It is set on a copy
      // and does not reach the stored deal, and showRow leaves it out of the answer.
      return { ...deal, words: [make, model, vin, deal.customer?.name, deal.customer?.phone].join(' ') };
    });
    const found = search(rows as unknown as Row[], c.req.query('q'), ['doc_no', 'words']);
    return c.json(found.map((deal) => showRow(tables, deal)));
  });
  app.get('/avto/deals/:id', (c) => answer(c, dealOf(c), need(c, ...SEES_SALES)));
  app.get('/avto/deals/:id/print', (c) => {
    need(c, 'avto.sales', 'avto.approve');
    const deal = dealOf(c);
    // The defaults turn undefined into null, so these keys stay in the JSON, which would otherwise
    // drop them.
    const { vin, colour = null, engine = null, mileage_km = null, ...car } = carOf(deal);
    const { doc_no, customer, price, payments, trade_in, trade_in_value, warranty_months, warranty_km } = deal;
    return c.json({
      ...{ doc_no, customer, price, payments, trade_in, trade_in_value, warranty_months, warranty_km },
      seller: { name: tables.settings[0].name },
      vehicle_full: { ...named(car as Row), vin, colour, engine, mileage_km },
      totals: totalsOf(deal),
    });
  });

  app.post('/avto/deals', async (c) => {
    const me = need(c, 'avto.sales');
    const { vehicle_id, lead_id, name, phone, approval_note, trade_in, ...sent } = await body(c);
    const car = find(tables.avtoCars, vehicle_id);
    if (car.stage !== 'for_sale') refuse(409, 'not_for_sale', 'Bu avtomobil satışda deyil.');
    const lead = lead_id ? find(tables.avtoLeads, lead_id) : null;
    // The agreed price if one was sent, else the car's list price, else 0.
    const price = dec(sent.price ?? car.list_price ?? 0);
    // The list price is copied into the deal, so a later change on the car does not alter the
    // discount shown. A lead's customer is preferred to the name and phone sent.
    const deal: Row = {
      ...{ id: crypto.randomUUID(), doc_no: nextNo(tables.avtoDeals, 'AS'), status: 'draft', vehicle_id },
      ...{
        lead_id: lead_id ?? null,
        customer: lead?.customer ?? { name, phone },
        salesperson: me.name,
        created_at: now(),
      },
      ...{ list_price: dec(car.list_price ?? price), price, trade_in: null, trade_in_value: null },
      ...{ warranty_months: sent.warranty_months ?? null, warranty_km: sent.warranty_km ?? null },
      ...{ payments: [], extras: [], documents: {}, delivered_at: null, cancel_reason: null, deposit_kept: false },
    };
    if (trade_in) {
      Object.assign(deal, { trade_in, trade_in_value: dec(trade_in.value) });
      // The customer's old car lowers the balance as a planned payment. It is added as not
      // received, so no money is booked for it, and the car itself joins the stock at the
      // handover.
      add(deal, { kind: 'trade_in', amount: dec(trade_in.value) }, '', false);
    }
    tables.avtoDeals.unshift(deal);
    // A car without a minimum counts as 0 and needs no approval. With a minimum of 18500, a price
    // of 18000 opens a pending request, and the request keeps both figures as they were at that
    // moment.
    if (Number(price) < Number(car.min_price ?? 0)) {
      tables.avtoApprovals.unshift({
        ...{ id: crypto.randomUUID(), deal_id: deal.id, kind: 'below_min', status: 'pending', created_at: now() },
        ...{ data: { min_price: car.min_price, price }, requested_by: me.name, request_note: approval_note ?? null },
        decision_note: null,
      });
    }
    moveLead(tables, lead_id, 'offer', me);
    return answer(c, deal, me, 201);
  });

  // ---------------------------------------------------------------- money

  app.post('/avto/deals/:id/deposit', async (c) => {
    const me = need(c, 'avto.sales');
    const deal = openOf(c);
    mustBeAllowed(deal);
    mustHaveCar(deal);
    const { amount, method } = await body(c);
    if (!(Number(amount) > 0)) refuse(422, 'amount_bad', 'Məbləğ sıfırdan böyük olmalıdır.');
    // The payment has to be in the list before settle, which reads the list to find the status and
    // to reserve the car.
    add(deal, { kind: 'deposit', amount: dec(amount) }, method, true);
    settle(deal, me);
    return answer(c, deal, me);
  });
  app.post('/avto/deals/:id/payments', async (c) => {
    const me = need(c, 'avto.sales');
    const deal = openOf(c);
    mustHaveCar(deal);
    const { kind, amount, provider, months, received } = await body(c);
    if (!(Number(amount) > 0)) refuse(422, 'amount_bad', 'Məbləğ sıfırdan böyük olmalıdır.');
    // Cash and card keep their own method; every other kind, such as bank credit or leasing, is
    // booked as a transfer.
    const method = ['cash', 'card'].includes(kind) ? kind : 'transfer';
    // Sets the bank's paper to pending only if it has no mark yet, so a second credit payment does
    // not undo one already done.
    if (['bank_credit', 'leasing'].includes(kind)) deal.documents.bank_approval ??= 'pending';
    add(deal, { kind, amount: dec(amount), provider, months }, method, received);
    settle(deal, me);
    return answer(c, deal, me);
  });
  const paymentOf = (c: Ctx, deal: Row) => {
    const payment = find<Row>(deal.payments, c.req.param('payment'));
    // Refusing anything but a planned payment keeps the same money from being booked twice, and
    // keeps booked money from being deleted without a refund.
    if (payment.status !== 'planned') refuse(409, 'wrong_status', 'Ödəniş artıq daxil olub.');
    return payment;
  };
  app.post('/avto/deals/:id/payments/:payment/received', (c) => {
    const me = need(c, 'avto.sales');
    const deal = openOf(c);
    const payment = paymentOf(c, deal);
    // Has to stand before the status changes: once this payment counts as received, the check
    // would expect 'reserved' while the car of a first payment is still 'for_sale'.
    mustHaveCar(deal);
    Object.assign(payment, { status: 'received', received_at: now() });
    book(deal, payment);
    settle(deal, me);
    return answer(c, deal, me);
  });
  app.delete('/avto/deals/:id/payments/:payment', (c) => {
    const me = need(c, 'avto.sales');
    const deal = openOf(c);
    // indexOf compares by identity, so it needs the very object from the list and not a copy.
    deal.payments.splice(deal.payments.indexOf(paymentOf(c, deal)), 1);
    settle(deal, me);
    return answer(c, deal, me);
  });

  // ---------------------------------------------------------------- extras, papers, the end

  app.post('/avto/deals/:id/extras', async (c) => {
    const me = need(c, 'avto.sales');
    const deal = openOf(c);
    const { name, price, qty } = await body(c);
    deal.extras.push({ id: crypto.randomUUID(), name, qty, price: dec(price) });
    // An extra raises the total, so a paid deal can fall back: with 20000 fully received, an extra
    // of 300 leaves 300 open and the status becomes 'deposit'.
    settle(deal, me);
    return answer(c, deal, me);
  });
  app.delete('/avto/deals/:id/extras/:extra', (c) => {
    const me = need(c, 'avto.sales');
    const deal = openOf(c);
    deal.extras.splice(deal.extras.indexOf(find<Row>(deal.extras, c.req.param('extra'))), 1);
    settle(deal, me);
    return answer(c, deal, me);
  });
  app.post('/avto/deals/:id/documents', async (c) => {
    const me = need(c, 'avto.sales');
    // Uses dealOf rather than openOf, so papers can still be marked after the handover.
    const deal = dealOf(c);
    const { doc, done } = await body(c);
    deal.documents = { ...deal.documents, [doc]: done ? 'done' : 'pending' };
    return answer(c, deal, me);
  });
  app.post('/avto/deals/:id/deliver', (c) => {
    const me = need(c, 'avto.sales');
    const deal = openOf(c);
    mustBeAllowed(deal);
    mustHaveCar(deal);
    // Planned payments count as covered, so a car may be handed over while the bank's money is
    // still on its way.
    if (Number(totalsOf(deal).balance) > 0) refuse(409, 'balance_open', 'Qalıq ödənilməyib.');
    const car = carOf(deal);
    moveCar(car, 'sold', me);
    // Without sold_price the dashboard would pass over this sale.
    Object.assign(car, { sold_price: deal.price, owner: deal.customer });
    Object.assign(deal, { status: 'delivered', delivered_at: now() });
    moveLead(tables, deal.lead_id, 'won', me);
    // Comes last, once the deal is delivered; a cancelled deal leaves the customer's car out of
    // the stock.
    if (deal.trade_in) takeIn(deal, me);
    return answer(c, deal, me);
  });
  /** The car that the customer has left becomes one of the dealership's. */
  const takeIn = ({ trade_in, trade_in_value, doc_no }: Row, me: Person) => {
    // The agreed value is not a field of the car; it becomes its purchase cost below. The cost is
    // written straight into the row with no paying account, because it was settled against the
    // sale and no money was paid out.
    const { value: _, ...fields } = trade_in;
    const cost = {
      cost_type: 'price',
      cost_date: now().slice(0, 10),
      payee: null,
      description: doc_no,
      paid_account: null,
    };
    // The value is already in AZN, so the rate is 1 and both amounts are equal.
    const worth = { amount: trade_in_value, currency: 'AZN', rate: '1.0000', amount_azn: trade_in_value };
    const car: Row = {
      ...{
        id: crypto.randomUUID(),
        ...fields,
        stage: 'trade_in',
        timeline: { trade_in: now() },
        papers: {},
        files: [],
      },
      ...{ purchase_date: now().slice(0, 10), costs: [{ id: crypto.randomUUID(), ...cost, ...worth }] },
      stock_no: `AV-${Math.max(...tables.avtoCars.map((one) => Number(one.stock_no?.split('-')[1]) || 0)) + 1}`,
    };
    note(car, 'created', { message: doc_no }, me.name);
    tables.avtoCars.unshift(car);
  };
  app.post('/avto/deals/:id/cancel', async (c) => {
    const me = need(c, 'avto.sales');
    const deal = openOf(c);
    const { reason, keep_deposit } = await body(c);
    for (const payment of deal.payments) {
      // Passes over planned payments, which were not booked, and deposits the dealership keeps.
      // The others are marked refunded and booked back: with 1000 as deposit and 5000 in cash,
      // keeping the deposit returns 5000.
      if (payment.status !== 'received' || (payment.kind === 'deposit' && keep_deposit)) continue;
      payment.status = 'refunded';
      book(deal, payment, -1);
    }
    const asked = askedOf(tables, deal);
    // Withdraws a request that nobody has decided yet; one already decided keeps its status.
    if (asked?.status === 'pending') asked.status = 'cancelled';
    Object.assign(deal, { status: 'cancelled', cancel_reason: reason, deposit_kept: !!keep_deposit });
    const car = carOf(deal);
    if (car.stage === 'reserved') moveCar(car, 'for_sale', me);
    return answer(c, deal, me);
  });
}

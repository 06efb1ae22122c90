import type { Company } from '../company';
import { deliveriesOf, OPEN } from '../delivery/deliveries';
import { day, dec, find, may, nextNo, now, type Row, refuse, round2, sum } from '../kit';
import type { Person } from '../people';

// The way of a sales order from its arrival to the sale, whoever moves it: the office, an agent, the customer, a courier.

export type Orders = ReturnType<typeof makeOrderBook>;
const known = new WeakMap<Company, Orders>();

/** The orders of a company, with what may happen to them. */
export function ordersOf(company: Company): Orders {
  const made = known.get(company) ?? makeOrderBook(company);
  known.set(company, made);
  return made;
}

const ENDS: Record<string, string[]> = {
  pickup: ['given'],
  expeditor: ['handed', 'received', 'delivered'],
  courier: ['on_the_way', 'delivered'],
};
const inField = (order: Row) => order.source === 'expeditor';

/** The steps that apply to an order. */
function stepsOf(order: Row): string[] {
  if (inField(order)) return ['sent', 'approval', 'picking', 'handed', 'delivered'];
  const waits = order.approval_required || order.step_times.submitted;
  const start = order.source === 'portal' ? ['new', 'accepted'] : waits ? ['draft', 'approval'] : ['draft'];
  return [...start, 'confirmed', 'preparing', 'ready', ...(ENDS[order.delivery_method] ?? ENDS.pickup)];
}
/** What people are told of a status, and the step at which the order then stands where that is another one. */
function toldOf(order: Row): [told: string, step?: string] {
  const { status, source, delivery_method } = order;
  const field = inField(order);
  if (status === 'draft') return ['draft', stepsOf(order)[0]];
  if (status === 'submitted') return source === 'portal' ? ['new'] : ['approval'];
  if (status === 'awaiting_customer') return [status, source === 'portal' ? 'accepted' : 'approval'];
  if (status === 'accepted') return [status, source === 'portal' ? 'accepted' : 'approval'];
  if (field && ['confirmed', 'ready'].includes(status)) return [status, 'picking'];
  if (field && status === 'preparing') return ['picking'];
  if (status === 'handed_to_expeditor') return delivery_method === 'courier' ? ['on_the_way'] : ['handed'];
  if (status === 'expeditor_received') return field ? ['on_the_way', 'handed'] : ['received'];
  if (status === 'completed') return [stepsOf(order).at(-1) ?? 'done'];
  return [status];
}

function makeOrderBook(company: Company) {
  const { tables, books, people } = company;
  const { customers, products, salesOrders, locations, moneyNodes, settings } = tables;
  const { stock, money, customers: debts } = books;
  const nameOf = (id: unknown) => people.find((person) => person.id === id)?.name ?? null;
  const azn = (order: Row) => round2(Number(order.total) * Number(order.fx_rate ?? 1));

  // ---------------------------------------------------------------- what an order looks like

  /** A row of a list: everything but its goods. */
  function showRow(order: Row): Row {
    const { lines, log, ...row } = order;
    const [display_status, step = display_status] = toldOf(order);
    const steps = stepsOf(order);
    const customer = customers.find((one) => one.id === order.customer_id);
    return {
      ...row,
      steps,
      display_status,
      step_index: ['cancelled', 'rejected'].includes(order.status) ? -1 : steps.indexOf(step),
      total_azn: dec(azn(order)),
      customer_address: customer?.address ?? null,
      location_name: locations.find((place) => place.id === order.location_id)?.name ?? null,
      created_by_name: order.created_by_name ?? nameOf(order.created_by),
      handover_expeditor_name: nameOf(order.handover_expeditor_id),
      deliverer_name: deliveryOf(order)?.courier_name ?? nameOf(order.handover_expeditor_id),
    };
  }
  const deliveryOf = (order: Row): Row | null => {
    if (order.delivery_method !== 'courier') return null;
    const { orders, couriers } = deliveriesOf(company);
    const found = orders.find((one) => one.id === order.delivery_id);
    if (!found) return null;
    const courier_name = couriers.find((one) => one.id === found.courier_id)?.name ?? null;
    return { ...found, courier_name, restocked: Boolean(found.restocked_at) };
  };
  /** What the gifts of an order cost is for people who may see costs. */
  function giftsOf(order: Row, me: Person) {
    const gifts: Row[] = order.lines.filter((line: Row) => line.is_gift);
    if (gifts.length === 0) return null;
    const costOf = (rows: Row[]) =>
      sum(rows, (line) => Number(products.find((one) => one.id === line.product_id)?.cost_price ?? 0) * line.qty);
    const sold = costOf(order.lines) - costOf(gifts);
    // A gift with a reason is an expense of its own; any other one lowers the margin.
    const [given, apart] = [costOf(gifts.filter((line) => !line.gift_reason_name)), costOf(gifts)];
    const margin = azn(order) - sold - given;
    const told = {
      sales_cost: dec(sold),
      gift_cost: dec(given),
      gift_cost_expense: dec(apart - given),
      margin: dec(margin),
      margin_pct: dec((margin / (azn(order) || 1)) * 100),
    };
    return {
      count: gifts.length,
      qty: String(sum(gifts, (line) => line.qty)),
      list_value: dec(sum(gifts, (line) => (line.gift_list_price ?? 0) * line.qty)),
      ...(may(me, 'inventory.cost.view')
        ? told
        : { ...told, ...Object.fromEntries(Object.keys(told).map((k) => [k, null])) }),
    };
  }
  function show(order: Row, me: Person): Row {
    const lines = order.lines.map((line: Row) => ({
      ...line,
      available_stock: String(stock.qty(line.product_id, order.location_id)),
    }));
    const total = (field: string) => dec(sum(lines, (line: Row) => line[field] ?? 0));
    const debt = tables.receivables.find((row) => row.id === order.debt_id);
    const rate = Number(order.fx_rate ?? 1);
    const owed = debt ? Number(debt.amount) - Number(debt.paid_amount) : 0;
    const paid = order.status === 'completed' && {
      paid_amount: dec((azn(order) - owed) / rate),
      balance_amount: dec(owed / rate),
    };
    const commission = round2((Number(order.total) * Number(order.commission_pct ?? 0)) / 100);
    return {
      ...showRow(order),
      lines,
      discount_total: total('discount_amount'),
      vat_total: total('vat_amount'),
      ...paid,
      subtotal: dec(Number(order.total) + Number(total('discount_amount'))),
      ...(commission > 0 && {
        commission_amount: dec(commission),
        net_after_commission: dec(Number(order.total) - commission),
      }),
      courier_module: true,
      courier_delivery: deliveryOf(order),
      gifts: giftsOf(order, me),
      attachments: (order.attachments ?? []).map(({ data, ...file }: Row) => file),
    };
  }

  // ---------------------------------------------------------------- moving on

  type Step = { action?: string; reason?: string | null; by?: Pick<Person, 'name'> | null; at?: string } & Record<
    string,
    unknown
  >;
  /** An order comes to a status, which its history tells. */
  function reach(
    order: Row,
    status: string,
    { action = status, reason = null, by, at = now(), ...more }: Step = {},
  ): Row {
    order.log = [
      ...logOf(order),
      { at, action, from_status: order.status, to_status: status, reason, ...(by && { actor_name: by.name }) },
    ];
    return Object.assign(order, more, {
      status,
      version: order.version + 1,
      step_times: { ...order.step_times, [status]: at },
    });
  }
  const ACTIONS: Record<string, string> = {
    submitted: 'submit',
    confirmed: 'approve',
    handed_to_expeditor: 'handover',
    expeditor_received: 'receive',
    completed: 'complete',
    cancelled: 'cancel',
    rejected: 'reject',
  };
  /** The history of an order that was there at the start follows from its steps. */
  function logOf(order: Row): Record<string, unknown>[] {
    if (order.log) return order.log;
    const times = Object.entries(order.step_times as Record<string, string>).sort((a, b) => a[1].localeCompare(b[1]));
    const first = { at: order.created_at, action: 'create', from_status: null, to_status: 'draft' };
    return [
      { ...first, actor_name: order.created_by_name ?? nameOf(order.created_by) ?? order.customer_name },
      ...times.map(([to_status, at], i) => ({
        at,
        action: ACTIONS[to_status] ?? to_status,
        from_status: times[i - 1]?.[0] ?? 'draft',
        to_status,
        reason: to_status === 'rejected' ? order.reject_reason : null,
        actor_name:
          i === 0
            ? (nameOf(order.created_by) ?? order.customer_name)
            : (to_status === 'handed_to_expeditor' && order.handed_by_name) || 'Elçin Quliyev',
      })),
    ];
  }

  const goods = (order: Row) =>
    order.lines.map((line: Row) => ({ product_id: line.product_id, qty: Number(line.base_qty ?? line.qty) }));
  /** The goods leave their place, once: at the hand-over, when the courier departs, or with the sale. */
  function takeGoods(order: Row, from: string = order.location_id) {
    if (order.goods_out) return;
    for (const { product_id, qty } of goods(order)) {
      const what = { product_id, location_id: from, reason: 'sale', ref_doc_no: order.doc_no };
      stock.move({ ...what, delta: -qty, counterparty: order.customer_name });
    }
    order.goods_out = true;
  }
  function bringBack(order: Row) {
    if (!order.goods_out) return;
    for (const { product_id, qty } of goods(order)) {
      const what = { product_id, location_id: order.location_id, reason: 'sale_return', ref_doc_no: order.doc_no };
      stock.move({ ...what, delta: qty });
    }
    order.goods_out = false;
  }
  function checkCredit(customer: Row, total: number, paid: number) {
    if (customer.status === 'blocked') refuse(409, 'customer_blocked', 'Müştəri bloklanıb.');
    const limit = customer.credit_limit;
    const over = limit == null ? 0 : round2(Number(customer.current_balance) + total - paid - Number(limit));
    if (limit == null || over <= 0) return;
    refuse(409, 'credit_limit_exceeded', 'Kredit limiti keçilir.', {
      credit_limit: dec(limit),
      current_balance: customer.current_balance,
      min_payment: dec(Math.min(total, paid + over)),
      available: dec(Math.max(0, limit - Number(customer.current_balance))),
      requested: dec(total),
    });
  }

  /** Writes the sale that an order has become. `tenders` say how it was paid. */
  function writeSale(order: Row, tenders: object[], by: Person | null, before?: string): Row {
    const rate = Number(order.fx_rate ?? 1);
    const inAzn = (amount: unknown) => dec(Number(amount ?? 0) * rate);
    const sale: Row = {
      id: crypto.randomUUID(),
      doc_no: nextNo(tables.sales, 'ST'),
      status: 'completed',
      server_ts: before ?? now(),
      source: order.source,
      customer_id: order.customer_id,
      customer_name: order.customer_name,
      location_id: order.location_id,
      cashier_id: by?.id ?? null,
      shift_id: null,
      sales_order_id: order.id,
      subtotal: dec(azn(order) + rate * sum(order.lines, (line: Row) => line.discount_amount ?? 0)),
      discount_total: inAzn(sum(order.lines, (line: Row) => line.discount_amount ?? 0)),
      grand_total: dec(azn(order)),
      lines: order.lines.map((line: Row) => ({
        id: crypto.randomUUID(),
        product_id: line.product_id,
        product_name: line.product_name,
        unit: line.unit,
        qty: line.qty,
        unit_price: inAzn(line.unit_price),
        line_discount: inAzn(line.discount_amount),
        vat_rate: line.vat_rate,
        line_total: inAzn(line.line_total),
        is_gift: line.is_gift ?? false,
      })),
      tenders,
    };
    if (before) tables.sales.push(sale);
    else tables.sales.unshift(sale);
    return Object.assign(order, { completed_sale_id: sale.id, completed_sale_doc_no: sale.doc_no }) && sale;
  }

  /** The goods are with the customer: what he has not paid becomes a debt. */
  function owe(order: Row, amount = azn(order)): Row {
    const customer = find(customers, order.customer_id);
    const fields = { id: crypto.randomUUID(), doc_no: order.doc_no, date: day(), due_date: order.due_date ?? day(14) };
    const debt = debts.owe(customer, { ...fields, amount: dec(amount) });
    order.debt_id = debt.id;
    return debt;
  }

  const BANK = 'bank';
  /** Where money for an order can go, with the desk of its warehouse. */
  function payDesks(order: Row) {
    const desks = moneyNodes.filter((node) => node.active && ['drawer', 'safe', BANK].includes(node.kind));
    const own = money.drawerOf(order.location_id);
    const default_id = own ?? (order.location_id === locations[0].id ? money.safeOf(locations[1].id) : null);
    return {
      desks: desks.map(({ id, name, kind, shop_location_id }) => {
        return { id, name, kind, shop_name: locations.find((place) => place.id === shop_location_id)?.name ?? null };
      }),
      default_id,
    };
  }

  /** The office turns an order into a sale. */
  function complete(order: Row, sent: Record<string, any>, by: Person | null): Row {
    const { tender_type: type, cash_location_id: desk, account, down_payment = 0, ...credit } = sent;
    if (order.status === 'completed') refuse(409, 'already_completed', 'Sifariş artıq tamamlanıb.');
    if (['cancelled', 'rejected'].includes(order.status)) refuse(409, 'cannot_complete_cancelled');
    const delivery = deliveryOf(order);
    if (OPEN.includes(delivery?.status)) refuse(409, 'courier_delivery_active');
    if (delivery?.status === 'returned' && !delivery.restocked) refuse(409, 'courier_return_not_restocked');
    mustStand(order, 'confirmed', 'preparing', 'ready', 'handed_to_expeditor', 'expeditor_received');
    const customer = find(customers, order.customer_id);
    const total = azn(order);
    const node = moneyNodes.find((one) => one.id === desk);
    const now = ['cash', 'card'].includes(type) ? total : Number(down_payment);
    if (node && (node.kind === BANK) !== (type === 'card'))
      refuse(422, 'invalid_cash_desk', 'Kassa ödənişə uyğun deyil.');
    if (now > 0 && !node && type !== 'card' && order.payment_terms !== 'card') {
      refuse(422, 'location_required', 'Kassanı seçin.');
    }
    if (type === 'credit') checkCredit(customer, total, 0);
    if (type === 'internal_credit' && !(credit.months > 0)) refuse(422, 'credit_months_invalid');
    if (credit.first_due && credit.first_due <= day()) refuse(422, 'credit_first_due_past');
    if (!order.goods_out) stock.mustHave(order.location_id, goods(order));
    takeGoods(order);
    if (now > 0)
      money.move({ to: desk ?? money.bank(), amount: now, kind: 'sale', doc_no: order.doc_no, title: customer.name });
    if (type === 'credit') owe(order);
    const rest = { type, amount: round2(total - now), ...credit };
    const tenders =
      now >= total ? [{ type, amount: total }] : [...(now > 0 ? [{ type: 'cash', amount: now }] : []), rest];
    writeSale(order, tenders, by);
    return reach(order, 'completed', { action: by ? 'complete' : 'courier_auto', by });
  }

  function mustStand(order: Row, ...statuses: string[]) {
    if (!statuses.includes(order.status)) refuse(409, 'invalid_state', 'Sifariş artıq bu mərhələdə deyil.');
  }
  return {
    salesOrders,
    settings,
    show,
    showRow,
    reach,
    logOf,
    mustStand,
    goods,
    takeGoods,
    bringBack,
    deliveryOf,
    checkCredit,
    writeSale,
    owe,
    payDesks,
    complete,
    nameOf,
  };
}

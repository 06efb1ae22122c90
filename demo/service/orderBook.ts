/*
 * Keeps the stored figures of the work orders and the operations that several routes share. `add`
 * fills in a complete order, puts it in the table and passes it to `reckon`, which derives costs,
 * billable amount and profit from the lines and the current settings. `bill` and `stopTimer`
 * change an order without reckoning it, so their caller must do that afterwards. `reckon`
 * overwrites its earlier results instead of adding to them, so it can be repeated freely.
 */
import { round3 } from '../books/stock';
import type { Company } from '../company';
import { dayOf, dec, find, now, type Row, refuse, round2, sum } from '../kit';
import { numberAfter } from '../manufacturing/goods';

// `tables.serviceOrders`: the work orders with all that belongs to them. Every change ends with `reckon`.

export const LINES = ['tasks', 'materials', 'times', 'expenses', 'purchases', 'assistants', 'attachments'];
/**
 * Shared by `isOpen` and the steps of the work orders: a status added here allows those steps and
 * also counts as open in the figures.
 */
export const EDITABLE = ['draft', 'planned', 'assigned', 'in_progress'];
export const isOpen = (order: Row) => EDITABLE.includes(order.status);

/** What lies with the customer of a material. */
export const used = (line: Row) => round3(Number(line.issued_qty) - Number(line.returned_qty));

export type OrderBook = ReturnType<typeof orderBook>;

export function orderBook({ tables, books }: Company) {
  const { serviceOrders: orders } = tables;
  const nameOf = (table: string, id: string | null | undefined): string | null =>
    tables[table].find((one) => one.id === id)?.name ?? null;

  /** The costs of an order, what the customer pays for it, and what remains. */
  function reckon(order: Row): Row {
    // Read on every call, so changed settings take effect the next time an order is reckoned.
    const [rules] = tables.serviceSettings;
    // Uses the product's present cost price, so a new price changes the order at its next
    // reckoning. An unknown product costs 0.
    const cost = (product: string) => Number(tables.products.find((one) => one.id === product)?.cost_price ?? 0);
    // A markup of 20.00 percent becomes the factor 1.2.
    const markup = 1 + Number(rules.default_material_markup_pct) / 100;
    // Line costs must be set before the sums below, which read them. With 3 issued, 1 returned and
    // a cost of 21.50, the line costs 43.00 and is billed at 51.60.
    for (const line of order.materials) line.line_cost = dec(used(line) * cost(line.product_id));
    for (const line of order.times) line.cost = dec(line.hours * rules.default_hourly_cost);
    for (const line of order.purchases) line.line_cost = dec(line.qty * line.unit_cost);
    // Only billable lines reach the customer, and with `approval` only those also approved. The
    // costs below include every line regardless.
    const billed = (lines: Row[], of: (line: Row) => unknown, approval = false) =>
      sum(
        lines.filter((line) => line.billable && (!approval || line.approved)),
        of,
      );
    const costs = {
      material: sum(order.materials as Row[], (line) => line.line_cost),
      labor: sum(order.times as Row[], (line) => line.cost),
      expense: sum(order.expenses as Row[], (line) => line.amount),
      purchase: sum(order.purchases as Row[], (line) => line.line_cost),
    };
    const total = round2(costs.material + costs.labor + costs.expense + costs.purchase);
    const hours = order.times.filter((line: Row) => line.approved || !rules.require_time_approval);
    const fee = Number(order.service_fee);
    const lines =
      billed(order.materials, (line) => line.line_cost * markup) +
      billed(order.purchases, (line) => line.line_cost * markup) +
      billed(order.expenses, (line) => line.amount, rules.require_expense_approval);
    // With a fee of 50, billable lines of 60, 2 hours at 25.50, total costs of 100 and a factor of
    // 1.2: `fixed` gives 50, `time_material` 161, `cost_plus` 170 and `callout` 110.
    const price: Record<string, number> = {
      fixed: fee,
      time_material: fee + lines + sum(hours as Row[], (line) => line.hours) * rules.default_billing_rate,
      cost_plus: fee + total * markup,
      callout: fee + lines,
    };
    // An unknown pricing method bills 0.
    const billable = round2(price[order.pricing_method] ?? 0);
    const profit = round2(billable - total);
    // The order itself is changed and returned. Billable 200 at costs of 150 gives a profit of 50
    // and a margin of 25 percent; with nothing billable the margin is 0, which avoids a division
    // by zero.
    return Object.assign(order, {
      material_cost: dec(costs.material),
      labor_cost: dec(costs.labor),
      expense_cost: dec(costs.expense),
      purchase_cost: dec(costs.purchase),
      total_cost: dec(total),
      billable_amount: dec(billable),
      gross_profit: dec(profit),
      gross_margin_pct: dec(billable > 0 ? (profit / billable) * 100 : 0),
    });
  }

  function add({ id = crypto.randomUUID(), ...asked }: Record<string, any>): Row {
    // `asked` comes last and overrides any default, null included. Each order gets its own new
    // arrays for its lines.
    const order: Row = {
      id,
      wo_no: numberAfter(orders, 'wo_no', 'SN', 1000),
      ...{ priority: 'normal', pricing_method: 'time_material', customer_id: null, technician_id: null },
      ...{ service_type: null, address: null, description: null, planned_date: null, planned_start: null },
      ...{ expected_hours: '0.00', service_fee: '0.00', assignment_note: null, assignment_status: 'none' },
      ...{ customer_rejected: false, rejection_reason: null, timer_started_at: null, timer_by: null },
      ...{ completed_at: null, invoiced_amount: '0.00', quoted_amount: '0.00', created_at: now() },
      ...Object.fromEntries(LINES.map((name) => [name, []])),
      ...asked,
    };
    const customer = tables.customers.find((one) => one.id === order.customer_id);
    // An order may have no customer, but a given one must exist. The check stands before the order
    // enters the table, so a refusal leaves nothing behind.
    if (order.customer_id && !customer) refuse(404, 'customer_not_found');
    order.customer_name = customer?.name ?? null;
    // The customer's address is used only when the order brings none.
    order.address ??= customer?.address ?? null;
    order.technician_name = nameOf('employees', order.technician_id);
    // A technician named at creation still has to accept, unless the caller gave another
    // assignment status.
    if (order.technician_id && order.assignment_status === 'none') order.assignment_status = 'pending';
    // A technician outweighs a planned date: with both, the order starts as `assigned`.
    order.status ??= order.technician_id ? 'assigned' : order.planned_date ? 'planned' : 'draft';
    orders.unshift(order);
    return reckon(order);
  }

  /** The customer owes what is invoiced. */
  function bill(order: Row, amount: number, date = dayOf(now())) {
    books.customers.owe(find(tables.customers, order.customer_id), {
      id: crypto.randomUUID(),
      ...{ date, due_date: date, amount: dec(amount), note: order.wo_no },
    });
    // `Number` is needed because the stored amount is text: '100.00' and 50 must make 150.00.
    order.invoiced_amount = dec(Number(order.invoiced_amount) + amount);
  }

  /** What the timer has measured becomes a time line. */
  function stopTimer(order: Row) {
    // Without a running timer nothing happens, so completing and cancelling can call this
    // unconditionally.
    if (!order.timer_started_at) return;
    // Milliseconds become hours: 90 minutes give 1.5. Ten seconds would round to 0, so 0.01 is the
    // least that is booked.
    const hours = Math.max(0.01, round2((Date.now() - Date.parse(order.timer_started_at)) / 3_600_000));
    // `timer_by` is null when the user who started the timer has no employee row; the time then
    // goes to the order's technician.
    const employee_id = order.timer_by ?? order.technician_id;
    order.times.push({
      id: crypto.randomUUID(),
      ...{ employee_id, employee_name: nameOf('employees', employee_id), kind: 'work', hours: dec(hours) },
      ...{ work_date: dayOf(now()), approved: false },
    });
    // Cleared so that a second call cannot book the same time again.
    Object.assign(order, { timer_started_at: null, timer_by: null });
  }
  return { add, reckon, bill, stopTimer, nameOf };
}

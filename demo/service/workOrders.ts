/*
 * Registers the routes that list, create and change work orders. Nearly all changes go through
 * `step`, which checks right and status, runs the given work, reckons the order and sends it back;
 * `lines` builds on it to add and remove the parts of an order. Work functions therefore only
 * change the order or refuse, and leave totals to `step`. Stock moves and customer debts go
 * through the company's `books`, and the order keeps its own counters of what was issued, returned
 * and invoiced.
 */
import type { Company } from '../company';
import { body, type Ctx, choose, day, dayOf, dec, find, need, now, type Row, refuse, round2 } from '../kit';
import { noteCredit } from '../sales/takenBack';
import { EDITABLE, isOpen, LINES, type OrderBook, used } from './orderBook';

const PATH = '/service/work-orders';
const READS = ['work_order.view', 'work_order.create'];
const right = (name: string) => `work_order.${name}`;

/** The work orders and every step of them; each answers with the whole order. */
export function workOrders(company: Company, book: OrderBook) {
  const { app, tables, books } = company;
  const { serviceOrders: orders, serviceSettings, serviceTemplates, serviceRequests } = tables;
  const orderOf = (c: Ctx) => orders.find((one) => one.id === c.req.param('id')) ?? refuse(404, 'work_order_not_found');
  const employeeOf = (id: string): Row =>
    tables.employees.find((one) => one.id === id) ?? refuse(404, 'technician_not_found');
  const productOf = (id: string): Row =>
    tables.products.find((one) => one.id === id) ?? refuse(404, 'product_not_found');
  // `need` without a right gives the current user. The result is undefined when no employee
  // belongs to that user.
  const mine = (c: Ctx) => tables.employees.find((one) => one.user_id === need(c).id);

  /** What the server sends of it. */
  const shown = (c: Ctx, { timer_by: _, ...order }: Row, status: 200 | 201 = 200) => {
    // Leaves out `data` of each file, as `timer_by` is left out above. Both are copies; the stored
    // order keeps everything.
    const attachments = order.attachments.map(({ data: _, ...file }: Row) => file);
    return c.json({ ...order, attachments }, status);
  };

  app.get(PATH, (c) => {
    need(c, ...READS);
    // The list omits the collections named in `LINES`; they come with the single order.
    return c.json(
      choose(c, orders, { filters: ['status'] }).map((order) =>
        Object.fromEntries(Object.entries(order).filter(([name]) => !LINES.includes(name))),
      ),
    );
  });
  app.get(`${PATH}/:id`, (c) => {
    need(c, ...READS);
    return shown(c, orderOf(c));
  });
  app.post(PATH, async (c) => {
    need(c, right('create'));
    // `request_id` is taken out so that it does not end up on the order.
    const { request_id, ...sent } = await body(c);
    const request = serviceRequests.find((one) => one.id === request_id);
    // A request leads to one order at most. An unknown or absent `request_id` simply makes an
    // order without a request.
    if (request?.work_order_id) refuse(409, 'already_converted');
    const known = request && {
      ...{ service_type: request.service_type, description: request.description, priority: request.priority },
      ...{ address: request.address, planned_date: request.requested_date },
    };
    // Values sent by the user win over those from the request, because they are spread later.
    const order = book.add({ ...known, ...sent, service_fee: dec(sent.service_fee ?? 0) });
    if (request) Object.assign(request, { work_order_id: order.id, status: 'assigned' });
    return shown(c, order, 201);
  });

  /** A step of an order, for those with the right to it, in these statuses. */
  const step = (
    path: string,
    perm: string | null,
    statuses: readonly string[] | null,
    work: (order: Row, sent: Record<string, any>, c: Ctx) => unknown,
    method: 'POST' | 'PATCH' | 'DELETE' = 'POST',
  ) =>
    app.on(method, `${PATH}/:id${path}`, async (c) => {
      // A step without a right of its own asks for the reading rights and must check the user
      // itself, as `/assignment` does.
      need(c, ...(perm ? [right(perm)] : READS));
      const order = orderOf(c);
      // With null the work function judges the status itself, or any status will do. Where a list
      // is given, a cancelled order answers `wo_locked` and an invoiced one `bad_status`.
      if (statuses && !statuses.includes(order.status))
        refuse(409, ['closed', 'cancelled'].includes(order.status) ? 'wo_locked' : 'bad_status');
      // Uploads arrive as multipart forms; other requests are read by `body`.
      const sent = c.req.header('Content-Type')?.startsWith('multipart') ? await c.req.parseBody() : await body(c);
      // Some work is asynchronous. Awaiting it lets a refusal reach the caller and makes sure that
      // `reckon` below sees the finished change.
      await work(order, sent, c);
      return shown(c, book.reckon(order));
    });

  // The open statuses and the two before full invoicing: a finished job can still be rescheduled
  // until it is invoiced.
  const NOT_DONE = [...EDITABLE, 'completed', 'billing_ready'];
  step(
    '/schedule',
    'assign',
    NOT_DONE,
    (order, { planned_start, expected_hours }) => {
      // The planned date follows from the start. An empty result is stored as null, which is what
      // the check for late orders expects.
      Object.assign(order, {
        planned_start,
        expected_hours: dec(expected_hours),
        planned_date: dayOf(planned_start) || null,
      });
      // Only a draft moves on; an order already assigned or in progress keeps its status.
      if (order.status === 'draft' && planned_start) order.status = 'planned';
    },
    'PATCH',
  );
  step('/assign', 'assign', EDITABLE, (order, { technician_id }) => {
    const { id, name } = employeeOf(technician_id);
    // A new technician has to answer anew, so the earlier answer and note are reset.
    Object.assign(order, {
      technician_id: id,
      technician_name: name,
      assignment_status: 'pending',
      assignment_note: null,
    });
    // Handing over a job in progress does not set it back.
    if (order.status !== 'in_progress') order.status = 'assigned';
  });
  step('/assignment', null, EDITABLE, (order, { action }, c) => {
    // A user without an employee row gives undefined, which differs from null too, so such a user
    // is refused even when the order has no technician.
    if (mine(c)?.id !== order.technician_id) refuse(403, 'forbidden');
    // An assignment can be answered once; only a new `/assign` makes it pending again.
    if (order.assignment_status !== 'pending') refuse(409, 'bad_status');
    order.assignment_status = action === 'accept' ? 'accepted' : 'rejected';
    if (action === 'reject') order.status = order.planned_date ? 'planned' : 'draft';
  });
  step('/status', 'create', null, (order, { action }) => {
    // Each action names the statuses it may start from and the one it leads to. Closing needs a
    // fully invoiced order, cancelling an open one.
    const [from, to] = {
      start: [['draft', 'planned', 'assigned'], 'in_progress'],
      close: [['invoiced'], 'closed'],
      cancel: [EDITABLE, 'cancelled'],
    }[action as 'start'] as [string[], string];
    // `bad_status` means that the order can still move on by another action, as when a draft is to
    // be closed. A completed, closed or cancelled order answers `wo_locked`.
    if (!from.includes(order.status))
      refuse(409, isOpen(order) || order.status === 'invoiced' ? 'bad_status' : 'wo_locked');
    order.status = to;
    // Time measured before the cancellation is kept as a line and enters the costs when `step`
    // reckons.
    if (to === 'cancelled') book.stopTimer(order);
  });
  step('/complete', 'complete', ['in_progress'], (order, { customer_confirmed }) => {
    if (!customer_confirmed) refuse(422, 'bad_status');
    // Stopped before the reckoning below, so that the last hours count in the billable amount.
    book.stopTimer(order);
    Object.assign(order, { completed_at: now(), customer_rejected: false, rejection_reason: null });
    // The status depends on fresh figures, so the order is reckoned here and not only at the end
    // of the step. An order with nothing to bill becomes `completed`.
    order.status = Number(book.reckon(order).billable_amount) > 0 ? 'billing_ready' : 'completed';
  });
  // While the rejection stands, `/invoice` refuses the order; completing it again clears the mark.
  step('/reject', 'complete', ['completed', 'billing_ready'], (order, { rejection_reason }) => {
    Object.assign(order, { customer_rejected: true, rejection_reason, status: 'in_progress' }); // it is to be done again
  });

  // ---------------------------------------------------------------- money

  step('/invoice', 'bill', null, (order, { amount }) => {
    // What has not been invoiced yet: 300.00 billable with 100.00 invoiced leaves 200.
    const left = round2(order.billable_amount - order.invoiced_amount);
    if (order.status === 'invoiced' || order.status === 'closed') refuse(409, 'already_invoiced');
    if (!['completed', 'billing_ready'].includes(order.status)) refuse(409, 'not_ready');
    if (order.customer_rejected) refuse(409, 'customer_rejected');
    if (!order.customer_id) refuse(409, 'no_customer');
    // Without an amount the whole rest is invoiced.
    const much = amount === undefined ? left : Number(amount);
    // A sent amount of zero, below zero or not a number is refused; the negated test also catches
    // NaN. An absent amount passes even when nothing is left, so an order worth 0 can become
    // `invoiced` without a debt.
    if (!(much > 0) && amount !== undefined) refuse(422, 'over_invoice');
    if (much > left) refuse(409, 'over_invoice');
    if (much > 0) book.bill(order, much);
    // Of 200 left, an invoice of 50 keeps the status, and a further one of 150 sets it to
    // `invoiced`.
    if (round2(left - much) <= 0) order.status = 'invoiced';
  });
  step('/credit-note', 'bill', null, (order, { amount }) => {
    if (!(Number(order.invoiced_amount) > 0)) refuse(409, 'not_invoiced');
    // A credit can take back at most what is invoiced: with 200.00 invoiced, 200 is allowed and
    // 200.01 is not.
    if (!(Number(amount) > 0) || Number(amount) > Number(order.invoiced_amount)) refuse(409, 'over_credit');
    const customer = find(tables.customers, order.customer_id);
    const id = crypto.randomUUID();
    noteCredit(company, customer, Number(amount), { ref_type: 'work_order' });
    // The credit is booked like a payment with the method `credit_note`, and the result of
    // `receive` is handed on to `payOldest`.
    books.customers.payOldest(books.customers.receive(customer, Number(amount), { id, method: 'credit_note' }));
    // Only the invoiced amount falls; the status of the order stays.
    order.invoiced_amount = dec(order.invoiced_amount - amount);
  });

  // ---------------------------------------------------------------- lines

  /** Adds lines of a kind, and takes them away. */
  const lines = (
    name: string,
    path: string,
    perm: string,
    make: (sent: Record<string, any>, c: Ctx, order: Row) => object,
    remove: (line: Row, order: Row) => void = () => {},
    statuses: readonly string[] | null = EDITABLE,
  ) => {
    // `make` is awaited before the line is added, so a refusal there adds nothing.
    step(path, perm, statuses, async (order, sent, c) => {
      order[name].push({ id: crypto.randomUUID(), ...(await make(sent, c, order)) });
    });
    step(
      `${path}/:line`,
      perm,
      statuses,
      (order, _, c) => {
        const line = find(order[name], c.req.param('line'));
        // Runs before the line is taken out, so that `remove` can refuse and the line stays, or
        // can undo its effect on stock.
        remove(line, order);
        order[name].splice(order[name].indexOf(line), 1);
      },
      'DELETE',
    );
  };
  // `reckon` bills unapproved expenses, and hours under `time_material`, only if the settings do
  // not require approval.
  const approved = (name: string, path: string, perm: string) =>
    step(`${path}/:line/approve`, perm, EDITABLE, (order, _, c) => {
      find(order[name], c.req.param('line')).approved = true;
    });
  // Looked up at each use, so a changed default location applies to the next move.
  const place = (): string => serviceSettings[0].default_source_location_id ?? refuse(409, 'no_location');
  // A negative `delta` takes goods out of the location, a positive one brings them in. The order
  // number is recorded with each move.
  const move = (order: Row, product_id: string, delta: number, reason: string) =>
    books.stock.move({ product_id, location_id: place(), delta, reason, ref_doc_no: order.wo_no });

  // A new material line is only a plan: it moves no stock and costs nothing until something is
  // issued. It can be removed again once everything issued has been returned, say 3 issued and 3
  // returned.
  lines(
    'materials',
    '/materials',
    'material',
    ({ product_id, planned_qty, billable }) => ({
      ...{ product_id, product_name: productOf(product_id).name_az, planned_qty: dec(planned_qty, 3) },
      ...{ issued_qty: '0.000', returned_qty: '0.000', billable },
    }),
    (line) => void (used(line) > 0 && refuse(409, 'material_issued')),
  );
  step('/materials/:line/issue', 'material', EDITABLE, (order, { qty }, c) => {
    const line = find(order.materials, c.req.param('line'));
    if (!(Number(qty) > 0)) refuse(422, 'bad_status');
    // The stock is checked before the move and before the counter, so a refusal changes neither.
    books.stock.mustHave(place(), [{ product_id: line.product_id, qty }]);
    move(order, line.product_id, -qty, 'service_issue');
    // Issues add up: 2.000 and another 1.5 make 3.500.
    line.issued_qty = dec(Number(line.issued_qty) + Number(qty), 3);
  });
  step('/materials/:line/return', 'material', EDITABLE, (order, { qty }, c) => {
    const line = find(order.materials, c.req.param('line'));
    // At most what still lies with the customer can come back: after 5 issued and 2 returned, that
    // is 3.
    if (!(Number(qty) > 0) || Number(qty) > used(line)) refuse(409, 'over_return');
    move(order, line.product_id, Number(qty), 'service_return');
    // `issued_qty` is left alone; `used` takes the difference of the two counters.
    line.returned_qty = dec(Number(line.returned_qty) + Number(qty), 3);
  });

  lines('times', '/time', 'time', ({ employee_id, hours, kind }, _, order) => {
    // Without an employee the time goes to the order's technician. If there is none either, the
    // line is stored without a name; a given but unknown id is refused.
    const who = employee_id ?? order.technician_id;
    return {
      ...{ employee_id: who, employee_name: who && employeeOf(who).name, hours: dec(hours), kind },
      ...{ work_date: day(), approved: false },
    };
  });
  // A new expense counts in the costs at once. Where approval is required, the customer pays for
  // it only after it is approved.
  lines('expenses', '/expenses', 'expense', ({ category, amount, billable }) => ({
    ...{ category, supplier: null, amount: dec(amount), billable, approved: false },
  }));
  lines(
    'purchases',
    '/purchases',
    'purchase',
    ({ qty, unit_cost, ...sent }, _, order) => {
      // Only goods marked as received go into stock; other purchases merely add to the costs.
      if (sent.received_to_stock) move(order, sent.product_id, Number(qty), 'service_purchase');
      const product_name = sent.product_id && productOf(sent.product_id).name_az;
      return { ...sent, product_name, qty: dec(qty, 3), unit_cost: dec(unit_cost), approved: false };
    },
    (line, order) => {
      // The mark kept on the line decides whether removal takes the same quantity out of stock
      // again.
      if (line.received_to_stock) move(order, line.product_id, -line.qty, 'service_purchase_reverse');
    },
  );
  approved('times', '/time', 'time');
  approved('expenses', '/expenses', 'expense');
  approved('purchases', '/purchases', 'purchase');
  lines('assistants', '/assistants', 'assign', ({ employee_id }) => ({
    ...{ employee_id, employee_name: employeeOf(employee_id).name },
  }));

  step('/timer/start', 'time', EDITABLE, (order, _, c) => {
    if (order.timer_started_at) refuse(409, 'timer_running');
    // One timer runs per order. `timer_by` may be null, and `stopTimer` then falls back on the
    // technician.
    Object.assign(order, { timer_started_at: now(), timer_by: mine(c)?.id ?? null });
  });
  step('/timer/stop', 'time', null, (order) => {
    // Here a missing timer is an error, while `stopTimer` itself would pass over it silently.
    if (!order.timer_started_at) refuse(409, 'no_timer');
    book.stopTimer(order);
  });

  // ---------------------------------------------------------------- tasks and files

  const task = ({ title, required, answer_type }: Record<string, any>) => ({
    ...{ title, required, answer_type, done: false, answer_text: null, answer_number: null },
  });
  // `task` also serves the templates. It copies only title, requirement and answer type, so each
  // task starts unanswered.
  lines('tasks', '/tasks', 'create', task);
  step('/tasks/:line/answer', 'create', EDITABLE, (order, sent, c) => {
    const one = find(order.tasks, c.req.param('line'));
    const { done, answer_text, answer_number } = sent;
    // A field that was not sent leaves the task as it is. A text answer also decides `done`, over
    // a `done` in the same request: 'ok' sets it, while '' clears the answer and reopens the task.
    if (done !== undefined) one.done = done;
    if (answer_text !== undefined) Object.assign(one, { answer_text: answer_text || null, done: answer_text !== '' });
    if (answer_number !== undefined)
      Object.assign(one, { answer_number: answer_number || null, done: answer_number !== '' });
  });
  step('/apply-template', 'create', EDITABLE, (order, { template_id }) => {
    const template = serviceTemplates.find((one) => one.id === template_id) ?? refuse(404, 'template_not_found');
    // The items are copied under new ids and appended in the template's order. Applying the
    // template twice gives each task twice.
    for (const item of template.items) order.tasks.push({ id: crypto.randomUUID(), ...task(item) });
  });
  lines(
    'attachments',
    '/attachments',
    'create',
    async ({ file, kind }) => {
      // An absent field, plain text and an empty file are all refused.
      if (!(file instanceof File) || file.size === 0) return refuse(422, 'attachment_missing', 'Fayl seçilməyib.');
      const { name: file_name, size: size_bytes, type: content_type } = file;
      // Only facts about the file are kept, not its content. With null as statuses below, files
      // can be added and removed even on a closed order.
      return { file_name, size_bytes, content_type, kind, created_at: now() };
    },
    undefined,
    null,
  );
}

import type { Amount } from '@/core/amount';
import { api, del, patch, post } from '@/core/api';
import { changesState, changesTotals, createsRecord } from '@/core/booked';
import { keepsFiles } from '@/core/documentFiles';
import { pathId, query } from '@/core/paths';
import { filledOf, sameFields } from '@/core/sameFields';

export const WO_STATUSES = [
  'draft',
  'planned',
  'assigned',
  'in_progress',
  'completed',
  'billing_ready',
  'invoiced',
  'closed',
  'cancelled',
] as const;
export type WoStatus = (typeof WO_STATUSES)[number];
const EDITABLE_STATUSES: readonly string[] = ['draft', 'planned', 'assigned', 'in_progress'];
/** Whether lines, tasks, assistants and the assignment can still change. */
export const isEditable = ({ status }: { status: string }) => EDITABLE_STATUSES.includes(status);

export const PRICING_METHODS = ['fixed', 'time_material', 'cost_plus', 'callout', 'warranty', 'no_charge'] as const;
export type PricingMethod = (typeof PRICING_METHODS)[number];
export const PRIORITIES = ['low', 'normal', 'high', 'urgent'] as const;
export type Priority = (typeof PRIORITIES)[number];
export const TIME_KINDS = ['work', 'travel', 'overtime'] as const;
export type TimeKind = (typeof TIME_KINDS)[number];
export const ANSWER_TYPES = ['check', 'text', 'number', 'photo'] as const;
export type AnswerType = (typeof ANSWER_TYPES)[number];
export const ATTACHMENT_KINDS = ['photo', 'receipt', 'invoice', 'signature', 'doc'] as const;
export type AttachmentKind = (typeof ATTACHMENT_KINDS)[number];

/** A work order as the list has it. */
export type WorkOrderRow = {
  id: string;
  wo_no: string;
  status: WoStatus;
  priority: Priority;
  customer_name: string | null;
  technician_id: string | null;
  technician_name: string | null;
  service_type: string | null;
  planned_date: string | null;
  total_cost: Amount;
};
export type WoTask = {
  id: string;
  title: string;
  required: boolean;
  answer_type: AnswerType;
  done: boolean;
  answer_text: string | null;
  answer_number: Amount | null;
};
export type WoMaterial = {
  id: string;
  product_id: string;
  product_name: string | null;
  planned_qty: Amount;
  issued_qty: Amount;
  returned_qty: Amount;
  billable: boolean;
  line_cost: Amount;
};
export type WoTime = {
  id: string;
  employee_id: string | null;
  employee_name: string | null;
  kind: TimeKind;
  hours: Amount;
  work_date: string | null;
  approved: boolean;
  cost: Amount;
};
export type WoExpense = {
  id: string;
  category: string | null;
  supplier: string | null;
  amount: Amount;
  billable: boolean;
  approved: boolean;
};
/** Bought outside for this job; without a product it is described in words. */
export type WoPurchase = {
  id: string;
  product_id: string | null;
  product_name: string | null;
  description: string | null;
  supplier: string | null;
  qty: Amount;
  unit_cost: Amount;
  received_to_stock: boolean;
  billable: boolean;
  approved: boolean;
  line_cost: Amount;
};
export type WoAssistant = { id: string; employee_id: string; employee_name: string | null };
export type WoAttachment = {
  id: string;
  file_name: string;
  kind: AttachmentKind;
  size_bytes: number;
  created_at: string;
};
export type ServiceWorkOrder = WorkOrderRow & {
  pricing_method: PricingMethod;
  customer_id: string | null;
  address: string | null;
  description: string | null;
  /** Where the job is planned to the minute. */
  planned_start: string | null;
  /** 0: nothing is set. */
  expected_hours: Amount;
  service_fee: Amount;
  /** What the technician says to the assignment. */
  assignment_status: 'none' | 'pending' | 'accepted' | 'rejected';
  assignment_note: string | null;
  /** The customer has not accepted the finished work. */
  customer_rejected: boolean;
  rejection_reason: string | null;
  timer_started_at: string | null;
  completed_at: string | null;
  material_cost: Amount;
  labor_cost: Amount;
  expense_cost: Amount;
  purchase_cost: Amount;
  billable_amount: Amount;
  gross_profit: Amount;
  gross_margin_pct: Amount;
  invoiced_amount: Amount;
  /** 0: there was no quotation. */
  quoted_amount: Amount;
  tasks: WoTask[];
  materials: WoMaterial[];
  times: WoTime[];
  expenses: WoExpense[];
  purchases: WoPurchase[];
  assistants: WoAssistant[];
  attachments: WoAttachment[];
};

const PATH = '/service/work-orders';
const at = (id: string, act = '') => `${PATH}/${pathId(id)}${act}`;

/** All there ever were, unless a status is given. */
export const fetchWorkOrders = (status?: string, signal?: AbortSignal) =>
  api<WorkOrderRow[]>(PATH + query({ status }), { signal });
export const fetchWorkOrder = (id: string, signal?: AbortSignal) => api<ServiceWorkOrder>(at(id), { signal });

export type WorkOrderInput = {
  customer_id: string;
  technician_id: string | null;
  service_type: string | null;
  priority: Priority;
  pricing_method: PricingMethod;
  planned_date: string | null;
  service_fee: string;
};
export const createWorkOrder = createsRecord({
  kind: 'work_order',
  forOne: true,
  of: ({ customer_id }: WorkOrderInput) => customer_id,
  list: (_, signal) => fetchWorkOrders(undefined, signal),
  same: async ({ id }, sent, signal) => sameFields(await fetchWorkOrder(id, signal), sent),
  name: ({ wo_no, customer_name }) => `${wo_no} · ${customer_name ?? ''}`,
  send: (body, signal) => post<ServiceWorkOrder>(PATH, body, { signal }),
});

/** Sent again it says the same, so a lost answer does no harm. */
export const scheduleWorkOrder = (id: string, body: { planned_start: string | null; expected_hours: string }) =>
  patch<void>(at(id, '/schedule'), body);

// ---------------------------------------------------------------- the order's own steps; each answers with all of it

/** A step after which the order shows what was sent. `line` names what it is about, when that is not the whole order. */
const step = <I extends { id: string; line?: string }>(
  kind: string,
  decides: boolean,
  reached: (order: ServiceWorkOrder, input: I) => boolean,
  send: (input: I, signal: AbortSignal) => Promise<ServiceWorkOrder>,
) =>
  changesState({
    kind: `work_order_${kind}`,
    decides,
    of: ({ id, line }: I) => ({ id: line ?? id, order: id }),
    read: ({ order }, signal) => fetchWorkOrder(order, signal),
    reached: (order: ServiceWorkOrder | null, input) => order !== null && reached(order, input),
    send,
  });
const act = (id: string, path: string, body: object, signal: AbortSignal) =>
  post<ServiceWorkOrder>(at(id, path), body, { signal });

const assign = step(
  'technician',
  false,
  (order, { technician_id }: { id: string; technician_id: string }) =>
    order.technician_id === technician_id && order.assignment_status !== 'rejected',
  ({ id, technician_id }, signal) => act(id, '/assign', { technician_id }, signal),
);
export const assignWorkOrder = (id: string, technician_id: string) => assign({ id, technician_id });

const ANSWERED = { accept: 'accepted', reject: 'rejected' } as const;
type Answer = { id: string; action: keyof typeof ANSWERED; technician_id: string | null };
const answer = step(
  'assignment',
  true,
  (order, { action, technician_id }: Answer) =>
    order.assignment_status === ANSWERED[action] && order.technician_id === technician_id,
  ({ id, action }, signal) => act(id, '/assignment', { action }, signal),
);
/** Says for the technician whether he takes the job. */
export const assignmentAction = ({ id, technician_id }: ServiceWorkOrder, action: Answer['action']) =>
  answer({ id, action, technician_id });

const LEADS_TO = { start: 'in_progress', close: 'closed', cancel: 'cancelled' } as const;
const move = step(
  'status',
  false,
  (order, { action }: { id: string; action: keyof typeof LEADS_TO }) => order.status === LEADS_TO[action],
  ({ id, action }, signal) => act(id, '/status', { action }, signal),
);
export const workOrderStatus = (id: string, action: keyof typeof LEADS_TO) => move({ id, action });

const complete = step(
  'completion',
  true,
  (order, _: { id: string; note: string | null }) =>
    !!order.completed_at && !isEditable(order) && order.status !== 'cancelled',
  ({ id, note }, signal) => act(id, '/complete', { customer_confirmed: true, completion_note: note }, signal),
);
/** The customer has confirmed the work. */
export const completeWorkOrder = (id: string, note: string | null = null) => complete({ id, note });

const turnDown = step(
  'rejection',
  true,
  (order, { reason }: { id: string; reason: string | null }) =>
    order.customer_rejected && (order.rejection_reason || null) === reason,
  ({ id, reason }, signal) => act(id, '/reject', { rejection_reason: reason }, signal),
);
/** The customer does not accept the finished work. */
export const rejectCompletion = (id: string, reason: string | null) => turnDown({ id, reason });

// ---------------------------------------------------------------- money

/** `left`: what is billed without an amount. */
type Billed = { id: string; amount: string | null; left: number };
const bill = (kind: string, path: string, sign: 1 | -1) =>
  changesTotals({
    kind: `work_order_${kind}`,
    of: ({ id }: Billed) => id,
    read: fetchWorkOrder,
    totals: ({ invoiced_amount }) => ({ invoiced: Number(invoiced_amount) }),
    change: ({ amount, left }) => ({ invoiced: sign * Number(amount ?? left) }),
    shared: true,
    send: ({ id, amount }, signal) => act(id, path, amount ? { amount } : {}, signal),
  });
const invoice = bill('invoice', '/invoice', 1);
const credit = bill('credit_note', '/credit-note', -1);

/** What is still to be invoiced. */
export const leftToInvoice = ({ billable_amount, invoiced_amount }: ServiceWorkOrder) =>
  Math.round(Number(billable_amount) * 100 - Number(invoiced_amount) * 100) / 100;
/** Without an amount all that is left. */
export const invoiceWorkOrder = (order: ServiceWorkOrder, amount?: string) =>
  invoice({ id: order.id, amount: amount || null, left: amount ? 0 : leftToInvoice(order) });
export const creditNote = (id: string, amount: string) => credit({ id, amount, left: 0 });

// ---------------------------------------------------------------- its lines

type Lines = {
  [K in keyof ServiceWorkOrder]: ServiceWorkOrder[K] extends { id: string }[] ? K : never;
}[keyof ServiceWorkOrder];
type LineOf<K extends Lines> = ServiceWorkOrder[K][number];

/** Adds a line, once also when the answer is lost, and takes one away. */
const linesOf = <K extends Lines, B extends object>(
  lines: K,
  path: string,
  name: (line: LineOf<K>) => string | null,
) => {
  const add = createsRecord({
    kind: `work_order_${lines}`,
    decides: true, // technician, helpers and office write into one order
    of: ({ id }: { id: string; body: B }) => id,
    list: async (id, signal): Promise<LineOf<K>[]> => (await fetchWorkOrder(id, signal))[lines] as LineOf<K>[],
    same: (line, { body }) => sameFields(line, filledOf(body)),
    name: (line) => name(line) ?? '',
    send: ({ id, body }, signal) => act(id, path, body, signal),
  });
  const remove = step(
    `${lines}_deletion`,
    false,
    (order, { line }: { id: string; line: string }) => !order[lines].some((one) => one.id === line),
    ({ id, line }, signal) => del<ServiceWorkOrder>(at(id, `${path}/${pathId(line)}`), undefined, { signal }),
  );
  return {
    add: (id: string, body: B) => add({ id, body }),
    remove: (id: string, line: string) => remove({ id, line }),
  };
};
const approval = (lines: 'times' | 'expenses' | 'purchases', path: string) => {
  const approve = step(
    `${lines}_approval`,
    true,
    (order, { line }: { id: string; line: string }) => order[lines].some((one) => one.id === line && one.approved),
    ({ id, line }, signal) => act(id, `${path}/${pathId(line)}/approve`, {}, signal),
  );
  return (id: string, line: string) => approve({ id, line });
};

export type MaterialInput = { product_id: string; planned_qty: string; billable: boolean };
export type TimeInput = { employee_id: string | null; hours: string; kind: TimeKind };
export type ExpenseInput = { category: string | null; amount: string; billable: boolean };
export type PurchaseInput = {
  product_id: string | null;
  description: string | null;
  supplier: string | null;
  qty: string;
  unit_cost: string;
  received_to_stock: boolean;
  billable: boolean;
};
export type TaskInput = { title: string; required: boolean; answer_type: AnswerType };

export const { add: addMaterial, remove: removeMaterial } = linesOf<'materials', MaterialInput>(
  'materials',
  '/materials',
  (line) => line.product_name,
);
export const { add: addTime, remove: removeTime } = linesOf<'times', TimeInput>(
  'times',
  '/time',
  (line) => line.employee_name,
);
export const { add: addExpense, remove: removeExpense } = linesOf<'expenses', ExpenseInput>(
  'expenses',
  '/expenses',
  (line) => line.category,
);
export const { add: addPurchase, remove: removePurchase } = linesOf<'purchases', PurchaseInput>(
  'purchases',
  '/purchases',
  (line) => line.product_name ?? line.description,
);
export const { add: addTask, remove: removeTask } = linesOf<'tasks', TaskInput>(
  'tasks',
  '/tasks',
  (line) => line.title,
);
const assistants = linesOf<'assistants', { employee_id: string }>(
  'assistants',
  '/assistants',
  (line) => line.employee_name,
);
export const addAssistant = (id: string, employee_id: string) => assistants.add(id, { employee_id });
export const removeAssistant = assistants.remove;
export const approveTime = approval('times', '/time');
export const approveExpense = approval('expenses', '/expenses');
export const approvePurchase = approval('purchases', '/purchases');

type Moved = { id: string; line: string; action: 'issue' | 'return'; qty: string };
const moveGoods = changesTotals({
  kind: 'work_order_goods',
  decides: true, // technician and storekeeper may both take out what is planned
  of: ({ id, line }: Moved) => ({ id: line, order: id }),
  read: async ({ id, order }, signal) => (await fetchWorkOrder(order, signal)).materials.find((one) => one.id === id),
  totals: (line) => ({ issue: Number(line?.issued_qty ?? 0), return: Number(line?.returned_qty ?? 0) }),
  change: ({ action, qty }) => ({ [action]: Number(qty) }),
  send: ({ id, line, action, qty }, signal) => act(id, `/materials/${pathId(line)}/${action}`, { qty }, signal),
});
/** Takes a material out of stock, or brings it back there. */
export const materialAction = (id: string, line: string, action: 'issue' | 'return', qty: string) =>
  moveGoods({ id, line, action, qty });

// ---------------------------------------------------------------- its timer, tasks and photos

const begin = step(
  'timer_start',
  false,
  (order, _: { id: string }) => order.timer_started_at !== null,
  ({ id }, signal) => act(id, '/timer/start', { kind: 'work' }, signal),
);
export const startTimer = (id: string) => begin({ id });
const end = step(
  'timer_stop',
  false,
  (order, { since }: { id: string; since: string | null }) => order.timer_started_at !== since,
  ({ id }, signal) => act(id, '/timer/stop', {}, signal),
);
/** What it has measured becomes a time line. */
export const stopTimer = ({ id, timer_started_at }: ServiceWorkOrder) => end({ id, since: timer_started_at });

export type TaskAnswer = { done: boolean } | { answer_text: string } | { answer_number: string };
const answerOf = step(
  'answer',
  false,
  (order, { line, body }: { id: string; line: string; body: TaskAnswer }) =>
    order.tasks.some((task) => task.id === line && sameFields(task, body)),
  ({ id, line, body }, signal) => act(id, `/tasks/${pathId(line)}/answer`, body, signal),
);
export const answerTask = (id: string, task: string, body: TaskAnswer) => answerOf({ id, line: task, body });

type Applied = { id: string; template_id: string; titles: string[] };
const apply = createsRecord({
  kind: 'work_order_template',
  of: ({ id }: Applied) => id,
  list: async (id, signal) => (await fetchWorkOrder(id, signal)).tasks,
  same: ({ title }, { titles }) => titles.includes(title),
  name: ({ title }) => title,
  send: ({ id, template_id }, signal) => act(id, '/apply-template', { template_id }, signal),
});
/** Adds the tasks of a template. */
export const applyTemplate = (id: string, template: { id: string; items: readonly { title: string }[] }) =>
  apply({ id, template_id: template.id, titles: template.items.map(({ title }) => title) });

const files = keepsFiles({
  kind: 'work_order_file',
  pathOf: (id) => at(id, '/attachments'),
  list: async (id, signal) =>
    (await fetchWorkOrder(id, signal)).attachments.map(({ id, file_name }) => ({ id, filename: file_name })),
});
export const uploadAttachment = (id: string, file: Parameters<typeof files.upload>[1], kind: string) =>
  files.upload(id, file, { kind });
export const removeAttachment = files.remove;

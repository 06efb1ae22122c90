import { hasPerm, useAuthStore } from '@/core/session';
import type { IconName } from '@/ui/icon';
import { isEditable, leftToInvoice, type ServiceWorkOrder, type WoMaterial } from '../workOrders';

const RIGHTS = ['create', 'assign', 'complete', 'bill', 'material', 'time', 'expense', 'purchase'] as const;
export type Right = (typeof RIGHTS)[number];
export type Rights = Record<Right, boolean>;

/** What the signed-in user may do with work orders. */
export function useRights(): Rights {
  const claims = useAuthStore((session) => session.claims);
  return Object.fromEntries(RIGHTS.map((right) => [right, hasPerm(claims, `work_order.${right}`)])) as Rights;
}

/** Required tasks that are still to be done. */
export const openTasks = ({ tasks }: ServiceWorkOrder) => tasks.filter((task) => task.required && !task.done).length;

const thousandths = (qty: WoMaterial['planned_qty']) => Math.round(Number(qty) * 1000);
/** What of a material lies with the customer, and what of the plan is still to be issued. */
export function goodsOf({ planned_qty, issued_qty, returned_qty }: WoMaterial) {
  const there = thousandths(issued_qty) - thousandths(returned_qty);
  return { there: there / 1000, toIssue: (thousandths(planned_qty) - there) / 1000 };
}

export type StepName =
  | 'accept'
  | 'decline'
  | 'start'
  | 'complete'
  | 'reject'
  | 'invoice'
  | 'invoice_partial'
  | 'credit_note'
  | 'close'
  | 'cancel';
type Step = { name: StepName; look: 'fill' | 'soft' | 'line'; icon: IconName };

/** The steps that an order offers to somebody with these rights, in the order in which they stand. */
export function stepsOf(order: ServiceWorkOrder, may: Rights): Step[] {
  const { status, customer_rejected, assignment_status } = order;
  const asked = assignment_status === 'pending';
  const isDone = status === 'completed' || status === 'billing_ready';
  const bills = may.bill && isDone && !customer_rejected;
  const steps: [offered: boolean, name: StepName, look: Step['look'], icon: IconName][] = [
    [asked, 'accept', 'soft', 'check'],
    [asked, 'decline', 'line', 'close'],
    [may.create && ['draft', 'planned', 'assigned'].includes(status), 'start', 'fill', 'play'],
    [may.complete && status === 'in_progress', 'complete', 'fill', 'check-all'],
    [may.complete && isDone, 'reject', 'line', 'undo-variant'],
    [bills, 'invoice', 'fill', 'receipt-text-check-outline'],
    [bills, 'invoice_partial', 'soft', 'receipt-text-outline'],
    [may.bill && Number(order.invoiced_amount) > 0, 'credit_note', 'soft', 'receipt-text-minus-outline'],
    [may.create && status === 'invoiced', 'close', 'fill', 'lock-outline'],
    [may.create && isEditable(order), 'cancel', 'line', 'cancel'],
  ];
  return steps.filter(([offered]) => offered).map(([, name, look, icon]) => ({ name, look, icon }));
}

const idsOf = (rows: readonly { id: string }[]) => new Set(rows.map(({ id }) => id));

/** What somebody agrees to with an action. One about a line has the line's id after its name. */
export function terms(order: ServiceWorkOrder, action: string): unknown {
  const [name, line] = action.split(' ');
  const lineOf = (rows: readonly { id: string }[]) => rows.find(({ id }) => id === line) ?? null;
  const materials = order.materials.map(({ id, product_id, planned_qty, issued_qty, returned_qty, billable }) => ({
    ...{ id, product_id, planned_qty, issued_qty, returned_qty, billable },
  }));
  switch (name) {
    case 'accept':
    case 'decline':
      return [order.technician_id, order.planned_start, order.planned_date, order.address];
    case 'technician':
      return order.technician_id;
    case 'add_assistant':
      return idsOf(order.assistants);
    case 'template':
      return idsOf(order.tasks);
    case 'timer':
      return order.timer_started_at; // a colleague's may run by now
    case 'cancel':
      return [order.status, order.total_cost];
    case 'complete':
      return [order.status, openTasks(order)];
    case 'reject':
      return [order.status, order.completed_at];
    case 'invoice':
    case 'invoice_partial':
      return [order.customer_id, leftToInvoice(order)];
    case 'credit_note':
      return Number(order.invoiced_amount);
    case 'issue':
    case 'return':
      return lineOf(materials);
    case 'answer':
      return lineOf(order.tasks);
    case 'approve':
    case 'remove': // a colleague may have approved it since
      return lineOf([...materials, ...order.times, ...order.expenses, ...order.purchases]);
    default:
      return undefined;
  }
}

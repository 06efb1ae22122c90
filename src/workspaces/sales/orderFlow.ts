import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import type { Tone } from '@/ui/theme';
import type { SalesOrder } from './orderRecord';

// An order moves through steps that the server works out for it.

type Order = { status: string; display_status?: string | null };

const stepOf = (order: Order) => order.display_status ?? order.status;

/** The text key of the step that an order has reached. */
export const flowKey = (order: Order) => `so.v11.flow_${stepOf(order)}`;

/** The step in words; a new order of the portal that nobody has opened says so. */
export function flowText(order: Order & Pick<SalesOrder, 'source' | 'seen_at'>): string {
  if (order.source === 'portal' && stepOf(order) === 'new' && !order.seen_at) return textOf('so.v11.flow_new_unseen');
  return textOf(flowKey(order), { defaultValue: codeText('mobile.sales2.st_', order.status) });
}

const TONES: Record<string, Tone> = {
  draft: 'grey',
  rejected: 'red',
  cancelled: 'red',
  done: 'green',
  delivered: 'green',
  paid: 'green',
  given: 'green',
  approval: 'orange',
  awaiting_customer: 'orange',
  handed: 'blue',
  received: 'blue',
  on_the_way: 'blue',
};

export const flowTone = (order: Order): Tone => TONES[stepOf(order)] ?? 'purple';

type Timed = { created_at?: string; step_times?: Record<string, string> | null };

/** The states by which an order has reached a step, the first that counts before the others. */
const STATES: Record<string, string[]> = {
  approval: ['submitted'],
  confirmed: ['confirmed'],
  picking: ['preparing', 'ready'],
  preparing: ['preparing'],
  ready: ['ready'],
  handed: ['handed_to_expeditor'],
  on_the_way: ['handed_to_expeditor'],
  received: ['expeditor_received'],
  delivered: ['completed'],
  done: ['completed'],
  given: ['completed'],
};

/** When an order reached a step of its way; null when it has not, or nobody knows. */
export function stepTime({ created_at, step_times }: Timed, step: string): string | null {
  if (['sent', 'draft', 'new'].includes(step)) return created_at ?? null;
  const state = STATES[step]?.find((one) => step_times?.[one]);
  return state ? (step_times?.[state] ?? null) : null;
}

/** The office tells when an order was sent rather than when it was begun, and picking only once it has started. */
const OFFICE_STATES: Record<string, string[]> = {
  ...STATES,
  new: ['submitted'],
  sent: ['submitted', 'confirmed', 'create'],
  accepted: ['accepted'],
  picking: ['preparing'],
};

/** When an order reached a step, as the office reads it. */
export function stepAt({ created_at, step_times }: Timed, step: string): string | null {
  const state = OFFICE_STATES[step]?.find((one) => step_times?.[one]);
  if (state) return step_times?.[state] ?? null;
  return ['sent', 'draft', 'new'].includes(step) ? (created_at ?? null) : null;
}

type OnWay = Timed & Pick<SalesOrder, 'status' | 'display_status' | 'steps' | 'step_index'>;
export type RailStep = { step: string; state: 'done' | 'now' | 'ahead'; at: string | null };

/** An order that has left its way shows the steps that it did reach. */
export const hasLeft = ({ step_index }: OnWay) => (step_index ?? -1) < 0;

/** The steps of an order as the office sees them. */
export function railOf(order: OnWay): RailStep[] {
  const steps = order.steps ?? [];
  if (hasLeft(order)) {
    return steps.flatMap((step) => {
      const at = stepAt(order, step);
      return at ? [{ step, state: 'done', at }] : [];
    });
  }
  const here = order.step_index ?? 0;
  const through =
    (here === steps.length - 1 && order.status === 'completed') || order.display_status === 'pickup_waiting';
  return steps.map((step, i) => {
    const state = i < here || (i === here && through) ? 'done' : i === here ? 'now' : 'ahead';
    return { step, state, at: state === 'ahead' ? null : stepAt(order, step) };
  });
}

type Delivered = Pick<SalesOrder, 'source' | 'expeditor_type' | 'delivery_method'>;
/** The text key of how an order gets to its customer. */
export const deliveryKey = ({ source, expeditor_type, delivery_method }: Delivered) => {
  if (source === 'expeditor') return `mobile.sales2.et_${expeditor_type ?? 'pre_order'}`;
  return delivery_method ? `mobile.sales2.dm_${delivery_method}` : null;
};

const SALE_TONES: Record<string, Tone> = {
  completed: 'green',
  partially_returned: 'orange',
  returned: 'blue',
  fully_returned: 'blue',
  cancelled: 'red',
  void: 'red',
};
export const saleTone = (status: string): Tone => SALE_TONES[status] ?? 'grey';

const PAY_TONES: Record<string, Tone> = { cash: 'green', card: 'orange', credit: 'blue', mixed: 'purple' };
export const payTone = (method: string): Tone => PAY_TONES[method] ?? 'grey';

import type { Tone } from '@/ui/theme';

// An order moves through steps that the server works out for it.

type Order = { status: string; display_status?: string | null };

const stepOf = (order: Order) => order.display_status ?? order.status;

/** The text key of the step that an order has reached. */
export const flowKey = (order: Order) => `so.v11.flow_${stepOf(order)}`;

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

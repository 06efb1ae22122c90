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

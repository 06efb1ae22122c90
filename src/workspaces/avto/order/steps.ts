import type { AvtoWorkOrder, WoStage } from '../serviceOrders';

// What the adviser can do with a whole work order, and what he agrees to with it.

type Name =
  | 'to_diagnosis'
  | 'send_estimate'
  | 'approved_at_desk'
  | 'to_work'
  | 'pause'
  | 'waiting_parts'
  | 'resume'
  | 'mark_ready'
  | 'back_to_work'
  | 'deliver';
/** Its text is `svcA.<name>`. */
export type Step = {
  name: Name;
  /** Null sends the estimate to the customer. */
  to: WoStage | null;
  /** What is expected next. */
  main?: boolean;
};

const ESTIMATE: Step = { name: 'send_estimate', to: null };
const READY: Step = { name: 'mark_ready', to: 'ready', main: true };

export const isOrderOpen = (stage: string) => stage !== 'delivered' && stage !== 'cancelled';

/** A customer's order gets to work once he has approved its jobs. */
export function stepsOf({ stage, kind, jobs }: Pick<AvtoWorkOrder, 'stage' | 'kind' | 'jobs'>): Step[] {
  const pending = jobs.some(({ approval }) => approval === 'pending');
  const asks = pending && kind === 'customer';
  const onwards: Step = asks ? ESTIMATE : { name: 'to_work', to: 'in_work', main: true };
  switch (stage) {
    case 'received':
      return [{ name: 'to_diagnosis', to: 'diagnosis' }, onwards];
    case 'diagnosis':
      return [onwards];
    case 'approval':
      if (!pending) return [];
      return [...(asks ? [ESTIMATE] : []), { name: 'approved_at_desk', to: 'in_work', main: true }];
    case 'in_work':
      return [{ name: 'pause', to: 'paused' }, { name: 'waiting_parts', to: 'waiting_parts' }, READY];
    case 'paused':
    case 'waiting_parts':
      return [{ name: 'resume', to: 'in_work' }, READY];
    case 'ready':
      return [
        { name: 'back_to_work', to: 'in_work' },
        { name: 'deliver', to: 'delivered', main: true },
      ];
    default:
      return [];
  }
}

const ABOUT_THE_BILL = ['send_estimate', 'approved_at_desk', 'to_work', 'deliver', 'wa_ready', 'cancel_order'];

type Agreed = Pick<AvtoWorkOrder, 'stage' | 'approval_sent_at' | 'totals' | 'jobs' | 'parts'>;

/**
 * The bill, how far the work is and when the customer was last asked, or for a part that is issued ("issue:" and its id) how
 * much of it, or for a job that is given away or removed ("mechanic:", "remove:") who does it and what the customer says to
 * it; nothing for what decides none of that.
 */
export function termsOf({ stage, approval_sent_at, totals, jobs, parts }: Agreed, action: string): unknown {
  const [name, id] = action.split(':');
  if (name === 'issue') {
    const part = parts.find((line) => line.id === id);
    return part ? [part.name, part.qty, part.issued_qty] : null;
  }
  if (name === 'mechanic' || name === 'remove') {
    const job = jobs.find((one) => one.id === id);
    return job ? [job.mechanic_id, job.approval] : null;
  }
  return ABOUT_THE_BILL.includes(name) ? { stage, approval_sent_at, totals } : undefined;
}

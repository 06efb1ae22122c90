import { savesRecord } from '@/core/booked';
import {
  createPortalOrder,
  editPortalOrder,
  type PortalMe,
  type PortalOrder,
  type PortalOrderInput,
  portalCan,
  usePortalStore,
} from '@/core/portal';

/** Whether this user may still cancel or change the order. */
export const canChange = (me: PortalMe | null, { can_cancel, status }: Pick<PortalOrder, 'can_cancel' | 'status'>) =>
  portalCan(me, 'portal.order') && (can_cancel ?? status === 'submitted');
export const canChangeNow = (order: unknown) => canChange(usePortalStore.getState().me, order as PortalOrder);

const saveNew = savesRecord(createPortalOrder, (id, { lines }) => editPortalOrder({ id, lines }), canChangeNow);
/** Corrected after a lost answer it stays one order, as long as that can be changed. */
export const placeOrder = (order: PortalOrderInput) => saveNew(null, order);

const STEPS = ['submitted', 'confirmed', 'handed_to_expeditor', 'expeditor_received'] as const;

export type Step = { step: (typeof STEPS)[number]; isDone: boolean; at: string | null; by: string | null };

/** The way of an order as far as it has gone; empty for one that has left it. */
export function progressOf(order: PortalOrder): Step[] {
  const reached = order.status === 'completed' ? STEPS.length : STEPS.indexOf(order.status as Step['step']) + 1;
  if (reached === 0) return [];
  const times = [order.created_at, order.decided_at, order.handed_at, order.received_at];
  return STEPS.map((step, i) => ({
    step,
    isDone: i < reached,
    at: times[i],
    by: step === 'handed_to_expeditor' ? order.expeditor_name : null,
  }));
}

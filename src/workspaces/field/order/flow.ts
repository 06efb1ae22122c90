import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { fmtDateTime } from '@/ui/format';
import type { TimelineStep } from '@/ui/timeline';
import { flowKey, stepTime } from '@/workspaces/sales/orderFlow';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';

const label = (step: string) => codeText('so.v11.flow_', step);
const timeOf = (order: SalesOrder, step: string) => {
  const at = stepTime(order, step);
  return at ? fmtDateTime(at) : null;
};

/** The way of an order: what is done, where it stands, what is to come. One that has left its way ends where it did. */
export function flowSteps(order: SalesOrder): TimelineStep[] {
  const steps = order.steps ?? [];
  const now = order.step_index ?? -1;
  if (now < 0) {
    const left = order.step_times?.[order.status];
    return [
      ...steps
        .filter((step) => stepTime(order, step))
        .map((step) => ({ text: label(step), sub: timeOf(order, step), tone: 'green' as const })),
      {
        text: textOf(flowKey(order), { defaultValue: order.status }),
        sub: left ? fmtDateTime(left) : null,
        icon: 'close-circle',
        tone: 'red',
      },
    ];
  }
  return steps.map((step, i) => {
    if (i > now) return { text: label(step), ahead: true };
    const done = i < now || i === steps.length - 1;
    const look = done
      ? { tone: 'green' as const }
      : { tone: 'purple' as const, icon: 'circle-slice-8' as const, strong: true };
    return { text: label(step), sub: timeOf(order, step), ...look };
  });
}

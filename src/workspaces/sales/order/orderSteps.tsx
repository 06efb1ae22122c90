import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { fmtDateTime } from '@/ui/format';
import { Timeline, type TimelineStep } from '@/ui/timeline';
import { flowKey, hasLeft, type RailStep, railOf } from '../orderFlow';
import type { SalesOrder } from '../orderRecord';

const LOOKS: Record<RailStep['state'], Partial<TimelineStep>> = {
  done: { tone: 'green' },
  now: { tone: 'purple', icon: 'circle-slice-8', strong: true },
  ahead: { ahead: true },
};

/** The way of an order: what is done, where it stands, what is to come, and where it ended otherwise. */
export function OrderSteps({ order }: { order: SalesOrder }) {
  const steps: TimelineStep[] = railOf(order).map(({ step, state, at }) => ({
    text: codeText('so.v11.flow_', step),
    sub: at && fmtDateTime(at),
    ...LOOKS[state],
  }));
  if (hasLeft(order)) {
    const at = order.step_times?.[order.status];
    const text = textOf(flowKey(order), { defaultValue: codeText('mobile.sales2.st_', order.status) });
    steps.push({ text, sub: at && fmtDateTime(at), icon: 'close-circle', tone: 'red' });
  }
  return <Timeline steps={steps} joined />;
}

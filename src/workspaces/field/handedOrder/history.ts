import { codeText } from '@/i18n/codeText';
import { i18n, textOf } from '@/i18n/i18n';
import { fmtDateTime, money } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import type { Tone } from '@/ui/theme';
import type { TimelineStep } from '@/ui/timeline';
import type { HandedOrder, HandedPayment } from '../handedOrders';
import { methodLabel } from '../payment/editPaymentForm';
import { payTone } from '../payments';

const KNOWN: Record<string, { icon: IconName; tone?: Tone }> = {
  handover: { icon: 'truck-outline' },
  received: { icon: 'warehouse' },
  complete: { icon: 'account-check-outline' },
  reset: { icon: 'undo-variant', tone: 'red' },
};

export const paymentState = ({ status }: HandedPayment) => codeText('mobile.field.ho_pay_', status);

/** Who had the goods when, and what was paid for them. */
export function historyOf(order: HandedOrder): TimelineStep[] {
  const { payment } = order;
  const told = (order.steps ?? []).filter(({ action }) => action in KNOWN);
  const steps: TimelineStep[] = told.map(({ action, by_name, at }) => ({
    ...KNOWN[action],
    text: textOf(`mobile.field.ho_step_${action}`, { name: by_name || '-', at: fmtDateTime(at) }),
  }));
  if (told.length === 0) {
    const values = { name: order.handed_by_name || '-', at: fmtDateTime(order.handed_at) };
    steps.push({ ...KNOWN.handover, text: i18n.t('mobile.field.ho_step_handover', values) });
    if (order.received_at) {
      const at = fmtDateTime(order.received_at);
      steps.push({ ...KNOWN.received, text: i18n.t('mobile.field.ho_received_at', { at }) });
    }
  }
  if (payment) {
    const method = methodLabel(payment.method).toLocaleLowerCase();
    const values = { amount: money(payment.amount), method, status: paymentState(payment) };
    steps.push({ icon: 'cash', tone: payTone(payment.status), text: i18n.t('mobile.field.ho_step_payment', values) });
  } else if (order.status === 'completed') {
    steps.push({ icon: 'cash-remove', tone: 'orange', text: i18n.t('mobile.field.ho_no_payment') });
  }
  return steps;
}

import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fmtDateTime, joined, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf, sumMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { ResultPage } from '@/ui/resultPage';
import { kit } from '@/ui/styles';
import type { HandedOrder } from '../handedOrders';
import { methodLabel } from '../payment/editPaymentForm';
import { ReceiptButton } from '../receipt';
import { paymentState } from './history';

type Props = {
  order: HandedOrder;
  /** What the agent has just taken for it, and how. */
  taken: number;
  method: string;
  onClose: () => void;
};

/** What has become of an order that was handed over. */
export function ClosedOrder({ order, taken, method, onClose }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { payment } = order;
  const waits = payment?.status === 'pending';
  const paid = numberOf(payment?.amount);
  return (
    <ResultPage
      icon={waits ? 'clock-outline' : 'check-circle'}
      tone={waits ? 'orange' : 'green'}
      title={t('mobile.field.ho_closed')}
      lines={[
        joined(order.doc_no, order.customer_name || order.customer_phone),
        t('mobile.field.ho_delivered_at', { at: fmtDateTime(order.completed_at) }),
      ]}
      closeLabel={t('mobile.ui.close')}
      onClose={onClose}
    >
      <Panel>
        <Pair label={t('mobile.field.ho_order_total')} value={money(order.total)} />
        <Pair label={t('mobile.field.ho_paid_now')} value={money(paid)} />
        <Pair
          label={t('mobile.field.ho_to_debt')}
          value={money(Math.max(0, sumMoney([order.total, -paid])))}
          bold="both"
        />
      </Panel>
      {payment && (
        <>
          <Text style={kit.muted}>{joined(payment.doc_no, methodLabel(payment.method), paymentState(payment))}</Text>
          {waits && <Text style={kit.muted}>{t('mobile.pay.waiting_hint')}</Text>}
          <ReceiptButton row={{ ...payment, kind: payment.kind === 'request' ? 'request' : 'payment' }} />
        </>
      )}
      {taken > 0 && !payment && (
        <Notice
          tone="red"
          icon="cash-remove"
          text={t('mobile.deliver.money_missing', { amount: money(taken) })}
          onPress={() => router.replace({ pathname: '/field/pay', params: { amt: taken.toFixed(2), method } })}
        />
      )}
    </ResultPage>
  );
}

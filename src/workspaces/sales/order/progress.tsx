import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Note } from '@/ui/cards';
import { fmtDateTime } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { CourierCard } from './courierCard';
import { HandoverForm, HandoverReset } from './handover';
import { OrderSteps } from './orderSteps';
import { awaitsDecision, byAgent, byCourier, isField, isHanded, isPrepared, isVanSale } from './rules';
import type { OrderCard } from './useOrderCard';

/** How far an order has come, who has its goods, and what it waits for. */
export function OrderProgress({ card }: { card: OrderCard }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { order, rights } = card;
  const { status, credit_note_no: note, handover_reset_reason: reason } = order;
  return (
    <Panel>
      <OrderSteps order={order} />
      {note && (
        <Tap role="link" onPress={() => router.navigate(`/manage/sales/credit-notes?q=${encodeURIComponent(note)}`)}>
          <Text style={kit.link}>{t('mobile.sales2.so_credit_note', { no: note })}</Text>
        </Tap>
      )}
      {status === 'awaiting_customer' && (
        <Note tint="orange">{t('mobile.sales2.awaiting_info', { note: order.change_note ?? '' }).trim()}</Note>
      )}
      {awaitsDecision(order) && !rights.approve && <Note>{t('mobile.sales2.approval_wait_info')}</Note>}
      {rights.approve && byAgent(order) && isPrepared(order) && <HandoverForm card={card} />}
      {byCourier(order) && <CourierCard card={card} />}
      {isPrepared(order) && order.delivery_method === 'courier' && !isField(order) && !order.courier_module && (
        <Note>{t('mobile.sales2.courier_module_off')}</Note>
      )}
      {isHanded(order) && !byCourier(order) && <Handed card={card} />}
      {reason && status === 'confirmed' && <Note>{t('mobile.sales2.ho_last_reset', { reason })}</Note>}
      {isField(order) && status === 'submitted' && <Note>{t('mobile.sales2.after_approve_hint')}</Note>}
      {isVanSale(order) && <Note>{t('mobile.sales2.car_stock_note')}</Note>}
    </Panel>
  );
}

/** The goods are with an agent. */
function Handed({ card }: { card: OrderCard }) {
  const { t } = useTranslation();
  const { order, rights } = card;
  const { handed_at, received_at } = order;
  return (
    <>
      <Note>
        {t('mobile.sales2.ho_handed_info', {
          name: order.handover_expeditor_name || '—',
          by: order.handed_by_name || '—',
          at: handed_at ? fmtDateTime(handed_at) : '',
        })}
      </Note>
      {received_at && <Note tint="green">{t('mobile.sales2.ho_received_info', { at: fmtDateTime(received_at) })}</Note>}
      {rights.resetHandover && <HandoverReset card={card} />}
    </>
  );
}

import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { FooterButton } from '@/ui/formScreen';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { amountsOf } from '@/workspaces/sales/orderAmounts';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import { canDeliver, canEditOrder } from './rules';

type Props = {
  order: SalesOrder;
  busy: boolean;
  onDeliver: () => void;
  onNotDelivered: () => void;
  onSend: () => void;
};

/** Whether the order has anything to press below it. */
const hasFoot = (order: SalesOrder, edits: boolean) => edits || ['draft', 'rejected'].includes(order.status);

/** What the agent can do next with an order. */
export function useOrderFoot({ order, busy, onDeliver, onNotDelivered, onSend }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose('/field/orders');
  const claims = useAuthStore((s) => s.claims);
  const { bottom } = useSafeAreaInsets();
  if (!hasPerm(claims, 'sales_orders.write')) return null;

  const { id, status, customer_id: customer, customer_name, resubmitted_by_id: newer } = order;
  const name = customer_name ?? '';
  if (canDeliver(order, claims)) {
    return (
      <View style={[kit.foot, { paddingBottom: Math.max(bottom, 16) }]}>
        <Button
          size="l"
          icon="truck-check-outline"
          label={t('mobile.deliver.deliver', { amount: amountsOf(order)(order.total) })}
          busy={busy}
          onPress={onDeliver}
        />
        <View style={s.pair}>
          <Button
            leads
            look="soft"
            style={s.half}
            label={t('mobile.deliver.pay_now')}
            onPress={() => router.navigate({ pathname: '/field/pay', params: { customer } })}
          />
          <Button
            look="soft"
            tone="red"
            style={s.half}
            label={t('mobile.deliver.not_delivered')}
            disabled={busy}
            onPress={onNotDelivered}
          />
        </View>
      </View>
    );
  }

  const edits = canEditOrder(order, claims);
  const edit = () => router.navigate({ pathname: '/field/order', params: { customer, name, edit: id } });
  if (!hasFoot(order, edits)) return null;
  if (status === 'draft') {
    return (
      <FooterButton
        label={t(order.approval_required === false ? 'so.confirm' : 'so.v11.send_approval')}
        busy={busy}
        onPress={onSend}
        {...(edits && { secondaryLabel: t('common.edit'), onSecondary: edit })}
      />
    );
  }
  if (status !== 'rejected') return <FooterButton leads label={t('common.edit')} onPress={edit} />;
  const [label, go] = newer
    ? [t('mobile.field.open_resent'), () => router.replace(`/field/orders/${encodeURIComponent(newer)}`)]
    : [
        t('mobile.field.fix_resend'),
        edits ? edit : () => router.replace({ pathname: '/field/order', params: { customer, name, from: id } }),
      ];
  return <FooterButton leads label={label} onPress={go} secondaryLabel={t('mobile.ui.close')} onSecondary={close} />;
}

const s = StyleSheet.create({
  pair: { flexDirection: 'row', gap: 10 },
  half: { flex: 1 },
});

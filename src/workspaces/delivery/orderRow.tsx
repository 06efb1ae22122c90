import { StyleSheet, Text, View } from 'react-native';
import { money } from '@/ui/format';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import type { OfficeOrder } from './orders';
import { StatusPill, usePayText } from './status';
import { useDeliveryText } from './text';

/** One delivery in the dispatcher's list. */
export function OrderRow({ order, onPress }: { order: OfficeOrder; onPress: Press }) {
  const { dl } = useDeliveryText();
  const payText = usePayText();
  const facts = [
    dl(`src_${order.source}`),
    order.address,
    money(order.total),
    payText(order),
    order.courier_name,
    order.time_window,
  ];
  return (
    <Tap onPress={onPress} style={[kit.card, s.row]}>
      <View style={kit.row}>
        <Text style={[kit.title, kit.fill]} numberOfLines={1}>
          {order.urgent && <Text style={s.urgent}>! </Text>}
          {[order.doc_no, order.customer_name].filter(Boolean).join(' · ')}
        </Text>
        <StatusPill status={order.status} />
      </View>
      <Text style={kit.muted} numberOfLines={2}>
        {facts.filter(Boolean).join(' · ')}
      </Text>
    </Tap>
  );
}

const s = StyleSheet.create({
  row: { padding: 14, gap: 6 },
  urgent: { ...fonts.bodyBold, color: colors.danger },
});

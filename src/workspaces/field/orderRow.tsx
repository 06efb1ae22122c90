import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { textOf } from '@/i18n/i18n';
import { fmtDate, money, useStatusLabel } from '@/ui/format';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { flowKey, flowTone } from '@/workspaces/sales/orderFlow';
import type { SalesOrder } from './orders';

type Props = { o: SalesOrder; showCustomer?: boolean };

/** One order of a list; it opens the order. */
export function OrderRow({ o, showCustomer }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const statusLabel = useStatusLabel();
  return (
    <Tap style={s.row} onPress={() => router.navigate(`/field/orders/${encodeURIComponent(o.id)}` as never)}>
      <View style={kit.fill}>
        <Text style={kit.title}>{o.doc_no || '—'}</Text>
        <Text style={kit.muted} numberOfLines={1}>
          {[showCustomer && o.customer_name, fmtDate(o.entry_date)].filter(Boolean).join(' · ')}
        </Text>
        <View style={s.pills}>
          <Pill label={textOf(flowKey(o), { defaultValue: statusLabel(o.status) })} tone={flowTone(o)} />
          {o.expeditor_type === 'van_sale' && <Pill label={t('so.v11.et_van_sale')} tone="teal" />}
        </View>
      </View>
      <Text style={kit.amount}>{money(o.total)}</Text>
    </Tap>
  );
}

const s = StyleSheet.create({
  row: { ...kit.card, ...kit.row, borderRadius: 14, paddingHorizontal: 12, paddingVertical: 10 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
});

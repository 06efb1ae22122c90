import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fmtDate, joined } from '@/ui/format';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { amountsOf } from '@/workspaces/sales/orderAmounts';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import { OrderPills } from './order/orderParts';

type Props = { o: SalesOrder; showCustomer?: boolean; onDelete?: (order: SalesOrder) => unknown };

/** One order of a list; it opens the order. */
export function OrderRow({ o, showCustomer, onDelete }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <Tap style={s.row} onPress={() => router.navigate(`/field/orders/${encodeURIComponent(o.id)}`)}>
      <View style={s.text}>
        <Text style={kit.title}>{o.doc_no || '—'}</Text>
        <Text style={kit.muted} numberOfLines={1}>
          {joined(showCustomer && o.customer_name, fmtDate(o.entry_date))}
        </Text>
        <OrderPills order={o} />
      </View>
      <View style={s.end}>
        <Text style={kit.amount}>{amountsOf(o)(o.total)}</Text>
        {onDelete && (
          <Tap
            onPress={async () => onDelete(o)}
            name={`${t('mobile.field.delete_short')}: ${o.doc_no ?? ''}`}
            style={s.link}
          >
            <Text style={[kit.link, { color: colors.danger }]}>{t('mobile.field.delete_short')}</Text>
          </Tap>
        )}
      </View>
    </Tap>
  );
}

const s = StyleSheet.create({
  row: { ...kit.card, ...kit.row, borderRadius: 14, paddingHorizontal: 12, paddingVertical: 10 },
  text: { flex: 1, gap: 2 },
  end: { alignItems: 'flex-end', gap: 4 },
  link: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 4 },
});

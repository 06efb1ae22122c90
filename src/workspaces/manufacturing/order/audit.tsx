import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fmtDateTime, joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { fetchOrderAudit } from '../productionOrders';
import { auditLabel, auditLines, auditPeople } from './auditTexts';
import type { OrderCard } from './rules';

/** Who has done what with an order. It is left out when it can't be read. */
export function OrderAudit({ order }: { order: OrderCard }) {
  const { t } = useTranslation();
  const { data, error } = useFresh(() => fetchOrderAudit(order.id), {
    question: order.id,
    watch: String(order.reading),
    focus: false,
  });
  if (!data?.length || error) return null;
  return (
    <Panel title={t('mobile.mfg2.m1.audit.title')}>
      {data.map((entry, i) => (
        <View key={`${data.length - i}`} style={[i > 0 && kit.divided, { gap: 2, paddingVertical: 6 }]}>
          <Text style={kit.strong}>{auditLabel(entry.action)}</Text>
          <Text style={kit.muted}>{joined(auditPeople(entry), entry.at && fmtDateTime(entry.at))}</Text>
          {auditLines(entry.meta).map((line, n) => (
            <Text key={`${n} ${line}`} style={[kit.muted, { paddingLeft: 10 }]}>
              {line}
            </Text>
          ))}
        </View>
      ))}
    </Panel>
  );
}

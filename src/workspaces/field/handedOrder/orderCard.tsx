import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { telUrl } from '@/core/phone';
import { codeText } from '@/i18n/codeText';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { fmtDateTime, joined, money, serverQty, uom } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { Timeline } from '@/ui/timeline';
import type { HandedOrder } from '../handedOrders';
import { historyOf } from './history';

export const HandedLines = ({ lines }: { lines: HandedOrder['lines'] }) =>
  lines.map((line, i) => (
    <Pair
      key={`${line.product_id} ${i}`}
      label={line.product_name || '-'}
      value={`${serverQty(line.qty)} ${uom(line.unit)}`.trim()}
    />
  ));

type Props = { o: HandedOrder; busy: boolean; onTick: () => unknown; onDeliver?: () => void };

/** An order that the warehouse has given to the agent, and what he does with it next. */
export function OrderCard({ o, busy, onTick, onDeliver }: Props) {
  const { t } = useTranslation();
  const { status, customer_phone: phone } = o;
  const done = status === 'completed';
  const taken = status === 'expeditor_received';
  return (
    <Panel gap={10}>
      <View>
        <View style={kit.row}>
          <Text style={[kit.heading, kit.fill]}>{o.customer_name || '-'}</Text>
          <Text style={kit.amount}>{money(o.total)}</Text>
        </View>
        <Text style={kit.muted}>{joined(o.doc_no, o.warehouse_name)}</Text>
      </View>
      <View style={kit.wrap}>
        <Pill
          label={done ? t('mobile.field.ho_status_done') : codeText('so.status_', status)}
          tone={done ? 'green' : taken ? 'orange' : 'blue'}
        />
      </View>
      {o.delivery_address && (
        <View style={s.line}>
          <Icon name="map-marker-outline" size={20} color={colors.textMuted} />
          <Text style={[kit.text, kit.fill]}>{o.delivery_address}</Text>
        </View>
      )}
      {phone && (
        <Tap role="link" onPress={() => openLink(telUrl(phone))} style={s.line}>
          <Icon name="phone-outline" size={20} color={colors.primary} />
          <Text style={kit.link}>{phone}</Text>
        </Tap>
      )}
      <View>
        <HandedLines lines={o.lines} />
      </View>
      <Timeline steps={historyOf(o)} />
      {done ? (
        <Notice
          tone="green"
          icon="check-circle"
          text={t('mobile.field.ho_delivered_at', { at: fmtDateTime(o.completed_at) || '—' })}
        />
      ) : !taken ? (
        <Button
          size="l"
          look="line"
          icon="checkbox-blank-outline"
          label={t('mobile.field.ho_tick')}
          busy={busy}
          onPress={async () => onTick()}
        />
      ) : onDeliver ? (
        <Button leads size="l" icon="account-check-outline" label={t('mobile.field.ho_deliver')} onPress={onDeliver} />
      ) : (
        <Notice
          tone="green"
          icon="lock-outline"
          text={t('mobile.field.ho_received_at', { at: fmtDateTime(o.received_at) || '—' })}
        />
      )}
    </Panel>
  );
}

const s = StyleSheet.create({ line: { flexDirection: 'row', alignItems: 'center', gap: 8 } });

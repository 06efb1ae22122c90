import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { sameGoods } from '@/core/booked';
import { telUrl } from '@/core/phone';
import { sameFields } from '@/core/sameFields';
import { codeText } from '@/i18n/codeText';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ownText } from '@/ui/errors';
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
import { useRowAction } from '@/ui/useRecord';
import { findHandedOrder, type HandedOrder, markOrderReceived } from '../handedOrders';
import { historyOf } from './history';

export const HandedLines = ({ lines }: { lines: HandedOrder['lines'] }) =>
  lines.map((line, i) => (
    <Pair
      key={`${line.product_id} ${i}`}
      label={line.product_name || '-'}
      value={`${serverQty(line.qty)} ${uom(line.unit)}`.trim()}
    />
  ));

type Props = { o: HandedOrder; reload: () => unknown; onDeliver?: () => void };

/** An order that the warehouse has given to the agent, and what he does with it next. */
export function OrderCard({ o, reload, onDeliver }: Props) {
  const { t } = useTranslation();
  const { status, customer_phone: phone } = o;
  const { busy, act } = useRowAction(reload, {
    title: o.doc_no ?? '',
    errorText: ownText,
    row: o,
    still: async (signal) => {
      const now = await findHandedOrder(o.id, signal);
      return !now || (sameFields(now, { total: o.total }) && sameGoods(now.lines, o.lines)); // he answers for these
    },
  });
  const take = async () => {
    const sure = await ask({
      title: t('mobile.field.ho_confirm_q'),
      message: `${joined(o.doc_no, money(o.total))}\n\n${t('mobile.field.ho_confirm_note')}`,
      no: t('mobile.field.cancel'),
      yes: t('mobile.field.ho_yes'),
    });
    if (!sure) return;
    await act('take', () =>
      markOrderReceived(o.id).catch((e) => {
        if (!(e instanceof ApiError && e.status === 409)) throw e; // the list then shows what has become of it
      }),
    );
  };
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
          busy={busy !== null}
          onPress={take}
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

import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime, joined, money, unbroken } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { TINT, type Tone } from '@/ui/theme';
import type { ReceiptRow, ReceiptSource } from '../receipts';

const TONES: Record<ReceiptSource, Tone> = { office: 'grey', count: 'purple', delivery: 'blue' };

export function ReceiptCard({ row, onPress }: { row: ReceiptRow; onPress?: Press }) {
  const { t } = useTranslation();
  const { source } = row;
  const place = row.cash_location_id
    ? row.where
    : t('mobile.fin2.rc.no_desk', { account: codeText('accounts.', row.where) });
  const orders = row.orders.length > 0 ? ` → ${row.orders.join(', ')}` : '';
  const cancelled = row.status === 'cancelled';
  return (
    <Panel
      title={row.customer_name || '—'}
      right={<Text style={[kit.amount, { color: TINT.green.fg }]}>{money(row.amount)}</Text>}
      gap={4}
      pad={12}
      onPress={onPress}
    >
      <Text style={kit.muted} numberOfLines={2}>
        {fmtDateTime(row.at)} · {row.doc_no || '—'}
        {orders}
      </Text>
      <Text style={kit.muted} numberOfLines={2}>
        {unbroken(joined(codeText('accounts.', row.method), place, row.received_by_name))}
      </Text>
      {row.reference_no ? <Text style={kit.muted}>{row.reference_no}</Text> : null}
      <View style={kit.wrap}>
        <Pill
          label={(source !== 'office' && row.count_no) || codeText('mobile.fin2.rc.source_', source)}
          tone={TONES[source] ?? 'blue'}
        />
        <Pill
          label={t(cancelled ? 'mobile.misc4.br.cancelled' : 'mobile.fin2.rc.received')}
          tone={cancelled ? 'red' : 'green'}
        />
      </View>
    </Panel>
  );
}

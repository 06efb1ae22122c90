import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { joined, useStatusLabel } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { IconTile, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { statusTone } from '@/ui/theme';
import { parseCountNote, type StockCount } from '../counts';

/** Which count this is. */
export function CountHead({ count }: { count: StockCount }) {
  const { t } = useTranslation();
  const statusLabel = useStatusLabel();
  const { counterName, zone, countPlace, note } = parseCountNote(count.note);
  const where = joined(zone, countPlace);
  return (
    <Panel gap={4}>
      <View style={kit.row}>
        <IconTile icon="clipboard-check-outline" tint={count.status === 'draft' ? 'blue' : 'green'} />
        <View style={kit.fill}>
          <Text style={kit.title} numberOfLines={1} ellipsizeMode="middle">
            {count.doc_no || t('mobile.count.draft_count')}
          </Text>
          <Text style={kit.muted} numberOfLines={2}>
            {count.location_name || '—'}
          </Text>
        </View>
        <View style={s.status}>
          <Pill label={statusLabel(count.status)} tone={statusTone(count.status)} />
        </View>
      </View>
      {counterName ? <Text style={kit.text}>{`${t('mobile.count.counter_name')}: ${counterName}`}</Text> : null}
      {where ? <Text style={kit.text}>{where}</Text> : null}
      {note ? <Text style={kit.text}>{note}</Text> : null}
    </Panel>
  );
}

const s = StyleSheet.create({ status: { maxWidth: '40%' } });

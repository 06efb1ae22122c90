import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit, ONE_LINE } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { type SyncHistoryRow, syncTone } from '../scales';

type Props = { sync: SyncHistoryRow; name: string; open: boolean; onToggle: () => void };

/** One attempt to bring the products to a scale. */
export function HistoryCard({ sync, name, open, onToggle }: Props) {
  const { t } = useTranslation();
  const errors = sync.errors ?? [];
  return (
    <Panel>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.title} numberOfLines={ONE_LINE}>
            {name}
          </Text>
          <Text style={kit.muted}>
            {`${fmtDateTime(sync.started_at)} · ${codeText('mobile.inv2.sc.type_', sync.sync_type)}`}
          </Text>
          <Pill label={codeText('mobile.inv2.sc.status_', sync.status)} tone={syncTone(sync.status)} />
        </View>
        <View style={{ alignItems: 'flex-end' }}>
          <Text style={kit.amount}>{`${sync.success_count} / ${sync.total_products}`}</Text>
          {sync.failed_count > 0 && (
            <Text style={kit.error}>{t('mobile.inv2.sc.failed_n', { count: sync.failed_count })}</Text>
          )}
        </View>
      </View>
      {errors.length > 0 && (
        <Tap onPress={onToggle}>
          <Text style={kit.error}>
            {open ? t('mobile.inv2.sc.hide_errors') : t('mobile.inv2.sc.show_errors', { count: errors.length })}
          </Text>
        </Tap>
      )}
      {open &&
        errors.map(({ plu_code, message }, i) => (
          <Text key={`${plu_code} ${i}`} style={kit.text}>
            <Text style={kit.strong}>{plu_code || '?'}</Text>
            {` — ${message ?? ''}`}
          </Text>
        ))}
    </Panel>
  );
}

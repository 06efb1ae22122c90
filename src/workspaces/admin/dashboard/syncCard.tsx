import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { latestFailure } from '@/core/outbox';
import { syncNow } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { Button } from '@/ui/button';
import { FitText } from '@/ui/fitText';
import { Icon } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { tellJob } from '@/ui/toldJobs';
import { useAnswer } from '@/ui/useAnswer';
import { useNow } from '@/ui/useDay';
import { ALL_WRITES } from '@/workspaces/unsent';
import { agoOf } from '../dashboard';

/** What the phone holds of the company, and what waits to be sent. */
export function SyncStatusCard() {
  const { t } = useTranslation();
  const now = useNow();
  const { online, syncing, lastCatalogSyncAt, productCount, categoryCount, pendingCount, outboxError } = useSyncStore();
  const { key, n } = agoOf(lastCatalogSyncAt, now);
  const failed = pendingCount > 0 && outboxError;
  const { data: job } = useAnswer(latestFailure, failed ? `${pendingCount} ${outboxError}` : null, { wait: 0 });
  const told = job && tellJob(ALL_WRITES, job);
  const send = () => void syncNow().catch(() => {}); // the store tells what comes of it
  return (
    <Panel
      caps
      title={t('mobile.mgmt.sync')}
      right={<Pill tone={online ? 'green' : 'grey'} label={t(online ? 'mobile.mgmt.online' : 'mobile.mgmt.offline')} />}
    >
      <Tap disabled={syncing} onPress={send} style={kit.row}>
        <Icon name="sync" size={18} color={colors.textMuted} />
        <Text style={[kit.muted, kit.fill]}>
          {syncing
            ? t('mobile.mgmt.syncing')
            : t('mobile.mgmt.synced_ago', { when: t(`mobile.mgmt.ago_${key}`, { n }) })}
        </Text>
        <Icon name="chevron-right" size={22} color={colors.textMuted} />
      </Tap>
      <View style={styles.stats}>
        <Stat label={t('mobile.mgmt.products')} value={productCount} />
        <Stat label={t('mobile.mgmt.categories')} value={categoryCount} />
        <Stat label={t('mobile.mgmt.unsynced')} value={pendingCount} warn={pendingCount > 0} />
      </View>
      {told && (
        <Notice tone="red" icon="alert-circle-outline" text={t('mobile.mgmt.last_sync_error')}>
          <Text style={kit.error}>{`${told.title}: ${told.reason}`}</Text>
        </Notice>
      )}
      <Button
        icon="sync"
        label={t(syncing ? 'mobile.mgmt.syncing' : 'mobile.mgmt.sync_now')}
        disabled={syncing}
        onPress={send}
        style={styles.button}
      />
    </Panel>
  );
}

function Stat({ label, value, warn }: { label: string; value: number; warn?: boolean }) {
  return (
    <View style={kit.fill}>
      <FitText style={[kit.heading, warn && { color: colors.danger }]}>{String(value)}</FitText>
      <FitText style={kit.muted}>{label}</FitText>
    </View>
  );
}

const styles = StyleSheet.create({ stats: { flexDirection: 'row', gap: 12 }, button: { marginTop: 4 } });

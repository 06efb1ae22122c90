import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { dropJob, SOLD_ON_ACCOUNT, unsyncedJobs } from '@/core/outbox';
import { syncNow } from '@/core/sync';
import { refreshSyncCounts, useSyncStore } from '@/core/syncStore';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { fonts, TINT } from '@/ui/theme';

/** The server has this sale. Sending it again would change nothing, so it waits only until the cashier has read of it. */
async function forget(error: string) {
  for (const { id, last_error } of await unsyncedJobs('create_sale')) if (last_error === error) await dropJob(id);
  await refreshSyncCounts();
}

/**
 * A sale that the server refused has its money in the drawer and is in no books: the cashier has to know. Without a
 * network nothing is wrong yet.
 */
export function Unsent() {
  const { t } = useTranslation();
  const waiting = useSyncStore((s) => s.online && s.pendingCount > 0);
  const error = useSyncStore((s) => s.outboxError);
  if (!waiting || !error) return null;
  const sold = error.startsWith(SOLD_ON_ACCOUNT);
  const text = sold
    ? t('mobile.pos2.sold_on_account', { sale: error.slice(SOLD_ON_ACCOUNT.length) })
    : /^\w+$/.test(error)
      ? codeText('mobile.pos2.err.', error)
      : error;
  const button = { size: 's', look: 'line', tone: 'red' } as const;
  return (
    <View style={s.unsent}>
      <Notice tone="red" icon="cloud-alert-outline">
        {!sold && <Text style={[fonts.bodyBold, { color: TINT.red.fg }]}>{t('mobile.mgmt.last_sync_error')}</Text>}
        <Text style={[kit.muted, { color: TINT.red.fg }]}>{text}</Text>
        {sold ? (
          <Button {...button} label={t('mobile.ui.ok')} onPress={() => forget(error)} />
        ) : (
          <Button {...button} icon="refresh" label={t('mobile.mgmt.sync_now')} onPress={syncNow} />
        )}
      </Notice>
    </View>
  );
}

const s = StyleSheet.create({ unsent: { paddingHorizontal: 16, paddingBottom: 8 } });

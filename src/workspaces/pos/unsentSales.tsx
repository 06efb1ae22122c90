import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { dropJob, readRefused, unsyncedJobs } from '@/core/outbox';
import { syncNow } from '@/core/sync';
import { refreshSyncCounts, useSyncStore } from '@/core/syncStore';
import { codeText } from '@/i18n/codeText';
import { Unsent } from '@/ui/unsent';

/** The server has this sale. Sending it again would change nothing, so it waits only until the cashier has read of it. */
async function forget(error: string) {
  for (const { id, last_error } of await unsyncedJobs('create_sale')) if (last_error === error) await dropJob(id);
  await refreshSyncCounts();
}

/**
 * A sale that the server refused has its money in the drawer and is in no books: the cashier has to know. Without a
 * network nothing is wrong yet.
 */
export function UnsentSales() {
  const { t } = useTranslation();
  const waiting = useSyncStore((s) => s.online && s.pendingCount > 0);
  const error = useSyncStore((s) => s.outboxError);
  if (!waiting || !error) return null;
  const told = readRefused(error);
  if (typeof told !== 'string') {
    const sale = [told.doc_no, told.customer_name].filter(Boolean).join(', ');
    return (
      <View style={s.edge}>
        <Unsent
          text={t('mobile.pos2.sold_on_account', { sale })}
          action={{ label: t('mobile.ui.ok'), onPress: () => forget(error) }}
        />
      </View>
    );
  }
  return (
    <View style={s.edge}>
      <Unsent
        title={t('mobile.mgmt.last_sync_error')}
        text={/^\w+$/.test(told) ? codeText('mobile.pos2.err.', told) : told}
        action={{ label: t('mobile.mgmt.sync_now'), icon: 'refresh', onPress: syncNow }}
      />
    </View>
  );
}

const s = StyleSheet.create({ edge: { paddingHorizontal: 16 } });

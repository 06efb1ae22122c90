import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { type OutboxJob, readRefused } from '@/core/outbox';
import { fmtDate, joined } from '@/ui/format';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { requestOf } from '../newCustomer';

/** New customers whom the office knows nothing of yet: they wait on this phone. */
export function UnsentRequests({ jobs }: { jobs: readonly OutboxJob[] }) {
  const { t } = useTranslation();
  return jobs.map((job) => {
    const { name, phone } = requestOf(job);
    const refused = job.status === 'failed';
    const told = refused && job.last_error ? readRefused(job.last_error) : null;
    return (
      <View key={job.id} style={s.box}>
        <View style={s.head}>
          <Text style={[kit.title, kit.fill]} numberOfLines={2}>
            {name}
          </Text>
          {refused ? (
            <Pill tone="red" label={t('mobile.field.cr_not_sent')} />
          ) : (
            <Pill tone="grey" label={t('mobile.field.cr_waiting')} />
          )}
        </View>
        <Text style={kit.muted}>{joined(phone, fmtDate(job.created_at.slice(0, 10)))}</Text>
        {told && <Text style={kit.error}>{typeof told === 'string' ? told : told.code}</Text>}
      </View>
    );
  });
}

const s = StyleSheet.create({
  box: { ...kit.card, gap: 4, borderRadius: 14, borderStyle: 'dashed', padding: 12 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
});

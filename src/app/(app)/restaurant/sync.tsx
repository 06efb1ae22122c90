import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { fmtDate, money, NONE } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { LongPage } from '@/ui/longPage';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useRecord } from '@/ui/useRecord';
import { type FailedPosting, fetchFailedPostings, retryPosting } from '@/workspaces/restaurant/day';
import { restErr } from '@/workspaces/restaurant/errors';

const EVERY = 30_000;

/** The orders that are missing in the company's books, each with the reason. */
export default function FailedPostings() {
  const { t } = useTranslation();
  const failed = useRecord(() => fetchFailedPostings(), { errorText: restErr, title: t('mobile.rest2.sync.retry') });
  const { reload, busy } = failed;
  useEffect(() => {
    const timer = setInterval(() => reload(), EVERY); // also while another screen lies on top
    return () => clearInterval(timer);
  }, [reload]);
  const retries = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.dayclose'));
  const retry = ({ id }: FailedPosting) =>
    failed.act(
      id,
      () => retryPosting(id),
      () => tell(t('mobile.rest2.sync.retried')),
    );
  return (
    <LongPage
      head={<Text style={kit.muted}>{t('mobile.rest2.sync.hint')}</Text>}
      error={failed.error}
      refreshing={failed.refreshing}
      onRefresh={() => reload(true)}
      waits={failed.data === null}
      empty={
        <View style={s.fine}>
          <Icon name="check-circle-outline" size={44} color={TINT.green.fg} />
          <Text style={[kit.text, s.centred]}>{t('mobile.rest2.sync.all_ok')}</Text>
        </View>
      }
    >
      {failed.data?.map((posting) => (
        <Panel key={posting.id}>
          <View style={kit.row}>
            <Text style={[kit.title, kit.fill]}>{posting.order_no || NONE}</Text>
            <Text style={kit.amount}>{money(posting.total)}</Text>
          </View>
          <Text style={kit.muted}>{fmtDate(posting.business_date)}</Text>
          <View style={kit.row}>
            <Icon name="alert-outline" size={20} color={colors.danger} />
            <Text style={[kit.error, kit.fill]}>{posting.error || t('mobile.rest2.sync.no_error')}</Text>
          </View>
          {retries && (
            <Button
              icon="refresh"
              label={t('mobile.rest2.sync.retry')}
              onPress={() => retry(posting)}
              busy={busy === posting.id}
              disabled={busy !== null}
            />
          )}
        </Panel>
      ))}
    </LongPage>
  );
}

const s = StyleSheet.create({
  fine: { alignItems: 'center', gap: 10, paddingVertical: 36 },
  centred: { textAlign: 'center' },
});

import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { SafeAreaView } from 'react-native-safe-area-context';
import { fetchPortalSummary, usePortalStore } from '@/core/portal';
import { Button } from '@/ui/button';
import { errorText } from '@/ui/errors';
import { Figure, Figures } from '@/ui/figure';
import { money } from '@/ui/format';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';

export default function PortalHome() {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(fetchPortalSummary, { errorText });
  return (
    <SafeAreaView style={kit.page} edges={['top', 'left', 'right']}>
      <Stack.Screen options={{ headerShown: false }} />
      {data ? (
        <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
          <Figures across={2}>
            <Figure label={t('portal.debt')} value={money(data.debt)} />
            <Figure label={t('portal.deposit')} value={money(data.deposit.value)} />
          </Figures>
          <Button
            label={t('mobile.common.signout')}
            icon="logout"
            look="line"
            tone="red"
            onPress={() => usePortalStore.getState().clear()}
          />
        </PageScroll>
      ) : (
        <PageState error={error} onRetry={() => reload()} />
      )}
    </SafeAreaView>
  );
}

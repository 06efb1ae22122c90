import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { monthLabel } from '@/ui/days';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { LockLegend, LockRow } from '@/workspaces/accounting/closing/locks';
import { fetchMonthLocks, readPeriod } from '@/workspaces/accounting/periods';

/** The locks of one month, module by module. */
export default function MonthLocksScreen() {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const { period, year, month } = readPeriod(useParams<{ period: string }>().period, useToday());
  const { data, error, refreshing, reload, setData } = useFresh(() => fetchMonthLocks(year, month), {
    question: period,
  });
  useHeader({ title: t('mobile.acc3.close.locks_month', { month: monthLabel(`${period}-01`, i18n.language) }) });
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={data && error}>
      <Text style={kit.muted}>{t('mobile.acc3.close.locks_month_hint')}</Text>
      <LockLegend />
      {!data && <PageState inline error={error} onRetry={reload} />}
      {data?.fiscal_status && data.fiscal_status !== 'open' && (
        <Notice tone="grey" text={t('mobile.acc3.close.fiscal_closed_banner')}>
          <Button
            leads
            size="s"
            look="soft"
            label={t('mobile.acc3.fiscal.nav_label')}
            onPress={() => router.navigate('/manage/finance/accounting/fiscal-periods')}
          />
        </Notice>
      )}
      {data?.modules.map((lock) => (
        <LockRow
          key={`${lock.module} ${lock.status}`}
          lock={lock}
          year={year}
          month={month}
          onSaved={(locks) => setData(locks, period)}
          reload={reload}
        />
      ))}
    </PageScroll>
  );
}

import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { monthLabel } from '@/ui/days';
import { joined } from '@/ui/format';
import { YearStepper } from '@/ui/monthPicker';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { LockLegend } from '@/workspaces/accounting/closing/locks';
import { fetchLockMatrix, LOCK_LEVELS, LOCK_TONE, levelLabel, periodOf } from '@/workspaces/accounting/periods';

export default function PeriodLocksScreen() {
  const { year } = useParams<{ year?: string }>();
  return <PeriodLocks key={year} asked={Number(year)} />;
}

/** How far each month of a year is locked. */
function PeriodLocks({ asked }: { asked: number }) {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const now = useToday();
  const [year, setYear] = useState(asked || Number(now.slice(0, 4)));
  const { data, error, refreshing, reload } = useFresh(() => fetchLockMatrix(year), { question: String(year) });
  useHeader({ title: t('mobile.acc3.close.locks_page', { year }) });
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={data && error}>
      <Text style={kit.muted}>{t('mobile.acc3.close.locks_hint')}</Text>
      <YearStepper year={year} onChange={setYear} />
      <LockLegend />
      {!data && <PageState inline error={error} onRetry={reload} />}
      {data?.months.map(({ month, fiscal_status, modules }) => {
        const period = periodOf(year, month);
        return (
          <Panel
            key={period}
            title={monthLabel(`${period}-01`, i18n.language)}
            onPress={() => router.navigate({ pathname: '/manage/finance/closing/locks/[period]', params: { period } })}
          >
            <View style={[kit.row, { flexWrap: 'wrap' }]}>
              {LOCK_LEVELS.map((level) => {
                const count = modules.filter(({ status }) => status === level).length;
                return (
                  count > 0 && (
                    <Pill key={level} label={joined(levelLabel(level), String(count))} tone={LOCK_TONE[level]} />
                  )
                );
              })}
            </View>
            {fiscal_status && (
              <Text style={kit.muted}>
                {`${t('mobile.acc3.close.fiscal')}: ${codeText('mobile.acc3.fiscal.status_', fiscal_status)}`}
              </Text>
            )}
          </Panel>
        );
      })}
    </PageScroll>
  );
}

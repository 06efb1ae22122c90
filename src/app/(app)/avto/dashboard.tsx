import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { addDays, shiftMonth } from '@/ui/days';
import { bakuDay, fmtDate } from '@/ui/format';
import { MonthStepper, YearStepper } from '@/ui/monthPicker';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { MonthChart } from '@/workspaces/avto/figure/monthChart';
import { FigureTiles } from '@/workspaces/avto/figure/tiles';
import { type DashPeriod, fetchAvtoDashboard, figuresErrorText } from '@/workspaces/avto/figures';

const PERIODS: DashPeriod[] = ['month', 'year'];

/** What the dealership has earned in a month or a year. */
export default function AvtoDashboardScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const thisMonth = useToday().slice(0, 7);
  const [period, setPeriod] = useState<DashPeriod>('month');
  const [chosen, setMonth] = useState<string | null>(null); // until then it is the current one
  const month = chosen ?? thisMonth;
  const { data, error, refreshing, reload } = useFresh(() => fetchAvtoDashboard(period, month), {
    question: `${period} ${month}`,
    errorText: figuresErrorText,
  });
  const year = Number(month.slice(0, 4));
  return (
    <PageScroll error={data && error} refreshing={refreshing} onRefresh={() => reload(true)}>
      <ChipSet
        look="segment"
        tabs
        options={PERIODS}
        value={period}
        onChange={setPeriod}
        labelOf={(one) => t(one === 'year' ? 'lifeA.year' : 'lifeA.this_month')}
      />
      {period === 'month' ? (
        <MonthStepper period={month} onChange={setMonth} />
      ) : (
        <YearStepper year={year} onChange={(next) => setMonth(shiftMonth(month, 12 * (next - year)))} />
      )}
      {data ? (
        <>
          <Text style={[kit.muted, { textAlign: 'center' }]}>
            {`${fmtDate(data.from)} – ${fmtDate(addDays(bakuDay(data.to), -1))}`}
          </Text>
          <FigureTiles
            figures={data}
            onOpen={(metric) =>
              router.navigate({ pathname: '/avto/dashboard-detail', params: { metric, period, month } } as never)
            }
            onOrders={() => router.navigate('/avto/parts/order')}
          />
          <SectionLabel>{t('lifeA.monthly_title')}</SectionLabel>
          <MonthChart
            monthly={data.monthly}
            chosen={Number(month.slice(5))}
            onChoose={(one) => {
              setPeriod('month');
              setMonth(`${month.slice(0, 4)}-${String(one).padStart(2, '0')}`);
            }}
          />
        </>
      ) : (
        <PageState inline error={error} onRetry={() => reload()} />
      )}
    </PageScroll>
  );
}

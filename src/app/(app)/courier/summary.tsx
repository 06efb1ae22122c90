import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { ErrorLine } from '@/ui/errorLine';
import { Figure, Figures } from '@/ui/figure';
import { fmtDate, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { type CourierPeriod, fetchCourierSummary } from '@/workspaces/courier/calls';

const PERIODS: readonly CourierPeriod[] = ['today', 'month'];

/** What the courier has done today or this month. */
export default function CourierSummaryScreen() {
  const { t } = useTranslation();
  const [period, setPeriod] = useState<CourierPeriod>('today');
  const { data, error, refreshing, reload } = useFresh(() => fetchCourierSummary(period), { question: period });
  const counts = (row: { delivered: number; returned: number }) =>
    `${t('mobile.courier.delivered_n')} ${row.delivered} · ${t('mobile.courier.returned_n')} ${row.returned}`;
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
      <ChipSet
        options={PERIODS}
        value={period}
        onChange={setPeriod}
        labelOf={(one) => t(`delivery.p_${one}`)}
        look="segment"
        tabs
      />
      {error && <ErrorLine text={error} />}
      {!data && !error && <PageState inline />}
      {data && (
        <Figures across={2}>
          <Figure valueFirst label={t('mobile.courier.delivered_n')} value={`${data.delivered} / ${data.total}`} />
          <Figure valueFirst label={t('mobile.courier.returned_n')} value={String(data.returned)} />
          <Figure valueFirst label={t('delivery.cash')} value={money(data.cash)} />
          <Figure valueFirst label={t('delivery.card')} value={money(data.card)} />
          <Figure valueFirst label={t('mobile.courier.left_to_collect')} value={money(data.left_to_collect)} />
          <Figure
            valueFirst
            label={t('delivery.avg_time')}
            value={
              data.avg_delivery_minutes == null ? '—' : t('mobile.courier.avg_min', { n: data.avg_delivery_minutes })
            }
          />
          <Figure valueFirst label={t('delivery.cash_on_hand')} value={money(data.cash_on_hand)} />
        </Figures>
      )}
      {data?.period === 'month' && data.days.length > 0 && (
        <>
          <SectionLabel>{t('mobile.courier.by_day')}</SectionLabel>
          <Panel gap={0}>
            {data.days.map((day, i) => (
              <InnerRow
                key={day.date}
                first={i === 0}
                title={fmtDate(day.date)}
                sub={`${counts(day)}\n${t('delivery.cash')} ${money(day.cash)} · ${t('delivery.card')} ${money(day.card)}`}
              />
            ))}
          </Panel>
        </>
      )}
    </PageScroll>
  );
}

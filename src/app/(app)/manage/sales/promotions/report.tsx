import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { Figures } from '@/ui/figure';
import { decimal, joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { numberOf, sumMoney } from '@/ui/numbers';
import { ListRow, StatCard } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import {
  fetchPromotionsReport,
  PROMO_STATUS_TONE,
  PROMO_TYPE_TINT,
  type PromotionReportRow,
} from '@/workspaces/promotions/promotions';
import { useApiErrorText } from '@/workspaces/sales/errors';

export default function PromotionsReport() {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(fetchPromotionsReport, { errorText: useApiErrorText() });
  const rows = data ?? [];
  return (
    <ListFrame
      items={data}
      keyOf={({ id }) => id}
      row={(row) => <ReportRow row={row} />}
      head={
        rows.length > 0 && (
          <Figures across={2}>
            <StatCard
              icon="counter"
              tint="blue"
              value={String(rows.reduce((total, row) => total + row.times_used, 0))}
              label={t('promo_report.col_used')}
            />
            <StatCard
              icon="sale"
              tint="green"
              value={money(sumMoney(rows.map((row) => row.total_discount)))}
              label={t('promo_report.col_total')}
            />
          </Figures>
        )
      }
      error={rows.length > 0 ? null : error}
      empty={t('mobile.sales2.promo.report_empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function ReportRow({ row }: { row: PromotionReportRow }) {
  const { t } = useTranslation();
  const pct = numberOf(row.discount_pct);
  return (
    <ListRow
      icon="chart-bar"
      tint={PROMO_TYPE_TINT[row.promo_type] ?? 'purple'}
      title={row.name}
      subtitle={joined(
        codeText('mobile.sales2.promo.type_', row.promo_type),
        pct > 0 && `${decimal(pct)}%`,
        t('mobile.sales2.promo.used_n', { count: row.times_used }),
      )}
      value={money(row.total_discount)}
      badge={{ label: codeText('promo_report.status_', row.status), tone: PROMO_STATUS_TONE[row.status] ?? 'grey' }}
    />
  );
}

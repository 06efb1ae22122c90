import { useTranslation } from 'react-i18next';
import { daysText, qty } from '@/workspaces/reports/report/format';
import { StockReport } from '@/workspaces/reports/report/stockReport';
import { fetchLowStock, restTone } from '@/workspaces/reports/stock';

/** What runs out, and in how many days. */
export default function LowStock() {
  const { t } = useTranslation();
  return (
    <StockReport
      title={t('mobile.rep3.r.low_stock')}
      load={fetchLowStock}
      figures={(one) => ({
        value: daysText(t, one.days_remaining),
        tone: restTone(one.days_remaining),
        facts: [
          [t('mobile.rep3.on_hand'), qty(one.qty_on_hand)],
          [t('mobile.rep3.min_stock'), qty(one.reorder_threshold)],
          [t('mobile.rep3.per_day'), qty(one.sales_velocity)],
        ],
      })}
    />
  );
}

import { useTranslation } from 'react-i18next';
import { qty } from '@/workspaces/reports/report/format';
import { StockReport } from '@/workspaces/reports/report/stockReport';
import { fetchNegativeStock } from '@/workspaces/reports/stock';

/** Of what more has left than there was. */
export default function NegativeStock() {
  const { t } = useTranslation();
  return (
    <StockReport
      title={t('mobile.rep3.r.negative_stock')}
      load={fetchNegativeStock}
      figures={({ qty_on_hand }) => ({ value: qty(qty_on_hand), tone: 'out' })}
    />
  );
}

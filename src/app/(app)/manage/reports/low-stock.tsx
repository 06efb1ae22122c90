import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { joined } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { daysText, qty } from '@/workspaces/reports/report/format';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { LocationPick } from '@/workspaces/reports/report/pick';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';
import { fetchLowStock, restTone } from '@/workspaces/reports/stock';

/** What runs out, and in how many days. */
export default function LowStock() {
  const { t } = useTranslation();
  const [location_id, setLocation] = useState<string | null>(null);
  const report = useReport({ location_id }, ({ location_id }) => fetchLowStock(location_id));
  const { data } = report;
  return (
    <ReportPage report={report} filters={<LocationPick value={location_id} onChange={setLocation} />}>
      {data && (
        <>
          <Kpis>
            <Kpi wide label={t('mobile.rep3.r.low_stock')} value={String(data.length)} tone="out" />
          </Kpis>
          <Rows
            rows={data}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name_az}
                sub={joined(one.barcode, one.location_name)}
                value={daysText(t, one.days_remaining)}
                tone={restTone(one.days_remaining)}
                facts={[
                  [t('mobile.rep3.on_hand'), qty(one.qty_on_hand)],
                  [t('mobile.rep3.min_stock'), qty(one.reorder_threshold)],
                  [t('mobile.rep3.per_day'), qty(one.sales_velocity)],
                ]}
              />
            )}
          />
        </>
      )}
    </ReportPage>
  );
}

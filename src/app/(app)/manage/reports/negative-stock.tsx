import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { joined } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { qty } from '@/workspaces/reports/report/format';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { LocationPick } from '@/workspaces/reports/report/pick';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';
import { fetchNegativeStock } from '@/workspaces/reports/stock';

/** Of what more has left than there was. */
export default function NegativeStock() {
  const { t } = useTranslation();
  const [location_id, setLocation] = useState<string | null>(null);
  const report = useReport({ location_id }, ({ location_id }) => fetchNegativeStock(location_id));
  const { data } = report;
  return (
    <ReportPage report={report} filters={<LocationPick value={location_id} onChange={setLocation} />}>
      {data && (
        <>
          <Kpis>
            <Kpi wide label={t('mobile.rep3.r.negative_stock')} value={String(data.length)} tone="out" />
          </Kpis>
          <Rows
            rows={data}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name_az}
                sub={joined(one.barcode, one.location_name)}
                value={qty(one.qty_on_hand)}
                tone="out"
              />
            )}
          />
        </>
      )}
    </ReportPage>
  );
}

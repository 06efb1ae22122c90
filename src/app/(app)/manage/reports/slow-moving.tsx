import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { FieldLabel } from '@/ui/form';
import { fmtDate, joined, money, NONE } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { sumMoney } from '@/ui/numbers';
import { qty } from '@/workspaces/reports/report/format';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { LocationPick } from '@/workspaces/reports/report/pick';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';
import { fetchSlowMoving, IDLE_DAYS } from '@/workspaces/reports/stock';

/** What has lain in stock for long, and what it is worth. */
export default function SlowMoving() {
  const { t } = useTranslation();
  const [days, setDays] = useState<(typeof IDLE_DAYS)[number]>('30');
  const [location_id, setLocation] = useState<string | null>(null);
  const report = useReport({ days, location_id }, ({ days, location_id }) => fetchSlowMoving(days, location_id));
  const { data } = report;
  return (
    <ReportPage
      report={report}
      filters={
        <>
          <FieldLabel>{t('mobile.rep3.days_no_sale')}</FieldLabel>
          <ChipSet
            scroll
            look="tint"
            options={IDLE_DAYS}
            value={days}
            onChange={setDays}
            labelOf={(one) => t('mobile.rep3.n_days', { count: Number(one) })}
          />
          <LocationPick value={location_id} onChange={setLocation} />
        </>
      }
    >
      {data && (
        <>
          <Kpis>
            <Kpi label={t('mobile.rep3.items_count')} value={String(data.length)} />
            <Kpi
              label={t('mobile.rep3.stock_value')}
              value={money(sumMoney(data.map((one) => one.stock_value)))}
              tone="out"
            />
          </Kpis>
          <Rows
            rows={data}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name_az}
                sub={joined(one.barcode, one.location_name)}
                value={money(one.stock_value)}
                facts={[
                  [t('mobile.rep3.on_hand'), qty(one.qty_on_hand)],
                  [t('mobile.rep3.last_sale'), fmtDate(one.last_sale_date)],
                  [t('mobile.rep3.days_without_sale'), String(one.days_without_sale ?? NONE)],
                ]}
              />
            )}
          />
        </>
      )}
    </ReportPage>
  );
}

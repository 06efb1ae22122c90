import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Amount } from '@/core/amount';
import { fmtDateTime, joined, money } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf, sumMoney } from '@/ui/numbers';
import { reasonText } from '@/workspaces/inventory/ledger';
import { qty } from '@/workspaces/reports/report/format';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { LocationPick, Pick } from '@/workspaces/reports/report/pick';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow, moodOf } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';
import {
  DIRECTIONS,
  fetchStockMovements,
  type MovementsFilter,
  REASONS,
  referenceOf,
} from '@/workspaces/reports/stock';

/** What came into stock and left it, for what reason and where. */
export default function InventoryReport() {
  const { t } = useTranslation();
  const [days, setDays] = useReportDays('today');
  const [chosen, setChosen] = useState<Omit<MovementsFilter, 'date_from' | 'date_to'>>({
    location_id: null,
    direction: null,
    reason: null,
  });
  const set = (change: Partial<typeof chosen>) => setChosen((now) => ({ ...now, ...change }));
  const report = useReport({ ...days, ...chosen }, fetchStockMovements);
  const { data } = report;
  const totals = data?.totals;

  type Moved = Record<'in_qty' | 'out_qty' | 'in_value' | 'out_value', Amount>;
  const movedRow = (title: string, sub: string | undefined, of: Moved, first: boolean) => (
    <FactRow
      first={first}
      title={title}
      sub={sub}
      value={money(sumMoney([of.in_value, of.out_value]))}
      facts={[
        [t('mobile.rep3.qty_in'), qty(of.in_qty)],
        [t('mobile.rep3.qty_out'), qty(of.out_qty)],
      ]}
    />
  );
  const moves = (count: number) => t('mobile.rep3.n_moves', { count });
  return (
    <ReportPage
      report={report}
      filters={
        <>
          <PeriodBar value={days} onChange={setDays} />
          <LocationPick value={chosen.location_id} onChange={(location_id) => set({ location_id })} />
          <Pick
            label={t('mobile.rep3.direction')}
            options={DIRECTIONS.map((id) => ({ id, label: t(`mobile.rep3.dir_${id}`) }))}
            value={chosen.direction}
            onChange={(id) => set({ direction: id as MovementsFilter['direction'] })}
          />
          <Pick
            label={t('mobile.rep3.reason_label')}
            options={REASONS.map((id) => ({ id, label: reasonText(id) }))}
            value={chosen.reason}
            onChange={(id) => set({ reason: id as MovementsFilter['reason'] })}
          />
        </>
      }
    >
      {data && totals && (
        <>
          <Kpis>
            <Kpi wide label={t('mobile.rep3.movements_count')} value={String(totals.movements_count)} />
            <Kpi label={t('mobile.rep3.qty_in')} value={qty(totals.in_qty)} tone="in" />
            <Kpi label={t('mobile.rep3.qty_out')} value={qty(totals.out_qty)} tone="out" />
            <Kpi label={t('mobile.rep3.value_in')} value={money(totals.in_value)} tone="in" />
            <Kpi label={t('mobile.rep3.value_out')} value={money(totals.out_value)} tone="out" />
            <Kpi
              wide
              label={t('mobile.rep3.value_net')}
              value={money(totals.net_value)}
              tone={moodOf(numberOf(totals.net_value))}
            />
          </Kpis>
          <Rows
            title={t('mobile.rep3.by_reason')}
            rows={data.by_reason}
            row={(one, first) => movedRow(reasonText(one.reason), moves(one.count), one, first)}
          />
          <Rows
            title={t('mobile.rep3.by_location')}
            rows={data.by_location}
            row={(one, first) => movedRow(one.name, moves(one.count), one, first)}
          />
          <Rows
            title={t('mobile.rep3.top_movers')}
            rows={data.top_products}
            row={(one, first) => movedRow(one.name_az, one.barcode ?? undefined, one, first)}
          />
          <Rows
            title={t('mobile.rep3.recent_movements')}
            rows={data.recent}
            row={(one, first) => {
              const isIn = one.direction === 'in';
              return (
                <FactRow
                  first={first}
                  title={one.product_name}
                  sub={joined(
                    one.ts && fmtDateTime(one.ts),
                    one.location_name,
                    reasonText(one.reason),
                    referenceOf(one),
                  )}
                  value={`${isIn ? '+' : '−'}${qty(one.qty)}`}
                  tone={isIn ? 'in' : 'out'}
                />
              );
            }}
          />
        </>
      )}
    </ReportPage>
  );
}

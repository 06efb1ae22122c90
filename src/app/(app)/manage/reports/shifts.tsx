import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { fmtDateTime, joined, money } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { LocationPick, Pick } from '@/workspaces/reports/report/pick';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';
import { fetchShiftsReport, type ShiftsFilter, varianceTone } from '@/workspaces/reports/shifts';

const STATUSES = ['open', 'closed'] as const;

/** The shifts of the tills, with the cash that was expected and counted. */
export default function ShiftsSummary() {
  const { t } = useTranslation();
  const [days, setDays] = useReportDays('today');
  const [location_id, setLocation] = useState<string | null>(null);
  const [status, setStatus] = useState<ShiftsFilter['status']>(null);
  const report = useReport({ ...days, location_id, status }, fetchShiftsReport);
  return (
    <ReportPage
      report={report}
      filters={
        <>
          <PeriodBar value={days} onChange={setDays} />
          <LocationPick value={location_id} onChange={setLocation} />
          <Pick
            label={t('mobile.rep3.status')}
            options={STATUSES.map((id) => ({ id, label: t(`mobile.rep3.shift_${id}`) }))}
            value={status}
            onChange={(id) => setStatus(id as ShiftsFilter['status'])}
          />
        </>
      }
    >
      {report.data && (
        <Rows
          title={t('mobile.rep3.r.shifts')}
          rows={report.data}
          row={(one, first) => (
            <FactRow
              first={first}
              title={joined(one.location_name, one.cashier_name)}
              sub={joined(
                one.terminal_name,
                `${fmtDateTime(one.started_at)} → ${one.ended_at ? fmtDateTime(one.ended_at) : '…'}`,
              )}
              badge={
                one.status === 'closed' ? (
                  <Pill label={t('mobile.rep3.shift_closed')} tone="grey" />
                ) : (
                  <Pill label={t('mobile.rep3.shift_open')} tone="green" />
                )
              }
              value={one.variance === null ? undefined : money(one.variance)}
              tone={varianceTone(numberOf(one.variance))}
              facts={[
                [t('mobile.rep3.opening_float'), money(one.opening_float)],
                [t('mobile.rep3.expected_cash'), money(one.expected_cash)],
                [t('mobile.rep3.counted_cash'), money(one.closing_counted)],
              ]}
            />
          )}
        />
      )}
    </ReportPage>
  );
}

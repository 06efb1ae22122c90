import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareCsv } from '@/core/csv';
import { ChipSet } from '@/ui/chipSet';
import { shiftMonth } from '@/ui/days';
import { fmtDate, NONE } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { DigitField } from '@/ui/numberField';
import { StepBar } from '@/ui/stepBar';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { fetchDepositExpeditors } from '@/workspaces/distribution/settlements';
import {
  CONSIGNMENT_TABS,
  type ConsignmentTab,
  fetchConsignmentTable,
  idleDays,
  monthDays,
} from '@/workspaces/reports/consignmentTables';
import { useOpenDocument } from '@/workspaces/reports/openDocument';
import { Exports } from '@/workspaces/reports/report/exports';
import { Pick } from '@/workspaces/reports/report/pick';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';

/** The goods on deposit with customers: how they move, what is owed and paid for them, and what nobody buys. */
export default function ConsignmentReports() {
  const { t } = useTranslation();
  const open = useOpenDocument();
  const today = useToday();
  const current = today.slice(0, 7);
  const [tab, setTab] = useState<ConsignmentTab>('deposit');
  const [picked, setMonth] = useState<string | null>(null);
  const [expeditor, setExpeditor] = useState<string | null>(null);
  const [days, setDays] = useState('30');
  const month = picked ?? current;
  const period = monthDays(month, today);
  const expeditors = useFresh(() => fetchDepositExpeditors(), { focus: false });
  const report = useReport({ tab, ...period, expeditor, idle: idleDays(days) }, (filter) =>
    fetchConsignmentTable(t, filter),
  );
  const { data: table } = report;
  const tabText = (one: ConsignmentTab) => t(`mobile.rep3.dist.tab_${one}`);
  useHeader({
    headerRight: table
      ? () => <Exports excel={() => shareCsv(`${tabText(tab)} ${month}`, [table.header, ...table.rows])} />
      : undefined,
  });

  const step = (by: number) => {
    const next = shiftMonth(month, by);
    setMonth(next === current ? null : next);
  };
  return (
    <ReportPage
      report={report}
      filters={
        <>
          <ChipSet tabs scroll look="tint" options={CONSIGNMENT_TABS} value={tab} onChange={setTab} labelOf={tabText} />
          {tab === 'unsold' ? (
            <DigitField label={t('mobile.rep3.dist.days')} most={3} value={days} onChange={setDays} />
          ) : (
            tab !== 'aging' && (
              <StepBar
                label={`${fmtDate(period.date_from)} – ${fmtDate(period.date_to)}`}
                names={[t('mobile.rep3.prev_month'), t('mobile.rep3.next_month')]}
                next={month < current}
                onStep={step}
              />
            )
          )}
          <Pick
            label={t('mobile.rep3.expeditor')}
            list={expeditors}
            options={(expeditors.data ?? []).map(({ id, name }) => ({ id, label: name }))}
            value={expeditor}
            onChange={setExpeditor}
          />
        </>
      }
    >
      {table && (
        <>
          <Rows
            title={tabText(tab)}
            rows={table.rows.map(([name, ...cells], i) => ({ name, cells, store: table.stores?.[i] }))}
            row={({ name, cells, store }, first) => (
              <FactRow
                first={first}
                title={String(name ?? NONE)}
                facts={cells.map((cell, i) => [table.header[i + 1], String(cell ?? NONE)])}
                onPress={open('store', store)}
              />
            )}
          />
          {tab === 'deposit' && <Text style={kit.muted}>{t('mobile.rep3.dist.deposit_hint')}</Text>}
        </>
      )}
    </ReportPage>
  );
}

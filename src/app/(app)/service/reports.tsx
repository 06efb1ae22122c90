import { useRouter } from 'expo-router';
import type { ReactElement } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fmtDate, joined, money } from '@/ui/format';
import { LongPage } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, toneOf } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { svcErr } from '@/workspaces/service/errors';
import { fetchServiceReports, type ServiceReport } from '@/workspaces/service/settings';
import { WO_TONE, woStatusText } from '@/workspaces/service/texts';

/** What the jobs bring, who has how many, and those that wait for something. */
export default function ServiceReports() {
  const { data, error, refreshing, reload } = useFresh(fetchServiceReports, { errorText: svcErr });
  const blocks = useBlocks();
  return (
    <LongPage error={error} refreshing={refreshing} onRefresh={() => reload(true)}>
      {data && blocks(data)}
    </LongPage>
  );
}

const statusBadge = (status: string) => ({ label: woStatusText(status), tone: toneOf(WO_TONE, status) });

function useBlocks() {
  const { t } = useTranslation();
  const router = useRouter();
  const block = <R,>(title: string, rows: readonly R[], row: (row: R, at: number) => ReactElement) => [
    <SectionLabel key={title}>{title}</SectionLabel>,
    ...(rows.length > 0
      ? rows.map(row)
      : [
          <Text key={`${title} none`} style={kit.muted}>
            {t('mobile.svc2.rep.empty')}
          </Text>,
        ]),
  ];
  const opens = (id: string) => () => router.navigate({ pathname: '/service/work-orders/[id]', params: { id } });
  const earned = ({
    jobs,
    revenue,
    profit,
  }: ServiceReport['by_technician'][number] | ServiceReport['by_service_type'][number]) => ({
    subtitle: joined(t('mobile.svc2.rep.jobs_n', { n: jobs }), `${t('mobile.svc2.rep.revenue')} ${money(revenue)}`),
    value: money(profit),
    valueColor: numberOf(profit) < 0 ? colors.danger : undefined,
  });
  // Work without a technician has no id, so these rows are known by their places.
  return (report: ServiceReport) => [
    ...block(t('mobile.svc2.rep.by_technician'), report.by_technician, (one, i) => (
      <ListRow
        key={`technician ${i}`}
        avatar={one.technician_name ?? ''}
        title={one.technician_name || '—'}
        {...earned(one)}
      />
    )),
    ...block(t('mobile.svc2.rep.by_service_type'), report.by_service_type, (one, i) => (
      <ListRow key={`type ${i}`} icon="wrench-outline" title={one.service_type || '—'} {...earned(one)} />
    )),
    ...block(t('mobile.svc2.rep.workload'), report.technician_workload, (one, i) => (
      <ListRow
        key={`load ${i}`}
        avatar={one.technician_name ?? ''}
        title={one.technician_name || '—'}
        subtitle={t('mobile.svc2.rep.open_jobs')}
        value={String(one.open_jobs)}
      />
    )),
    ...block(t('mobile.svc2.rep.due_today'), report.due_today, (one) => (
      <ListRow
        key={`today ${one.id}`}
        icon="calendar-today"
        tint="blue"
        title={one.customer_name || '—'}
        subtitle={joined(one.wo_no, one.technician_name)}
        badge={statusBadge(one.status)}
        onPress={opens(one.id)}
      />
    )),
    ...block(t('mobile.svc2.rep.unbilled'), report.unbilled, (one) => (
      <ListRow
        key={`unbilled ${one.id}`}
        icon="receipt-text-outline"
        tint="green"
        title={one.customer_name || '—'}
        subtitle={joined(one.wo_no, one.completed_at && fmtDate(one.completed_at))}
        value={money(one.total_cost)}
        onPress={opens(one.id)}
      />
    )),
    ...block(t('mobile.svc2.rep.overdue'), report.overdue, (one) => (
      <ListRow
        key={`overdue ${one.id}`}
        icon="clock-alert-outline"
        tint="red"
        title={one.customer_name || '—'}
        subtitle={joined(one.wo_no, one.planned_date && fmtDate(one.planned_date))}
        badge={statusBadge(one.status)}
        onPress={opens(one.id)}
      />
    )),
    ...block(t('mobile.svc2.rep.cancelled'), report.cancelled, (one) => (
      <ListRow
        key={`cancelled ${one.id}`}
        icon="close-circle-outline"
        tint="grey"
        title={one.customer_name || '—'}
        subtitle={joined(one.wo_no, one.service_type)}
        onPress={opens(one.id)}
      />
    )),
  ];
}

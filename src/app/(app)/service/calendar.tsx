import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { dmy } from '@/ui/days';
import { joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { LongPage, Rows } from '@/ui/longPage';
import { Pill, SectionLabel } from '@/ui/rows';
import { colors, fonts, TINT, toneOf } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { type PlannedJob, plannedDays } from '@/workspaces/service/calendar';
import { svcErr } from '@/workspaces/service/errors';
import { WO_TONE, woStatusText } from '@/workspaces/service/texts';
import { fetchWorkOrders } from '@/workspaces/service/workOrders';

/** The jobs of each day, and who is booked twice on it. */
export default function ServiceCalendar() {
  const { t } = useTranslation();
  const now = useToday();
  const { data, error, refreshing, reload } = useFresh(() => fetchWorkOrders(), { errorText: svcErr });
  const days = data && plannedDays(data);
  return (
    <LongPage
      waits={!days}
      error={error}
      empty={t('mobile.svc2.cal.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    >
      {days?.flatMap(({ day, jobs }) => [
        <SectionLabel key={day}>
          {joined(dmy(day), day === now && t('mobile.svc2.cal.today'), t('mobile.svc2.cal.jobs_n', { n: jobs.length }))}
        </SectionLabel>,
        <Rows key={`${day} jobs`} rows={jobs} row={(job, first) => <JobRow {...job} first={first} />} />,
      ])}
    </LongPage>
  );
}

function JobRow({ order, clashes, first }: PlannedJob & { first: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, status } = order;
  return (
    <InnerRow
      first={first}
      lines={1}
      title={joined(order.customer_name || '—', order.service_type)}
      sub={joined(order.wo_no, order.technician_name || '—')}
      onPress={() => router.navigate({ pathname: '/service/work-orders/[id]', params: { id } })}
    >
      <View style={s.marks}>
        <Pill label={woStatusText(status)} tone={toneOf(WO_TONE, status)} />
        {clashes && (
          <View style={s.clash}>
            <Icon name="alert-outline" size={15} color={colors.warning} />
            <Text style={s.warning}>{t('mobile.svc2.cal.conflict')}</Text>
          </View>
        )}
      </View>
    </InnerRow>
  );
}

const s = StyleSheet.create({
  marks: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end', columnGap: 8 },
  clash: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    minHeight: 21,
    marginTop: 3,
    paddingHorizontal: 8,
    borderRadius: 11,
    backgroundColor: TINT.orange.bg,
  },
  warning: { ...fonts.bodyMedium, fontSize: 12.5, color: colors.warning },
});

import { useRouter } from 'expo-router';
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { type ScrollView, StyleSheet, Text, View } from 'react-native';
import { joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { ActivityRow } from '@/workspaces/crm/activity/activityRow';
import { startCall } from '@/workspaces/crm/callTracker';
import { DAY_SECTIONS, doneToday, isAllDone } from '@/workspaces/crm/day';
import { crmErr } from '@/workspaces/crm/errors';
import { LeadRow } from '@/workspaces/crm/lead/leadRow';
import type { CrmActivity } from '@/workspaces/crm/records';
import { fetchMyDay } from '@/workspaces/crm/reports';

const LATE = ['results', 'overdue'];

/** What a salesperson has to do, most urgent first. It opens at the `section` asked for. */
export default function CrmDay() {
  const { t } = useTranslation();
  const router = useRouter();
  const { section } = useParams();
  const { data, error, refreshing, reload } = useFresh(fetchMyDay, { errorText: crmErr });
  const page = useRef<ScrollView>(null);
  const scrolled = useRef(false);
  if (!data) return <PageState error={error} onRetry={() => reload()} />;
  const scrollTo = (y: number) => {
    if (scrolled.current) return;
    scrolled.current = true;
    setTimeout(() => page.current?.scrollTo({ y: Math.max(0, y - 8), animated: true }), 50);
  };
  return (
    <PageScroll ref={page} error={error} refreshing={refreshing} onRefresh={() => reload(true)}>
      <ListRow
        icon="account-search-outline"
        title={t('crm.leads')}
        subtitle={joined(t('mobile.crm.open_n', { count: data.open_leads }), doneToday(data))}
        subLines={5}
        onPress={() => router.navigate('/crm/leads')}
      />
      {DAY_SECTIONS.filter(({ list }) => data[list].length > 0).map((part) => (
        <View
          key={part.section}
          style={s.section}
          onLayout={part.section === section ? (e) => scrollTo(e.nativeEvent.layout.y) : undefined}
        >
          <SectionLabel>{joined(t(part.title), String(data[part.list].length))}</SectionLabel>
          <Panel gap={0} style={LATE.includes(part.section) && s.late}>
            {part.of === 'activity'
              ? data[part.list].map((one, i) => (
                  <ActivityRow key={one.id} activity={one} first={i === 0} onCall={callOf(one)} />
                ))
              : data[part.list].map((lead, i) => <LeadRow key={lead.id} lead={lead} first={i === 0} />)}
          </Panel>
        </View>
      ))}
      {isAllDone(data) && (
        <View style={s.nothing}>
          <Icon name="check-all" size={56} color={colors.textMuted} />
          <Text style={kit.muted}>{t('crm.day.nothing')}</Text>
        </View>
      )}
    </PageScroll>
  );
}

/** The result of a planned call is entered for this one. */
function callOf({ id, kind, lead_id, lead_phone }: CrmActivity) {
  if (kind !== 'call' || !lead_id || !lead_phone) return undefined;
  return () => startCall(lead_phone, lead_id, id);
}

const s = StyleSheet.create({
  section: { gap: 8 },
  late: { borderLeftWidth: 4, borderLeftColor: colors.danger },
  nothing: { alignItems: 'center', gap: 10, paddingVertical: 36 },
});

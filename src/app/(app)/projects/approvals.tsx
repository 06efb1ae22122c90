import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { query } from '@/core/paths';
import { joined, NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { projectErr } from '@/workspaces/projects/errors';
import { hrs } from '@/workspaces/projects/hours';
import { fetchApprovals, type PrjApproval } from '@/workspaces/projects/timesheets';
import { weekText } from '@/workspaces/projects/week/weekText';

/** The weeks that others have submitted, one for each person and project. */
export default function TimeApprovals() {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(fetchApprovals, { errorText: projectErr });
  return (
    <ListFrame
      items={data}
      keyOf={(one) => `${one.project_id} ${one.user_id} ${one.week_start}`}
      row={(one) => <ApprovalRow item={one} />}
      error={error}
      errorAbove
      empty={t('prj.time.nothing')}
      emptyIcon="account-clock-outline"
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function ApprovalRow({ item }: { item: PrjApproval }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { project_id: project, user_id: user, week_start: week, user_name } = item;
  const [hours, billable] = [hrs(item.hours), hrs(item.billable)];
  return (
    <ListRow
      avatar={user_name ?? ''}
      title={user_name || NONE}
      subtitle={joined(item.project_name)}
      value={t('mobile.prj.total_h', { h: hours })}
      onPress={() => router.navigate(`/projects/approval${query({ project, user, week })}` as Href)}
    >
      <Text style={kit.muted}>{weekText(week)}</Text>
      {billable !== hours && <Text style={kit.muted}>{`${t('prj.time.billable_h')}: ${billable}`}</Text>}
    </ListRow>
  );
}

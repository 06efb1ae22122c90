import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { tell } from '@/ui/dialog';
import { Field, FormSection } from '@/ui/form';
import { fmtDate, joined, NONE } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { InnerRow } from '@/ui/innerRow';
import { PageScroll } from '@/ui/pageScroll';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { projectErr } from '@/workspaces/projects/errors';
import { hrs } from '@/workspaces/projects/hours';
import { decideWeek, fetchApprovals, type PrjApproval, type PrjTimeEntry } from '@/workspaces/projects/timesheets';
import { useProject } from '@/workspaces/projects/useProject';
import { weekText } from '@/workspaces/projects/week/weekText';

type Params = { project: string; user: string; week: string };

export default function TimeApproval() {
  const { project = '', user = '', week = '' } = useParams<Partial<Params>>();
  return <Decision key={`${project} ${user} ${week}`} project={project} user={user} week={week} />;
}

/** What somebody has worked on a project in a week: approved, or returned with a reason. */
function Decision({ project, user, week }: Params) {
  const { t } = useTranslation();
  const close = useClose('/projects/approvals');
  useHeader({ headerBackTitle: t('mobile.common.back') }); // the list has the same name
  const load = async () => {
    const isThis = (one: PrjApproval) =>
      String(one.project_id) === project && String(one.user_id) === user && one.week_start === week;
    return { item: (await fetchApprovals()).find(isThis) ?? null };
  };
  const record = useRecord(load, { errorText: projectErr, terms: ({ item }) => item });
  const tasks = useProject(project).data?.tasks ?? [];
  const [reason, setReason] = useState('');
  const item = record.data?.item;
  if (item === null) {
    return (
      <PageScroll error={record.refusal} refreshing={record.refreshing} onRefresh={() => record.reload(true)}>
        <Text style={kit.text}>{t('prj.time.nothing')}</Text>
      </PageScroll>
    );
  }

  const decide = async (approve: boolean) => {
    const why = reason.trim();
    if (!approve && !why) return record.refuse(t('prj.errors.reason_required'));
    const body = { project_id: project, user_id: user, week_start: week, approve, reason: approve ? null : why };
    await record.act(
      'decide',
      () => decideWeek(body),
      (isOwn) => {
        if (!isOwn) tell(t('mobile.prj.decided'), t('mobile.prj.decided_hint'));
        close();
      },
    );
  };
  const titleOf = (entry: PrjTimeEntry) =>
    (entry.task_id && tasks.find(({ id }) => id === entry.task_id)?.title) || t('prj.time.no_task');
  const days = [...new Set(item?.entries.map(({ work_date }) => work_date))].sort();
  return (
    <FormScreen
      record={record}
      error={record.refusal ?? record.error}
      saveLabel={t('prj.time.approve')}
      onSave={() => decide(true)}
      secondaryLabel={t('prj.time.return')}
      onSecondary={() => decide(false)}
    >
      {item && (
        <Panel title={item.user_name || NONE}>
          <Text style={kit.text}>{item.project_name}</Text>
          <Text style={kit.muted}>{weekText(week)}</Text>
          <Text style={kit.strong}>
            {joined(
              t('mobile.prj.total_h', { h: hrs(item.hours) }),
              `${t('prj.time.billable_h')}: ${hrs(item.billable)}`,
            )}
          </Text>
        </Panel>
      )}
      {days.map((day) => (
        <View key={day} style={{ gap: 8 }}>
          <SectionLabel>{fmtDate(day)}</SectionLabel>
          <Panel gap={0} pad={12}>
            {item?.entries
              .filter(({ work_date }) => work_date === day)
              .map((entry, i) => (
                <EntryRow key={entry.id} entry={entry} title={titleOf(entry)} first={i === 0} />
              ))}
          </Panel>
        </View>
      ))}
      <FormSection icon="undo-variant" title={t('prj.time.return')} subtitle={t('mobile.prj.return_hint')}>
        <Field
          multiline
          label={t('prj.time.reason')}
          value={reason}
          onChangeText={(text) => {
            setReason(text);
            record.refuse(null);
          }}
          maxLength={2000}
        />
      </FormSection>
    </FormScreen>
  );
}

function EntryRow({ entry, title, first }: { entry: PrjTimeEntry; title: string; first: boolean }) {
  const { t } = useTranslation();
  return (
    <InnerRow first={first} title={title} sub={entry.note ?? undefined} subLines={6} value={hrs(entry.hours)}>
      {(!entry.billable || entry.correction_of) && (
        <View style={kit.wrap}>
          {!entry.billable && <Pill label={t('mobile.prj.not_billable')} tone="grey" />}
          {entry.correction_of && <Pill label={t('prj.time.correction')} tone="orange" />}
        </View>
      )}
    </InnerRow>
  );
}

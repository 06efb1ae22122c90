import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { pathId, query } from '@/core/paths';
import { Button } from '@/ui/button';
import { ChoiceChips } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { HeaderSquare } from '@/ui/header';
import { Icon } from '@/ui/icon';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Line } from '@/ui/reportCards';
import { SectionLabel } from '@/ui/rows';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { useUtcToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useLink } from '@/ui/useLink';
import { useParams } from '@/ui/useParams';
import { projectErr } from '@/workspaces/projects/errors';
import { hrs } from '@/workspaces/projects/hours';
import { patchTask } from '@/workspaces/projects/projectRows';
import { type PrjTask, type Project, TASK_STATUSES } from '@/workspaces/projects/projects';
import { isLate, isOpenProject, mayChange } from '@/workspaces/projects/rules';
import { taskPriorityText, taskStatusText } from '@/workspaces/projects/texts';
import { projectMeta, useProject } from '@/workspaces/projects/useProject';

export default function TaskPage() {
  const { t } = useTranslation();
  const { id = '', pid } = useParams<{ id?: string; pid?: string }>();
  if (!pid) return <PageState error={t('mobile.prj.not_found')} />;
  return <TaskCard key={`${pid} ${id}`} id={id} project={pid} />;
}

const taskIn = ({ tasks }: Project, id: string) => tasks.find((one) => one.id === id);

/** A task for whoever works on it: what it is about, its status and its checklist. */
function TaskCard({ id, project: pid }: { id: string; project: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const record = useProject(pid, {
    errorText: projectErr,
    terms: (there, action) => {
      const task = taskIn(there, id);
      // A list is sent as a whole: with what others have ticked meanwhile.
      return action === 'tick' ? task?.checklist.map(({ text }) => text) : task?.status;
    },
  });
  const me = useShared(projectMeta, { focus: true }).data?.me;
  const { data: project, busy } = record;
  const task = project && taskIn(project, id);
  const edit = useLink()(`/projects/project/${pathId(pid)}/task${query({ task: id })}`);
  useHeader({
    title: t('prj.task.title'),
    headerRight: () =>
      task &&
      edit &&
      mayChange(project, task, me) && <HeaderSquare icon="pencil-outline" label={t('common.edit')} onPress={edit} />,
  });
  if (project && !task) return <PageState error={t('mobile.prj.not_found')} onRetry={() => record.reload()} />;

  const change = (action: string, work: (there: Project) => Partial<PrjTask>) =>
    record.act(
      action,
      async (there) => ({ there, saved: await patchTask(pid, id, work(there)) }),
      ({ there, saved }) =>
        record.setData({ ...there, tasks: there.tasks.map((one) => (one.id === id ? saved : one)) }),
    );
  const tick = (at: number, done: boolean) =>
    change('tick', (there) => ({
      checklist: taskIn(there, id)?.checklist.map((one, i) => (i === at ? { ...one, done } : one)),
    }));

  return (
    <RecordPage record={record}>
      {(now) => {
        const shown = taskIn(now, id);
        if (!shown) return null;
        const { title, description, status, checklist } = shown;
        const isOpen = isOpenProject(now);
        return (
          <>
            <Tap
              role="link"
              onPress={() => router.navigate({ pathname: '/projects/project/[id]', params: { id: pid } })}
              style={s.head}
            >
              <Text style={s.title}>{title}</Text>
              <Text style={kit.link}>{`${joined(now.name, now.customer_name)} ›`}</Text>
            </Tap>
            <TaskFacts task={shown} project={now} />
            {!!description && <Text style={kit.text}>{description}</Text>}
            <SectionLabel>
              {joined(t('prj.task.status'), status === 'cancelled' && taskStatusText(status))}
            </SectionLabel>
            <ChoiceChips
              options={TASK_STATUSES}
              selected={status === 'cancelled' ? null : status}
              onSelect={(to) => to !== status && change('status', () => ({ status: to }))}
              labelOf={taskStatusText}
              disabled={!isOpen || busy !== null}
            />
            {checklist.length > 0 && (
              <>
                <SectionLabel>
                  {joined(
                    t('prj.task.checklist'),
                    `${checklist.filter(({ done }) => done).length}/${checklist.length}`,
                  )}
                </SectionLabel>
                <Locked on={!isOpen || busy !== null}>
                  <Panel gap={0} pad={12}>
                    {checklist.map(({ text, done }, i) => (
                      <Tap
                        key={i}
                        role="checkbox"
                        on={done}
                        onPress={() => tick(i, !done)}
                        style={[kit.row, s.check, i > 0 && kit.divided]}
                      >
                        <Icon
                          name={done ? 'checkbox-marked' : 'checkbox-blank-outline'}
                          size={24}
                          color={done ? TINT.green.fg : colors.textMuted}
                        />
                        <Text style={[kit.text, kit.fill, done && s.done]}>{text}</Text>
                      </Tap>
                    ))}
                  </Panel>
                </Locked>
              </>
            )}
            {isOpen && (
              <Button
                leads
                size="l"
                icon="timer-play-outline"
                label={t('mobile.prj.log_time')}
                onPress={() => router.navigate(`/projects/timer${query({ project: pid, task: id })}` as Href)}
              />
            )}
          </>
        );
      }}
    </RecordPage>
  );
}

function TaskFacts({ task, project }: { task: PrjTask; project: Project }) {
  const { t } = useTranslation();
  const late = isLate(task, useUtcToday(), ['done']);
  const first = project.tasks.find(({ id }) => id === task.depends_on_id);
  return (
    <Panel gap={6}>
      <Line
        label={t('prj.task.phase')}
        value={project.phases.find(({ id }) => id === task.phase_id)?.name ?? t('prj.task.no_phase')}
      />
      <Line label={t('prj.task.due')} value={fmtDate(task.due_date)} red={late} />
      <Line label={t('prj.task.priority')} value={taskPriorityText(task.priority)} />
      {task.planned_hours ? <Line label={t('prj.task.hours')} value={hrs(task.planned_hours)} /> : null}
      {first && (
        <Line
          label={t('prj.task.depends')}
          value={joined(first.title, taskStatusText(first.status))}
          red={first.status !== 'done'}
        />
      )}
    </Panel>
  );
}

const s = StyleSheet.create({
  head: { gap: 4 },
  title: { ...fonts.displayMedium, fontSize: 22, color: colors.text },
  check: { minHeight: 48, paddingVertical: 8 },
  done: { color: colors.textMuted, textDecorationLine: 'line-through' },
});

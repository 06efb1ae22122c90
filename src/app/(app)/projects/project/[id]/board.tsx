import { useRouter } from 'expo-router';
import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { pathId } from '@/core/paths';
import { ErrorLine } from '@/ui/errorLine';
import { FitText } from '@/ui/fitText';
import { fmtDate, joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT, toneOf } from '@/ui/theme';
import { useParams } from '@/ui/useParams';
import { BoardCard } from '@/workspaces/projects/project/boardCard';
import { ownerText } from '@/workspaces/projects/project/taskGroups';
import { patchTask } from '@/workspaces/projects/projectRows';
import { type PrjTask, TASK_STATUSES } from '@/workspaces/projects/projects';
import { mayChange } from '@/workspaces/projects/rules';
import { TASK_TINT, taskStatusText } from '@/workspaces/projects/texts';
import { projectMeta, useProject } from '@/workspaces/projects/useProject';

type Column = (typeof TASK_STATUSES)[number];

export default function ProjectBoard() {
  const { id } = useParams<{ id: string }>();
  return <Board key={id} id={id} />;
}

/** The tasks of a project by status, one status at a time. */
function Board({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const record = useProject(id, { terms: ({ tasks }, moved) => tasks.find((task) => task.id === moved)?.status });
  const me = useShared(projectMeta, { focus: true }).data?.me;
  const [chosen, setColumn] = useState<Column>('todo');
  const column = useDeferredValue(chosen); // its tab shows first
  const { data: project, busy } = record;
  const phases = new Map(project?.phases.map((phase) => [phase.id, phase.name]));
  const move = (task: string, status: Column) => record.act(task, () => patchTask(id, task, { status }));
  const open = (task: PrjTask) =>
    router.navigate(`/projects/project/${pathId(id)}/task?task=${encodeURIComponent(task.id)}`);
  return (
    <View style={kit.page}>
      {project && <Tabs tasks={project.tasks} column={chosen} onChoose={setColumn} />}
      {record.refusal && (
        <View style={s.error}>
          <ErrorLine text={record.refusal} />
        </View>
      )}
      <ListFrame
        key={column}
        items={project?.tasks.filter(({ status }) => status === column) ?? null}
        keyOf={(task) => task.id}
        row={(task) => (
          <BoardCard
            title={task.title}
            sub={joined(
              phases.get(task.phase_id ?? ''),
              project && ownerText(task, project.users),
              task.due_date && fmtDate(task.due_date),
            )}
            status={column}
            mayMove={project !== null && mayChange(project, task, me)}
            moving={busy === task.id}
            disabled={busy !== null}
            onMove={(status) => move(task.id, status)}
            onPress={() => open(task)}
          />
        )}
        error={record.error}
        errorAbove
        empty={t('mobile.prj2.no_tasks')}
        refreshing={record.refreshing}
        onRefresh={() => record.reload(true)}
      />
    </View>
  );
}

type TabsProps = { tasks: readonly PrjTask[]; column: Column; onChoose: (column: Column) => void };

/** How many tasks are in each status. */
const Tabs = ({ tasks, column, onChoose }: TabsProps) => (
  <View accessibilityRole="tablist" style={s.tabs}>
    {TASK_STATUSES.map((status) => {
      const on = status === column;
      const { fg, bg } = TINT[toneOf(TASK_TINT, status)];
      const ink = on && { color: fg };
      return (
        <Tap
          key={status}
          role="tab"
          on={on}
          onPress={() => onChoose(status)}
          style={[s.tab, on && { backgroundColor: bg, borderColor: fg }]}
        >
          <Text style={[s.count, ink]}>{tasks.filter((task) => task.status === status).length}</Text>
          <FitText style={[s.label, ink]}>{taskStatusText(status)}</FitText>
        </Tap>
      );
    })}
  </View>
);

const s = StyleSheet.create({
  tabs: { flexDirection: 'row', gap: 6, paddingHorizontal: 16, paddingVertical: 8 },
  tab: {
    flex: 1,
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: 4,
    paddingVertical: 8,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 14,
    backgroundColor: colors.surface,
  },
  count: { ...fonts.bodyBold, fontSize: 20, color: colors.text },
  label: { ...fonts.bodyMedium, fontSize: 12.5, color: colors.textMuted },
  error: { paddingHorizontal: 16, paddingBottom: 4 },
});

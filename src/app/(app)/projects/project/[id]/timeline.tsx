import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { pathId, query } from '@/core/paths';
import { fmtDate, joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useParams } from '@/ui/useParams';
import { barOf, type Dated, datedTasks, markOf, type Scale, scaleOf } from '@/workspaces/projects/project/timelineBars';
import type { PrjTask } from '@/workspaces/projects/projects';
import { isLate } from '@/workspaces/projects/rules';
import { taskStatusText } from '@/workspaces/projects/texts';
import { useProject } from '@/workspaces/projects/useProject';

export default function ProjectTimeline() {
  const { id } = useParams<{ id: string }>();
  return <Timeline key={id} id={id} />;
}

const INK = { done: TINT.green.fg, late: colors.danger, customer: TINT.blue.fg, ours: colors.textMuted };
const inkOf = (task: PrjTask, today: string) =>
  INK[task.status === 'done' ? 'done' : isLate(task, today, []) ? 'late' : task.side];

/** When each task of a project runs, on one scale. */
function Timeline({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const today = useToday();
  const { data: project, error, refreshing, reload } = useProject(id);
  const tasks = project && datedTasks(project.tasks);
  const scale = tasks && scaleOf(tasks);
  const phases = new Map(project?.phases.map((phase) => [phase.id, phase.name]));
  const open = (task: string) => router.navigate(`/projects/project/${pathId(id)}/task${query({ task })}`);
  return (
    <ListFrame
      items={tasks}
      keyOf={(task) => task.id}
      row={(task) => (
        <TaskBar
          task={task}
          phase={phases.get(task.phase_id ?? '')}
          scale={scale as Scale} // there is one where there is a task
          today={today}
          onPress={() => open(task.id)}
        />
      )}
      head={scale && <Head scale={scale} />}
      error={error}
      errorAbove
      empty={t('mobile.prj2.no_dated_tasks')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function Head({ scale }: { scale: Scale }) {
  const { t } = useTranslation();
  const meanings = {
    done: taskStatusText('done'),
    late: t('mobile.prj2.late'),
    customer: t('prj.task.customer'),
    ours: t('prj.task.ours'),
  };
  return (
    <>
      <View style={s.ends}>
        <Text style={kit.strong}>{fmtDate(scale.from)}</Text>
        <Text style={kit.strong}>{fmtDate(scale.to)}</Text>
      </View>
      <View style={s.legend}>
        {Object.entries(meanings).map(([code, label]) => (
          <View key={code} style={s.meaning}>
            <View style={[s.dot, { backgroundColor: INK[code as keyof typeof INK] }]} />
            <Text style={kit.muted}>{label}</Text>
          </View>
        ))}
      </View>
    </>
  );
}

type BarProps = { task: Dated; phase?: string; scale: Scale; today: string; onPress: () => void };

function TaskBar({ task, phase, scale, today, onPress }: BarProps) {
  const { left, width } = barOf(task, scale);
  const mark = markOf(today, scale);
  return (
    <Tap onPress={onPress} style={[kit.card, s.card]}>
      <Text style={kit.title} numberOfLines={1}>
        {joined(phase, task.title)}
      </Text>
      <Text style={kit.muted}>
        {joined(`${fmtDate(task.start_date)} – ${fmtDate(task.due_date)}`, taskStatusText(task.status))}
      </Text>
      <View style={s.track}>
        {mark !== null && <View style={[s.today, { left: `${mark}%` }]} />}
        <View style={[s.bar, { left: `${left}%`, width: `${width}%`, backgroundColor: inkOf(task, today) }]} />
      </View>
    </Tap>
  );
}

const s = StyleSheet.create({
  ends: { flexDirection: 'row', justifyContent: 'space-between' },
  legend: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 4 },
  meaning: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 10, height: 10, borderRadius: 5 },
  card: { gap: 4, padding: 14 },
  track: { height: 10, marginTop: 6, marginBottom: 2, borderRadius: 5, backgroundColor: colors.border },
  bar: { position: 'absolute', top: 0, height: 10, borderRadius: 5 },
  today: { position: 'absolute', top: -3, width: 2, height: 16, marginLeft: -1, backgroundColor: `${colors.danger}80` },
});

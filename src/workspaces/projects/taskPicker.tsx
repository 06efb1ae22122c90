import { useTranslation } from 'react-i18next';
import { isRefusal } from '@/core/api';
import { onOtherUser } from '@/core/stored';
import { joined } from '@/ui/format';
import { ListField } from '@/ui/listField';
import { useFresh } from '@/ui/useFresh';
import { projectErr } from './errors';
import type { Project } from './projects';
import { heldProject, loadProject } from './useProject';

type Tasks = Pick<Project, 'phases' | 'tasks'>;
type Option = { id: string; title: string; label: string };

/** The tasks on which time can be spent, phase by phase, then those without a phase. */
export function taskOptions({ phases, tasks }: Tasks): Option[] {
  const open = tasks.filter(({ status }) => status !== 'cancelled');
  const bySort = (a: { sort: number }, b: { sort: number }) => a.sort - b.sort;
  const inPhases = [...phases].sort(bySort).flatMap((phase) =>
    open
      .filter(({ phase_id }) => phase_id === phase.id)
      .sort(bySort)
      .map(({ id, title }) => ({ id, title, label: joined(phase.name, title) })),
  );
  const others = open.filter(({ phase_id }) => !phase_id).map(({ id, title }) => ({ id, title, label: title }));
  return [...inPhases, ...others];
}

type Answer = { project: Project | null };
const asked = new Map<string, Promise<Answer>>(); // a form and its field ask at the same time
onOtherUser(() => asked.clear());
/** Who may not open the project books time on the whole of it. */
function loadTasks(id: string): Promise<Answer> {
  const running = asked.get(id);
  if (running) return running;
  const answer = loadProject(id)
    .then(
      (project) => ({ project }),
      (e) => {
        if (isRefusal(e)) return { project: null };
        throw e;
      },
    )
    .finally(() => asked.delete(id));
  asked.set(id, answer);
  return answer;
}
const startOf = (id: string | null): Answer | null => {
  const project = id && heldProject(id);
  return project ? { project } : null;
};

/** The project of a form, with its tasks. */
export const useTasksOf = (id: string | null) =>
  useFresh(id ? () => loadTasks(id) : null, {
    question: id ?? '',
    start: startOf(id),
    focus: false,
    errorText: projectErr,
  });

type Props = {
  projectId: string | null;
  /** The id of the task; null for none. */
  value: string | null;
  onChange: (id: string | null, title: string | null) => void;
};

/** Ties time to one task of a project. Nothing shows until the project is there. */
export function TaskPicker({ projectId, value, onChange }: Props) {
  const { t } = useTranslation();
  const list = useTasksOf(projectId);
  if (!projectId || (!list.data?.project && !list.error)) return null;
  const options = list.data?.project ? taskOptions(list.data.project) : [];
  return (
    <ListField
      list={list}
      captioned
      title={t('prj.time.task')}
      icon="checkbox-marked-outline"
      options={[{ id: null, label: t('prj.time.no_task') }, ...options.map(({ id, label }) => ({ id, label }))]}
      selectedId={value}
      onSelect={(id) => onChange(id, options.find((one) => one.id === id)?.title ?? null)}
    />
  );
}

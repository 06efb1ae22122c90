import { i18n } from '@/i18n/i18n';
import type { PrjTask, Project } from '../projects';

/** Who has to do a task. */
export const ownerText = ({ side, customer_owner, owner_id }: PrjTask, users: Project['users']): string =>
  side === 'customer' ? customer_owner || i18n.t('prj.task.customer') : (users[owner_id ?? ''] ?? '—');

type Group = { id: string; title: string; tasks: PrjTask[] };

/** The tasks by phase, those without one at the end. A phase without tasks is left out. */
export function taskGroups({ phases, tasks }: Pick<Project, 'phases' | 'tasks'>): Group[] {
  const byPhase = new Map<string | null, PrjTask[]>();
  for (const task of tasks) {
    const phase = task.phase_id || null;
    const known = byPhase.get(phase);
    if (known) known.push(task);
    else byPhase.set(phase, [task]);
  }
  return [
    ...[...phases].sort((a, b) => a.sort - b.sort).map(({ id, name }) => ({ id, title: name, of: id })),
    { id: '', title: i18n.t('prj.task.no_phase'), of: null },
  ]
    .map(({ of, ...group }) => ({ ...group, tasks: byPhase.get(of) ?? [] }))
    .filter(({ tasks: some }) => some.length > 0);
}

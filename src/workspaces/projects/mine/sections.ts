import type { TFunction } from 'i18next';
import { pathId, query } from '@/core/paths';
import { type Tone, toneOf } from '@/ui/theme';
import type { PrjMyWork } from '../myWork';
import { type ITEM_ICON, issuePriorityText, migrationStatusText, TASK_TINT, taskStatusText } from '../texts';

export type MyItem = {
  key: string;
  kind: keyof typeof ITEM_ICON;
  title: string;
  project: string | null;
  due: string | null;
  overdue: boolean;
  pill: { label: string; tone: Tone };
  href: string;
};

type Listed = PrjMyWork['tasks' | 'issues' | 'migration'][number];
const itemOf = (
  kind: MyItem['kind'],
  { id, project_id, project_name, due_date, overdue }: Listed,
  title: string,
  pill: MyItem['pill'],
): MyItem => ({
  ...{ key: `${kind} ${id}`, kind, title, project: project_name, due: due_date, overdue, pill },
  href:
    kind === 'task'
      ? `/projects/task/${pathId(id)}${query({ pid: project_id })}`
      : `/projects/item/${pathId(id)}${query({ pid: project_id, kind: kind === 'issue' ? 'issues' : 'migration' })}`,
});

/** What somebody has to do, by kind; what is overdue comes first, whatever it is. */
export function mySections(
  { tasks, issues, migration }: PrjMyWork,
  t: TFunction,
): { title: string; items: MyItem[] }[] {
  const all = [
    {
      title: t('mobile.prj.tasks'),
      items: tasks.map((one) =>
        itemOf('task', one, one.title, { label: taskStatusText(one.status), tone: toneOf(TASK_TINT, one.status) }),
      ),
    },
    {
      title: t('mobile.prj.issues'),
      items: issues.map((one) =>
        itemOf('issue', one, one.title, {
          label: issuePriorityText(one.priority),
          tone: ['critical', 'high'].includes(one.priority) ? 'red' : 'grey',
        }),
      ),
    },
    {
      title: t('prj.migration'),
      items: migration.map((one) =>
        itemOf('migration', one, one.name, { label: migrationStatusText(one.status), tone: 'blue' }),
      ),
    },
  ];
  return [
    { title: t('crm.overdue'), items: all.flatMap(({ items }) => items.filter(({ overdue }) => overdue)) },
    ...all.map(({ title, items }) => ({ title, items: items.filter(({ overdue }) => !overdue) })),
  ].filter(({ items }) => items.length > 0);
}

import type { ParseKeys } from 'i18next';
import { i18n } from '@/i18n/i18n';
import { fmtDate } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import type { Tone } from '@/ui/theme';
import type { Project } from '../projects';

export type Section = { page: string; icon: IconName; tint: Tone; title: string; sub?: string };

/** What a project's card leads to, with how far each of it is. `page` is the address below the project's. */
export function sectionsOf(project: Project): Section[] {
  const { t } = i18n;
  const { counts, checklist = [], issues, go_live_date } = project;
  const ticked = (kind: string) => {
    const rows = checklist.filter((one) => one.kind === kind);
    return `${rows.filter(({ done }) => done).length}/${rows.length}`;
  };
  const open = issues.filter(({ status }) => status === 'open').length;
  const row = (page: string, icon: IconName, tint: Tone, title: ParseKeys, sub?: string) => ({
    ...{ page, icon, tint, sub },
    title: t(title),
  });
  const n = (rows?: readonly unknown[]) => String(rows?.length ?? 0);
  return [
    row('board', 'view-column-outline', 'blue', 'prj.task.board', t('mobile.prj2.sec.board_sub')),
    row('timeline', 'chart-gantt', 'blue', 'prj.tabs.timeline', t('mobile.prj2.sec.timeline_sub')),
    row('list?key=phases', 'format-list-numbered', 'grey', 'mobile.prj2.sec.phases', n(project.phases)),
    row(
      ...(['list?key=migration', 'database-import-outline', 'purple', 'prj.tabs.migration'] as const),
      counts && `${counts.mig_done}/${counts.mig}`,
    ),
    row('list?key=setup', 'cog-outline', 'grey', 'prj.tabs.setup', ticked('setup')),
    row('list?key=changes', 'swap-horizontal-bold', 'orange', 'prj.tabs.changes', n(project.changes)),
    row('list?key=trainings', 'school-outline', 'green', 'prj.tabs.training', n(project.trainings)),
    row(
      ...(['list?key=issues', 'alert-circle-outline', open > 0 ? 'red' : 'grey', 'prj.tabs.issues'] as const),
      t('mobile.prj2.sec.open_n', { n: open }),
    ),
    row(
      ...(['golive', 'rocket-launch-outline', 'green', 'prj.tabs.golive'] as const),
      go_live_date ? fmtDate(go_live_date) : ticked('golive'),
    ),
    row('billing', 'cash-multiple', 'orange', 'prj.tabs.billing', t('mobile.prj2.sec.billing_sub')),
    row('files', 'paperclip', 'blue', 'prj.tabs.files', n(project.files)),
    row('list?key=members', 'account-group-outline', 'purple', 'prj.tabs.team', n(project.members)),
  ];
}

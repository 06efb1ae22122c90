import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { isRefusal } from '@/core/api';
import { Hub, type HubItem } from '@/ui/hub';
import { useFresh } from '@/ui/useFresh';
import { fetchMyTasks } from '@/workspaces/projects/myWork';
import { TimerCard } from '@/workspaces/projects/timerCard';
import { fetchApprovals } from '@/workspaces/projects/timesheets';

const TILES: [screen: string, icon: HubItem['icon'], title: ParseKeys, perms?: string[]][] = [
  ['list', 'folder-multiple-outline', 'prj.title', ['projects.view', 'projects.manage']],
  ['my-time', 'calendar-week', 'prj.time.my_time'],
  ['my-tasks', 'clipboard-check-outline', 'prj.my_tasks'],
  ['approvals', 'account-clock-outline', 'prj.time.approval'],
  ['time-report', 'chart-timeline-variant', 'prj.time.report', ['projects.time.approve', 'projects.manage']],
  ['reports', 'chart-box-outline', 'mgmt.prj.title', ['projects.manage', 'projects.billing', 'projects.time.approve']],
];

/** How many weeks wait for the user; null for who approves none. */
const countApprovals = () =>
  fetchApprovals().then(
    (rows) => ({ n: rows.length as number | null }),
    (e) => {
      if (isRefusal(e)) return { n: null };
      throw e;
    },
  );
const countLate = async () =>
  Object.values(await fetchMyTasks())
    .flat()
    .filter(({ overdue }) => overdue).length;

/** The running timer, and the ways to all of the workspace. */
export default function ProjectsHome() {
  const { t } = useTranslation();
  const approvals = useFresh(countApprovals);
  const late = useFresh(countLate);
  const waiting = approvals.data?.n ?? null;
  const reload = (pull = false) => {
    approvals.reload(pull);
    late.reload(pull);
  };
  const badges: Record<string, number | null> = { approvals: waiting, 'my-tasks': late.data };
  const items = TILES.filter(([screen]) => screen !== 'approvals' || waiting !== null).map(
    ([screen, icon, title, perms]) => ({
      href: `/projects/${screen}` as HubItem['href'],
      icon,
      title: t(title),
      perms,
      badge: badges[screen] ?? undefined,
    }),
  );
  return (
    <Hub
      label={t('modules.projects.name')}
      items={items}
      refreshing={approvals.refreshing || late.refreshing}
      onRefresh={() => reload(true)}
    >
      <TimerCard onStopped={() => reload()} />
    </Hub>
  );
}

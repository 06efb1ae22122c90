import type { ParseKeys } from 'i18next';
import { ManageStack } from '@/ui/header';

/** What each screen is called; the others name themselves by what they show. */
const TITLES: Record<string, ParseKeys> = {
  index: 'modules.projects.name',
  timer: 'prj.time.timer',
  'my-time': 'prj.time.my_time',
  row: 'mobile.prj.row',
  correction: 'prj.time.correction',
  'my-tasks': 'prj.my_tasks',
  'issue/new': 'prj.iss.new',
  approvals: 'prj.time.approval',
  approval: 'prj.time.approval',
  list: 'prj.title',
  'project/new': 'prj.new',
  'project/[id]/edit': 'mobile.prj2.edit_project',
  'project/[id]/task': 'prj.task.new',
  'project/[id]/milestone': 'prj.time.milestones',
  'project/[id]/board': 'prj.task.board',
  'project/[id]/timeline': 'prj.tabs.timeline',
  'project/[id]/golive': 'prj.tabs.golive',
  'project/[id]/billing': 'prj.tabs.billing',
  'project/[id]/files': 'prj.tabs.files',
  'acceptance/[id]': 'prj.gl.act',
  'time-report': 'prj.time.report',
  reports: 'mgmt.prj.title',
};

export default function ProjectsLayout() {
  return <ManageStack titles={TITLES} />;
}

import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mgrdash.title',
  approvals: 'mobile.mgr.tab_approvals',
  map: 'custmap.title',
  'approval/settlements': 'cons.sa.title',
} as const;

export default function ManagerLayout() {
  return <ManageStack titles={TITLES} />;
}

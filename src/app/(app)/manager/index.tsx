import { PageScroll } from '@/ui/pageScroll';
import { ManagerTabs } from '@/workspaces/manager/managerTabs';

export default function ManagerHome() {
  return (
    <PageScroll>
      <ManagerTabs active="figures" />
    </PageScroll>
  );
}

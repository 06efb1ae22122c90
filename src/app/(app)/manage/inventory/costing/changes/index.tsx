import { CostDocList } from '@/workspaces/costing/docList';

export default function MethodChangesScreen() {
  return <CostDocList kind="method" />;
}

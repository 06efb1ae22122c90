import { CostDocList } from '@/workspaces/costing/docList';

export default function StandardPricesScreen() {
  return <CostDocList kind="standard" />;
}

import { useParams } from '@/ui/useParams';
import { CostDocView } from '@/workspaces/costing/doc/docView';

export default function StandardPriceScreen() {
  const { id } = useParams<{ id: string }>();
  return <CostDocView key={id} id={id} kind="standard" />;
}

import { useParams } from '@/ui/useParams';
import { OpeningAdvanceForm } from '@/workspaces/customers/openingAdvance/form';

export default function OpeningAdvanceDetail() {
  const { id } = useParams<{ id: string }>();
  return <OpeningAdvanceForm id={id} />;
}

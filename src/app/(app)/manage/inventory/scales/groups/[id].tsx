import { useParams } from '@/ui/useParams';
import { ScaleGroupForm } from '@/workspaces/catalog/scale/groupForm';

export default function ScaleGroupScreen() {
  const { id } = useParams<{ id: string }>();
  return <ScaleGroupForm key={id} id={id} />;
}

import { useParams } from '@/ui/useParams';
import { ScaleForm } from '@/workspaces/catalog/scale/scaleForm';

export default function ScaleScreen() {
  const { id } = useParams<{ id: string }>();
  return <ScaleForm key={id} id={id} />;
}

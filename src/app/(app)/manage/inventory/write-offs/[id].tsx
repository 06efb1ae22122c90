import { useParams } from '@/ui/useParams';
import { WriteoffForm } from '@/workspaces/inventory/writeoff/writeoffForm';

export default function WriteoffScreen() {
  const { id } = useParams<{ id: string }>();
  return <WriteoffForm key={id} id={id} />;
}

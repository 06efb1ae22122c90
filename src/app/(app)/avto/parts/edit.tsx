import { useParams } from '@/ui/useParams';
import { PartFormScreen } from '@/workspaces/avto/part/partFormScreen';

export default function EditPart() {
  const { id = '' } = useParams();
  return <PartFormScreen key={id} id={id} />;
}

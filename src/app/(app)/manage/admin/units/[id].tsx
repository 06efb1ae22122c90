import { useParams } from '@/ui/useParams';
import { UnitForm } from '@/workspaces/admin/reference/unitForm';

export default function EditUnitScreen() {
  const { id } = useParams<{ id: string }>();
  return <UnitForm key={id} id={id} />;
}

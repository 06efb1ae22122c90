import { useParams } from '@/ui/useParams';
import { BranchTypeForm } from '@/workspaces/admin/reference/placeForms';

export default function EditBranchTypeScreen() {
  const { id } = useParams<{ id: string }>();
  return <BranchTypeForm key={id} id={id} />;
}

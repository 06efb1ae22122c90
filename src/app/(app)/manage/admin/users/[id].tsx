import { useParams } from '@/ui/useParams';
import { UserForm } from '@/workspaces/admin/access/userForm';

export default function EditUserScreen() {
  const { id } = useParams<{ id: string }>();
  return <UserForm key={id} id={id} />;
}

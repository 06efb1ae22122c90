/*
 * Edits the register whose id is in the route, remounting when it changes.
 */
import { useParams } from '@/ui/useParams';
import { RegisterForm } from '@/workspaces/admin/reference/placeForms';

export default function EditRegisterScreen() {
  const { id } = useParams<{ id: string }>();
  return <RegisterForm key={id} id={id} />;
}

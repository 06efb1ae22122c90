/*
 * Edits the role whose id is in the route, remounting when it changes.
 */
import { useParams } from '@/ui/useParams';
import { RoleForm } from '@/workspaces/admin/access/roleForm';

export default function EditRoleScreen() {
  const { id } = useParams<{ id: string }>();
  return <RoleForm key={id} id={id} />;
}

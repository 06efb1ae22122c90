/*
 * Opens the role form with no id, for a new role.
 */
import { RoleForm } from '@/workspaces/admin/access/roleForm';

export default function NewRoleScreen() {
  return <RoleForm />;
}

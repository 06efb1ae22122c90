import { useLocalSearchParams } from 'expo-router';
import { RoleForm } from '@/workspaces/admin/access/roleForm';

export default function EditRoleScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <RoleForm key={id} id={id} />;
}

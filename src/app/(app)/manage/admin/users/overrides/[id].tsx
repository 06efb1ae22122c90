import { useLocalSearchParams } from 'expo-router';
import { PermissionOverrides } from '@/workspaces/admin/access/overrides';

export default function UserOverridesScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <PermissionOverrides key={id} id={id} />;
}

import { useParams } from '@/ui/useParams';
import { PermissionOverrides } from '@/workspaces/admin/access/overrides';

export default function UserOverridesScreen() {
  const { id } = useParams<{ id: string }>();
  return <PermissionOverrides key={id} id={id} />;
}

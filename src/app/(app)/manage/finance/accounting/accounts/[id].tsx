import { useParams } from '@/ui/useParams';
import { AccountEditor } from '@/workspaces/accounting/chart/editor';

export default function AccountScreen() {
  const { id } = useParams<{ id: string }>();
  return <AccountEditor key={id} id={id === 'new' ? null : id} />;
}

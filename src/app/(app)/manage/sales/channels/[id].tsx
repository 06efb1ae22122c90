import { useParams } from '@/ui/useParams';
import { ChannelForm } from '@/workspaces/sales/channelForm';

export default function EditChannel() {
  const { id } = useParams<{ id: string }>();
  return <ChannelForm key={id} id={id} />;
}

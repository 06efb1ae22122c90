import { useLocalSearchParams } from 'expo-router';
import { ChannelForm } from '@/workspaces/sales/channelForm';

export default function EditChannel() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <ChannelForm key={id} id={id} />;
}

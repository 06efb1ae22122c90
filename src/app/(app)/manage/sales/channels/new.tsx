import { ChannelForm } from '@/workspaces/sales/channelForm';

export default function NewChannel() {
  return <ChannelForm />;
}

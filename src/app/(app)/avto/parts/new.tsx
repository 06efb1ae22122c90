import { PartFormScreen } from '@/workspaces/avto/part/partFormScreen';

export default function NewPart() {
  return <PartFormScreen />;
}

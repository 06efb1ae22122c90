import { useLocalSearchParams } from 'expo-router';
import { WriteoffForm } from '@/workspaces/inventory/writeoff/writeoffForm';

export default function WriteoffScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <WriteoffForm key={id} id={id} />;
}

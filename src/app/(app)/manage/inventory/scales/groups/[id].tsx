import { useLocalSearchParams } from 'expo-router';
import { ScaleGroupForm } from '@/workspaces/catalog/scale/groupForm';

export default function ScaleGroupScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <ScaleGroupForm key={id} id={id} />;
}

import { useLocalSearchParams } from 'expo-router';
import { ScaleForm } from '@/workspaces/catalog/scale/scaleForm';

export default function ScaleScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <ScaleForm key={id} id={id} />;
}

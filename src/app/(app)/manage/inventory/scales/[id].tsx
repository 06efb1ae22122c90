import { useLocalSearchParams } from 'expo-router';
import { ScaleForm } from '@/workspaces/catalog/scales/scaleForm';

export default function ScaleScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <ScaleForm key={id} id={id} />;
}

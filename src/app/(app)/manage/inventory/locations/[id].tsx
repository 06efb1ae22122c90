import { useLocalSearchParams } from 'expo-router';
import { LocationForm } from '@/workspaces/inventory/locationForm';

export default function EditLocationScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <LocationForm key={id} id={id} />;
}

import { useLocalSearchParams } from 'expo-router';
import { RegionForm } from '@/workspaces/admin/reference/placeForms';

export default function EditRegionScreen() {
  const { name } = useLocalSearchParams<{ name: string }>();
  return <RegionForm key={name} name={name} />;
}

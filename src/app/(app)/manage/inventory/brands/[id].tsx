import { useLocalSearchParams } from 'expo-router';
import { BrandScreen } from '@/workspaces/catalog/brandScreen';

export default function EditBrandScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <BrandScreen key={id} id={id} />;
}

import { useLocalSearchParams } from 'expo-router';
import { UnitForm } from '@/workspaces/admin/reference/unitForm';

export default function EditUnitScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <UnitForm key={id} id={id} />;
}

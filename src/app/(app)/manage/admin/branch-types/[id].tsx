import { useLocalSearchParams } from 'expo-router';
import { BranchTypeForm } from '@/workspaces/admin/reference/placeForms';

export default function EditBranchTypeScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <BranchTypeForm key={id} id={id} />;
}

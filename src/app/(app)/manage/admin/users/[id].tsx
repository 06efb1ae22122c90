import { useLocalSearchParams } from 'expo-router';
import { UserForm } from '@/workspaces/admin/access/userForm';

export default function EditUserScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <UserForm key={id} id={id} />;
}
